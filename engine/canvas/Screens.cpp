/*
 * Turns the node trees that the kit reads from screen files into objects with elements, controls
 * and classes. Builder works in two passes: Add creates the objects from the outside in and lists
 * them in `made`, then Bind fills fields and connects operations, when their targets exist. A
 * screen inside a screen gets an Unmade in its place, which keeps the node and builds the rest
 * when it is first shown or when Screens::Make asks for it. Objects keep pointers to their nodes,
 * so the trees must outlive them.
 */
#include "engine/canvas/Screens.h"

#include "engine/canvas/Canvas.h"
#include "engine/canvas/Controls.h"
#include "engine/core/Log.h"
#include "engine/core/Loop.h"

namespace {

Element* MakeElement(LayoutNode::Kind kind) {
    switch (kind) {
        case LayoutNode::Text:
            return new Text;
        case LayoutNode::Input:
            return new Input;
        case LayoutNode::Image:
            return new Image;
        case LayoutNode::Scroll:
            return new Scroll;
        default:
            return new Element;
    }
}

/// Stands in the place of a screen until the screen is made.
class Unmade : public Component {
public:
    explicit Unmade(const LayoutNode& node) : node(&node) {}
    void Make();

private:
    /// Comes when the place is shown for the first time. Nothing inside may come to life before the whole screen is
    /// there.
    void Created() override {
        // The node is null once Make has run, for instance through Screens::Make while the place
        // was still hidden.
        if (!node) return;
        object().SetActive(false);
        Make();
        object().SetActive(true);
    }

    const LayoutNode* node;
};

/// Builds the objects of a tree of nodes, then fills the fields and binds the controls of the classes that begin there.
class Builder {
public:
    Object* Build(const LayoutNode& node, Object* parent) {
        Object* object = Add(node, parent);
        // Binding waits until the whole tree stands, since a toggle may show an object that comes
        // later in the file.
        for (Made& one : made) Bind(one);
        return object;
    }
    /// Fills a place that was left empty until now.
    void BuildInside(const LayoutNode& node, Object& place) {
        // The first build made the place's element without its class. The class has to join before
        // the children are added, because they look upwards for it as their owner.
        if (Component* own = MakeClass(*node.binding)) AddClass(*place.Get<Element>(), place, own);
        AddInside(node, *place.Get<Element>(), Made::Inside);
        for (Made& one : made) Bind(one);
    }

private:
    struct Made {
        Element* element;
        const Binding* binding;
        enum Part { Whole, Place, Inside } part;  // of a screen that is made later, first its place, then the rest
    };

    // Makes further copies of an object from its node. Each copy gets a Builder of its own, so
    // toggles in it find only objects of the same copy.
    struct Template : Blueprint {
        const LayoutNode* node;
        explicit Template(const LayoutNode* node) : node(node) {}
        Object* Build(Object* parent) const override {
            Assembly assembly;
            Object* copy = Builder().Build(*node, parent);
            // Add leaves templates and hidden nodes inactive, and the copy comes from the same
            // node.
            copy->SetActive(true);
            return copy;
        }
    };

    Object* Add(const LayoutNode& node, Object* parent) {
        const Binding& binding = BindingOf(node);
        // In a preview, a hidden element whose class is left out is put off too, so its inside is
        // built only if it is shown.
        const bool later = IsMadeLater(parent, binding) || (!node.shown && IsLeftOut(binding));
        Component* own = later ? nullptr : MakeClass(binding);
        // A class that derives from Element replaces the plain element. It is then added once, by
        // AddClass, and its `self` points to itself.
        auto* drawsItself = dynamic_cast<Element*>(own);

        Object* object = Object::Create(NameOf(binding), parent);
        object->blueprint = std::make_shared<Template>(&node);
        Element* element = drawsItself ? drawsItself : MakeElement(node.kind);
        // The element owns this copy and may change its text or width without touching the tree.
        // Children are built from the original node as objects of their own.
        element->node = node;
        element->node.children.clear();
        if (node.kind == LayoutNode::Image && node.colour) element->tint = *node.colour;
        if (!binding.textKey.empty() && Screens::Shared().words)
            element->node.text.text = Screens::Shared().words(binding.textKey);
        // Class and element must both be in place before AddInside: for each child, IsMadeLater
        // climbs to this element and asks `self` what kind of field the child fills.
        if (own) AddClass(*element, *object, own);
        if (!drawsItself) object->AddComponent(element);
        if (node.scale != 1) object->SetScale(node.scale);
        if (later) {
            made.push_back({element, &binding, Made::Place});
            object->AddComponent(new Unmade(node));
        } else {
            AddInside(node, *element, Made::Whole);
        }
        if (!node.shown || binding.isTemplate) object->SetActive(false);
        return object;
    }

