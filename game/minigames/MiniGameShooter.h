/// The court player of a minigame, where no match tells him what to do. His body bounces the ball by itself while he
/// runs or waits, in real time like the user's fingers, and he throws as the game has decided.
///
///     <Object name="Shooter"><Player/><MiniGameShooter/></Object>
#pragma once

#include "game/court_player/BallWay.h"
#include "game/court_player/Player.h"

/// What the clips of a minigame ask of its player, besides what those of a match do.
class MiniGameCharacter_Base : public Component {
public:
    void Mini_Dribble_Start(float duration) { player->hands.DribbleBegin(duration); }

    Ref<Player> player;

private:
    NAMES(MiniGameCharacter_Base, Mini_Dribble_Start)
};

class MiniGameShooter : public Component {
public:
    /// Whoever of the club's starters is best at it, in its dress.
    void MiniGamePlayer(PlayerStat::Rating skill);
    void SetTrigger(const std::string& clip) { player().animator->SetTrigger(clip); }
    /// How fast his legs run, until he shoots.
    Motion PaceTo(float speed, float seconds) const;
    void Face(const glm::vec3& place) { player().moves.LookAt(place, 0.2f); }

    // ---- The ball
    /// Puts it into his right hand.
    void TakeBall(const Ref<Ball>& ball);
    /// Takes another one, which is gone some seconds after it was thrown: until then it still bounces.
    Ref<Ball> TakeNewBall(bool purple);
    /// Lets it leave his hands with that speed.
    void DropBall(const glm::vec3& speed);

    struct Throw {
        const BallWay* way;
        glm::vec3 ring;                                         // or another place at which the ball is thrown
        int side = 1;                                           // where the board is: 1 toward +x, -1 toward -x
        float higher = 2, highest = 5.5f;                       // added to the height of its bow; the bow's limit
        float seconds = 1;                                      // how many times as long the ball flies
        std::function<void()> touch{};                          // the ball is at the iron
        std::function<void(const std::string& net)> arrived{};  // the ball leaves the iron; `net`: how the net swings
    };
    static constexpr float untilReleased = 0.62f;  // real seconds from the call until the ball leaves his hand
    static constexpr float surelyDown = 3.5f;      // real seconds from then until the ball is surely down
    /// Follows "jumper_ready". `released` is called when the ball leaves his hand.
    void Shoot(const Throw& shot, std::function<void()> released);

private:
    void Destroyed() override { Tween::KillOf(this); }
    Player& player() const { return *Get<Player>(); }
    /// Lets go of the ball and returns it, if he has one.
    Ref<Ball> Release();
    void Fly(const Ref<Ball>& ball, const Throw& shot) const;

    std::shared_ptr<const Blueprint> balls[2];  // usual ones and purple ones

    NAMES(MiniGameShooter)
};
