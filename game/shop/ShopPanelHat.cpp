#include "game/shop/ShopPanelHat.h"

void ShopPanelHat::Init(std::shared_ptr<VX::Data::ShopBoxInfo>) {}
