#include "engine/graphics/Boxes.h"

using glm::vec2;

namespace {
constexpr float clean = 2;     // `sharp` of an edge that is not blurred
constexpr float reach = 2.5f;  // a blur ends at so many standard deviations
}  // namespace

Packed Pack(Colour colour) {
    const auto part = [&](float value) { return Packed(std::clamp(value, 0.f, 1.f) * colour.a * 255 + 0.5f); };
    return part(colour.r) | part(colour.g) << 8 | part(colour.b) << 16 |
           Packed(std::clamp(colour.a, 0.f, 1.f) * 255 + 0.5f) << 24;
}

Colour ColourAt(const std::vector<Look::Stop>& stops, float at) {
    if (at <= stops.front().at) return stops.front().colour;
    for (size_t i = 1; i < stops.size(); i++) {
        const auto &a = stops[i - 1], &b = stops[i];
        if (at > b.at) continue;
        // As browsers do: each part is weighed by its alpha.
        const float part = (at - a.at) / std::max(b.at - a.at, 1e-6f), alpha = glm::mix(a.colour.a, b.colour.a, part);
        const auto mix = [&](float x, float y) {
            return alpha > 0 ? glm::mix(x * a.colour.a, y * b.colour.a, part) / alpha : 0;
        };
        return {mix(a.colour.r, b.colour.r), mix(a.colour.g, b.colour.g), mix(a.colour.b, b.colour.b), alpha};
    }
    return stops.back().colour;
}

vec2 LeavesAt(float part, vec2 half) {
    const float angle = part * 2 * float(M_PI);
    const vec2 way{std::sin(angle), std::cos(angle)};
    return way / std::max(std::abs(way.x) / half.x, std::abs(way.y) / half.y);
}

/// A rounded shape in a frame, clean or blurred, less a hole in it.
struct BoxPen::Layer {
    using Shape = Batches::BoxPoint::Shape;
    using Hole = Batches::BoxPoint::Hole;

    Shape shape;
    Hole hole{0, 0, 1e5f, clean};  // no hole: smaller than nothing
    float up = 0;                  // from the frame's middle

    /// A bell curve blurs corners rounder; what is narrower than the blur also fades.
    static Shape Blurred(vec2 half, float radius, float spread, float& faded) {
        const vec2 wide = glm::max(half, vec2(1.3f * spread));
        const auto within = [&](float length) { return std::erf(length / (spread * float(M_SQRT2))); };
        const float narrow = std::min(wide.x, wide.y);
        faded = std::min(1.f, within(half.x) * within(half.y) / std::max(0.5f, within(narrow)));
        return {wide, std::min(std::hypot(radius, 1.7f * spread), narrow), std::min(1 / (reach * spread), 1.f)};
    }
};

/// The part of a layer between two corners of an area in the frame; colours go round from the lower left corner.
void BoxPen::DrawLayer(const Layer& layer, vec2 low, vec2 high, const Packed (&colours)[4]) {
    if (!(low.x < high.x && low.y < high.y)) return;
    if ((colours[0] | colours[1] | colours[2] | colours[3]) == 0) return;  // a veil is clear in its middle
    const vec2 corners[] = {low, {high.x, low.y}, high, {low.x, high.y}};
    Batches::BoxPoint points[4];
    for (int i = 0; i < 4; i++)
        points[i] = {
            frame(corners[i]), {corners[i].x, corners[i].y - layer.up}, colours[i], layer.shape, layer.hole, {}};
    batches.Add(points);
}

/// Draws the part between two areas in the frame. The inner area is empty, and leaving it out saves time.
void BoxPen::DrawAround(const Layer& layer, vec2 low, vec2 high, vec2 innerLow, vec2 innerHigh, Packed colour) {
    const Packed colours[] = {colour, colour, colour, colour};
    if (innerHigh.x - innerLow.x < 16 || innerHigh.y - innerLow.y < 16) return DrawLayer(layer, low, high, colours);
    DrawLayer(layer, {low.x, innerHigh.y}, high, colours);
    DrawLayer(layer, low, {high.x, innerLow.y}, colours);
    DrawLayer(layer, {low.x, innerLow.y}, {innerLow.x, innerHigh.y}, colours);
    DrawLayer(layer, {innerHigh.x, innerLow.y}, {high.x, innerHigh.y}, colours);
}

