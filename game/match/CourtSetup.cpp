// Which court and camera a match gets, and how everything beside the game answers it: rings, nets, benches, coaches and
// the hall.

#include "engine/core/Loop.h"
#include "engine/core/Tween.h"
#include "engine/world/Camera.h"
#include "game/core/Chance.h"
#include "game/core/GameInfo.h"
#include "game/core/GameSound.h"
#include "game/court_player/Ball.h"
#include "game/court_player/Player.h"
#include "game/match/Court.h"
#include "game/match/IngameInfo.h"
#include "game/match/PosetionManager.h"
#include "game/records/PickupGame.h"

// ---- Before a match

void PosetionManager::InitCamera() {
    // Shape is height by width, tested from the tallest down: a 1080 by 2400 screen gives 2.22 and
    // gets cameraType_X, 1080 by 1920 gives 1.78 and falls through to cameraType_6S. The order
    // matters, since a screen of 2.4 or more passes the second test too.
    const glm::vec2 screen = Camera::Screen();
    const float shape = screen.y / screen.x;
    const Ref<Object>& fits = shape >= 2.4f ? cameraType_Fold : shape >= 2.16f ? cameraType_X : cameraType_6S;
    for (const Ref<Object>& camera : {cameraType_6S, cameraType_X, cameraType_Fold})
        if (camera) camera->SetActive(camera == fits);
    stagePosetion.posetionCamera = fits;
}

void PosetionManager::InitCourt() {
    // Without a game type both courts stay as the scene has them, and `court` isn't touched.
    if (GameInfo::gameType == GameType::NA) return;
    // Both go off first, so that a court left on in the scene can't stand beside the chosen one.
    for (const Ref<Object>& one : {courtOfficial, courtPickup})
        if (one) one->SetActive(false);
    // An event game is played in the street, a pickup game only when it isn't in a hall, and
    // everything else on the official court.
    const bool street = GameInfo::gameType == GameType::EventGame ||
                        (GameInfo::gameType == GameType::Pickup && !VX::Data::PickupGame.IsInHall());
    const Ref<Object>& chosen = street ? courtPickup : courtOfficial;
    if (!chosen) return;
    court = chosen->Get<Court>();
    chosen->SetActive(true);
    court->Paint(Match().other, Match().me);
    SeatClubs();
}

// DressBenches takes two clubs in order, and the sign of playerDir decides whether the user's club
// comes first. Returns early while no court has been chosen.
void PosetionManager::SeatClubs() {
    if (!court) return;
    const IngameInfo& match = Match();
    if (playerDir < 0)
        court->DressBenches(match.me, match.other);
    else
        court->DressBenches(match.other, match.me);
}

// ---- What moves when the ball comes

void StagePosetion::PlayRimAniSmall() {
    // Needs the court that InitCourt has chosen. The small and the big shake differ in their
    // animation only; the sound is the same.
    manager.court->PlayRimAni(side, "Rim_Ani_01");
    GameSound::Play("rim_smash_001");
}
void StagePosetion::PlayRimAniBig() {
    manager.court->PlayRimAni(side, "Rim_Ani_02");
    GameSound::Play("rim_smash_001");
}
void StagePosetion::PlayNetAni(const std::string& trigger) { manager.court->PlayNetAni(side, trigger); }

// ---- Who watches

namespace {

/// The hall's answer comes from the fans of the user's club.
const char* AnswerOfTheHall(const PosetionManager& match, SubPlayerActionTypes action) {
    // Has to come before the general case below, which would answer a won duel as an ordinary
    // miss.
    if (action == SubPlayerActionTypes::Miss && match.stagePosetion.duelWon) return "crowd_roar";
    if (action == SubPlayerActionTypes::Miss) {
        // A miss without a shooter is a lost ball: a groan if it was the user's, a cheer if it was
        // the opponents'. A shot that missed gets the milder pair below.
        if (!match.stagePosetion.shotPlayer) return match.IsPlayerTurn() ? "crowd_groan" : "crowd_cheer";
        return match.IsPlayerTurn() ? "crowd_ooh" : "crowd_applause";
    }
    if (action != SubPlayerActionTypes::Goal) return "";
    // The order ranks the answers: an opponent's goal is a groan whatever it was worth, and a free
    // throw gets no more than applause even when it decides the match.
    if (!match.IsPlayerTurn()) return "crowd_groan";
    if (match.IsFreeThrow()) return "crowd_applause";
    const bool great = match.stagePosetion.point == 3 || match.stagePosetion.IsLongRun() || match.decides;
    return great ? "crowd_roar" : "crowd_cheer";
}

}  // namespace

