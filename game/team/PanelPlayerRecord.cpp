/*
 * Fills the record panel from a player or from a legend. Both overloads of InitRecordPanel reduce
 * their source to one set of sums, a number of games and seven award counts, which ShowStats and
 * ShowAwards write out. An ordinary player is also kept in `player`, because the ring tab and the
 * ring popup ask the server for his rings later, by his item id.
 */
#include "game/team/PanelPlayerRecord.h"

#include "game/api/League.h"
#include "game/core/Format.h"
#include "game/lobby/MainUIManager.h"

/// Begins with the awards: the rings shown last may be another player's, or fewer than this one has by now.
void PanelPlayerRecord::Shown() { togglebtnArr[0]->Set(true); }

void PanelPlayerRecord::InitRecordPanel(std::shared_ptr<VX::Data::Player> who, bool bStatSeason) {
    // `who` is empty after the move, so the record has to be read through `player`.
    player = std::move(who);
    const PlayerRecord& record = player->record;
    if (bStatSeason)
        ShowStats(record.ThisSeason(), record.Game_S());
    else
        ShowStats(record.Career(), record.Game());
    // ShowAwards pairs counts and texts by index, so this order must stay that of its own array.
    ShowAwards({record.Season(), record.Game(), record.Regular(), record.PlayOff(), record.BestScorePlayer(),
                record.Best3P(), record.BestDef()});
}

void PanelPlayerRecord::InitRecordPanel(const VX::Data::Legend& legend) {
    tabs->SetActive(false);
    const PlayerRecordLegend& record = legend.recordLegend;
    ShowStats(record, record.Game);
    ShowAwards({record.Season, record.Game, record.Regular, record.PlayOff, record.BestScorePlayer, record.Best3P,
                record.BestDef});
}

void PanelPlayerRecord::ShowStats(const PlayerInstantRecord& sums, int games) {
    const Ref<Text> lines[] = {txtPTS, txtFGA, txtFGM, txtFGP, txt3PA, txt3PM,
                               txt3PP, txtREB, txtAST, txtFTA, txtFTM, txtFTP};
    // One index picks both the text and its line of `boxScore`, so the two arrays must keep the
    // same order.
    for (size_t i = 0; i < std::size(lines); i++) lines[i]->Set(MakeStatString(boxScore[i], sums, games));
}

std::string PanelPlayerRecord::MakeStatString(const BoxScoreLine& line, const PlayerInstantRecord& sums, int games) {
    const double value = line.Value(sums);
    // The fraction is cut off, not rounded: 48.9 is written as 48%.
    if (line.attempts) return Format("{0}%", int(value));
    // A sum of 250 in 20 games gives 12.5 with (250) behind it. Without games the mean is 0, which
    // avoids a division by zero.
    return Format("{0:0.#}  <color=mute>({1})</color>", games > 0 ? value / games : 0., std::lrint(value));
}

void PanelPlayerRecord::ShowAwards(const std::array<int, 7>& counts) {
    const Ref<Text> texts[] = {txtSeason,     txtGame,       txtRegularSeason, txtPlayOff,
                               txtBestScorer, txtBest3Point, txtBestDefender};
    for (size_t i = 0; i < counts.size(); i++) texts[i]->Set(std::to_string(counts[i]));
}

/// Is also called for the tab that is switched off.
void PanelPlayerRecord::SelectTab(int tab) {
    if (!togglebtnArr[size_t(tab)]->IsOn()) return;
    AwardsPanel->SetActive(tab == 0);
    ChampionsRingPanel->SetActive(tab == 1);
    if (tab == 0 || !player) return;
    // The rings known so far appear at once, and are drawn again when the request calls back.
    OpenChampionRing(*player);
    VX::Http::League::GetVRing(player->itemId, Bind(this, [this] { OpenChampionRing(*player); }));
}

void PanelPlayerRecord::OpenPopupChampionRing() {
    VX::Http::League::GetVRing(player->itemId, Bind(this, [this](int errorCode) {
                                   // An error code above 0 means failure. The panel may also have
                                   // been left while the request was under way, and then no popup
                                   // should come up.
                                   if (errorCode <= 0 && IsShown())
                                       Hub().Get<PopupChampionRing>().OpenChaimpionPopup(player);
                               }));
}
