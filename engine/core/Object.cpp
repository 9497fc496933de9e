/*
 * Carries objects and their components through life: created, shown, started, stepped, hidden and
 * destroyed. Object's methods change the tree and its flags and leave the callbacks mostly to
 * World, which gathers the components first and holds them by Ref, since a callback may destroy
 * others. Loop::Step works off the step lists, the waiting starts and the doomed objects at fixed
 * points of a frame; the end of the outermost Assembly wakes the assembled ones. World matrices
 * are worked out only when asked for, after a change has marked the object and everything below
 * it.
 */
#include "engine/core/Object.h"

#include "engine/core/Log.h"
#include "engine/core/Loop.h"
#include "engine/core/Routine.h"
#include "engine/core/Scenes.h"

std::vector<Object*> World::roots;
uint64_t World::showings = 0;

namespace {

/// Components that are stepped, in the order in which they were shown. Those that leave during a step only leave a gap.
struct StepList {
    std::vector<Component*> items;
    bool gaps = false;

    void Remove(Component* component) {
        // The place is emptied, not erased, so that the indices of a running step stay right.
        if (auto at = std::find(items.begin(), items.end(), component); at != items.end()) {
            *at = nullptr;
            gaps = true;
        }
    }
    void Close() {
        if (gaps) std::erase(items, nullptr);
        gaps = false;
    }
};

// List 0 is for Fixed, 1 for EachFrame and 2 for Late, as Run picks them; a component joins list i
// when bit i of its steps is set.
StepList stepLists[3];
std::vector<Ref<Component>> starting;
std::vector<Ref<Object>> doomed;
std::vector<Ref<Object>> assembled;
// How many Assemblies are alive; they may be nested.
int assemblies = 0;

}  // namespace

// ---------------------------------------------------------------- Life

/// Creates all components first and shows them afterwards, so that a component that is shown finds all others created.
void World::Wake(const std::vector<Object*>& tops) {
    std::vector<std::pair<Ref<Component>, int>> woken;
    auto collect = [&](auto& self, Object& object) -> void {
        // Parents are visited before their children, so the parent's flag is already up to date
        // here.
        object.activeInTree = object.active && (!object.parent || object.parent->activeInTree);
        if (!object.activeInTree) return;
        for (auto& component : object.components) woken.emplace_back(component.get(), component->CreationPriority());
        for (Object* child : object.children) self(self, *child);
    };
    for (Object* top : tops) collect(collect, *top);
    // Raised before the callbacks, so that a Find within Created or Shown searches again instead
    // of relying on an earlier failure.
    showings++;
    // Lower priorities are created first; equal ones keep the order of the tree.
    std::stable_sort(woken.begin(), woken.end(), [](auto& a, auto& b) { return a.second < b.second; });
    // Checked again for each component, because a Created that ran before may have destroyed or
    // hidden it.
    for (auto& [component, priority] : woken)
        if (component && !component->created && component->owner->activeInTree) {
            // Set before the call: if Created wakes the same object again, it isn't created a
            // second time. It also stays set when Created throws.
            component->created = true;
            Guarded([&] { component->Created(); }, "Created of ", component->owner->name);
        }
    for (auto& [component, priority] : woken)
        if (component) Wake(*component);
}

void World::Wake(Component& component) {
    // Callers needn't check anything themselves. A disabled component is created with its object
    // but shown only once it is enabled.
    if (component.shown || !component.created || !component.enabled || !component.owner->activeInTree) return;
    component.shown = true;
    // Something shown during a hold belongs to what lies over the game, so Delta gives it time
    // that goes on.
    component.covers = Loop::IsHeld();
    for (int i = 0; i < 3; i++)
        if (component.steps & (1 << i)) stepLists[i].items.push_back(&component);
    // Hiding and showing before the start enters a component twice; Starts passes over the second
    // entry.
    if (!component.started) starting.push_back(&component);
    Guarded([&] { component.Shown(); }, "Shown of ", component.owner->name);
}

void World::Sleep(Object& top) {
    std::vector<Ref<Component>> asleep;
    auto collect = [&](auto& self, Object& object) -> void {
        if (!object.activeInTree) return;
        // All flags below are cleared before the first Hidden runs, so callbacks see the whole
        // branch as inactive.
        object.activeInTree = false;
        for (auto& component : object.components) asleep.push_back(component.get());
        for (Object* child : object.children) self(self, *child);
    };
    collect(collect, top);
    for (auto& component : asleep)  // unless a callback has shown it again
        if (component && !component->owner->activeInTree) Sleep(*component);
}

