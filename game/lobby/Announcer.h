/// The announcer of the hall. He says one thing at a time and repeats no clip within a minute. What he is to say while
/// he is still speaking waits a moment or is left out.
#pragma once

#include "engine/core/Loop.h"
#include "engine/sound/SoundSource.h"
#include "game/core/GameSound.h"

class Announcer {
public:
    /// `in`: seconds of the match until he makes a call, since the play may not have got so far yet. He leaves it out
    /// when the play ends before, or when another call takes its place.
    void Say(GameSound::Speech kind, const std::string& clip, float in = 0);
    /// He hasn't said this clip within the last minute.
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
    double silentAt = 0;    // real time at which he will have finished speaking
    double callsAgain = 0;  // real time from which he may call a play
    std::string shout;      // the clip that he shouts next, but not before `shoutAt`
    double shoutAt = 0;
    std::string call;  // what he says of the play at `callAt`, a time of the match
    double callAt = 0;
    std::map<std::string, double> freshAgain;  // when he may use a clip again
};
