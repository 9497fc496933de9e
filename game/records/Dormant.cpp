/*
 * Copies server replies into plain records, most tables going row by row through Refill. A few
 * records do more than copy: LoginStat compares a date kept in the preferences, NewbieMission goes
 * on counting between replies and wakes the lobby's alarm, and Box changes single slots and tells
 * Reward which chest is meant. Those changes work on entries that SetData has made, so they have
 * no effect before the first reply.
 */
#include "game/records/Dormant.h"

#include "game/core/kuJsonTable.h"
#include "game/core/kuUtil.h"
#include "game/records/Alarms.h"

namespace VX::Data {

Only<struct Emoji> Emoji;
Only<struct LoginStat> LoginStat;
Only<struct MyLastResultInfo> MyLastResultInfo;
Only<struct LoginReward> LoginReward;
Only<struct NewbieMission> NewbieMission;
Only<struct Box> Box;
Only<struct UserAIMatch> UserAIMatch;
Only<struct TeamInfo> TeamInfo;
Only<struct PowerUpList> PowerUpList;
Only<struct IngameLevelUpList> IngameLevelUpList;
Only<struct Fuse> Fuse;
Only<struct FuseResult> FuseResult;
Only<struct RewardTable> RewardTable;

// ---- With the account

void LoginStat::UpdateLoginStat() {
    // Only the first call on a new date gets past the check and sets the counts to 0. Storing the
    // date at the end is what makes later calls that day return at once.
    const std::string today = kuUtil::GetDate();
    if (Preferences::Text("LOGINSTAT_DATE") == today) return;
    playCount = winPVP = losePVP = 0;
    Preferences::Set("LOGINSTAT_DATE", today);
}

void MyLastResultInfo::SetData(const Json& reply) {
    // A ranking that the reply lacks keeps its former numbers, and one without a reward renews
    // only its rank. Call Clear first if nothing old may remain.
    const auto read = [&](const char* name, int& rank, int& type, int& num) {
        if (const Json result = reply[name]) {
            rank = result["rank"].Int();
            if (const Json reward = result["reward"]) {
                type = reward["TYPE"].Int();
                num = reward["NUM"].Int();
            }
        }
    };
    read("league", leagueRank, leagueRewardType, leagueRewardNum);
    read("local", localRank, localRewardType, localRewardNum);
    read("world", worldRank, worldRewardType, worldRewardNum);
    rewardAcquired = reply["rewardAcquired"].Bool();
}

void LoginRewardInfo::SetData(const Json& row) {
    day = row["DAY"].Int();
    // A std::string, so that "TYPE" + number joins text. Three rewards are added for each row, and
    // they are appended, so a row belongs in a new info.
    for (const std::string number : {"1", "2", "3"}) {
        rewards.push_back({row["TYPE" + number].Int(), row["NUM" + number].Int(), row["PARAM" + number].Int()});
    }
}

void LoginReward::SetData(const Json& reply) {
    isAttendance = true;
    if (const Json info = reply["info"]) {
        day = info["continuous_login"].Int();
        reward3_received = info["day3_received"].Int();
        reward7_received = info["day7_received"].Int();
    }
    // Emptied first, so that old days go even when the reply has no table.
    table.clear();
    Refill(table, reply["table"]);
}

// ---- Missions of the first days

void NewbieMissionInfo::SetData(const Json& row) {
    row.ReadRow(std::ignore, std::ignore, ID, DAY, NUM, POINT, TYPE, AMOUNT, MISSION_TYPE);
    // Must follow ReadRow: SetCount limits the count to NUM, which would still be 0 before it.
    // With 7 sent and a NUM of 5 the count is 5.
    SetCount(row[0].Int());
    acquired = row[1].Int() == 1;
}

void NewbieMission::SetData(const Json& reply) {
    table.clear();
    Refill(table, reply["table"]);
    pointInfo.clear();
    Refill(pointInfo, reply["tablePoint"]);
    // The rows may come in any order: 20, 60 and 40 raise a pointMax of 0 to 60.
    for (const auto& row : pointInfo) pointMax = std::max(pointMax, row->POINT);
    if (const Json info = reply["pointInfo"]) {
        point = info[0].Int();
        const std::vector<int> claimed = info[1].Ints();
        day = info[2].Int();
        // Needs the rows read above, because the reply names claimed levels apart from them. A
        // list of 1 and 3 marks the rows with LV 1 and 3 and unmarks the others.
        for (const auto& row : pointInfo) row->acquired = std::ranges::find(claimed, row->LV) != claimed.end();
    }
    remainTime.ReadFrom(reply["remainTime"]);
    isTimeOver = reply["isTimeOver"].Bool();
    // A negative elapsed time means that the end still lies ahead. This is worked out once for
    // each reply and doesn't turn false by itself when the time runs out.
    available = remainTime.Elapsed() < 0;
}

// Raises each mission of the type, whatever its DAY, and SetCount stops it at its goal: 4 of 5
// plus 3 gives 5. The counts are changed only here in memory, and the next reply replaces them.
void NewbieMission::IncreaseCounter(int type, int count) {
    if (isTimeOver) return;
    for (const auto& row : table) {
        if (row->MISSION_TYPE == type) row->SetCount(Sum(row->count, count));
    }
    alarms.lobby();
}

int NewbieMission::GetCompleteCount() const {
    // Counts missions that are finished but whose reward hasn't been taken yet.
    return int(std::ranges::count_if(table, [](const auto& row) { return !row->acquired && row->count >= row->NUM; }));
}

// ---- Chests that open with time, and an offer of any form

std::string BoxInfo::name() const { return kuJsonTable::getLocalData("Shop_Lang", Format("CHEST_{0}", boxId)); }

void Box::SetData(const Json& reply) {
    list.clear();
    // Makes all four slots even when some hold no chest, so that Get finds the numbers 1 to 4 from
    // then on. The members carry the slot's number, as in "price2".
    for (int slot = 1; slot <= 4; slot++) {
        const auto info = std::make_shared<BoxInfo>();
        const std::string number = std::to_string(slot);
        info->slotId = slot;
        info->boxId = reply["slot" + number].Int();
        // Without this member the slot stays locked, as a new BoxInfo is.
        if (const Json lock = reply["lock" + number]) info->isLock = lock.Int() == 1;
        info->unlockTime = reply["unlockTime" + number].Int();
        info->remainTime.ReadFrom(reply["remainTime" + number]);
        info->price = reply["price" + number].Int();
        info->max_grade = reply["max_grade" + number].Int();
        list.push_back(info);
    }
}

void Box::SetTargetSlot(int slotId) {
    targetSlotId = slotId;
    // For an unknown slot the target is still noted, but Reward keeps its former chest.
    if (const auto info = Get(slotId)) Reward.chestId = info->boxId;
}

// Empties the slot once its chest is gone. The target's number itself stays.
void Box::ClearTargetSlot() {
    if (const auto info = Get(targetSlotId)) {
        info->boxId = 0;
        info->isLock = true;
    }
}

// Puts a new, locked chest into one slot. Returns the slot's number from the reply even when there
// is no such slot and nothing was changed.
int Box::UpdateData(const Json& reply) {
    const int slotId = reply["slotId"].Int();
    if (const auto info = Get(slotId)) {
        info->boxId = reply["CHEST"].Int();
        info->isLock = true;
        info->unlockTime = reply["UNLOCK_TIME"].Int();
        // The time of the chest that was here before must not pass to the new one.
        info->remainTime = "";
        info->price = reply["UNLOCK_PRICE"].Int();
    }
    return slotId;
}

// ---- Other kinds of games

void UserAIMatchInfo::SetData(const Json& row) {
    nick = row[0].RawText();
    level = row[1].Int();
    tier = row[2].Int();
    country = row[3].RawText();
    thum = row[4].Int();
    win = row[5].Int();
    trophy = row[6].Int();
    gold = row[7].Int();
}

void UserAIMatch::SetData(const Json& reply) {
    // The date changes only when Refill returns true, so that it belongs to the list.
    if (Refill(list, reply["list"])) date = reply["date"].RawText();
}

void LeagueReward::SetData(const Json& reply) {
    const Json info = reply["oppInfo"];
    // Without an opponent the former one stays.
    if (!info) return;
    nick = info["nick"].Text();
    emblem = info["emblem"].Int();
    level = info["level"].Int();
    tactic_off = info["tactic_off"].Int();
    tactic_def = info["tactic_def"].Int();
    main = info["main"].Ints();
    sub = info["sub"].Ints();
    option = info["option"].Ints();
}

// ---- Tables of growth and rewards

void PowerUp::SetData(const Json& row) {
    level = row["level"].Int();
    cost = row["cost"].Int();
    atk_up = row["atk_up"].Float();
}

void PowerUpList::SetData(const Json& rows) {
    list.clear();
    Refill(list, rows);
}

void IngameLevelUp::SetData(const Json& row) {
    level = row["level"].Int();
    cost_exp = row["cost_exp"].Int();
}

void IngameLevelUpList::SetData(const Json& rows) {
    list.clear();
    Refill(list, rows);
}

int IngameLevelUpList::GetCost(int level) const {
    const auto to = Get(level), from = Get(Sum(level, -1));
    // The table holds running totals, so a step costs the difference: with 100 at level 1 and 250
    // at level 2, level 2 costs 150. The lowest level has none before it and costs its whole
    // total; an unknown level costs 0. Subtracting as double keeps extreme values from overflowing
    // int.
    return to ? Whole(double(to->cost_exp) - (from ? from->cost_exp : 0)) : 0;
}

void FuseInfo::SetData(const Json& row) {
    grade = row["GRADE"].Int();
    coin = row["COIN"].Int();
    mushroom = row["MUSHROOM"].Int();
    rate = row["RATE"].Int();
    cardGrade = row["CARD_GRADE"].Int();
    cardNum = row["CARD_NUM"].Int();
    cardNumSlot = row["CARD_NUM_SLOT"].Int();
    failRewardType = row["FAIL_REWARD_TYPE"].Int();
    failReward = row["FAIL_REWARD"].Int();
}

void RewardInfi::SetData(const Json& row) {
    stage = row["STAGE"].Int();
    reward = row["REWARD_INFI"].Int();
    // Only 1 means taken; any other number leaves it open.
    acquired = row["acquired"].Int() == 1;
}

void RewardPVP::SetData(const Json& row) {
    trophy = row["TROPHY"].Int();
    reward_pvp = row["REWARD_PVP"].Int();
    acquired = row["acquired"].Int() == 1;
}

void RankingRewardInfo::SetData(const Json& row) {
    rankFrom = row["RANK_FROM"].Int();
    rankTo = row["RANK_TO"].Int();
    type = row["TYPE"].Int();
    num = row["NUM"].Int();
}

void RewardTable::SetData(const Json& reply) {
    // Unlike the tables above, these lists aren't emptied here first, so Refill alone decides what
    // stays when a member is missing.
    Refill(rewardInfi, reply["rewardInfi"]);
    Refill(rewardPVP, reply["rewardPVP"]);
    Refill(rewardRank, reply["rewardRank"]);
}

}  // namespace VX::Data
