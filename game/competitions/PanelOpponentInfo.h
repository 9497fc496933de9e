/// The next opponent, or the one of the present match: his five, his tactics, his rating.
#pragma once

#include "engine/canvas/Element.h"

class PlayerThum;

class PanelOpponentInfo : public Component {
public:
    void OnClose();

private:
    void Shown() override;

    Ref<Image> BoxImg, otherLogo, otherTacticOff, otherTacticDef;
    Ref<Text> otherNick, otherRank, otherOverall, otherTacticOffName, otherTacticDefName, otherTacticDefBonus;
    std::vector<Ref<PlayerThum>> otherPlayers;

    NAMES(PanelOpponentInfo, BoxImg, otherLogo, otherTacticOff, otherTacticDef, otherNick, otherRank, otherOverall,
          otherTacticOffName, otherTacticDefName, otherTacticDefBonus, otherPlayers, OnClose)
};
