/// Ways to the missions during a match, with a red dot while a reward waits there.
#pragma once

#include "engine/canvas/Element.h"
#include "engine/core/Routine.h"

class BtnLeagueMission : public Component {
public:
    void UpdateAlarm();

private:
    void Shown() override { UpdateAlarm(); }

    Ref<Object> redDot;

    NAMES(BtnLeagueMission, redDot, UpdateAlarm)
};

/// The missions of a new club's first week. They end, and the button goes with them.
class BtnSpecialMission : public Component {
public:
    void UpdateAlarm();

private:
    void Shown() override;
    void Hidden() override { countdown.Cancel(); }
    void OnTimeEnd();

    Ref<Text> txtTimer;
    Ref<Object> alarm;
    Cancellation countdown;

    NAMES(BtnSpecialMission, txtTimer, alarm, UpdateAlarm)
};
