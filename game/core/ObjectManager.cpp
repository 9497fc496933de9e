/*
 * Keeps effects and screens ready for reuse, with a pool for each name. The children of a pool's
 * `home` are the free ones: taking one moves it out from there, and `PushObject` hangs it back.
 * `Activate` takes one, places it, shows it and, given a duration, plans its return. Only the
 * manager that `Stay` keeps fills its pools.
 */
#include "game/core/ObjectManager.h"

#include "engine/canvas/Canvas.h"
#include "engine/canvas/Screens.h"
#include "engine/core/Log.h"
#include "engine/core/Scenes.h"
#include "engine/core/Tween.h"

namespace {

struct ScreenFile : Blueprint {
    std::string name;
    explicit ScreenFile(std::string name) : name(std::move(name)) {}
    Object* Build(Object* parent) const override { return Screens::Open(name, parent); }
};

/// What a pool remembers of each thing that it has made.
struct Pooled : Component {
    Tween back;  // brings it back into the pool after its time
    glm::vec3 scale{1};
    glm::quat turn{1, 0, 0, 0};
};

}  // namespace

void ObjectManager::Created() {
    if (!Stay()) return;
    auto* targets = Properties<ObjectPoolTargets>("ObjectPoolTargets");
    if (!targets) return Log::Error("ObjectManager - objectPoolTargets is null");
    for (const std::string& name : targets->effects) Add(name, Scenes::Piece("effects", name));
    for (const std::string& name : targets->screens) Add(name, std::make_shared<ScreenFile>(name));
}

void ObjectManager::Add(const std::string& name, std::shared_ptr<const Blueprint> blueprint) {
    if (!blueprint) return;
    Pool& pool = pools[name];
    pool.blueprint = std::move(blueprint);
    // A name that is added again keeps its home and the items waiting there; the blueprint
    // changes, and `preCount` more are made.
    if (!pool.home) pool.home = Object::Create(name, &object());
    pool.home->SetActive(false);
    for (int i = 0; i < preCount; i++) Make(pool);
}

/// Everything below a pool's object waits to be taken.
void ObjectManager::Make(Pool& pool) {
    Object* item = pool.blueprint->Build(pool.home.Get());
    if (!item) return;
    item->name = pool.home->name;
    item->SetActive(false);
    auto* pooled = item->Add<Pooled>();
    // Remembered as built, since users may scale and turn the item before it returns.
    pooled->scale = item->Scale();
    pooled->turn = item->Rotation();
}

Object* ObjectManager::GetObject(const std::string& name) {
    auto found = pools.find(name);
    if (found == pools.end()) return nullptr;
    Pool& pool = found->second;
    // An empty pool makes one more on demand. It is still empty afterwards if the blueprint builds
    // nothing.
    if (pool.home->Children().empty()) Make(pool);
    if (pool.home->Children().empty()) return nullptr;
    Object* item = pool.home->Children().front();
    item->SetParent(nullptr, false);
    return item;
}

void ObjectManager::PushObject(const std::string& name, Object* item) {
    if (!item) return;
    auto found = pools.find(name);
    auto* pooled = item->Get<Pooled>();
    if (found == pools.end() || !pooled) return item->Destroy();
    Object* home = found->second.home.Get();
    // It is back already, so a second return changes nothing.
    if (item->Parent() == home) return;
    // Otherwise a return planned earlier could take the item away from its next user.
    pooled->back.Kill();
    constexpr size_t most = 500;
    // Counts the waiting items, not those in use.
    if (home->Children().size() >= most) return item->Destroy();
    item->SetActive(false);
    item->SetParent(home, false);
    item->SetScale(pooled->scale);
    item->SetRotation(pooled->turn);
}

void ObjectManager::PushObject(const std::string& name, Object* item, float delay) {
    if (!item) return;
    const Tween back = After(delay, [name, item = Ref(item)] {
        if (auto* pools = Find<ObjectManager>()) pools->PushObject(name, item.Get());
    });
    // Planning again replaces the earlier return, so the newest delay counts.
    if (auto* pooled = item->Get<Pooled>()) std::exchange(pooled->back, back).Kill();
}

Object* ObjectManager::ActivateObject(const std::string& name, glm::vec3 place, float duration, Object* parent,
                                      float delay) {
    return Activate(name, duration, parent, delay, [place](Object& item) { item.SetWorldPosition(place); });
}

Object* ObjectManager::ActivateObjectLocalPos(const std::string& name, glm::vec3 place, float duration, Object* parent,
                                              float delay) {
    return Activate(name, duration, parent, delay, [place](Object& item) { item.SetPosition(place); });
}

Object* ObjectManager::Activate(const std::string& name, float duration, Object* parent, float delay,
                                std::function<void(Object&)> put) {
    Object* taken = GetObject(name);
    if (!taken) return nullptr;
    // Item and parent may be destroyed during the delay, hence the Refs. `hangs` tells a parent
    // that has gone from one that was never given.
    auto show = [this, name, duration, put, hangs = parent != nullptr, item = Ref(taken), parent = Ref(parent)] {
        if (!item) return;
        if (hangs && !parent) return PushObject(name, item.Get());  // its parent has been destroyed meanwhile
        if (hangs) item->SetParent(parent.Get());
        if (auto* canvas = item->Get<Canvas>()) canvas->Arrange();  // pixels depend on where it hangs
        // Placed after it has got its parent, since a local position counts from there, and before
        // it becomes visible.
        put(*item);
        item->SetActive(true);
        // The time counts from showing: with a delay of 0.5 and a duration of 2, the item returns
        // 2.5 seconds after the call. With 0, the caller has to push it back.
        if (duration > 0) PushObject(name, item.Get(), duration);
    };
    if (delay > 0)
        After(delay, show);
    else
        show();
    // After a call with a delay, the item is still inactive and has no parent yet.
    return taken;
}
