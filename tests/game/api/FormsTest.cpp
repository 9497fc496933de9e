/*
 * Checks both directions of the talk with the server without running one. The first test calls
 * request functions and compares the address and form that the scripted connection has noted. The
 * second hands reply texts straight to the parsers and looks at the global records, which keep
 * their values from one step to the next, so the order of its steps matters. Only refusals take
 * the way through the script there.
 */
#include "game/api/Account.h"
#include "game/api/AdReward.h"
#include "game/api/Dual.h"
#include "game/api/Gifts.h"
#include "game/api/League.h"
#include "game/api/Minigame.h"
#include "game/api/Missions.h"
#include "game/api/NetworkManager.h"
#include "game/api/PickupGame.h"
#include "game/api/Player.h"
#include "game/api/Ranking.h"
#include "game/api/Shop.h"
#include "game/records/Account.h"
#include "game/records/Competitions.h"
#include "game/records/Dual.h"
#include "game/records/League.h"
#include "game/records/Missions.h"
#include "game/records/PlayerList.h"
#include "game/records/Ranking.h"
#include "game/records/Reward.h"
#include "game/records/Shop.h"
#include "tests/game/api/Scripted.h"

namespace {

using namespace VX::Http;

class Requests : public Scripted {
protected:
    Requests() {
        NetworkManager::_addrGameServer = "http://club";
        NetworkManager::_sessionKey = "key";
        // Not 0, so the first test can see that the account's reply really starts the count anew.
        NetworkManager::_reqSeq = 7;
    }
    // The session and the records are global and would otherwise reach the next test.
    ~Requests() override {
        NetworkManager::_sessionKey.clear();
        VX::Data::ForgetAccount();
    }
};

TEST_F(Requests, SpeakTheServersLanguage) {
    // Two forms are made from these: the league mission sends league 5, and the previous ranking
    // asks for season 12 - 1 = 11.
    VX::Data::League.league = 5;
    VX::Data::League.season = 12;
    const std::string none = "version=1.0.0&language=EN&platform=ANDROID", session = none + "&sessionKey=key";
    const struct {
        std::function<void()> ask;
        std::string path, form;
        // Whether the form ends with a sequence number.
        bool counted = true;
    } cases[] = {
        {[] { Account::CheckVersion(); }, "/checkVersion", none, false},
        {[] { Account::GetInfo(); }, "/wubnacopheglitsamr/account/info", session, false},
        {[] { Account::TermsAgree(); }, "/wubnacopheglitsamr/account/termsagree", "userKey=&secretKey=", false},
        {[] {
             Badge::UpdateBadges({3, 0, 7});
         },
         "/wubnacopheglitsamr/badge/updateBadges", "ids=3,0,7&" + session},
        {[] {
             League::BeginGame({14, 15, 16, 17}, 3);
         },
         "/wubnacopheglitsamr/league/beginGame",
         "possession1=14&possession2=15&possession3=16&possession4=17&gameType=3&" + session},
        {[] { League::GetPrevRanking(); }, "/wubnacopheglitsamr/league/getPrevRanking", "season=11&" + session},
        {[] { LeagueMission::GainMissionReward(2); }, "/wubnacopheglitsamr/mission/gainLeagueMissionReward",
         "league=5&missionId=2&" + session},
        {[] { LeagueEventGame::EndGame(9, {}, false); }, "/wubnacopheglitsamr/league_eventgame/endGame",
         "reward=9&" + session},
        {[] { Spin::GetFreeReward(true); }, "/wubnacopheglitsamr/spin/getFreeReward", "twiceReward=True&" + session},
        {[] { MinigameRenewal::BeginGame(45, true); }, "/wubnacopheglitsamr/minigamestar/beginGame",
         "stage=45&needStage=1&" + session},
        {[] { Ranking::GetUserRanking(51, 100); }, "/wubnacopheglitsamr/ranking/getUserRanking",
         "from=51&to=100&" + none, false},
    };
    // Goes up only for counted cases: the badges get 0, the league game 1, and so on. Requests
    // without a number leave no gap.
    int count = 0;  // the account's reply begins anew
    for (const auto& c : cases) {
        // Emptied for each case, so that front() is the request just made.
        sent.clear();
        c.ask();
        Wait(0.3f);
        ASSERT_FALSE(sent.empty()) << c.path;
        std::string form;
        // Joined in the order of sending, so a field in another place fails as well.
        for (const auto& [name, value] : sent.front().second.Fields()) {
            form += (form.empty() ? "" : "&") + name + "=" + value;
        }
        EXPECT_EQ(sent.front().first, "http://club" + c.path);
        EXPECT_EQ(form, c.form + (c.counted ? "&reqseq=" + std::to_string(count++) : ""));
    }
    // Still the list of the last case: a request that has been answered isn't sent again.
    EXPECT_EQ(sent.size(), 1u);
}

/// What replies do beyond copying: the cases in which a record could end up wrong.
TEST_F(Requests, RepliesKeepTheRecordsCorrect) {
    using namespace VX::Data;
    const auto read = [](Parser* parser, const char* reply) { parser(Json::Parse(reply)); };
    // Lets the server answer with an error code instead of data, and waits until the request has
    // dealt with it.
    const auto refused = [this](const auto& request) {
        script = {"3001"};
        request({});
        Wait(1);
    };

    // A price goes down to nothing and never below, where a balance would be huge.
    read(ShopRes::GetChipShopRenewal, R"({"list":[[4,1,0,500,2,0,20,1,9,0,0]]})");
    // One costs 20, so three take 100 down to 40. The next three would cost 60, and since the
    // balance is unsigned it has to stop at 0 instead of wrapping round. Both purchases count
    // towards slotBuy, 3 + 3 = 6.
    VX::Data::Account.cash = 100;
    read(ShopRes::BuyChipShopRenewal, R"({"id":4,"count":3})");
    EXPECT_EQ(VX::Data::Account.cash, 40u);
    read(ShopRes::BuyChipShopRenewal, R"({"id":4,"count":3})");
    EXPECT_EQ(VX::Data::Account.cash, 0u);
    EXPECT_EQ(VX::Data::Shop.chipshopTable.front()->slotBuy, 6);

    // Balances are larger than an int, and stay when a reply doesn't tell them.
    read(PlayerRes::LevelUp, R"({"itemInfo":{},"money":5000000000})");
    // Without a money field the 5,000,000,000 from the line before must remain, neither cleared
    // nor cut to 32 bits.
    read(PlayerRes::LevelUp, R"({"itemInfo":{}})");
    read(BattlePassRes::UnlockStepByGem, R"({"step":99,"cash":6000000000})");
    EXPECT_EQ(VX::Data::Account.money, 5'000'000'000u);
    EXPECT_EQ(VX::Data::Account.cash, 6'000'000'000u);

    // A repeated report of a match gets the old reply, when later ones have already been answered.
    read(LeagueRes::Income, R"({"asset":{"money":5000000300}})");
    // The smaller balance arrives second and is the older one, so the larger one stays.
    read(LeagueRes::Income, R"({"asset":{"money":5000000200}})");
    EXPECT_EQ(VX::Data::Account.money, 5'000'000'300u);

    // Refused means that there is nothing, for those that ask whether there is.
    VX::Data::SpecialMission.isActivate = VX::Data::Dual.seasonReward = true;
    read(RankingRes::GetMyWeekRanking, R"({"myRank":[9,1,"Hoopers"]})");
    EXPECT_EQ(WeekRanking.ranking.myRankInfo->nick, "Hoopers");
    refused(VX::Http::SpecialMission::GetMission);
    refused(VX::Http::Dual::GetRankingReward);
    refused(VX::Http::Ranking::GetMyWeekRanking);
    EXPECT_FALSE(VX::Data::SpecialMission.isActivate);
    EXPECT_FALSE(VX::Data::Dual.seasonReward);
    EXPECT_EQ(WeekRanking.ranking.myRankInfo, nullptr);

    // The points of a day end where the chest is full.
    VX::Data::Reward.Clear();
    read(DailyMissionRes::GainDailyMissionReward,
         R"({"dailyMissionPoint":150,"reward":{"cash":[{"reward":{"type":2,"value":5}}]}})");
    // The reply says 150, and the record stops at 120.
    EXPECT_EQ(VX::Data::DailyMission.point, 120);
    read(DailyMissionRes::GainDailyMissionReward, R"({"reward":{"cash":[{"reward":{"type":2,"value":7}}]}})");
    // Each claim adds a list of its own to the queue, so the 5 and the 7 are shown one after the
    // other.
    EXPECT_EQ(VX::Data::Reward.lists.size(), 2u) << "one claim's reward hides another's";

    // A level-up reward can follow a doubled one, with what the new level multiplies.
    read(AdRewardRes::GetTwiceReward, R"({"multi":30})");
    // The multiplier counts in tenths, 30 for 3, and is taken over only when the reply also brings
    // a level-up reward. This first reply has none, so it stays at 1.
    EXPECT_EQ(VX::Data::Account.dollarRewardMultiply, 1);
    read(AdRewardRes::GetTwiceReward, R"({"multi":30,"lvupReward":900})");
    EXPECT_EQ(VX::Data::Account.dollarRewardMultiply, 3);
    EXPECT_EQ(LeagueGameResult.lvupRewardDollar, 900);

    // The wheel itself is the mission that was on.
    read(GuideMissionRes::GetGuideMission, R"({"ID":3,"MISSION_TYPE":16,"NUM":9,"counter":0})");
    read(SpinRes::GetFreeReward, R"({"mission_guide":{"counter":3}})");
    // The reply's 3 doesn't include the spin that has just been made, so the record adds one and
    // shows 4.
    EXPECT_EQ(VX::Data::GuideMission.info.counter, 4);
    // An empty reply names no further mission, which marks the guide as done.
    read(GuideMissionRes::GainGuideMissionReward, "{}");
    EXPECT_TRUE(VX::Data::GuideMission.isDone);
}

}  // namespace
