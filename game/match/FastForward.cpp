// Possessions that nobody sees: most of a quarter in the arena and in the street, and clutch time, which winds a match
// forward to its last possessions.

#include "engine/core/Loop.h"
#include "game/core/GameProperty.h"
#include "game/court_player/MatchView.h"
#include "game/court_player/Player.h"
#include "game/match/IngameInfo.h"
#include "game/match/IngameSave.h"
#include "game/match/PosetionManager.h"

namespace {

// Seconds of real time
constexpr float breath = 0.01f;    // lets a frame be drawn
constexpr float patience = 3;      // until the user is told that the network is slow
constexpr float longestWait = 15;  // until the match goes on without an answer

/// A skill usually ends with the shot of its play, but this play wasn't shown.
void EndSkills() {
    for (PlayInfo* side : {&Match().me, &Match().other})
        if (const Ref<Player> man = std::exchange(side->skillPlayer, nullptr)) man->condition.SkillFxDone();
}

/// Brings all cards up to date, with the flames of the men whose skill waits for its play.
void ShowPlayers() {
    for (const Ref<Player>& man : Match().me.skillPlayers) man->condition.SkillFxOn();
    MatchView::Get().SetPlayers();
}

}  // namespace

void PosetionManager::SimulateMatch() {
    MakePosetionCount();
    stagePosetion.Init();
    BeginMatch();
    for (;;) {
        while (IngameInfo::posetion < IngameInfo::totalPosetion) SimulatePosetion();
        if (Match().IsDecided()) return;
        Rest();
        BeginQuater(IngameInfo::quater + 1);
    }
}

void PosetionManager::StopAll() {
    for (const PlayInfo* side : {&Match().me, &Match().other})
        for (const Ref<Player>& player : side->players) player->script.Stop();
}

void PosetionManager::SimulatePosetion() {
    IngameInfo& match = Match();
    IngameInfo::posetion++;
    match.OnNextPosetion();
    ChangeMen();
    dir = -dir;
    curPosetion = &choice.GetPosetion();
    if (IsPlayerTurn() && curPosetion->freeThrowCount < 2) {
        MatchView::Get().TapUnseen();
        if (match.me.awaited) curPosetion = &choice.WithShot(*curPosetion);
    }
    SimulateShot();
    EndSkills();
    SimulateFreeThrows();
    MatchView::Get().UpdatePosetion();
}

void PosetionManager::SimulateFreeThrows() {
    while (freeThrowCount > 0) {
        curPosetion = &choice.NextFreeThrow();
        SimulateShot();
    }
}

void PosetionManager::SimulateShot() {
    stagePosetion.InitWithPosetion(*curPosetion, true);
    if (!IsPlayerTurn() && !IsFreeThrow() && stagePosetion.IsPressDue()) MatchView::Get().TapUnseen();
    if (!stagePosetion.shotPlayer) return stagePosetion.SimulateStop();
    Player& shooter = *stagePosetion.shotPlayer;
    if (!stagePosetion.bSuccessPoint) return stagePosetion.SimulateFailPoint(shooter);
    stagePosetion.SimulateSuccessPoint(shooter);
    if (shooter.IsUser()) goals++;
}

// ---- Arena and street

void PosetionManager::SkipPosetion() {
    constexpr int lastShown = 6, lastShownInOvertime = 4;
    IngameInfo& match = Match();
    EndPlay();
    StopAll();
    const int me = match.me.point, other = match.other.point;
    const bool jumps = std::exchange(bClutchTime, true);  // nobody sees these either
    // The play that was about to begin is left out, but a skill that has been called still scores.
    if ((IsPlayerTurn() ? match.me : match.other).skillPlayer) SimulateShot();
    EndSkills();
    SimulateFreeThrows();
    const int left = IngameInfo::totalPosetion - IngameInfo::posetion;
    const bool overtime = IngameInfo::quater > IngameInfo::MaxQuater();
    const int skipped =
        std::clamp(overtime ? left - lastShownInOvertime : Match().PlannedIn(IngameInfo::quater) - lastShown, 0,
                   std::max(left - 1, 0));  // a test's quarter may have few
    for (int n = 0; n < skipped; n++) SimulatePosetion();
    bClutchTime = jumps;
    ShowPlayers();
    MatchView::Get().ShowSkipped(skipped, match.me.point - me, match.other.point - other);
    IngameSave::Save();  // what was skipped isn't drawn again
    ToNextPosetion();    // at once, or one frame would show the play that has been stopped
}

// ---- Clutch time

Routine PosetionManager::StartJumpToFinalQuater() {
    const int shown = GameInfo::gameType == GameType::Pickup ? 6 : 12;
    const auto planned = [] {
        int sum = 0;
        for (int quater = 1; quater <= GameProperty::maxQuater; quater++) sum += Match().PlannedIn(quater);
        return sum;
    };
    MatchView::Get().DoneWaitForPosetionsEnd();
    StopAll();
    goals = 0;
    SimulateFreeThrows();
    PlayInfo& me = Match().me;
    const bool autoSkill = std::exchange(me.bAutoSkill, true);  // as if the user had called his men himself
    const int total = std::max(planned() - shown, 1);
    for (;;) {
        const bool last = IngameInfo::quater >= IngameInfo::MaxQuater();
        for (const int end = IngameInfo::totalPosetion - (last ? shown : 0); IngameInfo::posetion < end;) {
            MatchView::Get().UpdateProgress(float(total + shown - planned()) / float(total) * 0.9f + 0.1f);
            SimulatePosetion();
            co_await RealSeconds(breath);
        }
        if (last) break;
        if (!IngameInfo::ShowsOnlyEnds()) Rest();  // as in a break that is seen
        BeginQuater(IngameInfo::quater + 1);
    }
    me.SetCharges(me.Charges());  // the user begins with somebody to call
    me.bAutoSkill = autoSkill;
    bClutchTime = false;
    ShowPlayers();

    // The match goes on without the income when the answer is lost.
    const auto income = std::make_shared<std::optional<int>>();
    Tween badNetwork = AfterReal(patience, [] { MatchView::Get().ShowBadwifi(); });
    MatchView::Get().GainClutchIncome(goals, [income](int dollars) { *income = dollars; });
    for (float waited = 0; !*income && waited < longestWait; waited += Clock::realDelta) co_await NextFrame();
    badNetwork.Kill();
    IngameSave::Save();  // the jump has been paid for and can't be made again
    MatchView::Get().EndClutchTime(income->value_or(0), Step(&PosetionManager::ToNextPosetion));
}
