/// Pools of what is shown often and briefly: floating texts, effects, flying rewards. Each is taken by its pool's name
/// and given back when it is done; a pool that has run dry makes another one.
///
///     Find<ObjectManager>()->ActivateObject("FX_Heal", player->WorldPosition(), 2);    comes back by itself
#pragma once

#include "game/core/MonoSingleton.h"

/// Which pools there are: assets/properties/ObjectPoolTargets.xml.
class ObjectPoolTargets : public Named {
public:
    std::vector<std::string> effects;  // pieces of assets/scenes/effects.xml, for the world
    std::vector<std::string> screens;  // files of assets/screens, for the canvas

private:
    NAMES(ObjectPoolTargets, effects, screens)
};

class ObjectManager : public MonoSingleton<ObjectManager> {
public:
    /// Returns none when there is no such pool.
    Object* GetObject(const std::string& name);
    template <class T>
    T* GetObject(const std::string& name) {
        Object* object = GetObject(name);
        return object ? object->Get<T>() : nullptr;
    }
    /// Puts the object back into its pool, at once or after so many seconds of game time. If there is no pool of that
    /// name, the object is destroyed.
    void PushObject(const std::string& name, Object* item);
    void PushObject(const std::string& name, Object* item, float delay);

    /// Shows an object of the pool at a place in the world for that long; 0: until it is given back. The object is
    /// taken out of the pool now, even if it appears only after the delay.
    Object* ActivateObject(const std::string& name, glm::vec3 place, float duration, Object* parent = nullptr,
                           float delay = 0);
    /// The same, at a place relative to its parent.
    Object* ActivateObjectLocalPos(const std::string& name, glm::vec3 place, float duration, Object* parent = nullptr,
                                   float delay = 0);

private:
    struct Pool {
        std::shared_ptr<const Blueprint> blueprint;
        Ref<Object> home;  // unused objects hang below it, hidden; the one that has waited longest is taken first
    };
    void Created() override;
    void Add(const std::string& name, std::shared_ptr<const Blueprint> blueprint);
    void Make(Pool& pool);
    Object* Activate(const std::string& name, float duration, Object* parent, float delay,
                     std::function<void(Object&)> put);

    std::map<std::string, Pool> pools;
    int preCount = 3;  // made in advance for each

    NAMES(ObjectManager, preCount)
};
