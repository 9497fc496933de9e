// What a team needs, each told once, when its page is opened for the first time. The last three end with a gift.

#include "engine/services/Preferences.h"
#include "game/core/GameInfo.h"
#include "game/lobby/MainUIManager.h"
#include "game/onboarding/TutorialController.h"
#include "game/team/PageSetPlay.h"
#include "game/team/PageTeamOption.h"
#include "game/team/PopupCondition.h"
#include "game/team/PopupPlayer.h"
#include "game/team/PopupSetPlay.h"
#include "game/team/PopupTactics.h"
#include "game/team/PopupTacticsDetail.h"
#include "game/team/TeamPage.h"

using T = TutorialController;

// ---------------------------------------------------------------- A tired or injured player

void TutorialController::PlayerCondition1() {
    if (!Begin()) return;
    for (const char* key : {"bPLAYERCONDITIONTUTO", "bFIRSTCONDITIONPLAYER"}) Preferences::Delete(key);
    Preferences::Set("bCONDITIONTUTO", 1);
    GameInfo::bFirstCondition = false;
    Tell("TUTO_063", &T::PlayerCondition2);
}

void TutorialController::PlayerCondition2() {
    SetFocus(Ref<Component>(&Hub().teamPage->SelectMainTeamCondition()), &T::PlayerCondition3);
}

void TutorialController::PlayerCondition3() {
    Hub().teamPage->SelectMainTeamCondition().OnClick();
    SetFocus(Hub().popupPlayer->tutoInjuryFocus, &T::PlayerCondition4);
}

void TutorialController::PlayerCondition4() {
    Hub().popupPlayer->OnCondition();
    SetFocus(Hub().popupCondition->ButtonUse, &T::PlayerCondition5);
}

void TutorialController::PlayerCondition5() {
    Hub().popupCondition->OnUse();
    End();
}

// ---------------------------------------------------------------- Set plays

void TutorialController::InitSetPlayTuto() {
    if (!Begin()) return;
    for (const char* key : {"bSetPlayPopup", "bANDROIDSETPLAYTUTO"}) Preferences::Set(key, 1);
    Tell("TUTO_049", &T::SetPlay1);
}

void TutorialController::SetPlay1() {
    Tell("TUTO_050", &T::SetPlay2);
    Mark(Hub().pageSetPlay->SlotButtonPosition);
}

void TutorialController::SetPlay2() { Tell("TUTO_051", &T::SetPlay3); }

void TutorialController::SetPlay3() {
    ShowPopManager("TUTO_060");
    SetFocus(Hub().pageSetPlay->list.front(), &T::SetPlay4);
    Promise(10);
}

void TutorialController::SetPlay4() {
    Hub().pageSetPlay->list.front()->OnOpenPopup();
    SetFocus(Hub().popupSetPlay->btnUpgrade, &T::SetPlay5);
}

void TutorialController::SetPlay5() {
    Hub().popupSetPlay->OnUpgrade();
    SetFocus(PartOf(Hub().popupSetPlay, "btnX"), &T::SetPlayEnd);
}

void TutorialController::SetPlayEnd() {
    Hub().popupSetPlay->OnClose();
    Preferences::Delete("bSETPLAYTUTO");
    GetTutoReward(2);
}

// ---------------------------------------------------------------- Who gets the ball

void TutorialController::InitOptionTuto() {
    if (!Begin()) return;
    for (const char* key : {"bOptionPopup", "bANDROIDOPTIONTUTO"}) Preferences::Set(key, 1);
    Tell("TUTO_052", &T::Option1);
    Mark(Hub().pageTeamOption->panelSlots);
}

void TutorialController::Option1() {
    Tell("TUTO_053", &T::Option2);
    Mark(Hub().pageTeamOption->panelSlots);
}

void TutorialController::Option2() {
    ShowPopManager("TUTO_061");
    SetFocus(Hub().pageTeamOption->RecommandPosition, &T::Option3);
    Promise(10);
}

void TutorialController::Option3() {
    Hub().pageTeamOption->RecommandButton();
    SetFocus(Hub().pageTeamOption->SavePosition, &T::OptionEnd);
}

void TutorialController::OptionEnd() {
    Hub().pageTeamOption->OnSave();
    Preferences::Delete("bOPTIONTUTO");
    GetTutoReward(3);
}

// ---------------------------------------------------------------- Tactics

void TutorialController::InitTacticsTuto() {
    if (!Begin()) return;
    for (const char* key : {"bTacticsPopup", "bANDROIDTACTICSTUTO"}) Preferences::Set(key, 1);
    Tell("TUTO_042", &T::Tactics1);
}

void TutorialController::Tactics1() {
    Hub().popupTactics->toggleBtnArr.at(PopupTactics::offense)->Set(true);
    Tell("TUTO_043", &T::Tactics2);
    Mark(Hub().popupTactics->tacticsOffense);
}

void TutorialController::Tactics2() { Tell("TUTO_044", &T::Tactics3); }

void TutorialController::Tactics3() {
    ShowPopManager("TUTO_059");
    SetFocus(Hub().popupTactics->list.front(), &T::Tactics4);
}

void TutorialController::Tactics4() {
    Hub().popupTactics->list.front()->OnSelect();
    SetFocus(Hub().popupTacticsDetailOff->btnUpgrade, &T::Tactics5);
}

void TutorialController::Tactics5() {
    Hub().popupTacticsDetailOff->OnUpgrade();
    SetFocus(PartOf(Hub().popupTacticsDetailOff, "btnX"), &T::Tactics6);
}

void TutorialController::Tactics6() {
    Hub().popupTacticsDetailOff->ClosePopup();
    const Ref<Toggle>& defence = Hub().popupTactics->toggleBtnArr.at(PopupTactics::defense);
    defence->Set(true);
    Tell("TUTO_045", &T::Tactics7);
    Mark(defence);
}

void TutorialController::Tactics7() {
    Tell("TUTO_046", &T::Tactics8);
    Mark(Hub().popupTactics->tacticsDefense);
}

void TutorialController::Tactics8() { Tell("TUTO_047", &T::Tactics9); }

void TutorialController::Tactics9() {
    Tell("TUTO_048", &T::TacticsEnd);
    ShowGift("gift");
}

void TutorialController::TacticsEnd() {
    Preferences::Delete("bTACTICSTUTO");
    GetTutoReward(1);
}
