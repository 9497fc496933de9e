/// Where a man looks. His clips know nothing of the ball, so his head turns after it, as far as a neck can.
#pragma once

#include <glm/vec3.hpp>

#include "engine/animation/Skeleton.h"

class Gaze {
public:
    /// Is called once his clip has moved him. What it changes is seen after `Skeleton::Moved`.
    void Turn(Skeleton& bones, const glm::vec3& at, float seconds);
    /// He has been put somewhere else.
    void Forget() { looks = turns = glm::vec3(0); }

private:
    glm::vec3 looks{0}, turns{0};  // as his body sees it, and how that changes
};
