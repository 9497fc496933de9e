/*
 * Holds three separate parts of the minigame pages to their results: reading and applying number
 * blocks, counting towards an advert, and cutting a path into dashes. The advert counts live in
 * Preferences and the skip flag in the shared account, so that test sets up both before it plays;
 * the other two only pass values in and compare what comes back.
 */
#include <gtest/gtest.h>

#include "engine/services/Preferences.h"
#include "game/minigames/CustomUILineRenderer.h"
#include "game/minigames/PageMinigame1.h"
#include "game/minigames/PageMiniGameAdSO.h"
#include "game/records/Account.h"

namespace {

// A block without a sign adds, and so does one that starts with a letter: "x2" turns 7 into 9.
// Division drops the remainder, and the last product is held at 999,999,999.
TEST(NumberHop, ABlockIsReadLabelledAndLandedOn) {
    const struct {
        const char *block, *label;
        int64_t before, after;
    } cases[] = {{"+5", "+5", 3, 8},  {"5", "+5", 3, 8},
                 {"-3", "-3", 1, -2}, {"*2", "x2", 7, 14},
                 {"/2", "÷2", 7, 3},  {"x2", "+2", 7, 9},
                 {"/0", "÷0", 7, 0},  {"?", "+0", 7, 7},
                 {"", "+0", 7, 7},    {"*999999999", "x999999999", 999'999'999, 999'999'999}};
    for (const auto& [block, label, before, after] : cases) {
        const Minigame1Calc calc = Minigame1Calc::Read(block);
        EXPECT_EQ(calc.Label(), label) << block;
        EXPECT_EQ(calc.Land(before), after) << block;
    }
}

TEST(StageAdverts, ComeAfterEveryThirdWinAndLaterAfterEveryThirdResult) {
    VX::Data::Account.IsSkipInterstitial = true;  // then only the count shows that one was due
    const struct {
        int stage, stars;
        const char* counter;
        std::array<int, 4> counts;  // after each of four results
    } cases[] = {{6, 3, "InterstitialClear", {0, 0, 0, 0}},  {7, 1, "InterstitialClear", {1, 2, 0, 1}},
                 {40, 0, "InterstitialClear", {0, 0, 0, 0}}, {40, 0, "InterstitialAny", {0, 0, 0, 0}},
                 {41, 0, "InterstitialAny", {1, 2, 0, 1}},   {220, 3, "InterstitialAny", {1, 2, 0, 1}}};
    for (const auto& [stage, stars, counter, counts] : cases) {
        // The stored counts are cleared for each row, so one stage can't inherit from another; 1,
        // 2, 0 then shows the third result starting the count again.
        PageMiniGameAdSO::ForgetInterstitials();
        PageMiniGameAdSO played;
        played.CurrentStage = stage;
        for (const int count : counts) {
            bool goesOn = false;
            played.Interstitial(stars, [&] { goesOn = true; });
            EXPECT_TRUE(goesOn);
            EXPECT_EQ(Preferences::Int(counter), count) << "stage " << stage;
        }
    }
}

TEST(StagePath, DashesFollowTheLineAtEvenDistances) {
    const auto dashes = [](std::vector<glm::vec2> line) { return CustomUILineRenderer::Dashes(line, 8, 21); };
    EXPECT_TRUE(dashes({{5, 5}}).empty());
    EXPECT_TRUE(dashes({{0, 0}, {29, 0}}).empty()) << "too short";
    EXPECT_TRUE(dashes({{3, 3}, {3, 3}}).empty());
    // Steps of zero length would never reach the end of the line, so they must yield nothing.
    EXPECT_TRUE(CustomUILineRenderer::Dashes(std::vector<glm::vec2>{{0, 0}, {99, 0}}, 0, 0).empty());

    const auto straight = dashes({{0, 0}, {10, 0}, {110, 0}});
    // Stops here if the second dash is missing, as it is indexed below. A third would begin at 100
    // and need 129, past the end at 110.
    ASSERT_EQ(straight.size(), 2u);
    EXPECT_EQ(straight[0][1], glm::vec2(29, 0)) << "counted from the beginning, across a corner";
    EXPECT_EQ(straight[1][0], glm::vec2(50, 0));
    EXPECT_EQ(straight[1][1], glm::vec2(79, 0));
}

}  // namespace
