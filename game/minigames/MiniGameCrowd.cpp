#include "game/minigames/MiniGameCrowd.h"

#include "engine/core/Loop.h"
#include "game/lobby/GameSoundController.h"

void MiniGameCrowd::Started() {
    auto* sounds = Find<GameSoundController>();
    if (!sounds || !quietMusic) return;
    for (SoundSource& track : sounds->bgmList) track.volume = 0.3f;
}

/// An advert silences the crowd, which goes on with the game after it.
void MiniGameCrowd::Frame() {
    auto* sounds = Find<GameSoundController>();
    if (sounds && Clock::scale > 0 && !sounds->ambience.IsPlaying()) sounds->PlayAmbienceSound();
}

void MiniGameCrowd::Destroyed() {
    if (auto* sounds = Find<GameSoundController>()) sounds->LeaveMatch();
}
