/// Asks before anything is bought: a hat, dollars, or a number of packs from the chip shop.
#pragma once

#include "engine/canvas/Controls.h"
#include "game/core/PopUpController.h"

class PopupBuyChip : public PopUpController {
public:
    /// The popup stays open when the gems don't suffice.
    void Open(const class ShopPanelHat& hat, std::function<void()> ok);
    void Open(const class ShopList& dollars, std::function<void()> ok);
    /// `ok` is told how many packs the user buys.
    void Open(const class ShopPanelChipShop& goods, std::function<void(int count)> ok);

    // ---- Buttons
    void StepperCount(int amount);
    void OnOkRelease();
    void OnCancelRelease() { ClosePopup(); }
    Ref<Element> ButtonPosition;  // the place of the "Buy" button

private:
    void Ask(const Ref<Object>& panel, const Text& price, const Image& currency, std::function<void()> ok);

    std::function<void()> onOkCallback;
    int gems = 0;  // that a hat costs

    int chipShopCount = 1, chipShopClamp = 1;  // packs
    int chipShopPrice = 0, chipShopNum = 0;    // of one pack

    Ref<Object> panelHat, panelResource, panelChipShop;
    Ref<Image> imgHat, imgChip1, imgChip2, imgChip3, imgResource, imgChipShop, imgType;
    std::vector<Ref<Object>> mayHold;          // for each kind of chips on the hat's label:
    std::vector<Ref<Text>> txtChips, txtOdds;  // how many it may hold, and how likely that is
    Ref<Text> txtHatName, txtDollarName, txtResourceCount, txtChipName, txtChipShopCount, txtChipShopInformation,
        limitText, limitCountText, amountText, txtValue;

    NAMES(PopupBuyChip, ButtonPosition, panelHat, panelResource, panelChipShop, imgHat, imgChip1, imgChip2, imgChip3,
          imgResource, imgChipShop, imgType, mayHold, txtChips, txtOdds, txtHatName, txtDollarName, txtResourceCount,
          txtChipName, txtChipShopCount, txtChipShopInformation, limitText, limitCountText, amountText, txtValue,
          StepperCount, OnOkRelease, OnCancelRelease)
};
