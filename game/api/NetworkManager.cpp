/*
 * Follows the app's pauses and decides on return what an absence brings. Pausing notes the time
 * and, unless an earlier absence is still unpaid, reports its start to the server and raises
 * `bEarnsAway`. Resuming measures the time and picks the outcome by its length. Without a session,
 * or while `IsPurchaseProcessing` holds, neither half does anything.
 */
#include "game/api/NetworkManager.h"

#include "engine/core/Scenes.h"
#include "engine/core/Tween.h"
#include "engine/services/Calendar.h"
#include "engine/services/Secrets.h"
#include "game/api/Account.h"
#include "game/api/RequestScreen.h"
#include "game/records/Account.h"

std::string NetworkManager::_nick() { return VX::Data::Account.lastNick; }
std::string NetworkManager::_userKey() { return Secrets::Text("USERKEY"); }
std::string NetworkManager::_secretKey() { return Secrets::Text("SECRETKEY"); }

void NetworkManager::RestartClient() { Scenes::LoadInBackground("Title"); }

void NetworkManager::Created() { Stay(); }

void NetworkManager::Paused(bool paused) {
    constexpr double minute = 60, hour = 60 * minute;
    if (_sessionKey.empty() || IsPurchaseProcessing()) return;
    if (paused) {
        pauseTime = Calendar::Now();
        beginsOffline = !bFounding && !bEarnsAway;
        if (beginsOffline) {
            VX::Http::Account::OfflineBegin();
            bEarnsAway = true;
        }
        return Remind(true);
    }
    // Pauses for an advert aren't noted, so there may be no time from which to count.
    if (pauseTime) {
        // Taking the time out also empties it, so a second resume without a pause counts nothing.
        // 59 seconds are too short to pay, 60 to 3599 show the earnings, and from 3600 on the
        // title scene loads.
        const double away = Calendar::Now() - *std::exchange(pauseTime, {});
        if (away >= hour) {
            Tween::KillAll();
            Scenes::Load("Title");
        } else if (away >= minute) {
            if (RequestScreen* screen = RequestScreen::Current()) screen->ShowOfflineEarning();
        } else if (beginsOffline) {  // otherwise a longer absence before this one is still to be paid
            bEarnsAway = false;
        }
    }
    Remind(false);
}
