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

/// Nothing when it can't be read.
template <class Value>
Database::Rows Read(Database& damaged, const char* sql, const Value& value) {
    try {
        return damaged.Run(sql, value);
    } catch (const Database::DiskFull&) {
        throw;
    } catch (const std::runtime_error&) {
        return {};
    }
}

/// Replies and scores are left out: the clubs' next requests make new ones.
void CopyAccounts(Database& from, Database& to) {
    constexpr int widestGap = 1000;  // in the numbers, where pages are damaged
    int64_t last = 0;
    for (int64_t id = 1; id <= last + widestGap; ++id) {
        const Database::Rows found =
            Read(from, "SELECT user, secret, session, nick, card, club FROM accounts WHERE id = ?", id);
        if (found.empty() || !Json::Parse(found[0][5]).IsObject()) continue;
        const auto& row = found[0];
        to.Run(
            "INSERT OR IGNORE INTO accounts(id, user, secret, session, nick, card, club) "
            "VALUES(?, ?, ?, nullif(?, ''), nullif(?, ''), ?, ?)",
            id, row[0], row[1], row[2], row[3], row[4], row[5]);
        last = id;
    }
    if (!last) return;
    // The index still knows others. They are refused from now on: else they would begin anew and never hear why.
    std::string user;
    while (true) {
        const Database::Rows next = Read(from, "SELECT user FROM accounts WHERE user > ? ORDER BY user LIMIT 1", user);
        if (next.empty()) break;
        user = next[0][0];
        to.Run("INSERT OR IGNORE INTO accounts(user, secret, club) VALUES(?, '', '')", user);
    }
}

std::filesystem::path Beside(std::filesystem::path file, std::string_view end) { return file += end; }

void Delete(const std::filesystem::path& file) {
    for (const char* end : {"", "-journal", "-wal", "-shm"}) std::filesystem::remove(Beside(file, end));
}

/// Written without a log beside it: once the transaction is over, the whole file is on the disk.
void SaveAccounts(const std::filesystem::path& damaged, const std::filesystem::path& repaired) {
    Delete(repaired);  // by a server that was ended meanwhile
    Database to(repaired);
    to.Run("PRAGMA journal_mode = DELETE");
    Database::Transaction transaction(to);
    PrepareStorage(to);
    CopyAccounts(*Database::OpenDamaged(damaged), to);
    transaction.Commit();
}

int CountClubs(const std::filesystem::path& file) {
    Database database(file);
    PrepareStorage(database);
    return std::stoi(database.Run("SELECT count(*) FROM accounts WHERE club <> ''")[0][0]);
}

}  // namespace

/// The new file takes the old one's place only when it is whole. A server that is ended amid this leaves both, and the
/// next one goes on; a full disk leaves the old one alone.
Repair RepairStorage(const std::filesystem::path& file) {
    const std::filesystem::path repaired = Beside(file, ".repaired");
    const auto kept = [&](int number) { return Beside(file, ".damaged" + std::to_string(number)); };
    int last = 0;
    while (std::filesystem::exists(kept(last + 1))) ++last;

    const bool brokenOff = !std::filesystem::exists(file) && std::filesystem::exists(repaired);
    const Database::State state = Database::Check(file);
    if (!brokenOff && state != Database::State::Damaged) {
        const bool lacksChanges = state == Database::State::LacksChanges;
        if (lacksChanges) {
            ++last;
            for (const char* end : {"", "-wal"}) std::filesystem::copy_file(Beside(file, end), Beside(kept(last), end));
        }
        if (!last) return {};
        const int clubs = CountClubs(file);
        // As long as nobody has begun anew, he may not have heard of his loss.
        return lacksChanges || !clubs ? Repair{kept(last).filename(), clubs, lacksChanges} : Repair{};
    }
    int saved = 0;
    try {
        if (!brokenOff) SaveAccounts(file, repaired);
        saved = CountClubs(repaired);
    } catch (...) {
        if (!brokenOff) Delete(repaired);
        throw;
    }
    if (std::filesystem::exists(file)) std::filesystem::rename(file, kept(++last));
    // What SQLite has noted beside the old file must not get into the new one.
    for (const char* end : {"-wal", "-shm"}) {
        if (std::filesystem::exists(Beside(file, end)))
            std::filesystem::rename(Beside(file, end), Beside(kept(last), end));
    }
    std::filesystem::rename(repaired, file);
    return {kept(last).filename(), saved};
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
