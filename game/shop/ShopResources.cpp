/*
 * Fills two lists with the same kind of row: gems for an advert, and dollars for gems. Each row
 * keeps its record, both to redraw itself and to buy. A gem row goes from the advert to the
 * server, then shows the gems flying and counts down to the next advert. A dollar row asks the
 * user, checks the price, asks the server and lets the dollars fly after a message. Both ways
 * share the flag asked, which holds back further clicks until the answer.
 */
#include "game/shop/ShopResources.h"

#include "game/api/Account.h"
#include "game/api/Shop.h"
#include "game/core/kuJsonTable.h"
#include "game/core/kuUtil.h"
#include "game/core/ScreenParts.h"
#include "game/lobby/MainUIManager.h"
#include "game/records/Offers.h"
#include "game/records/Reward.h"
#include "game/shop/PopupBuyChip.h"
#include "game/shop/RewardIcons.h"

namespace Data = VX::Data;
using Data::RewardType;

// ---------------------------------------------------------------- Showing it

/// Filled at each showing, since the amounts of dollars grow with the club.
void ShopResources::Shown() {
    packManager->CollectOffers();
    winBank->SetActive(Data::ShopEventNewInfo.piggyBankWin.isAvailable);
    loseBank->SetActive(Data::ShopEventNewInfo.piggyBankLose.isAvailable);
    // A copy, since cutting the shared table would lose its other rows for the rest of the
    // program.
    auto gold = Data::Shop.goldTable;
    // The minimum leaves an empty table empty; a plain resize to 1 would add a row without a
    // record.
    gold.resize(std::min<size_t>(gold.size(), 1));  // the others would cost money
    ShowRows(goldList, gold, [](ShopList& row, const auto& gems) { row.SetGemInfo(gems); });
    ShowRows(dollarList, Data::Shop.dollarTable, [](ShopList& row, const auto& dollars) { row.SetCoinInfo(dollars); });
}

// Fills what both kinds of row have in common. The former amount and the rate appear with a bonus
// above zero: 1200 instead of 1000 at 20 shows both amounts and 20%.
void ShopList::Init(const Data::GoldInfo& goods) {
    nameTxt->Set(goods.name());
    countTxt->Set(Format("{0:n0}", goods.num));
    bfTxt->Set(Format("{0:n0}", goods.num_before));
    rateTxt->Set(Format("{0}%", goods.bonus_rate));
    bfTxt->object().SetActive(goods.bonus_rate > 0);
    rateImg->SetActive(goods.bonus_rate > 0);
}

void ShopList::SetGemInfo(std::shared_ptr<Data::GoldInfo> gems) {
    info = std::move(gems);
    Init(*info);
    const bool waits = !Data::Shop.IsAvailableGoldAd();
    panelTimer->SetActive(waits);
    groupAdTicket->SetActive(!waits);
    btnWatchAd->SetInteractable(!waits);
    gemAdTimer.Renew();
    // When the time is up, the row is filled again with the same record, and the button comes back
    // if the advert is available by then.
    if (waits)
        kuUtil::Timer(
            txtTimer, Data::Shop.goldAdRemainTime, "{0}",
            [self = Ref(this)] {
                if (self) self->SetGemInfo(self->info);
            },
            gemAdTimer, 3);
}

void ShopList::SetCoinInfo(std::shared_ptr<Data::DollarInfo> dollars) {
    info = std::move(dollars);
    Init(*info);
    constexpr std::array pictures = {"dollar", "moneybag", "truck"};
    const int last = int(pictures.size());
    // Ids start at 1, so 1 is the first picture and 3 the last. An id of 5 would still get the
    // last picture, but not the mark of the best offer, which needs exactly 3.
    thumImg->SetPicture(pictures[size_t(std::clamp(info->itemId, 1, last) - 1)]);
    iconBest->SetActive(info->itemId == last);
    priceTxt->Set(info->priceStr);
}

// ---------------------------------------------------------------- Gems for an advert

void ShopList::OnWatchAdGem() {
    if (asked) return;
    Hub().WatchAd([self = Ref(this)] {
        if (!self) return;
        self->asked = true;
        VX::Http::Shop::GemAd(Bind(self.Get(), &ShopList::OnGemAd));
    });
}

void ShopList::OnGemAd(int errorCode) {
    asked = false;
    if (errorCode > 0) return;
    FlyReward(RewardType::Gold, 0, *thumImg);
    // Redraws the row from the same record, so that it shows the wait for the next advert.
    SetGemInfo(info);
    Hub().UpdateAlarm();
    VX::Http::Account::EventLog("SHOP_GOLD_BUY_ADS", VX::Http::Account::bUnique);
}

// ---------------------------------------------------------------- Dollars for gems

void ShopList::OnBuyRelease() {
    if (asked) return;
    Hub().Get<PopupBuyChip>().Open(*this, [self = Ref(this)] {
        if (self) self->Buy();
    });
}

void ShopList::Buy() {
    // Stands before asked is raised, so a price that cannot be paid leaves the row usable.
    if (!MainUIManager::CheckPrice(RewardType::Gold, uint64_t(info->price))) return;
    asked = true;
    VX::Http::Shop::Dollar(info->itemId, Bind(this, &ShopList::OnBuy));
}

void ShopList::OnBuy(int errorCode) {
    asked = false;
    if (errorCode > 0) return TellDuringMatch(errorCode);
    Data::Reward.Clear();  // the reward is shown here, once the user has confirmed the message
    VX::Http::Account::EventLogUser(Format("SHOP_DOLLAR_BUY_{0}", info->itemId));
    constexpr int bought = 2000;
    // The gem counter is updated even if the row is gone by then. The flight starts at the row's
    // picture and needs the row.
    Hub().OpenPopupMessage(kuJsonTable::getLocalData("OS_error_Lang", bought), [self = Ref(this)] {
        Hub().UpdateGem();
        if (self) FlyReward(RewardType::Dollar, 0, *self->thumImg);
    });
}
