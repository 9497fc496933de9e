/// Marks the buttons that lead back, such as the arrow of a page: the back key presses them.
#pragma once

#include "engine/core/Object.h"

class Button;

class WayBack : public Component {
public:
    /// Returns the front one, or the front one inside of `within`; none when a finger could reach none.
    static Button* Front(Object* within = nullptr);
    /// Presses it, if there is one.
    static bool Press(Object* within = nullptr);

    NAMES(WayBack)
};
