/*
 * Puts sample data into an unfolded screen, so that it shows texts, pictures and gauges without
 * the game. Fill goes over the tree in three steps: rows of samples leave their values in the
 * bindings or show and hide elements, then the state that the preview asks for shows and hides
 * more, and at last the sample of each element becomes its picture, its shown part or its text.
 * The last step reads what the first has written, so the order has to stay. A missing text or a
 * list with too few values throws a FileError that names the place.
 */
#include "engine/layout/PreviewFiller.h"

#include "engine/layout/Attributes.h"

namespace {

// Visits an element before its children.
template <class Visit>
void Each(LayoutNode& node, Visit&& visit) {
    visit(node);
    for (LayoutNode* child : node.children) Each(*child, visit);
}

/// Replaces what stands in braces where there is something to take its place.
template <class Instead>
std::string Replace(std::string_view text, Instead&& instead) {
    std::string out;
    for (size_t open; (open = text.find('{')) != std::string_view::npos;) {
        size_t close = text.find('}', open);
        if (close == std::string_view::npos) break;
        // What `instead` gives is not searched again. Braces for which it has nothing stay as they
        // are written, and so does an opening brace that is never closed.
        std::optional<std::string> other = instead(text.substr(open + 1, close - open - 1));
        out.append(text.substr(0, open)).append(other ? *other : text.substr(open, close + 1 - open));
        text.remove_prefix(close + 1);
    }
    return out.append(text);
}

}  // namespace

void PreviewFiller::Fill(LayoutTree& tree) {
    // Outer elements come first. A row also reaches fields inside an inner element that has a row
    // of its own, and the inner row then replaces those values.
    Each(*tree.root, [&](LayoutNode& node) {
        if (auto row = rows.find(&node); row != rows.end()) FillRow(node, *row->second);
    });
    // Comes after the rows, so that the state asked for wins over their "yes" and "no".
    ShowState(*tree.root);
    for (LayoutTree::Element& element : tree.elements) ShowSample(element);
}

/// Puts the values of a row into the fields below the element, by their names.
void PreviewFiller::FillRow(LayoutNode& owner, const Kit::Row& row) {
    if (auto scale = row.find("scale"); scale != row.end()) owner.scale = ReadUnits(scale->second);
    if (auto alpha = row.find("alpha"); alpha != row.end()) owner.alpha = ReadUnits(alpha->second);
    // Counts separately for each field name, and starts again for each row, so that list entries
    // take their values in the order of the tree.
    std::map<std::string_view, size_t> counts;
    Each(owner, [&](LayoutNode& node) {
        if (!node.binding) return;
        for (const Binding::Target& field : node.binding->fields)
            if (auto entry = row.find(field.name); entry != row.end())
                Put(node, field, entry->second, counts[field.name]);
    });
}

void PreviewFiller::Put(LayoutNode& node, const Binding::Target& field, std::string_view value, size_t& count) {
    // With "a;b;c" the first element of that field gets a, the second b and the third c; a fourth
    // is an error. A value without a semicolon goes to every element of that field.
    if (value.find(';') != std::string_view::npos) {  // one value for each entry of a list
        auto values = WordsOf(value, ';');
        if (count >= values.size()) throw FileError(node.binding->Place() + ": no sample for so many " + field.name);
        value = values[count++];
    }
    if (value == "yes" || value == "no") {
        node.shown = value == "yes";
    } else if (field.list && (field.name == "stars" || field.name == "redStars")) {  // the first so many are lit
        // For the value 3 the counts 1, 2 and 3 are shown, and from 4 on the stars are hidden.
        node.shown = float(++count) <= ReadUnits(value);
    } else {
        const_cast<Binding&>(*Carrier(node, value).binding).sample = value;  // the tree is still being made
    }
}

