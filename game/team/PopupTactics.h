/// How the club attacks and how it defends: one of each is in use, chosen from two lists.
#pragma once

#include "engine/canvas/Controls.h"
#include "game/core/PageBase.h"
#include "game/records/Tactics.h"
#include "game/team/PlanRow.h"

/// One of the two in use.
class TacticInUse : public Component {
public:
    void Show(const std::string& picture, const std::string& name, int stamina);

private:
    Ref<Image> icon;
    Ref<Text> txtName, txtStamina;

    NAMES(TacticInUse, icon, txtName, txtStamina)
};

/// One of the list.
class TacticsValue : public PlanRow {
public:
    void Init(const std::shared_ptr<TacticsOffense>& tactic);
    void Init(const std::shared_ptr<TacticsDefense>& tactic);
    /// Opens all there is to know about it.
    void OnSelect();

private:
    template <class Tactic>
    void Show(const Tactic& tactic, const std::string& picture, const std::string& name, const char* text, int inUse,
              const char* ground);

    /// Names the side that it helps in the next match, by so many points for each defender.
    void ShowHelped(bool us, int bonus);

    std::function<void()> onSelectAction;
    Ref<Object> panelHelped;
    Ref<Image> imgHelped;
    Ref<Text> txtDesc, txtStamina, txtHelped;

    NAMES(TacticsValue, panelHelped, imgHelped, txtDesc, txtStamina, txtHelped, OnSelect)
};

class PopupTactics : public PageBase {
public:
    static constexpr int offense = 0, defense = 1;
    using PageBase::Open;
    void Open(int tabNum);
    void Close() override;
    /// Is called when another one was chosen, or one has reached its next level.
    void UpdatePopup();

    // ---- Buttons
    /// A tab was switched on or off.
    void SelectTab(int menuNum);
    void OnInfo();
    void OnClose();

    // ---- For the tour
    Ref<TacticInUse> tacticsOffense, tacticsDefense;
    std::vector<Ref<Toggle>> toggleBtnArr;
    std::vector<Ref<TacticsValue>> list;

private:
    void ScrollToChosen();

    int curTab = offense;
    Ref<Scroll> scrollView;
    Ref<Text> txtCoin;

    NAMES(PopupTactics, tacticsOffense, tacticsDefense, toggleBtnArr, list, scrollView, txtCoin, SelectTab, OnInfo,
          OnClose)
};
