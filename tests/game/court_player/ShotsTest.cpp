/*
 * Stages single shots on the Gym's court and checks what follows: when the play ends, how often
 * the ring sounds, where the ball goes, who takes it and what the records say. A test builds its
 * play with Practice or Jumper, hands it to Begin and moves the clock with Run, Until or UntilEnd;
 * the last two measure from begun. A play may end while the ball is still in the air, so a further
 * Run shows where it gets to. Practice decides for a score, and tests of misses have to withdraw
 * that through condition1.
 */
#include "tests/game/court_player/Gym.h"

using enum PlayerActionTypes;

namespace {

struct Shots : Gym {
    /// A jumper from here flies 0.9 seconds.
    static constexpr double leavesHand = 0.1 + 0.96, flight = 0.9;

    // The pointer to member says which list gets the type, that of the successes or that of the
    // failures. The list holds this one entry, so the ball has no other way to choose.
    template <class Type>
    static Posetion Jumper(std::vector<Type> PosetionShotSuccessFailList::*types, Type type) {
        Posetion play = Practice({{jumper, 4, {}}, {stand, 5, {}}});
        play.shotTypes.*types = {type};
        // The element type tells a miss from a score at compile time. A miss has to take back the
        // certain success that Practice sets.
        if constexpr (std::is_same_v<Type, ShotFailType>) play.condition1 = PosetionCondition1::None;
        return play;
    }
};

}  // namespace

TEST_F(Shots, ThatGoInTakeTheirWay) {
    using enum ShotSuccessType;
    // The arc's time comes on top of the throw and the flight: a BankShot ends its play at 1.06 +
    // 0.9 + 0.1 = 2.06 seconds. A play without an end gives -1 and fails the same comparison.
    const struct {
        ShotSuccessType type;
        double after;  // the arc
        int touches;   // of the ring
    } rows[] = {{CleanShot, 0, 1},
                {BankShot, 0.1, 1},
                {HitRimBack, 0.8, 1},
                {HitRimLeftRight, 0.9, 3},
                {HitRim5Times, 1, 6},
                {RimBackToDown, 0, 1},
                {RimBackToFront, 0.2, 3},
                {RimFrontToBackBoardToRim, 1, 2},
                {RimFrontToBackBoard, 0.7, 1},
                {RimBounceManyTimes, 1, 4},
                {BankShot_High, 0.1, 1}};
    for (const auto& row : rows)
        for (int dir : {1, -1}) {
            const Posetion play = Jumper(&PosetionShotSuccessFailList::shotSuccessTypes, row.type);
            // Points run on from row to row, so only the difference counts. The sounds don't:
            // Begin clears them.
            const int before = info.me.point;
            Begin(play, dir);
            EXPECT_NEAR(UntilEnd(), leavesHand + flight + row.after, 0.05) << int(row.type) << dir;
            EXPECT_EQ(info.me.point, before + 2);
            EXPECT_EQ(Heard("rim_smash_001"), row.touches) << int(row.type);
            // It drops through the ring, whatever it has touched before.
            Run(0.3f);
            const glm::vec3 ball = BallObject().WorldPosition();
            // The ball's own height stands on both sides, so only its distance sideways from the
            // ring is measured.
            EXPECT_LT(glm::distance(ball, {float(dir) * ringX, ball.y, 0}), 1.2f) << int(row.type) << dir;
            EXPECT_LT(ball.y, ringY - 0.5f);
        }
}

/// Wherever the shooter looks when the ball leaves his hand.
TEST_F(Shots, ThatMissEndInADefendersHands) {
    using enum ShotFailType;
    for (ShotFailType type : {HitBackboard, RimBackToFront, HitRimSideOnce})
        for (float face : {90.f, 0.f, 180.f}) {
            Posetion play = Jumper(&PosetionShotSuccessFailList::shotFailTypes, type);
            play.teamLeft[0].position = {ringX - 4, 0, 3};
            play.teamLeft[0].face = face;
            // He stands about 2 units from the ring and the shooter 5, so the defender is the
            // nearer one whichever way the miss comes off.
            play.teamRight[0].position = {ringX - 2, 0, 0.5f};
            Begin(play);
            UntilEnd();
            // Long enough to catch the ball, but short of the next play, which would put everybody
            // in new places.
            Run(0.95f);
            EXPECT_EQ(Holder(), match.stagePosetion.defense[0].Get()) << int(type) << ", " << face;
        }
}

