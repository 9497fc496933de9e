/// The club server on this machine, for playing without the internet. It runs beside the game and ends with it,
/// whatever becomes of either.
#pragma once

#include "engine/Common.h"

class ClubServer {
public:
    /// With options of its own, see server/README.md. It stands beside the game's program.
    explicit ClubServer(std::vector<std::string> options);
    ~ClubServer();
    ClubServer(const ClubServer&) = delete;
    ClubServer& operator=(const ClubServer&) = delete;

    std::string address;  // "" when it couldn't be started

private:
    int input = -1;  // it reads this until we are gone
    int process = 0;
};
