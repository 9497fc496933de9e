/// Data that the server can send but that no screen shows today. They are read all the same, so that a new screen can
/// use them.
#pragma once

#include "game/records/League.h"
#include "game/records/Record.h"
#include "game/records/Reward.h"

namespace VX::Data {

// ---- With the account

struct EmojiInfo {
    int id = 0;
    bool available = false;

    void SetData(const Json& row) {
        id = row["ID"].Int();
        // The reply calls it "owned".
        available = row["owned"].Bool();
    }
};
struct Emoji {
    void SetData(const Json& reply) { Refill(list, reply["emoji"]); }

    Rows<EmojiInfo> list;
};
extern Only<struct Emoji> Emoji;

/// Counts of one day.
struct LoginStat {
    // Call it before adding to the counts, or a new day's first game is added to the old day's and
    // then lost at the next call.
    void UpdateLoginStat();

    int playCount = 0, winPVP = 0, losePVP = 0, killEnemyCount = 0;
    bool bReport = false;
};
extern Only<struct LoginStat> LoginStat;

/// What the last period's rankings brought.
struct MyLastResultInfo {
    void SetData(const Json& reply);
    // Also sets rewardAcquired back to true.
    void Clear() { *this = {}; }

    int leagueRank = 0, leagueRewardType = RewardType::None, leagueRewardNum = 0;
    int localRank = 0, localRewardType = RewardType::None, localRewardNum = 0;
    int worldRank = 0, worldRewardType = RewardType::None, worldRewardNum = 0;
    // True until a reply says otherwise, so that an empty record doesn't look like a reward still
    // to be taken.
    bool rewardAcquired = true;
};
extern Only<struct MyLastResultInfo> MyLastResultInfo;

struct LoginRewardInfo {
    void SetData(const Json& row);

    int day = 0;
    // Three for each day, in the order of the numbers in the row's member names.
    std::vector<RewardInfo> rewards;
};
/// Pays for days in a row.
struct LoginReward {
    void SetData(const Json& reply);

    // Turns true with the first reply, whatever it contains.
    bool isAttendance = false;
    // How many days in a row, and whether the rewards of days 3 and 7 were received, kept as the
    // numbers that the reply sends.
    int day = 0, reward3_received = 0, reward7_received = 0;
    Rows<LoginRewardInfo> table;
};
extern Only<struct LoginReward> LoginReward;

// ---- Missions of the first days

struct NewbieMissionType {
    // The values count up from 1 to 11 and are meant for comparison with a row's MISSION_TYPE. A
    // name put in between would shift all those after it, so add new ones at the end.
    enum : int {
        Login = 1,
        UserLevel,
        UpgradeWeapon,
        KillEnemy,
        PlayChapter,
        PlayPVP,
        PlayTower,
        AttachRune,
        FuseWeapon,
        Spin,
        UseGem
    };
};
struct NewbieMissionInfo {
    void SetData(const Json& row);
    // Keeps the count from 0 to NUM: with a NUM of 5, 7 becomes 5 and -2 becomes 0. The inner max
    // is needed because std::clamp is undefined when its upper limit is below the lower one, as a
    // negative NUM would make it.
    void SetCount(int to) { count = std::clamp(to, 0, std::max(NUM, 0)); }

    // NUM is the goal that count has to reach.
    int ID = 0, DAY = 0, NUM = 0, POINT = 0, TYPE = 0, AMOUNT = 0, MISSION_TYPE = 0, count = 0;
    bool acquired = false;
};
struct NewbieMissionPointInfo {
    int LV = 0, POINT = 0, TYPE = 0, ITEM = 0, AMOUNT = 0;
    // Isn't part of the row; NewbieMission::SetData sets it from the list of claimed levels.
    bool acquired = false;

    void SetData(const Json& row) { row.ReadRow(LV, POINT, TYPE, ITEM, AMOUNT); }
};
struct NewbieMission {
    void SetData(const Json& reply);
    std::shared_ptr<NewbieMissionInfo> GetById(int id) const { return Find(table, &NewbieMissionInfo::ID, id); }
    // Gives a single mission, though several can share a type. IncreaseCounter goes through the
    // whole table instead.
    std::shared_ptr<NewbieMissionInfo> GetByType(int type) const {
        return Find(table, &NewbieMissionInfo::MISSION_TYPE, type);
    }
    void IncreaseCounter(int type, int count);
    int GetCompleteCount() const;

    int point = 0, pointMax = 0, day = 1;
    // Holds the moment when the missions end, so its elapsed time is negative until then.
    LocalTime remainTime;
    // Two separate answers: available is worked out from remainTime when a reply is read, while
    // isTimeOver comes from the server and is the one that stops the counting.
    bool available = false, isTimeOver = false;
    Rows<NewbieMissionInfo> table;
    Rows<NewbieMissionPointInfo> pointInfo;
};
extern Only<struct NewbieMission> NewbieMission;

// ---- Chests that open with time, and an offer of any form

struct BoxInfo {
    // Looks the name up by the chest's number: boxId 3 has the key CHEST_3.
    std::string name() const;

