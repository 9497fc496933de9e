/*
 * Decides after a result whether an advert is due, from counts kept in the preferences, and goes
 * on with the callback in either case.
 */
#include "game/minigames/PageMiniGameAdSO.h"

#include "engine/services/Preferences.h"
#include "game/lobby/Adverts.h"
#include "game/records/Account.h"

namespace {

constexpr const char *afterWins = "InterstitialClear", *afterAny = "InterstitialAny";

bool IsThird(const char* count) {
    // The stored count runs 0, 1, 2; the third call sets it back to 0 and says yes.
    const int now = Preferences::Int(count) + 1;
    Preferences::Set(count, now >= 3 ? 0 : now);
    return now >= 3;
}

}  // namespace

void PageMiniGameAdSO::Interstitial(int totalStar, std::function<void()> callback) const {
    constexpr int firstWithAdverts = 7, firstWithMore = 41;
    // A lost stage from 7 to 40 is not counted, since IsThird is not reached. A due turn is used
    // up even if no advert is ready.
    const bool due = CurrentStage >= firstWithMore      ? IsThird(afterAny)
                     : CurrentStage >= firstWithAdverts ? totalStar >= 1 && IsThird(afterWins)
                                                        : false;
    if (!due || VX::Data::Account.IsSkipInterstitial || !ValdrixAdManager::IsInterstitialReady()) {
        if (callback) callback();
        return;
    }
    const auto goOn = [callback = std::move(callback)] {
        if (auto* hub = Find<MainUIManager>()) hub->HideLoading();
        if (callback) callback();
    };
    Hub().ShowLoading();
    constexpr float pause = 0.3f;  // so that the result is seen first
    AfterReal(pause, [goOn] {
        // If the advert cannot be shown, goOn still hides the loading screen and calls back.
        if (!ValdrixAdManager::ShowInterstitial(goOn)) goOn();
    });
}

void PageMiniGameAdSO::ForgetInterstitials() {
    for (const char* count : {afterWins, afterAny}) Preferences::Set(count, 0);
}
