#include "engine/animation/ClipPlayer.h"

#include "engine/core/Log.h"

void ClipPlayer::Begin(Track& track, const std::string& name) {
    const Controller& all = Controller::Load(clips);
    int at = all.Find(name);
    if (at < 0) return Log::Error(clips, " has no clip ", name);
    End(track);
    track.playback.Begin(all.states[size_t(at)].clip, all.states[size_t(at)].speed);
    begun++;
}

void ClipPlayer::End(Track& track) {
    if (auto* skeleton = Get<Skeleton>()) track.playback.Rest(skeleton->GetBones(), skeleton->Places());
    track.playback.Stop();
}

void ClipPlayer::PlayOn(int track, const std::string& name) {
    tracks[track].queue.clear();
    Begin(tracks[track], name);
}

void ClipPlayer::Queue(const std::string& name, int track) {
    if (IsPlaying(track))
        tracks[track].queue.push_back(name);
    else
        PlayOn(track, name);
}

void ClipPlayer::Clear(int track) {
    End(tracks[track]);
    tracks[track].queue.clear();
}

bool ClipPlayer::IsPlaying(int track) const {
    auto at = tracks.find(track);
    return at != tracks.end() && at->second.playback.Playing() && !at->second.playback.Ended();
}

void ClipPlayer::Shown() {
    Animated::Shown();
    if (!clip.empty()) Play(clip);
}

void ClipPlayer::Animate(float seconds) {
    std::vector<const ClipData::Event*> passed;
    for (auto& [number, track] : tracks) {
        float rest = track.playback.Advance(seconds, &passed);
        if (track.playback.Ended() && !track.queue.empty()) {
            Begin(track, track.queue.front());
            track.queue.erase(track.queue.begin());
            track.playback.Advance(rest, &passed);
        }
        track.playback.Apply(object());
    }
    if (auto* skeleton = Get<Skeleton>(); skeleton && skeleton->GetBones()) {
        for (auto& [number, track] : tracks) track.playback.Pose(skeleton->GetBones(), skeleton->Places());
        skeleton->Moved();
    }
    Fire(passed);
}
