#include "game/match_screens/PlayPage.h"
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
        Close(person, "popupDailyMission");
    }
}

}  // namespace
