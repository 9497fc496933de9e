/// How the club attacks and how it defends: one of each is in use, chosen from two lists.
#pragma once

#include "engine/canvas/Controls.h"
#include "game/core/PageBase.h"
#include "game/records/Tactics.h"
#include "game/team/PlanRow.h"

/// The attack or the defence in use.
class TacticInUse : public Component {
public:
    void Show(const std::string& picture, const std::string& name);

private:
    Ref<Image> icon;
    Ref<Text> txtName;

    NAMES(TacticInUse, icon, txtName)
};

/// A tactic in the list.
class TacticsValue : public PlanRow {
public:
    void Init(const std::shared_ptr<TacticsOffense>& tactic);
    void Init(const std::shared_ptr<TacticsDefense>& tactic);
    /// Opens the popup that tells all about the tactic.
    void OnSelect();

private:
    template <class Tactic>
    void Show(const Tactic& tactic, const std::string& picture, const std::string& name, const char* text, int inUse,
              const char* ground);

    /// Tells whether the tactic suits the next rival. Shows nothing when it makes no difference.
    void ShowRival(int gain, const char* good, const char* bad);

    std::function<void()> onSelectAction;
    Ref<Object> panelRival;
    Ref<Image> imgRival;
    Ref<Text> txtDesc, txtStamina, txtRival;

    NAMES(TacticsValue, panelRival, imgRival, txtDesc, txtStamina, txtRival, OnSelect)
};

class PopupTactics : public PageBase {
public:
    static constexpr int offense = 0, defense = 1;
    using PageBase::Open;
    void Open(int tabNum);
    void Close() override;
    /// Is called when another tactic was chosen, or one has reached its next level.
    void UpdatePopup();

    // ---- Buttons
    /// A tab was switched on or off.
    void SelectTab(int menuNum);
    void OnInfo();

    // ---- For the tour
    Ref<TacticInUse> tacticsOffense, tacticsDefense;
    std::vector<Ref<Toggle>> toggleBtnArr;
    std::vector<Ref<TacticsValue>> list;

private:
    void ScrollToChosen();

    int curTab = offense;
    Ref<Scroll> scrollView;
    Ref<Text> txtCoin;

    NAMES(PopupTactics, tacticsOffense, tacticsDefense, toggleBtnArr, list, scrollView, txtCoin, SelectTab, OnInfo)
};
