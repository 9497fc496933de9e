/*
 * Loads the kit, which is the colours, styles, looks and templates that screens refer to by name,
 * from kit.xml in one folder. The constructor walks the file from top to bottom and stores each
 * entry as it goes, and entries look up colours and base looks during that walk, so what they name
 * has to be found by then. WrongForm from the value readers is caught there and thrown on as a
 * FileError with its place. Samples are read separately by ReadSamples, and both go through Open,
 * which keeps every file it was asked for.
 */
#include "engine/layout/Kit.h"

#include "engine/layout/Attributes.h"

namespace {

/// A colour by its code or by its name in the kit.
Colour ReadColour(const Kit& kit, std::string_view text) {
    // Names go first, so a kit colour wins over a code that is spelt the same.
    if (const Colour* named = kit.FindColour(text)) return *named;
    if (auto colour = Colour::Read(text)) return *colour;
    throw WrongForm("no colour \"" + std::string(text) + "\"");
}

/// "#22356F #152250@46 #101A40": colours at their per cent of the way; those without one are spread between.
std::vector<Look::Stop> ReadFill(const Kit& kit, std::string_view text) {
    std::vector<Look::Stop> stops;
    for (std::string_view word : WordsOf(text)) {
        size_t at = word.find('@');
        // -1 marks a colour without a place. The passes below test for less than zero, so a
        // negative per cent is spread like an unplaced one.
        float place = at == std::string_view::npos ? -1 : ReadUnits(word.substr(at + 1)) / 100;
        stops.push_back({ReadColour(kit, word.substr(0, at)), place});
    }
    // The front is settled before the back, so a single colour lands at 0. With both ends placed,
    // each gap between them has a neighbour on either side.
    if (!stops.empty() && stops.front().at < 0) stops.front().at = 0;
    if (!stops.empty() && stops.back().at < 0) stops.back().at = 1;
    for (size_t i = 1; i < stops.size(); ++i) {
        if (stops[i].at >= 0) continue;
        // Finds the next placed stop, at the latest the last one, which the lines above made sure
        // has a place.
        size_t next = i;
        while (stops[next].at < 0) ++next;
        // Goes one step of the remaining way. Four colours without places start as 0, ?, ?, 1: the
        // second gets 0 + 1/3, and the third, counting from there, 1/3 + (2/3)/2 = 2/3.
        stops[i].at = stops[i - 1].at + (stops[next].at - stops[i - 1].at) / float(next - i + 1);
    }
    return stops;
}

Look::Line ReadLine(const Kit& kit, std::string_view text) {
    auto words = WordsOf(text);
    if (words.size() != 2) throw WrongForm();
    return {ReadUnits(words[0]), ReadColour(kit, words[1])};
}

Look::Shade ReadShade(const Kit& kit, std::string_view text) {
    auto words = WordsOf(text);
    if (words.size() != 2 && words.size() != 3) throw WrongForm();
    // The number next to the colour is always the second value, and the first is 0 when left out:
    // "12 dark" gives 0 and 12, "4 12 dark" gives 4 and 12.
    return {words.size() == 3 ? ReadUnits(words[0]) : 0, ReadUnits(words[words.size() - 2]),
            ReadColour(kit, words.back())};
}

void ReadHeart(Look& look, std::string_view text) {
    auto words = WordsOf(text);
    if (words.size() != 2 && words.size() != 4) throw WrongForm();
    // "across" sets `run` as well, so of the two the later attribute decides.
    look.run = Look::Run::Heart;
    look.heartX = ReadUnits(words[0]) / 100;
    look.heartY = ReadUnits(words[1]) / 100;
    // The position is in per cent, but these two are kept as written, and 0 when not given.
    look.heartWidth = words.size() == 4 ? ReadUnits(words[2]) : 0;
    look.heartHeight = words.size() == 4 ? ReadUnits(words[3]) : 0;
}

using Setters = std::map<std::string_view, void (*)(Look&, std::string_view, const Kit&)>;
// Keys are the attribute names of a Look element. A setter touches only its own fields, so
// whatever a look took over from its base stays unless it is named again.
const Setters LookSetters = {
    {"fill", [](Look& look, std::string_view v, const Kit& kit) { look.fill = ReadFill(kit, v); }},
    {"across",
     [](Look& look, std::string_view v, const Kit&) { look.run = ReadFlag(v) ? Look::Run::Across : Look::Run::Down; }},
    {"heart", [](Look& look, std::string_view v, const Kit&) { ReadHeart(look, v); }},
    {"radius",
     [](Look& look, std::string_view v, const Kit&) {
         // Both fields are written each time, so a number also undoes a "round" taken over from
         // the base look.
         look.round = v == "round";
         look.radius = look.round ? 0 : ReadUnits(v);
     }},
    {"lean", [](Look& look, std::string_view v, const Kit&) { look.lean = ReadUnits(v); }},
    {"border", [](Look& look, std::string_view v, const Kit& kit) { look.border = ReadLine(kit, v); }},
    {"frame", [](Look& look, std::string_view v, const Kit& kit) { look.frame = ReadLine(kit, v); }},
    {"light", [](Look& look, std::string_view v, const Kit& kit) { look.light = ReadLine(kit, v); }},
    {"lip", [](Look& look, std::string_view v, const Kit& kit) { look.lip = ReadLine(kit, v); }},
    {"under", [](Look& look, std::string_view v, const Kit& kit) { look.under = ReadLine(kit, v); }},
    {"shadow", [](Look& look, std::string_view v, const Kit& kit) { look.shadow = ReadShade(kit, v); }},
    {"inner", [](Look& look, std::string_view v, const Kit& kit) { look.inner = ReadShade(kit, v); }},
    {"glow", [](Look& look, std::string_view v, const Kit& kit) { look.glow = ReadShade(kit, v); }},
    {"ring", [](Look& look, std::string_view v, const Kit&) { look.ring = ReadUnits(v); }},
    {"mark", [](Look& look, std::string_view v, const Kit&) { look.mark = v; }},
    {"off", [](Look& look, std::string_view v, const Kit&) { look.off = v; }},
    {"text", [](Look& look, std::string_view v, const Kit& kit) { look.text = ReadColour(kit, v); }},
};

Font ReadFont(pugi::xml_node node) {
    // With this font the weight isn't looked at; otherwise the weight alone picks the font, bold
    // when it isn't given.
    if (std::string_view(node.attribute("font").value()) == "Bebas Neue") return Font::BebasNeue;
    std::string_view weight = node.attribute("weight").as_string("bold");
    if (weight != "bold" && weight != "regular") throw WrongForm("no weight \"" + std::string(weight) + "\"");
    return weight == "regular" ? Font::Regular : Font::NotoSans;
}

Style ReadStyle(const Kit& kit, pugi::xml_node node) {
    Style style;
    style.type.font = ReadFont(node);
    // The one number without a default: a missing attribute reads as empty text, which ReadUnits
    // refuses.
    style.type.size = ReadUnits(node.attribute("size").value());
    style.type.line = ReadUnits(node.attribute("line").as_string("1.35"));
    style.type.drop = ReadUnits(node.attribute("drop").as_string("0"));
    // Without the attribute, the colour called "text" is looked up like any other.
    style.colour = ReadColour(kit, node.attribute("colour").as_string("text"));
    style.fill = ReadFill(kit, node.attribute("fill").value());
    // Asked for first because a missing attribute would read as empty text, which is no colour;
    // the same goes for the outline, which needs two words.
    if (auto under = node.attribute("under")) style.under = ReadColour(kit, under.value());
    if (auto outline = node.attribute("outline")) style.outline = ReadLine(kit, outline.value());
    style.lean = ReadUnits(node.attribute("lean").as_string("0"));
    return style;
}

}  // namespace

