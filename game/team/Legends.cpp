#include "game/team/Legends.h"

#include "game/api/Account.h"
#include "game/api/Player.h"
#include "game/core/kuJsonTable.h"
#include "game/lobby/MainUIManager.h"
#include "game/records/Account.h"
#include "game/records/Ranking.h"
#include "game/team/PanelPlayerRecord.h"

namespace Data = VX::Data;

// ---------------------------------------------------------------- A card

void PlayerCardLegend::Init(std::shared_ptr<VX::Data::Legend> legend, int emblem) {
    info = std::move(legend);
    PlayerCard::Init(info, emblem);
    playerName->Set(info->stat.NAME());
    backNum->Set(Format("{0} / {1}", info->stat.BACK_NUM, info->stat.PositionDetail()));
    txtOverall->Set(std::to_string(info->overall));
    // No red stars: how far he was trained isn't known until his popup has been opened, so they would come and go.
    for (size_t i = 0; i < stars.size(); i++) stars[i]->SetActive(i < size_t(info->stat.GRADE));
    for (const Ref<Object>& star : redStars) star->SetActive(false);
    txtSeason->Set(kuJsonTable::getLocalData("Team_Lang", "INFOTEXT_SEASON_001") + " " +
                   std::to_string(info->seasonBegin));
}

void PlayerCardLegend::OnGetLegend() {
    VX::Http::Player::GetLegend(info->itemId, info->seasonBegin, Bind(this, [this] {
                                    if (IsShown()) Hub().Get<PopupPlayerLegend>().Open(info);
                                }));
}

// ---------------------------------------------------------------- The hall

void PanelLegend::Shown() {
    ShowHonours();
    if (!KnowsHonours()) VX::Http::Account::GetUserInfo(Data::Account.nick, Bind(this, &PanelLegend::ShowHonours));
    if (asked && !Data::LegendList.list.empty()) return ShowCards();  // a new legend empties the list
    VX::Http::Player::LegendList(Bind(this, [this](int errorCode) {
        if (errorCode <= 0) {
            asked = true;
            ShowCards();
        }
        ShowHonours();  // the figures may have come meanwhile
    }));
}

void PanelLegend::ShowCards() {
    const auto& legends = Data::LegendList.list;
    ShowRows(list, legends,
             [](PlayerCardLegend& card, const auto& legend) { card.Init(legend, Data::Account.emblem); });
    txtNone->SetActive(legends.empty());
}

/// The first page of the club's popup has asked for these figures. They are asked for again when they are another
/// club's because that request was refused, when a match has cleared them, or when the club has got another name.
bool PanelLegend::KnowsHonours() { return Data::RankingUserInfo.nick == Data::Account.nick; }

void PanelLegend::ShowHonours() {
    const auto& club = Data::RankingUserInfo;
    const bool known = KnowsHonours();
    const std::pair<const std::vector<Ref<Text>>&, const std::vector<int>&> lines[] = {
        {recordWinner, club.league_1st},
        {recordWinner2, club.league_2nd},
        {recordBestScore, club.league_top_score},
        {recordBest3Point, club.league_top_3point},
        {recordBestRebound, club.league_top_defense}};
    for (const auto& [texts, counts] : lines)
        for (size_t league = 0; league < texts.size(); league++) {
            const bool counted = known && league < counts.size();
            texts[league]->Set(counted ? std::to_string(counts[league]) : "–");
            Dim(*texts[league], !counted || counts[league] == 0);
        }
}

// ---------------------------------------------------------------- One of them

void PopupPlayerLegend::Open(std::shared_ptr<Data::Legend> who) {
    player = legend = std::move(who);
    InitCharacterPanel();
    InitStatPanel();
    OpenPopup();
}

/// Shows his name as it is written, and the overall rating with which he left, even when his other ratings aren't
/// known.
void PopupPlayerLegend::InitCharacterPanel() {
    PopupPlayer::InitCharacterPanel();
    txtName->Set(legend->stat.NAME());
    txtOverall->Set(std::to_string(legend->overall));
}

void PopupPlayerLegend::InitStatPanel() {
    PopupPlayer::InitStatPanel();
    txtAttendableSeason->Set(std::to_string(legend->seasonBegin));
}

void PopupPlayerLegend::InitRecordPanel() {
    panelStat->SetActive(false);
    SetShown(panelRecord, true);
    panelRecord->InitRecordPanel(*legend);
}
