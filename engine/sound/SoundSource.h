/// Where sounds come from: a component of a scene, or a member of an object that plays them. The source's volume counts
/// for everything that it plays, including sounds that have begun already. Clips are resources, such as
/// "sounds/effects/btn_x.ogg".
///
///     PlayReal(VolumeTo(&jingle, 0, 3));  // a fade; killing the tween leaves the volume where it is
#pragma once

#include "engine/core/Tween.h"

class SoundSource : public Component {
public:
    /// Plays its own clip, from the beginning.
    void Play();
    /// Plays any clip once, over whatever sounds already.
    void PlayOnce(const std::string& clip, float volume = 1);
    /// Everything that it plays.
    void Stop();
    /// True while the application is paused as well. Without a sound device it is true for as long as the clips would
    /// last.
    bool IsPlaying() const;

    std::string clip;
    float volume = 1;
    float share = 1;  // the part of its volume that is left while another sound matters more
    bool loop = false;

    NAMES(SoundSource, clip, volume, loop, Play, Stop)
};

Motion VolumeTo(SoundSource* source, float volume, float seconds);

/// What the loop tells the sounds.
namespace Sounds {

/// Is called once a frame. Time goes on by these seconds alone, so that a driven clock also drives the ends of sounds.
void Step(float realSeconds);
/// While the application is in the background.
void SetPaused(bool paused);

/// How long a clip lasts.
double Seconds(const std::string& clip);

/// What sounds now, each with a number of its own: a game that plays faster than time can be listened to afterwards.
struct Sounding {
    uint64_t id;
    std::string clip;
    float volume;
};
std::vector<Sounding> Now();

}  // namespace Sounds
