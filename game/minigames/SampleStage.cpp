#include "game/minigames/SampleStage.h"

#include "engine/core/Scenes.h"
#include "engine/json/Json.h"
#include "game/records/Minigame.h"

void SampleStage::Created() {
    VX::Data::MinigameRenewal.SetStageData(Json::Parse(reply));
    Scenes::Add(scene);
}
