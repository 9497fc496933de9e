/// All tactics of offense and defense, each with its strengths and weaknesses.
#pragma once

#include "game/core/PopUpController.h"

class PopupTactics : public PopUpController {
public:
    static constexpr int offense = 0, defense = 1;
    void Open(int tabNum);
    /// While it closes, the team page keeps the cards that it shows.
    bool isNoSwitchTeam = false;

private:
    NAMES(PopupTactics)
};
