#include "game/court_player/Movement.h"

#include "engine/animation/Skeleton.h"
#include "engine/core/Loop.h"
#include "engine/world/Camera.h"
#include "game/court_player/Ball.h"
#include "game/court_player/Character_Base.h"
#include "game/court_player/CourtPlay.h"
#include "game/court_player/Player.h"
#include "game/court_player/Rest.h"

namespace {

constexpr glm::vec3 UP(0, 1, 0);
// How fast a late man runs
constexpr float fastest = 8;     // with the ball; whether he can be in time is reckoned with this
constexpr float sprints = 8.5f;  // without the ball, when he has to catch up
constexpr float easy = 3.5f;     // when there is time
constexpr float there = 1;       // so near his place he isn't late any more

/// A zero vector stays zero.
glm::vec3 Unit(const glm::vec3& way) { return glm::length(way) < 0.00001f ? glm::vec3(0) : glm::normalize(way); }

float YawOf(const glm::vec3& way) { return std::atan2(way.x, way.z); }
float YawOf(const Object& object) { return YawOf(object.Rotation() * glm::vec3(0, 0, 1)); }
/// The short way round.
float Between(float from, float to) { return std::remainder(to - from, glm::two_pi<float>()); }

/// Whether the man walks or runs, as his last action says.
bool Runs(const Player& man) { return IsRun(man.script.prevAction); }

/// The man has his back or a forearm against another man.
bool Leans(const Player& man) {
    using enum PlayerActionTypes;
    return man.script.prevAction == position_01 || man.script.prevAction == position_02;
}

/// The man jumps to block a shot.
bool GoesUpAtShot(const Player& man) {
    using enum PlayerActionTypes;
    return !man.ball && (man.script.prevAction == onehand_jump || man.script.prevAction == onehand_jump_foward);
}

/// The man comes closer to others than usual: he has an arm in somebody's back, or jumps to block a shot.
bool Touches(const Player& man) { return man.script.prevAction == PlayerActionTypes::cross_arm || GoesUpAtShot(man); }

/// The man bends over the ball that the other one has.
bool ReachesFor(const Player& man, const Player& other) {
    using enum PlayerActionTypes;
    return other.ball && (man.script.prevAction == trying_steal || man.script.prevAction == get_twohands);
}

Motion Step(Object& man, const glm::vec3& by, float seconds) { return MoveBy(&man, by, seconds).With(Ease::Linear); }

constexpr float quarter = glm::half_pi<float>();
constexpr std::pair<const char*, float> steps[] = {{"walk_forward", 0},
                                                   {"walk_back", 2 * quarter},
                                                   {"walk_side_l", -quarter},
                                                   {"walk_side_r", quarter},
                                                   {"dribble_walk_back", 2 * quarter}};
constexpr std::span unladen(steps, 4);  // those without the ball give way to each other
constexpr float turns = 0.15f;          // seconds in which he may just be turning to where his steps fit

/// How much of a change of his steps this frame brings. They change gradually, like the clips: else his feet would leap
/// when one begins or ends.
float Fades() { return 1 - std::exp(-14 * Clock::delta); }

/// The clip for a man who moves in that direction, relative to where he faces.
const char* StepFor(float way) {
    return std::ranges::min_element(unladen, {},
                                    [way](const auto& step) { return std::abs(Between(step.second, way)); })
        ->first;
}

/// The direction over the floor in which the viewer looks at that place.
glm::vec3 SightTo(const glm::vec3& place) {
    const Camera* camera = Camera::Main();
    return camera ? Unit(OnFloor(place - camera->object().WorldPosition())) : glm::vec3(0, 0, 1);
}

constexpr float minds = 7;  // he makes room for men who are nearer than that

/// How far a man has to go across the picture so that he and the other one don't hide each other. `is` leads from the
/// other one to him, and `sight` from the viewer to both.
glm::vec3 OutOfSight(const Player& other, const glm::vec3& is, const glm::vec3& sight) {
    constexpr float beside = 1.9f, before = 2.2f;
    const glm::vec3 right(sight.z, 0, -sight.x);
    const float across = glm::dot(is, right), depth = glm::dot(is, sight);
    // Most of all, nobody stays between the viewer and the ball.
    const float hides = (other.ball && depth < 0 ? before : beside) * std::min(2 * (1 - std::abs(depth) / minds), 1.f);
    return right * std::copysign(std::max(hides - std::abs(across), 0.f), across);
}

constexpr float strolls = 4.2f;  // how fast a man with the ball moves when he has time
constexpr float ready = 0.4f;    // so many seconds before his part he stops that

/// Where a man with the ball is, relative to his place, so many seconds before his part: he dribbles from side to side
/// and looks for a gap, since nobody waits on one spot.
glm::vec3 Probes(float left) {
    constexpr float wide = 3.2f, deep = 1, quick = 1.2f, settles = 1.8f;
    const float turn = quick * (left - ready);
    return glm::vec3(deep * std::sin(2 * turn), 0, wide * std::sin(turn)) *
           glm::smoothstep(ready, ready + settles, left);
}

/// Turns him about the vertical until he looks at the place.
Motion LookTo(Object& man, const glm::vec3& at, float seconds) {
    auto from = std::make_shared<float>(), by = std::make_shared<float>();
    return {&man, seconds,
            [=, man = &man](bool) {
                *from = YawOf(*man);
                glm::vec3 way = OnFloor(at - man->Position());
                *by = glm::length(way) < 0.001f ? 0 : Between(*from, YawOf(way));
            },
            [=, man = &man](float part) { man->SetRotation(glm::angleAxis(*from + *by * part, UP)); }};
}

}  // namespace

