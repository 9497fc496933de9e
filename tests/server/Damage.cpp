#include <sys/resource.h>

#include <csignal>

#include "server/Storage.h"
#include "server/WriteAheadLog.h"
#include "tests/server/World.h"

namespace {

std::string Read(const std::filesystem::path& file) {
    std::ifstream in(file, std::ios::binary);
    return {std::istreambuf_iterator<char>(in), {}};
}

/// No file may become larger, as on a disk without room.
class Quota {
public:
    explicit Quota(size_t size) : usual(std::signal(SIGXFSZ, SIG_IGN)) {
        getrlimit(RLIMIT_FSIZE, &limit);
        const rlimit lower = {size, limit.rlim_max};
        setrlimit(RLIMIT_FSIZE, &lower);
    }
    ~Quota() {
        setrlimit(RLIMIT_FSIZE, &limit);
        std::signal(SIGXFSZ, usual);
    }

private:
    sighandler_t usual;
    rlimit limit;
};

}  // namespace

/// Whichever page of the file is lost: the server runs, and only a club that stood on it is gone.
TEST(Damage, LosesOnlyTheClubsOnDamagedPages) {
    World world;
    Client first(world), second(world);
    first.Found("Hoopers");
    second.Found("Dribblers");
    world.server.reset();
    const auto file = world.folder / "clubs.db";
    const std::string sound = Read(file);
    EXPECT_EQ(RepairStorage(file).damaged, "");
    EXPECT_EQ(Read(file), sound);
    const auto scores = [&] { return Database(file).Run("SELECT * FROM scores"); };
    const Database::Rows allScores = scores();

    constexpr size_t page = 4096;
    std::array<size_t, 3> pages{};  // after whose loss so many of the two clubs are there
    for (size_t place = 0; place < sound.size(); place += page) {
        SCOPED_TRACE(place / page);
        std::string damaged = sound;
        damaged.replace(place, page, page, '\xA5');
        std::ofstream(file, std::ios::binary) << damaged;
        const Repair repair = RepairStorage(file);
        EXPECT_TRUE(repair.damaged.empty() || Read(world.folder / repair.damaged) == damaged);
        if (repair.saved == 2) {
            EXPECT_EQ(scores(), allScores);
        }
        EXPECT_TRUE(Database(file).Run("SELECT * FROM scores WHERE account NOT IN (SELECT id FROM accounts)").empty())
            << "a lost club ranks before others";
        world.Restart();
        size_t there = 0;
        for (Client* client : {&first, &second}) {
            const Json club = client->Login();
            there += club["player"]["list"].Size() > 0;
            if (!client->code) client->PlayLeagueGame(true);
        }
        ++pages[there];
        world.server.reset();
        std::filesystem::remove(file);
    }
    EXPECT_LE(pages[0], 2u) << "those that lead to all others";
    EXPECT_GT(pages[2], sound.size() / page / 3);
}

TEST(Damage, OnePageHidesOnlyTheClubsBelowIt) {
    World world;
    world.server.reset();
    const auto file = world.folder / "clubs.db";
    constexpr int clubs = 5000;
    Database(file).Run(
        "WITH RECURSIVE numbers(n) AS (SELECT 1 UNION ALL SELECT n + 1 FROM numbers WHERE n < ?) "
        "INSERT INTO accounts(id, user, secret, club) "
        "SELECT n, n, '', json_object('text', hex(zeroblob(2100))) FROM numbers",
        clubs);
    std::string damaged = Read(file);
    constexpr size_t page = 4096;
    constexpr char leadsToOthers = 5;
    size_t place = 2 * page;  // behind the one that leads to all
    while (damaged[place] != leadsToOthers) place += page;
    damaged.replace(place, page, page, '\xA5');
    std::ofstream(file, std::ios::binary) << damaged;
    EXPECT_GT(RepairStorage(file).saved, clubs / 10);
    EXPECT_EQ(Database(file).Run("SELECT max(id) FROM accounts")[0][0], std::to_string(clubs));
}

