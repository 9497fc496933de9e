/*
 * Starts and stops the game's sounds and music. Created collects the sound files under their keys
 * and hangs PlayEffect and PlayVoice into GameSound, through which requests come in.
 * `isBgmPlaying` says that music is wanted, not that a track is sounding: when it is set and the
 * track has ended, LateFrame has the next one chosen. The mute switches are asked here only when a
 * sound is to start.
 */
#include "game/lobby/GameSoundController.h"

#include "engine/services/Files.h"
#include "game/core/Chance.h"
#include "game/core/GameInfo.h"
#include "game/core/kuJsonTable.h"

void GameSoundController::Created() {
    SetClutchTime(false);  // it may have been left in the middle of one
    if (!Stay()) return;
    bgmList[0].clip = "sounds/music/lobby.ogg";
    bgmList[1].clip = "sounds/music/match.ogg";
    ambience.clip = "sounds/crowd/crowd_ambience.ogg";
    ambience.loop = true;
    Mix(false);
    startGame.clip = "sounds/music/jingle.ogg";

    // "bounce.ogg" and "bounce.2.ogg" are takes of one sound.
    for (const char* folder : {"sounds/effects", "sounds/crowd", "sounds/commentary"})
        for (const auto& file : std::filesystem::directory_iterator(Resources::Path(folder))) {
            const std::string name = file.path().filename();
            // The key is the name up to the first dot, without the folder, so equal names in two
            // folders become takes of one sound.
            effects[name.substr(0, name.find('.'))].takes.push_back(std::string(folder) + "/" + name);
        }
    GameSound::Play = [self = Ref(this)](const std::string& key) {
        if (self) self->PlayEffect(key);
    };
    GameSound::Say = [self = Ref(this)](GameSound::Speech kind, const std::string& phrase) {
        if (self) self->PlayVoice(kind, phrase);
    };

    SetRandomBGM();
    if (IsAwakeBGMPlay) PlayBGM();
}

void GameSoundController::PlayEffect(const std::string& key) {
    constexpr double interval = 0.1;
    const auto found = effects.find(key);
    if (MuteSound || found == effects.end() || Clock::now < found->second.readyAt) return;
    Effect& effect = found->second;
    effect.readyAt = Clock::now + interval;
    if (!key.starts_with("crowd_")) return audioSource.PlayOnce(effect.Next());
    answeredAt = Clock::realNow;
    crowd.share = 1;  // it breaks out over whatever the announcer says
    crowd.PlayOnce(effect.Next());
}

void GameSoundController::StopEffect() {
    audioSource.Stop();
    crowd.Stop();
}

void GameSoundController::PlayVoice(GameSound::Speech kind, const std::string& phrase) {
    // This comes before the switches are asked, since the hall follows the play even when the
    // announcer is muted.
    if (kind == GameSound::Speech::Call) BeginPlay();
    const std::pair<const Switch&, const Switch&> silenced[] = {{VoiceSound, bClutchVoiceSound},
                                                                {VoiceShotSound, bClutchShotVoiceSound},
                                                                {VoiceShotSuccessSound, bClutchShotSuccessSound}};
    // The rows above must keep the order of Speech, whose value is the index.
    if (silenced[size_t(kind)].first || silenced[size_t(kind)].second) return;
    for (const std::string& key : {phrase + "_" + kuJsonTable::getLocalVoiceCode(), phrase})
        if (const auto found = effects.find(key); found != effects.end())
            return announcer.Say(kind, found->second.Next());
}

void GameSoundController::SetClutchTime(bool on) {
    bClutchVoiceSound = bClutchShotVoiceSound = bClutchShotSuccessSound = on;
    if (!on) return;
    // The switches only keep new clips out; one that is sounding, or a shout that waits, must be
    // ended here.
    for (auto kind : {GameSound::Speech::Call, GameSound::Speech::Shout}) StopVoice(kind);
}

// ---- Music

void GameSoundController::SetRandomBGM() {
    // A new round begins when no track is left, so the last of one round may also open the next.
    if (playList.empty())
        for (SoundSource& track : bgmList) playList.push_back(&track);
    bgm = RandomSlice(playList);
}

void GameSoundController::PlayBGM() {
    if (MuteMusic || isBgmPlaying) return;
    bgm->Play();
    isBgmPlaying = true;
}

void GameSoundController::StopBGM() {
    bgm->Stop();
    // Or LateFrame would take the silence for the end of the track and start another.
    isBgmPlaying = false;
}

void GameSoundController::PlayRandomPlayList() {
    // Must come first: it acts on the old `bgm`, and PlayBGM returns at once while `isBgmPlaying`
    // is set.
    StopBGM();
    SetRandomBGM();
    PlayBGM();
}

void GameSoundController::LateFrame() {
    if (isBgmPlaying && !bgm->IsPlaying()) PlayRandomPlayList();
    // Before Balance, so that a shout which begins now already lowers the other sounds in this
    // frame.
    announcer.Frame();
    Balance();
    Squeak();
}

// ---- A match

void GameSoundController::Mix(bool forMatch) {
    for (SoundSource& track : bgmList) track.volume = forMatch ? 0.25f : 0.51f;
    ambience.volume = forMatch ? 0.8f : 0.383f;
}

void GameSoundController::PlayAmbienceSound() {
    if (!MuteMusic) ambience.Play();
}
void GameSoundController::StopAmbienceSound() {
    ambience.Stop();
    chant.Stop();
}

void GameSoundController::PlayStartGame() {
    if (MuteMusic) return;
    StopBGM();
    startFade.Kill();
    // The last fade may have ended at 0. This time the fanfare stays loud for 5 s and reaches 0 at
    // 8 s.
    startGame.volume = 1;
    startGame.Play();
    startFade = Sequence().Wait(5).Then(VolumeTo(&startGame, 0, 3));
}
void GameSoundController::StopStartGame() {
    startFade.Kill();
    startGame.Stop();
}

void GameSoundController::LeaveMatch() {
    StopAmbienceSound();
    StopStartGame();
    Mix(false);
    PlayBGM();
}

void GameSoundController::OnMusicOff() {
    StopBGM();
    StopAmbienceSound();
    StopStartGame();
}
void GameSoundController::OnMusicOn() {
    PlayBGM();
    if (GameInfo::IsPlaying()) PlayAmbienceSound();
}
