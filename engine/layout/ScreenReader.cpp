/*
 * Turns the XML file of a screen into a LayoutTree, with templates, conditions, counts and other
 * screens' files unfolded. Unfold is the centre: it makes an element of a built-in kind with Make,
 * or lets Use unfold a template or a screen, which leads back to Unfold; then it sets the
 * attributes that are left. When the tree stands, FindOwners works out to which class each element
 * belongs. After that a preview is surrounded and filled with samples, while for the game empty
 * bindings are dropped. A reader serves for one screen; Kit::Screen keeps the trees made for the
 * game and builds those of previews anew.
 */
#include "engine/layout/Attributes.h"
#include "engine/layout/PreviewFiller.h"

/// Reads one screen and replaces templates by what they stand for.
class ScreenReader {
public:
    ScreenReader(Kit& kit, const Preview* preview) : kit(kit), preview(preview) {}

    LayoutTree Read(const std::string& name) {
        const XmlFile* file = kit.Open(name + ".xml");
        if (!file) throw FileError("no screen \"" + name + "\"");
        trail = {name};
        own = TemplatesOf(*file);
        Element& screen = Single({*file, file->Root()}, {}, {});
        BecomeScreen(screen, name);
        tree.screen = tree.root = &screen.node;
        // Needs the whole tree, since the owner depends on the classes above, and has to run
        // before bindings are dropped, since it reads the binding of every node it visits.
        FindOwners(screen.node, 0, 0);
        if (preview) {
            Surround(*file, screen);
            PreviewFiller(kit, *preview, rows).Fill(tree);
        } else {
            for (Element& element : tree.elements)  // thousands, which stay in memory while the game runs
                if (element.binding->SaysNothing()) element.node.binding = nullptr, element.binding.reset();
        }
        // The tree is a member, so it has to be moved by hand; it can't be copied because it owns
        // its bindings. The elements keep their addresses, and so the pointers between nodes stay
        // valid.
        return std::move(tree);
    }

private:
    using Element = LayoutTree::Element;
    using Elements = std::vector<Element*>;
    /// A handful of names with what they stand for. The names are those of the kept files.
    class Values : public std::vector<std::pair<std::string_view, std::string>> {
    public:
        iterator Find(std::string_view name) {
            return std::find_if(begin(), end(), [=](auto& entry) { return entry.first == name; });
        }
        const std::string* Get(std::string_view name) const {
            auto found = const_cast<Values*>(this)->Find(name);
            return found == end() ? nullptr : &found->second;
        }
        void Set(std::string_view name, std::string value) {
            if (auto found = Find(name); found != end())
                found->second = std::move(value);
            else
                emplace_back(name, std::move(value));
        }
    };

    /// Where something stands.
    struct Written {
        const XmlFile& file;
        pugi::xml_node node;
    };
    [[noreturn]] static void Fail(const Written& at, const std::string& what) {
        throw FileError(at.file.Place(at.node) + ": " + what);
    }
    /// Unfolds something that has to be a single element: a screen, or the body of a template.
    Element& Single(const Written& at, const Values& values, const Elements& slots) {
        const Elements elements = Unfold(at, values, slots);
        // An `if` that fails on the outermost element leaves none, and a `count` may give several;
        // both end here.
        if (elements.size() != 1) Fail(at, "must be one element");
        return *elements[0];
    }

    struct OwnTemplates {
        const XmlFile* file = nullptr;
        Kit::Named<pugi::xml_node> templates;
    };
    static OwnTemplates TemplatesOf(const XmlFile& file) {
        OwnTemplates own{&file, {}};
        // If two templates of a file have the same name, the later one counts.
        for (pugi::xml_node node : file.Root().children("Template"))
            own.templates[node.attribute("name").value()] = node;
        return own;
    }

    /// A root's name is a field of its own class.
    void BecomeScreen(Element& element, const std::string& name) const {
        if (element.binding->type.empty()) element.binding->type = name;
        if (preview && !element.binding->awake) element.binding->awake = false;
        // Use calls this before the attributes of the place are set. So the root's own name moves
        // to its class, and `fields` is empty for what the place adds.
        element.binding->ownFields = std::move(element.binding->fields);
        element.binding->fields.clear();
    }

