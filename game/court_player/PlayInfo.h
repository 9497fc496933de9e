/// One side of a match: who plays, its score, and the plays that it still has to show.
#pragma once

#include "engine/core/Ref.h"

class Player;
class Posetion;

/// What a side still has to play. A play that is chosen is taken out.
struct PosetionPlans {
    /// When something falls due: after so many possessions of each side in that quarter, or else with the next one.
    struct DuePoint {
        int quater = 0, at = 0;
        friend bool operator==(const DuePoint&, const DuePoint&) = default;
    };

    std::array<std::vector<int>, 4> posetion;  // numbers of the play book, by quarter
    std::vector<int> posetionOT;
    std::vector<int> posetionTemp;     // when a quarter's own run out
    std::vector<int> posetionSetPlay;  // ids
    std::vector<DuePoint> posetionSetPlayQuater;
    std::vector<DuePoint> posetionFreeThrowQuater, posetionFreeThreeThrowQuater;  // trips of two and of three shots
    int curSetPlayIndex = 0;                                                      // id of the last one played
    std::array<int, 5> owed{};  // by place in the order of play: how many shots a man is behind his share
};

/// Without free throws.
struct ShotCount {
    int tried = 0, made = 0;
};

class PlayInfo : public PosetionPlans {
public:
    explicit PlayInfo(bool user = false) : user(user) {}
    /// This side is the user's club.
    bool IsUser() const { return user; }
    /// Those on the court, then the bench.
    std::vector<Ref<Player>> GetPlayers() const;

    /// Is called before a match.
    void Clear();
    void CalculateOvr();

    // ---- Skills
    /// The next play of a skill, if one waits.
    const Posetion* GetSkillPosetion();
    void UpdateSkillArrow();
    /// A skill is being played, or waits for its play: no other man can be called.
    bool HasCalledSkill() const { return bSkillActivate || !skillPlayers.empty(); }
    /// A man is charged, and nobody else has been called.
    bool CanCall() const;
    /// So few skills are charged that one more may be: of many, the user wouldn't know which one to call.
    bool MayGetReady() const;
    /// Is called before each possession. The fullest skill fills fastest, so that the men get ready one after the
    /// other. Usually a skill is filled when its side has just attacked, so that a called man scores in its next
    /// attack. With `plays` it is filled as the side begins to attack, so that the user sees at once what a call does.
    void FillNextSkill(bool plays = false);
    /// So many possessions are left before the match's last one. Until then the skill of a man for two points and that
    /// of one for three are charged bit by bit, so that the user can choose.
    void FillForLastShot(int left);
    /// How far the skills of those on the court are charged.
    std::vector<float> Charges() const;
    /// After a part that nobody has seen, the skills are as they were before it, but one of them gets ready.
    void SetCharges(const std::vector<float>& charges);
    /// All starters have at least half of their strength, even those on the bench, and their substitutes aren't tired:
    /// a boost would be wasted.
    bool IsFresh() const;
    /// Gives everybody back that part of his strength. Starters on the bench come back.
    void Recharge(float part = 1);

    // ---- The best of the match, by their box scores; on a tie the earlier one in the line-up. None without players.
    Player* GetBestScorer() const;
    Player* GetBest3Point() const;
    Player* GetBestDef() const;
    Player* GetBestSub() const;

    std::string nick;
    int emblem = 0, team_color = 0;
    bool away = false;  // wears the dress of the guests
    int Overall = 0;

    std::vector<Ref<Player>> players, subPlayers;  // by slot: who stands on the court now, and who on the bench
    int point = 0;
    std::array<int, 4> pointPerQuater{};  // overtime isn't listed

    float luck = 0;  // points that its shots have brought beyond what their odds promised; see StagePosetion::Falls

    int tacticsOffenseId = 1, tacticsDefenseId = 1;
    int defenseBonus = 0;  // of every defender, by both sides' tactics

    std::vector<Ref<Player>> skillPlayers;  // whose skills wait for their play
    Ref<Player> skillPlayer;                // whose play is on
    bool bSkillActivate = false;
    bool bAutoSkill = false;  // its skills are used as soon as they are ready
    int calledSkills = 0;     // in this match
    int calledPoints = 0;     // scored in this match by skills
    // Scored by set plays, scored or saved by tactics, and scored by the first man in the order of play.
    int setPlayPoints = 0, tacticsPoints = 0, optionPoints = 0;

    // ---- The leader of the attack, and what the next break tells: see Huddle
    Ref<Player> leader;      // the man whom the user has asked to lead his attack in the last break
    bool isAdvised = false;  // the game has chosen the leader, since the user's could no longer lead
    struct {
        int his = 0, all = 0, shots = 0;
    } beforeHeLed;          // the leader's points, those of his side, and his shots, when he was chosen
    Ref<Player> awaited;    // the next shot is this man's; a call ends that
    bool leadsOff = false;  // he only has that shot as the new leader: the user can still tap somebody else
    struct {
        Ref<Player> man;
        int shots = 0;
    } led;            // the last leader's shots in a row
    int guards = 0;   // which of the rivals' shots the user's men guard: those of two or of three points, or none
    ShotCount shots;  // this side's guarded shots in this quarter

    bool bStaminaBoost = false, bPlayoffStaminaBonus = false;
    bool bSuccessDefense = false;  // a defender has just won his duel
    bool bSuccessTactics = false;  // a duel or shot has just been won only by what both sides' tactics add

private:
    bool user;
};
