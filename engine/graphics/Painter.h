/// Draws a canvas: rounded boxes, pictures and text, one over the other in the order of the calls, in few draw calls. A
/// canvas point is a pixel, y goes up from the lower left corner. A frame like the last one allocates no memory.
#pragma once

#include <glm/mat3x2.hpp>

#include "engine/graphics/Glyphs.h"
#include "engine/graphics/Look.h"
#include "engine/graphics/Mesh.h"
#include "engine/graphics/Pictures.h"
#include "engine/graphics/Shader.h"

struct Rect {
    float x = 0, y = 0, width = 0, height = 0;  // from the lower left corner

    friend bool operator==(const Rect&, const Rect&) = default;
};

/// How a picture is shown in its rectangle.
struct PictureLook {
    enum Fit : uint8_t { Whole, Cover, Stretch };
    enum Filling : uint8_t { FromLeft, FromRight, Round };  // Round: clockwise from the top

    Fit fit = Whole;
    float alignX = 0.5f, alignY = 0.5f;  // in a rectangle of another shape: 0 left and bottom, 1 right and top
    bool mirrored = false;
    Filling filling = FromLeft;
    float part = 1;  // how much of it is shown
};

struct BoxFrame;

class Painter {
public:
    /// Without `pictures`, boxes carry no marks.
    explicit Painter(Pictures* pictures = nullptr);
    ~Painter();

    /// Begins a canvas on the current target, which is so many pixels large.
    void Begin(int width, int height);
    /// Arabic mirrors what runs across a box: gradients, leaning, marks, gauges.
    void SetRightToLeft(bool on) { rightToLeft = on; }

    // ---- Where and how, for what is drawn next
    /// The matrix that leads from the units of what is drawn to pixels of the canvas: scale, turn, skew and place.
    void SetPlace(const glm::mat3x2& toPixels);
    /// A group's alpha, or a tint of all it holds.
    void SetTint(Colour colour) { tint = colour; }
    /// Until `EndClip`, nothing is seen outside the rectangle. A clip within another cuts further. `fading`: the
    /// lengths over which the content fades out at the lower and the upper end.
    void BeginClip(const Rect& area, float radius = 0, glm::vec2 fading = {});
    void EndClip();
    /// Everything drawn until `UseMask` is not seen but makes a shape. Everything drawn from there until `EndMask` is
    /// seen only inside the shape or, if `inverted`, only outside.
    void BeginMask();
    void UseMask(bool inverted = false);
    void EndMask();

    // ---- What
    /// `part` shows the beginning of a gauge, or of a ring when the look is one.
    void DrawBox(const Look& look, const Rect& area, float part = 1);
    void DrawFill(Colour colour, const Rect& area);
    void DrawPicture(const Picture& picture, const Rect& area, const PictureLook& look = {});
    /// `origin` is where the text begins; a pixel of the sheet is so many units large.
    void DrawText(GlyphSheet& sheet, std::span<const GlyphQuad> quads, glm::vec2 origin, float unitsPerPixel,
                  const GlyphLook& look = {});
    /// Draws a line with round corners and ends.
    void DrawLine(std::span<const glm::vec2> points, float width, Colour colour);

    /// Draws what has changed since the last canvas into a picture of its own, which `End` then shows. To be called
    /// before anything else is drawn on the screen.
    void Keep();
    /// How many rows of pixels, from the lowest one up, hide everything behind the canvas.
    int Hidden() const;
    /// Further parts that hide everything behind the canvas, each by its lower left and upper right corner.
    const std::vector<glm::vec4>& Covered() const;
    /// Ends the canvas: only now everything is really drawn.
    void End();
    /// Of the last canvas.
    int DrawCalls() const { return drawCalls; }

private:
    struct Sheet {
        const GlyphSheet* glyphs;
        std::unique_ptr<Texture> texture;
    };
    BoxFrame FrameOf(const Rect& area, float lean = 0) const;
    void DrawMark(const Look& look, const Rect& area);
    const Texture& TextureOf(GlyphSheet& sheet);

    Pictures* pictures;
    std::unique_ptr<class Batches> batches;
    std::unique_ptr<class SoftGlyphs> softGlyphs;
    std::vector<Sheet> sheets;
    glm::mat3x2 place{1};
    Colour tint{};
    bool rightToLeft = false;
    int drawCalls = 0;
};
