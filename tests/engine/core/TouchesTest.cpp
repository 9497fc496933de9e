#include "engine/core/Touches.h"

#include <gtest/gtest.h>

namespace {

/// What the frame tells: finger and phase of each touch.
std::string Next() {
    Touches::Next();
    std::string told;
    for (const Touch& touch : Touches::Now()) told += std::to_string(touch.finger) + "bmse"[touch.phase] + " ";
    return told;
}

}  // namespace

TEST(TouchesTest, EveryTapBeginsAndEndsInFramesOfItsOwn) {
    Touches::Down(1, {10, 10});
    Touches::Up(1);
    Touches::Down(2, {50, 10});  // a quick player, all of it between two frames
    Touches::Up(2);
    EXPECT_EQ(Next(), "1b ");
    EXPECT_EQ(Next(), "1e ");
    EXPECT_EQ(Next(), "2b ");
    EXPECT_EQ(Touches::Now()[0].place, glm::vec2(50, 10));
    EXPECT_EQ(Next(), "2e ");
    EXPECT_EQ(Next(), "");
}

TEST(TouchesTest, ASecondFingerCountsOnlyWhenItIsWanted) {
    for (bool multi : {false, true}) {
        Touches::SetMulti(multi);
        Touches::Down(0, {0, 0});
        Touches::Down(1, {100, 0});
        EXPECT_EQ(Next(), multi ? "0b 1b " : "0b ");
        Touches::Move(1, {120, 0});  // a pinch: the first finger rests
        Touches::Move(1, {140, 0});
        EXPECT_EQ(Next(), multi ? "0s 1m " : "0s ");
        EXPECT_EQ(Touches::Now().back().moved.x, multi ? 40 : 0);
        Touches::Up(1);
        Touches::Up(0);
        EXPECT_EQ(Next(), multi ? "0e 1e " : "0e ");
        EXPECT_EQ(Next(), "");
    }
    Touches::SetMulti(false);
}
