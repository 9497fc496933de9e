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

/// It tells whether an account is still as it was saved.
std::string Proof(std::string_view user, std::string_view secret, std::string_view club) {
    return Hashed(std::string(user).append(secret).append(club));
}

/// Nothing when it can't be read, or isn't what was saved.
Database::Rows WholeAccount(Database& database, int64_t id) {
    try {
        const Database::Rows found = database.Run("SELECT * FROM accounts WHERE id = ?", id);
        if (found.empty()) return {};
        const auto& row = found[0];
        const std::string proof = row.size() > 7 ? row[7] : "";  // older files have none
        const bool whole = proof.empty() ? Json::Parse(row[6]).IsObject() : proof == Proof(row[1], row[2], row[6]);
        return whole ? found : Database::Rows();
    } catch (const Database::Unusable&) {
        throw;
    } catch (const std::exception&) {
        return {};
    }
}

/// SQLite doesn't notice when a letter of a club has changed, nor that of a column's name before somebody asks for it.
bool AreAccountsWhole(Database& database) {
    try {
        database.Run("SELECT id, user, secret, session, nick, card, club FROM accounts WHERE nick = ''");
        database.Run("SELECT account, place, request, code, text FROM replies LIMIT 0");
        database.Run("SELECT board, week, account, points FROM scores LIMIT 0");
        return std::ranges::none_of(database.Run("SELECT id FROM accounts"), [&](const auto& row) {
            return WholeAccount(database, std::stoll(row[0])).empty();
        });
    } catch (const Database::Unusable&) {
        throw;
    } catch (const std::exception&) {
        return false;
    }
}

/// Those that are already there stay. Replies and scores are left out: the clubs' next requests make new ones.
void CopyAccounts(Database& from, Database& to) {
    constexpr int widestGap = 1000;  // in the numbers, where pages are damaged
    int64_t last = 0;
    for (int64_t id = 1; id <= last + widestGap; ++id) {
        const Database::Rows found = WholeAccount(from, id);
        if (found.empty()) continue;
        const auto& row = found[0];
        to.Run(
            "INSERT OR IGNORE INTO accounts(id, user, secret, session, nick, card, club, proof) "
            "VALUES(?, ?, ?, nullif(?, ''), nullif(?, ''), ?, ?, ?)",
            id, row[1], row[2], row[3], row[4], row[5], row[6], Proof(row[1], row[2], row[6]));
        last = id;
    }
}

constexpr const char* copyEnd = ".copy";
std::filesystem::path Beside(std::filesystem::path file, std::string_view end) { return file += end; }

void Delete(const std::filesystem::path& file) {
    for (const char* end : {"", "-journal", "-wal", "-shm"}) std::filesystem::remove(Beside(file, end));
}

int CountClubs(Database& database) { return std::stoi(database.Run("SELECT count(*) FROM accounts")[0][0]); }

/// Written without a log beside it: once the transaction is over, the whole file is on the disk. What is damaged comes
/// from the copy. Hands back whether any did.
bool SaveAccounts(const std::filesystem::path& damaged, const std::filesystem::path& repaired) {
    Database to(repaired);
    to.Run("PRAGMA journal_mode = DELETE");
    Database::Transaction transaction(to);
    PrepareStorage(to);
    const auto copyFrom = [&](const std::filesystem::path& file) {
        if (std::filesystem::exists(file)) CopyAccounts(*Database::OpenDamaged(file), to);
        return CountClubs(to);
    };
    const int sound = copyFrom(damaged);
    const bool older = copyFrom(Beside(damaged, copyEnd)) > sound;
    transaction.Commit();
    return older;
}

/// A file that isn't there is made like a damaged one: whole, or not at all.
Database::State Check(const std::filesystem::path& file) {
    using enum Database::State;
    if (!std::filesystem::exists(file)) return Damaged;
    const Database::State state = Database::Check(file);
    return state == Damaged || AreAccountsWhole(*Database::OpenDamaged(file)) ? state : Damaged;
}

/// There is never half a file of that name. On a full disk it would only take room.
template <class Write>
void WriteWhole(const std::filesystem::path& file, const Write& write) {
    const std::filesystem::path fresh = Beside(file, ".new");
    Delete(fresh);  // by a server that was ended meanwhile
    try {
        write(fresh);
    } catch (...) {
        Delete(fresh);
        throw;
    }
    std::filesystem::rename(fresh, file);
}

}  // namespace

/// The new file takes the old one's place only when it is whole. A server that is ended amid this leaves both, and the
/// next one goes on; a full disk leaves the old one alone.
Repair RepairStorage(const std::filesystem::path& file) {
    const std::filesystem::path repaired = Beside(file, ".repaired");
    const auto kept = [&](int number) { return Beside(file, ".damaged" + std::to_string(number)); };
    int last = 0;
    while (std::filesystem::exists(kept(last + 1))) ++last;

    const bool there = std::filesystem::exists(file), brokenOff = !there && std::filesystem::exists(repaired);
    const Database::State state = Check(file);
    bool lacksChanges = state == Database::State::LacksChanges;
    if (!brokenOff && state != Database::State::Damaged) {
        if (lacksChanges) {
            ++last;
            for (const char* end : {"-wal", ""})
                WriteWhole(Beside(kept(last), end),
                           [&](auto& fresh) { std::filesystem::copy_file(Beside(file, end), fresh); });
        }
        if (!last) return {};
        Database database(file);
        PrepareStorage(database);
        const int clubs = CountClubs(database);
        // As long as nobody has begun anew, he may not have heard of his loss.
        return lacksChanges || !clubs ? Repair{kept(last).filename(), clubs, lacksChanges} : Repair{};
    }
    if (!brokenOff) WriteWhole(repaired, [&](auto& fresh) { lacksChanges = SaveAccounts(file, fresh); });
    const int saved = CountClubs(*Database::OpenDamaged(repaired));
    if (!brokenOff) ++last;
    if (there) std::filesystem::rename(file, kept(last));
    // What SQLite has noted beside the old file must not get into the new one.
    for (const char* end : {"-wal", "-shm"}) {
        if (std::filesystem::exists(Beside(file, end)))
            std::filesystem::rename(Beside(file, end), Beside(kept(last), end));
    }
    std::filesystem::rename(repaired, file);
    return {std::filesystem::exists(kept(last)) ? kept(last).filename() : "", saved, lacksChanges};
}

void CopyStorage(Database& database, const std::filesystem::path& file) {
    WriteWhole(Beside(file, copyEnd), [&](auto& fresh) { database.Run("VACUUM INTO ?", fresh.string()); });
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
        "session TEXT UNIQUE, nick TEXT UNIQUE COLLATE NOCASE, card TEXT, club TEXT NOT NULL, proof TEXT)");
    if (database.Run("SELECT name FROM pragma_table_info('accounts') WHERE name = 'proof'").empty())
        database.Run("ALTER TABLE accounts ADD COLUMN proof TEXT");  // an older file's clubs get it when they are saved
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
    const std::string text = JsonText(club);
    const auto keys = database.Run("SELECT user, secret FROM accounts WHERE id = ?", account).at(0);
    database.Run("UPDATE accounts SET nick = ?, card = ?, club = ?, proof = ? WHERE id = ?", club.nick,
                 RankingCard(club).Text(), text, Proof(keys[0], keys[1], text), account);
    EnterScores(database, account, club);
}
