/// Scene objects: a tree of named places that carry components.
///
/// An object is active when its own flag and those of all its parents are on. Switching a flag calls Shown and Hidden
/// of everything concerned before the call returns.
#pragma once

#include <glm/gtc/quaternion.hpp>
#include <glm/mat4x4.hpp>
#include <glm/vec3.hpp>

#include "engine/core/Names.h"

class Object;

/// Behaviour of a scene object. What a class doesn't override costs nothing.
class Component : public Named {
public:
    enum Steps : uint8_t { Fixed = 1, EachFrame = 2, Late = 4 };
    Object& object() const { return *owner; }
    template <class T>
    T* Get() const;

    void SetEnabled(bool on);
    bool Enabled() const { return enabled; }
    /// Created, and both the component and its object are on.
    bool IsShown() const { return shown; }
    /// Seconds of game time since the last frame. While the game is held, they pass only for components that cover it,
    /// see Loop::Hold.
    float Delta() const;

    /// Is called once, when the object is active for the first time. By then all objects that were loaded together
    /// exist.
    virtual void Created() {}
    virtual void Shown() {}
    /// Is called once, before the first step.
    virtual void Started() {}
    virtual void FixedStep() { steps &= ~Fixed; }
    virtual void Frame() { steps &= ~EachFrame; }
    /// Is called after all frame steps, routines, animation and tweens.
    virtual void LateFrame() { steps &= ~Late; }
    virtual void Hidden() {}
    virtual void Destroyed() {}
    /// The application goes to the background or comes back. Hidden components hear neither of this nor of the
    /// program's end.
    virtual void Paused(bool) {}
    virtual void Quit() {}

protected:
    /// Types of lower priority are created first; GameController takes -100, since it clears what others have begun.
    virtual int CreationPriority() const { return 0; }

private:
    friend class Object;
    friend struct World;

    Object* owner = nullptr;
    uint8_t steps = Fixed | EachFrame | Late;  // steps that the class doesn't override drop out at their first call
    bool enabled = true, created = false, shown = false, started = false;
    bool covers = false;  // was shown while the game was held, and so goes on
};

/// Builds the same thing again and again: a template of a screen, a piece of a scene, a pooled effect.
struct Blueprint {
    virtual ~Blueprint() = default;
    virtual Object* Build(Object* parent) const = 0;
};

class Object final : public Living {
public:
    /// A new active object, a root of the active scene when it has no parent. Its components come to life when they are
    /// added.
    static Object* Create(std::string name, Object* parent = nullptr);
    /// Destroys the object with all below it, either after this frame has been drawn or at once.
    void Destroy();
    void DestroyNow();
    /// Builds another object from the same blueprint, beside this one or below another parent. None when this one was
    /// built by hand.
    Object* Copy(Object* parent = nullptr) const;
    /// Keeps the object when its scene is replaced. It becomes a root for that.
    void SurviveScenes();

    // ---- Components
    template <class T>
    T* Add() {
        T* component = new T;
        AddComponent(component);
        return component;
    }
    void AddComponent(Component* component);
    template <class T>
    T* Get() const {
        for (auto& component : components)
            if (auto* found = dynamic_cast<T*>(component.get())) return found;
        return nullptr;
    }
    /// Finds the first one on this object or below it, in the order of the tree.
    template <class T>
    T* GetBelow(bool hiddenToo = true) const {
        if (!hiddenToo && !Active()) return nullptr;
        if (T* found = Get<T>()) return found;
        for (Object* child : children)
            if (T* found = child->GetBelow<T>(hiddenToo)) return found;
        return nullptr;
    }
    template <class T>
    std::vector<T*> AllBelow(bool hiddenToo = true) const {
        std::vector<T*> found;
        Each([&](Object& object) {
            if (!hiddenToo && !object.Active()) return;
            for (auto& component : object.components)
                if (auto* one = dynamic_cast<T*>(component.get())) found.push_back(one);
        });
        return found;
    }
    template <class T>
    T* GetAbove() const {
        for (const Object* at = this; at; at = at->parent)
            if (T* found = at->Get<T>()) return found;
        return nullptr;
    }
    const std::vector<std::unique_ptr<Component>>& Components() const { return components; }

    /// Calls the operation of that name on each of this object's components that lists it. There need not be any. A
    /// hidden object hears nothing.
    void Send(std::string_view operation, const Value& value = {});

    // ---- Showing
    void SetActive(bool on);
    bool OwnActive() const { return active; }
    bool Active() const { return activeInTree; }

    // ---- The tree
    Object* Parent() const { return parent; }
    const std::vector<Object*>& Children() const { return children; }
    /// Keeps the place on the screen or in the world, or the place relative to the parent.
    void SetParent(Object* to, bool keepWorldPlace = true);
    int SiblingIndex() const;
    void SetSiblingIndex(int index);
    /// Looks directly below this object for a name, or follows a path of names such as "Panel/Title".
    Object* Find(std::string_view path) const;
    /// Grows when something at or below this object is added, removed, moved in the tree, shown or hidden.
    uint32_t TreeVersion() const { return treeVersion; }
    void TreeChanged();
    template <class Visit>
    void Each(Visit&& visit) const {
        visit(const_cast<Object&>(*this));
        for (Object* child : children) child->Each(visit);
    }

    // ---- Place. Left-handed, y up; on a canvas the world is the screen's pixels from the lower left corner.
    const glm::vec3& Position() const { return position; }
    const glm::quat& Rotation() const { return rotation; }
    const glm::vec3& Scale() const { return scale; }
    void SetPosition(const glm::vec3& to);
    void SetRotation(const glm::quat& to);
    void SetScale(const glm::vec3& to);
    void SetScale(float to) { SetScale(glm::vec3(to)); }
    const glm::mat4& WorldMatrix() const;
    glm::vec3 WorldPosition() const { return glm::vec3(WorldMatrix()[3]); }
    /// The product of all rotations above; a mirroring scale doesn't touch it.
    glm::quat WorldRotation() const;
    glm::vec3 WorldScale() const;
    void SetWorldPosition(const glm::vec3& to);
    void SetWorldRotation(const glm::quat& to);
    glm::vec3 Forward() const { return WorldRotation() * glm::vec3(0, 0, 1); }
    glm::vec3 Right() const { return WorldRotation() * glm::vec3(1, 0, 0); }
    /// Puts the object where an arrangement wants it. Whatever code has added to the last resting place is kept, so
    /// that movements go on.
    void SetRestingPlace(const glm::vec3& to);
    const glm::vec3& RestingPlace() const { return restingPlace; }
    /// Scales everything inside the object, while the object itself keeps its size.
    void SetInnerScale(float to);
    /// Grows with each change of place, the parents' included.
    uint32_t PlaceVersion() const { return WorldMatrix(), placeVersion; }

    std::string name;
    std::shared_ptr<const Blueprint> blueprint;

private:
    friend struct World;
    friend class Component;
    Object() = default;
    ~Object() override;
    void MarkMoved();
    void DetachFromParent();

    Object* parent = nullptr;
    std::vector<Object*> children;
    std::vector<std::unique_ptr<Component>> components;
    bool active = true, activeInTree = false, ending = false;
    uint32_t treeVersion = 0;
    int scene = 0;  // see Scenes

    glm::vec3 position{0}, scale{1}, restingPlace{0};
    float innerScale = 1;
    glm::quat rotation{1, 0, 0, 0};
    mutable glm::mat4 worldMatrix{1};
    mutable bool moved = true;
    mutable uint32_t placeVersion = 0;
};

template <class T>
T* Component::Get() const {
    return owner->Get<T>();
}
