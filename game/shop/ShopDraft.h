/// The shop's first tab: players for chips, hats with chips in them, and the chip shop.
#pragma once

#include "engine/canvas/Controls.h"

class ShopDraft : public Component {
public:
    /// The whole tab, from the records.
    void Init();
    /// The counters of the four kinds of chips; with `animation` they run to what the club has.
    void UpdateChips(bool animation);
    void UpdateHat();
    void UpdateChipShop();
    /// Chips of that kind fly out of a place on the screen to their counter.
    void AnimationGet(int kind, glm::vec2 from, int count);

private:
    NAMES(ShopDraft)
};