// ---------------------------------------------------------------- Steps

Motion Movement::Way(Object& man, const glm::vec3& to, float seconds) {
    auto done = std::make_shared<float>(0.f);
    return {&man, seconds, [=](bool) { *done = 0; },
            [=, man = &man](float part) {
                if (*done < 1)
                    man->SetPosition(man->Position() + OnFloor(to - man->Position()) * ((part - *done) / (1 - *done)));
                *done = part;
            },
            Ease::Linear};
}

Motion Movement::Fall(Object& man, float seconds) {
    return Animate(
               &man, [&man] { return man.Position().y; },
               [&man](float y) {
                   man.SetPosition({man.Position().x, y, man.Position().z});
               },
               0.f, seconds)
        .With(Ease::InCubic);
}

void Movement::MoveForward(float duration, float distance) {
    if (Player::InClutchTime()) return;
    Object& man = player.object();
    Play(Step(man, man.Forward() * distance, duration));
}

void Movement::MoveForward(float delay, float duration, float distance) {
    if (Player::InClutchTime()) return;
    player.script.Later(delay, [=, this] {
        Object& man = player.object();
        Play(Step(man, man.Forward() * distance, duration));
    });
}

void Movement::MoveBack(float duration) {
    if (!Player::InClutchTime()) MoveBack(0, duration, 1);
}

void Movement::MoveBack(float delay, float duration, float distance) {
    Object& man = player.object();
    Sequence().Wait(delay).Then(Step(man, man.Forward() * -distance, duration)).Owner(&man);
}

void Movement::MoveLeft(float duration) {
    Object& man = player.object();
    if (!Player::InClutchTime()) Play(Step(man, man.Right() * -2.f, duration));
}

void Movement::MoveRight(float duration) {
    Object& man = player.object();
    if (!Player::InClutchTime()) Play(Step(man, man.Right() * 2.f, duration));
}

void Movement::MoveSide(const PlayerAction& action, int direction, float distance) {
    Object& man = player.object();
    Play(Step(man, man.Right() * (distance * float(direction)), action.duration));
}

void Movement::SpinLeft(float duration) {
    Object& man = player.object();
    if (!Player::InClutchTime()) Play(Step(man, (man.Forward() - man.Right()) * 2.f, duration));
}

void Movement::SpinRight(float duration) {
    Object& man = player.object();
    if (!Player::InClutchTime()) Play(Step(man, (man.Forward() + man.Right()) * 2.f, duration));
}

void Movement::EuroStep(int direction) {
    Object& man = player.object();
    glm::vec3 ahead = man.Forward() * 0.5f, side = man.Right() * float(direction);
    glm::vec3 first = man.Position() + Unit(ahead - side), second = first + Unit(ahead + side) * 4.f;
    Sequence().Then(Way(man, first, 0.2f)).Wait(0.03f).Then(Way(man, second, 0.3f)).Owner(&man);
}

void Movement::CrossStep(int direction) {
    Object& man = player.object();
    glm::vec3 ahead = man.Forward() * 0.5f, side = man.Right() * float(direction);
    glm::vec3 to = man.Position() + Unit(ahead - side) + Unit(ahead + side) * 2.5f;
    Motion burst = Way(man, to, 0.5f);
    burst.move = [steady = burst.move](float part) { steady(std::sqrt(part * (2 - part))); };
    Sequence().Wait(0.4f).Then(burst).Owner(&man);
}

void Movement::PushMoveForward() { MoveForward(0.25f, 0.5f); }
void Movement::PushMoveBack() { MoveForward(0.25f, -0.5f); }
void Movement::PushBackPosition() { MoveForward(0.1f, -0.1f); }

void Movement::Jump(float duration, float height) {
    if (Player::InClutchTime()) return;
    Object& man = player.object();
    leap += height;  // a man who reaches for a high rebound does two jumps at once
    const auto land = [man = Ref(&man)] {
        constexpr float rounding = 0.001f;  // it would leave him in the air, as others see it
        if (man && std::abs(man->Position().y) < rounding) man->SetPosition(OnFloor(man->Position()));
    };
    Sequence()
        .Then(Step(man, UP * height, duration / 2))
        .Then(Step(man, UP * -height, duration / 2))
        .Call(land)
        .Owner(&man);
}

// ---------------------------------------------------------------- To the target

void Movement::Move(const PlayerAction& action) {
    glm::vec3 to = Player::PlaceOf(*action.target);
    Play(Way(player.object(), to, action.duration));
    Play(LookTo(player.object(), to, 0.1f));
}

void Movement::MoveBack(const PlayerAction& action) {
    Play(Way(player.object(), Player::PlaceOf(*action.target), action.duration));
}

const char* Movement::StepBackTo(const ActionTarget& target) const {
    const glm::vec3 here = player.object().Position(), ball = CourtPlay::Get().ball->object().WorldPosition();
    return StepFor(Between(YawOf(ball - here), YawOf(Player::PlaceOf(target) - here)));
}

