/// The people around a minigame: they murmur as long as its scene stands. `quietMusic`: the music is softer, for games
/// in which the user aims.
#pragma once

#include "engine/core/Object.h"

class MiniGameCrowd : public Component {
    void Started() override;
    void Frame() override;
    void Destroyed() override;

    bool quietMusic = false;

    NAMES(MiniGameCrowd, quietMusic)
};
