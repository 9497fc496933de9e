#include "game/people/PlayerCard.h"

#include "game/api/Player.h"
#include "game/core/GameSound.h"
#include "game/core/kuJsonTable.h"
#include "game/lobby/MainUIManager.h"
#include "game/people/PlayerFace.h"
#include "game/team/Legends.h"
#include "game/team/PageTeamOption.h"
#include "game/team/PageTeamSubstitution.h"
#include "game/team/PageTrainingPlayer.h"
#include "game/team/PopupPlayer.h"

void PlayerCard::Init(std::shared_ptr<VX::Data::Player> shown, int emblem, bool bCheck) {
    player = std::move(shown);
    PlayerFace{.portrait = thum,
               .shirt = thumUniform,
               .ground = bg,
               .frame = frame,
               .name = playerName,
               .rating = txtOverall,
               .trained = txtRanking,
               .capitals = true,
               .withoutFirst = shortName}
        .Show(*player, emblem);
    backNum->Set(player->stat.PositionDetail());
    ALLStatsMaxLevelChangeStars(stars, redStars, *player);
    Check(bCheck && player->DeckId() > 0);
    SetShown(fatigue, player->condition == VX::Data::PlayerCondition::Fatigue);
    SetShown(injury, player->condition == VX::Data::PlayerCondition::Injury);
}

void PlayerCard::Init(int id, int emblem) {
    if (auto own = VX::Data::PlayerList.Get(id)) Init(own, emblem);
}

void PlayerCard::OnClick() {
    GameSound::Play(GameSound::click);
    if (player) Hub().popupPlayer->Open(player);
}

void PlayerCard::OnSubstitution() { Hub().pageTeamSubstitution->OnSubstitution(*this); }
void PlayerCard::OnEditOption() { Hub().pageTeamOption->OnClickCard(*this); }
void PlayerCard::OnSelectTrainingPlayer() {
    GameSound::Play(GameSound::click);
    if (player) Hub().pageTrainingPlayer->Open(player);
}

void PlayerCardLegend::Init(std::shared_ptr<VX::Data::Legend> legend, int emblem) {
    info = std::move(legend);
    PlayerCard::Init(info, emblem);
    playerName->Set(info->stat.NAME());
    backNum->Set(Format("{0} / {1}", info->stat.BACK_NUM, info->stat.PositionDetail()));
    txtOverall->Set(std::to_string(info->overall));
    // Red ones would come and go, since it isn't known how far he was trained until his popup has been opened.
    for (size_t i = 0; i < stars.size(); i++) stars[i]->SetActive(i < size_t(info->stat.GRADE));
    for (const Ref<Object>& star : redStars) star->SetActive(false);
    txtSeason->Set(kuJsonTable::getLocalData("Team_Lang", "INFOTEXT_SEASON_001") + " " +
                   std::to_string(info->seasonBegin));
}

void PlayerCardLegend::OnGetLegend() {
    GameSound::Play(GameSound::click);
    VX::Http::Player::GetLegend(info->itemId, info->seasonBegin, Bind(this, [this] {
                                    if (IsShown()) Hub().popupPlayerLegend->Open(info);
                                }));
}
