/// What acts in the dunk shot: the ball and whatever it may touch.
#pragma once

#include "engine/physics/Physics.h"
#include "game/minigames/MiniCourse.h"

/// The ball only moves up and down; the hall comes towards it.
class DunkShotBall : public Component {
public:
    /// Throws the ball up a little, however fast it falls. Every tap does this.
    void Rise();
    void Burst();
    void OnTriggerEnter(Ref<Collider> other);

private:
    void Created() override { size = basketBall->Scale().x; }
    void FixedStep() override;
    void Frame() override;
    void ShowBetweenSteps();

    float upSpeed = 5;                          // units a second
    float offsetX = 0.6f;                       // this far behind the rim's middle, the ball has won without a dunk
    Ref<Object> basketBall, leather, particle;  // leather: what turns
    std::vector<Ref<Collider>> detectBottom;    // the floor that carries the ball once the basket is there
    float ahead = 0;                            // game time since the last fixed step
    float size = 1;                             // of the picture

    NAMES(DunkShotBall, upSpeed, offsetX, basketBall, leather, particle, detectBottom, OnTriggerEnter)
};

class DunkShotGold : public Component, public IDunkShotInteract {
public:
    void Interact() override;

private:
    void Frame() override;

    Ref<Object> goldBar, particle;

    NAMES(DunkShotGold, goldBar, particle)
};

/// A post or a hand.
class DunkShotObstacle : public Component, public IDunkShotInteract {
public:
    void Interact() override;

private:
    void Frame() override;
    bool passed = false;

    NAMES(DunkShotObstacle)
};

/// The floor and the ceiling.
class DunkShotDetect : public Component, public IDunkShotInteract {
public:
    void Interact() override;

private:
    NAMES(DunkShotDetect)
};

/// The basket at the end, whose mouth is a collider of its own.
class DunkshotRim : public Component, public IDunkShotInteract {
public:
    void Interact() override;

private:
    int goldAdd = 5;
    Ref<Object> particle;

    NAMES(DunkshotRim, goldAdd, particle)
};
