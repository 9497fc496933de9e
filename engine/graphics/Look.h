/// How a rounded box of the kit looks. Lengths are canvas units; what has no width or blur is not drawn.
#pragma once

#include "engine/core/Colour.h"

struct Look {
    struct Stop {
        Colour colour;
        float at;  // 0 to 1 along the run
    };
    struct Line {
        float width = 0;
        Colour colour;
    };
    struct Shade {
        float down = 0, blur = 0;
        Colour colour{0, 0, 0, 0};
    };
    enum class Run { Down, Across, Heart };

    std::string name;
    std::vector<Stop> fill;  // empty: nothing inside; from a heart four colours at most
    Run run = Run::Down;
    /// For Run::Heart: the middle in parts of the box, and the radii in units (0: round, to the farthest corner).
    float heartX = 0.5f, heartY = 0.5f, heartWidth = 0, heartHeight = 0;

    float radius = 0;
    bool round = false;  // half of the shorter side
    float lean = 0;      // degrees; the upper edge moves towards the end of the reading direction

    Line border;  // outside the box
    Line frame;   // inside the box
    Line light;   // along the inner upper edge
    Line lip;     // along the inner lower edge
    Line under;   // below the box
    Shade shadow, inner, glow;

    float ring = 0;              // for a picture that fills round: its width in per cent of the size
    std::string mark;            // a drawing at the far end
    std::string off;             // the look while a control is closed
    std::optional<Colour> text;  // colour of words on it
};