TEST_F(Shots, ThatMissComeOffTheRing) {
    using enum ShotFailType;
    // HitBackboard has a negative time because its play ends halfway through the flight: 1.06 +
    // 0.9 - 0.45 = 1.51 seconds. Air ends a little after the flight, at about 2.1.
    const struct {
        ShotFailType type;
        double after;
        int touches;
    } rows[] = {{Air, 0.15 * flight, 0},
                {HitRimFront, 0, 1},
                {HitRimSide, 0.1, 2},
                {Bank, 0.1, 1},
                {HitBackboard, -flight / 2, 1},
                {RimBackToFront, 0.2, 2},
                {RimFrontToBackBoardToRim, 0.7, 2},
                {RimFrontToBackBoard, 0.2, 2},
                {RimBounceManyTimes, 0.72, 4},
                {HitRimSideOnce, 0, 1}};
    for (const auto& row : rows)
        for (int dir : {1, -1}) {
            const Posetion play = Jumper(&PosetionShotSuccessFailList::shotFailTypes, row.type);
            Begin(play, dir);
            EXPECT_NEAR(UntilEnd(), leavesHand + flight + row.after, 0.05) << int(row.type) << dir;
            EXPECT_EQ(info.me.point, 0);
            EXPECT_EQ(Heard("rim_smash_001"), row.touches) << int(row.type);
            Run(0.5f);
            const glm::vec3 ball = BallObject().WorldPosition();
            // Multiplied by dir, both baskets lie at positive x and share one limit. It is 22.3
            // for a ball that meets something, while one that meets nothing may fly on to 25.
            EXPECT_LT(ball.x * float(dir), row.type == Air ? 25 : ringX + 0.6f) << "it stays in the court";
            EXPECT_TRUE(Holder() || match.stagePosetion.ball->sphereCollider->Enabled()) << "and above the floor";
        }
}

TEST_F(Shots, ThatMissAreTakenByADefender) {
    using enum ShotFailType;
    for (ShotFailType type : {Air, HitRimFront, HitRimSide, Bank, HitBackboard, RimBackToFront,
                              RimFrontToBackBoardToRim, RimFrontToBackBoard, RimBounceManyTimes, HitRimSideOnce})
        for (int dir : {1, -1}) {
            Posetion play = Jumper(&PosetionShotSuccessFailList::shotFailTypes, type);
            // Index 3 is the man whom GetDefender calls number 4. He is the only defender near the
            // basket, as Practice leaves the others at x = 0.
            play.teamRight[3].position = {ringX - 3, 0, 1};
            Begin(play, dir);
            UntilEnd();
            float leap = 0;
            // The ball is followed frame by frame, including the frame in which it is caught. A
            // leap of 0.23 in a sixtieth of a second would be almost 14 units a second, so a ball
            // that jumps into the hands shows up here. Six seconds after the beginning the wait is
            // given up.
            for (glm::vec3 last = BallObject().WorldPosition(); !Holder() && Clock::now < begun + 6;) {
                Run(frameTime);
                leap = std::max(leap, glm::distance(last, BallObject().WorldPosition()));
                last = BallObject().WorldPosition();
            }
            EXPECT_EQ(Holder(), match.stagePosetion.GetDefender(4)) << int(type) << dir;
            EXPECT_LT(leap, 0.23f) << int(type) << dir;
        }
}

TEST_F(Shots, ThatMissArentAwaitedInAHeap) {
    constexpr float near = 3;
    for (int dir : {1, -1}) {
        Posetion play = Jumper(&PosetionShotSuccessFailList::shotFailTypes, ShotFailType::HitRimFront);
        // Eight men start in two rows, 2 units apart both ways. A man inside a row then has five
        // others within 3 units: two beside him, one opposite and two across at 2.83. They must
        // have moved apart by the end to meet the limit of three.
        for (size_t man = 1; man < 5; man++) {
            play.teamLeft[man].position = {ringX - 2 * float(man), 0, 1};
            play.teamRight[man].position = {ringX - 2 * float(man), 0, -1};
        }
        Begin(play, dir);
        UntilEnd();
        std::vector<glm::vec3> men;
        for (const PlayInfo* team : match.stagePosetion.teams)
            for (const Ref<Player>& man : team->players) men.push_back(man->character->object().WorldPosition());
        const auto company = [&](const glm::vec3& one) {
            // Each man is at no distance from himself, hence the one less.
            return std::ranges::count_if(men, [&](auto& other) { return glm::distance(one, other) < near; }) - 1;
        };
        int most = 0;
        for (const glm::vec3& man : men) most = std::max(most, int(company(man)));
        EXPECT_LE(most, 3) << dir << ": a few fight for it, and the others leave them room";
    }
}

