/*
 * Fills the list with numbered copies of its template, once.
 */
#include "game/core/UIList.h"

void ku::UIList::MakeList(int count) {
    // Without a template the flag stays unset, so a later call can still succeed.
    if (!prefab || std::exchange(bMakeList, true)) return;
    for (int index = 1; index <= count; index++) OnInstantiateNode(index, *prefab->Copy(content.Get()));
}
