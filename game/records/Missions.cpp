/*
 * Moves mission counters as soon as the player does something, and refills them from the server's
 * replies. A deed holds a mission type for each kind it serves, and Count passes it on to the
 * daily, guide, league and special missions and to the badges. League and special missions share
 * one counting loop and stay still until their list is loaded. The guide mission is a single
 * record that is also backed by stored counters for each type, so that earlier deeds still count.
 * Counting also calls the alarms, which follow the counters.
 */
#include "game/records/Missions.h"

#include "game/core/kuJsonTable.h"
#include "game/core/Stored.h"
#include "game/records/Account.h"
#include "game/records/Alarms.h"
#include "game/records/Badge.h"
#include "game/records/BattlePass.h"
#include "game/records/Built.h"
#include "game/records/League.h"

namespace VX::Data {

// The word struct is needed here, because the variable has the type's name and hides it.
Only<struct DailyMission> DailyMission;
Only<struct GuideMission> GuideMission;
Only<struct LeagueMission> LeagueMission;
Only<struct SpecialMission> SpecialMission;

// Zero in a field of the deed means that this kind of mission has nothing to count, so one deed
// can move from none to all five counters.
void Count(const Deed& deed, int times) {
    if (deed.daily) DailyMission.IncreaseCounter(deed.daily, times);
    if (deed.guide) GuideMission.IncreaseCounter(deed.guide, times);
    if (deed.league) LeagueMission.IncreaseCounter(deed.league, times);
    if (deed.special) SpecialMission.IncreaseCounter(deed.special, times);
    if (deed.badge) Badge.IncreaseCounter(deed.badge, times);
}

// ---- Every day

void DailyMissionInfo::SetData(const Json& row) {
    id = row["ID"].Int();
    mission_type = row["MISSION_TYPE"].Int();
    mission_lv = row["MISSION_LV"].Int();
    num = row["NUM"].Int();
    reward_type = row["REWARD_TYPE"].Int();
    reward_num = row["REWARD_NUM"].Int();
    counter = row["counter"].Int();
    point = row["POINT"].Int();
    orderId = row["ORDERID"].Int();
    done = row["done"].Int() > 0;
}

void DailyMission::SetData(const Json& reply) {
    list.clear();
    Refill(list, reply["list"]);
    pointRewardBoxId = reply["dailyMissionPointRewardBoxId"].Int();
    pointRewardNeedValue = reply["dailyMissionPointRewardNeeded"].Int();
    pointRewardGained = reply["dailyMissionPointRewardGet"].Int() == 1;
    // Needs the target read above. With a target of 120, 135 points become 120. The inner max
    // keeps the upper bound from falling below the lower one, for which std::clamp is undefined.
    point = std::clamp(reply["dailyMissionPoint"].Int(), 0, std::max(pointRewardNeedValue, 0));
    remainTime.ReadFrom(reply["remainTime"]);
}

void DailyMission::UpdateInfoByType(const Json& row) {
    const auto mission = GetByType(row["MISSION_TYPE"].Int());
    if (!mission) return;
    // SetData overwrites the whole record, so the old one is copied first. The place in the order
    // and the done flag survive from it, whatever the row says; id, level, target, reward and
    // counter come from the row.
    const DailyMissionInfo before = *mission;
    mission->SetData(row);
    mission->orderId = before.orderId;
    mission->done = before.done;
}

void DailyMission::DoneMission(int id) {
    const auto mission = GetById(id);
    if (!mission) return;
    mission->done = true;
    mission->mission_lv = Sum(mission->mission_lv, 1);
    // The counter is filled up to the target so that the progress reads as complete, while done
    // keeps the mission out of GetCompleteCount.
    mission->counter = mission->num;
}

void DailyMission::RemoveById(int id) {
    const auto mission = GetById(id);
    // An unknown id gives a null pointer, which matches no row as long as the list holds no null
    // entries.
    std::erase(list, mission);
}

void DailyMission::IncreaseCounter(int type, int count) {
    if (const auto mission = GetByType(type)) mission->counter = Sum(mission->counter, count);
    // Is called even when no mission has that type.
    alarms.lobby();
}

int DailyMission::GetCompleteCount() const {
    return int(std::ranges::count_if(list, [](const auto& row) { return !row->done && row->counter >= row->num; }));
}

void DailyMission::UpdateMissionState() {
    if (!BattlePass.IsItAllUnlocked()) return;
    for (const auto& mission : list) {
        // Only raises the counter: one that is already above the target stays as it is.
        if (mission->mission_type == DailyMissionType::BattlePassReward)
            mission->counter = std::max(mission->counter, mission->num);
    }
}

// ---- One after the other

namespace {

/// What was done of one-time missions, whichever mission was on.
Stored<int> Remembered(int type) { return Stored<int>(Format("GUIDEMISSION{0}", type)); }

}  // namespace

// Takes the larger of the two: with a counter of 0 and a stored 1, the result is 1. The explicit
// int makes the stored value convert before the comparison.
int GuideMissionInfo::Counter() const { return std::max<int>(counter, Remembered(mission_type)); }

std::string GuideMissionInfo::Desc() const {
    return kuJsonTable::getLocalFormatData("Mission_Lang", Format("GUIDE_{0:D3}", mission_type), num);
}

void GuideMission::SetData(const Json& reply) {
    // Only the presence of the member matters, not its value. The last mission then stays in info,
    // so isDone must be checked before info is used.
    isDone = reply.Has("done");
    if (isDone) return;
    // Filled by position, so this order must match the order of the fields in GuideMissionInfo.
    info = {reply["ID"].Int(),          reply["MISSION_TYPE"].Int(), reply["NUM"].Int(),
            reply["REWARD_TYPE"].Int(), reply["REWARD_NUM"].Int(),   reply["counter"].Int()};
    UpdateMissionState();
}

void GuideMission::UpdateCounter(const Json& reply) {
    const Json mission = reply["mission_guide"];
    if (!mission) return;
    info.counter = mission["counter"].Int();
    UpdateMissionState();
}

// For missions about a building, progress follows from the building's level and replaces the
// counter that was sent or counted. It must therefore run after each change from the server. If
// there is no such building or it isn't owned, the counter stays.
void GuideMission::UpdateMissionState() {
    const auto building = Built.GetBuildingInfo(BuildingOf(info.mission_type));
    if (building && building->owned)
        info.counter = std::clamp(BuiltSoFar(info.mission_type, building->level), 0, std::max(info.num, 0));
}

void GuideMission::IncreaseCounter(int type, int count) {
    if (Is1TimeMission(type)) Remembered(type) = Sum(info.Counter(), 1);
    // Only the current mission's own type moves its counter, but the alarm is called for every
    // type.
    if (type == info.mission_type) info.counter = Sum(info.counter, count);
    alarms.guideMission();
}

bool GuideMission::Is1TimeMission(int type) { return IsOneTimeMission(type); }

// ---- Of a league, and of the third to the seventh day

void MissionInfo::SetData(const Json& row) {
    row.ReadRow(id, mission_type, mission_num, reward_type, reward_num, reward_param, counter);
    // The seven fields above take places 0 to 6 of the row, so this flag is at 7.
    acquired = row[7].Int() == 1;
}

int MissionList::GetAvailableRewardCount() const {
    return int(std::ranges::count_if(
        list, [](const auto& row) { return !row->acquired && row->counter >= row->mission_num; }));
}

void MissionList::Count(int type, int count) {
    bool counted = false;
    // There is no early exit: if two missions share a type, both advance, unlike the daily list,
    // where only the first one found does.
    for (const auto& mission : list) {
        if (mission->mission_type != type) continue;
        mission->counter = Sum(mission->counter, count);
        counted = true;
    }
    if (counted) alarms.playTab();
}

void LeagueMission::IncreaseCounter(int type, int count) {
    if (isLoaded) Count(type, count);
}

// Also true after a change of league: with a list loaded for league 3 and the player now in 4, it
// has to be asked for again.
bool LeagueMission::NeedInfo() const {
    return League.league >= 1 && League.league <= 5 && (!isLoaded || loadedFor != League.league);
}

void LeagueMission::Loading() {
    // Clear resets the whole object, flags included, so it has to come before the two assignments.
    // The old league's missions go with it, and nothing is counted until the new list arrives.
    Clear();
    isLoaded = true;
    loadedFor = League.league;
}

void SpecialMission::SetData(const Json& reply) {
    timeEnd.ReadFrom(reply["time"]);
    // When Refill returns false, isActivate keeps its value; only Clear switches it off here.
    if (Refill(list, reply["list"])) isActivate = true;
}

void SpecialMission::IncreaseCounter(int type, int count) {
    if (isLoaded && isActivate) Count(type, count);
}

bool SpecialMission::NeedInfo() const { return !isLoaded && Account.loginDay >= 3 && Account.loginDay <= 7; }

}  // namespace VX::Data
