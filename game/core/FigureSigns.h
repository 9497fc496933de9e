/// How the player's language writes figures: "1,850" and "21.4", or "1.850" and "21,4".
#pragma once

#include "engine/Common.h"

struct FigureSigns {
    std::string thousands = ",", decimal = ".", range = "–";
};
inline FigureSigns figureSigns;
