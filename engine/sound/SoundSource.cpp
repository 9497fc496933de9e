/*
 * Plays clips for sound sources through SDL_mixer. Each sound is a Voice: Start creates it, and
 * Step passes on its source's present volume until its time is over, its source is gone or it is
 * stopped. Clips of up to 40 seconds are decoded on another thread and played on a channel; longer
 * ones are streamed, one at a time. Voices count down their time even without an audio device, so
 * IsPlaying works there too. All of them share the state in TheMixer, which has no lock.
 */
#include "engine/sound/SoundSource.h"

#include <SDL.h>
#include <SDL_mixer.h>

#include <chrono>
#include <future>

#include "engine/core/Log.h"
#include "engine/services/Files.h"

namespace {

constexpr int frequency = 44100, channelCount = 32;
constexpr int endingMilliseconds = 20;   // a sound cut off at once would click
constexpr double longestInMemory = 40;   // seconds; what is longer is music, and streamed
// A second takes 44100 samples times 2 channels times 2 bytes, which is 176,400 bytes.
constexpr double secondsInMemory = 100;  // 17 MB

using Samples = std::shared_future<std::shared_ptr<Mix_Chunk>>;

struct Clip {
    double seconds;
    Samples samples;  // none until the clip is played
    uint64_t lastUse = 0;

    bool IsStreamed() const { return seconds > longestInMemory; }
};

/// One clip on its way from a source to the listener.
struct Voice {
    Ref<SoundSource> source;
    std::string path;
    float volume;
    bool loop, isOwnClip, isStreamed;
    double secondsLeft;
    Samples samples;
    // Counts from 1, so that the 0 at first in channels and musicVoice matches no voice.
    uint64_t id;
    int channel = -1;
    bool begun = false;
};

class Mixer {
public:
    void Start(SoundSource& source, const std::string& path, float volume, bool loop, bool isOwnClip);
    void Stop(const std::function<bool(const Voice&)>& which);
    void Step(double seconds);
    void SetPaused(bool on);

    Clip& Find(const std::string& path);

    std::vector<Voice> voices;

private:
    void Open();
    void Decode(const std::string& path, Clip& clip);
    void Begin(Voice& voice);
    void Follow(const Voice& voice);
    void Silence(const Voice& voice);

