#include "game/minigames/MiniGameCrowd.h"

#include "game/lobby/GameSoundController.h"

void MiniGameCrowd::Started() {
    auto* sounds = Find<GameSoundController>();
    if (!sounds) return;
    if (quietMusic)
        for (SoundSource& track : sounds->bgmList) track.volume = 0.3f;
    sounds->PlayAmbienceSound();
}

void MiniGameCrowd::Destroyed() {
    if (auto* sounds = Find<GameSoundController>()) sounds->LeaveMatch();
}
