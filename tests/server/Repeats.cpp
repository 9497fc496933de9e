/*
 * Checks that a request sent twice counts once, even if the server dies in between. Client.Prepare
 * makes a request without sending it, so the very same one can be sent again and must bring the
 * old reply. The last test sends an equal day to two Worlds, one left in peace and one killed
 * repeatedly, and compares what StateOf tells of both clubs.
 */
#include <sys/wait.h>
#include <unistd.h>
#include <csignal>
#include <random>

#include "tests/server/World.h"

namespace {

/// Games, incomes and purchases whose outcome doesn't hang on chance.
std::vector<Sent> BusyDay(Client& client) {
    std::vector<Sent> day;
    const auto add = [&](std::string_view path, const Fieldset& fields) {
        // Requests are only collected here; the caller sends them, in this order.
        day.push_back(client.Prepare(path, fields));
    };
    // Each game adds 70 requests: 60 incomes, 6 level-ups, the beginning, the end and two
    // purchases. The day has 420.
    for (int game = 0; game < 6; ++game) {
        add("/league/beginGame", {{"possession1", 30}, {"possession2", 30}, {"gameType", 1}});
        for (int possession = 0; possession < 60; ++possession) {
            add("/league/income", {{"pos", 1}, {"goal", possession % 3 == 0}});
            if (possession % 10 == 0) add("/player/levelUpCount", {{"itemId", 24}, {"count", 1}});
        }
        add("/league/endGame", {{"win", game % 2}, {"score", 60}, {"score_opp", 55}});
        add("/Shop/money", {{"itemId", 1}});
        add("/Shop/buyTreasureChest", {{"boxId", 3}});
    }
    return day;
}

// Puts the main numbers of a club into one text, so that two clubs can be compared at once. It
// logs in to get them, which is a request of its own.
std::string StateOf(Client& client) {
    const Json info = client.Login();
    std::string state;
    for (const char* name : {"money", "cash", "ball", "level", "exp"}) state += std::string(info[name].RawText()) + ' ';
    for (const Json& number : info["player"]["list"][4]) state += std::string(number.RawText()) + ' ';
    return state + std::string(info["league"]["info"]["win"].RawText()) + ':' +
           std::string(info["league"]["info"]["lose"].RawText());
}

}  // namespace

TEST(Repeats, GetTheOldReplyAndChangeNothing) {
    World world;
    Client client(world);
    client.Found("Hoopers");
    client.Ask("/Shop/buyTreasureChest", {{"boxId", 3}});
    const std::string first = client.lastText;
    const int64_t gems = client.Balance("cash");

    const Sent purchase = client.Prepare("/Shop/money", {{"itemId", 1}});
    client.Send(purchase);
    const std::string reply = client.lastText;
    // The reply must outlast the process: after the restart the same purchase brings the same
    // text, and the 40 gems are paid only once.
    world.Restart();
    client.Send(purchase);
    EXPECT_EQ(client.lastText, reply);
    EXPECT_EQ(client.Balance("cash"), gems - 40);

    for (int n = 0; n < 3; ++n) client.Ask("/Shop/money", {{"itemId", 3}});
    EXPECT_EQ(client.code, GemsShort);
    client.Repeat();
    EXPECT_EQ(client.code, GemsShort);
}

