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

/// The player is told to make room instead of looking for a fault in his network.
TEST(Damage, AFullDiskIsReportedAsSuch) {
    World world;
    Database database(world.folder / "clubs.db");
    database.Run("PRAGMA max_page_count = 1");  // as many as there are
    EXPECT_THROW(database.Run("CREATE TABLE more (text)"), Database::DiskFull);
}