/// Who isn't below the net in time takes the ball as it springs off the floor, before the next play begins.
TEST_F(Shots, ThatScoreAreTakenByADefenderToo) {
    for (int dir : {1, -1}) {
        Posetion play = Jumper(&PosetionShotSuccessFailList::shotSuccessTypes, ShotSuccessType::CleanShot);
        play.teamRight[3].position = {ringX - 4, 0, 1};
        Begin(play, dir);
        UntilEnd();
        Run(0.95f);
        EXPECT_EQ(Holder(), match.stagePosetion.GetDefender(4)) << dir;
    }
}

TEST_F(Shots, ThatNeverCameSinceHeRanSomebodyOverLeaveTheBallToADefender) {
    for (int dir : {1, -1}) {
        Posetion play = Practice({{dropball, 0.2f, {}}, {Violation, 5, {}}});
        // Without a shooter there is no miss to start the hunt for the ball; the dropped ball
        // alone has to do it.
        play.shotPlayerNumber = 0;
        // The man who was run over lies one unit from the ball, nearer than anybody else, but he
        // is down for 5 seconds. The ball therefore has to go to number 4, who is 5 units away.
        play.teamRight[0] = {true, {ringX - 9, 0, 0}, -90, {{down_back, 5, {}}}};
        play.teamRight[3].position = {ringX - 6, 0, 3};
        Begin(play, dir);
        Run(1.8f);
        EXPECT_EQ(Holder(), match.stagePosetion.GetDefender(4)) << dir;
    }
}

/// Nobody has to race for it while the scorer still hangs on the ring.
TEST_F(Shots, ADunkedBallIsTakenWithoutHaste) {
    Posetion play = Practice({{dunk_twohands_hang, 9, {}}});
    // Nine units before the ring, no defender can be below it when the ball drops.
    for (Posetion::Man& man : play.teamRight) man.position.x = ringX - 9;
    Begin(play);
    const double slam = UntilEnd();
    // Both times count from begun, so they can be compared directly.
    const double taken = Until([this] { return Holder(); });
    EXPECT_GT(taken, slam + 1.2);
    EXPECT_EQ(match.curPosetion, &play) << "nobody was there in time";
}

TEST_F(Shots, ScoreAsThePlayWantsIt) {
    // An attempt that fails first doesn't end the play, so UntilEnd runs out after ten seconds and
    // gives -1. An active skill beats both burnout and a play that wants a miss. It also carries a
    // dunk past the failing first attempt, but not a jumper, and jumper_fail misses even when the
    // play wants a score.
    const struct {
        PlayerActionTypes action;
        bool good, failsFirst, burnout, skill;
        bool scores, ends;
    } rows[] = {
        {jumper, true, false, false, false, true, true},
        {jumper, false, false, false, false, false, true},
        {jumper, true, true, false, false, false, false},  // the play goes on
        {jumper, true, false, true, false, false, true},
        {jumper, false, false, true, true, true, true},  // a skill beats even that
        {jumper, true, true, false, true, false, false},
        {dunk_onehand, true, false, false, false, true, true},
        {dunk_onehand, false, false, false, false, false, true},
        {dunk_onehand, true, true, false, false, false, false},
        {dunk_onehand, true, true, false, true, true, true},
        {jumper_fail, true, false, false, false, false, false},
    };
    for (const auto& row : rows) {
        Posetion play = Practice({{row.action, 9, {}}});
        play.bFailFirstShot = row.failsFirst;
        // Given in the good rows as well, since burnout or a failing first attempt makes those
        // miss too.
        play.shotTypes.shotFailTypes = {ShotFailType::HitRimFront};
        if (!row.good) play.condition1 = PosetionCondition1::None;
        const int before = info.me.point;
        Begin(play);
        // Man looks on the stage that Begin has just set, so the flags can only come after it, yet
        // before the shot is decided.
        Man(1).condition.bBurnout = row.burnout;
        info.me.bSkillActivate = row.skill;
        EXPECT_EQ(UntilEnd() > 0, row.ends) << NameOf(row.action) << &row - rows;
        EXPECT_EQ(info.me.point > before, row.scores) << NameOf(row.action) << &row - rows;
        // The man and the club stay for the next row and would carry the flags into it.
        Man(1).condition.bBurnout = info.me.bSkillActivate = false;
    }
}

