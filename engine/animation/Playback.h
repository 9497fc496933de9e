/// A clip on its way over an object. Animator and ClipPlayer are made of these.
#pragma once

#include "engine/animation/Controller.h"
#include "engine/animation/Skeleton.h"

class Playback {
public:
    /// Leaves out that part of the clip, from 0 to 1, and its events.
    void Begin(const Clip* clip, float speed = 1, float leftOut = 0);
    void Stop() { clip = nullptr; }
    const Clip* Playing() const { return clip; }

    /// Goes on, and adds the events that it passes: each once a round, however long the time. Returns what is left of
    /// the time after the end of a clip that doesn't loop.
    float Advance(float seconds, std::vector<const ClipData::Event*>* passed = nullptr);
    bool Ended() const { return clip && !Loops() && time >= clip->length; }
    /// In clip lengths; whole numbers count the rounds.
    float Progress() const;

    /// Overwrites the bones that the clip moves, or lets them go back to rest.
    void Pose(const Bones& bones, std::span<BonePlace> places);
    void Rest(const Bones& bones, std::span<BonePlace> places) const;
    /// Writes the numbers that it changes, at and below the object. Once it stands still, others may write them.
    void Apply(Object& object);

private:
    bool Loops() const { return clip->loop && clip->length > 0; }

    const Clip* clip = nullptr;
    float time = 0, speed = 1, applied = -1;
    int rounds = 0;
    size_t nextEvent = 0;
    Bones bound;                                 // whose bones the tracks have found
    std::vector<int16_t> turns, places, scales;  // a bone for each track; none: -1
};

/// A component whose clips run in the animation phase while it is shown.
class Animated : public Component {
public:
    float speed = 1;
    bool real = false;  // in real time, whatever the game's pace
    bool fireEvents = true;

    void Shown() override;
    void Hidden() override;

protected:
    /// Those on top run after all others, so that a few bones can have clips of their own.
    explicit Animated(bool onTop = false) : onTop(onTop) {}
    virtual void Animate(float seconds) = 0;
    /// Calls the operations on this object; nothing more once one of them has begun another clip or hidden this one.
    void Fire(const std::vector<const ClipData::Event*>& events);
    uint32_t begun = 0;  // how many clips

private:
    static void Run();
    const bool onTop;

    NAMES(Animated, speed, real, fireEvents)
};
