/// The server ends the league's day and its season on its own clock. The records then tell of what is over, so the
/// player is told and the game begins anew from the title.
#pragma once

#include "engine/core/Routine.h"

class SeasonEndTimer : public Component {
public:
    /// Waits for whichever ends first; again after one of the two has changed.
    void InitTimeEnd();
    /// Tells that one has ended. Nobody is called away from a match or from the guided tour. `canStay`: he may look
    /// round first.
    bool CheckTimeOver(bool canStay = false);

private:
    void Started() override { InitTimeEnd(); }
    void Destroyed() override { ct.Cancel(); }
    void OnTimeEnd();

    Cancellation ct;

    NAMES(SeasonEndTimer)
};
