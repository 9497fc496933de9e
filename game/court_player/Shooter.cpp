/*
 * Takes a shot or a dunk from the hand to its result. The shots all pass through Prepare, which
 * waits for the delay, and Release, which settles the result and hands over to ShowSuccess or
 * ShowFail; these fly the ball along a chosen way and report to CourtPlay at its end. A dunk moves
 * the man's body first and settles its result in Slam. The flags bShotFail, failsFirst and
 * bDontPosetionEnd link the steps, so they have to be set before the miss is shown.
 */
#include "game/court_player/Shooter.h"

#include "engine/core/Tween.h"
#include "game/core/Chance.h"
#include "game/core/GameSound.h"
#include "game/court_player/Ball.h"
#include "game/court_player/BallWay.h"
#include "game/court_player/Character_Base.h"
#include "game/court_player/CourtPlay.h"
#include "game/court_player/MatchView.h"
#include "game/court_player/Player.h"

namespace {

glm::vec3 Ring() { return CourtPlay::Get().GetTargetHoop()->WorldPosition(); }

/// One of the ways that the play names, or the plain one when it names none.
template <class Type>
Type Pick(const std::vector<Type>& types, Type plain) {
    return types.empty() ? plain : RandomPick(types);
}

}  // namespace

// ---------------------------------------------------------------- Shots

void Shooter::Shot(float power, float duration, float delay, bool bLookHoop) {
    Prepare(Kind::Shot, power, duration, delay, bLookHoop);
}
void Shooter::SpinRayupShot(float power, float duration, float delay) {
    Prepare(Kind::Spin, power, duration, delay, false);
}
void Shooter::TipinShot(float power, float duration, float delay, bool bLookHoop) {
    Prepare(Kind::TipIn, power, duration, delay, bLookHoop);
}
void Shooter::ShotFailing(float power, float duration, float delay, bool bLookHoop) {
    Prepare(Kind::Failing, power, duration, delay, bLookHoop);
}

// Takes bFailFirstShot out of the play as it reads it, so it may run only once for a shot: a
// second call would take the same shot for the next one. It also settles anew whether the play
// goes on after a miss.
bool Shooter::Decide(bool dunk) {
    bDontPosetionEnd = false;
    CourtPlay& play = CourtPlay::Get();
    failsFirst = std::exchange(play.bFailFirstShot, false);
    // Only a dunk heeds bPassMiss; for other shots it changes nothing here.
    bool astray = dunk && play.bPassMiss;
    if (failsFirst || astray) bDontPosetionEnd = true;
    // A skill always scores, except for a first shot that the play wants to miss.
    if (player.playInfo->bSkillActivate && (dunk || !failsFirst)) return true;
    // A burnt-out man misses even when the play has bSuccessPoint. That miss leaves
    // bDontPosetionEnd false, so it ends the possession.
    return play.bSuccessPoint && !failsFirst && !astray && !player.condition.bBurnout;
}

void Shooter::Prepare(Kind kind, float power, float duration, float delay, bool look) {
    player.script.ClearPrevSeq();
    player.hands.CancelDribble();
    // Set before the delay, since Release reads it to tell whether the result still has to be
    // decided.
    bShotFail = kind == Kind::Failing;
    // A tip-in or a failing shot doesn't put the ball back into his hands.
    if (kind == Kind::Shot || kind == Kind::Spin) player.hands.AttachBall();
    if (look) player.moves.LookHoop();
    // Threes fly higher, within limits: a power of 2 becomes 4, while 4 would become 6 and is held
    // at 5.5.
    if (CourtPlay::Get().point >= 3) power = std::clamp(power + 2, 0.f, 5.5f);
    player.script.Later(delay, [=, this] { Release(kind, power, duration); });
}

void Shooter::Release(Kind kind, float power, float duration) {
    Ref<Ball> ball = player.ball;
    // A failing shot skips Decide, which leaves bFailFirstShot in place for the shot that follows
    // it.
    bPointSuccess = !bShotFail && Decide(false);  // not sooner: he may have been called as he jumped
    // In a play without a shot he is about to be blocked. In a slow frame the ball would be gone before that.
    if (!ball || player.hands.bBallStolen || !CourtPlay::Get().shotPlayer) return;
    player.hands.DetachBall(true);
    // Only a shot that can end the possession is announced as in the air.
    if (!bShotFail && !bDontPosetionEnd) CourtPlay::Get().outcome = CourtPlay::Outcome::InAir;
    ball->SetRotate(player.object().Right());
    if (bPointSuccess) {
        EndSkill();
        ShowSuccess(ball, power, duration);
    } else {
        // Decide hasn't run for this shot, so the flag may still hold the answer of an earlier
        // one.
        if (bShotFail) bDontPosetionEnd = false;
        ShowFail(ball, power, duration);
        if (!bShotFail) NoticeDefense();
    }
    // After a spin shot the others turn to the hoop only if it misses, and after a failing shot
    // not at all.
    if (kind == Kind::Shot || kind == Kind::TipIn || (kind == Kind::Spin && !bPointSuccess))
        player.script.Surely(0.3f, [] { CourtPlay::Get().LookHoopAll(); });
}

