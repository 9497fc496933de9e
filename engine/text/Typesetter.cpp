/*
 * Opens fonts when they are first needed, lets HarfBuzz shape with them and FreeType draw them,
 * and collects the drawn glyphs in one sheet. Glyph looks in the map first; otherwise Draw makes
 * the picture and Place finds room for it. When the sheet is full it is emptied and its count of
 * clearings goes up, after which quads listed earlier point to the wrong places. SetLanguage
 * raises the version, by which text blocks know that they must be shaped again.
 */
#include "engine/text/Typesetter.h"

#include <ft2build.h>
#include <hb-ot.h>
#include FT_FREETYPE_H
#include FT_OUTLINE_H

namespace {

constexpr int sheetWidth = 2048, firstHeight = 512, greatestHeight = 2048;

struct FontFile {
    const char *path, *package;
};
// Indexed by the number of a Font. FontFor counts on Noto Sans being followed by its Arabic and
// then its signs in the same weight.
constexpr FontFile files[] = {{"opentype/bebas-neue/BebasNeue-Bold.otf", "fonts-bebas-neue"},
                              {"truetype/noto/NotoSans-Bold.ttf", "fonts-noto-core"},
                              {"truetype/noto/NotoSansArabic-Bold.ttf", "fonts-noto-core"},
                              {"opentype/noto/NotoSansCJK-Bold.ttc", "fonts-noto-cjk"},
                              {"truetype/noto/NotoSans-Regular.ttf", "fonts-noto-core"},
                              {"truetype/noto/NotoSansArabic-Regular.ttf", "fonts-noto-core"},
                              {"opentype/noto/NotoSansCJK-Regular.ttc", "fonts-noto-cjk"}};

bool HasSigns(Font font) { return font == Font::Signs || font == Font::RegularSigns; }

/// The same sign is drawn differently from country to country.
int SignsOf(std::string_view language) {
    // The number of the face within the font collection; languages not named here get the first.
    return language == "KR" ? 1 : language == "CN" ? 2 : language == "CN_OLD" ? 3 : 0;
}

}  // namespace

Typesetter::Typesetter(std::string_view language) : language(language), buffer(hb_buffer_create()) {
    if (FT_Init_FreeType(&library)) throw std::runtime_error("FreeType doesn't start");
    sheet.width = sheetWidth;
}

// The faces have to go before the library that made them.
Typesetter::~Typesetter() {
    for (Face& face : faces) Close(face);
    hb_buffer_destroy(buffer);
    FT_Done_FreeType(library);
}

void Typesetter::SetLanguage(std::string_view to) {
    // Numbers and shapes of glyphs belong to the old face, so both fonts are closed and their
    // pictures forgotten. Their room on the sheet is free again only when it is cleared.
    if (SignsOf(language) != SignsOf(to)) {
        for (Font font : {Font::Signs, Font::RegularSigns}) Close(faces[int(font)]);
        std::erase_if(drawn, [](auto& entry) { return HasSigns(Font(entry.first & 7)); });
    }
    language = to;
    // Goes up even if the signs stay the same, because Turkish capitals depend on the language
    // too.
    ++version;
}

Typesetter::Face& Typesetter::Open(Font font) {
    Face& face = faces[int(font)];
    if (face.shaper) return face;
    auto [path, package] = files[int(font)];
    std::string file = std::string("/usr/share/fonts/") + path;
    hb_blob_t* data = hb_blob_create_from_file_or_fail(file.c_str());
    if (!data) throw std::runtime_error("no font " + file + "; install the package " + package);
    hb_face_t* shaped = hb_face_create(data, HasSigns(font) ? SignsOf(language) : 0);
    face.shaper = hb_font_create(shaped);
    face.unitsPerSize = float(hb_face_get_upem(shaped));
    hb_font_extents_t extents;
    hb_font_get_h_extents(face.shaper, &extents);
    // The descender is negative, so half the sum tells how far the baseline lies below the middle
    // of the line: 900 and -300 at 1000 units give 0.3. Bebas Neue is centred by the height of its
    // capitals instead.
    hb_position_t above = extents.ascender + extents.descender;
    if (font == Font::BebasNeue) hb_ot_metrics_get_position(face.shaper, HB_OT_METRICS_TAG_CAP_HEIGHT, &above);
    face.baseline = float(above) / 2 / face.unitsPerSize;
    // Gives up only the references held here: the font keeps the face, and the face keeps the
    // data.
    hb_face_destroy(shaped);
    hb_blob_destroy(data);
    return face;
}

// FreeType reads from the data that the shaper holds, so the drawer is closed first. The emptied
// entry lets Open load the font anew.
void Typesetter::Close(Face& face) {
    if (face.drawer) FT_Done_Face(face.drawer);
    hb_font_destroy(face.shaper);
    face = {};
}

hb_font_t* Typesetter::Shaper(Font font) { return Open(font).shaper; }
float Typesetter::UnitsPerSize(Font font) { return Open(font).unitsPerSize; }
float Typesetter::Baseline(Font font) { return Open(font).baseline; }

