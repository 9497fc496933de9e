/// Minigames are played anywhere on the screen but on their buttons.
#pragma once

#include "engine/canvas/Controls.h"
#include "engine/core/Touches.h"
#include "game/core/PopUpController.h"
#include "game/minigames/StageRun.h"

/// The finger has just gone down, neither on a button of that screen nor on a question in front of it. The second of
/// two quick taps on the button that has led here, or on an answer, doesn't count.
inline bool IsFreeTouch(const Component& screen, const Touch& touch) {
    return touch.phase == Touch::Began && !StageRun::HasJustCome() && !StageRun::IsCovered() &&
           !PopUpController::IsAnyOpen() && !IsSecondTap(touch.place) &&
           std::ranges::none_of(screen.object().AllBelow<Button>(false), &Button::IsHeld);
}