    /// An object is named after the field that it fills, or else after its class; the key of its text follows.
    static std::string NameOf(const Binding& binding) {
        // A field `txtCure` with the key `SHOP.BUY` gives "txtCure.SHOP.BUY"; with neither field
        // nor class it would be "x.SHOP.BUY".
        const std::vector<Binding::Target>& fields = binding.fields.empty() ? binding.ownFields : binding.fields;
        std::string name = fields.empty() ? "" : fields[0].name;
        if (name.empty()) name = binding.type.empty() ? "x" : binding.type;
        return binding.textKey.empty() ? name : name + "." + binding.textKey;
    }

    /// Previews do without the classes of screens, which would ask for a club.
    static bool IsLeftOut(const Binding& binding) { return !binding.awake.value_or(true); }

    /// The class that begins at this element; null when there is none.
    static Component* MakeClass(const Binding& binding) {
        const Class* type = binding.type.empty() ? nullptr : Class::Find(binding.type);
        if (!type || !type->make) return nullptr;
        // Only a finished object can be asked whether it is a component or an element; unless
        // released, it is deleted again here. Classes that are elements themselves are kept even
        // where classes are left out, because they do the drawing.
        std::unique_ptr<Named> made(type->make());
        auto* component = dynamic_cast<Component*>(made.get());
        if (IsLeftOut(binding) && !dynamic_cast<Element*>(component)) return nullptr;
        if (component) made.release();  // else the class is no component and only happens to have that name
        return component;
    }

    static void AddClass(Element& element, Object& object, Component* own) {
        element.self = own;
        object.AddComponent(own);
    }

    void AddInside(const LayoutNode& node, Element& element, Made::Part part) {
        const Binding& binding = BindingOf(node);
        Object& object = element.object();
        if (node.kind != LayoutNode::Input) {  // an Input takes the caret and tells of its changes by itself
            // Toggle goes before Button: an element with both change and release calls gets a
            // Toggle alone.
            if (!binding.change.empty() || binding.on || !binding.shows.empty())
                object.Add<Toggle>();
            else if (binding.IsControl() || !binding.release.empty())
                object.Add<Button>();
        }
        // Listed before its children, so that Bind goes from the outside in.
        made.push_back({&element, &binding, part});
        for (const LayoutNode* child : Screens::Shared().kit->Whole(node).children) Add(*child, &object);
    }

    /// Whether the element is a place, or the class around it holds it as a Screen<T>. Any other field for an element
    /// is a reference.
    static bool IsMadeLater(Object* parent, const Binding& binding) {
        if (binding.isPlace) return true;
        if (binding.type.empty() || binding.fields.empty()) return false;
        // Only the first field decides. If its owner or the field can't be found, the answer is
        // false and the element is built at once.
        const Binding::Target& field = binding.fields[0];
        Element* owner = Owner(parent, binding, field.owner);
        const Name* name = owner && owner->self ? FindName(*owner->self, field.name) : nullptr;
        return name && name->field && !name->field->reference && !name->field->list;
    }

