/// Plays single clips, without states: rims, props, moving pictures. Where an Animator on the same object moves the
/// same thing, the clip wins. A clip that has ended keeps its last pose.
#pragma once

#include "engine/animation/Playback.h"

class ClipPlayer : public Animated {
public:
    ClipPlayer() : Animated(true) {}

    std::string clips;  // the controller file that holds them
    std::string clip;   // played whenever the object is shown; may be empty

    /// Begins the clip at once, from its first moment.
    void Play(const std::string& clip);

    void Shown() override;

protected:
    void Animate(float seconds) override;

private:
    Playback playback;

    NAMES(ClipPlayer, clips, clip, Play)
};
