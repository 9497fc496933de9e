/// A dashed line through points, counted from the middle of its lower edge.
#pragma once

#include "engine/canvas/Element.h"

class CustomUILineRenderer : public Element {
public:
    void SetPoints(std::span<const glm::vec2> line) { dashes = Dashes(line, segmentLength, gapLength); }
    void Draw(Painter& painter, const Rect& area) override;

    /// The dashes of a line. Each ends where the way since the last one's beginning reaches a dash and a gap; the gap
    /// follows in the same direction.
    using Dash = std::array<glm::vec2, 2>;
    static std::vector<Dash> Dashes(std::span<const glm::vec2> line, float segmentLength, float gapLength);
    /// A point of the curve from p1 to p2 that passes smoothly through all four.
    static glm::vec2 CatmullRom(glm::vec2 p0, glm::vec2 p1, glm::vec2 p2, glm::vec2 p3, float t);
    /// Leads through all these places.
    static std::vector<glm::vec2> Curve(std::span<const glm::vec2> places);

private:
    std::vector<Dash> dashes;
    float segmentLength = 8, gapLength = 21, thickness = 16;
    Colour color;

    NAMES(CustomUILineRenderer, segmentLength, gapLength, thickness, color)
};
