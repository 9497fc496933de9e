/*
 * Plays whole possessions in coarse time steps and checks how they come out: plays from the book
 * end once and score as decided, jump balls go on without an end, and a full match leaves points
 * that add up. Play stages one play through Begin, steps it with LongFrame and returns its
 * complaints as text, while Ends counts the notices of the match. That count is set to 0 after
 * Begin, so that it holds only the play at hand.
 */
#include "engine/core/Log.h"
#include "tests/game/court_player/Gym.h"

namespace {

struct Ends : MatchView {
    Ends() { Use(); }
    void OnPosetionEnd() override { possessions++; }
    void OnGameEnd() override { matches++; }
    int possessions = 0, matches = 0;
};

struct PlayBook : Gym {
    /// As in a fast match on a slow phone, which also hangs now and then.
    void LongFrame() { Loop::Step(frame++ % 27 == 12 ? 0.3f : 0.05f); }

    /// What goes wrong; "" when all is as it should be.
    std::string Play(const Posetion& play, int dir, bool scores) {
        Begin(play, dir);
        StagePosetion& stage = match.stagePosetion;
        // A play without a shooter can't score, so the wish is cut down first; the same value then
        // rules the stage and is compared with the points below.
        stage.bSuccessPoint = scores = scores && stage.shotPlayer;
        const int before = info.me.point;
        ends.possessions = 0;
        std::string wrong;
        // A play that doesn't end is given up after 15 seconds and reported as ended 0 times.
        while (!match.IsPosetionEnded() && Clock::now < begun + 15) {
            LongFrame();
            for (const auto* men : {&stage.offense, &stage.defense})
                for (const Ref<Player>& man : *men) {
                    const glm::vec3 at = man->object().Position();
                    if (at.y < -1 || at.y > 2 || std::abs(at.x) > 27 || std::abs(at.z) > 16) wrong = " loses a man";
                }
        }
        Run(0.9f);  // until the next one would begin
        if (ends.possessions != 1) wrong += " ends " + std::to_string(ends.possessions) + " times";
        if ((info.me.point > before) != scores) wrong += scores ? " doesn't score" : " scores";
        return wrong;
    }

    Ends ends;
    // Counts on from play to play, so the one long frame in 27 falls on different moments of them.
    int frame = 0;
};

}  // namespace

TEST_F(PlayBook, EveryPlayEndsOnceAndAsItWasDecidedTowardBothBaskets) {
    const PosetionList& book = PosetionList::Get();
    std::vector<const Posetion*> plays{&book.posetionFreeThrow};
    std::vector lists{&book.list, &book.posetionSetPlay, &book.posetionPass};
    for (const auto& skill : book.skillPosetionList) lists.push_back(&skill);
    for (const auto* list : lists)
        for (const Posetion& play : *list) plays.push_back(&play);
    // An empty book would pass the loop below without a single play.
    ASSERT_GT(plays.size(), 230u);
    for (const Posetion* play : plays)
        for (int dir : {1, -1})
            for (bool scores : {true, false})
                EXPECT_EQ(Play(*play, dir, scores), "") << play->name << (scores ? ", good, " : ", missed, ") << dir;
}

TEST_F(PlayBook, AJumpBallHasNoEnd) {
    for (const Posetion& play : PosetionList::Get().posetionStart) {
        Begin(play);
        ends.possessions = 0;
        Run(8);
        EXPECT_EQ(ends.possessions, 0) << play.name;
    }
}

TEST_F(PlayBook, AMatchIsPlayedToItsEnd) {
    std::string complaints;
    Log::Listen([&](std::string_view line) { complaints += std::string(line) + '\n'; });
    GameInfo::state = GameState::Playing;
    match.MakePosetionCount();
    match.OnGameStart(0);
    // 60,000 steps of 0.05 seconds give the match 3,000 seconds to end.
    for (int i = 0; i < 60'000 && !ends.matches; i++) Loop::Step(0.05f);
    Log::Listen({});
    EXPECT_EQ(ends.matches, 1);
    EXPECT_EQ(complaints, "");
    for (const PlayInfo* side : {&info.me, &info.other}) {
        int points = 0;
        for (const Ref<Player>& man : side->GetPlayers()) points += man->instantRecord().PTS;
        EXPECT_EQ(points, side->point);
        EXPECT_GT(points, 40);
    }
}
