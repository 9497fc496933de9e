/*
 * Plays whole seasons against a server whose clock the tests move, and checks what the server
 * replies from founding a club to the rewards after the playoffs. A test makes a World and a
 * Client, founds a club on the first Monday or, in one case, on Sunday, then alternates requests
 * with World::Pass. Login usually follows a jump in time, because its reply carries the new day's
 * state and sets the client's request number again. Two helpers check a table of standings and
 * play the playoffs to their end.
 */
#include "tests/server/World.h"

namespace {

constexpr int64_t day = 86400;

/// Every club has played as often as the user's, and one club's win is another's loss.
void ExpectSoundStandings(const Json& standings, int rounds) {
    // The place counts up from 1 and the points may only stay or fall from row to row; 1000 is
    // merely a start above the first row's.
    int wins = 0, place = 0, points = 1000;
    ASSERT_EQ(standings["list"].Size(), 16u);
    for (const Json& row : standings["list"]) {
        EXPECT_EQ(row["win"].Int() + row["lose"].Int(), rounds) << row["nick"].Text();
        EXPECT_EQ(row["rank"].Int(), ++place);
        EXPECT_LE(row["point"].Int(), points);
        points = row["point"].Int();
        wins += row["win"].Int();
    }
    // Sixteen clubs make eight games a round, and each game has one winner: after 9 rounds the
    // wins add up to 72.
    EXPECT_EQ(wins, 8 * rounds);
}

/// Plays the user's series until he is champion or out; the number of the games.
int PlayPlayoffs(Client& client, bool win) {
    int games = 0;
    // The reply to each finished game becomes the new state, so the loop ends as soon as the
    // server reports the end of the playoffs.
    for (Json league = client.Ask("/league/getLeagueInfo"); !league["playoff"]["gameover"].Int();) {
        client.Ask("/league/beginGame", {{"possession1", 30}, {"gameType", 3}});
        EXPECT_EQ(client.code, 0);
        league = client.Ask("/league/endGamePlayoff", {{"win", win}, {"score", win ? 60 : 50}, {"score_opp", 55}});
        EXPECT_EQ(client.code, 0);
        ++games;
    }
    return games;
}

}  // namespace

TEST(Season, AWeekOfWinsEndsWithTheTitle) {
    World world;
    Client client(world);
    client.Found("Hoopers");
    const int64_t dayGems = 10, winGems = 1;

    int64_t gems = client.Balance("cash");
    for (int weekday = 1; weekday <= 6; ++weekday) {
        EXPECT_EQ(client.Ask("/league/getLeagueInfo")["info"]["days"].Int(), weekday);
        for (int game = 1; game <= 6; ++game) {
            client.PlayLeagueGame(true);
            // Rounds since the season began: the third game of Tuesday is 6 * 1 + 3 = 9.
            ExpectSoundStandings(client.Ask("/league/getRanking"), 6 * (weekday - 1) + game);
        }
        // A seventh game on the same day must be refused.
        client.Ask("/league/beginGame", {{"gameType", 1}});
        EXPECT_EQ(client.code, NotPossible) << "six games are a day";
        // The expected balance grows inside the check, which evaluates it once: 6 * 1 + 10 = 16
        // gems for a day of six wins.
        EXPECT_EQ(client.Balance("cash"), gems += 6 * winGems + dayGems);
        world.Pass(day);
        client.Login();
    }

    const Json sunday = client.Login()["league"];
    EXPECT_EQ(sunday["gameType"].Int(), 3);
    EXPECT_EQ(sunday["playoff"]["step"].Int(), 1);
    EXPECT_EQ(sunday["playoff"]["match_pos"].Int(), 1) << "36 wins are the first seed";
    // He wins every game, so the three series take just the wins they need: two, two and four.
    EXPECT_EQ(PlayPlayoffs(client, true), 2 + 2 + 4);
    const Json bracket = client.Ask("/league/getPlayoffTable", {{"season", 1}});
    EXPECT_EQ(bracket["step"].Int(), 4);
    EXPECT_EQ(bracket["final1"].Int(), 1);
    EXPECT_EQ(bracket["final1_win"].Int(), 4);
    // The title is won, so Sunday has no further game to begin.
    client.Ask("/league/beginGame", {{"gameType", 3}});
    EXPECT_EQ(client.code, NotPossible);

    // Read again after the playoffs, so that nothing but Monday's rewards lies between this
    // balance and the next.
    gems = client.Balance("cash");
    world.Pass(day);
    const Json monday = client.Login();
    const Json result = monday["leagueLastResult"];
    EXPECT_EQ(result["rewardInfo"]["league"]["rank"].Int(), 1);
    EXPECT_EQ(result["rewardInfo"]["league"]["value"].Int(), 60);
    EXPECT_EQ(result["rewardInfo"]["playoff"]["rank"].Int(), 1);
    EXPECT_EQ(result["rewardInfo"]["playoff"]["value"].Int(), 50);
    // The login itself pays both rewards, 60 for the league and 50 for the playoffs: 110 gems in
    // one go.
    EXPECT_EQ(monday["cash"].Long(), gems + 60 + 50);
    EXPECT_EQ(monday["league"]["info"]["league"].Int(), 5);
    EXPECT_EQ(monday["league"]["season"].Int(), 2);
    // A new season has its sixteen places from the start, with no game played.
    ExpectSoundStandings(monday["ranking"], 0);
    // The old table stays readable under its season's number, with all 6 * 6 = 36 rounds.
    ExpectSoundStandings(client.Ask("/league/getPrevRanking", {{"season", 1}}), 36);
    EXPECT_FALSE(client.Login().Has("leagueLastResult")) << "told in one login only";
}