/// A line along the upper or the lower edge, from `from` to `to`; at the corners it reaches further into the box.
void BoxPen::DrawAlong(const Layer& layer, float from, float to, float corner, Packed colour) {
    const Packed colours[] = {colour, colour, colour, colour};
    const float end = frame.half.x + 1, deep = from > 0 ? -corner : corner;
    const auto part = [&](float left, float right, float inner) {
        DrawLayer(layer, {left, std::min(inner, to)}, {right, std::max(inner, to)}, colours);
    };
    const float straight = frame.half.x - corner;
    if (straight < 8) return part(-end, end, from + deep);
    part(-end, -straight, from + deep);
    part(-straight, straight, from);
    part(straight, end, from + deep);
}

void BoxPen::DrawShadow(float radius, float down, float blur, float tuck, Colour colour) {
    const float spread = blur / 2;
    Layer layer{{frame.half, radius, clean}, {}, -down};
    if (spread > 0) {
        float faded;
        layer.shape = Layer::Blurred(frame.half, radius, spread, faded);
        colour.a *= faded;
    }
    layer.hole = {std::max(radius - tuck, 0.f), down, layer.shape.half.y - frame.half.y + tuck, clean};
    const vec2 wide = frame.half + reach * spread + 1.f, move{0, -down};
    const vec2 inner = frame.half - tuck - 0.3f * radius - 1.f;
    DrawAround(layer, move - wide, move + wide, -inner, inner, Pack(colour * tint));
}

void BoxPen::DrawInnerShadow(float radius, const Look::Shade& shade) {
    const vec2 half = frame.half;
    const float spread = shade.blur / 2 * frame.scale, down = shade.down * frame.scale;
    float faded;
    const Layer::Shape hole = Layer::Blurred(half, radius, spread, faded);
    const Layer layer{{half, radius, clean}, {hole.radius, -down, 0, hole.sharp}};
    const vec2 deep = half - reach * spread - 0.3f * hole.radius, move{0, -down};
    DrawAround(layer, -half - 1.f, half + 1.f, glm::max(move - deep, -half), glm::min(move + deep, half),
               Pack(shade.colour * tint));
}

static bool IsSeen(const Look::Shade& shade) { return shade.colour.a > 0 && (shade.blur > 0 || shade.down != 0); }

/// How far a box reaches, with its shadows. Their faint ends don't count: they may end up below a neighbour, which
/// saves draw calls.
Batches::Bounds BoxPen::BoundsOf(const Look& look) const {
    const vec2 half = frame.half;
    const float border = frame.Line(look.border.width), under = frame.Line(look.under.width);
    vec2 low = -half - border, high = half + border;
    low.y = std::min(low.y, -half.y - under);
    for (const Look::Shade* shade : {&look.shadow, &look.glow}) {
        if (!IsSeen(*shade)) continue;
        const vec2 wide = half + 0.75f * shade->blur * frame.scale, move{0, -shade->down * frame.scale};
        low = glm::min(low, move - wide);
        high = glm::max(high, move + wide);
    }
    return frame.Bounds(low, high);
}

void BoxPen::Draw(const Look& look) {
    if (!batches.Open(BoundsOf(look))) return;
    const float radius = frame.Radius(look);
    DrawOutside(look, radius);
    if (!look.fill.empty()) look.run == Look::Run::Heart ? DrawHeart(look, radius) : DrawFill(look, radius);
    DrawInside(look, radius);
}

