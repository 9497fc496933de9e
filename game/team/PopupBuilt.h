/// One building: what it makes and holds, what it is good for, and the next step with its price.
#pragma once

#include "engine/canvas/Screens.h"
#include "game/core/kuUtil.h"
#include "game/core/PopUpController.h"
#include "game/team/BuiltSlot.h"

class Button;

class PopupBuilt : public PopUpController {
public:
    void Open(int id, BuiltSlot* slot);
    /// Builds it. With `bFocusNext` the town then shows the next plot.
    void Construct(bool bFocusNext);

    // ---- Buttons
    void OnConstruct() { Construct(true); }
    void OnUpgrade();
    void OnTraining();
    void OnPlayGame();
    void OnWatchAdCoin();
    void OnClose() override;

    Ref<Object> btnConstruct, btnTraining;  // guides point to them

private:
    void Hidden() override { ct.Cancel(); }
    void Init();
    void ShowStore();
    void ShowEffect();
    /// The coins for the building's games, with the time until the next one.
    void ShowCoins();
    void OnUpgraded();
    /// Hides the popup for a moment, so that the building's new shape can be seen.
    void GiveWay();
    void ComeBack();

    std::shared_ptr<VX::Data::BuildingInfo> info;
    std::shared_ptr<VX::Data::BuildingUpgradeInfo> upgrade;  // the row of its level
    Ref<BuiltSlot> slot;
    Cancellation ct;  // of the countdown to the next coin

    Ref<Image> imgThum;
    Ref<Text> txtName, txtBallGen, txtBallGenMax, txtBallGenPlusMax, txtNextLevel;
    Ref<Object> ProduceBasketBox, MaximumStorageBox, panelNextLevel;

    Ref<Object> panelBottom_Stamina, panelBottom_Training, panelBottom_Normal, panelBottom_Game;
    Ref<Text> txtDesc_Stamina, txtStamina_Stamina, txtDesc_Training, txtTraining_Training, txtDesc_Normal,
        txtDesc_NoramlDollar, txtDesc_Game, txtCoin_Game, txtTimer_Game;

    Ref<Object> panelLocked, btnUpgrade, btnUpgradeLoneType, btnWatchAd, groupPrice, priceFree;
    Ref<Button> btnPlayGame;
    Ref<Text> txtUnlockDesc, txtUpgradePrice, txtUpgradeLognTypePrice, txtConstructPrice;
    Screen<class BoxBattlepassAds> btnBattlePassAd;

    NAMES(PopupBuilt, btnConstruct, btnTraining, imgThum, txtName, txtBallGen, txtBallGenMax, txtBallGenPlusMax,
          txtNextLevel, panelNextLevel, ProduceBasketBox, MaximumStorageBox, panelBottom_Stamina, panelBottom_Training,
          panelBottom_Normal, panelBottom_Game, txtDesc_Stamina, txtStamina_Stamina, txtDesc_Training,
          txtTraining_Training, txtDesc_Normal, txtDesc_NoramlDollar, txtDesc_Game, txtCoin_Game, txtTimer_Game,
          panelLocked, btnUpgrade, btnUpgradeLoneType, btnWatchAd, groupPrice, priceFree, btnPlayGame, txtUnlockDesc,
          txtUpgradePrice, txtUpgradeLognTypePrice, txtConstructPrice, btnBattlePassAd, OnConstruct, OnUpgrade,
          OnTraining, OnPlayGame, OnWatchAdCoin)
};