/// The game was closed before the answer came, and its player chooses another name and other players.
TEST(Repeats, AClubCanBeFoundedAgainUntilItsPlayersHaveDoneSomething) {
    World world;
    Client client(world);
    client.Found("Hoopers");
    const auto found = [&](const char* cards) {
        const Json reply = client.Ask("/player/addNewPlayer", {{"list", cards}});
        EXPECT_EQ(client.code, 0);
        EXPECT_EQ(client.Login()["player"]["list"].Size(), 10u);
        return reply["playerlist"].Ints();
    };
    // Whatever is asked for, the club must end up as Dunkers with emblem 7. The first call makes
    // it so, spaces trimmed; the last one must change nothing.
    const auto named = [&](const char* nick, int emblem) {
        client.Ask("/account/updateThum", {{"thumId", emblem}});
        EXPECT_EQ(client.Ask("/account/changeNick", {{"newNick", nick}})["nick"].Text(), "Dunkers");
        const Json info = client.Login();
        EXPECT_EQ(info["nick"].Text(), "Dunkers");
        EXPECT_EQ(info["profileThum"].Int(), 7);
    };
    const std::vector<int> second = found("2,4,3,2,1");
    EXPECT_NE(second, found("1,2,3,1,4"));
    named(" Dunkers ", 7);
    // This deed ends the time for choosing. Later picks still get code 0 but no longer replace the
    // players.
    client.Ask("/player/levelUpCount", {{"itemId", 24}, {"count", 1}});
    EXPECT_NE(second, found("2,4,3,2,1"));
    named("Hoopers", 3);
}

/// A changed client picks its players again after each game, and never says who has played.
TEST(Repeats, PickingPlayersAgainBringsNoSecondDay) {
    World world;
    Client client(world);
    client.Found("Hoopers");
    client.Ask("/adreward/getFreeBox");
    const auto pick = [&] { client.Ask("/player/addNewPlayer", {{"list", "2,4,3,2,1"}}); };
    pick();
    // The free hat was taken before the new pick, which must not bring it back.
    client.Ask("/adreward/getFreeBox");
    EXPECT_NE(client.code, 0);
    for (int game = 0; game < 6; ++game) {
        client.PlayLeagueGame(true);
        pick();
    }
    client.Ask("/league/beginGame", {{"gameType", 1}});
    EXPECT_EQ(client.code, NotPossible);
}

/// The process is killed again and again, wherever it stands; the client sends what had no answer once more.
TEST(Repeats, NothingIsLostOrCountedTwiceWhenTheServerDies) {
    World quiet, wild;
    Client undisturbed(quiet), client(wild);
    undisturbed.Found("Hoopers");
    client.Found("Hoopers");
    for (const Sent& request : BusyDay(undisturbed)) undisturbed.Send(request);

    // Prepared before the first fork, so each child sends the same requests as the one before it,
    // and repeats can be recognised.
    const std::vector<Sent> day = BusyDay(client);
    std::minstd_rand chance(7);
    size_t answered = 0;
    int deaths = 0;
    for (World* world : {&quiet, &wild}) world->server.reset();  // a fork copies no threads, but the locks they hold
    while (answered < day.size()) {
        int report[2];
        ASSERT_EQ(pipe(report), 0);
        // The child is to give between 5 and 64 more answers before it is killed.
        const size_t lives = answered + 5 + chance() % 60;
        const pid_t child = fork();
        if (child == 0) {
            wild.Restart();
            for (size_t next = answered; next < day.size(); ++next) {
                if (next > lives + 3) pause();  // on a busy machine it would end the day before it is killed
                client.Send(day[next]);
                // One mark per answer. If the child dies between answer and mark, the next child
                // sends that request again.
                if (write(report[1], "+", 1) != 1) break;
            }
            // Leaves without running the destructors and exit handlers copied from the parent.
            _exit(0);
        }
        // The parent must give up its writing end, or reading would never meet the end of the pipe
        // once the child is dead.
        close(report[1]);
        char mark;
        while (answered < lives && read(report[0], &mark, 1) == 1) ++answered;
        // A short random wait lets the kill strike at different points of a request.
        usleep(chance() % 500);
        kill(child, SIGKILL);
        int status = 0;
        // Once the child is gone, the marks still in the pipe are counted, so the next one starts
        // behind them.
        waitpid(child, &status, 0);
        deaths += WIFSIGNALED(status);
        while (read(report[0], &mark, 1) == 1) ++answered;
        close(report[0]);
    }
    for (World* world : {&quiet, &wild}) world->Restart();
    // A life answers at most 68 of the 420 requests, so a working run has more than three deaths.
    EXPECT_GT(deaths, 3);
    EXPECT_EQ(StateOf(client), StateOf(undisturbed));
}