    Elements Unfold(const Written& at, const Values& outer, const Elements& slots) {
        std::string_view tag = at.node.name();
        if (tag == "Preview") return preview ? UnfoldInside(at, outer, slots) : Elements();
        // Tested before anything is unfolded, with the parameters from outside: {i} and {n} of
        // this element's own `count` are not known here.
        if (auto condition = at.node.attribute("if"); condition && !Holds(Put(at, condition.value(), outer))) return {};
        if (tag == "Slot") return slots;

        bool counted = at.node.attribute("count"), copied = at.node.attribute("template");
        int copies = 1;
        // `template` goes before `count`. A preview gets one copy for each row of the sample set,
        // thus none for an unknown set; the game gets a single one, hidden further down.
        if (copied)
            copies = preview ? int(RowsOf(at.node.attribute("sample").value()).size()) : 1;
        else if (counted)
            copies = int(Number(at, Put(at, at.node.attribute("count").value(), outer)));

        Elements out;
        Values numbered;
        if (counted) numbered = outer;
        for (int i = 0; i < copies; ++i) {
            if (counted) {
                // With count="3", {i} runs through 0, 1, 2 and {n} through 1, 2, 3, both in the
                // attributes and in everything inside.
                numbered.Set("i", std::to_string(i));
                numbered.Set("n", std::to_string(i + 1));
            }
            const Values& values = counted ? numbered : outer;
            Values given = AttributesOf(at, values);
            // Only the first copy keeps the name that is written here.
            if (i && copied) std::erase_if(given, [](auto& entry) { return entry.first == "name"; });
            // Has to be found before Use, which takes `sample` out of `given` if the template has
            // a parameter of that name.
            const Kit::Row* row = preview ? RowOf(given, i) : nullptr;
            Element& element = KindOf(tag) ? Make(at, values, slots) : Use(at, values, slots, given);
            // These come after the template's own attributes have been set on the same element.
            // For a template only those are left that are none of its parameters.
            for (auto& [name, value] : given) Set(at, element, name, value);
            if (element.node.kind == LayoutNode::Grid && !element.node.columns && element.node.cell[X] <= 0)
                Fail(at, "a Grid needs columns or a cell");
            if (copied && preview) element.binding->isTemplate = false;  // shown like a copy that code would make
            if (copied && !preview) element.node.shown = false;
            if (row) rows[&element.node] = row;
            out.push_back(&element);
        }
        return out;
    }

    Elements UnfoldInside(const Written& at, const Values& values, const Elements& slots) {
        Elements out;
        if (rootOnly) return out;
        bool root = at.node == at.file.Root();
        for (pugi::xml_node child : at.node) {
            std::string_view tag = child.name();
            // The root's templates are collected by TemplatesOf and its previews by Surround.
            // Deeper down, a Preview is unfolded where it stands.
            if (root && (tag == "Template" || tag == "Preview")) continue;
            for (Element* element : Unfold({at.file, child}, values, slots)) out.push_back(element);
        }
        return out;
    }

    Element& Make(const Written& at, const Values& values, const Elements& slots) {
        // A deque doesn't move its elements when it grows at the end, so this reference and all
        // node pointers survive the children made below.
        Element& element = tree.elements.emplace_back();
        element.node.kind = *KindOf(at.node.name());
        element.node.binding = element.binding.get();
        // Inside a template the place is where the outermost template was used, not the line of
        // the template's body.
        element.binding->file = site.file ? site.file : &at.file;
        element.binding->offset = site.file ? site.offset : at.node.offset_debug();
        // Texts begin with the style called "name". A `style` attribute replaces it, as Unfold
        // sets attributes after this.
        if (element.node.kind == LayoutNode::Text || element.node.kind == LayoutNode::Input)
            Set(at, element, "style", "name");
        for (Element* child : UnfoldInside(at, values, slots)) element.node.children.push_back(&child->node);
        return element;
    }

