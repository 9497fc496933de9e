// While the rivals attack, the user can send one of his men at the shooter.

#include "engine/core/Loop.h"
#include "engine/world/Camera.h"
#include "game/core/Chance.h"
#include "game/core/GameSound.h"
#include "game/court_player/ActionSteps.h"
#include "game/court_player/Character_Base.h"
#include "game/court_player/Player.h"
#include "game/match/Huddle.h"
#include "game/match/IngameInfo.h"
#include "game/match/PosetionManager.h"

using enum PlayerActionTypes;

namespace {

/// The man has to do with the ball, or ends the play. If somebody `shoots`, nobody needs a defender who only falls.
bool IsNeeded(const Player& man, bool shoots) {
    return std::ranges::any_of(man.script.actionList, [=](const PlayerAction& one) {
        const bool catches = one.action > ____GET_PASS____ && one.action < ____JUMP____;
        const bool plays = one.action > (shoots ? ____ACTION____ : ____DOWN____);
        return catches || plays || one.action == trying_steal || one.action == Posetion_End;
    });
}

constexpr float rises = 0.7f;  // until the top of a jump
constexpr float atBall = 1;    // so far he reaches forward then

/// Seconds from the beginning of the play until the ball leaves the shooter's hands.
float UntilReleased(const StagePosetion::Shot& shot) {
    constexpr float dunks = 0.75f;  // until the shooter is at the ring, or has tipped the ball in
    constexpr float shoved = 0.7f;  // a man who shoots through others first holds the ball in the air
    const auto& steps = ActionSteps::Of(shot.kind).then;
    const bool isShoved = shot.kind == contact_shoot || shot.kind == up_under;
    const float last = steps.empty() ? dunks : steps.back().first + (isShoved ? shoved : 0);
    return shot.begins + (IsDunk(shot.kind) ? std::max(last, dunks) : last);
}

/// The same for a man who won't shoot: until he is robbed, breaks a rule or has thrown the ball to a rival. He still
/// has it after a fake, and a man who throws the ball in gets it back.
float UntilLost(const std::vector<PlayerAction>& actions) {
    constexpr float letsGo = 0.2f;
    float seconds = 0;
    for (const PlayerAction& one : actions) {
        const bool isFake = one.action == pass_twohands_fake || one.action == pass_twohands_up_fake;
        if (one.action > ____PASS____ && one.action < ____MOVE____ && !isFake) return seconds + letsGo + one.duration;
        if (one.action == hit_02 || one.action == Violation) break;
        seconds += one.duration;
    }
    return seconds;
}

/// As he rises, a man who fades away still goes so far back from the ring before he lets the ball go.
glm::vec3 FadesBy(PlayerActionTypes shot, const glm::vec3& from, const glm::vec3& ring) {
    constexpr float back = 2.6f;
    const bool fades = shot == fadeaway_l || shot == fadeaway_r;
    return fades ? glm::normalize(from - ring) * back : glm::vec3(0);
}

/// Where the play leads the man within so many seconds.
glm::vec3 WrittenPlace(const Posetion::Man& man, float seconds) {
    glm::vec3 place = man.position;
    for (const PlayerAction& action : man.actionList) {
        if (seconds <= 0) break;
        if (action.action > ____MOVE____ && action.action < ____DOWN____ && action.target)
            place = glm::mix(place, action.target->place, std::min(seconds / action.duration, 1.f));
        seconds -= action.duration;
    }
    return place;
}

/// From now on the play has the man where his body is. Returns that place.
glm::vec3 BeginHere(Player& man) {
    const glm::vec3 here = OnFloor(man.character->object().WorldPosition());
    man.object().SetWorldPosition(here);
    man.body.RunFrom(here, 0, {}, 0);
    return here;
}

/// The direction from left to right in the picture. Men who stand along it don't hide each other.
glm::vec3 AcrossPicture() {
    const Camera* camera = Camera::Main();
    return camera ? camera->object().Right() : glm::vec3(1, 0, 0);
}

/// A place so far from the rival, obliquely in front of him as he looks `ahead`: rather on the side from which the man
/// comes, or he would run through him, and on which he hides him less.
glm::vec3 Beside(const glm::vec3& rival, const glm::vec3& ahead, float reach, const glm::vec3& from) {
    constexpr float hides = 1.5f;
    const float left = glm::distance(ahead, rival), turn = glm::mix(1.5f, 0.9f, glm::smoothstep(4.f, 8.f, left));
    const auto place = [&](float side) {
        return rival +
               glm::angleAxis(side * turn, glm::vec3(0, 1, 0)) * (ahead - rival) * (reach / std::max(left, 0.1f));
    };
    const glm::vec3 across = AcrossPicture();
    const auto cost = [&](const glm::vec3& one) {
        return glm::distance(from, one) - hides * std::abs(glm::dot(one - rival, across)) / reach;
    };
    const glm::vec3 one = place(1), other = place(-1);
    return cost(one) < cost(other) ? one : other;
}

}  // namespace

