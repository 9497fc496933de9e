/// The ways that a shot ball takes through the basket, or off it. They are tables; what happens at their end is up to
/// who shows one.
#pragma once

#include <glm/vec3.hpp>

#include "engine/core/Tween.h"
#include "game/court_player/ShotTypes.h"

class Ball;

/// Where that is from the middle of the ring. Across and ahead are the court's width and the shooter's direction.
struct RingPlace {
    float board = 0, up = 0, across = 0, ahead = 0;
};

struct BallWay {
    struct Part {
        enum { Arc, Dart, Jump, Straight, Touch } kind;  // the first two are the shot itself, Touch shakes the ring
        RingPlace to{};
        float power = 0, seconds = 0;  // height and time; those of an Arc and the time of a Dart times the shot's own
    };
    struct Push {
        RingPlace by{};
        float right = 0;  // the shooter's, on the right basket; his left on the left one
    };

    std::vector<Part> parts{};
    Push push{};         // with which it flies on by itself
    bool turns = false;  // on the left basket the ways across and ahead are the other way round
    bool stopsSpin = false;
    bool touches = false;  // the ring once more at the end
    bool past = false;     // it ends over the floor behind the ring, which it never touches

    static const BallWay* Find(ShotSuccessType type);
    static const BallWay* Find(ShotFailType type);
    /// Some come off the ring lower when somebody is to tip them in.
    static const BallWay* FindForTipIn(ShotFailType type);
    /// Past the ring from behind the three-point line.
    static const BallWay farAir;
};

/// One shot on its way.
struct BallFlight {
    glm::vec3 ring;         // its middle
    int side;               // 1 when the board is toward +x
    glm::vec3 ahead;        // the shooter's direction
    float power, duration;  // of the arc

    /// All of it but its end, which the caller adds. It keeps its time even when somebody takes the ball out of the
    /// air.
    Sequence Begin(const BallWay& way, const Ref<Ball>& ball, std::function<void()> touch) const;
    /// Leaves it to itself, unless somebody has it. By then the shooter may have turned.
    void Release(const BallWay& way, const Ref<Ball>& ball, const glm::vec3& aheadNow) const;

    /// Once it has come off the ring, somebody can take it there, so many seconds from now.
    struct Rebound {
        glm::vec3 place;
        float moment;
    };
    Rebound After(const BallWay& way, const glm::vec3& aheadNow) const;

private:
    glm::vec3 Push(const BallWay& way, const glm::vec3& aheadNow) const;
    glm::vec3 Way(const BallWay& way, const RingPlace& place, const glm::vec3& ahead) const;
};

/// How the net swings after a clean shot from there.
std::string NetAfterCleanShot(const glm::vec3& ring, const glm::vec3& from);
