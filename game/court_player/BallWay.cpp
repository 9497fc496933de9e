/*
 * Turns the outcome of a shot into the path of the ball around the ring. Constant tables hold each
 * path as steps relative to the ring, with a push for the end, and the lookups return one of them
 * or null. A BallFlight then sets that path at a real basket: Begin plays the steps as a sequence,
 * Release afterwards leaves the ball to physics with the push, and After works out the same path
 * without moving anything. All three place things through Way, which mirrors them for the left
 * basket. NetAfterCleanShot stands apart and only picks a name from the shooter's position.
 */
#include "game/court_player/BallWay.h"

#include "game/core/kuUtil.h"
#include "game/court_player/BallHandling.h"
#include "game/match/Ball.h"

namespace {

using Part = BallWay::Part;

constexpr RingPlace middle{}, back{.board = 0.4f}, front{.board = -0.4f};
constexpr RingPlace oneSide{.across = 0.4f}, otherSide{.across = -0.4f};
constexpr RingPlace farSide{.ahead = 0.4f}, nearSide{.ahead = -0.4f};

// Its place is the middle of the ring only by default, so whoever walks the parts must not take it
// for a target.
constexpr Part touched{Part::Touch};
// Power and seconds are factors here: 1 and 1 leave the shot's own height and time as they are. In
// Jump and Straight the seconds are absolute.
constexpr Part Arc(RingPlace to, float power = 1, float seconds = 1) { return {Part::Arc, to, power, seconds}; }
constexpr Part Jump(RingPlace to, float power, float seconds) { return {Part::Jump, to, power, seconds}; }
constexpr Part Straight(RingPlace to, float seconds) { return {Part::Straight, to, 0, seconds}; }
// Takes a positive number for a downward push: Down(10) gives an upward speed of -10.
constexpr BallWay::Push Down(float push) { return {{.up = -push}}; }

}  // namespace

const BallWay* BallWay::Find(ShotSuccessType type) {
    using enum ShotSuccessType;
    // Built at the first call and never changed, so the returned pointers stay good. Jumps add
    // their own time to the arc: those of HitRim5Times take 0.9 + 0.55 + 0.45 + 0.3 + 0.55 = 2.75
    // seconds.
    static const std::map<ShotSuccessType, BallWay> ways = {
        {CleanShot, {.parts = {Arc(middle)}, .push = Down(10), .stopsSpin = true, .touches = true}},
        {BankShot,
         {.parts = {Arc({.board = 0.4f, .up = 0.5f}), Straight(middle, 0.1f)}, .push = Down(5), .touches = true}},
        {BankShot_High,
         {.parts = {Arc({.board = 0.55f, .up = 0.55f}), Straight(middle, 0.1f)}, .push = Down(5), .touches = true}},
        {HitRimBack, {.parts = {Arc(back), touched, Jump(middle, 1, 0.8f)}, .push = Down(5)}},
        {HitRimLeftRight,
         {.parts = {Arc(oneSide), touched, Jump(otherSide, 0.5f, 0.75f), touched, Jump(middle, 0.5f, 0.75f)},
          .push = Down(5),
          .turns = true,
          .touches = true}},
        {HitRim5Times,
         {.parts = {Arc(oneSide), touched, Jump(otherSide, 0.9f, 0.9f), touched, Jump(oneSide, 0.5f, 0.55f), touched,
                    Jump(otherSide, 0.4f, 0.45f), touched, Jump(oneSide, 0.2f, 0.3f), touched,
                    Jump(middle, 0.1f, 0.55f)},
          .push = Down(3),
          .turns = true,
          .touches = true}},
        {RimBackToDown, {.parts = {Arc(back), touched}, .push = Down(15)}},
        {RimBackToFront,
         {.parts = {Arc(farSide), touched, Straight(nearSide, 0.1f), touched, Straight(farSide, 0.1f), touched},
          .push = Down(5),
          .turns = true}},
        {RimFrontToBackBoardToRim,
         {.parts = {Arc(front), touched, Straight({.board = 0.4f, .up = 1.2f}, 0.3f), Jump(front, 1, 0.8f), touched,
                    Jump(middle, 0.6f, 0.7f)},
          .push = Down(3)}},
        {RimFrontToBackBoard,
         {.parts = {Arc(front), touched, Straight({.board = 0.4f, .up = 0.8f}, 0.2f), Jump(middle, 0.6f, 0.5f)},
          .push = Down(5)}},
        {RimBounceManyTimes,
         {.parts = {Arc(oneSide), touched, Jump(otherSide, 0.5f, 0.75f), touched, Jump(oneSide, 0.5f, 0.75f), touched,
                    Jump(middle, 0.5f, 0.75f)},
          .push = Down(5),
          .turns = true,
          .touches = true}},
    };
    auto found = ways.find(type);
    return found == ways.end() ? nullptr : &found->second;
}

