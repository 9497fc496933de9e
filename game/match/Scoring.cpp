// What a shot means for the score, the box scores and the possession.
#include "game/core/Chance.h"
#include "game/court_player/MatchView.h"
#include "game/court_player/Player.h"
#include "game/match/Huddle.h"
#include "game/match/IngameInfo.h"
#include "game/match/PosetionManager.h"
#include "game/records/MatchTables.h"

int StagePosetion::Worth() const { return manager.IsFreeThrow() ? 1 : point; }

// ---------------------------------------------------------------- Played

void StagePosetion::OnSuccessPoint(Player& shooter, float hangs) {
    if (manager.IsPosetionEnded()) return;
    int point = Worth();
    AddPoints(shooter, point, true);
    UpdateRecordOnSuccessPoint(shooter, point);
    UpdateSuccessIncome(shooter, point);
    manager.PlaySubPlayerAni(SubPlayerActionTypes::Goal, manager.dir);
    manager.PlayDirectorAni(SubPlayerActionTypes::Goal, manager.dir);
    if (manager.decides && !manager.HasFoul() && Match().Lead() >= 0) {
        Mob(shooter, hangs);
    } else if (!manager.IsFreeThrow()) {
        if (!manager.HasFoul()) MoveAll();
        TakeFromNet(hangs);
        Celebrate(shooter, hangs);
    } else if (!ThrowsAgain()) {
        TakeFromNet(0);
    }
    MatchView::Get().ShowNotice(shooter, MatchView::Scored, point);
    AddThrowAfterFoul();
    manager.OnPosetionEnd(hangs + 1);
}

void StagePosetion::OnFailPoint(Player& shooter) {
    if (manager.IsPosetionEnded()) return;
    constexpr float read = 0.9f;                               // the news of the foul, and how they lie there
    if (manager.IsFoul()) return manager.OnPosetionEnd(read);  // nobody counts a fouled shot as a miss
    duelWon = presser && Huddle::IsHot(Rival());
    if (duelWon) Huddle::Hold(shooter);
    UpdateRecordOnFailPoint(shooter);
    if (shooter.shooter.bDontPosetionEnd) return;
    manager.PlaySubPlayerAni(SubPlayerActionTypes::Miss, manager.dir);
    manager.PlayDirectorAni(SubPlayerActionTypes::Miss, manager.dir);
    if (!manager.IsFreeThrow()) MoveAll();
    CreditStop(shooter);
    manager.OnPosetionEnd(SecondsAfterMiss());
    MatchView::Get().UpdateCard(shooter);  // the shooter may have been hot
    MatchView::Get().ShowNotice(shooter, MatchView::Missed, 0);
}

// ---------------------------------------------------------------- In figures only

void StagePosetion::SimulateSuccessPoint(Player& shooter) {
    AddPoints(shooter, Worth(), false);
    UpdateRecordOnSuccessPoint(shooter, Worth());
    AddThrowAfterFoul();
}

void StagePosetion::SimulateFailPoint(Player& shooter) {
    if (bSuccessPoint) luck -= float(Worth());  // the shot was drawn as a basket
    UpdateRecordOnFailPoint(shooter);
    CreditStop(shooter);
    TellSetPlay(shooter, false);
}

void StagePosetion::SimulateStop() {
    if (presser) RewardTap(*presser);
    const auto isViolation = [](const Posetion::Man& man) {
        return std::ranges::count(man.actionList, PlayerActionTypes::Violation, &PlayerAction::action) > 0;
    };
    if (std::ranges::none_of(manager.curPosetion->teamLeft, isViolation)) RandomPick(defense)->instantRecord().DEF++;
}

// ---------------------------------------------------------------- The books

void StagePosetion::AddPoints(Player& shooter, int point, bool shown) {
    PlayInfo& team = *shooter.playInfo;
    team.point += point;
    team.luck += std::exchange(luck, 0.f);
    CountRun(point);
    size_t quater = size_t(IngameInfo::quater) - 1;
    if (quater < team.pointPerQuater.size()) team.pointPerQuater[quater] += point;
    shooter.playerPoint += point;
    if (isSkill) team.calledPoints += point;
    if (asked == &shooter && !isSkill) RewardTap(shooter);
    const bool picked = IsPicked(shooter);
    if (int* credit = picked ? nullptr : CreditFor(shooter)) *credit += point;
    Match().NoteLead(shooter, point, picked);
    TellSetPlay(shooter, true);  // the set play may have been settled as a miss, before the shooter was called
    MatchView::Get().UpdatePoint(shown, shooter.IsUser());
    MatchView::Get().UpdateCard(shooter);
}

/// A long run of either side brings the hall to its feet, and in the middle of a match one of the user's men gets
/// ready: to make more of it, or to end it.
void StagePosetion::CountRun(int point) {
    const int more = manager.IsPlayerTurn() ? point : -point;
    const bool told = IsLongRun() && (run > 0) == (more > 0);
    run = (run > 0) == (more > 0) ? run + more : more;
    const bool middle = IngameInfo::quater > 1 && IngameInfo::quater < IngameInfo::MaxQuater();
    PlayInfo& me = Match().me;
    const bool rewards = middle && !manager.bClutchTime && !IngameInfo::IsFirst();
    if (IsLongRun() && !told && rewards) me.SetCharges(me.Charges());
}

