/*
 * Switches the match ball between being carried, with gravity, movement and collider off, and
 * flying freely under physics, and runs its effects. Each frame it measures how far the ball has
 * moved, starts or stops the trail and the fire by that and by who holds it, and last turns the
 * picture. The fire hangs on `called`: Burn sets it from the holder's side, Flare reads it, and a
 * collision clears it once that side's skill is over.
 */
#include "game/court_player/Ball.h"

#include "engine/core/Loop.h"
#include "engine/core/Scenes.h"
#include "engine/core/Tween.h"
#include "game/core/GameSound.h"
#include "game/court_player/Player.h"
#include "game/court_player/PlayInfo.h"

Ball* Ball::Make(Object* parent) { return Scenes::Build("arena", "Ball", parent)->Get<Ball>(); }

void Ball::Init() {
    TurnOffGravity();
    called = nullptr;
    for (const Ref<Particles>& flames : {trail, fire, theirFire})  // they began when the ball was shown
        if (flames) flames->Stop();
}

void Ball::TurnOffGravity() {
    rb->gravity = false;
    rb->SetVelocity(glm::vec3(0));
    rb->SetSpin(glm::vec3(0));
    sphereCollider->SetEnabled(false);
}

void Ball::TurnOnGravity() {
    rb->gravity = true;
    sphereCollider->SetEnabled(true);
}

void Ball::ClearTween() {
    Tween::KillOf(&object());
    passedTo = nullptr;
}

void Ball::SetRotate(const glm::vec3& axis) {
    bUseRotate = true;
    rotateAxis = axis;
}

void Ball::OnCollisionEnter(Ref<Collider>) {
    constexpr float audible = 1.5f;
    if (called && !called->bSkillActivate) called = nullptr;
    if (rb->Velocity().y > audible) GameSound::Play(bounce);
}

void Ball::LeaveTrail() {
    constexpr float fast = 7;
    // Measured from places, so it also holds for a ball moved by a tween or a hand. At 60 frames a
    // second the ball has to move more than 7/60, about 0.12, in one frame to count as flying.
    const glm::vec3 way = object().WorldPosition() - std::exchange(was, object().WorldPosition());
    if (Clock::delta > 0) speed = way / Clock::delta;
    if (!trail || Clock::delta <= 0) return;
    const bool flew = std::exchange(flies, !object().GetAbove<Player>() && glm::length(way) > fast * Clock::delta);
    if (!flies) trail->Stop();
    if (flies && !flew) trail->Play();
}

void Ball::Burn() {
    if (!fire) return;
    const Player* holder = BallHandling::HolderOf(*this);
    // With no holder `side` is `called` itself, so a burning ball keeps burning in the air. A
    // holder from the other side puts it out, unless he is the skill player of an active skill,
    // who lights it for his own.
    const PlayInfo *side = holder ? holder->playInfo : called, *before = called;
    if (holder && side && side->bSkillActivate && side->skillPlayer == holder)
        called = side;
    else if (side != called)
        called = nullptr;
    const Ref<Particles>& burns = called && !called->IsUser() ? theirFire : fire;
    for (const Ref<Particles>& flames : {fire, theirFire})
        if (!called || flames != burns) flames->Stop();
    if (called && called != before) burns->Play();
}

void Ball::Flare() {
    if (!called) return;
    const Ref<Object>& burst = called->IsUser() ? flare : theirFlare;
    // Turned off first, so that a burst still active from an earlier basket begins anew.
    burst->SetActive(false);
    burst->SetActive(true);
}

/// Else the fire would burst out again when the user comes back to the match.
void Ball::Hidden() {
    for (const Ref<Object>& burst : {flare, theirFlare})
        if (burst) burst->SetActive(false);
}

void Ball::Frame() {
    LeaveTrail();
    Burn();
    constexpr float turns = 1.4f;  // a second
    if (!bUseRotate || rotateAxis == glm::vec3(0)) return;
    const float angle = -turns * glm::two_pi<float>() * Clock::delta;  // the fingers pull it back toward the shooter
    picture->SetWorldRotation(glm::angleAxis(angle, glm::normalize(rotateAxis)) * picture->WorldRotation());
}
