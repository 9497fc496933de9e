/// What a player has done this season or in all his years, with his awards and rings.
#pragma once

#include "engine/canvas/Controls.h"
#include "game/records/PlayerList.h"

class PanelPlayerRecord : public Component {
public:
    virtual void InitRecordPanel(std::shared_ptr<VX::Data::Player> player, bool bStatSeason);

private:
    NAMES(PanelPlayerRecord)
};
