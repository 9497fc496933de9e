/// Rewards that an advert brings: for watching it, or for a ticket that skips it.
#pragma once

#include "game/lobby/AdvertModule.h"
#include "game/lobby/MainUIManager.h"

/// Shows on a button whether a press leads to an advert or spends a ticket.
class GroupAdTicket : public Component {
public:
    void Init();

private:
    void Shown() override { Init(); }

    Ref<Object> iconWatchAd, iconAdTicket;

    NAMES(GroupAdTicket, iconWatchAd, iconAdTicket)
};

/// Asks a user who has a ticket whether he wants to spend it or to watch the advert.
class PopupAdTicket : public PopUpController {
public:
    /// `bShowPopup`: also asks a user without tickets before it shows an advert.
    void Open(std::function<void()> callback, bool bShowPopup);
    void OnWatchAd();
    void UseTicket();
    /// How many tickets the user can spend. When he has any, this popup asks him, so that its callers needn't.
    static int Tickets();

private:
    std::function<void()> callback;
    bool paying = false;  // waits until the server has taken the ticket
    Ref<Text> txtTicket;

    NAMES(PopupAdTicket, txtTicket, OnWatchAd, UseTicket)
};

/// Shows an advert, for which the server pays a match's reward once more; `key` names the reward. Then `show` is
/// called, unless `owner` is gone.
void WatchAdForTwice(Component& owner, const std::string& key, std::function<void()> show);

/// Asks how many stars the game is worth. There is no store to tell, so the club server is told.
class ReviewPrompt : public PopUpController {
public:
    void OnRate(int given);

private:
    std::vector<Ref<Image>> stars;

    NAMES(ReviewPrompt, stars, OnRate)
};

/// Shows adverts. Meanwhile the game stands still and silent; it goes on however the advert ends.
struct ValdrixAdManager {
    /// A platform with an advert service calls this before the first lobby. Else the adverts are invented.
    static void Use(std::unique_ptr<ADModuleBase> module);
    /// Is called by each lobby when it is made.
    static void Begin();

    static bool IsRewardedAdReady();
    /// `cb` is called once the server knows of the reward; at once for accounts that needn't watch any.
    static void ShowRewardedAd(std::function<void()> cb);

    static bool IsInterstitialReady();
    /// Shows an advert between two games. `cb` is called when it has been closed, or at once for accounts that see
    /// none. When there is none to show, returns false and doesn't call `cb`.
    static bool ShowInterstitial(std::function<void()> cb);

    static void ShowDebugAds() { adModule->OpenAdTestSuite(); }

    /// Asks only once, whatever the user answers.
    static void ShowStoreReview();

    static inline bool bPurchaseProcess = false;  // an advert is being shown

private:
    static void BeginAdvert();
    static void EndAdvert();

    static inline std::unique_ptr<ADModuleBase> adModule;
    static inline float speed = 1;  // of the game, before the advert
};
