/// Rewards that an advert brings: for watching it, or for a ticket that skips it. No network of adverts reaches this
/// system, so it is the town that advertises.
#pragma once

#include "game/lobby/MainUIManager.h"

/// On a button: which of the two it will be.
class GroupAdTicket : public Component {
public:
    void Init();

private:
    void Shown() override { Init(); }

    Ref<Object> iconWatchAd, iconAdTicket;

    NAMES(GroupAdTicket, iconWatchAd, iconAdTicket)
};

/// Lets those choose who have a ticket.
class PopupAdTicket : public PopUpController {
public:
    /// `bShowPopup`: asks before it shows an advert.
    void Open(std::function<void()> callback, bool bShowPopup);
    void OnWatchAd();
    void UseTicket();

private:
    std::function<void()> callback;
    Ref<Text> txtTicket;

    NAMES(PopupAdTicket, txtTicket, OnWatchAd, UseTicket)
};

/// An advert over everything. Who closes it before its clock has run out earns nothing.
class AdvertCard : public Component {
public:
    /// `earned` is called when the clock has run out: who ends the game under the last page keeps his reward.
    void Begin(std::function<void()> earned, std::function<void()> closed);
    /// Between two games: it earns nothing and can be closed at once.
    void BeginBetween(std::function<void()> closed);
    void OnClose();

private:
    void ShowSponsor();
    void Earn();

    std::function<void()> earned, closed;

    Ref<Image> imgSponsor, imgTimer;
    Ref<Text> txtSponsor, txtSlogan, txtTimer;
    Ref<Object> groupTimer, groupReward, txtStay, txtEarned, btnClose;

    NAMES(AdvertCard, imgSponsor, imgTimer, txtSponsor, txtSlogan, txtTimer, groupTimer, groupReward, txtStay,
          txtEarned, btnClose, OnClose)
};

/// For an advert the server pays once more what that key of a match stands for; then `owner` shows it.
void WatchAdForTwice(Component& owner, const std::string& key, std::function<void()> show);

/// How many stars is the game worth? There is no store to give them to: the club server is told.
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
    /// The same for one that nobody has asked for. `cb` is called when it has closed, or at once for those who have
    /// bought themselves free.
    static void ShowInterstitial(std::function<void()> cb);

    /// Once, whatever comes of it.
    static void ShowStoreReview();

    static inline bool bPurchaseProcess = false;  // one is being shown

private:
    /// Stops game and music; what it returns sets them going again.
    static std::function<void()> Interrupt();
};
