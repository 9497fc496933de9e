/*
 * Turns XML files and registered functions into scenes, pieces and property assets. Requests to
 * load, add or unload only queue an order; steps::SceneChanges carries the orders out, closing old
 * scenes before it opens the new one. A Builder walks a file's elements, makes objects and
 * components and sets their fields, but puts references aside until Finish, so it must be called
 * after the last element. Errors in a file are logged with their place, and building goes on with
 * the rest.
 */
#include "engine/core/Scenes.h"

#include "engine/core/Log.h"
#include "engine/core/Loop.h"
#include "engine/core/Steps.h"
#include "engine/core/XmlFile.h"

namespace {

struct LoadedScene {
    int id;
    std::string name;
};
// An order with a loading can be held back by it; one without is carried out at the next
// steps::SceneChanges.
struct Order {
    enum { Replace, Add, Remove } what;
    std::string name;
    std::shared_ptr<SceneLoading> loading;
};

std::vector<LoadedScene> loaded;
std::vector<Order> orders;
// Ids begin at 1, so 0 stands for no scene yet. While Open builds a scene, active is briefly the
// id of that scene.
int active = 0, lastId = 0;
std::map<std::string, std::function<void()>> defined;
std::map<std::string, std::function<void(Object*, const Scenes::Attributes&)>> taught;
// Each asset is made once and kept, so everyone who asks for a path shares the same object.
std::map<std::string, std::unique_ptr<Named>> properties;
ReadFile readFile = [](const std::string& path) -> std::optional<std::string> {
    std::ifstream file("assets/" + path, std::ios::binary);
    if (!file) return {};
    return std::string(std::istreambuf_iterator<char>(file), {});
};

/// Null when it is missing or no XML.
std::shared_ptr<XmlFile> OpenFile(const std::string& path) {
    auto text = readFile(path);
    if (!text) return nullptr;
    try {
        return std::make_shared<XmlFile>(path, std::move(*text));
    } catch (const FileError& error) {
        Log::Error(error.what());
        return nullptr;
    }
}

template <class... Parts>
void Complain(const XmlFile& file, pugi::xml_node at, const Parts&... parts) {
    Log::Error(file.Place(at), ": ", parts...);
}

/// Builds objects from a file's elements and fills the fields of their components.
class Builder {
public:
    explicit Builder(const XmlFile& file) : file(file) {}

    void Children(pugi::xml_node node, Object* parent) {
        for (pugi::xml_node child : node.children())
            if (child.type() == pugi::node_element) Element(child, parent);
    }

    // Returns the object made for <Object> and <Piece>, and null for everything else, even when a
    // component or a taught element was built successfully.
    Object* Element(pugi::xml_node node, Object* parent) {
        std::string tag = node.name();
        if (tag == "Object") return MakeObject(node, parent);
        if (tag == "Piece") {
            auto piece = Scenes::Piece(node.attribute("file").value(), node.attribute("name").value());
            Object* object = piece ? piece->Build(parent) : nullptr;
            // Only the piece's top object is entered here. References in this file reach what lies
            // below it by a path, as in "Panel/Title", while the piece's own references were
            // already filled by its own Builder.
            if (object) objects[object->name] = object;
            return object;
        }
        // Taught elements come before classes, so one that shares its name with a class wins.
        if (auto element = taught.find(tag); element != taught.end()) {
            Scenes::Attributes attributes;
            for (auto attribute : node.attributes()) attributes[attribute.name()] = attribute.value();
            Try(node, [&] { element->second(parent, attributes); });
        } else if (const Class* type = Class::Find(tag); !type || !type->make) {
            Complain(file, node, "there is no <", tag, ">");
        } else if (!parent) {
            Complain(file, node, "<", tag, "> must stand in an object");
        } else if (auto* component = dynamic_cast<Component*>(type->make())) {
            parent->AddComponent(component);
            Fill(node, *component);
        } else {
            Complain(file, node, "<", tag, "> is no component");
        }
        return nullptr;
    }

    void Fill(pugi::xml_node node, Named& named) {
        for (auto attribute : node.attributes()) Set(node, named, attribute.name(), attribute.value());
    }

    /// References are filled last, when every object of the file stands.
    void Finish() {
        for (auto& [node, named, name, value] : references) {
            // Each word is set on its own: "Panel/Title Score" looks up two objects and calls Set
            // twice. An object whose name contains a blank can't be referred to this way.
            std::istringstream words(value);
            for (std::string word; words >> word;) {
                if (Object* object = FindObject(word))
                    Try(node, [&] { name->Set(*named, Ref<Object>(object)); });
                else
                    Complain(file, node, "there is no object \"", word, "\" for ", name->name);
            }
        }
    }

private:
    struct Reference {
        pugi::xml_node node;
        // A Ref, because the component may be destroyed before Finish; following it then throws
        // inside Try and is logged.
        Ref<Named> named;
        const Name* name;
        std::string value;
    };

