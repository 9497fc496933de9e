/// The one possession that is on: which part of the play each of the ten players has, and whether it will score. That
/// is settled when it is set up; what the court shows only follows.
#pragma once

#include "engine/core/Object.h"
#include "game/court_player/CourtBody.h"
#include "game/court_player/CourtPlay.h"

class IngameInfo;
class PosetionManager;

class StagePosetion : public CourtPlay {
public:
    explicit StagePosetion(PosetionManager& manager) : manager(manager) {}

    /// Is called for a new match.
    void Init();
    /// Gives the parts to both sides and decides the outcome. With `simulate` nobody moves.
    void InitWithPosetion(const Posetion& play, bool simulate);
    /// The next play follows from the one on the screen: the men run to their places.
    void RunOn() { runsIn = seen; }
    /// The tired man has been replaced: he will walk off, and the fresh one comes from the side line.
    void Exchange(Player& tired, Player& fresh);

    // ---- While it is played
    /// Finds a defender by his place in the line-up, from 1.
    Player* GetDefender(int number) const;
    /// The play's first shot: it begins so many seconds after the play, from that place. There is none when nobody will
    /// shoot.
    struct Shot {
        float begins;
        glm::vec3 from;
        const Player* shooter;
        PlayerActionTypes kind = PlayerActionTypes::jumper;
    };
    std::optional<Shot> FirstShot() const { return FindShot(false); }
    /// The shot that ends the play. Somebody may have missed before it.
    std::optional<Shot> LastShot() const { return FindShot(true); }
    /// Seconds from now on until the ball leaves the first shooter's hands, or the attack loses it.
    float UntilShot() const;
    /// The same until this attack can't become another one any more: so long a tap on a man counts for it.
    float UntilSettled() const;
    /// Seconds until an attacker begins the last of these actions up to the first shot; 0 when nobody does.
    float UntilAction(const std::vector<PlayerActionTypes>& actions) const;
    /// The man whom the user has sent, or else whoever has won a duel, is now near the shooter: everybody sees that it
    /// is he who stops the shot.
    bool IsStopperThere() const;
    /// No defender is near the man who will shoot.
    bool IsShooterFree() const;
    /// Somebody is about to rise for his shot.
    bool IsRising() const;
    /// Somebody rises to shoot, or the ball is on its way: nothing else should draw the eye.
    bool IsShooting() const;
    /// The attackers still have the ball and may play on, and no shot is near.
    bool CanChange() const;
    /// A defender could stop this attack. That is also true of one that will lose the ball: nobody knows that yet.
    bool IsPressDue() const;
    /// The same, and the user can still send one of his men at the shooter.
    bool CanPress() const;
    /// That man of the user leaves his place for the shooter, and jumps with him. The shot falls less often then, and
    /// the man tires.
    void Press(Player& man);
    /// Another play takes the place of this one: box scores and ratings are as before it.
    void TakeBack();
    /// The points of the present shot. A free throw counts 1, whatever its play says.
    int Worth() const;
    /// One side has scored so many points in a row that everybody speaks of it.
    bool IsLongRun() const { return std::abs(run) >= 7; }
    /// The play is that of a called man's skill.
    bool IsSkill() const { return isSkill; }
    /// A quarter is over, and the picture cuts to the user's men, who come to their bench with their leader, or without
    /// one with their best scorer.
    void ShowBreak();
    /// In the break they cheer for that man.
    void Cheer(Player& man);
    /// The match is over, and the picture cuts to the winners: the man who has decided it, or else their best scorer,
    /// runs out before their bench, and his teammates leap round him. The losers let their heads hang.
    void ShowWinners(bool mine);
    /// The man who has won the match for that side in its last play, with a basket or by stopping the other side; or
    /// null.
    Player* GetHero(bool mine) const;
    /// After a foul everybody goes to his place for these throws, and whoever has got the ball passes it to the
    /// thrower. Returns how many seconds that takes.
    float LineUp(const Posetion& throws, Player& thrower);
    /// Where the thrower will stand, while the men are still on their way.
    std::optional<glm::vec3> LineAhead() const;
    /// After a free throw the thrower gets the ball back for the next one.
    void PassBack(float seconds) const;
    /// The match waits, and all ten stand where the picture has room for them: each defender guards his man. Is called
    /// again and again.
    void StandBy();

