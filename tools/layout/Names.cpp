#include "engine/core/Object.h"
#include "tools/layout/Findings.h"

namespace {

/// What a class looks for in its file.
struct Sought {
    struct Field {
        int count = 1;
        bool optional = false;
    };
    std::map<std::string, Field, std::less<>> fields;
    std::map<std::string, bool, std::less<>> operations;  // true: may be missing
};

/// A class that is written lists its names itself. None for a record, which may be called like a screen's class.
std::optional<Sought> SoughtBy(const Class& type) {
    Sought sought;
    const auto add = [&](const Name& entry) {
        if (entry.field)
            sought.fields[std::string(entry.name)] = {1, !entry.field->needed};
        else
            sought.operations[std::string(entry.name)] = true;
    };
    const std::unique_ptr<Named> one(type.make ? type.make() : nullptr);
    if (!one)
        std::ranges::for_each(type.names, add);  // it is only ever a part of others
    else if (dynamic_cast<Component*>(one.get()))
        for (const auto& known : NamesOf(*one)) add(*known.second);
    else
        return {};
    return sought;
}

/// Those of all other classes stand in fields.txt, which describes its own form.
std::map<std::string, Sought> ReadSought() {
    std::map<std::string, Sought> classes;
    for (const Class* type : Class::All())
        if (auto sought = SoughtBy(*type)) classes[std::string(type->name)] = std::move(*sought);
    std::ifstream file(SOURCE_DIR "/tools/layout/fields.txt");
    for (std::string line; std::getline(file, line);) {
        size_t colon = line.find(':');
        if (line.empty() || line[0] == '#' || colon == std::string::npos) continue;
        std::string name = line.substr(0, colon), base;
        if (size_t open = name.find('('); open != std::string::npos) {
            base = name.substr(open + 1, name.size() - open - 2);
            name.resize(open);
        }
        if (classes.contains(name)) continue;
        Sought sought = base.empty() ? Sought() : classes[base];
        std::istringstream words(line.substr(colon + 1));
        bool operations = false;
        for (std::string word; words >> word;) {
            if (word == ">") {
                operations = true;
                continue;
            }
            bool optional = word.back() == '?' || word.front() == '+';
            if (word.back() == '?') word.pop_back();
            if (word.front() == '+') word.erase(0, 1);
            size_t list = word.find('[');
            if (operations)
                sought.operations[word] = optional;
            else if (list == std::string::npos)
                sought.fields[word] = {1, optional};
            else
                sought.fields[word.substr(0, list)] = {std::max(1, std::atoi(word.c_str() + list + 1)), optional};
        }
        classes[name] = std::move(sought);
    }
    return classes;
}

const Sought* SoughtOf(const std::string& type) {
    static const std::map<std::string, Sought> all = ReadSought();
    const auto found = all.find(type);
    return found == all.end() ? nullptr : &found->second;
}

/// One object of a class, whose names are being filled.
struct Instance {
    const Binding* binding;
    Instance* around;
    std::map<std::string, int> fields{};
    std::set<std::string> operations{};
    const std::string& Type() const { return binding->type; }
};

class NameCheck {
public:
    explicit NameCheck(Findings& findings) : findings(findings) {}

    void Walk(const LayoutNode& node, Instance* around) {
        const Binding& binding = *node.binding;
        Instance* owner = around;
        for (int i = 0; i < binding.outside && owner; ++i) owner = owner->around;
        for (auto& field : binding.fields) TakeField(binding, owner, field);

        Instance own{&binding, around};
        bool begins = !binding.type.empty();
        Instance* inner = begins ? &own : owner;
        for (auto& field : binding.ownFields) TakeField(binding, inner, field);
        for (auto& [field, value] : binding.values) TakeField(binding, inner, field);
        for (auto* calls : {&binding.press, &binding.hold, &binding.release, &binding.change})
            for (auto& call : *calls) TakeOperation(binding, inner, owner, call.operation);

        for (const LayoutNode* child : node.children) Walk(*child, begins ? &own : around);
        if (begins) FindMissing(own);
    }

private:
    void Say(const Binding& binding, std::string text) {
        findings.push_back({binding.Place(), std::move(text), {}, "", ""});
    }

    /// The object that has the name, and its class; another screen's class may stand without an object.
    std::pair<Instance*, const Sought*> Find(const Binding& binding, Instance* owner, const Binding::Target& target) {
        while (owner && !target.owner.empty() && owner->Type() != target.owner) owner = owner->around;
        const std::string& type = owner ? owner->Type() : target.owner;
        const Sought* known = SoughtOf(type);
        if (!known) Say(binding, "nobody has written " + type + ", nor has fields.txt such a class");
        return {owner, known};
    }

    void TakeField(const Binding& binding, Instance* around, const Binding::Target& field) {
        auto [owner, known] = Find(binding, around, field);
        if (!known) return;
        std::string type = owner ? owner->Type() : field.owner;
        if (!known->fields.contains(field.name)) return Say(binding, type + " has no field " + field.name);
        if (owner && owner->fields[field.name]++ && !field.list)
            Say(binding, type + "." + field.name + " is named twice");
    }

    void TakeOperation(const Binding& binding, Instance* inner, Instance* outer, const Binding::Target& operation) {
        const Sought* own = inner ? SoughtOf(inner->Type()) : nullptr;
        const bool isInner = operation.owner.empty() && own && own->operations.contains(operation.name);
        auto [owner, known] = Find(binding, isInner ? inner : outer, operation);
        if (!known) return;
        if (!known->operations.contains(operation.name))
            return Say(binding, (owner ? owner->Type() : operation.owner) + " has no operation " + operation.name);
        if (owner) owner->operations.insert(operation.name);
    }

    void FindMissing(const Instance& instance) {
        const Sought* known = SoughtOf(instance.Type());
        if (!known) return;
        std::string lacks;
        for (auto& [name, field] : known->fields) {
            auto found = instance.fields.find(name);
            int count = found == instance.fields.end() ? 0 : found->second;
            if (field.optional || count >= field.count) continue;
            lacks += " " + name + (field.count > 1 ? "[" + std::to_string(field.count) + "]" : "");
        }
        for (auto& [name, optional] : known->operations)
            if (!optional && !instance.operations.contains(name)) lacks += " " + name + "()";
        if (!lacks.empty()) Say(*instance.binding, instance.Type() + " lacks" + lacks);
    }

    Findings& findings;
};

}  // namespace

void CheckNames(const LayoutTree& screen, Findings& findings) { NameCheck(findings).Walk(*screen.screen, nullptr); }