void Movement::StepBackMove(float duration) {
    auto& action = player.script.curAction;
    if (Player::InClutchTime() || !action || !action->target) return;
    Play(Way(player.object(), Player::PlaceOf(*action->target), duration));
}

// ---------------------------------------------------------------- Turns

void Movement::LookAt(const glm::vec3& place, float duration, float delay) {
    if (Player::InClutchTime()) return;
    Sequence().Wait(delay).Then(LookTo(player.object(), place, duration)).Owner(&player.object());
}

void Movement::LookHoopDelay(float duration) { LookAt(CourtPlay::Get().GetTargetHoop()->WorldPosition(), duration); }

void Movement::LookDefenseDirection(float duration) {
    const CourtPlay& play = CourtPlay::Get();
    float side = play.Attacks(player) == (play.side != -1) ? -1 : 1;
    LookAt(player.object().Position() + glm::vec3(side, 0, 0), duration);
}

void Movement::FaceAtOnce(const glm::vec3& place) {
    glm::vec3 way = OnFloor(place - player.object().Position());
    if (glm::length(way) > 0.001f) player.object().SetRotation(glm::angleAxis(YawOf(way), UP));
}

void Movement::TurnAngle(float duration, float angle) {
    if (!Player::InClutchTime()) Play(TurnBy(&player.object(), {0, angle, 0}, duration));
}

// ---------------------------------------------------------------- The body

void Movement::LiftBody(float height, float duration) {
    Play(Animate(
        &player, [this] { return lift; }, [this](float to) { lift = to; }, height, duration));
}

void Movement::Land() {
    if (player.object().Position().y != 0)
        Play(Fall(player.object(), 0.25f));
    else
        leap = 0;
}

void Movement::Settle() {
    Tween::KillOf(&player);
    from = player.object().Position();
    yaw = YawOf(player.object());
    stood = from;
    speed = away = drift = usual = push = aside = dodge = strays = glm::vec3(0);
    spin = lift = high = leap = knees = sink = 0;
    longer = 1;
    if (late) player.character->object().SetWorldPosition(from);  // at once, as the picture cuts to him and the ball
    late = false;
    begins = 0;
    eyes.Forget();
    arms.Forget();
    feet.Forget();
}

void Movement::RunFrom(const glm::vec3& place, float seconds, const Lane& lane, float caught) {
    this->lane = lane;
    drift += speed;
    speed = glm::vec3(0);
    from = player.object().Position();
    // The play has already moved him in this frame. From now on he takes that step himself.
    constexpr float step = 1;
    if (glm::distance(OnFloor(place), OnFloor(stood)) > step) stood = place;
    away = OnFloor(stood - from) - aside;
    late = true;
    begins = Clock::now + seconds;
    catches = Clock::now + caught;
    if (lift != 0) LiftBody(0, 0.3f);
    Object& body = player.character->object();
    body.SetWorldPosition(place);
    body.SetWorldRotation(glm::angleAxis(yaw, UP));
}

void Movement::Wait(float seconds) {
    setsOff = Clock::now + seconds;
    throwsIn.reset();
}

void Movement::ThrowInFrom(const glm::vec3& place, float seconds) {
    Wait(seconds);
    throwsIn = place;
}

void Movement::KeepBody() {
    if (!late) return;
    Object& body = player.character->object();
    const glm::vec3 place = from + away + aside;
    body.SetWorldPosition({place.x, body.WorldPosition().y, place.z});
    body.SetWorldRotation(glm::angleAxis(yaw, UP));
}

bool Movement::RunsOn() const {
    constexpr float slow = 1.5f;
    return late || (walks && glm::length(speed + drift) > slow);
}

glm::vec3 Movement::Behind() const { return OnFloor(from + away + aside - player.object().Position()); }

bool Movement::IsSeen(const glm::vec3& place) {
    constexpr float broad = 0.12f;  // of the picture, as a man is
    const Camera* camera = Camera::Main();
    const glm::vec3 at = camera ? camera->ToViewport(place + UP * 1.5f) : glm::vec3(-1);
    return at.z > 0 && at.x > -broad && at.x < 1 + broad;
}

template <class Do>
void Movement::WithOthers(Do what) const {
    for (const PlayInfo* side : CourtPlay::Get().teams)
        for (const Ref<Player>& other : side->players)
            if (other != &player && other->object().Active()) what(*other);
}

void Movement::TakeShortCut() {
    constexpr float company = 9;  // the short cut may end so far ahead of the ball: nobody brings the ball alone
    const glm::vec3 goal = player.object().Position();
    const float left = SecondsLeft(), far = glm::length(away);
    const bool throws = throwsIn && Clock::now < setsOff;  // the ball would leap with him
    if (player.ball || throws || far <= fastest * left + there || IsSeen(goal + away)) return;
    const float ball = CourtPlay::Get().ball->object().WorldPosition().x, way = away.x < 0 ? 1.f : -1.f;
    const auto passes = [&](const glm::vec3& place) {
        return (left > 0 && way * (place.x - ball) > company) || IsSeen(place);
    };
    float nearer = fastest * left;
    while (nearer < far && passes(goal + away * (nearer / far))) nearer += 0.5f;
    if (nearer >= far) return;
    away *= nearer / far;
    feet.Forget();
}

