/*
 * Checks parts of the play tab by changing the client's records and looking at what the screen
 * makes of them. Both tests found a club, start the game and go home before they touch anything.
 * The first sets values that decide which missions are offered; the second places a bet and clears
 * the local copy to see what the server has kept.
 */
#include "game/match_screens/PlayPage.h"
#include "game/records/Games.h"
#include "game/records/League.h"
#include "game/records/Missions.h"
#include "tests/play/PlayTest.h"

namespace {

namespace Data = VX::Data;

class PlayTabTest : public PlayTest {};

TEST_F(PlayTabTest, WaysToMissionsFollowWhatTheClubHas) {
    Person::FoundClub(folder);
    Person person({folder});
    GoHome(person);

    // The hidden case comes first, so the second round also shows that the entry can come back.
    for (const bool isDone : {true, false}) {
        Data::GuideMission.isDone = isDone;
        Tab().UpdateGuideMission();
        EXPECT_EQ(person.Sees("guideMission"), !isDone);
    }

    for (const int league : {6, 5}) {  // the lowest one has no missions of its own
        Data::League.league = league;
        Tab().OnLeagueMission();
        person.Wait(1);
        EXPECT_EQ(person.Sees("popupLeagueMission"), league != 6);
        // The same closing step serves both rounds, whether or not the league's missions were
        // offered.
        Close(person, "popupDailyMission");
    }
}

TEST_F(PlayTabTest, TheBetOnNationsIsLockedIn) {
    Person::FoundClub(folder);
    Person person({folder});
    GoHome(person);
    Tab().MovePage(PlayPageFlow::EventGameMenu);
    person.Tap("Main_Lang.OLYMPIC_POPUP_006");
    person.Wait(1);
    person.Tap("txtNationName", 4);
    EXPECT_FALSE(person.Find("BtnOk").Get<Button>()->Interactable()) << "the women's cup is open";
    person.Tap("toggleBtnArr", 1);
    person.Tap("txtNationName", 1);
    // Three presses in a row: accept the picks, answer the question, and close the note that they
    // are locked.
    for (const char* button : {"BtnOk", "Common_Lang.YES", "Main_Lang.BTN_CONFIRM"}) {
        person.Tap(button);
        person.Wait(1);
    }
    EXPECT_FALSE(PopUpController::IsAnyOpen());

    auto& event = Data::EventInfo.olympic24Info;
    event = {};
    person.Tap("Main_Lang.OLYMPIC_POPUP_006");
    person.Wait(1);
    // Things on the screen count from 0 and nations from 1, so picks 4 and 1 come back as 5 and 2.
    EXPECT_EQ(std::pair(event.man, event.woman), std::pair(5, 2)) << "as the server knows it";
    EXPECT_FALSE(person.Find("BtnOk").Get<Button>()->Interactable());
}

}  // namespace
