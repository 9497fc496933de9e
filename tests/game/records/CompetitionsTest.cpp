/*
 * Feeds made-up server replies to the records of matches, playoffs, rankings, season rewards and
 * shop offers, and checks what can be read from them afterwards. The records are shared objects,
 * so a reply given to one can show in others: a league result also reaches the standings, the
 * playoff table, the roster and the account. The order of replies within a test matters, since
 * many checks are about what a shorter, later reply leaves standing. Broken values are there on
 * purpose, to pin down which are mended and which are turned down.
 */
#include "game/records/Competitions.h"

#include "game/records/Account.h"
#include "game/records/BattlePass.h"
#include "game/records/Built.h"
#include "game/records/Dual.h"
#include "game/records/Offers.h"
#include "game/records/PickupGame.h"
#include "game/records/PlayerList.h"
#include "game/records/Ranking.h"
#include "game/records/Shop.h"
#include "tests/game/records/Club.h"

namespace VX::Data {
namespace {

TEST_F(Club, OpponentsCanAlwaysPlay) {
    // The row starts with 3 and ends with 8. Two of the opponent's build pairs below have 3 as
    // their second number, and the staminaBuff of 16 is 8 twice; the pair with 99 adds nothing.
    Built.SetData(Json::Parse(R"({"upgrade":[[3,0,0,0,0,8]]})"));
    const auto read = [](const std::string& opponent) {
        League.SetData(Json::Parse(R"({"oppInfo":{)" + opponent + "}}"));
    };
    // Spoiled in several places: of six substitutes five are kept, the gap and the letter in p1
    // become 0 without moving the 5 behind them, and tactic_off 0 turns into tactic 1.
    read(
        R"("nick":"Owls", "main":"1,2,3,4,5", "sub":"6,7,8,9,10,11", "tactic_off":0, "tactic_def":4, "build":[[1,3], [2,3], [3,99]],
            "p1":"1,2,,x,5", "setplay":[[4,2]])");
    // Taken once and read after the later replies too, so League has to change this object in
    // place instead of making a new one.
    const LeagueOpponentInfo& opponent = *League.oppInfo;
    EXPECT_EQ(opponent.sub.size(), 5u);
    EXPECT_EQ(opponent.stats[0], (std::vector{1, 2, 0, 0, 5}));
    EXPECT_EQ(opponent.staminaBuff, 16);
    EXPECT_EQ(opponent.tacticsOffense->KEY, 1);
    EXPECT_EQ(opponent.tactic_def, 4);
    EXPECT_TRUE(opponent.setplay.at(0)->used);

    read(R"("nick":"Ghosts", "main":"1,2")");
    EXPECT_EQ(opponent.nick, "Owls") << "two men are no team";
    read(R"("nick":"Crows", "main":"1,2,3,4,5", "tactic_off":77, "tactic_off_lv":9, "stat_plus":3, "p1":"9")");
    EXPECT_EQ(opponent.nick, "Crows");
    EXPECT_EQ(opponent.tactic_off, 1) << "nobody knows tactic 77";
    EXPECT_EQ(opponent.stats[0], std::vector(10, 3));
    EXPECT_EQ(opponent.sub.size(), 5u) << "what isn't told stays";

    // While TUTORIAL is 1 and League.win isn't yet 1, the five are set by the game and their stats
    // are emptied, whatever the reply says.
    Preferences::Set("TUTORIAL", 1);
    read(R"("main":"1,2,3,4,5")");
    EXPECT_EQ(opponent.main, (std::vector{183, 184, 106, 107, 29}));
    EXPECT_TRUE(opponent.stats[0].empty());
    League.win = 1;
    read(R"("main":"1,2,3,4,5")");
    EXPECT_EQ(opponent.main, (std::vector{1, 2, 3, 4, 5})) << "the second opponents are others";

    Preferences::Set("TUTORIAL", 0);
    // The chapter overrides the emblem, 3 against 9. The option list holds slots, not player ids,
    // hence the lookup through main; the ratings met that way must not rise, though equal ones may
    // follow each other.
    PickupGame.SetData(Json::Parse(R"({"info":{"chapter":3}, "oppInfo":{"emblem":9, "main":"5,2,1,6,4"}})"));
    EXPECT_EQ(PickupGame.oppInfo->emblem, 3);
    std::vector<int> ratings;
    for (int slot : PickupGame.oppInfo->option) {
        PlayerStat stat;
        stat.Load(PickupGame.oppInfo->main.at(size_t(slot)));
        ratings.push_back(stat.Overall());
    }
    EXPECT_TRUE(std::ranges::is_sorted(ratings, std::greater()));
}

TEST_F(Club, TheSeasonsEndStaysUntilTheTitle) {
    const auto end = [](const char* time) {
        League.SetData(Json::Parse(R"({"endTime":")" + std::string(time) + "\"}"));
        return League.timeEnd.Text();
    };
    EXPECT_EQ(end("tomorrow"), "");
    const std::string first = end("2027-01-12 00:00:00");
    EXPECT_NE(first, "");
    EXPECT_EQ(end("2027-01-13 00:00:00"), first);
    // An end that is already set wins over a later reply, so the 13th gets in only after this.
    League.timeEnd = {};
    EXPECT_NE(end("2027-01-13 00:00:00"), first);
}

TEST_F(Club, TheNextMatchBeginsWhereTheLastOneLed) {
    const Ranking& standings = LeagueRanking.ranking;
    for (const char* result :
         {R"({"myRank":1, "ranking":{"myRank":1, "list":[{"nick":"Owls"}, {"nick":"Crows"}]}})", R"({"gameover":1})"}) {
        LeagueGameResult.SetData(Json::Parse(result));
        EXPECT_EQ(standings.myRank, 1) << result;
        EXPECT_EQ(standings.GetRankWithNick("Crows"), 2) << result;
    }
}

TEST_F(Club, PlayoffsNameTeamsByNumber) {
    Account.nick = "Owls";
    // Number 4 is Owls, 5 is Crows, and 9 belongs to nobody and must not add a third team. Crows,
    // with -1 for match2, has failed at a matchScore of 0. A score of 0 differs from none: Owls
    // has a semiScore of 0, but no final is told and finalScore is -1.
    const Json playoff =
        Json::Parse(R"({"season":5, "playoff":{"list":[{"nick":"Owls", "number":4}, {"nick":"Crows", "number":5}],
        "match1":4, "match1_win":2, "match2":5, "match2_win":-1, "match3":9, "match3_win":1, "semi1":4, "semi1_win":0, "step":2}})");
    League.SetData(playoff);
    const auto& table = LeaguePlayoff.table;
    ASSERT_EQ(table.teamList.size(), 2u);
    EXPECT_EQ(table.user, table.teamList[0]);
    EXPECT_EQ(table.user->semiScore, 0);
    EXPECT_EQ(table.user->finalScore, -1);
    EXPECT_EQ(table.teamList[1]->matchScore, 0);
    EXPECT_TRUE(table.teamList[1]->fail);
    EXPECT_TRUE(table.playoffNotice);

    LeagueGameResult.SetData(Json::Parse(R"({"gameover":1})"));
    EXPECT_EQ(table.gameover, 1);
    League.SetData(Json::Parse("{}"));
    EXPECT_FALSE(LeaguePlayoff.isPlayoffDay);
    EXPECT_FALSE(table.playoffNotice) << "it isn't given on another day";
    EXPECT_EQ(table.teamList.size(), 2u);
}

