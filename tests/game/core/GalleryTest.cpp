/*
 * Goes through the first four tabs and presses each shown control twice, then clears away what
 * opened before it moves on. Anything logged on the way fails the test in the fixture's teardown.
 */
#include "game/core/Gallery.h"

#include "tests/game/core/Played.h"

/// Whatever can be pressed there is pressed, twice in a row as well.
TEST_F(Played, EveryButtonOfTheGalleryCanBePressed) {
    Show("Gallery");
    Ref<Gallery> gallery = Find<Gallery>();
    int pressed = 0;
    for (int tab = 0; tab < 4; tab++) {
        gallery->SetTabButton(tab);
        Wait(0.1);
        // Gathered before the first press, because a press can change the tree being walked; a Ref
        // that is null by its turn is skipped.
        std::vector<Ref<Control>> controls;
        for (Control* control : gallery->object().AllBelow<Control>(false))
            if (control->object().name != "toggleBtnArr") controls.push_back(control);
        for (auto& control : controls) {
            if (!control || !control->IsShown()) continue;
            pressed++;
            Press(*control);
            Press(*control);
            Wait(2);
            PopUpController::CloseAllPopup();
            PageBase::CloseAll();
            Wait(0.4);
        }
    }
    EXPECT_GT(pressed, 30);
    EXPECT_FALSE(PopUpController::IsAnyOpen());
    PopUpController::Reset();
}
