/// Rewards that an advert brings: for watching it, or for a ticket that skips it. There is no advert network here, so
/// the adverts are invented: shops of the club's town.
#pragma once

#include "game/lobby/MainUIManager.h"

/// Shows on a button which of the two its press will lead to.
class GroupAdTicket : public Component {
public:
    void Init();

private:
    void Shown() override { Init(); }

    Ref<Object> iconWatchAd, iconAdTicket;

    NAMES(GroupAdTicket, iconWatchAd, iconAdTicket)
};

/// Asks players who have a ticket whether they want to spend it or to watch the advert.
class PopupAdTicket : public PopUpController {
public:
    /// `bShowPopup`: asks before it shows an advert.
    void Open(std::function<void()> callback, bool bShowPopup);
    void OnWatchAd();
    void UseTicket();

private:
    std::function<void()> callback;
    bool paying = false;  // a ticket, which the server hasn't taken yet
    Ref<Text> txtTicket;

    NAMES(PopupAdTicket, txtTicket, OnWatchAd, UseTicket)
};

/// An advert that covers the whole screen. Closed before its clock has run out, it earns nothing.
class AdvertCard : public Component {
public:
    /// `earned` is called as soon as the clock has run out, so that the reward is safe even if the player ends the game
    /// without closing the advert.
    void Begin(std::function<void()> earned, std::function<void()> closed);
    /// Between two games: it earns nothing and can be closed at once.
    void BeginBetween(std::function<void()> closed);
    /// The game goes on at once. The card needs a moment to fade, in which it still catches touches: a second tap on
    /// the cross must not press what lies behind it.
    void OnClose();

private:
    void ShowSponsor();
    void Earn();

    std::function<void()> earned;
    std::function<void()> closed;  // empty once it has been called

    Ref<Image> imgSponsor, imgTimer;
    Ref<Text> txtSponsor, txtSlogan, txtTimer;
    Ref<Object> groupTimer, groupReward, txtStay, txtEarned, btnClose;

    NAMES(AdvertCard, imgSponsor, imgTimer, txtSponsor, txtSlogan, txtTimer, groupTimer, groupReward, txtStay,
          txtEarned, btnClose, OnClose)
};

/// Shows an advert, for which the server pays a match's reward of that key once more. Then `show` is called, unless
/// `owner` is gone.
void WatchAdForTwice(Component& owner, const std::string& key, std::function<void()> show);

/// Asks how many stars the game is worth. There is no store to tell, so the club server is told.
class ReviewPrompt : public PopUpController {
public:
    void OnRate(int given);

private:
    std::vector<Ref<Image>> stars;

    NAMES(ReviewPrompt, stars, OnRate)
};

struct ValdrixAdManager {
    /// The game stands still and silent meanwhile. `cb` is called once the server knows of the reward.
    static void ShowRewardedAd(std::function<void()> cb);
    /// The same for an advert between two games. `cb` is called when it has been closed, or at once for accounts that
    /// see none.
    static void ShowInterstitial(std::function<void()> cb);

    /// Asks only once, whatever the player answers.
    static void ShowStoreReview();

    static inline bool bPurchaseProcess = false;  // an advert is being shown

private:
    /// Stops game and music; what it returns sets them going again.
    static std::function<void()> Interrupt();
};
