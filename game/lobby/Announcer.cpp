/*
 * Decides whether a clip may be spoken now, and plays it on the source of its kind. Say drops a
 * clip or passes it to Begin, but keeps a shout back until Frame finds that its time has come.
 * Begin sets `silentAt` and `freshAgain`, which steer what may follow.
 */
#include "game/lobby/Announcer.h"

using GameSound::Speech;

void Announcer::Say(Speech kind, const std::string& clip) {
    if (Clock::realNow < freshAgain[clip]) return;
    if (kind == Speech::Greeting) {
        for (SoundSource& source : sources) source.Stop();
    } else if (kind == Speech::Shout) {
        constexpr double patience = 1, surprise = 0.3;  // later the ball is elsewhere; sooner nobody hears the net
        // At 100, with speech until 100.8, the shout waits and begins at 100.8; with speech until
        // 101.5 it is dropped.
        if (silentAt - Clock::realNow > patience) return;
        shout = clip;
        shoutAt = Clock::realNow + surprise;
        return;
    } else if (IsSpeaking() || !shout.empty()) {
        return;
    }
    Begin(kind, clip);
}

void Announcer::Begin(Speech kind, const std::string& clip) {
    constexpr double echo = 0.6, memory = 18;
    SoundSource& source = sources[size_t(kind)];
    if (kind == Speech::Greeting) {
        // Long ones give way to the match.
        greetingFade.Kill();
        source.volume = 1;
        greetingFade = Sequence()
                           .Then(VolumeTo(&source, 0.1f, 15).With(Ease::InCubic))
                           .Call([self = Ref(&source)] {
                               if (self) self->Stop();
                           })
                           .Owner(&source);
    }
    source.PlayOnce(clip);
    // A clip of 2.6 s begun at 100 counts as ended at 102 and is fresh again at 120.
    silentAt = Clock::realNow + Sounds::Seconds(clip) - echo;
    freshAgain[clip] = silentAt + memory;
}

void Announcer::Frame() {
    if (!shout.empty() && !IsSpeaking() && Clock::realNow >= shoutAt) Begin(Speech::Shout, std::exchange(shout, ""));
}

void Announcer::Stop(Speech kind) {
    SoundSource& source = sources[size_t(kind)];
    // Otherwise another kind may be speaking, whose time must stand.
    if (source.IsPlaying()) silentAt = 0;
    source.Stop();
    if (kind == Speech::Shout) shout.clear();
}
