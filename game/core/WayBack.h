/// Marks the buttons that lead back, such as the arrow of a page: the back key presses them.
#pragma once

#include "engine/core/Object.h"

class Button;

class WayBack : public Component {
public:
    /// Returns the front button that leads back, or the front one inside `within`. None when a finger couldn't reach
    /// any.
    static Button* Front(Object* within = nullptr);
    /// Presses it, if there is one.
    static bool Press(Object* within = nullptr);

    NAMES(WayBack)
};
