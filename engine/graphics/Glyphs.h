/// Text on its way to the screen. engine/text draws glyphs into sheets at the size in which they are seen and lists
/// where they go; the Painter shows them. Needs no GL.
#pragma once

#include "engine/graphics/Look.h"

/// A page of glyphs: one byte a pixel, 255 where the glyph covers it wholly, rows from the top.
/// Leave a pixel of zeros between glyphs.
struct GlyphSheet {
    struct Area {
        int left = 0, top = 0, right = 0, bottom = 0;
        bool Empty() const { return right <= left || bottom <= top; }
    };

    int width = 0, height = 0;
    std::vector<uint8_t> pixels;
    Area changed;     // what was drawn since the painter last looked; the painter empties it
    int cleared = 0;  // counts how often the sheet began anew, so that places in it mean other glyphs

    /// Call it after drawing into the sheet.
    void Changed(Area area) {
        changed = changed.Empty() ? area
                                  : Area{std::min(changed.left, area.left), std::min(changed.top, area.top),
                                         std::max(changed.right, area.right), std::max(changed.bottom, area.bottom)};
    }
};

/// One glyph of a text. Lengths are pixels of the sheet. The painter puts the text's origin on a whole pixel: glyphs at
/// whole x and y are drawn exactly as they lie in the sheet (draw four variants a quarter pixel apart for even
/// spacing).
struct GlyphQuad {
    float x = 0, y = 0;                                 // lower left corner, from the text's origin, y up
    uint16_t left = 0, top = 0, width = 0, height = 0;  // in the sheet
    Colour colour{};
};

/// What a text wears besides its colour. Lengths are canvas units; what has no width or alpha is not drawn.
struct GlyphLook {
    std::vector<Look::Stop> fill;  // from `top` to `bottom`, in place of the glyphs' own colours
    float top = 0, bottom = 0;     // heights above the text's origin

    float outline = 0;
    Colour outlineColour{0, 0, 0, 1};
    float hardDown = 0;  // a second text below the first
    Colour hardColour{0, 0, 0, 0};
    float softBlur = 0;  // measured like the blur of a shadow in CSS
    Colour softColour{0, 0, 0, 0};
};
