#include "game/match/MissMatchPlayer.h"

#include "engine/canvas/Screens.h"
#include "engine/world/Camera.h"
#include "game/core/PopUpController.h"
#include "game/court_player/Character_Base.h"
#include "game/court_player/CourtPlay.h"
#include "game/court_player/MatchView.h"
#include "game/court_player/Player.h"
#include "game/match/PosetionManager.h"

namespace {

/// While the shooter is still on his way there, the mark would seem to be left over from the last attack.
bool IsNearBasket(const Player& shooter) {
    constexpr float usual = 15, called = 20;  // a step behind the three-point line; one skill shoots from far away
    const float near = Manager().stagePosetion.IsSkill() ? called : usual;
    const Object* hoop = CourtPlay::Get().GetTargetHoop();
    return !hoop || std::abs(hoop->WorldPosition().x - shooter.character->object().WorldPosition().x) < near;
}

}  // namespace

void MissMatchPlayer::Show(const std::string& what) {
    txtMissMatch->Set(what);
    const bool helpsUser = MissMatch && MissMatch->IsUser();
    anim->Get<Element>()->SetLook(helpsUser ? "plate-won" : "plate-lost");
    InitActive();
}

void MissMatchPlayer::InitActive() {
    const Camera* camera = Camera::Main();
    if (!camera || !MissMatch || !MissMatch->character) return;
    if (PopUpController::curOpenPopup || !MatchView::Get().IsCourtSeen()) return;
    object().SetActive(true);
    const glm::vec3 place = camera->ToScreen(MissMatch->character->DialoguePosition->WorldPosition());
    const bool isInPicture = place.x > 0 && place.x < float(Screens::Shared().width);
    const StagePosetion& stage = Manager().stagePosetion;
    // A mark that comes so late would go at once, that of a skill would hide the trick, and any other goes with the
    // ball.
    const bool isThrown = stage.Holder() != MissMatch.Get();
    const bool tooLate = stage.IsShooting() && (stage.IsSkill() || isThrown || !MissMatchImg->OwnActive());
    MissMatchImg->SetWorldPosition(place);
    const bool isBehindCards = MissMatchImg->Get<Element>()->Corners()[0].y < lowest;
    MissMatchImg->SetActive(!tooLate && isInPicture && !isBehindCards && IsNearBasket(*MissMatch));
    if (anim->State() != "MissMatchAnim") anim->Play("MissMatchAnim");
}

void MissMatchPlayer::Follow(float low, float high) {
    lowest = low;
    if (!object().Active()) return;
    InitActive();
    const auto corners = MissMatchImg->Get<Element>()->Corners();
    const float beats = (corners[2].x - corners[0].x) / 8;  // to each side, as its heartbeat makes it a quarter larger
    const float width = float(Screens::Shared().width), left = std::max(beats - corners[0].x, 0.f),
                right = std::max(corners[2].x + beats - width, 0.f), above = std::max(corners[2].y - high, 0.f);
    MissMatchImg->SetWorldPosition(MissMatchImg->WorldPosition() + glm::vec3(left - right, -above, 0));
}

void MissMatchPlayer::Hide() {
    object().SetActive(false);
    MissMatchImg->SetActive(false);
}

void MissMatchPlayer::Reset(Player* shooter) {
    Hide();
    MissMatch = shooter;
    anim->Rebind();
}
