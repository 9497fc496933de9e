/*
 * Blurs glyphs on the processor and packs the copies in rows into one sheet of 1024 x 1024 pixels.
 * Find rounds the spread, looks the glyph up and has Make draw it if it is missing. When the sheet
 * is full or the source sheet changes, all copies are forgotten and packing starts over, so don't
 * hold a returned reference beyond the next Find.
 */
#include "engine/graphics/SoftGlyphs.h"

namespace {
constexpr int side = 1024;
}

SoftGlyphs::SoftGlyphs() {
    sheet.width = side;
    sheet.height = side;
    sheet.pixels.resize(side * side);
}

const SoftGlyphs::Copy& SoftGlyphs::Find(const GlyphSheet& from, const GlyphQuad& glyph, float spread) {
    if (&from != madeFrom || from.cleared != cleared) {
        copies.clear();
        x = y = rowHeight = 0;
        madeFrom = &from;
        cleared = from.cleared;
    }
    const int whole = std::clamp(int(spread + 0.5f), 1, 255);
    // A glyph is known by its place in the source sheet, which means something else once that
    // sheet is cleared; hence the test above.
    const uint64_t key = uint64_t(glyph.left) << 40 | uint64_t(glyph.top) << 16 | unsigned(whole);
    const auto known = copies.find(key);
    return known != copies.end() ? known->second : copies.emplace(key, Make(from, glyph, whole)).first->second;
}

SoftGlyphs::Copy SoftGlyphs::Make(const GlyphSheet& from, const GlyphQuad& glyph, int spread) {
    Copy copy;
    copy.shrunk = uint16_t(std::max(1, spread / 2));
    const int shrunk = copy.shrunk;
    // Rounded up to whole cells. A spread of 5 gives `shrunk` 2 and a margin of 16 pixels, or 8
    // cells, which is just the `reach` worked out below.
    copy.margin = uint16_t((3 * spread + shrunk - 1) / shrunk * shrunk);
    copy.width = uint16_t((glyph.width + 2 * copy.margin + shrunk - 1) / shrunk);
    copy.height = uint16_t((glyph.height + 2 * copy.margin + shrunk - 1) / shrunk);
    if (x + copy.width + 1 > side) x = 0, y += rowHeight, rowHeight = 0;
    if (copy.width >= side || y + copy.height + 1 > side) {
        copies.clear();  // full: begins anew with what is on the screen now
        x = y = rowHeight = 0;
        // Too large even for an empty sheet. Find stores this empty copy as well, so it isn't
        // tried again for each call.
        if (copy.width >= side || copy.height >= side) return {};
    }
    copy.left = uint16_t(x);
    copy.top = uint16_t(y);
    x += copy.width + 1;
    rowHeight = std::max(rowHeight, copy.height + 1);

    // Shrink, then smear along the rows and along the columns.
    const int width = copy.width, height = copy.height;
    cells.assign(size_t(width) * height, 0);
    for (int row = 0; row < glyph.height; row++)
        for (int column = 0; column < glyph.width; column++)
            cells[(row + copy.margin) / shrunk * width + (column + copy.margin) / shrunk] +=
                from.pixels[size_t(glyph.top + row) * from.width + glyph.left + column];
    const float narrow = float(spread) / shrunk;
    // `narrow` lies between 1 and 3, so `reach` is at most 9 and fits into `weights`.
    const int reach = int(3 * narrow + 0.5f);
    float weights[64], sum = 0;
    for (int i = 0; i <= reach; i++) {
        weights[i] = std::exp(-0.5f * i * i / (narrow * narrow));
        sum += i ? 2 * weights[i] : weights[i];
    }
    smeared.assign(cells.size(), 0);
    const auto smear = [&](const std::vector<float>& in, std::vector<float>& out, int length, int step) {
        for (int i = 0; i < int(in.size()); i++) {
            // The position within the row or column. The loop's bounds keep the sum from running
            // into the neighbouring row; what lies beyond the edge counts as 0.
            const int at = i / step % length;
            float all = 0;
            for (int way = std::max(-reach, -at); way <= std::min(reach, length - 1 - at); way++)
                all += in[i + way * step] * weights[std::abs(way)];
            out[i] = all / sum;
        }
    };
    smear(cells, smeared, width, 1);
    smear(smeared, cells, height, width);
    // An empty row and column keep it apart from the next.
    for (int row = 0; row <= height; row++)
        for (int column = 0; column <= width; column++)
            sheet.pixels[size_t(copy.top + row) * side + copy.left + column] =
                row < height && column < width
                    ? uint8_t(std::min(255.f, cells[row * width + column] / float(shrunk * shrunk) + 0.5f))
                    : 0;
    // Takes in the blank row and column, which may have replaced pixels of forgotten copies.
    sheet.Changed({copy.left, copy.top, copy.left + width + 1, copy.top + height + 1});
    return copy;
}