    static Element* Owner(const Element& from, const Binding& binding, const std::string& type) {
        return Owner(from.object().Parent(), binding, type);
    }
    /// Finds the element whose class the name belongs to.
    static Element* Owner(Object* parent, const Binding& binding, const std::string& type) {
        // Counts the elements with a class name that are passed over, whatever their type. With A,
        // B and C around the element from the inside out and `outside` 1, an empty type finds B,
        // "C" finds C, and "A" finds nothing.
        int skip = binding.outside;
        for (Object* at = parent; at; at = at->Parent()) {
            auto* element = at->Get<Element>();
            if (!element || BindingOf(element->node).type.empty()) continue;
            if (skip-- > 0) continue;
            if (type.empty() || element->node.binding->type == type) return element;
        }
        return nullptr;
    }

    template <class... Parts>
    static void Complain(const Binding& binding, const Parts&... parts) {
        Log::Error(binding.Place(), ": ", parts...);
    }

    /// Fills a field. `colour` is given when the word may also be the name of a colour.
    static void Fill(Element* owner, const Binding& binding, const Binding::Target& target, const Value& value,
                     const Colour* colour = nullptr) {
        if (!owner || !owner->self) return;  // no such class, or a template's copy
        const Name* name = FindName(*owner->self, target.name);
        if (!name || !name->field) return Complain(binding, owner->node.binding->type, " has no field ", target.name);
        if (target.list != name->field->list)
            return Complain(binding, target.name, name->field->list ? " is a list" : " is no list");
        try {
            name->Set(*owner->self, value);
        } catch (const WrongValue& error) {
            // A field that accepts the word itself keeps the word; only when it refuses is the
            // colour tried. The second call passes no colour, so another refusal is logged instead
            // of going round again.
            if (colour) return Fill(owner, binding, target, *colour);
            if (!IsLeftOut(binding))
                Complain(binding, owner->node.binding->type, "::", target.name, ": ", error.what());
        }
    }

    void Bind(Made& one) {
        const Binding& binding = *one.binding;
        Element& element = *one.element;
        Ref<Object> object = &element.object();
        // A screen that is made later is bound twice: as Place its object goes to the class around
        // it, as Inside its own fields, values and calls follow. Whole does both at once.
        if (one.part != Made::Inside)
            for (auto& target : binding.fields) {
                Element* owner = Owner(element, binding, target.owner);
                // A place is not written into a field. It is entered with the class around it,
                // provided that class derives from Places, and is found there by type and name.
                if (!binding.isPlace)
                    Fill(owner, binding, target, object);
                else if (auto* places = owner ? dynamic_cast<Places*>(owner->self.Get()) : nullptr)
                    places->AddPlace(binding.type, *object);
            }
        if (one.part == Made::Place) return;
        for (auto& target : binding.ownFields) Fill(&element, binding, target, object);
        for (auto& [target, word] : binding.values) {
            // An element that has a class sets values on that class; any other sets them on the
            // class around it.
            Element* owner = binding.type.empty() ? Owner(element, binding, target.owner) : &element;
            Fill(owner, binding, target, word, Screens::Shared().kit->FindColour(word));
        }
        if (auto* input = dynamic_cast<Input*>(&element); input && !binding.change.empty()) {
            input->OnChange([calls = Calls(element, binding, binding.change)](const std::string& text) {
                Control::Do(calls, Value(text));
            });
        }
        if (auto* control = object->Get<Control>()) {
            control->press = Calls(element, binding, binding.press);
            control->hold = Calls(element, binding, binding.hold);
            control->release = Calls(element, binding, binding.release);
            control->change = Calls(element, binding, binding.change);
        }
        if (auto* toggle = object->Get<Toggle>()) {
            // The nearest group around the toggle wins. The search begins at the parent, so a
            // group mark on the toggle's own element doesn't count.
            for (Object* at = object->Parent(); at && !toggle->group; at = at->Parent())
                if (auto* around = at->Get<Element>(); around && BindingOf(around->node).group) toggle->group = at;
            if (!binding.shows.empty()) toggle->shows = Filler(Owner(element, binding, ""), binding.shows);
            // Comes last, so that group and shown object are known when the first state is set.
            toggle->SetSilently(binding.on);
        }
    }

