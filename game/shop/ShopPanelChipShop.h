/// Goods of the chip shop, sold so many times in each period.
#pragma once

#include "engine/canvas/Controls.h"
#include "game/records/Shop.h"

class ShopPanelChipShop : public Component {
public:
    void Init(std::shared_ptr<VX::Data::ChipShopInfo> info);

private:
    NAMES(ShopPanelChipShop)
};
