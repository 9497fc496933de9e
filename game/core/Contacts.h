/// Tell others what touches their object: a hoop's mouth, for instance, that is a collider of its own.
#pragma once

#include "engine/physics/Physics.h"

/// Hands each contact on to `target`: as it is, or as the operation that the file names for it.
///
///     <CheckCollision target="Player" useOnEnter="2" onTriggerEnter="OnBall"/>
class CheckCollision : public Component {
public:
    enum CheckCollisionType { NotUse, SendMessage, Event };

    void OnCollisionEnter(Ref<Collider> other) { Tell(useOnEnter, "OnCollisionEnter", onCollisionEnter, other); }
    void OnCollisionStay(Ref<Collider> other) { Tell(useOnStay, "OnCollisionStay", onCollisionStay, other); }
    void OnCollisionExit(Ref<Collider> other) { Tell(useOnExit, "OnCollisionExit", onCollisionExit, other); }
    void OnTriggerEnter(Ref<Collider> other) { Tell(useOnEnter, "OnTriggerEnter", onTriggerEnter, other); }
    void OnTriggerStay(Ref<Collider> other) { Tell(useOnStay, "OnTriggerStay", onTriggerStay, other); }
    void OnTriggerExit(Ref<Collider> other) { Tell(useOnExit, "OnTriggerExit", onTriggerExit, other); }

private:
    void Tell(CheckCollisionType use, std::string_view message, std::string_view event, const Ref<Collider>& other);

    Ref<Object> target;
    CheckCollisionType useOnEnter = NotUse, useOnStay = NotUse, useOnExit = NotUse;
    std::string onCollisionEnter, onCollisionStay, onCollisionExit, onTriggerEnter, onTriggerStay, onTriggerExit;

    NAMES(CheckCollision, target, useOnEnter, useOnStay, useOnExit, onCollisionEnter, onCollisionStay, onCollisionExit,
          onTriggerEnter, onTriggerStay, onTriggerExit, OnCollisionEnter, OnCollisionStay, OnCollisionExit,
          OnTriggerEnter, OnTriggerStay, OnTriggerExit)
};

/// While something touches its object, tells each object of the list that this contact has ended.
class ChildCollisionDetector : public Component {
public:
    void OnCollisionStay(Ref<Collider> other);

private:
    std::vector<Ref<Object>> list;

    NAMES(ChildCollisionDetector, list, OnCollisionStay)
};

/// Calls an operation of `obj` with the object that comes into its trigger.
class TriggerCollide : public Component {
public:
    void OnTriggerEnter(Ref<Collider> other);

private:
    Ref<Object> obj;
    std::string onCollide;

    NAMES(TriggerCollide, obj, onCollide, OnTriggerEnter)
};