    bool opened = false, audible = false, paused = false;
    std::unordered_map<std::string, Clip> clips;
    uint64_t lastId = 0;
    std::array<uint64_t, channelCount> channels{};  // the last voice on each, which may have ended
    std::unique_ptr<Mix_Music, decltype(&Mix_FreeMusic)> music{nullptr, Mix_FreeMusic};
    uint64_t musicVoice = 0;
};

/// Never destroyed, since the last sources may outlive everything else.
Mixer& TheMixer() {
    static Mixer& mixer = *new Mixer;
    return mixer;
}

float Volume(const Voice& voice) {
    return std::clamp(voice.volume * voice.source->volume * voice.source->share, 0.f, 1.f);
}
// Volumes of 0.5 and 0.5 with a share of 1 give 0.25, which is 32 of SDL_mixer's 128.
int Loudness(const Voice& voice) { return static_cast<int>(std::lround(Volume(voice) * MIX_MAX_VOLUME)); }

/// Without a device SDL's own stand-in lets the lengths of clips be read.
void Mixer::Open() {
    opened = true;
    const auto open = [] { return Mix_OpenAudio(frequency, AUDIO_S16SYS, 2, 1024) == 0; };
    SDL_InitSubSystem(SDL_INIT_AUDIO);
    const char* driver = SDL_GetCurrentAudioDriver();
    audible = driver && std::string_view(driver) != "dummy" && SDL_GetNumAudioDevices(0) != 0 && open();
    if (!audible) {
        // The driver is chosen when the subsystem starts, so it has to be shut down before the
        // hint can take effect.
        SDL_QuitSubSystem(SDL_INIT_AUDIO);
        SDL_SetHintWithPriority(SDL_HINT_AUDIODRIVER, "dummy", SDL_HINT_OVERRIDE);
        open();
    }
    Mix_AllocateChannels(channelCount);
}

Clip& Mixer::Find(const std::string& path) {
    if (!opened) Open();
    const auto [known, isNew] = clips.try_emplace(path);
    if (isNew) {
        const std::unique_ptr<Mix_Music, decltype(&Mix_FreeMusic)> file(Mix_LoadMUS(Resources::Path(path).c_str()),
                                                                        Mix_FreeMusic);
        if (!file) Log::Error("can't play ", path, ": ", Mix_GetError());
        // A clip that can't be loaded stays known with 0 seconds: the error is logged once, and
        // Start ignores the clip.
        known->second.seconds = file ? Mix_MusicDuration(file.get()) : 0;
    }
    return known->second;
}

/// Decoding takes some milliseconds for each second of sound: too long for a frame. The least used clips make room.
void Mixer::Decode(const std::string& path, Clip& clip) {
    clip.samples = std::async(std::launch::async, [file = Resources::Path(path).string()] {
        return std::shared_ptr<Mix_Chunk>(Mix_LoadWAV(file.c_str()), Mix_FreeChunk);
    });
    double seconds = 0;
    std::vector<Clip*> decoded;
    for (auto& [_, each] : clips) {
        if (each.samples.valid()) decoded.push_back(&each);
    }
    // Last used first, so the clip just asked for stays. With 30, 40 and 35 seconds the sum
    // reaches 105 at the third, which is let go. Voices hold their own share of the samples and
    // play on.
    std::ranges::sort(decoded, std::greater(), &Clip::lastUse);
    for (Clip* each : decoded) {
        seconds += each->seconds;
        if (seconds > secondsInMemory) each->samples = {};
    }
}

void Mixer::Start(SoundSource& source, const std::string& path, float volume, bool loop, bool isOwnClip) {
    Clip& clip = Find(path);
    if (clip.seconds <= 0) return;
    clip.lastUse = ++lastId;
    if (clip.IsStreamed()) {
        Stop([](const Voice& other) { return other.isStreamed; });
    } else if (audible && !clip.samples.valid()) {
        Decode(path, clip);
    }
    voices.push_back({&source, path, volume, loop, isOwnClip, clip.IsStreamed(), clip.seconds, clip.samples, lastId});
    Begin(voices.back());
}

void Mixer::Begin(Voice& voice) {
    // Returning leaves begun unset, so Step tries again later. Without a device the samples were
    // never asked for, and waiting on an empty future isn't allowed.
    if (!audible || paused) return;
    if (voice.isStreamed) {
        music.reset(Mix_LoadMUS(Resources::Path(voice.path).c_str()));
        // Set before Follow, which only serves the voice that owns the music; so the music starts
        // at the right volume.
        musicVoice = voice.id;
        Follow(voice);
        // Music counts plays, so 1 is once; Mix_PlayChannel below counts repeats, so 0 is once.
        Mix_PlayMusic(music.get(), voice.loop ? -1 : 1);
    } else {
        if (voice.samples.wait_for(std::chrono::seconds(0)) != std::future_status::ready) return;
        for (int channel = 0; channel < channelCount && voice.channel < 0; ++channel) {
            if (!Mix_Playing(channel)) voice.channel = channel;
        }
        if (voice.channel >= 0) {
            channels[static_cast<size_t>(voice.channel)] = voice.id;
            Follow(voice);
            Mix_PlayChannel(voice.channel, voice.samples.get().get(), voice.loop ? -1 : 0);
        }
    }
    // Also reached when all 32 channels are busy: the voice then runs out its time in silence
    // instead of starting late.
    voice.begun = true;
}

void Mixer::Follow(const Voice& voice) {
    if (musicVoice == voice.id) Mix_VolumeMusic(Loudness(voice));
    if (voice.channel >= 0 && channels[static_cast<size_t>(voice.channel)] == voice.id) {
        Mix_Volume(voice.channel, Loudness(voice));
    }
}

void Mixer::Silence(const Voice& voice) {
    if (musicVoice == voice.id) music.reset();
    // The channel may have a new owner: if the sound of voice 7 ended on channel 3 and voice 9 now
    // plays there, stopping 7 must not fade out 9.
    if (voice.channel >= 0 && channels[static_cast<size_t>(voice.channel)] == voice.id) {
        Mix_FadeOutChannel(voice.channel, endingMilliseconds);
    }
}

void Mixer::Stop(const std::function<bool(const Voice&)>& which) {
    std::erase_if(voices, [&](const Voice& voice) {
        if (!which(voice)) return false;
        Silence(voice);
        return true;
    });
}

void Mixer::Step(double seconds) {
    if (paused) return;
    // Comes first, since the loop below reads the volume from each voice's source.
    Stop([](const Voice& voice) { return !voice.source; });
    for (Voice& voice : voices) {
        // Time also runs while a clip is still being decoded. A loop keeps its time and ends only
        // through Stop.
        if (!voice.loop) voice.secondsLeft -= seconds;
        voice.begun ? Follow(voice) : Begin(voice);
    }
    std::erase_if(voices, [](const Voice& voice) { return voice.secondsLeft <= 0; });
}

void Mixer::SetPaused(bool on) {
    // Remembered even before the device is opened, so that sounds started until then wait for the
    // end of the pause.
    paused = on;
    if (!opened) return;
    on ? Mix_Pause(-1) : Mix_Resume(-1);
    on ? Mix_PauseMusic() : Mix_ResumeMusic();
}

}  // namespace

void SoundSource::Play() {
    TheMixer().Stop([this](const Voice& voice) { return voice.source == this && voice.isOwnClip; });
    TheMixer().Start(*this, clip, 1, loop, true);
}

void SoundSource::PlayOnce(const std::string& clip, float volume) {
    TheMixer().Start(*this, clip, volume, false, false);
}

void SoundSource::Stop() {
    TheMixer().Stop([this](const Voice& voice) { return voice.source == this; });
}

bool SoundSource::IsPlaying() const {
    return std::ranges::any_of(TheMixer().voices, [this](const Voice& voice) { return voice.source == this; });
}

Motion VolumeTo(SoundSource* source, float volume, float seconds) {
    // Both functions hold the bare pointer, so the source must still exist whenever the motion
    // runs them.
    return Animate(
        source, [source] { return source->volume; }, [source](float value) { source->volume = value; }, volume,
        seconds);
}

void Sounds::Step(float realSeconds) { TheMixer().Step(realSeconds); }
void Sounds::SetPaused(bool paused) { TheMixer().SetPaused(paused); }
double Sounds::Seconds(const std::string& clip) { return TheMixer().Find(clip).seconds; }

std::vector<Sounds::Sounding> Sounds::Now() {
    std::vector<Sounding> all;
    for (const Voice& voice : TheMixer().voices)
        if (voice.source) all.push_back({voice.id, voice.path, Volume(voice)});
    return all;
}
