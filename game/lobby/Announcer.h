/// The voice of the hall. He says one thing at a time and repeats no clip within a minute. What comes while he speaks
/// waits a moment or is left out.
#pragma once

#include "engine/core/Loop.h"
#include "engine/sound/SoundSource.h"
#include "game/core/GameSound.h"

class Announcer {
public:
    /// A call may come before the play has got so far: he says it in so many seconds of the match, unless the play ends
    /// or another call takes its place.
    void Say(GameSound::Speech kind, const std::string& clip, float in = 0);
    /// He hasn't said it just now.
    bool IsFresh(const std::string& clip) const;
    void ForgetCall() { call.clear(); }
    void Stop(GameSound::Speech kind);
    /// How long he speaks. The end of each clip is his echo, over which the next one may begin.
    static double Seconds(const std::string& clip);
    bool IsSpeaking() const { return Clock::realNow < silentAt; }
    void Frame();

private:
    void Begin(GameSound::Speech kind, const std::string& clip);

    std::array<SoundSource, 3> sources;  // by kind of speech
    Tween greetingFade;
    double silentAt = 0;    // when he will have ended, in real time
    double callsAgain = 0;  // and when he may call a play
    std::string shout;      // the clip that he shouts next, but not before `shoutAt`
    double shoutAt = 0;
    std::string call;  // what he says of the play at `callAt`, in the time of the match
    double callAt = 0;
    std::map<std::string, double> freshAgain;  // when he may use a clip again
};
