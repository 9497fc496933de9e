/// Things that fall, bounce and touch. An object that code, a tween or a hand moves stays where that puts it; a Body
/// that nothing else moves falls and flies by itself.
///
///     <Object name="Ball"><SphereCollider radius="0.2" bounce="0.7"/><Body/></Object>
///     <Object name="Mouth"><SphereCollider radius="0.4" trigger="yes" tag="DunkShotEnter"/></Object>
///
/// When two things touch of which at least one has a Body, both objects hear it in every fixed step: OnCollisionEnter,
/// OnCollisionStay and OnCollisionExit, or OnTriggerEnter, OnTriggerStay and OnTriggerExit if one of them is a trigger.
/// Components list the messages that they want; the argument is the other object's `Ref<Collider>`. Switching off,
/// hiding or destroying one of them sends no Exit.
#pragma once

#include "engine/core/Object.h"

class btCollisionShape;

/// The form of an object, which can have only one. Sizes grow with the object. A disabled collider touches nothing. Its
/// size may only be changed while it is hidden, its other fields at any time.
class Collider : public Component {
public:
    glm::vec3 centre{0};
    bool trigger = false;                  // feels others but stops nobody
    float bounce = 0.0f, friction = 0.5f;  // when two touch, the larger value counts
    std::string tag;                       // what code asks for
    std::string layer;                     // what rays ask for

    void Shown() override;
    void Hidden() override;

private:
    friend struct PhysicsWorld;
    virtual std::unique_ptr<btCollisionShape> MakeShape() const = 0;

    NAMES(Collider, centre, trigger, bounce, friction, tag, layer)
};

class BoxCollider : public Collider {
public:
    glm::vec3 size{1};

private:
    std::unique_ptr<btCollisionShape> MakeShape() const override;
    NAMES(BoxCollider, size)
};

class SphereCollider : public Collider {
public:
    float radius = 0.5f;

private:
    std::unique_ptr<btCollisionShape> MakeShape() const override;
    NAMES(SphereCollider, radius)
};

/// The capsule stands upright.
class CapsuleCollider : public Collider {
public:
    float radius = 0.5f, height = 2;  // from end to end

private:
    std::unique_ptr<btCollisionShape> MakeShape() const override;
    NAMES(CapsuleCollider, radius, height)
};

/// Lets an object move by itself. All weigh the same: an impulse is a change of velocity.
class Body : public Component {
public:
    bool gravity = true;

    /// These also release a body that code has moved until now. Without them it waits for a frame in which nothing
    /// moves it, and then starts from rest.
    void SetVelocity(const glm::vec3& to);
    void SetSpin(const glm::vec3& to);  // radians a second about each axis
    void Push(const glm::vec3& impulse) { SetVelocity(velocity + impulse); }
    const glm::vec3& Velocity() const { return velocity; }
    const glm::vec3& Spin() const { return spin; }

    void Shown() override;
    void Hidden() override;

private:
    friend struct PhysicsWorld;
    glm::vec3 velocity{0}, spin{0};
    uint32_t releasedAt = 0;  // the version of the place from which it flies on

    NAMES(Body, gravity)
};

struct RayHit {
    Ref<Collider> collider;
    glm::vec3 point{0};

    explicit operator bool() const { return bool(collider); }
};
/// The first collider on the way, triggers included; of that layer only, when one is named.
RayHit CastRay(const glm::vec3& from, const glm::vec3& direction, float length, std::string_view layer = {});