float StagePosetion::UntilShot() const {
    const std::optional<Shot> shot = FirstShot();
    return float(began - Clock::now) + (shot ? UntilReleased(*shot) : UntilLost(Rival().script.actionList));
}

float StagePosetion::UntilAction(const std::vector<PlayerActionTypes>& actions) const {
    const float until = UntilShot() + float(Clock::now - began);
    float last = 0;
    for (const Ref<Player>& man : offense) {
        float begins = 0;
        for (const PlayerAction& one : man->script.actionList) {
            if (begins < until && std::ranges::count(actions, one.action) > 0) last = std::max(last, begins);
            begins += one.duration;
        }
    }
    return std::max(last - float(Clock::now - began), 0.f);
}

bool StagePosetion::IsShooterFree() const {
    constexpr float near = 3.8f;
    const glm::vec3 stands = Rival().character->object().WorldPosition();
    return std::ranges::none_of(defense, [&](const Ref<Player>& man) {
        return glm::distance(man->character->object().WorldPosition(), stands) < near;
    });
}

bool StagePosetion::IsStopperThere() const {
    constexpr float near = 3.5f;
    const Ref<Player>& man = presser ? presser : stopper;
    const auto stands = [](const Player& one) { return OnFloor(one.character->object().WorldPosition()); };
    return man && shotPlayer && glm::distance(stands(*man), stands(*shotPlayer)) < near;
}

float StagePosetion::UntilSettled() const {
    const std::optional<Shot> shot = FirstShot();
    return float(began - Clock::now) + (shot ? shot->begins - settles : UntilLost(Rival().script.actionList));
}

float StagePosetion::HasToRun(const Player& man) const {
    const auto part = size_t(std::ranges::find(offense, &Rival(), &Ref<Player>::Get) - offense.begin());
    const Posetion::Man& rival = manager.curPosetion->teamLeft.at(part);
    float seconds = 0, shoots = UntilLost(rival.actionList);
    for (const PlayerAction& action : rival.actionList) {
        if (IsShot(action.action)) shoots = seconds;
        seconds += action.duration;
    }
    const Posetion::Man& his = manager.curPosetion->teamRight.at(size_t(man.index));
    return glm::distance(WrittenPlace(rival, shoots), WrittenPlace(his, shoots));
}

static float DefenceOf(const Player& man) { return float(man.stat().match[PlayerStat::Rating::Stat_Defense]); }

/// A man stops more shots the better he defends, and a few more from near by, but few once he is tired. Beginners
/// defend worse than they shoot and stars don't, so his defence counts beside that of the rivals' own men. Both sides'
/// tactics count, too.
float StagePosetion::StopChance(const Player& man) const {
    if (guarded) return 1;  // as agreed in the break, all of the user's men wait for this shot
    constexpr float usual = 0.38f, forEachPoint = 0.03f, worst = -0.25f, best = 0.2f, least = 0.25f;
    constexpr float beside = 2, far = 11, comes = 0.02f;
    constexpr float exhausted = -0.5f, fresh = 0.08f, enough = 0.4f;  // so much of his strength still keeps him fresh
    float theirs = 0;
    for (const Ref<Player>& rival : offense) theirs += DefenceOf(*rival) / float(offense.size());
    const float better = std::clamp(forEachPoint * (DefenceOf(man) - theirs), worst, best);
    const float near = glm::mix(comes, -comes, glm::smoothstep(beside, far, HasToRun(man)));
    const float strength = glm::mix(exhausted, fresh, std::min(man.condition.StaminaRatio() / enough, 1.f));
    return Told(std::max(usual + better - ByTactics(Match().other, pointType) + near + strength, least));
}

Player& StagePosetion::Rival() const { return shotPlayer ? *shotPlayer : *offense.front(); }

bool StagePosetion::IsPressDue() const { return !isSkill && !manager.HasFoul(); }

bool StagePosetion::CanPress() const {
    return !presser && !manager.IsPlayerTurn() && manager.MayChange() && IsPressDue();
}

