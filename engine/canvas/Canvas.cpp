#include "engine/canvas/Canvas.h"

#include "engine/canvas/Controls.h"
#include "engine/canvas/Screens.h"
#include "engine/core/Loop.h"

namespace {

glm::mat3x2 operator*(const glm::mat3x2& outer, const glm::mat3x2& inner) {
    auto apply = [&](glm::vec2 v) { return outer[0] * v.x + outer[1] * v.y; };
    return {apply(inner[0]), apply(inner[1]), apply(inner[2]) + outer[2]};
}

glm::mat3x2 Flat(const Object& object, float innerScale) {
    const glm::quat& turn = object.Rotation();
    glm::vec3 scale = object.Scale();
    // Turns about other axes than the screen's only squeeze: a card that flips over gets narrow and wide again.
    glm::vec3 right = turn * glm::vec3(scale.x, 0, 0), up = turn * glm::vec3(0, scale.y, 0);
    return glm::mat3x2(glm::vec2(right), glm::vec2(up), glm::vec2(object.Position())) * innerScale;
}

/// A child that its parent's canvas arranges; null when it is switched off or measures itself.
Element* Arranged(const Object& child) {
    return child.OwnActive() && !child.Get<Canvas>() ? child.Get<Element>() : nullptr;
}

/// An alpha below half a step of the screen's colours can't be seen, so a veil that only keeps touches away isn't
/// painted.
bool IsSeen(const Colour& tint) { return tint.a >= 0.5f / 255; }

float PixelsAUnit(const glm::mat3x2& m) { return std::sqrt(std::abs(m[0].x * m[1].y - m[1].x * m[0].y)); }

}  // namespace

std::vector<Canvas*>& Canvas::Uppermost() {
    static std::vector<Canvas*> canvases;
    canvases.clear();
    for (Object* root : World::roots) {
        auto* canvas = root->Active() ? root->Get<Canvas>() : nullptr;
        if (!canvas || !canvas->IsShown()) continue;
        auto after = [](const Canvas* a, const Canvas* b) { return a->order < b->order; };
        canvases.insert(std::upper_bound(canvases.begin(), canvases.end(), canvas, after), canvas);
    }
    return canvases;
}

// ---------------------------------------------------------------- Arranging

/// The layout sees the elements that are switched on, in the order of the tree. A canvas inside another measures
/// itself.
void Canvas::Link(Object& object, LayoutNode& node, Canvas& canvas) {
    node.children.clear();
    for (Object* child : object.Children()) {
        auto* element = child->Get<Element>();
        if (!element || child->Get<Canvas>()) continue;
        element->canvas = &canvas;
        element->node.shown = child->OwnActive();
        if (!child->OwnActive()) continue;
        node.children.push_back(&element->node);
        Link(*child, element->node, canvas);
    }
}

/// From the layout's rectangle (from the upper left, y down) to the object's place (from the parent's pivot, y up).
void Canvas::Rest(Element& element, const Element& parent) {
    const LayoutNode& node = element.node;
    Rect around = parent.Area();
    float zoom = parent.node.zoom;
    glm::vec2 pivot = element.Pivot(), size = glm::vec2(around.width, around.height) / zoom;
    glm::vec2 corner = glm::vec2(around.x, around.y + around.height) / zoom, place;
    if (element.anchors) {
        const Element::Anchors& at = *element.anchors;
        glm::vec2 point = at.low + (at.high - at.low) * at.pivot;
        place = {point.x * size.x + at.position.x, (point.y - 1) * size.y + at.position.y};
    } else {
        place = {node.x + pivot.x * node.width, -node.y - pivot.y * node.height};
    }
    const glm::vec2 scrolled = parent.scrolled * glm::vec2(parent.ScrollWay());
    element.object().SetRestingPlace({corner + place + scrolled, 0});
}

void Canvas::Settle(Element& element) {
    element.object().SetInnerScale(element.node.zoom);
    for (Object* child : element.object().Children())
        if (Element* inner = Arranged(*child)) {
            Rest(*inner, element);
            Settle(*inner);
        }
}

