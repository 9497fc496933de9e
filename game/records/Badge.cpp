/*
 * Counts deeds towards badges, keeps the three badges on show, and reads the gifts for logging in.
 * The server's list sets the counters; IncreaseCounter then carries them on locally and tells the
 * alarms what it unlocked. The places on show belong to the account, so SetBadge and its kin
 * change that record and not the list.
 */
#include "game/records/Badge.h"

#include "engine/core/Tween.h"
#include "game/core/Format.h"
#include "game/records/Account.h"
#include "game/records/Alarms.h"
#include "game/records/Reward.h"

namespace VX::Data {

Only<struct Badge> Badge;
Only<struct Attendance> Attendance;

void BadgeInfo::SetData(const Json& row) {
    row.ReadRow(id, mission_type, mission_count, counter);
    // Worked out here, not read from the row: 9 of 10 is still locked, 10 of 10 is unlocked.
    unlocked = counter >= mission_count;
}

void Badge::SetData(const Json& reply) {
    list.clear();
    unlocked_list.clear();
    Refill(list, reply["list"]);
}

void Badge::IncreaseCounter(int missionType, int count) {
    if (list.empty()) return;
    // Comparing with this size afterwards shows whether this very call has unlocked something, as
    // the list also holds badges from earlier calls.
    const size_t before = unlocked_list.size();
    for (const auto& badge : list) {
        if (badge->unlocked || badge->mission_type != missionType) continue;
        badge->counter = Sum(badge->counter, count);
        badge->unlocked = badge->counter >= badge->mission_count;
        if (!badge->unlocked) continue;
        unlocked_list.push_back(badge->id);
        alarms.eventOnce(Format("BADGE_UNLOCK_{0}", badge->id));
    }
    if (unlocked_list.size() == before) return;  // else each win would change the badges that the player has chosen
    alarms.playTab();
    // Called once with the mission's type, even if several badges of that type were unlocked
    // together.
    AfterReal(0.1f, [missionType] { alarms.badgeUnlocked(missionType); });
}

void Badge::SetBadge(int id) {
    const auto place = std::ranges::find(Account.badge, 0);
    // Nothing happens when the three places are full or the badge is on show already. {5, 0, 0}
    // becomes {5, 7, 0} with badge 7; taking 5 away then leaves {0, 7, 0}, and 7 keeps its place.
    if (place != Account.badge.end() && !std::ranges::count(Account.badge, id)) *place = id;
}

void Badge::SetBadges(int first, int second, int third) { Account.badge = {first, second, third}; }

void Badge::UnsetBadge(int id) {
    const auto place = std::ranges::find(Account.badge, id);
    if (place != Account.badge.end()) *place = 0;
}

void Attendance::SetData(const Json& reply) {
    table.clear();
    Refill(table, reply["table"]);
    day = reply["day"].Int();
    isAttendance = reply["done"].Bool();
    Reward.SetData(reply);
}

}  // namespace VX::Data
