// What the user's taps do: a man plays his skill, shoots in place of another one, or runs at the rivals' shooter.

#include "engine/core/Loop.h"
#include "game/court_player/Player.h"
#include "game/match/Huddle.h"
#include "game/match/IngameInfo.h"
#include "game/match/PosetionManager.h"

bool PosetionManager::MayChange() const {
    const bool attacks = bPlaying && IngameInfo::posetion > 0;  // before the first possession, the ball is brought in
    return attacks && !IsFreeThrow() && !bClutchTime && stagePosetion.CanChange();
}

bool PosetionManager::IsTooLate() const { return IngameInfo::IsLast() && IsPlayerTurn() && !MayChange(); }

void PosetionManager::PlayCalled() {
    PlayInfo& me = Match().me;
    if (!IsPlayerTurn() || me.skillPlayers.empty()) return;
    const bool last = IngameInfo::IsLast();  // no other attack follows in which the called man could shoot
    if (last && stagePosetion.IsShooting())
        return stagePosetion.MakeSure();  // the ball came too late to the called man
    if (last ? !bPlaying || IsFreeThrow() : !MayChange()) {
        const Ref<Player>& called = me.skillPlayers.front();
        if (called != stagePosetion.shotPlayer) return;
        // This shot becomes that of his skill when it brings what his card promises. Else his skill comes next, but
        // this shot falls, too: nobody should see a man miss who has just been called.
        const bool isOpen = !last && !IsFoul() && stagePosetion.outcome == CourtPlay::Outcome::Open;
        const bool isSame = isOpen && stagePosetion.Worth() == called->condition.SkillPoint();
        return isSame ? stagePosetion.BeSkill() : stagePosetion.MakeSure();
    }
    if (AwaitsBall(&PosetionManager::PlayCalled)) return;
    stagePosetion.TakeBack();
    static_cast<PosetionPlans&>(me) = choice.plans;
    freeThrowCount = 0;
    const Posetion& play = choice.GetPosetion();
    stagePosetion.RunOn();
    Show(play);
    Announce();
}

bool PosetionManager::AwaitsBall(void (PosetionManager::*step)()) {
    awaitsBall = !stagePosetion.Holder();
    if (awaitsBall) next = After(0.1f, Step(step));
    return awaitsBall;
}

bool PosetionManager::CanAsk() const {
    const bool mayAsk = !changed && IsPlayerTurn() && MayChange();
    return mayAsk && TapNow().does == TapDoes::Shoot;
}

void PosetionManager::Ask(Player& man) {
    offers.OnTapped(man);
    Huddle::Ask(man);
    PlayAsked();
}

void PosetionManager::PlayAsked() {
    Ref<Player>& awaited = Match().me.awaited;
    if (!awaited) return;
    const bool isHis = stagePosetion.shotPlayer == awaited && choice.Suits(offers.ShotOf(*awaited), *curPosetion);
    if (!CanAsk()) {  // somebody has been called, or it is too late: unless he shoots anyway, the next attack is his
        // A basket with a foul always falls, so nothing may be drawn for it anew.
        const bool isSure = HasFoul() && !IsFoul();
        const bool isOpen = bPlaying && stagePosetion.outcome == CourtPlay::Outcome::Open && !isSure;
        if (IsPlayerTurn() && isOpen && isHis) stagePosetion.Ask(*std::exchange(awaited, nullptr));
        return;
    }
    if (isHis) {  // the play stays as it is
        changed = true;
        return stagePosetion.Ask(*std::exchange(awaited, nullptr));
    }
    if (AwaitsBall(&PosetionManager::PlayAsked)) return;
    changed = true;
    stagePosetion.TakeBack();
    const Posetion& suits = choice.WithShot(*curPosetion);
    const bool other = &suits != curPosetion;
    stagePosetion.RunOn();
    Show(other ? choice.Fresh(suits) : suits);
    if (other) Announce();
}

/// The man who stops the shot that the user's men wait for: the freshest, but rather one whose card doesn't offer a
/// skill.
static const Ref<Player>& Guardian() {
    const auto rank = [](const Ref<Player>& man) {
        return std::pair(man->condition.SkillRatio() < 1, man->condition.StaminaRatio());
    };
    return *std::ranges::max_element(Match().me.players, {}, rank);
}

Tap PosetionManager::TapNow() const {
    using enum TapDoes;
    const PlayInfo& me = Match().me;
    if (bClutchTime) return {};
    if (asksWho) return {Shoot, me.awaited};
    if (IngameInfo::posetion == 0) {  // the side that attacks first brings the ball in, unless there is a jump ball
        const bool mine = !IsPlayerTurn() && IngameInfo::quater > 1 && me.skillPlayers.empty();
        return mine ? Tap{Shoot, me.leadsOff ? nullptr : me.awaited} : Tap();
    }
    if (!bPlaying || IsFreeThrow() || stagePosetion.IsSkill()) return {};
    if (!IsPlayerTurn()) {
        const Ref<Player>& man = stagePosetion.presser;
        if (!man && stagePosetion.guarded && MayChange()) return {Defend, Guardian()};
        return {man || stagePosetion.CanPress() ? Defend : Nothing, man};
    }
    if (!me.skillPlayers.empty() || HoldsBall()) return {};
    const Ref<Player> man = me.leadsOff ? nullptr : me.awaited ? me.awaited : stagePosetion.asked;
    const bool isFree = MayChange() && !curPosetion->judge;
    return {man || isFree ? Shoot : Nothing, man};
}

void PosetionManager::Send(Player& man) {
    if (stagePosetion.CanPress()) stagePosetion.Press(man);
}

/// Until the shot is near, that man runs back with the others.
void PosetionManager::GuardInTime() {
    constexpr float ahead = 3, soonest = 0.1f;
    if (const std::optional<StagePosetion::Shot> shot = stagePosetion.FirstShot())
        After(std::max(shot->begins - ahead, soonest), Step(&PosetionManager::Guard));
}

void PosetionManager::Guard() {
    if (!stagePosetion.guarded || stagePosetion.presser || !MayChange()) return;
    stagePosetion.Press(*Guardian());
}
