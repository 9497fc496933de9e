/// Goods of the chip shop, sold so many times in each period. An advert renews what is sold out, once.
#pragma once

#include "engine/canvas/Controls.h"
#include "game/records/Shop.h"

class ShopPanelChipShop : public Component {
public:
    void Init(std::shared_ptr<VX::Data::ChipShopInfo> info);
    void OnClick();
    void Refresh();

    // ---- What the question before a purchase repeats
    std::string ProductName() const;
    std::shared_ptr<VX::Data::ChipShopInfo> info;
    Ref<Image> imgIcon, imgPriceType;
    Ref<Text> txtPrice, limitText, limitCountText;

private:
    /// Shows the goods anew after a purchase or a renewal. It also updates the tab's own button, which works as long as
    /// anything can be renewed.
    void Refill();
    void Buy(int count);
    void OnBuy(int errorCode);

    bool asked = false;  // waits for the server's answer

    Ref<Text> txtNumber;
    Ref<Element> limitBackgroundImg;
    Ref<Object> btn, refreshButton, panelDeactive;

    NAMES(ShopPanelChipShop, imgIcon, imgPriceType, txtPrice, limitText, limitCountText, txtNumber, limitBackgroundImg,
          btn, refreshButton, panelDeactive, OnClick, Refresh)
};
