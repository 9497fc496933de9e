#include "engine/core/Loop.h"
#include "game/court_player/Ball.h"
#include "game/court_player/CourtBody.h"
#include "game/court_player/CourtPlay.h"
#include "game/court_player/Player.h"

namespace {

// How fast a late man runs
constexpr float fastest = 8;     // with the ball; whether he can be in time is reckoned with this
constexpr float sprints = 8.5f;  // without the ball, when he has to catch up
constexpr float easy = 3.5f;     // when there is time
constexpr float strolls = 4.2f;  // when there is time, with the ball

constexpr float there = 1;     // so near his place he isn't late any more
constexpr float ready = 0.4f;  // so many seconds before his part a man with the ball stops looking for a gap

/// Where a man with the ball is, relative to his place, so many seconds before his part: he dribbles from side to side
/// and looks for a gap, since nobody waits on one spot.
glm::vec3 Probes(float left) {
    constexpr float wide = 3.2f, deep = 1, quick = 1.2f, settles = 1.8f;
    const float turn = quick * (left - ready);
    return glm::vec3(deep * std::sin(2 * turn), 0, wide * std::sin(turn)) *
           glm::smoothstep(ready, ready + settles, left);
}

}  // namespace

void CourtBody::RunFrom(const glm::vec3& place, float seconds, const Lane& lane, float caught) {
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
    if (lift != 0) Lift(0, 0.3f);
    Object& body = player.animator->object();
    body.SetWorldPosition(place);
    body.SetWorldRotation(glm::angleAxis(yaw, UP));
}

void CourtBody::Wait(float seconds) {
    setsOff = Clock::now + seconds;
    throwsIn.reset();
}

void CourtBody::ThrowInFrom(const glm::vec3& place, float seconds) {
    Wait(seconds);
    throwsIn = place;
}

void CourtBody::Hurry() {
    constexpr float gathers = 5, steps = 6;
    TakeShortCut();
    glm::vec3 wanted = Pace();  // until he sets off, he goes on as he does
    if (Clock::now >= setsOff)
        wanted = WantedPace();
    else if (throwsIn)
        wanted = Unit(*throwsIn - Stands()) * std::min(steps * glm::distance(*throwsIn, Stands()), easy * 2);
    drift = glm::mix(wanted, Pace(), std::exp(-gathers * Clock::delta)) - speed;
    away += drift * Clock::delta;
    late = Waits() || glm::length(away) > there;
}

void CourtBody::TakeShortCut() {
    constexpr float company = 9;  // the short cut may end so far ahead of the ball: nobody brings the ball alone
    const glm::vec3 goal = player.object().Position();
    const float left = SecondsLeft(), far = glm::length(away);
    if (player.ball || ThrowsIn() || far <= fastest * left + there || IsSeen(goal + away)) return;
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

glm::vec3 CourtBody::WantedPace() const {
    constexpr float gains = 2, utmost = 12;
    const glm::vec3 wanted = InLane(PaceToPlace()) + RoundOthers();
    // The play itself may be faster than he would run up the court.
    const float top = SecondsLeft() > 0 ? sprints : std::clamp(glm::length(speed) + gains, sprints, utmost);
    const float runs = glm::length(wanted);
    return runs > top ? wanted * (top / runs) : wanted;
}

float CourtBody::SecondsLeft() const { return std::max(float(begins - Clock::now), 0.f); }

float CourtBody::PaceInTime() const {
    constexpr float early = 0.4f, soonest = 0.1f;  // seconds before his part, since others may be in his way
    return glm::length(away) / std::max(SecondsLeft() - early, soonest);
}

bool CourtBody::HasTime() const {
    return player.ball && Clock::now >= catches && SecondsLeft() > ready && PaceInTime() < strolls;
}

const Player* CourtBody::Rival() const {
    constexpr float near = 6;
    const CourtPlay& play = CourtPlay::Get();
    const Player* has = play.FindBallPlayer();
    if (!has || play.Attacks(player) || !has->body.HasTime()) return nullptr;
    if (glm::length(has->body.away) > near) return nullptr;  // he is still on his way up the court
    const float apart = glm::distance(player.object().Position(), has->object().Position());
    return apart < near && IsNearest(*has) ? has : nullptr;
}

std::optional<glm::vec3> CourtBody::Waits() const {
    constexpr float closest = 2.4f, farthest = 3.4f;
    if (HasTime()) return Probes(SecondsLeft());
    const Player* rival = Rival();
    if (!rival) return {};
    // He slides along between that man and the basket.
    const glm::vec3 place = player.object().Position(), stands = rival->body.Stands();
    const float apart = std::clamp(glm::distance(place, rival->object().Position()), closest, farthest);
    return OnFloor(stands + Unit(OnFloor(CourtPlay::Get().GetTargetHoop()->WorldPosition() - stands)) * apart - place);
}

glm::vec3 CourtBody::PaceToPlace() const {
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

glm::vec3 CourtBody::InLane(glm::vec3 pace) const {
    constexpr float settles = 4, spreads = 15, joins = 2.2f, sideways = 6;
    const CourtPlay& play = CourtPlay::Get();
    const Player* brings = play.FindBallPlayer();
    const CourtBody& first = brings ? brings->body : *this;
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
    const float runs = side * first.Pace().x + gap * joins;
    // A man who is too far ahead waits for the ball as long as he can still be in time.
    constexpr float calm = 5, hurries = 6.5f;
    const float lingers = easy * glm::smoothstep(calm, hurries, PaceInTime());
    pace.x = glm::mix(pace.x, side * std::clamp(runs, lingers, sprints), onTheWay);
    return pace;
}

bool CourtBody::ThrowsIn() const { return throwsIn && Clock::now < setsOff; }
bool CourtBody::FetchesBall() const { return late && player.ball && Clock::now < catches; }

/// The man who will bring the ball looks to the man who throws it to him. A defender who is nearly back turns to the
/// ball that comes toward him, or to the man whom he guards.
bool CourtBody::FacesBall() const {
    constexpr float near = 2, nearly = 5, slow = 7.5f, comes = 3;
    const CourtPlay& play = CourtPlay::Get();
    if (!play.ball) return false;
    const glm::vec3 ball = play.ball->object().WorldPosition(), stands = Stands();
    if (FetchesBall()) return !play.Holder() && glm::distance(ball, stands) > near;
    const bool isNearlyBack = glm::length(away) <= nearly && glm::length(Pace()) < slow;
    return Rival() || (!play.Attacks(player) && isNearlyBack && float(play.side) * (stands.x - ball.x) > comes);
}

float CourtBody::Faces() const {
    constexpr float outside = 1;  // a man who throws the ball in from there looks up the court
    constexpr float near = 3;     // a man who waits there with the ball looks to the basket
    if (!late) return YawOf(player.object());
    const CourtPlay& play = CourtPlay::Get();
    const Object* hoop = play.GetTargetHoop();
    if (hoop && HasTime() && glm::length(away) < near) return YawOf(hoop->WorldPosition() - Stands());
    if (FacesBall()) return YawOf(play.ball->object().WorldPosition() - Stands());
    const bool throws = ThrowsIn() && glm::distance(*throwsIn, Stands()) < outside;
    return YawOf(throws ? -away : Pace());
}