    /// Finds an object by its name, or by a path that begins with a named one.
    Object* FindObject(const std::string& path) const {
        // For "Panel/Title" the slash is at 5: "Panel" is looked up among the named objects and
        // "Title" is then searched below it. Without a slash, substr takes the whole text.
        const size_t slash = path.find('/');
        const auto object = objects.find(path.substr(0, slash));
        if (object == objects.end()) return nullptr;
        return slash == std::string::npos ? object->second.Get() : object->second->Find(path.substr(slash + 1));
    }

    template <class Call>
    void Try(pugi::xml_node node, Call&& call) {
        // Each attribute or element gets its own boundary, so a wrong value costs only itself and
        // the rest of the file is still built.
        try {
            call();
        } catch (const std::exception& error) {
            Complain(file, node, error.what());
        }
    }

    Object* MakeObject(pugi::xml_node node, Object* parent) {
        Object* object = Object::Create(node.attribute("name").as_string("Object"), parent);
        // When a name occurs twice, the later object replaces the earlier one as the target of
        // references.
        objects[object->name] = object;
        for (auto attribute : node.attributes()) {
            std::string name = attribute.name(), value = attribute.value();
            Try(node, [&] {
                if (name == "position")
                    object->SetPosition(As<glm::vec3>(value));
                else if (name == "turn")
                    object->SetRotation(glm::quat(glm::radians(As<glm::vec3>(value))));
                else if (name == "scale")
                    object->SetScale(value.find(' ') == std::string::npos ? glm::vec3(As<float>(value))
                                                                          : As<glm::vec3>(value));
                else if (name == "active")
                    object->SetActive(value != "no");
                else if (name != "name")
                    throw WrongValue("an object has no \"" + name + "\"");
            });
        }
        // Comes after the attributes, so the object has its place and its active flag before
        // anything is built in it.
        Children(node, object);
        return object;
    }

    /// Splits a list at its commas; without any, at its blanks.
    static std::vector<std::string> Elements(const std::string& value) {
        std::vector<std::string> elements;
        std::istringstream parts(value);
        // The comma lets elements contain blanks: "Yes, Not now" gives "Yes" and "Not now",
        // whereas "Yes Not now" gives three elements. Blanks after a comma are dropped, and a
        // comma at the very end adds no element.
        if (value.find(',') == value.npos) {
            for (std::string word; parts >> word;) elements.push_back(word);
        } else {
            for (std::string text; std::getline(parts >> std::ws, text, ',');) elements.push_back(text);
        }
        return elements;
    }

    void Set(pugi::xml_node node, Named& named, std::string_view field, const std::string& value) {
        const Name* name = FindName(named, field);
        if (!name || !name->field) return Complain(file, node, "<", node.name(), "> has no field \"", field, "\"");
        // Tested before list, so that a list of references also waits for Finish instead of being
        // split here.
        if (name->field->reference) {
            references.push_back({node, &named, name, value});
        } else if (name->field->list) {
            for (const std::string& element : Elements(value)) Try(node, [&] { name->Set(named, element); });
        } else {
            Try(node, [&] {
                name->Set(named, value == "yes" ? Value(true) : value == "no" ? Value(false) : Value(value));
            });
        }
    }

    const XmlFile& file;
    std::map<std::string, Ref<Object>> objects;
    std::vector<Reference> references;
};

struct ScenePiece : Blueprint {
    // Shared, because node is only a handle into the parsed document and must not outlive it.
    std::shared_ptr<XmlFile> file;
    pugi::xml_node node;

    Object* Build(Object* parent) const override {
        // Declared first and so destroyed last: the assembly ends only after Finish has filled the
        // references.
        Assembly assembly;
        Builder builder(*file);
        Object* object = builder.Element(node, parent);
        builder.Finish();
        return object;
    }
};

void Open(const std::string& name) {
    // The scene is listed before it is built and stays listed even if nothing can be found under
    // its name.
    loaded.push_back({++lastId, name});
    if (loaded.size() == 1) active = lastId;
    int before = std::exchange(active, lastId);  // objects that are made while the scene is created belong to it
    {
        Assembly assembly;
        // A scene defined in code takes precedence over a file of the same name.
        if (auto made = defined.find(name); made != defined.end()) {
            Guarded(made->second, "scene ", name);
        } else if (auto file = OpenFile("scenes/" + name + ".xml")) {
            Builder builder(*file);
            builder.Children(file->Root(), nullptr);
            builder.Finish();
        } else {
            Log::Error("there is no scene ", name);
        }
    }
    active = before;
}

void Close(int id) {
    std::erase_if(loaded, [id](const LoadedScene& scene) { return scene.id == id; });
    std::vector<Ref<Object>> gone;
    do {  // again, since destroying objects may create others
        // Roots are gathered before any is destroyed, and as Refs, since the end of one may take
        // another with it.
        gone.clear();
        for (Object* root : World::roots)
            if (World::SceneOf(*root) == id) gone.push_back(root);
        for (auto& root : gone)
            if (root) root->DestroyNow();
    } while (!gone.empty());
    // Active moves on only now, so roots created during the closing of the active scene still
    // belong to it and are caught by the next pass. If no scene is left, the old id stays and
    // Scenes::Active returns an empty name.
    if (active == id && !loaded.empty()) active = loaded.front().id;
}

}  // namespace

