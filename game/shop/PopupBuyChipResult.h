/// Says which chips the user has got, and how many. They fly to their counter by themselves.
#pragma once

#include "engine/canvas/Controls.h"
#include "engine/core/Routine.h"
#include "game/core/PopUpController.h"
#include "game/people/ToSign.h"

class PopupBuyChipResult : public PopUpController {
public:
    /// Is called after a reply that has granted a hat: a man lifts it, then this popup shows the chips. `then` is
    /// called when the user has closed it, or at once when there were no chips.
    static FreeRoutine OpenHat(std::function<void()> then = {});

    /// `revealed`: the user has just seen the chip burst out of a hat, and only the number of chips is new to him.
    void Open(const std::string& title, int chipNumber, int chipCount, std::function<void()> then = {},
              bool revealed = false);
    void OnDone();
    /// Calls `then` as well, since other screens may wait for it.
    void Withdraw() override { OnDone(); }

private:
    std::function<void()> callback;
    Ref<Object> glory;
    Ref<Image> imgChip;
    std::vector<Ref<Image>> lights;  // behind it, in its colour
    Ref<Text> txtTitle, txtChipCount, txtToSign;
    Ref<ToSign> toSign;  // whom they bring closer

    NAMES(PopupBuyChipResult, glory, imgChip, lights, txtTitle, txtChipCount, txtToSign, toSign, OnDone)
};
