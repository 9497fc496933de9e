/*
 * Gives elements their geometry, hit testing and drawing. Setters that can alter the arrangement
 * write into the layout node and mark the canvas as changed, so new measures show only after the
 * canvas has arranged itself again. Geometry is kept in the element's own units around its pivot;
 * the world matrix and `toPixels` link it to the screen. Text is drawn in two steps: `Prepare`
 * lists the glyphs, and `Draw` paints the list as it stands. Images look up a named picture only
 * when they are drawn.
 */
#include "engine/canvas/Element.h"

#include "engine/canvas/Canvas.h"
#include "engine/canvas/Screens.h"
#include "engine/core/Log.h"

void Element::SetLook(std::string_view name) {
    const Look* look = name.empty() ? nullptr : Screens::Shared().kit->FindLook(name);
    // An unknown name leaves the present look in place; an empty one takes the look away.
    if (!look && !name.empty()) return Log::Error(object().name, ": there is no look \"", name, "\"");
    if (look == node.look) return;
    node.look = look;
    Changed();  // words on a look take its colour
}

void Element::SetWidth(float to) {
    node.length[X] = {Length::Units, to};
    Changed();
}

void Element::SetHeight(float to) {
    node.length[Y] = {Length::Units, to};
    Changed();
}

// The pivot's x is mirrored for right-to-left screens: 0.2 becomes 0.8. Its y counts from the top.
glm::vec2 Element::Pivot() const { return {Screens::RightToLeft() ? 1 - node.pivot[0] : node.pivot[0], node.pivot[1]}; }

// The direction in which a finger pulls the list onwards. An ordinary row gives -1, so a finger
// that moves 10 units to the left adds 10 to the scrolled length.
glm::ivec2 Element::ScrollWay() const {
    if (!node.sideways) return {0, 1};
    return {(Screens::RightToLeft() && node.turns) != node.backwards ? 1 : -1, 0};
}

// The origin lies at the pivot and y grows upwards. A box of 200 by 100 with the pivot (0.5, 0)
// gives {-100, -100, 200, 100}: it hangs below its origin.
Rect Element::Area() const {
    glm::vec2 pivot = Pivot();
    return {-pivot.x * node.width, -(1 - pivot.y) * node.height, node.width, node.height};
}

// The order is bottom left, bottom right, top right, top left. Callers rely on it: 0 and 2 are
// opposite corners, and 3 minus 0 points up the element.
std::array<glm::vec2, 4> Element::Corners() const {
    Rect area = Area();
    std::array<glm::vec2, 4> corners;
    const glm::mat4& world = object().WorldMatrix();
    for (int i = 0; i < 4; i++) {
        bool right = i == 1 || i == 2, top = i >= 2;
        corners[i] =
            glm::vec2(world * glm::vec4(area.x + (right ? area.width : 0), area.y + (top ? area.height : 0), 0, 1));
    }
    return corners;
}

glm::vec2 Element::Middle() const {
    auto corners = Corners();
    return (corners[0] + corners[2]) * 0.5f;
}

// `least` widens a small box evenly for the test: one 40 units wide with a `least` of 100 gains 30
// on either side. A larger box stays as it is.
bool Element::Covers(glm::vec2 pixel, float least) const {
    // Where the pixel lies in the element's own units. A box that is squeezed flat covers nothing.
    float det = toPixels[0].x * toPixels[1].y - toPixels[1].x * toPixels[0].y;
    if (std::abs(det) < 1e-9f) return false;
    glm::vec2 away = pixel - toPixels[2];
    // Solves the two equations of `toPixels` for x and y by Cramer's rule, hence the division by
    // the determinant.
    float x = (away.x * toPixels[1].y - away.y * toPixels[1].x) / det,
          y = (away.y * toPixels[0].x - away.x * toPixels[0].y) / det;
    Rect area = Area();
    float wide = std::max(0.f, least - area.width) / 2, high = std::max(0.f, least - area.height) / 2;
    return x >= area.x - wide && x <= area.x + area.width + wide && y >= area.y - high &&
           y <= area.y + area.height + high;
}

