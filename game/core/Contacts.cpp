/*
 * Sends contacts on to other objects by operation name; where no receiver is set, nothing happens.
 */
#include "game/core/Contacts.h"

void CheckCollision::Tell(CheckCollisionType use, std::string_view message, std::string_view event,
                          const Ref<Collider>& other) {
    if (use == NotUse || !target) return;
    target->Send(use == Event ? event : message, Ref<Named>(other));
}

void ChildCollisionDetector::OnCollisionStay(Ref<Collider> other) {
    for (const Ref<Object>& one : list)
        if (one) one->Send("OnCollisionExit", Ref<Named>(other));
}

void TriggerCollide::OnTriggerEnter(Ref<Collider> other) {
    // The receiver gets the object itself, where the other two classes hand over its collider.
    if (obj) obj->Send(onCollide, Ref<Object>(&other->object()));
}
