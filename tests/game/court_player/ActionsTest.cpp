/*
 * Writes short plays with Practice, starts them with Begin and checks what the men and the ball do
 * as simulated time goes by. A play is changed through teamLeft and teamRight before Begin; after
 * that Run, Until or Loop::Step move the clock on, and the tests read scripts, animators, bones
 * and the ball. Times count from `begun`, and a script sets in 0.1 seconds later, so an expected
 * moment is 0.1 plus the durations before it. A man has a place, object(), and a body,
 * character->object(), which may trail behind it or stand aside.
 */
#include "tests/game/court_player/Gym.h"

using enum PlayerActionTypes;

namespace {

struct Actions : Gym {
    static constexpr float scriptStart = 0.1f;  // of each script
    const ActionTarget place{{15, 0, 3}, 0};
};

}  // namespace

TEST_F(Actions, BeginWhenThoseBeforeHavePassed) {
    const Posetion play =
        Practice({{stand, 0.5f, {}}, {jogging_01, 1, place}, {walk_side_l, 0.7f, {}}, {Posetion_End, 1, {}}});
    Begin(play);
    Player& man = Man(1);
    // prevAction names the action that began last, so these moments are starts: 0.1 + 0.5 = 0.6
    // for the jog, one second more for the walk, and another 0.7 until the end.
    EXPECT_NEAR(Until([&] { return man.script.prevAction == jogging_01; }), 0.6, 0.03);
    EXPECT_NEAR(Until([&] { return man.script.prevAction == walk_side_l; }), 1.6, 0.03);
    EXPECT_LT(glm::distance(man.object().Position(), place.place), 0.2f);
    EXPECT_NEAR(UntilEnd(), 2.3, 0.03);
    EXPECT_EQ(man.script.prevAction, walk_side_l) << "the end leaves no trace";
}

TEST_F(Actions, ChangeSidesTowardTheLeftBasket) {
    // Not a plain swap of left and right: spin_rayup and spin_rayup_l are both played as
    // spin_rayup_l on this side, while walk_side_l turns into walk_side_r.
    const std::pair<PlayerActionTypes, PlayerActionTypes> sides[] = {{spin_rayup, spin_rayup_l},
                                                                     {spin_rayup_l, spin_rayup_l},
                                                                     {walk_side_l, walk_side_r},
                                                                     {crossover_r, crossover_l}};
    for (auto [written, played] : sides) {
        const Posetion play = Practice({{written, 0.5f, {}}});
        Begin(play, -1);
        Run(0.3f);
        EXPECT_EQ(Man(1).script.prevAction, played) << NameOf(written);
        EXPECT_EQ(Man(1).script.curAction->action, written);
        EXPECT_EQ(Man(1).animator->State(), NameOf(played));
    }
}

/// Where each action leads a man who looks at the basket, and how the ball gets on meanwhile.
TEST_F(Actions, MoveThePlayerAsFarAsTheyShould) {
    const struct {
        PlayerActionTypes action;
        float duration;
        float ahead, left;  // the attacked basket lies ahead
    } rows[] = {
        {pivot, 0.5f, 1, 0},
        {pivot_back, 0.5f, -1, 0},
        {position_01, 1.767f, -0.1f, 0},
        {position_01, 3.6f, -0.2f, 0},
        {walk_side_l, 0.6f, 0, 1},
        {walk_side_r, 0.6f, 0, -1},
        {walk_back, 0.6f, -1, 0},
        {hit_01, 0.8f, -1, 0},
        {spinmove_l, 0.6f, 2, 2},
        {spinmove_r, 0.6f, 2, -2},
        {euro_l, 0.6f, 2.236f, 2.683f},
        {euro_r, 0.6f, 2.236f, -2.683f},
        {crossover_r, 1, 1.565f, -1.342f},
        {dribble_stepback, 0.93f, 0.4f, 0},
        {down_back, 1, -1, 0},
        {down_forwardfar, 1.2f, 1, 0},
        {down_side_l, 1, 0, 2},
        {onehand_jump, 1.2f, 0, 0},
    };
    for (const auto& row : rows)
        for (int dir : {1, -1}) {
            // The 0.2 seconds of lookhoop turn him to the basket before the measured action, and
            // the stand after it keeps the play going while the result is read.
            const Posetion play = Practice({{lookhoop, 0.2f, {}}, {row.action, row.duration, {}}, {stand, 1, {}}});
            Begin(play, dir);
            const glm::vec3 from = Man(1).object().Position();
            Run(scriptStart + 0.2f + row.duration + 0.2f);
            const glm::vec3 way = Man(1).object().Position() - from;
            EXPECT_NEAR(way.x * float(dir), row.ahead, 0.03f) << NameOf(row.action) << dir;
            // z needs no sign, unlike x. With dir -1 walk_side_l is played as walk_side_r, and the
            // right of a man who looks along negative x is the same side of the court as the left
            // of one who looks along positive x.
            EXPECT_NEAR(way.z, row.left, 0.03f) << NameOf(row.action) << dir;
            EXPECT_NEAR(way.y, 0, 0.001f) << NameOf(row.action);
        }
}

