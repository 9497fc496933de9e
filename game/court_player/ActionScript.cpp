/*
 * Turns a man's list of actions into timers on the game clock and, as each comes due, starts its
 * steps and picks its clip. Schedule wipes the last script and queues a timer per action;
 * PlayAction then looks up the action's row in ActionSteps and queues its timed steps. Three
 * queues differ in what drops them: `actions` holds what hasn't begun, `later` what a new shot may
 * drop, and `surely` what lasts until Stop. While the body lags behind the play, the clip waits in
 * `due` until CatchUp triggers it.
 */
#include "game/court_player/ActionScript.h"

#include "engine/core/Log.h"
#include "engine/core/Loop.h"
#include "game/core/Chance.h"
#include "game/court_player/ActionSteps.h"
#include "game/court_player/Ball.h"
#include "game/court_player/CourtPlay.h"
#include "game/court_player/Player.h"
#include "game/court_player/Stance.h"

using enum PlayerActionTypes;

namespace {

constexpr double starts = 0.1;

/// A man who waits for the ball calls for it, or is ready to catch it. A defender whose man hasn't got it need not
/// crouch all the time.
std::string_view WaitingClip(const Player& player, const PlayerAction& action) {
    constexpr float near = 15, helps = 11, worthwhile = 0.8f;
    const CourtPlay& play = CourtPlay::Get();
    // At a free throw nobody gets a random pose: while more throws follow, and for the shooter,
    // the action's own clip is used; otherwise a man keeps a stance that is fine or takes the
    // next.
    if (play.pointType == PointType::FreeThrow) {  // after the last throw there can be a rebound
        if (!play.ThrowsAgain() || &player == play.shotPlayer) return NameOf(action.action);
        return Stance::IsFine(player) ? player.animator->State() : Stance::Next(player);
    }
    const Player* possessor = play.FindBallPlayer();
    if (action.duration < worthwhile || !possessor || possessor == &player) return NameOf(action.action);
    const float away = glm::distance(possessor->object().Position(), player.object().Position());
    if (action.action == stand_low && away > helps && kuUtil::RandomResult_0_1(0.4f)) return "ready";
    if (action.action != stand) return NameOf(action.action);
    if (!play.Attacks(player)) return NameOf(stand_low);
    const bool close = away < near;
    if (kuUtil::RandomResult_0_1(0.4f)) return NameOf(close ? stand_up_arm : stand_swing_arm);
    return close ? "ready" : NameOf(stand);
}

/// The clip for a man who walks to his target after he has turned to the ball.
const char* StepTo(const Player& player, const ActionTarget& target) {
    const glm::vec3 here = player.object().Position(), ball = CourtPlay::Get().ball->object().WorldPosition();
    return Footing::ClipFor(TurnBetween(YawOf(ball - here), YawOf(Player::PlaceOf(target) - here)));
}

/// The man walks, in whatever direction.
bool IsStep(PlayerActionTypes action) {
    return action == walk_forward || action == walk_back || action == walk_side_l || action == walk_side_r;
}

/// A step aside: the man takes it as he stands, without beginning to run.
bool IsShuffle(const Player& player, const PlayerAction& action) {
    constexpr float seconds = 0.4f, far = 0.8f;
    const Clip* now = player.animator->Playing();
    return IsRun(action.action) && action.duration < seconds && action.target && !player.ball && now && now->loop &&
           now->stride == 0 && glm::distance(Player::PlaceOf(*action.target), player.object().Position()) < far;
}

}  // namespace

void ActionScript::InitActions(float over) {
    Schedule();
    player.body.Settle();
    // Schedule sets leftOut and prevAction back, so both are set after it. With an unmirrored
    // first action already in prevAction, PlayAction doesn't start that clip again from its
    // beginning. The list must not be empty when `over` is above 0.
    leftOut = over;
    if (over > 0) prevAction = actionList.front().action;

    Animator& animator = *player.animator;
    animator.Play(std::string(NameOf(prevAction)));
    animator.Skip(over);
    animator.SetEnabled(false);
    surely.After(starts, [this] { player.animator->SetEnabled(true); });
}

