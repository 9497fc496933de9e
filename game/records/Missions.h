/// Tasks with a reward. The screen on which something is done counts it at once: `Count(deeds::pickupGame)`. The
/// server's next list corrects the counters.
#pragma once

#include "game/core/Deeds.h"
#include "game/records/Record.h"

namespace VX::Data {

/// Counts something that was just done, in all missions and badges that it serves.
void Count(const Deed& deed, int times = 1);

// ---- Every day

struct DailyMissionInfo {
    void SetData(const Json& row);

    int id = 0, mission_type = 0, mission_lv = 0, num = 0;  // num is the target
    int reward_type = 0, reward_num = 0, counter = 0, point = 0, orderId = 0;
    bool done = false;  // the reward has been taken
};

struct DailyMission {
    void SetData(const Json& reply);
    /// The next level of a mission takes its place.
    void UpdateInfoByType(const Json& row);
    void DoneMission(int id);
    void RemoveById(int id);
    std::shared_ptr<DailyMissionInfo> GetById(int id) const { return Find(list, &DailyMissionInfo::id, id); }
    std::shared_ptr<DailyMissionInfo> GetByType(int type) const {
        return Find(list, &DailyMissionInfo::mission_type, type);
    }
    /// Counts for the first mission of that type.
    void IncreaseCounter(int type, int count = 1);
    /// How many rewards can be claimed.
    int GetCompleteCount() const;
    /// Completes the missions for pass rewards once every step of the pass is unlocked.
    void UpdateMissionState();

    Rows<DailyMissionInfo> list;
    int point = 0, pointRewardNeedValue = 120, pointRewardBoxId = 1;  // the points of the day fill a chest
    bool pointRewardGained = false;
    LocalTime remainTime;
};
extern Only<struct DailyMission> DailyMission;

// ---- One after the other

struct GuideMissionInfo {
    /// Includes what was done before the mission came.
    int Counter() const;
    std::string Desc() const;

    int id = 0, mission_type = 0, num = 0, reward_type = 0, reward_num = 0, counter = 0;
};

struct GuideMission {
    void SetData(const Json& reply);
    /// Many replies carry the progress of the current mission.
    void UpdateCounter(const Json& reply);
    void UpdateMissionState();
    void IncreaseCounter(int type, int count = 1);
    /// Whether one action of that type completes its mission, even if it was done before the mission came.
    static bool Is1TimeMission(int type);

    GuideMissionInfo info;
    bool isDone = false;  // there are no more
};
extern Only<struct GuideMission> GuideMission;

// ---- Of a league, and of the third to the seventh day

struct MissionInfo {
    void SetData(const Json& row);
    /// The progress as it is shown: never more than the target.
    int Counter() const { return counter < 0 ? 0 : std::min(counter, mission_num); }

    int id = 0, mission_type = 0, mission_num = 0;  // mission_num is the target
    int reward_type = 0, reward_num = 0, reward_param = 0, counter = 0;
    bool acquired = false;
};

struct MissionList {
    std::shared_ptr<MissionInfo> Get(int id) const { return Find(list, &MissionInfo::id, id); }
    int GetAvailableRewardCount() const;

    Rows<MissionInfo> list;
    bool isLoaded = false;  // asked for

protected:
    void Count(int type, int count);
};

struct LeagueMission : MissionList {
    void SetData(const Json& reply) { Refill(list, reply["list"]); }
    void IncreaseCounter(int type, int count = 1);
    /// Each league but the lowest has its own.
    bool NeedInfo() const;
    /// Is called when the server is asked for them.
    void Loading();
    void Clear() { *this = {}; }

private:
    int loadedFor = 0;
};
extern Only<struct LeagueMission> LeagueMission;

struct SpecialMission : MissionList {
    void SetData(const Json& reply);
    void IncreaseCounter(int type, int count = 1);
    bool NeedInfo() const;
    bool IsTimeOver() const { return timeEnd.Passed(); }
    void Clear() { *this = {}; }

    LocalTime timeEnd = "";
    bool isActivate = false;
};
extern Only<struct SpecialMission> SpecialMission;

}  // namespace VX::Data