TEST_F(Actions, ThrowAndCatchTheBallAtTheirMoments) {
    const struct {
        PlayerActionTypes action;
        float duration, leaves;  // the hand, after the action's start; nobody has the ball from then on
    } rows[] = {
        {jumper, 2, 0.96f},
        {fadeaway_l, 3, 2.1f},
        {stepback, 2, 0.96f},
        {paintzone, 2, 0.46f},
        {hook, 1, 0.5f},
        {layup, 1, 0.5f},
        {layup_reverse, 2, 0.91f},
        {layup_double, 2, 1},
        {floater, 2, 0.73f},
        {free_throw, 2.5f, 1.7f},
        {contact_shoot, 3, 1.68f},
        {midrange_higher, 2, 0.9f},
        {layup_scoop, 3, 1.5f},
        {up_under, 3, 1.7f},
        {spin_rayup, 2, 1.05f},
        {dropball, 1, 0},
        {pass_twohands, 0.5f, 0.1f},
        {pass_twohands_up, 0.6f, 0.4f},
        {pass_onehands_up, 1, 0.3f},
        {pass_onehands_behind, 1, 0.2f},
        {pass_onehands_jump, 1, 0.36f},
        {pass_twohands_bound, 1, 0.2f},
        {pass_twohands_roll, 1, 0.2f},
        {pass_onehands_miss, 1, 0.2f},
        {pass_layup_pass, 1, 0.5f},
        {dunk_twohands, 2, 0.75f},
        {dunk_double, 3, 1.3f},
        {dunk_windmil, 2, 1.2f},
        {sky_dunk, 2, 1.08f},
    };
    for (const auto& row : rows) {
        const Posetion play = Practice({{row.action, row.duration, ActionTarget{{18, 0, 0}, 2}}});
        Begin(play);
        // Without the ball in his hands at first, the wait below would end at once and say nothing
        // about the throw.
        EXPECT_EQ(Holder(), &Man(1));
        EXPECT_NEAR(Until([&] { return !Holder(); }), scriptStart + row.leaves, 0.04) << NameOf(row.action);
    }
}

TEST_F(Actions, PassesArriveWhereTheyAreCaught) {
    const struct {
        PlayerActionTypes pass, get;
        float leaves, caught;  // after the start of each
        float height;
    } rows[] = {{pass_twohands, get_twohands, 0.2f, 0.2f, 2.2f},
                {pass_onehands_up, get_twohands, 0.3f, 0.2f, 4.8f},
                {pass_onehands_jump, get_twohands_jump, 0.36f, 0.66f, 2.2f}};
    for (const auto& row : rows) {
        Posetion play = Practice({{row.pass, 0.8f, ActionTarget{{5, 0, 6}, 2}}, {stand, 5, {}}});
        // The ball is in the air for as long as the pass action lasts, 0.8 seconds, counted from
        // when it leaves the hand: 0.2 + 0.8 = 1.0 in the first row.
        const float flown = row.leaves + 0.8f;
        // He reaches out so that his hands close 0.1 seconds after the ball has come: with flown =
        // 1.0 and caught = 0.2 he stands for 0.9 and catches at 1.1 of the script.
        play.teamLeft[1].actionList = {{stand, flown - row.caught + 0.1f, {}}, {row.get, 1, {}}, {Posetion_End, 0, {}}};
        Begin(play);
        // Between the ball's arrival and the catch: 0.1 + 1.0 + 0.04 = 1.14 in the first row,
        // while the catch is due at 1.2.
        Run(scriptStart + flown + 0.04f);
        const glm::vec3 ball = BallObject().WorldPosition();
        EXPECT_LT(glm::distance(ball, {5, row.height, 6}), 0.5f) << NameOf(row.pass);
        Run(0.15f);
        EXPECT_EQ(Holder(), &Man(2)) << NameOf(row.pass);
        // Position is relative to what carries the ball, so almost zero means that it has settled
        // there and doesn't hang where it was caught.
        EXPECT_LT(glm::length(BallObject().Position()), 0.001f);
        EXPECT_NEAR(BallObject().WorldScale().x, 1, 0.001f) << "it keeps its size in every hand";
    }
}

