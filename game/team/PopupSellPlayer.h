/// Sells a player; for a good one the player of the game has to type a word.
#pragma once

#include "game/core/PopUpController.h"
#include "game/records/PlayerList.h"

class PopupSellPlayer : public PopUpController {
public:
    void Init(std::shared_ptr<VX::Data::Player> player);

private:
    NAMES(PopupSellPlayer)
};
