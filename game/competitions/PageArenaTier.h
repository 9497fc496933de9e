/// Shows the new insignia after a duel that has moved the club to another tier.
#pragma once

#include "engine/canvas/Element.h"
#include "engine/core/Routine.h"
#include "game/lobby/LobbyTab.h"

class PageArenaTier : public Component, public TabPage {
public:
    void Init() override;
    void OnClickTapScreen();

private:
    void Shown() override;
    Routine UpTierMotion();

    int before = 0, now = 0;  // tiers; higher is better
    double shownAt = 0;       // in real time

    Ref<Text> flagCountText, pageNameText, daysText, tierChangeText;
    Ref<Image> tierBackgroundImg, tierImg;
    Ref<Object> cheer;

    NAMES(PageArenaTier, flagCountText, pageNameText, daysText, tierChangeText, tierBackgroundImg, tierImg, cheer,
          OnClickTapScreen)
};
