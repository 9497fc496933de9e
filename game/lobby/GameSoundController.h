/// All that the player hears: short sounds, the announcer, the music and the hall. It goes along from scene to scene.
#pragma once

#include "game/core/MonoSingleton.h"
#include "game/core/Stored.h"
#include "game/lobby/Announcer.h"

class GameSoundController : public MonoSingleton<GameSoundController> {
public:
    /// On: silent. The player's own switches, and those of a match that is wound forward.
    using Switch = Stored<bool>;
    static inline Switch MuteMusic{"MuteMusic"}, MuteSound{"MuteSound"};
    static inline Switch VoiceSound{"VoiceSound"}, VoiceShotSound{"VoiceShotSound"},
        VoiceShotSuccessSound{"VoiceShotSuccessSound"};
    static inline Switch bClutchVoiceSound{"bClutchVoiceSound"}, bClutchShotVoiceSound{"bClutchShotVoiceSound"},
        bClutchShotSuccessSound{"bClutchShotSuccessSound"};

    // ---- Short sounds; everybody plays them by GameSound::Play. One that has just begun doesn't begin again.
    void PlayEffect(const std::string& key);
    void StopEffect();

    // ---- The announcer; GameSound::Say
    void PlayVoice(GameSound::Speech kind, const std::string& phrase);
    void StopVoice(GameSound::Speech kind) { announcer.Stop(kind); }
    /// While a match is wound forward it is too fast for words.
    void SetClutchTime(bool on);

    // ---- Music: one track after the other, each once before any comes again
    void PlayBGM();
    void StopBGM();
    void PlayRandomPlayList();

    // ---- A match
    /// During which the music gives way to the hall.
    void Mix(bool forMatch);
    void PlayAmbienceSound();
    void StopAmbienceSound();
    /// The fanfare of its beginning, in place of the music.
    void PlayStartGame();
    void StopStartGame();
    /// It may have ended in the middle.
    void LeaveMatch();

    /// Before and after something else needs the player's ears, such as an advert or the switch for music.
    void OnMusicOff();
    void OnMusicOn();

    std::array<SoundSource, 2> bgmList;
    SoundSource ambience;

private:
    void Created() override;
    void LateFrame() override;
    void SetRandomBGM();

    // The hall (HallSound.cpp)
    void BeginPlay();
    bool HoldsBreath() const;
    void Balance();
    void Squeak();

    SoundSource audioSource, startGame;
    Announcer announcer;
    float room = 1;  // what he leaves the others

    SoundSource crowd, chant;                                  // answers to shots, and what all shout together
    double playBegan = -100, answeredAt = -100, chantAt = 20;  // in real time
    float tension = 1;
    struct Run {
        glm::vec3 place{0}, speed{0};
    };
    std::array<Run, 10> runs;  // of the players
    SoundSource* bgm = nullptr;
    std::vector<SoundSource*> playList;  // not yet played in this round
    bool isBgmPlaying = false;           // and hasn't been stopped
    Tween startFade, chantFade;

    struct Effect {
        std::vector<std::string> takes;  // each time the next one
        size_t next = 0;
        double readyAt = 0;

        const std::string& Next() { return takes[next++ % takes.size()]; }
    };
    std::map<std::string, Effect> effects;  // and all that the announcer can say

    bool IsAwakeBGMPlay = true;

    NAMES(GameSoundController, IsAwakeBGMPlay)
};
