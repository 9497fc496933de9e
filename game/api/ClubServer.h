/// The club server on this machine, for playing without the internet. It runs as a program of its own and ends with the
/// game, even if the game crashes.
#pragma once

#include "engine/Common.h"

class ClubServer {
public:
    /// Starts the server with these options, see server/README.md. Its program lies beside that of the game.
    explicit ClubServer(std::vector<std::string> options);
    ~ClubServer();
    ClubServer(const ClubServer&) = delete;
    ClubServer& operator=(const ClubServer&) = delete;

    /// From now on the server is started again whenever it has ended, at the same address. Whoever was logged in stays
    /// so.
    void KeepRunning();

    std::string address;  // "" when it couldn't be started
    int process = 0;
    /// What has become of the clubs' file: a text of "Account_Lang", and the name under which a damaged file is kept.
    /// It is deleted once the player has been told.
    struct News {
        std::string text, file;
    };
    static inline News news;

private:
    void Start();
    void Stop();
    void Revive();

    std::vector<std::string> options;
    int input = -1;  // the server reads this until the game has ended
    double lastStart = 0;
};
