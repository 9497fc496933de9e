/// Explains one boost of the match, tells how often it is left, and uses it: at once, for an advert, or after a while.
#pragma once

#include "engine/canvas/Controls.h"
#include "engine/canvas/Screens.h"
#include "game/core/kuUtil.h"
#include "game/core/PopUpController.h"

class PopupAuto : public PopUpController {
public:
    void InitAutoSkill();
    void InitSpeedUp();
    void InitStaminaBoost();
    void InitClutchTime();
    void OnUse();

private:
    void Hidden() override { countdown.Cancel(); }

    /// What the button says: use, an advert, or the time that is still to wait.
    enum class Price { Nothing, Advert, Wait };
    struct Boost {
        const char *icon, *title, *text;
        std::string count = {};
        Price price = Price::Nothing;
        std::function<void()> use;
    };
    void Show(const Boost& boost);
    /// Counts down to that time and then opens the boost anew.
    void WaitFor(const Ref<Text>& text, const LocalTime& end, void (PopupAuto::*open)());
    void WatchAd(std::function<void()> ask);

    std::function<void()> callback;
    Cancellation countdown;

    Ref<Text> txtTitle, txtMsg, txtCount, txtTimer, txtTimerClutch;
    Ref<Image> imgIcon;
    Ref<Object> panelUse, panelUseClutchTime, panelTimer;
    Ref<Button> btnUse;
    Screen<class BoxBattlepassAds> battlePassAd;

    NAMES(PopupAuto, txtTitle, txtMsg, txtCount, txtTimer, txtTimerClutch, imgIcon, panelUse, panelUseClutchTime,
          panelTimer, btnUse, battlePassAd, OnUse)
};
