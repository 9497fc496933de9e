/*
 * Runs a real server inside the test process and speaks to it by direct calls in place of a
 * network. World owns the folder with the database and the clock file, and the server reads both
 * from there. Client turns fields into a form, hands it to the server and keeps the reply's code
 * and text. Requests made through Ask need a session and a running number, so Login has to bring
 * both up to date before them.
 */
#include "tests/server/World.h"

#include <chrono>

#include "server/Storage.h"

namespace {

// Seconds since 1970, in UTC.
constexpr int64_t monday = 1799049600;

std::string Encoded(const Fieldset& fields) {
    std::string form;
    // Every field ends in '&', so the fixed tail can follow at once: nick=Hoopers&version=1 and so
    // on. Values go in unescaped.
    for (const Field& field : fields) form += (field.name.empty() ? "" : field.name + '=') + field.value + '&';
    return form + "version=1&language=EN&platform=ANDROID";
}

}  // namespace

World::World() {
    // The tables are loaded once for the whole process, by the first World. The comma gives the
    // static something to be initialised with.
    static const bool loaded = (LoadData(SOURCE_DIR "/server/data", SOURCE_DIR "/assets/tables"), true);
    (void)loaded;
    // The clock file is written before the first server starts.
    SetTime(0);
    Restart();
}

Club World::Saved(int64_t account) {
    Database database(folder / "clubs.db");
    return LoadClub(database, account).value();
}

void World::Save(const Club& club, int64_t account) {
    Database database(folder / "clubs.db");
    SaveClub(database, account, club);
}

void World::Restart() {
    // The old server must go first. Otherwise the new one would be built while the old one still
    // holds the same files.
    server.reset();
    server = std::make_unique<Server>(Server::Settings{folder / "clubs.db", folder / "clock"});
}

void World::SetTime(int64_t seconds) {
    time = seconds;
    const auto now = std::chrono::system_clock::to_time_t(std::chrono::system_clock::now());
    // The file holds a distance from the real time, not a time, so the test's clock keeps running
    // between two calls.
    std::ofstream(folder / "clock") << monday + seconds - now;
}

Json Client::Send(const Sent& request) {
    last = request;
    const Server::Reply reply = world.server->Answer(last.path, last.form);
    code = reply.code;
    lastText = reply.text;
    return Json::Parse(reply.text);
}

// A copy, because Send assigns its argument to `last`.
Json Client::Repeat() { return Send(Sent(last)); }

Json Client::AskAnyone(std::string_view path, const Fieldset& fields) {
    return Send({"/wubnacopheglitsamr" + std::string(path), Encoded(fields)});
}

Sent Client::Prepare(std::string_view path, const Fieldset& fields) {
    Fieldset all = fields;
    all.emplace_back("sessionKey", session);
    all.emplace_back("reqseq", count++);
    return {"/wubnacopheglitsamr" + std::string(path), Encoded(all)};
}

Json Client::Ask(std::string_view path, const Fieldset& fields) { return Send(Prepare(path, fields)); }

Json Client::Found(const std::string& nick) {
    const Json keys = AskAnyone("/account/create", {{"nick", nick}});
    EXPECT_EQ(code, 0);
    user = keys["userKey"].Text();
    secret = keys["secretKey"].Text();
    // Adding players needs a session, but the request number can still be the client's own. The
    // Login at the end takes over the server's.
    SignIn();
    Ask("/player/addNewPlayer", {{"list", "1,2,3,1,4"}});
    EXPECT_EQ(code, 0);
    return Login();
}

void Client::SignIn() {
    session = AskAnyone("/account/login", {{"userKey", user}, {"secretKey", secret}})["sessionKey"].Text();
}

Json Client::Login() {
    SignIn();
    const Json info = AskAnyone("/account/info", {{"sessionKey", session}});
    // Numbering goes on from what the server expects, whatever was sent or left unsent before.
    count = info["packetReq"].Int();
    return info;
}

int64_t Client::Balance(std::string_view name) {
    // Asked without a request number, so reading a balance does not disturb the numbering.
    return AskAnyone("/account/info", {{"sessionKey", session}})[name].Long();
}

void Client::PlayLeagueGame(bool win) {
    Ask("/league/beginGame", {{"gameType", 1}});
    ASSERT_EQ(code, 0);
    // The opponent has 55 points either way, so 60 wins and 50 loses.
    Ask("/league/endGame", {{"win", win}, {"score", win ? 60 : 50}, {"score_opp", 55}, {"players", ""}});
    ASSERT_EQ(code, 0);
}

void Client::WinAllLeagueGames() {
    for (int weekday = 1; weekday <= 6; ++weekday) {
        for (int game = 0; game < 6; ++game) PlayLeagueGame(true);
        // From a Monday at 08:00 this leaves the clock on Sunday at 08:00, with 36 wins.
        world.Pass(24 * 3600);
        Login();
    }
}
