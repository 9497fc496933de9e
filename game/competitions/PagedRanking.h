/// A long ranking of clubs: fifty rows at first, and fifty more whenever the user reaches their end.
///
///     PagedRanking ranking;  // a member of the screen
///
///     void Created() override {
///         ranking.view = {.list = scrollRect, .row = row, .empty = nobody, .nobody = notText, .fill = ..., ...};
///     }
///     void OnClickRankingButton() { ranking.Open(PagedRanking::arenaThisWeek); }
///     void Hidden() override { ranking.Close(); }
///
/// Answers that come after another list was opened, or after this one was closed, are ignored.
#pragma once

#include "engine/canvas/Controls.h"
#include "engine/core/Routine.h"
#include "game/api/Ranking.h"
#include "game/records/Ranking.h"

class PagedRanking {
public:
    /// What the server is asked, and the record in which the answers gather.
    struct Source {
        const VX::Http::Operation<int, int>& page;
        const VX::Http::Operation<>& ownRow;
        VX::Data::RankingHolder& record;
        const char* nobody = "INFOTEXT_NOTHING";  // says that there are no clubs
        friend bool operator==(const Source& a, const Source& b) { return &a.record == &b.record; }
    };
    static const Source arenaThisWeek, arenaLastWeek, clubsThisWeek, clubsOfAllTime;

    using Club = std::shared_ptr<VX::Data::RankingInfo>;
    /// The parts of a screen that show the ranking.
    struct View {
        Ref<Scroll> list;
        Ref<Object> row;    // the template
        Ref<Object> empty;  // stands in an empty list
        Ref<Text> nobody;   // inside `empty`: why the list is empty
        std::function<void(Object& row, const Club& club)> fill;
        std::function<void(const Club& club)> own;  // the user's own club, or none
    };
    View view;

    PagedRanking() = default;
    PagedRanking(const PagedRanking&) = delete;
    ~PagedRanking() { showing.Cancel(); }

    /// Shows this ranking from the top, as the server has it now.
    void Open(const Source& source);
    /// Takes all rows away.
    void Close();

private:
    static constexpr int pageLength = 50, longest = 200;
    static constexpr float pause = 1;  // real seconds between a page and the request for the next one

    void AskForPage();
    void ShowPage();
    void ShowWhyEmpty(int errorCode);
    void EndPause();

    const Source* shown = nullptr;
    Cancellation showing;  // of the open list; each opening renews it
    bool waiting = false;  // for a page, or for the pause after it
    int asked = 0;         // places asked for so far
    std::vector<Ref<Object>> rows;
    size_t filled = 0;  // how many of the rows are filled
};