void ActionScript::GoOn(bool atOnce) { GoOnIn(atOnce ? 0 : Reaction()); }

void ActionScript::GoOnIn(float seconds) {
    Schedule(seconds);
    player.animator->SetEnabled(true);
}

float ActionScript::Reaction() const {
    constexpr float longest = 0.4f, part = 0.15f,
                    golden = 0.618f;  // seconds, and the part of the time that he has for his way
    const auto brings = [](const PlayerAction& action) { return action.action > ____DRIBBLE____; };
    const auto begin = actionList.begin();
    if (actionList.empty()) return 0;
    if (begin->action > ____SCREEN____ || (begin->action > ____SHOOT____ && begin->action < ____MOVE____)) return 0;
    if (actionList.size() > 1 && brings(begin[1])) return 0;
    // Steps of the golden ratio spread the men over the range: at clock 0, indexes 0, 1 and 2 give
    // 0, 0.618 and 0.236. For a way of 2 s the range is 0.3 s, so they set off after 0, 0.19 and
    // 0.07 s.
    const double own = golden * (player.index + (player.IsUser() ? 5 : 0)) + Clock::now;
    return float(own - std::floor(own)) * std::min(longest, part * begin->duration);
}

void ActionScript::Schedule(float hesitates) {
    Stop();
    player.body.Wait(hesitates);
    player.hands.bBallStolen = false;
    player.shooter.bDontPosetionEnd = false;
    leftOut = 0;
    prevAction = stand;
    shuffles = false;
    due.clear();
    catches.clear();
    curAction.reset();
    player.animator->fireEvents = true;
    player.animator->ResetTriggers();
    double start = starts;
    begins = Clock::now + starts;
    for (const PlayerAction& action : actionList) {
        if (action.action == get_twohands) {  // he knows that the ball is coming to him
            constexpr double foresight = 0.5;
            // A catch 2.1 s away starts the reach at 1.6 s; one at 0.1 s starts it at once, since
            // no timer can lie before now.
            const double ahead = std::min(start, foresight);
            catches.push_back(Clock::now + start + Grasp::early);
            actions.After(start - ahead, [=, this] { player.body.arms.Await(float(ahead) + Grasp::early); });
        }
        // Only the first action is put off; the rest keep their times. With 0.3 s of hesitation
        // and a first action of 2 s, they begin at 0.4 s and 2.1 s. The action is captured by
        // value, so later changes to actionList don't reach the timer.
        actions.After(start + std::exchange(hesitates, 0), [=, this] { PlayAction(action); });
        start += action.duration;
    }
}

void ActionScript::PlayAction(PlayerActionTypes type, float duration, std::optional<ActionTarget> target) {
    PlayAction({type, duration, target});
}

