#include "tests/game/court_player/Gym.h"

namespace {

/// Counts how often a possession ends.
struct Ends : MatchView {
    Ends() { Use(); }
    void OnPosetionEnd() override { count++; }
    int count = 0;
};

struct PlayBook : Gym {
    static constexpr float LONG_FRAME = 0.05f;  // as in a fast match on a slow phone

    /// What goes wrong; "" when all is as it should be.
    std::string Play(const Posetion& play, int dir, bool scores) {
        Begin(play, dir);
        StagePosetion& stage = match.stagePosetion;
        stage.bSuccessPoint = scores = scores && stage.shotPlayer;
        const int before = info.me.point;
        ends.count = 0;
        std::string wrong;
        for (float time = 0; time < 10 && (!match.IsPosetionEnded() || time < 0.1f); time += LONG_FRAME) {
            Loop::Step(LONG_FRAME);
            for (const auto* men : {&stage.offense, &stage.defense})
                for (const Ref<Player>& man : *men) {
                    const glm::vec3 at = man->object().Position();
                    if (at.y < -1 || at.y > 2 || std::abs(at.x) > 27 || std::abs(at.z) > 16) wrong = " loses a man";
                }
        }
        for (float time = 0; time < 0.9f; time += LONG_FRAME) Loop::Step(LONG_FRAME);
        if (ends.count != 1) wrong += " ends " + std::to_string(ends.count) + " times";
        if ((info.me.point > before) != scores) wrong += scores ? " doesn't score" : " scores";
        return wrong;
    }

    Ends ends;
};

}  // namespace

TEST_F(PlayBook, EveryPlayEndsOnceAndAsItWasDecidedTowardBothBaskets) {
    const PosetionList& book = PosetionList::Get();
    std::vector<const Posetion*> plays{&book.posetionFreeThrow};
    std::vector lists{&book.list, &book.posetionSetPlay, &book.posetionPass};
    for (const auto& skill : book.skillPosetionList) lists.push_back(&skill);
    for (const auto* list : lists)
        for (const Posetion& play : *list) plays.push_back(&play);
    ASSERT_GT(plays.size(), 230u);
    for (const Posetion* play : plays)
        for (int dir : {1, -1})
            for (bool scores : {true, false})
                EXPECT_EQ(Play(*play, dir, scores), "") << play->name << (scores ? ", good, " : ", missed, ") << dir;
}

TEST_F(PlayBook, AJumpBallHasNoEnd) {
    for (const Posetion& play : PosetionList::Get().posetionStart) {
        Begin(play);
        ends.count = 0;
        Run(8);
        EXPECT_EQ(ends.count, 0) << play.name;
    }
}
