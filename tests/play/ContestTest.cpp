/*
 * Plays the three-point contest by holding and releasing a finger according to the power bar, and
 * checks the stars, the first clearing of a stage, the extra round for an advert and touches that
 * must throw nothing. Most tests found a club at the fixed stage, start a Person, call Enter and
 * then let Play or plain taps do the throwing. Play reads the screen anew in each frame and needs
 * the contest to be open already. The arena's board is shared with the match, so the contest must
 * give its picture back.
 */
#include "engine/core/Loop.h"
#include "engine/services/Preferences.h"
#include "engine/world/Surface.h"
#include "game/api/AdReward.h"
#include "game/court_player/Ball.h"
#include "game/minigames/MiniGameShooter.h"
#include "game/minigames/MiniShootingManager.h"
#include "game/records/Badge.h"
#include "game/records/PlayerList.h"
#include "tests/play/SkillGameTest.h"

namespace {

class ContestTest : public SkillGameTest {
protected:
    static constexpr int stage = 1;
    /// Fills the bar up to the middle of the mark and lets it go, ball after ball, until he has so many points.
    static void Play(Person& person, int points = 1000) {
        // The instructions are there only in some rounds, so they are tapped away if seen; Play
        // can then be called again for another round.
        if (person.Sees("Main_Lang.HOW_TO_PLAY")) person.Tap("Main_Lang.HOW_TO_PLAY");
        Film(person, "contest");
        // Zero means that no finger is down. The touch begins at the middle of the screen and
        // moves upward, so a real position is never zero.
        glm::vec2 finger{0};
        const auto& man = *Find<MiniGameShooter>();
        const auto threes = [](const auto& starter) { return starter->stat.Stat(PlayerStat::Stat_3Point); };
        const auto five = VX::Data::PlayerList.GetMainTeam();
        // Compares IDs with the highest three-point value of the main team; among equals
        // max_element gives the first.
        EXPECT_EQ(man.Get<Player>()->stat().ID, (*std::ranges::max_element(five, {}, threes))->stat.ID)
            << "the club's best shooter throws";
        glm::vec3 before = man.object().WorldPosition();
        // stoi stops at the first character that is no digit, so "12 pts" counts as 12. With the
        // default of 1000 points it is normally gameClearObj that ends the loop, and 90 keeps a
        // stuck contest from running for ever.
        for (float passed = 0;
             !person.Sees("gameClearObj") && std::stoi(person.Read("txtPoint")) < points && passed < 90;
             passed += person.frame) {
            person.Wait(person.frame);
            const glm::vec3 here = man.object().WorldPosition();
            // Compared with the frame before: without a ball in his hands he must not have moved
            // at all.
            EXPECT_TRUE(man.Get<Player>()->ball || here == before) << "he bounces the next ball on his way";
            before = here;
            const auto middle = [&](const char* part) { return person.Find(part).Get<Element>()->Middle().y; };
            // One ball goes through three states. Without the arrow the finger is put down and
            // pushed up until the arrow appears; with the arrow and a finger it rises by 1 a frame
            // until the arrow's middle reaches the mark's, and is then lifted; with the arrow but
            // no finger nothing is done until the arrow has gone.
            if (!person.Sees("shotArrow")) {  // a new ball
                if (finger == glm::vec2(0)) Touches::Down(0, finger = Camera::Screen() / 2.f);
                Touches::Move(0, finger += glm::vec2(0, 1));
            } else if (finger != glm::vec2(0)) {
                if (middle("shotArrow") < middle("BarPlusRate"))
                    Touches::Move(0, finger += glm::vec2(0, 1));
                else
                    Touches::Up(0), finger = {};
            }
        }
    }
};

TEST_F(ContestTest, WhoStopsTheBarInItsMarkWinsTheStage) {
    Found(stage);
    Person person({folder});
    Enter(person);
    Play(person);
    ExpectAllStars(person);
}

/// Later the same button opens the menu of all special games.
TEST_F(ContestTest, HomeLeadsANewcomerStraightToIt) {
    Found(stage);
    // Saved before the Person starts, so that the game finds the club as a newcomer from its first
    // screen on.
    Preferences::Set("HOME_SPECIAL_GAMES", 0);
    Preferences::Save();
    Person person({folder});
    EnterLobby(person);
    EXPECT_EQ(person.Read("txtSpecialGames"), "Three-point contest");
    person.Tap("txtSpecialGames");
    Begin(person);
    EXPECT_TRUE(Find<MiniShootingManager>());
}

TEST_F(ContestTest, AStageIsClearedForTheFirstTimeOnlyOnce) {
    Found(stage);
    Person person({folder});
    const auto& board = Surface::Of("board-name", "arena");
    // Sets the picture on the shared board and keeps it for comparison. It must be replaced in
    // both rounds and be back after the last button.
    const auto lastMatch = board->picture = WorldPicture::Load("arena/board-08");
    Enter(person);
    for (const char* next : {"Main_Lang.MINIGAME_RETRY_BUTTON", "Common_Lang.NEXT"}) {
        EXPECT_NE(board->picture, lastMatch) << "the hall belongs to no club";
        Play(person);
        person.Wait(1);
        person.Tap(next);
        person.Wait(1);
    }
    EXPECT_EQ(board->picture, lastMatch) << "his match goes on there";
    const auto badges = [] {
        std::ostringstream all;
        for (const auto& badge : VX::Data::Badge.list) all << badge->counter << " ";
        return all.str();
    };
    const std::string here = badges();
    // Fetches the badges from the server again. Had the game counted the second clearing as
    // another first one and the server not, the two texts would differ.
    Person::Ask(VX::Http::Badge::GetInfo);
    EXPECT_EQ(badges(), here);
}

/// The end that no stage of the map has.
TEST_F(ContestTest, WhoPlaysForGemsMayHaveAnotherRoundForAnAdvert) {
    Found(stage);
    Person person({folder});
    Enter(person);
    Play(person, 1);
    ASSERT_NE(person.Read("txtPoint"), "0 pts");
    // A reference into the manager, used again after the advert, so the second round has to take
    // place in the same contest.
    const auto& end = Find<MiniShootingManager>()->EndGame;
    // Opened directly, because clearing a stage doesn't lead to this end.
    end->OpenEndGamePopup();
    EXPECT_EQ(person.Read("txtEndPoint"), "1");
    person.Look("contest-gems");
    person.Tap("txtThatOK");
    person.Tap("AdBtn");
    person.Tap("Shop_Lang.AD_WATCH");
    person.WaitFor([&] { return person.Sees("txtEarned"); }, "reward", 40);
    person.Tap("btnClose");
    person.WaitFor([&] { return !person.Sees("txtEndPoint"); }, "another round");
    EXPECT_EQ(person.Read("txtPoint"), "0 pts");
    Play(person, 1);
    EXPECT_EQ(person.Read("txtPoint"), "1 pt");
    // The second end of the same game: the advert has been used, so only the way out is offered.
    end->RetriedOkpopup();
    EXPECT_FALSE(person.Sees("AdBtn"));
    person.Tap("txtThatOK");
    ExpectMap(person);
}

/// A finger that touches the glass while the ball flies isn't that ball's aim, nor any later one's.
TEST_F(ContestTest, ATouchDuringTheFlightThrowsNoBall) {
    Found(stage);
    Person person({folder});
    Enter(person);
    person.Tap("Main_Lang.HOW_TO_PLAY");
    // Held for just 0.1 and never moved, so the bar stays almost empty and a throw falls short.
    const auto tap = [&] {
        Touches::Down(0, Camera::Screen() / 2.f);
        person.Wait(0.1f);
        Touches::Up(0);
        person.Wait(0.2f);
    };
    // Counts the balls in all object trees, wherever they hang.
    const auto balls = [] {
        size_t all = 0;
        for (const Object* root : World::roots) all += root->AllBelow<Ball>().size();
        return all;
    };
    const size_t before = balls();
    tap();  // throws the first ball
    EXPECT_EQ(person.Read("missed"), "Short!");
    person.Look("contest-short");
    tap();
    // The tap before this fell into the flight of the first ball. After this wait the count must
    // be back at its old value, so no extra ball may be lying about.
    person.Wait(3.2f);
    EXPECT_EQ(balls(), before) << "it lies in his way";
    person.Wait(0.8f);
    const std::string second = person.Read("shootingText");
    person.PressBack();
    person.impatient = true;  // the second tap is no throw either
    person.Tap("Main_Lang.MINIGAME_CANCEL_BUTTON");
    person.Wait(4);
    // The same text after a further 4 shows that neither the early touch nor the second tap on the
    // button has used up a ball.
    EXPECT_EQ(person.Read("shootingText"), second);
}

/// Taps let the ball go without filling the bar.
TEST_F(ContestTest, WhoOnlyTapsMissesEverything) {
    Found(stage);
    Person person({folder});
    Enter(person);
    LoseRetryAndLeave(person, [&] {
        // Has no limit of its own: it relies on the misses to bring the passButton.
        while (!person.Sees("passButton")) {
            Touches::Down(0, Camera::Screen() / 2.f);
            person.Wait(0.1f);
            Touches::Up(0);
            person.Wait(0.2f);
        }
        EXPECT_EQ(person.Read("scoreText"), "0 pts");
    });
}

}  // namespace
