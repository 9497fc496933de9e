/*
 * Turns the moments of an animation clip into calls on the man's movement, ball handling and
 * shooting. Nothing is remembered here: each method reads what it needs when it is called and
 * passes it on through `player`, which must therefore be set first. Passes take their target and
 * duration from the man's present action. Most shots measure the way to the target hoop at that
 * moment and derive height and flight time from it, within fixed limits.
 */
#include "engine/core/Loop.h"
#include "game/core/Chance.h"
#include "game/court_player/Character_Base.h"
#include "game/court_player/CourtPlay.h"
#include "game/court_player/Player.h"

// ---- Steps and turns

void Character_Base::MoveForward(float duration) { player->moves.MoveForward(duration); }
void Character_Base::MoveForward_0_2() { player->moves.MoveForward(0.2f, 0.2f); }
void Character_Base::MoveForward_0_3() { player->moves.MoveForward(0.3f, 0.3f); }
// Unlike its two neighbours, this one doesn't pass the number in its name twice: it passes 0.6 and
// 3.
void Character_Base::MoveForward_0_4() { player->moves.MoveForward(0.6f, 3); }
void Character_Base::MoveBack(float duration) { player->moves.MoveBack(duration); }
void Character_Base::MoveRight(float duration) { player->moves.MoveRight(duration); }
void Character_Base::MoveLeft(float duration) { player->moves.MoveLeft(duration); }
void Character_Base::StepbackMove(float duration) { player->moves.StepBackMove(duration); }
void Character_Base::TurnLeft() { player->moves.TurnLeft(0.3f); }
void Character_Base::TurnRight() { player->moves.TurnRight(0.3f); }

// The half turn and the step get the same duration. PivotLeft differs only in the sign of the
// angle.
void Character_Base::PivotRight(float duration) {
    player->moves.TurnAngle(duration, 180);
    player->moves.MoveForward(duration, 1);
}
void Character_Base::PivotLeft(float duration) {
    player->moves.TurnAngle(duration, -180);
    player->moves.MoveForward(duration, 1);
}

void Character_Base::SpinLeft(float duration) { player->moves.SpinLeft(duration); }
void Character_Base::SpinRight(float duration) { player->moves.SpinRight(duration); }
void Character_Base::Jump(float duration) { player->moves.Jump(duration); }
void Character_Base::JumpHalf(float duration) { player->moves.Jump(duration, 1); }

void Character_Base::PushBack() {
    const glm::vec3 here = object().WorldPosition();
    // The first man in the list who is closer than 5 is pushed, which needn't be the nearest one.
    // If nobody is that close, nobody moves.
    for (const Ref<Player>& other : player->GetOthers()) {
        if (glm::distance(other->object().WorldPosition(), here) >= 5) continue;
        player->moves.PushMoveForward();
        // The opponent is captured by value, because the loop's reference is gone by the time the
        // callback runs.
        player->script.Surely(0.1f, [other] { other->moves.PushMoveBack(); });
        return;
    }
}
void Character_Base::PushBackPosition() { player->moves.PushBackPosition(); }

// ---- The ball

void Character_Base::DribbleBegin(float duration) { player->hands.DribbleBegin(duration); }
void Character_Base::DribbleR2L(float duration) { player->hands.DribbleR2L(duration); }
void Character_Base::DribbleL2R(float duration) { player->hands.DribbleL2R(duration); }
void Character_Base::GetPass() { player->hands.GetPass(); }
void Character_Base::AttachBallLeft() { player->hands.AttachBallLeft(); }
void Character_Base::AttachBall() { player->hands.AttachBall(); }

namespace {

/// Throws the ball to the target of the man's present action. It flies as long as the action lasts.
void Throw(Player& player, void (BallHandling::*pass)(float, const ActionTarget&)) {
    // Without a present action, or with one that has no target, no ball is thrown.
    const std::optional<PlayerAction>& now = player.script.curAction;
    if (now && now->target) (player.hands.*pass)(now->duration, *now->target);
}

}  // namespace

void Character_Base::PassUp() { Throw(*player, &BallHandling::PassUp); }
void Character_Base::PassUpDown() { Throw(*player, &BallHandling::Passupdown); }
void Character_Base::Pass() { Throw(*player, &BallHandling::PassTo); }

