/*
 * Covers a change of scene with a mask: change runs after 0.5 seconds, and goOn 1.1 seconds later,
 * once the mask is hidden.
 */
#include "game/core/Transition.h"

#include "game/core/Lobby.h"
#include "game/core/PopUpController.h"
#include "game/core/ScreenParts.h"

FreeRoutine Transition::Show(std::function<void()> change, std::function<void()> goOn) {
    const Ref<Object> over = mask;
    auto* lobby = Find<Lobby>();
    const bool unseen = PopUpController::IsAnyOpen() || (lobby && lobby->PlaysUnseen());
    // Even without the mask, the waits and both calls stay the same.
    SetShown(over, !unseen);
    co_await RealSeconds(0.5f);
    if (change) change();
    co_await RealSeconds(1.1f);
    SetShown(over, false);
    if (goOn) goOn();
}
