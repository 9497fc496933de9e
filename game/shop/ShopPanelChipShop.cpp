/*
 * Shows one slot of the chip shop and carries its purchase through: a click opens the question,
 * the confirmed count goes to the server, and a good answer redraws the slot and the balance of
 * what was paid. An advert can renew a slot that is sold out. Both ways end in Refill, which reads
 * the slot's record anew by its id. The flag asked goes up with a request and down with its
 * answer, and in between neither button does anything.
 */
#include "game/shop/ShopPanelChipShop.h"

#include "game/api/Account.h"
#include "game/api/Shop.h"
#include "game/core/GameInfo.h"
#include "game/core/GameLook.h"
#include "game/core/kuJsonTable.h"
#include "game/lobby/MainUIManager.h"
#include "game/records/Reward.h"
#include "game/shop/PopupBuyChip.h"
#include "game/shop/RewardIcons.h"
#include "game/shop/ShopDraft.h"
#include "game/shop/ShopNew.h"

namespace Data = VX::Data;
using Data::RewardType;

// ---------------------------------------------------------------- Showing it

void ShopPanelChipShop::Init(std::shared_ptr<Data::ChipShopInfo> goods) {
    if (!goods) return;
    info = std::move(goods);
    // With a limit of 5 and 3 bought, 2 are left. The floor at zero matters when more was bought
    // than the limit allows: a negative number would match none of the three states below, and no
    // button or cover would show.
    const int left = std::max(info->buyMaxNum - info->slotBuy, 0);
    btn->SetActive(left > 0);
    refreshButton->SetActive(left == 0 && info->IsAvailableAdRefresh());
    panelDeactive->SetActive(left == 0 && !info->IsAvailableAdRefresh());
    imgIcon->SetPicture(GameLook::Reward(info->type, info->param));
    txtNumber->Set(Format("x {0}", GameInfo::NumberToUnitString(uint64_t(info->num), 2)));
    imgPriceType->SetPicture(GameLook::Reward(info->priceType, info->priceParam));
    txtPrice->Set(GameInfo::NumberToUnitString(uint64_t(info->price), 2));
    constexpr const char* limits[] = {"DAILY_LIMIT", "WEEKLY_LIMIT", "MONTHLY_LIMIT"};
    // Keeps the index into limits valid: a type of 0 reads as daily, and 7 as monthly.
    const int period = std::clamp(info->buyType, 1, 3);
    limitText->Set(kuJsonTable::getLocalData("Shop_Lang", limits[period - 1]));
    limitBackgroundImg->SetLook(Format("limit-{0}", period));
    limitCountText->Set(Format("{0}/{1}", left, info->buyMaxNum));
}

std::string ShopPanelChipShop::ProductName() const {
    // Whatever has a param is named by the chip key, not just draft tickets. A ticket with param 0
    // takes the name of kind 1.
    const bool chip = info->param || info->type == RewardType::DraftTicket;
    return kuJsonTable::getLocalData("Shop_Lang", chip ? Format("REWARDTYPE_6_{0}", std::max(info->param, 1))
                                                       : Format("REWARDTYPE_{0}", info->type));
}

void ShopPanelChipShop::Refill() {
    Init(Data::Shop.GetChipShopInfo(info->slotId));
    if (auto* tab = object().GetAbove<ShopDraft>()) tab->UpdateChipShop();
}

// ---------------------------------------------------------------- Buying

void ShopPanelChipShop::OnClick() {
    if (asked) return;
    // The panel may be gone by the time the user answers, so the callback checks its reference
    // first.
    Hub().Get<PopupBuyChip>().Open(*this, [self = Ref(this)](int count) {
        if (self) self->Buy(count);
    });
}

void ShopPanelChipShop::Buy(int count) {
    asked = true;
    VX::Http::Shop::BuyChipShopRenewal(info->slotId, count, Bind(this, &ShopPanelChipShop::OnBuy));
}

void ShopPanelChipShop::OnBuy(int errorCode) {
    asked = false;
    if (errorCode > 0) return TellDuringMatch(errorCode);
    Data::Reward.Clear();            // the flight below shows the reward
    if (ShopNew::bSecondVisiting) {  // nobody needs to explain it any more
        ShopNew::bSecondVisiting = false;
        ShopNew::bThirdVisiting = true;
    }
    Refill();
    VX::Http::Account::EventLog(Format("PICKCHIP_EXCHANGE_{0:D3}", info->slotId), VX::Http::Account::bUnique);

    auto* tab = object().GetAbove<ShopDraft>();
    const glm::vec2 from = imgIcon->Middle();
    constexpr int icons = 5;
    // The price has one type, so at most one of these four lines refreshes a balance.
    if (info->priceType == RewardType::DraftTicket && tab) tab->UpdateChips(false);
    if (info->priceType == RewardType::Dollar) Hub().UpdateCoin();
    if (info->priceType == RewardType::Gold) Hub().UpdateGem();
    if (info->priceType == RewardType::Ball) Hub().UpdateBall();
    // Draft chips fly to the tab's own counters, and without a tab above there is no flight. Other
    // goods fly by way of the hub.
    if (info->type != RewardType::DraftTicket)
        Hub().AnimationGet(info->type, from, icons);
    else if (tab)
        tab->AnimationGet(info->param, from, icons);
}

void ShopPanelChipShop::Refresh() {
    if (asked) return;
    const auto renewed = [this](int errorCode) {
        asked = false;
        if (errorCode <= 0) Refill();
    };
    Hub().WatchAd([self = Ref(this), renewed] {
        if (!self) return;
        // Raised after the advert and not before it, so an advert that brings no reward leaves the
        // panel usable.
        self->asked = true;
        VX::Http::Shop::RefreshChipShopARenewal(self->info->slotId, Bind(self.Get(), renewed));
    });
}
