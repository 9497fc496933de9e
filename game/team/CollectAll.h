/// Collects all balls of the town at once: as they are, or three times as many for an advert.
#pragma once

#include "engine/canvas/Controls.h"
#include "game/core/PopUpController.h"

class PopupGetAllBall : public PopUpController {
public:
    void Openup();

    // ---- Buttons
    void OnGetBall();
    void OnGetTripleButton();

private:
    Ref<Text> txtNumBefore, txtNumAfter;
    std::vector<Ref<Text>> txtGetRewardCount;
    Ref<Button> btnGetTripleButton;

    NAMES(PopupGetAllBall, txtNumBefore, txtNumAfter, txtGetRewardCount, btnGetTripleButton, OnGetBall,
          OnGetTripleButton)
};
