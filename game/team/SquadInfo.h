/// What a line-up earns, and how line-ups work.
#pragma once

#include "game/core/PopUpController.h"
#include "game/people/Fives.h"

/// What five players earn with each basket, and how many stars the club holds of those that its league allows.
class PanelTeamSquadInfo : public Component {
public:
    void UpdateInfo(const Five& shown, const Five& others);
    /// A tap tells how a line-up works.
    void OnTipPopup();

private:
    Ref<Text> txtIncome, txtStar;

    NAMES(PanelTeamSquadInfo, txtIncome, txtStar, OnTipPopup)
};

/// How the line-up works, shown with the three of the club's men whose places are attacked most.
class PopupTip3 : public PopUpController {
    void Shown() override;

    std::vector<Ref<PlayerCard>> cards;
    std::vector<Ref<Object>> later;  // lines about things that the team page doesn't show on the first day

    NAMES(PopupTip3, cards, later)
};
