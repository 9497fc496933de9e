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
    if (Tour::IsOn()) return;  // he must not leave the way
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
    if (Scenes::Count() > 1) return;  // a minigame stands before the lobby, where nothing may move
    if (PageBase::CloseFront()) return;
    if (Hub().IsLoading()) return;  // which may cover the arrow
    if (ShowTabBefore()) return;
    if (PopUpController::IsAnyOpen()) return;  // nobody leaves the game over what wants an answer
    if (panelTextExit->OwnActive()) return App::Leave();
    panelTextExit->SetActive(true);
    AfterReal(3, [hint = panelTextExit] {
        if (hint) hint->SetActive(false);
    });
}

/// The tab that is shown lies on top. Nobody is led away from a match that he is watching. The last way back leads
/// home: a tour in which no tab was noted may have ended elsewhere.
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
