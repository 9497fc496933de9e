// The buttons that float above the plots of the town.

#include "game/api/Built.h"
#include "game/lobby/MainUIManager.h"
#include "game/records/Missions.h"
#include "game/team/PopupBuilt.h"
#include "game/team/Town.h"

void BuiltUI::Shown() {
    // Balls() isn't expected to be -1, so the first UpdatePosition after this calls UpdateGenBall,
    // even if the new slot holds as many balls as the last one.
    ballGen = -1;
    risen = 0;
    if (target && target->info) Put(txtName, target->info->Name());
    PlayReal(Animate(
                 this, [this] { return risen; }, [this](float to) { risen = to; }, 1.f, 0.3f)
                 .With(Ease::Lively));
}

/// The buttons float over the roof. They get smaller when the camera zooms out, or neighbours would cover each other.
void BuiltUI::UpdatePosition(const Camera& eye) {
    if (!target) return;
    object().SetWorldPosition({glm::vec2(eye.ToScreen(target->Roof())), 0});
    // The buttons start at scale 0, because risen does. When eye.size is twice usualSize, the
    // ratio 0.5 is raised to 0.55.
    object().SetScale(risen * std::clamp(Built::usualSize / eye.size, 0.55f, 1.15f));
    if (target->Balls() != ballGen) UpdateGenBall();
}

void BuiltUI::UpdateGenBall() {
    // Stored before the check for the button. Otherwise a BuiltUI without one would come back here
    // at each position update.
    ballGen = target->Balls();
    if (!btnGetBall) return;
    SetShown(btnGetBall, ballGen > 0);
    txtBallGen->Set(std::to_string(ballGen));
    SetShown(ballGenMaxMark, target->info->IsMaxBall());
}

void BuiltUI::OnGetBall() {
    if (!target || target->Balls() == 0) return;
    // The slot is captured because another tap can change target before the answer comes. The
    // balls must be taken from the slot that was asked for.
    VX::Http::Built::GetCoin(target->buildingId, Bind(this, [slot = target](int errorCode) {
                                 if (errorCode > 0) return;
                                 Built::Get().CancelTouch();
                                 Built::Get().TakeBalls(*slot);
                                 VX::Data::Count(deeds::balls);
                             }));
}

void BuiltUI::OnOpenPopup() {
    if (!target || !target->info) return;
    const auto open = [slot = target] {
        Built::Get().StepAside();
        Built::Get().MoveToSlot(*slot);
        Hub().Get<PopupBuilt>().Open(slot->buildingId, slot.Get());
    };
    // Other buildings open at once. A minigame opens only after its info has arrived without an
    // error.
    if (target->info->type != VX::Data::BuildingType::Minigame) return open();
    VX::Http::Built::GetMinigameInfo(Bind(this, [open](int errorCode) {
        if (errorCode <= 0) open();
    }));
}
