/// Where a man looks. His clips know nothing of the ball, so his head turns after it, as far as a neck can. A man who
/// runs away from the ball looks back over his shoulder now and then.
#pragma once

#include <glm/vec3.hpp>

#include "engine/animation/Skeleton.h"

class Gaze {
public:
    /// `own`, from 0 to 1, is different for each man: no two look back at the same moment.
    explicit Gaze(float own) : own(own) {}
    /// Is called once his clip has moved him. What it changes is seen after `Skeleton::Moved`.
    void Turn(Skeleton& bones, const glm::vec3& at, float seconds);
    /// He has been put somewhere else.
    void Forget() { looks = turns = glm::vec3(0); }

private:
    float own;
    glm::vec3 looks{0}, turns{0};  // where he looks, relative to his body, and how that changes
};
