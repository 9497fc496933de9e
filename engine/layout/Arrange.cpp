/*
 * Computes the rectangle of each shown element of a screen in several passes over the tree.
 * Measuring goes from the children up and finds the natural and the least length of an element;
 * giving goes from the root down and divides the actual length among the children. Widths are
 * finished before heights are measured, because the height of a text depends on how wide it is.
 * Positions are relative to the parent and in its inner units. The last passes even out the sizes
 * of labels and mirror what runs from right to left, for which the rectangles must be final.
 */
#include "engine/layout/LayoutTree.h"

namespace {

using Kind = LayoutNode::Kind;
using Edges = LayoutNode::Edges;

/// A screen on its way to its rectangles: widths inside out, then outside in, then heights in the same way.
class Arrangement {
public:
    Arrangement(const Page& page, Typesetter& type) : page(page), type(type) {}

    void Run(LayoutNode& root) {
        Inherit(root, LayoutNode::Start, {});
        MeasureWidth(root);
        root.x = 0;
        root.width = page.width;
        GiveWidth(root);
        MeasureHeight(root);
        // The root covers the page without the strips above and below: with a height of 1920, 80
        // above and 40 below, it starts at 80 and is 1800 high. Bleed later extends single
        // elements into the strips.
        root.y = root.top = page.above;
        root.height = page.height - page.above - page.below;
        GiveHeight(root);
        EvenTexts(root);
        TurnRound(root);
    }

private:
    void Inherit(LayoutNode& node, LayoutNode::Align across, std::optional<Colour> colour) {
        // An element's own colour goes before that of its look, and both before the one handed
        // down by the parent. The result is handed on to the children.
        if (node.colour)
            colour = node.colour;
        else if (node.look && node.look->text)
            colour = node.look->text;
        node.ink = colour;
        node.aligned = node.across == LayoutNode::Unsaid ? across : node.across;
        // Pad adds these for any element, but Bleed leaves them alone where an element doesn't
        // bleed, so they must start at zero.
        node.bled[0] = node.bled[1] = 0;
        EachShown(node, [&](LayoutNode& child) { Inherit(child, node.aligned, colour); });
    }

    // ---- What the elements have in common

    static bool IsText(const LayoutNode& node) { return node.kind == Kind::Text || node.kind == Kind::Input; }
    // The width in which the children are arranged. An element with `units` of 1000 that gets a
    // width of 500 still arranges them in 1000, and GiveWidth sets its zoom to 0.5.
    static float Inside(const LayoutNode& node) { return node.units ? node.units : node.width; }

    /// The padding, which is larger where the element bleeds, and at both sides if its content may not use the whole
    /// width.
    static Edges Pad(const LayoutNode& node) {
        Edges pad = node.pad;
        // With a width of 1200, a padding of 20 at each side and a `room` of 1000, the content
        // would get 1160, so both sides become 100.
        if (node.width - pad.start - pad.end > node.room) pad.start = pad.end = (node.width - node.room) / 2;
        pad.top += node.bled[0];
        pad.bottom += node.bled[1];
        return pad;
    }

    /// What lies inside hidden elements is arranged when they are shown.
    template <class Visit>
    static void EachShown(const LayoutNode& node, Visit&& visit) {
        for (LayoutNode* child : node.children)
            if (child->shown) visit(*child);
    }

    template <class Visit>
    static int EachFlowing(const LayoutNode& node, Visit&& visit) {
        // The count is also wanted on its own; some callers pass a visitor that does nothing.
        int count = 0;
        for (LayoutNode* child : node.children)
            if (child->Flows()) visit(*child), ++count;
        return count;
    }

    /// What the elements of a row or column take together, without padding.
    static void AddUp(LayoutNode& node, Axis axis) {
        // The natural length is what an element would like, the least is how far Share may squeeze
        // it. Two children of 100 and 50 with a gap of 10 come to 160.
        float natural = 0, least = 0;
        int count = EachFlowing(node, [&](LayoutNode& child) {
            natural += child.natural[axis];
            least += child.least[axis];
        });
        float gaps = node.gap[axis].least * float(std::max(0, count - 1));
        node.natural[axis] = natural + gaps;
        node.least[axis] = least + gaps;
    }

