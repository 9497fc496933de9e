// What all ten men do when somebody has shot: they look up, fight for the ball and run back.

#include "engine/core/Loop.h"
#include "game/core/Chance.h"
#include "game/court_player/Ball.h"
#include "game/court_player/BallWay.h"
#include "game/court_player/Character_Base.h"
#include "game/court_player/Player.h"
#include "game/match/Huddle.h"
#include "game/match/PosetionManager.h"
#include "game/match/StagePosetion.h"

using enum PlayerActionTypes;

bool StagePosetion::Lies(const Player& man) {
    const PlayerActionTypes now = man.script.curAction ? man.script.curAction->action : stand;
    return now > ____DOWN____ && now < ____ACTION____;  // or is just getting up
}

/// He holds his place under the ring, with his arms up and his eyes on the ball.
static void BoxOut(Player& man) {
    constexpr float longest = 3;
    man.script.PlayAction(kuUtil::RandomResult_0_1(0.5f) ? rebound_01 : rebound_02, longest);
}

void StagePosetion::EachOther(const std::function<void(Player&)>& react) const {
    for (const PlayInfo* team : teams) {
        for (const Ref<Player>& man : team->players) {
            if (man == shotPlayer || Lies(*man)) continue;  // a man who lies there stays there
            if (std::ranges::find(rebounders, man) != rebounders.end()) continue;
            react(*man);
        }
    }
}

/// A man near the ring goes toward it and gets ready to jump, since the ball may come off.
static void LookUp(Player& man, const glm::vec3& ring) {
    constexpr float below = 3.6f, near = 13, most = 3, fast = 3.5f, fights = 8;
    const glm::vec3 stands = OnFloor(man.object().Position());
    const float away = glm::distance(stands, ring), step = std::min(away - below, most);
    const auto waits = [&man, near = away - std::max(step, 0.f) < fights] {
        near ? BoxOut(man) : man.script.PlayAction(stand_turn, 0.3f);
    };
    if (away < near && step > 0.5f) {
        const glm::vec3 goal = stands + (ring - stands) * (step / away);
        man.script.PlayAction(walk_forward, step / fast, ActionTarget{CourtPlay::Get().Place(goal)});
        return man.script.Later(step / fast, waits);
    }
    if (away < fights) return waits();
    constexpr std::array<std::pair<PlayerActionTypes, float>, 3> turns{
        {{stand_turn, 0.3f}, {slowturn_01, 0.4f}, {slowturn_02, 0.5f}}};
    const auto [turn, duration] = RandomPick(turns);
    man.script.PlayAction(turn, duration);
}

/// The men who wait look up, each a moment after the others.
void StagePosetion::LookHoopAll() {
    if (manager.IsFreeThrow() || manager.IsPosetionEnded()) return;  // after the possession they run back
    const glm::vec3 ring = OnFloor(GetTargetHoop()->WorldPosition());
    EachOther([&](Player& man) {
        constexpr PlayerActionTypes waiting[] = {stand, stand_low, walk_side_l, walk_side_r};
        if (&man == presser) return;  // he only has eyes for his rival, who may get this ball and shoot again
        if (std::ranges::find(waiting, man.script.prevAction) == std::end(waiting)) return;
        man.script.CancelActions();
        man.script.Later(kuUtil::Random(0.1f, 0.5f), [&man, ring] { LookUp(man, ring); });
    });
}

glm::vec3 StagePosetion::BeforeGlass(glm::vec3 place, float arms) const {
    constexpr float broad = 2.7f;
    const float ring = std::abs(GetTargetHoop()->WorldPosition().x);
    if (std::abs(place.z) < broad) place.x = std::clamp(place.x, arms - ring, ring - arms);
    return place;
}

namespace {

constexpr glm::vec3 lines(24.35f, 100, 12.95f);  // of the court

bool IsOut(const LooseBall& ball) { return glm::clamp(ball.place, -lines, lines) != ball.place; }

}  // namespace

glm::vec3 StagePosetion::WithinLines(const glm::vec3& place) {
    constexpr glm::vec3 feet(0.45f, 0, 0.45f);
    return glm::clamp(place, feet - lines, lines - feet);
}

