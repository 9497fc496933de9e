/// One set play: how it runs, how often it works. It is put into use, dropped and developed here.
#pragma once

#include "engine/canvas/Controls.h"
#include "game/core/HoldRepeat.h"
#include "game/core/PopUpController.h"
#include "game/records/Tactics.h"

class PopupSetPlay : public PopUpController {
public:
    void Open(std::shared_ptr<VX::Data::SetPlayInfo> play);

    // ---- Buttons
    /// Puts it into use, or drops it.
    void OnUse();
    /// One level.
    void OnUpgrade();
    /// Level after level, as far as the coins go.
    void OnUpgradeHold();
    void StopUpgrade() { upgrade.End(); }

    // ---- For the tour, too
    /// The club has the coins for the play's next level.
    bool IsAffordable() const;
    Ref<Button> btnUpgrade;

private:
    void Init();
    /// Returns none when the server's table lacks the level.
    std::optional<int> Price() const;
    void OnUsed(int errorCode);
    void OnLevelUp(int errorCode);
    /// Updates the page of set plays and the red dots, even when this popup has been closed meanwhile.
    void UpdateAround();

    std::shared_ptr<VX::Data::SetPlayInfo> info;
    HoldRepeat upgrade;
    bool asked = false;  // for a level that the server hasn't granted yet

    Ref<Image> imgScreenshot, imgTactic1;
    Ref<Text> txtName, txtLv, txtDesc, txtSuccessRate, txtSuccessRateAfter, txtTactic1, txtBtnUsed, txtPriceLv, txtCoin,
        txtUnlockLv;
    Ref<Object> panelLocked, panelUnlocked;

    NAMES(PopupSetPlay, btnUpgrade, imgScreenshot, imgTactic1, txtName, txtLv, txtDesc, txtSuccessRate,
          txtSuccessRateAfter, txtTactic1, txtBtnUsed, txtPriceLv, txtCoin, txtUnlockLv, panelLocked, panelUnlocked,
          OnUse, OnUpgradeHold, StopUpgrade)
};
