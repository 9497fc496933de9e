#include "game/shop/ShopPanelChipShop.h"

void ShopPanelChipShop::Init(std::shared_ptr<VX::Data::ChipShopInfo>) {}
