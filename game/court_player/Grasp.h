/// The hands of a man who catches. His clip doesn't know where the ball comes, so his arms reach out for it and then
/// bring it in. Running on, he carries it before him.
#pragma once

#include "game/court_player/Limb.h"

class Grasp {
public:
    /// So long before he has the ball his arms begin to move at the latest.
    static constexpr float early = 0.2f;

    /// He will have it in so many seconds. His hands show where he wants it, and go to meet it once it flies.
    void Await(float seconds = early);
    /// So many seconds he holds both arms up for joy, whatever his legs do.
    void Rejoice(float seconds);
    /// Is called once his clip has moved him, with his hands there. `ball` is where it flies, if nobody has it. What
    /// changes is seen after `Skeleton::Moved`.
    void Reach(Skeleton& bones, const glm::vec3& right, const glm::vec3& left, const std::optional<glm::vec3>& ball,
               bool runs, bool holds, float seconds);
    /// How far his hands now are from where his clip has them.
    const glm::vec3& Reached() const { return reached; }
    /// Where his right hand was last seen, as his body sees it; none before.
    const std::optional<glm::vec3>& Hand() const { return held; }
    /// He has been put somewhere else.
    void Forget() { *this = {}; }

private:
    /// The way of a hand from where his clip has it. The ball may turn up anywhere, but an arm has weight and gets
    /// there by and by.
    struct Way {
        glm::vec3 wanted{0}, off{0}, change{0};

        glm::vec3 Go(const glm::vec3& to, float seconds);
        bool IsOver() const { return glm::length(wanted) + glm::length(off) < 0.01f; }
    };
    void Raise(Skeleton& bones, const Limb& right, const Limb& left, float seconds);

    double meets = -1;
    float lasts = early;            // the way of his arms, in seconds
    float follows = 0;              // how much they go by the ball
    std::optional<glm::vec3> seen;  // the ball, in the last frame
    glm::vec3 flies{0};             // and how fast
    glm::vec3 goal{0};              // as his body sees it
    float part = 0, change = 0;     // of the way there from where his clip has the hand, and how that changes
    float both = 0;                 // how much the left hand comes along by itself: to catch, or to carry on the run
    Way rightWay, leftWay;
    double rejoices = -1;  // until then
    float raised = 0;      // how far up his arms are for that
    glm::vec3 reached{0};
    std::optional<glm::vec3> held;
};
