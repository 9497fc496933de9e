/*
 * Fills the dialog with a text and the coins left, and offers either retry and leave or, when the
 * game is over, a single button to leave.
 */
#include "game/minigames/MinigameRetry.h"

#include "game/core/kuJsonTable.h"
#include "game/core/ScreenParts.h"
#include "game/lobby/MainUIManager.h"
#include "game/records/Minigame.h"
#include "game/team/Town.h"

void MinigameRetry::Show(const char* text, bool over) {
    Open(false);
    const auto* town = Hub().IfMade<Built>();
    const auto* slot = town ? town->selectedSlot.Get() : nullptr;
    // Without a chosen building or its purse, the dialog shows 0 coins.
    const auto* purse = slot && slot->info ? VX::Data::Minigame.GetCoinInfo(*slot->info) : nullptr;
    txtCoin->Set(std::to_string(purse ? purse->Coin() : 0));
    txtDesc->Set(kuJsonTable::getLocalData("Built_Lang", text));
    SetShown(ButtonRetry, !over);
    SetShown(ButtonLeave, !over);
    SetShown(MiniGame1_ButtonLeave, over);
}

void MinigameRetry::Close() {
    // Closes itself first, so that CloseFront reaches the page below.
    PageBase::Close();
    PageBase::CloseFront();
}