    // ---- What the men ask and tell. Only the first basket or miss of a possession counts.
    glm::vec3 WillBe(const Player& man, double when) const override;
    Object* GetTargetHoop() const override;
    bool IsPlayerTurn() const override;
    bool ThrowsAgain() const override;
    bool IsTooLate() const override;
    bool InClutchTime() const override;
    bool HasCourt() const override;
    /// The play of the called man's skill takes the place of the present one. When it is too late for that, it comes in
    /// the next attack. If the called man's own shot is on, that one scores as well, and counts as his skill's when it
    /// is worth as much.
    void OnCalled() override;
    /// The present shot will score.
    void MakeSure();
    /// The present shot becomes that of the shooter's skill, for which he has been called just before it.
    void BeSkill();
    /// The user has tapped the man whose shot it is anyway.
    void Ask(Player& man);
    /// How often the set play that this side plays now scores, from 0 to 1.
    static float SetPlayOdds(const PlayInfo& side);
    /// How many of this man's shots for so many points would fall now if the user tapped him, from 0 to 1. His card's
    /// offer is made of it.
    float Chance(const Player& man, int points) const;
    /// What a card has told of the present shot, and what it was drawn with; 0 when no card was about it.
    float Promised() const { return promised; }
    /// The odds of a choice are full steps of 5 %: a card shows exactly what is then drawn.
    static float Told(float odds);
    /// The same for the rival's shots that don't fall when the user sends this man at him.
    float StopChance(const Player& man) const;
    /// How far from the rival the play has this defender when the rival shoots.
    float HasToRun(const Player& man) const;
    /// The man whom a defender has to stop.
    Player& Rival() const;
    void OnSuccessPoint(Player& shooter, float hangs = 0) override;
    void OnFailPoint(Player& shooter) override;
    void LookHoopAll() override;
    /// A defender takes the missed ball as soon as one can be where it is.
    void GoForRebound(const std::vector<LooseBall>& falls) override;
    /// The teammate who is nearest to the blocker catches the ball, and their side plays on.
    void TipToTeammate(const Player* blocker) override;
    void OnFoul(Player& by, Player& fouled) override;
    void OnStop(Player* by) override;
    void OnPosetionEnd(float pause) override;
    void PlayRimAniSmall() override;
    void PlayRimAniBig() override;
    void PlayNetAni(const std::string& trigger) override;

    // ---- In figures only, when the possession isn't shown
    void SimulateSuccessPoint(Player& shooter);
    void SimulateFailPoint(Player& shooter);
    /// The attack has lost the ball, which is to a defender's credit unless the referee has whistled.
    void SimulateStop();

    Ref<Player> assistPlayer, reboundPlayer;
    Ref<Player> presser;   // the man whom the user has sent at the shooter in this play
    bool duelWon = false;  // the shooter was hot, and `presser` has stopped him
    Ref<Player> stopper;   // the defender who has won a duel against the shooter
    bool guarded = false;  // the user's men wait for this shot, which misses: see Huddle
    Ref<Player> scorer;    // who has scored in this play, or stopped the attack
    struct {
        Ref<Player> man;
        double until = 0;
    } joy;                    // the user's man who has scored last, and how long he is glad of it
    Ref<Player> asked;        // the man whom the user has tapped, so this shot is his
    Ref<Player> firstOption;  // the man whom the user has chosen to play for first, while his side attacks; or null
    Ref<Player> winner;       // the man in front when the match or a quarter is over
    int run = 0;              // points in a row: of the user's side, or below 0 of the rivals
    bool brief = false;       // a free throw of which only the release and the ring are shown
    double began = 0;         // when the play came onto the court
    double cut = 0;           // when the men were last put somewhere else, which the picture has to jump over
    Ref<Object> posetionCamera;
    /// While the match waits, and in a break, everybody stands round this place.
    std::optional<glm::vec3> gathered;

private:
    /// Finds a man by his number, from 1; null when nobody has it.
    static Player* At(const std::vector<Ref<Player>>& men, int number);
    /// The other men keep their order.
    static void BringToFront(std::vector<Ref<Player>>& men, const Player* first);
    /// The man lies on the floor, or is just getting up.
    static bool Lies(const Player& man);
    /// Where a man who stands there throws the ball in, beside the basket's stand.
    static glm::vec3 BehindLine(const glm::vec3& stands);

