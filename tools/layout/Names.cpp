/*
 * Compares the names that a screen's bindings use with the fields and operations that the
 * registered classes offer. The offer is gathered once from the classes and then only read. A walk
 * down the tree opens an Instance wherever a binding has a type, and the names found below are
 * counted in the instance they belong to. Needed fields can therefore be checked only when the
 * walk leaves that instance again.
 */
#include "engine/core/Object.h"
#include "tools/layout/Findings.h"

namespace {

/// What a class looks for in its file.
struct Sought {
    // The keys are views, so the names behind them must outlive the map in SoughtOf, which stays
    // until the program ends.
    std::map<std::string_view, bool> fields;  // true: the file must fill it
    std::set<std::string_view> operations;
};

/// None for a record, which may be called like a screen's class.
std::optional<Sought> SoughtBy(const Class& type) {
    Sought sought;
    const auto add = [&](const Name& entry) {
        if (entry.field)
            sought.fields[entry.name] = entry.field->needed;
        else
            sought.operations.insert(entry.name);
    };
    // The object is made only to learn its names and is gone when the function returns.
    const std::unique_ptr<Named> one(type.make ? type.make() : nullptr);
    if (!one)
        std::ranges::for_each(type.names, add);  // it is only ever a part of others
    else if (dynamic_cast<Component*>(one.get()))
        for (const auto& known : NamesOf(*one)) add(*known.second);
    else
        return {};
    return sought;
}

const Sought* SoughtOf(const std::string& type) {
    // Built at the first call and never changed afterwards, so the returned pointers stay valid.
    static const std::map<std::string_view, Sought> all = [] {
        std::map<std::string_view, Sought> classes;
        for (const Class* one : Class::All())
            if (auto sought = SoughtBy(*one)) classes[one->name] = std::move(*sought);
        return classes;
    }();
    const auto found = all.find(type);
    return found == all.end() ? nullptr : &found->second;
}

/// One object of a class, whose names are being filled.
struct Instance {
    const Binding* binding;
    Instance* around;
    // How often each field was named. Nodes further down add to it through their around pointer,
    // which points into the stack of Walk and is good only during the walk.
    std::map<std::string_view, int> fields{};
    const std::string& Type() const { return binding->type; }
};

class NameCheck {
public:
    NameCheck(Kit& kit, Findings& findings) : kit(kit), findings(findings) {}

    void Walk(const LayoutNode& node, Instance* around) {
        const Binding& binding = BindingOf(node);
        Instance* owner = around;
        // Goes out one instance per step and ends with null beyond the outermost. This holds for
        // the node's own names only; its children start from around again.
        for (int i = 0; i < binding.outside && owner; ++i) owner = owner->around;
        for (auto& field : binding.fields) TakeField(binding, owner, field);

        Instance own{&binding, around};
        bool begins = !binding.type.empty();
        // A node that begins an object fills that object with its own fields and values, while
        // binding.fields belong to the owner outside.
        Instance* inner = begins ? &own : owner;
        for (auto& field : binding.ownFields) TakeField(binding, inner, field);
        for (auto& [field, value] : binding.values) TakeField(binding, inner, field);
        for (auto* calls : {&binding.press, &binding.hold, &binding.release, &binding.change})
            for (auto& call : *calls) TakeOperation(binding, inner, owner, call.operation);

        for (const LayoutNode* child : kit.Whole(node).children) Walk(*child, begins ? &own : around);
        if (begins) FindMissing(own);
    }

private:
    void Say(const Binding& binding, std::string text) { findings.push_back({binding.Place(), std::move(text)}); }

    /// The object that has the name, and its class; another screen's class may stand without an object.
    std::pair<Instance*, const Sought*> Find(const Binding& binding, Instance* owner, const Binding::Target& target) {
        while (owner && !target.owner.empty() && owner->Type() != target.owner) owner = owner->around;
        // Without a matching object the class is still looked up by the name in the target, so its
        // names can be checked, but nothing is counted.
        const std::string& type = owner ? owner->Type() : target.owner;
        const Sought* known = SoughtOf(type);
        if (!known) Say(binding, "there is no class " + type);
        return {owner, known};
    }

    void TakeField(const Binding& binding, Instance* around, const Binding::Target& field) {
        auto [owner, known] = Find(binding, around, field);
        if (!known) return;
        std::string type = owner ? owner->Type() : field.owner;
        if (binding.isPlace) {  // found by its class
            if (!SoughtOf(binding.type)) Say(binding, "there is no class " + binding.type);
            return;
        }
        if (!known->fields.contains(field.name)) return Say(binding, type + " has no field " + field.name);
        // The count comes first in the condition because lists must be counted too; otherwise
        // FindMissing would report a needed list as lacking. The first naming yields 0 and passes,
        // the second yields 1 and is reported unless it is a list.
        if (owner && owner->fields[field.name]++ && !field.list)
            Say(binding, type + "." + field.name + " is named twice");
    }

    void TakeOperation(const Binding& binding, Instance* inner, Instance* outer, const Binding::Target& operation) {
        const Sought* own = inner ? SoughtOf(inner->Type()) : nullptr;
        // A name without an owner goes to the object that begins here if its class has such an
        // operation, and otherwise to the objects outside.
        const bool isInner = operation.owner.empty() && own && own->operations.contains(operation.name);
        auto [owner, known] = Find(binding, isInner ? inner : outer, operation);
        if (!known) return;
        if (!known->operations.contains(operation.name))
            return Say(binding, (owner ? owner->Type() : operation.owner) + " has no operation " + operation.name);
    }

    void FindMissing(const Instance& instance) {
        const Sought* known = SoughtOf(instance.Type());
        if (!known) return;
        std::string lacks;
        for (auto& [name, needed] : known->fields)
            if (needed && !instance.fields.contains(name)) lacks += " " + std::string(name);
        if (!lacks.empty()) Say(*instance.binding, instance.Type() + " lacks" + lacks);
    }

    Kit& kit;
    Findings& findings;
};

}  // namespace

void CheckNames(const std::string& screen, Kit& kit, Findings& findings) {
    // The walk is part of the same expression as the call, so a temporary tree lasts until it
    // ends.
    NameCheck(kit, findings).Walk(*kit.Screen(screen).screen, nullptr);
}
