/// A mask over the whole screen, behind which one scene of the game gives way to the next.
#pragma once

#include "engine/core/Routine.h"

class Transition : public Component {
public:
    /// `change` is called after half a second, when nobody can see it, and `goOn` when the new scene is seen.
    FreeRoutine Show(std::function<void()> change = {}, std::function<void()> goOn = {});

private:
    Ref<Object> mask;

    NAMES(Transition, mask)
};