// Throws FileError when the file is missing or at the first entry that can't be read, so a Kit
// that exists has read its whole file.
Kit::Kit(Reader reader, std::string path) : read(std::move(reader)), folder(std::move(path)) {
    const XmlFile* file = Open("kit.xml");
    if (!file) throw FileError(folder + "/kit.xml is missing");
    for (pugi::xml_node node : file->Root()) try {
            std::string_view kind = node.name();
            std::string name = node.attribute("name").value();
            if (kind == "Colours") {
                // Stored one by one, so a colour may be given by the name of one before it.
                for (auto colour : node.attributes()) colours[colour.name()] = ReadColour(*this, colour.value());
            } else if (kind == "Style") {
                styles[name] = ReadStyle(*this, node);
            } else if (kind == "Look") {
                ReadLook(*file, node);
            } else if (kind == "Template") {
                // A pugi node is only a handle into its document, so the template is usable only
                // as long as the XmlFile kept in `files` holds that document.
                templates[name] = node;
            } else {
                // Thrown as WrongForm so that the handler below adds the place in the file.
                throw WrongForm("the kit knows no " + std::string(kind));
            }
        } catch (const WrongForm& error) {
            // WrongForm without a message has an empty what(), hence the general words.
            throw FileError(file->Place(node) + ": " + (*error.what() ? error.what() : "a value makes no sense"));
        }
}

