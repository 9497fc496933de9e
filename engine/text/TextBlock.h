/// A text in a box. It is shaped once for each wording; after that it breaks, shrinks and measures by arithmetic alone.
///
/// <color=#19FFFF>…</color> and <size=45>…</size> mark parts of it.
#pragma once

#include "engine/text/Typesetter.h"

/// How a kind of text is set. `line` and `drop` are parts of the size: how high a line is, how much lower the first
/// begins.
struct Type {
    Font font = Font::NotoSans;
    float size = 34, line = 1.35f, drop = 0;
    friend bool operator==(const Type&, const Type&) = default;
};

class TextBlock {
public:
    enum class Side : uint8_t { Left, Middle, Right };

    std::string text;
    Type type;
    int most = 1;  // so many lines; 1: one, or two if there is no other way

    /// Has to be called before any of the following. It costs next to nothing as long as nothing has changed.
    void Shape(Typesetter& typesetter);
    /// Measures the longest line, at full size.
    float Width() const;
    /// The least width that the text needs: 72 per cent of Width or, with several lines, of its longest word.
    float LeastWidth() const;
    /// The height that the text takes in a box of that width when nothing limits it.
    float HeightAt(float boxWidth);
    /// Shrinks it to 72 per cent, never below 24 units, then takes a second line, then shrinks on to 24 units, then
    /// cuts it off with "…".
    void Fit(float boxWidth, float boxHeight);

    // ---- What `Fit` found
    float FullSize() const;
    float Scale() const { return scale; }
    void SetScale(float to) { scale = to; }
    float Size() const { return FullSize() * scale; }
    size_t LineCount() const;
    bool IsCut() const;
    /// Whether the text is cut off, or smaller than it should be on a screen.
    bool IsCramped() const;
    /// The width of the longest line after `Fit`.
    float FittedWidth() const;

    /// Lists its glyphs, with `pixels` to the unit, from the lower left corner of the box.
    /// List them anew when the sheet has been cleared, even by this very call.
    void List(Typesetter& typesetter, float boxWidth, float boxHeight, Side side, float pixels, Colour colour,
              std::vector<GlyphQuad>& quads) const;

    TextBlock();
    ~TextBlock();
    /// A copy shapes itself when it is needed.
    TextBlock(const TextBlock& other);
    TextBlock& operator=(const TextBlock& other);

private:
    struct Shaped;
    std::unique_ptr<Shaped> shaped;
    float scale = 1;
};
