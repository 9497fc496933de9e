#include "game/court_player/CourtBody.h"

#include "engine/core/Loop.h"
#include "game/court_player/Ball.h"
#include "game/court_player/Character_Base.h"
#include "game/court_player/CourtPlay.h"
#include "game/court_player/Player.h"
#include "game/court_player/Rest.h"

using enum PlayerActionTypes;

void CourtBody::Settle() {
    Tween::KillOf(&player);
    from = stood = player.object().Position();
    yaw = YawOf(player.object());
    speed = away = drift = usual = push = aside = dodge = strays = glm::vec3(0);
    spin = lift = high = leap = knees = sink = 0;
    if (late) player.character->object().SetWorldPosition(from);  // at once, as the picture cuts to him and the ball
    late = false;
    begins = 0;
    eyes.Forget();
    arms.Forget();
    feet.Forget();
}

void CourtBody::Lift(float height, float duration) {
    Play(Animate(
        &player, [this] { return lift; }, [this](float to) { lift = to; }, height, duration));
}

void CourtBody::KeepPlace() {
    if (!late) return;
    Object& body = player.character->object();
    const glm::vec3 place = player.object().Position() + Behind();
    body.SetWorldPosition({place.x, body.WorldPosition().y, place.z});
    body.SetWorldRotation(glm::angleAxis(yaw, UP));
}

bool CourtBody::RunsOn() const {
    constexpr float slow = 1.5f;
    return late || (feet.Walks() && glm::length(Pace()) > slow);
}

glm::vec3 CourtBody::Behind() const { return OnFloor(from + away + aside - player.object().Position()); }
glm::vec3 CourtBody::Stands() const { return player.object().Position() + away; }

// ---------------------------------------------------------------- What he does

PlayerActionTypes CourtBody::Does() const { return player.script.prevAction; }
bool CourtBody::Lies() const { return Does() > ____DOWN____ && Does() < ____ACTION____; }
bool CourtBody::BlocksShot() const { return !player.ball && (Does() == onehand_jump || Does() == onehand_jump_foward); }
bool CourtBody::GoesUp() const { return (IsShot(Does()) && !late) || player.object().Position().y != 0; }

bool CourtBody::GivesWay() const {
    const bool over = player.animator->State() == "stand";  // what he has done last
    const bool stands = over || Does() < ____DEFENSE____ || Does() == rebound_01 || Does() == rebound_02;
    return !player.ball && (stands || IsRun(Does())) && player.object().Position().y == 0;
}

// ---------------------------------------------------------------- Each frame

void CourtBody::Follow() {
    Skeleton& bones = *player.character->Get<Skeleton>();
    if (Clock::delta <= 0) return FinishPose(bones, 0);
    FollowPlay();
    Turn();
    StepAside();
    PartBodies();
    StayInside();
    Put();
    FinishPose(bones, Clock::delta);
    if (!RunsOn()) player.script.CatchUp();
}

void CourtBody::FollowPlay() {
    const glm::vec3 here = player.object().Position(), now = OnFloor(here - from) / Clock::delta;
    drift += speed - now;
    speed = now;
    from = here;
    const bool free = GivesWay();
    if (late || Waits()) {
        Hurry();
    } else {
        // The play starts and stops at once, but a body takes its time. While a man runs it stays so many seconds
        // behind, and still has a step to slow down when the play stops.
        constexpr float quickness = 8, leaps = 5, runs = 0.2f, dribbles = 0.13f;
        const glm::vec3 behind = speed * (free ? runs : IsDribble(Does()) ? dribbles : 0);
        away += behind;
        Rest(away, drift, BlocksShot() ? leaps : quickness, Clock::delta);
        away -= behind;
    }
    constexpr float forgets = 4, leans = 12;  // a second
    usual = glm::mix(Pace(), usual, std::exp(-forgets * Clock::delta));
    push = glm::mix(free || feet.Walks() ? Pace() - usual : glm::vec3(0), push, std::exp(-leans * Clock::delta));
}

void CourtBody::Turn() {
    const bool free = GivesWay();
    const float faces = Faces(), toward = faces + feet.Match(Pace() + dodge, faces, free || FetchesBall(), free);
    const float before = TurnBetween(toward, yaw);
    // A man who has nothing to do takes his time, and nobody whirls about.
    const float most = 7 * Clock::delta;
    float turns = before;
    Rest(turns, spin, free ? (feet.Walks() ? 6 : 4.5f) : 9, Clock::delta);
    yaw = toward + std::clamp(turns, before - most, before + most);
}

