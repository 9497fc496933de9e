/// Missions for young clubs, while the clock runs.
#pragma once

#include "engine/core/Routine.h"
#include "game/core/PopUpController.h"
#include "game/shop/MissionRow.h"

class PopupSpecialMissionInfo : public SeasonMissionRow {
public:
    PopupSpecialMissionInfo();

private:
    NAMES(PopupSpecialMissionInfo)
};

class PopupSpecialMission : public PopUpController {
    void Shown() override;
    void Hidden() override { countdown.Cancel(); }

    std::vector<Ref<PopupSpecialMissionInfo>> list;
    Ref<Text> txtTimer;
    Cancellation countdown;

    NAMES(PopupSpecialMission, list, txtTimer)
};
