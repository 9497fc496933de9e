/// Heads the arena's pages: the club's tier and flags, and its tickets with the time until the next ones.
#pragma once

#include "engine/canvas/Controls.h"
#include "engine/core/Routine.h"

class ArenaBar : public Component {
public:
    /// Shows at once what the records say.
    void Update();
    void OnClickTicketRefillButton();

private:
    void Shown() override;
    Routine TicketTimer();
    void ArenaTicketTimerGroupUpdate();

    Routine ticketTimer;

    Ref<Image> tierImg;
    Ref<Text> flagCountText, ticketCountText, ticketTimerText;
    Ref<Object> ticketTimerGroupObj;
    Ref<Button> ticketRefillButton;
    /// Once all refills are used up, the next tickets come with the new day. Then it tells the time even while there
    /// are tickets left.
    bool tellsDayEnd = false;

    NAMES(ArenaBar, tierImg, flagCountText, ticketCountText, ticketTimerText, ticketTimerGroupObj, ticketRefillButton,
          tellsDayEnd, OnClickTicketRefillButton)
};
