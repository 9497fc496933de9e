/// Chips that were under a hat, or came with the season pass. They fly to their counter by themselves.
#pragma once

#include "engine/canvas/Controls.h"
#include "engine/core/Routine.h"
#include "game/core/PopUpController.h"

class PopupBuyChipResult : public PopUpController {
public:
    /// After a reply that has granted a hat, whichever screen has asked: a man lifts it, then this popup shows the
    /// chips. `then` follows when the player has seen them, and at once when there were none.
    static FreeRoutine OpenHat(std::function<void()> then = {});

    void Open(const std::string& title, int chipNumber, int chipCount, std::function<void()> then = {});
    void OnDone();

private:
    std::function<void()> callback;
    Ref<Image> imgChip;
    Ref<Text> txtTitle, txtChipCount;

    NAMES(PopupBuyChipResult, imgChip, txtTitle, txtChipCount, OnDone)
};
