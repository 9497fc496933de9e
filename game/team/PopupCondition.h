/// Treats a tired player with a vitamin and an injured one with a bandage.
#pragma once

#include "game/core/PopUpController.h"
#include "game/records/PlayerList.h"

class PopupCondition : public PopUpController {
public:
    void Open(std::shared_ptr<VX::Data::Player> player);

private:
    NAMES(PopupCondition)
};
