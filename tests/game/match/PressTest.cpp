/*
 * Plays out attacks of the rivals in which the user sends one of his men at the shot, and checks
 * who goes up, how long that is possible, how often it works and who is credited. Most tests set
 * match.dir against match.playerDir, so that the user's side defends, start the play, call Press
 * and then read bSuccessPoint. Some let the play run on the clock; those that measure odds only
 * repeat InitWithPosetion and Press many times. They share global state such as Tour::bFirstMatch,
 * so whoever turns that on turns it off again at the end.
 */
#include "game/core/Tour.h"
#include "game/match/Huddle.h"
#include "tests/game/court_player/Gym.h"

namespace {

/// The others attack toward the right basket. Their first man, who is hot, waits, and then shoots from before it.
struct Press : Gym {
    // Can be called again within a test for a fresh attack: the number of the attack is set back
    // to 2 each time.
    void Attack(PlayerActionTypes shot = PlayerActionTypes::jumper) {
        play = Shot({{PlayerActionTypes::stand, 3, {}}, {shot, 2.6f, {}}});
        if (shot == PlayerActionTypes::fadeaway_l) play.teamLeft[0].face = -90;  // he has his back to the basket
        // With dir and playerDir opposed, the user's side defends; if they were equal it would
        // attack and CanPress would be false.
        match.dir = 1;
        match.playerDir = -1;
        IngameInfo::posetion = 2;
        begun = Clock::now;
        match.Show(play);
        // Only after Show is it known who shoots. Eight hits of eight keep him hot by his record
        // even after a single miss.
        stage.shotPlayer->instantRecord().FGA = stage.shotPlayer->instantRecord().FGM = 8;
    }

    /// It scores, unless somebody presses. The user's second man is so far away, which is neither near nor far.
    static Posetion Shot(std::vector<PlayerAction> script = {}, float away = 5.9f) {
        Posetion play = Practice(std::move(script));
        // He is moved along z only, so he stays level with the shooter along the length of the
        // court.
        play.teamRight[1].position = play.teamLeft[0].position - glm::vec3(0, 0, away);
        return play;
    }

    // A reference, so it shows the state of whichever play was set up last.
    StagePosetion& stage = match.stagePosetion;
    // A member and not a local of Attack, because tests let match.curPosetion point at it and
    // change it later.
    Posetion play;
};

}  // namespace

/// One sees that it is he who stops the shot, not the man who has guarded the shooter until then.
TEST_F(Press, WhoeverIsSentGoesUpWithTheShotAndTheOthersLeaveItToHim) {
    for (const size_t slot : {0, 2, 4}) {
        Attack(slot == 4 ? PlayerActionTypes::fadeaway_l : PlayerActionTypes::jumper);
        Player& guard = *info.me.players[3];
        // He starts only 2 beside the shooter, so the check at the end that he is farther away
        // than the man sent proves that he has made room.
        guard.object().SetWorldPosition(Man(1).object().Position() + glm::vec3(2, 0, 0));
        Run(0.5f);
        Player& man = *info.me.players[slot];
        // Read before Press, which takes its price at once: more than a tenth of the full stamina.
        const float stamina = man.condition.StaminaRatio();
        stage.Press(man);
        EXPECT_LT(man.condition.StaminaRatio(), stamina - 0.1f);
        // The ball has left the shooter's hand as soon as nobody holds it, which is the moment at
        // which the positions are compared.
        Until([this] { return !Holder(); });
        const glm::vec3 body = man.character->object().WorldPosition();
        EXPECT_GT(man.object().Position().y, 0.3f) << "he is in the air when the ball leaves the hand";
        const float away = glm::distance(body, Man(1).object().Position());
        EXPECT_LT(away, 3.5f);
        EXPECT_GT(glm::distance(guard.character->object().WorldPosition(), Man(1).object().Position()), away);
        EXPECT_GE(UntilEnd(), 0);
    }
}

// Each Attack brings the chance back, and Press uses it up.
TEST_F(Press, IsPossibleOnceInEachOfTheirAttacksUntilTheShotIsNear) {
    Attack();
    EXPECT_TRUE(stage.CanPress());
    stage.Press(*info.me.players[1]);
    EXPECT_FALSE(stage.CanPress());
    Attack();
    EXPECT_TRUE(stage.CanPress());
    // The shooter stands for 3 before he shoots, so at 2.5 the shot is still to come, but it is
    // already too late to send anybody.
    Run(2.5f);
    EXPECT_FALSE(stage.CanPress());
    Attack();
    // Guarding alone doesn't use up the chance to press, and in this state the chance of a stop is
    // told as 1.
    stage.guarded = true;
    EXPECT_TRUE(stage.CanPress()) << "he may say who stops what his men wait for";
    EXPECT_EQ(stage.StopChance(*info.me.players[1]), 1);
    Attack();
    // Changed after the play was shown, and it counts without another Show.
    play.freeThrowCount = 1;
    EXPECT_FALSE(stage.CanPress()) << "a basket with a foul always falls";
    Begin(play);
    EXPECT_FALSE(stage.CanPress()) << "his own side attacks";
}

