// Two short guides: league missions, told in a match of league 5, and the menu of special games.

#include "game/lobby/MainUIManager.h"
#include "game/match_screens/PanelIngame.h"
#include "game/match_screens/PlayPage.h"
#include "game/onboarding/TutorialController.h"
#include "game/records/League.h"
#include "game/records/Missions.h"

using T = TutorialController;

// ---------------------------------------------------------------- League missions

static Stored<bool> missionsTold{"TutoLeague"};

/// Begins in a match of league 5, the first one that has missions.
void TutorialController::InitLeagueMission() {
    constexpr int league = 5;
    const auto taken = [](const auto& mission) { return mission->acquired; };
    if (missionsTold || VX::Data::League.league != league) return;
    if (std::ranges::any_of(VX::Data::LeagueMission.list, taken)) return;
    AfterReal(0.5f, [self = Ref(this), button = Tab().Get<PanelIngame>().LeagueBtnFocus] {
        const bool seen = button && button->Active() && !Hub().PlaysUnseen();
        if (self && seen) self->LeagueMissionButtonTuTo();  // else in the next match
    });
}

void TutorialController::LeagueMissionButtonTuTo() {
    if (!Begin()) return;
    Log("TUTO_LeagueMission");
    missionsTold = true;
    inMatch = true;
    ShowPopManager("TUTO_LEAGUE");
    SetFocus(Tab().Get<PanelIngame>().LeagueBtnFocus, &T::LeagueMissionEnd);
    LetHimCall();
}

void TutorialController::LeagueMissionEnd() {
    Log("TUTO_LeagueMission_End");
    Tab().OnLeagueMission();
    End();
}

// ---------------------------------------------------------------- Special games

/// An entry of the menu, counted from the top.
static Ref<Object> Entry(size_t place) { return PartOf(Ref<Object>(&Tab().object()), "rectResizeImg", place); }

void TutorialController::RenewalEventGameGuideStart() {
    if (!ToCome::specialGames || !Begin()) return;
    ToCome::specialGames = false;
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
