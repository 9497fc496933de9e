/// What a man does with the ball except shooting it: he holds, bounces, passes and catches it, and takes it from
/// others. `Player::ball` is set as long as he has it.
#pragma once

#include "engine/core/Tween.h"
#include "game/court_player/PlayerAction.h"

class Ball;
class Player;

class BallHandling {
public:
    explicit BallHandling(Player& player) : player(player) {}

    // ---- Holding
    /// Into the right hand.
    void AttachBall();
    void AttachBallLeft();
    void DetachBall(bool bGravityOn);
    /// Catches the ball of the match, whoever has it, unless this play's pass goes astray.
    void GetPass();
    void GetTwoHands();
    /// He gets the ball as he runs, after so many seconds: from the thrower, who has it or stands next to it, or else
    /// from wherever it is. The thrower `carries` it for so many seconds before he throws.
    void RunOntoPass(Player* thrower, float seconds, float carries = 0);
    static constexpr float aims = 0.25f;  // seconds until it leaves the thrower's hand
    /// The player who holds or dribbles the ball.
    static Player* HolderOf(const Ball& ball);

    // ---- Bouncing
    void DribbleBegin(float duration);
    /// Bounces it in front of him.
    void DribbleStand(float duration);
    void DribbleL2R(float duration);
    void DribbleR2L(float duration);
    void CrossOver(int direction);
    void CancelDribble() { dribbleSeq.Kill(); }

    // ---- Passing. The duration is that of the flight; while the match is wound forward the ball is only let go.
    void Pass(float duration, const ActionTarget& target);
    /// These leave the hand at once.
    void PassTo(float duration, const ActionTarget& target);
    void PassUp(float duration, const ActionTarget& target);
    void Passupdown(float duration, const ActionTarget& target);
    /// Bounces it off the floor into the receiver's hand.
    void PassBound(float duration, const ActionTarget& target);
    void PassRoll();
    void PassThrow(const ActionTarget& target);

    // ---- Against others
    void Steal();
    /// Blocks the shot. In a match the ball flies to a teammate of the blocker, else toward the target or the shooter.
    void StealShot(const std::optional<ActionTarget>& target);
    /// Both men fall, and the fouled one does nothing more.
    void Foul(const ActionTarget& target);
    /// Lets both fall in other ways, and the fouled man still gets his shot off.
    void Foul(const ActionTarget& target, PlayerActionTypes myAction, PlayerActionTypes targetAction);
    /// This man has run into the target, who falls.
    void Charge(const ActionTarget& target);
    /// Throws the ball at the board, catches it in the air and dunks.
    void BackboardAndDunk(const ActionTarget& target);

    bool bBallStolen = false;  // in this possession

private:
    /// Shows where the two have met, and tells the match who throws.
    void Hit(Player& fouled);
    /// Where his right hand was last seen on his body. The present pose doesn't tell that in the middle of a frame: a
    /// clip that begins has just moved the hand, and his arms reach for the ball only at the end.
    glm::vec3 Hand() const;
    /// Hangs the ball on that object without a visible jump, although his arms may reach farther than his clip.
    void HangOn(Object* parent);
    void Hold(Object* hand);
    /// What a thrower does before he passes to a man who runs: he takes the ball, and `carries` it for so many seconds.
    void TakeToThrow(Sequence& flight, Object* ball, float carries);
    /// The flight of a pass to this man while he runs.
    Motion ToRunner(Object* ball, const Player* thrower, float lifted, float seconds);
    /// Takes a ball to this man's hand, wherever the hand gets to meanwhile.
    Motion Into(Object* hand, Object* ball, float seconds);
    /// The ball goes down to that place and up into the hand.
    void Bounce(Object* hand, const glm::vec3& floor, float duration);
    void Switch(Object* hand, float duration);
    /// Lets go of the ball now; it flies only if he had it.
    void Throw(const std::function<Motion(Object* ball)>& flight);
    void ThrowFreely(const std::function<glm::vec3(const Ball& ball)>& impulse);
    Player* Rob();

    Player& player;
    Tween dribbleSeq;
};
