/// The dribble run. The court player runs on the spot, the course comes towards him: he gathers gold, dodges what
/// stands in his way and shoots at the end. Each bar of gold counts for the stars; when he runs into somebody, there
/// are none.
///
/// The course lies below this object, which scrolls. Its pieces stand in `assets/scenes/run-pieces.xml`.
#pragma once

#include "engine/core/Routine.h"
#include "engine/world/Camera.h"
#include "game/minigames/DribbleChallengeUI.h"
#include "game/minigames/MiniCourse.h"
#include "game/minigames/MiniGameShooter.h"
#include "game/minigames/StageRun.h"

class DribbleChallengeManager : public Component {
public:
    enum class EDribbleChallengeState { None, GameStart, GameEvent, GameOver };
    EDribbleChallengeState CurrentState = EDribbleChallengeState::None;

    // ---- The run, from its beginning to its end
    void StartRun();
    void GetCoin(int amount);
    /// He has run into somebody.
    void Fall();
    /// The hoop is reached: he walks on to that spot and shoots.
    void AutoMoveEvent(const Ref<Object>& targetPos);
    /// The ball is through the net.
    void Win();
    void Leave() { run.AskToLeave(); }

    /// He has passed somebody by a hand's breadth.
    void NearMiss(float side);

    bool IsRunning() const { return CurrentState == EDribbleChallengeState::GameStart; }
    /// Takes away a thing that he has passed.
    void Retire(Object& thing);

    Ref<MiniGameShooter> player;
    int CurrentCoin = 0;
    GoldRow row;
    StageRun run{*this};

private:
    void Created() override;
    void Started() override;
    void Frame() override;
    void LateFrame() override;
    void Destroyed() override { Tween::KillOf(this); }

    Routine BuildCourse();
    void WakeObjects();
    void Scroll(float way);
    void Shoot();
    void GameOver();
    void Shake(float by);

    float objectMoveSpeed = 24;  // units a second, before the stage's percentage
    float moveDuration = 3;      // of the way to the shooting spot
    float eventCameraDistance = 12.2f;
    float activationDistance = 150;
    glm::vec3 spawnPos{294, 0, 0};
    glm::vec3 offsetAdd{0, 0, 40};  // from the start to the first thing; half as much between two pieces
    glm::vec3 hoopOffsetPos{0, 0, 40};
    float stretchLength = 397.689f;  // of the lane

    Ref<Object> hoopObject, rim, cheer, cameraObject;
    Ref<Camera> eye;
    Ref<Animator> cortAnimator;
    std::vector<Ref<Object>> stretches;  // of the lane, which overtake each other
    std::vector<Ref<Object>> allSpawnedObjects;
    size_t stretchesPassed = 0;
    bool IsWin = false;

    NAMES(DribbleChallengeManager, player, objectMoveSpeed, moveDuration, eventCameraDistance, activationDistance,
          spawnPos, offsetAdd, hoopOffsetPos, stretchLength, hoopObject, rim, cheer, cameraObject, eye, cortAnimator,
          stretches)
};
