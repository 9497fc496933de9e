/// Leads a match from possession to possession. There is no clock: a quarter is a number of possessions, drawn before
/// the match; each one is a play of the play book.
#pragma once

#include "engine/core/Loop.h"
#include "engine/core/Routine.h"
#include "engine/core/Tween.h"
#include "game/match/Offers.h"
#include "game/match/PosetionChoice.h"
#include "game/match/PosetionPlans.h"
#include "game/match/StagePosetion.h"

class Court;

/// What moves beside the court.
enum class SubPlayerActionTypes { Sit, Idle, Goal, Miss };

/// What a tap does on one of the user's men whose skill isn't charged. It is always about the present attack. Once that
/// attack's shot is near, nobody else can be tapped.
enum class TapDoes { Nothing, Shoot, Defend };
struct Tap {
    TapDoes does = TapDoes::Nothing;
    Ref<Player> man;  // the man who has already been tapped for it
};

/// One stands in each scene with a court. `Manager()` reaches it. What belongs to one matter stands in a source of its
/// own, which its heading names; all else is in PosetionManager.cpp.
class PosetionManager : public Component {
public:
    // ---- The match, in this order
    /// Once both sides are there: chooses court and camera.
    void Init();
    /// How long the quarters will be: the server wants to know before it begins.
    void MakePosetionCount();
    /// The jump ball comes after that many real seconds, when the court is seen.
    void OnGameStart(float delay);
    void ToNextPosetion();
    /// Goes on with a match that was loaded.
    void Resume();
    /// Begins this play now, as if it had been chosen. `again`: it is the next throw of a series.
    void Show(const Posetion& play, bool again = false);
    /// The present possession is over; the next one begins so many seconds later. Only its first end counts.
    void OnPosetionEnd(float delay);
    bool IsPosetionEnded() const { return !bPlaying; }
    /// Asks the server for this possession's income; `goal` is 1 after a basket of the user's side.
    void SendIncome(int goal);

    // ---- The user's taps: Taps.cpp. What his men's cards offer stands in `offers`
    Tap TapNow() const;
    /// The user has tapped this man: the next shot is his.
    void Ask(Player& man);
    /// The user has tapped this man while a rival is about to shoot: the man runs at the shooter.
    void Send(Player& man);
    /// A man has been called: the play of his skill takes the place of the present one, which stays due. When his side
    /// doesn't attack or its shot is near, he waits for the next attack.
    void PlayCalled();
    /// Whoever is tapped now gets the shot of the present attack. No tap has changed that attack yet.
    bool CanAsk() const;
    /// The present attack, of either side, can still become another one.
    bool MayChange() const;
    /// The user's side has the last possession, and its shot is so near that nobody can be called any more.
    bool IsTooLate() const;

    // ---- What is going on
    bool IsPlayerTurn() const { return dir == playerDir; }
    /// By how many points the attackers are behind.
    int Behind() const;
    /// The user's side leads in the last possession and needn't shoot any more: it keeps the ball until the horn.
    bool HoldsBall() const;
    bool IsFreeThrow() const { return curPosetion && curPosetion->pointType == PointType::FreeThrow; }
    /// A foul belongs to this play, and its free throws are still to come.
    bool IsFoul() const { return freeThrowCount > 0 && !IsFreeThrow(); }
    /// Who has the free throws still to come.
    const Ref<Player>& Thrower() const;
    /// The shooter is fouled in this play and goes to the free-throw line next: for a whole series, or for one throw
    /// after a basket, which then always falls.
    bool HasFoul() const { return curPosetion && curPosetion->freeThrowCount > 0 && !IsFreeThrow(); }
    /// The basket that is attacked now.
    Object* GetTargetHoop() const;
    Player* FindBallPlayer() const { return stagePosetion.FindBallPlayer(); }

    // ---- The announcer: Commentary.cpp
    void InitGameVoiceActor();
    void SpeechShot();
    void SpeechFreeThrow();
    void SpeechGoal();
    void SpeechSetPlayShot();
    /// The numbers by which the commentator knows the present play, and the set play if it is one; 0 while an author
    /// tries it out.
    int iGetSpeech() const { return choice.isTest ? 0 : curPosetion->speech; }
    int iGetSetPlaySpeech() const;

