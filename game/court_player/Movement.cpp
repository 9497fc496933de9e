/*
 * Turns each step, jump, turn or walk that a play asks for into Motions on the player's own
 * object, started at once through Play or after a wait through a Sequence. StepOf builds relative
 * steps, LookTo builds turns toward a place, and Way builds walks to a place. Several entry points
 * check Player::InClutchTime() first and start nothing while it holds, but Way itself has no such
 * check, so whatever goes straight to it still moves him. Jumps also raise player.body.leap, which
 * Land sets back to zero once he stands on the floor.
 */
#include "game/court_player/Movement.h"

#include "game/court_player/CourtPlay.h"
#include "game/court_player/Floor.h"
#include "game/court_player/Player.h"

namespace {

/// So far to his right, up and ahead, as he stands now.
Motion StepOf(Object& man, const glm::vec3& by, float seconds) {
    // His axes are read when the step is built, so a turn during the step doesn't bend it.
    // SpinLeft's {-2, 0, 2} becomes one straight diagonal, about 2.83 long.
    return MoveBy(&man, man.Right() * by.x + UP * by.y + man.Forward() * by.z, seconds).With(Ease::Linear);
}

/// Turns him about the vertical until he looks at the place.
Motion LookTo(Object& man, const glm::vec3& at, float seconds) {
    // Each lambda keeps its own copy of its captures, so the yaw found at the start reaches the
    // later calls only through shared memory.
    auto from = std::make_shared<float>(), by = std::make_shared<float>();
    return {&man, seconds,
            [=, man = &man](bool) {
                *from = YawOf(*man);
                // The way is measured when the turn starts, after a wait in LookAt for instance,
                // so it fits where he stands then. A place less than 0.001 away has no usable
                // direction, and he keeps his yaw.
                glm::vec3 way = OnFloor(at - man->Position());
                *by = glm::length(way) < 0.001f ? 0 : TurnBetween(*from, YawOf(way));
            },
            [=, man = &man](float part) { man->SetRotation(glm::angleAxis(*from + *by * part, UP)); }};
}

}  // namespace

// ---------------------------------------------------------------- Steps

void Movement::Step(const glm::vec3& by, float seconds) {
    if (!Player::InClutchTime()) Play(StepOf(player.object(), by, seconds));
}

void Movement::MoveForward(float delay, float duration, float distance) {
    // Clutch time is checked when the step is asked for and not again when the delay has passed.
    if (Player::InClutchTime()) return;
    player.script.Later(delay, [=, this] { Play(StepOf(player.object(), {0, 0, distance}, duration)); });
}

void Movement::MoveBack(float delay, float duration, float distance) {
    Object& man = player.object();
    Sequence().Wait(delay).Then(StepOf(man, {0, 0, -distance}, duration)).Owner(&man);
}

void Movement::MoveSide(const PlayerAction& action, int direction, float distance) {
    // The sign of direction picks the side: distance 2 with -1 takes him 2 to his left.
    Play(StepOf(player.object(), {distance * float(direction), 0, 0}, action.duration));
}

void Movement::EuroStep(int direction) {
    Object& man = player.object();
    // Both places are fixed before he starts. With direction 1 the first step goes 0.89 left and
    // 0.45 ahead, the second 3.58 right and 1.79 ahead, so he ends 2.68 to the right and 2.24
    // ahead after 0.53 seconds.
    glm::vec3 ahead = man.Forward() * 0.5f, side = man.Right() * float(direction);
    glm::vec3 first = man.Position() + Unit(ahead - side), second = first + Unit(ahead + side) * 4.f;
    Sequence().Then(Way(man, first, 0.2f)).Wait(0.03f).Then(Way(man, second, 0.3f)).Owner(&man);
}

void Movement::CrossStep(int direction) {
    Object& man = player.object();
    glm::vec3 ahead = man.Forward() * 0.5f, side = man.Right() * float(direction);
    // The two steps are summed into one straight way, which ends 1.34 to the side and 1.57 ahead.
    glm::vec3 to = man.Position() + Unit(ahead - side) + Unit(ahead + side) * 2.5f;
    Motion burst = Way(man, to, 0.5f);
    // Starts fast and slows down: at half the time he has covered 0.87 of the way. The curve never
    // falls and ends at 1, so Way still brings him to the place.
    burst.move = [steady = burst.move](float part) { steady(std::sqrt(part * (2 - part))); };
    Sequence().Wait(0.4f).Then(burst).Owner(&man);
}

void Movement::Jump(float duration, float height) {
    if (Player::InClutchTime()) return;
    Object& man = player.object();
    player.body.leap += height;  // a man who reaches for a high rebound does two jumps at once
    // The Ref is tested because the man can be gone when the jump ends. Only a tiny height is
    // snapped to the floor, so a second jump still under way isn't cut short.
    const auto land = [man = Ref(&man)] {
        constexpr float rounding = 0.001f;  // it would leave him in the air, as others see it
        if (man && std::abs(man->Position().y) < rounding) man->SetPosition(OnFloor(man->Position()));
    };
    Sequence()
        .Then(StepOf(man, {0, height, 0}, duration / 2))
        .Then(StepOf(man, {0, -height, 0}, duration / 2))
        .Call(land)
        .Owner(&man);
}

void Movement::Land() {
    // A man above the floor gets a fall, and his leap stays as it is; it is cleared only when his
    // height is exactly 0.
    if (player.object().Position().y != 0)
        Play(Fall(player.object(), 0.25f));
    else
        player.body.leap = 0;
}

// ---------------------------------------------------------------- To the target

void Movement::Move(const PlayerAction& action) {
    // The walk and the quick turn start together. Both read the target's place once, and the
    // action must have a target.
    MoveBack(action);
    Play(LookTo(player.object(), Player::PlaceOf(*action.target), 0.1f));
}

void Movement::MoveBack(const PlayerAction& action) {
    Play(Way(player.object(), Player::PlaceOf(*action.target), action.duration));
}

void Movement::StepBackMove(float duration) {
    const auto& action = player.script.curAction;
    // The action's type and target are kept, but the caller's duration replaces its own.
    if (!Player::InClutchTime() && action && action->target) MoveBack({action->action, duration, action->target});
}

// ---------------------------------------------------------------- Turns

void Movement::LookAt(const glm::vec3& place, float duration, float delay) {
    if (Player::InClutchTime()) return;
    Sequence().Wait(delay).Then(LookTo(player.object(), place, duration)).Owner(&player.object());
}

void Movement::LookHoopDelay(float duration) { LookAt(CourtPlay::Get().GetTargetHoop()->WorldPosition(), duration); }

void Movement::LookDefenseDirection(float duration) {
    const CourtPlay& play = CourtPlay::Get();
    // With play.side 1 an attacker looks toward -x and a defender toward +x; with -1 it is the
    // other way round.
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

// ---------------------------------------------------------------- Longer motions

Motion Movement::Way(Object& man, const glm::vec3& to, float seconds) {
    auto done = std::make_shared<float>(0.f);
    return {&man, seconds, [=](bool) { *done = 0; },
            [=, man = &man](float part) {
                // Each call covers a share of what is left from where he stands now, so pushes
                // from other motions are made up for. With 10 to go, part 0.25 moves him 2.5; part
                // 0.5 then moves him a third of the remaining 7.5, again 2.5. Once done is 1 the
                // division would be by zero.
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
                   // Only the height is set; x and z are read afresh, so a walk can go on during
                   // the fall.
                   man.SetPosition({man.Position().x, y, man.Position().z});
               },
               0.f, seconds)
        .With(Ease::InCubic);
}