    /// What a template or another screen's file stands for. Takes the template's parameters out of `given`.
    Element& Use(const Written& at, const Values& values, const Elements& slots, Values& given) {
        std::string tag = at.node.name();
        if (std::find(trail.begin(), trail.end(), tag) != trail.end()) Fail(at, tag + " contains itself");
        // Comes before the trail, `own` and `site` change: what is written inside the tag uses the
        // parameters and templates of the place where it stands. This also allows a template
        // within the content of the same template, which is no endless loop.
        Elements inside = UnfoldInside(at, values, slots);

        const auto [from, found] = TemplateFor(at, tag);
        // The first child of a template is its body; of a screen's file it is the root. A screen
        // has no parameters, so all attributes in `given` are set on its root.
        const Written body{*from, found ? found.first_child() : from->Root()};
        const Values parameters = found ? ParametersOf(found, given) : Values();

        OwnTemplates outerOwn;
        Site outerSite = site;
        if (!site.file) site = {&at.file, at.node.offset_debug()};
        // Another screen sees its own templates instead of those of this file. A template leaves
        // `own` alone, so even one of the kit can use templates of the file being read.
        if (!found) outerOwn = std::exchange(own, TemplatesOf(*from));
        trail.push_back(tag);
        // Only for the game, and only if nothing is written inside the tag: an element with
        // `place` gets just the root of its screen. `rootOnly` then keeps UnfoldInside from going
        // deeper, also through templates at that root.
        const bool later = !found && !preview && !at.node.first_child() && given.Get("place");
        const bool outerRootOnly = std::exchange(rootOnly, rootOnly || later);
        Element& element = Single(body, parameters, inside);
        rootOnly = outerRootOnly;
        trail.pop_back();
        if (later) element.binding->later = from;
        if (!found) own = std::move(outerOwn);
        site = outerSite;

        // The type is still the template's own here, as the attributes of the place are set later.
        // If the place names a `class` itself, the content belongs to that class and needs no
        // entry. Content handed on through several templates is entered by the outermost last, and
        // that entry stays.
        if (!found)
            BecomeScreen(element, tag);
        else if (!element.binding->type.empty() && !given.Get("class"))
            for (Element* child : inside) outside[&child->node] = &element.node;
        return element;
    }

    /// Finds a template: one of the file's own, one of the kit's, or another screen's file, for which there is no node.
    std::pair<const XmlFile*, pugi::xml_node> TemplateFor(const Written& at, const std::string& tag) {
        // A file's own template hides one of the kit with the same name, and both hide a screen.
        // Built-in kinds never get here.
        if (auto mine = own.templates.find(tag); mine != own.templates.end()) return {own.file, mine->second};
        if (auto kits = kit.templates.find(tag); kits != kit.templates.end())
            return {kit.Open("kit.xml"), kits->second};
        const XmlFile* screen = kit.Open(tag + ".xml");
        if (!screen) Fail(at, "no element \"" + tag + "\"");
        return {screen, {}};
    }

    /// A template's own attributes are its parameters with what they usually are.
    static Values ParametersOf(pugi::xml_node found, Values& given) {
        Values parameters;
        for (auto attribute : found.attributes()) {
            std::string_view name = attribute.name();
            if (name == "name") continue;
            auto said = given.Find(name);
            // If the template has tone="red" and the place says tone="blue" alpha="0.5", the
            // parameter becomes blue and only `alpha` is left in `given`.
            parameters.emplace_back(name, said == given.end() ? attribute.value() : std::move(said->second));
            if (said != given.end()) given.erase(said);
        }
        return parameters;
    }

    // Works on text whose parameters are already filled in. With an equals sign both sides are
    // compared without the spaces around them; otherwise anything but nothing and "no" holds.
    static bool Holds(std::string_view condition) {
        auto trim = [](std::string_view text) {
            while (text.starts_with(' ')) text.remove_prefix(1);
            while (text.ends_with(' ')) text.remove_suffix(1);
            return text;
        };
        size_t equal = condition.find('=');
        if (equal != std::string_view::npos)
            return trim(condition.substr(0, equal)) == trim(condition.substr(equal + 1));
        return !trim(condition).empty() && trim(condition) != "no";
    }

