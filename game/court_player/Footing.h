/// A man's feet on the floor. His clips know one even speed and direction, but he starts, stops, turns and leans as the
/// play wants. So his steps become longer or shorter than the clip's, and a foot that has come down stays where it is
/// until he lifts it.
#pragma once

#include <glm/vec3.hpp>

#include "engine/animation/Skeleton.h"

class Footing {
public:
    /// Is called once his clip and his body have moved. `ahead` is the direction, relative to the body, in which the
    /// clip `walks`; his steps are `longer` than the clip's by that factor. The change is seen after `Skeleton::Moved`.
    void Place(Skeleton& bones, const glm::vec3& ahead, float longer, bool walks, float seconds);
    /// He has been put somewhere else.
    void Forget() { feet = {}; }

private:
    struct Foot {
        bool known = false;
        glm::vec3 wanted{0}, inBody{0};  // where his clip had it in the last frame, in the world and on the body
        glm::vec3 stands{0};             // where it has come down
        glm::vec3 off{0}, change{0};     // how far that is from where the clip wants it, and how that changes
        float lift = 0;                  // above the clip
        bool down = false;               // it stays there until the clip lifts it,
        bool catchesUp = false;          // or until the clip is too far away: then it takes a small step of its own
    };
    void Stand(Foot& foot, const glm::vec3& wanted, const glm::vec3& inBody, const glm::vec3& ahead, bool upright,
               bool walks, float seconds);

    std::array<Foot, 2> feet;
};
