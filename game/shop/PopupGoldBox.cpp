/*
 * Shows a gift from the shop's event records and collects it. InitGoldBox fills the popup from
 * those records, and OnGetReward asks the server for the gift. A successful reply moves to the
 * shop, opens the hat and shows a message, after which GoOn refills the popup for a next gift or
 * closes it.
 */
#include "game/shop/PopupGoldBox.h"

#include "game/api/Shop.h"
#include "game/core/GameLook.h"
#include "game/core/kuJsonTable.h"
#include "game/lobby/MainUIManager.h"
#include "game/records/Offers.h"
#include "game/records/Reward.h"
#include "game/shop/PopupBuyChipResult.h"
#include "game/shop/RewardIcons.h"
#include "game/shop/ShopNew.h"

namespace Data = VX::Data;

void PopupGoldBox::OpenPopupGoldBox() {
    InitGoldBox();
    OpenPopup();
}

void PopupGoldBox::OpenPlayPagePopup() {
    bGoldBoxPack = false;
    OpenPopupGoldBox();
}

void PopupGoldBox::InitGoldBox() {
    const auto& gift = Data::ShopEventNewInfo.thankyouPurchasePack;
    const bool ready = Data::ShopEventNewInfo.IsGiftReady();
    txtDesc->Set(kuJsonTable::getLocalData("Shop_Lang", ready ? "DES_ITEMS_010" : "GIFT_LATER"));
    txtDollar->Set(Format("{0:n0}", gift.dollar));
    txtGold->Set(std::to_string(gift.gold));
    txtHat->Set("X1");
    HatImg->SetPicture(GameLook::Reward(Data::RewardType::Hat, gift.hatId));
    SetShown(btnBuyButton, ready);
    // Just one of the two buttons is shown: buy when the gift is ready, otherwise the way to the
    // shop.
    SetShown(btnShopButton, !ready);
    btnBuyButton->SetInteractable(true);
}

void PopupGoldBox::OnClickShop() { Hub().MoveToShopClosePopUp(MainUIManager::resources); }

void PopupGoldBox::OnGetReward() {
    // Locked until the reply, so that a second tap sends no second request. A refusal unlocks it
    // in OnBuyPackRes, a next gift in InitGoldBox.
    btnBuyButton->SetInteractable(false);
    VX::Http::ShopEvent::BuyThankYouPurchaseGiftPack(Data::ShopEventNewInfo.thankyouPurchasePack.level,
                                                     Bind(this, &PopupGoldBox::OnBuyPackRes));
}

void PopupGoldBox::OnBuyPackRes(int errorCode) {
    if (errorCode > 0) {
        btnBuyButton->SetInteractable(true);
        return TellDuringMatch(errorCode);
    }
    Hub().UpdateAlarm();
    if (auto* shop = Hub().IfMade<ShopNew>()) shop->GoldBoxEndup();
    Hub().MoveToShop(MainUIManager::resources);  // where these gifts come from; nobody sees it before the hat is open
    // The gem and coin counters are renewed even if this popup is gone by then; just the step to
    // the next gift needs it alive.
    PopupBuyChipResult::OpenHat([self = Ref(this)] {
        Hub().UpdateGem();
        Hub().UpdateCoin();
        Hub().DelayMessage(
            kuJsonTable::getLocalData("Shop_Lang", "INFOTEXT_TITLE_05"),
            [self] {
                if (self) self->GoOn();
            },
            false, 0.1f);
    });
}

void PopupGoldBox::GoOn() {
    if (!IsOpen()) return;  // the user has closed the popup meanwhile
    if (!Data::ShopEventNewInfo.IsGiftReady()) return ClosePopup();
    InitGoldBox();
    ComeForward();
}
