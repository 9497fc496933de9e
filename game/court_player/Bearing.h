/// How a man carries himself. The clips are the same for everybody and know nothing of the play. So he leans into a
/// start and out of a stop, his chest turns before his feet do, and who hasn't got the ball follows it with his
/// shoulders, shifts his weight while he waits, and holds back and arms in a way of his own.
#pragma once

#include <glm/vec3.hpp>

#include "engine/animation/Skeleton.h"

class Bearing {
public:
    Bearing();
    /// Is called once his clip has moved him. He gains so much speed (`push`) and turns so fast (`spin`), and the ball
    /// is there; who is `free` plays no part that his clip alone can show, and he `waits` when he doesn't walk either.
    /// Where a pass may come, hands that would hang down are `ready` before him.
    void Take(Skeleton& bones, const glm::vec3& push, float spin, const glm::vec3& ball, bool free, bool waits,
              bool ready, float seconds);

private:
    float own;                     // 0 to 1, another one for each man
    float easy = 0, rests = 0;     // how free he is, and how long he has waited
    float hands = 0;               // how far up they are
    float follows = 0, turns = 0;  // how far his chest turns after the ball, and how that changes
};
