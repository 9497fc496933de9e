/// What the club plays for in its season, as home and the pages round a match tell it.
#pragma once

#include "game/core/ScreenParts.h"

/// Shows the club and the next place that pays more, or the round of the playoffs that comes next. With room for one
/// row, it only shows the club that has to be caught.
class SeasonGoal : public Component {
public:
    /// Reads the table as it stands now. Hides itself when there is nothing to tell.
    void Show();

    /// False on the last day: the playoffs follow, and nobody knows yet against whom.
    static bool KnowsTomorrow();
    /// What the next game of the season, against that rival, can change in the table; empty when it changes nothing.
    static std::string Stake(const std::string& rival);
    /// Tells that the rival has won the last game against the club, as the season's log has it; else empty.
    static std::string Rematch(const std::string& rival);

private:
    std::vector<Ref<Image>> clubs, emblems;  // one of them his
    std::vector<Ref<Text>> places, nicks, points, prizes;

    NAMES(SeasonGoal, clubs, emblems, places, nicks, points, prizes)
};
