/*
 * Checks what the user meets around a match: the order of pages, who speaks, whose name goes with
 * the ball, the report and reason of a result, and what the next game can change in the table.
 * Much of the input lies in shared records under Data and in the IngameInfo that Find returns, so
 * tests fill these before they ask. Expected sentences come from MatchTexts, like those they are
 * compared with, so the checks are about the choice of a text and its numbers, not its wording.
 */
#include <gtest/gtest.h>

#include "game/api/HttpRequest.h"
#include "game/court_player/Ball.h"
#include "game/court_player/Player.h"
#include "game/match/IngameInfo.h"
#include "game/match/PosetionManager.h"
#include "game/match/Simulation.h"
#include "game/match_screens/CourtLabels.h"
#include "game/match_screens/GameResult.h"
#include "game/match_screens/PlayPage.h"
#include "game/people/MatchTexts.h"
#include "game/people/SeasonGoal.h"
#include "game/records/Competitions.h"
#include "game/records/Games.h"
#include "game/records/Ranking.h"

namespace Data = VX::Data;
using Flow = PlayPageFlow;

/// Where a club that has just done something comes next.
TEST(PlayPageTest, LeadsFromOnePageToTheNext) {
    // Each case names the page he is on, what has happened, the page that must follow and the
    // GameInfo::gameType that must be set by then. The last one is checked even where the page
    // stays the same.
    const struct {
        const char* when;
        Flow from;
        std::function<void()> given;
        Flow next;
        int gameType;
    } cases[] = {
        {"the day is played", Flow::Beginning, [] { Data::League.playCountRegularToday = 6; }, Flow::MainPage, 1},
        {"playoffs begin", Flow::Beginning, [] { Data::League.gameType = GameType::Playoff; }, Flow::PlayoffAdvance, 3},
        {"he has read that playoffs begin", Flow::Beginning,
         [] {
             Data::League.gameType = GameType::Playoff;
             // With this stored, the same start of the playoffs leads to the main page instead of
             // PlayoffAdvance.
             Preferences::Set("PLAYOFFADVANCE", "0:0");
         },
         Flow::MainPage, 3},
        {"playoffs go on", Flow::Beginning,
         [] {
             Data::League.gameType = GameType::Playoff;
             // One win is enough to skip PlayoffAdvance, even with nothing stored in the
             // preferences.
             Data::League.po_win = 1;
         },
         Flow::MainPage, 3},
        {"the last game of the day", Flow::ResultStat, [] { Data::League.playCountRegularToday = 6; },
         Flow::RegularComplete, 1},
        {"a game of the day", Flow::ResultStat, [] { Data::League.playCountRegularToday = 5; }, Flow::Match, 1},
        {"a series goes on", Flow::ResultStat,
         [] { Data::LeagueGameResult.gameType = GameType::Playoff, Data::LeagueGameResult.winCount = 1; }, Flow::Front,
         1},
        {"a series is lost", Flow::ResultStat,
         [] { Data::LeagueGameResult.gameType = GameType::Playoff, Data::LeagueGameResult.loseCount = 2; },
         Flow::PlayoffAdvance, 1},
        {"champion", Flow::ResultStat,
         [] {
             auto& result = Data::LeagueGameResult;
             // Two wins reach the playCountMax of 2 set in the loop, so the series is over; in
             // round 4 that leads to Front.
             result.gameType = GameType::Playoff, result.winCount = 2, result.po_round = 4;
         },
         Flow::Front, 1},
        {"a street game", Flow::ResultStat, [] { Data::LeagueGameResult.gameType = GameType::Pickup; }, Flow::Front, 1},
        {"the season is played for today", Flow::Front, [] { Data::League.playCountRegularToday = 6; },
         Flow::EventGameMenu, -1},
        {"a tournament is over", Flow::Front,
         [] { GameInfo::gameType = GameType::Tournament, Data::LeagueTournament.gameover = 1; }, Flow::EventGameMenu,
         4},
        {"home", Flow::MainPage, [] {}, Flow::MainPage, 1},
        {"minigames", Flow::MiniGamePage, [] {}, Flow::EventGameMenu, 1},
    };
    for (const auto& one : cases) {
        SCOPED_TRACE(one.when);
        Data::ForgetAccount();
        // All three types start as Regular, and given comes after them so that it can overrule
        // just the one it needs. That is why a playoff result alone still expects type 1.
        Data::League.gameType = GameInfo::gameType = Data::LeagueGameResult.gameType = GameType::Regular;
        Data::LeagueGameResult.playCountMax = 2;
        one.given();
        PlayPage* tab = Object::Create("Tab")->Add<PlayPage>();
        tab->flow = one.from;
        tab->SwitchFlow();
        EXPECT_EQ(int(tab->flow), int(one.next));
        EXPECT_EQ(GameInfo::gameType, one.gameType);
        // Gone at once, so that no tab of an earlier case is around in the next.
        tab->object().DestroyNow();
    }
    Data::ForgetAccount();
}

