/*
 * Turns the attributes of screen elements, given as name and value text, into fields of a
 * LayoutNode and its Binding. SetAttribute finds the name in one table, checks that the element's
 * kind may have it, and calls the row's setter with node, binding, value and kit bundled together.
 * The setters lean on small readers that split text into words and numbers and throw WrongForm
 * when a value doesn't fit. Looks, styles and colours are found by name in the kit, so the kit has
 * to know them before an element that names them is read.
 */
#include "engine/layout/Attributes.h"

#include <charconv>

namespace {

using Element = LayoutTree::Element;
using Kind = LayoutNode::Kind;

// Indexed by Kind, and KindOf casts an index back to a Kind, so the order here has to be that of
// the enum.
constexpr std::string_view kindNames[] = {"Box", "Row", "Column", "Grid", "Scroll", "Text", "Input", "Image"};

/// One to `count` lengths; a single one counts for all.
std::array<float, 4> ReadEdges(std::string_view text, size_t count) {
    // One, two or four words pass, as far as `count` allows; none at all is an error too.
    auto words = WordsOf(text);
    if (words.empty() || words.size() > count || words.size() == 3) throw WrongForm();
    std::array<float, 4> values;
    // The words repeat until four places are filled: "8 4" gives 8, 4, 8, 4. Callers with a count
    // of 2 use just the first two.
    for (size_t i = 0; i < 4; ++i) values[i] = ReadUnits(words[i % words.size()]);
    return values;
}

// "120" is 120 units, "2*" a share of 2 and a lone "*" a share of 1. The star is cut off first
// because ReadUnits accepts nothing after the figures.
Length ReadLength(std::string_view text) {
    if (text == "fit") return {Length::Fit, 0};
    if (!text.ends_with('*')) return {Length::Units, ReadUnits(text)};
    text.remove_suffix(1);
    return {Length::Share, text.empty() ? 1 : ReadUnits(text)};
}

// Like ReadLength, but a star sets the flag and keeps a number: "20*" gives 20 and true, "*" gives
// 12 and true, "20" gives 20 and false.
Gap ReadGap(std::string_view text) {
    if (!text.ends_with('*')) return {ReadUnits(text), false};
    text.remove_suffix(1);
    return {text.empty() ? 12 : ReadUnits(text), true};
}

/// The place of a word among those of one axis; -1 when it isn't one.
int Among(std::string_view word, Axis axis) {
    // The column of a word becomes a Spot::Kind or an offset from LayoutNode::Start in the
    // callers, so both enums have to keep this order.
    constexpr std::string_view places[2][3] = {{"start", "center", "end"}, {"top", "middle", "bottom"}};
    auto found = std::find(std::begin(places[axis]), std::end(places[axis]), word);
    return found == std::end(places[axis]) ? -1 : int(found - places[axis]);
}

// Across comes before down: "center top" is read, "top center" throws. A single word sets its own
// axis and leaves the other at its default, except "fill", which sets both. An empty value still
// marks the node as Laid, with both spots at their defaults.
void ReadSpot(LayoutNode& node, std::string_view text) {
    auto words = WordsOf(text);
    if (words.size() > 2) throw WrongForm();
    node.placing = LayoutNode::Laid;
    node.spot[X] = node.spot[Y] = {};
    for (size_t i = 0; i < words.size(); ++i) {
        std::string_view word = words[i];
        // The position test makes an across word valid only in first place; the next branch takes
        // a down word only in last place.
        if (int x = Among(word, X); x >= 0 && i == 0)
            node.spot[X].kind = Spot::Kind(x);
        else if (int y = Among(word, Y); y >= 0 && i + 1 == words.size())
            node.spot[Y].kind = Spot::Kind(y);
        else if (word == "fill" && words.size() == 1)
            node.spot[X].kind = node.spot[Y].kind = Spot::Fill;
        else if (word == "fill")
            node.spot[i].kind = Spot::Fill;
        else if (word.ends_with('%') && words.size() == 2)
            node.spot[i] = {Spot::Part, ReadUnits(word.substr(0, word.size() - 1)) / 100};
        else
            throw WrongForm();
    }
}

// Unlike ReadSpot, this takes the words in either order, and a later word for the same axis
// replaces an earlier one. Both axes are reset first, so "bottom" alone leaves `across` Unsaid.
void ReadAlign(LayoutNode& node, std::string_view text) {
    node.across = LayoutNode::Unsaid;
    node.down = LayoutNode::Middle;
    for (std::string_view word : WordsOf(text)) {
        if (int x = Among(word, X); x >= 0)
            node.across = LayoutNode::Align(LayoutNode::Start + x);
        else if (int y = Among(word, Y); y >= 0)
            node.down = LayoutNode::Align(LayoutNode::Start + y);
        else
            throw WrongForm();
    }
}

// Turns a failed lookup into a WrongForm that names what was sought; otherwise it hands on a
// reference to the very object found, not a copy.
template <class T>
const T& Known(const T* found, const char* what, std::string_view name) {
    if (!found) throw WrongForm("no " + std::string(what) + " \"" + std::string(name) + "\"");
    return *found;
}

void ReadPad(LayoutNode& node, std::string_view text) {
    auto edges = ReadEdges(text, 4);
    node.pad = {edges[0], edges[1], edges[2], edges[3]};
}

void ReadPivot(LayoutNode& node, std::string_view text) {
    auto edges = ReadEdges(text, 2);
    // Pivots are written in per cent and kept as fractions: "50 100" gives 0.5 and 1, and "50"
    // gives 0.5 for both.
    node.pivot[X] = edges[0] / 100;
    node.pivot[Y] = edges[1] / 100;
}

void ReadGaps(LayoutNode& node, std::string_view text) {
    auto words = WordsOf(text);
    if (words.empty() || words.size() > 2) throw WrongForm();
    // With one word, front and back are the same, so it sets both axes.
    node.gap[X] = ReadGap(words.front());
    node.gap[Y] = ReadGap(words.back());
}

void ReadColour(LayoutNode& node, std::string_view name, const Kit& kit) {
    // An empty name takes the colour away; any other has to be a colour the kit knows by name.
    node.colour.reset();
    if (!name.empty()) node.colour = Known(kit.FindColour(name), "colour", name);
}

/// Words stand in the texts' files, in all languages; only figures and signs stand here.
void ReadText(LayoutNode& node, Binding& binding, std::string_view text) {
    // Either the key or the literal text is filled and the other emptied, so an element never
    // keeps both when the attribute is set again.
    bool isKey = IsTextKey(text);
    binding.textKey = isKey ? text : "";
    node.text.text = isKey ? "" : text;
    if (!isKey && std::any_of(text.begin(), text.end(), [](unsigned char c) { return std::isalpha(c); }))
        throw WrongForm("\"" + std::string(text) + "\" must be a key of the texts");
}

void ReadStyle(LayoutNode& node, std::string_view text, const Kit& kit) {
    auto words = WordsOf(text);
    if (words.size() > 2) throw WrongForm();
    // An empty value picks the style that is itself called "name".
    std::string_view name = words.empty() ? "name" : words[0];
    // The node keeps a pointer to the kit's style, so that style has to outlive the node.
    node.style = &Known(kit.FindStyle(name), "style", name);
    node.text.type = node.style->type;
    // This must follow the line that takes over the style's type, which would otherwise overwrite
    // the size given here. The kit's style stays as it is.
    if (words.size() == 2) node.text.type.size = ReadUnits(words[1]);
}

/// Reads OWNER.NAME, with [] for lists.
Binding::Target ReadTarget(std::string_view word) {
    Binding::Target target;
    // Everything from the bracket on is dropped before the dot is sought, so only the part in
    // front of it makes up owner and name.
    if (size_t list = word.find('['); list != std::string_view::npos) {
        target.list = true;
        word = word.substr(0, list);
    }
    // The last dot divides: "A.B.c" has the owner "A.B" and the name "c". Without a dot the owner
    // keeps its default.
    size_t dot = word.rfind('.');
    if (dot != std::string_view::npos) target.owner = word.substr(0, dot);
    target.name = word.substr(dot + 1);  // npos + 1 is 0
    if (target.name.empty()) throw WrongForm();
    return target;
}

std::vector<Binding::Target> ReadTargets(std::string_view text) {
    std::vector<Binding::Target> targets;
    for (std::string_view word : WordsOf(text)) targets.push_back(ReadTarget(word));
    return targets;
}

// Calls are parted by spaces, so an argument can't contain one. "Close" and "Close()" both end up
// with an empty argument.
std::vector<Binding::Call> ReadCalls(std::string_view text) {
    std::vector<Binding::Call> calls;
    for (std::string_view word : WordsOf(text)) {
        size_t open = word.find('(');
        Binding::Call call{ReadTarget(word.substr(0, open)), {}};
        if (open != std::string_view::npos) {
            if (!word.ends_with(')')) throw WrongForm();
            // For "Open(3)" `open` is 4 and the size 7, which leaves one character, "3". The check
            // for the closing bracket above keeps this length from going below zero.
            call.argument = word.substr(open + 1, word.size() - open - 2);
        }
        calls.push_back(std::move(call));
    }
    return calls;
}

void ReadValues(Binding& binding, std::string_view text) {
    binding.values.clear();
    for (std::string_view word : WordsOf(text)) {
        // The first sign divides, so a value may hold further ones: "a=1=2" sets a to "1=2".
        size_t equal = word.find('=');
        if (equal == std::string_view::npos) throw WrongForm();
        binding.values.emplace_back(ReadTarget(word.substr(0, equal)), word.substr(equal + 1));
    }
}

template <class T>
T OneOf(std::string_view text, std::initializer_list<std::string_view> words) {
    auto found = std::find(words.begin(), words.end(), text);
    if (found == words.end()) throw WrongForm();
    // The result is the word's place in the list, so callers have to list the words in the order
    // of the enum's values; for bool that is "no", then "yes".
    return T(found - words.begin());
}

/// A value on its way into an element.
struct To {
    LayoutNode& node;
    Binding& binding;
    std::string_view value;
    const Kit& kit;
};

// The setters are lambdas without captures, which is what lets them be plain function pointers in
// a constexpr table.
struct Attribute {
    std::string_view name;
    unsigned kinds;  // of elements that know it
    void (*set)(To to);
};

constexpr unsigned Of(std::initializer_list<Kind> kinds) {
    unsigned bits = 0;
    for (Kind kind : kinds) bits |= 1u << kind;
    return bits;
}
// One bit for each of the eight kinds; a ninth would need a wider mask here.
constexpr unsigned all = 0xFF;
constexpr unsigned lists = Of({Kind::Row, Kind::Column, Kind::Grid, Kind::Scroll});
constexpr unsigned holders = lists | Of({Kind::Box});
constexpr unsigned texts = Of({Kind::Text, Kind::Input});

constexpr Attribute attributes[] = {
    // Size and place
    {"width", all, [](To to) { to.node.length[X] = ReadLength(to.value); }},
    {"height", all, [](To to) { to.node.length[Y] = ReadLength(to.value); }},
    {"max", all, [](To to) { to.node.most = ReadUnits(to.value); }},
    {"units", all, [](To to) { to.node.units = ReadUnits(to.value); }},
    {"at", all, [](To to) { ReadSpot(to.node, to.value); }},
    {"inset", all, [](To to) { std::copy_n(ReadEdges(to.value, 2).begin(), 2, to.node.inset); }},
    {"bleed", all, [](To to) { to.node.bleed = ReadFlag(to.value); }},
    {"shown", all, [](To to) { to.node.shown = to.value.empty() || ReadFlag(to.value); }},
    {"alpha", all, [](To to) { to.node.alpha = ReadUnits(to.value); }},
    {"scale", all, [](To to) { to.node.scale = ReadUnits(to.value); }},
    {"pivot", all, [](To to) { ReadPivot(to.node, to.value); }},

    // What lies inside
    {"pad", holders, [](To to) { ReadPad(to.node, to.value); }},
    {"gap", lists, [](To to) { ReadGaps(to.node, to.value); }},
    {"align", all, [](To to) { ReadAlign(to.node, to.value); }},
    {"room", holders & ~Of({Kind::Grid}), [](To to) { to.node.room = ReadUnits(to.value); }},
    {"sideways", Of({Kind::Scroll}), [](To to) { to.node.sideways = ReadFlag(to.value); }},
    {"columns", Of({Kind::Grid}), [](To to) { to.node.columns = std::max(1, int(ReadUnits(to.value))); }},
    {"cell", Of({Kind::Grid}), [](To to) { std::copy_n(ReadEdges(to.value, 2).begin(), 2, to.node.cell); }},
    {"mirror", holders | Of({Kind::Image}),
     [](To to) {
         to.node.turns = to.node.backwards = OneOf<bool>(to.value, {"no", "yes"});
     }},

    // Look
    {"look", holders,
     [](To to) { to.node.look = to.value.empty() ? nullptr : &Known(to.kit.FindLook(to.value), "look", to.value); }},
    {"colour", all & ~Of({Kind::Grid}), [](To to) { ReadColour(to.node, to.value, to.kit); }},
    {"clip", (holders | Of({Kind::Image})) & ~Of({Kind::Scroll}),
     [](To to) {
         to.node.clip = OneOf<LayoutNode::Clipping>(to.value, {"no", "yes", "shape", "hole"});
     }},
    {"text", texts, [](To to) { ReadText(to.node, to.binding, to.value); }},
    {"style", texts, [](To to) { ReadStyle(to.node, to.value, to.kit); }},
    {"lines", Of({Kind::Text}), [](To to) { to.node.text.most = int(ReadUnits(to.value)); }},
    {"shade", Of({Kind::Text}), [](To to) { to.node.shade = ReadFlag(to.value); }},
    {"picture", Of({Kind::Image}), [](To to) { to.node.picture = to.value; }},
    {"fit", Of({Kind::Image}),
     [](To to) {
         to.node.fitting = OneOf<LayoutNode::Fitting>(to.value, {"whole", "cover", "stretch"});
     }},
    {"filled", Of({Kind::Image}),
     [](To to) {
         // The empty word stands first, so an empty value gives the filling with the value 0.
         to.node.filling = OneOf<LayoutNode::Filling>(to.value, {"", "yes", "round"});
     }},

    // What code sees
    {"name", all, [](To to) { to.binding.fields = ReadTargets(to.value); }},
    {"place", all,
     [](To to) {
         // Writes the same field as "name", so whichever of the two is set last decides the
         // targets.
         to.binding.fields = ReadTargets(to.value);
         to.binding.isPlace = true;
         // A place starts hidden; a "shown" set after it can still change that.
         to.node.shown = false;
     }},
    {"class", all, [](To to) { to.binding.type = to.value; }},
    {"set", all, [](To to) { ReadValues(to.binding, to.value); }},
    {"press", all, [](To to) { to.binding.press = ReadCalls(to.value); }},
    {"hold", all, [](To to) { to.binding.hold = ReadCalls(to.value); }},
    {"release", all, [](To to) { to.binding.release = ReadCalls(to.value); }},
    {"change", all, [](To to) { to.binding.change = ReadCalls(to.value); }},
    {"on", all, [](To to) { to.binding.on = ReadFlag(to.value); }},
    {"awake", all, [](To to) { to.binding.awake = ReadFlag(to.value); }},
    {"shows", all, [](To to) { to.binding.shows = to.value; }},
    {"group", Of({Kind::Row}), [](To to) { to.binding.group = ReadFlag(to.value); }},
    {"template", all, [](To to) { to.binding.isTemplate = ReadFlag(to.value); }},
    {"sample", all, [](To to) { to.binding.sample = to.value; }},
};

}  // namespace