void CourtBody::StayInside() {
    constexpr glm::vec3 lines(24, 0, 12.6f);
    const glm::vec3 most = glm::max(lines, glm::max(glm::abs(from), glm::abs(stood)));
    if (!ThrowsIn()) (late ? away : aside) += OnFloor(glm::clamp(Is(), -most, most) - Is());
    stood = Is();
}

void CourtBody::Put() {
    const Object& man = player.object();
    Object& body = player.character->object();
    const float sinks = std::min(0.03f * glm::length(push), 0.12f);  // into his knees
    body.SetPosition(glm::inverse(man.Rotation()) * (away + aside) +
                     UP * (lift + Soars() + Fly(man.Position().y) - sinks));
    body.SetRotation(glm::angleAxis(yaw - YawOf(man), UP));
    if (man.Position().y >= 0) return;
    // A tall man has come down deeper from the ring than his clip knows; the floor stops him.
    if (const float sole = Height(); sole < 0) body.SetPosition(body.Position() - UP * sole);
}

/// The play lifts him and lets him down at an even pace. His body slows down on its way up, comes down faster and
/// faster, and lands in its knees. Returns how far it is from where the play has it.
float CourtBody::Fly(float now) {
    constexpr float springs = 11, gives = 0.55f, hardest = 10;
    const float falls = (high - now) / Clock::delta;
    if (high > 0 && now <= 0) {
        sink += gives * std::min(2 * falls, hardest);
        leap = 0;
    }
    high = now;
    Rest(knees, sink, springs, Clock::delta);
    return std::max(now * (1 - now / std::max(leap, now + 0.001f)), 0.f) - knees;
}

/// How far his lower foot is above the floor.
float CourtBody::Height() const {
    constexpr float sole = 0.07f;
    const Skeleton& bones = *player.character->Get<Skeleton>();
    return std::min(bones.World("toes.L")[3].y, bones.World("toes.R")[3].y) - sole;
}

bool CourtBody::IsHigh() const {
    constexpr float high = 0.5f;
    return Height() > high;
}

/// Whoever shows his skill jumps higher than others do in the same clip. Only a dunk has to meet the ring.
float CourtBody::Soars() const {
    constexpr float higher = 1.2f;
    const CourtPlay& play = CourtPlay::Get();
    if (play.shotPlayer != &player || !play.ball || !play.ball->IsBurning() || !IsShot(Does()) || IsDunk(Does()))
        return 0;
    return higher * std::max(Height() - player.character->object().WorldPosition().y, 0.f);
}

std::optional<glm::vec3> CourtBody::LooksAt() const {
    const CourtPlay& play = CourtPlay::Get();
    const Object &body = player.character->object(), *hoop = play.GetTargetHoop();
    if (downcast) return body.WorldPosition() + body.Forward();
    if (mate) return mate->character->object().WorldPosition() + 2.8f * UP;
    // A man who has won the ball looks where his side will attack.
    if (player.ball && hoop) return hoop->WorldPosition() * glm::vec3(play.Attacks(player) ? 1 : -1, 1, 1);
    if (play.ball && play.ball->object().Active()) return play.ball->object().WorldPosition();
    return {};
}

void CourtBody::FinishPose(Skeleton& bones, float seconds) {
    if (!bones.GetBones() || bones.PoseVersion() == finished) return;  // his clip stands still, and so does all of him
    const CourtPlay& play = CourtPlay::Get();
    std::optional<glm::vec3> ball;
    if (play.ball) ball = play.ball->object().WorldPosition();
    const bool free = ball && GivesWay() && !player.script.CatchesIn(Grasp::early);
    const bool ready = free && player.animator->State() == "stand" && play.pointType != PointType::FreeThrow;
    if (IsSeen(bones.object().WorldPosition()))
        bearing.Take(bones, push, spin, ball.value_or(glm::vec3(0)), free, free && !feet.Walks(), ready, seconds);
    if (const auto place = LooksAt()) eyes.Turn(bones, *place, seconds);
    if (play.Holder() && !BlocksShot()) ball.reset();
    arms.Reach(bones, player.character->rightHand->WorldPosition(), player.character->leftHand->WorldPosition(), ball,
               IsRun(Does()), bool(player.ball), seconds);
    feet.Place(bones, seconds);
    bones.Moved();
    finished = bones.PoseVersion();
}
