#include "game/minigames/SampleStage.h"

#include "engine/core/Scenes.h"
#include "engine/json/Json.h"
#include "game/records/Competitions.h"
#include "game/records/Minigame.h"

void SampleStage::Created() {
    const Json answer = Json::Parse(reply);
    if (answer.IsList())
        VX::Data::LeagueEventGame.SetData(answer);  // the game of the event menu has no stages
    else
        VX::Data::MinigameRenewal.SetStageData(answer);
    Scenes::Add(scene);
}