void Element::SetAnchors(const Anchors& to) {
    anchors = to;
    node.placing = LayoutNode::Free;
    // Anchors count the pivot's y from the bottom, the node from the top.
    node.pivot[0] = to.pivot.x;
    node.pivot[1] = 1 - to.pivot.y;
    Changed();
}

void Element::Changed() {
    if (canvas) canvas->Changed();
}

void Element::Draw(Painter& painter, const Rect& area) {
    // A pressed control's look goes first; without one the usual look stays.
    if (const Look* look = held ? held : node.look) painter.DrawBox(*look, area);
}

// ---------------------------------------------------------------- Text

void Text::Set(std::string text) {
    if (text == node.text.text) return;
    node.text.text = std::move(text);
    Changed();
}

// A colour set on the text itself wins over the node's ink, and that over the style's.
Colour Text::GetColour() const {
    if (colour) return *colour;
    if (node.ink) return *node.ink;
    return node.style ? node.style->colour : Colour();
}

void Text::SetStyle(std::string_view name) {
    const Style* style = Screens::Shared().kit->FindStyle(name);
    if (!style) return Log::Error(object().name, ": there is no style \"", name, "\"");
    node.style = style;
    // This replaces the size too, so a call of `SetSize` has to come after the style.
    node.text.type = style->type;
    Changed();
}

void Text::SetSize(float units) {
    if (node.text.type.size == units) return;
    node.text.type.size = units;
    Changed();
}

/// `filled`: with the colours of its style, which run down its lines.
static GlyphLook LookOf(const LayoutNode& node, bool filled) {
    GlyphLook look;
    if (node.shade) {
        look.hardDown = 3, look.hardColour = {3 / 255.f, 6 / 255.f, 20 / 255.f, 0.55f};
        look.softBlur = 18, look.softColour = {3 / 255.f, 6 / 255.f, 20 / 255.f, 0.45f};
    }
    if (!node.style) return look;
    look.outline = node.style->outline.width, look.outlineColour = node.style->outline.colour;
    // A text with its own colour gets neither the style's run of colours nor the edge below its
    // letters, but keeps the outline.
    if (!filled || node.style->fill.empty()) return look;
    const TextBlock& block = node.text;
    for (const Look::Stop& stop : node.style->fill) look.fill.push_back({stop.colour, stop.at});
    const float lines = float(block.LineCount()) * block.Size() * block.type.line;
    // The fill spans the block of lines, centred in the height and lowered by half the drop. With
    // height 100, one line of size 40, `line` 1.2 and `drop` 0.2, it runs from 70 down to 22.
    look.top = (node.height + lines - block.Size() * block.type.drop) / 2;
    look.bottom = look.top - lines;
    if (node.style->under) look.hardDown = block.Size() * 0.03f, look.hardColour = *node.style->under;
    return look;
}

