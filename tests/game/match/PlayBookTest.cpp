/// Plays the whole book as the court shows it.
#include "engine/core/Log.h"
#include "engine/core/Scenes.h"
#include "tests/game/court_player/Gym.h"

namespace {

struct PlayBook : Gym {
    PlayBook() {
        Scenes::Piece("stage", "Ground")->Build(nullptr);
        Log::Listen([this](std::string_view line) { log += std::string(line) + '\n'; });
    }
    ~PlayBook() override { Log::Listen({}); }

    /// What goes wrong, toward one of the baskets; nothing else may happen to the ball than what a hand or a throw
    /// does.
    std::string Watch(const Posetion& play, int dir, bool scores) {
        log.clear();
        Begin(play, dir);
        match.stagePosetion.bSuccessPoint = scores;
        const int points = info.me.point, worth = scores * match.stagePosetion.point;
        Run(0.1f);
        glm::vec3 last = BallObject().WorldPosition();
        while (!match.IsPosetionEnded()) {
            Loop::Step(STEP);
            const glm::vec3 ball = BallObject().WorldPosition();
            if (glm::distance(last, ball) > REACH)
                log += "the ball leaps to another place at " + std::to_string(Clock::now - begun) + '\n';
            last = ball;
        }
        Run(0.5f);  // what comes after the end must not count
        if (info.me.point - points != worth) log += "the score is wrong\n";
        return log;
    }

    static constexpr float STEP = 1 / 30.f, REACH = 2;
    std::string log;
};

}  // namespace

TEST_F(PlayBook, EveryPlayComesToItsEnd) {
    const PosetionList& book = PosetionList::Get();
    ASSERT_EQ(book.list.size(), 200u);
    ASSERT_EQ(book.posetionSetPlay.size(), 16u);
    std::vector<const Posetion*> plays{&book.posetionFreeThrow};
    for (const auto* list : {&book.list, &book.posetionSetPlay, &book.posetionPass})
        for (const Posetion& play : *list) plays.push_back(&play);
    for (const auto& skill : book.skillPosetionList)
        for (const Posetion& play : skill) plays.push_back(&play);
    for (const Posetion* play : plays)
        for (int dir : {1, -1})
            for (bool scores : {false, true}) {
                if (scores && play->shotPlayerNumber == PlayerNum::None) continue;
                if (const std::string wrong = Watch(*play, dir, scores); !wrong.empty())
                    ADD_FAILURE() << play->name << (dir > 0 ? ", right" : ", left") << (scores ? ", in:\n" : ":\n")
                                  << wrong;
            }
}
