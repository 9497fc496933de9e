/*
 * Measures the traffic with the club server from both sides: how long the client takes to read a
 * large login reply, and how fast a real server answers many clubs at once. For the second, each
 * club is created and logged in first, then requests go out on a fixed timetable while one loop
 * sends, polls and collects the times.
 */
#include <chrono>
#include <fstream>

#include "engine/json/JsonBuilder.h"
#include "engine/services/Http.h"
#include "game/api/Account.h"
#include "game/api/ClubServer.h"
#include "game/api/NetworkManager.h"
#include "game/core/kuJsonTable.h"
#include "game/records/PlayerTables.h"
#include "game/records/Tactics.h"
#include "tests/bench/Bench.h"
#include "tests/TemporaryFolder.h"

namespace {

/// What the server has told a club with a full house after its first week.
Budget login{"the login reply of a full club, copied into the records", 0.5, "ms", [] {
                 kuJsonTable::loadFromFile("9_Table/Player", "Player", "ID");
                 TacticsOffense::Load();
                 TacticsDefense::Load();
                 PlayerLevelTable::Load();
                 PlayerRankTable::Load();
                 std::ifstream file("tests/game/records/replies.json");
                 const Json replies = Json::Parse(std::string(std::istreambuf_iterator(file), {}));
                 // Turned back into text, so that each run parses this one reply and not the whole
                 // file. Parsing is part of the cost, reading the file isn't.
                 const std::string reply = JsonBuilder(replies["/account/info"]).Text();
                 return Milliseconds(100, [&] { VX::Http::AccountRes::GetInfo(Json::Parse(reply)); });
             }};

/// Twenty clubs that play at once, each request at its time, whether the server keeps up or not.
class BusyServer {
public:
    using Fields = std::vector<std::pair<const char*, std::string>>;

    BusyServer() {
        if (server->address.empty()) throw std::runtime_error("there is no club server");
        for (size_t club = 0; club < clubs; club++) {
            // The names run from LOAD10 to LOAD29 and so all have the same length.
            const Json keys = Wait("/account/create", {{"nick", "LOAD" + std::to_string(10 + club)}});
            const Json login =
                Wait("/account/login", {{"userKey", keys["userKey"].Text()}, {"secretKey", keys["secretKey"].Text()}});
            sessions.push_back(login["sessionKey"].Text());
            Wait("/player/addNewPlayer", {{"list", "1,2,3,1,4"}, {"sessionKey", sessions.back()}});
        }
    }

    /// Milliseconds in which 99 of 100 are answered.
    double Play(int rate, double seconds) {
        const std::pair<const char*, Fields> busy[] = {{"/league/income", {{"goal", "1"}}},
                                                       {"/player/levelUpCount", {{"itemId", "24"}, {"count", "1"}}},
                                                       {"/league/getRanking", {}},
                                                       {"/giftbox/getGiftCount", {}},
                                                       {"/built/getAllCoin", {{"bWatchAd", "0"}}}};
        std::vector<double> times;
        const auto begin = std::chrono::steady_clock::now();
        const auto now = [=] {
            return std::chrono::duration<double>(std::chrono::steady_clock::now() - begin).count();
        };
        const size_t all = size_t(rate * seconds);
        for (size_t sent = 0; times.size() < all; Http::Poll()) {
            // Request n is due at n / rate seconds: at 500 a second, number 250 after half a
            // second. All that are due go out at once, even if earlier ones are still unanswered.
            for (; sent < all && now() * rate >= double(sent); sent++) {
                // Twenty requests in a row share a path, one for each club: 0 to 19 take the
                // first, 20 to 39 the second, and 100 starts over. The pair is a copy, so the
                // fields can be extended.
                auto [path, fields] = busy[sent / clubs % std::size(busy)];
                // Each club sees its request numbers grow: the fourth sends 3, 23, 43 and so on.
                fields.insert(fields.end(), {{"sessionKey", sessions[sent % clubs]}, {"reqseq", std::to_string(sent)}});
                // The time counts from when the request was due, not from when it was sent, so a
                // delay in sending shows as well. The loop goes on until every reply is in, which
                // keeps `times` alive for the callbacks.
                Post(path, fields, [&times, now, due = double(sent) / rate](const Http::Reply& reply) {
                    if (reply.outcome != Http::Outcome::Success) throw std::runtime_error("refused: " + reply.text);
                    times.push_back(1000 * (now() - due));
                });
            }
        }
        std::sort(times.begin(), times.end());
        // Of 2500 sorted times this is number 2475 counted from zero, which leaves 24 slower ones.
        return times[all * 99 / 100];
    }

private:
    static constexpr size_t clubs = 20;

    void Post(const std::string& path, const Fields& fields, std::function<void(Http::Reply)> done) const {
        Form form;
        for (const auto& [name, value] : fields) form.Set(name, value);
        Http::Post(server->address + NetworkManager::PROTOCOL_PREFIX + path, form, 3, std::move(done));
    }
    Json Wait(const std::string& path, const Fields& fields) const {
        std::optional<Json> answer;
        // The callback may write to the local answer because this function doesn't return before
        // it has run.
        Post(path, fields, [&](const Http::Reply& reply) { answer = Json::Parse(reply.text); });
        while (!answer) Http::Poll();
        return *answer;
    }

    // Declared before the server, so the folder is removed only after the server object is gone.
    const TemporaryFolder folder;
    std::optional<ClubServer> server{std::in_place, std::vector<std::string>{"--data", folder}};
    std::vector<std::string> sessions;
};

Budget load{"500 requests a second of 20 clubs: 99 of 100 answered within", 50, "ms",
            [] { return BusyServer().Play(500, 5); }};

}  // namespace
