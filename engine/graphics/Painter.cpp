/*
 * Turns boxes, pictures, texts and lines in canvas units into quads in pixels and hands them to
 * Batches. Begin resets the transform and the tint, so SetPlace has to come after it; End finishes
 * the pictures and then the batches. Pictures and texts first work out the bounds of all they will
 * draw, shadows and outlines included, and stop if Batches doesn't open a batch for them. Boxes,
 * fills and lines go through BoxPen with a BoxFrame. Within one call, what is added later lies
 * above.
 */
#include "engine/graphics/Painter.h"

#include "engine/graphics/Boxes.h"
#include "engine/graphics/SoftGlyphs.h"

using glm::mat3x2;
using glm::vec2;
using glm::vec3;

namespace {
constexpr Colour iconShade{2 / 255.f, 5 / 255.f, 18 / 255.f, 0.45f};
constexpr float iconShadeDown = 5;  // units

// True only for a transform that neither turns, leans nor mirrors; whole pixels are a help only
// then.
bool IsUpright(const mat3x2& place) { return place[0].y == 0 && place[1].x == 0 && place[0].x > 0 && place[1].y > 0; }
// The root of the factor by which areas grow: 2 across and 8 up give 4.
float ScaleOf(const mat3x2& place) { return std::sqrt(std::abs(place[0].x * place[1].y - place[0].y * place[1].x)); }

/// A part of a picture, from `from` to `to` (0 to 1, y up like the canvas), and the place where it is drawn.
struct Piece {
    vec2 low, size, from{0}, to{1};
};

// Take a picture of 50 by 50 in an area of 200 by 100, aligned at 0.5. Whole uses the smaller
// scale, 2, and puts 100 by 100 in the middle, 50 from the left. Cover uses the larger, 4, and
// fills the area with the heights 0.25 to 0.75 of the picture. Any other fit stretches the whole
// picture over the area.
Piece FitInto(const Rect& area, const Picture& picture, const PictureLook& look) {
    Piece piece{{area.x, area.y}, {area.width, area.height}};
    const vec2 natural{picture.width, picture.height}, scales = piece.size / natural, align{look.alignX, look.alignY};
    if (look.fit == PictureLook::Whole) {
        const vec2 fitted = natural * std::min(scales.x, scales.y);
        piece.low += (piece.size - fitted) * align;
        piece.size = fitted;
    }
    if (look.fit == PictureLook::Cover) {
        const vec2 seen = scales / std::max(scales.x, scales.y);
        piece.from = (vec2(1) - seen) * align;
        piece.to = piece.from + seen;
    }
    return piece;
}

/// Cuts a gauge's picture to the part that is filled.
void Shorten(Piece& piece, float part, bool fromRight) {
    // The place and the part of the picture shrink together, so that nothing is squeezed: a
    // quarter from the right shows 0.75 to 1 in the right quarter of the place.
    const float kept = piece.size.x * part, seen = (piece.to.x - piece.from.x) * part;
    if (fromRight) {
        piece.from.x = piece.to.x - seen;
        piece.low.x += piece.size.x - kept;
    } else {
        piece.to.x = piece.from.x + seen;
    }
    piece.size.x = kept;
}

/// Puts glyphs of one text on the canvas. Lengths are pixels of the sheet.
class GlyphPen {
public:
    GlyphPen(Batches& batches, vec2 begin, vec2 across, vec2 up)
        : batches(batches), begin(begin), across(across), up(up) {}