void Shooter::ShowSuccess(const Ref<Ball>& ball, float power, float duration) {
    const CourtPlay& play = CourtPlay::Get();
    // The play's separate list for success and failure comes before its general one, when there is
    // such a list.
    const auto& types = play.shotSuccessFailTypes ? *play.shotSuccessFailTypes : play.shotTypes;
    ShotSuccessType type = Pick(types.shotSuccessTypes, ShotSuccessType::CleanShot);
    const BallWay* way = BallWay::Find(type);
    if (!way) return;

    glm::vec3 ring = Ring();
    BallFlight flight{ring, play.side, player.object().Forward(), power, duration};
    bool clean = type == ShotSuccessType::CleanShot;
    // The net's movement depends on where the ball leaves the hand, so it is chosen now, before
    // the flight moves the ball.
    std::string net = clean ? NetAfterCleanShot(ring, ball->object().WorldPosition()) : "Clean_Big";
    player.script.Keep(flight.Begin(*way, ball, [] { CourtPlay::Get().PlayRimAniSmall(); }).Call([=, this] {
        // His direction is read again, since he may have turned while the ball was on its way.
        flight.Release(*way, ball, player.object().Forward());
        if (clean) DriftOn(ball, player.object().WorldPosition());
        if (way->touches) CourtPlay::Get().PlayRimAniSmall();
        ShowSwish(net);
        CourtPlay::Get().OnSuccessPoint(player, 0);
    }));
}

void Shooter::ShowSwish(const std::string& net) {
    CourtPlay::Get().PlayNetAni(net);
    if (const Ref<Ball>& ball = CourtPlay::Get().ball) ball->Flare();
    player.script.Surely(0.1f, [] { GameSound::Play("shoot_clean_001"); });
}

void Shooter::ShowFail(const Ref<Ball>& ball, float power, float duration) {
    const CourtPlay& play = CourtPlay::Get();
    // A miss from which the play goes on takes its way from the play's general list, even when
    // there is a separate one for the final result.
    bool own = failsFirst || bShotFail || !play.shotSuccessFailTypes;
    const auto& types = own ? play.shotTypes : *play.shotSuccessFailTypes;
    ShotFailType type = Pick(types.shotFailTypes, ShotFailType::HitRimFront);
    const BallWay* way = bShotFail ? BallWay::FindForTipIn(type) : BallWay::Find(type);
    // A three that touches nothing has a way of its own, which replaces the one found above, for
    // failing shots too.
    if (type == ShotFailType::Air && CourtPlay::Get().point == 3) way = &BallWay::farAir;
    if (!way) return;

    using enum ShotFailType;
    // These three ways leave the ball in play: no one is sent for the rebound and no miss is
    // reported. With another way, a failing shot ends like a common miss.
    bool goesOn = bShotFail && (type == HitRimFront || type == HitRimSide || type == RimFrontToBackBoard);
    BallFlight flight{Ring(), play.side, player.object().Forward(), power, duration};
    if (!goesOn && !bDontPosetionEnd) {
        // By then he looks to the ring, which decides where the ball will go. A short shot has missed by then, too.
        const float turned = duration > 0.4f ? 0.15f : 0;
        player.script.Surely(turned, [=, this] {
            std::vector<LooseBall> falls = flight.After(*way, player.object().Forward());
            // The moments count from the release, but this runs later. With a duration of 0.8 the
            // wait is 0.15, so a ball due at 1.0 is now due in 0.85.
            for (LooseBall& ball : falls) ball.moment -= turned;
            CourtPlay::Get().GoForRebound(falls);
        });
    }
    player.script.Keep(flight.Begin(*way, ball, [] { CourtPlay::Get().PlayRimAniSmall(); }).Call([=, this] {
        flight.Release(*way, ball, player.object().Forward());
        if (!goesOn) CourtPlay::Get().OnFailPoint(player);
        if (way->touches) CourtPlay::Get().PlayRimAniSmall();
        if (!way->past) CourtPlay::Get().PlayNetAni("Shake");
    }));
}

/// The play of a skill ends with its last shot.
void Shooter::EndSkill() {
    PlayInfo& team = *player.playInfo;
    // While skill possessions remain, a basket leaves the skill and its player as they are.
    if (!team.bSkillActivate || !player.condition.skillPosetions.empty()) return;
    if (team.skillPlayer) team.skillPlayer->condition.SkillFxDone();
    team.skillPlayer = nullptr;
}