void Kit::ReadLook(const XmlFile& file, pugi::xml_node node) {
    std::string name = node.attribute("name").value();
    Look look;
    if (auto like = node.attribute("like")) {
        const Look* base = FindLook(like.value());
        if (!base) throw WrongForm("no look \"" + std::string(like.value()) + "\"");
        // Starts from a full copy, so later changes to this look don't reach the base.
        look = *base;
    }
    // Has to come after the copy, which brings the base's name along.
    look.name = name;
    for (auto attribute : node.attributes()) {
        std::string_view key = attribute.name();
        // These two are dealt with above and have no setter, so they would count as unknown.
        if (key == "name" || key == "like") continue;
        auto setter = LookSetters.find(key);
        if (setter == LookSetters.end())
            throw FileError(file.Place(node) + ": a look knows no \"" + std::string(key) + "\"");
        setter->second(look, attribute.value(), *this);
    }
    // Stored only once complete; a second look of the same name replaces the first.
    looks[name] = std::move(look);
}

void Kit::ReadSamples() {
    // Once something has been read, further calls do nothing. The file may be missing, and then
    // both stay empty.
    const XmlFile* file = names.empty() && samples.empty() ? Open("samples.xml") : nullptr;
    if (!file) return;
    for (pugi::xml_node node : file->Root()) {
        if (std::string_view(node.name()) == "Names") {
            Row& row = names[node.attribute("language").value()];
            // Pairs are parted by commas, so "a=1, b=2" yields "a=1" and " b=2"; the space in
            // front is taken off the name below.
            for (std::string_view pair : WordsOf(node.attribute("are").value(), ',')) {
                size_t equal = pair.find('=');
                std::string_view name = pair.substr(0, equal);
                while (name.starts_with(' ')) name.remove_prefix(1);
                // emplace leaves an existing entry alone, so the first of two equal names stands.
                row.emplace(name, pair.substr(equal + 1));
            }
            continue;
        }
        // Elements with the same name add their rows to one list, in the order of the file.
        auto& rows = samples[node.attribute("name").value()];
        for (pugi::xml_node child : node) {
            Row& row = rows.emplace_back();
            for (auto value : child.attributes()) row[value.name()] = value.value();
        }
    }
}

const XmlFile* Kit::Open(const std::string& path) {
    auto found = files.find(path);
    if (found != files.end()) {
        // A file already kept has its Open() called again each time before it is handed out.
        if (found->second) found->second->Open();
        return found->second.get();
    }
    // Reached once for each path, even for a missing file, because the null stored below is found
    // the next time.
    auto text = read(folder + "/" + path);
    auto file = text ? std::make_unique<XmlFile>(path, std::move(*text)) : nullptr;
    // `files` owns the file and callers only borrow it; the unique_ptr keeps its address steady
    // while the map grows.
    return (files[path] = std::move(file)).get();
}

// A look's name counts as a picture too. The callback may be unset, so it is tested before it is
// called.
bool Kit::HasPicture(std::string_view name) const { return FindLook(name) || (hasPicture && hasPicture(name)); }
