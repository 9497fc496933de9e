/// A hat in the shop: for gems, for an advert or free, and then it is opened before the player's eyes.
#pragma once

#include "engine/canvas/Controls.h"
#include "game/records/Shop.h"

class ShopPanelHat : public Component {
public:
    void Init(std::shared_ptr<VX::Data::ShopBoxInfo> info);

private:
    NAMES(ShopPanelHat)
};
