// Plays against the real club server with the real parsers. Whatever a reply changes in the records must be what the
// server knows as well: after each part everything is asked for anew and compared.
#include "game/api/ClubServer.h"

#include <poll.h>
#include <signal.h>
#include <sys/wait.h>
#include <unistd.h>

#include <chrono>
#include <random>
#include <thread>

#include "engine/services/Calendar.h"
#include "game/api/Account.h"
#include "game/api/AdReward.h"
#include "game/api/Built.h"
#include "game/api/Dual.h"
#include "game/api/Gifts.h"
#include "game/api/League.h"
#include "game/api/Lineup.h"
#include "game/api/Minigame.h"
#include "game/api/Missions.h"
#include "game/api/NetworkManager.h"
#include "game/api/PickupGame.h"
#include "game/api/Player.h"
#include "game/api/Shop.h"
#include "game/core/kuJsonTable.h"
#include "game/records/Account.h"
#include "game/records/AdReward.h"
#include "game/records/Badge.h"
#include "game/records/BattlePass.h"
#include "game/records/Built.h"
#include "game/records/Competitions.h"
#include "game/records/Dual.h"
#include "game/records/Inventory.h"
#include "game/records/Mail.h"
#include "game/records/MatchTables.h"
#include "game/records/Minigame.h"
#include "game/records/Missions.h"
#include "game/records/Offers.h"
#include "game/records/PickupGame.h"
#include "game/records/PlayerList.h"
#include "game/records/Ranking.h"
#include "game/records/Reward.h"
#include "game/records/Shop.h"
#include "game/records/Spin.h"
#include "tests/engine/services/PlayerFolder.h"

namespace {

using namespace VX;

constexpr double hour = 3600, day = 24 * hour;

// Each test gets a server program with a folder and a clock file of its own. Requests go out
// through the game's own functions, and the replies change the same global records that the
// screens read, which Club() then turns into text.
class AgainstTheClubServer : public PlayerFolder {
protected:
    AgainstTheClubServer() {
        // Registered under this, so that Forget(this) in the destructor takes the polling out of
        // the loop again.
        Loop::At(Phase::Requests, ::Http::Poll, this);
        // Open requests, session and sequence number are static and would otherwise carry over
        // from the test before to a server that knows nothing of them.
        Http::HttpRequest::ClearList();
        NetworkManager::_addrGameServer = server->address;
        NetworkManager::_sessionKey.clear();
        NetworkManager::_reqSeq = 0;
        kuJsonTable::loadFromFile("9_Table/Player", "Player", "ID");
        TacticsOffense::Load();
        TacticsDefense::Load();
        PlayerLevelTable::Load();
        PlayerRankTable::Load();
    }
    // This body runs before the members are destroyed, so polling has stopped by the time the
    // server goes. The base class comes last, after the program that works in its folder.
    ~AgainstTheClubServer() override {
        Loop::Forget(this);
        Calendar::Resume();
        Data::ForgetAccount();
    }

    /// Asks like a screen and waits; the reply, or nothing when it was refused.
    template <class Request, class... Arguments>
    Json Ask(const Request& request, const Arguments&... arguments) {
        Json reply;
        bool answered = false;
        // The error code goes to a member, so a test can look at it after the call. A refused
        // request still counts as answered.
        request(arguments..., [&](int errorCode, const Json& data) {
            code = errorCode;
            reply = data;
            answered = true;
        });
        // At most 3600 frames of 1/60 second, which is one minute of game time. The inner loop
        // waits for the network without stepping the game, so a slow reply uses up none of that
        // minute, while the game's own waiting times pass quickly.
        for (int frame = 0; !answered && frame < 3600; frame++) {
            Loop::Step(1 / 60.f);
            while (::Http::Pending() > 0) {
                ::Http::Poll();
                std::this_thread::sleep_for(std::chrono::microseconds(50));
            }
        }
        EXPECT_TRUE(answered);
        return reply;
    }

