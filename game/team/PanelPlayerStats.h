/// A player's ten ratings, each with its limit: "67  (80)  +4". The three highest stand out.
#pragma once

#include "engine/canvas/Controls.h"
#include "game/records/PlayerList.h"

class PanelPlayerStats : public Component {
public:
    void InitStatPanel(const VX::Data::Player& player);
    /// The limit is how many points may be added to the base.
    static std::string MakeStatString(int base, int current, int limit);

private:
    NAMES(PanelPlayerStats)
};