TEST(PlayerDialogueBoxTest, SpeaksEveryEighthPossessionAfterTheFirstEight) {
    const auto due = [](int quater, bool me) {
        std::vector<int> possessions;
        // 27 possessions are enough for three turns of each side and show that nothing comes
        // before the ninth.
        for (int number = 1; number <= 27; number++)
            if (PlayerDialogueBox::IsDue(quater, number, me)) possessions.push_back(number);
        return possessions;
    };
    // Eight possessions pass first, then every eighth counts: 9, 17, 25 for one side and one later
    // for the other. The sides swap with each quarter, so they never speak on the same possession.
    const std::vector<int> odd = {9, 17, 25}, even = {10, 18, 26};
    for (int quater = 1; quater <= 4; quater++) {
        EXPECT_EQ(due(quater, true), quater % 2 ? odd : even);
        EXPECT_EQ(due(quater, false), quater % 2 ? even : odd);
    }
    EXPECT_TRUE(due(5, true).empty());
}

TEST(ShotPlayerNameTest, GoesWithTheBall) {
    Simulation clubs;
    clubs.MakeClubs(80, 80);
    IngameInfo& match = *Find<IngameInfo>();
    match.InitOpponent();
    Player *passer = match.me.players[0].Get(), *mate = match.me.players[1].Get(),
           *thief = match.other.players[0].Get();
    Object* marks = Object::Create("Marks");
    auto* withBall = marks->Add<ShotPlayerName>();
    withBall->Follow(passer);
    const Ref<Ball> ball = Object::Create("Ball")->Add<Ball>();
    // FollowBall is given no ball, so the one to follow is put on the stage here.
    Find<PosetionManager>()->stagePosetion.ball = ball;

    const struct {
        Object* hand;
        // The loose ball has to come first: it keeps the name that was there, which is still the
        // passer's. After that the name goes to whoever holds the ball, an opponent too.
        Player* named;
    } moments[] = {{nullptr, passer}, {&mate->object(), mate}, {&thief->object(), thief}};
    for (const auto& moment : moments) {
        // Whoever the ball hangs on holds it; null means nobody does.
        ball->object().SetParent(moment.hand);
        withBall->FollowBall(false);
        EXPECT_EQ(withBall->who, moment.named);
    }
    ball->object().DestroyNow();
    marks->DestroyNow();
}

TEST(GameResultTest, ReportsTenPlayersWithWholeRebounds) {
    Simulation clubs;
    clubs.MakeClubs(80, 80);
    IngameInfo& match = *Find<IngameInfo>();
    match.InitOpponent();
    PlayerInstantRecord& first = match.me.players[0]->instantRecord();
    first = {};
    // Rebounds are kept as fractions but reported whole and cut, not rounded: 4.6 becomes 4.
    first.PTS = 12, first.TPM = 2, first.REB = 4.6f;
    const std::string field = TQ::GameResult::PlayersField();
    EXPECT_TRUE(field.starts_with(std::to_string(match.me.players[0]->stat().ID) + ",12,2,4,")) << field;
    // Ten players with four numbers each make 40 values and so 39 commas.
    EXPECT_EQ(std::ranges::count(field, ','), 39);
}

