#include "game/shop/PassOffers.h"

#include "game/core/GameSound.h"
#include "game/core/kuJsonTable.h"
#include "game/core/Tour.h"
#include "game/lobby/MainUIManager.h"
#include "game/records/BattlePass.h"
#include "game/shop/BattlePassPage.h"
#include "game/shop/ShopNew.h"

using VX::Data::BattlePass;

namespace {
std::string TimeLeft() { return kuJsonTable::getLocalTimeFormat(BattlePass.seasonEndTime, false, 2); }
}  // namespace

void PopupAllBattlePass::Shown() {
    for (const Ref<Text>& text : txtRemainTimer) text->Set(TimeLeft());
    premiumHeld->SetActive(BattlePass.IsPurchaseUser());
    diamondHeld->SetActive(BattlePass.IsDia());
}

void PopupDiamondPass::Shown() { txtTimer->Set(TimeLeft()); }

bool BoxBattlepassAds::IsWanted() { return !BattlePass.IsDia() && !Tour::IsFirstEvening(); }

void BoxBattlepassAds::GoBattlePass() {
    constexpr int tab = 1;
    GameSound::Play(GameSound::click);
    PopUpController::CloseFrontPopup();
    ShopNew& shop = Hub().Get<ShopNew>();
    shop.bBattlePassPopup = true;
    Hub().MoveToShop(tab);
    AfterReal(0.2f, [shop = Ref(&shop)] {
        if (!shop) return;
        shop->bBattlePassPopup = false;
        shop->battlePassPage->OpenBattlePassAll();
    });
}