void StagePosetion::TellSetPlay(const Player& shooter, bool scored) const {
    if (const auto setPlay = SetPlay(); setPlay && shooter.IsUser()) setPlay->bSuccess = scored;
}

/// The basket is owed to the same thing that the news name: first to what the user has tapped at that moment, then to
/// what he has prepared. A call by auto skill is neither.
bool StagePosetion::IsPicked(const Player& shooter) const {
    const PlayInfo& team = *shooter.playInfo;
    const bool leads = team.leader == &shooter && !team.isAdvised && !isSetPlay && !team.bSuccessTactics;
    return isSkill ? !shooter.condition.bAutoCalled : asked == &shooter || leads;
}

int* StagePosetion::CreditFor(const Player& shooter) const {
    PlayInfo& team = *shooter.playInfo;
    return isSkill                   ? nullptr
           : isSetPlay               ? &team.setPlayPoints
           : team.bSuccessTactics    ? &team.tacticsPoints
           : firstOption == &shooter ? &team.optionPoints
                                     : nullptr;
}

/// A tap decides a shot without a duel. So a miss is the stop of the man whom the user has sent at the shooter, or of
/// the rival who guards the user's man. Unless a man was sent, the tactics of the defence get what the shot was worth.
void StagePosetion::CreditStop(const Player& shooter) const {
    PlayInfo& defending = shooter.IsUser() ? Match().other : Match().me;
    Player* by = presser ? presser.Get() : asked == &shooter ? GetDefender(shooter.index + 1) : nullptr;
    if (by && !stopped && !manager.IsFreeThrow()) by->instantRecord().DEF++;
    if (presser && !stopped) RewardTap(*presser);
    if (!guarded && !presser && defending.bSuccessTactics) defending.tacticsPoints += point;
}

void StagePosetion::RewardTap(Player& man) const {
    constexpr float step = 0.2f, almost = 0.9f;  // of the bar
    if (!IngameInfo::IsFirst() || manager.IsFreeThrow()) return;
    const float before = man.condition.SkillRatio();
    const float after = std::min(before + step, Match().me.MayGetReady() ? 1 : almost);
    if (after > before) man.condition.ChargeSkill(after);
    MatchView::Get().UpdateCard(man);
}

/// A basket with a foul earns one more throw; a throw never does.
void StagePosetion::AddThrowAfterFoul() {
    if (manager.HasFoul()) manager.freeThrowCount++;
}

void StagePosetion::UpdateRecordOnSuccessPoint(Player& shooter, int point) {
    PlayerInstantRecord& record = shooter.instantRecord();
    record.PTS += point;
    if (manager.IsFreeThrow()) {
        record.FTA++;
        record.FTM++;
        return;
    }
    Huddle::Count(shooter, isSkill, point, true);
    record.hasMissed = false;
    record.FGA++;
    record.FGM++;
    if (point == 3) {
        record.TPA++;
        record.TPM++;
    }
    if (assistPlayer) assistPlayer->instantRecord().AST++;
    if (rebound != PlayerNum::None && reboundPlayer) reboundPlayer->instantRecord().REB++;
}

void StagePosetion::UpdateRecordOnFailPoint(Player& shooter) {
    shooter.playInfo->luck += std::exchange(luck, 0.f);
    PlayerInstantRecord& record = shooter.instantRecord();
    if (manager.IsFreeThrow()) {
        record.FTA++;
    } else {
        Huddle::Count(shooter, isSkill, point, false);
        record.hasMissed = true;
        record.FGA++;
        if (point == 3) record.TPA++;
    }
    if (rebound == PlayerNum::None) return;
    bool attacks = shooter.IsOffense();
    if (attacks && reboundPlayer) {
        reboundPlayer->instantRecord().REB++;
    } else if (attacks || rebound == PlayerNum::_All) {
        for (const auto& row : ReboundTable::list)
            if (Player* defender = GetDefender(row->PLAYER))
                defender->instantRecord().REB += attacks ? kuUtil::Random(row->POINT_O_REB_MIN, row->POINT_O_REB_MAX)
                                                         : kuUtil::Random(row->POINT_D_REB_MIN, row->POINT_D_REB_MAX);
    }
}

void StagePosetion::UpdateSuccessIncome(Player& shooter, int point) {
    if (manager.bClutchTime) return;
    manager.SpeechGoal();
    if (!manager.IsPlayerTurn()) return MatchView::Get().OnGoal(shooter, point, 0);

    uint64_t income = 0;
    for (const Ref<Player>& man : shooter.playInfo->GetPlayers()) income += uint64_t(man->data->Income());
    MatchView::Get().OnGoal(shooter, point, income);
    for (const Ref<Player>& man : shooter.playInfo->players) man->condition.Glow();
    manager.SendIncome(1);
}
