/// What a shot means for the score, the box scores and the possession.
#include "game/core/Chance.h"
#include "game/court_player/Player.h"
#include "game/match/IngameInfo.h"
#include "game/match/MatchView.h"
#include "game/match/PosetionManager.h"
#include "game/records/MatchTables.h"

namespace {

/// A free throw counts 1, whatever its play says.
int Worth() { return Manager().IsFreeThrow() ? 1 : Manager().stagePosetion.point; }

}  // namespace

// ---------------------------------------------------------------- Played

void Shooter::OnSuccessPoint() {
    // A result that arrives after the possession has ended is dropped, so one possession can't be
    // scored twice.
    if (Manager().IsPosetionEnded()) return;
    StagePosetion& stage = Manager().stagePosetion;
    int point = Worth();
    AddPoints(point, true);
    UpdateRecordOnSuccessPoint(point);
    UpdateSuccessIncome(point);
    Manager().PlaySubPlayerAni(SubPlayerActionTypes::Goal, Manager().dir);
    Manager().PlayDirectorAni(SubPlayerActionTypes::Goal, Manager().dir);
    // Nobody moves on after a free throw or while throws are still to come. The count is read here
    // before AddThrowAfterFoul may raise it, so the extra throw for this basket plays no part in
    // the choice.
    if (!Manager().IsFreeThrow() && Manager().freeThrowCount <= 0) stage.MoveAll();
    if (!Manager().IsFreeThrow()) stage.Celebrate(player);
    MatchView::Get().ShowNotice(player, 1, point);
    AddThrowAfterFoul();
    constexpr float throwSeen = 1, scorerSeen = 1.6f;  // then the camera swings to the other basket
    Manager().OnPosetionEnd(Manager().IsFreeThrow() ? throwSeen : scorerSeen);
}

void Shooter::OnFailPoint() {
    if (Manager().IsPosetionEnded()) return;
    UpdateRecordOnFailPoint();
    // The attempt is already in the records by now. The possession stays open and no miss is
    // shown, so that a later shot of the same play can still end it.
    if (bDontPosetionEnd) return;
    Manager().PlaySubPlayerAni(SubPlayerActionTypes::Miss, Manager().dir);
    Manager().PlayDirectorAni(SubPlayerActionTypes::Miss, Manager().dir);
    if (!Manager().IsFreeThrow()) Manager().stagePosetion.MoveAll();
    Manager().OnPosetionEnd(Manager().stagePosetion.SecondsAfterMiss());
    MatchView::Get().ShowNotice(player, 2, 0);
}

// ---------------------------------------------------------------- In figures only

void Shooter::SimulateSuccessPoint() {
    // Keeps the same books as OnSuccessPoint, but without animations, notices or income, and
    // without ending the possession.
    AddPoints(Worth(), false);
    UpdateRecordOnSuccessPoint(Worth());
    AddThrowAfterFoul();
}

void Shooter::SimulateFailPoint() { UpdateRecordOnFailPoint(); }

// ---------------------------------------------------------------- The books

void Shooter::AddPoints(int point, bool shown) {
    PlayInfo& team = *player.playInfo;
    team.point += point;
    // Quarters count from 1, so the first goes to index 0. A quarter of 0 wraps to a huge index
    // and fails the check below; such points, like those of a quarter beyond the list, count in
    // the total only.
    size_t quater = size_t(IngameInfo::quater) - 1;
    if (quater < team.pointPerQuater.size()) team.pointPerQuater[quater] += point;
    player.playerPoint += point;
    MatchView::Get().UpdatePoint(shown, player.IsUser());
    MatchView::Get().UpdateCard(player);
}

/// A basket with a foul earns one more throw; a throw never does.
void Shooter::AddThrowAfterFoul() {
    // The possession's own count is only read; the manager's count is the one that grows.
    if (!Manager().IsFreeThrow() && Manager().curPosetion->freeThrowCount == 1) Manager().freeThrowCount++;
}

void Shooter::UpdateRecordOnSuccessPoint(int point) {
    PlayerInstantRecord& record = player.instantRecord();
    record.PTS += point;
    if (Manager().IsFreeThrow()) {
        record.FTA++;
        record.FTM++;
        // A free throw is no field goal, and it brings neither an assist nor a rebound.
        return;
    }
    record.FGA++;
    record.FGM++;
    // A three counts in both pairs: it adds 3 to PTS and 1 each to FGA, FGM, TPA and TPM.
    if (point == 3) {
        record.TPA++;
        record.TPM++;
    }
    StagePosetion& stage = Manager().stagePosetion;
    if (stage.assistPlayer) stage.assistPlayer->instantRecord().AST++;
    if (stage.rebound != PlayerNum::None && stage.reboundPlayer) stage.reboundPlayer->instantRecord().REB++;
}

void Shooter::UpdateRecordOnFailPoint() {
    PlayerInstantRecord& record = player.instantRecord();
    StagePosetion& stage = Manager().stagePosetion;
    if (Manager().IsFreeThrow()) {
        record.FTA++;
    } else {
        record.FGA++;
        if (stage.point == 3) record.TPA++;
    }
    if (stage.rebound == PlayerNum::None) return;
    bool attacks = player.IsOffense();
    // An attacker's miss credits the one rebounder that the play names. Without one, the defenders
    // share out random amounts by the table's O columns. When the shooter isn't on offense, only
    // _All gives rebounds, by the D columns.
    if (attacks && stage.reboundPlayer) {
        stage.reboundPlayer->instantRecord().REB++;
    } else if (attacks || stage.rebound == PlayerNum::_All) {
        for (const auto& row : ReboundTable::list)
            if (Player* defender = stage.GetDefender(row->PLAYER))
                defender->instantRecord().REB += attacks ? kuUtil::Random(row->POINT_O_REB_MIN, row->POINT_O_REB_MAX)
                                                         : kuUtil::Random(row->POINT_D_REB_MIN, row->POINT_D_REB_MAX);
    }
}

void Shooter::UpdateSuccessIncome(int point) {
    // In clutch time the whole step is left out, the call to OnGoal included.
    if (Manager().bClutchTime) return;
    Manager().SpeechGoal();
    // A basket outside the player's turn is still shown, but with an income of 0, and nothing is
    // sent.
    if (!Manager().IsPlayerTurn()) return MatchView::Get().OnGoal(player, point, 0);

    uint64_t income = 0;
    for (const Ref<Player>& man : player.playInfo->GetPlayers()) income += uint64_t(man->data->Income());
    MatchView::Get().OnGoal(player, point, income);
    for (const Ref<Player>& man : player.playInfo->players) man->condition.Glow();
    Manager().SendIncome(1);
}