    /// The object that fills this field of the class that begins at the owner; null when none does. The place of a
    /// screen stays empty in a preview that leaves out its class.
    Object* Filler(const Element* owner, const std::string& field) const {
        if (!owner) return nullptr;
        // The same field name may occur in several classes, so the owner is compared as well. Only
        // objects of this build are searched.
        for (const Made& one : made) {
            if (one.binding->isPlace && !owner->self) continue;
            for (const Binding::Target& target : one.binding->fields)
                if (target.name == field && Owner(*one.element, *one.binding, target.owner) == owner)
                    return &one.element->object();
        }
        return nullptr;
    }

    /// Null when no class begins there, or it has no such operation.
    static const Name* Operation(const Element& owner, const std::string& name) {
        const Name* found = owner.self ? FindName(*owner.self, name) : nullptr;
        return found && found->call ? found : nullptr;
    }

    /// Operations of the class that begins here, if it has them, else of the one around it.
    static std::vector<Control::Call> Calls(Element& element, const Binding& binding,
                                            const std::vector<Binding::Call>& calls) {
        std::vector<Control::Call> bound;
        for (const Binding::Call& call : calls) {
            const std::string &type = call.operation.owner, &operation = call.operation.name;
            // The element's own class is tried only when the file names no class for the
            // operation. If it lacks the operation, the search goes on outside.
            const bool isOwn = type.empty() && Operation(element, operation);
            Element* owner = isOwn ? &element : Owner(element, binding, type);
            if (!owner || !owner->self) continue;
            const Name* name = Operation(*owner, operation);
            if (!name) {
                if (!IsLeftOut(binding)) Complain(binding, owner->node.binding->type, " has no operation ", operation);
                continue;
            }
            // "yes" becomes true and "no" false, any other word stays text, and no argument gives
            // an empty Value.
            const bool isSwitch = call.argument == "yes" || call.argument == "no";
            const Value argument = call.argument.empty() ? Value()
                                   : isSwitch            ? Value(call.argument == "yes")
                                                         : Value(call.argument);
            // An argument for an operation that takes none is logged and the call dropped; the
            // remaining calls are still bound.
            if (name->takesValue || call.argument.empty())
                bound.push_back({owner->self, name, argument});
            else
                Complain(binding, operation, " takes no argument");
        }
        return bound;
    }

    std::vector<Made> made;
};

void Unmade::Make() {
    // The node is given up before anything is built, so a second call does nothing. That also
    // holds when the class is unknown: the place then stays empty for good.
    const LayoutNode* inside = std::exchange(node, nullptr);
    if (!inside || !Class::Find(inside->binding->type)) return;
    Assembly assembly;
    Builder().BuildInside(*inside, object());
}

Object* Put(const LayoutNode& node, const std::string& name, Object* parent) {
    Assembly assembly;
    Object* object = Builder().Build(node, parent);
    // Replaces the name that NameOf gave, so the object is called after its file.
    object->name = name;
    object->Add<Canvas>();
    return object;
}

/// Begins to read the finer file that icons have for being shown large.
void FetchFiner(const LayoutNode& node) {
    const Screens::Setup& shared = Screens::Shared();
    const Picture* picture = shared.pictures->Has(node.picture) ? shared.pictures->Find(node.picture) : nullptr;
    // Only a height given in units can be turned into pixels here; other kinds of length are
    // passed over.
    if (!picture || picture->finer.empty() || node.length[Y].kind != Length::Units) return;
    float scale = 1;
    Page::Of(float(shared.width), float(shared.height), scale);
    // Width of the picture in pixels of its texture. A picture that spans 0.125 of a texture 2048
    // wide has 256, so the finer file is loaded above 320 pixels of height: at a scale of 1.5, 200
    // units (300) don't need it, 220 units (330) do.
    const float stored = (picture->right - picture->left) * float(picture->texture->Width());
    if (node.length[Y].value * scale > 1.25f * stored) shared.pictures->Load(picture->finer);
}

void FetchPictures(const LayoutNode& node) {
    const Screens::Setup& shared = Screens::Shared();
    // The name may also stand for a look of the kit, for which no picture is fetched.
    if (!node.picture.empty() && !shared.kit->FindLook(node.picture)) {
        shared.pictures->Fetch(node.picture);
        FetchFiner(node);
    }
    // A hidden child is skipped with everything inside it, even parts that are marked as shown.
    for (const LayoutNode* child : node.children)
        if (child->shown) FetchPictures(*child);
}

}  // namespace