    static void TakeGreatest(LayoutNode& node, Axis axis) {
        node.natural[axis] = node.least[axis] = 0;
        EachFlowing(node, [&](LayoutNode& child) {
            node.natural[axis] = std::max(node.natural[axis], child.natural[axis]);
            node.least[axis] = std::max(node.least[axis], child.least[axis]);
        });
    }

    static void Add(LayoutNode& node, Axis axis, float more) {
        node.natural[axis] += more;
        node.least[axis] += more;
    }

    static void Set(LayoutNode& node, Axis axis, float length) { node.natural[axis] = node.least[axis] = length; }

    static float Shift(LayoutNode::Align align, float free) {
        // Free space may be negative where an element is larger than its room; one in the middle
        // then sticks out equally at both sides.
        return align == LayoutNode::Middle ? free / 2 : align == LayoutNode::End ? free : 0;
    }

    // The limit `most` holds for widths alone; heights have none.
    static float Most(const LayoutNode& node, Axis axis) { return axis == X ? node.most : INFINITY; }

    static void Put(LayoutNode& node, Axis axis, float at, float length) {
        (axis == X ? node.x : node.y) = at;
        (axis == X ? node.width : node.height) = length;
    }

    /// The length across a row or column.
    static float Stretch(const LayoutNode& node, Axis axis, float room) {
        const Length& length = node.length[axis];
        // A length in units is kept even if it exceeds the room. Otherwise the element fills the
        // room up to its limit, or takes its natural length if it is to fit.
        if (length.kind == Length::Units) return length.value;
        return std::min(room, length.kind == Length::Fit ? node.natural[axis] : Most(node, axis));
    }

    /// Divides a length among the elements of a row or column: each gets what it needs, the starred ones what is left.
    void Share(const LayoutNode& node, Axis axis, float room) {
        // Leaves the lengths in `shares` for the LineUp that follows. Starred elements begin at 0
        // and open; the others begin at their natural length and are closed.
        shares.clear();
        float taken = 0, starsLeast = 0, soft = 0, weight = 0;
        EachFlowing(node, [&](LayoutNode& child) {
            bool star = child.length[axis].kind == Length::Share;
            shares.push_back({&child, star ? 0 : child.natural[axis], star});
            if (star)
                starsLeast += child.least[axis], weight += child.length[axis].value;
            else
                taken += child.natural[axis], soft += child.natural[axis] - child.least[axis];
        });
        // The maximum keeps the unsigned size from wrapping round when there are no elements.
        room -= node.gap[axis].least * float(std::max<size_t>(shares.size(), 1) - 1);
        float over = taken + starsLeast - room;
        if (over > 0 && soft > 0)
            for (Part& part : shares)
                if (!part.open) {
                    // Elements without a star shrink in proportion to what they can spare. Lengths
                    // of 150 and 130, which may shrink to 100 and 80, in a room of 230 are 50 over
                    // with 100 to spare, so each gives half: 125 and 105. The factor stops at 1,
                    // so none falls below its least length, and what is still too long sticks out.
                    float give = (part.node->natural[axis] - part.node->least[axis]) * std::min(1.0f, over / soft);
                    part.length -= give;
                    taken -= give;
                }
        float left = room - taken;
        // Besides testing, this stores the length. The last search finds nothing and thus visits
        // all open parts, which leaves them with shares of the final rest.
        auto outOfBounds = [&](Part& part) {
            if (!part.open) return false;
            const float share = left * part.node->length[axis].value / weight;
            part.length = std::max(part.node->least[axis], std::min(share, Most(*part.node, axis)));
            return part.length != share;
        };
        // With 180 left, weights of 1 and 2 get 60 and 120. If the second needs at least 150 it is
        // closed at that, and the first gets the remaining 30 in the next round. Each round closes
        // one part, so the loop ends.
        for (;;) {  // elements that can't take their share keep their limit, and the others divide the rest
            auto fixed = std::find_if(shares.begin(), shares.end(), outOfBounds);
            if (fixed == shares.end()) break;
            fixed->open = false;
            left -= fixed->length;
            weight -= fixed->node->length[axis].value;
        }
    }

