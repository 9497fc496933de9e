/*
 * Runs the town tab: makes the ground with its plots once, shows and hides it with the tab, and
 * keeps the floating buttons over it up to date. Popups and pages borrow the screen through
 * StepAside and give it back through Return, or through ReturnLater once a new building has risen;
 * the three share one timer, so that the last call wins. UpdateBtnBuilding chooses the next
 * building and moves the camera to it. While the canvas is active, LateFrame works out pins,
 * positions, totals and the alarm again in each frame.
 */
#include "game/team/Town.h"

#include "engine/core/Scenes.h"
#include "engine/core/Touches.h"
#include "game/core/GameInfo.h"
#include "game/core/GameLook.h"
#include "game/core/Known.h"
#include "game/core/kuJsonTable.h"
#include "game/core/PageBase.h"
#include "game/core/ScreenParts.h"
#include "game/core/Stored.h"
#include "game/core/Tour.h"
#include "game/lobby/MainUIManager.h"
#include "game/match/IngameInfo.h"
#include "game/records/Account.h"
#include "game/shop/Packs.h"
#include "game/team/PageTraining.h"
#include "game/team/PageTrainingPlayer.h"

namespace Data = VX::Data;

Built& Built::Get() { return Hub().Get<Built>(); }

// ---------------------------------------------------------------- Coming and going

void Built::Created() {
    town = Scenes::Build("town", "Town");
    cameraObject = town->Find("Rig");
    builtCamera = town->GetBelow<Camera>();
    for (BuiltSlot* slot : town->AllBelow<BuiltSlot>()) slots.push_back(slot);
    object().Add<TouchInput>()->subscriptionList = {&object()};
}

void Built::Shown() {
    Known::Meet(VX::Data::RewardType::Ball);  // the town makes them
    town->SetActive(true);
    Hub().UpdateHall();
    Touches::SetMulti(true);
    HoldStill();
    // A zoom begun by LeanIn would go on writing the camera's size, so it has to end before the
    // usual size is set.
    Tween::KillOf(builtCamera.Get());
    cameraObject->SetPosition({});
    builtCamera->size = usualSize;
    PageBase::CloseAll();
    PopUpController::CloseAllPopup();
    Return();
    UpdateBtnBuilding();
    // By then the user may have gone to another tab, so OfferBalls looks up the lobby again and
    // checks that the town is still chosen.
    AfterReal(0.35f, OfferBalls);
}

void Built::Hidden() {
    Touches::SetMulti(false);
    if (town) town->SetActive(false);
    if (auto* hub = Find<MainUIManager>()) hub->UpdateHall();
}

void Built::Destroyed() {
    if (town) town->Destroy();
}

static Daily<bool> bPopupBasketPack{"bPopupBasketPack", true};  // not offered today

/// Offers a pack of balls, but neither to a club that has only just begun nor to a user who is being led by a guide.
void Built::OfferBalls() {
    auto* hub = Find<MainUIManager>();
    // The day's offer is used up only when all of this holds. A visit during a guide, for
    // instance, leaves it for later.
    const bool due = hub && hub->bottomButtonBuilt->IsOn() && UserInfo::PlayCount > 2 && bPopupBasketPack &&
                     IsOffered(Pack::Ball) && !Tour::IsOn();
    if (!due) return;
    bPopupBasketPack = false;
    hub->Get<PopupPackOffer>().Open(Pack::Ball);
}

// ---------------------------------------------------------------- Who has the town

void Built::StepAside() {
    // Without this, a ReturnLater still waiting would bring the buttons back over the popup.
    returning.Kill();
    btnBuildAndBall->object().SetActive(false);
    canvas->SetActive(false);
    bTouchBlock = true;
}

// Undoes StepAside: CancelTouch lifts the block on fingers. The button of the next building stays
// as it was, so callers who need a new one call UpdateBtnBuilding afterwards.
void Built::Return() {
    returning.Kill();
    CancelTouch();
    canvas->SetActive(true);
    UpdateAlarm();
}

