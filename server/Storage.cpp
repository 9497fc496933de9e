#include "server/Storage.h"

#include <sodium.h>

#include "server/Rankings.h"
#include "server/Wallet.h"
#include "server/WriteAheadLog.h"

namespace {

template <size_t count>
std::string Hexadecimal(const std::array<unsigned char, count>& bytes) {
    std::string text(2 * count + 1, '\0');
    sodium_bin2hex(text.data(), text.size(), bytes.data(), count);
    text.pop_back();
    return text;
}

/// A hash that shows whether an account is still as it was saved.
std::string Proof(std::string_view user, std::string_view secret, std::string_view club) {
    return Hashed(std::string(user).append(secret).append(club));
}

/// Reads rows; none when a part of what it reads is damaged.
template <class... Values>
Database::Rows Read(Database& database, const char* sql, const Values&... values) {
    try {
        return database.Run(sql, values...);
    } catch (const Database::Unusable&) {
        throw;
    } catch (const std::exception&) {
        return {};
    }
}

struct Account {
    std::string user, secret, session, nick, card, club;
};

/// Loads an account; none when it can't be read, or isn't what was saved.
std::optional<Account> WholeAccount(Database& database, int64_t id) {
    const Database::Rows found = Read(database, "SELECT * FROM accounts WHERE id = ?", id);
    if (found.empty()) return {};
    const std::vector<std::string>& row = found[0];
    Account account{row[1], row[2], row[3], row[4], row[5], row[6]};
    const std::string proof = row.size() > 7 ? row[7] : "";  // older files have none
    const bool whole = proof.empty() ? Json::Parse(account.club).IsObject()
                                     : proof == Proof(account.user, account.secret, account.club);
    if (!whole) return {};
    return account;
}

/// SQLite doesn't notice a changed letter in a club's text, and one in a column's name only when the column is read.
bool AreAccountsWhole(Database& database) {
    try {
        const auto damagedNames = database.Run(  // older files lack these columns
            "SELECT name FROM pragma_table_info('accounts') WHERE cid = 7 AND name <> 'proof' UNION ALL "
            "SELECT name FROM pragma_table_info('cups') WHERE name NOT IN ('week', 'seed')");
        if (!damagedNames.empty()) return false;
        database.Run("SELECT id, user, secret, session, nick, card, club FROM accounts WHERE nick = ''");
        database.Run("SELECT account, place, request, code, text FROM replies LIMIT 0");
        database.Run("SELECT board, week, account, points FROM scores LIMIT 0");
        return std::ranges::none_of(database.Run("SELECT id FROM accounts"),
                                    [&](const auto& row) { return !WholeAccount(database, std::stoll(row[0])); });
    } catch (const Database::Unusable&) {
        throw;
    } catch (const std::exception&) {
        return false;
    }
}

/// Copies all accounts that `to` doesn't have yet. Kept replies are left out: the clubs' next requests make new ones.
void CopyAccounts(const std::filesystem::path& file, Database& to) {
    const auto from = Database::OpenDamaged(file);
    // One damaged page can hide thousands of clubs, but no more than the file has room for.
    constexpr int smallestClub = 4000;  // in bytes
    const int64_t widestGap = 1000 + int64_t(std::filesystem::file_size(file)) / smallestClub;
    int64_t last = 0;
    for (int64_t id = 1; id <= last + widestGap; ++id) {
        const std::optional<Account> found = WholeAccount(*from, id);
        if (!found) continue;
        const auto& [user, secret, session, nick, card, club] = *found;
        // A name may belong to another club since the copy was made. The next login finds a free one.
        for (const std::string& name : {nick, std::string()}) {
            to.Run(
                "INSERT OR IGNORE INTO accounts(id, user, secret, session, nick, card, club, proof) "
                "VALUES(?, ?, ?, nullif(?, ''), nullif(?, ''), ?, ?, ?)",
                id, user, secret, session, name, card, club, Proof(user, secret, club));
        }
        last = id;
    }
    // Without scores, every club would be first of the week. They are read twice, since an index holds them a second
    // time, in another order.
    for (const char* scores : {"SELECT board, week, account, points FROM scores ORDER BY board, week, account",
                               "SELECT board, week, account, points FROM scores ORDER BY board, week, points"}) {
        for (const auto& row : Read(*from, scores))
            to.Run("INSERT OR IGNORE INTO scores(board, week, account, points) VALUES(?, ?, ?, ?)", row[0], row[1],
                   row[2], row[3]);
    }
}

constexpr const char* copyEnd = ".copy";
std::filesystem::path Beside(std::filesystem::path file, std::string_view end) { return file += end; }

/// A file that is deleted again if anything fails, since it would only take room on a full disk.
struct NewFile {
    const std::filesystem::path name;

