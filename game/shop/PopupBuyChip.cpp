/*
 * Asks for confirmation before hats, dollars or chip goods are bought. Each `Open` copies texts
 * and pictures from the shop's own row, so that row must be filled already, and then `Ask` shows
 * the matching panel and keeps the callback. The OK button checks the price in gems, closes the
 * popup and runs that callback, which does the buying.
 */
#include "game/shop/PopupBuyChip.h"

#include "game/core/Format.h"
#include "game/lobby/MainUIManager.h"
#include "game/records/Reward.h"
#include "game/shop/ShopPanelChipShop.h"
#include "game/shop/ShopPanelHat.h"
#include "game/shop/ShopResources.h"

// ---------------------------------------------------------------- What is for sale

void PopupBuyChip::Open(const ShopPanelHat& hat, std::function<void()> ok) {
    txtHatName->Set(hat.txtName->Get());
    imgHat->SetPicture(hat.imgHat->PictureName());
    imgChip1->SetPicture(hat.imgChip1->PictureName());
    imgChip2->SetPicture(hat.imgChip2->PictureName());
    imgChip3->SetPicture(hat.imgChip3->PictureName());
    // One turn for each kind of chip; a kind with a chance of 0% has its part hidden. `at` throws
    // if the other lists are shorter than `txtOdds`.
    for (size_t kind = 0; kind < txtOdds.size(); kind++) {
        const auto& odds = hat.info->odds.at(kind);
        mayHold.at(kind)->SetActive(odds.percent > 0);
        txtChips.at(kind)->Set(Format("X {0}", odds.num));
        txtOdds[kind]->Set(Format("{0}%", odds.percent));
    }
    Ask(panelHat, *hat.txtPrice, *hat.imgType, std::move(ok));
    // Must follow `Ask`, which sets it to 0.
    gems = hat.info->price;
}

void PopupBuyChip::Open(const ShopList& dollars, std::function<void()> ok) {
    txtDollarName->Set(dollars.nameTxt->Get());
    imgResource->SetPicture(dollars.thumImg->PictureName());
    txtResourceCount->Set(dollars.countTxt->Get());
    Ask(panelResource, *dollars.priceTxt, *dollars.ImageType, std::move(ok));
}

void PopupBuyChip::Open(const ShopPanelChipShop& goods, std::function<void(int count)> ok) {
    const auto& info = *goods.info;
    txtChipName->Set(goods.ProductName());
    imgChipShop->SetPicture(goods.imgIcon->PictureName());
    txtChipShopInformation->Set(MainUIManager::LoadChipItemText(info.type));
    limitText->Set(goods.limitText->Get());
    limitCountText->Set(goods.limitCountText->Get());
    // Reads the count when OK is pressed, not now, so it passes on what the stepper was set to.
    Ask(panelChipShop, *goods.txtPrice, *goods.imgPriceType, [this, ok] { ok(chipShopCount); });
    // With 5 allowed and 3 bought, 2 are left. The lower limit of 1 keeps the range valid for
    // `clamp` in `StepperCount`.
    chipShopClamp = std::max(info.buyMaxNum - info.slotBuy, 1);
    chipShopPrice = info.price;
    chipShopNum = info.num;
    chipShopCount = 1;
    // A step of 0 only draws, replacing the price that `Ask` copied with the one for a single
    // purchase.
    StepperCount(0);
}

void PopupBuyChip::Ask(const Ref<Object>& panel, const Text& price, const Image& currency, std::function<void()> ok) {
    for (const Ref<Object>& each : {panelHat, panelResource, panelChipShop}) each->SetActive(each == panel);
    txtValue->Set(price.Get());
    imgType->SetPicture(currency.PictureName());
    onOkCallback = std::move(ok);
    // Clears the price of an earlier hat, which would otherwise be checked against other goods.
    gems = 0;
    OpenPopup();
}

// ---------------------------------------------------------------- Buttons

void PopupBuyChip::StepperCount(int amount) {
    chipShopCount = std::clamp(chipShopCount + amount, 1, chipShopClamp);
    amountText->Set(std::to_string(chipShopCount));
    // Widened before multiplying, since 3,000,000 times 1,000 would not fit in 32 bits.
    txtValue->Set(std::to_string(int64_t(chipShopPrice) * chipShopCount));
    txtChipShopCount->Set(Format("X {0}", int64_t(chipShopNum) * chipShopCount));
}

void PopupBuyChip::OnOkRelease() {
    // If the check fails, the popup stays open and the callback does not run.
    if (!MainUIManager::CheckPrice(VX::Data::RewardType::Gold, uint64_t(gems))) return;
    // Closed first, so that a popup opened by the callback is not closed in its place.
    ClosePopup();
    onOkCallback();
}
