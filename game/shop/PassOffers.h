/// What the two better passes of a season give. Nobody sells them: clubs earn them.
#pragma once

#include "engine/canvas/Controls.h"
#include "game/core/PopUpController.h"

/// Shows both.
class PopupAllBattlePass : public PopUpController {
    void Shown() override;

    std::vector<Ref<Text>> txtRemainTimer;
    Ref<Object> premiumHeld, diamondHeld;

    NAMES(PopupAllBattlePass, txtRemainTimer, premiumHeld, diamondHeld)
};

class PopupDiamondPass : public PopUpController {
    void Shown() override;

    Ref<Text> txtTimer;
    std::vector<Ref<Image>> imgRewards;  // of the steps that come next
    std::vector<Ref<Text>> txtRewards;

    NAMES(PopupDiamondPass, txtTimer, imgRewards, txtRewards)
};

/// A button inside other popups that leads to the season pass.
class BoxBattlepassAds : public Component {
public:
    /// Clubs that have the best pass already don't want it, nor does anybody during the tour.
    static bool IsWanted();
    void GoBattlePass();

private:
    NAMES(BoxBattlepassAds, GoBattlePass)
};