void BoxPen::DrawOutside(const Look& look, float radius) {
    const vec2 half = frame.half;
    const float scale = frame.scale;
    // What lies around the box goes on below an opaque fill, so that no seam shows between them.
    const bool opaque = !look.fill.empty() && look.fill.front().colour.a > 0.5f && look.fill.back().colour.a > 0.5f;
    const float tuck = opaque ? 0.75f : 0;
    for (const Look::Shade* shade : {&look.glow, &look.shadow})
        if (IsSeen(*shade)) DrawShadow(radius, shade->down * scale, shade->blur * scale, tuck, shade->colour);
    if (const float under = frame.Line(look.under.width); under > 0) {
        const Layer layer{{half, radius, clean}, {radius, under, 0, clean}, -under};
        DrawAlong(layer, -half.y + tuck, -half.y - under - 1, radius, Pack(look.under.colour * tint));
    }
    if (const float border = frame.Line(look.border.width); border > 0) {
        const Layer layer{{half + border, radius > 0 ? radius + border : 0, clean},
                          {std::max(radius - tuck, 0.f), 0, border + tuck, clean}};
        const vec2 outer = half + border + 1.f, inner = half - tuck - 0.3f * radius - 1.f;
        DrawAround(layer, -outer, outer, -inner, inner, Pack(look.border.colour * tint));
    }
}

void BoxPen::DrawInside(const Look& look, float radius) {
    const vec2 half = frame.half;
    if (look.inner.colour.a > 0 && look.inner.blur > 0) DrawInnerShadow(radius, look.inner);
    if (const float light = frame.Line(look.light.width); light > 0)
        DrawAlong({{half, radius, clean}, {radius, -light, 0, clean}}, half.y - light, half.y + 1, radius,
                  Pack(look.light.colour * tint));
    if (const float lip = frame.Line(look.lip.width); lip > 0)
        DrawAlong({{half, radius, clean}, {radius, lip, 0, clean}}, -half.y + lip, -half.y - 1, radius,
                  Pack(look.lip.colour * tint));
    if (const float line = frame.Line(look.frame.width); line > 0) {
        const Layer layer{{half, radius, clean}, {std::max(radius - line, 0.f), 0, line, clean}};
        const vec2 inner = half - line - 0.3f * std::max(radius - line, 0.f) - 1.f;
        DrawAround(layer, -half - 1.f, half + 1.f, -inner, inner, Pack(look.frame.colour * tint));
    }
}

void BoxPen::DrawPlain(Colour colour, float radius) {
    const Packed packed = Pack(colour * tint), colours[] = {packed, packed, packed, packed};
    if (batches.Open(frame.Bounds(-frame.half, frame.half)))
        DrawLayer({{frame.half, radius, clean}}, -frame.half - 1.f, frame.half + 1.f, colours);
}

/// Marks a part of the box as hiding what lies behind it, except for round corners and a slant.
void BoxPen::Hide(vec2 low, vec2 high, float radius) {
    const vec2 whole = frame.half - vec2(0.3f * radius + std::abs(frame.up.x) * frame.half.y, 0.3f * radius);
    if (frame.upright) batches.Hide({frame.middle + glm::max(low, -whole), frame.middle + glm::min(high, whole)});
}

/// Draws colours that run down or across, as a strip between each two of them.
void BoxPen::DrawFill(const Look& look, float radius) {
    const Layer layer{{frame.half, radius, clean}};
    const bool across = look.run == Look::Run::Across;
    const int axis = across ? 0 : 1;
    const float way = across && !rightToLeft ? 1 : -1;                           // along the axis; down is against it
    const float fringe = !frame.upright || (across && frame.up.x != 0) ? 1 : 0;  // where edges don't lie on pixels
    float from = 0;
    for (size_t i = 0; i <= look.fill.size(); i++) {
        const float to = i < look.fill.size() ? std::min(look.fill[i].at, 1.f) : 1;
        if (to <= from) continue;
        const Colour first = ColourAt(look.fill, from), last = ColourAt(look.fill, to - 1e-5f);
        if (first.a > 0 || last.a > 0) {
            const Packed a = Pack(first * tint), b = Pack(last * tint);
            vec2 low = -frame.half - 1.f, high = frame.half + 1.f;
            const float length = 2 * frame.half[axis], start = -way * frame.half[axis];
            float begin = start + way * from * length, end = start + way * to * length;
            if (from == 0) begin -= way * fringe;
            if (to == 1) end += way * fringe;
            low[axis] = std::min(begin, end);
            high[axis] = std::max(begin, end);
            if ((a & b) >> 24 == 255) Hide(low, high, radius);
            const Packed lower = way > 0 ? a : b, upper = way > 0 ? b : a;
            if (across)
                DrawLayer(layer, low, high, {lower, upper, upper, lower});
            else
                DrawLayer(layer, low, high, {lower, lower, upper, upper});
        }
        from = to;
    }
}

