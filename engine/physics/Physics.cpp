/*
 * Runs a Bullet world beside the objects and keeps the two in agreement. Showing or hiding a
 * collider or body calls Arrange, which drops the old rigid body; the next step or ray builds a
 * new one. A step copies places and settings to Bullet, simulates in small parts, copies the
 * results back to bodies that nobody else moves, and then sends the contact messages. The version
 * of an object's place tells foreign moves from those made here.
 */
#include "engine/physics/Physics.h"

#include <btBulletDynamicsCommon.h>

#include <deque>

#include "engine/core/Loop.h"

namespace {

btVector3 ToBullet(const glm::vec3& v) { return {v.x, v.y, v.z}; }
glm::vec3 FromBullet(const btVector3& v) { return {v.x(), v.y(), v.z()}; }

constexpr float gravityOfEarth = 9.81f;
constexpr int partsOfStep = 4;  // of a step, so that a fast ball hardly sinks into the floor

}  // namespace

// ---------------------------------------------------------------- Forms

std::unique_ptr<btCollisionShape> BoxCollider::MakeShape() const {
    return std::make_unique<btBoxShape>(ToBullet(size / 2.f));
}
std::unique_ptr<btCollisionShape> SphereCollider::MakeShape() const { return std::make_unique<btSphereShape>(radius); }
std::unique_ptr<btCollisionShape> CapsuleCollider::MakeShape() const {
    // Bullet counts the height between the centres of the two round ends: a height of 2 with a
    // radius of 0.5 gives 1. A capsule lower than its two radii becomes a sphere.
    return std::make_unique<btCapsuleShape>(radius, std::max(height - 2 * radius, 0.f));
}

// ---------------------------------------------------------------- The world

struct PhysicsWorld {
    /// An object as Bullet knows it.
    struct Thing {
        Object* object;
        uint32_t number;               // says in which order contacts are told
        Collider* collider = nullptr;  // only while they are shown
        Body* body = nullptr;
        std::unique_ptr<btCollisionShape> shape{};
        std::unique_ptr<btRigidBody> rigid{};
        uint32_t place = 0;    // the version of the object's place that is known here
        uint64_t movedIn = 0;  // the last frame that found it moved by somebody else

        // Needs a body. A move seen in this frame holds the body, unless SetVelocity or SetSpin
        // noted the very same version: released at 12 it flies, moved on to 13 it is held again.
        bool Held() const { return movedIn == Clock::frame && body->releasedAt != place; }
        // The way from the object's position to the collider's centre, in world axes. Bullet's
        // body sits at that centre, so Place adds this and Carry subtracts it.
        glm::vec3 Middle() const {
            return collider ? object->WorldRotation() * (object->WorldScale() * collider->centre) : glm::vec3(0);
        }
    };
    struct Contact {
        std::pair<uint32_t, uint32_t> numbers;
        Ref<Collider> one, other;
        bool trigger;

        bool operator<(const Contact& than) const { return numbers < than.numbers; }
    };

    /// Bullet would set aside some megabytes for thousands of contacts.
    static btDefaultCollisionConstructionInfo Few() {
        btDefaultCollisionConstructionInfo few;
        few.m_defaultMaxPersistentManifoldPoolSize = few.m_defaultMaxCollisionAlgorithmPoolSize = 256;
        return few;
    }

    btDefaultCollisionConfiguration configuration{Few()};
    btCollisionDispatcher dispatcher{&configuration};
    btDbvtBroadphase broadphase;
    btSequentialImpulseConstraintSolver solver;
    btDiscreteDynamicsWorld bullet{&dispatcher, &broadphase, &solver, &configuration};
    // Each keeps its own address while the list grows, since the rigid bodies point back to it.
    std::vector<std::unique_ptr<Thing>> things;
    std::vector<Contact> contacts, contactsBefore;
    uint32_t lastNumber = 0;

    static PhysicsWorld& The() {
        static auto* world = new PhysicsWorld;  // objects may end after static ones
        return *world;
    }
    PhysicsWorld();
    void Step();

    /// A collider or body of the object has appeared or gone.
    void Arrange(Object& object);
    void Build(Thing& thing);
    void Place(Thing& thing);
    void Prepare(Thing& thing);
    void Carry(Thing& thing);
    void FindContacts();
    void TellContacts();
};

PhysicsWorld::PhysicsWorld() {
    // Bullet would multiply the two values, so a ball with bounce 0.7 would stay dead on a floor
    // with 0; the larger one lets it rebound.
    gCalculateCombinedRestitutionCallback = [](const btCollisionObject* a, const btCollisionObject* b) {
        return std::max(a->getRestitution(), b->getRestitution());
    };
    gCalculateCombinedFrictionCallback = [](const btCollisionObject* a, const btCollisionObject* b) {
        return std::max(a->getFriction(), b->getFriction());
    };
    bullet.getSolverInfo().m_splitImpulsePenetrationThreshold = 1;
    Loop::At(Phase::Physics, [this] { Step(); });
}

