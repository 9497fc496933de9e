/*
 * Plans one reminder when the player leaves the game and cancels it when the player returns. Begin
 * hooks both into NetworkManager::Remind.
 */
#include "game/api/LocalNotification.h"

#include "engine/services/Calendar.h"
#include "engine/services/Desktop.h"
#include "game/api/NetworkManager.h"
#include "game/core/kuJsonTable.h"

void LocalNotification::Begin() {
    CancelAllLocalNotifications();  // the reminder planned when the game was last left
    NetworkManager::Remind = [](bool away) { away ? SetNotification() : CancelAllLocalNotifications(); };
}

void LocalNotification::SetNotification() {
    using enum Calendar::Zone;
    std::tm noon = Calendar::Parts(Calendar::Now(), Local);
    noon.tm_hour = 12;
    noon.tm_min = 30;
    noon.tm_sec = 0;
    // Left at 14:00 on a Saturday, the game reminds on Sunday; at 12:30:00 sharp the day stays.
    if (Calendar::Moment(noon, Local) < Calendar::Now()) noon.tm_mday++;
    const double time = Calendar::Moment(noon, Local);
    // The weekday is worked out anew from the final time, as raising tm_mday leaves noon.tm_wday
    // on the old day.
    const bool sunday = Calendar::Parts(time, Local).tm_wday == 0;
    AddNotification("Rimward",
                    kuJsonTable::getLocalData("Main_Lang", sunday ? "LOCALNOTI_PLAYOFF1" : "LOCALNOTI_DAILY1"), time);
}

void LocalNotification::AddNotification(const std::string& title, const std::string& explain, double time) {
    Desktop::NotifyAt(time, title, explain);
}

void LocalNotification::CancelAllLocalNotifications() { Desktop::CancelNotification(); }