void StagePosetion::Press(Player& man) {
    presser = &man;
    GameSound::Play("sneaker_squeak");
    if (shotPlayer) {  // what his card says decides now, and no duel
        ForgetDraw();
        bSuccessPoint = !kuUtil::RandomResult_0_1(manager.offers.Get(man).odds);
        luck = 0;
    }
    // The news will praise this man, even if a teammate has won his duel, too.
    if (!bSuccessPoint && shotPlayer) man.playInfo->bSuccessDefense = true;
    if (!guarded) man.condition.Spend(Condition::sprint);  // what was agreed in the break costs no strength
    if (seen && !Lies(man) && !IsNeeded(man, bool(shotPlayer))) RunAtShooter(man);
}

glm::vec3 StagePosetion::WillBe(const Player& man, double when) const {
    glm::vec3 place = OnFloor(man.character->object().WorldPosition());
    double begins = man.script.begins;
    for (const PlayerAction& action : man.script.actionList) {
        const double from = std::max(begins, Clock::now), ends = begins + action.duration;
        const bool moves = IsShot(action.action) || (action.action > ____MOVE____ && action.action < ____DOWN____);
        if (from >= when) break;
        if (moves && action.target && ends > from)
            place =
                glm::mix(place, Player::PlaceOf(*action.target), std::min(float((when - from) / (ends - from)), 1.f));
        begins = ends;
    }
    return place;
}

/// Where a man who comes `from` there bothers the rival at that time, so far from him.
glm::vec3 StagePosetion::PlaceBeside(const Player& rival, const std::optional<Shot>& shot, double when, float reach,
                                     const glm::vec3& from) const {
    constexpr float soon = 0.4f, runs = 0.6f;
    const glm::vec3 hoop = OnFloor(GetTargetHoop()->WorldPosition());
    glm::vec3 there = WillBe(rival, when);
    if (shot && IsDunk(shot->kind) && when > began + shot->begins) there = glm::mix(there, hoop, 0.8f);
    const glm::vec3 next = WillBe(rival, when + soon);  // nobody stands in the way of a man who runs
    return WithinLines(
        BeforeGlass(Beside(there, glm::distance(next, there) > runs ? next : hoop, reach, from), atBall));
}

/// The man follows the rival wherever the play leads that one, and flies at him as he shoots. Until then a teammate
/// stands between the rival and the basket, so the man comes from beside him.
void StagePosetion::RunAtShooter(Player& man) {
    constexpr float step = 0.4f, fastest = 9, near = 0.8f, stays = 3, before = 0.9f;
    // Distances from the rival: until he shoots, nobody should run into a pass to him.
    constexpr float closest = 1.7f, waits = 3.2f;
    const std::optional<Shot> shot = LastShot();
    Player& rival = shot ? **std::ranges::find(offense, shot->shooter, &Ref<Player>::Get) : Rival();
    const double jumps = began + (shot ? UntilReleased(*shot) - rises : UntilLost(rival.script.actionList));

    glm::vec3 here = BeginHere(man);
    std::vector<PlayerAction>& way = man.script.actionList;
    way.clear();
    for (double now = Clock::now; now < jumps; now += step) {
        const float seconds = std::min(step, float(jumps - now));
        const float reach = glm::mix(closest, waits, std::clamp(float(jumps - now) - seconds, 0.f, 1.f));
        const glm::vec3 goal = PlaceBeside(rival, shot, now + seconds + rises, reach, here);
        const float far = glm::distance(goal, here), pace = std::min(far / seconds, fastest);
        const PlayerActionTypes runs = pace < 3 ? walk_forward : pace < 6 ? jogging_02 : run_forward;
        if (far > near) here += (goal - here) * (pace * seconds / far);
        way.push_back(far > near ? PlayerAction{runs, seconds, ActionTarget{Place(here)}}
                                 : PlayerAction{stand_low, seconds, {}});
    }
    way.push_back({stand_low, stays, {}});
    man.script.GoOn(true);
    man.body.mate = &rival;  // he comes closer to him than other defenders do
    if (!shot) return;
    const float left = float(jumps - Clock::now);
    rival.script.Surely(std::max(left - before, 0.f),
                        [this, &rival, &man, released = jumps + rises] { LeaveHim(rival, man, released); });
    rival.script.Surely(left, [=, this, &rival, &man] {
        constexpr float stops = 1.2f, beaten = 1.6f, flies = 4.5f;  // how near he gets, and from how far
        const glm::vec3 from = OnFloor(man.object().Position());
        const glm::vec3 ring = OnFloor(GetTargetHoop()->WorldPosition()), stands = OnFloor(rival.object().Position());
        const glm::vec3 leap = PlaceBeside(rival, shot, jumps + rises, bSuccessPoint ? beaten : stops, from) +
                               FadesBy(shot->kind, stands, ring) - from;
        GoUp(man, from + leap * (flies / std::max(glm::length(leap), flies)));
    });
}