    // ---- What moves beside the court: CourtSetup.cpp
    /// The benches, each beside the basket that its side attacks, in their clubs' dress.
    void SeatClubs();
    void PlaySubPlayerAni(SubPlayerActionTypes action, int side);
    void PlayDirectorAni(SubPlayerActionTypes action, int side);

    // ---- A whole match in figures only, without a court: FastForward.cpp
    void SimulateMatch();

    StagePosetion stagePosetion{*this};
    Offers offers{*this};
    PosetionChoice choice{*this};
    const Posetion* curPosetion = nullptr;  // the play that is on
    int dir = -1, playerDir = 1;  // the basket that is attacked now, and the one of the user's side: -1 is the left one
    int freeThrowCount = 0;       // throws still to come in this series
    int freeThrows = 0;           // length of the series that follows a foul
    Ref<Player> freeThrowPlayer;
    std::array<PosetionCount, 4> posetionCount;  // by quarter
    bool decides = false;      // the present play is the last one and can turn the match; no free throw
    bool turns = false;        // the same, or it is the rivals' last one
    bool changed = false;      // a tap has changed the present attack
    bool awaitsBall = false;   // and another one will as soon as somebody has caught the ball, who doesn't shoot then
    bool asksWho = false;      // before his last attack the match waits until the user has said who shoots
    bool bClutchTime = false;  // the match is wound forward to its last possessions, or will be after this one

    Ref<Court> court;                                          // the one in use
    Ref<Object> courtOfficial, courtPickup;                    // each is a Court
    Ref<Object> cameraType_6S, cameraType_X, cameraType_Fold;  // by the screen's shape
    Ref<Object> judge;

private:
    void Created() override { stagePosetion.Use(); }

    // ---- From one possession to the next
    void BeginMatch();
    void TipOff();
    void BeginQuater(int quater);
    void BeginAttack();
    /// The next possession is the last one, and with it the user's side can win, or at least draw level.
    bool IsLastShotAhead() const;
    void Announce();
    void RunLastSeconds();
    void TimeIsUp() { OnPosetionEnd(0); }
    void EndPlay();
    void EndLost();
    /// The men go to their places for the next free throw. Returns after how many seconds it can begin.
    float GetReadyToThrow(float delay);
    void ThrowAgain();
    /// The time is up: the horn sounds. False when there is no court.
    bool Whistle();
    void WhistleTheBreak();
    void WhistleTheEnd();
    void ToNextQuater();
    /// Tired men go out, but a close end belongs to the best five of both sides.
    void ChangeMen();
    /// In a break the starters come back, and all of them catch their breath.
    void Rest();
    void OnGameEnd();
    void EndPlayoffGame();
    std::function<void()> Step(void (PosetionManager::*step)());
    /// The match waits for the user, and its men stand by: the step is tried again in a moment.
    void WaitWith(void (PosetionManager::*step)());

    // ---- The user's taps: Taps.cpp
    /// While the ball flies, the men can't turn to another play: the step is tried again in a moment. False when
    /// somebody has the ball.
    bool AwaitsBall(void (PosetionManager::*step)());
    /// The man whom the user has tapped shoots in place of the planned shooter.
    void PlayAsked();
    /// The user's men wait for the present shot, as agreed in the break: the freshest one runs at the shooter.
    void GuardInTime();
    void Guard();

    // ---- Parts that aren't shown: FastForward.cpp
    void SkipPosetion();
    Routine StartJumpToFinalQuater();
    /// The next possession, with all its free throws.
    void SimulatePosetion();
    void SimulateShot();
    /// Settles those that are still to come.
    void SimulateFreeThrows();
    static void StopAll();

    // ---- Surroundings: CourtSetup.cpp
    void InitCamera();
    void InitCourt();

    bool bPlaying = false;     // the present possession is being shown and hasn't ended
    bool bSendIncome = false;  // the present possession's income has been asked for
    Tween next, tooLong;       // begins what comes next; ends a play that doesn't end by itself
    Tween announced;           // what the announcer is about to say about the present play
    int goals = 0;             // of the user's side, in a part that isn't shown
    bool counts = false;       // the clock of this quarter is shown, and stays however far one side gets ahead

    NAMES(PosetionManager, courtOfficial, courtPickup, cameraType_6S, cameraType_X, cameraType_Fold, judge)
};

/// Works only where there is a court: elsewhere this fails, and `Find` tells that there is none.
inline PosetionManager& Manager() { return *Ref(Find<PosetionManager>()); }