    /// The glyphs that follow lie in that sheet.
    void Take(const GlyphSheet& sheet, const Texture& its) {
        // Only the address is kept, so the texture has to outlive the calls of Add that follow.
        texture = &its;
        texel = 1.f / vec2(sheet.width, sheet.height);
    }
    void Add(vec2 low, vec2 high, vec2 uvLow, vec2 uvHigh, Packed lower, Packed upper) {
        const auto at = [&](float x, float y) { return begin + across * x + up * y; };
        uvLow *= texel;
        uvHigh *= texel;
        batches.Add({{at(low.x, low.y), uvLow, lower, {}},
                     {at(high.x, low.y), {uvHigh.x, uvLow.y}, lower, {}},
                     {at(high.x, high.y), uvHigh, upper, {}},
                     {at(low.x, high.y), {uvLow.x, uvHigh.y}, upper, {}}},
                    *texture);
    }
    void Add(const GlyphQuad& quad, vec2 moved, Packed colour) {
        const vec2 at = vec2(quad.x, quad.y) + moved, size{quad.width, quad.height};
        // Rows of the sheet run downwards while y runs up, so the glyph's lower edge is the row
        // `top + height`.
        Add(at, at + size, {quad.left, quad.top + quad.height}, {quad.left + quad.width, quad.top}, colour, colour);
    }
    void AddSoft(const GlyphQuad& quad, const SoftGlyphs::Copy& copy, Packed colour) {
        const vec2 size = vec2(copy.width, copy.height) * float(copy.shrunk);
        // The copy hangs from its upper left corner, one margin outside the glyph's; its scaled
        // height decides how far down it reaches.
        const vec2 at(quad.x - copy.margin, quad.y + quad.height + copy.margin - size.y);
        Add(at, at + size, {copy.left, copy.top + copy.height}, {copy.left + copy.width, copy.top}, colour, colour);
    }
    /// Adds a glyph as strips: one above the first colour, one between each two, one below the last. The colours run
    /// down from `top` over that length.
    void AddFilled(const GlyphQuad& quad, const std::vector<Look::Stop>& fill, float top, float length, Colour tint) {
        const float upper = quad.y + quad.height;
        // With stops at 0 and 1, `top` 30 and `length` 20, a glyph from 5 to 35 becomes the strips
        // 35 to 30, 30 to 10 and 10 to 5.
        for (size_t i = 0; i <= fill.size(); i++) {
            const float from = i == 0 ? upper : std::min(upper, top - fill[i - 1].at * length);
            const float to = i == fill.size() ? quad.y : std::max(quad.y, top - fill[i].at * length);
            // Strips that lie outside the glyph, or between two stops at the same height, have no
            // extent.
            if (from <= to) continue;
            const Packed first = Pack(ColourAt(fill, (top - from) / length) * tint);
            const Packed last = Pack(ColourAt(fill, (top - to) / length) * tint);
            const float row = quad.top + upper;  // a point at height y lies in this row less y
            Add({quad.x, to}, {quad.x + quad.width, from}, {quad.left, row - to}, {quad.left + quad.width, row - from},
                last, first);
        }
    }

private:
    Batches& batches;
    vec2 begin, across, up;
    const Texture* texture = nullptr;
    vec2 texel{0};
};
}  // namespace

Painter::Painter(Pictures* pictures)
    : pictures(pictures), batches(std::make_unique<Batches>()), softGlyphs(std::make_unique<SoftGlyphs>()) {}

Painter::~Painter() = default;

void Painter::Begin(int width, int height) {
    PassingTexture::BeginPainting();
    batches->Begin(width, height);
    place = mat3x2(1);
    tint = {};
}

void Painter::Keep() {
    if (pictures) pictures->Finish();
    batches->Keep();
}
int Painter::Hidden() const { return batches->Hidden(); }
const std::vector<glm::vec4>& Painter::Covered() const { return batches->Covered(); }
void Painter::End() {
    if (pictures) pictures->Finish();
    drawCalls = batches->End();
}

void Painter::SetPlace(const mat3x2& toPixels) { place = toPixels; }

