/// Ends a game that was begun from a building of the town and paid for with its coins: the user can try once more, go
/// on to the next stage, or leave.
#pragma once

#include "engine/canvas/Element.h"
#include "game/core/PageBase.h"

class MinigameRetry : public PageBase {
public:
    void OpenRetry() { Show("MINI_RETRY", false); }
    void OpenGameOver() { Show("MINI_GAMEOVER", true); }
    void OpenNext() { Show("MINI_NEXTSTAGE", false); }
    /// Closes the game below it, too.
    void Close() override;

    // ---- Buttons
    void OnRetry() {}
    void OnLeave() { Close(); }

private:
    void Show(const char* text, bool over);

    Ref<Text> txtCoin, txtDesc;
    Ref<Object> ButtonRetry, ButtonLeave, MiniGame1_ButtonLeave;

    NAMES(MinigameRetry, txtCoin, txtDesc, ButtonRetry, ButtonLeave, MiniGame1_ButtonLeave, OnRetry, OnLeave)
};