TEST_F(Actions, APassFliesPastWhoStandsInItsWay) {
    // A ball higher than `tall` goes over his head and may come as near as it likes; below that it
    // has to stay more than `broad` away from him.
    constexpr float tall = 3.5f, broad = 0.6f;
    for (const PlayerActionTypes pass : {pass_twohands, pass_twohands_bound}) {
        Posetion play = Practice({{pass, 0.6f, ActionTarget{{5, 0, 6}, 2}}, {stand, 5, {}}});
        play.teamLeft[1].actionList = {{stand, 0.6f, {}}, {get_twohands, 1, {}}, {Posetion_End, 0, {}}};
        play.teamRight[0].position = {(ringX - 5) / 2, 0, 3};
        Begin(play);
        const Object& inTheWay = match.stagePosetion.GetDefender(1)->character->object();
        float nearest = 10;
        Until([&] {
            const glm::vec3 off = BallObject().WorldPosition() - inTheWay.WorldPosition();
            if (off.y < tall) nearest = std::min(nearest, glm::length(glm::vec2(off.x, off.z)));
            return Holder() == &Man(2);
        });
        EXPECT_EQ(Holder(), &Man(2));
        EXPECT_GT(nearest, broad) << NameOf(pass);
    }
}

TEST_F(Actions, HandsMeetThePassOnTheRun) {
    // The pass aims at x 8.6 although the catcher's first run ends at 7.4: he is on his way to 12
    // when the ball comes, so it is thrown ahead of him.
    Posetion play = Practice({{pass_twohands, 0.6f, ActionTarget{{8.6f, 0, 6}, 0}}, {stand, 5, {}}});
    play.teamLeft[1].actionList = {{run_forward, 0.6f, ActionTarget{{7.4f, 0, 6}, 0}},
                                   {get_twohands, 0.03f, {}},
                                   {run_forward, 1, ActionTarget{{12, 0, 6}, 0}},
                                   {Posetion_End, 0, {}}};
    Begin(play);
    ASSERT_GT(Until([this] { return Holder() == &Man(2); }), 0);
    // Read in the very frame in which he becomes the holder; a little later the ball could have
    // been drawn to the hand already.
    const glm::vec3 hand = Man(2).character->rightHand->WorldPosition();
    EXPECT_LT(glm::distance(BallObject().WorldPosition(), hand), 0.5f);
}

TEST_F(Actions, ARunnerCarriesTheBallInBothHands) {
    Begin(Practice({{run_forward, 1.5f, ActionTarget{{ringX, 0, 0}, 0}}}));
    Run(0.6f);
    while (Clock::now < begun + 1.4) {
        Loop::Step(frameTime);
        const glm::vec3 hand = Man(1).character->leftHand->WorldPosition();
        EXPECT_LT(glm::distance(BallObject().WorldPosition(), hand), 0.7f) << "after " << Clock::now - begun;
    }
}

TEST_F(Actions, APassFindsHimWhoStillRunsToHisPlace) {
    Posetion play = Practice({{pass_twohands, 0.6f, ActionTarget{{5, 0, 6}, 0}}, {stand, 5, {}}});
    play.teamLeft[1].actionList = {{stand, 0.6f, {}}, {get_twohands, 1, {}}, {Posetion_End, 0, {}}};
    Begin(play);
    Man(2).body.RunFrom({-4, 0, 6}, 3, {0, 6}, 0);
    ASSERT_GT(Until([this] { return Holder() == &Man(2); }), 0);
    // The body must still be more than 2 units from its place at the catch; had it caught up, the
    // check below would prove nothing.
    ASSERT_GT(glm::length(Man(2).body.Behind()), 2);
    EXPECT_LT(glm::distance(BallObject().WorldPosition(), Man(2).character->rightHand->WorldPosition()), 1);
}

