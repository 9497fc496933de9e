/*
 * Shows one hat and works out how it can be had at the moment: free, for an advert or for gems.
 * Init makes that choice and runs a countdown while a gift is still to come; it runs again at each
 * showing, when the countdown ends and after a purchase. OnClick gets the user's consent in the
 * chosen way, Ask sends the matching request, and OnBuy refreshes the shop and opens the result.
 */
#include "game/shop/ShopPanelHat.h"

#include "game/api/Account.h"
#include "game/api/AdReward.h"
#include "game/api/Shop.h"
#include "game/core/GameLook.h"
#include "game/core/Known.h"
#include "game/core/kuJsonTable.h"
#include "game/core/kuUtil.h"
#include "game/lobby/MainUIManager.h"
#include "game/records/AdReward.h"
#include "game/records/Missions.h"
#include "game/records/Reward.h"
#include "game/shop/PopupBuyChip.h"
#include "game/shop/PopupBuyChipResult.h"
#include "game/shop/ShopDraft.h"

namespace Data = VX::Data;
using Data::RewardType;

namespace {
constexpr int firstHat = 1, advertHat = 2;  // these two can also be had without gems
}

// ---------------------------------------------------------------- Showing it

void ShopPanelHat::Init(std::shared_ptr<Data::ShopBoxInfo> hat) {
    info = std::move(hat);
    const int number = info->boxId;
    // The names are numbered one higher than the boxes: box 1 is called HAT_002.
    txtName->Set(kuJsonTable::getLocalData("Shop_Lang", Format("HAT_{0:D3}", number + 1)));
    txtPrice->Set(std::to_string(info->price));
    bg->SetPicture(Format("goods-{0}", number));
    imgHat->SetPicture(GameLook::Reward(RewardType::Hat, number));
    imgChip1->SetPicture(GameLook::Reward(RewardType::DraftTicket, info->chip1));
    imgChip2->SetPicture(GameLook::Reward(RewardType::DraftTicket, info->chip2));
    imgChip3->SetPicture(GameLook::Reward(RewardType::DraftTicket, info->chip3));

    const auto& gifts = Data::AdReward;
    const bool advert = number == firstHat ? gifts.adBoxAvailable : number == advertHat && gifts.adBox2Available();
    const bool offered = advert && Known::Has(Known::Adverts);  // a newcomer pays with the gems that he has
    // Free goes before an advert, and gems are what remains when neither is on offer.
    type = number == firstHat && gifts.freeBoxAvailable() ? Free : offered ? Advert : Gold;
    // A newcomer whose advert is ready but withheld pays gems and sees no countdown, since there
    // is nothing to wait for.
    const bool waits = type == Gold && number <= advertHat && !advert;
    panelFree->SetActive(type == Free);
    panelAD->SetActive(type == Advert);
    panelPrice->SetActive(type == Gold);
    panelPriceAndTime->SetActive(waits);
    panelNote->SetActive(!waits);
    SetShown(txtForFree, type != Gold || number > advertHat);  // "Ready" would sound as if it cost nothing
    txtForFree->Set(kuJsonTable::getLocalData("Shop_Lang", number > advertHat ? "HAT_BEST" : "HAT_READY"));

    // Comes before the early return, so that an earlier countdown is dropped even when the hat no
    // longer waits.
    countdown.Renew();
    if (!waits || !IsShown()) return;
    const LocalTime& end = number == firstHat ? gifts.freeBoxRemainTime : gifts.adBox2RemainTime;
    // A time already past starts no timer; otherwise its end could call Init again and again.
    if (end.Remaining() > 0)
        kuUtil::Timer(
            txtTime, end, "{0}",
            [self = Ref(this)] {
                if (self) self->Init(self->info);
            },
            countdown, 3);
}

void ShopPanelHat::Shown() {
    // Hidden stops the countdown and Init starts none out of sight, so the hat is filled again
    // here. Before the first Init there is nothing to fill.
    if (info) Init(info);
}

// ---------------------------------------------------------------- Getting it

void ShopPanelHat::OnClick() {
    if (asked) return;
    const auto ask = [self = Ref(this), way = type] {  // the hat may become free before the user has answered
        if (self) self->Ask(way);
    };
    if (type == Gold)
        Hub().Get<PopupBuyChip>().Open(*this, ask);
    else if (type == Advert)
        Hub().WatchAd(ask);
    else
        Ask(Free);
}

void ShopPanelHat::Ask(Way way) {
    // Raised once consent is given, so a question that is dismissed does not lock the hat.
    asked = true;
    const auto then = Bind(this, [this, way](int errorCode) { OnBuy(errorCode, way); });
    if (way == Gold)
        VX::Http::Shop::BuyTreasureChest(info->boxId, then);
    else if (way == Free)
        VX::Http::AdReward::GetFreeBox(then);
    else if (info->boxId == firstHat)
        VX::Http::AdReward::GetAdBox(then);
    else
        VX::Http::AdReward::GetAdBox2(then);
}

void ShopPanelHat::OnBuy(int errorCode, Way way) {
    asked = false;
    if (errorCode > 0) return;
    // The order must follow the enum Way, which is the index: an advert for box 2 logs
    // SHOP_CHEST_BUY_2_ADS. The way comes from the request and not from type, which may have
    // changed since.
    constexpr const char* events[] = {"SHOP_CHEST_BUY_{0}_GOLD", "SHOP_CHEST_BUY_{0}_FREE", "SHOP_CHEST_BUY_{0}_ADS"};
    VX::Http::Account::EventLog(Format(events[way], info->boxId), VX::Http::Account::bUnique);
    if (info->boxId == firstHat) Data::Count(deeds::firstHat);
    Hub().UpdateGem();
    Hub().UpdateAlarm();
    Init(info);
    if (auto* tab = object().GetAbove<ShopDraft>()) tab->UpdateHat();
    PopupBuyChipResult::OpenHat();
}
