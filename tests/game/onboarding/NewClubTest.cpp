/*
 * Checks what a new club is given: a made-up name, and the player cards offered round by round.
 * The picks made so far are all that PlayerSelect is told, so the second test follows each opening
 * card by growing that list, and reads the offered players' grades, skills and positions from the
 * loaded tables.
 */
#include <gtest/gtest.h>

#include "game/core/kuJsonTable.h"
#include "game/onboarding/PlayerPick.h"
#include "game/onboarding/Tables.h"
#include "game/onboarding/Title.h"

/// The server refuses names that break its rules, and those that another club has.
TEST(NewClubTest, GuestNamesAreClubNames) {
    std::set<std::string> names;
    for (int i = 0; i < 1000; i++) {
        const std::string name = Title::MakeGuestNick(), rest = name.substr(4);
        EXPECT_EQ(name.substr(0, 4), "TEAM");
        EXPECT_EQ(rest.size(), 6u);
        const auto letters = std::ranges::count_if(rest, [](char c) { return c >= 'a' && c <= 'z'; });
        const auto digits = std::ranges::count_if(rest, [](char c) { return c >= '0' && c <= '9'; });
        EXPECT_EQ(letters + digits, 6) << name;
        EXPECT_TRUE(letters >= 1 && letters <= 4) << name;
        names.insert(name);
    }
    // Up to 19 repeats in the thousand are tolerated.
    EXPECT_GT(names.size(), 980u) << "a device tries only a few";
}

/// Whatever is picked, there are a centre, two forwards and two guards, and nobody comes twice.
TEST(NewClubTest, EveryRoadLeadsToAValidFive) {
    LoadTables();
    for (int first = 1; first <= 4; first++) {
        // Cards count from 1 and the array from 0, hence the step down.
        const int firstId = PlayerSelect({}).P[size_t(first) - 1];
        std::set<int> offered = {firstId};
        std::multiset<int> positions = {kuJsonTable::getInt("Player", firstId, "POSTION", 0)};
        // The list grows from one pick to five, so four more rounds are asked for. Card 1 is taken
        // each time, which is enough for the positions because the cards of a round share one.
        for (std::vector<int> picks = {first}; picks.size() < 5; picks.push_back(1)) {
            std::set<int> ofRound;
            for (const int id : PlayerSelect(picks).P) {
                // Every card of the round is remembered, taken or not, so a player passed over
                // can't be offered again later.
                EXPECT_TRUE(offered.insert(id).second) << id << " comes twice after card " << first;
                EXPECT_LE(kuJsonTable::getInt("Player", id, "GRADE", 0), 2);
                EXPECT_GT(kuJsonTable::getInt("Player", id, "S_SKILL", 0), 0);
                ofRound.insert(kuJsonTable::getInt("Player", id, "POSTION", 0));
            }
            ASSERT_EQ(ofRound.size(), 1u) << "all four play the same position";
            positions.insert(*ofRound.begin());
        }
        EXPECT_EQ(positions, (std::multiset<int>{1, 2, 2, 3, 3})) << "after card " << first;
    }
}