TEST(MatchTextsTest, SmallCardsLeaveFirstNamesOutInEachScript) {
    // A space and both kinds of middle dot part the names; a name without any of them stays whole.
    for (const auto& [name, shown] : {std::pair("Hunter Dalrymple", "Dalrymple"),
                                      {"ハンター・ダルリンプル", "ダルリンプル"},
                                      {"亨特·达尔林普尔", "达尔林普尔"},
                                      {"龚瑞峰", "龚瑞峰"}})
        EXPECT_EQ(ShortName(name), shown);
}

TEST(MatchTextsTest, ANickCannotChangeTheScreen) {
    EXPECT_EQ(Nick("Foxes"), "Foxes");
    // An invisible word joiner after the bracket breaks up the tag, so the nick looks as typed but
    // sets no size.
    EXPECT_EQ(Nick("<size=900>"), "<\u2060size=900>");
    EXPECT_EQ(Signed(0), "+0");
    EXPECT_EQ(Signed(-2), "-2");
    // The count stops at the total, so 7 of 6 shows as 6/6.
    EXPECT_EQ(Counted(7, 6), "6/6");
}

/// Whoever has lost isn't told of what was good, nor the winner of what was bad.
TEST(GameResultTest, NamesWhatHasDecidedIt) {
    kuJsonTable::loadFromFile("LanguageTable/Main_Lang", "Main_Lang", "NAME");
    Simulation clubs;
    clubs.MakeClubs(80, 80);
    IngameInfo& match = *Find<IngameInfo>();
    match.InitOpponent();
    match.InitInfo();
    // FGM includes the threes, so this is 17 of 30 twos, 8 of 20 threes and 10 of 12 free throws,
    // 68 points in all.
    const PlayerInstantRecord usual{.FGA = 50, .FGM = 25, .TPA = 20, .TPM = 8, .FTA = 12, .FTM = 10};
    PlayerInstantRecord atTheLine = usual, inside = usual, outside = usual, firm = usual;
    // Five free throws fewer make 63 points, a defeat by exactly those five.
    atTheLine.FTM = 5;
    // Three more twos bring 6 points and the missed free throws cost 5, so 69 to 68 wins. The
    // winner hears of the twos only.
    inside.FGM = 28, inside.FTM = 5;
    // Three more threes and four fewer twos make 69 points, so the user loses by one and hears of
    // the threes.
    outside.FGM = 24, outside.TPM = 11;
    firm.FGM = 26, firm.DEF = 9;
    const struct {
        PlayerInstantRecord mine, theirs;
        int called;
        std::string tells;
    } cases[] = {{atTheLine, usual, 0, MatchTexts::Main("RESULT_BY_FREE", 5, 12, 10, 12)},
                 {inside, usual, 0, MatchTexts::Main("RESULT_BY_TWOS", 20, 30, 17, 30)},
                 {usual, outside, 0, MatchTexts::Main("RESULT_BY_THREES", 8, 20, 11, 20)},
                 {firm, usual, 0, MatchTexts::Main("RESULT_BY_STOPS", 9, 0)},
                 {inside, usual, 14, MatchTexts::Main("RESULT_BY_SKILLS", 14, 0)},
                 {atTheLine, usual, 14, MatchTexts::Main("RESULT_BY_FREE", 5, 12, 10, 12)}};
    for (const auto& [mine, theirs, called, tells] : cases) {
        for (const auto& [side, record] : {std::pair(&match.me, mine), {&match.other, theirs}}) {
            // One man carries the whole side's numbers.
            side->players[2]->instantRecord() = record;
            // A three is already counted as two among the field goals, so it adds only one more.
            side->point = 2 * record.FGM + record.TPM + record.FTM;
        }
        // 14 called points outweigh the 6 gained by twos in a win, but in a defeat they are good
        // news and stay out.
        match.me.calledPoints = called;
        EXPECT_EQ(TQ::GameResult::Reason(), tells);
    }

    // One basket says more, if it has put the user ahead for good.
    const auto score = [&match](PlayInfo& side, int point, bool picked = false) {
        // The points go on the board first, so NoteLead sees the score after the basket.
        side.point += point;
        match.NoteLead(*side.players[2], point, picked);
    };
    IngameInfo::quater = 3;
    // From 60:60 it goes 62:60, 62:63, 65:63 and 67:63. The third basket takes the lead for good,
    // so its score is told, not the final one, and as it was picked the text for a pick is used.
    match.me.point = match.other.point = 60;
    score(match.me, 2);
    score(match.other, 3);
    score(match.me, 3, true);
    score(match.me, 2);
    const std::string name = ShortName(match.me.players[2]->stat().NAME());
    EXPECT_EQ(TQ::GameResult::Reason(), MatchTexts::Main("RESULT_TURNED_PICK", name, MatchTexts::Score(65, 63)));
    // Makes it 67:67, and a level score is enough to forget the man who had put them ahead.
    score(match.other, 4);
    EXPECT_FALSE(match.ahead.man) << "they have caught up";
}

