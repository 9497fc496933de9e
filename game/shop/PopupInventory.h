/// Everything that the club holds: money, chips and items.
#pragma once

#include "game/core/PopUpController.h"
#include "game/match_screens/OpenReward.h"

class PopupInventory : public PopUpController {
    void Shown() override;

    std::vector<Ref<RewardItem>> list;

    NAMES(PopupInventory, list)
};
