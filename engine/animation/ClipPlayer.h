/// Plays single clips, without states: rims, props, moving pictures. Each track plays one clip at a time, and later
/// tracks win where two move the same thing; an Animator on the same object keeps the bones that no track moves. A clip
/// that has ended keeps its last pose.
#pragma once

#include "engine/animation/Playback.h"

class ClipPlayer : public Animated {
public:
    ClipPlayer() : Animated(true) {}

    std::string clips;  // the controller file that holds them
    std::string clip;   // played whenever the object is shown; may be empty

    /// At once, from its beginning.
    void Play(const std::string& clip) { PlayOn(0, clip); }
    void PlayOn(int track, const std::string& clip);
    /// When the clip before it has ended.
    void Queue(const std::string& clip, int track = 0);
    void Clear(int track);
    bool IsPlaying(int track = 0) const;

    void Shown() override;

protected:
    void Animate(float seconds) override;

private:
    struct Track {
        Playback playback;
        std::vector<std::string> queue;
    };
    void Begin(Track& track, const std::string& clip);
    void End(Track& track);

    std::map<int, Track> tracks;

    NAMES(ClipPlayer, clips, clip, Play, Clear)
};
