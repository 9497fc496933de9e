#include "engine/graphics/Painter.h"

#include "engine/graphics/Boxes.h"
#include "engine/graphics/SoftGlyphs.h"

using glm::mat3x2;
using glm::vec2;
using glm::vec3;

namespace {
constexpr Colour iconShade{2 / 255.f, 5 / 255.f, 18 / 255.f, 0.45f};
constexpr float iconShadeDown = 5;  // units

bool IsUpright(const mat3x2& place) { return place[0].y == 0 && place[1].x == 0 && place[0].x > 0 && place[1].y > 0; }
float ScaleOf(const mat3x2& place) { return std::sqrt(std::abs(place[0].x * place[1].y - place[0].y * place[1].x)); }
}  // namespace

Material::Material(std::string_view text, const std::string& file, int line)
    : shader(std::make_shared<Shader>(Batches::PictureShader(text, file, line))) {}

void Material::Set(std::string_view uniform, glm::vec4 value) {
    for (auto& [name, old] : values)
        if (name == uniform) {
            old = value;
            return;
        }
    values.emplace_back(uniform, value);
}

Painter::Painter(Pictures* pictures)
    : pictures(pictures),
      batches(std::make_unique<Batches>()),
      softGlyphs(std::make_unique<SoftGlyphs>()),
      white(1, 1, Texture::Form::Colour, "\xff\xff\xff\xff", {}) {}

Painter::~Painter() = default;

void Painter::Begin(int width, int height) {
    batches->Begin(width, height);
    place = mat3x2(1);
    tint = {};
}

void Painter::End() { drawCalls = batches->End(); }

void Painter::SetPlace(const mat3x2& toPixels) { place = toPixels; }

BoxFrame Painter::FrameOf(const Rect& area, float lean) const {
    BoxFrame frame;
    frame.scale = ScaleOf(place);
    frame.upright = IsUpright(place);
    vec2 low = place * vec3(area.x, area.y, 1), high = place * vec3(area.x + area.width, area.y + area.height, 1);
    if (frame.upright) {
        low = glm::round(low);
        high = glm::max(glm::round(high), low + 1.f);
        frame.half = (high - low) / 2.f;
    } else {
        frame.across = place[0] / frame.scale;
        frame.up = place[1] / frame.scale;
        frame.half = vec2(area.width, area.height) / 2.f * frame.scale;
    }
    frame.middle = (low + high) / 2.f;
    if (lean != 0) frame.up += frame.across * std::tan(glm::radians(rightToLeft ? -lean : lean));
    return frame;
}

void Painter::DrawBox(const Look& look, const Rect& area, float part) {
    if (part <= 0 || area.width <= 0 || area.height <= 0 || ScaleOf(place) < 1e-3f) return;
    if (look.ring > 0) return BoxPen(*batches, FrameOf(area), tint, rightToLeft).DrawRing(look, part);
    Rect shown = area;
    if (part < 1) {
        shown.width = std::max(part * area.width, std::min(area.width, area.height));
        if (rightToLeft) shown.x += area.width - shown.width;
    }
    BoxPen(*batches, FrameOf(shown, look.lean), tint, rightToLeft).Draw(look);
    if (!look.mark.empty()) DrawMark(look, shown);
}

void Painter::DrawFill(Colour colour, const Rect& area) {
    if (area.width <= 0 || area.height <= 0 || ScaleOf(place) < 1e-3f) return;
    BoxPen(*batches, FrameOf(area), tint, rightToLeft).DrawPlain(colour);
}

void Painter::DrawMark(const Look& look, const Rect& area) {
    const Picture* mark = pictures ? pictures->Find(look.mark) : nullptr;
    if (!mark) return;
    const float width = area.height * mark->width / mark->height;
    PictureLook how;
    how.mirrored = rightToLeft;
    BeginClip(area, look.round ? INFINITY : look.radius);
    DrawPicture(*mark, {rightToLeft ? area.x : area.x + area.width - width, area.y, width, area.height}, how);
    EndClip();
}

void Painter::BeginClip(const Rect& area, float radius) {
    const BoxFrame frame = FrameOf(area);
    const glm::mat2 back = glm::inverse(glm::mat2(frame.across, frame.up));
    const vec2 reach = glm::abs(frame.across) * frame.half.x + glm::abs(frame.up) * frame.half.y;
    const bool straight = frame.upright && radius <= 0;
    batches->BeginClip(
        {frame.middle - reach, frame.middle + reach}, mat3x2(back[0], back[1], -(back * frame.middle)),
        {straight ? vec2(0) : frame.half, std::min(radius * frame.scale, std::min(frame.half.x, frame.half.y))});
}