void Text::Prepare(float pixels, float usual) {
    // While the text grows or shrinks, its present glyphs are enlarged or reduced; at rest they are drawn anew, and
    // sharp. A text that is first seen while it grows out of nothing begins with glyphs of its usual size, since
    // enlarged tiny ones would be a smear.
    bool moving = pixels <= 0 || std::abs(pixels - lastPixels) > 1e-5f * pixels;
    lastPixels = pixels;
    // Keeping the listed size lets `current` hold during the movement, so the glyphs aren't listed
    // anew each time.
    if (moving && listed.pixels > 0)
        pixels = listed.pixels;
    else if (moving && pixels < usual * 0.7f)
        pixels = usual;

    Typesetter& type = *Screens::Shared().type;
    bool turned = Screens::RightToLeft();
    auto side = node.aligned == LayoutNode::Middle            ? TextBlock::Side::Middle
                : (node.aligned == LayoutNode::End) != turned ? TextBlock::Side::Right
                                                              : TextBlock::Side::Left;
    TextBlock& block = node.text;
    Colour ink = GetColour();
    auto current = [&] {
        return listed.sheet == type.sheet.cleared && listed.version == type.Version() && listed.width == node.width &&
               listed.height == node.height && listed.pixels == pixels && listed.size == block.Size() &&
               listed.lines == block.LineCount() && listed.side == side && listed.colour == ink &&
               listed.text == block.text;
    };
    if (current()) return;
    // Listing may itself clear the sheet, which makes quads listed before that useless. The count
    // is noted before listing, so a difference afterwards means another round.
    do {
        quads.clear();
        listed = {block.text,        node.width,         node.height,    pixels, block.Size(),
                  block.LineCount(), type.sheet.cleared, type.Version(), side,   ink};
        block.List(type, node.width, node.height, side, pixels, ink, quads);
    } while (listed.sheet != type.sheet.cleared);

    look = LookOf(node, !colour);
}

void Text::Draw(Painter& painter, const Rect& area) {
    Element::Draw(painter, area);
    if (quads.empty()) return;
    // Slants the text around the middle of its height: with a skew of 1, a point 50 units above
    // the middle moves 50 to the right, and the middle stays.
    if (float lean = node.style ? node.style->lean : 0) {
        glm::mat3x2 leaning = toPixels;
        float skew = std::tan(glm::radians(lean));
        leaning[1] += leaning[0] * skew;
        leaning[2] -= leaning[0] * (skew * (area.y + area.height / 2));
        painter.SetPlace(leaning);
    }
    // The scale comes from the size the glyphs were listed for, which differs from the present one
    // while the text grows or shrinks.
    painter.DrawText(Screens::Shared().type->sheet, quads, {area.x, area.y}, 1 / listed.pixels, look);
}

// ---------------------------------------------------------------- Image

void Image::SetPicture(std::string_view name) {
    node.picture = name;
    picture = nullptr;
    found.clear();
}

void Image::SetPicture(const Picture* to) {
    // With both names empty, `Find` sees no difference and keeps this pointer. The picture must
    // outlive its use here.
    node.picture.clear();
    found.clear();
    picture = to;
}

const Picture* Image::Find() {
    // A failed search is remembered as well, and isn't repeated until a name is set again.
    if (found != node.picture) {
        found = node.picture;
        Pictures* all = Screens::Shared().pictures;
        picture = all ? all->Find(found) : nullptr;
    }
    return picture;
}

void Image::Draw(Painter& painter, const Rect& area) {
    Element::Draw(painter, area);
    bool turned = Screens::RightToLeft();
    float part = node.filling == LayoutNode::Always ? 1 : node.part;
    if (part <= 0) return;
    // A look of that name goes before a picture of the same name.
    if (const Look* look = node.picture.empty() ? nullptr : Screens::Shared().kit->FindLook(node.picture)) {
        painter.DrawBox(*look, area, part);
        return;
    }
    const Picture* shown = Find();
    if (!shown) return;
    PictureLook how;
    how.fit = node.fitting == LayoutNode::Cover     ? PictureLook::Cover
              : node.fitting == LayoutNode::Stretch ? PictureLook::Stretch
                                                    : PictureLook::Whole;
    // Start and end swap sides on right-to-left screens: there, `Start` aligns to the right edge,
    // 1.
    if (node.across == LayoutNode::Start || node.across == LayoutNode::End)
        how.alignX = (node.across == LayoutNode::End) != turned ? 1 : 0;
    how.alignY = node.down == LayoutNode::Start ? 1 : node.down == LayoutNode::End ? 0 : 0.5f;
    how.mirrored = node.backwards && turned;
    how.filling = node.filling == LayoutNode::Round ? PictureLook::Round
                  : turned                          ? PictureLook::FromRight
                                                    : PictureLook::FromLeft;
    how.part = part;
    painter.DrawPicture(*shown, area, how);
}
