/// The voice of the hall. He has one mouth: what he is to say while he speaks waits for his next breath or is left out,
/// and what he has just said he doesn't say again.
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
    double silentAt = 0;  // the hall's echo goes on
    std::string shout;    // waits for the end of a word, and for the first cheers
    double shoutAt = 0;
    std::map<std::string, double> freshAgain;  // the clips he has used, and when he may again
};
