/*
 * Plays the running minigame by touch, with a simple pilot that reads the places of obstacles and
 * gold from the scene. In each frame Play asks WhereToRun for a place across the lane and moves
 * the finger toward it until the run ends. The other tests use single touches to see how a run is
 * lost, whether it waits and whether a short swipe counts. Each founds a club at a stage first,
 * then enters, and the first touch starts the run.
 */
#include "game/minigames/DribbleChallengeActors.h"
#include "game/minigames/DribbleChallengeManager.h"
#include "tests/play/SkillGameTest.h"

namespace {

/// Where he has to be across the lane: free of all that comes next, and near the gold.
float WhereToRun(DribbleChallengeManager& run) {
    const glm::vec3 here = run.player->object().WorldPosition();
    std::vector<glm::vec2> obstacles, gold;
    const auto see = [&](const Component& thing, std::vector<glm::vec2>& list) {
        const glm::vec3 place = thing.object().WorldPosition();
        // Things up to 2.2 behind him still count, since he could run into their side. Across the
        // lane places are counted from 294, so that the candidates from -3 to 3 lie around 0.
        if (const float ahead = place.z - here.z; ahead > -2.2f && ahead < 60) list.push_back({place.x - 294, ahead});
    };
    for (auto* thing : run.object().AllBelow<DribbleChallengeDefender>(false)) see(*thing, obstacles);
    for (auto* thing : run.object().AllBelow<DribbleChallengeGold>(false)) see(*thing, gold);
    // Takes the nearest gold ahead. What is behind him counts as 100, farther than the 60 that he
    // sees, so it is taken only when nothing else is there; without gold he wishes to stay in his
    // line.
    const auto bar = std::ranges::min_element(gold, {}, [](glm::vec2 one) { return one.y < 0 ? 100 : one.y; });
    const float wish = bar == gold.end() ? here.x - 294 : bar->x;

    // Sweepers move on, so he keeps away from them as long as there is room.
    for (const auto& [far, room] : {std::pair(12.f, 2.f), {12.f, 1.6f}, {8.f, 1.6f}, {4.f, 1.5f}}) {
        float best = 100, to = 0;
        for (float x = -3; x <= 3; x += 0.1f) {
            const bool free = std::ranges::none_of(obstacles, [&](glm::vec2 one) {
                // Negative when the obstacle stands between him and the candidate. He at 0, it at
                // 1 and the candidate at 3 give (1 - 3) * (1 - 0) = -2, so within the next 6 he
                // doesn't cross.
                const bool between = (one.x - x) * (one.x - here.x + 294) < 0;
                return (one.y < far && std::abs(one.x - x) < room) || (one.y < 6 && between);
            });
            const float cost = std::abs(x - wish);
            if (free && cost < best) best = cost, to = x;
        }
        if (best < 100) return 294 + to;
    }
    // No place is free even by the last demand, so he holds his line.
    return here.x;
}

class RunTest : public SkillGameTest {
protected:
    static constexpr int first = 3, hardest = 218;
    static void Play(Person& person) {
        auto* run = Find<DribbleChallengeManager>();
        const glm::vec2 middle = Camera::Screen() / 2.f;
        Touches::Down(0, middle);
        person.Wait(0.1f);
        ASSERT_TRUE(run->IsRunning()) << "the first touch starts the run";
        glm::vec2 finger = middle;
        Film(person, "run");
        while (run->IsRunning()) {
            const float way = WhereToRun(*run) - run->player->object().WorldPosition().x;
            // The finger moves by at most 0.5 / 18, or a 36th of the screen's width, in a frame.
            // Its place adds up from frame to frame.
            finger.x += std::clamp(way, -0.5f, 0.5f) / 18 * Camera::Screen().x;
            Touches::Move(0, finger);
            person.Wait(person.frame);
        }
        Touches::Up(0);
    }
};

TEST_F(RunTest, WhoDodgesAndGathersGoldWinsTheHardestStage) {
    Found(hardest);
    Person person({folder});
    Enter(person);
    Play(person);
    ExpectAllStars(person);
}

TEST_F(RunTest, WhoOnlyRunsStraightOnLoses) {
    Found(first);
    Person person({folder});
    Enter(person);
    // One touch starts the run, and nobody steers after that.
    LoseRetryAndLeave(person, [&] {
        Touches::Down(0, Camera::Screen() / 2.f);
        person.Wait(0.1f);
        Touches::Up(0);
    });
}

TEST_F(RunTest, TheLaneWaitsForThePlayer) {
    Found(first);
    Person person({folder});
    Enter(person);
    Touches::Down(0, Camera::Screen() / 2.f);
    person.Wait(0.1f);
    Touches::Up(0);
    ExpectWaits(person, *Find<DribbleChallengeManager>());
}

/// On a slow device it may end in the frame in which it moves.
TEST_F(RunTest, AQuickSwipeIsNotLost) {
    Found(first);
    Person person({folder});
    Enter(person);
    const glm::vec2 middle = Camera::Screen() / 2.f;
    const Object& runner = Find<DribbleChallengeManager>()->player->object();
    const float before = runner.WorldPosition().x;
    // No time passes between down, move and up, so all three fall into one frame. The second swipe
    // must still move him by more than 0.5.
    for (const float way : {0.f, 40.f}) {  // the first touch starts the run
        Touches::Down(0, middle);
        Touches::Move(0, middle + glm::vec2(way, 0));
        Touches::Up(0);
        person.Wait(0.2f);
    }
    EXPECT_GT(runner.WorldPosition().x, before + 0.5f);
}

}  // namespace
