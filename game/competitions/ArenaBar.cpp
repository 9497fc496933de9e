/*
 * Keeps the arena's header in step with `Data::Dual`. Each time the bar is shown, a routine draws
 * everything once and from then on only the tickets, twice a second. The refill popup reports back
 * through a callback, which redraws the bar at once.
 */
#include "game/competitions/ArenaBar.h"

#include "game/core/GameLook.h"
#include "game/core/kuJsonTable.h"
#include "game/core/Rewards.h"
#include "game/core/ScreenParts.h"
#include "game/lobby/MainUIManager.h"
#include "game/match_screens/PopupArenaTicket.h"
#include "game/records/Dual.h"

namespace Data = VX::Data;

void ArenaBar::Shown() { ticketTimer = TicketTimer(); }

void ArenaBar::Update() {
    tierImg->SetPicture(GameLook::ArenaTier(Data::Dual.tier));
    flagCountText->Set(Format("{0:n0}", Data::Dual.flag));
    ArenaTicketTimerGroupUpdate();
}

/// Tickets come back while the user looks on.
Routine ArenaBar::TicketTimer() {
    for (Update();; ArenaTicketTimerGroupUpdate()) co_await RealSeconds(0.5f);
}

void ArenaBar::ArenaTicketTimerGroupUpdate() {
    const Data::Ticket& ticket = Data::Dual.ticket;
    const LocalTime& next = Data::Dual.NextTickets();
    // `lastDay` needs both `tellsDayEnd` and used-up refills. With 0 tickets and 2 refills left
    // the button works; with 3 tickets and no refills it doesn't, but the time is shown.
    const bool none = ticket.Get() <= 0, lastDay = tellsDayEnd && ticket.regenRemainCount <= 0;
    ticketCountText->Set(Format("{0}/{1}", ticket.Get(), ticket.max));
    ticketRefillButton->SetInteractable(none && !lastDay);
    SetShown(ticketTimerGroupObj, (none || lastDay) && next.Remaining() > 0);
    ticketTimerText->Set(kuJsonTable::getLocalTimeFormat(next, false, 3));
}

void ArenaBar::OnClickTicketRefillButton() {
    Hub().Get<PopupArenaTicket>().Init(Data::Dual.ticket.regenRemainCount > 0, [self = Ref(this)] {
        // The popup may answer after the bar has been closed or destroyed, hence the `Ref` instead
        // of a plain `this`.
        if (!self || !self->IsShown()) return;
        self->Update();
        // With no ticket in the records after the popup, nothing flies to the counter.
        if (Data::Dual.ticket.Get() <= 0) return;
        const glm::vec2 from = Hub().Get<PopupArenaTicket>().Get<Element>()->Middle();
        Rewards::Fly("ticket", from, self->ticketCountText->object(), 5, {});
    });
}