TEST_F(Actions, APassIsOverWhenItsBallIsGone) {
    Begin(Practice({{stand, 5, {}}}));
    Player& runner = Man(2);
    runner.ball = match.stagePosetion.ball;
    runner.hands.RunOntoPass(&Man(1), 0.6f);
    Run(0.4f);
    BallObject().DestroyNow();
    const std::vector<Object*> before = runner.character->rightHand->Children();
    // Goes on to 0.8, beyond the 0.6 seconds of the pass. The same children as before mean that
    // nothing was put into the hand when the ball was due.
    Run(0.4f);
    EXPECT_EQ(runner.character->rightHand->Children(), before);
}

TEST_F(Actions, ARunnerKeepsInStepWhenHisPaceChanges) {
    const Posetion play =
        Practice({{run_forward, 1.3f, ActionTarget{{19, 0, 0}, 0}}, {jogging_02, 1, ActionTarget{{14, 0, 0}, 0}}});
    Begin(play);
    const Animator& animator = *Man(1).animator;
    float last = 0;
    // `last` follows the fraction of the cycle while he runs and keeps its value once he no longer
    // does. Asking for more than zero keeps the wait from ending before the run has begun, when
    // the state isn't run_forward either.
    Until([&] {
        const bool runs = animator.State() == "run_forward";
        if (runs) last = std::fmod(animator.Progress(), 1.f);
        return !runs && last > 0;
    });
    ASSERT_EQ(animator.State(), "jogging_02");
    // Near the beginning of a cycle a jog that starts from zero would look in step, too: with last
    // = 0.03 it would be within the 0.05 allowed below, with 0.4 it would not.
    EXPECT_GT(last, 0.1f);
    EXPECT_NEAR(std::fmod(animator.Progress(), 1.f), last, 0.05f);
}

TEST_F(Actions, AStolenBallEndsTheShot) {
    Posetion play = Practice({{jumper, 2, {}}, {stand, 1, {}}});
    // Steals 0.5 seconds into the script, while a jumper keeps the ball in his hand until 0.96.
    play.teamRight[0].actionList = {{stand, 0.5f, {}}, {Steal, 0.1f, {}}, {stand, 3, {}}, {Posetion_End, 1, {}}};
    Begin(play);
    // The defender's script decides here: 0.5 + 0.1 + 3 = 3.6, whereas the shooter's own actions
    // are over after 3.
    EXPECT_NEAR(UntilEnd(), 0.1 + 3.6, 0.03);
    EXPECT_FALSE(Holder());
    EXPECT_EQ(info.me.point, 0);
}

TEST_F(Actions, NothingOfAnOldPlayComesInTheNextOne) {
    const Posetion old = Practice({{jumper, 2, {}}}), next = Practice({{stand, 3, {}}, {Posetion_End, 1, {}}});
    Begin(old);
    // Breaks off shortly before the jumper's ball would leave at 0.1 + 0.96 = 1.06. A throw still
    // pending would take the ball out of his hands 0.16 seconds into the next play.
    Run(0.9f);
    Begin(next);
    EXPECT_NEAR(UntilEnd(), 3.1, 0.03);
    EXPECT_EQ(Holder(), &Man(1));
}

/// The body weighs something, but it is where its player is whenever that matters.
TEST_F(Actions, TheBodyNeverJumpsAndCatchesUp) {
    const Posetion play = Practice(
        {{run_forward, 1, ActionTarget{{18, 0, 6}, 0}}, {run_forward, 1, ActionTarget{{11, 0, 3}, 0}}, {stand, 2, {}}});
    Begin(play);
    Object& body = Man(1).character->object();
    glm::vec3 before = body.WorldPosition(), speed(0);
    for (int frame = 0; frame < 180; frame++) {
        Loop::Step(frameTime);
        const glm::vec3 now = (body.WorldPosition() - before) / frameTime;
        // Compares the speeds of two frames in a row. A leap shows up large here, since its whole
        // length is divided by the time of one frame.
        EXPECT_LT(glm::distance(now, speed), 4) << "at " << frame;
        EXPECT_LT(glm::length(body.Position()), 0.9f);
        speed = now;
        before = body.WorldPosition();
    }
    EXPECT_LT(glm::length(body.Position()), 0.02f);
}