void Built::ReturnLater(bool bFocusNext) {
    returning.Kill();
    returning = AfterReal(rising, [self = Ref(this), bFocusNext] {
        if (!self) return;
        self->btnBuild->object().SetActive(false);  // its plot is built on
        self->Return();
        if (bFocusNext) self->UpdateBtnBuilding();
    });
}

void Built::LeanIn() {
    Camera* eye = builtCamera.Get();
    const auto zoom = [eye](float size, float seconds) {
        return Animate(
                   eye, [eye] { return eye->size; }, [eye](float to) { eye->size = to; }, size, seconds)
            .With(Ease::InOutCubic);
    };
    Tween::KillOf(eye, true);
    // The size is read here, not taken from usualSize, so the camera goes back to the user's own
    // zoom: from 16 in to 11.2 and out to 16 again.
    const float size = eye->size;
    Sequence().Then(zoom(0.7f * size, 0.5f)).Wait(0.55f).Then(zoom(size, 0.4f)).Real().Owner(eye);
}

void Built::CancelTouch() {
    btnBuildAndBall->object().SetActive(false);
    btnBuildAndBall->target = nullptr;
    bTouchBlock = bTouchBegin = false;
}

// ---------------------------------------------------------------- Buildings

BuiltSlot* Built::SlotOf(int id) const {
    const auto found = std::ranges::find(slots, id, [](const Ref<BuiltSlot>& slot) { return slot->buildingId; });
    return found == slots.end() ? nullptr : found->Get();
}

// Among the buildings not owned, the lowest build_order wins, and the first of equals: of 7, 5 and
// 5 it is the first 5. When all are owned, the button loses its target and is hidden. A building
// above the club's level is still shown, but with the lock and the level it needs.
void Built::UpdateBtnBuilding() {
    const Data::BuildingInfo* next = nullptr;
    for (const auto& info : Data::Built.building)
        if (!info->owned && (!next || info->build_order < next->build_order)) next = info.get();
    BuiltSlot* slot = next ? SlotOf(next->building) : nullptr;
    if (next && !slot) return;  // the server knows more buildings than this town has plots
    btnBuild->target = slot;
    btnBuild->object().SetActive(slot);
    if (!slot) return;
    Put(btnBuild->imgBuilding, GameLook::Building(slot->buildingId, 1));
    const bool open = Data::Account.level >= next->unlock_lv;
    SetShown(btnBuild->locked, !open);
    Put(btnBuild->txtBuild,
        open ? kuJsonTable::getLocalData("Built_Lang", "BUILT_BUILD") : Format("LV.{0}", next->unlock_lv));
    slot->ShowSite();
    MoveToSlot(*slot);
}

void Built::MoveToSlot(const BuiltSlot& slot) { MoveBetween(slot, slot); }

void Built::MoveBetween(const BuiltSlot& one, const BuiltSlot& other) {
    // Halfway between the two plots: x of 4 and 10 gives 7. For one plot passed twice, this is its
    // own place.
    const glm::vec3 place = (one.object().Position() + other.object().Position()) * 0.5f;
    HoldStill();
    PlayReal(MoveTo(cameraObject.Get(), {place.x, 0, place.z}, 0.3f));
}

void Built::OpenSlotPopup(int id) {
    BuiltSlot* slot = SlotOf(id);
    if (!slot || !slot->info || (slot->info->type == Data::BuildingType::Minigame && !slot->info->owned)) return;
    btnBuildAndBall->target = slot;
    btnBuildAndBall->OnOpenPopup();
}

void Built::OpenTraining(int gym, const std::shared_ptr<Data::Player>& player) {
    Hub().bottomButtonBuilt->Set(true);  // first, since this makes the town with its plots
    BuiltSlot* slot = SlotOf(gym);
    if (!slot) return;
    // Opening the town closes all pages and centres the camera, so the steps from here on must
    // follow it. The slot is chosen before the pages open, since trainings read it.
    StepAside();
    MoveToSlot(*slot);
    selectedSlot = slot;
    Hub().Get<PageTraining>().Open();
    Hub().Get<PageTrainingPlayer>().Open(player);
}

