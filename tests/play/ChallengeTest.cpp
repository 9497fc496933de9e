/*
 * Plays the shooting challenge with swipes worked out from where the hoop and the shooter stand,
 * then checks the score, the extra round an advert brings and the way back to the lobby. Enter
 * must come before Play, which ends with the final pop-up, and Points reads its result there. The
 * pace of the clock, the ambience and the waiting pop-ups are shared with the rest of the game, so
 * they are checked during the challenge and after it.
 */
#include "engine/services/Calendar.h"
#include "game/core/PopUpController.h"
#include "game/lobby/GameSoundController.h"
#include "game/match_screens/SeasonEndTimer.h"
#include "game/minigames/ChallengeStage.h"
#include "game/minigames/MiniShootingChallenge.h"
#include "game/records/League.h"
#include "tests/play/SkillGameTest.h"

namespace {

/// The shooting challenge of the event menu.
class ChallengeTest : public SkillGameTest {
protected:
    static void Enter(Person& person) {
        EnterLobby(person);
        Tab().MovePage(PlayPageFlow::EventGameMenu);
        person.Tap("btnShootingChallenge");
        person.Find("txtShotingZone");
    }
    /// Swipes to where the board is, or always to the left.
    static void Play(Person& person, bool aims) {
        // At 60 frames a second the short waits of 0.05 below last three frames each, enough for
        // the touch to be seen as down, moved and up.
        person.frame = 1 / 60.f;
        Film(person, "challenge");
        // 0.3 is the sum of the three waits of a round, so the limit of 120 allows about 400
        // swipes.
        for (float passed = 0; !person.Sees("EndGamePopup") && passed < 120; passed += 0.3f) {
            const glm::vec3 board = person.Find("HoopTrigger").WorldPosition();
            const glm::vec3 way = board - person.Find("Shooter").WorldPosition();
            const glm::vec2 from(Camera::Screen().x / 2, Camera::Screen().y / 3);
            // World z becomes the swipe's x and world -x its y, while height is left out. A way of
            // (-3, 1, 1) gives (1, 3), normalised to about (0.32, 0.95); on a screen 960 high the
            // finger then moves 192 along it.
            const glm::vec2 swipe = aims ? glm::normalize(glm::vec2(way.z, -way.x)) : glm::vec2(-0.9f, 0.4f);
            Touches::Down(0, from);
            person.Wait(0.05f);
            Touches::Move(0, from + swipe * (Camera::Screen().y / 5));
            person.Wait(0.05f);
            Touches::Up(0);
            person.Wait(0.2f);
        }
    }
    static int Points(Person& person) { return std::stoi(person.Read("txtGetEndPoint")); }
};

TEST_F(ChallengeTest, WhoSwipesTowardTheBoardScoresAndMayGoOnForAnAdvert) {
    Person::FoundClub(folder);
    Person person({folder});
    Enter(person);
    Play(person, true);
    EXPECT_TRUE(person.Read("txtShotingZone").ends_with("5 (5/5)"));
    EXPECT_EQ(Points(person), 30) << "who aims at the middle of the board never misses";
    person.Look("challenge-over");
    person.Tap("btnRetry");
    person.Tap("Shop_Lang.AD_WATCH");
    person.WaitFor([&] { return person.Sees("txtEarned"); }, "reward", 40);
    person.Tap("btnClose");
    person.WaitFor([&] { return !person.Sees("EndGamePopup"); }, "another round");
    EXPECT_FLOAT_EQ(Clock::scale, 1.2f) << "the advert must not change its pace";
    EXPECT_TRUE(Find<GameSoundController>()->ambience.IsPlaying()) << "nor silence the people around";
    Play(person, false);
    EXPECT_EQ(Points(person), 0);
    EXPECT_FALSE(person.Sees("btnRetry"));

    VX::Data::League.timeEnd = LocalTime::Now(1);
    // The timer has to take in the new end first. It lies 1 ahead and the clock advances by 2, so
    // the day is over while the challenge still runs; the message is expected only in the lobby.
    Find<SeasonEndTimer>()->InitTimeEnd();
    Calendar::Advance(2);
    person.Wait(1);
    EXPECT_FALSE(PopUpController::IsAnyOpen()) << "the end of the day waits until he is back";
    person.PressBack();
    person.WaitFor([] { return !Find<MiniShootingChallenge>(); }, "lobby");
    EXPECT_EQ(Scenes::Active(), "UI");
    EXPECT_EQ(Clock::scale, 2);
    EXPECT_TRUE(Hub().panelTopMenu->object().Active());
    EXPECT_TRUE(person.Sees("btnShootingChallenge"));
    EXPECT_TRUE(person.Sees("messagePopup"));
    EXPECT_FALSE(Hub().bHoldCheckPopup);
}

}  // namespace
