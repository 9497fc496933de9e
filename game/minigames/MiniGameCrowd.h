/// The people around a minigame: they murmur as long as its scene stands, and the music steps back.
#pragma once

#include "engine/core/Object.h"

class MiniGameCrowd : public Component {
    void Started() override;
    void Destroyed() override;

    NAMES(MiniGameCrowd)
};