    /// Places the elements one after the other, with the lengths that they have got.
    void LineUp(const LayoutNode& node, Axis axis, float start, float room, LayoutNode::Align align) {
        // Works on what Share has just left for the same node and axis. An empty list must end
        // here, since the size less one would wrap round.
        if (shares.empty()) return;
        float between = node.gap[axis].least, gaps = float(shares.size() - 1), free = room - between * gaps;
        for (const Part& part : shares) free -= part.length;
        // A loose gap takes up the free space: three elements of 60 with a gap of 10 in a room of
        // 300 leave 100, so the gap grows to 60 and the last one ends at 300.
        if (node.gap[axis].loose && gaps > 0 && free > 0) {
            between += free / gaps;
            free = 0;
        }
        // Elements that are too long together begin at the start and run over the end, whatever
        // the alignment.
        float at = start + Shift(align, std::max(0.0f, free));
        for (const Part& part : shares) {
            Put(*part.node, axis, at, part.length);
            at += part.length + between;
        }
    }

    /// Puts one after the other at full length, however little room there is.
    static void LineUpAll(LayoutNode& node, Axis axis, float before, float after) {
        float at = before;
        EachFlowing(node, [&](LayoutNode& child) {
            Put(child, axis, at, child.natural[axis]);
            at += child.natural[axis] + node.gap[axis].least;
        });
        // The length of everything with both paddings. The gap behind the last element is taken
        // off again; without elements that would fall below `before`, hence the maximum.
        node.content = std::max(before, at - node.gap[axis].least) + after;
    }

    /// Gives an element that has `at` its place.
    static void Lay(LayoutNode& node, Axis axis, float room) {
        const Spot& spot = node.spot[axis];
        float inset = node.inset[axis];
        if (spot.kind == Spot::Fill) {
            // An element that fills its parent keeps the inset at both sides, but in the middle if
            // its limit makes it narrower.
            const float length = room - 2 * inset, most = Most(node, axis);
            return length > most ? Put(node, axis, (room - most) / 2, most) : Put(node, axis, inset, length);
        }
        float length =
            node.length[axis].kind == Length::Units ? node.length[axis].value : std::min(node.natural[axis], room);
        if (axis == Y) length = std::max(length, node.least[axis]);  // only what scrolls can be less high
        float free = room - length;
        if (spot.kind == Spot::End) return Put(node, axis, free - inset, length);
        // A part is a fraction of the free space: a length of 100 in a room of 400 with a part of
        // 0.25 and an inset of 10 begins at 300 * 0.25 + 10 = 85.
        const float before = spot.kind == Spot::Part ? spot.part : spot.kind == Spot::Middle ? 0.5f : 0;
        Put(node, axis, free * before + inset, length);
    }

    /// Whatever doesn't flow: elements with places of their own, and hidden ones.
    static void PutOthers(const LayoutNode& node, Axis axis, float inside, float start, float room) {
        // Laid elements are measured against the parent without regard to its padding, the others
        // against the room within. Free ones get a size here but no position.
        for (LayoutNode* child : node.children) {
            if (child->placing == LayoutNode::Laid)
                Lay(*child, axis, inside);
            else if (child->placing == LayoutNode::Free)
                (axis == X ? child->width : child->height) = Stretch(*child, axis, room);
            else if (!child->shown)
                Put(*child, axis, start, Stretch(*child, axis, room));
        }
    }