    /// Puts parameters into their places: {NAME}.
    static std::string Put(const Written& at, std::string_view text, const Values& values) {
        std::string out;
        while (!text.empty()) {
            size_t open = std::min(text.find('{'), text.size());
            out += text.substr(0, open);
            text.remove_prefix(open);
            if (text.empty()) break;
            size_t close = text.find('}');
            std::string_view name = close == std::string_view::npos ? "" : text.substr(1, close - 1);
            bool parameter =
                !name.empty() && std::isalpha(static_cast<unsigned char>(name[0])) &&
                std::all_of(name.begin(), name.end(), [](unsigned char c) { return std::isalnum(c) || c == '_'; });
            // A parameter begins with a letter and has only letters, digits and underscores. So
            // {0} and {TABLE.KEY} pass through unchanged, for PreviewFiller::Say to fill in. Only
            // the brace is taken here, and the search goes on right behind it.
            if (!parameter) {
                out += '{';
                text.remove_prefix(1);
                continue;
            }
            const std::string* value = values.Get(name);
            if (!value) Fail(at, "no parameter {" + std::string(name) + "}");
            // Goes straight to the result, so braces inside a value are not filled in again.
            out += *value;
            text.remove_prefix(close + 1);
        }
        return out;
    }

    static float Number(const Written& at, std::string_view text) {
        try {
            return ReadUnits(text);
        } catch (const WrongForm&) {
            Fail(at, "\"" + std::string(text) + "\" is no number");
        }
    }

    static Values AttributesOf(const Written& at, const Values& values) {
        Values given;
        for (auto attribute : at.node.attributes()) {
            std::string_view name = attribute.name();
            // `if` and `count` have been dealt with by Unfold; `size` is split up below.
            if (name == "if" || name == "count" || name == "size") continue;
            std::string value = Put(at, attribute.value(), values);
            // Empty values of these four count as not written, so that a template can hand on a
            // parameter that was left empty. Other attributes are kept even when empty.
            bool mayBeEmpty = name != "name" && name != "text" && name != "sample" && name != "press";
            if (mayBeEmpty || !value.empty()) given.emplace_back(name, std::move(value));
        }
        if (auto size = at.node.attribute("size")) {
            std::string value = Put(at, size.value(), values);
            auto words = WordsOf(value);
            if (words.empty() || words.size() > 2) Fail(at, "size=\"" + value + "\" makes no sense");
            // size="100 50" gives width 100 and height 50, a single word gives both, and "-"
            // leaves its side unsaid. A `width` or `height` written out goes before it.
            if (words.front() != "-" && !given.Get("width")) given.emplace_back("width", words.front());
            if (words.back() != "-" && !given.Get("height")) given.emplace_back("height", words.back());
        }
        return given;
    }

    void Set(const Written& at, Element& element, std::string_view name, std::string_view value) {
        try {
            if (!SetAttribute(element, name, value, kit))
                Fail(at, std::string(NameOf(element.node.kind)) + " knows no \"" + std::string(name) + "\"");
        } catch (const WrongForm& error) {
            // An error without words of its own is told with the attribute and its value.
            Fail(at,
                 *error.what() ? error.what() : std::string(name) + "=\"" + std::string(value) + "\" makes no sense");
        }
    }

    /// What is put into a template belongs to the class where it is written. `classes` begin above the node, and the
    /// `owner`th of them owns it.
    void FindOwners(LayoutNode& node, size_t classes, size_t owner) {
        // The template's root lies above its content and has been visited, so its owner is known
        // by now.
        if (auto written = outside.find(&node); written != outside.end()) owner = owners[written->second];
        Binding& binding = const_cast<Binding&>(*node.binding);  // still ours
        // Say a screen holds a template whose root begins a class. Content put into it has two
        // classes above, but its owner is the first, so 2 - 1 = 1 class is passed over. What the
        // template itself has inside gets 2 - 2 = 0.
        binding.outside = int(classes - owner);
        // Only previews ask for it. If it stayed, SaysNothing would be false and the binding would
        // be kept for nothing else.
        if (!preview) binding.awake.reset();
        if (!binding.type.empty()) {
            // The element that begins a class still belongs to the class outside; only its
            // children get the new one.
            owners[&node] = owner;
            owner = ++classes;
        }
        for (LayoutNode* child : node.children) FindOwners(*child, classes, owner);
    }

