#include "server/Storage.h"
#include "tests/server/World.h"

namespace {

std::string Read(const std::filesystem::path& file) {
    std::ifstream in(file, std::ios::binary);
    return {std::istreambuf_iterator<char>(in), {}};
}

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

    constexpr size_t page = 4096;
    std::array<size_t, 3> pages{};  // after whose loss so many of the two clubs are there
    for (size_t place = 0; place < sound.size(); place += page) {
        SCOPED_TRACE(place / page);
        std::string damaged = sound;
        damaged.replace(place, page, page, '\xA5');
        std::ofstream(file, std::ios::binary) << damaged;
        const Repair repair = RepairStorage(file);
        EXPECT_TRUE(repair.damaged.empty() || Read(world.folder / repair.damaged) == damaged);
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
}

/// The machine has crashed, and a byte of what was written ahead of the file is damaged.
TEST(Damage, NoChangeIsLostInSilence) {
    World world;
    Client client(world);
    client.Found("Hoopers");
    client.PlayLeagueGame(true);
    const std::string file = Read(world.folder / "clubs.db"), log = Read(world.folder / "clubs.db-wal");
    const auto restart = [&](const std::string& left) {
        World later;
        later.server.reset();
        std::ofstream(later.folder / "clubs.db", std::ios::binary) << file;
        std::ofstream(later.folder / "clubs.db-wal", std::ios::binary) << left;
        const Repair repair = RepairStorage(later.folder / "clubs.db");
        EXPECT_EQ(RepairStorage(later.folder / "clubs.db").lacksChanges, false) << "it is told once";
        if (!repair.damaged.empty()) {
            EXPECT_EQ(Read(later.folder / (repair.damaged + "-wal")), left);
        }
        return repair;
    };
    EXPECT_EQ(restart(log).damaged, "");
    constexpr size_t header = 32, frame = 24 + 4096;
    std::string unfinished = log;
    unfinished.replace(log.size() - 4096, 4096, 4096, '\0');
    EXPECT_EQ(restart(unfinished).damaged, "") << "the server was killed while it wrote";
    std::set<int> saved;
    for (size_t place = 5; place < log.size() / 2; place += place < header ? header : 7 * frame) {
        SCOPED_TRACE(place);
        std::string damaged = log;
        damaged[place] ^= 1;
        const Repair repair = restart(damaged);
        EXPECT_NE(repair.damaged, "");
        saved.insert(repair.saved);
    }
    EXPECT_EQ(saved, (std::set{0, 1}));
}

TEST(Damage, AFileThatAnotherProgramHoldsLacksNothing) {
    World world;
    world.server.reset();
    Database other(world.folder / "other.db");
    other.Run("PRAGMA locking_mode = EXCLUSIVE");
    for (const char* change : {"CREATE TABLE a(b)", "CREATE TABLE c(d)", "CREATE TABLE e(f)"}) other.Run(change);
    EXPECT_EQ(Database::Check(world.folder / "other.db"), Database::State::Sound);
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
    for (const std::string& damaged : {changed("purse"), changed(user), changed("secret TEXT"), std::string()}) {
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
    std::filesystem::remove(file);
    EXPECT_EQ(RepairStorage(file).saved, 1);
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
    Database database(world.folder / "clubs.db");
    database.Run("PRAGMA max_page_count = 1");  // as many as there are
    EXPECT_THROW(database.Run("CREATE TABLE more (text)"), Database::DiskFull);
    EXPECT_THROW(Database{world.folder}, Database::NotWritable) << "nothing can be written into a folder's own name";
}
