/// How the user gets new tickets for the arena: at once for an advert, or by waiting, with the time that is left.
#pragma once

#include "engine/canvas/Element.h"
#include "engine/core/Routine.h"
#include "game/core/PopUpController.h"

class PopupArenaTicket : public PopUpController {
public:
    /// `isRegen`: an advert brings them. The listener is told once they may have come.
    void Init(bool isRegen, std::function<void()> listener = {});
    void OnClickAdOkButton();
    /// Writes the time until the next tickets come, and then calls `over`. False when none will come.
    static bool CountDown(const Ref<Text>& text, Cancellation& old, std::function<void()> over);

private:
    void Hidden() override { countdown.Cancel(); }
    void SpreadStubs();
    void RegenTimer();

    Cancellation countdown;
    std::function<void()> listener;

    Ref<Object> adGroupObj, adNotGroupObj, regenTimer;
    Ref<Text> ticketText, regenTimerText;
    std::vector<Ref<Image>> stubs;  // a fan of five tickets: both ends, those beside the middle, the middle

    NAMES(PopupArenaTicket, adGroupObj, adNotGroupObj, regenTimer, ticketText, regenTimerText, stubs, OnClickAdOkButton)
};