    struct Cells {
        int columns;
        float width, between;
    };
    // GiveWidth and EachGridRow both ask here, so that they agree on the columns. It needs the
    // node's final width.
    static Cells CellsOf(const LayoutNode& node) {
        Edges pad = Pad(node);
        float room = Inside(node) - pad.start - pad.end, between = node.gap[X].least;
        if (node.columns)
            return {node.columns, (room - between * float(node.columns - 1)) / float(node.columns), between};
        float cell = node.cell[X];
        // As many cells as fit, but at least one, with the rest spread between them: cells of 100
        // with a gap of 10 in a room of 350 make 3 columns, 25 apart. The half unit forgives
        // rounding, so that a room of 319.7 still holds 3. A single column has nothing between,
        // which also avoids a division by zero.
        int count = std::max(1, int(std::floor((room + between + 0.5f) / (cell + between))));
        return {count, cell, count > 1 ? (room - float(count) * cell) / float(count - 1) : 0};
    }

    // ---- Widths

    void MeasureWidth(LayoutNode& node) {
        EachShown(node, [this](LayoutNode& child) { MeasureWidth(child); });

        float side = node.pad.start + node.pad.end;
        if (IsText(node)) {
            // The text must be shaped before its widths are asked for.
            node.text.Shape(type);
            node.natural[X] = node.text.Width();
            node.least[X] = node.text.LeastWidth();
        } else if (node.kind == Kind::Row || node.sideways) {
            AddUp(node, X);
            Add(node, X, side);
            // What scrolls sideways can be squeezed to any width, as its content moves inside.
            if (node.sideways) node.least[X] = 0;
        } else if (node.kind == Kind::Grid) {
            TakeGreatest(node, X);
            int count = node.columns ? node.columns : std::max(1, EachFlowing(node, [](LayoutNode&) {}));
            float gaps = node.gap[X].least * float(count - 1) + side;
            if (node.columns) {
                node.natural[X] = float(count) * node.natural[X] + gaps;
                node.least[X] = float(count) * node.least[X] + gaps;
            } else {
                // Without a set number of columns a grid would like all its cells in one row, but
                // can do with a single column.
                node.natural[X] = float(count) * node.cell[X] + gaps;
                node.least[X] = node.cell[X] + side;
            }
        } else {
            TakeGreatest(node, X);
            Add(node, X, side);
        }
        // The order matters: a length in units overrides the inner units, the limit caps both, and
        // at the end the least length is held to the natural one, so that Share never finds a
        // negative amount to spare.
        if (node.units) Set(node, X, node.units);
        if (node.length[X].kind == Length::Units) Set(node, X, node.length[X].value);
        node.natural[X] = std::min(node.natural[X], node.most);
        node.least[X] = std::min(node.least[X], node.natural[X]);
    }

    void GiveWidth(LayoutNode& node) {
        float inside = Inside(node);
        // The parent, or Run for the root, must have set the width before. An element without
        // width gets 1, because GiveHeight divides by the zoom.
        node.zoom = node.width > 0 ? node.width / inside : 1;
        Edges pad = Pad(node);
        float room = inside - pad.start - pad.end;
        if (node.kind == Kind::Row) {
            Share(node, X, room);
            LineUp(node, X, pad.start, room, node.aligned);
        } else if (node.sideways) {
            LineUpAll(node, X, pad.start, pad.end);
        } else if (node.kind == Kind::Grid) {
            Cells cells = CellsOf(node);
            float step = cells.width + cells.between;
            // A last row that isn't full is shifted as a whole: 5 elements in 3 columns with a
            // step of 110 leave 2 in it, and Middle moves them by 55. If the rows come out even,
            // `last` is 0 and nothing moves.
            int count = EachFlowing(node, [](LayoutNode&) {}), last = count % cells.columns, i = 0;
            float shift = Shift(node.aligned, float(cells.columns - last) * step);
            EachFlowing(node, [&](LayoutNode& child) {
                float x = pad.start + float(i % cells.columns) * step + (i >= count - last ? shift : 0);
                Put(child, X, x, cells.width);
                ++i;
            });
        } else {
            EachFlowing(node, [&](LayoutNode& child) {
                float length = Stretch(child, X, room);
                // An element that would fill the room but for its limit stands in the middle,
                // whatever the alignment of its parent.
                bool limited = std::isfinite(child.most) &&
                               (child.length[X].kind == Length::Unsaid || child.length[X].kind == Length::Share);
                Put(child, X, pad.start + Shift(limited ? LayoutNode::Middle : node.aligned, room - length), length);
            });
        }
        PutOthers(node, X, inside, pad.start, room);
        // The children follow when this node is done, since they use the same `shares`.
        EachShown(node, [this](LayoutNode& child) { GiveWidth(child); });
    }