/// The element itself, or the first text, picture or gauge in it that can show the value.
LayoutNode& PreviewFiller::Carrier(LayoutNode& node, std::string_view value) {
    // Relies on the order of LayoutNode::Kind: Text, Input and Image stand last.
    if (node.kind >= LayoutNode::Text) return node;
    auto kind = kit.HasPicture(value) ? LayoutNode::Image : LayoutNode::Text;
    LayoutNode *first = nullptr, *gauge = nullptr;
    Each(node, [&](LayoutNode& each) {
        if (!first && each.kind == kind) first = &each;
        if (!gauge && each.filling != LayoutNode::Always) gauge = &each;
    });
    // A gauge is taken only if no text or picture of the wanted kind is inside. So "0.5" goes to a
    // text where there is one, and otherwise sets how much of the gauge is shown.
    return first ? *first : gauge ? *gauge : node;
}

void PreviewFiller::ShowState(LayoutNode& root) {
    // "-NAME" hides, and brackets at the end of a list's name are ignored. A field of a class
    // further out has to be written as OWNER.NAME to match.
    for (std::string_view word : WordsOf(preview.show, ',')) {
        bool show = !word.starts_with('-');
        if (!show) word.remove_prefix(1);
        if (word.ends_with("[]")) word.remove_suffix(2);
        Each(root, [&](LayoutNode& node) {
            if (node.binding)
                for (const Binding::Target& field : node.binding->fields)
                    if ((field.owner.empty() ? "" : field.owner + ".") + field.name == word) node.shown = show;
        });
    }
}

void PreviewFiller::ShowSample(LayoutTree::Element& element) {
    LayoutNode& node = element.node;
    std::string_view sample = element.binding->sample;
    if (node.kind == LayoutNode::Image) {
        if (node.filling != LayoutNode::Always)
            node.part = sample.empty() ? 1 : ReadUnits(sample);
        else if (!sample.empty())
            node.picture = sample;
    } else if (node.kind == LayoutNode::Text || node.kind == LayoutNode::Input) {
        // "12#red" shows 12 in the kit's colour red. If the kit has no such colour, the mark and
        // what follows remain part of the text.
        size_t mark = sample.rfind('#');
        if (mark != std::string_view::npos)
            if (const Colour* colour = kit.FindColour(sample.substr(mark + 1))) {
                node.colour = *colour;
                sample = sample.substr(0, mark);
            }
        if (!sample.empty())
            element.binding->textKey.clear();  // as if code had written it
        else
            sample = element.binding->textKey;
        // Without a sample the element's own text key is looked up; with neither, the text stays
        // untouched.
        if (!sample.empty()) node.text.text = Say(*element.binding, sample);
    }
}

/// KEY becomes its text, KEY|one|two also fills {0} and {1}; anything else stays as it is, but for keys in braces.
std::string PreviewFiller::Say(const Binding& binding, std::string_view value) {
    auto parts = WordsOf(value, '|');
    if (parts.empty()) return "";
    if (!IsTextKey(parts[0])) {
        // Names are looked up by the whole value, before any braces in it are replaced.
        if (auto names = kit.names.find(preview.language); names != kit.names.end())
            if (auto name = names->second.find(value); name != names->second.end()) return name->second;
        return Replace(value, [&](std::string_view inside) {
            return IsTextKey(inside) ? std::optional(Say(binding, inside)) : std::nullopt;
        });
    }
    const std::string* found = preview.text(parts[0]);
    if (!found) throw FileError(binding.Place() + ": no text \"" + std::string(parts[0]) + "\"");
    std::string text = *found;  // looking up the next text may destroy this one
    return Replace(text, [&](std::string_view inside) -> std::optional<std::string> {
        if (inside.empty() || inside[0] < '0' || inside[0] > '9') return {};
        // parts[0] is the key itself, so {0} takes parts[1]. For KEY|one, {0} becomes "one" while
        // {1} stays in braces. Arguments go through Say too and may be keys themselves.
        size_t at = size_t(inside[0] - '0') + 1;
        return at < parts.size() ? std::optional(Say(binding, parts[at])) : std::nullopt;
    });
}
