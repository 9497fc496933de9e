/*
 * Pins down how a ball number and a power give a rating, and which way of missing or scoring is
 * then shown.
 */
#include "game/minigames/ContestAim.h"

#include <gtest/gtest.h>

namespace {

using enum ContestAim::Rating;

// Powers a thousandth apart fall on either side of an edge: for ball 0, 0.636 is still Great and
// 0.637 already High.
TEST(ContestAim, MarksIncludeTheirEdges) {
    constexpr struct {
        int ball;
        float power;
        ContestAim::Rating rating;
    } shots[] = {{0, 0.560f, Missed}, {0, 0.561f, Low},  {0, 0.597f, Great},  {0, 0.636f, Great},
                 {0, 0.637f, High},   {0, 0.668f, High}, {0, 0.669f, Missed}, {1, 0.520f, Great},
                 {2, 0.520f, Missed}, {3, 0.506f, High}, {4, 0.430f, Great},  {4, 0.f, Missed}};
    for (const auto& [ball, power, rating] : shots) EXPECT_EQ(ContestAim{ball}.Rate(power), rating) << ball << power;
}

/// The farther from the mark, the worse it looks; only just beside it the iron decides.
TEST(ContestAim, AMissLooksAsItWasThrown) {
    using enum ShotFailType;
    const ContestAim aim{0};
    EXPECT_EQ(aim.Miss(0), MiniAir2);
    EXPECT_EQ(aim.Miss(0.3f), Bank);
    EXPECT_EQ(aim.Miss(0.8f), HitRimFront);
    EXPECT_EQ(aim.Miss(1), MiniAirThrow5);
    // Near the mark three answers are allowed, so the question is put thirty times to catch a
    // stray one.
    for (int i = 0; i < 30; i++) {
        const ShotFailType near = aim.Miss(0.7f);
        EXPECT_TRUE(near == RimFrontToBackBoard || near == HitRimSide || near == HitRimSideOnce);
        EXPECT_NE(aim.Make(0.57f), ShotSuccessType::CleanShot);
    }
    EXPECT_EQ(aim.Make(0.6f), ShotSuccessType::CleanShot);
}

}  // namespace
