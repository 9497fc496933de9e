/*
 * Looks up the operation for a path and answers it under one mutex and within one transaction, so
 * that requests never mix. For a club, AnswerClub finds the session, looks for a kept reply, loads
 * the club and lets its days pass, then runs the operation, saves and keeps the reply.
 */
#include "server/Server.h"

#include <chrono>

#include "server/Calendar.h"
#include "server/Storage.h"
#include "server/Wallet.h"

namespace {

constexpr std::string_view prefix = protocolPrefix;
/// A client repeats its last requests only.
constexpr int keptReplies = 64;

// Only a Refusal becomes a code. Other exceptions leave Answer before the commit.
Server::Reply Run(const Operation& operation, Request& request) {
    try {
        operation.answer(request);
        return {0, {}};
    } catch (const Refusal& refusal) {
        return {refusal.code, {}};
    }
}

}  // namespace

// The mover works with the database and the mutex, so both are declared before it: members are
// built in that order and destroyed in reverse.
Server::Server(const Settings& settings)
    : settings(settings), database(settings.file), mover(database, settings.file, mutex) {
    const std::scoped_lock one(mutex);
    PrepareStorage(database);
    for (const Operations& area :
         {accountOperations, advertOperations, arenaOperations, giftOperations, leagueOperations, lineupOperations,
          minigameOperations, missionOperations, passOperations, pickupOperations, playerOperations, rankingOperations,
          shopOperations, townOperations}) {
        // The map holds views and pointers into the tables of the areas, which must therefore
        // outlive the server.
        for (const Operation& operation : area) operations[operation.path] = &operation;
    }
}

Moment Server::Now() const {
    int64_t shift = 0;
    // If the file can't be read, the shift stays 0.
    if (!settings.clock.empty()) std::ifstream(settings.clock) >> shift;
    return {std::chrono::system_clock::to_time_t(std::chrono::system_clock::now()) + shift};
}

Server::Reply Server::Answer(std::string_view path, std::string_view text) {
    if (path.starts_with(prefix)) path.remove_prefix(prefix.size());
    const auto found = operations.find(path);
    if (found == operations.end()) return {NotFound, {}};
    const Operation& operation = *found->second;
    const Form form(text);

    const std::scoped_lock one(mutex);
    const Moment now = Now();
    Database::Transaction transaction(database);
    // The hash covers path and form, so only an identical request counts as a repeat. The prefix
    // is already gone and makes no difference.
    const Reply reply = operation.asks == Asks::Anyone
                            ? AnswerAnyone(operation, form, now)
                            : AnswerClub(operation, form, now, Hashed(std::string(path) + '?' + std::string(text)));
    // Refusals are committed too, since the days that have passed for the club must be kept.
    transaction.Commit();
    return reply;
}

std::vector<std::string_view> Server::Paths() const {
    const auto paths = std::views::keys(operations);
    return {paths.begin(), paths.end()};
}

void Server::Settle() {
    const std::scoped_lock one(mutex);
    // The lock keeps requests from writing between the move and the copy.
    mover.MoveAll();
    CopyStorage(database, settings.file);
}

Server::Reply Server::AnswerAnyone(const Operation& operation, const Form& form, Moment now) {
    Club nobody;
    Request request{form, nobody, database, 0, now, {}, {}};
    Reply reply = Run(operation, request);
    if (!reply.code) reply.text = request.reply.Text();
    return reply;
}

Server::Reply Server::AnswerClub(const Operation& operation, const Form& form, Moment now, std::string_view hash) {
    const int64_t account = FindSession(database, form.Text("sessionKey"));
    if (!account) return {SessionEnded, {}};

    const bool queued = operation.asks == Asks::Queue;
    if (queued) {
        const auto kept =
            database.Run("SELECT code, text FROM replies WHERE account = ? AND request = ?", account, hash);
        // A repeated request gets its first answer before anything is loaded or changed, so a
        // purchase sent twice is made once. Operations that ask for a session only run each time.
        if (!kept.empty()) return {std::stoi(kept[0][0]), kept[0][1]};
    }

    std::optional<Club> saved = LoadClub(database, account);
    if (!saved) return {SessionEnded, {}};
    Club& club = *saved;
    PassDays(database, club, now);
    // Copied after PassDays, so a refusal takes back what the operation did but not the new day.
    // The balances are compared with this state as well.
    Club before = club;
    Request request{form, club, database, account, now, {}, {}};
    Reply reply = Run(operation, request);
    if (reply.code) {
        club = std::move(before);
    } else {
        AddBalances(request.reply, before, club, request.unsent);
        reply.text = request.reply.Text();
    }
    SaveClub(database, account, club);
    if (queued) {
        // Refusals are kept like other replies. The place repeats after 64 requests, so number 65
        // replaces number 1; the cast keeps it within 0 to 63 even for negative numbers, with -1
        // giving 63.
        database.Run("INSERT OR REPLACE INTO replies(account, place, request, code, text) VALUES(?, ?, ?, ?, ?)",
                     account, unsigned(form.Int("reqseq")) % keptReplies, hash, reply.code, reply.text);
    }
    return reply;
}
