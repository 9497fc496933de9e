#include "game/lobby/BackBtnManager.h"

#include "engine/app/App.h"
#include "engine/core/Loop.h"
#include "engine/core/Scenes.h"
#include "engine/core/Touches.h"
#include "engine/services/Preferences.h"
#include "game/core/PageBase.h"
#include "game/core/PopUpController.h"
#include "game/lobby/MainUIManager.h"

namespace {

/// While the player is led by the hand he must not leave the way.
bool IsGuided() {
    constexpr const char* guides[] = {"TUTORIAL_NOADS",      "bBACKBTNBUILTTUTO",  "bCONDITIONTUTO",
                                      "bANDROIDSETPLAYTUTO", "bANDROIDOPTIONTUTO", "bANDROIDTACTICSTUTO",
                                      "bEVENTGUIDETUTO",     "bSECONDSHOPVISIT"};
    return std::any_of(std::begin(guides), std::end(guides), [](auto* guide) { return Preferences::Has(guide); });
}

}  // namespace

void BackBtnManager::Created() { panelTextExit->SetActive(false); }

/// Several steps may fall into one frame: the press waits for the next one.
void BackBtnManager::Frame() {
    if (Touches::Back() && Clock::scale > 0) pressed = true;
}

void BackBtnManager::FixedStep() {
    const bool press = std::exchange(pressed, false);
    auto* lobby = Find<MainUIManager>();
    if (!lobby || IsGuided()) return;
    if (press && Scenes::Active() == "UI") {
        Press();
    } else if (fExitReadyTime > 0) {
        fExitReadyTime -= Clock::fixedStep;
        if (fExitReadyTime <= 0) panelTextExit->SetActive(false);
    }

    for (const Ref<Toggle>& tab : {lobby->bottomButtonBuilt, lobby->bottomButtonRank, lobby->bottomButtonTeam,
                                   lobby->bottomButtonShop, lobby->bottomButtonPlay})
        if (tab->IsOn() && tab != current) {
            current = tab;
            pageStack.push_back(tab);
        }
}

/// The tab that is shown lies on top: the first press takes it away, the next one shows the tab before it.
void BackBtnManager::Press() {
    if (PopUpController::CloseFrontPopup() || PageBase::CloseFront()) return;
    if (!pageStack.empty()) {
        const Ref<Toggle> tab = pageStack.back();
        pageStack.pop_back();
        if (tab) tab->Set(true);
    } else if (fExitReadyTime > 0) {
        App::Leave();
    } else {
        fExitReadyTime = 3;
        panelTextExit->SetActive(true);
    }
}