TEST_F(Shots, OfACalledManBurnOnlyOnce) {
    const Posetion shot = Practice({{jumper, 4, {}}, {stand, 5, {}}}), rest = Practice({{stand, 5, {}}});
    // Starts the shot with the skill on and the shooter as the man called, then lets it run just
    // long enough for the ball to catch fire.
    const auto call = [&] {
        Begin(shot);
        info.me.bSkillActivate = true;
        info.me.skillPlayer = &Man(1);
        Run(0.1f);
        EXPECT_TRUE(match.stagePosetion.ball->IsBurning());
    };
    call();
    EXPECT_GT(UntilEnd(), 0);
    const auto& parts = BallObject().Children();
    const auto flare = std::ranges::find(parts, "flare", &Object::name);
    ASSERT_NE(flare, parts.end());
    EXPECT_TRUE((*flare)->Active());
    // Switching the ball off and on again must not relight a flare whose shot is over.
    BallObject().SetActive(false);
    BallObject().SetActive(true);
    EXPECT_FALSE((*flare)->Active()) << "the user has only been on another page";

    call();
    info.me.bSkillActivate = false;  // the rest of the quarter isn't shown
    info.me.skillPlayer = nullptr;
    // This time the burning shot is cut off by another play before it is decided, so its own end
    // can't put the fire out.
    Begin(rest);
    Run(0.1f);
    EXPECT_FALSE(match.stagePosetion.ball->IsBurning());
}

TEST_F(Shots, AStopIsPraisedWithTheNewsOfTheMiss) {
    // Both notices are added to one string, so their order is tested along with their number.
    struct News : MatchView {
        void ShowNoticeDefense() override { told += "stop, "; }
        void ShowNotice(Player&, Notice, int) override { told += "miss"; }
        std::string told;
    } news;
    news.Use();
    for (PlayerActionTypes shot : {jumper, dunk_onehand}) {
        Posetion play = Practice({{shot, 9, {}}});
        play.condition1 = PosetionCondition1::None;
        news.told.clear();
        begun = Clock::now;
        // Begin would give both directions the same value, and they must differ for the others to
        // attack. The play is therefore shown by hand, and begun is set above because UntilEnd
        // measures from it.
        match.dir = 1, match.playerDir = -1;  // the others attack
        match.Show(play);
        info.me.bSuccessDefense = true;
        EXPECT_GT(UntilEnd(), 0);
        EXPECT_EQ(news.told, "stop, miss") << NameOf(shot);
    }
}

TEST_F(Shots, DunksBringTheBallToTheRing) {
    // The times count from the start of the dunk. The run before it takes 0.6 seconds and follows
    // the same 0.1 with which leavesHand begins, so dunk_twohands slams at 0.7 + 0.75 = 1.45.
    const struct {
        PlayerActionTypes dunk;
        double slam, letsGo, lands;
    } rows[] = {{dunk_twohands, 0.75, 1.15, 1.55},    {dunk_onehand, 0.8, 1.1, 1.4},
                {dunk_backhands_hang, 0.7, 1.2, 1.7}, {dunk_windmil_super, 1.2, 1.5, 1.51},
                {dunk_double, 1.3, 1.8, 2.1},         {dunk_spin, 0.8, 1.3, 1.45}};
    for (const auto& row : rows)
        for (int dir : {1, -1}) {
            Posetion play = Practice({{run_forward, 0.6f, ActionTarget{{18.5f, 0, 1.5f}, 0}}, {row.dunk, 3, {}}});
            Begin(play, dir);
            // Little more than a frame before the slam the ball must still be in his hands and
            // already at the ring.
            Run(0.7f + float(row.slam) - 0.02f);
            const glm::vec3 ball = BallObject().WorldPosition();
            EXPECT_EQ(Holder(), &Man(1));
            EXPECT_LT(glm::distance(ball, {float(dir) * ringX, ringY, 0}), 0.45f) << NameOf(row.dunk) << dir;
            const int before = info.me.point;
            EXPECT_NEAR(UntilEnd(), 0.7 + row.slam, 0.05) << NameOf(row.dunk);
            EXPECT_EQ(info.me.point, before + 2) << "it counts while he still hangs there";
            Run(float(row.lands - row.slam) + 0.1f);
            EXPECT_NEAR(Man(1).object().Position().y, 0, 0.001f);
            // The next play waits for one second after he lets go of the ring, not after the slam:
            // for dunk_twohands that is 0.7 + 1.15 + 1 = 2.85.
            const double next = Until([&] { return match.curPosetion != &play; });
            EXPECT_NEAR(next, 0.7 + row.letsGo + 1, 0.05) << NameOf(row.dunk);
        }
}

