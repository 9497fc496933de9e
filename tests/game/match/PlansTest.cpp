/*
 * Checks the plans drawn up for a match: how a quarter is shared out, which plays fill it, and at
 * which attacks set plays and free throws fall due. The tests fill their input by hand or from the
 * match tables, call a planner and look at the lists it returns or leaves in PlayInfo. Drawing a
 * quarter is preceded by LoadMatchTables, and a test that changes a row loads them again. Where
 * more than one plan is right, limits are checked instead of exact values.
 */
#include "game/match/PosetionPlans.h"

#include <gtest/gtest.h>

#include "game/match/Simulation.h"

using DuePoints = std::vector<PlayInfo::DuePoint>;

// A half goes to the even number: 25 percent of 10 is 2.5 and gives 2, four times that is 8, so
// the first gets the missing 2 and ends at 4. The first also gives back what is too much: 60 and
// 60 percent of 10 make 12, and it keeps 4.
TEST(Plans, SharesRoundToTheEvenNumberAndTheFirstMakesUpForIt) {
    struct {
        std::array<int, 4> percent;
        int count;
        std::array<int, 4> shares;
    } cases[] = {
        {{25, 25, 25, 25}, 10, {4, 2, 2, 2}}, {{10, 45, 25, 20}, 15, {1, 7, 4, 3}}, {{0, 50, 50, 0}, 5, {0, 3, 2, 0}},
        {{0, 0, 0, 0}, 3, {3, 0, 0, 0}},      {{60, 60, 0, 0}, 10, {4, 6, 0, 0}},   {{30, 25, 25, 20}, 0, {0, 0, 0, 0}},
    };
    for (const auto& [percent, count, shares] : cases) EXPECT_EQ(Shares(percent, count), shares);
}

TEST(Plans, AQuarterHoldsWhatWasDrawnAndNothingTwice) {
    LoadMatchTables();
    for (int offense = 1; offense <= 10; offense++) {
        std::vector<int> quater = MakeQuaterList(offense, {16, 3});
        EXPECT_EQ(quater.size(), 19u);
        std::ranges::sort(quater);
        EXPECT_EQ(std::ranges::adjacent_find(quater), quater.end());
    }
    // More than the lists hold: it takes all there are.
    EXPECT_GT(MakeQuaterList(1, {400, 60}).size(), 60u);
}

TEST(Plans, AnOffenceDrawsFromTheListsOfItsFamily) {
    LoadMatchTables();
    const auto offense = TacticsOffense::Get(1);
    for (int family = 1; family <= TacticsList::families; family++) {
        offense->FAMILY = family;
        std::vector<int> own;
        for (int list = 1; list <= 5; list++)
            std::ranges::copy(TacticsList::Get(family, list), std::back_inserter(own));
        // A count of 0 would be a play from a foreign family, 2 one that stands twice in the
        // family's lists.
        for (int play : MakeQuaterList(1, {16, 3}))
            EXPECT_EQ(std::ranges::count(own, play), 1) << family << ' ' << play;
    }
    // FAMILY was overwritten in the shared row of offence 1, which would otherwise reach the tests
    // that follow.
    LoadMatchTables();
}

TEST(Plans, SetPlaysAreSpreadOverTheMatch) {
    VX::Data::Rows<VX::Data::SetPlayInfo> plays;
    for (int id = 1; id <= 3; id++) {
        plays.push_back(std::make_shared<VX::Data::SetPlayInfo>());
        plays.back()->id = id;
        plays.back()->used = id != 2;
    }
    PlayInfo side;
    side.posetion.fill(std::vector<int>(20, 1));
    MakeSetPlayList(side, plays);
    EXPECT_EQ(side.posetionSetPlay, (std::vector{1, 3}));
    ASSERT_EQ(side.posetionSetPlayQuater.size(), 2u);
    for (const auto& [quater, at] : side.posetionSetPlayQuater) EXPECT_TRUE(at == 5 || at == 10 || at == 15);
    EXPECT_LE(side.posetionSetPlayQuater[0].quater, side.posetionSetPlayQuater[1].quater);

    // Without plays the plan of the call before has to go, not stay behind.
    MakeSetPlayList(side, {});
    EXPECT_TRUE(side.posetionSetPlayQuater.empty());
}

TEST(Plans, OneAttackInTwentyIsATripToTheLineAndNoTwoComeTogether) {
    PlayInfo me, other;
    const auto all = [&] {
        DuePoints points;
        for (const PlayInfo* side : {&me, &other})
            for (const DuePoints* trips : {&side->posetionFreeThrowQuater, &side->posetionFreeThreeThrowQuater})
                points.insert(points.end(), trips->begin(), trips->end());
        return points;
    };
    // Four quarters of 20 are 80 attacks and make 4 trips; four of 7 are 28, which would be 1.4
    // and makes 1.
    struct {
        int length;
        size_t trips, threeShots;  // of each side
    } matches[] = {{20, 4, 1}, {11, 2, 1}, {10, 2, 1}, {7, 1, 0}};
    for (const auto& [length, planned, threeShots] : matches) {
        me.posetion.fill(std::vector<int>(size_t(length), 1));
        other.posetion = me.posetion;
        MakeFreeThrowLists(me, other);
        DuePoints points = all();
        EXPECT_EQ(points.size(), 2 * planned);
        for (const PlayInfo* side : {&me, &other}) {
            EXPECT_EQ(side->posetionFreeThrowQuater.size(), planned - threeShots);
            EXPECT_EQ(side->posetionFreeThreeThrowQuater.size(), threeShots);
        }
        std::set<int> quaters;
        // all() puts the trips of me first, so these are his alone; up to four of them must lie in
        // different quarters.
        for (const auto& point : DuePoints(points.begin(), points.begin() + int(planned))) quaters.insert(point.quater);
        EXPECT_EQ(quaters.size(), std::min<size_t>(planned, 4));
        for (const auto& point : points) {
            EXPECT_TRUE(point.at >= 2 && point.at < length);
            EXPECT_EQ(std::ranges::count(points, point), 1);
        }
        const DuePoints& trips = me.posetionFreeThrowQuater;  // one that waits behind a later one comes right after it
        EXPECT_TRUE(std::ranges::is_sorted(trips, {}, [](auto& trip) { return std::pair(trip.quater, trip.at); }));
    }
    me.posetion.fill({1, 2, 3});  // room for one trip a quarter, and the first side takes it
    other.posetion = me.posetion;
    MakeFreeThrowLists(me, other);
    EXPECT_EQ(all().size(), 1u);
}