/// Sets the sizes that depend on the parent's size, once that is known. True when one of them has changed.
bool Canvas::Stretch(Element& element) {
    bool changed = false;
    for (Object* child : element.object().Children()) {
        Element* inner = Arranged(*child);
        if (!inner) continue;
        if (const auto& anchors = inner->anchors) {
            const glm::vec2 size = (anchors->high - anchors->low) * element.Size() / element.node.zoom + anchors->size;
            for (int axis : {X, Y}) {
                Length& length = inner->node.length[axis];
                if (length.kind == Length::Units && std::abs(length.value - size[axis]) <= 0.01f) continue;
                length = {Length::Units, size[axis]};
                changed = true;
            }
        }
        changed |= Stretch(*inner);
    }
    return changed;
}

void Canvas::Arrange() {
    auto* root = Get<Element>();
    if (!root) return;
    const Screens::Setup& shared = Screens::Shared();
    float scale = 1;
    Page page = Page::Of(float(shared.width), float(shared.height), scale);
    page.above = shared.above / scale;
    page.below = shared.below / scale;
    page.rightToLeft = Screens::RightToLeft();

    Link(object(), root->node, *this);
    root->canvas = this;
    ::Arrange(root->node, page, *shared.type);
    if (Stretch(*root)) ::Arrange(root->node, page, *shared.type);

    Settle(*root);
    const Object* parent = object().Parent();
    const Element* around = parent ? parent->GetAbove<Element>() : nullptr;
    glm::vec2 pivot = root->Pivot();
    // Counted from the page's lower left corner or, within another screen, from the middle of the element that holds
    // this one.
    glm::vec2 place(root->node.x + pivot.x * root->node.width,
                    page.height - root->node.y - pivot.y * root->node.height);
    if (around) {
        Rect area = around->Area();
        glm::vec2 middle(root->node.x + root->node.width / 2, page.height - root->node.y - root->node.height / 2);
        place += glm::vec2(area.x + area.width / 2, area.y + area.height / 2) - middle;
    } else {
        object().SetScale(scale);
        place *= scale;
    }
    object().SetRestingPlace({place, 0});
    changed = false;
    arrangedTree = object().TreeVersion();
}

// ---------------------------------------------------------------- Drawing

void Canvas::List(Object& object, uint32_t parent) {
    uint32_t at = uint32_t(items.size());
    items.push_back({&object, object.Get<Element>(), parent, 0, {}, {}});
    for (Object* child : object.Children())
        if (child->Active()) List(*child, at);
    items[at].next = uint32_t(items.size());
}

void Canvas::Place() {
    if (listedTree != object().TreeVersion() || items.empty()) {
        items.clear();
        List(object(), 0);
        listedTree = object().TreeVersion();
        for (Item& item : items)
            if (auto* inner = item.object->Get<Canvas>(); inner && inner->arrangedTree != item.object->TreeVersion())
                inner->changed = true;
    }
    for (Item& item : items)
        if (item.element && item.element->canvas && item.element->canvas->changed)
            item.element->canvas->Arrange();
        else if (item.element && !item.element->canvas)
            if (auto* inner = item.object->Get<Canvas>()) inner->Arrange();
    for (size_t i = 0; i < items.size(); i++) {
        Item& item = items[i];
        const Item* outer = i ? &items[item.parent] : nullptr;
        const Element* around = outer ? outer->element : nullptr;
        item.toPixels = Flat(*item.object, around ? around->node.zoom : 1);
        item.tint = Colour();
        if (outer) {
            item.toPixels = outer->toPixels * item.toPixels;
            item.tint = outer->tint;
        }
        if (Element* element = item.element) {
            if (element->sunk > 0) {  // a held control goes down a little and gets smaller
                float smaller = 1 - 0.025f * element->sunk;
                item.toPixels[2] -= item.toPixels[1] * (6 * element->sunk);
                item.toPixels[0] *= smaller;
                item.toPixels[1] *= smaller;
            }
            item.tint.a *= element->node.alpha;
            element->toPixels = item.toPixels;
            if (element->Enabled() && IsSeen(item.tint))
                element->Prepare(PixelsAUnit(item.toPixels), PixelsAUnit(items.front().toPixels));
        }
    }
}

/// How an element limits what is drawn inside it.
enum class Inside { Free, Clipped, Masked };