    /// What the title asks for at each start.
    void Start() {
        // Checked after each request, because the next Ask overwrites code.
        const auto must = [this](const auto& request) {
            Ask(request);
            EXPECT_EQ(code, 0);
        };
        must(Http::Account::CheckVersion);
        must(Http::Account::Login);
        must(Http::Account::GetInfo);
        must(Http::GuideMission::GetGuideMission);
        must(Http::Inventory::List);
        must(Http::Tactics::List);
        must(Http::ShopEvent::GetInfo);
        must(Http::LeagueEventGame::GetInfo);
        must(Http::Badge::GetInfo);
        must(Http::PickupGame::GetInfo);
        must(Http::MinigameRenewal::GetTable);
        must(Http::MinigameRenewal::GetInfo);
        must(Http::Shop::GetChipShopRenewal);
        must(Http::SpecialMission::GetMission);
        must(Http::LeagueMission::GetMission);
    }

    /// What the records hold of the club, a line each.
    static std::string Club() {
        // As text with a line for each subject, a failed comparison shows at once which part
        // differs.
        std::ostringstream club;
        const auto& account = Data::Account;
        club << "dollars " << account.money << " gems " << account.cash << " balls " << account.ball << "\nchips";
        for (int chips : account.chip) club << ' ' << chips;
        club << "\nlevel " << account.level << ' ' << account.exp << '/' << account.maxExp << " x"
             << account.dollarRewardMultiply << " store " << account.lvCoinStoreMul << "\nitems";
        for (const auto& item : Data::Inventory.list) club << ' ' << item->id << ':' << item->num;
        club << "\nleague " << Data::League.league << " day " << Data::League.days << " games "
             << Data::League.playCountRegularToday << " won " << Data::League.win << " lost " << Data::League.lose
             << " against " << Data::League.oppInfo->nick << "\npass " << Data::BattlePass.step << ' '
             << Data::BattlePass.point << "\nline-up";
        // The order within the line-up is part of the comparison, unlike that of the players
        // below.
        for (int id : Data::Deck.main) club << ' ' << id;
        club << " bench";
        for (int id : Data::Deck.sub) club << ' ' << id;
        // Sorted by the set, so the order in which the list holds the players doesn't matter. Each
        // row begins with the itemId, which keeps two players with equal ratings apart.
        std::set<std::string> players;
        for (const auto& player : Data::PlayerList.list) {
            std::ostringstream row;
            row << "\nplayer " << player->itemId << " rank " << player->rankLv << " exp " << player->exp << " level "
                << player->levelHidden << " condition " << player->condition << " stats";
            for (int rating = 1; rating <= 10; rating++) row << ' ' << player->Stat(rating);
            players.insert(row.str());
        }
        for (const std::string& row : players) club << row;
        // Buildings not yet owned are left out, so a new one appears here only once its owned flag
        // is set.
        for (const auto& building : Data::Built.building) {
            if (building->owned) club << "\nbuilding " << building->building << " level " << building->level;
        }
        for (const auto& mission : Data::DailyMission.list) {
            club << "\nmission " << mission->id << ' ' << mission->counter << '/' << mission->num;
        }
        club << "\nguide " << Data::GuideMission.info.id << ' ' << Data::GuideMission.info.Counter();
        return club.str();
    }
    // The text is taken first, then these requests overwrite the records with the server's view.
    // Whatever is added to Club() has to be filled anew by one of them, or it is merely compared
    // with itself.
    void ExpectAgreement(const char* after) {
        const std::string known = Club();
        Ask(Http::Account::Login);
        Ask(Http::Account::GetInfo);
        Ask(Http::Inventory::List);
        EXPECT_EQ(known, Club()) << "after " << after;
    }

    // Moves the game's clock and the server's together. Zero seconds also sets the starting time,
    // so only the first call may pass it.
    void Pass(double seconds) {
        if (seconds == 0) Calendar::Stop(*Calendar::Read("2027-01-04 08:00:00", Calendar::Zone::Utc));
        Calendar::Advance(seconds);
        // The file holds the distance from real time in whole seconds: a game clock two hours
        // ahead gives 7200. It is reckoned anew each time, because the game's clock stands still
        // while the real one runs on. The stream is a temporary, so the file is written and closed
        // when the statement ends.
        const auto real = std::chrono::duration<double>(std::chrono::system_clock::now().time_since_epoch()).count();
        std::ofstream(folder / "clock") << int64_t(std::round(Calendar::Now() - real));
    }

