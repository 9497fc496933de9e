/// The missions of a club's first week, and how much time is left for them.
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