TEST_F(Actions, AFootOnTheFloorStandsStill) {
    const Posetion play = Practice({{run_forward, 1, ActionTarget{{18, 0, 6}, 0}},
                                    {stand_low, 0.5f, {}},
                                    {walk_side_l, 0.4f, {}},
                                    {walk_forward, 1.2f, ActionTarget{{14, 0, 6}, 0}},
                                    {dribble_run_forward, 1, ActionTarget{{21, 0, 6}, 0}},
                                    {lookhoop, 0.3f, {}}});
    Begin(play);
    const Skeleton& bones = *Man(1).character->Get<Skeleton>();
    const std::array toes{"toes.L", "toes.R"};
    std::array<glm::vec3, 2> before{};
    float slips = 0, stands = 0;
    for (int frame = 0; frame < 300; frame++) {
        Loop::Step(frameTime);
        for (size_t i = 0; i < toes.size(); i++) {
            constexpr float onFloor = 0.07f;
            const glm::vec3 now = bones.World(toes[i])[3];
            // The toe has to be low in both frames, else the last bit of a landing or a lift-off
            // would count as slipping. The first frames are left out while the play gets going.
            if (frame > 10 && std::max(now.y, before[i].y) < onFloor) {
                slips += glm::distance(now, before[i]);
                stands += frameTime;
            }
            before[i] = now;
        }
    }
    // Also keeps the average below meaningful: in 1.5 seconds of contact the feet may slip 0.2 *
    // 1.5 = 0.3 units in all.
    EXPECT_GT(stands, 1.5f);  // who runs is in the air half the time
    EXPECT_LT(slips / stands, 0.2f) << "units a second";
}

TEST_F(Actions, AFootDoesntLeapWhenHeStops) {
    for (float seconds : {1.2f, 1.3f, 1.4f}) {  // in several parts of a step
        Posetion play = Practice({});
        play.teamLeft[1].actionList = {
            {walk_forward, seconds, ActionTarget{{8, 0, 6}, 0}}, {lookball, 0.1f, {}}, {stand, 2, {}}};
        Begin(play);
        Run(0.2f);
        const Skeleton& bones = *Man(2).character->Get<Skeleton>();
        glm::vec3 before = bones.World("foot.R")[3];
        float farthest = 0;
        // After 1.2 seconds of walking the stop comes at 1.3 and lookball lasts until 1.4, so the
        // time up to 2.2 shows him coming to a stand.
        while (Clock::now < begun + seconds + 1) {
            Loop::Step(frameTime);
            const glm::vec3 now = bones.World("foot.R")[3];
            farthest = std::max(farthest, glm::distance(now, before));
            before = now;
        }
        EXPECT_LT(farthest, 0.25f) << seconds;
    }
}

TEST_F(Actions, AStartPushesOffFromTheFloor) {
    Posetion play = Practice({});
    play.teamLeft[1].actionList = {{stand, 0.5f, {}}, {jogging_02, 2, ActionTarget{{8, 0, 6}, 0}}};
    Begin(play);
    const Skeleton& bones = *Man(2).character->Get<Skeleton>();
    const auto lowest = [&] { return std::min(bones.World("toes.L")[3].y, bones.World("toes.R")[3].y); };
    Until([&] { return Man(2).animator->State() == "jogging_02"; });
    for (float time = 0; time < 0.2f; time += frameTime) {
        EXPECT_LT(lowest(), 0.07f) << "after " << time;
        Loop::Step(frameTime);
    }
}

TEST_F(Actions, WhoStopsWalksUntilHeHasSlowedDown) {
    Posetion play = Practice({});
    play.teamLeft[1].actionList = {{run_forward, 1.2f, ActionTarget{{8, 0, 6}, 0}}, {stand, 3, {}}};
    Begin(play);
    const Object& body = Man(2).character->object();
    // Skips the start, when he doesn't run yet and could be taken for one who has stopped; the run
    // lasts until 1.3.
    Run(1);
    glm::vec3 before = body.WorldPosition();
    float fastest = 0;
    while (Clock::now < begun + 3) {
        Loop::Step(frameTime);
        const glm::vec3 now = body.WorldPosition();
        if (Man(2).animator->Playing()->stride == 0)
            fastest = std::max(fastest, glm::distance(now, before) / frameTime);
        before = now;
    }
    // Shows that the body still moved while an animation without stride was playing; otherwise the
    // upper limit would hold with nothing measured.
    EXPECT_GT(fastest, 0);
    EXPECT_LT(fastest, 2);
}