void StagePosetion::JumpWithHim(const LooseBall& ball, float fastest) {
    // Whoever came from the viewer's side would hide the ball. 0 is behind the man who gets it.
    constexpr float reach = 2.3f, nearest = -0.5f, farthest = 1.6f, apart = 1.2f;
    const auto jump = [&](const std::vector<Ref<Player>>& men, float way) {
        Send(men, onehand_jump, ball, reach * std::cos(way), fastest, reach * std::sin(way));
    };
    const float way = kuUtil::Random(nearest, farthest), middle = (nearest + farthest) / 2;
    jump(offense, way);
    if (kuUtil::RandomResult_0_1(0.4f)) return;
    std::vector<Ref<Player>> others = offense;
    others.insert(others.end(), defense.begin(), defense.end());
    std::erase_if(others, [&](const Ref<Player>& man) { return std::ranges::count(rebounders, man) > 0; });
    jump(others, way < middle ? way + apart : way - apart);
}

void StagePosetion::GoForRebound(const std::vector<LooseBall>& falls) {
    if (manager.freeThrowCount > 0 && !manager.IsFoul()) return;
    constexpr float chest = 3.5f, highest = 6, usual = 8, utmost = 30;
    for (float fastest = usual; fastest < utmost; fastest *= 1.2f)  // when nobody is near, one of them has to hurry
        for (const LooseBall& ball : falls) {
            const bool jumps = ball.place.y > chest;
            const PlayerActionTypes jump = jumps ? get_twohands_jump : get_twohands;
            if ((!fromNet && IsOut(ball)) || ball.place.y > highest || !Send(defense, jump, ball, 0.4f, fastest))
                continue;
            if (jumps) JumpWithHim(ball, usual);
            rebounded = Clock::now + ball.moment;
            if (!bSuccessPoint && !manager.IsFoul()) LeaveRoom(ball.place);
            return;
        }
}

namespace {

constexpr float room = 4.2f;  // between men who wait below the ring

/// The distance as the picture shows it, in which depth counts less.
float Apart(const glm::vec3& one, const glm::vec3& other) {
    constexpr float deep = 0.7f;
    return glm::length(glm::vec2(one.x - other.x, deep * (one.z - other.z)));
}

/// The distance from that place to the nearest of those that are taken, but never more than a man needs. Nobody goes
/// off the court.
float RoomAt(const glm::vec3& place, const std::vector<glm::vec3>& taken) {
    const bool outside = std::abs(place.x) > 22.5f || std::abs(place.z) > 12;
    float least = outside ? 0 : room;
    for (const glm::vec3& other : taken) least = std::min(least, Apart(place, other));
    return least;
}

/// The nearest place with enough room, or the best one within a few steps.
glm::vec3 StepOut(const glm::vec3& stands, const std::vector<glm::vec3>& taken) {
    constexpr float farthest = 5, better = 0.1f;
    glm::vec3 best = stands;
    for (float step = 1; step <= farthest && RoomAt(best, taken) < room; step++)
        for (float way = 0; way < 6; way += 0.4f) {  // all round the man
            const glm::vec3 place = stands + step * glm::vec3(std::sin(way), 0, std::cos(way));
            if (RoomAt(place, taken) > RoomAt(best, taken) + better) best = place;
        }
    return best;
}

}  // namespace

void StagePosetion::LeaveRoom(const glm::vec3& falls) const {
    constexpr float near = 9, fast = 5.5f, soonest = 0.35f;
    constexpr PlayerActionTypes jumps[] = {onehand_jump, onehand_jump_foward, twohands_jump};
    std::vector<glm::vec3> taken{falls};
    if (shotPlayer) taken.push_back(shotPlayer->object().Position());
    std::vector<std::pair<float, Player*>> others;
    EachOther([&](Player& man) {
        const glm::vec3 stands = man.object().Position();
        const bool busy = stands.y > 0 || std::ranges::count(jumps, man.script.prevAction) > 0;
        const float away = Apart(stands, falls);
        busy || away > near ? taken.push_back(stands) : others.push_back({away, &man});
    });
    std::ranges::sort(others);  // the inner men step out first, and the next ones make way for them
    for (const auto& [away, man] : others) {
        const glm::vec3 stands = man->object().Position(), goal = StepOut(stands, taken);
        taken.push_back(goal);
        if (goal == stands) continue;
        const float seconds = std::max(glm::distance(goal, stands) / fast, soonest);
        man->script.CancelActions();
        man->script.PlayAction(walk_back, seconds, ActionTarget{Place(goal)});
        man->script.Later(seconds, [man = man] {
            if (man->script.prevAction == walk_back) BoxOut(*man);
        });
    }
}

