/*
 * Fills the two popups about the better passes from the `BattlePass` record each time they are
 * shown, and leads from an advert button to the page of the pass. The popups only read the record.
 */
#include "game/shop/PassOffers.h"

#include "game/core/GameInfo.h"
#include "game/core/GameLook.h"
#include "game/core/Known.h"
#include "game/core/kuJsonTable.h"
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

void PopupDiamondPass::Shown() {
    txtTimer->Set(TimeLeft());
    const auto& steps = BattlePass.list;
    const size_t shown = std::min(imgRewards.size(), steps.size());
    // Starts at the club's step but moves back near the end to keep the pictures full: with 5
    // pictures, 30 steps and step 28 it starts at 25. As `shown` is never more than the steps, the
    // subtraction cannot wrap.
    const size_t first = std::min(size_t(BattlePass.step), steps.size() - shown);
    for (size_t i = 0; i < shown; i++) {
        const auto& step = *steps[first + i];
        imgRewards[i]->SetPicture(GameLook::Reward(step.vvipGiftType, step.vvipGiftParam));
        txtRewards[i]->Set("X " + GameInfo::NumberToUnitString(uint64_t(step.vvipGiftNum), 2));
    }
}

bool BoxBattlepassAds::IsWanted() { return !BattlePass.IsDia() && Known::Has(Known::Rest); }

void BoxBattlepassAds::GoBattlePass() {
    PopUpController::CloseFrontPopup();
    ShopNew& shop = Hub().Get<ShopNew>();
    // Raised before the move so that it already holds while the shop opens; the delayed call
    // lowers it just before opening the passes.
    shop.bBattlePassPopup = true;
    Hub().MoveToShop(MainUIManager::pass);
    AfterReal(0.2f, [shop = Ref(&shop)] {
        if (!shop) return;
        shop->bBattlePassPopup = false;
        shop->battlePassPage->OpenBattlePassAll();
    });
}
