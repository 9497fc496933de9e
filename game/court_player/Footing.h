/// A man's steps. His clips know one even speed and direction each, but he starts, stops, turns and leans as the play
/// wants. So he gets the clip that walks in his direction, his steps become quicker and longer, and a foot that has
/// come down stays where it is until he lifts it.
#pragma once

#include <glm/vec3.hpp>

#include "engine/animation/Skeleton.h"

struct Clip;
class Player;

class Footing {
public:
    explicit Footing(Player& player) : player(player) {}

    /// The clip for a man without the ball who moves in that direction, relative to where he faces.
    static const char* ClipFor(float way);
    /// Fits his clip to how fast his body moves. If he `mayRun`, he begins to when he would glide over the floor for
    /// too long; if he `mayStop`, he does when he treads on the spot. Returns how far his body has to turn so that the
    /// clip walks in the direction in which he moves.
    float Match(const glm::vec3& speed, float faces, bool mayRun, bool mayStop);
    /// His clip walks or runs.
    bool Walks() const { return walks; }
    /// Is called once his clip and his body have moved. The change is seen after `Skeleton::Moved`.
    void Place(Skeleton& bones, float seconds);
    /// He has been put somewhere else.
    void Forget() { feet = {}, longer = 1; }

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
    void TakeSteps(const Clip& clip, float pace);
    /// Whether his steps have been wrong for more than so many seconds: he may just be turning to where they fit.
    bool Misfit(bool wrong, float longest = 0.15f);
    void Stand(Foot& foot, const glm::vec3& wanted, const glm::vec3& inBody, bool upright, float seconds);

    Player& player;
    bool walks = false;
    glm::vec3 ahead{0};  // where his clip walks to, as the body sees it
    float longer = 1;    // the length of his steps, in parts of the clip's
    float misfits = 0;   // seconds for which they have been wrong
    std::array<Foot, 2> feet;
};
