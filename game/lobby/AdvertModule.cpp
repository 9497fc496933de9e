/*
 * Loads, shows and reloads adverts, and turns the service's events into calls to the game. Show
 * stores the game's callback in the unit of its kind, and OnEvent takes it out again when a reward
 * is earned or an interstitial is over. Each load ends with Loaded or LoadFailed, and a failure
 * plans the next try.
 */
#include "game/lobby/AdvertModule.h"

#include "game/api/AnalyticsManager.h"
#include "game/core/GameInfo.h"

ADModuleMediation::ADModuleMediation(std::unique_ptr<AdvertService> given) : service(std::move(given)) {
    service->happened = [this](auto kind, auto event) { OnEvent(kind, event); };
    service->paid = OnRevenuePaid;
}

void ADModuleMediation::Init() {
    service->Start([this] {
        started = true;
        RequestRewardAd();
    });
}

// ---------------------------------------------------------------- Loading

/// Tries at once, even when the next try was planned for later. When an advert for a reward is loaded, the other kind
/// is loaded, too.
void ADModuleMediation::Load(AdvertService::Kind kind) {
    Unit& unit = units[kind];
    // A request before the service has started is dropped, not queued; Init asks again once it
    // has.
    if (!started || unit.loading || service->IsReady(kind)) return;
    unit.retry.Kill();
    // Set before the call, so that a service that reports at once can clear it.
    unit.loading = true;
    service->Load(kind);
    if (kind == AdvertService::Rewarded) RequestInterstitial();
}

// ---------------------------------------------------------------- Showing

bool ADModuleMediation::ShowRewardAd(std::function<void()> callback) {
    return Show(AdvertService::Rewarded, std::move(callback));
}
bool ADModuleMediation::ShowInterstitial(std::function<void()> callback) {
    return Show(AdvertService::Interstitial, std::move(callback));
}

bool ADModuleMediation::Show(AdvertService::Kind kind, std::function<void()> callback) {
    if (!service->IsReady(kind)) {
        Load(kind);
        return false;
    }
    // Stored first, since the service may report before its Show returns.
    units[kind].callback = std::move(callback);
    service->Show(kind);
    return true;
}

void ADModuleMediation::Unit::Call() {
    if (const auto call = std::exchange(callback, nullptr)) call();
}

// ---------------------------------------------------------------- What the service tells

void ADModuleMediation::OnEvent(AdvertService::Kind kind, AdvertService::Event event) {
    constexpr int longest = 6;  // 64 seconds
    const bool rewarded = kind == AdvertService::Rewarded;
    Unit& unit = units[kind];
    switch (event) {
        case AdvertService::Loaded:
            unit.loading = false;
            retryAttempt = 0;
            break;
        case AdvertService::LoadFailed:
            unit.loading = false;
            retryAttempt = std::min(retryAttempt + 1, longest);
            // The first failure waits 1 << 1 = 2 seconds, the next 4, and so on up to 64. Both
            // kinds share the count, so one failure of each gives 2 and then 4.
            unit.retry = AfterReal(float(1 << retryAttempt), [this, kind] { Load(kind); });
            break;
        case AdvertService::Earned:
            unit.Call();
            break;
        case AdvertService::DisplayFailed:
            // No advert was seen, so the reward is dropped, and `ended` says that it failed.
            if (rewarded) unit.callback = nullptr;
            Load(kind);
            ended(rewarded);
            if (!rewarded) unit.Call();
            break;
        case AdvertService::Hidden:
            Load(kind);
            // A reward's callback is kept, because Earned may still follow. An interstitial's runs
            // after `ended`, when the game has been set going again.
            ended(false);
            if (!rewarded) unit.Call();
            break;
    }
}

void ADModuleMediation::OnRevenuePaid(AdvertService::Kind kind, const AdvertService::Revenue& revenue) {
    JsonBuilder details;
    details["ad_platform"] = revenue.platform;
    details["ad_source"] = revenue.network;
    details["ad_unit_name"] = revenue.unit;
    details["ad_format"] = revenue.format;
    details["value"] = revenue.dollars;
    details["currency"] = "USD";
    AnalyticsManager::AdImpression(details);
    // Revenue is reported for both kinds, but only rewarded adverts log a view.
    if (kind == AdvertService::Rewarded) GameInfo::LogEvent("ADS_VIEW");
}