void StagePosetion::TipToTeammate(const Player* blocker) {
    constexpr float near = 3, fast = 8, soonest = 0.8f, latest = 1.1f, chest = 3, falls = 9.81f / 2;
    std::vector<Ref<Player>> others = defense;
    std::erase_if(others, [&](const Ref<Player>& man) { return man == blocker || Lies(*man); });
    const glm::vec3 from = ball->object().WorldPosition();
    const auto away = [&](const Ref<Player>& man) {
        const float far = glm::distance(man->object().Position(), OnFloor(from));
        return far < near ? 2 * near - far : far;  // over the head of one who stands beside it
    };
    const Player& next = **std::ranges::min_element(others, {}, away);
    const glm::vec3 way = OnFloor(next.object().Position()) + glm::vec3(0, chest, 0) - from;
    const float seconds = std::clamp(glm::length(way) / fast, soonest, latest);
    const glm::vec3 speed = way / seconds + glm::vec3(0, falls * seconds, 0);
    ball->rb->SetVelocity(speed);
    for (const LooseBall& one : LooseBall::Fall(from, speed))
        if (one.place.y < chest + 0.5f && Send(others, get_twohands, one, 0.4f, fast)) return;
}

void StagePosetion::TakeFromNet(float hangs) {
    constexpr float chest = 3.4f, behind = 0.3f;
    const float latest = hangs + 0.9f;  // before the next play begins
    constexpr float basketStand = 24.5f, beside = 0.9f;
    const glm::vec3 net = ball->object().WorldPosition(), speed = ball->rb->Velocity();
    std::vector<LooseBall> falls = LooseBall::Fall(net, speed);
    std::ranges::copy(LooseBall::Bounce(net, speed), std::back_inserter(falls));
    // So the man who catches it stands below the board, and farther out on the viewer's side of the ball, where nothing
    // is in his way.
    for (LooseBall& one : falls) {
        const bool far = one.place.x * float(side) > basketStand;
        one.place += far ? glm::vec3(-behind * float(side), 0, -beside) : glm::vec3(behind * float(side), 0, 0);
    }
    std::erase_if(falls, [=](const LooseBall& one) { return one.place.y > chest || one.moment > latest; });
    fromNet = true;
    GoForRebound(falls);
    const float caught = float(rebounded - Clock::now);
    if (rebounders.empty() || caught < 0 || manager.HasFoul() || manager.IsFreeThrow()) return;
    // He doesn't wait for the next play before he carries the ball behind the line.
    constexpr float holds = 0.25f, walks = 0.8f;
    Player& man = *rebounders.back();
    man.script.Surely(caught + holds, [=, this, &man] {
        if (gathered || Holder() != &man) return;
        man.script.PlayAction(jogging_02, walks, ActionTarget{Place(BehindLine(man.object().Position()))});
    });
}

glm::vec3 StagePosetion::PlaceFor(const LooseBall& ball, float behind, float beside) const {
    constexpr float shooters = 1.6f;  // the dunker has to land, too; a man beside him can still reach the ball
    const glm::vec3 hoop = GetTargetHoop()->WorldPosition();
    const glm::vec3 out(ball.place.x - hoop.x - 0.1f * float(side), 0, ball.place.z - hoop.z);
    const glm::vec3 way = glm::normalize(out), across = glm::vec3(-way.z, 0, way.x) * std::copysign(1.f, way.x);
    const glm::vec3 place = glm::vec3(ball.place.x, 0, ball.place.z) + way * behind + across * beside;
    if (!shotPlayer) return place;
    const glm::vec3 off = place - OnFloor(shotPlayer->object().Position());
    const float missing = shooters - glm::length(off);
    return missing > 0 && missing < shooters ? place + glm::normalize(off) * missing : place;
}

bool StagePosetion::CanGoFor(const Ref<Player>& man) const {
    const PlayInfo& team = *man->playInfo;  // the man who shoots next can't throw the ball in to himself
    const bool isChosen = team.awaited == man || Huddle::Leader(team) == man;
    const bool shoots = fromNet && (isChosen || std::ranges::count(team.skillPlayers, man) > 0);
    return !shoots && man != shotPlayer && man->object().Active() && !Lies(*man) && man->object().Position().y <= 0;
}

