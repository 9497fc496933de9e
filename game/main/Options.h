/// What a player or developer can ask for when the game is started.
#pragma once

#include "engine/Common.h"

struct Options {
    std::string scene = "Title";
    std::string state;  // of a screen that is shown alone
    int width = 0, height = 0;
    std::string play;  // that a match repeats for its author
    std::string language;
    std::string shot;  // a picture instead of a window
    float after = 2;   // seconds until then
    int film = 0;      // pictures a second of all of them
    int simulate = 0;  // matches in figures only, instead of the game
    int soak = 0;      // matches on the court, out of sight
    uint64_t seed = 1;
    bool fresh = false;
    std::string address;     // of a club server that runs already
    bool startOnly = false;  // to measure how long it takes

    /// Prints what is wrong, or the help, and returns nothing when the game shall not start.
    static std::optional<Options> Read(int count, char** words, int& result);
};
