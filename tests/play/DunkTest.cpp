/*
 * Plays the dunk minigame through the interface and checks how a stage is won, lost, waited for
 * and interrupted. Each test founds a club at a stage, enters and taps start. The winning test
 * then runs a loop that compares the falling ball, frame by frame, with a tap height worked out
 * from the obstacles and coins around it; the others do without that loop.
 */
#include "engine/services/Preferences.h"
#include "game/minigames/DunkShotManager.h"
#include "tests/play/SkillGameTest.h"

namespace {

/// How low the ball may fall before the next tap: over what stands below, under what hangs, and through the coins.
float WhereToTap(DunkShotManager& game) {
    const glm::vec3 ball = game.ball->object().WorldPosition();
    constexpr float rise = 1.27f, room = 0.78f, usual = 3.9f;
    // With nothing near, the wish of 3.9 lies between 1.2 and 8.4 - 1.27 = 7.13 and is returned
    // unchanged.
    float lowest = 1.2f, highest = 8.4f, wish = usual, nearest = 100;
    for (const auto* thing : game.object().AllBelow<DunkShotObstacle>()) {
        const auto& box = *thing->Get<BoxCollider>();
        const glm::vec3 middle = thing->object().WorldPosition() + box.centre;
        if (middle.x < ball.x - 1.2f || middle.x > ball.x + 2.4f) continue;
        // A box with its middle at 2 and a height of 3 raises the floor to 2 + 1.5 + 0.78 = 4.28;
        // one with its middle at 4.5 or above lowers the ceiling instead.
        if (middle.y < 4.5f)
            lowest = std::max(lowest, middle.y + box.size.y / 2 + room);
        else
            highest = std::min(highest, middle.y - box.size.y / 2 - room);
    }
    for (const auto* thing : game.object().AllBelow<DunkShotGold>()) {
        const glm::vec3 coin = thing->object().WorldPosition();
        // Half the rise is taken off so that the hop is centred on the coin: for one at height 5
        // the wish is 4.365.
        if (coin.x > ball.x - 0.2f && coin.x < nearest) nearest = coin.x, wish = coin.y - rise / 2;
    }
    // std::clamp needs its bounds in order. In a narrow gap they would cross, as a floor of 4.28
    // and a ceiling of 5 leave 3.73 for the upper bound, so there the floor wins.
    return std::clamp(wish, lowest, std::max(lowest, highest - rise));
}

class DunkTest : public SkillGameTest {
protected:
    static constexpr int first = 2, hardest = 217;
    static void Play(Person& person) {
        auto* game = Find<DunkShotManager>();
        Film(person, "dunk");
        while (game->IsRunning()) {
            const auto& ball = game->ball->object();
            // Without the check of the speed, a ball already climbing from the last tap but still
            // below the mark would be tapped again.
            if (ball.WorldPosition().y < WhereToTap(*game) && game->ball->Get<Body>()->Velocity().y < 0) {
                Touches::Down(0, Camera::Screen() / 2.f);
                Touches::Up(0);
            }
            person.Wait(person.frame);
        }
    }
};

TEST_F(DunkTest, WhoStaysInTheAirWinsTheHardestStage) {
    Found(hardest);
    Person person({folder});
    Enter(person);
    Preferences::Set("InterstitialAny", 2);
    person.Tap("Main_Lang.BTN_START");
    Play(person);
    person.Tap("btnClose");  // every third stage ends with an advert
    EXPECT_EQ(reports, 1);
    person.Wait(0.5f);
    EXPECT_EQ(person.Read("stageClearInfoText"), "Stage clear!");
    person.Tap("Common_Lang.NEXT");
    ExpectMap(person);
    EXPECT_GT(Stars(), 0);
}

TEST_F(DunkTest, WhoNeverTapsLoses) {
    Found(first);
    Person person({folder});
    Enter(person);
    LoseRetryAndLeave(person, [&] { person.Tap("Main_Lang.BTN_START"); });
}

/// The result gives none either, and says why.
TEST_F(DunkTest, WhoFallsSeesHisStarsGo) {
    Found(first);
    Person person({folder});
    Enter(person);
    person.Tap("Main_Lang.BTN_START");
    auto* game = Find<DunkShotManager>();
    // Credits the amount for three stars at once, so that there is something to lose when the
    // untapped ball falls.
    game->GetCoin(game->run.aims.three);
    person.Wait(0.3f);
    EXPECT_TRUE(person.Sees("startImgs"));
    person.Look("dunk-lit");
    person.WaitFor([&] { return !game->IsRunning(); }, "fall");
    person.Wait(0.7f);
    EXPECT_FALSE(person.Sees("startImgs"));
    person.Look("dunk-fallen");
    person.Find("gameClearObj");
    EXPECT_EQ(person.Read("endDesc"), "Reach the hoop to keep your stars.");
    person.Wait(1);
    person.Look("dunk-result");
}

TEST_F(DunkTest, TheBallWaitsForThePlayer) {
    Found(first);
    Person person({folder});
    Enter(person);
    person.Tap("Main_Lang.BTN_START");
    ExpectWaits(person, *Find<DunkShotManager>());
}

/// What the club has earned meanwhile is told after the game, which wouldn't wait.
TEST_F(DunkTest, WhoWasAwayComesBackToTheBall) {
    Found(first);
    Person person({folder});
    Enter(person);
    person.Tap("Main_Lang.BTN_START");
    Preferences::Set("OfflineBegin", 1);
    Hub().ShowOfflineEarning();
    // The value set above must survive the call: had the earnings been settled during the game, it
    // would have changed.
    EXPECT_EQ(Preferences::Int("OfflineBegin"), 1);
}

}  // namespace