void PhysicsWorld::Step() {
    for (auto& thing : things) {
        // Place comes first because it builds the rigid body that Prepare needs.
        Place(*thing);
        Prepare(*thing);
    }
    std::swap(contacts, contactsBefore);
    contacts.clear();
    for (int i = 0; i < partsOfStep; i++) {
        // With 0 substeps Bullet simulates exactly the time given. Looking for contacts after each
        // part also catches a touch that ends before the step does.
        bullet.stepSimulation(Clock::fixedStep / partsOfStep, 0);
        FindContacts();
    }
    for (auto& thing : things)
        if (thing->body && !thing->Held()) Carry(*thing);
    // Messages come last: listeners find the new places, and they may show or hide things, which
    // changes the list that the loops above walk.
    TellContacts();
}

void PhysicsWorld::Arrange(Object& object) {
    auto at = std::find_if(things.begin(), things.end(), [&](auto& thing) { return thing->object == &object; });
    if (at == things.end()) at = things.insert(at, std::make_unique<Thing>(Thing{&object, ++lastNumber}));
    Thing& thing = **at;
    // Bullet holds a bare pointer to the body, so it must leave the world before it is freed. The
    // velocity is kept in the Body component and survives the rebuilding.
    if (thing.rigid) bullet.removeRigidBody(thing.rigid.get());
    thing.rigid = nullptr;

    auto shown = [](auto* component) { return component && component->IsShown() ? component : nullptr; };
    thing.collider = shown(object.Get<Collider>());
    thing.body = shown(object.Get<Body>());
    if (!thing.collider && !thing.body) things.erase(at);
}

/// The body is built only when it is needed, since code fills the fields of a component after adding it.
void PhysicsWorld::Build(Thing& thing) {
    // A body without a collider still needs some shape in Bullet; its mask of 0 below lets it
    // touch nothing.
    thing.shape = thing.collider ? thing.collider->MakeShape() : std::make_unique<btSphereShape>(0.1f);
    btVector3 inertia(0, 0, 0);
    if (thing.body) thing.shape->calculateLocalInertia(1, inertia);
    thing.rigid = std::make_unique<btRigidBody>(thing.body ? 1.f : 0.f, nullptr, thing.shape.get(), inertia);
    thing.rigid->setUserPointer(&thing);
    thing.rigid->setContactProcessingThreshold(0);
    thing.rigid->setActivationState(DISABLE_DEACTIVATION);
    constexpr int movers = 1, others = 2;  // others don't meet among themselves
    // Both sides must agree. A ball (group 1, mask 3) and a floor (group 2, mask 1) meet, since 1
    // & 1 and 2 & 3 aren't zero; a floor and a wall don't, since 2 & 1 is.
    int meets = !thing.collider ? 0 : thing.body ? movers | others : movers;
    bullet.addRigidBody(thing.rigid.get(), thing.body ? movers : others, meets);
}

void PhysicsWorld::Place(Thing& thing) {
    if (!thing.rigid) Build(thing);
    glm::quat turn = thing.object->WorldRotation();
    glm::vec3 place = thing.object->WorldPosition() + thing.Middle();
    // Bullet puts w last in a quaternion, glm's constructor puts it first; Carry turns the order
    // round again.
    thing.rigid->setWorldTransform(btTransform({turn.x, turn.y, turn.z, turn.w}, ToBullet(place)));
    btVector3 scale = ToBullet(thing.object->WorldScale());
    if (scale != thing.shape->getLocalScaling()) thing.shape->setLocalScaling(scale);
}

/// Tells Bullet what code has changed since the last step.
void PhysicsWorld::Prepare(Thing& thing) {
    btRigidBody& rigid = *thing.rigid;
    if (const Collider* collider = thing.collider) {
        constexpr int silent = btCollisionObject::CF_NO_CONTACT_RESPONSE;
        int flags = rigid.getCollisionFlags();
        rigid.setCollisionFlags(collider->trigger ? flags | silent : flags & ~silent);
        rigid.setRestitution(collider->bounce);
        rigid.setFriction(collider->friction);
    }
    uint32_t place = thing.object->PlaceVersion();
    // Carry notes the version after its own move, so a difference means that somebody else has
    // moved the object. This must precede the calls of Held, which compares with the new version.
    if (std::exchange(thing.place, place) != place) thing.movedIn = Clock::frame;
    if (Body* body = thing.body) {
        if (thing.Held()) body->velocity = body->spin = glm::vec3(0);
        rigid.setGravity({0, body->gravity && !thing.Held() ? -gravityOfEarth : 0, 0});
        rigid.setLinearVelocity(ToBullet(body->velocity));
        rigid.setAngularVelocity(ToBullet(body->spin));
    }
}

