/// Small things that lie over the lobby's pages.
#pragma once

#include "engine/canvas/Element.h"
#include "game/core/PopUpController.h"

/// A line of advice while the user waits, another one each time.
class PanelTip : public Component {
    void Shown() override;

    Ref<Text> txtTitle, txtTip;

    NAMES(PanelTip, txtTitle, txtTip)
};

/// The day's announcement, from the record of notices.
class PopupEventTitle : public PopUpController {
public:
    void Open();

private:
    Ref<Text> txtTitle, txtDesc;
    Ref<Image> BoxImg;

    NAMES(PopupEventTitle, txtTitle, txtDesc, BoxImg)
};