void Painter::EndClip() { batches->EndClip(); }
void Painter::BeginMask() { batches->BeginMask(); }
void Painter::UseMask(bool inverted) { batches->UseMask(inverted); }
void Painter::EndMask() { batches->EndMask(); }

void Painter::DrawPicture(const Picture& picture, const Rect& area, const PictureLook& look) {
    if (!picture.texture || look.part <= 0 || area.width <= 0 || area.height <= 0 || picture.width <= 0) return;
    if (pictures && !picture.finer.empty() &&
        std::min(area.width, area.height) * ScaleOf(place) > 1.25f * picture.width)
        if (const Picture* finer = pictures->Load(picture.finer)) {
            Picture large = picture;
            large.texture = finer->texture;
            large.left = large.top = 0;
            large.right = large.bottom = 1;
            large.finer = {};
            return DrawPicture(large, area, look);
        }

    // Where it lies, and which part of it: from 0 to 1, y up like the canvas.
    vec2 low{area.x, area.y}, size{area.width, area.height}, from{0}, to{1};
    if (look.fit != PictureLook::Stretch && look.edge <= 0) {
        const vec2 natural{picture.width, picture.height}, scales = size / natural, align{look.alignX, look.alignY};
        if (look.fit == PictureLook::Whole) {
            const vec2 fitted = natural * std::min(scales.x, scales.y);
            low += (size - fitted) * align;
            size = fitted;
        } else {
            const vec2 seen = scales / std::max(scales.x, scales.y);
            from = (vec2(1) - seen) * align;
            to = from + seen;
        }
    }
    const bool round = look.filling == PictureLook::Round && look.part < 1;
    if (!round && look.part < 1) {
        const int axis = look.filling >= PictureLook::FromBottom;
        const float kept = size[axis] * look.part, seen = (to[axis] - from[axis]) * look.part;
        if (look.filling == PictureLook::FromLeft || look.filling == PictureLook::FromBottom)
            to[axis] = from[axis] + seen;
        else
            from[axis] = to[axis] - seen, low[axis] += size[axis] - kept;
        size[axis] = kept;
    }

    const vec2 middle = place * vec3(low + size / 2.f, 1), across = place[0] * size.x, up = place[1] * size.y;
    const vec2 reach = (glm::abs(across) + glm::abs(up)) / 2.f;
    Batches::Paint paint{picture.texture, nullptr, {}};
    const bool shaded = picture.shade && look.shade && look.part >= 1 && look.fit == PictureLook::Whole;
    const float margin = shaded ? Picture::shadeMargin * std::max(size.x, size.y) + iconShadeDown : 0;
    const Batches::Bounds bounds{middle - reach - margin * ScaleOf(place), middle + reach + margin * ScaleOf(place)};
    if (!batches->Open(bounds)) return;

    const auto add = [&](const Picture& shown, Packed colour, vec2 low, vec2 size, vec2 from, vec2 to,
                         std::span<const vec2> corners) {
        Batches::PicturePoint points[4];
        for (int i = 0; i < 4; i++) {
            vec2 at = glm::mix(from, to, corners[i]);
            if (look.mirrored) at.x = 1 - at.x;
            points[i] = {place * vec3(low + size * corners[i], 1),
                         {glm::mix(shown.left, shown.right, at.x), glm::mix(shown.bottom, shown.top, at.y)},
                         colour,
                         {}};
        }
        batches->Add(points, paint);
    };
    static constexpr vec2 whole[] = {{0, 0}, {1, 0}, {1, 1}, {0, 1}};
    if (shaded) {
        const vec2 wider = size * Picture::shadeMargin;
        paint.texture = picture.shade->texture;
        add(*picture.shade, Pack(iconShade * Colour{1, 1, 1, tint.a * look.tint.a}),
            low - wider - vec2(0, iconShadeDown), size + wider * 2.f, vec2(0), vec2(1), whole);
        if (picture.texture != picture.shade->texture) {  // a large icon has a file of its own, its shadow hasn't
            batches->Open(bounds);                        // and the icon lies over it
            paint.texture = picture.texture;
        }
    }
    if (look.material) {
        paint.shader = look.material->shader.get();
        paint.values = look.material->values;
    }
    const Packed colour = Pack(look.tint * tint);
    if (look.edge > 0) {
        const vec2 edge = glm::min(vec2(look.edge), size / 2.f), part = look.edge / vec2(picture.width, picture.height);
        const float places[2][4] = {{0, edge.x, size.x - edge.x, size.x}, {0, edge.y, size.y - edge.y, size.y}};
        const float parts[2][4] = {{0, part.x, 1 - part.x, 1}, {0, part.y, 1 - part.y, 1}};
        for (int x = 0; x < 3; x++)
            for (int y = 0; y < 3; y++) {
                const vec2 at{places[0][x], places[1][y]}, end{places[0][x + 1], places[1][y + 1]};
                if (at.x < end.x && at.y < end.y)
                    add(picture, colour, low + at, end - at, {parts[0][x], parts[1][y]},
                        {parts[0][x + 1], parts[1][y + 1]}, whole);
            }
    } else if (round) {
        for (float begin = 0; begin < look.part;) {
            const float end = std::min(look.part, std::floor(begin * 8 + 1.001f) / 8);
            const vec2 half(0.5f), a = LeavesAt(begin, half) + half, b = LeavesAt(end, half) + half;
            const vec2 corners[] = {half, a, b, b};
            add(picture, colour, low, size, from, to, corners);
            begin = end;
        }
    } else {
        add(picture, colour, low, size, from, to, whole);
    }
}