void Movement::Hurry() {
    constexpr float gathers = 5, steps = 6;
    TakeShortCut();
    glm::vec3 wanted = speed + drift;  // until he sets off, he goes on as he does
    if (Clock::now >= setsOff)
        wanted = WantedPace();
    else if (throwsIn)
        wanted = Unit(*throwsIn - Stands()) * std::min(steps * glm::distance(*throwsIn, Stands()), easy * 2);
    drift = glm::mix(wanted, speed + drift, std::exp(-gathers * Clock::delta)) - speed;
    away += drift * Clock::delta;
    late = PassesTime() || glm::length(away) > there;
}

glm::vec3 Movement::WantedPace() const {
    constexpr float gains = 2, utmost = 12;
    const glm::vec3 wanted = InLane(PaceToPlace()) + RoundOthers();
    // The play itself may be faster than he would run up the court.
    const float top = SecondsLeft() > 0 ? sprints : std::clamp(glm::length(speed) + gains, sprints, utmost);
    const float runs = glm::length(wanted);
    return runs > top ? wanted * (top / runs) : wanted;
}

float Movement::SecondsLeft() const { return std::max(float(begins - Clock::now), 0.f); }

float Movement::PaceInTime() const {
    constexpr float early = 0.4f, soonest = 0.1f;  // seconds before his part, since others may be in his way
    return glm::length(away) / std::max(SecondsLeft() - early, soonest);
}

bool Movement::HasTime() const {
    return player.ball && Clock::now >= catches && SecondsLeft() > ready && PaceInTime() < strolls;
}

const Player* Movement::Rival() const {
    constexpr float near = 6;
    const CourtPlay& play = CourtPlay::Get();
    const Player* has = play.FindBallPlayer();
    if (!has || play.Attacks(player) || !has->moves.HasTime()) return nullptr;
    if (glm::length(has->moves.away) > near) return nullptr;  // he is still on his way up the court
    const float apart = glm::distance(player.object().Position(), has->object().Position());
    return apart < near && IsNearest(*has) ? has : nullptr;
}

bool Movement::IsNearest(const Player& to) const {
    const auto apart = [&to](const Player& man) {
        return glm::distance(man.object().Position(), to.object().Position());
    };
    bool nearest = true;
    WithOthers(
        [&](const Player& other) { nearest &= other.playInfo != player.playInfo || apart(other) > apart(player); });
    return nearest;
}

std::optional<glm::vec3> Movement::Waits() const {
    constexpr float closest = 2.4f, farthest = 3.4f;
    if (HasTime()) return Probes(SecondsLeft());
    const Player* rival = Rival();
    if (!rival) return {};
    // He slides along between that man and the basket.
    const glm::vec3 place = player.object().Position(), stands = rival->moves.Stands();
    const float apart = std::clamp(glm::distance(place, rival->object().Position()), closest, farthest);
    return OnFloor(stands + Unit(OnFloor(CourtPlay::Get().GetTargetHoop()->WorldPosition() - stands)) * apart - place);
}

glm::vec3 Movement::PaceToPlace() const {
    constexpr float waiting = 1.5f;
    const float left = SecondsLeft(), rest = glm::length(away), waits = std::max(float(catches - Clock::now), 0.f);
    if (const auto goal = Waits()) {
        constexpr float follows = 4;
        const glm::vec3 way = *goal - away;
        return Unit(way) * std::min(follows * glm::length(way), player.ball ? strolls : sprints);
    }
    // A man who is far from the ball comes a few steps to meet it.
    constexpr float far = 8, near = 1, comes = -3, soon = 0.6f;
    const float toBall = player.ball ? CourtPlay::Get().ball->object().WorldPosition().x - Stands().x : 0;
    const bool isAhead =
        toBall * away.x < -near * std::abs(away.x);  // he catches up, or the ball would come back to him
    const bool meets = waits > soon && std::abs(toBall) > far;
    const float slowest = isAhead ? fastest : meets ? comes : player.ball ? waiting : easy;
    // As long as the ball is still being passed to the man who will bring it, nobody runs away from that man.
    const float pace = waits > 0  ? player.ball ? slowest : (rest - fastest * (left - waits)) / waits
                       : left > 0 ? PaceInTime()
                                  : sprints;
    const float most = player.ball ? fastest : sprints;
    const float brakes = easy + 2.5f * rest;  // he slows down before he is there
    const glm::vec3 withPlay = left > 0 ? glm::vec3(0) : speed * 0.5f;
    return withPlay - Unit(away) * std::min(std::clamp(pace, slowest, most), brakes);
}

