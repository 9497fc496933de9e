#include "game/minigames/MiniShootingManager.h"
#include "tests/play/SkillGameTest.h"

namespace {

class ContestTest : public SkillGameTest {
protected:
    static constexpr int stage = 1;
    /// Fills the bar up to the middle of the mark and lets it go, ball after ball.
    static void Play(Person& person) {
        person.Tap("Main_Lang.HOW_TO_PLAY");
        int steps = 0;
        glm::vec2 finger{0};
        for (float passed = 0; !person.Sees("gameClearObj") && passed < 90; passed += person.frame) {
            person.Wait(person.frame);
            Film(person, "contest", steps);
            const auto middle = [&](const char* part) { return person.Find(part).Get<Element>()->Middle().y; };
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
    EXPECT_EQ(person.Read("stageClearInfoText"), "Stage clear!");
    EXPECT_EQ(reports, 1);
    person.Tap("Common_Lang.NEXT");
    ExpectMap(person);
    EXPECT_EQ(Stars(), 3);
}

/// Without filling the bar at all.
TEST_F(ContestTest, WhoOnlyTapsMissesEverything) {
    Found(stage);
    Person person({folder});
    Enter(person);
    LoseRetryAndLeave(person, [&] {
        while (!person.Sees("passButton")) {
            Touches::Down(0, Camera::Screen() / 2.f);
            person.Wait(0.1f);
            Touches::Up(0);
            person.Wait(0.2f);
        }
        EXPECT_EQ(person.Read("scoreText"), "0 points");
    });
}

}  // namespace
