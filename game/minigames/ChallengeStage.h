/// The street of the shooting challenge: a board that slides to and fro, five distances straight before it, and the
/// shooter, who walks back from one to the next.
#pragma once

#include "engine/world/Sprites.h"
#include "game/court_player/Ball.h"
#include "game/match/Court.h"
#include "game/minigames/MiniGameShooter.h"

class ChallengeStage : public Component {
public:
    void StandAt(int zone);
    /// The shooter bounces his ball on the way.
    void WalkBackTo(int zone, std::function<void()> arrived);
    void TakeBall(bool purple);
    /// A line of lights on the ground shows where a ball would go: white ones lead to the board, red ones past it.
    void Aim(const glm::vec3& way);
    void HideAim() { aimLine->SetActive(false); }
    /// Throws at the board if that way leads there, else past it.
    void Shoot(const glm::vec3& way);

    std::function<void()> thrown;             // the ball in play has left the shooter's hand
    std::function<void()> arrived;            // the ball in play has come down somewhere
    std::function<void(bool purple)> scored;  // a ball has gone through the net

    // ---- What the volumes around the board tell
    void OnBallDown(const Ball& which);
    void OnGoal(const Ball& which);
    void PlayRimAniSmall() const;

private:
    void Created() override;
    void Frame() override;
    void Destroyed() override { Tween::KillOf(this); }
    std::optional<float> Aside(const glm::vec3& way) const;
    glm::vec3 Lead(const glm::vec3& place) const;

    float BackBoardMoveSpeed = 0.3f;  // units in a real second
    float widest = 2.2f;              // how far the board slides to each side
    float way = 1;                    // -1 when it slides back

    int zone = 0;
    Ref<MiniGameShooter> MiniPlayer;
    Ref<Court> court;
    Ref<Object> backBoardObject, HoopTrigger, aimLine;
    std::vector<Ref<Billboard>> aimLights;
    std::vector<Ref<Object>> AppearSpawnPosition;  // the spots
    Ref<Ball> ball;                                // in play
    int inRow = 0;                                 // made without a miss
    bool made = true;                              // whether the last ball went in

    NAMES(ChallengeStage, BackBoardMoveSpeed, widest, MiniPlayer, court, backBoardObject, HoopTrigger, aimLine,
          aimLights, AppearSpawnPosition)
};

/// A volume below the net: a ball that leaves it has gone in.
class MiniShootingGoalTrigger : public Component {
public:
    void OnTriggerExit(Ref<Collider> other);

private:
    NAMES(MiniShootingGoalTrigger, OnTriggerExit)
};

/// One side of the iron, off which a ball springs.
class MiniShootingHoopSide : public Component {
public:
    void OnTriggerEnter(Ref<Collider> other);

private:
    float side = 1;  // the way it springs, along z

    NAMES(MiniShootingHoopSide, side, OnTriggerEnter)
};

/// Every ball comes through here, made or not.
class MiniShootingTrigger : public Component {
public:
    void OnTriggerEnter(Ref<Collider> other);

private:
    NAMES(MiniShootingTrigger, OnTriggerEnter)
};
