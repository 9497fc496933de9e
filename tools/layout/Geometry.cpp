/*
 * Checks a screen that is already arranged on a page. One walk down the tree turns positions into
 * page coordinates, reports what shows in a single node, and gathers visible controls, visible
 * texts and the drawings of looks. Run then compares the gathered rectangles with one another, so
 * the walk has to be finished first. Findings are appended without language or size.
 */
#include "tools/layout/Findings.h"

namespace {

struct Seen {
    const LayoutNode* node;
    CanvasRect rect;
};

// The overlap must exceed slack both across and down. With slack 6, spans 0 to 100 and 95 to 200
// share 5 and do not cross; with slack 0, edges that just meet do not either.
bool Cross(const CanvasRect& a, const CanvasRect& b, float slack = 0) {
    return std::min(a.x + a.width, b.x + b.width) - std::max(a.x, b.x) > slack &&
           std::min(a.y + a.height, b.y + b.height) - std::max(a.y, b.y) > slack;
}

// Rectangles that lie apart give a negative width or height. Cross is false for such a result, so
// whatever is inside a window that is cut away completely counts as unseen.
CanvasRect Common(const CanvasRect& a, const CanvasRect& b) {
    CanvasRect both{.x = std::max(a.x, b.x), .y = std::max(a.y, b.y)};
    both.width = std::min(a.x + a.width, b.x + b.width) - both.x;
    both.height = std::min(a.y + a.height, b.y + b.height) - both.y;
    return both;
}

bool Holds(const LayoutNode& outer, const LayoutNode& inner) {
    return &outer == &inner || std::any_of(outer.children.begin(), outer.children.end(),
                                           [&](const LayoutNode* child) { return Holds(*child, inner); });
}

std::string NameOf(const LayoutNode& node) {
    const Binding& binding = *node.binding;
    if (!binding.fields.empty()) return binding.fields[0].name;
    for (auto* calls : {&binding.press, &binding.change, &binding.hold})
        if (!calls->empty()) return calls->front().operation.name;
    return "it";
}

// The limit counts bytes. Where it falls inside a UTF-8 character it moves on past the
// continuation bytes, so that no character is split.
std::string Quote(const std::string& text, size_t letters) {
    while (letters < text.size() && (text[letters] & 0xC0) == 0x80) ++letters;
    return "\"" + text.substr(0, letters) + "\"";
}

class GeometryCheck {
public:
    GeometryCheck(const Page& page, Findings& findings) : page(page), findings(findings) {}

    void Run(const LayoutNode& screen) {
        whole = &screen;
        Walk(screen, {}, {0, 0, page.width, page.height, 1});
        // Walk stores a control before it goes down to its children. A holder thus stands earlier
        // in the list, and it is enough to ask whether a holds b.
        for (auto a = controls.begin(); a != controls.end(); ++a)
            for (auto b = a + 1; b != controls.end(); ++b)
                if (Cross(a->rect, b->rect, 6) && !Holds(*a->node, *b->node))
                    Say(*b->node, "touches " + NameOf(*a->node) + " (" + a->node->binding->Place() + ")");
        for (auto a = texts.begin(); a != texts.end(); ++a)
            for (auto b = a + 1; b != texts.end(); ++b)
                if (Cross(a->rect, b->rect, 4))
                    Say(*b->node, "{} lies on {}", {Quote(b->node->text.text, 24), Quote(a->node->text.text, 24)});
        for (const Seen& mark : marks)
            for (const Seen& text : texts)
                if (Holds(*mark.node, *text.node) && Cross(mark.rect, text.rect))
                    Say(*text.node, "{} runs over the drawing at the end", {Quote(text.node->text.text, 24)});
    }

private:
    void Say(const LayoutNode& node, std::string text, std::vector<std::string> words = {}) {
        findings.push_back({node.binding->Place(), std::move(text), std::move(words)});
    }

    void Walk(const LayoutNode& node, const CanvasRect& parent, CanvasRect window) {
        CanvasRect rect{parent.x + node.x * parent.scale, parent.y + node.y * parent.scale, node.width * parent.scale,
                        node.height * parent.scale, parent.scale};
        if (node.Cuts()) window = Common(window, rect);
        if (node.look && !node.look->mark.empty()) {  // about as wide as high
            // With x 100, width 400 and height 100 the mark is 90 wide and covers 410 to 500, or
            // 100 to 190 when the page reads right to left.
            CanvasRect mark{rect.x, rect.y, rect.height * 0.9f, rect.height, 1};
            if (!page.rightToLeft) mark.x += rect.width - mark.width;
            marks.push_back({&node, mark});
        }
        if (node.kind == LayoutNode::Text && !node.text.text.empty()) WalkText(node, rect, window);
        if (node.binding->IsControl() && Cross(rect, window)) {
            // A control smaller than leastControl grows around its centre: one that is 40 too
            // narrow gains 20 on either side. Neighbours are compared by this reach, the edge of
            // the screen by the drawn rectangle.
            CanvasRect reach{.width = std::max(leastControl, rect.width),
                             .height = std::max(leastControl, rect.height)};
            reach.x = rect.x - (reach.width - rect.width) / 2;
            reach.y = rect.y - (reach.height - rect.height) / 2;
            controls.push_back({&node, reach});
            const bool scrolls = window.width < page.width;  // what is cut there is brought in by a swipe
            if (!scrolls && (rect.x < -9 || rect.x + rect.width > page.width + 9))
                Say(node, "reaches beyond the screen");
        }

        // Children are measured in units that zoom enlarges, so a node 200 high at zoom 2 offers
        // them 100.
        float inside = node.units ? node.units : node.width, high = node.height / node.zoom;
        if (&node == whole) high -= node.pad.bottom;  // which is left free for the lobby's bar
        for (const LayoutNode* child : node.children)
            if (child->Flows() && node.kind != LayoutNode::Scroll &&
                (child->x < -2 || child->x + child->width > inside + 2 || child->y + child->height > high + 2))
                Say(*child, "sticks out of what holds it");
        // Not earlier: the node's own rectangle and letters use the parent's scale, and its zoom
        // counts only for its children.
        rect.scale *= node.zoom;
        for (size_t i = 0; i < node.children.size(); ++i)
            if (SeenInside(node, i)) Walk(*node.children[i], rect, window);
    }

    /// Remembers where its letters are: capitals fill seven tenths of the line.
    void WalkText(const LayoutNode& node, const CanvasRect& rect, const CanvasRect& window) {
        if (node.text.IsCramped()) Say(node, "no room for {}", {Quote(node.text.text, 40)});
        float width = node.text.FittedWidth() * rect.scale, free = rect.width - width;
        // Size 40 on two lines at scale 1 gives 40 * 2 * 0.7 = 56; a node 100 high then has the
        // letters 22 below its top.
        float height = node.text.Size() * rect.scale * float(node.text.LineCount()) * 0.7f;
        // Start and end change sides when the page reads right to left.
        bool right = (node.aligned == LayoutNode::End) != page.rightToLeft;
        float left = node.aligned == LayoutNode::Middle ? free / 2 : right ? free : 0;
        CanvasRect letters{rect.x + left, rect.y + (rect.height - height) / 2, width, height, 1};
        if (Cross(letters, window)) texts.push_back({&node, letters});
    }

    const Page& page;
    Findings& findings;
    const LayoutNode* whole = nullptr;
    std::vector<Seen> controls, texts, marks;
};

}  // namespace

void CheckGeometry(const LayoutTree& screen, const Page& page, Findings& findings) {
    GeometryCheck(page, findings).Run(*screen.screen);
}