void ActionScript::PlayAction(const PlayerAction& action) {
    player.animator->ResetTriggers();
    PlayerActionTypes type = CourtPlay::Get().side == 1 ? action.action : Mirrored(action.action);
    const ActionSteps& steps = ActionSteps::Of(type);
    // Refused before any step runs, since steps of such rows read the target without asking.
    if (steps.needsTarget && !action.target) {
        Log::Error(NameOf(type), " needs a target");
        return;
    }
    for (const auto& step : steps.atOnce) step(player, action);
    const float over = std::exchange(leftOut, 0);
    // A row with a round repeats until the duration is over: a step at 0.1 in a round of 0.63
    // comes at 0.1, 0.73 and 1.36 in an action of 1.5 s. With 0.5 s left out, the first is dropped
    // and the next comes after 0.23 s. Without a round, steps come even past the duration.
    for (double round = 0;; round += steps.round) {
        for (const auto& [moment, step] : steps.then)
            if (double at = round + moment; at >= over && (steps.round == 0 || at < action.duration))
                surely.After(at - over, [this, &step = step, action] { step(player, action); });
        if (steps.round == 0 || round + steps.round >= action.duration) break;
    }

    // prevAction and curAction stay as they were, so the next action is compared with the one
    // before this.
    if (steps.clip == ActionSteps::passing) return;
    const bool begins = type != prevAction || shuffles;
    shuffles = IsShuffle(player, action);
    if (begins && !shuffles && steps.clip != ActionSteps::none) {
        const bool waits = type == stand || type == stand_low;
        const bool turns = type == walk_back && prevAction == lookball && action.target && CourtPlay::Get().ball;
        const std::string clip(waits                ? WaitingClip(player, action)
                               : turns              ? StepTo(player, *action.target)
                               : steps.clip.empty() ? NameOf(type)
                                                    : steps.clip);
        const bool idles = type > ____IDLE____ && type <= stand_up_arm;
        // A body that is still under way keeps its moving clip, and the wanted one is stored in
        // `due`. For a body that isn't late this holds only for idle actions without the ball.
        const bool runsOn = player.body.IsLate() ? idles || IsStep(type) || type == cross_arm || type == dribble_stand
                                                 : idles && !player.ball && player.body.RunsOn();
        due = runsOn ? clip : "";
        // After an action that only turns him, he may stand like that already.
        if (!runsOn && (!waits || player.animator->State() != clip)) player.animator->SetTrigger(clip);
    }
    prevAction = type;
    curAction = action;
}

void ActionScript::RunOn(const char* clip) {
    constexpr double aStep = 0.4;
    Animator& animator = *player.animator;
    // Only an empty `due` is filled, so a second call doesn't take the running clip for the one to
    // return to. A clip that doesn't loop is replaced by stand.
    if (due.empty()) due = animator.Playing()->loop ? animator.State() : NameOf(stand);
    animator.SetTrigger(clip);
    stepsUntil = Clock::now + aStep;
}

void ActionScript::CatchUp() {
    if (!due.empty() && Clock::now > stepsUntil) player.animator->SetTrigger(std::exchange(due, ""));
}

void ActionScript::WaitAs(const std::string& state) {
    player.animator->ResetTriggers();
    prevAction = stand;
    curAction = {stand, 0, {}};
    due = state;
}

bool ActionScript::CatchesIn(float seconds) const {
    constexpr double slack = 0.15;
    return std::ranges::any_of(catches, [=](double moment) { return std::abs(moment - Clock::now - seconds) < slack; });
}

float ActionScript::UntilCatch() const {
    double next = std::numeric_limits<double>::infinity();
    for (const double moment : catches)
        if (moment > Clock::now) next = std::min(next, moment);
    return float(next - Clock::now);
}

bool ActionScript::OnlyMoves() const {
    constexpr double soon = 1;
    double from = begins;
    for (const PlayerAction& one : actionList) {
        const bool moves =
            one.action < PlayerActionTypes::____DEFENSE____ || IsRun(one.action) || IsDribble(one.action);
        const double until = from + one.duration;
        // With a start at 10, 2 s of running and then a jumper, the answer is true at 10.9, as the
        // jumper at 12 lies beyond 11.9, and false at 11.2.
        if (!moves && until > Clock::now && from < Clock::now + soon) return false;
        from = until;
    }
    return true;
}

void ActionScript::CancelActions() {
    // `surely` is left alone here, since an action already begun has its timed steps there.
    ClearPrevSeq();
    actions.Clear();
    Tween::KillOf(&player.object());
    player.moves.Land();
}

void ActionScript::ClearPrevSeq() {
    later.Clear();
    for (Tween& sequence : prevSeqList) sequence.Kill();
    prevSeqList.clear();
}

void ActionScript::Stop() {
    CancelActions();
    surely.Clear();
    player.body.downcast = false;
    player.body.mate = nullptr;
    player.hands.DetachBall(false);
}
