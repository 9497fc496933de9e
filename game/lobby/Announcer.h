/// The announcer of the hall. He says one thing at a time and repeats no clip within a minute. What he is to say while
/// he is still speaking waits a moment or is left out.
#pragma once

#include "engine/core/Loop.h"
#include "engine/sound/SoundSource.h"
#include "game/core/GameSound.h"

class Announcer {
public:
    /// Seconds of the match until he may make a call, since the play may not have got so far yet, and until it is too
    /// late for it.
    struct Moment {
        float from, until;
    };
    /// He leaves a call out when the play ends before, when another call takes its place, or when it isn't true then.
    void Say(GameSound::Speech kind, const std::string& clip, const Moment& when = {0, 0.4f},
             std::function<bool()> isTrue = {});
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
    std::string call;                  // what he says of the play next,
    double callAt = 0, callUntil = 0;  // between these times of the match
    std::function<bool()> isCallTrue;
    std::map<std::string, double> freshAgain;  // when he may use a clip again
};
