#include "server/Storage.h"

#include <sodium.h>

#include "server/Rankings.h"

namespace {

template <size_t count>
std::string Hexadecimal(const std::array<unsigned char, count>& bytes) {
    std::string text(2 * count + 1, '\0');
    sodium_bin2hex(text.data(), text.size(), bytes.data(), count);
    text.pop_back();
    return text;
}

}  // namespace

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
    return club;
}

void SaveClub(Database& database, int64_t account, const Club& club) {
    database.Run("UPDATE accounts SET nick = ?, card = ?, club = ? WHERE id = ?", club.nick, RankingCard(club).Text(),
                 JsonText(club), account);
    EnterScores(database, account, club);
}
