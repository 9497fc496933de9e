#include "game/match/HallWords.h"

#include "engine/services/Files.h"
#include "engine/text/TextBlock.h"

namespace {

/// Where a name stands in a picture, in pixels. A floor's picture has fewer rows than columns for the same length, and
/// `flat` tells how much lower its letters are.
struct Room {
    int middle, centre;  // from the left, and from above
    int width, letters;  // and how high the letters are, before they are made flat
    float flat = 1;
};

/// A longer name gets smaller letters.
void Write(Bitmap& on, const std::string& name, const Room& room, const Colour& colour) {
    constexpr float capitals = 0.7f;  // of the letters' size
    const int rows = int(float(room.letters) / capitals);
    Typesetter typesetter;
    TextBlock line;
    line.text = name;
    line.type = {.font = Font::BebasNeue, .size = float(rows), .line = 1};
    line.Shape(typesetter);
    line.Fit(float(room.width), float(rows));
    std::vector<GlyphQuad> glyphs;
    line.List(typesetter, float(room.width), float(rows), TextBlock::Side::Middle, 1, colour, glyphs);

    const int left = room.middle - room.width / 2;
    const float top = float(room.centre) - float(rows) * room.flat / 2;
    for (const GlyphQuad& glyph : glyphs) {
        const float above = float(rows) - glyph.y - float(glyph.height);
        const int first = int(top + above * room.flat), last = int(top + (above + float(glyph.height)) * room.flat);
        for (int y = first; y <= last; y++)
            for (int x = 0; x < glyph.width; x++) {
                float covered = 0;  // by all rows of the letter that fall into this one
                for (int row = 0; row < glyph.height; row++) {
                    const float from = top + (above + float(row)) * room.flat;
                    const float part = std::min(from + room.flat, float(y + 1)) - std::max(from, float(y));
                    const size_t at = size_t((glyph.top + row) * typesetter.sheet.width + glyph.left + x);
                    covered += std::max(part, 0.f) * float(typesetter.sheet.pixels[at]) / 255;
                }
                on.Paint(left + int(glyph.x) + x, y, colour, colour.a * covered);
            }
    }
}

std::shared_ptr<WorldPicture> Written(const std::string& picture, const std::string& club, std::vector<Room> rooms,
                                      const Colour& colour) {
    return std::make_shared<WorldPicture>([=] {
        Bitmap bitmap = Bitmap::Load(Resources::Path("baked/" + picture + ".webp"));
        for (const Room& room : rooms) Write(bitmap, club, room, colour);
        return bitmap;
    });
}

}  // namespace

std::shared_ptr<WorldPicture> HallWords::Floor(const std::string& picture, const std::string& club) {
    constexpr Room left{.middle = 386, .centre = 38, .width = 380, .letters = 56, .flat = 0.39f};
    Room right = left;
    right.middle = 2174;
    return Written(picture, club, {left, right}, {0.80f, 0.74f, 0.75f, 0.92f});  // little light falls there
}

std::shared_ptr<WorldPicture> HallWords::Board(const std::string& picture, const std::string& club) {
    return Written(picture, club, {{.middle = 427, .centre = 48, .width = 270, .letters = 58}}, {1, 0.96f, 0.96f, 1});
}
