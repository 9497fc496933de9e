/// What screens are made of. Each element of a screen's file is an object with one of these; names in the file fill
/// fields such as `Ref<Text> txtCure` of the screen's class.
#pragma once

#include <glm/mat3x2.hpp>

#include "engine/core/Object.h"
#include "engine/graphics/Painter.h"
#include "engine/layout/LayoutTree.h"

class Canvas;
struct Style;

/// A box of the layout. Sizes are canvas units; places on the screen are pixels from its lower left corner.
class Element : public Component {
public:
    // ---- Look
    /// A look of the kit; an empty name takes it away.
    void SetLook(std::string_view name);
    /// Fades everything inside as well.
    void SetAlpha(float to) { node.alpha = to; }
    float Alpha() const { return node.alpha; }
    /// Tints pictures and boxes, colours texts.
    virtual void SetColour(Colour to) { tint = to; }
    virtual Colour GetColour() const { return tint; }

    // ---- Rectangle
    glm::vec2 Size() const { return {node.width, node.height}; }
    /// Replaces the width that the file gives; the screen then arranges itself again.
    void SetWidth(float to);
    void SetHeight(float to);
    /// The corners' places on the screen: lower left, lower right, upper right, upper left.
    std::array<glm::vec2, 4> Corners() const;
    glm::vec2 Middle() const;
    bool Covers(glm::vec2 pixel, float leastSize = 0) const;

    /// A place outside the arrangement: between the points `low` and `high` of the parent's rectangle (0 to 1, y up),
    /// moved by `position` and enlarged by `size`, both in units.
    struct Anchors {
        glm::vec2 low{0.5f}, high{0.5f}, pivot{0.5f}, position{0}, size{0};
    };
    void SetAnchors(const Anchors& to);

    /// To be called when something has changed on which the arrangement depends.
    void Changed();
    /// Draws the element alone; its children are drawn after it. The rectangle is in the element's own units.
    virtual void Draw(Painter& painter, const Rect& area);
    /// Is called before the frame is drawn, with the pixels that a unit has for this element, and for its canvas.
    virtual void Prepare(float /*pixels*/, float /*usual*/) {}

    LayoutNode node;
    glm::mat3x2 toPixels{1};  // as it was last drawn
    Ref<Canvas> canvas;
    Ref<Component> self;  // the screen's class that begins here
    Colour tint;

    NAMES(Element, tint, SetAlpha)

protected:
    friend class Canvas;
    friend class Control;
    glm::vec2 Pivot() const;  // in parts, from left and top
    /// The direction in which its content moves when it is scrolled on: up, or against the reading direction.
    glm::ivec2 ScrollWay() const;
    Rect Area() const;
    std::optional<Anchors> anchors;
    const Look* held = nullptr;  // takes the look's place while a finger is on it
    float sunk = 0;              // how far the finger has pressed it in, 0 to 1
    float scrolled = 0;          // how far its content has moved
};

class Text : public Element {
public:
    virtual void Set(std::string text);
    const std::string& Get() const { return node.text.text; }
    void SetColour(Colour to) override { colour = to; }
    Colour GetColour() const override;
    void SetStyle(std::string_view name);
    void SetSize(float units);

    void Draw(Painter& painter, const Rect& area) override;
    void Prepare(float pixels, float usual) override;

    NAMES(Text)

private:
    std::optional<Colour> colour;
    std::vector<GlyphQuad> quads;
    GlyphLook look;
    struct Listed {  // what the quads were made for
        std::string text;
        float width = 0, height = 0, pixels = 0, size = 0;
        size_t lines = 0;
        int sheet = -1, version = -1;
        TextBlock::Side side = TextBlock::Side::Left;
        Colour colour;
    } listed;
    float lastPixels = 0;
};

class Image : public Element {
public:
    /// An icon, a drawing or a look of the kit, or a large picture by its path under assets/. An empty name shows
    /// nothing.
    void SetPicture(std::string_view name);
    /// Shows what a camera draws, or a picture made by code. The picture must live as long as it is shown.
    void SetPicture(const Picture* picture);
    const std::string& PictureName() const { return node.picture; }
    /// How much of the picture is shown, 0 to 1, if it is one that fills.
    void SetPart(float to) { node.part = std::clamp(to, 0.f, 1.f); }
    float Part() const { return node.part; }

    void Draw(Painter& painter, const Rect& area) override;

    NAMES(Image)

private:
    const Picture* Find();
    std::string found;  // the name that `picture` stands for
    const Picture* picture = nullptr;
};
