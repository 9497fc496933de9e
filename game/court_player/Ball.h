/// The ball of a match. Somebody's hand or a tween carries it; released, it flies and bounces by itself.
#pragma once

#include "engine/physics/Physics.h"
#include "engine/world/Particles.h"

class Player;

class Ball : public Component {
public:
    static Ball* Make(Object* parent);

    void Init() { TurnOffGravity(); }
    /// It rests where it is put.
    void TurnOffGravity();
    /// It falls, and meets the floor.
    void TurnOnGravity();
    void ClearTween();

    /// Turns about that axis of the world until somebody stops it.
    void SetRotate(const glm::vec3& axis);
    void StopRotate() { bUseRotate = false; }

    static constexpr const char* bounce = "sport-basketball-bounce";  // how it sounds on the floor

    Ref<Player> passedTo;  // the man to whom it flies
    glm::vec3 speed{0};    // however it is moved

    Ref<Body> rb;
    Ref<Collider> sphereCollider;

private:
    void Frame() override;
    void OnCollisionEnter(Ref<Collider> other);
    void LeaveTrail();

    Ref<Object> picture;  // what turns; the ball itself doesn't, since hands carry it
    bool bUseRotate = false;
    glm::vec3 rotateAxis{0};
    Ref<Particles> trail;  // behind a pass or a shot
    bool flies = false;
    glm::vec3 was{0};  // where it was in the last frame

    NAMES(Ball, rb, sphereCollider, picture, trail, OnCollisionEnter)
};