TEST_F(Club, EveryKindOfMatchFillsTheSeasonPass) {
    const std::function<void(const Json&)> ends[] = {[](const Json& reply) { LeagueGameResult.SetData(reply); },
                                                     [](const Json& reply) { PickupGameResult.SetData(reply); },
                                                     [](const Json& reply) { DualResult.SetData(reply); }};
    // The points grow to 10, 20 and 30, so a kind of match that didn't pass bpInfo on would leave
    // the number before and be noticed.
    for (int points = 0; const auto& end : ends) {
        points += 10;
        end(Json::Parse(R"({"bpInfo":{"info":[1, )" + std::to_string(points) + "]}}"));
        EXPECT_EQ(BattlePass.point, points);
    }
}

TEST_F(Club, AGameAndASeasonReachThePlayers) {
    PlayerList.SetData(Json::Parse("[[1], [2], [3]]"));
    // Player 3 is named among both the tired and the injured, and the injury prevails; 99 isn't on
    // the roster. The multiplier comes in tenths, so 12 becomes 1.2.
    LeagueGameResult.SetData(Json::Parse(R"({"con":{"n":[1], "f":[2,3], "i":[3,99]}, "multi":12, "boxReward":
        {"ticket1":[{"reward":{"type":6, "value":2, "param":1}}], "chestId":4}})"));
    EXPECT_EQ(PlayerList.Get(2)->condition, PlayerCondition::Fatigue);
    EXPECT_EQ(PlayerList.Get(3)->condition, PlayerCondition::Injury);
    EXPECT_EQ(Account.dollarRewardMultiply, 1.2f);
    ASSERT_TRUE(Reward.SetNextBoxReward());
    EXPECT_EQ(Reward.chestId, 4);

    const Json season =
        Json::Parse(R"({"season":4, "rewardInfo":{"bestScore":{"itemId":2, "point":300, "playCount":36}}})");
    for (int logins = 0; logins < 3; logins++) LeagueSeasonReward.SetData(season);
    EXPECT_EQ(PlayerList.Get(2)->record.BestScorePlayer(), 1) << "the same season, told with each login";
    EXPECT_EQ(LeagueSeasonReward.bestScoreResult->point, 300);
    EXPECT_FALSE(LeagueSeasonReward.best3PointResult);
    // The leading 3 isn't a reward; the two numbers after it come first, and zeros make the list
    // up to eight.
    LeagueSeasonReward.SetDataSeasonReward(Json::Parse(R"({"list":[3, 10, 20]})"));
    EXPECT_EQ(LeagueSeasonReward.rankReward, (std::vector{10, 20, 0, 0, 0, 0, 0, 0}));
}

