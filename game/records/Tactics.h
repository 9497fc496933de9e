/// How a club plays: its offence and defence, the plays that belong to them, and the set plays that it has learnt.
#pragma once

#include "game/core/Stored.h"
#include "game/records/Record.h"

/// The kinds of shots, which tactics help and players are rated by.
struct PointType {
    enum : int { ThreePoint, TwoPoint, PaintZone, FreeThrow };
};

namespace VX::Data {

/// What a level of any offence costs and gives, in thousandths.
struct TacticsLvInfo {
    int lv = 0, coin = 0, pos = 0, pos_bonus = 0;

    void SetData(const Json& row) { row.ReadRow(lv, coin, pos, pos_bonus); }
};

struct TacticsOff {
    /// The levels of the club's offences, and the table of levels; each only if the reply holds it.
    void SetData(const Json& reply);
    /// Returns the level's row, or the first row for levels beyond the end; none while there is no table.
    std::shared_ptr<TacticsLvInfo> Level(int level) const;

    Rows<TacticsLvInfo> lvTable;
};
extern Only<struct TacticsOff> TacticsOff;

}  // namespace VX::Data

/// An offence. The club's own ones are shared rows that know their level. An opponent gets a copy at his level.
struct TacticsOffense {
    TacticsOffense(int key, const Json& row);

    static void Load();
    static std::shared_ptr<TacticsOffense> Get(int key);
    static std::shared_ptr<TacticsOffense> Get(int key, int level);
    /// The one that the player has chosen.
    static inline Stored<int> tacticsOffenseId{"tacticsOffenseId", 1};
    static std::shared_ptr<TacticsOffense> GetSelected();
    static int CountNew();
    static void ClearNew();
    /// Whether the club has enough coins for the next level of any offence.
    static bool NeedUpgrade();

    std::string NAME() const;
    bool IsLocked() const;
    bool bMaxLv() const { return level >= MAX_LV; }
    bool needUpgrade() const;
    /// What the offence adds to the chance of a shot of its kind; 0 for other kinds.
    float GetBuffValueIf(int pointType) const { return BUFF == pointType + 1 ? BuffValue() : 0; }
    float BuffValue() const;

    static inline VX::Data::Rows<TacticsOffense> list;

    int KEY = 0, UNLOCK_LV = 0, MAX_LV = 0;
    int STEMINA_USE = 0;       // stamina that each player on the court loses in each possession
    int FAMILY = 1;            // the family from whose lists its plays are drawn: see TacticsList
    std::array<int, 5> SEQ{};  // percent of the possessions from each of the lists 1 to 4
    int BUFF = 0;              // the kind of shot that it helps, from 1
    int POS_BOUNS = 0;         // 1: it helps more than others
    int level = 1;
    bool bNew = false;
    std::shared_ptr<VX::Data::TacticsLvInfo> lvTable;  // what the level gives
};

struct TacticsDefense {
    TacticsDefense(int key, const Json& row);

    static void Load();
    static std::shared_ptr<TacticsDefense> Get(int key);
    /// The one that the player has chosen.
    static inline Stored<int> tacticsDefenseId{"tacticsDefenseId", 1};
    static int CountNew();
    static void ClearNew();

    std::string NAME() const;
    bool IsLocked() const;
    /// What each defender gains, or loses, against that offence.
    int Bonus(int offense) const;

    static inline VX::Data::Rows<TacticsDefense> list;

    int KEY = 0, UNLOCK_LV = 0, STEMINA_USE = 0;
    std::array<int, 4> STRONG{}, WEAK{};  // offences; 0 for an empty place
    int STRONG_POINT = 0, WEAK_POINT = 0;
    bool bNew = false;
};

/// The plays that possessions are drawn from: six families, each with six lists of template numbers.
struct TacticsList {
    static constexpr int families = 6, lists = 6;

    static void Load(int family);
    /// Returns a copy of a list, so the caller can take out the plays that it draws. Both numbers count from 1. No list
    /// is empty.
    static std::vector<int> Get(int family, int list);
};

/// How likely each of the five players is to get each part in a play, in three variants; one table for each offence.
struct TacticsPlayer {
    TacticsPlayer(int key, const Json& row);

    static void Load();
    static std::shared_ptr<TacticsPlayer> Get(int offense, int slot);
    /// How many of a hundred plays are made for the player at that place in the order.
    static int PlaysFor(int offense, int slot);

    static inline std::vector<VX::Data::Rows<TacticsPlayer>> list;

    int KEY = 0;
    std::array<int, 3> RATE{};
};

namespace VX::Data {

struct SetPlayInfo {
    void SetData(const Json& row);
    std::string Name() const;
    bool bUnlocked() const;
    bool bMaxLv() const { return level >= level_max; }

    int id = 0, point = 0, level_max = 0;
    int link_tactics_1 = 0, link_tactics_2 = 0,
        link_tactics_bonus = 0;  // percent more with the first of these offences
    int lv_lock = 0;             // the account level that unlocks it
    int level = 1;
    bool used = false, bNew = false, bSuccess = false;
};

struct SetPlayLvInfo {
    int lv = 0, coin_2p = 0, coin_3p = 0, pos_2p = 0, pos_3p = 0;

    void SetData(const Json& row) { row.ReadRow(lv, coin_2p, coin_3p, pos_2p, pos_3p); }
    /// The price of the next level.
    int coin(int point) const { return point == 2 ? coin_2p : coin_3p; }
};

struct SetPlay {
    static constexpr int MaxCount = 5;  // in use at once

    void SetData(const Json& reply);
    Rows<SetPlayInfo> GetUsedList(bool isUsed = true) const;
    int GetUsedCount() const { return int(GetUsedList().size()); }
    /// How many more set plays could be in use: the club knows them, and there is room.
    int GetMissingCount() const;
    int CountNew() const;
    void ClearNew();
    /// Chance in percent, without and with what the offence adds.
    int GetRate(int level, int point) const;
    int GetRate(const SetPlayInfo& info, int offense) const;
    /// The average chance of the set plays in use, with the chosen offence.
    float GetAVG() const;
    /// Whether a set play is new or can be learnt further.
    bool RedDotState() const;

    Rows<SetPlayInfo> list;
    Rows<SetPlayLvInfo> lvTable;
};
extern Only<struct SetPlay> SetPlay;

}  // namespace VX::Data
