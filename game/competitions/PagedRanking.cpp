/*
 * Loads a long club ranking page by page into one scroll list. Opening it resets the old state,
 * then asks for the first page and the user's own row; reaching the end of the list asks for the
 * next page. The answers and the pause timer carry a copy of `showing` and give up once it is
 * cancelled, so a late one can't touch a newer list.
 */
#include "game/competitions/PagedRanking.h"

#include "game/core/kuJsonTable.h"
#include "game/core/ScreenParts.h"

namespace Data = VX::Data;
using namespace VX::Http::Ranking;

const PagedRanking::Source PagedRanking::arenaThisWeek{GetDualRanking, GetMyDualRanking, Data::DualRanking};
const PagedRanking::Source PagedRanking::arenaLastWeek{GetPrevDualRanking, GetMyPrevDualRanking, Data::DualRankingPrev};
const PagedRanking::Source PagedRanking::clubsThisWeek{GetWeekRanking, GetMyWeekRanking, Data::WeekRanking,
                                                       "INFO_WEEKRANKING_NOTHING"};
const PagedRanking::Source PagedRanking::clubsOfAllTime{GetUserRanking, GetMyUserRanking, Data::UserRanking};

void PagedRanking::Open(const Source& source) {
    Close();
    shown = &source;
    source.record.ranking.ClearList();
    view.list->OnMove([this](float position) {
        if (position <= 0) AskForPage();
    });
    AskForPage();
    source.ownRow([this, mine = showing](int, const Json&) {
        if (!mine.Cancelled()) view.own(shown->record.ranking.myRankInfo);
    });
}

void PagedRanking::Close() {
    showing.Renew();
    shown = nullptr;
    waiting = false;
    asked = 0;
    filled = 0;
    for (const Ref<Object>& row : rows) row->SetActive(false);
    // By now `shown` is null, so a move reported by this jump asks for nothing.
    view.list->SetPosition(1);
    SetShown(view.empty, false);
}

void PagedRanking::AskForPage() {
    if (!shown || waiting || asked >= longest) return;
    waiting = true;
    asked += pageLength;
    // `asked` already includes the new page: for the second one it is 100, and places 51 to 100
    // are requested.
    shown->page(asked - pageLength + 1, asked, [this, mine = showing](int errorCode, const Json&) {
        if (mine.Cancelled()) return;
        ShowPage();
        if (filled == 0) ShowWhyEmpty(errorCode);
    });
}

/// Shows the page that has arrived, if any: after a refusal, the record holds no new rows.
void PagedRanking::ShowPage() {
    const size_t before = filled;
    for (const Club& club : shown->record.ranking.list) {
        // The record gathers earlier pages too, so only places of the latest page pass.
        if (club->rank <= asked - pageLength || club->rank > asked) continue;
        // Closing only hides the rows, so they are reused, and the template is copied only when
        // they run out.
        if (filled == rows.size()) rows.push_back(view.row->Copy());
        rows[filled]->SetActive(true);
        view.fill(*rows[filled++], club);
    }
    if (filled - before < pageLength) return;  // the last page: `waiting` stays on, and no other is asked for
    AfterReal(pause, [this, mine = showing] {
        if (!mine.Cancelled()) EndPause();
    });
}

void PagedRanking::ShowWhyEmpty(int errorCode) {
    view.nobody->Set(errorCode > 0 ? kuJsonTable::getLocalData("OS_error_Lang", errorCode)
                                   : kuJsonTable::getLocalData("Rank_Lang", shown->nobody));
    SetShown(view.empty, true);
}

void PagedRanking::EndPause() {
    waiting = false;
    if (view.list->Position() <= 0) AskForPage();  // the user has reached the end meanwhile
}
