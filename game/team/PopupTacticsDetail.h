/// One tactic: what it beats, what it loses to, what it costs. It is put into use here; attacks also have levels.
#pragma once

#include "engine/canvas/Controls.h"
#include "game/core/PopUpController.h"
#include "game/records/Tactics.h"

/// A tactic that the other side may play.
struct TacticsRival {
    std::string picture, name;
    int bonus;  // how much each of our men gains or loses against it
};

class PanelTacticsDetailStrongWeak : public Component {
public:
    /// Shows an empty place when there is none.
    void Show(const TacticsRival* rival);

private:
    Ref<Object> panelData, txtNA;
    Ref<Image> icon;
    Ref<Text> txtName, txtBonus;

    NAMES(PanelTacticsDetailStrongWeak, panelData, txtNA, icon, txtName, txtBonus)
};

/// Lists all tactics that this one beats, or all that it loses to.
class TacticsMatchups : public Component {
public:
    void Show(const char* picture, const char* title, const char* text, const std::vector<TacticsRival>& rivals);

private:
    Ref<Image> sign;
    Ref<Text> txtTitle, txtDesc;
    std::vector<Ref<PanelTacticsDetailStrongWeak>> list;

    NAMES(TacticsMatchups, sign, txtTitle, txtDesc, list)
};

class PopupTacticsDetail : public PopUpController {
public:
    void Open(std::shared_ptr<TacticsOffense> tactic);
    void Open(const std::shared_ptr<TacticsDefense>& tactic);

    // ---- Buttons
    /// Makes the club use the tactic from now on.
    void OnSelect();
    void OnUpgrade();
    Ref<Button> btnUse, btnUpgrade;          // for the tour, too
    std::shared_ptr<TacticsOffense> attack;  // none while a defence is shown

private:
    template <class Tactic>
    void ShowHead(const Tactic& tactic, const std::string& picture, const char* text, int inUse);
    void ShowLevel();
    void OnSelected(int errorCode);
    void OnLevelUp(int errorCode);

    std::function<void()> onSelectAction;

    Ref<Image> BarImage, icon;
    Ref<Text> txtName, txtDesc, txtStamina, txtLevel, txtBuffDesc, txtNextBuffDesc, txtCoin, txtPrice, txtUnlockLv,
        txtBtnUse;
    Ref<Element> panelBuff;
    Ref<Object> plateLevel, panelLevel, panelLocked, panelUnlocked;
    Ref<TacticsMatchups> strong, weak;

    NAMES(PopupTacticsDetail, btnUpgrade, BarImage, icon, txtName, txtDesc, txtStamina, txtLevel, txtBuffDesc,
          txtNextBuffDesc, txtCoin, txtPrice, txtUnlockLv, txtBtnUse, btnUse, panelBuff, plateLevel, panelLevel,
          panelLocked, panelUnlocked, strong, weak, OnSelect, OnUpgrade)
};
