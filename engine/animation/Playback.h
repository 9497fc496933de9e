/// A clip that is being played on an object. Animator and ClipPlayer are made of these.
#pragma once

#include "engine/animation/Controller.h"
#include "engine/animation/Skeleton.h"

class Playback {
public:
    /// `leftOut` is the part of the clip, from 0 to 1, that is skipped together with its events.
    void Begin(const Clip* clip, float speed = 1, float leftOut = 0);
    void Stop() { clip = nullptr; }
    const Clip* Playing() const { return clip; }

    /// Plays on and adds the events that it passes to the list: each event once a round, however long the time. When a
    /// clip that doesn't loop ends, returns the rest of the time.
    float Advance(float seconds, std::vector<const ClipData::Event*>* passed = nullptr);
    bool Ended() const { return clip && !Loops() && time >= clip->length; }
    /// How much has been played, in lengths of the clip; whole numbers count the rounds.
    float Progress() const;

    /// Overwrites the bones that the clip moves, or lets them go back to rest.
    void Pose(const Bones& bones, std::span<BonePlace> places);
    void Rest(const Bones& bones, std::span<BonePlace> places) const;
    /// Writes the numbers that the clip changes, at and below the object. Once the clip stands still, others may write
    /// them.
    void Apply(Object& object);

private:
    bool Loops() const { return clip->loop && clip->length > 0; }

    const Clip* clip = nullptr;
    float time = 0, speed = 1, applied = -1;
    int rounds = 0;
    size_t nextEvent = 0;
    Bones bound;                                 // the bones that the tracks have found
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
    /// Components with `onTop` run after all others, so that a few bones can have clips of their own.
    explicit Animated(bool onTop = false) : onTop(onTop) {}
    virtual void Animate(float seconds) = 0;
    /// Calls the events' operations on this object. Once one of them has begun another clip or hidden this object, the
    /// rest aren't called.
    void Fire(const std::vector<const ClipData::Event*>& events);
    uint32_t begun = 0;  // how many clips have begun so far

private:
    static void Run();
    const bool onTop;

    NAMES(Animated, speed, real, fireEvents)
};
