/// The hall of the three-point contest: the shooter and his way from spot to spot, the balls of each rack, the basket
/// and the camera.
#pragma once

#include "game/core/FollowCamera.h"
#include "game/court_player/Ball.h"
#include "game/match/Court.h"
#include "game/minigames/MiniGameShooter.h"

class ContestStage : public Component {
public:
    /// These two give the shooter so many balls at that spot. He has the first one at once, and bounces it on his way.
    void StandAt(int spot, int balls);
    void RunTo(int spot, int balls, std::function<void()> arrived);
    /// Takes the next ball. `left`: how many there still are at this spot; the last one is purple. `lookBack`: seconds
    /// in which the camera comes back to the shooter.
    void TakeBall(int left, float lookBack = 0.6f);
    void Aim() { GamePlayer->SetTrigger("jumper_ready"); }

    struct Outcome {
        const BallWay* way;
        bool made, toTheBack, swish;  // toTheBack: it comes down behind the ring's middle
        bool hot;                     // the ball leaves a trail
    };
    void Shoot(const Outcome& shot, std::function<void()> scored);

    /// A ball has come to the basket.
    void OnBallArrived(const Ball& which);
    std::function<void()> arrived;  // called once for each ball, made or not

private:
    void Created() override;
    void Destroyed() override;
    /// All clubs meet here: the boards show the league's name, and the last match again when the contest is over.
    void SwapBoards();
    void ShowRack(int spot, int balls);
    void ClearAway(const Ref<Ball>& thrown);

    Ref<MiniGameShooter> GamePlayer;
    Ref<Court> Court_;
    Ref<FollowCamera> eyes;
    std::vector<Ref<Object>> PlayerAppearPosition;  // the spots
    std::vector<Ref<Camera>> cameras;               // the camera's view of each spot
    std::vector<Ref<Camera>> near;                  // the view of the basket from each spot
    size_t spot = 0;

    Ref<Ball> ball;  // in play
    std::vector<Ref<Object>> rack;
    std::array<std::shared_ptr<WorldPicture>, 2> boards;  // those that don't hang in the hall now

    NAMES(ContestStage, GamePlayer, Court_, eyes, PlayerAppearPosition, cameras, near)
};

/// Lies around the basket: every ball comes through here.
class MiniShottingNextRound : public Component {
public:
    void OnTriggerEnter(Ref<Collider> other);

private:
    NAMES(MiniShottingNextRound, OnTriggerEnter)
};
