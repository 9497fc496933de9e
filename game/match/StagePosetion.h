/// The one possession that is on: which of the ten players has which part of the play, and whether it will score. That
/// is settled when it is set up; what the court shows only follows.
#pragma once

#include "engine/core/Object.h"
#include "game/match/Posetion.h"

class Ball;
class IngameInfo;
struct LooseBall;
class Player;
class PosetionManager;

class StagePosetion : public PosetionRules {
public:
    explicit StagePosetion(PosetionManager& manager) : manager(manager) {}

    /// For a new match.
    void Init();
    /// Gives the parts to both sides and decides the outcome. With `simulate` nobody moves.
    void InitWithPosetion(const Posetion& play, bool simulate);

    // ---- While it is played
    /// Where that is on the court: plays are written toward the right basket.
    glm::vec3 Place(glm::vec3 written) const { return {written.x * float(side), written.y, written.z}; }
    /// By his place in the line-up, from 1.
    Player* GetDefender(int number) const;
    /// His side has the ball in this play. Only the play knows that while a quarter's first pass is made: the match's
    /// direction is then that of the possession before the first one.
    bool Attacks(const Player& man) const;
    /// How many seconds after the beginning of the play its first shot begins; none: nobody will shoot.
    std::optional<float> FirstShot() const;
    /// Those who stand and wait turn to watch the shot.
    void LookHoopAll();
    /// A defender takes the missed ball as soon as one can be where it is, and an attacker comes too late.
    void GoForRebound(const std::vector<LooseBall>& falls);
    /// How long the court is still shown after a miss: until one has seen who gets the ball.
    float SecondsAfterMiss() const;
    /// After it, most of them run back.
    void MoveAll();
    /// Who has scored or stopped an attack is glad, and so is a teammate near him. Who stood against him isn't. After a
    /// basket they then run back, too.
    void Celebrate(Player& hero);
    /// The match is over, and the picture cuts to the winners: they leap round their best scorer, and the others walk
    /// off.
    void ShowWinners(bool mine);

    std::vector<Ref<Player>> offense, defense;  // by their parts in the play
    Ref<Player> shotPlayer, assistPlayer, reboundPlayer;
    Ref<Player> scorer;          // after his basket the camera keeps him in the picture
    Ref<Player> winner;          // whom the camera looks at when the match is over
    bool bSuccessPoint = false;  // it will score
    int side = -1;               // toward the left basket; 1 toward the right one
    bool brief = false;          // a free throw of which only the release and the ring are shown
    double began = 0;            // when it came onto the court
    Ref<Ball> ball;
    Ref<Object> posetionCamera;

private:
    // ---- Setting up
    std::vector<Ref<Player>> Attackers(IngameInfo& match, bool mine) const;
    /// Who plays which part, the first attacker the one that the play is for.
    void GiveParts(const std::vector<Ref<Player>>& attackers, const Player* first);
    void GiveBall(IngameInfo& match, const Posetion& play, bool simulate);
    void PutOnCourt(const Posetion& play);
    void ToTheRelease(Player& man);
    void BringBallIntoPlay(const Posetion& play);
    /// The nearest of them runs there and jumps for the ball. False when nobody can be there in time.
    bool Send(const std::vector<Ref<Player>>& men, PlayerActionTypes jump, const LooseBall& ball, float behind);
    void RunBack(Player& man) const;
    /// All on the court but the shooter, those who lie on the floor and those who go for the ball.
    void EachOther(const std::function<void(Player&)>& react) const;

    // ---- The outcome
    void CheckCondition();
    void CheckSetPlay();
    bool CheckCondition1();
    bool CheckCondition2();
    bool CheckCondition3();
    void CheckCondition4();
    void CheckCondition5();
    bool DrawShot() const;
    bool Duel(int rating, int defender);
    void CutDefense(Player& defender, float part);

    PosetionManager& manager;
    std::vector<Ref<Player>> rebounders;
    double rebounded = 0;                               // when one of them has the ball
    std::map<const Player*, int> originalDefenseStats;  // before a mismatch cut them in this match
};
