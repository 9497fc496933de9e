/*
 * Connects the arena's ranking page to a paged list that draws both weeks with the same rows.
 * Created sets the view once, Shown opens this week's list, and the two toggles change the source.
 * The lobby's tabs are hidden while the page is shown and come back in Hidden.
 */
#include "game/competitions/PageArenaRanking.h"

#include "game/competitions/PageArena.h"
#include "game/lobby/MainUIManager.h"
#include "game/match_screens/PlayPage.h"
#include "game/people/MatchTexts.h"

void PageArenaRanking::Created() {
    ranking.view = {.list = scrollRect,
                    .row = row,
                    .empty = nobody,
                    .nobody = notText,
                    .fill = [](Object& row, const auto& club) { row.Get<ArenaPanel>()->InitRankingPanel(*club); },
                    .own = [this](const auto& club) { myArenaRankingPanel->InitMyRankingPanel(club); }};
}

void PageArenaRanking::Shown() {
    MainUIManager::ShowTabs(false);
    daysText->Set(MatchTexts::Day());
    // Set silently, so that the toggles' handlers don't run and the list is opened just once, by
    // the call below.
    rankingButton->SetSilently(true);
    lastSeasonButton->SetSilently(false);
    Open(PagedRanking::arenaThisWeek);
}

void PageArenaRanking::Hidden() {
    ranking.Close();
    MainUIManager::ShowTabs(true);
}

void PageArenaRanking::Open(const PagedRanking::Source& week) {
    // An empty entry resets the own row, which would otherwise show the other week's place until
    // the new answer is in.
    myArenaRankingPanel->InitMyRankingPanel(nullptr);
    ranking.Open(week);
}

void PageArenaRanking::OnClickRankingButton(bool on) {
    // Choosing one toggle switches the other off, and only the one going on may open a list.
    if (!on) return;
    Open(PagedRanking::arenaThisWeek);
}

void PageArenaRanking::OnClickLastRankingButton(bool on) {
    if (!on) return;
    Open(PagedRanking::arenaLastWeek);
}

void PageArenaRanking::OnClickBackButton() { Tab().Get<PageArena>().ShowRivals(); }