    // A member rather than a line in the constructor, because members are made in the order of
    // their declaration: the folder and the clock file must exist before server starts with them.
    const bool begun = [this] {  // a Monday, the first day of a season
        std::filesystem::create_directories(folder);
        Pass(0);
        return true;
    }();
    // Optional, so that a test can end the program and start another in its place.
    std::optional<ClubServer> server{std::in_place,
                                     std::vector<std::string>{"--data", folder / "clubs", "--clock", folder / "clock"}};
    // The error code of the latest answer, 0 when the request was granted.
    int code = 0;
};

// One long story on purpose: each part uses what the parts before have earned, bought or unlocked,
// so they can't be reordered freely.
TEST_F(AgainstTheClubServer, RecordsAndServerAgree) {
    ASSERT_NE(server->address, "");

    // A new player makes his club.
    Ask(Http::Account::CheckVersion);
    Ask(Http::Account::Create, "Hoopers");
    EXPECT_EQ(code, 0);
    EXPECT_NE(NetworkManager::_userKey(), "");
    EXPECT_FALSE(Preferences::Has("USERKEY")) << "the key lies about for everybody to read";
    Ask(Http::Account::Login);
    Ask([](auto callback) { Http::Account::EventLog("TUTO_1_STEP_001", Http::Account::bUnique, callback); });
    Ask(Http::Account::UpdateThum, 3);
    Ask(Http::Account::ChangeNick, "no");
    EXPECT_EQ(code, 1105);
    EXPECT_EQ(Ask(Http::Account::ChangeNick, "Dribblers")["nick"].Text(), "Dribblers");
    // The ids in this reply are kept, to be looked up below in the list that Start() fetches.
    const Json team = Ask(Http::Player::AddNewPlayer, std::vector{1, 2, 3, 1, 4});

    Start();
    EXPECT_EQ(Data::Account.nick, "Dribblers");
    EXPECT_EQ(Data::Account.emblem, 3);
    EXPECT_EQ(Data::PlayerList.GetMainTeam().size(), 5u);
    EXPECT_EQ(Data::PlayerList.GetSubTeam().size(), 5u);
    // A set drops duplicates, so five entries mean that nobody stands in the line-up twice.
    EXPECT_EQ(std::set(Data::Deck.main.begin(), Data::Deck.main.end()).size(), 5u);
    for (int id : team["playerlist"].Ints()) EXPECT_TRUE(Data::PlayerList.Get(id)) << id;
    EXPECT_EQ(Data::Built.building.size(), 23u);
    EXPECT_EQ(Data::LeagueRanking.ranking.myRankInfo->nick, "Dribblers");
    EXPECT_GE(Data::League.oppInfo->main.size(), 5u);
    EXPECT_GT(Data::AdReward.clutchCount, 0);
    EXPECT_EQ(Data::Spin.freeSpinList.size(), 8u);
    EXPECT_EQ(Data::LeagueMission.list.size(), Data::League.league < 6 ? 5u : 0u);
    EXPECT_FALSE(Data::MinigameRenewal.stageList.empty());
    EXPECT_FALSE(Data::Shop.chipshopTable.empty());
    EXPECT_FALSE(Data::PickupGame.oppInfo->main.empty());
    EXPECT_FALSE(Data::Badge.list.empty());

    // A league match
    const std::string opponent = Data::League.oppInfo->nick;
    Ask(Http::League::BeginGame, Http::Possessions{15, 15, 15, 15}, GameType::Regular);
    EXPECT_EQ(code, 0);
    const uint64_t before = Data::Account.money;
    Ask(Http::League::Income, Data::Deck.main, 1, 1);
    EXPECT_GT(Data::Account.money, before);
    Ask(Http::AdReward::UseClutchTime);
    EXPECT_GT(Ask(Http::League::GainClutchIncome, 12)["income"].Int(), 0);
    // Four numbers for each player, all in one list: the ids 7 and 9 would give 7,8,1,3,9,8,1,3.
    std::string players;
    for (const auto* part : {&Data::Deck.main, &Data::Deck.sub}) {
        for (int id : *part) players += (players.empty() ? "" : ",") + std::to_string(id) + ",8,1,3";
    }
    Ask(Http::League::EndGame, 1, 80, 62, players);
    EXPECT_GT(Data::LeagueGameResult.rewardMoney, 0);
    EXPECT_EQ(Data::League.playCountRegularToday, 1);
    EXPECT_EQ(Data::League.win, 1);
    EXPECT_NE(Data::League.oppInfo->nick, opponent);
    // The request doesn't count the deed itself. Without this line the mission counters in Club()
    // would lag behind those of the server.
    Data::Count(deeds::leagueGame);  // as its screen does
    ExpectAgreement("a league match");

    // A pickup game, and one in the arena
    const int tickets = Data::PickupGame.ticket.Get();
    Ask(Http::PickupGame::BeginGame);
    EXPECT_EQ(Data::PickupGame.ticket.Get(), tickets - 1);
    Ask(Http::PickupGame::EndGame, 1);
    EXPECT_TRUE(Data::PickupGameResult.win);
    Data::Count(deeds::pickupGame);
    Ask(Http::PickupGame::GetOpponentInfo);
    EXPECT_EQ(Data::PickupGame.stage, 2);
    Ask(Http::Dual::GetInfo);
    Ask(Http::Dual::GetOpponentInfo, 2);
    EXPECT_EQ(Data::Dual.oppInfo->main.size(), 5u);
    Ask(Http::Dual::BeginGame, 2, Http::Possessions{15, 15, 15, 15});
    Ask(Http::Dual::EndGame, 0, 50, 62, players);
    // Opponents are numbered from 1 and the list from 0, so opponent 2 is entry 1.
    EXPECT_EQ(Data::Dual.opponentList[1]->result, Data::DualResultType::Lose);
    ExpectAgreement("other games");

    // Hats give chips, and chips players.
    Ask(Http::AdReward::GetFreeBox);
    // Moves the next waiting reward into list. It has to succeed before front() may be used, hence
    // the assertion.
    ASSERT_TRUE(Data::Reward.SetNextRewardList());
    EXPECT_EQ(Data::Reward.chestId, 1);
    EXPECT_EQ(Data::Reward.list.front().type, Data::RewardType::DraftTicket);
    Ask(Http::AdReward::GetFreeBox);
    EXPECT_EQ(code, 901);
    Ask(Http::Shop::BuyTreasureChest, 3);
    EXPECT_EQ(code, 0);
    bool drafted = false;
    // Buys the first player who isn't in the club yet and whose price the chips cover, and passes
    // over the remaining slots once that has worked.
    for (const auto& slot : Data::Shop.draftTable) {
        if (drafted || Data::PlayerList.Get(slot->itemId)) continue;
        if (Data::Account.chip[size_t(slot->chipType)] < slot->chipPrice) continue;
        Ask(Http::Shop::BuyDraftPlayer, slot->slotId, slot->itemId);
        // The purchase leaves the chips in the records alone, so the price is taken off here.
        // Otherwise the comparison below would find too many.
        Http::Shop::UseResource(Data::RewardType::DraftTicket, slot->chipPrice, slot->chipType);
        drafted = Data::PlayerList.Get(slot->itemId) != nullptr;
    }
    EXPECT_TRUE(drafted);
    ExpectAgreement("a draft");

    // Players grow, by levels and then by a rank.
    const auto star = Data::PlayerList.GetMainTeam().front();
    EXPECT_EQ(star->Rank(), 1);
    while (!star->IsNeedRankUp() && code == 0) Ask(Http::Player::LevelUpCount, star->itemId, 5);
    // The loop also ends at a refusal, so this tells whether it was the rank limit that stopped
    // it.
    EXPECT_EQ(code, 0);
    Ask(Http::Player::RankUp, star->itemId);
    EXPECT_EQ(star->Rank(), 2);
    ExpectAgreement("a rank-up");

    // The town
    for (const int building : {1, 2}) {
        Ask(Http::Built::Build, building);
        EXPECT_EQ(code, 0);
        // Club() lists owned buildings only, so without the flag the new one would be missing from
        // the text until the next login.
        Data::Built.GetBuildingInfo(building)->owned = true;  // as its screen does
    }
    Ask(Http::Built::LevelUp, 2);
    EXPECT_EQ(Data::Built.GetBuildingInfo(2)->level, 2);
    // A building needs time to earn something that can be collected.
    Pass(hour);
    EXPECT_GT(Ask(Http::Built::GetAllCoin, false)["count"].Int(), 0);
    ExpectAgreement("a house");

    // Each building's trainings have a guide mission of their own.
    for (int claimed = 0; claimed < 4; claimed++) {
        // The upgrades are done here for all five of the line-up, when their mission is on. The
        // other missions on the way to the first training are already met by the parts above.
        if (Data::GuideMission.info.mission_type == Data::GuideMissionType::UpgradePlayer) {
            for (const int id : Data::Deck.main) Ask(Http::Player::LevelUpCount, id, 5);
        }
        Ask(Http::GuideMission::GainGuideMissionReward, Data::GuideMission.info.id);
    }
    ASSERT_EQ(Data::GuideMission.info.mission_type, Data::GuideMissionType::Train1);
    Ask(Http::Built::Train, 2, star->itemId);
    EXPECT_EQ(code, 0);
    // Looked up by its id again, because the logins since then may have put another object into
    // the list than the one star points to.
    Data::PlayerList.Get(star->itemId)->IncreaseTraining(1);  // as its screen does
    Data::Count(deeds::Training(2));
    EXPECT_EQ(Data::GuideMission.info.Counter(), 1);
    ExpectAgreement("a training");

    // Rewards
    Ask(Http::Attendance::GetInfo);
    Ask([](auto callback) { Http::Spin::GetFreeReward(true, callback); });
    EXPECT_EQ(code, 0);
    Ask(Http::DailyMission::GainAllDailyMissionReward);
    Ask(Http::BattlePass::GetReward, 1, 1);
    Data::Count(deeds::passReward);
    ExpectAgreement("rewards");

    // Away for two hours: only what was earned meanwhile is told, whatever else waits to be shown.
    Http::Account::OfflineBegin();
    while (::Http::Pending() > 0) ::Http::Poll();
    // The loop above has already brought the begin to the server, so the full two hours lie behind
    // it. If the clock moved first, the absence would be too short.
    Pass(2 * hour);
    const uint64_t left = Data::Account.money;
    Ask(Http::Account::OfflineEnd);
    // The balance must rise by exactly the amount that is told, with no other waiting reward mixed
    // in.
    EXPECT_EQ(Data::Account.money, left + uint64_t(Data::Account.offlineEarning));
    EXPECT_GT(Data::Account.offlineEarning, 0);

    // The next day everything begins afresh, but the club stays.
    Pass(day);
    Start();
    EXPECT_EQ(code, 0);
    EXPECT_EQ(Data::League.days, 2);
    EXPECT_EQ(Data::League.playCountRegularToday, 0);
    EXPECT_EQ(Data::Account.loginDay, 2);
    EXPECT_EQ(star->itemId, Data::PlayerList.GetMainTeam().front()->itemId);
}

/// The program ends again and again, wherever it stands, and another one takes its place. Answers get lost as well.
/// Only the game's own repeats help.
TEST_F(AgainstTheClubServer, NothingIsLostOrCountedTwiceWhenItDies) {
    using Http::HttpRequest;
    // Plays the same day under the given name and returns the first lines of Club(). The text is
    // cut before the opponent, because from there on two clubs needn't agree. The name hides the
    // constant day within this test.
    const auto day = [this](const char* nick) {
        Ask(Http::Account::Create, nick);
        Ask(Http::Account::Login);
        Ask(Http::Player::AddNewPlayer, std::vector{1, 2, 3, 1, 4});
        Ask(Http::Account::GetInfo);
        for (int game = 0; game < 6; game++) {
            Ask(Http::League::BeginGame, Http::Possessions{15, 15, 15, 15}, GameType::Regular);
            for (int possession = 0; possession < 8; possession++) {
                Ask(Http::League::Income, Data::Deck.main, 1, possession % 2);
            }
            Ask(Http::Player::LevelUpCount, Data::Deck.main.front(), 1);
            Ask(Http::League::EndGame, game % 2, 80, 62, "");
            Ask(Http::Shop::Dollar, 1);
            EXPECT_EQ(code, 0);
        }
        Ask(Http::Account::Login);
        Ask(Http::Account::GetInfo);
        const std::string club = Club();
        return club.substr(0, club.find(" against"));
    };
    // The yardstick, played before any disturbance is put in place.
    const std::string undisturbed = day("Foxes");

    // The last colon counts, since the scheme of an address has one too: an ending of :8123 gives
    // 8123. The successor must use the same port, because the game keeps its address.
    const std::string port = server->address.substr(server->address.rfind(':') + 1);
    // A fixed seed makes the same sequence of chances in each run.
    std::minstd_rand chance(7);
    int deaths = 0;
    const auto post = HttpRequest::post;
    // The real function is kept in post and called from the wrapper. The inner function copies
    // what it needs, because the reply arrives after this call has returned.
    HttpRequest::post = [&](const std::string& uri, const Form& form, auto done) {
        // Only the answer is lost, one in five. The server may well have carried out the request,
        // so the game's repeat must not count a second time.
        const bool lost = chance() % 5 == 0;
        post(uri, form, [=](const ::Http::Reply& reply) {
            done(lost ? ::Http::Reply{::Http::Outcome::NoConnection, ""} : reply);
        });
        if (chance() % 5 != 0) return;
        // Between 0 and 11 rounds of polling pass before the end, so it strikes at different
        // stages of a request.
        for (auto left = chance() % 12; left > 0; left--) {
            ::Http::Poll();
            std::this_thread::sleep_for(std::chrono::microseconds(50));
        }
        // The old program has to be gone before the next one opens the same port and the same
        // clubs.
        server.reset();
        server.emplace(
            std::vector<std::string>{"--data", folder / "clubs", "--clock", folder / "clock", "--port", port});
        deaths++;
    };
    EXPECT_EQ(day("Hoopers"), undisturbed);
    // The wrapper refers to variables of this test, so it must not stay in the static member after
    // them.
    HttpRequest::post = post;
    // The day asks 4 + 6 * 12 + 2 = 78 times, repeats not included, and about one request in five
    // is followed by a death. A lower count would mean that the test hardly disturbed anything.
    EXPECT_GT(deaths, 10);
}

/// A terminal tells all the programs of a command to end, and the game still has something to ask then.
TEST_F(AgainstTheClubServer, ItAnswersUntilTheGameHasEnded) {
    // The signal is sent from a child process, so the test program itself isn't hit.
    const pid_t game = fork();
    if (game == 0) {
        // A process group of its own, made before the server starts so that the server belongs to
        // it. The kill(0) below then reaches just these two.
        setpgid(0, 0);
        server.emplace(std::vector<std::string>{"--data", folder / "others"});
        NetworkManager::_addrGameServer = server->address;
        // Only after the server has started: an ignored signal stays ignored in programs started
        // later, and the server would then survive without doing anything for it.
        signal(SIGTERM, SIG_IGN);
        kill(0, SIGTERM);
        // Stands for no answer at all. Only a granted request turns it into 0.
        code = 1;
        Ask(Http::Account::CheckVersion);
        // Leaves at once, without the destructors and the test report of the copied process. The
        // exit code is all that the parent learns.
        _exit(code);
    }
    int ended = -1;
    waitpid(game, &ended, 0);
    // The raw status is 0 only after a normal exit with code 0, so death by a signal fails here as
    // well.
    EXPECT_EQ(ended, 0);
}

/// Else whoever reads from such a pipe waits for its end until the game is over.
TEST_F(AgainstTheClubServer, ItTakesNoPipesOfOthersAlong) {
    int ends[2];
    ASSERT_EQ(pipe(ends), 0);
    // Started while both ends are open, so that it has the chance to inherit them.
    server.emplace(std::vector<std::string>{"--data", folder / "clubs"});
    // From here on, only a copy held by the server could keep the pipe open.
    close(ends[1]);
    pollfd end{ends[0], POLLIN, 0};
    // With the last writer gone, poll reports the hang-up and returns 1. If the server held a
    // copy, it would return 0 after a second.
    EXPECT_EQ(poll(&end, 1, 1000), 1);
    close(ends[0]);
}

}  // namespace
