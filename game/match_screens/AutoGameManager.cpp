/*
 * Plays street games one after another: Play looks ten times a second for the button that leads
 * on, counts down three seconds and presses it for the user. Begin and EndAutoGamePanel switch the
 * object on and off, and bAutoChekcing holds that state for others to ask. iCountValue links the
 * routine to AutoPanel, whose own loop reads it to choose between the waiting text and the
 * countdown.
 */
#include "game/match_screens/AutoGameManager.h"

#include "engine/core/Loop.h"
#include "game/core/GameInfo.h"
#include "game/lobby/MainUIManager.h"
#include "game/match_screens/OpenReward.h"
#include "game/match_screens/PageLevelUp.h"
#include "game/match_screens/PanelIngame.h"
#include "game/match_screens/PlayPage.h"
#include "game/people/MatchTexts.h"
#include "game/records/PickupGame.h"

using MatchTexts::Main;

namespace {

/// The frontmost button of a page that leads on. Another tab may hide the page itself.
Button* WayOnIn(const Object& page) {
    // A marked page ends the search, even if its button can't be pressed: then the branch answers
    // null instead of looking deeper.
    if (page.Get<WayOn>()) {
        auto* button = page.Get<Button>();
        return button && button->Interactable() ? button : nullptr;
    }
    Button* front = nullptr;
    // Goes on after a hit, because a later child lies in front of an earlier one: with usable
    // buttons under children 0 and 2, the one under 2 is returned.
    for (const Object* child : page.Children())
        if (Button* found = child->OwnActive() ? WayOnIn(*child) : nullptr) front = found;
    return front;
}

}  // namespace

bool AutoGameManager::IsOn() {
    const auto* hub = Find<MainUIManager>();
    const auto* automatic = hub ? hub->IfMade<AutoGameManager>() : nullptr;
    return automatic && automatic->bAutoChekcing;
}

// ---------------------------------------------------------------- What the user sees of it

void AutoPanel::OnAutoPanleActive() { Hub().Get<AutoGameManager>().OnQuitAutoGame(); }

Routine AutoPanel::ShowState() {
    constexpr int ticks = 3;  // until the next dot appears
    // One round takes 0.2 seconds, so the dots change every 0.6: none for ticks 0 to 2, one for 3
    // to 5, two for 6 to 8, and none again at 9.
    for (int tick = 0;; tick++) {
        auto* hub = Find<MainUIManager>();
        if (!hub) co_return;  // a preview of the panel
        const int left = hub->Get<AutoGameManager>().iCountValue;
        SetShown(txtAutoPlaying, left == 0);
        SetShown(txtAutoTimer, left > 0);
        txtAutoPlaying->Set(Main("AUTO_DESC_001") + std::string(size_t(tick / ticks % 3), '.'));
        txtAutoTimer->Set(Main("AUTO_DESC_002", left));
        co_await RealSeconds(0.2f);
    }
}

// ---------------------------------------------------------------- On and off

void AutoGameManager::Begin() {
    bAutoChekcing = true;
    object().SetActive(true);
    Tab().Get<PanelIngame>().UpdateBtn();
}

void AutoGameManager::OnQuitAutoGame() {
    Hub().OpenPopupMessageYesNo(Main("PICKUP_GAME_AUTO_01"), [self = Ref(this)] {
        if (self) self->EndAutoGamePanel();
    });
}

void AutoGameManager::EndAutoGamePanel() {
    // Both the user's answer and Play may end it; the exchange lets only the first of them
    // through.
    if (!std::exchange(bAutoChekcing, false)) return;
    object().SetActive(false);
    if (auto* match = Tab().IfMade<PanelIngame>()) match->UpdateBtn();
}

void AutoGameManager::Shown() {
    SetShown(AutoBlockPanel, false);
    play = Play();
}

// Hiding may fall into the half second in which Play holds a button down, so that button is let up
// here.
void AutoGameManager::Hidden() {
    iCountValue = 0;
    if (pressed) pressed->Up(false);
    pressed = nullptr;
}

// ---------------------------------------------------------------- Playing

bool AutoGameManager::IsBetween() { return !GameInfo::IsPlaying() && !Tab().IsStarting(); }

void AutoGameManager::Frame() {
    if (bAutoChekcing) SetShown(AutoBlockPanel, IsBetween() && !Hub().PlaysUnseen());
}

bool AutoGameManager::IsOnItsWay() {
    const PlayPageFlow flow = Tab().flow;
    // Relies on the order of PlayPageFlow: a step outside Front to ResultStat makes Play end.
    return GameInfo::gameType == GameType::Pickup && flow >= PlayPageFlow::Front && flow <= PlayPageFlow::ResultStat;
}

bool AutoGameManager::IsOutOfTickets() {
    return Tab().flow == PlayPageFlow::Match && VX::Data::PickupGame.ticket.count <= 0;
}

Button* AutoGameManager::Next() {
    const MainUIManager& hub = Hub();
    if (Clock::scale == 0 || GameInfo::IsPlaying() || Tab().IsStarting() || hub.IsLoading() ||
        PopUpController::IsAnyOpen())
        return nullptr;
    // While one of these pages is open, only its own button counts, even if it has none to offer
    // yet.
    for (const Ref<Object>& over : {hub.Place<PageLevelUp>(), hub.Place<OpenReward>()})
        if (over->OwnActive()) return WayOnIn(*over);
    return WayOnIn(*hub.Place<PlayPage>());
}

Routine AutoGameManager::Play() {
    for (;;) {
        // Stands at the top so that each `continue` below passes through it and the loop can't
        // spin within one frame.
        co_await RealSeconds(0.1f);
        if (!IsOnItsWay()) co_return EndAutoGamePanel();
        const Ref<Button> next = Next();
        if (IsBetween() && IsOutOfTickets() && !PopUpController::IsAnyOpen()) {
            EndAutoGamePanel();
            co_return Hub().OpenPopupMessage(Main("PICKUP_GAME_AUTO_00"), {}, true);
        }
        if (!next) continue;

        // Next is asked again before each second: another page, a popup or a disabled button
        // breaks the countdown off, and the search begins anew.
        for (iCountValue = 3; iCountValue > 0 && Next() == next.Get(); iCountValue--) co_await RealSeconds(1);
        iCountValue = 0;
        if (Next() != next.Get()) continue;
        pressed = next;
        next->Down();
        co_await RealSeconds(0.5f);
        if (next) next->Up(false);
        pressed = nullptr;
        co_await RealSeconds(0.5f);
        // The action comes a second after Down, and only if the same button would still be chosen.
        if (next && Next() == next.Get()) Control::Do(next->press);  // also behind another tab
    }
}
