/// Opens a minigame with a stage of its own, as the server would send it, for work on the game. The one of the event
/// menu takes what /league_eventgame/getInfo sends.
///
///     <SampleStage scene="DunkShot" reply='{"type": 2, "stage": [1, 4, 9, 99, 99, 99, 99, 3, 6, 9]}'/>
#pragma once

#include "engine/core/Object.h"

class SampleStage : public Component {
    void Created() override;

    std::string scene, reply;

    NAMES(SampleStage, scene, reply)
};
