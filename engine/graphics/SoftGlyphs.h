/// Makes blurred copies of glyphs, from which the Painter draws the soft shadows of text.
#pragma once

#include "engine/graphics/Glyphs.h"

class SoftGlyphs {
public:
    struct Copy {
        uint16_t left = 0, top = 0, width = 0, height = 0;  // in `sheet`
        uint16_t shrunk = 1;                                // a pixel of it is so many of the glyph's
        uint16_t margin = 0;  // how far it reaches beyond the glyph, in the glyph's pixels
    };

    SoftGlyphs();

    /// `spread` is the blur's standard deviation in pixels of the glyph's sheet.
    const Copy& Find(const GlyphSheet& from, const GlyphQuad& glyph, float spread);
    GlyphSheet sheet;

private:
    Copy Make(const GlyphSheet& from, const GlyphQuad& glyph, int spread);

    std::unordered_map<uint64_t, Copy> copies;
    const GlyphSheet* madeFrom = nullptr;
    int cleared = 0;
    int x = 0, y = 0, rowHeight = 0;  // where the next one goes
    std::vector<float> cells, smeared;
};