TEST_F(Press, InTheFirstMatchAStopMovesHisSkillsBar) {
    for (const bool first : {true, false}) {
        Tour::bFirstMatch = first;
        Attack();
        Player& man = *info.me.players[1];
        man.condition.ChargeSkill(0.3f);
        stage.Press(man);
        // Forced after Press, which decides the shot itself and would overwrite an earlier value.
        // The stop is then certain.
        stage.bSuccessPoint = false;
        Until([this] { return match.IsPosetionEnded(); });
        // In the first match the stop adds about 0.2 to the 0.3 he had; in others the bar stays
        // where it was.
        EXPECT_NEAR(man.condition.SkillRatio(), first ? 0.5f : 0.3f, 0.05f);
    }
    Tour::bFirstMatch = false;
}

/// Or he would read on his cards which attacks fail.
TEST_F(Press, IsAlsoPossibleWhenTheBallWillBeLost) {
    Attack();
    // Attack has to come first, as it writes into the record of the shooter, and this play has
    // none. Showing the play again makes the change count.
    play.shotPlayerNumber = PlayerNum::None;
    match.Show(play);
    Player& man = *info.me.players[1];
    EXPECT_TRUE(stage.CanPress());
    EXPECT_GT(stage.StopChance(man), 0);
    const int before = man.instantRecord().DEF;
    stage.Press(man);
    EXPECT_EQ(man.instantRecord().DEF, before) << "whoever takes the ball has stopped them";
}

/// The bar over his cards shows this time.
TEST_F(Press, HeSeesHowLongItIsPossibleWhenTheBallWillBeLost) {
    for (const Posetion& lost : PosetionList::Get().list) {
        // Leaves the plays that have no first condition and in which no shot comes.
        if (lost.condition1 != PosetionCondition1::None || lost.UntilShot()) continue;
        Begin(lost);
        // If changes were never possible, this 1 would remain and fail the check below.
        float left = 1;
        // While CanChange holds, the comma stores the time left and yields false, so the clock
        // runs on. Once it no longer holds, the assignment is skipped, and left keeps the last
        // time that was shown.
        Until([&] { return !stage.CanChange() || (left = stage.UntilSettled(), false); });
        EXPECT_NEAR(left, 0, 0.15f) << lost.name;
    }
}

TEST_F(Press, GoodDefendersStopMoreShots) {
    // Returns the share of shots that fall although a man of this defence presses each of them.
    const auto falls = [this](int defence) {
        constexpr int shots = 1000;
        int scored = 0;
        IngameInfo::posetion++;  // another attack, with other offers
        for (int n = 0; n < shots; n++) {
            match.dir = -match.playerDir;
            match.curPosetion = &play;
            stage.InitWithPosetion(play, true);
            Player& man = *info.me.players[1];
            man.stat().match[PlayerStat::Rating::Stat_Defense] = defence;
            // Press costs stamina and a tired man stops less, so without this the later shots
            // would fall more often than the first.
            man.condition.stamina = man.condition.staminaMax;
            stage.Press(man);
            scored += stage.bSuccessPoint;
        }
        return float(scored) / float(shots);
    };
    play = Shot();
    // The weaker man has to let through at least 150 more of the 1000 shots.
    EXPECT_GT(falls(40), falls(120) + 0.15f);
}

/// Else nobody would recognise the men by their cards.
TEST_F(Press, HowFarTheManHasToRunCountsOnlyALittle) {
    using enum PlayerActionTypes;
    // Gives the chance on the card for a man who starts this far away and perhaps moves by a
    // script. Nobody presses here.
    const auto stops = [&](float away, std::vector<PlayerAction> way = {}) {
        play = Shot({{stand, 3, {}}, {jumper, 2, {}}}, away);
        play.teamRight[1].actionList = std::move(way);
        match.dir = -match.playerDir;
        match.Show(play);
        return stage.StopChance(*info.me.players[1]);
    };
    // Set before the first call, since the lambda derives the direction of the attack from it.
    match.playerDir = -1;
    const float beside = stops(2);
    EXPECT_GT(beside, stops(12));
    EXPECT_LT(beside, stops(12) + 0.1f);
    const ActionTarget shooter{Shot().teamLeft[0].position};
    // He starts 12 away but runs to the shooter for 2, while the shooter stands for 3. What counts
    // is where his script has brought him by the shot, not where he starts.
    EXPECT_FLOAT_EQ(stops(12, {{run_forward, 2, shooter}}), beside) << "he will be there by then";
}