glm::vec3 Movement::InLane(glm::vec3 pace) const {
    constexpr float settles = 4, spreads = 15, joins = 2.2f, sideways = 6;
    const CourtPlay& play = CourtPlay::Get();
    const Player* brings = play.FindBallPlayer();
    const Movement& first = brings ? brings->moves : *this;
    const float left = SecondsLeft();
    if (!first.late || left == 0) return pace;  // once the play is on, each has to be where it needs him
    const float onTheWay = glm::smoothstep(settles, spreads, std::abs(first.away.x));
    const glm::vec3 stands = Stands();
    pace.z = glm::mix(pace.z, std::clamp((lane.across - stands.z) * joins, -sideways, sideways), onTheWay);
    if (player.ball) return pace;

    const float side = float(play.side), behind = side * (first.Stands().x - stands.x) + lane.ahead;
    // Even a man in a hurry lets the ball come a little nearer: nobody brings it alone.
    constexpr float company = 1.5f;
    const float gap = glm::length(away) < fastest * left ? behind : std::max(behind, -company);
    const float runs = side * (first.speed + first.drift).x + gap * joins;
    // A man who is too far ahead waits for the ball as long as he can still be in time.
    constexpr float calm = 5, hurries = 6.5f;
    const float lingers = easy * glm::smoothstep(calm, hurries, PaceInTime());
    pace.x = glm::mix(pace.x, side * std::clamp(runs, lingers, sprints), onTheWay);
    return pace;
}

glm::vec3 Movement::RoundOthers() const {
    constexpr float keeps = 4.4f, arrives = 6, swerves = 7;
    // At his goal he may have to stand close to somebody.
    const float parts = 3.5f * std::min(glm::length(away) / arrives, 1.f);
    // The picture shows only a part of the depth, so one man hides another from farther away. The shooter has to be in
    // time and doesn't care about that.
    const float flat = CourtPlay::Get().shotPlayer == &player ? 1 : 0.55f;
    const glm::vec3 sight = SightTo(Stands());
    glm::vec3 round{0};
    WithOthers([&](const Player& other) {
        const glm::vec3 way = OnFloor(Stands() + aside - other.moves.Stands() - other.moves.aside);
        const glm::vec3 is = way - sight * (glm::dot(way, sight) * (1 - flat));
        const float near = glm::length(is);
        if (near < keeps && near > 0.05f) round += is * ((keeps - near) / near * parts);
    });
    // A man who is needed in the play runs round anybody who stands in his way: otherwise he would wait behind him for
    // ever.
    const glm::vec3 goes = -Unit(away), across(goes.z, 0, -goes.x);
    const float stops = -glm::dot(round, goes);
    if ((SecondsLeft() == 0 || player.ball) && stops > 0)
        round += goes * stops + across * std::copysign(stops, glm::dot(round, across));
    const float much = glm::length(round);
    return much > swerves ? round * (swerves / much) : round;
}

/// A defender who is nearly back turns to the ball that comes toward him, or to the man whom he guards.
bool Movement::BacksUp() const {
    constexpr float nearly = 5, slow = 7.5f, comes = 3;
    const CourtPlay& play = CourtPlay::Get();
    if (Rival()) return true;
    if (!late || !play.ball || play.Attacks(player) || glm::length(away) > nearly) return false;
    const float ahead = float(play.side) * (Stands().x - play.ball->object().WorldPosition().x);
    return ahead > comes && glm::length(speed + drift) < slow;
}

/// The man who will bring the ball looks to the man who throws it to him.
bool Movement::AwaitsPass() const {
    constexpr float near = 2;
    const auto& ball = CourtPlay::Get().ball;
    return late && player.ball && ball && Clock::now < catches && !CourtPlay::Get().Holder() &&
           glm::distance(ball->object().WorldPosition(), Stands()) > near;
}

float Movement::MatchSteps(const glm::vec3& velocity, float faces) {
    constexpr float slowest = 1;
    const Clip* clip = player.animator->Playing();
    const float pace = glm::length(velocity), way = Between(faces, YawOf(velocity));
    walks = clip && clip->stride != 0;
    if (!walks) {
        BeginToRun(pace, way);
        return 0;
    }
    TakeSteps(*clip, pace);
    const auto now = std::ranges::find(steps, clip->name, [](const auto& step) { return step.first; });
    const float own = now == std::end(steps) ? 0 : now->second;
    ahead = glm::mix(ahead, glm::vec3(std::sin(own), 0, std::cos(own)), Fades());
    if (pace < slowest) {
        constexpr float treads = 0.3f, soon = 0.6f;  // on the spot
        misfits = pace < treads && GivesWay() ? misfits + Clock::delta : 0;
        if (misfits > soon) player.animator->SetTrigger(CourtPlay::Get().Attacks(player) ? "stand" : "stand_low");
        return 0;
    }
    const bool fits = now >= steps + unladen.size() || std::abs(Between(own, way)) < 0.7f * quarter;
    misfits = fits ? 0 : misfits + Clock::delta;
    if (misfits > turns) player.animator->SetTrigger(StepFor(way));
    return std::clamp(Between(own, way), -quarter / 2, quarter / 2);
}

void Movement::BeginToRun(float pace, float way) {
    constexpr float glides = 2.2f, jogs = 4;
    longer = glm::mix(longer, 1.f, Fades());
    player.animator->speed = 1;
    const bool meets = late && player.ball && Clock::now < catches;  // he goes to where he gets the ball
    const bool glidesOn = player.animator->Playing() && pace > glides && (meets || GivesWay());
    misfits = glidesOn ? misfits + Clock::delta : 0;
    if (misfits > turns) player.script.RunOn(pace > jogs ? "jogging_02" : StepFor(way));
}