std::optional<Kind> KindOf(std::string_view element) {
    auto found = std::find(std::begin(kindNames), std::end(kindNames), element);
    if (found == std::end(kindNames)) return {};
    return Kind(found - kindNames);
}

std::string_view NameOf(Kind kind) { return kindNames[kind]; }

// An unknown name or a kind that lacks the attribute gives false, while a bad value throws
// WrongForm, so callers have to handle both. The element must have its binding by now, since it is
// dereferenced for every setter.
bool SetAttribute(Element& element, std::string_view name, std::string_view value, const Kit& kit) {
    for (const Attribute& attribute : attributes)
        if (attribute.name == name) {
            // The shift binds tighter than the `&`, so this tests the bit that Of() set for the
            // kind.
            if (!(attribute.kinds >> element.node.kind & 1)) return false;
            attribute.set({element.node, *element.binding, value, kit});
            return true;
        }
    return false;
}

// The words are views into `text`, which has to outlive them. Separators in a row, or at either
// end, yield no empty words.
std::vector<std::string_view> WordsOf(std::string_view text, char between) {
    std::vector<std::string_view> words;
    while (!text.empty()) {
        size_t end = std::min(text.find(between), text.size());
        if (end) words.push_back(text.substr(0, end));
        // Skips the separator too; after the last word there is none, and the limit keeps the cut
        // within the text.
        text.remove_prefix(std::min(end + 1, text.size()));
    }
    return words;
}

