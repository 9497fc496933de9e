/// Whole matches in figures only, for the balance of the game: `./play --simulate 1000 --seed 7`.
#pragma once

#include "engine/core/Object.h"

/// Everything that a match reads.
void LoadMatchTables();

/// Two clubs as players of the top league have them, with all that belongs to a match but a court.
class Simulation {
public:
    Simulation();
    ~Simulation();

    /// Draws ten new players, the same for both clubs. All ratings are moved until the players' mean is that of their
    /// club.
    void MakeClubs(int myMean, int otherMean);
    void PlayMatch();

private:
    Ref<Object> own;  // what a match needs, where no scene has brought it
};

/// Prints what so many matches of two equal clubs come to, a figure a line, and how often a better club wins.
void Simulate(int matches, uint64_t seed);
