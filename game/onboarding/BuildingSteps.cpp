// The town, after the first match that was played without Mira: two buildings, and a man who trains in the second one.

#include "engine/core/Touches.h"
#include "game/core/GameInfo.h"
#include "game/core/Known.h"
#include "game/core/ScreenParts.h"
#include "game/lobby/MainUIManager.h"
#include "game/match/IngameInfo.h"
#include "game/match_screens/GameStart.h"
#include "game/match_screens/PlayPage.h"
#include "game/onboarding/TutorialController.h"
#include "game/records/Built.h"
#include "game/team/PageTraining.h"
#include "game/team/PageTrainingPlayer.h"
#include "game/team/PopupBuilt.h"
#include "game/team/PopupTraining.h"
#include "game/team/Town.h"

using T = TutorialController;

namespace {

/// He has started his match, or looks at something other than the town and the page before a match.
bool IsElsewhere() {
    const bool playsNext = IsWatched(Tab().Get<GameStart>().object());
    return Tab().IsStarting() || GameInfo::IsPlaying() || !(playsNext || Hub().bottomButtonBuilt->IsOn());
}

int Owned() { return VX::Data::Built.CountOwnBuilding(); }
Built& Town() { return Built::Get(); }

/// When the server has refused a building, its popup is still open and hides the town.
void BackToTown() {
    if (auto* popup = Hub().IfMade<PopupBuilt>(); popup && popup->IsOpen()) popup->OnClose();
    Town().UpdateBtnBuilding();
}

/// His building of that type, or any of his if none is given.
BuiltSlot* Own(std::optional<int> type = {}) {
    for (const Ref<BuiltSlot>& slot : Town().slots)
        if (slot->info && slot->info->owned && slot->info->type == type.value_or(slot->info->type)) return slot.Get();
    return nullptr;
}

/// The button that leads into the gym. Brings the gym into view, since he looks at another place after a restart.
const Ref<BuiltUI>& GymSign() {
    const Ref<BuiltUI>& sign = Town().btnBuildAndBall;
    BuiltSlot* gym = Own(VX::Data::BuildingType::Training);
    if (gym) Town().MoveToSlot(*gym);
    sign->target = gym;
    sign->object().SetActive(true);
    return sign;
}

}  // namespace

void TutorialController::InitBuiltTuto() {
    const int stage = ToCome::town;
    if (!Known::Has(Known::Town) || ToCome::ownMatch || stage == 0 || (stage == 1 && Owned() > 0) || !Begin()) return;
    ToCome::town = 2;
    Log("TUTO_3_BUILDING_001");
    ShowPopManager("TUTO_037");
    SetFocus(Hub().bottomButtonBuilt, &T::Built1);
    LetHimChoose(Ref(&Hub().object()));
    // He may also get to the town by another way, or go elsewhere.
    Await([] { return Hub().bottomButtonBuilt->IsOn() || IsElsewhere(); }, &T::Built1, nullptr);
}

/// The tabs can be used, so that he can leave the town if he would rather play.
void TutorialController::LetHimLeaveTown() {
    LetHimChoose(Ref<Object>(Hub().bottomButtonBuilt->object().Parent()));
    Await([] { return !Hub().bottomButtonBuilt->IsOn(); }, &T::BuiltLeft, &T::BuiltLeft);
}

void TutorialController::BuiltLeft() {
    ToCome::town = 0;
    End();
}

void TutorialController::Built1() {
    if (IsElsewhere()) {  // she tries again before his next match, unless he has built something by then
        ToCome::town = 1;
        return End();
    }
    Log("TUTO_3_BUILDING_002");
    Hub().bottomButtonBuilt->Set(true);
    Wait(2.5f, &T::Built2);  // first he sees the whole town
}

/// If the game was closed during this guide, it goes on from there.
void TutorialController::Built2() {
    if (Owned() > 1) return Built7();
    if (Owned() > 0) return Built5();
    Chat("TUTO_038", &T::Built3);
}

// ---------------------------------------------------------------- The first building

void TutorialController::Built3() {
    Log("TUTO_3_BUILDING_003");
    BackToTown();
    ShowPopManager("TUTO_039");
    SetFocus(Town().btnBuild, &T::Built3_OpenPopup);
    LetHimLeaveTown();
}

void TutorialController::Built3_OpenPopup() {
    Log("TUTO_3_BUILDING_004");
    Town().btnBuild->OnOpenPopup();
    SetFocus(Hub().Get<PopupBuilt>().btnConstruct, &T::Built3_Build);
}

