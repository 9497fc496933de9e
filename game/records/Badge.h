#pragma once

#include "game/core/Deeds.h"
#include "game/records/Record.h"

namespace VX::Data {

struct BadgeInfo {
    void SetData(const Json& row);

    int id = 0, mission_type = 0, mission_count = 0, counter = 0;
    bool unlocked = false;
};

/// The badges that the club has earned. The three that it shows stand in the account.
struct Badge {
    void SetData(const Json& reply);
    std::shared_ptr<BadgeInfo> GetInfo(int id) const { return Find(list, &BadgeInfo::id, id); }
    /// Counts something that was just done; badges are unlocked without waiting for the server.
    void IncreaseCounter(int missionType, int count = 1);
    /// Puts it into the first empty place.
    static void SetBadge(int id);
    static void SetBadges(int first, int second, int third);
    static void UnsetBadge(int id);

    Rows<BadgeInfo> list;
    std::vector<int> unlocked_list;  // since the server's last list
};
extern Only<struct Badge> Badge;

struct AttendanceReward {
    int day = 0, type = 0, param = 0, num = 0;

    void SetData(const Json& row) { row.ReadRow(day, type, param, num); }
};

/// The gifts for logging in each day, in rounds of 21.
struct Attendance {
    void SetData(const Json& reply);
    std::shared_ptr<AttendanceReward> Get(int day) const {
        return Find(table, &AttendanceReward::day, Sum(day, -1) % 21 + 1);
    }
    std::shared_ptr<AttendanceReward> GetCurrent() const { return Get(day); }

    bool isAttendance = false;  // done for today
    int day = 0;
    Rows<AttendanceReward> table;
};
extern Only<struct Attendance> Attendance;

}  // namespace VX::Data
