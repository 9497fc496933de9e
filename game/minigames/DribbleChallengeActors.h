/// What acts in the dribble run: the fingers that steer, what stands in the way, the gold, the hoop.
#pragma once

#include "engine/core/Tween.h"
#include "engine/physics/Physics.h"
#include "game/minigames/MiniCourse.h"

/// Steers the runner, who follows the first finger at once.
class DribbleChallengePlayer : public Component {
public:
    void Frame() override;
    void OnTriggerEnter(Ref<Collider> other);

private:
    void Lean(float speed);

    float swipeSpeed = 18;          // units for a way across the whole screen
    float left = 291, right = 297;  // the lane's edges
    glm::vec2 lastTouchPos{0};
    bool isTouch = false;
    float lean = 0;  // degrees that he leans to his side

    NAMES(DribbleChallengePlayer, swipeSpeed, left, right, OnTriggerEnter)
};

/// Stands in the way, or goes from side to side.
class DribbleChallengeDefender : public Component, public IDunkShotInteract {
public:
    enum EDefenderState { Idle, Move };
    void Interact() override;

private:
    void Shown() override;
    void Frame() override;
    void Hidden() override { sequence.Kill(); }
    void Sweep();

    EDefenderState currentState = Idle;
    float duration = 2;  // from the middle to one side, in real seconds
    float swept = 0;     // how many times that way he has gone so far
    float side = 1;      // where he begins
    float moveDistance = 2.25f;
    Ref<Object> defenderModel, particle;
    Tween sequence;
    bool passed = false;

    NAMES(DribbleChallengeDefender, currentState, duration, moveDistance, defenderModel, particle)
};

/// A bar of gold. It counts when its picture has flown to the counter.
class DribbleChallengeGold : public Component, public IDunkShotInteract {
public:
    void Interact() override;

private:
    void Frame() override;

    Ref<Object> goldBarModel, particle;
    bool passed = false;

    NAMES(DribbleChallengeGold, goldBarModel, particle)
};

/// The ball in front of the hoop: who touches it is led to the shooting spot.
class DribbleChallengeHoop : public Component, public IDunkShotInteract {
public:
    void Interact() override;

private:
    void Frame() override;

    Ref<Object> targetPos;
    bool passed = false;

    NAMES(DribbleChallengeHoop, targetPos)
};

/// The volume in the net that tells when the ball has gone through.
class DribbleChallengeNet : public Component {
public:
    void OnTriggerEnter(Ref<Collider> other);

private:
    NAMES(DribbleChallengeNet, OnTriggerEnter)
};

/// Follows the camera and retires what has been passed.
class DribbleChallengeDetect : public Component {
public:
    void OnTriggerEnter(Ref<Collider> other);

private:
    NAMES(DribbleChallengeDetect, OnTriggerEnter)
};