TEST_F(Actions, WhoWaitsTakesSmallStepsAndStaysThere) {
    Posetion play = Practice({{dribble_stand, 6, {}}});
    play.teamLeft[1].actionList = {{stand, 6, {}}};
    Begin(play);
    Run(1);
    const Skeleton& bones = *Man(2).character->Get<Skeleton>();
    const glm::vec3 stood = bones.World("toes.L")[3];
    float farthest = 0;
    while (Clock::now < begun + 5) {
        Loop::Step(frameTime);
        farthest = std::max(farthest, glm::distance(glm::vec3(bones.World("toes.L")[3]), stood));
        EXPECT_LT(glm::length(Man(2).character->object().Position()), 0.8f);
    }
    EXPECT_GT(farthest, 0.15f);
}

/// Who reaches for a high rebound does two jumps at once.
TEST_F(Actions, AJumpSlowsDownOnItsWayUpAndEndsOnTheFloor) {
    for (const float more : {0.f, 0.8f}) {
        Begin(Practice({{stand, 9, {}}}));
        Run(1);
        Player& man = Man(1);
        man.moves.Jump(0.5f, 1);
        // Added before the first jump has got under way, so the heights add up: 1 + 0.8 = 1.8, and
        // the loop below follows him up to 0.9 * 1.8 = 1.62.
        if (more > 0) man.moves.Jump(0.5f, more);
        // The body needs a few frames to gather speed; its first rises would otherwise seem to
        // grow.
        Run(3 * frameTime);
        const Object& body = man.character->object();
        float high = body.WorldPosition().y, fastest = 1e3f;
        while (man.object().Position().y < 0.9f * (1 + more)) {
            Loop::Step(frameTime);
            const float rises = body.WorldPosition().y - high;
            EXPECT_LT(rises, fastest + 0.01f) << "at " << high;
            high += rises;
            fastest = rises;
        }
        Run(0.5f);
        EXPECT_EQ(man.object().Position().y, 0) << "else he counts as one who is in the air";
    }
}

TEST_F(Actions, WhoGuardsStandsBesideTheBallAndNotInIt) {
    Posetion play = Practice({{dribble_stand, 3, {}}});
    play.teamRight[0].position = play.teamLeft[0].position + glm::vec3(0.5f, 0, 0.2f);
    play.teamRight[0].actionList = {{stand_low, 3, {}}};
    Begin(play);
    Run(1.5f);
    const Player& guard = *match.stagePosetion.defense[0];
    const glm::vec3 body = guard.character->object().WorldPosition();
    EXPECT_GT(glm::distance(body, Man(1).character->object().WorldPosition()), 1.7f);
    EXPECT_LT(glm::distance(guard.object().Position(), play.teamRight[0].position), 0.01f) << "he himself stays";
}

TEST_F(Actions, MenKeepApart) {
    const glm::vec3 here{-18, 0, 0}, there{-6, 0, 0}, behind{-6, 0, 1.8f};
    const struct {
        const char* what;
        glm::vec3 from, to;  // of the one; the other one begins `there` and ends in `otherTo`
        glm::vec3 otherTo;
        float apart, beside;  // at least, at any time and in the end; along the court, as the picture shows it
    } rows[] = {{"they meet", here, there, here, 1.1f, 0},
                {"he overtakes him", here, {14, 0, 0}, {4, 0, 0}, 1.1f, 0},
                {"he stands behind him", behind, behind, there, 1.7f, 0.3f}};
    for (const auto& row : rows) {
        Posetion play = Practice({{stand, 4, {}}});
        play.teamLeft[1].position = row.from;
        play.teamRight[1].position = there;
        if (row.from != row.to) {
            play.teamLeft[1].actionList = {{run_forward, 2, ActionTarget{row.to}}};
            play.teamRight[1].actionList = {{run_forward, 2, ActionTarget{row.otherTo}}};
        }
        Begin(play);
        const Object &one = Man(2).character->object(), &other = match.stagePosetion.defense[1]->character->object();
        const auto way = [&] { return one.WorldPosition() - other.WorldPosition(); };
        Run(0.2f);
        float apart = 9;
        // Stops 0.1 seconds before the runs do. In the second row the men cover 32 and 10 units in
        // 2 seconds, so at an even pace the 12 between them are made up after 12 / (16 - 5), about
        // 1.1 seconds, well inside the measured time.
        while (Clock::now < begun + 2) {
            Loop::Step(frameTime);
            apart = std::min(apart, glm::length(way()));
        }
        EXPECT_GT(apart, row.apart) << row.what;
        // Matters for the third row: both begin at x -6, one straight behind the other, so without
        // a step aside the picture would show them as one.
        EXPECT_GE(std::abs(way().x), row.beside) << row.what;
    }
}

