/*
 * Shows the coins and stars of the dunk shot and passes its two buttons on to DunkShotManager.
 */
#include "game/minigames/DunkShotUI.h"

#include "engine/core/Loop.h"
#include "game/core/Rewards.h"
#include "game/minigames/DunkShotManager.h"
#include "game/people/MatchTexts.h"

void DunkShotUI::UpdatePointText() {
    const auto* game = Find<DunkShotManager>();
    const int coins = game ? game->Coin : 0;
    goldCountText->Set(MatchTexts::Points(coins));
    // Stops the effect when the screen is merely shown with nothing gathered. A missing manager
    // also counts as 0, so game isn't null below.
    if (coins == 0) return;
    Rewards::PlayGetItemEffect(coinImg->object());
    ShowStars(game->run.aims.Reached(coins));
}

void DunkShotUI::ShowStars(int stars) {
    PopupMiniGameEnd::ShowStarImg(stars, startImgs);
    PopupMiniGameEnd::ShowStarImgReverse(stars, startImgs);
}

void DunkShotUI::OnStart() {
    dunkShotGameStartPanelUIObject->SetActive(false);
    Find<DunkShotManager>()->StartRun();
}

void DunkShotUI::OnClickMiniGameBackButton() { Find<DunkShotManager>()->Leave(); }
