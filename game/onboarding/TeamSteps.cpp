// The tour's second part, after the first match: the user makes a player better.

#include "game/core/Known.h"
#include "game/lobby/MainUIManager.h"
#include "game/onboarding/TutorialController.h"
#include "game/team/PageRankUp.h"
#include "game/team/PopupPlayer.h"
#include "game/team/TeamPage.h"

using T = TutorialController;

/// The last of the five starters.
PlayerCard& TutorialController::Learner() const { return *Hub().Get<TeamPage>().players.back(); }

void TutorialController::Team0() {
    Log("TUTO_2_GAME_024");
    Go(&T::Team1);
}

/// He opens the tab himself, so that he finds it again.
void TutorialController::Team1() {
    Log("TUTO_2_GAME_025_TEAM");
    Reveal(Hub().bottomButtonTeam);
    SetFocus(Hub().bottomButtonTeam, &T::Team2);
}

void TutorialController::Team2() {
    Log("TUTO_2_GAME_026");
    Known::Meet(VX::Data::RewardType::Dollar);  // even if the game was closed before he saw any dollars
    Hub().bottomButtonTeam->Set(true);
    Wait(0.2f, &T::Team8);
}

/// One tap is enough: he sees which card it is, then it opens.
void TutorialController::Team8() {
    constexpr float look = 1;
    Log("TUTO_2_GAME_032");
    Mark(Ref<Component>(&Learner()));
    LeadTo(&T::Team9);
    Wait(look, &T::Team9);
}

// ---------------------------------------------------------------- Levels

/// He holds the button until the player's bar is full. Then the new rank comes by itself.
void TutorialController::Team9() {
    Log("TUTO_2_GAME_033");
    Hub().Get<TeamPage>().OnClickCard(&Learner());
    if (Learner().player->IsNeedRankUp()) return TeamRankUpFocus();  // the bar was filled before a restart
    if (!Hub().Get<PopupPlayer>().CanLevelUp()) return Team10();     // he has spent his dollars
    ShowPopManager("TUTO_028");
    SetFocus(Hub().Get<PopupPlayer>().panelGrowth, nullptr);
    Promise(20);
    hold = true;
    Await([this] { return Learner().player->IsNeedRankUp(); }, &T::OnTeamRankUp, &T::Team9, 0.2f);
}

/// Passes the touch on to the popup's own button, which lies below this one. When several holds have brought no level,
/// because the server refuses them, the tour goes on.
void TutorialController::OnUpgradeHold() {
    constexpr int most = 5;
    popManager->object().SetActive(false);  // he is to see what grows
    focusPunchMask->SetAlpha(0);
    const int level = Learner().player->levelHidden;
    vainHolds = std::exchange(levelBefore, level) == level ? vainHolds + 1 : 0;
    vainHolds < most ? Hub().Get<PopupPlayer>().OnUpgradeHold() : Go(&T::Team10);
}

void TutorialController::OnTeamUpgrade() {
    PopupPlayer& popup = Hub().Get<PopupPlayer>();
    popup.StopUpgrade();
    if (!hold) return;
    if (Learner().player->IsNeedRankUp()) return;  // the player's new rank follows
    if (!popup.CanLevelUp()) return Go(&T::Team10);
    focusPunchMask->SetAlpha(1);
    Appear();  // he let go too soon: she says again that he is to hold it
}

// ---------------------------------------------------------------- A rank

void TutorialController::TeamRankUpFocus() {
    SetFocus(PartOf(Hub().Place<PopupPlayer>(), "btnRankUp"), &T::OnTeamRankUp);
}

void TutorialController::OnTeamRankUp() {
    if (!Learner().player->IsNeedRankUp()) return Team9();  // the server has refused the levels
    ToCome::levelUp = false;
    Hub().Get<PopupPlayer>().OnRankUp();
    AwaitSight([] { return Hub().Get<PageRankUp>().tabToContinue->Active(); }, &T::Team10, &T::Team10);
}

void TutorialController::Team10() {
    ToCome::levelUp = false;
    if (Hub().Get<PageRankUp>().IsOpen()) Hub().Get<PageRankUp>().OnClose();
    Go(&T::Team11);
}

void TutorialController::Team11() {
    Hub().Get<PopupPlayer>().ClosePopup();
    GetReward(20);
    Go(&T::TeamEnd);
}

void TutorialController::TeamEnd() {
    Log("TUTO_2_GAME_034");
    Go(&T::Draft1);
}

// ---------------------------------------------------------------- A walk through the team page that nothing begins

void TutorialController::Team3() {
    Log("TUTO_2_GAME_027");
    Tell("TUTO_022", &T::Team4);
    ShowGift("gift");
}

void TutorialController::Team4() {
    Log("TUTO_2_GAME_028");
    GetReward(10);
    ShowPopManager("TUTO_023");
    SetFocus(Hub().Get<TeamPage>().teamInfo, &T::Team5);
}

void TutorialController::Team5() {
    Log("TUTO_2_GAME_029");
    GetReward(10);
    ShowPopManager("TUTO_024");
    SetFocus(Hub().Get<TeamPage>().tacticsOffense, &T::Team6);
}

void TutorialController::Team6() {
    Log("TUTO_2_GAME_030");
    GetReward(10);
    ShowPopManager("TUTO_025");
    SetFocus(Hub().Get<TeamPage>().btnOption, &T::Team7);
}

void TutorialController::Team7() {
    Log("TUTO_2_GAME_031");
    GetReward(10);
    ShowPopManager("TUTO_026");
    SetFocus(Hub().Get<TeamPage>().btnSetPlay, &T::Team8);
}

void TutorialController::InitalPlayerTeamInfo() {
    if (!Begin()) return;
    SetFocus(Hub().Get<PopupPlayer>().btnUpgrade, &T::InitalPlayerTeamInfo2);
}

void TutorialController::InitalPlayerTeamInfo2() { End(); }