// ---------------------------------------------------------------- What floats above

void Built::UpdateAlarm() {
    int waiting = 0;
    // Counts buildings, not balls: with 3, 0 and 8 balls waiting, this gives 2.
    for (const Ref<BuiltSlot>& slot : slots) waiting += slot && slot->Balls() > 0;  // the town may go before the lobby
    btnGetAll->SetInteractable(waiting > 0);
    MainUIManager::ShowDot(alarmGetAll, waiting);
    Hub().UpdateTownAlarm();
}

void Built::LateFrame() {
    if (!canvas->OwnActive()) return;
    // Comes before the loop, which places only pins that are active. KeepBuildInView follows the
    // loop, so that its correction isn't overwritten.
    ShowBalls();
    for (const auto* buttons : {&btnBallGenList, &builtUIList})
        for (const Ref<BuiltUI>& button : *buttons)
            if (button->object().OwnActive()) button->UpdatePosition(*builtCamera);
    KeepBuildInView();
    ShowTotals();
    UpdateAlarm();
}

/// When the next building's plot is out of view, its button stays at the edge of the screen.
void Built::KeepBuildInView() {
    constexpr float above = 1.55f;  // heights of the button from its plot to its upper edge
    Object& button = btnBuild->object();
    // The button's position is its plot, and it reaches up from there. So the upper limit lies
    // 1.55 button heights below the head row, while half a width is kept free at either side. If
    // the room is too small for both limits, the lower one wins.
    const glm::vec2 size = btnBuild->Get<Element>()->Size() * glm::vec2(button.WorldScale()),
                    low = foot->Corners()[3] + glm::vec2(size.x / 2, 0),
                    high = head->Corners()[1] - glm::vec2(size.x / 2, above * size.y), place = button.WorldPosition(),
                    kept = glm::max(low, glm::min(place, high));
    button.SetWorldPosition({kept, 0});
    // Comparing floats exactly works here, since min and max hand back one of their inputs
    // unchanged.
    SetShown(btnBuild->tail, kept == place);
}

/// Shows a pin over each building that has balls to collect. The tapped building has them on its own button instead.
void Built::ShowBalls() {
    const Ref<BuiltSlot> tapped = btnBuildAndBall->object().OwnActive() ? btnBuildAndBall->target : nullptr;
    for (const Ref<BuiltSlot>& slot : slots) {
        const bool shown = slot->Balls() > 0 && slot != tapped;
        // A pin is made when its building first has balls, and from then on is only switched on
        // and off.
        if (shown && !slot->builtUI) {
            btnBallGenList.front()->object().Copy();  // which joins the list
            slot->builtUI = btnBallGenList.back();
            slot->builtUI->target = slot;
            slot->builtUI->object().SetSiblingIndex(0);
        }
        if (slot->builtUI) slot->builtUI->object().SetActive(shown);
    }
}

void Built::ShowTotals() {
    const auto& records = Data::Built;
    const auto training = records.GetTrainInfo(1);
    // The price of training 1 is the measure: at a price of 50, the box shows with 49 balls and
    // goes at 50. Without that training it stays hidden.
    SetShown(BasketBannerBox, training && Data::Account.ball < uint64_t(training->price));
    // The text is set only when the number changes. Since staminaShown starts at -1, a first value
    // of 0 is written too.
    if (std::exchange(staminaShown, records.staminaBuff) != records.staminaBuff)
        txtAllStamina->Set(Format("+{0}", records.staminaBuff));
    if (std::exchange(dollarShown, records.BuiltDollar) != records.BuiltDollar)
        txtAllDollar->Set("+" + GameInfo::NumberToUnitString(uint64_t(records.BuiltDollar), 2));
}

void Built::OnInfo() {
    Hub().OpenPopupTip2(kuJsonTable::getLocalData("Built_Lang", "BUILDING"),
                        kuJsonTable::getLocalData("Tuto_Lang", "TIP_POP_013"));
}

void Built::OnBasketBox() { GoToShopFor(Pack::Ball); }
