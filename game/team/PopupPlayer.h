/// One man of the club, to be looked at and developed: ratings, skill, contract, level, rank and records.
#pragma once

#include "engine/canvas/Controls.h"
#include "game/core/PopUpController.h"
#include "game/records/PlayerList.h"

class PopupPlayer : public PopUpController {
public:
    virtual void Open(std::shared_ptr<VX::Data::Player> player);
    /// The upper half, and the ratings: again, after he has changed.
    virtual void InitCharacterPanel();
    virtual void InitStatPanel();

protected:
    std::shared_ptr<VX::Data::Player> player;

private:
    NAMES(PopupPlayer)
};