    // ---- Heights

    void MeasureHeight(LayoutNode& node) {
        EachShown(node, [this](LayoutNode& child) { MeasureHeight(child); });
        float side = node.pad.top + node.pad.bottom;
        if (IsText(node)) {
            Set(node, Y, node.text.HeightAt(node.width));
        } else if (node.kind == Kind::Column || (node.kind == Kind::Scroll && !node.sideways)) {
            AddUp(node, Y);
            Add(node, Y, side);
        } else if (node.kind == Kind::Grid) {
            float height = side;
            EachGridRow(node, [&](auto, auto, float high) { height += high + node.gap[Y].least; });
            // The gap behind the last row comes off again; a grid without rows keeps just its
            // padding.
            Set(node, Y, std::max(side, height - node.gap[Y].least));
        } else {
            TakeGreatest(node, Y);
            Add(node, Y, side);
        }
        // Turns the height from the node's inner units into those of its parent: content of 600 at
        // a zoom of 0.5 takes 300. A length in units is in the parent's measure already and is
        // therefore set afterwards.
        node.natural[Y] *= node.zoom;
        node.least[Y] *= node.zoom;
        if (node.kind == Kind::Scroll && !node.sideways) node.least[Y] = 0;
        if (node.length[Y].kind == Length::Units) Set(node, Y, node.length[Y].value);
    }

    /// Calls back with the children of each row and its height.
    template <class Visit>
    static void EachGridRow(const LayoutNode& node, Visit&& visit) {
        int columns = CellsOf(node).columns;
        auto end = node.children.end();
        for (auto from = node.children.begin(), to = from; from != end; from = to) {
            float high = node.cell[Y];
            int count = 0;
            // Elements that don't flow are passed over without counting, also behind a full row,
            // so a range without flowing ones arises only when the grid has none. The caller must
            // skip them in its range. Without a set cell height the tallest element decides.
            for (; to != end && (count < columns || !(*to)->Flows()); ++to)
                if ((*to)->Flows()) {
                    ++count;
                    if (!node.cell[Y]) high = std::max(high, (*to)->natural[Y]);
                }
            if (count) visit(from, to, high);
        }
    }

    void GiveHeight(LayoutNode& node) {
        // The height came in the parent's units and is turned back into the node's own, undoing
        // what MeasureHeight did.
        float inside = node.height / node.zoom;
        Edges pad = Pad(node);
        float room = inside - pad.top - pad.bottom;
        if (IsText(node)) {
            node.text.Fit(node.width, node.height);
        } else if (node.kind == Kind::Column) {
            Share(node, Y, room);
            LineUp(node, Y, pad.top, room, node.down);
        } else if (node.kind == Kind::Scroll && !node.sideways) {
            LineUpAll(node, Y, pad.top, pad.bottom);
        } else if (node.kind == Kind::Grid) {
            float y = pad.top;
            EachGridRow(node, [&](auto from, auto to, float high) {
                for (; from != to; ++from)
                    if ((*from)->Flows()) Put(**from, Y, y, high);
                y += high + node.gap[Y].least;
            });
        } else {
            EachFlowing(node, [&](LayoutNode& child) {
                float length = Stretch(child, Y, room);
                Put(child, Y, pad.top + Shift(node.down, room - length), length);
            });
        }
        PutOthers(node, Y, inside, pad.top, room);
        for (LayoutNode* child : node.children) {
            // This must come before the child's own GiveHeight, which uses the enlarged height
            // and, through Pad, the enlarged padding.
            Bleed(node, *child);
            if (child->shown) GiveHeight(*child);
        }
    }

