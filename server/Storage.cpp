#include "server/Storage.h"

#include <sodium.h>

#include "server/Rankings.h"
#include "server/Wallet.h"

namespace {

template <size_t count>
std::string Hexadecimal(const std::array<unsigned char, count>& bytes) {
    std::string text(2 * count + 1, '\0');
    sodium_bin2hex(text.data(), text.size(), bytes.data(), count);
    text.pop_back();
    return text;
}

/// One account as it stands in its row; nothing when it can't be read.
Database::Rows ReadAccount(Database& damaged, int64_t id) {
    try {
        return damaged.Run("SELECT user, secret, session, nick, card, club FROM accounts WHERE id = ?", id);
    } catch (const std::runtime_error&) {
        return {};
    }
}

/// Returns how many accounts were copied. Replies and scores are left out: the clubs' next requests make new ones.
int CopyAccounts(Database& from, Database& to) {
    constexpr int widestGap = 1000;  // in the numbers, where pages are damaged
    int copied = 0;
    for (int64_t id = 1, last = 0; id <= last + widestGap; ++id) {
        const Database::Rows found = ReadAccount(from, id);
        if (found.empty() || !Json::Parse(found[0][5]).IsObject()) continue;
        const auto& row = found[0];
        to.Run(
            "INSERT OR IGNORE INTO accounts(id, user, secret, session, nick, card, club) "
            "VALUES(?, ?, ?, nullif(?, ''), nullif(?, ''), ?, ?)",
            id, row[0], row[1], row[2], row[3], row[4], row[5]);
        last = id;
        ++copied;
    }
    return copied;
}

/// None when nothing tells that it is a database.
std::unique_ptr<Database> OpenDamaged(const std::filesystem::path& file) {
    try {
        return std::make_unique<Database>(file);
    } catch (const std::runtime_error&) {
        return {};
    }
}

int SaveAccounts(const std::filesystem::path& damaged, const std::filesystem::path& repaired) {
    Database to(repaired);
    PrepareStorage(to);
    Database::Transaction transaction(to);
    const auto from = OpenDamaged(damaged);
    const int saved = from ? CopyAccounts(*from, to) : 0;
    transaction.Commit();
    return saved;
}

}  // namespace

Repair RepairStorage(const std::filesystem::path& file) {
    if (!Database::IsDamaged(file)) return {};
    const auto part = [](std::filesystem::path path, const char* end) { return path += end; };
    const std::filesystem::path repaired = part(file, ".repaired");
    std::filesystem::remove(repaired);  // by a server that was ended meanwhile
    const int saved = SaveAccounts(file, repaired);

    std::filesystem::path kept;
    for (int n = 1; kept.empty() || std::filesystem::exists(kept); n++)
        kept = part(file, (".damaged" + std::to_string(n)).c_str());
    // What SQLite has noted beside the old file must not get into the new one.
    for (const char* end : {"-wal", "-shm", ""}) {
        if (std::filesystem::exists(part(file, end))) std::filesystem::rename(part(file, end), part(kept, end));
    }
    std::filesystem::rename(repaired, file);
    return {kept.filename(), saved};
}

std::string Hashed(std::string_view text) {
    std::array<unsigned char, 32> hash;
    crypto_generichash(hash.data(), hash.size(), reinterpret_cast<const unsigned char*>(text.data()), text.size(),
                       nullptr, 0);
    return Hexadecimal(hash);
}

std::string NewKey() {
    std::array<unsigned char, 32> bytes;
    randombytes_buf(bytes.data(), bytes.size());
    return Hexadecimal(bytes);
}

void PrepareStorage(Database& database) {
    if (sodium_init() < 0) throw std::runtime_error("no source of random keys");
    // A name belongs to an account once it has logged in: a creation whose reply was lost doesn't block it.
    database.Run(
        "CREATE TABLE IF NOT EXISTS accounts(id INTEGER PRIMARY KEY, user TEXT NOT NULL UNIQUE, secret TEXT NOT NULL, "
        "session TEXT UNIQUE, nick TEXT UNIQUE COLLATE NOCASE, card TEXT, club TEXT NOT NULL)");
    database.Run(
        "CREATE TABLE IF NOT EXISTS replies(account INTEGER, place INTEGER, request TEXT, code INTEGER, text TEXT, "
        "PRIMARY KEY(account, place))");
    database.Run("CREATE INDEX IF NOT EXISTS replies_by_request ON replies(account, request)");
    database.Run(
        "CREATE TABLE IF NOT EXISTS scores(board INTEGER, week INTEGER, account INTEGER, points INTEGER, "
        "PRIMARY KEY(board, week, account)) WITHOUT ROWID");
    database.Run("CREATE INDEX IF NOT EXISTS scores_by_points ON scores(board, week, points)");
}

int64_t FindSession(Database& database, std::string_view key) {
    const auto found = database.Run("SELECT id FROM accounts WHERE session = ?", Hashed(key));
    return found.empty() ? 0 : std::stoll(found[0][0]);
}

bool IsNickTaken(Database& database, int64_t account, std::string_view nick) {
    const auto same = [&](const ClubRow& club) {
        return std::ranges::equal(
            club.nick, nick, {}, [](char c) { return std::tolower(c); }, [](char c) { return std::tolower(c); });
    };
    return std::ranges::any_of(data.clubs, same) ||
           !database.Run("SELECT id FROM accounts WHERE nick = ? AND id <> ?", nick, account).empty();
}

std::optional<Club> LoadClub(Database& database, int64_t account) {
    const Json saved = Json::Parse(database.Run("SELECT club FROM accounts WHERE id = ?", account).at(0)[0]);
    if (!saved.IsObject()) return {};
    Club club;
    ReadJson(saved, club);
    // Tactics, set plays and minigames may have been added since it was saved.
    club.tactics.resize(data.offences.size(), 1);
    club.setplays.resize(data.setplays.plays.size());
    club.minigames.stars.resize(data.minigames.size(), '0');
    if (!saved["multi"]) club.multi = LevelOf(club).multi;  // older clubs don't have it before their next login
    return club;
}

void SaveClub(Database& database, int64_t account, const Club& club) {
    database.Run("UPDATE accounts SET nick = ?, card = ?, club = ? WHERE id = ?", club.nick, RankingCard(club).Text(),
                 JsonText(club), account);
    EnterScores(database, account, club);
}