bool StagePosetion::Send(const std::vector<Ref<Player>>& men, PlayerActionTypes jump, const LooseBall& ball,
                         float behind, float fastest, float beside) {
    constexpr float jumps = 0.4f, hands = 4.8f;    // of a usual jump
    constexpr float turns = 0.25f, before = 0.2f;  // seconds, so that the man waits for the ball with raised hands
    const float runs = ball.moment - (jump == get_twohands ? Grasp::early : 0.66f);
    glm::vec3 place = PlaceFor(ball, behind, beside);
    if (!fromNet) place = WithinLines(place);
    if (jump != get_twohands) {
        constexpr float reach = 0.7f;  // for a higher ball he waits until it is lower
        const glm::vec3 wanted = std::exchange(place, BeforeGlass(place));
        if (glm::distance(place, wanted) > reach) return false;
    }

    const auto away = [&](const Ref<Player>& man) {
        return CanGoFor(man) ? glm::distance(man->object().Position(), place) : 1e3f;
    };
    const auto next = std::ranges::min_element(men, {}, away);
    if (next == men.end() || away(*next) > fastest * runs) return false;
    Player& man = **next;
    const PlayerActionTypes pace = away(*next) > 3 * runs ? run_forward : jogging_02;
    rebounders.push_back(&man);
    man.script.Stop();  // he may be about to jump at the shooter
    man.script.PlayAction(pace, runs, ActionTarget{Place(place)});
    man.script.Surely(std::max(runs - before, 0.f), [=, &man] {
        man.moves.LookHoopDelay(turns);
        if (jump == get_twohands) man.body.arms.Await(std::min(runs, before) + Grasp::early);
    });
    man.script.Surely(runs, [=, &man] { man.script.PlayAction(jump, 2); });
    if (ball.place.y > hands)
        man.script.Surely(runs + jumps, [=, &man] { man.moves.Jump(0.5f, ball.place.y - hands); });
    return true;
}

void StagePosetion::MakeRoom(const Player& by, const Player& fouled) const {
    // The two fall away from each other. A man on the viewer's side of them would hide them.
    constexpr float falls = 3, beside = 1.8f, before = 5, fast = 5, soonest = 0.4f;
    const glm::vec3 one = by.object().Position(), other = fouled.object().Position(), middle = (one + other) / 2.f;
    const glm::vec3 way = OnFloor(other - one);
    const glm::vec3 reach = glm::length(way) > 0.01f ? glm::abs(glm::normalize(way)) * falls : glm::vec3(falls, 0, 0);
    const float left = middle.x - reach.x - beside, right = middle.x + reach.x + beside;
    const float near = middle.z - reach.z - before, far = middle.z + reach.z + beside;
    EachOther([&](Player& man) {
        const glm::vec3 stands = man.object().Position();
        const bool inTheWay = stands.x > left && stands.x < right && stands.z > near && stands.z < far;
        if (&man == &by || &man == &fouled || stands.y != 0 || !inTheWay) return;
        const std::array<glm::vec3, 4> steps{
            {{left - stands.x, 0, 0}, {right - stands.x, 0, 0}, {0, 0, near - stands.z}, {0, 0, far - stands.z}}};
        const glm::vec3 step =
            *std::ranges::min_element(steps, {}, [](const glm::vec3& by) { return glm::length(by); });
        man.script.CancelActions();
        man.script.PlayAction(walk_back, std::max(glm::length(step) / fast, soonest),
                              ActionTarget{Place(stands + step)});
    });
}

float StagePosetion::SecondsAfterMiss() const {
    constexpr float usual = 1, seen = 0.3f;  // then the man with the ball passes it on
    return std::max(usual, float(rebounded - Clock::now) + seen);
}

void StagePosetion::MoveAll() {
    // Below the ring the men fight for the ball until somebody has it, and nobody stays there with his arms up.
    constexpr float below = 9;
    const float caught = bSuccessPoint ? 0 : std::max(float(rebounded - Clock::now), 0.f);
    const glm::vec3 ring = OnFloor(GetTargetHoop()->WorldPosition());
    EachOther([=, this](Player& man) {
        const bool fights = glm::distance(man.object().Position(), ring) < below;
        if (man.ball || (!fights && kuUtil::RandomResult_0_1(0.15f))) return;
        man.script.Later(kuUtil::Random(0.1f, 0.5f) + (fights ? caught : 0), [this, &man] { RunBack(man); });
    });
}

/// The men fan out on their way to the other basket: nobody crosses the lane of a teammate.
float StagePosetion::WayBack(const Player& man, float z) const {
    constexpr float broad = 4.4f;
    const bool attacks = Attacks(man);
    const auto nearer = std::ranges::count_if(attacks ? offense : defense, [&](const Ref<Player>& other) {
        return other != &man && other->character->object().WorldPosition().z < z;
    });
    return broad * (float(nearer) - 2) + (attacks ? 1.1f : -1.1f);
}

void StagePosetion::RunBack(Player& man) const {
    if (gathered) return;
    constexpr float seconds = 3.2f, far = 11;  // not too far from the ball, which is still to come
    const glm::vec3 here = Place(man.object().Position());
    man.script.DropActions();
    man.script.PlayAction(jogging_02, seconds, ActionTarget{{std::max(here.x - far, -20.f), 0, WayBack(man, here.z)}});
}