/// Also in the first match, in which whoever is behind catches up, even in the last attack, and when he comes from so
/// far that he does harm.
TEST_F(Press, TheOthersFailAsOftenAsHisCardTells) {
    Player& man = *info.me.players[1];
    constexpr int many = 20;
    // Each row holds whether it is the first match, the user's lead, the distance of his man and
    // how many attacks are left.
    for (const auto& [first, lead, away, left] : {std::tuple(false, -3, 2, many),
                                                  {false, 0, 2, many},
                                                  {false, 0, 12, many},
                                                  {true, -3, 2, many},
                                                  {true, 0, 2, many},
                                                  {true, 3, 2, many},
                                                  {true, 0, 2, 1},
                                                  {true, -1, 2, 1},
                                                  {true, 2, 2, 1}}) {
        SCOPED_TRACE(testing::Message() << first << lead << away << left);
        IngameInfo::quater = IngameInfo::MaxQuater();
        // With left at 1 the match is in its last attack, as in the last three rows.
        IngameInfo::totalPosetion = IngameInfo::posetion + left;
        play = Shot({}, float(away));
        play.condition1 = PosetionCondition1::PaintZoneShot;
        Tour::bFirstMatch = first;
        info.me.point = 10 + lead;
        info.other.point = 10;
        constexpr int shots = 2000;
        float told = 0, failed = 0;
        for (int n = 0; n < shots; n++) {
            match.dir = -match.playerDir;
            match.curPosetion = &play;
            stage.InitWithPosetion(play, true);
            man.condition.stamina = man.condition.staminaMax;
            // Read before Press, at full stamina, as the user would see it. Each round adds one
            // 2000th, so the sum is the average of what was told.
            told += match.offers.Get(man).odds / shots;
            stage.Press(man);
            // If 1200 of the 2000 shots fail, this comes to 0.6, and the card must have told
            // between 0.55 and 0.65.
            failed += float(!stage.bSuccessPoint) / shots;
        }
        EXPECT_NEAR(told, failed, 0.05f);
    }
    Tour::bFirstMatch = false;
}

/// The first match stays close, but no card may punish the user for leading.
TEST_F(Press, WhatCardsTellDependsOnTheMenAndNotOnTheScore) {
    Player& man = *info.me.players[1];
    // Both kinds of card: the chance that he stops a shot, and the chance that he makes one for 2
    // points.
    const auto told = [&] { return std::pair(stage.StopChance(man), stage.Chance(man, 2)); };
    for (const bool first : {true, false}) {
        Tour::bFirstMatch = first;
        IngameInfo::quater = 4;
        Attack();
        man.condition.stamina = man.condition.staminaMax;
        const auto usual = told();
        info.me.point = 12;
        EXPECT_EQ(told(), usual);
        info.me.luck = 9;
        EXPECT_EQ(told(), usual);
        IngameInfo::totalPosetion = IngameInfo::posetion + 1;
        EXPECT_EQ(told(), usual) << "nor on the time";
        // Stamina is about the man himself, so it must lower both numbers, which shows that they
        // aren't constant.
        man.condition.stamina = 0;
        EXPECT_LT(told().first, usual.first);
        EXPECT_LT(told().second, usual.second);
        // The next round measures its usual values anew and has to start without this lead and
        // luck.
        info.me.point = 0;
        info.me.luck = 0;
    }
    Tour::bFirstMatch = false;
}

TEST_F(Press, WhoeverIsStoppedWhileHeIsHotIsHotNoMore) {
    for (const bool presses : {false, true}) {
        Attack();
        Player& rival = *stage.shotPlayer;
        if (presses) stage.Press(*info.me.players[1]);
        // Both rounds end in a miss, so that only the press can make the difference.
        stage.bSuccessPoint = false;
        stage.OnFailPoint(rival);
        EXPECT_FALSE(Huddle::IsHot(rival)) << "he has just missed";
        // Takes away the effect of the last miss, so that only his record remains. It is still
        // good enough to be hot unless he was pressed.
        rival.instantRecord().hasMissed = false;
        EXPECT_EQ(Huddle::IsHot(rival), !presses) << "he has hit nearly all, and again";
    }
}

