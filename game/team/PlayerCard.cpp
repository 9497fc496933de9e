/*
 * Fills a player's card with pictures and texts, then stars, then marks. Cards differ in their
 * parts, so the helpers here skip those that are absent. A legend's card runs the same steps first
 * and then replaces some texts with the legend's own figures; a tap on it asks the server for his
 * details before the popup opens.
 */
#include "game/team/PlayerCard.h"

#include "engine/text/Letters.h"
#include "game/api/Player.h"
#include "game/core/GameLook.h"
#include "game/core/GameSound.h"
#include "game/core/kuJsonTable.h"
#include "game/lobby/MainUIManager.h"
#include "game/match_screens/MatchTexts.h"

// Grade 3 lights the first three of one set, red if all his ratings are at their limit. Both loops
// also switch stars off, so a card that is used again keeps none from the player before.
void ALLStatsMaxLevelChangeStars(const std::vector<Ref<Object>>& stars, const std::vector<Ref<Object>>& redStars,
                                 const VX::Data::Player& player) {
    const size_t grade = size_t(player.stat.GRADE);
    const bool grown = player.IsStatAllMax();
    for (size_t i = 0; i < stars.size(); i++) stars[i]->SetActive(i < grade && !grown);
    for (size_t i = 0; i < redStars.size(); i++) redStars[i]->SetActive(i < grade && grown);
}

void PlayerCard::Init(std::shared_ptr<VX::Data::Player> shown, int emblem, bool bCheck) {
    player = std::move(shown);
    const PlayerStat& row = player->stat;
    const auto picture = [](const Ref<Image>& where, const std::string& what) {
        if (where) where->SetPicture(what);
    };
    picture(thum, GameLook::Portrait(row.ID));
    // With an emblem of 0 or less the shirt keeps the picture it has.
    if (emblem > 0) picture(thumUniform, GameLook::Uniform(emblem));
    picture(bg, GameLook::Card(row.GRADE));
    picture(frame, GameLook::Frame(row.GRADE));

    const Colour colour = GameLook::GradeColour(row.GRADE);
    const auto write = [this, colour](const Ref<Text>& where, const std::string& what, bool graded) {
        if (!where) return;
        where->Set(what);
        if (graded && bg) where->SetColour(colour);  // which belongs to the card's
    };
    const std::string name = shortName ? MatchTexts::ShortName(row.NAME()) : row.NAME();
    // Turkish has its own capital for the small i, a dotted one, so UpperCase has to know the
    // language.
    write(playerName, UpperCase(name, kuJsonTable::getLocalCode() == "TR"), true);
    write(backNum, row.PositionDetail(), false);
    write(txtRanking, std::to_string(player->Rank()), true);
    write(txtOverall, std::to_string(row.Overall()), true);

    ALLStatsMaxLevelChangeStars(stars, redStars, *player);
    // The mark needs both the caller's wish and a deck id above 0.
    Check(bCheck && player->DeckId() > 0);
    // The condition is a single value, so he is never marked as tired and hurt at once.
    Mark(fatigue, player->condition == VX::Data::PlayerCondition::Fatigue);
    Mark(injury, player->condition == VX::Data::PlayerCondition::Injury);
}

void PlayerCard::Init(int id, int emblem) {
    if (auto own = VX::Data::PlayerList.Get(id)) Init(own, emblem);
}

void PlayerCardLegend::Init(std::shared_ptr<VX::Data::Legend> legend, int emblem) {
    info = std::move(legend);
    // Has to come before the lines below, which overwrite what it writes. It also stores the
    // legend in `player`, so both pointers share one object.
    PlayerCard::Init(info, emblem);
    // Name, number, overall and season are written without a test, so a legend's card must have
    // them; only the ranking may be absent.
    playerName->Set(info->stat.NAME());
    backNum->Set(Format("{0} / {1}", info->stat.BACK_NUM, info->stat.PositionDetail()));
    txtOverall->Set(std::to_string(info->overall));
    if (txtRanking) txtRanking->Set(std::to_string(info->rankId));
    txtSeason->Set(kuJsonTable::getLocalData("Team_Lang", "INFOTEXT_SEASON_001") + " " +
                   std::to_string(info->seasonBegin));
}

void PlayerCardLegend::OnGetLegend() {
    GameSound::Play(GameSound::click);
    VX::Http::Player::GetLegend(info->itemId, info->seasonBegin, Bind(this, [] {
                                    auto* lobby = Find<MainUIManager>();
                                    lobby->Open(lobby->popupPlayerLegend);
                                }));
}