void Movement::TakeSteps(const Clip& clip, float pace) {
    // The faster he is, the quicker and a little longer are his steps: long ones look like lunges. A tall man takes
    // longer and slower steps than a short one. A dribble keeps its time: the ball has to meet the hand.
    const float tall = player.character->object().WorldScale().y;
    const float faster = pace / (clip.stride * tall);
    float& quickness = player.animator->speed;
    quickness = player.ball ? 1 : std::clamp(std::pow(faster, 0.75f) / std::sqrt(tall), 0.5f, 1.7f);
    longer = glm::mix(longer, std::clamp(faster / quickness, 0.2f, 1.25f), Fades());
}

/// A man who plays the ball or lies on the floor stays where the play wants him.
bool Movement::GivesWay() const {
    using enum PlayerActionTypes;
    const PlayerActionTypes now = player.script.prevAction;
    const bool over = player.animator->State() == "stand";  // what he has done last
    const bool stands = over || now < ____DEFENSE____ || now == rebound_01 || now == rebound_02;
    return !player.ball && (stands || Runs(player)) && player.object().Position().y == 0;
}

/// He shoots, or is in the air for whatever reason.
bool Movement::GoesUp() const {
    return (IsShot(player.script.prevAction) && !late) || player.object().Position().y > 0;
}

bool Movement::Lies() const {
    using enum PlayerActionTypes;
    return player.script.prevAction > ____DOWN____ && player.script.prevAction < ____ACTION____;
}

glm::vec3 Movement::RoomForOthers() const {
    if (!GivesWay() && !Leans(player) && !Touches(player)) return glm::vec3(0);
    const glm::vec3 sight = SightTo(Stands());
    glm::vec3 room = strays + aside / 2.f;  // a man who has dodged to one side stays there as long as he has to
    for (int tries = 0; tries < 4; tries++) {
        const glm::vec3 before = room;
        WithOthers([&](const Player& other) {
            for (const glm::vec3& place : other.moves.Covers()) room += RoomFor(other, place, Stands() + room, sight);
        });
        if (room == before) break;  // else he may have stepped from one man into another
    }
    room += RoomForPass(Stands() + room);
    // Nobody steps back below the ring: from there he would jump into the board.
    constexpr float belowRing = 20;
    const float is = Stands().x, deepest = std::max(belowRing, std::abs(is));
    room.x = std::clamp(room.x, -deepest - is, deepest - is);
    return room;
}

glm::vec3 Movement::RoomFor(const Player& other, const glm::vec3& place, const glm::vec3& here,
                            const glm::vec3& sight) const {
    constexpr float foresight = 0.45f, passes = 4;
    // What counts is how near they will come: a man who runs past somebody steps aside before.
    const glm::vec3 is = OnFloor(here - place), nears = speed + drift - other.moves.speed - other.moves.drift;
    if (glm::dot(is, is) > minds * minds) return glm::vec3(0);
    const float fast = glm::dot(nears, nears), soon = fast > 0 ? -glm::dot(is, nears) / fast : 0;
    const glm::vec3 way = is + nears * std::clamp(soon, 0.f, foresight);
    const float apart = glm::length(way), missing = std::max(KeepsFrom(other) - apart, 0.f);
    glm::vec3 off = (apart > 0.01f ? way / apart : player.object().Right()) * missing;
    const float passing = std::abs(glm::dot(nears, glm::vec3(sight.z, 0, -sight.x)));
    if (!other.moves.Lies()) off += OutOfSight(other, is, sight) * std::max(1 - passing / passes, 0.f);
    return other.moves.GivesWay() ? off / 2.f : off;
}

float Movement::KeepsFrom(const Player& other) const {
    const bool touches = Touches(player), mates = player.playInfo == other.playInfo,
               spread = roams && other.moves.roams;
    if (other.moves.GoesUp()) return touches ? 1.5f : 2.8f;  // the other man has to land, too
    // One defender stays with the man who has the ball. All others leave those two alone.
    if (other.ball && spread && (mates || !IsNearest(other))) return 4.5f;
    if (other.ball) return touches ? 1.4f : Leans(player) ? 1.7f : 1.9f;
    if (spread) return mates ? 3 : 2.4f;
    return touches ? 1.25f : 2.1f;  // arms need room, but one brushes past a screen
}

glm::vec3 Movement::RoomForPass(const glm::vec3& stands) const {
    constexpr float foresight = 0.35f, wide = 1.3f, tall = 3.8f;
    const Ref<Ball>& ball = CourtPlay::Get().ball;
    if (!ball || !ball->passedTo || ball->passedTo == &player) return glm::vec3(0);
    const glm::vec3 place = ball->object().WorldPosition(), is = OnFloor(stands - place);
    const glm::vec3 nears = speed + drift - OnFloor(ball->speed);
    const float fast = glm::dot(nears, nears), soon = fast > 0 ? -glm::dot(is, nears) / fast : 0;
    if (soon <= 0 || soon > foresight || place.y + ball->speed.y * soon > tall) return glm::vec3(0);
    const glm::vec3 way = is + nears * soon;
    return Unit(way) * std::max(wide - glm::length(way), 0.f);
}

