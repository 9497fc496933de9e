/*
 * Feeds replies in the server's form to the shared records and checks what they make of them:
 * clamped values, regrown counts, queued rewards and mission progress. The records are global and
 * a new reply is laid over what the last one left, so within a test the order of the calls is part
 * of the case. The Club fixture stops the clock beforehand and forgets the account afterwards,
 * which is what lets exact times and amounts be expected here.
 */
#include "game/records/Account.h"

#include "engine/core/Loop.h"
#include "game/records/AdReward.h"
#include "game/records/Alarms.h"
#include "game/records/Badge.h"
#include "game/records/BattlePass.h"
#include "game/records/Built.h"
#include "game/records/Competitions.h"
#include "game/records/Inventory.h"
#include "game/records/Minigame.h"
#include "game/records/Missions.h"
#include "game/records/PlayerList.h"
#include "game/records/Ranking.h"
#include "game/records/Reward.h"
#include "tests/game/records/Club.h"

namespace VX::Data {
namespace {

TEST_F(Club, TheLoginReplyFillsTheRecords) {
    // Fill goes through the login reply after the playoffs one, so the account, players and deck
    // are compared with the later of the two.
    Fill(Replies());
    const Json login = Replies()["/account/info"];
    EXPECT_EQ(Account.nick, "Hoopers");
    EXPECT_EQ(PlayerList.list.size(), login["player"]["list"].Size());
    EXPECT_EQ(Deck.main, login["deck"]["main"].Ints());
    // Turns a team into the ids of its players in their order, so that a player in the wrong slot
    // fails as well as a missing one.
    const auto slots = [](const Rows<Player>& team) {
        std::vector<int> ids;
        for (const auto& player : team) ids.push_back(player->itemId);
        return ids;
    };
    EXPECT_EQ(slots(PlayerList.GetMainTeam()), Deck.main);
    EXPECT_EQ(slots(PlayerList.GetSubTeam()), Deck.sub);
    EXPECT_EQ(LeagueRanking.ranking.myRankInfo->nick, "Hoopers");
    EXPECT_EQ(Built.CountOwnBuilding(), int(login["built"]["list"].Size()));
    EXPECT_EQ(League.oppInfo->main.size(), 5u);
    EXPECT_EQ(League.oppInfo->stats[9].size(), 10u);
    EXPECT_EQ(Account.seasonEndTime, LocalTime::FromServer("2027-01-18 00:00:00"));
    EXPECT_EQ(LeaguePlayoff.table.winTable, (std::vector{2, 2, 4}));
    EXPECT_TRUE(Account.IsSkipRewardAds()) << "champions have the diamond pass";
}

TEST_F(Club, TheAccountReadsOddReplies) {
    const auto read = [](const char* reply) { Account.SetData(Json::Parse(reply)); };
    // Each field has its own way out: below zero becomes zero, 15 is read as tenths and gives 1.5,
    // and experience with a maximum of 0 is 0. The cash is more than 32 bits can hold.
    read(R"({"money":-1, "cash":5000000000, "multi":15, "exp":7, "maxExp":0, "tuto_step_v2":2, "badge1":3, "badge2":4,
             "facebookId":null, "endTime":"soon"})");
    EXPECT_EQ(Account.money, 0u);
    EXPECT_EQ(Account.cash, 5'000'000'000u);
    EXPECT_EQ(Account.dollarRewardMultiply, 1.5f);
    EXPECT_EQ(Account.exp, 0);
    EXPECT_EQ(Account.tutorial_step, 0) << "the first steps begin anew";
    EXPECT_EQ(Account.badge, std::vector(3, 0)) << "three or none";
    EXPECT_FALSE(Account.IsConnectAnyPlatform()) << "no id is no link";
    EXPECT_EQ(Account.seasonEndTime.state, LocalTime::Empty);

    // The block of stamina in its own object, then beside the rest, where there is less of it.
    read(R"({"stamina":{"stamina":5, "staminaGemCount":2, "luckyshotTicket":3}, "interstitial_level":0})");
    EXPECT_EQ(Account.stamina, 5);
    EXPECT_EQ(Account.interstitial_level, 0);
    Preferences::Set("TUTO_STEP", 9);
    // What a reply leaves out is not treated alike: staminaGemCount keeps the 2 from before, while
    // interstitial_level goes from 0 to 2. The tutorial step stored on the device, 9, wins over
    // the reply's 5.
    read(R"({"stamina":4, "tuto_step_v2":5, "skipRewardAds":1})");
    EXPECT_EQ(Account.stamina, 4);
    EXPECT_EQ(Account.staminaGemCount, 2);
    EXPECT_EQ(Account.tutorial_step, 9);
    EXPECT_EQ(Account.interstitial_level, 2);

    // The account's own flag and the pass are two separate grounds, and either is enough. The two
    // pass replies differ only in their fourth value, 0 and 2, and only the second one grants the
    // skip by itself.
    BattlePass.SetData(Json::Parse(R"({"info":[1, 0, 1, 0, "", 10]})"));
    EXPECT_TRUE(Account.IsSkipRewardAds()) << "the server had allowed it, whatever the pass says";
    read(R"({"skipRewardAds":0})");
    EXPECT_FALSE(Account.IsSkipRewardAds());
    BattlePass.SetData(Json::Parse(R"({"info":[1, 0, 1, 2, "", 10]})"));
    EXPECT_TRUE(Account.IsSkipRewardAds());

    Account.money = 10;
    // A refusal must take nothing, or the 10 asked for next would no longer be there.
    EXPECT_FALSE(Account.UseMoney(11));
    EXPECT_TRUE(Account.UseMoney(10));
    EXPECT_EQ(Account.money, 0u);
}

TEST_F(Club, GrantsWaitInBatchesAndBalancesChangeAtOnce) {
    // The two plays differ in their seventh value, 5 and 6. The rise from level 4 to 6 further
    // down must make just one of them new.
    SetPlay.SetData(Json::Parse(R"({"list":[[1,2,9,0,0,0,5,1,0], [2,2,9,0,0,0,6,1,0]]})"));
    Account.level = 4;
    Reward.Clear();
    // The "result" and "asset" parts carry new totals and not additions: cash becomes 1050 and not
    // 50 more, and cures become 5 although 3 are granted. They apply at once, while the grants
    // themselves wait in a batch to be shown.
    Reward.SetData(Json::Parse(R"({"reward":{"chestId":3,
        "cure":[{"reward":{"type":10, "value":3}}],
        "cash":[{"reward":{"type":2, "value":50}, "result":{"cash":1050, "ticket2":4}}]},
        "asset":{"pill":7, "cure":5, "level":6}})"));
    Reward.SetData(Json::Parse(R"({"money":[{"reward":{"type":1, "value":8}}], "chestId":0})"));
    Reward.SetData(
        Json::Parse(R"({"result":{}, "reward":{"money":[{"reward":{"type":1}}]}})"));  // "result" counts first
    EXPECT_EQ(Account.cash, 1050u);
    EXPECT_EQ(Account.chip[2], 4);
    EXPECT_EQ(Inventory.GetNum(RewardType::Cure), 5);
    EXPECT_EQ(Inventory.GetNum(RewardType::Pill), 0) << "only what is held";
    EXPECT_TRUE(Account.bLevelUp);
    EXPECT_EQ(SetPlay.CountNew(), 1) << "what level 6 unlocks";

