/// One request on its way through the server, and how operations are entered. An operation reads the form, changes the
/// club and fills the reply; balances that changed are added to the reply by themselves.
#pragma once

#include "game/core/ErrorCode.h"
#include "server/Club.h"

class Database;

using enum ErrorCode::Value;

/// Ends an operation; whatever it has changed is forgotten.
struct Refusal {
    int code;
};

inline void Require(bool condition, int code) {
    if (!condition) throw Refusal{code};
}

/// The fields of an URL-encoded form. One that is missing or malformed reads as empty or 0.
class Form {
public:
    explicit Form(std::string_view text);

    const std::string& Text(std::string_view name) const;
    int Int(std::string_view name) const;
    std::vector<int> Ints(std::string_view name) const;

private:
    std::vector<std::pair<std::string, std::string>> fields;
};

struct Request {
    const Form& form;
    Club& club;  // for operations without a login: an empty club that is never saved
    Database& database;
    int64_t account;
    Moment now;
    JsonBuilder reply;
    std::string unsent;  // the balance that the reply leaves out, since the client subtracts the price itself
};

/// The number of a row that the field names; the first is 1.
int AskedNumber(const Request& request, std::string_view field, const auto& rows) {
    const int number = request.form.Int(field);
    Require(number >= 1 && number <= int(rows.size()), NotFound);
    return number;
}

/// For operations that only have to be answered.
inline void Succeed(Request&) {}

enum class Asks { Anyone, Session, Queue };

struct Operation {
    std::string_view path;
    Asks asks;
    void (*answer)(Request&);
};

/// Each area enters its operations in a table of its own.
using Operations = std::span<const Operation>;
extern const Operations accountOperations, advertOperations, arenaOperations, giftOperations, leagueOperations,
    lineupOperations, minigameOperations, missionOperations, passOperations, pickupOperations, playerOperations,
    rankingOperations, shopOperations, townOperations;