void TutorialController::Built3_Build() {
    Log("TUTO_3_BUILDING_005");
    Hub().Get<PopupBuilt>().Construct(false);
    Await([] { return Owned() > 0; }, &T::Built4, &T::Built3, Built::rising);
}

/// He sees his building finished before she leads him to the next plot.
void TutorialController::Built4() {
    Log("TUTO_3_BUILDING_006");
    Chat("TUTO_040", &T::Built5);
    Known::Explain(VX::Data::RewardType::Ball);
    ShowGift("ball");
}

// ---------------------------------------------------------------- The second one

void TutorialController::Built5() {
    Log("TUTO_3_BUILDING_007");
    BackToTown();
    if (BuiltSlot* first = Own(); first && Town().btnBuild->target)
        Town().MoveBetween(*first, *Town().btnBuild->target);
    ShowPopManager("TUTO_072");
    SetFocus(Town().btnBuild, &T::Built5_OpenPopup);
    LetHimLeaveTown();
}

void TutorialController::Built5_OpenPopup() {
    Log("TUTO_3_BUILDING_008");
    Town().btnBuild->OnOpenPopup();
    SetFocus(Hub().Get<PopupBuilt>().btnConstruct, &T::Built5_Build);
}

void TutorialController::Built5_Build() {
    Log("TUTO_3_BUILDING_009");
    Hub().Get<PopupBuilt>().Construct(false);
    Await([] { return Owned() > 1; }, &T::Built6, &T::Built5, Built::rising);
}

void TutorialController::Built6() {
    Log("TUTO_3_BUILDING_010");
    Chat("TUTO_041", &T::Built7);
    Mark(GymSign());  // so that she already stands where she will go on talking
    ShowGift("ball");
}

// ---------------------------------------------------------------- Training

void TutorialController::Built7() {
    Log("TUTO_3_BUILDING_011");
    ShowPopManager("TUTO_054");
    SetFocus(GymSign(), &T::Built8);
    LetHimLeaveTown();
}

void TutorialController::Built8() {
    Log("TUTO_3_BUILDING_012");
    Town().btnBuildAndBall->OnOpenPopup();
    SetFocus(Hub().Get<PopupBuilt>().btnTraining, &T::Built9);
}

void TutorialController::Built9() {
    Log("TUTO_3_BUILDING_013");
    Hub().Get<PopupBuilt>().OnTraining();
    SetFocus(PartOf(Hub().Place<PageTraining>(), "scrollView"), &T::Built11);
}

/// His tap chooses the nearest player, or the best one when he comes from the popup of Built10.
void TutorialController::Built11() {
    Log("TUTO_3_BUILDING_014");
    const auto& cards = Hub().Get<PageTraining>().cardlist;
    Ref<PlayerCard> chosen = *std::ranges::min_element(cards, {}, [](const Ref<PlayerCard>& card) {
        return glm::distance(card->Get<Element>()->Middle(), Touches::Place());
    });
    if (auto* look = Hub().IfMade<PopupTraining>(); look && look->IsOpen()) {
        look->ClosePopup();
        chosen = cards.front();
    }
    Hub().Get<PageTrainingPlayer>().Open(chosen->player);
    SetFocus(Hub().Get<PageTrainingPlayer>().btnTraining, &T::Built12);
}

void TutorialController::Built12() {
    constexpr float gettingBetter = 3.2f;
    Log("TUTO_3_BUILDING_015_END");
    Hub().Get<PageTrainingPlayer>().OnTraining();
    ToCome::town = 0;
    if (IsInterrupted()) return BuiltEnd();  // a message is open, since his balls don't suffice
    Wait(gettingBetter, &T::BuiltEnd);
}

/// He stays where he is and may go on training. The play tab now shows home, which he has hardly seen: there he finds
/// what he plays for, and what the next day brings.
void TutorialController::BuiltEnd() {
    ToCome::town = 0;
    End();
    if (!GameInfo::IsPlaying()) Tab().MovePage(PlayPageFlow::MainPage);
    Town().UpdateBtnBuilding();
}

/// Shows the player before he trains. No step leads here.
void TutorialController::Built10() {
    Hub().Get<PopupTraining>().Open(Hub().Get<PageTraining>().cardlist.front()->player);
    SetFocus(Hub().Get<PopupTraining>().btnSelected, &T::Built11);
}
