/*
 * Keeps the register of listed classes and turns loosely typed values into what fields and
 * operations take. Add fills the register, NamesOf gathers the names for an object's actual class
 * at the first question and keeps them, and FindName looks there. The functions ending in In
 * convert a Value or throw WrongValue, so a caller never gets a half-suitable result from their
 * return.
 */
#include "engine/core/Names.h"

#include <charconv>

#include "engine/core/Object.h"

namespace {

struct Register {
    std::unordered_map<std::string_view, std::unique_ptr<Class>> classes;
    // In the order of entry. The pointers stay good while the map grows, since each Class has its
    // own allocation.
    std::vector<const Class*> all;
    /// For each class whose objects were asked for names: its names and those of its base classes.
    std::unordered_map<std::type_index, std::unordered_map<std::string_view, const Name*>> known;
};

Register& TheRegister() {
    static auto* instance = new Register;  // made at its first use, since static objects of all sources fill it
    return *instance;
}

/// Finds a component of that class on the object or below it, on hidden objects, too.
Named* FindNamed(Object& object, bool (*is)(const Named&)) {
    // The object's own components come before those of its children, and each child is searched to
    // the bottom before the next one.
    for (auto& component : object.Components())
        if (is(*component)) return component.get();
    for (Object* child : object.Children())
        if (Named* found = FindNamed(*child, is)) return found;
    return nullptr;
}

// Null for something named that is no component, such as a property asset.
Object* ObjectOf(Named& named) {
    auto* component = dynamic_cast<Component*>(&named);
    return component ? &component->object() : nullptr;
}

}  // namespace

void names::Add(std::string_view name, const std::type_info& type, std::vector<Name> (*names)(),
                decltype(Class::make) make, decltype(Class::is) is) {
    Register& all = TheRegister();
    auto& place = all.classes[name];
    // A name must be unique, because Find could return only one of the two classes.
    if (place) {
        std::fprintf(stderr, "two classes are listed as %s\n", std::string(name).c_str());
        std::abort();
    }
    place = std::make_unique<Class>(Class{name, type, names(), make, is});
    all.all.push_back(place.get());
}

const Class* Class::Find(std::string_view name) {
    auto found = TheRegister().classes.find(name);
    return found == TheRegister().classes.end() ? nullptr : found->second.get();
}

const std::vector<const Class*>& Class::All() { return TheRegister().all; }

const std::unordered_map<std::string_view, const Name*>& NamesOf(const Named& object) {
    // Kept by the actual class, not by the object. The list is made only once, so classes have to
    // be entered before the first question that concerns them.
    auto [place, fresh] = TheRegister().known.try_emplace(typeid(object));
    auto& known = place->second;
    if (fresh) {
        std::vector<const Class*> line;
        for (const Class* type : Class::All())
            if (type->is(object)) line.push_back(type);
        // The object's own class answers first; further up no two classes should list the same name.
        std::stable_sort(line.begin(), line.end(), [&](const Class* a, const Class* b) {
            // True counts as more than false, which puts the own class in front; the others keep
            // their order of entry.
            return (a->type == typeid(object)) > (b->type == typeid(object));
        });
        // A name that is already there is not replaced, so the entry of the class that comes first
        // in the line wins.
        for (const Class* type : line)
            for (const Name& entry : type->names) known.try_emplace(entry.name, &entry);
    }
    return known;
}

const Name* FindName(const Named& object, std::string_view name) {
    const auto& known = NamesOf(object);
    const auto found = known.find(name);
    return found == known.end() ? nullptr : found->second;
}

std::string_view KindOf(const Value& value) {
    // In the order of Value's alternatives, since index() picks the text. A new alternative needs
    // its word at the same place.
    constexpr std::string_view kinds[] = {"nothing",  "a flag",    "a number",    "a number", "a text",
                                          "a colour", "an object", "a component", "a value"};
    return kinds[value.index()];
}

void Refuse(const Value& value) { throw WrongValue(std::string(KindOf(value)) + " doesn't fit here"); }

double NumberIn(const Value& value) {
    if (auto* flag = std::get_if<bool>(&value)) return *flag;
    if (auto* number = std::get_if<int>(&value)) return *number;
    if (auto* number = std::get_if<double>(&value)) return *number;
    if (auto* text = std::get_if<std::string>(&value)) {
        double number = 0;
        const char* end = text->data() + text->size();
        // The whole text has to be a number: "1.5" passes, while "1.5x" and an empty text end in
        // the throw below.
        if (auto [at, error] = std::from_chars(text->data(), end, number); error == std::errc() && at == end)
            return number;
    }
    throw WrongValue(std::string(KindOf(value)) + " is no number");
}

Ref<Object> ObjectIn(const Value& value) {
    if (std::holds_alternative<std::monostate>(value)) return {};
    if (auto* object = std::get_if<Ref<Object>>(&value)) return *object;
    // A reference whose target is gone gives no object instead of an error.
    if (auto* named = std::get_if<Ref<Named>>(&value)) return named->Get() ? ObjectOf(**named) : nullptr;
    Refuse(value);
}

Named* NamedIn(const Value& value, bool (*is)(const Named&)) {
    if (std::holds_alternative<std::monostate>(value)) return nullptr;
    // A component that doesn't fit is refused, without a look at others on its object. Only a
    // reference to an object starts a search.
    if (auto* named = std::get_if<Ref<Named>>(&value); named && *named && is(**named)) return named->Get();
    if (auto* object = std::get_if<Ref<Object>>(&value); object && *object)
        if (Named* found = FindNamed(**object, is)) return found;
    Refuse(value);
}

void NumbersIn(const Value& value, std::span<float> numbers) {
    std::istringstream text(As<std::string>(value));
    std::string word;
    size_t count = 0;
    // Numbers are written as they are read, so a text that fails at its third word has already
    // changed the first two.
    while (text >> word) {
        if (count == numbers.size()) throw WrongValue("too many numbers");
        numbers[count++] = float(NumberIn(word));
    }
    if (count < numbers.size()) throw WrongValue("too few numbers");
}