TEST_F(Shots, OneThatIsTakenFromTheAirStillCounts) {
    Posetion play = Jumper(&PosetionShotSuccessFailList::shotSuccessTypes, ShotSuccessType::HitRim5Times);
    // The ball is at the ring from 1.96 and counts only at 2.96. The second man reaches for it
    // from about 2.3, so he takes it before the points are given.
    play.teamLeft[1].actionList = {{stand_up_arm, 2.2f, {}}, {get_twohands, 4, {}}};
    Begin(play);
    EXPECT_NEAR(UntilEnd(), leavesHand + flight + 1, 0.05);
    EXPECT_EQ(Holder(), &Man(2));
    EXPECT_EQ(info.me.point, 2);
}

TEST_F(Shots, AMissFromWhichThePlayGoesOnIsTippedIn) {
    for (int dir : {1, -1}) {
        Posetion play = Practice({{jumper_fail, 2, {}}, {stand, 9, {}}});
        // The first attempt draws from the failures and the tip-in from the successes, so both
        // lists are needed.
        play.shotTypes = {{ShotSuccessType::CleanShot}, {ShotFailType::HitRimFront}};
        play.teamLeft[1].position = {19.7f, 0, 0.5f};
        play.teamLeft[1].actionList = {{stand, 2.1f, {}}, {tipin_shoot, 5, {}}};
        const int before = info.me.point;
        Begin(play, dir);
        // The first miss is at the ring by about 1.96. An end after 2.9 can only come from the
        // tip-in.
        EXPECT_GT(UntilEnd(), 2.9);
        EXPECT_EQ(info.me.point, before + 2);
    }
}

TEST_F(Shots, StandInTheBooks) {
    struct Books {
        int PTS, FGA, FGM, TPA, TPM, FTA, FTM, assists;
        float rebounds;
    };
    // Assist and rebound name a man by his number, and 0 is nobody. An assist is written down only
    // for a basket from the field, a rebound even beside a basket, and a free throw brings
    // neither.
    const struct {
        int point, pointType;
        bool good;
        int assist, rebound;
        Books books;
    } rows[] = {
        {2, PointType::TwoPoint, true, 2, 3, {2, 1, 1, 0, 0, 0, 0, 1, 1}},
        {3, PointType::ThreePoint, true, 2, 0, {3, 1, 1, 1, 1, 0, 0, 1, 0}},
        {2, PointType::PaintZone, false, 2, 3, {0, 1, 0, 0, 0, 0, 0, 0, 1}},
        {3, PointType::ThreePoint, false, 0, 0, {0, 1, 0, 1, 0, 0, 0, 0, 0}},
        {2, PointType::FreeThrow, true, 2, 3, {1, 0, 0, 0, 0, 1, 1, 0, 0}},  // counts 1, whatever the play says
        {1, PointType::FreeThrow, false, 0, 0, {0, 0, 0, 0, 0, 1, 0, 0, 0}},
    };
    for (const auto& row : rows)
        for (bool shown : {true, false}) {
            // Starts the club from zero, so the books can be compared as they are and not as
            // differences.
            info.me.Clear();
            Posetion play = Practice({{jumper, 9, {}}});
            play.point = row.point;
            play.pointType = row.pointType;
            play.assist = row.assist;
            play.rebound = row.rebound;
            if (!row.good) play.condition1 = PosetionCondition1::None;
            Begin(play);
            if (shown)
                UntilEnd();
            else
                row.good ? match.stagePosetion.SimulateSuccessPoint(Man(1))
                         : match.stagePosetion.SimulateFailPoint(Man(1));
            const PlayerInstantRecord& r = Man(1).instantRecord();
            EXPECT_EQ(std::tuple(r.PTS, r.FGA, r.FGM, r.TPA, r.TPM, r.FTA, r.FTM),
                      std::tuple(row.books.PTS, row.books.FGA, row.books.FGM, row.books.TPA, row.books.TPM,
                                 row.books.FTA, row.books.FTM))
                << &row - rows << shown;
            EXPECT_EQ(Man(2).instantRecord().AST, row.books.assists) << &row - rows;
            EXPECT_EQ(Man(3).instantRecord().REB, row.books.rebounds) << &row - rows;
            EXPECT_EQ(info.me.point, row.books.PTS);
            EXPECT_EQ(info.me.pointPerQuater[0], row.books.PTS);
        }
}