void World::Sleep(Component& component) {
    if (!component.shown) return;
    component.shown = false;
    for (int i = 0; i < 3; i++)
        if (component.steps & (1 << i)) stepLists[i].Remove(&component);
    Routine::EndAllOf(component);
    Guarded([&] { component.Hidden(); }, "Hidden of ", component.owner->name);
}

void World::Starts() {
    for (size_t i = 0; i < starting.size(); i++) {  // this may show others, which start in the same frame
        // A copy, since the vector may move its items when Started shows another component.
        Ref<Component> component = starting[i];
        // One that was hidden before its start is dropped here and entered again when it is next
        // shown.
        if (!component || !component->shown || component->started) continue;
        component->started = true;
        Guarded([&] { component->Started(); }, "Started of ", component->owner->name);
    }
    starting.clear();
}

void World::Run(uint8_t kind) {
    StepList& list = stepLists[kind == Component::Fixed ? 0 : kind == Component::EachFrame ? 1 : 2];
    // The count is taken beforehand: what is shown during this step is added behind it and waits
    // for the next one.
    for (size_t i = 0, count = list.items.size(); i < count; i++) {
        Component* component = list.items[i];
        // Nothing is stepped before its Started. A component shown after the Starts phase
        // therefore waits until the next frame.
        if (!component || !component->started) continue;
        Ref<Component> alive = component;
        try {
            if (kind == Component::Fixed) component->FixedStep();
            if (kind == Component::EachFrame) component->Frame();
            if (kind == Component::Late) component->LateFrame();
        } catch (const std::exception& error) {
            Log::Error("step of ", alive ? alive->owner->name : "", ": ", error.what());
        }
        // A component may give up this kind of step by clearing its bit while it runs. The last
        // check matters when it was hidden and shown again meanwhile: its place here is then empty
        // and a new one is at the end.
        if (alive && component->shown && !(component->steps & kind) && list.items[i] == component) {
            list.items[i] = nullptr;
            list.gaps = true;
        }
    }
    list.Close();
}

void World::Destruction() {
    std::vector<Ref<Object>> now;
    // Taken out first, so objects that callbacks doom now are destroyed in the next frame. One
    // that went along with its parent has an empty Ref by then.
    now.swap(doomed);
    for (auto& object : now)
        if (object) object->DestroyNow();
    for (StepList& list : stepLists) list.Close();
}

void World::DestroyAll() {
    while (!roots.empty()) roots.back()->DestroyNow();
}

void World::Tell(const std::function<void(Component&)>& news) {
    std::vector<Ref<Component>> all;
    for (Object* root : roots)
        root->Each([&](Object& object) {
            for (auto& component : object.components)
                if (component->shown) all.push_back(component.get());
        });
    for (auto& component : all)
        if (component) Guarded([&] { news(*component); }, "news for ", component->owner->name);
}

int World::SceneOf(const Object& object) { return object.scene; }

Assembly::Assembly() { assemblies++; }

Assembly::~Assembly() {
    // Only the outermost Assembly brings the count to 0 and wakes anything.
    if (--assemblies) return;
    std::vector<Object*> tops;
    std::vector<Ref<Object>> built;
    built.swap(assembled);
    for (auto& object : built)
        if (object && !object->Active()) tops.push_back(object.Get());
    // One call for all tops, so that components of every top are created before any is shown.
    World::Wake(tops);
}

Object* Object::Create(std::string name, Object* parent) {
    auto* object = new Object;
    object->name = std::move(name);
    object->scene = parent ? parent->scene : Scenes::ActiveId();
    object->parent = parent;
    (parent ? parent->children : World::roots).push_back(object);
    // True for a root and for a child of an active parent. Below an inactive parent nothing is
    // entered, because waking that parent reaches this object too.
    bool uppermost = !parent || parent->activeInTree;
    if (!assemblies)
        object->activeInTree = uppermost;
    else if (uppermost)
        assembled.push_back(object);  // waking it wakes all below it
    object->TreeChanged();
    return object;
}

void Object::AddComponent(Component* component) {
    component->owner = this;
    components.emplace_back(component);
    TreeChanged();
    // This goes through the whole object again, but components already created and shown are
    // passed over. On an inactive object the new component waits for its waking.
    if (activeInTree) World::Wake({this});
}

void Object::Destroy() {
    // Further calls do nothing, so an object is entered among the doomed only once.
    if (std::exchange(ending, true)) return;
    doomed.push_back(this);
}