    // Each call brings up the next waiting batch. Two come and then no more, so the third reply,
    // whose empty "result" was read instead of its "reward", has queued nothing.
    ASSERT_TRUE(Reward.SetNextRewardList());
    EXPECT_EQ(Reward.chestId, 3);
    EXPECT_EQ(Reward.Pop()->num, 50) << "gems before cures";
    EXPECT_EQ(Reward.Pop()->type, RewardType::Cure);
    EXPECT_FALSE(Reward.Pop());
    ASSERT_TRUE(Reward.SetNextRewardList());
    EXPECT_EQ(Reward.list.front().num, 8);
    EXPECT_FALSE(Reward.SetNextRewardList());

    // As with money, asking for too much leaves the number alone, so all 5 can still be used. For
    // something not held even a use of 0 is refused.
    EXPECT_FALSE(Inventory.UseNum(RewardType::Cure, 6));
    EXPECT_TRUE(Inventory.UseNum(RewardType::Cure, 5));
    EXPECT_FALSE(Inventory.UseNum(RewardType::Box, 0)) << "none of these";
}

// Growth is the elapsed time times the amount over the period, with the fraction dropped towards
// zero: 95 minutes at 30 give 3, 60 at 5 per 120 give 2, and 10 minutes in the future take nothing
// away. The maximum stops growth but doesn't cut a count already above it, as 7 of 5 shows. A
// period of 0 means no growth, and the huge last row must not overflow.
TEST_F(Club, CountsGrowWithTime) {
    const struct {
        int count, max, minutesAgo, period, amount, expected;
    } cases[] = {
        {1, 5, 95, 30, 1, 4},  {1, 5, 200, 30, 1, 5}, {7, 5, 95, 30, 1, 7},  {2, 5, -10, 30, 1, 2},
        {2, 5, -70, 30, 1, 0}, {0, 5, 60, 120, 5, 2}, {1, 5, 1000, 0, 1, 1}, {0, 5, 100'000'000, 1, 2'000'000'000, 5}};
    for (const auto& c : cases) {
        EXPECT_EQ(Regrown(c.count, c.max, c.minutesAgo * 60.0, c.period, c.amount), c.expected)
            << c.count << " after " << c.minutesAgo;
    }
    Ticket ticket;
    // In this mode nothing grows while a ticket is left, though 6000 seconds hold three periods of
    // 30 minutes. At zero the count fills to 5, and with regenRemainCount at 0 it stays empty.
    ticket.Init(1, 5, LocalTime::Now(-6000), 30, 5, 1, TicketTimerType::WhenTicketIsZero);
    EXPECT_EQ(ticket.Get(), 1) << "there is still one";
    ticket.count = 0;
    EXPECT_EQ(ticket.Get(), 5);
    ticket.regenRemainCount = 0;
    EXPECT_EQ(ticket.Get(), 0);

    Minigame.SetDataInfo(Json::Parse(R"({"coin":1, "max":5, "interval":30, "timeRegen":"2027-01-11 07:30:00"})"));
    // One interval has gone by: 07:30 to 08:00 brings the second coin, and the next is due at
    // 08:30.
    EXPECT_EQ(Minigame.minigameCoin1.Coin(), 2);
    EXPECT_EQ(Minigame.minigameCoin1.GetNextRegenTime(), LocalTime::FromServer("2027-01-11 08:30:00"));

    AdReward.SetData(Json::Parse(R"({"table":[{}, {}, {}], "info":{"freeRewardRemainTime":"2027-01-11 09:00:00",
        "adRewardRemainTime":"2027-01-11 10:00:00"}})"));
    // Every turn moves the stopped clock a second more than an hour, first past 09:00 and then
    // past 10:00, so one more reward comes free each time.
    for (int available : {0, 1, 2}) {
        EXPECT_EQ(AdReward.GetAvailableCount(), available);
        Calendar::Advance(3601);
    }
}

TEST_F(Club, TheTownGathersBalls) {
    Account.lvCoinStoreMul = 15;
    // Level 9 has no row.
    Built.SetData(Json::Parse(R"({"upgrade":[[1,1,10,4,100,7,1,50], [2,1,20,5,150,9,1,80]],
        "building":[[1,1,1,0,9,1,1,0], [2,3,1,0,9,1,2,0], [3,4,1,0,9,1,3,0], [4,1,1,0,9,1,4,0]],
        "list":[[1,9,"2027-01-11 07:00:00"], [2,2,"2027-01-11 07:00:00"], [3,1,"2027-01-01 00:00:00"]]})"));
    EXPECT_EQ(Built.CountOwnBuilding(), 3);
    EXPECT_EQ(Built.BuiltDollar, 80);
    EXPECT_EQ(Built.staminaBuff, 0);
    // 60 an hour is 5 in every 300 seconds. The 6 balls missing to 66 therefore take two steps,
    // and 173 is one more than the 172 that fit.
    EXPECT_EQ(Built.GetGenBall(), 60) << "an hour of the income building alone";
    EXPECT_EQ(Built.TimeToMake(60), 0);
    EXPECT_EQ(Built.TimeToMake(66), 2 * 300);
    EXPECT_EQ(Built.TimeToMake(173), INFINITY) << "it can't hold them";
    BuildingInfo& building = *Built.GetBuildingInfo(2);
    // The amount is worked out from the clock when asked, so no new reply is needed. Ten hours
    // would make 600, which the store cuts to 172.
    Calendar::Advance(9 * 3600);
    EXPECT_EQ(building.GetGenBall(), 172) << "150 and 15 percent, 22.5 to the even side";
    EXPECT_TRUE(building.IsMaxBall());

    // Building 9 isn't among the three, so its row is passed over. Rows of a single value have to
    // do as well.
    Built.SetData(Json::Parse(R"({"building":[[1], [2], [3]], "list":[[3,1,""], [9,1,""], [1,1,""]]})"));
    EXPECT_EQ(Built.CountOwnBuilding(), 2) << "in any order, and whatever else is told";
}

TEST_F(Club, MissionsAreCountedWhereTheyAreDone) {
    std::string told;
    // The new alarms write to a local string by reference, so the old ones must be back before the
    // test ends. Nothing in between may return early, which is why there are only EXPECT checks
    // here.
    const Alarms before =
        std::exchange(alarms, {[&] { told += "lobby "; }, [&] { told += "tab "; }, [&] { told += "guide "; },
                               [&](int type) { told += "badge" + std::to_string(type) + " "; },
                               [&](const std::string& name) { told += name + " "; }});
    // This win comes before there is a list to count it in. The two after the list unlock badge 1
    // alone, and its alarms must be heard once each although two wins were counted.
    Badge.IncreaseCounter(BadgeMissionType::Win);
    Badge.SetData(Json::Parse(R"({"list":[[1,2,1,0], [2,2,3,0], [3,2,5,5]]})"));
    Badge.IncreaseCounter(BadgeMissionType::Win);
    Badge.IncreaseCounter(BadgeMissionType::Win);  // unlocks none
    Loop::Step(0.11f);
    Loop::Step(0.11f);
    EXPECT_EQ(told, "BADGE_UNLOCK_1 tab badge2 ");
    EXPECT_EQ(Badge.unlocked_list, std::vector{1});

    // Points are held at what the reward needs, 120 of the 150. Both missions are of type 1 and
    // each lacks one game, so counting the game for both would complete two.
    DailyMission.SetData(Json::Parse(R"({"dailyMissionPoint":150, "dailyMissionPointRewardNeeded":120, "list":[
        {"ID":7, "MISSION_TYPE":1, "NUM":2, "counter":1}, {"ID":8, "MISSION_TYPE":1, "NUM":1}]})"));
    EXPECT_EQ(DailyMission.point, 120);
    DailyMission.IncreaseCounter(DailyMissionType::PlayRegularGame);
    EXPECT_EQ(DailyMission.GetCompleteCount(), 1) << "only the first of them counts";

    // Buildings answer for themselves, and what was done once stays done.
    Built.SetData(Json::Parse(R"({"building":[[4,2], [22,4]], "list":[[4,4,""], [22,1,""]]})"));
    const auto guide = [](int type) {
        // Builds the same mission anew with another type each time. The counter in the reply stays
        // 1, so any other answer comes from the buildings or from what was counted here.
        GuideMission.SetData(Json::Parse(R"({"NUM":5, "counter":1, "MISSION_TYPE":)" + std::to_string(type) + "}"));
        return GuideMission.info.Counter();
    };
    EXPECT_EQ(guide(34), 5) << "the twelfth house to be built is number 22";
    EXPECT_EQ(guide(50), 3) << "three levels above the first";
    EXPECT_EQ(guide(GuideMissionType::PlayRegular), 1);
    // The click is counted while a mission of another type is running, and still shows once its
    // own comes up: 2 where the reply says 1.
    GuideMission.IncreaseCounter(GuideMissionType::ClickSpin);
    EXPECT_EQ(guide(GuideMissionType::ClickSpin), 2);

    League.league = 3;
    EXPECT_TRUE(LeagueMission.NeedInfo());
    LeagueMission.IncreaseCounter(LeagueMissionType::PlayerLevelup, 4);
    LeagueMission.Loading();
    LeagueMission.SetData(Json::Parse(R"({"list":[[1,5,3,1,1,0,0,0], [2,5,9,1,1,0,0,0]]})"));
    // Four level-ups are more than the first mission's 3, and its counter stops there. The second
    // asks for 9 and gives no reward yet.
    LeagueMission.IncreaseCounter(LeagueMissionType::PlayerLevelup, 4);
    EXPECT_EQ(LeagueMission.GetAvailableRewardCount(), 1);
    EXPECT_EQ(LeagueMission.list[0]->Counter(), 3);
    EXPECT_FALSE(LeagueMission.NeedInfo());
    // The list belongs to the league it was loaded for, so a change from 3 to 2 makes it stale
    // without any call to LeagueMission.
    League.league = 2;
    EXPECT_TRUE(LeagueMission.NeedInfo()) << "another league has other missions";
    alarms = before;
}

}  // namespace
}  // namespace VX::Data
