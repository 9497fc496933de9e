/// The screen of the dunk shot: the start button, the gold and the stars that it is worth.
#pragma once

#include "engine/canvas/Screens.h"
#include "game/minigames/PopupMiniGameEnd.h"

class DunkShotUI : public Component {
public:
    void UpdatePointText();
    void ShowStars(int stars);
    void OnStart();
    void OnClickMiniGameBackButton();

    Screen<PopupMiniGameEnd> popupMiniGameEnd;

private:
    void Shown() override { UpdatePointText(); }

    Ref<Object> dunkShotGameStartPanelUIObject;
    Ref<Image> coinImg;
    Ref<Text> goldCountText;
    std::vector<Ref<Image>> startImgs;

    NAMES(DunkShotUI, popupMiniGameEnd, dunkShotGameStartPanelUIObject, coinImg, goldCountText, startImgs, OnStart,
          OnClickMiniGameBackButton)
};
