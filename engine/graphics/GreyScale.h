/// Takes the colour out of what a camera has drawn, partly or wholly.
#pragma once

#include "engine/graphics/Painter.h"

class GreyScale {
public:
    GreyScale();
    /// `amount` runs from 0, as it was, to 1, grey.
    void Draw(Painter& painter, int width, int height, float amount);

private:
    Material material;
    std::optional<RenderTarget> copy;
};
