/// How the playoffs go on for the club: it has reached them, has reached the next round, or is out.
#pragma once

#include "engine/canvas/Element.h"
#include "game/lobby/LobbyTab.h"

class PanelPlayoffAdvance : public Component, public TabPage {
public:
    /// Returns false when the user has read about the present round, even if he has played none of its games yet.
    static bool IsNews();
    void Init() override;
    void OnTapToContinue();

private:
    Ref<Image> imgLeague;
    std::vector<Ref<Image>> imgBar;  // blue, or red for a club that is out
    Ref<Text> txtTitle, txtResultName, txtResult;
    Ref<Object> skeletonGraphic;  // the rays behind the cup
    Ref<Object> imgMedal;         // shown on the cup when the club has lost the final
    Ref<Object> panelResult, panelTapToContinue;

    NAMES(PanelPlayoffAdvance, imgLeague, imgBar, txtTitle, txtResultName, txtResult, skeletonGraphic, imgMedal,
          panelResult, panelTapToContinue, OnTapToContinue)
};