TEST(Season, TheClubGoesOnWithoutItsUser) {
    World world;
    Client client(world);
    client.Found("Hoopers");
    client.PlayLeagueGame(false);
    // Taken after the user's own game, so the difference at the end is what the games without him
    // earned.
    const int64_t dollars = client.Balance("money");
    world.Pass(day);

    client.Login();
    // He played one game of Monday's six. The other five were played for him, and all clubs stand
    // at six rounds.
    ExpectSoundStandings(client.Ask("/league/getRanking"), 6);
    const Json games = client.Ask("/league/getOfflineMatch");
    ASSERT_EQ(games["list"].Size(), 5u);
    // The date is the day the games belong to, Monday the 4th of January 2027, and not the day of
    // asking.
    EXPECT_EQ(games["date"].Text(), "270104");
    int64_t earned = 0;
    for (const Json& game : games["list"]) earned += game[6].Long();
    client.Ask("/league/getOfflineMatch");
    EXPECT_EQ(client.code, NotFound) << "shown once a day";
    client.Ask("/league/gainOfflineMatch");
    // The second request must pay nothing: the balance below holds the sum just once.
    client.Ask("/league/gainOfflineMatch");
    EXPECT_EQ(client.Balance("money"), dollars + earned);

    // Whoever stays away for months finds one season finished, and a new one that has just begun.
    world.Pass(100 * day);
    // The absence spans more than fourteen weeks, yet the season goes from 1 to 2: the weeks
    // between are not counted as seasons.
    const Json back = client.Login();
    EXPECT_EQ(back["league"]["season"].Int(), 2);
    EXPECT_EQ(back["leagueLastResult"]["season"].Int(), 1);
}

TEST(Season, AMatchOverMidnightCountsForItsDay) {
    World world;
    Client client(world);
    client.Found("Hoopers");
    world.Pass(16 * 3600 - 60);  // 23:59
    client.Ask("/league/beginGame", {{"possession1", 30}, {"gameType", 1}});
    // It is now 00:04 on Tuesday, while the game that is about to end began on Monday.
    world.Pass(300);
    EXPECT_EQ(client.Ask("/league/endGame", {{"win", 1}})["info"]["days"].Int(), 1);
    const Json next = client.Ask("/league/getLeagueInfo");
    EXPECT_EQ(next["info"]["days"].Int(), 2);
    // Monday is complete with the user's game and five played without him, and none of the six
    // counts as Tuesday's.
    EXPECT_EQ(next["info"]["playCount"].Int(), 6);
    EXPECT_EQ(next["info"]["playCountRegularToday"].Int(), 0);
}

