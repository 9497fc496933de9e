#include "game/lobby/BackBtnManager.h"

#include "engine/app/App.h"
#include "engine/canvas/Canvas.h"
#include "engine/core/Scenes.h"
#include "engine/core/Touches.h"
#include "engine/core/Tween.h"
#include "game/core/GameInfo.h"
#include "game/core/PageBase.h"
#include "game/core/PopUpController.h"
#include "game/core/Tour.h"
#include "game/core/WayBack.h"
#include "game/lobby/Adverts.h"
#include "game/lobby/MainUIManager.h"

void BackBtnManager::Created() { panelTextExit->SetActive(false); }

void BackBtnManager::Frame() {
    auto* lobby = Find<MainUIManager>();
    if (!lobby) return;
    if (Tour::IsOn()) return;  // the user must not leave the tour
    // Behind a world that takes the whole screen the lobby stays as it was left.
    if (Touches::Back() && !ValdrixAdManager::bPurchaseProcess && Scenes::Active() == "UI")
        lobby->object().Get<Canvas>()->Enabled() ? Press() : void(WayBack::Press());
    for (const Ref<Toggle>& tab : {lobby->bottomButtonBuilt, lobby->bottomButtonRank, lobby->bottomButtonTeam,
                                   lobby->bottomButtonShop, lobby->bottomButtonPlay})
        if (tab->IsOn() && tab != current) {
            current = tab;
            pageStack.push_back(tab);
        }
}

void BackBtnManager::Press() {
    // A popup may have pages of its own, such as a player's records.
    if (const auto& popup = PopUpController::curOpenPopup; popup && WayBack::Press(&popup->object())) return;
    if (PopUpController::CloseFrontPopup() || WayBack::Press()) return;
    if (Scenes::Count() > 1) return;  // a minigame covers the lobby, where nothing may change
    if (PageBase::CloseFront()) return;
    if (Hub().IsLoading()) return;  // the loading screen may cover the back arrow
    if (ShowTabBefore()) return;
    if (PopUpController::IsAnyOpen()) return;  // the game can't be left while a popup wants an answer
    if (panelTextExit->OwnActive()) return App::Leave();
    panelTextExit->SetActive(true);
    AfterReal(3, [hint = panelTextExit] {
        if (hint) hint->SetActive(false);
    });
}

/// The present tab lies on top of the stack. The user isn't led away from a match that he is watching. When the stack
/// is empty, the key leads home: no tabs are noted during a tour, which may have ended elsewhere.
bool BackBtnManager::ShowTabBefore() {
    const Ref<Toggle>& home = Hub().bottomButtonPlay;
    if (GameInfo::IsPlaying() && home->IsOn()) return false;
    while (!pageStack.empty() && (!pageStack.back() || pageStack.back()->IsOn())) pageStack.pop_back();
    if (pageStack.empty() && home->IsOn()) return false;
    if (pageStack.empty()) pageStack.push_back(home);
    pageStack.back()->Set(true);
    pageStack.pop_back();
    return true;
}
