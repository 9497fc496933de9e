/// Draws the boxes of the kit part by part: fill, border, lines and shadows, each no larger than what is seen of it.
/// The Painter uses it.
#pragma once

#include "engine/graphics/Batches.h"
#include "engine/graphics/Look.h"

/// A box on the canvas: its middle, and where its own axes go there. Lengths within are pixels.
struct BoxFrame {
    glm::vec2 middle{0}, across{1, 0}, up{0, 1}, half{0};
    float scale = 1;       // pixels a unit
    bool upright = false;  // its edges lie on whole pixels

    glm::vec2 operator()(glm::vec2 from) const { return middle + across * from.x + up * from.y; }
    /// Lines stay crisp: at least one pixel wide, and whole pixels.
    float Line(float units) const {
        return units <= 0 ? 0 : upright ? std::max(1.f, std::round(units * scale)) : units * scale;
    }
    float Radius(const Look& look) const {
        const float most = std::min(half.x, half.y);
        return look.round ? most : std::min(look.radius * scale, most);
    }
    /// The bounds of an area in the box, with the pixel that a clean edge needs.
    Batches::Bounds Bounds(glm::vec2 low, glm::vec2 high) const {
        const glm::vec2 at = (*this)((low + high) / 2.f), wide = (high - low) / 2.f + 1.f;
        const glm::vec2 reach = glm::abs(across) * wide.x + glm::abs(up) * wide.y;
        return {at - reach, at + reach};
    }
};

class BoxPen {
public:
    BoxPen(Batches& batches, const BoxFrame& frame, Colour tint, bool rightToLeft)
        : batches(batches), frame(frame), tint(tint), rightToLeft(rightToLeft) {}

    void Draw(const Look& look);
    void DrawRing(const Look& look, float part);
    void DrawPlain(Colour colour, float radius = 0);

private:
    void Hide(glm::vec2 low, glm::vec2 high, float radius);
    struct Layer;
    void DrawLayer(const Layer& layer, glm::vec2 low, glm::vec2 high, const Packed (&colours)[4]);
    void DrawAround(const Layer& layer, glm::vec2 low, glm::vec2 high, glm::vec2 innerLow, glm::vec2 innerHigh,
                    Packed colour);
    void DrawAlong(const Layer& layer, float from, float to, float corner, Packed colour);
    void DrawShadow(float radius, float down, float blur, float tuck, Colour colour);
    void DrawInnerShadow(float radius, const Look::Shade& shade);

    Batches::Bounds BoundsOf(const Look& look) const;
    void DrawOutside(const Look& look, float radius);
    void DrawFill(const Look& look, float radius);
    void DrawHeart(const Look& look, float radius);
    void DrawInside(const Look& look, float radius);

    Batches& batches;
    BoxFrame frame;
    Colour tint;
    bool rightToLeft;
};

Packed Pack(Colour colour);
/// The colour at a place between stops.
Colour ColourAt(const std::vector<Look::Stop>& stops, float at);
/// Where a ray from the middle of a box leaves it after a part of a whole turn, clockwise from the top.
glm::vec2 LeavesAt(float part, glm::vec2 half);
/// The wedges of a round gauge, up to an eighth of a turn each: calls back with the two points on the box's edge.
template <class Draw>
void EachWedge(float part, glm::vec2 half, Draw&& draw) {
    for (float from = 0, to; from < part; from = to) {
        to = std::min(part, std::floor(from * 8 + 1.001f) / 8);
        draw(LeavesAt(from, half), LeavesAt(to, half));
    }
}
