#include "game/match/MissMatchPlayer.h"

#include "engine/world/Camera.h"
#include "game/core/PopUpController.h"
#include "game/court_player/Character_Base.h"
#include "game/court_player/MatchView.h"
#include "game/court_player/Player.h"

void MissMatchPlayer::InitActive() {
    const Camera* camera = Camera::Main();
    if (!camera || !MissMatch || !MissMatch->character) return;
    if (PopUpController::curOpenPopup || !MatchView::Get().IsCourtSeen()) return;
    object().SetActive(true);
    MissMatchImg->SetWorldPosition(camera->ToScreen(MissMatch->character->DialoguePosition->WorldPosition()));
    if (anim->State() != "MissMatchAnim") anim->Play("MissMatchAnim");
}

void MissMatchPlayer::Reset(Player* shooter) {
    object().SetActive(false);
    MissMatch = shooter;
    anim->Rebind();
}
