/// Everything that the club holds: money, chips and items.
#pragma once

#include "game/core/PopUpController.h"
#include "game/lobby/RewardItem.h"

class PopupInventory : public PopUpController {
    void Shown() override;

    std::vector<Ref<RewardItem>> list;

    NAMES(PopupInventory, list)
};