TEST_F(Club, RankingsGatherPageByPage) {
    const auto page = [](const char* rows) {
        UserRanking.ranking.SetDataUserRanking(Json::Parse(R"({"list":)" + std::string(rows) + "}"));
    };
    // Pages come out of order and overlap: of five rows C is there twice, so four entries remain,
    // with rank 1 in front. Its 9000000000 points don't fit in 32 bits.
    page(R"([[70,3,"C"], [60,4,"D"]])");
    page(R"([[9000000000,1,"A",5,2,6,1,2,3,1,2,3,4,5,6,9], [80,2,"B"]])");
    page(R"([[70,3,"C"]])");
    ASSERT_EQ(UserRanking.ranking.list.size(), 4u);
    const RankingInfo& first = *UserRanking.ranking.list.front();
    EXPECT_EQ(first.point, 9'000'000'000);
    EXPECT_EQ(first.trophy, (std::vector{1, 2, 3, 4, 5, 6}));
    EXPECT_EQ(first.tier, 9);
    EXPECT_EQ(UserRanking.ranking.GetRankWithNick("D"), 4);
    EXPECT_EQ(UserRanking.ranking.GetRankWithNick("nobody"), 0);

    Account.nick = "Owls";
    // Crows keeps the 7 that it is told; Owls is told no rank and gets 2 from its place in the
    // list. Account.nick has to be set before, since myRankInfo is found by it.
    LeagueRanking.ranking.SetData(
        Json::Parse(R"({"list":[{"nick":"Crows", "ranking":7}, {"nick":"Owls", "badge":"3,0,5"}], "po_need":12})"));
    EXPECT_EQ(LeagueRanking.ranking.list[0]->rank, 7);
    EXPECT_EQ(LeagueRanking.ranking.myRankInfo->rank, 2);
    EXPECT_EQ(LeagueRanking.ranking.myRankInfo->badge, (std::vector{3, 0, 5}));
    EXPECT_EQ(LeagueRanking.ranking.myRankInfo->league, League.league);
}

TEST_F(Club, TheShopOffersWhatCanBeRead) {
    League.league = 4;
    Shop.SetData(Json::Parse(
        R"({"superdraft":{"list":[[9,0,1,10,1]], "timeEnd":"2027-01-12 00:00:00"}, "draft":{"list":[[8,1,2,10]]},
        "tableGold":[{"NUM":1}, {"NUM":30}], "tableGoldAd":{"NUM":5, "time":"?"}, "tableDollar":[{"NUM":9, "PRICE":"120"}]})"));
    EXPECT_TRUE(Shop.superDraftAvailable);
    EXPECT_EQ(Shop.draftLeagueTo, 5);
    EXPECT_EQ(Shop.goldTable[0]->num, 5);
    EXPECT_EQ(Shop.goldTable[1]->itemId, 2);
    EXPECT_EQ(Shop.dollarTable[0]->price, 120);
    EXPECT_TRUE(Shop.IsAvailableGoldAd()) << "nobody has to wait for a time that can't be read";
    Shop.SetData(Json::Parse(R"({"hat":[[1]], "stack":2})"));
    EXPECT_FALSE(Shop.superDraftAvailable);
    EXPECT_EQ(Shop.draftTable.size(), 1u);

    auto& offers = ShopEventNewInfo;
    const std::string league = R"([7,0,0,50,0,0,900,0,0,2,0,0,3,0,0,40,80,0,)";
    // A bare 5 where a list belongs leaves that pack closed. The winner row has no time and is
    // open without end, whereas a time that is there but can't be read closes the league pack
    // further down.
    offers.SetData(Json::Parse(R"({"league":)" + league +
                               R"("2027-01-12 00:00:00"], "ball":5, "thankyou":[2,0,0,9,0,0,8,0,3,0,6,2],
                                   "pigWin":[400,1,100,500,20,10], "winner":[0,0,0,1]})"));
    EXPECT_TRUE(offers.leaguePack.isAvailable && offers.leaguePack.isNeedShowPopup);
    EXPECT_EQ(offers.leaguePack.ball, 40);
    EXPECT_FALSE(offers.basketBallPack.isAvailable);
    EXPECT_TRUE(offers.winningProductPack.isAvailable) << "it may have no end";
    EXPECT_TRUE(offers.thankyouPurchasePack.isAvailable && !offers.thankyouPurchasePack.isDiasble);
    EXPECT_TRUE(offers.piggyBankWin.IsPossiblePurchase());
    EXPECT_FALSE(offers.piggyBankLose.IsPossiblePurchase()) << "it isn't offered";
    offers.piggyBankWin.gemStack = -150;
    EXPECT_EQ(offers.piggyBankWin.GOLD_STACK(), 100);
    offers.SetData(Json::Parse(R"({"league":)" + league + R"("someday"]})"));
    EXPECT_FALSE(offers.leaguePack.isAvailable);
    EXPECT_TRUE(offers.thankyouPurchasePack.isDiasble);
}

}  // namespace
}  // namespace VX::Data