// ---- Shots. Each begins with its height, its seconds in the air and the delay until then.

float Character_Base::ToHoop() const {
    // This is the straight line in space, so a difference in height counts too. There must be a
    // target hoop.
    return glm::distance(object().WorldPosition(), CourtPlay::Get().GetTargetHoop()->WorldPosition());
}

namespace {

// Three-pointers fly flatter: from 10 away the height is 2 instead of 3.
float JumperHeight(float way) { return way * (CourtPlay::Get().point == 3 ? 0.2f : 0.3f); }
// The lower limit holds up to 11.25 away and the upper one from 18.75 on. From 15 away the flight
// takes 1.2.
float JumperTime(float way) { return std::clamp(0.08f * way, 0.9f, 1.5f); }
float LayupTime(float way) { return std::clamp(0.06f * way, 0.4f, 1.5f); }

}  // namespace

void Character_Base::ShootJumper() { player->shooter.Shot(JumperHeight(ToHoop()), JumperTime(ToHoop()), 0, true); }
// This and the fadeaway go through ShootJumper, so a change there alters all three.
void Character_Base::ShootStepback() { ShootJumper(); }
void Character_Base::ShootFadeaway() { ShootJumper(); }
void Character_Base::ShootFailJumper() {
    player->shooter.ShotFailing(JumperHeight(ToHoop()), JumperTime(ToHoop()), 0, true);
}
void Character_Base::ShootPaintZone() { player->shooter.Shot(0.3f * ToHoop(), JumperTime(ToHoop()), 0, true); }
// The height is drawn at random here, but the time still depends on the distance.
void Character_Base::ShootFloater() { player->shooter.Shot(kuUtil::Random(2.5f, 3.f), JumperTime(ToHoop()), 0, true); }
void Character_Base::ShootFreeThrow() { player->shooter.Shot(kuUtil::Random(3.f, 3.5f), 0.9f, 0, true); }

void Character_Base::ShootHook(float duration) {
    // A duration of 0 means that the clip gave none, so the present action's duration is used.
    // Without an action it stays 0.
    if (duration == 0 && player->script.curAction) duration = player->script.curAction->duration;
    player->shooter.Shot(float(kuUtil::Random(2, 3)), duration, 0, false);
}

void Character_Base::ShootLayup() { player->shooter.Shot(0.2f * ToHoop(), LayupTime(ToHoop()), 0, true); }
void Character_Base::ShootLayupFail() { player->shooter.ShotFailing(0.2f * ToHoop(), LayupTime(ToHoop()), 0, true); }
// This and the reverse layup ignore the distance: the height is random and the time fixed.
void Character_Base::ShootLayupDouble() { player->shooter.Shot(kuUtil::Random(0.5f, 1.f), 0.4f, 0, true); }
void Character_Base::ShootLayupReverse() { player->shooter.Shot(kuUtil::Random(0.5f, 1.f), 0.4f, 0, false); }
void Character_Base::ShootContactShoot() {
    // This is the only shot here with a delay. From 20 away it gets height 2 and time 0.6.
    player->shooter.Shot(0.1f * ToHoop(), std::clamp(0.03f * ToHoop(), 0.3f, 1.2f), 0.7f, true);
}
void Character_Base::ShootLayupScoopShoot() {
    player->shooter.Shot(0.28f * ToHoop(), std::clamp(0.07f * ToHoop(), 0.4f, 1.5f), 0, true);
}
void Character_Base::SpinRayupShoot() {
    player->shooter.SpinRayupShot(0.28f * ToHoop(), std::clamp(0.07f * ToHoop(), 0.4f, 1.5f), 0);
}

void Character_Base::ShootTipInShoot() {
    player->shooter.TipinShot(0.1f * ToHoop(), std::clamp(0.05f * ToHoop(), 0.3f, 1.2f), 0, true);
}
// Higher than the other tip-in, and never shorter than 0.5: from 5 away this one takes 0.5, the
// other 0.3.
void Character_Base::ShootTipInShoot2() {
    player->shooter.TipinShot(0.16f * ToHoop(), std::clamp(0.05f * ToHoop(), 0.5f, 2.f), 0, true);
}