/// A copy that wasn't finished, or a disk that has lost its end.
TEST(Damage, AFileThatWasCutShortKeepsItsClubs) {
    World world;
    std::vector<Client> clients(12, Client(world));
    for (size_t n = 0; n < clients.size(); ++n) clients[n].Found("HOOPERS" + std::to_string(n));
    world.server.reset();
    const auto file = world.folder / "clubs.db";
    const std::string whole = Read(file);
    constexpr size_t page = 4096;
    for (const auto& [length, fewest] : {std::pair(whole.size() - page, 11), {whole.size() / 2, 4}, {size_t(0), 0}}) {
        SCOPED_TRACE(length);
        std::ofstream(file, std::ios::binary) << whole.substr(0, length);
        const Repair repair = RepairStorage(file);
        EXPECT_GE(repair.saved, fewest);
        EXPECT_EQ(Read(world.folder / repair.damaged), whole.substr(0, length));
        // Whoever has lost his club is told until he begins anew.
        EXPECT_EQ(RepairStorage(file).damaged, repair.saved ? "" : repair.damaged);
    }
    world.Restart();
    clients[0].AskAnyone("/account/create", {{"nick", "DRIBBLERS"}});
    world.server.reset();
    EXPECT_FALSE(RepairStorage(file).lacksChanges) << "the new club has lost nothing";
}

/// The machine has crashed, and a byte of what was written ahead of the file is damaged, perhaps the file as well.
TEST(Damage, ADamagedLogIsToldAndCostsNoClub) {
    World world;
    Client first(world), second(world);
    first.Found("Hoopers");
    second.Found("Dribblers");
    world.server->Settle();
    for (Client* client : {&first, &second, &first, &second}) client->PlayLeagueGame(true);
    std::string file = Read(world.folder / "clubs.db"), log = Read(world.folder / "clubs.db-wal");
    const auto clubs = [](const World& world) {
        Database database(world.folder / "clubs.db");
        return std::pair(database.Run("SELECT club FROM accounts"), database.Run("SELECT * FROM scores"));
    };
    const auto restart = [&](const std::string& left, size_t room = RLIM_INFINITY) {
        World later;
        later.server.reset();
        const auto restarted = later.folder / "clubs.db";
        std::ofstream(restarted, std::ios::binary) << file;
        std::ofstream(later.folder / "clubs.db-wal", std::ios::binary) << left;
        if (room < RLIM_INFINITY) {
            const Quota quota(room);
            EXPECT_ANY_THROW(RepairStorage(restarted));
        }
        const Repair repair = RepairStorage(restarted);
        EXPECT_EQ(RepairStorage(restarted).lacksChanges, repair.lacksChanges)
            << "until he logs in, nobody knows whether the player has heard of it";
        if (!repair.damaged.empty()) {
            EXPECT_TRUE(Read(later.folder / repair.damaged) == file);
            EXPECT_TRUE(Read(later.folder / (repair.damaged + "-wal")) == left);
            EXPECT_EQ(clubs(later), clubs(world));
        }
        return repair;
    };
    EXPECT_EQ(restart(log).damaged, "");
    constexpr size_t header = 32, frame = 24 + 4096;
    std::string unfinished = log;
    unfinished.replace(log.size() - 4096, 4096, 4096, '\0');
    EXPECT_EQ(restart(unfinished).damaged, "") << "the server was killed while it wrote";

    EXPECT_TRUE(restart(std::string(log).replace(0, 512, 512, '\0')).lacksChanges) << "a lost block reads as zeros";

    const auto damageLog = [&](size_t room) {
        for (size_t place = 5; place < log.size() / 2; place += place < header ? header : 7 * frame) {
            SCOPED_TRACE(place);
            std::string damaged = log;
            damaged[place] ^= 1;
            EXPECT_TRUE(restart(damaged, room).lacksChanges);
        }
    };
    damageLog(file.size());
    Database(world.folder / "clubs.db").Run("PRAGMA wal_checkpoint");
    file = Read(world.folder / "clubs.db");
    damageLog(RLIM_INFINITY);

    const auto index = Database(world.folder / "clubs.db")
                           .Run("SELECT (rootpage - 1) * 4096 FROM sqlite_master WHERE name = 'scores_by_points'");
    file[std::stoul(index[0][0])] ^= 1;
    log[header + frame - 1] ^= 1;
    EXPECT_TRUE(restart(log).lacksChanges);
}