const BallWay BallWay::farAir{
    .parts = {Arc({.ahead = 1.5f}, 1.7f, 1.1f)}, .push = {{.up = 10, .ahead = 3}}, .past = true};

// Looks here first and falls back on the ordinary way. RimFrontToBackBoard, for example, leaves
// with an upward speed of 1 instead of 3.
const BallWay* BallWay::FindForTipIn(ShotFailType type) {
    using enum ShotFailType;
    static const std::map<ShotFailType, BallWay> ways = {
        {HitRimSide,
         {.parts = {Arc({.across = -0.5f}), touched}, .push = {{.up = 4}, -1}, .turns = true, .stopsSpin = true}},
        {RimFrontToBackBoard,
         {.parts = {Arc(front), touched, Straight({.board = 0.4f, .up = 0.8f}, 0.2f)},
          .push = {{.board = -3, .up = 1}},
          .touches = true}},
    };
    auto found = ways.find(type);
    return found == ways.end() ? Find(type) : &found->second;
}

const BallWay* BallWay::Find(ShotFailType type) {
    using enum ShotFailType;
    // A second number in a push, like the 3 in {{.up = 7}, 3}, is its `right`.
    static const std::map<ShotFailType, BallWay> ways = {
        {Air, {.parts = {Arc({.ahead = 1.2f}, 2, 1.15f)}, .push = {{.up = 9, .ahead = 3}}, .past = true}},
        {HitRimFront,
         {.parts = {Arc({.board = -0.5f})}, .push = {{.up = 5, .ahead = -1.1f}}, .stopsSpin = true, .touches = true}},
        {HitRimSide,
         {.parts = {Arc({.across = 0.5f}), touched, Straight({.across = -0.5f}, 0.1f), touched},
          .push = {{.up = 7}, 3},
          .stopsSpin = true}},
        {Bank,
         {.parts = {Arc({.board = 0.4f, .up = 0.8f}, 0.9f), Straight({.board = -0.6f}, 0.1f), touched},
          .push = {{.up = 6, .ahead = -2}},
          .stopsSpin = true}},
        {HitBackboard,
         {.parts = {{BallWay::Part::Dart, {.board = 0.4f, .up = 0.75f}, 0.1f, 0.5f}},
          .push = {{.up = 3, .ahead = -3}},
          .stopsSpin = true,
          .touches = true}},
        {RimBackToFront,
         {.parts = {Arc(farSide), touched, Straight(nearSide, 0.1f), Straight(farSide, 0.1f)},
          .push = {{.up = 4, .ahead = -2}},
          .stopsSpin = true,
          .touches = true}},
        {RimFrontToBackBoardToRim,
         {.parts = {Arc(front), touched, Straight({.board = 0.4f, .up = 1.2f}, 0.3f), Jump({.board = -0.5f}, 1, 0.8f)},
          .push = {{.up = 3, .ahead = -3}},
          .touches = true}},
        {RimFrontToBackBoard,
         {.parts = {Arc(front), touched, Straight({.board = 0.4f, .up = 0.8f}, 0.2f)},
          .push = {{.board = -3, .up = 3}},
          .touches = true}},
        {RimBounceManyTimes,
         {.parts = {Arc(oneSide), touched, Jump(otherSide, 0.5f, 0.75f), touched, Jump(oneSide, 0.5f, 0.75f), touched},
          .push = {{.up = 3, .across = -3}},
          .touches = true}},
        {HitRimSideOnce, {.parts = {Arc({.across = -0.5f}), touched}, .push = {{.up = 3, .across = -1}}}},
    };
    auto found = ways.find(type);
    return found == ways.end() ? nullptr : &found->second;
}

// ---------------------------------------------------------------- A flight

glm::vec3 BallFlight::Way(const BallWay& way, const RingPlace& place, const glm::vec3& ahead) const {
    // The board lies toward +x or -x, so `board` always changes sign with the side, but across and
    // ahead only if the way turns. On the left basket, 0.4 toward the board is -0.4 in x.
    float turned = way.turns ? float(side) : 1;
    return glm::vec3(place.board * float(side), place.up, place.across * turned) + ahead * (place.ahead * turned);
}

