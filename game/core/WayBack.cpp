/*
 * Searches the marked buttons for the front one within reach, and presses it for the back key.
 */
#include "game/core/WayBack.h"

#include "engine/canvas/Controls.h"
#include "engine/core/Loop.h"

Button* WayBack::Front(Object* within) {
    Button* front = nullptr;
    // Each match replaces the one before, so the last in the order of the walk counts as the front
    // one.
    for (Object* root : within ? std::vector{within} : World::roots)
        for (const WayBack* way : root->AllBelow<WayBack>(false))
            if (auto* button = way->Get<Button>(); button && button->IsInReach()) front = button;
    return front;
}

bool WayBack::Press(Object* within) {
    Button* front = Front(within);
    if (front) front->Press();
    return front;
}