void Object::DestroyNow() {
    Ref<Object> self = this;
    active = false;  // no callback can wake it any more
    // Whatever was shown gets Hidden before any Destroyed.
    World::Sleep(*this);
    std::vector<Ref<Component>> gone;
    Each([&](Object& object) {
        object.ending = true;
        // Only components whose Created was called get Destroyed.
        for (auto& component : object.components)
            if (component->created) gone.push_back(component.get());
    });
    for (auto& component : gone)
        if (component) Guarded([&] { component->Destroyed(); }, "Destroyed of ", component->owner->name);
    if (!self) return;  // a callback has done it already
    DetachFromParent();
    delete this;
}

Object::~Object() {
    // Children are deleted directly; detaching them would erase from the list that is being
    // walked. Their callbacks have already run in DestroyNow.
    for (Object* child : children) {
        child->parent = nullptr;
        delete child;
    }
}

void Object::DetachFromParent() {
    // Comes before the parent is cleared, since it climbs to the old ancestors.
    TreeChanged();
    std::erase(parent ? parent->children : World::roots, this);
    parent = nullptr;
}

Object* Object::Copy(Object* to) const {
    if (!blueprint) return nullptr;
    // Built anew from the blueprint, which isn't told about this object's present state. Without a
    // target the copy becomes a sibling.
    Object* copy = blueprint->Build(to ? to : parent);
    copy->blueprint = blueprint;
    return copy;
}

void Object::SurviveScenes() {
    // Must come before the marking: SetParent moves a surviving object that becomes a root to the
    // active scene.
    if (parent) SetParent(nullptr);
    Each([](Object& object) { object.scene = Scenes::Surviving; });
}

void Object::Send(std::string_view operation, const Value& value) {
    if (!activeInTree) return;
    // Receivers are settled before the first call, so components that an operation adds don't get
    // this message.
    std::vector<Ref<Component>> all;
    for (auto& component : components)
        if (FindName(*component, operation)) all.push_back(component.get());
    for (auto& component : all) {
        if (!component) continue;
        const Name* name = FindName(*component, operation);
        // A field of that name is passed over, as it has no call. A value that doesn't fit is
        // logged, and the next component still gets its turn.
        if (name && name->call) Guarded([&] { name->Call(*component, value); }, operation, " of ", this->name);
    }
}

// ---------------------------------------------------------------- Showing

void Object::SetActive(bool on) {
    if (active == on) return;
    active = on;
    TreeChanged();
    // Waits for the end of the Assembly. Wake looks at the flags again then, so an object switched
    // off in between stays hidden.
    if (on && assemblies && !activeInTree) return assembled.push_back(this);
    if (on && (!parent || parent->activeInTree)) World::Wake({this});
    if (!on) World::Sleep(*this);
}

float Component::Delta() const { return covers ? Clock::passing : Clock::delta; }

void Component::SetEnabled(bool on) {
    enabled = on;
    // While the object is hidden only the flag changes; it counts when the object wakes.
    on ? World::Wake(*this) : World::Sleep(*this);
}

// ---------------------------------------------------------------- The tree

void Object::SetParent(Object* to, bool keepWorldPlace) {
    if (to == parent) return;
    // Starts with the new parent itself and throws before anything has changed.
    for (Object* at = to; at; at = at->parent)
        if (at == this) throw std::logic_error(name + " can't go below itself");
    // Read before detaching, while the old parent still counts.
    glm::vec3 place = WorldPosition(), size = WorldScale();
    glm::quat turn = WorldRotation();
    DetachFromParent();
    parent = to;
    (to ? to->children : World::roots).push_back(this);
    // An object that leaves a parent which survives scenes belongs to the active scene from now on.
    if (to || scene == Scenes::Surviving) {
        int now = to ? to->scene : Scenes::ActiveId();
        Each([now](Object& object) { object.scene = now; });
    }
    TreeChanged();
    MarkMoved();
    if (keepWorldPlace) {
        glm::vec3 outer = to ? to->WorldScale() * to->innerScale : glm::vec3(1);
        // With a size of 2 and an outer scale of 4 the own scale becomes 0.5; a flat parent gives
        // 0 instead of a division by zero. Writing it directly is enough, since MarkMoved has just
        // run.
        for (int i = 0; i < 3; i++) scale[i] = outer[i] ? size[i] / outer[i] : 0;
        SetWorldRotation(turn);
        SetWorldPosition(place);
    }
    // Comes last, so that callbacks find the tree, scene and place already settled.
    bool visible = active && (!to || to->activeInTree);
    if (visible && !activeInTree) assemblies ? assembled.push_back(this) : World::Wake({this});
    if (!visible && activeInTree) World::Sleep(*this);
}

