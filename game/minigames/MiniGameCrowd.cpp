#include "game/minigames/MiniGameCrowd.h"

#include "game/lobby/GameSoundController.h"

void MiniGameCrowd::Started() {
    auto* sounds = Find<GameSoundController>();
    if (!sounds) return;
    sounds->Mix(true);
    sounds->PlayAmbienceSound();
}

void MiniGameCrowd::Destroyed() {
    if (auto* sounds = Find<GameSoundController>()) sounds->LeaveMatch();
}
