/*
 * Leads the user from a button to a reward, by way of an advert or a ticket, and halts the game
 * while an advert is shown. PopupAdTicket chooses the way: a ticket is spent through the server,
 * while an advert goes through Watch to ValdrixAdManager and its module. BeginAdvert and EndAdvert
 * form a pair around each advert and share bPurchaseProcess and the saved speed. Use or Begin must
 * have set the module before an advert is asked for.
 */
#include "game/lobby/Adverts.h"

#include "engine/core/Loop.h"
#include "game/api/Account.h"
#include "game/api/AdReward.h"
#include "game/api/Gifts.h"
#include "game/core/kuJsonTable.h"
#include "game/lobby/GameSoundController.h"
#include "game/lobby/InventedAdverts.h"
#include "game/records/Account.h"
#include "game/records/Inventory.h"
#include "game/records/Missions.h"
#include "game/records/Reward.h"

namespace Data = VX::Data;
using Data::RewardType;

namespace {

void TellNone() { Hub().OpenPopupMessage(kuJsonTable::getLocalData("Main_Lang", "NO_RESPOND_AD_1"), {}, true); }

void Watch(const std::function<void()>& callback) {
    if (!ValdrixAdManager::IsRewardedAdReady()) return TellNone();
    ValdrixAdManager::ShowRewardedAd([callback] {
        if (callback) callback();
        Data::Count(deeds::advert);
    });
}

}  // namespace

void GroupAdTicket::Init() {
    const bool ticket = PopupAdTicket::Tickets() > 0;
    iconAdTicket->SetActive(ticket);
    iconWatchAd->SetActive(!ticket);
}

// ---------------------------------------------------------------- The choice

int PopupAdTicket::Tickets() {
    // Accounts that skip adverts count as having no tickets, so they are never asked to spend one.
    return Data::Account.IsSkipRewardAds() ? 0 : Data::Inventory.GetNum(RewardType::AdTicket);
}

void PopupAdTicket::Open(std::function<void()> then, bool bShowPopup) {
    if (Tickets() > 0) {
        // Replaced even when the popup is already open, so the latest request is the one that gets
        // the reward.
        callback = std::move(then);
        txtTicket->Set(Format("X {0}", Tickets()));
        if (!IsOpen()) OpenPopup();  // a second tap on a popup's button would open it twice
        return;
    }
    if (!bShowPopup || Data::Account.IsSkipRewardAds()) return Watch(then);
    Hub().OpenPopupMessageYesNo(kuJsonTable::getLocalData("Shop_Lang", "WATCH_ADS_POPUP"), [then] { Watch(then); });
}

void PopupAdTicket::OnWatchAd() {
    // While the server takes a ticket, an advert must not start as well, or one request would be
    // rewarded twice.
    if (paying) return;
    Watch(callback);
    ClosePopup();
}

void PopupAdTicket::UseTicket() {
    if (paying) return;
    paying = true;
    // The callback is copied when the request is sent, since Open may replace the member before
    // the answer comes. After a failure the popup stays open and can be used again.
    VX::Http::Inventory::Use(RewardType::AdTicket, 1, Bind(this, [this, then = callback](int errorCode) {
                                 paying = false;
                                 if (errorCode > 0) return;
                                 // The last ticket may just have gone, so the marks on the buttons
                                 // choose their icon anew.
                                 for (auto* mark : Hub().object().AllBelow<GroupAdTicket>()) mark->Init();
                                 if (then) then();
                                 ClosePopup();
                                 Data::Count(deeds::advertTicket);
                             }));
}

// ---------------------------------------------------------------- Adverts

void ValdrixAdManager::Use(std::unique_ptr<ADModuleBase> module) {
    adModule = std::move(module);
    adModule->ended = [](bool failed) {
        EndAdvert();
        if (failed) TellNone();
    };
    adModule->Init();
}

void ValdrixAdManager::Begin() {
    bPurchaseProcess = false;  // the session may have ended while an advert was shown
    // Only the first lobby without a platform's module gets here; later ones keep the module and
    // merely request adverts.
    if (!adModule) Use(std::make_unique<ADModuleMediation>(std::make_unique<InventedAdverts>()));
    adModule->RequestRewardAd();
    adModule->RequestInterstitial();
}

bool ValdrixAdManager::IsRewardedAdReady() {
    return Data::Account.IsSkipRewardAds() || adModule->IsRewardAdAvailable();
}
bool ValdrixAdManager::IsInterstitialReady() {
    return Data::Account.IsSkipInterstitial || adModule->IsLoadedInterstitial();
}

void ValdrixAdManager::ShowRewardedAd(std::function<void()> cb) {
    const auto tell = [cb] {
        VX::Http::AdReward::WatchAd([cb](int, const Json&) {
            if (cb) cb();
        });
    };
    if (Data::Account.IsSkipRewardAds()) return tell();
    // Comes before the show, since the module may report the end before it returns, and EndAdvert
    // does nothing unless an advert has begun. When the module returns false, the game is set
    // going here.
    BeginAdvert();
    if (!adModule->ShowRewardAd(tell)) EndAdvert();
}

bool ValdrixAdManager::ShowInterstitial(std::function<void()> cb) {
    if (!IsInterstitialReady()) return false;
    if (Data::Account.IsSkipInterstitial) {
        if (cb) cb();
        return true;
    }
    BeginAdvert();
    const bool shown = adModule->ShowInterstitial(std::move(cb));
    if (!shown) EndAdvert();
    return shown;
}

void ValdrixAdManager::BeginAdvert() {
    if (auto* sounds = Find<GameSoundController>()) sounds->OnMusicOff();
    bPurchaseProcess = true;
    // A game running at 1.5 is saved as 1.5 and set to 0. A second call before EndAdvert would
    // save the 0 instead.
    speed = std::exchange(Clock::scale, 0);
}

void ValdrixAdManager::EndAdvert() {
    // Taking the flag makes a repeated call harmless: the speed is restored once for each advert.
    if (!std::exchange(bPurchaseProcess, false)) return;
    if (auto* sounds = Find<GameSoundController>()) sounds->OnMusicOn();
    Clock::scale = speed;
    if (const auto* lobby = Find<MainUIManager>())
        for (LobbyTab* tab : lobby->AllMade<LobbyTab>()) tab->InitSpeedUp();
}

void WatchAdForTwice(Component& owner, const std::string& key, std::function<void()> show) {
    // Holds a Ref, because the owner may be gone by the time the advert ends. `show` runs only if
    // the server reports no error.
    const auto ask = [=, owner = Ref(&owner)] {
        VX::Http::AdReward::GetTwiceReward(key, Bind(owner.Get(), [show](int errorCode) {
                                               if (errorCode <= 0) show();
                                           }));
    };
    Hub().WatchAd(ask, false);
}

// ---------------------------------------------------------------- Stars

void ReviewPrompt::OnRate(int given) {
    // With 3 given, stars 0 to 2 are opaque and the others faint, and the server gets RATE_US_3.
    for (int star = 0; star < int(stars.size()); star++) stars[size_t(star)]->SetAlpha(star < given ? 1 : 0.3f);
    VX::Http::Account::EventLog(Format("RATE_US_{0}", given), VX::Http::Account::bUnique);
    ClosePopup();
}

void ValdrixAdManager::ShowStoreReview() {
    if (Preferences::Int("RATE_US") != 0) return;
    // Noted before the prompt opens, so closing it without an answer counts as asked.
    Preferences::Set("RATE_US", 1);
    Hub().Open<ReviewPrompt>();
}
