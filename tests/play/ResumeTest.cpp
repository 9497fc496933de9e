/*
 * Breaks off matches outside the league by ending the Person that plays them, and starts another
 * on the same folder, as a player would who closes the game and comes back. The first test waits
 * until the save agrees with the running match, then compares score and tickets before and after.
 * The second lets the day end in between. A club must be founded before the first Person, and each
 * one must be gone before the next begins.
 */
#include "game/api/Dual.h"
#include "game/match/PosetionManager.h"
#include "game/records/Competitions.h"
#include "game/records/Dual.h"
#include "game/records/PickupGame.h"
#include "tests/play/SeasonTest.h"

namespace {

namespace Data = VX::Data;

/// Matches outside the league, which the player's device leaves in the middle.
class ResumeTest : public SeasonTest {
protected:
    // Takes the player into a match of the given type. The arena is asked for before its page
    // opens; for the others the type is set in both places first, and the front page follows.
    static void Enter(Person& person, int type) {
        GoHome(person);
        if (type == GameType::ArenaGame) {
            Person::Ask(VX::Http::Dual::GetInfo);
            Tab().MovePage(PlayPageFlow::ArenaPage);
        } else {
            Data::League.gameType = GameInfo::gameType = type;
            Tab().MovePage(PlayPageFlow::Front);
        }
        person.GoOnUntil([] { return GameInfo::IsPlaying(); }, "match");
    }
    // Holds the type and the opponent as well as the points, so that another match with the same
    // score wouldn't pass for the one he left.
    static std::string Score() {
        return Format("{0} against {1}, {2}:{3} in quarter {4}", GameInfo::gameType, Match().other.nick,
                      Match().me.point, Match().other.point, IngameInfo::quater);
    }
    static std::string Tickets() {
        Person::Ask(VX::Http::Dual::GetInfo);
        return Format("{0} for the street, {1} for the arena", Data::PickupGame.ticket.Get(), Data::Dual.ticket.Get());
    }
};

// Played and lost once for each of three types: coming back must neither change the score nor cost
// a second ticket.
TEST_F(ResumeTest, WhoIsBehindCantBeginAnew) {
    for (const int type : {GameType::Tournament, GameType::Pickup, GameType::ArenaGame}) {
        SCOPED_TRACE(type);
        // Each type begins with an empty folder, so no club or save of the one before can help it.
        std::filesystem::remove_all(folder);
        GameInfo::Property()->useTestForceTotalPosetion = false;
        FoundClub(0);
        std::string left, tickets;
        {
            Person person({folder});
            Enter(person, type);
            // The save stands one possession behind the running match. Both scores must agree too:
            // a basket since the save would be missing when he returns, and the comparison with
            // left would fail.
            const auto isSaved = [] {
                const Json save = Json::Parse(Preferences::Text("SAVE"));
                return save["QUATER"].Int() == 2 && save["CUR_POSETION"].Int() == IngameInfo::posetion - 1 &&
                       save["POINT"].Int() == Match().me.point && save["POINT_OPP"].Int() == Match().other.point;
            };
            person.WaitFor(isSaved, "save", 300);
            // Both are read while the match still runs, since the Person ends with this block.
            left = Score();
            tickets = Tickets();
        }
        Person person({folder});
        person.GoOnUntil([] { return GameInfo::IsPlaying(); }, "match that was broken off");
        EXPECT_EQ(Score(), left);
        EXPECT_EQ(Tickets(), tickets);
        person.Wait(3);
        person.Look("resumed-" + std::to_string(type));
        person.Tap("bottomButtonTeam");
        EXPECT_EQ(person.Read("bottomButtonPlay"), Format("{0} – {1}", Match().me.point, Match().other.point));
        person.Tap("bottomButtonPlay");
        EndMatch(person, false);
        person.Wait(1);
        person.Look("resumed-result-" + std::to_string(type));
        ReadBoxScore(person);
        // The defeat ends the tournament, while the other two types must leave it alone.
        EXPECT_EQ(Data::LeagueTournament.gameover, type == GameType::Tournament);
        GoHome(person);
        ExpectAgreement(person);
        EXPECT_FALSE(Data::League.prevPlay);
        EXPECT_EQ(person.Read("bottomButtonPlay"), Words("MAIN_MENU_001"));
    }
}

TEST_F(ResumeTest, ATournamentEndsWithItsDay) {
    FoundClub(0);
    {
        Person person({folder});
        Enter(person, GameType::Tournament);
    }
    GoTo(1);
    // The first start tells him that the tournament is over, the second no longer does. Both must
    // find it at stage 1 again.
    for (const bool first : {true, false}) {
        Person person({folder});
        bool told = false;
        // Looks on while he goes home, because the message may be gone by the time he arrives.
        // After the first sight told keeps it from taking more pictures.
        person.watch = [&] {
            if (!told && person.Sees("messageTxt") && person.Read("messageTxt") == Words("DAILY_TOUR_008")) {
                told = true;
                person.Look("too-late");
            }
        };
        GoHome(person);
        EXPECT_EQ(told, first);
        EXPECT_EQ(Data::LeagueTournament.stage, 1);
    }
}

}  // namespace