TEST(Season, AMatchThatItsDayHasLeftBehindIsForgotten) {
    World world;
    Client client(world);
    client.Found("Hoopers");
    for (int weekday = 1; weekday <= 6; ++weekday) {
        for (int game = 0; game < 6; ++game) client.PlayLeagueGame(true);
        world.Pass(day);
        client.Login();
    }
    // The match begins on Sunday and is still open when the next season starts on Monday.
    client.Ask("/league/beginGame", {{"gameType", 3}});
    ASSERT_EQ(client.code, 0);
    world.Pass(day);
    EXPECT_FALSE(client.Login().Has("prevPlay"));
    // The late result is accepted without an error but changes nothing, as the play count of 0
    // shows.
    client.Ask("/league/endGamePlayoff", {{"win", 1}});
    EXPECT_EQ(client.code, 0);
    EXPECT_EQ(client.Ask("/league/getLeagueInfo")["info"]["playCount"].Int(), 0);
}

TEST(Season, PlayoffsNeedGamesOfOnesOwn) {
    World world;
    Client client(world);
    client.Found("Hoopers");
    client.PlayLeagueGame(true);
    // The user is away from Monday to Sunday, with a single game of his own in the season.
    world.Pass(6 * day);
    const Json sunday = client.Login()["league"];
    EXPECT_EQ(sunday["gameType"].Int(), 1);
    // No seed and the last step: the bracket went on without him, and even a regular game is
    // refused below.
    EXPECT_EQ(sunday["playoff"]["match_pos"].Int(), 0);
    EXPECT_EQ(sunday["playoff"]["step"].Int(), 4);
    client.Ask("/league/beginGame", {{"gameType", 1}});
    EXPECT_EQ(client.code, NotPossible);
}

TEST(Season, AClubFoundedOnSundayPlaysWithoutPlayoffs) {
    World world;
    // Time passes before the founding, so the club's first day is a Sunday.
    world.Pass(6 * day);
    Client client(world);
    const Json league = client.Found("Hoopers")["league"];
    EXPECT_EQ(league["forceRegular"].Int(), 1);
    // Unlike the club that missed its playoffs, this one may play regular games on Sunday.
    client.PlayLeagueGame(true);
    world.Pass(day);
    // Rank 0 in the reward stands for playoffs that the club took no part in.
    EXPECT_EQ(client.Login()["leagueLastResult"]["rewardInfo"]["playoff"]["rank"].Int(), 0);
}

/// Clients mark the days up to the reply's: a number behind the calendar's end would leave it full for ever.
TEST(Season, TheCalendarOfCheckInsBeginsAnew) {
    World world;
    Client client(world);
    client.Found("Hoopers");
    for (int visit = 0; visit < 23; ++visit) {
        // The calendar has 21 days: visit 20 expects day 21, and visit 21 day 1 again. Two visits
        // past the end show that it goes on counting.
        const int expected = visit % 21 + 1;
        EXPECT_EQ(client.Login()["attendance"]["day"].Int(), expected);
        EXPECT_EQ(client.Ask("/attendance/attendDaily")["day"].Int(), expected);
        // Asking twice on one day is no error. The reply says done and names the following day, 22
        // after the last one, though the next login starts at 1.
        const Json again = client.Ask("/attendance/attendDaily");
        EXPECT_TRUE(again["done"].Bool());
        EXPECT_EQ(again["day"].Int(), expected + 1);
        world.Pass(day);
    }
}

/// The dice are saved with the club and must go on from there.
TEST(Season, EveryPrizeOfTheWheelComesUp) {
    World world;
    Client client(world);
    client.Found("Hoopers");
    std::map<int, int> prizes;
    for (int visit = 0; visit < 160; ++visit) {
        // The login tells the prize before it is collected. Collecting it and passing a day makes
        // room for the next.
        ++prizes[client.Login()["spinInfo"]["freeIndex"].Int()];
        client.Ask("/spin/getFreeReward", {{"twiceReward", "False"}});
        world.Pass(day);
    }
    EXPECT_EQ(prizes.size(), 8u);
    // 160 visits over 8 prizes make 20 each on average. Dice that began anew at every visit would
    // pile up on a few prizes and break the limit of 40.
    for (const auto& [prize, times] : prizes) EXPECT_LT(times, 40) << prize;
}
