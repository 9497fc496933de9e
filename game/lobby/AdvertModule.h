/// Keeps an advert of each kind at hand, and shows it.
#pragma once

#include "engine/core/Tween.h"

/// The service that delivers adverts. Each platform brings its own, with its key and its adverts' names; where there is
/// none, InventedAdverts stand in.
class AdvertService {
public:
    enum Kind { Rewarded, Interstitial };  // for a reward; between two games
    enum Event { Loaded, LoadFailed, DisplayFailed, Earned, Hidden };
    struct Revenue {
        std::string platform, network, unit, format;
        double dollars = 0;
    };

    virtual ~AdvertService() = default;
    virtual void Start(std::function<void()> started) = 0;
    /// Tells `Loaded` or `LoadFailed`.
    virtual void Load(Kind kind) = 0;
    virtual bool IsReady(Kind kind) const = 0;
    /// Tells `DisplayFailed`, or `Hidden` when the advert is over. `Earned` may come before or after that.
    virtual void Show(Kind kind) = 0;
    /// Is for developers of the game.
    virtual void OpenTestSuite() {}

    // The service reports by these, on the main thread.
    std::function<void(Kind kind, Event event)> happened;
    std::function<void(Kind kind, const Revenue& revenue)> paid;
};

/// What the game asks of adverts. This base class never has any.
class ADModuleBase {
public:
    virtual ~ADModuleBase() = default;
    virtual void Init() {}

    virtual void RequestRewardAd() {}
    virtual bool IsRewardAdAvailable() const { return false; }
    /// Returns false when there is none to show. `callback` is called once, when the reward has been earned.
    virtual bool ShowRewardAd(std::function<void()> /*callback*/) { return false; }

    virtual void RequestInterstitial() {}
    virtual bool IsLoadedInterstitial() const { return false; }
    /// Returns false when there is none to show. `callback` is called once the game can go on.
    virtual bool ShowInterstitial(std::function<void()> /*callback*/) { return false; }

    virtual void OpenAdTestSuite() {}

    /// Is called when the game can be seen again. `failed`: the user waits for a reward, but the advert couldn't be
    /// shown.
    std::function<void(bool failed)> ended = [](bool) {};
};

/// Loads the next advert as soon as one has been shown. When that fails, it tries again after longer and longer waits.
/// Lives as long as the game.
class ADModuleMediation : public ADModuleBase {
public:
    explicit ADModuleMediation(std::unique_ptr<AdvertService> service);
    void Init() override;

    void RequestRewardAd() override { Load(AdvertService::Rewarded); }
    bool IsRewardAdAvailable() const override { return service->IsReady(AdvertService::Rewarded); }
    bool ShowRewardAd(std::function<void()> callback) override;

    void RequestInterstitial() override { Load(AdvertService::Interstitial); }
    bool IsLoadedInterstitial() const override { return service->IsReady(AdvertService::Interstitial); }
    bool ShowInterstitial(std::function<void()> callback) override;

    void OpenAdTestSuite() override { service->OpenTestSuite(); }

private:
    struct Unit {
        bool loading = false;
        Tween retry;
        std::function<void()> callback;  // taken out before it is called, so that nothing is granted twice
        void Call();
    };

    void Load(AdvertService::Kind kind);
    bool Show(AdvertService::Kind kind, std::function<void()> callback);
    void OnEvent(AdvertService::Kind kind, AdvertService::Event event);
    static void OnRevenuePaid(AdvertService::Kind kind, const AdvertService::Revenue& revenue);

    std::unique_ptr<AdvertService> service;
    bool started = false;
    int retryAttempt = 0;  // loads of either kind that have failed in a row
    std::array<Unit, 2> units;
};
