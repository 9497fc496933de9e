/// The fonts of the game, for one language: finds the font that has a letter and draws glyphs at the size in which they
/// are seen. Texts are set by TextBlock.
#pragma once

#include "engine/core/Colour.h"
#include "engine/graphics/Glyphs.h"

struct hb_font_t;
struct hb_buffer_t;
struct FT_FaceRec_;
struct FT_LibraryRec_;

/// Our kinds of letters, each a file of the system's font packages. All figures of one font are equally wide.
/// Noto's three come in two weights: bold, and regular for long texts.
enum class Font : uint8_t { BebasNeue, NotoSans, Arabic, Signs, Regular, RegularArabic, RegularSigns };

class Typesetter {
public:
    /// Two capital letters, as the texts' files have them. It decides how Chinese signs are drawn.
    explicit Typesetter(std::string_view language = "EN");
    ~Typesetter();
    Typesetter(const Typesetter&) = delete;
    Typesetter& operator=(const Typesetter&) = delete;

    void SetLanguage(std::string_view language);
    const std::string& Language() const { return language; }
    /// The number changes with the language; texts are shaped anew then.
    int Version() const { return version; }

    // ---- Shaping
    bool Has(Font font, char32_t letter);
    /// The first font of a weight that has the letter: Noto Sans, then Arabic, then Chinese, Japanese and Korean.
    /// The weight is told by its first font, NotoSans or Regular.
    Font FontFor(char32_t letter, Font weight = Font::NotoSans);
    /// In the font's own units, without hinting, so that every machine measures the same. Files are opened at their
    /// first use.
    hb_font_t* Shaper(Font font);
    float UnitsPerSize(Font font);
    /// How far the baseline lies below the middle of a line, in parts of the size. Bebas Neue has nothing but capitals:
    /// they stand exactly in the middle.
    float Baseline(Font font);
    hb_buffer_t* Buffer() { return buffer; }

    // ---- Drawing
    struct Drawn {
        uint16_t left = 0, top = 0, width = 0, height = 0;  // in the sheet; nothing for a space
        int16_t x = 0, y = 0;                               // lower left corner from the pen, y up
    };
    /// A glyph at so many pixels, moved by so many quarters of a pixel; drawn into the sheet at its first use.
    /// A full sheet begins anew (see GlyphSheet::cleared): whoever keeps quads lists them again.
    const Drawn& Glyph(Font font, uint32_t glyph, float pixels, int quarters);
    GlyphSheet sheet;

    /// What <color=NAME> may name.
    std::map<std::string, Colour, std::less<>> colours;

private:
    struct Face {
        hb_font_t* shaper = nullptr;
        FT_FaceRec_* drawer = nullptr;
        float unitsPerSize = 1000, baseline = 0;
        float pixels = 0;  // the size that `drawer` is set to
    };
    Face& Open(Font font);
    void Close(Face& face);
    Drawn Draw(Font font, uint32_t glyph, float pixels, int quarters);
    bool Place(Drawn& drawn);

    std::string language;
    int version = 0;
    Face faces[7];
    FT_LibraryRec_* library = nullptr;
    hb_buffer_t* buffer = nullptr;

    std::unordered_map<uint64_t, Drawn> drawn;
    struct Shelf {
        int top, height, used;
    };
    std::vector<Shelf> shelves;
};