Screens::Setup& Screens::Shared() {
    static Setup setup;
    return setup;
}

bool Screens::RightToLeft() { return Shared().type && Shared().type->Language() == "AR"; }

// Gives null when the screen can't be read or built; the reason is logged, so callers must be
// ready for null.
Object* Screens::Open(const std::string& name, Object* parent) {
    try {
        const LayoutTree& tree = Shared().kit->Screen(name);
        return Put(*tree.screen, name, parent);
    } catch (const std::exception& error) {
        Log::Error(error.what());
        return nullptr;
    }
}

void Screens::Fetch(const std::string& name) {
    Guarded([&] { FetchPictures(*Shared().kit->Screen(name).screen); }, "screen ", name);
}

Object* Screens::OpenPreview(const std::string& name, const std::string& state) {
    // The callback returns a pointer, so the words must outlast it. Each call overwrites them; a
    // key without words gives null.
    static std::string words;
    Preview preview;
    preview.language = Shared().type->Language();
    preview.show = state;
    preview.text = [](std::string_view key) -> const std::string* {
        words = Shared().words ? Shared().words(std::string(key)) : "";
        return words.empty() ? nullptr : &words;
    };
    try {
        // Objects point into the tree, so it is kept in a map, whose entries don't move when
        // others are added. State and language belong to the key because both shape the tree. If
        // reading fails, the entry stays without a root and the next call reads again.
        LayoutTree& tree = Shared().previews[name + "/" + state + "/" + preview.language];
        if (!tree.root) tree = Shared().kit->Screen(name, preview);
        return Put(*tree.root, name, nullptr);
    } catch (const std::exception& error) {
        Log::Error(error.what());
        return nullptr;
    }
}

// Builds the inside even while the place is hidden. The place must have an Element; the result
// tells whether a class stands there.
bool Screens::Make(Object& place) {
    if (auto* unmade = place.Get<Unmade>()) unmade->Make();
    return bool(place.Get<Element>()->self);
}

// An unknown class is entered as null; such a place can be found by name but not by type.
void Places::AddPlace(const std::string& type, Object& place) { places.emplace_back(Class::Find(type), &place); }

Ref<Object> Places::FindPlace(const std::type_info* type, std::string_view name) const {
    // The type must match exactly, a base class finds nothing. An empty name fits each place, so
    // the first one added wins.
    for (const auto& [known, place] : places)
        if ((!type || (known && known->type == *type)) && place && (name.empty() || place->name == name)) return place;
    // Own places go before those further in. Only screens already made can be searched, and none
    // is made by searching.
    for (const auto& [known, place] : places)
        if (const auto* inner = place ? place->Get<Places>() : nullptr)
            if (const Ref<Object> found = inner->FindPlace(type, name)) return found;
    return {};
}

void Screens::SetLanguage(const std::string& code) {
    Setup& shared = Shared();
    // Goes first, since RightToLeft asks the typesetter for its language when elements are
    // arranged again.
    shared.type->SetLanguage(code);
    for (Object* root : World::roots)
        for (Element* element : root->AllBelow<Element>()) {
            const std::string& key = BindingOf(element->node).textKey;
            if (!key.empty() && shared.words) element->node.text.text = shared.words(key);
            // Elements without a key change as well, because the direction of reading may have
            // turned.
            element->Changed();
        }
}
