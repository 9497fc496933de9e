#include "game/match_screens/CourtLabels.h"

#include "engine/canvas/Motions.h"
#include "engine/canvas/Screens.h"
#include "engine/core/Loop.h"
#include "engine/world/Camera.h"
#include "game/core/Chance.h"
#include "game/core/PopUpController.h"
#include "game/court_player/Player.h"
#include "game/match/Character_Base.h"
#include "game/match/IngameInfo.h"
#include "game/match/PosetionManager.h"
#include "game/match_screens/MatchTexts.h"

namespace {

/// Over that place of his body, but below the score; hidden when there is none.
void Hang(Object& mark, const Ref<Player>& player, Ref<Object> Character_Base::*anchor, const Element* below) {
    const Camera* camera = Camera::Main();
    const bool shown = below && !PopUpController::curOpenPopup && camera && player && player->object().Active() &&
                       player->character && player->character.Get()->*anchor;
    mark.SetActive(shown);
    if (!shown) return;
    glm::vec2 place = camera->ToScreen((player->character.Get()->*anchor)->WorldPosition());
    const float width = float(Screens::Shared().width), half = mark.Get<Element>()->Size().x * mark.WorldScale().x / 2;
    const float highest = below->Middle().y - below->Size().y * below->object().WorldScale().y;
    mark.SetActive(place.x > 0 && place.x < width);  // nobody points at who can't be seen
    place.x = std::clamp(place.x, half, std::max(width - half, half));
    place.y = std::min(place.y, highest - mark.Get<Element>()->Size().y * mark.WorldScale().y);
    mark.SetWorldPosition({place, 0});
}

}  // namespace

// ---------------------------------------------------------------- Names

void CourtLabel::Follow(Player* player) {
    who = player;
    Put(txtName, player ? MatchTexts::ShortName(player->stat().NAME()) : "");
}

void CourtLabel::Place(const Element* below) { Hang(object(), who, &Character_Base::NamePosition, below); }

void ShotPlayerName::Follow(Player* player) {
    CourtLabel::Follow(player);
    if (player && txtName) txtName->SetColour(player->IsUser() ? Colour() : Colour(1, 0.6f, 0.859f));
}

// ---------------------------------------------------------------- Talk

bool PlayerDialogueBox::IsDue(int quater, int posetion, bool me) {
    constexpr int round = 8;
    if (posetion <= round || quater > 4) return false;
    const int first = (quater % 2 == 1) == me ? 0 : 1;
    return (posetion - 1) % round == first;
}

void PlayerDialogueBox::Speak(bool me, const std::vector<Ref<Player>>& attackers) {
    const PosetionManager& manager = *Find<PosetionManager>();
    if (attackers.empty() || manager.bClutchTime || (me && manager.curPosetion && manager.curPosetion->isSetPlay))
        return;
    if (!IsDue(IngameInfo::quater, IngameInfo::posetion, me)) return Hush();
    if (silence.Running()) return;
    constexpr int lines = 39;
    selectedPlayer = RandomPick(attackers);
    txtDialogue->Set(kuJsonTable::getLocalData("Skill_Lang", Format("TALK_{0:D3}", kuUtil::Random(1, lines))));
    silence = AfterReal(3, [self = Ref(this)] {
        if (self) self->Hush();
    });
}

void PlayerDialogueBox::Hush() { selectedPlayer = nullptr; }

void PlayerDialogueBox::Place(const Element* below) {
    Hang(object(), selectedPlayer, &Character_Base::DialoguePosition, below);
}

// ---------------------------------------------------------------- Clutch time

void PanelClutchTime::WaitForPosetionsEnd() {
    progressBar->SetPart(0);
    moving = Play(FillTo(progressBar.Get(), 0.1f, 5));
}

void PanelClutchTime::UpdateProgress(float part) { progressBar->SetPart(part); }
