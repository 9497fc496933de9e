/*
 * Keeps tab buttons, pages and the current scroll list in step. A button's change leads to
 * OnReleaseTab, which finds the list, shows the page and then calls the tab's own hook.
 */
#include "game/core/TabAndScrollView.h"

void TabAndScrollView::OnReleaseTab(int menuNum) {
    const size_t tab = size_t(menuNum);
    // The tab that goes off reports too; without this check it would bring its own page back.
    if (tab < toggleBtnArr.size() && !toggleBtnArr[tab]->IsOn()) return;
    // Set before the hooks run, so that they can already scroll the new list.
    scrollView = tab < scrollViewArr.size() ? scrollViewArr[tab]->GetBelow<Scroll>() : nullptr;
    SelectTab(menuNum);
    if (menuNum == 0) OnReleaseTab0();
    if (menuNum == 1) OnReleaseTab1();
    if (menuNum == 2) OnReleaseTab2();
}

void TabAndScrollView::SelectTab(int menuNum) {
    curTab = menuNum;
    const size_t tab = size_t(menuNum);
    const Ref<Object> shown = tab < scrollViewArr.size() ? scrollViewArr[tab] : nullptr;
    for (const Ref<Object>& page : scrollViewArr) page->SetActive(page == shown);  // two tabs may share one page
}

void TabAndScrollView::SetTabButton(int selectNum) {
    for (size_t i = 0; i < toggleBtnArr.size(); i++) toggleBtnArr[i]->Set(int(i) == selectNum);
}

void TabAndScrollView::ResetScroll() {
    if (scrollView) scrollView->SetPosition(1);
}

void TabAndScrollView::SetScrollPos(const Element& row) {
    if (scrollView) scrollView->ScrollTo(row);
}
