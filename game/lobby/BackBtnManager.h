/// The system's back key in the lobby: closes the front popup, else the front page, else goes back through the tabs,
/// and leaves the game when it is pressed twice at the end.
#pragma once

#include "engine/canvas/Controls.h"

class BackBtnManager : public Component {
    void Created() override;
    void Frame() override;
    void FixedStep() override;
    void Press();

    Ref<Object> panelTextExit;           // says that a second press leaves
    float fExitReadyTime = 0;            // seconds of game time in which it does
    bool pressed = false;                // since the last step
    Ref<Toggle> current;                 // the tab that was shown then
    std::vector<Ref<Toggle>> pageStack;  // the tabs in the order in which the player came to them

    NAMES(BackBtnManager, panelTextExit)
};
