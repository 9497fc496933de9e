#include "game/court_player/ActionScript.h"

#include "engine/core/Log.h"
#include "engine/core/Loop.h"
#include "game/court_player/ActionSteps.h"
#include "game/court_player/Player.h"
#include "game/match/PosetionManager.h"

using enum PlayerActionTypes;

void ActionScript::InitActions() {
    Stop();
    player.hands.bBallStolen = false;
    player.shooter.bDontPosetionEnd = false;
    player.moves.Settle();
    prevAction = stand;
    curAction.reset();

    Animator& animator = *player.animator;
    animator.fireEvents = true;
    animator.ResetTriggers();
    animator.Play("stand");
    animator.SetEnabled(false);
    double start = 0.1;
    surely.After(start, [this] { player.animator->SetEnabled(true); });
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
    PlayerActionTypes type = Find<PosetionManager>()->dir == 1 ? action.action : Mirrored(action.action);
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
    if (type != prevAction && steps.clip != ActionSteps::none)
        player.animator->SetTrigger(std::string(steps.clip.empty() ? NameOf(type) : steps.clip));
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
