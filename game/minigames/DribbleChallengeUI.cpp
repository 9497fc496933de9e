/*
 * Shows the coins of a run with the stars they reach, and lets the first free touch start it.
 */
#include "game/minigames/DribbleChallengeUI.h"

#include "engine/core/Loop.h"
#include "game/minigames/DribbleChallengeManager.h"
#include "game/minigames/FreeTouch.h"
#include "game/people/MatchTexts.h"

void DribbleChallengeUI::UpdateCoinCount(int coin) {
    scoreText->Set(MatchTexts::Points(coin));
    auto* game = Find<DribbleChallengeManager>();
    // Shown calls this with 0, and there may be no run in play yet: then the number changes but
    // the stars don't.
    if (!game || !game->run.IsPlaying()) return;
    const int stars = game->run.aims.Reached(coin);
    PopupMiniGameEnd::ShowStarImg(stars, starImgs);
    PopupMiniGameEnd::ShowStarImgReverse(stars, starImgs);
}

/// The first touch starts the run and already steers.
void DribbleChallengeUI::Frame() {
    const auto fingers = Touches::Now();
    // The active start panel is the sign that the run hasn't begun.
    if (!gameStartUIObject->OwnActive() || fingers.empty() || !IsFreeTouch(*this, fingers.front())) return;
    gameStartUIObject->SetActive(false);
    Find<DribbleChallengeManager>()->StartRun();
}

void DribbleChallengeUI::OnClickMiniGameBackButton() { Find<DribbleChallengeManager>()->Leave(); }