const Texture& Painter::TextureOf(GlyphSheet& glyphs) {
    auto known =
        std::find_if(sheets.begin(), sheets.end(), [&](const Sheet& sheet) { return sheet.glyphs == &glyphs; });
    if (known == sheets.end()) known = sheets.insert(known, {&glyphs, nullptr});
    std::unique_ptr<Texture>& texture = known->texture;
    if (!texture || texture->Width() != glyphs.width || texture->Height() != glyphs.height) {
        texture = std::make_unique<Texture>(glyphs.width, glyphs.height, Texture::Form::Cover, glyphs.pixels.data(),
                                            Texture::Options());
    } else if (const GlyphSheet::Area area = glyphs.changed; !area.Empty()) {
        texture->Write(area.left, area.top, area.right - area.left, area.bottom - area.top,
                       &glyphs.pixels[size_t(area.top) * glyphs.width + area.left], glyphs.width);
    }
    glyphs.changed = {};
    return *texture;
}

void Painter::DrawText(GlyphSheet& sheet, std::span<const GlyphQuad> quads, vec2 origin, float unitsPerPixel,
                       const GlyphLook& look) {
    if (quads.empty()) return;
    vec2 begin = place * vec3(origin, 1), across = place[0] * unitsPerPixel, up = place[1] * unitsPerPixel;
    if (IsUpright(place) && std::abs(across.x - 1) < 0.01f && std::abs(up.y - 1) < 0.01f) {
        begin = glm::round(begin);
        across = {1, 0};
        up = {0, 1};
    }

    // In pixels of the sheet from here on.
    const float outline = look.outlineColour.a > 0 ? look.outline / unitsPerPixel : 0;
    const float hard = look.hardColour.a > 0 ? look.hardDown / unitsPerPixel : 0;
    const float soft = look.softColour.a > 0 ? look.softBlur / 2 / unitsPerPixel : 0;
    vec2 low(INFINITY), high(-INFINITY);
    for (const GlyphQuad& quad : quads) {
        low = glm::min(low, vec2(quad.x, quad.y));
        high = glm::max(high, vec2(quad.x + quad.width, quad.y + quad.height));
    }
    const float beyond = std::max({outline, hard, 4 * soft, 1.f});
    const vec2 middle = begin + across * (low.x + high.x) / 2.f + up * (low.y + high.y) / 2.f;
    const vec2 half = (high - low) / 2.f + beyond, reach = glm::abs(across) * half.x + glm::abs(up) * half.y;
    if (!batches->Open({middle - reach, middle + reach})) return;

    Batches::Paint paint;
    vec2 texel;
    const auto take = [&](GlyphSheet& from) {
        paint.texture = &TextureOf(from);
        texel = 1.f / vec2(from.width, from.height);
    };
    const auto add = [&](vec2 low, vec2 high, vec2 uvLow, vec2 uvHigh, Packed lower, Packed upper) {
        const auto at = [&](float x, float y) { return begin + across * x + up * y; };
        uvLow *= texel;
        uvHigh *= texel;
        batches->Add({{at(low.x, low.y), uvLow, lower, {}},
                      {at(high.x, low.y), {uvHigh.x, uvLow.y}, lower, {}},
                      {at(high.x, high.y), uvHigh, upper, {}},
                      {at(low.x, high.y), {uvLow.x, uvHigh.y}, upper, {}}},
                     paint);
    };
    const auto addGlyph = [&](const GlyphQuad& quad, vec2 moved, Packed colour) {
        const vec2 at = vec2(quad.x, quad.y) + moved, size{quad.width, quad.height};
        add(at, at + size, {quad.left, quad.top + quad.height}, {quad.left + quad.width, quad.top}, colour, colour);
    };

    if (soft > 0) {
        const Packed colour = Pack(look.softColour * tint);
        for (const GlyphQuad& quad : quads) softGlyphs->Find(sheet, quad, soft);
        take(softGlyphs->sheet);
        for (const GlyphQuad& quad : quads) {
            const SoftGlyphs::Copy& copy = softGlyphs->Find(sheet, quad, soft);
            const vec2 size = vec2(copy.width, copy.height) * float(copy.shrunk);
            const vec2 at(quad.x - copy.margin, quad.y + quad.height + copy.margin - size.y);
            add(at, at + size, {copy.left, copy.top + copy.height}, {copy.left + copy.width, copy.top}, colour, colour);
        }
    }
    take(sheet);
    if (hard > 0)
        for (const GlyphQuad& quad : quads) addGlyph(quad, {0, -hard}, Pack(look.hardColour * tint));
    if (outline > 0) {
        const int ways = outline > 2 ? 16 : 8;
        for (int way = 0; way < ways; way++) {
            const float angle = way * 2 * float(M_PI) / ways;
            for (const GlyphQuad& quad : quads)
                addGlyph(quad, vec2(std::cos(angle), std::sin(angle)) * outline, Pack(look.outlineColour * tint));
        }
    }
    if (look.fill.empty()) {
        for (const GlyphQuad& quad : quads) addGlyph(quad, {0, 0}, Pack(quad.colour * tint));
        return;
    }
    const float top = look.top / unitsPerPixel, length = (look.top - look.bottom) / unitsPerPixel;
    for (const GlyphQuad& quad : quads) {
        const float upper = quad.y + quad.height;
        for (size_t i = 0; i <= look.fill.size(); i++) {  // a strip above, between and below the colours' places
            const float from = i == 0 ? upper : std::min(upper, top - look.fill[i - 1].at * length);
            const float to = i == look.fill.size() ? quad.y : std::max(quad.y, top - look.fill[i].at * length);
            if (from <= to) continue;
            const Packed first = Pack(ColourAt(look.fill, (top - from) / length) * tint);
            const Packed last = Pack(ColourAt(look.fill, (top - to) / length) * tint);
            const float row = quad.top + upper;  // a point at height y lies in this row less y
            add({quad.x, to}, {quad.x + quad.width, from}, {quad.left, row - to}, {quad.left + quad.width, row - from},
                last, first);
        }
    }
}

