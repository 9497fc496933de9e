/// Marks the buttons that lead back, such as the arrow of a page: the back key presses them.
#pragma once

#include "engine/core/Object.h"

class WayBack : public Component {
public:
    /// The front one, or the front one inside of `within`; false when a finger could reach none.
    static bool Press(Object* within = nullptr);

    NAMES(WayBack)
};