    // ---- Previews

    /// What stands behind (if first) or before the screen.
    void Surround(const XmlFile& file, Element& screen) {
        // This new root has no binding in its node, so walks over a preview's tree have to check
        // for that. `tree.screen` still points to the screen itself.
        Element& around = tree.elements.emplace_back();
        tree.root = &around.node;
        auto& children = around.node.children;
        size_t behind = 0;
        bool first = true;
        for (pugi::xml_node node : file.Root()) {
            std::string_view tag = node.name();
            if (tag == "Template") continue;
            if (tag == "Preview") {
                for (std::string_view state : WordsOf(node.attribute("states").value()))
                    tree.states.emplace_back(state);
                for (Element* element : UnfoldInside({file, node}, {}, {})) children.push_back(&element->node);
                // Only a Preview that comes before everything but templates stands behind the
                // screen. If it has two elements and a later Preview has one, `behind` is 2 and
                // the screen is put in as the third of four children.
                if (first) behind = children.size();
            }
            first = false;
        }
        children.insert(children.begin() + ptrdiff_t(behind), &screen.node);
    }

    // The set's name ends at the dot, so SET and SET.2 find the same rows.
    const std::vector<Kit::Row>& RowsOf(std::string_view sample) const {
        static const std::vector<Kit::Row> none;
        auto found = kit.samples.find(sample.substr(0, sample.find('.')));
        return found == kit.samples.end() ? none : found->second;
    }

    /// SET takes one row after the other, SET.2 a certain one.
    const Kit::Row* RowOf(const Values& given, int copy) const {
        const std::string* sample = given.Get("sample");
        if (!sample) return nullptr;
        const auto& set = RowsOf(*sample);
        if (set.empty()) return nullptr;
        size_t dot = sample->find('.');
        int at = dot == std::string::npos ? copy : std::atoi(sample->c_str() + dot + 1);
        // Rows are counted from 0 and begin again after the last: SET.2 is the third of five rows,
        // and copy 3 of a set with two rows takes row 1.
        return &set[size_t(at) % set.size()];
    }

    struct Site {
        const XmlFile* file = nullptr;
        ptrdiff_t offset = 0;
    };

    Kit& kit;
    const Preview* preview;
    LayoutTree tree;
    OwnTemplates own;                // of the file being read
    std::vector<std::string> trail;  // what is being unfolded
    Site site;                       // the outermost template being unfolded
    bool rootOnly = false;           // the rest waits for Kit::Whole
    /// What was put into a template, and the template's root, which begins a class.
    std::unordered_map<LayoutNode*, LayoutNode*> outside;
    // For each element that begins a class, the number of the class to which it belongs itself; 0
    // stands for none above.
    std::unordered_map<LayoutNode*, size_t> owners;
    PreviewFiller::Rows rows;
};

const LayoutTree& Kit::Screen(const std::string& name) {
    auto found = screens.find(name);
    if (found == screens.end()) {
        // Stored only when reading has succeeded, so after an error the next call reads again.
        // References given out stay valid when more screens come, since a map doesn't move its
        // entries.
        found = screens.emplace(name, ScreenReader(*this, nullptr).Read(name)).first;
        // The files are closed but stay in `files`, because bindings point to them.
        for (const auto& [path, file] : files)
            if (file && path != "kit.xml") file->Close();  // the kit's templates are needed by the next screen
    }
    return found->second;
}

// An element without `later` is complete and comes back as it is. Otherwise the file's name
// without folder and ending is the screen's name, and the result is the root of that screen's own
// tree, which is read at the first call.
const LayoutNode& Kit::Whole(const LayoutNode& node) {
    const XmlFile* file = node.binding ? node.binding->later : nullptr;
    return file ? *Screen(std::filesystem::path(file->Name()).stem()).screen : node;
}

// The samples have to be there before the reader looks for rows. The tree goes to the caller and
// is not kept in `screens`, which holds only those for the game.
LayoutTree Kit::Screen(const std::string& name, const Preview& preview) {
    ReadSamples();
    return ScreenReader(*this, &preview).Read(name);
}
