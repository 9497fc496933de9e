/// How a man carries himself. The clips are the same for everybody and know nothing of the play. So this leans him into
/// a start and out of a stop and turns his chest before his feet. A man without the ball also follows it with his
/// shoulders, shifts his weight while he waits, and holds his back and arms in a way of his own.
#pragma once

#include <glm/vec3.hpp>

#include "engine/animation/Skeleton.h"

class Bearing {
public:
    Bearing();
    /// Is called once his clip has moved him. `push` is how much speed he gains, `spin` how fast he turns. A `free` man
    /// plays no part that his clip alone can show, and he `waits` when he doesn't walk either. Where a pass may come,
    /// he holds up hands that would hang down: they are `ready`.
    void Take(Skeleton& bones, const glm::vec3& push, float spin, const glm::vec3& ball, bool free, bool waits,
              bool ready, float seconds);

    float own;  // 0 to 1, different for each man

private:
    float easy = 0, rests = 0;     // how free he is, and how long he has waited
    float hands = 0;               // how far up they are
    float follows = 0, turns = 0;  // how far his chest turns after the ball, and how that changes
};
