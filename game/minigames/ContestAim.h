/// Tells where the power bar of the three-point contest has to be stopped, and what becomes of the ball. The mark
/// stands elsewhere for each ball of a spot.
#pragma once

#include "engine/Common.h"
#include "game/court_player/ShotTypes.h"

struct ContestAim {
    int ball;  // its number at this spot, from 0

    enum Rating { Missed, Low, Great, High };  // the last three go in
    Rating Rate(float power) const;
    /// For a ball that misses: the bar was stopped too early, not too late.
    bool IsShort(float power) const { return power < Best(); }
    /// What is shouted when a ball goes in.
    std::string Compliment(float power) const;

    /// The ways that the ball may take, by chance when there are several.
    ShotSuccessType Make(float power) const;
    ShotFailType Miss(float power) const;

    /// The power that is best.
    float Best() const;
    /// The mark's middle, in units above its zero line.
    float Mark() const;
};