Sequence BallFlight::Begin(const BallWay& way, const Ref<Ball>& ball, std::function<void()> touch) const {
    Object* flying = &ball->object();
    auto unheld = [ball](Motion motion) {
        // The holder is looked up at every step, not once at the start. While somebody has the
        // ball the step moves nothing, yet its time runs on, so later touches come when they would
        // have come anyway.
        motion.move = [ball, move = motion.move](float part) {
            if (!BallHandling::HolderOf(*ball)) move(part);
        };
        return motion;
    };
    Sequence flight;
    for (const BallWay::Part& part : way.parts) {
        glm::vec3 to = ring + Way(way, part.to, ahead);
        // Replaces the height above the ring by one just over the floor, whatever `up` says.
        if (way.past) to.y = 0.5f;
        switch (part.kind) {
            case BallWay::Part::Arc:
                // Both numbers scale the shot: farAir with a power of 2 and a duration of 1 rises
                // by 3.4 and takes 1.1 seconds. A Dart scales only its time.
                flight.Then(unheld(JumpTo(flying, to, part.power * power, 1, part.seconds * duration)));
                break;
            case BallWay::Part::Dart:
                flight.Then(unheld(JumpTo(flying, to, part.power, 1, part.seconds * duration)));
                break;
            case BallWay::Part::Jump:
                flight.Then(unheld(JumpTo(flying, to, part.power, 1, part.seconds)));
                break;
            case BallWay::Part::Straight:
                flight.Then(unheld(MoveWorldTo(flying, to, part.seconds).With(Ease::Linear)));
                break;
            case BallWay::Part::Touch:
                flight.Call(touch);
        }
    }
    return flight;
}

void BallFlight::Release(const BallWay& way, const Ref<Ball>& ball, const glm::vec3& aheadNow) const {
    // A ball that was caught meanwhile must keep its holder's motion, so nothing is set on it.
    if (!ball || BallHandling::HolderOf(*ball)) return;
    if (way.stopsSpin) ball->rb->SetSpin(glm::vec3(0));
    ball->rb->SetVelocity(Push(way, aheadNow));
}

glm::vec3 BallFlight::Push(const BallWay& way, const glm::vec3& aheadNow) const {
    // Level and square to the direction of the shot: ahead (0, 0, 1) gives (1, 0, 0). It uses the
    // direction at the shot, while the push ahead follows the present one.
    const glm::vec3 right(ahead.z, 0, -ahead.x);
    return Way(way, way.push.by, aheadNow) + right * (way.push.right * float(side));
}

// Must add up places and times just as Begin plays them, or the catcher comes to the wrong spot.
// After the last part it follows free fall from there.
BallFlight::Rebound BallFlight::After(const BallWay& way, const glm::vec3& aheadNow) const {
    constexpr float falls = 9.81f / 2, soonest = 0.4f, latest = 0.9f, low = 5.95f;
    glm::vec3 from = ring;
    float released = 0;
    for (const BallWay::Part& part : way.parts) {
        // Otherwise a touch at the end would move the start of the fall to the middle of the ring.
        if (part.kind == BallWay::Part::Touch) continue;
        from = ring + Way(way, part.to, ahead);
        const bool shot = part.kind == BallWay::Part::Arc || part.kind == BallWay::Part::Dart;
        released += part.seconds * (shot ? duration : 1);
    }
    const glm::vec3 push = Push(way, aheadNow);
    const auto at = [&](float time) { return from + push * time - glm::vec3(0, falls * time * time, 0); };
    // Tries moments 0.05 seconds apart until the ball is low enough or time is up. From height 6
    // with an upward speed of 3 it is at 6.03 after 0.6 seconds and at 5.88 after 0.65, so 0.65 is
    // taken.
    float time = soonest;
    while (time < latest && at(time).y > low) time += 0.05f;
    return {at(time), released + time};
}

// Near shots get one swing whatever their angle. For the others the order of the tests matters,
// since later ranges count on the earlier ones being gone: 120 degrees is R45, although it would
// also pass the test for L. What remains, such as 45 or -120, is L45.
std::string NetAfterCleanShot(const glm::vec3& ring, const glm::vec3& from) {
    if (glm::distance(ring, from) < 5) return "Clean_Big";
    float angle = kuUtil::GetAngleXZ(ring, from), size = std::abs(angle);
    if (size <= 23.5f || size >= 156.5f) return "Back";
    if ((angle >= -68.5f && angle < 0) || (angle >= 113.5f)) return "R45";
    if ((angle >= 68.5f && angle <= 90) || (angle >= -113.5f && angle <= -90)) return "R";
    if ((angle > 90) || (angle > -90 && angle < 0)) return "L";
    return "L45";
}