TEST_F(Shots, DefendersShareTheReboundThatNobodyIsMeantToGet) {
    Posetion play = Practice({{jumper, 9, {}}});
    play.rebound = PlayerNum::_All;
    play.condition1 = PosetionCondition1::None;
    Begin(play);
    UntilEnd();
    float sum = 0;
    for (const Ref<Player>& defender : match.stagePosetion.defense) {
        EXPECT_GT(defender->instantRecord().REB, 0);
        sum += defender->instantRecord().REB;
    }
    // The shares are fractions, each above 0. The bounds of 0.5 and 1.5 leave room for uneven
    // shares but not for five whole rebounds.
    EXPECT_NEAR(sum, 1, 0.5);
}

TEST_F(Shots, ABasketWithAFoulEarnsOneThrowAndAThrowNone) {
    for (int pointType : {PointType::TwoPoint, PointType::FreeThrow}) {
        Posetion play = Practice({{jumper, 9, {}}});
        play.pointType = pointType;
        play.freeThrowCount = 1;
        // The count lives in the match and not in the play, so the throw earned in the first round
        // would still be there in the second.
        match.freeThrowCount = 0;
        Begin(play);
        UntilEnd();
        EXPECT_EQ(match.freeThrowCount, pointType == PointType::FreeThrow ? 0 : 1);
    }
}

TEST_F(Shots, ThatGoInMakeTheScorerGlad) {
    const auto play = Practice({{layup, 3, {}}});
    Begin(play);
    ASSERT_GT(UntilEnd(), 0);
    Run(0.3f);
    EXPECT_EQ(Man(1).animator->State(), "fist");
}

TEST_F(Shots, FromTheLineLetDefendersRestUntilTheLast) {
    Begin(*PosetionList::Get().Find("128"));
    const Player& guard = *match.stagePosetion.defense[1];
    Run(1);
    EXPECT_NE(guard.animator->State(), "stand_low");
    // At 0 the last throw is the one being played.
    ASSERT_GT(Until([this] { return match.freeThrowCount == 0; }), 0);
    // Stops at the end of the play as well, so a guard who keeps resting fails the check below.
    Until([&] { return guard.animator->State() == "stand_low" || match.IsPosetionEnded(); });
    EXPECT_EQ(guard.animator->State(), "stand_low");
}

TEST_F(Shots, FromTheLineAreShownFromTheReleaseAfterTheFirstAndAfterAFoul) {
    // Nobody holds the ball once it has left the shooter's hand.
    const auto untilRelease = [this] { return Until([this] { return !match.FindBallPlayer(); }); };
    const Posetion& twoThrows = *PosetionList::Get().Find("128");
    Begin(twoThrows);
    const Player& shooter = Man(1);
    EXPECT_GT(untilRelease(), 1.5);
    ASSERT_GT(Until([this] { return match.freeThrowCount == 0; }), 0);
    // Moves the starting point to the last throw, as Until would otherwise measure from the first.
    begun = Clock::now;
    EXPECT_EQ(&Man(1), &shooter);
    EXPECT_LT(untilRelease(), 0.6);

    // With the shooter already named, as after a foul, even the first of the throws begins close
    // to its release.
    match.freeThrowPlayer = &Man(2);
    Begin(twoThrows);
    EXPECT_LT(untilRelease(), 0.6);
}
