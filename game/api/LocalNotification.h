/// Reminds a player who stays away of the day's games: once, at the next half past twelve.
#pragma once

#include "engine/Common.h"

namespace LocalNotification {

/// From now on leaving the game plans the reminder and coming back cancels it. Tests and pictures don't call this.
void Begin();

void SetNotification();
void AddNotification(const std::string& title, const std::string& explain, double time);
void CancelAllLocalNotifications();

}  // namespace LocalNotification