// Gives the middle, axes and half size of a box in pixels. An upright box is set on whole pixels;
// any other keeps its exact place.
BoxFrame Painter::FrameOf(const Rect& area, float lean) const {
    BoxFrame frame;
    frame.scale = ScaleOf(place);
    frame.upright = IsUpright(place);
    vec2 low = place * vec3(area.x, area.y, 1), high = place * vec3(area.x + area.width, area.y + area.height, 1);
    if (frame.upright) {
        low = glm::round(low);
        // Both edges are rounded rather than the size, so boxes that share an edge still meet. A
        // box from 10.1 to 10.4 would round to nothing and gets one pixel, 10 to 11.
        high = glm::max(glm::round(high), low + 1.f);
        frame.half = (high - low) / 2.f;
    } else {
        // The axes are divided by the scale that the half size is multiplied by, so their product
        // is right even if the transform stretches one direction more.
        frame.across = place[0] / frame.scale;
        frame.up = place[1] / frame.scale;
        frame.half = vec2(area.width, area.height) / 2.f * frame.scale;
    }
    frame.middle = (low + high) / 2.f;
    // Tilting `up` moves the upper edge along `across` and the lower one back, while the middle
    // stays. Right to left turns the lean round.
    if (lean != 0) frame.up += frame.across * std::tan(glm::radians(rightToLeft ? -lean : lean));
    return frame;
}

