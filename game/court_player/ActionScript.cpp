#include "game/court_player/ActionScript.h"

#include "engine/core/Log.h"
#include "game/core/Chance.h"
#include "game/court_player/ActionSteps.h"
#include "game/court_player/Player.h"
#include "game/match/PosetionManager.h"

using enum PlayerActionTypes;

namespace {

/// Who waits for the ball calls for it, or is ready to catch it.
std::string_view WaitingClip(const Player& player, const PlayerAction& action) {
    constexpr float near = 15, worthwhile = 0.8f;
    const PosetionManager& match = Manager();
    if (match.IsFreeThrow()) return NameOf(match.freeThrowCount > 0 ? stand : action.action);  // the last can rebound
    const Player* possessor = match.FindBallPlayer();
    if (action.action != stand || action.duration < worthwhile || !possessor || possessor == &player ||
        !match.stagePosetion.Attacks(player))
        return NameOf(action.action);
    const bool close = glm::distance(possessor->object().Position(), player.object().Position()) < near;
    if (kuUtil::RandomResult_0_1(0.3f)) return NameOf(close ? stand_up_arm : stand_swing_arm);
    return close ? "ready" : NameOf(stand);
}

}  // namespace

void ActionScript::InitActions(bool goesOn) {
    Stop();
    player.hands.bBallStolen = false;
    player.shooter.bDontPosetionEnd = false;
    if (!goesOn) player.moves.Settle();
    prevAction = stand;
    curAction.reset();

    Animator& animator = *player.animator;
    animator.fireEvents = true;
    animator.ResetTriggers();
    double start = 0.1;
    if (goesOn) {
        if (animator.State() != "stand") animator.SetTrigger("stand");
    } else {
        animator.Play("stand");
        animator.SetEnabled(false);
        surely.After(start, [this] { player.animator->SetEnabled(true); });
    }
    for (const PlayerAction& action : actionList) {
        actions.After(start, [=, this] { PlayAction(action); });
        start += action.duration;
    }
}

void ActionScript::PlayAction(PlayerActionTypes type, float duration, std::optional<ActionTarget> target) {
    PlayAction({type, duration, target});
}

void ActionScript::PlayAction(const PlayerAction& action) {
    player.animator->ResetTriggers();
    PlayerActionTypes type = Manager().stagePosetion.side == 1 ? action.action : Mirrored(action.action);
    const ActionSteps& steps = ActionSteps::Of(type);
    if (steps.needsTarget && !action.target) {
        Log::Error(NameOf(type), " needs a target");
        return;
    }
    for (const auto& step : steps.atOnce) step(player, action);
    for (double round = 0;; round += steps.round) {
        for (const auto& [moment, step] : steps.then)
            if (double at = round + moment; steps.round == 0 || at < action.duration)
                surely.After(at, [this, &step = step, action] { step(player, action); });
        if (steps.round == 0 || round + steps.round >= action.duration) break;
    }

    if (steps.clip == ActionSteps::passing) return;
    if (type != prevAction && steps.clip != ActionSteps::none) {
        const bool waits = type == stand || type == stand_low;
        const std::string clip(waits ? WaitingClip(player, action) : steps.clip.empty() ? NameOf(type) : steps.clip);
        // After a mere look he may stand like that already.
        if (!waits || player.animator->State() != clip) player.animator->SetTrigger(clip);
    }
    prevAction = type;
    curAction = action;
}

void ActionScript::CancelActions() {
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
    player.hands.DetachBall(false);
}
