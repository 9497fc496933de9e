/// What tactics and set plays have in common in their lists and popups.
#pragma once

#include "engine/canvas/Element.h"

/// A tactic or set play in its list: in use, ready to be used, or locked up to a level of the club.
class PlanRow : public Component {
protected:
    /// The one in use lies on a ground of its own.
    void Show(const std::string& picture, const std::string& name, int unlockLevel, bool isUsed, bool isNew,
              const char* usedGround = "goods-2");

private:
    Ref<Image> imgBox, icon;
    Ref<Text> txtName, txtUnlockLv;
    Ref<Object> panelLocked, panelUnlocked, ButtonUse, ButtonUsing, newItem;

    NAMES(PlanRow, imgBox, icon, txtName, txtUnlockLv, panelLocked, panelUnlocked, ButtonUse, ButtonUsing, newItem)
};

/// A popup shows its buttons, or instead of them the level that the club needs first.
struct PlanButtons {
    const Ref<Object>&panelLocked, &panelUnlocked;
    const Ref<Text>& txtUnlockLv;

    void Show(int unlockLevel) const;
};

/// Lets stars fly, after a level-up, out of the part of the screen that shows what has become better.
void CelebrateLevel(const Element& better);
