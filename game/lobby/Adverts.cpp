#include "game/lobby/Adverts.h"

#include "engine/canvas/Motions.h"
#include "engine/core/Loop.h"
#include "game/api/Account.h"
#include "game/api/AdReward.h"
#include "game/api/Gifts.h"
#include "game/core/GameInfo.h"
#include "game/core/GameLook.h"
#include "game/core/GameSound.h"
#include "game/core/kuJsonTable.h"
#include "game/lobby/GameSoundController.h"
#include "game/match_screens/PlayPage.h"
#include "game/records/Account.h"
#include "game/records/Inventory.h"
#include "game/records/Missions.h"
#include "game/records/Reward.h"

namespace Data = VX::Data;
using Data::RewardType;

namespace {

int Tickets() { return Data::Account.IsSkipRewardAds() ? 0 : Data::Inventory.GetNum(RewardType::AdTicket); }

void Watch(const std::function<void()>& callback) {
    ValdrixAdManager::ShowRewardedAd([callback] {
        if (callback) callback();
        Data::Count(deeds::advert);
    });
}

}  // namespace

void GroupAdTicket::Init() {
    iconAdTicket->SetActive(Tickets() > 0);
    iconWatchAd->SetActive(Tickets() <= 0);
}

// ---------------------------------------------------------------- The choice

void PopupAdTicket::Open(std::function<void()> then, bool bShowPopup) {
    if (Tickets() > 0) {
        callback = std::move(then);
        txtTicket->Set(Format("X {0}", Tickets()));
        if (!IsOpen()) OpenPopup();  // a second tap on a popup's button would open it twice
        return;
    }
    if (!bShowPopup || Data::Account.IsSkipRewardAds()) return Watch(then);
    Find<MainUIManager>()->OpenPopupMessageYesNo(kuJsonTable::getLocalData("Shop_Lang", "WATCH_ADS_POPUP"),
                                                 [then] { Watch(then); });
}

void PopupAdTicket::OnWatchAd() {
    if (paying) return;
    Watch(callback);
    ClosePopup();
}

void PopupAdTicket::UseTicket() {
    if (paying) return;
    paying = true;
    GameSound::Play(GameSound::click);
    VX::Http::Inventory::Use(RewardType::AdTicket, 1, Bind(this, [this, then = callback](int errorCode) {
                                 paying = false;
                                 if (errorCode > 0) return;
                                 for (auto* mark : Hub().object().AllBelow<GroupAdTicket>()) mark->Init();
                                 if (then) then();
                                 ClosePopup();
                                 Data::Count(deeds::advertTicket);
                             }));
}

// ---------------------------------------------------------------- The advert

void AdvertCard::Begin(std::function<void()> whenEarned, std::function<void()> whenClosed) {
    constexpr int seconds = 10;
    earned = std::move(whenEarned);
    closed = std::move(whenClosed);
    ShowSponsor();
    imgTimer->SetPart(1);
    Text* left = txtTimer.Get();
    Sequence()
        .Then(Count(left, seconds, 0, seconds, [left](int64_t now) { left->Set(std::to_string(now)); })
                  .With(Ease::Linear))
        .With(FillTo(imgTimer.Get(), 0, seconds).With(Ease::Linear))
        .Call([self = Ref(this)] {
            if (self) self->Earn();
        })
        .Real();
}

void AdvertCard::BeginBetween(std::function<void()> whenClosed) {
    closed = std::move(whenClosed);
    ShowSponsor();
    SetShown(groupTimer, false);
    SetShown(groupReward, false);
}

void AdvertCard::ShowSponsor() {
    constexpr int buildings = 23;
    const int building = kuUtil::Random(1, buildings);
    imgSponsor->SetPicture(GameLook::Building(building, 3));
    txtSponsor->Set(kuJsonTable::getLocalData("Built_Lang", Format("BUILDING_NAME_{0:D3}", building)));
    txtSlogan->Set(kuJsonTable::getLocalData("Built_Lang", Format("BUILDING_DES_{0:D3}", building)));
}

void AdvertCard::Earn() {
    if (!closed) return;  // by the player, just before the end
    txtStay->SetActive(false);
    txtEarned->SetActive(true);
    PlayReal(PunchScale(btnClose.Get(), glm::vec3(0.3f), 0.6f));
    earned();
}

void AdvertCard::OnClose() {
    const auto goOn = std::exchange(closed, nullptr);
    if (!goOn) return;
    goOn();
    constexpr float seconds = 0.3f;
    Sequence()
        .Then(FadeTo(Get<Element>(), 0, seconds))
        .Call([card = Ref(&object())] {
            if (card) card->Destroy();
        })
        .Real();
}

void ValdrixAdManager::ShowRewardedAd(std::function<void()> cb) {
    const auto tell = [cb] {
        VX::Http::AdReward::WatchAd([cb](int, const Json&) {
            if (cb) cb();
        });
    };
    if (Data::Account.IsSkipRewardAds()) return tell();
    GameInfo::LogEvent("ADS_VIEW");
    Object* card = Screens::Open("AdvertCard");
    card->Get<AdvertCard>()->Begin(tell, Interrupt());
}

void ValdrixAdManager::ShowInterstitial(std::function<void()> cb) {
    if (Data::Account.IsSkipInterstitial) {
        if (cb) cb();
        return;
    }
    Hub().ShowLoading();
    constexpr float pause = 0.3f;  // what came before is seen first
    AfterReal(pause, [cb] {
        Screens::Open("AdvertCard")->Get<AdvertCard>()->BeginBetween([cb, goOn = Interrupt()] {
            goOn();
            if (auto* hub = Find<MainUIManager>()) hub->HideLoading();
            if (cb) cb();
        });
    });
}

std::function<void()> ValdrixAdManager::Interrupt() {
    if (auto* sounds = Find<GameSoundController>()) sounds->OnMusicOff();
    bPurchaseProcess = true;
    return [speed = std::exchange(Clock::scale, 0)] {
        if (auto* sounds = Find<GameSoundController>()) sounds->OnMusicOn();
        bPurchaseProcess = false;
        Clock::scale = speed;
        if (auto* tab = Find<PlayPage>()) tab->InitSpeedUp();  // which may have begun or ended meanwhile
    };
}

void WatchAdForTwice(Component& owner, const std::string& key, std::function<void()> show) {
    const auto ask = [=, owner = Ref(&owner)] {
        VX::Http::AdReward::GetTwiceReward(key, Bind(owner.Get(), [show](int errorCode) {
                                               if (errorCode <= 0) show();
                                           }));
    };
    GameSound::Play(GameSound::click);
    Find<MainUIManager>()->WatchAd(ask, false);
}

// ---------------------------------------------------------------- Stars

void ReviewPrompt::OnRate(int given) {
    GameSound::Play(GameSound::click);
    for (int star = 0; star < int(stars.size()); star++) stars[size_t(star)]->SetAlpha(star < given ? 1 : 0.3f);
    VX::Http::Account::EventLog(Format("RATE_US_{0}", given), VX::Http::Account::bUnique);
    ClosePopup();
}

void ValdrixAdManager::ShowStoreReview() {
    if (Preferences::Int("RATE_US") != 0) return;
    Preferences::Set("RATE_US", 1);
    Hub().Open(Hub().reviewPrompt);
}
