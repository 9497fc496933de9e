/// A server on a file of its own with a clock that tests set, and clients that ask as the game does.
#pragma once

#include <gtest/gtest.h>

#include "server/Server.h"
#include "tests/TemporaryFolder.h"

/// One without a name is a piece of a form as it stands.
struct Field {
    std::string name, value;
    Field(std::string name, std::string value) : name(std::move(name)), value(std::move(value)) {}
    Field(std::string name, int64_t value) : name(std::move(name)), value(std::to_string(value)) {}
};
using Fieldset = std::vector<Field>;

class World {
public:
    World();

    /// Sets the clock to so many seconds after Monday, the 4th of January 2027, 08:00.
    void SetTime(int64_t seconds);
    void Pass(int64_t seconds) { SetTime(time + seconds); }
    /// As if the process had ended and another one had begun.
    void Restart();

    /// What the server keeps of a club; accounts count from 1.
    Club Saved(int64_t account = 1);
    void Save(const Club& club, int64_t account = 1);

    const TemporaryFolder folder;
    std::unique_ptr<Server> server;

private:
    int64_t time = 0;
};

/// What goes over the wire.
struct Sent {
    std::string path, form;
};

class Client {
public:
    explicit Client(World& world) : world(world) {}

    /// Founds a new club with its players and returns the login reply.
    Json Found(const std::string& nick);
    Json Login();
    /// Signs in only, which is the first half of the login.
    void SignIn();

    /// Takes a number like any other request, but stays here.
    Sent Prepare(std::string_view path, const Fieldset& fields = {});
    Json Send(const Sent& request);

    /// The reply; its code stands in `code`, 0 for success.
    Json Ask(std::string_view path, const Fieldset& fields = {});
    Json AskAnyone(std::string_view path, const Fieldset& fields = {});
    /// Sends the last request once more.
    Json Repeat();

    int64_t Balance(std::string_view name);
    void PlayLeagueGame(bool win);
    /// Those of the season's first six days. Then the playoffs begin.
    void WinAllLeagueGames();

    int code = 0;
    std::string lastText;

private:
    World& world;
    std::string user, secret, session;
    Sent last;
    int count = 0;
};
