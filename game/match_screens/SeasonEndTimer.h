/// The server ends the league's day and its season on its own clock. The records are out of date then, so the user is
/// told, and the game begins anew from the title.
#pragma once

#include "engine/core/Routine.h"

class SeasonEndTimer : public Component {
public:
    /// Waits for whichever ends first. Has to be called again after one of the two has changed.
    void InitTimeEnd();
    /// Tells the user that one has ended. It doesn't call him away from a match or from the guided tour. `canStay`: he
    /// may look round first.
    bool CheckTimeOver(bool canStay = false);

private:
    void Started() override { InitTimeEnd(); }
    void Destroyed() override { ct.Cancel(); }
    void OnTimeEnd();

    Cancellation ct;

    NAMES(SeasonEndTimer)
};
