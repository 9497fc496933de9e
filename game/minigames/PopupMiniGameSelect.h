/// A stage before it begins: which game, how it goes, what has been won here. Launches all five minigames.
#pragma once

#include "engine/canvas/Controls.h"
#include "game/core/PopUpController.h"
#include "game/records/Minigame.h"

class PopupMiniGameSelect : public PopUpController {
public:
    void Open(const std::shared_ptr<VX::Data::MinigameRenewalStage>& stage);
    void OnClickButton();

private:
    void Created() override;
    void Destroyed() override;
    void Hidden() override;
    void SettingPopup();
    /// The server has begun the stage. A game that is played again still stands until now.
    void Launch();

    std::shared_ptr<VX::Data::MinigameRenewalStage> stage;
    int opened = 0;  // how often
    bool beginning = false;

    Ref<Text> levelText, miniGameNameText, minigameDesc;
    Ref<Image> miniGameImg;
    std::vector<Ref<Image>> starImgs;

    NAMES(PopupMiniGameSelect, levelText, miniGameNameText, minigameDesc, miniGameImg, starImgs, OnClickButton)
};
