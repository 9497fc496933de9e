/// An arm or a leg that reaches a little farther than its clip takes it.
#pragma once

#include <glm/vec3.hpp>

#include "engine/animation/Skeleton.h"

struct Limb {
    int upper, lower, end;  // its bones

    /// Bends the limb so that its end moves by `by`, relative to the body, and keeps its rotation. An elbow moves `out`
    /// by that much, if at all, and the hand turns some of the way with it. The change is seen after `Skeleton::Moved`.
    /// Returns how far the end has moved: a straight arm can't reach any farther.
    glm::vec3 Reach(Skeleton& bones, const glm::vec3& by, const glm::vec3& out = glm::vec3(0)) const;
};
