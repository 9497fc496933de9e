/// The boards in the hall: both crests and scores, and between them the quarter as lamps above the possessions that are
/// left of it. They are drawn anew only when one of these changes.
#pragma once

#include "engine/core/Object.h"
#include "engine/graphics/Bitmap.h"

class Scoreboard : public Component {
public:
    /// So many possessions are left of the quarter. The display over the court sets it, so that both tell the same.
    static inline int left = 0;

    struct Side {
        int emblem = 0, point = 0;
        bool away = false;
        friend bool operator==(const Side&, const Side&) = default;
    };
    struct State {
        std::array<Side, 2> sides;  // the user's club is on the left, as on the screen's own display
        int quater = 0, left = 0;
        friend bool operator==(const State&, const State&) = default;
    };

private:
    void Frame() override;
    Bitmap Draw() const;

    State shown;
    std::array<Bitmap, 2> crests;

    NAMES(Scoreboard)
};