    // ---- Setting up
    std::vector<Ref<Player>> Attackers(IngameInfo& match, bool mine) const;
    /// Says who plays which part. `first` is the attacker for whom the play is made.
    void GiveParts(const std::vector<Ref<Player>>& attackers, const Player* first);
    /// Whoever takes the ball out of the net will throw it in, so another man has to bring it up the court.
    void LeaveToThrowIn();
    void GiveBall(const Posetion& play, bool simulate, Player* holder);
    /// The play as it is shown this time.
    Posetion Vary(const Posetion& play, bool attacked) const;
    void PutOnCourt(const Posetion& play, const Player* holder);
    Player* FindThrower(const Posetion& play) const;
    void ComeForPass(const Posetion& play, const Player* holder) const;
    float SecondsToPass(const Posetion& play, const Player* holder, const glm::vec3& from) const;
    float SecondsToDecide(const Posetion& play) const;
    float SecondsToArrive(const Player& man, const Posetion::Man& written) const;
    float SecondsToRunIn(const Posetion& play, const Player* holder) const;
    /// After a basket the ball comes back from behind the base line. A man whom nobody sees doesn't step out there.
    void ThrowIn(const Posetion& play, const Player* holder);
    using Lanes = std::array<Lane, 5>;
    /// Gives a lane to each man of one side, by his part in the play.
    Lanes DealLanes(const std::vector<Ref<Player>>& men, const std::array<Posetion::Man, 5>& written,
                    const Posetion& play) const;
    void RunIn(Player& man, const glm::vec3& stood, const Posetion& play, const Player* holder, float seconds,
               const Lane& lane);
    /// A man who has been replaced leaves the court while it is seen; the next play hides him.
    void GoOff();
    void ToTheRelease(Player& man);
    /// Everybody stands at the free-throw line already, so the picture needn't cut.
    bool IsAtTheLine() const;
    /// Sets the camera's place and direction for that play; it goes there with the men, or jumps.
    void AimCamera(const Posetion& play, bool goes) const;
    void PassToTheLine(Player& thrower, float seconds) const;
    /// The holder gives the ball to the defender who is nearest to him.
    void PassToNearest(const Player& holder, float seconds) const;
    void BringBallIntoPlay(const Posetion& play);
    /// Where the ball goes on to. A man who waits there looks to the ring.
    glm::vec3 PlaceFor(const LooseBall& ball, float behind, float beside) const;
    bool CanGoFor(const Ref<Player>& man) const;
    /// The nearest of these men runs there and jumps for the ball. False when nobody can be there in time.
    bool Send(const std::vector<Ref<Player>>& men, PlayerActionTypes jump, const LooseBall& ball, float behind,
              float fastest, float beside = 0);
    /// An attacker, and mostly another man, jump for it as well, from another side each time, but come too late.
    void JumpWithHim(const LooseBall& ball, float fastest);
    /// Those who can't get the ball step aside from where it falls and from each other.
    void LeaveRoom(const glm::vec3& falls) const;
    /// A defender catches the ball below the basket, to play on with it. After a dunk he has more time.
    void TakeFromNet(float hangs);
    /// Everybody else steps back from the two men who fall.
    void MakeRoom(const Player& by, const Player& fouled) const;
    /// How long the court is still shown after a miss: until one has seen who gets the ball.
    float SecondsAfterMiss() const;
    /// After a shot most of them run back.
    void MoveAll();
    void RunBack(Player& man) const;
    /// While the match waits, the man goes to that place, turns to what he watches from there, and stays in that state
    /// of his animator.
    void WaitAt(Player& man, const glm::vec3& place, const glm::vec3& sees, const char* stance, bool begins) const;
    /// In a break the men stand at ease before the user's bench.
    void RestInBreak() const;
    /// Where across the court this man runs to the other basket, when he comes from there.
    float WayBack(const Player& man, float z) const;
    /// A man who has scored or stopped an attack is glad, and so is a teammate near him. The man who stood against him
    /// isn't. After a basket they then run back, too. The scorer has to land first.
    void Celebrate(Player& hero, float hangs = 0);
    /// In the break he looks to the man in front, who looks to the viewer, and goes into that state of his animator.
    void Rally(Player& man, const char* mood) const;
    /// This man's last shot has won the match or saved it: he and his teammates run together and leap, and the rivals
    /// let their heads hang.
    void Mob(Player& hero, float hangs);
    /// This man has lost: he lets his head hang and leaves to the side, so that he never goes through the winners.
    void WalkOff(Player& man, const glm::vec3& winners) const;
    void RunAtShooter(Player& man);
    glm::vec3 PlaceBeside(const Player& rival, const std::optional<Shot>& shot, double when, float reach,
                          const glm::vec3& from) const;
    /// He flies to that place with an arm up, as the shot leaves the rival's hand.
    void GoUp(Player& man, const glm::vec3& goal) const;
    /// The nearest place from where a man who has got the ball can play on.
    static glm::vec3 WithinLines(const glm::vec3& place);
    /// The nearest place from where nobody jumps into the backboard. `arms`: how far he reaches forward.
    glm::vec3 BeforeGlass(glm::vec3 place, float arms = 0.7f) const;
    /// Whoever jumps at a shot flies toward the shooter. Nobody misses alone at the ring: the nearest man then jumps.
    void ContestInTime();
    void Contest(PlayerActionTypes shot);
    /// Just before the rival shoots, the other defenders leave him to his presser, who is then seen to stop him.
    void LeaveHim(const Player& rival, const Player& presser, double released) const;
    /// The men and the bench behind them get finer faces while the camera is near, or the simple ones again.
    void ShowFaces(bool near) const;
    /// Reaches all men on the court but the shooter, those who lie on the floor and those who go for the ball.
    void EachOther(const std::function<void(Player&)>& react) const;

