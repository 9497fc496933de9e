// The ranking page's last tab: all clubs of the game, by what they have earned this week or ever.

#include "game/api/Account.h"
#include "game/competitions/Rank.h"
#include "game/core/ScreenParts.h"

// Tells the paged list how to draw itself, so this has to be done before OpenClubs is used. Rows
// of the list pass -1 as the limit, and only the user's own row passes limitRank.
void Rank::Created() {
    constexpr int limitRank = 200;  // longer lists aren't loaded
    clubs.view = {.list = userRankingContent,
                  .row = row,
                  .empty = nobody,
                  .nobody = nothingWeekText,
                  .fill = [](Object& row, const auto& club) { row.Get<RankPanel>()->InitUserRanking(club, -1); },
                  .own =
                      [this](const auto& club) {
                          // The own row stays hidden when there is no entry for the club or its
                          // rank is 0.
                          SetShown(myRankPanel, club && club->rank > 0);
                          if (club && club->rank > 0) myRankPanel->InitUserRanking(club, limitRank);
                      }};
}

void Rank::OnReleaseTab2() {
    OpenClubs(weekToggle->IsOn() ? PagedRanking::clubsThisWeek : PagedRanking::clubsOfAllTime);
}

void Rank::OnClickWeekButton() {
    // A toggle that has just been switched off must not open its list, so the handler acts only
    // while its own toggle is on.
    if (weekToggle->IsOn()) OpenClubs(PagedRanking::clubsThisWeek);
}

void Rank::ShowUserRanking() {
    if (AllTimeToggle->IsOn()) OpenClubs(PagedRanking::clubsOfAllTime);
}

void Rank::OpenClubs(const PagedRanking::Source& source) {
    // Whatever still hangs on the former opening is called off before the new list is asked for.
    opened.Cancel();
    const bool week = source == PagedRanking::clubsThisWeek;
    SetShown(WeekDescText, week);
    SetShown(AllTimeDescText, !week);
    // The notice and the own row belong to the list shown before, so they are hidden until the new
    // one brings its own.
    SetShown(panelNothing, false);
    SetShown(myRankPanel, false);
    clubs.Open(source);
    VX::Http::Account::EventLog("RANK_CLUB", VX::Http::Account::bSendUser);
}