/// Nobody waits on one spot. Every second or so a man takes a small step another way, each at times of his own.
glm::vec3 Movement::Strays() const {
    constexpr float near = 0.12f, far = 0.36f, golden = 0.618f, round = 2.4f;
    if (walks || late || !GivesWay()) return glm::vec3(0);
    const float own = float(player.index) + (player.IsUser() ? 0.5f : 0), time = 1 + 0.5f * glm::fract(own * golden);
    const float step = std::floor(float(Clock::now) / time + own * golden), way = round * step + own;
    return glm::vec3(std::sin(way), 0, std::cos(way)) * glm::mix(near, far, glm::fract(step * golden));
}

glm::vec3 Movement::Stands() const { return player.object().Position() + away; }

std::array<glm::vec3, 3> Movement::Covers() const {
    const glm::vec3 stands = Stands() + aside;
    if (!Lies()) return {stands, stands, stands};
    const Skeleton& bones = *player.character->Get<Skeleton>();
    return {bones.World("head")[3], bones.World("thigh.L")[3], bones.World("foot.L")[3]};
}

void Movement::FinishPose(Skeleton& bones, float seconds) {
    if (!bones.GetBones() || bones.PoseVersion() == finished) return;  // his clip stands still, and so does all of him
    const CourtPlay& play = CourtPlay::Get();
    const Object* hoop = play.GetTargetHoop();
    const Ref<Ball>& ball = play.ball;
    const bool free = ball && GivesWay() && !player.script.CatchesIn(Grasp::early);
    if (IsSeen(bones.object().WorldPosition()))
        bearing.Take(bones, push, spin, ball ? ball->object().WorldPosition() : glm::vec3(0), free, free && !walks,
                     free && player.animator->State() == "stand" && play.pointType != PointType::FreeThrow, seconds);
    // A man who has won the ball looks where his side will attack.
    if (downcast)
        eyes.Turn(bones, bones.object().WorldPosition() + bones.object().Forward(), seconds);
    else if (mate)
        eyes.Turn(bones, mate->character->object().WorldPosition() + 2.8f * UP, seconds);
    else if (player.ball && hoop)
        eyes.Turn(bones, hoop->WorldPosition() * glm::vec3(play.Attacks(player) ? 1 : -1, 1, 1), seconds);
    else if (ball && ball->object().Active())
        eyes.Turn(bones, ball->object().WorldPosition(), seconds);
    std::optional<glm::vec3> flies;
    if (ball && (!play.Holder() || GoesUpAtShot(player))) flies = ball->object().WorldPosition();
    arms.Reach(bones, player.character->rightHand->WorldPosition(), player.character->leftHand->WorldPosition(), flies,
               Runs(player), bool(player.ball), seconds);
    feet.Place(bones, ahead, longer, walks, seconds);
    bones.Moved();
    finished = bones.PoseVersion();
}

/// The play lifts him and lets him down at an even pace. His body slows down on its way up, comes down faster and
/// faster, and lands in its knees. Returns how far it is from where the play has it.
float Movement::Fly(float now) {
    constexpr float springs = 11, gives = 0.55f, hardest = 10;
    const float falls = (high - now) / Clock::delta;
    const bool lands = high > 0 && now <= 0;
    if (lands) sink += gives * std::min(2 * falls, hardest);
    if (lands) leap = 0;
    high = now;
    Rest(knees, sink, springs, Clock::delta);
    return std::max(now * (1 - now / std::max(leap, now + 0.001f)), 0.f) - knees;
}

void Movement::PartBodies() {
    constexpr float broad = 1.35f, leaning = 1.9f, flat = 1.1f, parts = 40, most = 14;
    constexpr float soon = 0.03f;  // seconds: whoever runs at somebody is pushed off a little before they meet
    const float mine = Yields();
    if (mine == 0) return;
    glm::vec3 off{0};
    WithOthers([&](const Player& other) {
        if (Lies() && !other.moves.Lies()) return;
        const bool down = Lies() || other.moves.Lies();
        const bool bend = ReachesFor(player, other) || ReachesFor(other, player);
        const glm::vec3 is = WayFrom(other), nears = speed + drift - other.moves.speed - other.moves.drift;
        const float apart = glm::length(is), closing = std::max(-glm::dot(Unit(is), nears), 0.f);
        const float needs = down ? flat : bend ? leaning : broad + soon * closing;
        if (apart >= needs) return;
        const glm::vec3 way = apart > 0.01f ? is / apart : player.object().Right();
        off += way * ((needs - apart) * mine / (mine + other.moves.Yields()));
    });
    const float much = glm::length(off) * (1 - std::exp(-parts * Clock::delta));
    if (much > 0) (late ? away : aside) += Unit(off) * std::min(much, most * Clock::delta);
}

void Movement::StayInside() {
    constexpr glm::vec3 lines(24, 0, 12.6f);
    const bool throws = throwsIn && Clock::now < setsOff;
    const glm::vec3 is = Stands() + aside, most = glm::max(lines, glm::max(glm::abs(from), glm::abs(stood)));
    if (!throws) (late ? away : aside) += OnFloor(glm::clamp(is, -most, most) - is);
    stood = Stands() + aside;
}

float Movement::Yields() const {
    constexpr float heavy = 0.05f;  // a man who lies there is only moved by another who does
    if (Lies()) return heavy;
    if (GoesUpAtShot(player)) return 0.5f;
    const bool busy = IsShot(player.script.prevAction) && !late;
    return busy || player.object().Position().y != 0 ? 0.f : GivesWay() ? 1.f : 0.5f;
}