void Painter::DrawLine(std::span<const vec2> points, float width, Colour colour) {
    const float half = width / 2 * ScaleOf(place);
    for (size_t i = 1; i < points.size(); i++) {
        const vec2 from = place * vec3(points[i - 1], 1), to = place * vec3(points[i], 1);
        const float length = glm::distance(from, to);
        BoxFrame frame;
        frame.middle = (from + to) / 2.f;
        if (length > 0) frame.across = (to - from) / length;
        frame.up = {-frame.across.y, frame.across.x};
        frame.half = {length / 2 + half, half};
        BoxPen(*batches, frame, tint, rightToLeft).DrawPlain(colour, half);
    }
}

void Painter::DrawTriangles(std::span<const Corner> corners, const Picture* picture) {
    if (corners.size() < 3) return;
    vec2 low(INFINITY), high(-INFINITY);
    for (const Corner& corner : corners) {
        const vec2 at = place * vec3(corner.place, 1);
        low = glm::min(low, at);
        high = glm::max(high, at);
    }
    if (!batches->Open({low, high})) return;
    const Picture plain = Picture::Of(white);
    const Picture& shown = picture ? *picture : plain;
    const auto point = [&](const Corner& corner) {
        return Batches::PicturePoint{
            place * vec3(corner.place, 1),
            {glm::mix(shown.left, shown.right, corner.uv.x), glm::mix(shown.bottom, shown.top, corner.uv.y)},
            Pack(corner.colour * tint),
            {}};
    };
    for (size_t i = 0; i + 2 < corners.size(); i += 3) {
        const Batches::PicturePoint last = point(corners[i + 2]);
        batches->Add({point(corners[i]), point(corners[i + 1]), last, last}, {shown.texture, nullptr, {}});
    }
}
