/// Movements that take time: a sequence of motions, waits and callbacks.
///
///     Sequence().Then(MoveTo(card, place, 0.3f)).With(FadeTo(veil, 0, 0.3f)).Wait(0.5f).Call([=] { ... });
///
/// A sequence begins by itself at the next tween step, never inside the call that made it, and is bound to nothing: it
/// goes on while its objects are hidden; a motion whose object is gone is skipped, the rest still comes. Only an
/// endless one ends with the last thing that it moves. Left-over time flows on into the next step. It runs in game time
/// unless it says Real().
#pragma once

#include <glm/gtc/quaternion.hpp>
#include <glm/vec2.hpp>
#include <glm/vec3.hpp>

#include "engine/core/Object.h"

/// Out slows down and is what everything does unless told otherwise. Soft and Lively are springs: 8 and 14 per cent
/// beyond, then back.
enum class Ease { Out, Linear, In, InOut, OutCubic, InCubic, InOutCubic, InOutCircular, Soft, Lively };

float Eased(Ease ease, float part);

/// The movement of one value. `begin` reads the value at the first tick, and is told when the motion is only repeated.
/// `move` gets the part of the way that is done, from 0 to 1; springs go beyond 1.
struct Motion {
    Ref<Living> target;
    float seconds = 0;
    std::function<void(bool again)> begin;
    std::function<void(float part)> move;
    Ease ease = Ease::Out;

    Motion With(Ease how) const {
        Motion same = *this;
        same.ease = how;
        return same;
    }
};

struct TweenRun;

/// A running sequence. Copies mean the same one; a finished or killed one is harmless to hold and to kill.
class Tween {
public:
    /// Stops it where it is. None of its callbacks comes any more.
    void Kill();
    /// Jumps to the end of all rounds and runs the callbacks that are left. An endless sequence only ends.
    void Complete();
    bool Running() const;

    /// Kills all sequences of that owner, or really all, even those without an owner. A motion that was played alone
    /// belongs to its target.
    static void KillOf(const Living* owner, bool complete = false);
    static void KillAll(bool complete = false);
    static int Count();

protected:
    TweenRun* Alive() const;
    uint32_t place = 0, generation = 0;
};

class Sequence : public Tween {
public:
    Sequence();
    /// Begins the motion when everything so far has ended.
    Sequence& Then(Motion motion);
    /// Begins the motion together with the last one.
    Sequence& With(Motion motion);
    Sequence& Wait(float seconds);
    Sequence& Call(std::function<void()> callback);
    /// Begins the motion at that time of the sequence, whatever else happens then.
    Sequence& At(float seconds, Motion motion);
    Sequence& At(float seconds, std::function<void()> callback);

    Sequence& Real();
    /// Plays the sequence so many times altogether, or without end for -1. With `backAndForth` every second time runs
    /// backwards.
    Sequence& Loops(int times, bool backAndForth = false);
    Sequence& Owner(const Living* owner);
};

/// Runs one motion alone.
Tween Play(Motion motion);
Tween PlayReal(Motion motion);
/// Calls back after a while. The callback belongs to nobody and comes even when its caller is gone.
Tween After(float seconds, std::function<void()> callback);
Tween AfterReal(float seconds, std::function<void()> callback);

// ---- Motions

Motion MoveTo(Object* object, glm::vec3 to, float seconds);
Motion MoveWorldTo(Object* object, glm::vec3 to, float seconds);
Motion ScaleTo(Object* object, glm::vec3 to, float seconds);
Motion TurnTo(Object* object, glm::quat to, float seconds);
/// These add their share to the value in each frame, so that several motions add up and a value that code sets
/// meanwhile is kept. Turns are degrees about x, y and z.
Motion MoveBy(Object* object, glm::vec3 by, float seconds);
Motion ScaleBy(Object* object, glm::vec3 by, float seconds);
Motion TurnBy(Object* object, glm::vec3 by, float seconds);
/// Leads to a place in the world, over so many arcs of that height.
Motion JumpTo(Object* object, glm::vec3 to, float height, int jumps, float seconds);
/// Trembles about where it is and ends there.
Motion PunchScale(Object* object, glm::vec3 by, float seconds, int vibrato = 10, float elasticity = 1);
Motion PunchPosition(Object* object, glm::vec3 by, float seconds, int vibrato = 10, float elasticity = 1);
/// Shows each whole number on the way, and always the last one.
Motion Count(Living* target, int64_t from, int64_t to, float seconds, std::function<void(int64_t)> show);

/// Any value that can be read and written: `Animate(light, [=] { return light->power; }, [=](float v) { light->power =
/// v; }, 2.f, 0.5f)`.
template <class T, class Get, class Set>
Motion Animate(Living* target, Get get, Set set, T to, float seconds) {
    auto from = std::make_shared<T>();
    return {target, seconds,
            [=](bool again) {
                if (!again) *from = get();
            },
            [=](float part) { set(*from + (to - *from) * part); }};
}
template <class Get, class Set>
Motion Animate(Living* target, Get get, Set set, Colour to, float seconds) {
    auto from = std::make_shared<Colour>();
    return {target, seconds,
            [=](bool again) {
                if (!again) *from = get();
            },
            [=](float part) { set(Mix(*from, to, part)); }};
}
/// The same, but adds its share to the present value in each frame.
template <class T, class Get, class Set>
Motion AnimateBy(Living* target, Get get, Set set, T by, float seconds) {
    auto done = std::make_shared<float>(0.f);
    return {target, seconds, [=](bool) { *done = 0; },
            [=](float part) {
                set(get() + by * (part - *done));
                *done = part;
            }};
}