glm::vec3 Movement::WayFrom(const Player& other) const {
    glm::vec3 nearest = OnFloor(Stands() + aside - other.moves.Stands() - other.moves.aside);
    if (!Lies() && !other.moves.Lies()) return nearest;
    for (const glm::vec3& own : Covers())
        for (const glm::vec3& his : other.moves.Covers())
            if (const glm::vec3 way = OnFloor(own - his); glm::length(way) < glm::length(nearest)) nearest = way;
    return nearest;
}

void Movement::CarryBody() {
    Skeleton& bones = *player.character->Get<Skeleton>();
    if (Clock::delta <= 0) return FinishPose(bones, 0);
    FollowPlay();
    TurnBody();
    StepAside();
    PartBodies();
    StayInside();
    PutBody();
    FinishPose(bones, Clock::delta);
    if (!RunsOn()) player.script.CatchUp();
}

void Movement::FollowPlay() {
    const glm::vec3 here = player.object().Position(), now = OnFloor(here - from) / Clock::delta;
    drift += speed - now;
    speed = now;
    from = here;
    const bool free = GivesWay();
    if (late || PassesTime()) {
        Hurry();
    } else {
        // The play starts and stops at once, but a body takes its time. While a man runs it stays so many seconds
        // behind, and still has a step to slow down when the play stops.
        constexpr float quickness = 8, leaps = 5, runs = 0.2f, dribbles = 0.13f;
        const glm::vec3 behind = speed * (free ? runs : IsDribble(player.script.prevAction) ? dribbles : 0);
        away += behind;
        Rest(away, drift, GoesUpAtShot(player) ? leaps : quickness, Clock::delta);
        away -= behind;
    }
    constexpr float forgets = 4, leans = 12;  // a second
    usual = glm::mix(speed + drift, usual, std::exp(-forgets * Clock::delta));
    push = glm::mix(free || walks ? speed + drift - usual : glm::vec3(0), push, std::exp(-leans * Clock::delta));
}

/// Where he looks while nothing turns his body aside.
float Movement::Faces() const {
    constexpr float outside = 1;  // a man who throws the ball in from there looks up the court
    constexpr float near = 3;     // a man who waits there with the ball looks to the basket
    if (!late) return YawOf(player.object());
    const CourtPlay& play = CourtPlay::Get();
    const Object* hoop = play.GetTargetHoop();
    if (hoop && HasTime() && glm::length(away) < near) return YawOf(hoop->WorldPosition() - Stands());
    if (BacksUp() || AwaitsPass()) return YawOf(play.ball->object().WorldPosition() - Stands());
    const bool throws = throwsIn && Clock::now < setsOff && glm::distance(*throwsIn, Stands()) < outside;
    return YawOf(throws ? -away : speed + drift);
}

void Movement::TurnBody() {
    const bool free = GivesWay();
    const float faces = Faces();
    const float toward = faces + MatchSteps(speed + drift + dodge, faces), before = Between(toward, yaw);
    // A man who has nothing to do takes his time, and nobody whirls about.
    const float most = 7 * Clock::delta;
    float turns = before;
    Rest(turns, spin, free ? (walks ? 6 : 4.5f) : 9, Clock::delta);
    yaw = toward + std::clamp(turns, before - most, before + most);
}

void Movement::StepAside() {
    constexpr float wanders = 5, yields = 6, returns = 4;  // a second
    const float hastiest = late ? 2.5f : 5;                // a late man already runs as fast as he can
    const bool presses = mate && mate->playInfo != player.playInfo;
    roams = !presses && player.script.OnlyMoves();
    strays = glm::mix(Strays(), strays, std::exp(-wanders * Clock::delta));
    const glm::vec3 room = Lies() ? aside : RoomForOthers(), stood = aside;
    aside -= room;
    // When nobody needs the room any more, he takes his time to come back.
    const bool isFree = glm::dot(room, stood) < glm::dot(stood, stood);
    Rest(aside, dodge, isFree ? returns : yields, Clock::delta);
    aside += room;
    if (const float much = glm::distance(aside, stood) / Clock::delta; much > hastiest) {  // a step, not a leap
        aside = glm::mix(stood, aside, hastiest / much);
        dodge *= hastiest / much;
    }
}

/// How far his lower foot is above the floor.
float Movement::Height() const {
    constexpr float sole = 0.07f;
    const Skeleton& bones = *player.character->Get<Skeleton>();
    return std::min(bones.World("toes.L")[3].y, bones.World("toes.R")[3].y) - sole;
}

bool Movement::IsHigh() const {
    constexpr float high = 0.5f;
    return Height() > high;
}

/// Whoever shows his skill jumps higher than others do in the same clip. Only a dunk has to meet the ring.
float Movement::Soars() const {
    constexpr float higher = 1.2f;
    const CourtPlay& play = CourtPlay::Get();
    const PlayerActionTypes now = player.script.prevAction;
    if (play.shotPlayer != &player || !play.ball || !play.ball->IsBurning() || !IsShot(now) || IsDunk(now)) return 0;
    return higher * std::max(Height() - player.character->object().WorldPosition().y, 0.f);
}

void Movement::PutBody() {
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
