// Two short guides: league missions, told in a match of league 5, and the menu of special games.

#include "engine/services/Preferences.h"
#include "game/lobby/MainUIManager.h"
#include "game/match_screens/PanelIngame.h"
#include "game/match_screens/PlayPage.h"
#include "game/onboarding/TutorialController.h"

using T = TutorialController;

// ---------------------------------------------------------------- League missions

void TutorialController::LeagueMissionButtonTuTo() {
    if (!Begin()) return;
    Log("TUTO_LeagueMission");
    for (const char* key : {"TutoLeague", "bEVENTGUIDETUTO"}) Preferences::Set(key, 1);
    leagueMission = true;
    ShowPopManager("TUTO_LEAGUE");
    SetFocus(Tab().panelIngame->LeagueBtnFocus, &T::LeagueMissionEnd);
}

void TutorialController::LeagueMissionEnd() {
    Log("TUTO_LeagueMission_End");
    Tab().OnLeagueMission();
    End();
}

void TutorialController::LeagueMissionActive(bool on) {
    if (leagueMission && !on) End();
}

// ---------------------------------------------------------------- Special games

/// The menu's entries, from above.
static Ref<Object> Entry(size_t place) { return PartOf(Ref<Object>(&Tab().object()), "rectResizeImg", place); }

void TutorialController::RenewalEventGameGuideStart() {
    if (!Begin()) return;
    Preferences::Delete("EventPageTuto");
    Preferences::Set("bEVENTGUIDETUTO", 1);
    Chat("EVENTGAME_GUIDE_02", &T::RenewalEventGameGuide01);
}

void TutorialController::RenewalEventGameGuide01() {
    Chat("EVENTGAME_GUIDE_03", &T::RenewalEventGameGuide02);
    Mark(Entry(0));
}

void TutorialController::RenewalEventGameGuide02() {
    Chat("EVENTGAME_GUIDE_04", &T::RenewalEventGameGuide03);
    Mark(Entry(1));
}

void TutorialController::RenewalEventGameGuide03() {
    Tell("EVENTGAME_GUIDE_05", &T::RenewalEventGameEnd);
    Mark(Entry(2));
}

void TutorialController::RenewalEventGameEnd() { End(); }

// ---- Steps that nothing leads to

void TutorialController::RenewalEventGameGuide04() {
    Tell("EVENTGAME_GUIDE_05", &T::RenewalEventGameEnd);
    Mark(Entry(3));
}

void TutorialController::RenewalEventGameGuide05() { Tell("EVENTGAME_GUIDE_06", &T::RenewalEventGameEnd); }

void TutorialController::EventGameGuideEnd() { End(); }