float ReadUnits(std::string_view text) {
    float value = 0;
    // from_chars ignores the locale and takes no leading space or plus sign. A minus is fine.
    auto [end, error] = std::from_chars(text.data(), text.data() + text.size(), value, std::chars_format::fixed);
    // The whole text must be used up, so "12px" and "1e3" fail, as does an empty text. The last
    // test is for "inf" and "nan", which from_chars does parse.
    if (error != std::errc() || end != text.data() + text.size() || !std::isfinite(value)) throw WrongForm();
    return value;
}

// Empty counts as no; "shown" deals with its empty value itself because there it means yes.
bool ReadFlag(std::string_view text) { return !text.empty() && OneOf<bool>(text, {"no", "yes"}); }

bool IsTextKey(std::string_view text) {
    size_t table = text.find("_Lang.");
    auto isWord = [](char c) { return std::isalnum(static_cast<unsigned char>(c)) || c == '_'; };
    // The 6 is the length of "_Lang.". Both sides need at least one character, and only letters,
    // digits and underscores: "Menu_Lang.play" is a key, "Menu_Lang." and "Menu_Lang.a.b" are not.
    return table != std::string_view::npos && table > 0 && table + 6 < text.size() &&
           std::all_of(text.begin(), text.begin() + ptrdiff_t(table), isWord) &&
           std::all_of(text.begin() + ptrdiff_t(table) + 6, text.end(), isWord);
}