void StagePosetion::GoUp(Player& man, const glm::vec3& goal) const {
    constexpr float late = 0.1f, stays = 3;
    man.script.actionList = {{onehand_jump_foward, rises + late, ActionTarget{Place(goal)}}, {stand_low, stays, {}}};
    man.script.GoOn(true);
    man.body.mate = nullptr;  // from now on he watches the ball
    man.script.Surely(rises / 2, [&man] { man.body.arms.Await(rises / 2); });
}

void StagePosetion::LeaveHim(const Player& rival, const Player& presser, double released) const {
    constexpr float room = 3.6f, fast = 5, soonest = 0.4f, stays = 3;
    const glm::vec3 there = WillBe(rival, released);
    for (const Ref<Player>& other : defense) {
        Player& man = *other;
        const bool busy = &man == &presser || Lies(man) || IsNeeded(man, true);
        if (busy || glm::distance(WillBe(man, released), there) > room) continue;
        const glm::vec3 here = BeginHere(man), off = here - there;
        const glm::vec3 goal = WithinLines(there + off * (room / std::max(glm::length(off), 0.1f)));
        man.script.actionList = {
            {walk_back, std::max(glm::distance(goal, here) / fast, soonest), ActionTarget{Place(goal)}},
            {stand_low, stays, {}}};
        man.script.GoOn(true);
    }
}

void StagePosetion::ContestInTime() {
    // Others may have missed before this shooter. A man who only keeps the ball until the horn doesn't shoot at all.
    Shot next{0, {}, shotPlayer.Get(), stand}, last = next;
    for (const PlayerAction& action : shotPlayer->script.actionList) {
        next.kind = action.action;
        if (IsShot(action.action)) last = next;
        next.begins += action.duration;
    }
    if (IsShot(last.kind) && !manager.IsFreeThrow() && !manager.HasFoul())
        shotPlayer->script.Surely(UntilReleased(last) - rises, [this, last] { Contest(last.kind); });
}

void StagePosetion::Contest(PlayerActionTypes shot) {
    constexpr float near = 4.5f, reach = 3.5f, stops = 1.2f, beaten = 1.5f, farthest = 8;
    const double released = Clock::now + rises;
    const glm::vec3 hoop = OnFloor(GetTargetHoop()->WorldPosition());
    const glm::vec3 stands = WillBe(*shotPlayer, released);
    const bool dunk = IsDunk(shot);
    const glm::vec3 there = dunk ? hoop : stands + FadesBy(shot, stands, hoop);
    if (presser || stopped) return;
    const auto away = [&](const Ref<Player>& man) { return glm::distance(WillBe(*man, released), there); };
    const auto goesUp = [&](const Ref<Player>& man) {
        double begins = began;
        for (const PlayerAction& action : man->script.actionList) {
            const bool jumps = action.action > ____JUMP____ && action.action < ____PASS____;
            if (jumps && std::abs(begins - Clock::now) < rises / 2) return away(man) < reach;
            begins += action.duration;
        }
        return false;
    };
    std::vector<Ref<Player>> free = defense;
    std::erase_if(free, [](const Ref<Player>& man) { return Lies(*man) || IsNeeded(*man, true); });
    const bool isContested = std::ranges::any_of(defense, goesUp);
    if (isContested)
        std::erase_if(free, [&](const Ref<Player>& man) { return dunk || !goesUp(man); });
    else if (bSuccessPoint || glm::distance(there, hoop) > near)
        return;
    if (free.empty()) return;
    Player& man = **std::ranges::min_element(free, {}, away);
    glm::vec3 off = OnFloor(man.object().Position()) - there;
    const float left = std::max(bSuccessPoint ? beaten : stops, glm::length(off) - farthest);
    // Whoever comes from the viewer's side of the shooter leaps beside him, or he would hide the shot.
    const glm::vec3 across = AcrossPicture(), nearer(across.z, 0, -across.x);
    const float before = std::max(glm::dot(off, nearer), 0.f);
    off += across * std::copysign(before, glm::dot(off, across)) - nearer * before;
    GoUp(man, BeforeGlass(there + off * (left / std::max(glm::length(off), left)), atBall));
}
