/// A possession as it is written in the play book: ten men with what each of them does, and what decides whether it
/// scores. Written toward the right basket; toward the left one every x changes its sign.
#pragma once

#include "game/court_player/PlayerAction.h"
#include "game/court_player/ShotTypes.h"
#include "game/records/Tactics.h"

/// Who does something in a play: attackers by their slot, defenders by their place in the line-up.
struct PlayerNum {
    enum : int { None, _1, _2, _3, _4, _5, _All = 10 };
};

/// What has to go well, in this order: the shot itself or a duel, the defence, and a last shot draw.
enum class PosetionCondition1 {
    None,
    ThreePoint,
    MidRangeShot,
    PaintZoneShot,
    Athletic80,
    Athletic90,
    Dribble_VS_Defense,
    Athletic_VS_Defense,
    Success100,
    FreeThrow
};
enum class PosetionCondition2 {
    None,
    ThreePoint_VS_Defense,
    Skill_VS_Defense,
    MidShot_VS_Defense,
    Athletic_VS_Defense,
    PaintZone_VS_Defense,
    Strength_VS_Defense,
    BQ_VS_Defense,
    BQ80,
    BQ70
};
enum class PosetionCondition3 { None, FreeThrow };
/// Which shooter plays against a defender of another size. These conditions cut the defender's rating before anything
/// is decided.
enum class PosetionCondition4 { None, MissMatchB_Def98 };
enum class PosetionCondition5 { None, MissMatchA_Def98, MissMatchA_Def97, Defense98 };

/// The ways of the ball that suit a kind of shot. A way that stands there twice comes twice as often.
struct PosetionShotSuccessFailList {
    std::vector<ShotSuccessType> shotSuccessTypes;
    std::vector<ShotFailType> shotFailTypes;
};

/// What the play fixes for all that happens on the court.
struct PosetionRules {
    int point = 2;  // of its basket; 1 for free throws
    int pointType = PointType::TwoPoint;

    // PlayerNum
    int shotPlayerNumber = PlayerNum::_1;  // None: it ends without a shot
    int assist = PlayerNum::None;
    int rebound = PlayerNum::None;  // _All: the defenders share it

    PosetionCondition1 condition1{};
    PosetionCondition2 condition2{};
    PosetionCondition3 condition3{};
    PosetionCondition4 condition4{};
    PosetionCondition5 condition5{};
    int defender1 = 0, defender2 = 0, defender3 = 0, defender4 = 0;  // of the conditions 1, 2, 4 and 5

    bool isSetPlay = false;       // its own rate decides instead of the conditions
    bool bFailFirstShot = false;  // the first shot misses, and the play goes on
    bool bPassMiss = false;       // the pass goes astray

    /// The play's own, where no shared list is named. A first shot that has to miss always takes its own.
    PosetionShotSuccessFailList shotTypes;
    std::shared_ptr<const PosetionShotSuccessFailList> shotSuccessFailTypes;

    std::string name;                  // for people
    int ballPlayer = PlayerNum::None;  // who has the ball at the beginning
};

class Posetion : public PosetionRules {
public:
    struct Man {
        bool active = true;  // else he is hidden
        glm::vec3 position{0};
        float face = 0;  // degrees: 0 looks along z, 90 along x
        std::vector<PlayerAction> actionList;
    };
    /// The camera looks straight across the court.
    struct Camera {
        glm::vec3 position{0};
        float pitch = 0;  // degrees downward
    };
    struct Judge {
        glm::vec3 position{0};
        float face = 0;
    };

    /// Seconds from its beginning until somebody shoots; none when nobody does.
    std::optional<float> UntilShot() const;
    /// The attackers run ahead of the defenders, from their own half on.
    bool IsBreak() const { return idea == 1; }

    std::array<Man, 5> teamLeft, teamRight;  // attackers by slot, defenders by line-up
    glm::vec3 ball{0};                       // where it lies when nobody has it
    Camera posetionCamera;
    std::optional<Judge> judge;

    int freeThrowCount = 0;  // of the series that it opens, or 1 more throw for a basket with a foul
    int speech = 0;          // the number of the possession whose words the commentator uses; 0 for none
    int idea = 0;            // what users remember of it, such as a screen; plays with the same number look alike
};

/// The play book. It never changes once it is read, so whoever has got a play may keep pointing to it.
class PosetionList {
public:
    /// Returns the game's own; empty when its files are missing.
    static const PosetionList& Get();
    /// Finds a play as authors call it: "12", set play "s3", skill "k1" and another way to show it "k1b", tip-off "t1",
    /// pass-in "i1", foul behind the arc "a1", last free throw "f1"; null when there is none.
    const Posetion* Find(std::string_view play) const;
    /// Points that a skill brings, by its number; 0 when there is none.
    int SkillPoint(int skill) const;

    std::vector<Posetion> list;                            // possessions, called by number from 1
    std::vector<Posetion> posetionStart;                   // tip-offs
    std::vector<Posetion> posetionPass;                    // how a quarter begins
    std::vector<Posetion> posetionFoulAtArc;               // what leads to three free throws
    std::vector<Posetion> posetionSetPlay;                 // by id from 1
    std::vector<std::vector<Posetion>> skillPosetionList;  // by the skill's number from 1
    Posetion posetionFreeThrow;                            // the last throw of every series
};