/// The log has begun anew, and then the power went before all of it was on the disk: pages of the older one are left.
TEST(Damage, WhatIsLeftOfAnOlderLogIsNoNews) {
    World world;
    Client first(world), second(world);
    first.Found("Hoopers");
    second.Found("Dribblers");
    const auto file = world.folder / "clubs.db", logFile = world.folder / "clubs.db-wal";
    constexpr int games = 3;
    for (int game = 0; game < games; ++game) first.PlayLeagueGame(true);
    const std::string older = Read(logFile);
    Database(file).Run("PRAGMA wal_checkpoint(RESTART)");
    for (Client* client : {&first, &second, &second}) client->PlayLeagueGame(true);
    const std::string saved = Read(file), log = Read(logFile);
    world.server.reset();
    constexpr size_t header = 32, frame = 24 + 4096, hole = 16 * frame;
    for (size_t place = header + frame; place + hole < std::min(log.size(), older.size()); place += 2 * frame) {
        SCOPED_TRACE(place);
        for (const char* end : {"-wal", "-shm", ".damaged1", ".damaged1-wal"})
            std::filesystem::remove(std::filesystem::path(file) += end);
        std::ofstream(file, std::ios::binary) << saved;
        std::ofstream(logFile, std::ios::binary) << std::string(log).replace(place, hole, older, place, hole);
        RepairStorage(file);
        Database repaired(file);
        EXPECT_GE(LoadClub(repaired, 1)->played, games);
    }
}

TEST(Damage, AFileThatAnotherProgramHoldsLacksNothing) {
    World world;
    world.server.reset();
    Database other(world.folder / "other.db");
    other.Run("PRAGMA locking_mode = EXCLUSIVE");
    for (const char* change : {"CREATE TABLE a(b)", "CREATE TABLE c(d)", "CREATE TABLE e(f)"}) other.Run(change);
    EXPECT_TRUE(Database::IsSound(world.folder / "other.db"));
    EXPECT_FALSE(WriteAheadLog(world.folder / "other.db").HidesChanges());
}

/// The game is closed while the log is on its way into the file.
TEST(Damage, AtRestNothingIsLeftInTheLog) {
    World world;
    const auto file = world.folder / "other.db";
    Database database(file);
    std::mutex commits;
    LogMover mover(database, file, commits);
    for (int change = 0; change < 6; ++change) {
        {
            const std::scoped_lock one(commits);
            database.Run("CREATE TABLE IF NOT EXISTS a(b)");
            database.Run("INSERT INTO a VALUES(randomblob(6000000))");
        }
        usleep(1000);
        const std::scoped_lock one(commits);
        mover.MoveAll();
        EXPECT_EQ(Read(world.folder / "other.db-wal").size(), 0);
    }
}

/// One changed letter makes another club of it, and SQLite doesn't notice.
TEST(Damage, WhatIsDamagedComesFromTheCopy) {
    World world;
    Client client(world);
    client.Found("Hoopers");
    client.PlayLeagueGame(true);
    const int64_t dollars = client.Balance("money");
    world.server->Settle();
    world.server.reset();
    const auto file = world.folder / "clubs.db";
    const std::string whole = Read(file);
    const auto changed = [&](std::string_view word) {
        std::string text = whole;
        for (size_t at = 0; (at = text.find(word, at)) != text.npos; ++at) text[at + 1] ^= 1;
        return text;
    };
    const std::string user = Database(file).Run("SELECT user FROM accounts")[0][0];
    std::filesystem::remove(file);
    for (int start = 0; start < 2; ++start) EXPECT_TRUE(RepairStorage(file).lacksChanges) << "nobody has logged in yet";
    for (const std::string& damaged :
         {changed("purse"), changed(user), changed("secret TEXT"), changed("proof TEXT"), changed("seed INTEGER"),
          std::string(whole).replace(18, 1, 1, '\3'), std::string()}) {
        SCOPED_TRACE(damaged.size());
        std::ofstream(file, std::ios::binary) << damaged;
        const Repair repair = RepairStorage(file);
        EXPECT_EQ(repair.saved, 1);
        EXPECT_EQ(Read(world.folder / repair.damaged), damaged);
        world.Restart();
        client.Login();
        EXPECT_EQ(client.Balance("money"), dollars);
        world.server.reset();
    }
}

