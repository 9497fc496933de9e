/// The arms of a man who catches. His clip doesn't know where the ball comes, so his arms reach out for it and then
/// bring it in. When he runs on, he carries it in front of him.
#pragma once

#include "game/court_player/Limb.h"

class Grasp {
public:
    /// His arms begin to move at least so many seconds before he has the ball.
    static constexpr float early = 0.2f;

    /// He will have the ball in so many seconds. His hands show where he wants it, and go to meet it once it flies.
    void Await(float seconds = early);
    /// He holds both arms up for joy for so many seconds, whatever his legs do.
    void Rejoice(float seconds);
    /// Is called once his clip has moved him, with his hands there. `ball` is where the ball flies, if nobody has it.
    /// The change is seen after `Skeleton::Moved`.
    void Reach(Skeleton& bones, const glm::vec3& right, const glm::vec3& left, const std::optional<glm::vec3>& ball,
               bool runs, bool holds, float seconds);
    /// How far his hands now are from where his clip has them.
    const glm::vec3& Reached() const { return reached; }
    /// Where his right hand was last seen, relative to his body; none before.
    const std::optional<glm::vec3>& Hand() const { return held; }
    /// He has been put somewhere else.
    void Forget() { *this = {}; }

private:
    /// How far a hand is from where his clip has it. The ball may turn up anywhere, but an arm has weight and gets
    /// there gradually.
    struct Way {
        glm::vec3 wanted{0}, off{0}, change{0};

        glm::vec3 Go(const glm::vec3& to, float seconds);
        bool IsOver() const { return glm::length(wanted) + glm::length(off) < 0.01f; }
    };
    void Raise(Skeleton& bones, const Limb& right, const Limb& left, float seconds);

    double meets = -1;
    float lasts = early;            // seconds that his arms take to get there
    float follows = 0;              // how much they follow the ball
    std::optional<glm::vec3> seen;  // the ball, in the last frame
    glm::vec3 flies{0};             // and how fast
    glm::vec3 goal{0};              // where his hand should be, relative to his body
    float part = 0,
          change = 0;  // how much of the way from the clip's place to there his hand has gone, and how that changes
    float both = 0;    // how much the left hand comes along by itself: to catch, or to carry on the run
    Way rightWay, leftWay;
    double rejoices = -1;  // when he stops rejoicing
    float raised = 0;      // how far up his arms are for that
    glm::vec3 reached{0};
    std::optional<glm::vec3> held;
};
