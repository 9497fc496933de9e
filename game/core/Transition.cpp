#include "game/core/Transition.h"

#include "game/core/Lobby.h"

FreeRoutine Transition::Show(std::function<void()> change) {
    const Ref<Object> over = mask;
    auto* lobby = Find<Lobby>();
    if (over) over->SetActive(!lobby || !lobby->PlaysUnseen());
    co_await RealSeconds(0.5f);
    if (change) change();
    co_await RealSeconds(1.1f);
    if (over) over->SetActive(false);
}