    /// An element that bleeds and touches the safe area's edge reaches on to the screen's.
    void Bleed(const LayoutNode& parent, LayoutNode& node) {
        // Set for elements that don't bleed, too, because their descendants count on from it.
        node.top = parent.top + node.y;
        if (!node.bleed) return;
        auto touches = [](float a, float b) { return std::abs(a - b) < 1; };
        // Both edges are tested before anything moves. With 80 above, an element at 80 moves to 0
        // and grows by 80; Pad adds the same 80, so its content stays where it was.
        node.bled[0] = touches(node.top, page.above) ? page.above : 0;
        node.bled[1] = touches(node.top + node.height, page.height - page.below) ? page.below : 0;
        node.y -= node.bled[0];
        node.top -= node.bled[0];
        node.height += node.bled[0] + node.bled[1];
    }

    // ---- Both

    /// The words of controls in one row share the smallest size.
    void EvenTexts(LayoutNode& node) {
        // Inner rows come first. They would overwrite `labels` if they were visited after it is
        // filled.
        EachShown(node, [this](LayoutNode& child) { EvenTexts(child); });
        if (node.kind != Kind::Row) return;
        labels.clear();
        EachFlowing(node, [&](LayoutNode& child) {
            if (child.binding && (!child.binding->press.empty() || !child.binding->change.empty())) FindLabels(child);
        });
        for (TextBlock* label : labels) {
            float smallest = label->Scale();
            // Only labels with the same full size are compared: scales of 1, 0.8 and 0.9 all
            // become 0.8. Changing them during the search does no harm, as the smallest value
            // stays the same.
            for (TextBlock* other : labels)
                if (other->FullSize() == label->FullSize()) smallest = std::min(smallest, other->Scale());
            label->SetScale(smallest);
        }
    }
    void FindLabels(LayoutNode& node) {
        // Texts that are empty or wrap over several lines neither shrink others nor are shrunk.
        if (node.kind == Kind::Text && node.text.LineCount() == 1 && !node.text.text.empty())
            labels.push_back(&node.text);
        EachShown(node, [this](LayoutNode& child) { FindLabels(child); });
    }

    void TurnRound(LayoutNode& node) {
        // Two reasons to mirror cancel each other. In a width of 400 a child at 20 that is 100
        // wide moves to 280. Free elements are left out, as their position isn't set here.
        if ((page.rightToLeft && node.turns) != (node.backwards && node.kind != Kind::Image))
            for (LayoutNode* child : node.children)
                if (child->placing != LayoutNode::Free) child->x = Inside(node) - child->x - child->width;
        EachShown(node, [this](LayoutNode& child) { TurnRound(child); });
    }

    struct Part {
        LayoutNode* node;
        float length;
        bool open;  // may still grow or shrink
    };

    const Page& page;
    Typesetter& type;
    // Scratch lists, kept between nodes to save allocations; their content is good for one node at
    // a time.
    std::vector<Part> shares;
    std::vector<TextBlock*> labels;
};

}  // namespace

Page Page::Of(float pixelsWide, float pixelsHigh, float& scale) {
    // Up to a height of 1.4 times the width the scale follows the height alone, from 2.6 times on
    // the width alone, and in between a blend of both. 1920 by 1080 pixels give a scale of 0.5625
    // and a page about 3413 by 1920; 1080 by 2808 give a scale of 1. Both sizes must be above
    // zero.
    float match = std::clamp(1 - (pixelsHigh / pixelsWide - 1.4f) / 1.2f, 0.0f, 1.0f);
    scale = std::pow(pixelsWide / 1080, 1 - match) * std::pow(pixelsHigh / 1920, match);
    return {.width = pixelsWide / scale, .height = pixelsHigh / scale};
}

void Arrange(LayoutNode& root, const Page& page, Typesetter& type) { Arrangement(page, type).Run(root); }
