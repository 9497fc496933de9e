/*
 * Dresses the shooter, gives him balls and throws them. TakeNewBall builds a ball and TakeBall
 * puts it into his hands, after he has let go of the one before. Shoot starts the clip, waits in
 * real time, frees the ball through Release and hands it to Fly, which shapes the bow from the
 * distance and tells the game through the callbacks in Throw how the ball fares.
 */
#include "game/minigames/MiniGameShooter.h"

#include "engine/core/Scenes.h"
#include "game/core/GameInfo.h"
#include "game/core/GameProperty.h"
#include "game/core/GameSound.h"
#include "game/court_player/Ball.h"
#include "game/court_player/Character_Base.h"
#include "game/records/Account.h"
#include "game/records/PlayerList.h"

void MiniGameShooter::MiniGamePlayer(PlayerStat::Rating skill) {
    const GameProperty* property = GameInfo::Property();
    const int stranger = property ? property->miniGame_CharacterBase : GameProperty().miniGame_CharacterBase;
    const auto five = VX::Data::PlayerList.GetMainTeam();
    const auto best = std::ranges::max_element(five, {}, [=](const auto& man) { return man->stat.Stat(skill); });
    // With no starters, max_element returns the end, which mustn't be read; the stranger stands
    // in.
    const int looks = best == five.end() ? stranger : (*best)->stat.ID;
    player().InitCharacter(looks, std::max(VX::Data::Account.emblem, 1), false, GameType::Regular);
    player().animator->real = true;
    player().character->object().Add<MiniGameCharacter_Base>()->player = &player();
}

Motion MiniGameShooter::PaceTo(float speed, float seconds) const {
    Animator* body = player().animator.Get();
    return Animate(
        body, [body] { return body->speed; }, [body](float now) { body->speed = now; }, speed, seconds);
}

// ---------------------------------------------------------------- The ball

void MiniGameShooter::TakeBall(const Ref<Ball>& ball) {
    Release();
    player().ball = ball;
    player().hands.AttachBall();
}

Ref<Ball> MiniGameShooter::TakeNewBall(bool purple) {
    auto& kind = balls[purple];
    if (!kind) kind = Scenes::Piece("contests", purple ? "PurpleBall" : "Ball");
    if (!kind) throw std::runtime_error("there is no ball without scenes/contests.xml");
    const Ref<Ball> ball = kind->Build(&object())->Get<Ball>();
    TakeBall(ball);
    return ball;
}

Ref<Ball> MiniGameShooter::Release() {
    player().hands.CancelDribble();
    // Read before DetachBall, so that the caller still gets the ball that leaves his hands.
    const Ref<Ball> ball = player().ball;
    player().hands.DetachBall(true);
    return ball;
}

void MiniGameShooter::DropBall(const glm::vec3& speed) {
    if (const Ref<Ball> ball = Release()) ball->rb->SetVelocity(speed);
}

void MiniGameShooter::Shoot(const Throw& shot, std::function<void()> released) {
    player().animator->speed = 1;
    SetTrigger("jumper_shot");
    Sequence().Real().Owner(this).Wait(untilReleased).Call([=, this] {
        GameSound::Play("WHOOSH-BAT-SWING3-HI");
        const Ref<Ball> ball = Release();
        if (ball) Fly(ball, shot);
        if (released) released();
        constexpr float untilGone = 4;
        AfterReal(untilGone, [ball] {
            if (ball) ball->object().Destroy();
        });
    });
}

void MiniGameShooter::Fly(const Ref<Ball>& ball, const Throw& shot) const {
    const glm::vec3 from = ball->object().WorldPosition();
    const float distance = glm::distance(object().WorldPosition(), shot.ring);
    // At a distance of 8 with higher = 2, the bow is 0.2 * 8 + 2 = 3.6 and the time 0.08 * 8 =
    // 0.64, raised to 0.9. The seconds factor comes after the clamp and may leave its range.
    const float power = std::min(0.2f * distance + shot.higher, shot.highest);
    const float duration = std::clamp(0.08f * distance, 0.9f, 1.5f) * shot.seconds;
    const BallFlight flight{shot.ring, shot.side, object().Forward(), power, duration};
    // The net's swing is worked out now, from where the ball was let go. The callback copies shot
    // but not the BallWay it points to, which must outlive the flight.
    flight.Begin(*shot.way, ball, shot.touch).Call([=, net = NetAfterCleanShot(shot.ring, from)] {
        flight.Release(*shot.way, ball, flight.ahead);
        if (shot.way->touches && shot.touch) shot.touch();
        if (shot.arrived) shot.arrived(net);
    });
}