void BoxPen::DrawHeart(const Look& look, float radius) {
    const vec2 size = frame.half * 2.f, heart = vec2(look.heartX - 0.5f, 0.5f - look.heartY) * size;
    vec2 end = vec2(look.heartWidth, look.heartHeight) * frame.scale;
    if (end.x <= 0) end = vec2(glm::length(frame.half + glm::abs(heart)));

    // There are always four colours: the first one begins at the heart, and the last one goes on to the edges.
    Batches::HeartPoint point{};
    point.shape = {frame.half, radius};
    const auto& stops = look.fill;
    int count = stops.front().at > 0 ? 1 : 0;
    point.colours[0] = Pack(stops.front().colour * tint);
    for (size_t i = 0; i < stops.size() && count < 4; i++, count++) {
        point.colours[count] = Pack(stops[i].colour * tint);
        if (count > 0) point.at[count - 1] = stops[i].at;
    }
    for (; count < 4; count++) {
        point.colours[count] = point.colours[count - 1];
        point.at[count - 1] = (count > 1 ? point.at[count - 2] : 0) + 1;
    }
    const auto& [a, b, c, d] = point.colours;
    if ((a & b & c & d) >> 24 == 255) Hide(-frame.half, frame.half, radius);
    const vec2 high = frame.half + 1.f, corners[] = {-high, {high.x, -high.y}, high, {-high.x, high.y}};
    Batches::HeartPoint points[4];
    for (int i = 0; i < 4; i++) {
        points[i] = point;
        points[i].place = frame(corners[i]);
        points[i].from = corners[i];
        points[i].heart = (corners[i] - heart) / end;
    }
    batches.Add(points);
}

/// A part of a ring with round ends, clockwise from the top.
void BoxPen::DrawRing(const Look& look, float part) {
    const float half = std::min(frame.half.x, frame.half.y), width = look.ring / 100 * half * 2;
    frame.half = vec2(half);
    if (look.fill.empty() || !batches.Open(frame.Bounds(-frame.half, frame.half))) return;
    part = std::min(part, 1.f);
    const Packed colour = Pack(look.fill.front().colour * tint), colours[] = {colour, colour, colour, colour};

    const Layer ring{{frame.half, half, clean}, {half - width, 0, width, clean}};
    const auto point = [&](vec2 at) { return Batches::BoxPoint{frame(at), at, colour, ring.shape, ring.hole, {}}; };
    EachWedge(part, frame.half + 1.f, [&](vec2 a, vec2 b) {
        batches.Add({point({0, 0}), point(a), point(b), point(b)});
    });
    if (part == 1) return;
    const Layer cap{{vec2(width / 2), width / 2, clean}};
    const float beyond = width / 2 + 1;
    for (float at : {0.f, part}) {
        const float angle = at * 2 * float(M_PI), sine = std::sin(angle), cosine = std::cos(angle);
        BoxFrame end = frame;
        end.middle = frame(vec2(sine, cosine) * (half - width / 2));
        end.across = frame.across * cosine - frame.up * sine;
        end.up = frame.across * sine + frame.up * cosine;
        BoxPen(batches, end, tint, rightToLeft)
            .DrawLayer(cap, {at > 0 ? 0 : -beyond, -beyond}, {at > 0 ? beyond : 0, beyond}, colours);
    }
}