    // ---- The outcome
    void CheckCondition();
    /// In the first match, whichever side is behind scores more often, and in their last attack the rivals leave the
    /// user a shot that decides it, unless he stops them. Called men always score, and tapped ones as often as their
    /// cards say.
    void KeepClose();
    /// The rivals attack, and only one attack of the user follows.
    bool IsTheirLast() const;
    /// In the first match such an attack scores unless the user's man stops it, if the user's last shot then decides
    /// the match. Else it misses.
    bool LeavesLastShot() const;
    std::optional<Shot> FindShot(bool last) const;
    /// What becomes of such odds in the first match.
    float KeptClose(float odds) const;
    void CheckSetPlay();
    /// What the shooter himself adds to the odds of such a shot.
    float OwnOdds(const Player& shooter) const;
    /// The present set play as the user's club knows it; none in other plays.
    std::shared_ptr<VX::Data::SetPlayInfo> SetPlay() const;
    bool CheckCondition1();
    bool CheckCondition2();
    bool CheckCondition3();
    void CheckCondition4();
    void CheckCondition5();
    bool DrawShot();
    /// Draws the shot of a man whom the user has tapped. It takes a part of that man's strength.
    bool DrawAsked();
    /// How many of this man's shots for so many points fall when he is tapped, before `Chance` rounds that.
    float OddsWhenAsked(const Player& man, int points) const;
    /// Takes back what has been drawn for the present shot, with all that it has changed.
    void ForgetDraw();
    /// What tactics add to such shots of that side when a card decides on them, or take from them: its own offence, and
    /// the others' defence, which may be strong or weak against it.
    static float ByTactics(const PlayInfo& side, int pointType);
    /// What his strength adds to what his card tells, or takes from it.
    static float Freshness(const Player& man);
    /// What the man who guards him adds to the odds of the shooter's shots, or takes from them.
    float Edge(const Player& shooter) const;
    /// Draws by these odds, and a little against the luck that the side has had so far.
    bool Falls(float odds);
    /// Draws by exactly these odds.
    bool Draw(float odds);
    bool Duel(int rating, int defender);
    void CutDefense(Player& defender, float part);

    // ---- The books
    void AddPoints(Player& shooter, int point, bool shown);
    void CountRun(int point);
    /// The user himself has called or tapped the shooter, or has made him the leader.
    bool IsPicked(const Player& shooter) const;
    /// The figure to which any other basket is owed, if not to the shooter alone. It belongs to the shooter's side.
    int* CreditFor(const Player& shooter) const;
    /// In the first match each tap that succeeds charges that man's skill, so that the user soon knows what skills do.
    void RewardTap(Player& man) const;
    void CreditStop(const Player& shooter) const;
    /// The result page lists how the user's set plays have ended.
    void TellSetPlay(const Player& shooter, bool scored) const;
    void AddThrowAfterFoul();
    void UpdateRecordOnSuccessPoint(Player& shooter, int point);
    void UpdateRecordOnFailPoint(Player& shooter);
    void UpdateSuccessIncome(Player& shooter, int point);

    static constexpr float settles =
        1;  // seconds before its shot from which an attack can't become another one any more

    PosetionManager& manager;
    bool isSkill = false;
    float luck = 0;        // what the present shot adds to the luck of its side
    float promised = 0;    // the odds of an asked man's shot before it has tired him, or those of a set play
    bool seen = false;     // the last play was shown
    bool runsIn = false;   // and the men run on from it into this one
    bool linedUp = false;  // the picture has shown how the men went to the free-throw line
    std::array<std::vector<Ref<Player>>, 2> atLine;  // attackers and defenders, by their places there
    float untilPassed = 0;             // seconds from the beginning of the run until the man who brings the ball has it
    bool fromNet = false;              // the last play has ended with a basket, and the other side takes the ball
    float stepsOut = 0;                // seconds until the man who throws it in is behind the line
    glm::vec3 line{0};                 // where that man stands then
    std::vector<Ref<Player>> leaving;  // replaced since the last play
    std::vector<Ref<Player>> rebounders;
    std::vector<std::function<void()>> changes;         // undo what the outcome has changed
    size_t settled = 0;                                 // how many of them are from before the shot was drawn
    double rebounded = 0;                               // when one of them has the ball
    std::map<const Player*, int> originalDefenseStats;  // before a mismatch cut them in this match
};
