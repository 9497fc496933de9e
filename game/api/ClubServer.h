/// The club server on this machine, for playing without the internet. It runs beside the game and ends with it,
/// whatever becomes of either.
#pragma once

#include "engine/Common.h"

class ClubServer {
public:
    /// Starts it with options of its own, see server/README.md. It stands beside the game's program.
    explicit ClubServer(std::vector<std::string> options);
    ~ClubServer();
    ClubServer(const ClubServer&) = delete;
    ClubServer& operator=(const ClubServer&) = delete;

    /// From now on it is started again whenever it doesn't run, at the same address. It still knows who is logged in.
    void KeepRunning();

    std::string address;  // "" when it couldn't be started
    int process = 0;
    /// What has become of the clubs' file: a text of "Account_Lang", and the name under which a damaged file is kept.
    /// Whoever tells the player forgets it.
    struct News {
        std::string text, file;
    };
    static inline News news;

private:
    void Start();
    void Stop();
    void Revive();

    std::vector<std::string> options;
    int input = -1;  // it reads this until we are gone
    double lastStart = 0;
};
