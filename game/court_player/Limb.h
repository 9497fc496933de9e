/// An arm or a leg that reaches a little farther than its clip takes it.
#pragma once

#include <glm/vec3.hpp>

#include "engine/animation/Skeleton.h"

struct Limb {
    int upper, lower, end;  // its bones

    /// Bends it so that its end gets so far, as the body sees it, and is turned as it was. An elbow turns that much
    /// `out`, if at all, and the hand some of the way with it. It is seen after `Skeleton::Moved`. Tells how far it has
    /// got: a straight arm can't reach any farther.
    glm::vec3 Reach(Skeleton& bones, const glm::vec3& by, const glm::vec3& out = glm::vec3(0)) const;
};
