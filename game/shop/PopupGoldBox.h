/// Thanks for a season that was played to its end: dollars, gems and a hat.
#pragma once

#include "engine/canvas/Controls.h"
#include "game/core/PopUpController.h"
#include "game/core/Stored.h"

class PopupGoldBox : public PopUpController {
public:
    void OpenPopupGoldBox();
    /// Opens by itself, which happens only once.
    void OpenPlayPagePopup();
    static inline Stored<bool> bGoldBoxPack{"bGoldBoxPack", true};  // until it has opened by itself

    // ---- Buttons
    void OnClickShop();
    void OnGetReward();

private:
    void InitGoldBox();
    void OnBuyPackRes(int errorCode);
    /// Shows the next gift if there is one, else closes.
    void GoOn();

    Ref<Text> txtDesc, txtDollar, txtGold, txtHat;
    Ref<Image> HatImg;
    Ref<Button> btnBuyButton, btnShopButton;

    NAMES(PopupGoldBox, txtDesc, txtDollar, txtGold, txtHat, HatImg, btnBuyButton, btnShopButton, OnClickShop,
          OnGetReward)
};