void StagePosetion::OnStop(Player* by) {
    // `stopped` is still the old value here and is set only after both tests, so a second call for
    // the same play neither counts another stop nor rewards the tap again.
    if (by && !stopped) by->instantRecord().DEF++;
    if (presser && !stopped && !manager.IsPosetionEnded()) RewardTap(*presser);
    stopped = true;
    manager.PlaySubPlayerAni(SubPlayerActionTypes::Miss, manager.dir);
    manager.PlayDirectorAni(SubPlayerActionTypes::Miss, manager.dir);
    if (!manager.bClutchTime) manager.SpeechGoal();
    if (by) {
        Celebrate(*by);
        // Whoever has the ball runs on with it, and his teammates with him, before the other side is back.
        constexpr float seen = 0.5f;
        // After the last possession of the quarter there is nothing to run on to, so he only
        // celebrates.
        const bool goesOn = IngameInfo::posetion < IngameInfo::totalPosetion;
        if (by->ball && goesOn) by->script.Surely(seen, [this] { manager.OnPosetionEnd(0); });
        return;
    }
    // After a whistle everybody stops and looks at the man who has caused it, and he gives the ball to a man of the
    // other side.
    constexpr float sinksIn = 0.9f, passes = 0.8f, caught = 1;  // seconds
    Player* holder = Holder();
    if (!holder) TipToTeammate(nullptr);
    EachOther([&](Player& man) {
        if (&man == holder) return;
        man.script.CancelActions();
        // He stands for 0.9 + 1 = 1.9 seconds, which covers both the pause and the time handed to
        // OnPosetionEnd below.
        man.script.PlayAction(PlayerActionTypes::stand, sinksIn + caught);
        man.moves.LookAt((holder ? holder->object() : ball->object()).WorldPosition());
    });
    // After 0.9 seconds the pass sets off and takes 0.8, which fits into the one second given to
    // OnPosetionEnd. A ball without a holder isn't passed.
    offense.front()->script.Surely(sinksIn, [=, this] {
        if (holder) PassToNearest(*holder, passes);
        manager.OnPosetionEnd(caught);
    });
}

void PosetionManager::PlaySubPlayerAni(SubPlayerActionTypes action, int side) {
    if (!court) return;
    // Only the official court has a crowd to be heard; in the street the men beside the court
    // still move.
    if (courtOfficial->Active()) GameSound::Play(AnswerOfTheHall(*this, action));
    if (action == SubPlayerActionTypes::Sit) {  // a new play begins
        if (!IsFreeThrow()) court->StartClock();
        court->Await(Match().IsThriller());
    }
    if (action == SubPlayerActionTypes::Goal) court->Rejoice(IsPlayerTurn());
    // The user's defenders have won the ball, or a duel with a hot shooter.
    const bool won = (!stagePosetion.shotPlayer && !IsPlayerTurn()) || stagePosetion.duelWon;
    // An opponent's lost ball has no shooter and isn't the user's turn, so the hall rejoices. Any
    // other miss without a won duel silences it, the opponents' missed shots included.
    if (action == SubPlayerActionTypes::Miss) won ? court->Rejoice(true) : court->FallSilent();
    static const std::vector<std::string> goals = {"Goal1", "Goal2", "Goal3"}, misses = {"Miss1", "Miss2"};
    for (const Ref<CourtSubPlayer>& man : side < 0 ? court->courtSubPlayerLeft : court->courtSubPlayerRight) {
        if (action == SubPlayerActionTypes::Goal) {
            man->ani->SetTrigger(RandomPick(goals));
        } else if (action == SubPlayerActionTypes::Miss) {
            man->ani->SetTrigger(RandomPick(misses));
        } else if (kuUtil::RandomResult_0_1(0.3f)) {
            // About three men in ten get up from sitting at a moment of their own, so that the
            // bench doesn't move as one. The callback keeps its own reference and tests it again,
            // since it runs later.
            After(kuUtil::Random(0.2f, 0.7f), [man] {
                if (man) man->ani->SetTrigger("Idle");
            });
        } else {
            man->ani->SetTrigger("Sit");
        }
    }
}

void PosetionManager::PlayDirectorAni(SubPlayerActionTypes action, int side) {
    if (!court) return;
    const Ref<CourtSubPlayer>& coach = side < 0 ? court->ani_director_left : court->ani_director_right;
    if (!coach) return;
    static const std::vector<std::string> goals = {"Cheer01", "Cheer02"}, misses = {"Disappointed01", "Disappointed02"};
    // Whatever is neither a goal nor a miss, such as the start of a play, brings the coach back to
    // Idle.
    coach->ani->SetTrigger(action == SubPlayerActionTypes::Goal   ? RandomPick(goals)
                           : action == SubPlayerActionTypes::Miss ? RandomPick(misses)
                                                                  : "Idle");
}
