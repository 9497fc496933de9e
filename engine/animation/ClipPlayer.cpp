/*
 * Plays one clip at a time without blending: Play begins it, and each Animate advances it, writes
 * its numbers and bones and fires its events last.
 */
#include "engine/animation/ClipPlayer.h"

#include "engine/core/Log.h"

void ClipPlayer::Play(const std::string& name) {
    const Controller& all = Controller::Load(clips);
    const int at = all.Find(name);
    if (at < 0) return Log::Error(clips, " has no clip ", name);
    // Must come before Begin, which forgets the bones of the former clip. The new clip may have no
    // tracks for them, and they would stay bent.
    if (auto* skeleton = Get<Skeleton>()) playback.Rest(skeleton->GetBones(), skeleton->Places());
    playback.Begin(all.states[size_t(at)].clip, all.states[size_t(at)].speed);
    begun++;
}

void ClipPlayer::Shown() {
    Animated::Shown();
    if (!clip.empty()) Play(clip);
}

void ClipPlayer::Animate(float seconds) {
    std::vector<const ClipData::Event*> passed;
    playback.Advance(seconds, &passed);
    playback.Apply(object());
    if (auto* skeleton = Get<Skeleton>(); skeleton && skeleton->GetBones()) {
        playback.Pose(skeleton->GetBones(), skeleton->Places());
        skeleton->Moved();
    }
    Fire(passed);
}