void Shooter::NoticeDefense() {
    // The flag is cleared as it is read, so one successful defense gives one notice. A shot by the
    // user's own man returns before that and leaves it set.
    if (player.IsUser() || !std::exchange(CourtPlay::Get().teams.front()->bSuccessDefense, false)) return;
    MatchView::Get().ShowNoticeDefense();
}

// ---------------------------------------------------------------- Dunks

void Shooter::DunkNew(const Dunk& dunk, Object* mark) {
    player.script.ClearPrevSeq();
    player.hands.CancelDribble();
    bShotFail = false;
    player.hands.AttachBall();

    Object& man = player.object();
    Tween::KillOf(&man);  // he may still come down from the last jump, which would take him below the floor
    player.moves.FaceAtOnce(Ring());
    player.body.TakeOff();
    // The mark will be there as seen from his feet, once his body has caught up with him.
    Object& body = player.character->object();
    // The mark is taken into the body's own space, then scaled and turned as the man stands. That
    // gives its offset from his feet; with an offset of 2 straight up, his feet belong 2 below the
    // ring.
    glm::vec3 inBody = glm::inverse(body.WorldMatrix()) * glm::vec4(mark->WorldPosition(), 1);
    glm::vec3 feet = Ring() - man.WorldRotation() * (inBody * body.Scale());

    auto rise = [&man](float by, float seconds) { return MoveBy(&man, {0, by, 0}, seconds).With(Ease::Linear); };
    constexpr float bends = 0.1f;  // his knees, before the jump, while he runs on
    // With a move of 0.5 and a hang of 0.4, he reaches the top at 0.6, slams at 0.8 and lets go at
    // 1.2.
    float top = bends + dunk.move, slam = top + 0.2f, end = slam + dunk.hang;
    // The rises overlap and add up. The jumpOffset carries him above the wanted height by the top
    // and is taken back by the slam, when the mark has to be at the ring. On the ring he sinks by
    // 0.4 and swings up by 0.3.
    player.script.Keep(Sequence()
                           .At(0, Movement::Way(man, feet, top))
                           .At(bends, rise(feet.y - man.Position().y, dunk.move))
                           .At(bends + dunk.jumpDelay, rise(dunk.jumpOffset, dunk.move - dunk.jumpDelay))
                           .At(top, rise(-dunk.jumpOffset, 0.2f))
                           .At(slam, rise(-0.4f, 0.3f * dunk.hang))
                           .At(slam + 0.3f * dunk.hang, rise(0.3f, 0.6f * dunk.hang))
                           .At(end, Movement::Fall(man, dunk.landing))
                           .At(end, MoveBy(&man, man.Forward() * dunk.landingForward, dunk.landing).With(Ease::InCubic))
                           .Owner(&man));
    // The hang is copied, since the dunk itself is only a reference and may be gone by the slam.
    player.script.Later(slam, [this, hangs = dunk.hang] { Slam(hangs); });
    player.script.Later(end, [this] {
        if (player.hands.bBallStolen) return;
        if (!CourtPlay::Get().bPassMiss) player.script.Surely(0.2f, [] { CourtPlay::Get().LookHoopAll(); });
    });
}

void Shooter::Slam(float hangs) {
    Ref<Ball> ball = player.ball;
    CourtPlay::Get().PlayRimAniBig();
    // Without a ball nothing is decided, so the play's first-shot flag isn't used up. The rim has
    // shaken all the same.
    bPointSuccess = ball && Decide(true);
    if (!ball) return;
    player.hands.DetachBall(true);
    if (!bPointSuccess) {
        NoticeDefense();  // is part of the news of the miss
        return ShowFailDunk(*ball);
    }
    glm::vec3 ring = Ring();
    // Centred over the ring at its present height, the ball falls straight through when it is sent
    // down.
    ball->object().SetWorldPosition({ring.x, ball->object().WorldPosition().y, ring.z});
    ball->rb->SetVelocity({0, -7, 0});
    ShowSwish("Clean_Big");
    EndSkill();
    CourtPlay::Get().OnSuccessPoint(player, hangs);
}

void Shooter::ShowFailDunk(Ball& ball) {
    // By chance the ball springs up high and a little back, 9 up and 3 away from the ring, or
    // lower and further, 5 and 5.
    const bool high = kuUtil::RandomResult_0_1(0.5f);
    const glm::vec3 speed = glm::vec3(0, high ? 9 : 5, 0) - player.object().Forward() * (high ? 3.f : 5.f);
    ball.rb->SetVelocity(speed);
    // The fall is worked out from the very speed given to the ball, so that the men run to where
    // it will come down.
    if (!bDontPosetionEnd) CourtPlay::Get().GoForRebound(LooseBall::Fall(ball.object().WorldPosition(), speed));
    CourtPlay::Get().OnFailPoint(player);
    CourtPlay::Get().PlayNetAni("Shake");
}