void steps::SceneChanges() {
    std::vector<Order> now;
    // Orders that are given while these are carried out land in the emptied list and wait for the
    // next call.
    now.swap(orders);
    for (Order& order : now) {
        // A background load with progress below 0.9 is put back at least once, even when it is
        // allowed at once. After that it waits at 0.9 until allowed is set, and orders given later
        // may overtake it.
        if (order.loading && (order.loading->progress < 0.9f || !order.loading->allowed)) {
            order.loading->progress = 0.9f;
            orders.push_back(std::move(order));
            continue;
        }
        if (order.what != Order::Add) {
            // A copy, since Close erases from loaded. Remove closes every scene of that name.
            auto old = loaded;
            for (LoadedScene& scene : old)
                if (order.what == Order::Replace || scene.name == order.name) Close(scene.id);
        }
        if (order.what != Order::Remove) Open(order.name);
        if (order.loading) {
            order.loading->progress = 1;
            order.loading->done = true;
        }
    }
}

void Scenes::Load(const std::string& name) { orders.push_back({Order::Replace, name, {}}); }

void Scenes::Load(int number) {
    std::istringstream order(readFile("scenes/order.txt").value_or(""));
    std::string name;
    // Numbers count from 0, so number 2 reads three names and keeps the third.
    for (int i = 0; i <= number; i++)
        if (!(order >> name)) return Log::Error("there is no scene with the number ", number);
    Load(name);
}

void Scenes::Add(const std::string& name) { orders.push_back({Order::Add, name, {}}); }
void Scenes::Unload(const std::string& name) { orders.push_back({Order::Remove, name, {}}); }
bool Scenes::AreEnding() {
    // A background load counts from the moment it is ordered, even while it is not yet allowed.
    return std::ranges::any_of(orders, [](const Order& order) { return order.what == Order::Replace; });
}

std::shared_ptr<SceneLoading> Scenes::LoadInBackground(const std::string& name, bool allowed) {
    auto loading = std::make_shared<SceneLoading>();
    // SceneChanges reads this anew at each call, so whoever holds the returned object can switch
    // it on later.
    loading->allowed = allowed;
    orders.push_back({Order::Replace, name, loading});
    return loading;
}

int Scenes::Count() { return int(loaded.size()); }
int Scenes::ActiveId() { return active; }

const std::string& Scenes::Active() {
    // Gives the returned reference something lasting to point to. Otherwise it points into loaded,
    // so it shouldn't be kept across scene changes.
    static const std::string none;
    for (LoadedScene& scene : loaded)
        if (scene.id == active) return scene.name;
    return none;
}

void Scenes::SetReader(ReadFile reader) { readFile = std::move(reader); }
void Scenes::Define(const std::string& name, std::function<void()> build) { defined[name] = std::move(build); }
void Scenes::Teach(const std::string& element, std::function<void(Object*, const Attributes&)> build) {
    taught[element] = std::move(build);
}

std::shared_ptr<const Blueprint> Scenes::Piece(const std::string& path, const std::string& name) {
    // The file is read and parsed at each call, so keep the blueprint when the same piece is built
    // often.
    auto file = OpenFile("scenes/" + path + ".xml");
    if (!file) return nullptr;
    auto node = file->Root().find_node([&](pugi::xml_node node) { return node.attribute("name").value() == name; });
    if (!node) {
        Log::Error(file->Name(), ": there is no \"", name, "\"");
        return nullptr;
    }
    auto piece = std::make_shared<ScenePiece>();
    piece->file = file;
    piece->node = node;
    return piece;
}

Object* Scenes::Build(const std::string& file, const std::string& name, Object* parent) {
    const auto piece = Piece(file, name);
    Object* object = piece ? piece->Build(parent) : nullptr;
    // Unlike Piece, this never returns null. It also throws when the named element yields no
    // object, for example because it is a component.
    if (!object) throw std::runtime_error("there is no " + name + " without scenes/" + file + ".xml");
    return object;
}

Named* FindProperties(const std::string& path) {
    auto known = properties.find(path);
    if (known != properties.end()) return known->second.get();
    auto file = OpenFile("properties/" + path + ".xml");
    if (!file) return nullptr;
    pugi::xml_node root = file->Root();
    // The tag of the root element names the class, and its attributes fill the fields.
    const Class* type = Class::Find(root.name());
    if (!type || !type->make) {
        Complain(*file, root, "there is no class ", root.name());
        return nullptr;
    }
    std::unique_ptr<Named> asset(type->make());
    Builder builder(*file);
    builder.Fill(root, *asset);
    builder.Finish();
    // Stored only when it has been filled. Failures aren't remembered, so a missing file is looked
    // for again at the next call.
    return (properties[path] = std::move(asset)).get();
}
