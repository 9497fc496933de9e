#include "game/match/Huddle.h"
#include "tests/game/court_player/Gym.h"

namespace {

/// The others attack toward the right basket. Their first man waits, and then shoots from before it.
struct Press : Gym {
    void Attack(std::vector<PlayerAction> script = {{PlayerActionTypes::stand, 3, {}},
                                                    {PlayerActionTypes::jumper, 2, {}}}) {
        play = Practice(std::move(script));
        match.dir = 1;
        match.playerDir = -1;
        IngameInfo::posetion = 2;
        begun = Clock::now;
        match.Show(play);
    }

    StagePosetion& stage = match.stagePosetion;
    Posetion play;
};

}  // namespace

TEST_F(Press, WhoeverIsSentLeavesHisPlaceAndGoesUpWithTheShot) {
    for (const size_t slot : {0, 2, 4}) {
        Attack();
        Run(0.5f);
        Player& man = *info.me.players[slot];
        const float stamina = man.condition.StaminaRatio();
        stage.Press(man);
        EXPECT_LT(man.condition.StaminaRatio(), stamina - 0.1f);
        Until([this] { return !Holder(); });
        const glm::vec3 body = man.character->object().WorldPosition();
        EXPECT_GT(man.object().Position().y, 0.3f) << "he is in the air when the ball leaves the hand";
        EXPECT_LT(glm::distance(body, Man(1).object().Position()), 3.5f);
        EXPECT_GE(UntilEnd(), 0);
    }
}

TEST_F(Press, IsPossibleOnceInEachOfTheirAttacksUntilTheShotIsNear) {
    Attack();
    EXPECT_TRUE(stage.CanPress());
    stage.Press(*info.me.players[1]);
    EXPECT_FALSE(stage.CanPress());
    Attack();
    EXPECT_TRUE(stage.CanPress());
    Run(2.5f);
    EXPECT_FALSE(stage.CanPress());
    Begin(play);
    EXPECT_FALSE(stage.CanPress()) << "his own side attacks";
}

TEST_F(Press, GoodDefendersStopMoreShotsAndMostOfAHotMan) {
    const auto falls = [this](int defence, bool hot) {
        constexpr int shots = 1000;
        int scored = 0;
        for (int n = 0; n < shots; n++) {
            match.dir = -match.playerDir;
            match.curPosetion = &play;
            stage.InitWithPosetion(play, true);
            PlayerInstantRecord& record = stage.shotPlayer->instantRecord();
            record.FGA = record.FGM = hot ? 2 + n : 0;
            Player& man = *info.me.players[1];
            man.stat().match[PlayerStat::Rating::Stat_Defense] = defence;
            man.condition.stamina = man.condition.staminaMax;
            stage.Press(man);
            scored += stage.bSuccessPoint;
        }
        return float(scored) / float(shots);
    };
    play = Practice({});  // it scores, unless somebody presses
    EXPECT_NEAR(falls(40, false), 0.96f, 0.02f);
    EXPECT_NEAR(falls(120, false), 0.9f, 0.03f);
    EXPECT_NEAR(falls(40, true), 0.6f, 0.05f);
    EXPECT_NEAR(falls(120, true), 0, 0.02f);
}

TEST_F(Press, WhoeverIsStoppedWhileHeIsHotIsHotNoMore) {
    for (const bool presses : {false, true}) {
        Attack();
        Player& rival = *stage.shotPlayer;
        rival.instantRecord().FGA = rival.instantRecord().FGM = 8;
        if (presses) stage.Press(*info.me.players[1]);
        stage.bSuccessPoint = false;
        stage.OnFailPoint(rival);
        EXPECT_EQ(Huddle::IsHot(rival), !presses) << "he has hit eight of nine";
    }
}

TEST_F(Press, IsCreditedWithEachMissButNeverTakesABasketWithAFoul) {
    constexpr int shots = 200;
    Player& man = *info.me.players[1];
    for (const bool fouls : {false, true}) {
        play = Practice({});
        play.freeThrowCount = fouls;
        man.instantRecord().DEF = 0;
        int missed = 0;
        for (int n = 0; n < shots; n++) {
            match.dir = -match.playerDir;
            match.curPosetion = &play;
            stage.InitWithPosetion(play, true);
            man.condition.stamina = man.condition.staminaMax;
            man.playInfo->bSuccessDefense = true;  // a teammate has won his duel, too
            stage.Press(man);
            missed += !stage.bSuccessPoint;
        }
        EXPECT_EQ(missed == 0, fouls);
        EXPECT_EQ(man.instantRecord().DEF, missed);
    }
}
