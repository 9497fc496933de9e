/// The screen of the dribble run: what to do, the gold and the stars that it is worth.
#pragma once

#include "engine/canvas/Screens.h"
#include "game/minigames/PopupMiniGameEnd.h"

class DribbleChallengeUI : public Component {
public:
    void UpdateCoinCount(int coin);
    void OnClickMiniGameBackButton();

    Screen<PopupMiniGameEnd> popupMiniGameEnd;
    Ref<Image> topScoreImg;  // where the gold flies to

private:
    void Shown() override { UpdateCoinCount(0); }
    void Frame() override;

    Ref<Object> gameStartUIObject;
    Ref<Text> scoreText;
    std::vector<Ref<Image>> starImgs;

    NAMES(DribbleChallengeUI, popupMiniGameEnd, topScoreImg, gameStartUIObject, scoreText, starImgs,
          OnClickMiniGameBackButton)
};
