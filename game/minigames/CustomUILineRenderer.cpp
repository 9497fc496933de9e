/*
 * Turns points into a smooth curve, cuts a line into dashes and paints them. Curve and Dashes are
 * independent steps: SetPoints only cuts, so whoever wants a rounded line passes it the result of
 * Curve. Draw shifts the stored dashes into the area.
 */
#include "game/minigames/CustomUILineRenderer.h"

void CustomUILineRenderer::Draw(Painter& painter, const Rect& area) {
    const glm::vec2 origin(area.x + area.width / 2, area.y);
    for (const auto& [from, to] : dashes) {
        const glm::vec2 dash[] = {origin + from, origin + to};
        painter.DrawLine(dash, thickness, color);
    }
}

std::vector<CustomUILineRenderer::Dash> CustomUILineRenderer::Dashes(std::span<const glm::vec2> line,
                                                                     float segmentLength, float gapLength) {
    std::vector<Dash> dashes;
    const float period = segmentLength + gapLength;
    if (line.size() < 2 || segmentLength <= 0 || gapLength < 0) return dashes;
    glm::vec2 at = line.front();
    float walked = 0;
    for (const glm::vec2 end : line.subspan(1)) {
        float left = glm::distance(at, end);
        // With 8 and 21 the period is 29. A straight line of 100 gives dashes from 0 to 29 and
        // from 50 to 79; a rest no longer than a period gets none.
        while (left + walked > period) {
            const glm::vec2 way = end - at, dashEnd = at + way * std::clamp((period - walked) / left, 0.f, 1.f);
            // Only the part on the present stretch is drawn: after 20 units walked on earlier
            // stretches, the dash is 9 long.
            dashes.push_back({at, dashEnd});
            at = dashEnd + way / left * gapLength;
            left = glm::distance(at, end);
            walked = 0;
        }
        walked += left;
        at = end;
    }
    return dashes;
}

glm::vec2 CustomUILineRenderer::CatmullRom(glm::vec2 p0, glm::vec2 p1, glm::vec2 p2, glm::vec2 p3, float t) {
    return 0.5f * (2.f * p1 + (p2 - p0) * t + (2.f * p0 - 5.f * p1 + 4.f * p2 - p3) * t * t +
                   (3.f * p1 - p0 - 3.f * p2 + p3) * t * t * t);
}

std::vector<glm::vec2> CustomUILineRenderer::Curve(std::span<const glm::vec2> places) {
    constexpr float step = 0.05f;
    std::vector<glm::vec2> curve;
    if (places.size() < 2) return curve;
    const size_t last = places.size() - 1;
    // The end places stand in for their missing neighbours. The inner loop stops before t = 1,
    // which would repeat the next stretch's first point, so the last place is added by hand.
    for (size_t i = 0; i < last; i++)
        for (float t = 0; t < 1; t += step)
            curve.push_back(
                CatmullRom(places[i ? i - 1 : 0], places[i], places[i + 1], places[std::min(i + 2, last)], t));
    curve.push_back(places[last]);
    return curve;
}
