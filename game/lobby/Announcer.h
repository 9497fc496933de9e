/// The voice of the hall. He says one thing at a time and repeats no clip for a while. What comes while he speaks waits
/// a moment or is left out.
#pragma once

#include "engine/core/Loop.h"
#include "engine/sound/SoundSource.h"
#include "game/core/GameSound.h"

class Announcer {
public:
    void Say(GameSound::Speech kind, const std::string& clip);
    void Stop(GameSound::Speech kind);
    bool IsSpeaking() const { return Clock::realNow < silentAt; }
    void Frame();

private:
    void Begin(GameSound::Speech kind, const std::string& clip);

    std::array<SoundSource, 3> sources;  // by kind of speech
    Tween greetingFade;
    double silentAt = 0;  // when he will have ended, in real time
    std::string shout;    // the clip that he shouts next, but not before `shoutAt`
    double shoutAt = 0;
    std::map<std::string, double> freshAgain;  // when he may use a clip again
};