void Painter::DrawBox(const Look& look, const Rect& area, float part) {
    if (part <= 0 || area.width <= 0 || area.height <= 0 || ScaleOf(place) < 1e-3f) return;
    if (look.ring > 0) return BoxPen(*batches, FrameOf(area), tint, rightToLeft).DrawRing(look, part);
    Rect shown = area;
    if (part < 1) {
        // A gauge never gets narrower than its shorter side, which leaves room for its rounded
        // ends: 5 per cent of a bar of 200 by 20 would be 10 wide, but 20 are drawn.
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
    // BeginClip limits the radius to half of the shorter side, so an infinite one makes the ends
    // fully round.
    BeginClip(area, look.round ? INFINITY : look.radius);
    DrawPicture(*mark, {rightToLeft ? area.x : area.x + area.width - width, area.y, width, area.height}, how);
    EndClip();
}

void Painter::BeginClip(const Rect& area, float radius, vec2 fading) {
    const BoxFrame frame = FrameOf(area);
    // The inverse takes a pixel back to the box's own axes, measured from its middle, where the
    // rounded shape is easy to test even if the box is turned.
    const glm::mat2 back = glm::inverse(glm::mat2(frame.across, frame.up));
    const vec2 reach = glm::abs(frame.across) * frame.half.x + glm::abs(frame.up) * frame.half.y;
    // The bounds of an upright box with sharp corners are already its exact shape, so zeros take
    // the place of its half size.
    const bool straight = frame.upright && radius <= 0;
    batches->BeginClip(
        {frame.middle - reach, frame.middle + reach}, mat3x2(back[0], back[1], -(back * frame.middle)),
        {straight ? vec2(0) : frame.half, std::min(radius * frame.scale, std::min(frame.half.x, frame.half.y))},
        fading * frame.scale);
}

void Painter::EndClip() { batches->EndClip(); }
void Painter::BeginMask() { batches->BeginMask(); }
void Painter::UseMask(bool inverted) { batches->UseMask(inverted); }
void Painter::EndMask() { batches->EndMask(); }

/// How many pixels the stored picture has in a row.
static float PixelsAcross(const Picture& picture) {
    // Without a file of its own the picture is a part of its texture: 0.25 to 0.5 of 1024 pixels
    // are 256.
    return picture.file ? picture.width : (picture.right - picture.left) * float(picture.texture->Width());
}

void Painter::DrawPicture(const Picture& picture, const Rect& area, const PictureLook& look) {
    if (!picture.texture || look.part <= 0 || area.width <= 0 || area.height <= 0 || picture.width <= 0) return;
    // A picture stored 64 pixels wide gives way to its finer one once the shorter side of the area
    // exceeds 80 pixels on the screen.
    if (pictures && !picture.finer.empty() &&
        std::min(area.width, area.height) * ScaleOf(place) > 1.25f * PixelsAcross(picture))
        if (const Picture* finer = pictures->Load(picture.finer)) {
            Picture large = *finer;
            // Size and shade stay those of the small picture, so the fit and the shadow don't jump
            // when the finer one takes over.
            large.width = picture.width, large.height = picture.height, large.shade = picture.shade;
            return DrawPicture(large, area, look);
        }

    Piece piece = FitInto(area, picture, look);
    const bool round = look.filling == PictureLook::Round && look.part < 1;
    // A round gauge keeps its whole piece here and is cut into wedges below.
    if (!round && look.part < 1) Shorten(piece, look.part, look.filling == PictureLook::FromRight);

    const vec2 middle = place * vec3(piece.low + piece.size / 2.f, 1);
    const vec2 reach = (glm::abs(place[0] * piece.size.x) + glm::abs(place[1] * piece.size.y)) / 2.f;
    const bool shaded = picture.shade && look.part >= 1 && look.fit == PictureLook::Whole;
    // The shadow's margin follows the longer side, and its drop is added on every side, so the
    // bounds are rather too large than too small.
    const float margin =
        shaded ? (Picture::shadeMargin * std::max(piece.size.x, piece.size.y) + iconShadeDown) * ScaleOf(place) : 0;
    const Batches::Bounds bounds{middle - reach - margin, middle + reach + margin};
    if (!batches->Open(bounds)) return;
    // This comes after Open, so a picture that isn't drawn at all isn't asked for.
    if (pictures) pictures->Await(picture);

    const auto add = [&](const Picture& shown, Packed colour, const Piece& part, std::span<const vec2> corners) {
        Batches::PicturePoint points[4];
        for (int i = 0; i < 4; i++) {
            vec2 at = glm::mix(part.from, part.to, corners[i]);
            // Mirroring turns the whole picture, not the piece: a gauge cut to 0 to 0.25 shows 1
            // to 0.75, still at the same place.
            if (look.mirrored) at.x = 1 - at.x;
            points[i] = {place * vec3(part.low + part.size * corners[i], 1),
                         {glm::mix(shown.left, shown.right, at.x), glm::mix(shown.bottom, shown.top, at.y)},
                         colour,
                         {}};
        }
        batches->Add(points, *shown.texture);
    };
    static constexpr vec2 whole[] = {{0, 0}, {1, 0}, {1, 1}, {0, 1}};
    if (shaded) {
        const vec2 wider = piece.size * Picture::shadeMargin;
        add(*picture.shade, Pack(iconShade.Faded(tint.a)),
            {piece.low - wider - vec2(0, iconShadeDown), piece.size + wider * 2.f}, whole);
        // A large icon has a file of its own, and so comes in a later batch than its shadow, which it has to cover.
        if (picture.texture != picture.shade->texture) batches->Open(bounds);
    }
    const Packed colour = Pack(tint);
    if (!round) return add(picture, colour, piece, whole);
    const vec2 half(0.5f);
    EachWedge(look.part, half, [&](vec2 a, vec2 b) {
        // Batches takes four points at a time, so the last corner is repeated and the second
        // triangle vanishes.
        const vec2 corners[] = {half, half + a, half + b, half + b};
        add(picture, colour, piece, corners);
    });
}

// Finds the texture of a sheet by the sheet's address and brings it up to date. A new sheet or
// another size uploads everything, otherwise only the changed area is written. The texture lies
// behind a pointer of its own, so the reference stays good when the list grows.
const Texture& Painter::TextureOf(GlyphSheet& glyphs) {
    auto known =
        std::find_if(sheets.begin(), sheets.end(), [&](const Sheet& sheet) { return sheet.glyphs == &glyphs; });
    if (known == sheets.end()) known = sheets.insert(known, {&glyphs, nullptr});
    std::unique_ptr<Texture>& texture = known->texture;
    if (!texture || texture->Width() != glyphs.width || texture->Height() != glyphs.height) {
        texture = std::make_unique<Texture>(glyphs.width, glyphs.height, Texture::Form::Cover, glyphs.pixels.data(),
                                            Texture::Options());
    } else if (const GlyphSheet::Area area = glyphs.changed; !area.Empty()) {
        // The data start at the area's first pixel, and the sheet's width leads from one row to
        // the next.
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
    // If a pixel of the sheet is within one per cent of a pixel of the screen, the text is set to
    // exactly that size on a whole pixel, which keeps glyphs at whole places sharp.
    if (IsUpright(place) && std::abs(across.x - 1) < 0.01f && std::abs(up.y - 1) < 0.01f) {
        begin = glm::round(begin);
        across = {1, 0};
        up = {0, 1};
    }

    // From here on lengths are pixels of the sheet: an outline of 3 units at 0.5 units a pixel is
    // 6. What has no alpha becomes 0 and is skipped below.
    const float outline = look.outlineColour.a > 0 ? look.outline / unitsPerPixel : 0;
    const float hard = look.hardColour.a > 0 ? look.hardDown / unitsPerPixel : 0;
    // The blur of a CSS shadow is twice its standard deviation, hence the half.
    const float soft = look.softColour.a > 0 ? look.softBlur / 2 / unitsPerPixel : 0;
    vec2 low(INFINITY), high(-INFINITY);
    for (const GlyphQuad& quad : quads) {
        low = glm::min(low, vec2(quad.x, quad.y));
        high = glm::max(high, vec2(quad.x + quad.width, quad.y + quad.height));
    }
    // The bounds grow by the farthest effect; a soft shadow counts four deviations, beyond which
    // next to nothing of it is left.
    const float beyond = std::max({outline, hard, 4 * soft, 1.f});
    const vec2 middle = begin + across * (low.x + high.x) / 2.f + up * (low.y + high.y) / 2.f;
    const vec2 half = (high - low) / 2.f + beyond, reach = glm::abs(across) * half.x + glm::abs(up) * half.y;
    if (!batches->Open({middle - reach, middle + reach})) return;

    GlyphPen pen(*batches, begin, across, up);
    if (soft > 0) {
        for (const GlyphQuad& quad : quads) softGlyphs->Find(sheet, quad, soft);  // all, before the texture is written
        pen.Take(softGlyphs->sheet, TextureOf(softGlyphs->sheet));
        for (const GlyphQuad& quad : quads)
            pen.AddSoft(quad, softGlyphs->Find(sheet, quad, soft), Pack(look.softColour * tint));
    }
    pen.Take(sheet, TextureOf(sheet));
    if (hard > 0)
        for (const GlyphQuad& quad : quads) pen.Add(quad, {0, -hard}, Pack(look.hardColour * tint));
    // The outline is the text itself, drawn in a circle around its place. Above 2 pixels 8 copies
    // would lie too far apart, so there are 16, one every 22.5 degrees.
    const int ways = outline <= 0 ? 0 : outline > 2 ? 16 : 8;
    for (int way = 0; way < ways; way++) {
        const float angle = way * 2 * float(M_PI) / ways;
        for (const GlyphQuad& quad : quads)
            pen.Add(quad, vec2(std::cos(angle), std::sin(angle)) * outline, Pack(look.outlineColour * tint));
    }
    // The glyphs themselves come last and cover the inside of the outline and the shadows.
    for (const GlyphQuad& quad : quads)
        if (look.fill.empty())
            pen.Add(quad, {0, 0}, Pack(quad.colour * tint));
        else
            pen.AddFilled(quad, look.fill, look.top / unitsPerPixel, (look.top - look.bottom) / unitsPerPixel, tint);
}

// Draws each stretch between two points as a box with round ends of its own, so the ends overlap
// at a bend and leave no notch. Fewer than two points draw nothing.
void Painter::DrawLine(std::span<const vec2> points, float width, Colour colour) {
    const float half = width / 2 * ScaleOf(place);
    for (size_t i = 1; i < points.size(); i++) {
        const vec2 from = place * vec3(points[i - 1], 1), to = place * vec3(points[i], 1);
        const float length = glm::distance(from, to);
        BoxFrame frame;
        frame.middle = (from + to) / 2.f;
        // Two equal points have no direction; the frame keeps its own axis, and a dot remains.
        if (length > 0) frame.across = (to - from) / length;
        frame.up = {-frame.across.y, frame.across.x};
        // The box reaches half a width beyond both points, so that its round ends are centred on
        // them: a length of 10 and a width of 4 pixels give halves of 7 and 2.
        frame.half = {length / 2 + half, half};
        BoxPen(*batches, frame, tint, rightToLeft).DrawPlain(colour, half);
    }
}
