/// The steps, jumps, turns and looks that a play asks of a man. Those that run at the same time add up. While the match
/// is wound forward, only the ways to a place and the long steps still move him.
///
/// They move the player's own object, exactly when the play wants it. How his body follows is the matter of CourtBody.
#pragma once

#include "engine/core/Tween.h"
#include "game/court_player/PlayerAction.h"

class Player;

class Movement {
public:
    explicit Movement(Player& player) : player(player) {}

    // ---- Steps. With a delay, MoveForward reads his direction when the delay has passed, and MoveBack at once.
    void MoveForward(float duration, float distance = 1) { Step({0, 0, distance}, duration); }
    void MoveForward(float delay, float duration, float distance);
    void MoveBack(float duration) { Step({0, 0, -1}, duration); }
    void MoveBack(float delay, float duration, float distance);
    void MoveLeft(float duration) { Step({-2, 0, 0}, duration); }
    void MoveRight(float duration) { Step({2, 0, 0}, duration); }
    void MoveSide(const PlayerAction& action, int direction, float distance);
    void SpinLeft(float duration) { Step({-2, 0, 2}, duration); }
    void SpinRight(float duration) { Step({2, 0, 2}, duration); }
    /// One short step to the off side and a long one past the defender; -1 ends on his left.
    void EuroStep(int direction);
    /// The same feet, but slower, while the ball changes hands.
    void CrossStep(int direction);
    void PushMoveForward() { MoveForward(0.25f, 0.5f); }
    void PushMoveBack() { MoveForward(0.25f, -0.5f); }
    void PushBackPosition() { MoveForward(0.1f, -0.1f); }
    void Jump(float duration, float height = 1.5f);
    /// Ends a jump that nothing else ends.
    void Land();

    // ---- To the action's target
    /// Moves him there with his face toward it.
    void Move(const PlayerAction& action);
    /// Moves him without a turn, so that he walks backward when the target lies behind him.
    void MoveBack(const PlayerAction& action);
    /// Moves back as the present action says; does nothing without an action.
    void StepBackMove(float duration);

    // ---- Turns
    void LookAt(const glm::vec3& place, float duration = 0.3f, float delay = 0);
    void LookHoop() { LookHoopDelay(0.1f); }
    void LookHoopDelay(float duration);
    /// Turns him toward his own side's basket.
    void LookDefenseDirection(float duration);
    void FaceAtOnce(const glm::vec3& place);
    void TurnAngle(float duration, float angle);
    void TurnLeft(float duration) { TurnAngle(duration, -180); }
    void TurnRight(float duration) { TurnAngle(duration, 180); }

    // ---- Motions that callers build into longer ones
    /// Straight over the floor. His height is left to others, and so is whatever else moves him on the way; he still
    /// ends at `to`.
    static Motion Way(Object& man, const glm::vec3& to, float seconds);
    /// Takes him down to the floor, faster and faster.
    static Motion Fall(Object& man, float seconds);

private:
    /// So far to his right, up and ahead.
    void Step(const glm::vec3& by, float seconds);

    Player& player;
};