int Object::SiblingIndex() const {
    auto& all = parent ? parent->children : World::roots;
    return int(std::find(all.begin(), all.end(), this) - all.begin());
}

void Object::SetSiblingIndex(int index) {
    auto& all = parent ? parent->children : World::roots;
    std::erase(all, this);
    // The object is already out, so the index counts among the others: with three siblings, 9 is
    // cut to 2, the last place, and a negative index means the first.
    all.insert(all.begin() + std::clamp(index, 0, int(all.size())), this);
    TreeChanged();
}

void Object::TreeChanged() {
    // Every ancestor counts along, so an object's version also shows changes far below it.
    for (Object* at = this; at; at = at->parent) at->treeVersion++;
}

Object* Object::Find(std::string_view path) const {
    std::string_view first = path.substr(0, path.find('/'));
    // "a/b" looks for "a" among the direct children and for "b" below it. The first child of that
    // name decides, even if the rest of the path fails there.
    for (Object* child : children)
        if (child->name == first)
            return first.size() == path.size() ? child : child->Find(path.substr(first.size() + 1));
    return nullptr;
}

// ---------------------------------------------------------------- Place

void Object::MarkMoved() {
    if (moved) return;  // then everything below is marked as well
    moved = true;
    for (Object* child : children) child->MarkMoved();
}

void Object::SetPosition(const glm::vec3& to) {
    if (to == position) return;
    position = to;
    MarkMoved();
}

void Object::SetRotation(const glm::quat& to) {
    if (to == rotation) return;
    rotation = to;
    MarkMoved();
}

void Object::SetScale(const glm::vec3& to) {
    if (to == scale) return;
    scale = to;
    MarkMoved();
}

void Object::SetInnerScale(float to) {
    if (to == innerScale) return;
    innerScale = to;
    // The own matrix doesn't contain the inner scale, so only the children are marked.
    for (Object* child : children) child->MarkMoved();
}

void Object::SetRestingPlace(const glm::vec3& to) {
    // The distance from the resting place is kept: moving it from 10 to 30 takes a position of 15
    // to 35.
    SetPosition(position + to - restingPlace);
    restingPlace = to;
}

const glm::mat4& Object::WorldMatrix() const {
    if (moved) {
        float outer = parent ? parent->innerScale : 1;
        glm::mat4 local = glm::mat4_cast(rotation);
        // Each column is scaled after the turn is in place, so scaling follows the object's own
        // axes. The parent's inner scale affects size here and distance in the next line.
        for (int i = 0; i < 3; i++) local[i] *= scale[i] * outer;
        local[3] = glm::vec4(position * outer, 1);
        // The parent is brought up to date first and this mark cleared afterwards. MarkMoved
        // relies on that order when it stops at a marked object.
        worldMatrix = parent ? parent->WorldMatrix() * local : local;
        moved = false;
        // Counts new matrices, not marks: several moves between two questions raise it by one.
        placeVersion++;
    }
    return worldMatrix;
}

glm::quat Object::WorldRotation() const { return parent ? parent->WorldRotation() * rotation : rotation; }

glm::vec3 Object::WorldScale() const {
    glm::vec3 size = scale;
    // Multiplied axis by axis, without regard to any turns between the levels.
    for (Object* at = parent; at; at = at->parent) size *= at->scale * at->innerScale;
    return size;
}

void Object::SetWorldPosition(const glm::vec3& to) {
    if (!parent) return SetPosition(to);
    const glm::mat4& outer = parent->WorldMatrix();
    // A parent squeezed flat, as a popup's backdrop is, still gives a place in the directions that are left.
    glm::vec3 away = to - glm::vec3(outer[3]), place{0};
    for (int i = 0; i < 3; i++) {
        glm::vec3 axis(outer[i]);
        // Dividing by the squared length removes the axis's scale twice, once from each factor.
        // For a parent scaled by 2 with inner scale 1, 6 units away along x give 12 / 4 = 3. An
        // axis of length 0 leaves 0.
        if (float length = glm::dot(axis, axis)) place[i] = glm::dot(axis, away) / length / parent->innerScale;
    }
    SetPosition(place);
}

void Object::SetWorldRotation(const glm::quat& to) {
    // WorldRotation puts the parent's turn in front, so its inverse has to stand in front here.
    SetRotation(parent ? glm::inverse(parent->WorldRotation()) * to : to);
}
