// What a team needs, each told once, when its page is opened for the first time. The last three end with a gift.

#include "game/lobby/MainUIManager.h"
#include "game/onboarding/TutorialController.h"
#include "game/records/Tactics.h"
#include "game/team/PageSetPlay.h"
#include "game/team/PageTeamOption.h"
#include "game/team/PopupCondition.h"
#include "game/team/PopupPlayer.h"
#include "game/team/PopupSetPlay.h"
#include "game/team/PopupTactics.h"
#include "game/team/PopupTacticsDetail.h"
#include "game/team/TeamPage.h"

using T = TutorialController;

/// He closes a popup himself, when he has seen what a level changes.
static Ref<Object> Cross(const PopUpController& popup) { return PartOf(Ref(&popup.object()), "btnX"); }

// ---------------------------------------------------------------- A tired or injured player

void TutorialController::PlayerCondition1() {
    if (!ToCome::care || !Begin()) return;
    ToCome::care = false;
    Tell("TUTO_063", &T::PlayerCondition2);
}

void TutorialController::PlayerCondition2() {
    SetFocus(Ref<Component>(&Hub().Get<TeamPage>().SelectMainTeamCondition()), &T::PlayerCondition3);
}

void TutorialController::PlayerCondition3() {
    Hub().Get<TeamPage>().OnClickCard(&Hub().Get<TeamPage>().SelectMainTeamCondition());
    SetFocus(Hub().Get<PopupPlayer>().tutoInjuryFocus, &T::PlayerCondition4);
}

void TutorialController::PlayerCondition4() {
    Hub().Get<PopupPlayer>().OnCondition();
    SetFocus(Hub().Get<PopupCondition>().ButtonUse, &T::PlayerCondition5);
}

void TutorialController::PlayerCondition5() {
    Hub().Get<PopupCondition>().OnUse();
    End();
}

// ---------------------------------------------------------------- Set plays

void TutorialController::InitSetPlayTuto() {
    if (!ToCome::setPlays || !Begin()) return;
    Chat("TUTO_049", &T::SetPlay1);
}

void TutorialController::SetPlay1() {
    Chat("TUTO_050", &T::SetPlay2);
    Mark(Hub().Get<PageSetPlay>().SlotButtonPosition);
}

void TutorialController::SetPlay2() { Chat("TUTO_051", &T::SetPlay3); }

void TutorialController::SetPlay3() {
    ShowPopManager("TUTO_060");
    SetFocus(Hub().Get<PageSetPlay>().list.front(), &T::SetPlay4);
    Promise(10);
}

/// He buys a second level to see what coins do. How he spends the others is his choice.
void TutorialController::SetPlay4() {
    Hub().Get<PageSetPlay>().list.front()->OnOpenPopup();
    PopupSetPlay& popup = Hub().Get<PopupSetPlay>();
    const bool knows = VX::Data::SetPlay.list.front()->level > 1;
    if (knows || !popup.IsAffordable()) return SetFocus(Cross(popup), &T::SetPlayEnd);
    SetFocus(popup.btnUpgrade, &T::SetPlay5);
}

void TutorialController::SetPlay5() {
    Hub().Get<PopupSetPlay>().OnUpgrade();
    SetFocus(Cross(Hub().Get<PopupSetPlay>()), &T::SetPlayEnd);
}

void TutorialController::SetPlayEnd() {
    Hub().Get<PopupSetPlay>().OnClose();
    ToCome::setPlays = false;
    GetTutoReward(2);
}

// ---------------------------------------------------------------- Who gets the ball

void TutorialController::InitOptionTuto() {
    if (!ToCome::playOrder || !Begin()) return;
    Chat("TUTO_052", &T::Option1);
    Mark(Hub().Get<PageTeamOption>().panelSlots);
}

void TutorialController::Option1() {
    Chat("TUTO_053", &T::Option2);
    Mark(Hub().Get<PageTeamOption>().panelSlots);
}

void TutorialController::Option2() {
    ShowPopManager("TUTO_061");
    SetFocus(Hub().Get<PageTeamOption>().RecommandPosition, &T::Option3);
    Promise(10);
}

void TutorialController::Option3() {
    Hub().Get<PageTeamOption>().RecommandButton();
    SetFocus(Hub().Get<PageTeamOption>().SavePosition, &T::OptionEnd);
}

void TutorialController::OptionEnd() {
    Hub().Get<PageTeamOption>().OnSave();
    ToCome::playOrder = false;
    GetTutoReward(3);
}

// ---------------------------------------------------------------- Tactics

static PopupTacticsDetail& Attack() { return Hub().Get<PopupTacticsDetail>("popupTacticsDetailOff"); }

void TutorialController::InitTacticsTuto() {
    if (!ToCome::tactics || !Begin()) return;
    Chat("TUTO_042", &T::Tactics1);
}

void TutorialController::Tactics1() {
    Hub().Get<PopupTactics>().toggleBtnArr.at(PopupTactics::offense)->Set(true);
    Chat("TUTO_043", &T::Tactics2);
    Mark(Hub().Get<PopupTactics>().tacticsOffense);
}

void TutorialController::Tactics2() { Chat("TUTO_044", &T::Tactics3); }

void TutorialController::Tactics3() {
    PartOf(Hub().Place<PopupTactics>(), "scrollView")->Get<Scroll>()->SetPosition(1);  // the chosen one may be the last
    ShowPopManager("TUTO_059");
    SetFocus(Hub().Get<PopupTactics>().list.front(), &T::Tactics4);
}

void TutorialController::Tactics4() {
    Hub().Get<PopupTactics>().list.front()->OnSelect();
    const auto first = TacticsOffense::Get(1);
    if (first->level > 1 || !first->needUpgrade()) return SetFocus(Cross(Attack()), &T::Tactics6);
    SetFocus(Attack().btnUpgrade, &T::Tactics5);
}

void TutorialController::Tactics5() {
    Attack().OnUpgrade();
    SetFocus(Cross(Attack()), &T::Tactics6);
}

void TutorialController::Tactics6() {
    Attack().ClosePopup();
    const Ref<Toggle>& defence = Hub().Get<PopupTactics>().toggleBtnArr.at(PopupTactics::defense);
    defence->Set(true);
    Chat("TUTO_045", &T::Tactics7);
    Mark(defence);
}

void TutorialController::Tactics7() {
    Chat("TUTO_046", &T::Tactics8);
    Mark(Hub().Get<PopupTactics>().tacticsDefense);
}

void TutorialController::Tactics8() { Chat("TUTO_047", &T::Tactics9); }

void TutorialController::Tactics9() {
    Tell("TUTO_048", &T::TacticsEnd);
    ShowGift("gift");
}

void TutorialController::TacticsEnd() {
    ToCome::tactics = false;
    GetTutoReward(1);
}
