/// Leads a match from possession to possession. There is no clock: a quarter is a number of possessions, drawn before
/// the match; each one is a play of the play book.
#pragma once

#include "engine/core/Loop.h"
#include "engine/core/Routine.h"
#include "engine/core/Tween.h"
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

/// One stands in each scene with a court. `Manager()` reaches it.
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
    /// A man has been called: the play of his skill takes the place of the present one, which stays due. When his side
    /// doesn't attack or its shot is near, he waits for the next attack.
    void PlayCalled();
    Tap TapNow() const;
    /// The user has tapped this man while a rival is about to shoot: the man runs at the shooter.
    void Send(Player& man);
    /// The user has tapped this man: the next shot is his.
    void Ask(Player& man);
    /// What this man's shot would be worth: what his card offers, or else a three or a two, whichever he is better at.
    /// Before the end, when a two couldn't help, all offer threes. Whoever is the shooter of this attack anyway keeps
    /// its shot.
    int ShotOf(const Player& man) const;
    /// In each attack, of either side, a tap can choose between three of the user's men: the freshest, but first of all
    /// whoever shoots without a tap, and the leader.
    bool IsFree(const Player& man);
    /// A tap sends this man at the rivals' shooter. A tired one runs only in the last minute.
    bool CanSend(const Player& man);
    /// What the card of one of the user's men offers: a shot for so many points, and how often that falls; or how often
    /// a rival's shot doesn't when that man runs at him, for 0 points. It is made once for each attack, and both the
    /// card and the draw read it: whatever happens meanwhile, a tap brings exactly what was shown.
    struct Offer {
        const Player* man = nullptr;
        int attack = 0;  // of the quarter
        int points = 0;
        float odds = 0;
    };
    const Offer& MakeOffer(const Player& man);
    /// Null when none has been made for him in this attack.
    const Offer* OfferOf(const Player& man) const;
    /// Whoever is tapped now gets the shot of the present attack. No tap has changed that attack yet.
    bool CanAsk() const;
    bool IsChanged() const { return changed; }
    /// A man was tapped or called while the ball flew, so whoever catches it doesn't shoot but plays on to that man.
    bool IsBallAwaited() const { return awaitsBall; }
    /// The present attack, of either side, can still become another one.
    bool MayChange() const;
    /// The present possession is over; the next one begins so many seconds later. Only its first end counts.
    void OnPosetionEnd(float delay);
    bool IsPosetionEnded() const { return !bPlaying; }
    /// Asks the server for this possession's income; `goal` is 1 after a basket of the user's side.
    void SendIncome(int goal);

    /// A whole match in figures only, without a court.
    void SimulateMatch();
    /// Quarters without overtime.
    static int MaxQuater();
    /// Possessions of the match after the present one. They matter only at its end: before the last quarter they are
    /// just many.
    static int PlaysLeft();
    /// A break gives nearly everybody his strength back, so shortly before one a boost is wasted.
    static bool IsBreakNear();
    /// The last minute of the match has begun.
    static bool EndsSoon() { return PlaysLeft() < 8; }
    /// The same for any quarter. In each attack of the rivals the user can then send somebody: they call nobody, no
    /// foul stops them, and his men give all that they have left. Arena and street show little else of each quarter, so
    /// there it is only the last minute of the match.
    static bool IsLastMinute() { return EndsSoon() || (IsBreakNear() && !ShowsOnlyEnds()); }
    /// The match ends with this possession, unless both sides are level. The last possession is always the user's.
    bool IsLast() const;
    /// The user's side has the last possession, and its shot is so near that nobody can be called any more.
    bool IsTooLate() const;
    /// The last possessions can still turn the match.
    bool IsThriller() const { return IsClose(6, 6); }
    /// The user's side leads in the last possession and needn't shoot any more: it keeps the ball until the horn.
    bool HoldsBall() const;

    // ---- What is going on
    bool IsPlayerTurn() const { return dir == playerDir; }
    bool IsFreeThrow() const { return curPosetion && curPosetion->pointType == PointType::FreeThrow; }
    /// A foul belongs to this play, and its free throws are still to come.
    bool IsFoul() const { return freeThrowCount > 0 && !IsFreeThrow(); }
    /// Who has the free throws still to come.
    const Ref<Player>& Thrower() const;
    /// The shooter is fouled in this play and goes to the free-throw line next: for a whole series, or for one throw
    /// after a basket, which then always falls.
    bool HasFoul() const { return curPosetion && curPosetion->freeThrowCount > 0 && !IsFreeThrow(); }
    /// An author tries the present play out, so it is shown exactly as it is written.
    bool IsTested() const { return isTest; }
    /// The basket that is attacked now.
    Object* GetTargetHoop() const;
    Player* FindBallPlayer() const { return stagePosetion.FindBallPlayer(); }

    // ---- Voices, and what moves at the baskets and beside the court
    /// The benches, each beside the basket that its side attacks, in their clubs' dress.
    void SeatClubs();
    void InitGameVoiceActor();
    void SpeechShot();
    void SpeechFreeThrow();
    void SpeechGoal();
    void SpeechSetPlayShot();
    /// The numbers by which the commentator knows the present play, and the set play if it is one; 0 while an author
    /// tries it out.
    int iGetSpeech() const { return isTest ? 0 : curPosetion->speech; }
    int iGetSetPlaySpeech() const;
    void PlaySubPlayerAni(SubPlayerActionTypes action, int side);
    void PlayDirectorAni(SubPlayerActionTypes action, int side);

    StagePosetion stagePosetion{*this};
    const Posetion* curPosetion = nullptr;  // the play that is on
    int dir = -1, playerDir = 1;  // the basket that is attacked now, and the one of the user's side: -1 is the left one
    int freeThrowCount = 0;       // throws still to come in this series
    int freeThrows = 0;           // length of the series that follows a foul
    Ref<Player> freeThrowPlayer;
    std::array<PosetionCount, 4> posetionCount;  // by quarter
    bool decides = false;      // the present play is the last one and can turn the match; no free throw
    bool turns = false;        // the same, or it is the rivals' last one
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
    void KeepOffer();
    /// While the ball flies, the men can't turn to another play: the step is tried again in a moment. False when
    /// somebody has the ball.
    bool AwaitsBall(void (PosetionManager::*step)());
    /// The man whom the user has tapped shoots in place of the planned shooter.
    void PlayAsked();
    /// The user's men wait for the present shot, as agreed in the break: the freshest one runs at the shooter.
    void GuardInTime();
    void Guard();
    /// By how many points the attackers are behind.
    int Behind() const;
    bool IsDecided() const;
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
    /// At most `lastPlays` possessions are left to play in the match, and neither side is more than `points` ahead.
    bool IsClose(int lastPlays, int points) const;
    /// Tired men go out, but a close end belongs to the best five of both sides.
    void ChangeMen();
    /// In a break the starters come back, and all of them catch their breath.
    void Rest();
    void OnGameEnd();
    void EndPlayoffGame();
    std::function<void()> Step(void (PosetionManager::*step)());
    /// The match waits for the user, and its men stand by: the step is tried again in a moment.
    void WaitWith(void (PosetionManager::*step)());

    /// The cards offer something new, since another attack has begun: three offers, none of which is best in odds,
    /// worth and strength, so that the score, the time left and the men decide.
    void BeginOffers();
    int OfferedAttack() const;
    void OfferShots();
    void OfferStops();
    Offer OfferShot(const Player& man, int points) const;
    void Free(const std::array<Offer, 3>& offered);

    // ---- Choosing a play; what is chosen leaves the side's plans
    const Posetion& GetPosetion();
    /// Or null.
    const Posetion* DueSetPlay(PlayInfo& side);
    const Posetion& DrawAttack(PlayInfo& side);
    /// For how many points the rivals want to shoot; 0 when that is left to their plan.
    int RivalsShot() const;
    /// Gives the man whom the user has tapped the shot that his card offers. `play`, which may also be a lost ball,
    /// stays due. Where a foul is due, the man is fouled in that shot. A set play comes again in the user's next
    /// attack. If the user taps it away there as well, its turn is over, and it may come when the next set play is due.
    const Posetion& WithShot(const Posetion& play);
    /// `play` is a shot for so many points, or the foul before so many free throws.
    bool Suits(int points, const Posetion& play) const;
    const Posetion* TestPosetion();
    /// In the last two possessions everybody shoots, and a side that needs three points shoots for three. Returns 0
    /// when the ball may be lost, too.
    int PointsNeeded() const;
    /// In a close end the side that leads takes its time, and the side that is behind hurries. That changes nothing
    /// about the odds.
    const Posetion& AtItsPace(const Posetion& drawn) const;
    /// A side that has just won the ball often runs away with it before the other side is back. That changes no odds
    /// either.
    const Posetion& OnTheRun(const Posetion& drawn) const;
    /// A play that has just been shown, or looks like one that has, gives way to another play of the same side with the
    /// same odds.
    const Posetion& Fresh(const Posetion& drawn) const;
    const Posetion& NextFreeThrow();
    /// Free throws that are shown begin with the foul.
    const Posetion& FoulBefore(const Posetion& throws);

    // ---- Parts that aren't shown
    static bool ShowsOnlyEnds();
    void SkipPosetion();
    Routine StartJumpToFinalQuater();
    /// The next possession, with all its free throws.
    void SimulatePosetion();
    void SimulateShot();
    /// Settles those that are still to come.
    void SimulateFreeThrows();
    static void StopAll();

    /// What is left of that quarter in both sides' plans.
    static int PlannedIn(int quater);

    // ---- Surroundings
    void InitCamera();
    void InitCourt();

    bool bPlaying = false;     // the present possession is being shown and hasn't ended
    bool bSendIncome = false;  // the present possession's income has been asked for
    Tween next, tooLong;       // begins what comes next; ends a play that doesn't end by itself
    Tween announced;           // what the announcer is about to say about the present play
    int goals = 0;             // of the user's side, in a part that isn't shown
    bool changed = false;      // a tap has changed the present attack
    bool awaitsBall = false;   // and another one will as soon as somebody has the ball
    bool counts = false;       // the clock of this quarter is shown, and stays however far one side gets ahead
    bool lostBall = false;     // the rivals have lost the ball in this quarter without a shot
    PosetionPlans plans;       // of the user's side, before the present play left them
    int tested = 0;            // plays that authors have asked for
    bool isTest = false;       // the present one is such a play: it is shown as it is, without a commentator

    std::array<const Posetion*, 6> shown{};  // the last plays
    std::array<Offer, 5> offers;             // by the men's places
    Offer tapped;                            // what the card offered that the user has tapped last
    std::array<bool, 5> freeMen{};           // by their places, too: see IsFree
    int freeIn = 0;                          // the attack of the quarter for which they hold; 0: they are due

    NAMES(PosetionManager, courtOfficial, courtPickup, cameraType_6S, cameraType_X, cameraType_Fold, judge)
};

/// Works only where there is a court: elsewhere this fails, and `Find` tells that there is none.
inline PosetionManager& Manager() { return *Ref(Find<PosetionManager>()); }