TEST_F(Actions, NobodyStandsOrLiesInWhoFallsAfterAFoul) {
    for (const glm::vec3& away : {glm::vec3(0.6f, 0, -1), {0.6f, 0, 1}, {2.5f, 0, 0.1f}}) {
        Posetion play = Practice({{stand, 4, {}}});
        const glm::vec3 place = play.teamLeft[0].position;
        play.teamRight[0].position = place + glm::vec3(1.15f, 0, 0);
        play.teamRight[0].actionList = {{Foul_Back_Back, 1.1f, ActionTarget{place, 1}}};
        play.teamRight[1].position = place + away;
        play.teamRight[1].actionList = {{stand, 4, {}}};
        Begin(play);
        Run(1.3f);
        // Head, spine and foot stand for a man's whole length, as one who lies takes up more room
        // than a single position tells.
        const auto parts = [](const Player& man) {
            const Skeleton& bones = *man.character->Get<Skeleton>();
            return std::array<glm::vec3, 3>{bones.World("head")[3], bones.World("spine")[3], bones.World("foot.L")[3]};
        };
        const auto apart = [&](const Player& one, const Player& other) {
            float least = 9;
            // The smallest of nine distances, seen from above: the factor (1, 0, 1) drops the
            // height, so a man who stands over another isn't counted as apart from him.
            for (const glm::vec3& his : parts(one))
                for (const glm::vec3& another : parts(other))
                    least = std::min(least, glm::length((his - another) * glm::vec3(1, 0, 1)));
            return least;
        };
        const Player &fouled = Man(1), &by = *match.stagePosetion.defense[0], &third = *match.stagePosetion.defense[1];
        ASSERT_LT(parts(fouled)[0].y, 2) << "he has fallen";
        EXPECT_GT(apart(by, fouled), 0.7f);
        EXPECT_GT(apart(third, fouled), 1.2f) << away.x << ", " << away.z;
        EXPECT_GT(apart(third, by), 1.05f) << away.x << ", " << away.z;
        EXPECT_EQ(Heard("sport-whistle1"), 1);
    }
}

TEST_F(Actions, AShooterPushesNobodyAlongTheFloor) {
    Posetion play = Practice({{stand, 1, {}}, {jumper, 2, {}}});
    play.teamRight[0].position = play.teamLeft[0].position + glm::vec3(0, 0, 1);
    play.teamRight[0].actionList = {{down_back, 4, {}}};
    Begin(play);
    // The shot begins at 0.1 + 1 = 1.1, so this is where the other one lies when the shooter has
    // hardly started.
    Run(1.15f);
    const Object& body = match.stagePosetion.defense[0]->character->object();
    const glm::vec3 lies = body.WorldPosition();
    Run(0.5f);  // then he is on his feet again
    EXPECT_LT(glm::distance(body.WorldPosition(), lies), 0.05f);
}

TEST_F(Actions, WhoReachesForTheBallDoesntStandInItsOwner) {
    Posetion play = Practice({{dribble_stand, 3, {}}});
    play.teamRight[0].position = play.teamLeft[0].position + glm::vec3(0.8f, 0, 0);
    play.teamRight[0].actionList = {{trying_steal, 3, {}}};
    Begin(play);
    Run(1);
    const glm::vec3 body = match.stagePosetion.defense[0]->character->object().WorldPosition();
    EXPECT_GT(glm::distance(body, Man(1).character->object().WorldPosition()), 1.5f);
}

TEST_F(Actions, ADribbleIsHeard) {
    Begin(Practice({{dribble_stand, 2, {}}}));
    // Goes past the end of the script at 2.1, so that all of its 2 seconds are heard: four
    // bounces, two a second.
    Run(2.2f);
    EXPECT_EQ(Heard(Ball::bounce), 4);
}