/// Moves the object to where its body has got.
void PhysicsWorld::Carry(Thing& thing) {
    Object& object = *thing.object;
    const btTransform& at = thing.rigid->getWorldTransform();
    btQuaternion turn = at.getRotation();
    object.SetWorldRotation({turn.w(), turn.x(), turn.y(), turn.z()});
    // The rotation must be set before this, since Middle turns the centre by the object's
    // rotation.
    object.SetWorldPosition(FromBullet(at.getOrigin()) - thing.Middle());
    thing.body->velocity = FromBullet(thing.rigid->getLinearVelocity());
    thing.body->spin = FromBullet(thing.rigid->getAngularVelocity());
    thing.place = object.PlaceVersion();
    thing.movedIn = 0;  // so that it flies on in the further steps of a long frame
}

void PhysicsWorld::FindContacts() {
    for (int i = 0; i < dispatcher.getNumManifolds(); i++) {
        const btPersistentManifold& touch = *dispatcher.getManifoldByIndexInternal(i);
        // Bullet makes a manifold as soon as two bounding boxes overlap; without points the things
        // don't touch yet.
        if (touch.getNumContacts() == 0) continue;
        auto* one = static_cast<Thing*>(touch.getBody0()->getUserPointer());
        auto* other = static_cast<Thing*>(touch.getBody1()->getUserPointer());
        // The lower number goes first, so that 7 with 3 and 3 with 7 both become 3, 7 and count as
        // one pair.
        if (one->number > other->number) std::swap(one, other);
        // Both colliders exist here, since a body without one gets mask 0 in Build.
        contacts.push_back({{one->number, other->number},
                            one->collider,
                            other->collider,
                            one->collider->trigger || other->collider->trigger});
    }
}

void PhysicsWorld::TellContacts() {
    // The parts of a step may report a pair several times. Sorting makes the repeats neighbours
    // for unique and prepares the binary searches; contactsBefore was sorted here one step
    // earlier.
    std::sort(contacts.begin(), contacts.end());
    auto same = [](const Contact& a, const Contact& b) { return a.numbers == b.numbers; };
    contacts.erase(std::unique(contacts.begin(), contacts.end(), same), contacts.end());
    auto tell = [](const Contact& contact, std::string_view forTriggers, std::string_view forSolids) {
        std::string_view news = contact.trigger ? forTriggers : forSolids;
        // The message may switch off or destroy either of them.
        auto both = [&] { return contact.one && contact.other && contact.one->IsShown() && contact.other->IsShown(); };
        if (both()) contact.one->object().Send(news, Ref<Named>(contact.other));
        if (both()) contact.other->object().Send(news, Ref<Named>(contact.one));
    };
    for (const Contact& contact : contactsBefore)
        if (!std::binary_search(contacts.begin(), contacts.end(), contact))
            tell(contact, "OnTriggerExit", "OnCollisionExit");
    for (const Contact& contact : contacts)
        if (std::binary_search(contactsBefore.begin(), contactsBefore.end(), contact))
            tell(contact, "OnTriggerStay", "OnCollisionStay");
        else
            tell(contact, "OnTriggerEnter", "OnCollisionEnter");
}

// ---------------------------------------------------------------- What others see

void Collider::Shown() { PhysicsWorld::The().Arrange(object()); }
void Collider::Hidden() { PhysicsWorld::The().Arrange(object()); }
void Body::Shown() { PhysicsWorld::The().Arrange(object()); }
void Body::Hidden() { PhysicsWorld::The().Arrange(object()); }

void Body::SetVelocity(const glm::vec3& to) {
    velocity = to;
    releasedAt = object().PlaceVersion();
}

void Body::SetSpin(const glm::vec3& to) {
    spin = to;
    releasedAt = object().PlaceVersion();
}

RayHit CastRay(const glm::vec3& from, const glm::vec3& direction, float length, std::string_view layer) {
    struct Ray : btCollisionWorld::ClosestRayResultCallback {
        using ClosestRayResultCallback::ClosestRayResultCallback;
        // Takes the place of Bullet's check of groups and masks. A body without a collider is
        // passed through.
        bool needsCollision(btBroadphaseProxy* proxy) const override {
            const Collider* collider = ColliderOf(static_cast<btCollisionObject*>(proxy->m_clientObject));
            return collider && (layer.empty() || collider->layer == layer);
        }
        static Collider* ColliderOf(const btCollisionObject* object) {
            return static_cast<PhysicsWorld::Thing*>(object->getUserPointer())->collider;
        }
        std::string_view layer;
    };
    PhysicsWorld& world = PhysicsWorld::The();
    // Objects may have moved or appeared since the last step. Place leaves the noted version
    // alone, so Prepare still sees the move; the bounding boxes must follow before the ray is
    // cast.
    for (auto& thing : world.things) world.Place(*thing);
    world.bullet.updateAabbs();
    // The direction may have any length but zero: from height 1, direction (0, -2, 0) and length 5
    // end at height -4.
    btVector3 begin = ToBullet(from), end = ToBullet(from + glm::normalize(direction) * length);
    Ray ray(begin, end);
    ray.layer = layer;
    world.bullet.rayTest(begin, end, ray);
    if (!ray.hasHit()) return {};
    return {Ray::ColliderOf(ray.m_collisionObject), FromBullet(ray.m_hitPointWorld)};
}