static Inside Begin(Painter& painter, const LayoutNode& node, const Rect& area, float scrolled) {
    if (node.kind == LayoutNode::Scroll) {
        // Shadows and glows reach beyond the sides, and the borders of the first and last row beyond the ends.
        const float x = node.sideways ? 4 : 60, y = 64 - x;
        // Where a list goes on, its rows fade out instead of ending in the middle of a line.
        constexpr float longest = 72;
        const float above = node.sideways ? 0 : scrolled,
                    below = node.sideways ? 0 : node.content - node.height - scrolled;
        painter.BeginClip({area.x - x, area.y - y, area.width + 2 * x, area.height + 2 * y}, 0,
                          glm::clamp(glm::vec2(below, above), 0.f, longest));
        return Inside::Clipped;
    }
    if (node.clip == LayoutNode::Shape || node.clip == LayoutNode::Hole) {
        painter.BeginMask();
        return Inside::Masked;
    }
    if (!node.clip) return Inside::Free;
    const float round = std::min(area.width, area.height) / 2;
    painter.BeginClip(area, !node.look ? 0 : node.look->round ? round : node.look->radius);
    return Inside::Clipped;
}

/// Whether the row is far outside the visible part of a long list.
static bool IsFarOff(const LayoutNode& row, const LayoutNode& list, float scrolled) {
    if (list.kind != LayoutNode::Scroll || list.sideways) return false;
    const float y = row.y - scrolled;
    return y > list.height + 60 || y + row.height < -60;
}

void Canvas::Draw(Painter& painter, uint32_t at) {
    const Item& item = items[at];
    Element* element = item.element;
    if (!IsSeen(item.tint)) return;
    Inside inside = Inside::Free;
    if (element) {
        const LayoutNode& node = element->node;
        const Rect area = element->Area();
        // A box keeps its border and its shadow, which lie outside; a picture is cut itself.
        const bool whole = node.kind != LayoutNode::Image && node.clip <= LayoutNode::Corners;
        painter.SetPlace(item.toPixels);
        painter.SetTint(item.tint * element->tint);  // what lies inside keeps its own colours
        if (element->Enabled() && whole) element->Draw(painter, area);
        inside = Begin(painter, node, area, element->scrolled);
        if (element->Enabled() && !whole) element->Draw(painter, area);
        if (inside == Inside::Masked) painter.UseMask(node.clip == LayoutNode::Hole);
    }
    const Element* list = items[item.parent].element;  // the list, if this element is the grid with its rows
    for (uint32_t child = at + 1; child < item.next; child = items[child].next) {
        const Element* row = items[child].element;
        if (row && element && IsFarOff(row->node, element->node, element->scrolled)) continue;
        if (row && element && list && IsFarOff(row->node, list->node, list->scrolled - element->node.y)) continue;
        Draw(painter, child);
    }
    if (inside == Inside::Clipped) painter.EndClip();
    if (inside == Inside::Masked) painter.EndMask();
}

void Canvas::PlaceAll() {
    Typesetter& type = *Screens::Shared().type;
    for (int tries = 0, sheet = -1; sheet != type.sheet.cleared && tries < 3; tries++) {
        sheet = type.sheet.cleared;  // when the sheet is full, new glyphs throw out those of other texts
        for (Canvas* canvas : Uppermost()) canvas->Place();
    }
}

void Canvas::DrawAll(Painter& painter) {
    painter.SetRightToLeft(Screens::RightToLeft());
    for (Canvas* canvas : Uppermost())
        if (!canvas->items.empty()) canvas->Draw(painter, 0);
}

// ---------------------------------------------------------------- Touching

bool Canvas::EachAt(glm::vec2 pixel, const std::function<bool(Element&)>& visit) {
    auto& canvases = Uppermost();
    for (size_t c = canvases.size(); c--;) {
        // The list still holds elements that were destroyed after the last picture.
        if (canvases[c]->listedTree != canvases[c]->object().TreeVersion()) canvases[c]->Place();
        auto& items = canvases[c]->items;
        for (size_t i = items.size(); i--;) {
            Element* element = items[i].element;
            if (!element || items[i].tint.a <= 0 || !element->Covers(pixel, element->Get<Control>() ? leastControl : 0))
                continue;
            bool cut = false;  // the element lies outside of the list that has scrolled it away
            for (uint32_t outer = items[i].parent; !cut && outer; outer = items[outer].parent)
                if (Element* around = items[outer].element; around && around->node.Cuts()) cut = !around->Covers(pixel);
            if (!cut && visit(*element)) return true;
        }
    }
    return false;
}