TEST_F(Press, FreeThrowsMakeNobodyHotOrCold) {
    Attack();
    Player& rival = *stage.shotPlayer;
    stage.SimulateFailPoint(rival);
    EXPECT_FALSE(Huddle::IsHot(rival));
    // From here on the same calls count as free throws. One that falls doesn't wipe out the missed
    // shot, and one that fails doesn't cool him.
    play.pointType = PointType::FreeThrow;
    stage.SimulateSuccessPoint(rival);
    EXPECT_FALSE(Huddle::IsHot(rival)) << "his last shot has missed";
    rival.instantRecord().hasMissed = false;
    stage.SimulateFailPoint(rival);
    EXPECT_TRUE(Huddle::IsHot(rival));
}

TEST_F(Press, IsCreditedWithEachMissAsTheRivalsAre) {
    constexpr int shots = 200;
    Player& man = *info.me.players[1];
    play = Shot({}, 2);
    int missed = 0;
    for (int n = 0; n < shots; n++) {
        match.dir = -match.playerDir;
        match.curPosetion = &play;
        stage.InitWithPosetion(play, true);
        man.condition.stamina = man.condition.staminaMax;
        man.playInfo->bSuccessDefense = true;  // a teammate has won his duel, too
        stage.Press(man);
        // Only misses are counted, as his DEF must grow by one for each of them and not for a
        // basket.
        if (stage.bSuccessPoint) continue;
        stage.SimulateFailPoint(*stage.shotPlayer);
        missed++;
    }
    EXPECT_GT(missed, 0);
    // Press and SimulateFailPoint both run for a miss, yet together they may credit him only once.
    EXPECT_EQ(man.instantRecord().DEF, missed);

    match.dir = match.playerDir;
    stage.InitWithPosetion(play, true);
    Player& shooter = *stage.shotPlayer;
    stage.Ask(shooter);
    // Defenders are asked for by a number that starts at 1, while index starts at 0.
    PlayerInstantRecord& guard = stage.GetDefender(shooter.index + 1)->instantRecord();
    guard.Clear();
    stage.SimulateFailPoint(shooter);
    EXPECT_EQ(guard.DEF, 1) << "nobody else has stopped a shot that the user has asked for";
}

TEST_F(Press, OfTheShotsThatHisMenGuardTheFirstOneMisses) {
    // Plays one shot of this worth that nobody presses, and tells whether it falls after Huddle
    // has counted it.
    const auto falls = [this](int points) {
        play = Practice({});  // it scores, unless somebody presses
        play.point = points;
        match.dir = -match.playerDir;
        match.curPosetion = &play;
        stage.InitWithPosetion(play, true);
        Huddle::Count(*stage.shotPlayer, false, points, stage.bSuccessPoint);
        return stage.bSuccessPoint;
    };
    // The user's men guard threes: a two falls as usual, the first three misses, and the next one
    // falls again.
    Huddle::Guard(3);
    EXPECT_TRUE(falls(2));
    EXPECT_FALSE(falls(3));
    EXPECT_TRUE(falls(3));
    info.other.shots = {};  // another quarter
    EXPECT_FALSE(falls(3));
}

TEST_F(Press, NobodyMissesAloneAtTheRing) {
    using enum PlayerActionTypes;
    const ActionTarget ring{{ringX - 2, 0, 0}};
    for (const PlayerActionTypes kind : {layup, dunk_onehand})
        for (const bool scores : {false, true}) {
            SCOPED_TRACE(testing::Message() << NameOf(kind) << (scores ? " in" : " missed"));
            play = Practice({{dribble_run_forward, 1.5f, ring}, {kind, 2, ring}});
            // He starts about 5.8 from the spot of the shot, 5 along the court and 3 across, so he
            // is within 3.5 of the shooter only if he has come on purpose.
            play.teamRight[2].position = {ringX - 7, 0, 3};
            Begin(play);
            // Set after Begin, which decides the result on its own.
            stage.bSuccessPoint = scores;
            Until([this] { return !Holder(); });
            const Player& next = *stage.defense[2];
            // He jumps exactly when the shot is going to miss; beside a basket he stays on the
            // floor and away.
            EXPECT_EQ(next.object().Position().y > 0.3f, !scores);
            EXPECT_EQ(glm::distance(next.character->object().WorldPosition(), Man(1).object().Position()) < 3.5f,
                      !scores);
            EXPECT_GE(UntilEnd(), 0);
        }

    play = Practice({{stand, 3, {}}});  // he only keeps the ball
    play.teamLeft[0].position = {ringX - 2, 0, 0};
    play.teamRight[2].position = {ringX - 5, 0, 3};
    Begin(play);
    stage.bSuccessPoint = false;
    Run(1.1f);
    EXPECT_EQ(stage.defense[2]->object().Position().y, 0) << "there is no shot to go up with";
}
