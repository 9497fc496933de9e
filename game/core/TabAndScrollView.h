/// What screens with tabs share: each tab shows a page of its own. It comes as a second base class, since such a screen
/// may be a page or a popup:
///
///     class ShopNew : public Component, public TabAndScrollView { ... };
///
/// In its file: `<Tab name="toggleBtnArr[]" change="OnReleaseTab(0)" …/>` and, in the same order, `scrollViewArr[]`.
#pragma once

#include "engine/canvas/Controls.h"

class TabAndScrollView {
public:
    virtual ~TabAndScrollView() = default;

    /// Is called when a tab was switched on or off, and when the screen is shown anew.
    void OnReleaseTab(int menuNum);
    void SelectTab(int menuNum);
    /// Acts as if a finger had chosen that tab.
    void SetTabButton(int selectNum);

    // ---- The list of the tab that is shown, if it has one
    void ResetScroll();
    void SetScrollPos(const Element& row);

protected:
    TabAndScrollView() = default;
    virtual void OnReleaseTab0() {}
    virtual void OnReleaseTab1() {}
    virtual void OnReleaseTab2() {}

    std::vector<Ref<Toggle>> toggleBtnArr;
    std::vector<Ref<Object>> scrollViewArr;
    Ref<Scroll> scrollView;
    int curTab = 0;

private:
    NAMES(TabAndScrollView, toggleBtnArr, scrollViewArr, OnReleaseTab)
};
