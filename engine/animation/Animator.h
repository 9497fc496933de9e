/// Plays the states of a controller on its object: the bones of a Skeleton, or objects and canvas elements.
///
///     <Object name="Body">
///       <Skeleton/><Animator controller="player"/>      the models below bring the bones and move as one man
///
/// Triggers are taken one a frame in the order in which they were set, so that two set together both play. When its
/// object is hidden and shown again, the Animator begins anew. When only the Animator is disabled, it stands still and
/// then goes on.
#pragma once

#include "engine/animation/Playback.h"

class Animator : public Animated {
public:
    std::string controller;   // may be exchanged at any time
    bool keepsState = false;  // even while its object is hidden
    bool shortBody = false;   // plays clips at the speed made for the smallest body

    /// Leads to the state of that name. A name that the controller doesn't know does nothing.
    void SetTrigger(const std::string& state);
    void ResetTriggers();
    void SetFlag(const std::string& flag, bool on);
    /// Plays the state from its beginning, without blending. The pose stands when the call returns, even if the
    /// Animator is disabled.
    void Play(const std::string& state);
    /// Goes on as if the clip had already run so much longer. The events of that time don't come.
    void Skip(float seconds);
    /// Starts again in the first state and forgets all triggers and flags.
    void Rebind();

    /// The names of all states, which are those of the triggers.
    std::vector<std::string> States();
    const std::string& State() const;
    /// How much of the state's clip has been played: 1 is all of it, and loops go on counting.
    float Progress() const { return now.Progress(); }
    const Clip* Playing() const { return now.Playing(); }

    void Shown() override;
    void Hidden() override;

protected:
    void Animate(float seconds) override;

private:
    bool Ready();
    void Begin();
    void Enter(int state, float blend);
    int NextState();
    void Pose(float seconds = 0);
    void GoOn(const std::vector<BonePlace>& next, float seconds);

    std::string loadedName;
    const Controller* loaded = nullptr;
    int state = -1;
    Playback now, before;  // the present clip, and the one from which the figure has come
    float blend = 0, blended = 0;
    Ref<Skeleton> skeleton;
    std::vector<BonePlace> seen, seenBefore;  // the pose of the last two frames
    float took = 0;                           // seconds between these two
    std::vector<BonePlace> first;             // the pose in which the present clip begins
    struct Offset {
        glm::vec3 place, turn, scale, moves, turns;  // how far a bone was from that pose, and how fast that changed
    };
    std::vector<Offset> offsets;
    std::vector<int> triggers;
    std::set<std::string> flags;
    bool anew = false;

    NAMES(Animator, controller, keepsState, shortBody, SetTrigger, ResetTriggers, Play, Rebind)
};
