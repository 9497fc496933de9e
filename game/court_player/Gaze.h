/// Where a man looks. His clips know nothing of the ball, so his head turns after it, as far as a neck can. Whoever
/// runs away from it looks back over his shoulder now and then.
#pragma once

#include <glm/vec3.hpp>

#include "engine/animation/Skeleton.h"

class Gaze {
public:
    Gaze();
    /// Is called once his clip has moved him. What it changes is seen after `Skeleton::Moved`.
    void Turn(Skeleton& bones, const glm::vec3& at, float seconds);
    /// He has been put somewhere else.
    void Forget() { looks = turns = glm::vec3(0); }

private:
    float own;                     // 0 to 1, another one for each man
    glm::vec3 looks{0}, turns{0};  // as his body sees it, and how that changes
};