    // Slots count from 1, and a boxId of 0 is an empty slot.
    int slotId = 0, boxId = 0, unlockTime = 0, price = 0, max_grade = 0;
    bool isLock = true;
    LocalTime remainTime = "";
};
struct Box {
    void SetData(const Json& reply);
    // Returns the list's own entry, so changes to it show everywhere. Null when there is no such
    // slot, as before the first SetData.
    std::shared_ptr<BoxInfo> Get(int slotId) const { return Find(list, &BoxInfo::slotId, slotId); }
    void SetTargetSlot(int slotId);
    void ClearTargetSlot();
    int UpdateData(const Json& reply);

    Rows<BoxInfo> list;
    // 0 is no slot, since they start at 1.
    int targetSlotId = 0;
};
extern Only<struct Box> Box;

struct PackInfo {
    int level = 0, bonus = 0;
    std::vector<RewardInfo> reward;
    LocalTime remainTime;
    bool isNew = false;
};

// ---- Other kinds of games

struct UserAIMatchInfo {
    void SetData(const Json& row);

    std::string nick, country;
    int level = 0, tier = 0, thum = 0, win = 0, trophy = 0, gold = 0;
};
struct UserAIMatch {
    void SetData(const Json& reply);

    Rows<UserAIMatchInfo> list;
    // Comes with the list and is renewed only together with it.
    std::string date;
};
extern Only<struct UserAIMatch> UserAIMatch;

// Describes an opponent's club, its tactics and its line-up, and holds no prize.
struct LeagueReward {
    void SetData(const Json& reply);

    std::string nick;
    int emblem = 0, level = 0, tactic_off = 0, tactic_def = 0;
    std::vector<int> main, sub, option;
};

/// Who was best, by league.
struct TeamInfo {
    // The empty braces matter: without them the arrays would start with undefined numbers.
    std::array<int, 6> leagueWinner{}, leagueWinner2{}, leagueBestScore{}, leagueBest3Point{}, leagueBestRebound{};
};
extern Only<struct TeamInfo> TeamInfo;

// ---- Tables of growth and rewards

struct PowerUp {
    int level = 0, cost = 0;
    float atk_up = 0;

    void SetData(const Json& row);
};
struct PowerUpList {
    void SetData(const Json& rows);
    // Searches by the level itself and not by position, so the rows may come in any order or with
    // gaps.
    std::shared_ptr<PowerUp> Get(int level) const { return Find(list, &PowerUp::level, level); }

    Rows<PowerUp> list;
};
extern Only<struct PowerUpList> PowerUpList;

struct IngameLevelUp {
    int level = 0, cost_exp = 0;  // altogether

    void SetData(const Json& row);
};
struct IngameLevelUpList {
    void SetData(const Json& rows);
    std::shared_ptr<IngameLevelUp> Get(int level) const { return Find(list, &IngameLevelUp::level, level); }
    /// Tells what this one step costs.
    int GetCost(int level) const;

    Rows<IngameLevelUp> list;
};
extern Only<struct IngameLevelUpList> IngameLevelUpList;

struct FuseInfo {
    void SetData(const Json& row);

    int grade = 0, coin = 0, mushroom = 0, rate = 0, cardGrade = 0, cardNum = 0, cardNumSlot = 0;
    int failRewardType = 0, failReward = 0;
};
struct Fuse {
    void SetData(const Json& reply) { Refill(list, reply["fuseInfo"]); }
    std::shared_ptr<FuseInfo> Get(int grade) const { return Find(list, &FuseInfo::grade, grade); }

    Rows<FuseInfo> list;
};
extern Only<struct Fuse> Fuse;

struct FuseResult {
    bool bSuccess = false;
    std::vector<int> usedWeapons, usedCastles;
    // Empty when there is no such reward, so test it before reading.
    std::optional<RewardInfo> failReward;
};
extern Only<struct FuseResult> FuseResult;

struct RewardInfi {
    int stage = 0, reward = 0;
    bool acquired = false;

    void SetData(const Json& row);
};
struct RewardPVP {
    int trophy = 0, reward_pvp = 0;
    bool acquired = false;

    void SetData(const Json& row);
};
struct RankingRewardInfo {
    int rankFrom = 0, rankTo = 0, type = 0, num = 0;

    void SetData(const Json& row);
};
struct League1stRankRewardInfo {
    int user_lv_grade = 0, type = 0, num = 0;
};
struct RewardCoop {
    int wave = 0, reward = 0;
    bool acquired = false;
};
struct RewardTable {
    void SetData(const Json& reply);

    Rows<RewardInfi> rewardInfi;
    Rows<RewardPVP> rewardPVP;
    Rows<RankingRewardInfo> rewardRank;
};
extern Only<struct RewardTable> RewardTable;

}  // namespace VX::Data
