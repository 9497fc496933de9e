/*
 * Shows how many arena tickets are left, and either the advert's half of the popup or the waiting
 * one. Only the waiting half runs a countdown, which starts itself again for as long as more
 * tickets are to come. The advert's button has the tickets refilled, then closes the popup and
 * tells the listener given to Init.
 */
#include "game/match_screens/PopupArenaTicket.h"

#include "game/api/Dual.h"
#include "game/core/Format.h"
#include "game/core/kuUtil.h"
#include "game/core/ScreenParts.h"
#include "game/lobby/MainUIManager.h"
#include "game/records/Dual.h"

namespace Data = VX::Data;

void PopupArenaTicket::Init(bool isRegen, std::function<void()> then) {
    listener = std::move(then);
    const Data::Ticket& ticket = Data::Dual.ticket;
    ticketText->Set(Format("{0}/{1}", ticket.Get(), ticket.max));
    SetShown(adGroupObj, isRegen);
    SetShown(adNotGroupObj, !isRegen);
    SpreadStubs();
    OpenPopup();
    if (!isRegen) RegenTimer();
}

void PopupArenaTicket::SpreadStubs() {
    constexpr float tilts[] = {24, -24, 12, -12, 0};
    // Stops at the shorter of both lists. The fifth stub stays upright and springs in with 0.15 +
    // 4 * 0.05 = 0.35.
    for (size_t i = 0; i < std::min(stubs.size(), std::size(tilts)); i++) {
        Object& stub = stubs[i]->object();
        stub.SetRotation(glm::angleAxis(glm::radians(tilts[i]), glm::vec3(0, 0, 1)));
        ::SpringIn(stub, 0.15f + 0.05f * float(i));
    }
}

void PopupArenaTicket::RegenTimer() {
    SetShown(regenTimer, CountDown(regenTimerText, countdown, [self = Ref(this)] {
                 if (self) self->RegenTimer();
             }));
}

bool PopupArenaTicket::CountDown(const Ref<Text>& text, Cancellation& old, std::function<void()> over) {
    const LocalTime next = Data::Dual.NextTickets();
    // Renewed before the test, so that an earlier countdown ends even when there is nothing left
    // to wait for.
    old.Renew();
    if (next.Remaining() <= 0) return false;
    kuUtil::Timer(text, next, "{0}", std::move(over), old, 3);
    return true;
}

void PopupArenaTicket::OnClickAdOkButton() {
    const auto refill = [self = Ref(this)] {
        if (!self) return;
        VX::Http::Dual::RefillTicket(Bind(self.Get(), [self] {
            self->ClosePopup();
            if (self->listener) self->listener();
        }));
    };
    Hub().WatchAd(refill, false);
}
