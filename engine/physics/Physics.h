/// Things that fall, bounce and touch. Objects moved by code, by a tween or by a hand that holds them take their place
/// from there; a Body that is left alone falls and flies by itself.
///
///     <Object name="Ball"><SphereCollider radius="0.2" bounce="0.7"/><Body/></Object>
///     <Object name="Mouth"><SphereCollider radius="0.4" trigger="yes" tag="DunkShotEnter"/></Object>
///
/// When two things touch of which at least one has a Body, both objects hear it in every fixed step: OnCollisionEnter,
/// OnCollisionStay and OnCollisionExit, or OnTriggerEnter, OnTriggerStay and OnTriggerExit if one of them is a trigger.
/// Components list those that they want; the argument is the other `Ref<Collider>`. Switching off, hiding or destroying
/// one of them sends no Exit.
#pragma once

#include "engine/core/Object.h"

class btCollisionShape;

/// The form of an object, one on each; sizes grow with the object. Disabled, it touches nothing. Its fields may change
/// at any time, its size while it is hidden.
class Collider : public Component {
public:
    glm::vec3 centre{0};
    bool trigger = false;                  // feels others but stops nobody
    float bounce = 0.0f, friction = 0.5f;  // of two that touch the larger one counts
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

    /// These also let go of a body that code has moved until now; otherwise it waits for a frame in which nobody moves
    /// it, and then starts from rest.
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
