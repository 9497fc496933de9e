/*
 * Chooses the stage asset that belongs to the player's stage number, starting over after the last
 * one, and keeps it in stageInfo.
 */
#include "game/core/StageManager.h"

#include "engine/core/Log.h"
#include "engine/core/Scenes.h"
#include "game/core/GameInfo.h"
#include "game/core/GameProperty.h"
#include "game/core/StageGame.h"

StageAsset* StageList::GetStageInfo(int stageNumber) const {
    if (mode != 0) return Properties<StageAsset>(testStage);
    const int count = int(stageList.size());
    if (count == 0) return nullptr;
    // With 3 stages, number 4 gives place 0; number 0 gives -1, which becomes 2 below.
    const int place = (stageNumber - 1) % count;
    return Properties<StageAsset>(stageList[size_t(place < 0 ? place + count : place)]);
}

void StageManager::InitStage() {
    const GameProperty* property = GameInfo::Property();
    // In any other mode stageInfo keeps its former value.
    if (!property || property->stageMode != 0) return;
    auto* list = Properties<StageList>(stages);
    stageInfo = list ? list->GetStageInfo(StageGame::StageNumber) : nullptr;
    if (!stageInfo) Log::Error("Fail to load stage info.");
}
