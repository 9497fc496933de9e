/// Ten men in a believable moment on the court, dressed just well enough to judge light, shadows and speed.
#pragma once

#include "engine/animation/Playback.h"
#include "engine/world/Model.h"

struct Squad {
    /// The moment is "shot" or "dunk".
    explicit Squad(const std::string& moment);
    /// Everybody goes on with his clip.
    void Move(float seconds);

    struct Man {
        Ref<Skeleton> skeleton;
        Playback playback;
    };
    std::vector<Man> men;
};

/// A whole man of the second club or its guest, close by or on the court.
Object* AddPlayer(int man, bool guest, bool near);
