/// The system's back key in the lobby: closes the front popup, else presses the arrow that is shown, else closes the
/// front page or goes back through the tabs, and leaves the game when it is pressed twice with nothing left to close.
#pragma once

#include "engine/canvas/Controls.h"

class BackBtnManager : public Component {
    void Created() override;
    void Frame() override;
    void Press();
    bool ShowTabBefore();

    Ref<Object> panelTextExit;           // as long as it is shown, a second press leaves
    Ref<Toggle> current;                 // the tab that was shown last
    std::vector<Ref<Toggle>> pageStack;  // the tabs in the order in which the user came to them

    NAMES(BackBtnManager, panelTextExit)
};