/// Of a win two points, of a defeat one: a game moves two clubs by one point against each other.
TEST(SeasonGoalTest, TellsWhatTheNextGameCanChange) {
    kuJsonTable::loadFromFile("LanguageTable/Main_Lang", "Main_Lang", "NAME");
    const struct {
        std::vector<int> points;  // of the table's clubs, from the first place on
        int own, rival;           // their places
        // A win brings 2 points and leaves the rival 1. From 8:8 that is 10:9 and passes him, from
        // 9:8 it is 10:10 and level, from 10:8 it is 10:11 and changes nothing. For the leader a
        // defeat is counted the same way.
        std::string tells;
    } cases[] = {{{8, 8}, 2, 1, MatchTexts::Main("RIVAL_PASS")},
                 {{9, 8}, 2, 1, MatchTexts::Main("RIVAL_LEVEL")},
                 {{10, 8}, 2, 1, ""},
                 {{8, 8}, 1, 2, MatchTexts::Main("RIVAL_PASSES")},
                 {{8, 7}, 1, 2, MatchTexts::Main("RIVAL_LEAD")},
                 {{8, 8, 3}, 2, 3, MatchTexts::Main("RIVAL_ABOVE", "Club 1")},
                 {{9, 8, 3}, 2, 3, ""}};
    Data::Ranking& table = Data::LeagueRanking.ranking;
    for (const auto& [points, own, rival, tells] : cases) {
        table.list.clear();
        for (int place = 1; place <= int(points.size()); place++) {
            auto club = std::make_shared<Data::RankingInfo>();
            club->nick = Format("Club {0}", place), club->rank = place, club->win = 3;
            club->point = points[size_t(place) - 1];
            table.list.push_back(club);
        }
        // myRankInfo is the very row in the list, not a copy, so the two can't disagree.
        table.myRank = own, table.myRankInfo = table.list[size_t(own) - 1];
        EXPECT_EQ(SeasonGoal::Stake(Format("Club {0}", rival)), tells) << points[0] << " : " << points[1];
        EXPECT_EQ(SeasonGoal::Stake("Rhinos"), "") << "who isn't in the table";
    }
    // The defeat goes in first and is told. The win is then put before it, and the older defeat no
    // longer counts.
    for (int win : {0, 1}) {  // the newest game counts
        auto game = std::make_shared<Data::PlayInfo>();
        game->nickRight = "Rhinos", game->win = win;
        Data::PlayInfoList.list.insert(Data::PlayInfoList.list.begin(), game);
        EXPECT_EQ(SeasonGoal::Rematch("Rhinos"), win ? "" : MatchTexts::Main("RIVAL_WON"));
    }
    Data::ForgetAccount();
}
