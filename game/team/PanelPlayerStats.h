/// A player's ten ratings, each with its limit: "67  (80)  +4". The three highest stand out.
#pragma once

#include "engine/canvas/Element.h"
#include "game/records/PlayerList.h"

class PanelPlayerStats : public Component {
public:
    void InitStatPanel(const VX::Data::Player& player);
    /// Writes one rating, by its number from 1, with so many points added to its base. Returns its text.
    Text& Write(const PlayerStat& stat, int rating, int added);
    /// The limit is how many points may be added to the base.
    static std::string MakeStatString(int base, int current, int limit);

private:
    Ref<Text> txt3Point, txtMidRangeShot, txtPaintZoneShot, txtFreeThrow, txtDribble;
    Ref<Text> txtPhysical, txtPower, txtTechnic, txtBQ, txtDefense;
    std::vector<Ref<Text>> statNames;
    std::vector<Ref<Image>> gauges, limits;  // where there is room for them

    NAMES(PanelPlayerStats, txt3Point, txtMidRangeShot, txtPaintZoneShot, txtFreeThrow, txtDribble, txtPhysical,
          txtPower, txtTechnic, txtBQ, txtDefense, statNames, gauges, limits)
};