    explicit NewFile(std::filesystem::path name) : name(std::move(name)) { Delete(); }  // a killed server may leave one
    ~NewFile() { Delete(); }
    void Delete() const {
        std::error_code none;
        for (const char* end : {"", "-journal", "-wal", "-shm"}) std::filesystem::remove(Beside(name, end), none);
    }
};

/// Writes all accounts that can be saved into a new file, the damaged ones from the copy. The file has no log, so all
/// of it is on the disk once the transaction is over. If changes may be lost, all clients have to log in again.
void SaveAccounts(const std::filesystem::path& damaged, const WriteAheadLog& log,
                  const std::filesystem::path& repaired) {
    Database to(repaired);
    to.Run("PRAGMA journal_mode = DELETE");
    Database::Transaction transaction(to);
    PrepareStorage(to);
    const auto count = [&] { return std::stoi(to.Run("SELECT count(*) FROM accounts")[0][0]); };
    int upToDate = 0;
    // A club that a damaged page has torn may be whole in an older state of the file.
    const std::set<size_t, std::greater<>> newestFirst = {log.Pages(), log.ReadablePages(), 0};
    for (const size_t pages : newestFirst) {
        if (!std::filesystem::exists(damaged)) break;
        const NewFile joined(Beside(damaged, ".joined"));
        log.CopyFile(joined.name, pages);
        CopyAccounts(joined.name, to);
        if (pages == log.Pages()) upToDate = count();
    }
    if (const auto copy = Beside(damaged, copyEnd); std::filesystem::exists(copy)) {
        CopyAccounts(copy, to);
        // Nothing has changed since the copy was made.
        if (!log.Pages() && std::filesystem::exists(damaged) &&
            std::filesystem::last_write_time(copy) >= std::filesystem::last_write_time(damaged))
            upToDate = count();
    }
    // A lost club ranks nowhere, and one from an older state mustn't be beaten by its own newest score.
    to.Run("DELETE FROM scores WHERE account NOT IN (SELECT id FROM accounts)");
    for (const auto& row : to.Run("SELECT id FROM accounts")) {
        const int64_t id = std::stoll(row[0]);
        try {
            if (const auto club = LoadClub(to, id)) EnterScores(to, id, *club);
        } catch (const std::out_of_range&) {
            // The club's level makes no sense. The others can play nevertheless.
        }
    }
    if (count() > upToDate || log.HidesChanges()) {
        to.Run("UPDATE accounts SET session = NULL");
        to.Run("PRAGMA user_version = 1");  // for later starts: the player may not have been told yet
    }
    transaction.Commit();
}

/// Writes a file under another name first, so that there is never half a file of this name.
template <class Write>
void WriteWhole(const std::filesystem::path& file, const Write& write) {
    const NewFile fresh(Beside(file, ".new"));
    write(fresh.name);
    std::filesystem::rename(fresh.name, file);
}

}  // namespace

/// The new file replaces the old one only when it is complete. If the server is ended meanwhile, both files stay and
/// the next start goes on. On a full disk the old file stays as it is.
Repair RepairStorage(const std::filesystem::path& file) {
    const std::filesystem::path repaired = Beside(file, ".repaired");
    const auto kept = [&](int number) { return Beside(file, ".damaged" + std::to_string(number)); };
    int last = 0;
    while (std::filesystem::exists(kept(last + 1))) ++last;

    const bool isThere = std::filesystem::exists(file);
    const WriteAheadLog log(file);
    const bool isSound =
        isThere && !log.HidesChanges() && Database::IsSound(file) && AreAccountsWhole(*Database::OpenDamaged(file));
    if (!isSound) {
        if (isThere || !std::filesystem::exists(repaired)) {
            WriteWhole(repaired, [&](auto& fresh) { SaveAccounts(file, log, fresh); });
            ++last;
        }
        // What SQLite has noted beside the old file must not get into the new one.
        for (const char* end : {"", "-wal", "-shm"}) {
            if (std::filesystem::exists(Beside(file, end)))
                std::filesystem::rename(Beside(file, end), Beside(kept(last), end));
        }
        std::filesystem::rename(repaired, file);
    }
    const auto found = Database::OpenDamaged(file)->Run(
        "SELECT count(*), count(session), user_version FROM accounts, pragma_user_version")[0];
    // As long as nobody has logged in since the repair, the player may not have been told of his loss.
    const bool isNews = found[1] == "0";
    if (isSound && !isNews) return {};
    return {std::filesystem::exists(kept(last)) ? kept(last).filename() : "", std::stoi(found[0]),
            isNews && found[2] == "1"};
}

void CopyStorage(Database& database, const std::filesystem::path& file) {
    WriteWhole(Beside(file, copyEnd), [&](auto& fresh) {
        database.Run("VACUUM INTO ?", fresh.string());
        if (!AreAccountsWhole(*Database::OpenDamaged(fresh))) throw std::runtime_error("a club is damaged");
    });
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
    database.Run("CREATE TABLE IF NOT EXISTS cups(week INTEGER PRIMARY KEY, seed INTEGER)");
}

uint64_t CupSeed(Database& database, int week) {
    database.Run("INSERT OR IGNORE INTO cups(week, seed) VALUES(?, random())", week);
    return uint64_t(std::stoll(database.Run("SELECT seed FROM cups WHERE week = ?", week)[0][0]));
}

int64_t FindSession(Database& database, std::string_view key) {
    const auto found = database.Run("SELECT id FROM accounts WHERE session = ?", Hashed(key));
    return found.empty() ? 0 : std::stoll(found[0][0]);
}

bool IsNickOfOther(Database& database, int64_t account, std::string_view nick) {
    return !database.Run("SELECT id FROM accounts WHERE nick = ? AND id <> ?", nick, account).empty();
}

bool IsNickTaken(Database& database, int64_t account, std::string_view nick) {
    const auto lower = [](unsigned char c) { return std::tolower(c); };
    const auto same = [&](const std::string& other) { return std::ranges::equal(other, nick, {}, lower, lower); };
    return std::ranges::any_of(data.clubs, same, &ClubRow::nick) ||
           std::ranges::any_of(data.clubs, same, &ClubRow::former) || IsNickOfOther(database, account, nick);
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
