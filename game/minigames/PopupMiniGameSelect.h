/// A stage before it begins: which game it is, how it is played, and the stars won here so far. Launches all five
/// minigames.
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
    /// Begins the game, once the server has begun the stage. When it is played again, the last try has stayed open
    /// until now.
    void Launch();

    std::shared_ptr<VX::Data::MinigameRenewalStage> stage;
    int opened = 0;  // how often this popup has been opened
    bool beginning = false;

    Ref<Text> levelText, miniGameNameText, minigameDesc;
    Ref<Image> miniGameImg;
    std::vector<Ref<Image>> starImgs;

    NAMES(PopupMiniGameSelect, levelText, miniGameNameText, minigameDesc, miniGameImg, starImgs, OnClickButton)
};