/// The disk damages a club while the server runs, and its name has gone to another one since the copy was made.
TEST(Damage, ADamagedClubIsNotCopiedAndLeavesTheOthersAlone) {
    World world;
    Client first(world), second(world);
    first.Found("Hoopers");
    second.Found("Dribblers");
    world.server->Settle();
    first.Ask("/account/changeNickOnUserInfo", {{"newNick", "Dunkers"}});
    second.Ask("/account/changeNickOnUserInfo", {{"newNick", "Hoopers"}});
    const auto file = world.folder / "clubs.db";
    Database(file).Run("UPDATE accounts SET club = replace(club, 'purse', 'qurse') WHERE id = 1");
    EXPECT_ANY_THROW(world.server->Settle());
    world.server.reset();
    const Repair repair = RepairStorage(file);
    EXPECT_EQ(repair.saved, 2);
    EXPECT_TRUE(repair.lacksChanges);
    world.Restart();
    EXPECT_EQ(first.Login()["nick"].Text(), "TEAM102");
    EXPECT_EQ(second.Login()["nick"].Text(), "Hoopers");
}

/// The server was ended between the two renamings.
TEST(Damage, ARepairThatWasBrokenOffGoesOn) {
    World world;
    Client(world).Found("Hoopers");
    world.server.reset();
    const auto file = world.folder / "clubs.db";
    std::filesystem::rename(file, world.folder / "clubs.db.repaired");
    std::ofstream(world.folder / "clubs.db.damaged1") << "damaged";
    std::ofstream(world.folder / "clubs.db-wal") << "of the damaged file";
    const Repair repair = RepairStorage(file);
    EXPECT_EQ(repair.damaged, "clubs.db.damaged1");
    EXPECT_EQ(repair.saved, 1);
    EXPECT_EQ(Read(world.folder / "clubs.db.damaged1-wal"), "of the damaged file");
    EXPECT_EQ(world.Saved().nick, "Hoopers");
}

/// Tactics, set plays and minigames that are new reach the clubs that were there before.
TEST(Damage, SavedClubsSurviveLargerTables) {
    World world;
    Client client(world);
    client.Found("Hoopers");
    Club club = world.Saved();
    club.tactics.resize(3);
    club.setplays.resize(3);
    club.minigames.stars.resize(3);
    Database(world.folder / "clubs.db").Run("UPDATE accounts SET club = ?", JsonText(club));
    EXPECT_EQ(client.Login()["setplay"]["list"].Size(), data.setplays.plays.size());
    EXPECT_EQ(client.Ask("/league/tacticslist")["list"].Size(), data.offences.size());
    EXPECT_EQ(client.Ask("/minigamestar/getInfo")["stage"].Size(), data.minigames.size());
}

/// The player is told what to do about his disk instead of looking for a fault in his network.
TEST(Damage, AFullOrLockedDiskIsReportedAsSuch) {
    World world;
    Database database(world.folder / "clubs.db"), other(world.folder / "clubs.db");
    database.Run("PRAGMA max_page_count = 1");  // as many as there are
    EXPECT_THROW(database.Run("CREATE TABLE more (text)"), Database::DiskFull);
    EXPECT_THROW(Database{world.folder}, Database::NotWritable) << "nothing can be written into a folder's own name";

    const Quota none(1);
    EXPECT_THROW(other.Run("CREATE TABLE more (text)"), Database::DiskFull) << "nor does a quota leave any room";
}
