/// The ball of a match. Somebody's hand or a tween carries it; released, it flies and bounces by itself.
#pragma once

#include "engine/physics/Physics.h"
#include "engine/world/Particles.h"

class Player;
class PlayInfo;

class Ball : public Component {
public:
    static Ball* Make(Object* parent);

    /// Begins a play that has nothing to do with the last one.
    void Init();
    /// It rests where it is put.
    void TurnOffGravity();
    /// It falls, and meets the floor.
    void TurnOnGravity();
    void ClearTween();

    /// Turns about that axis of the world until somebody stops it.
    void SetRotate(const glm::vec3& axis);
    void StopRotate() { bUseRotate = false; }

    /// From when a called man takes it until it has been through the net, it burns in the colour of his side.
    bool IsBurning() const { return called != nullptr; }
    /// The fire bursts out as the ball goes through the ring.
    void Flare();

    static constexpr const char* bounce = "sport-basketball-bounce";  // how it sounds on the floor

    Ref<Player> passedTo;  // the man to whom it flies
    glm::vec3 speed{0};    // however it is moved

    Ref<Body> rb;
    Ref<Collider> sphereCollider;

private:
    void Frame() override;
    void Hidden() override;
    void OnCollisionEnter(Ref<Collider> other);
    void LeaveTrail();
    void Burn();

    Ref<Object> picture;  // what turns; the ball itself doesn't, since hands carry it
    bool bUseRotate = false;
    glm::vec3 rotateAxis{0};
    Ref<Particles> trail;  // behind a pass or a shot
    bool flies = false;
    glm::vec3 was{0};                  // where it was in the last frame
    const PlayInfo* called = nullptr;  // the side whose skill it is
    Ref<Particles> fire, theirFire;
    Ref<Object> flare, theirFlare;

    NAMES(Ball, rb, sphereCollider, picture, trail, fire, theirFire, flare, theirFlare, OnCollisionEnter)
};