bool Typesetter::Has(Font font, char32_t letter) {
    hb_codepoint_t glyph;
    return hb_font_get_nominal_glyph(Open(font).shaper, letter, &glyph);
}

Font Typesetter::FontFor(char32_t letter, Font weight) {
    for (int i = 0; i < 3; ++i)
        if (Font font = Font(int(weight) + i); Has(font, letter)) return font;
    // No font has the letter; this one then shows its sign for missing glyphs.
    return weight;
}

const Typesetter::Drawn& Typesetter::Glyph(Font font, uint32_t glyph, float pixels, int quarters) {
    auto size = uint64_t(pixels * 64 + 0.5f);
    // From the lowest bit: three for the font, which SetLanguage reads back, two for the quarters,
    // sixteen for the glyph, then the size in 64ths of a pixel.
    uint64_t key = size << 21 | uint64_t(glyph) << 5 | uint64_t(quarters) << 3 | uint64_t(font);
    auto found = drawn.find(key);
    // Draw may empty the map, so the entry is added after it has returned.
    if (found == drawn.end()) found = drawn.emplace(key, Draw(font, glyph, float(size) / 64, quarters)).first;
    return found->second;
}

Typesetter::Drawn Typesetter::Draw(Font font, uint32_t glyph, float pixels, int quarters) {
    Face& face = Open(font);
    if (!face.drawer) {
        hb_face_t* shaped = hb_font_get_face(face.shaper);
        hb_blob_t* data = hb_face_reference_blob(shaped);  // the face keeps it alive
        unsigned length;
        const char* bytes = hb_blob_get_data(data, &length);
        if (FT_New_Memory_Face(library, reinterpret_cast<const FT_Byte*>(bytes), FT_Long(length),
                               FT_Long(hb_face_get_index(shaped)), &face.drawer))
            throw std::runtime_error(std::string("FreeType can't read ") + files[int(font)].path);
        hb_blob_destroy(data);
    }
    if (face.pixels != pixels) {
        FT_Set_Char_Size(face.drawer, 0, FT_F26Dot6(pixels * 64), 72, 72);
        face.pixels = pixels;
    }
    Drawn result;
    // Glyphs that fail or have no ink return early and take no room on the sheet. Glyph remembers
    // these results as well.
    if (FT_Load_Glyph(face.drawer, glyph, FT_LOAD_NO_HINTING | FT_LOAD_NO_BITMAP)) return result;
    FT_GlyphSlot slot = face.drawer->glyph;
    // Outlines count in 64ths of a pixel, so 16 is a quarter.
    FT_Outline_Translate(&slot->outline, quarters * 16, 0);
    if (FT_Render_Glyph(slot, FT_RENDER_MODE_NORMAL)) return result;
    const FT_Bitmap& bitmap = slot->bitmap;
    if (!bitmap.width || !bitmap.rows) return result;

    result.width = uint16_t(bitmap.width);
    result.height = uint16_t(bitmap.rows);
    result.x = int16_t(slot->bitmap_left);
    // The lower edge, measured upwards from the baseline: a top of 10 with 12 rows gives -2.
    result.y = int16_t(slot->bitmap_top - int(bitmap.rows));
    if (!Place(result)) {  // the sheet is full
        drawn.clear();
        shelves.clear();
        std::fill(sheet.pixels.begin(), sheet.pixels.end(), uint8_t(0));
        ++sheet.cleared;
        sheet.Changed({0, 0, sheet.width, sheet.height});
        if (!Place(result)) return {};  // larger than the whole sheet: nobody could read it
    }
    for (unsigned row = 0; row < bitmap.rows; ++row)
        std::copy_n(bitmap.buffer + int(row) * bitmap.pitch, bitmap.width,
                    &sheet.pixels[size_t(result.top + row) * size_t(sheet.width) + result.left]);
    sheet.Changed({result.left, result.top, result.left + result.width, result.top + result.height});
    return result;
}

/// Glyphs stand on shelves, beside others that are about as high.
bool Typesetter::Place(Drawn& glyph) {
    // One pixel more each way keeps neighbours apart.
    int width = glyph.width + 1, height = glyph.height + 1;
    // A shelf may be a quarter and two pixels higher than needed, so a height of 20 accepts 20 to
    // 27; the lowest of these is taken.
    Shelf* best = nullptr;
    for (Shelf& shelf : shelves)
        if (shelf.height >= height && shelf.height <= height + height / 4 + 2 && shelf.used + width <= sheet.width &&
            (!best || shelf.height < best->height))
            best = &shelf;
    if (!best) {
        int top = shelves.empty() ? 1 : shelves.back().top + shelves.back().height;
        if (top + height > greatestHeight || width >= sheet.width) return false;
        // Grows only downwards, so rows keep their length and the glyphs placed so far stay where
        // they are.
        while (top + height > sheet.height) {
            sheet.height = std::max(firstHeight, sheet.height * 2);
            sheet.pixels.resize(size_t(sheet.width) * size_t(sheet.height));
        }
        best = &shelves.emplace_back(Shelf{top, height, 1});
    }
    glyph.left = uint16_t(best->used);
    glyph.top = uint16_t(best->top);
    best->used += width;
    return true;
}
