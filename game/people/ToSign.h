/// Whom the chips of the next check-in are for, wherever the player is told what waits for him.
#pragma once

#include "game/people/PlayerCard.h"

class ToSign : public Component {
public:
    /// That day's gift; nobody when it isn't chips.
    void Show(int day);
    /// How many of his chips the club will have then, as "7/10"; empty without him.
    std::string chips;
    bool suffices = false;

private:
    void Shown() override;  // tomorrow's, until told otherwise

    Ref<PlayerCard> card;

    NAMES(ToSign, card)
};
