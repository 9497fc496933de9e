/*
 * Checks how a play is set up and decided: who shoots, whether the ball falls, and to whom stops,
 * points and praise are owed. Most tests write a Posetion by hand, pass it through SetUp and read
 * bSuccessPoint, the records and the flags at once, without any time passing. Others use Begin and
 * let the play run until the ball is released or the attack ends. Ratings, tactics, set plays and
 * skills are changed between these calls, and since InitWithPosetion decides the shot, whatever
 * shall influence it has to be set before, and whatever a test wants to force afterwards.
 */
#include "game/core/Tour.h"
#include "game/records/League.h"
#include "game/records/PlayerList.h"
#include "tests/game/court_player/Gym.h"

using Rating = PlayerStat::Rating;

namespace {

/// Sets plays up by hand: the user's side attacks, everybody is worth 60.
struct Stage : Gym {
    Stage() {
        // With equal ratings and no bonus nobody has an edge, so a test has to change only the one
        // value that it is about.
        for (PlayInfo* side : {&info.me, &info.other}) {
            side->defenseBonus = 0;
            for (const Ref<Player>& player : side->players) player->stat().match.fill(60);
        }
        match.dir = match.playerDir = 1;
        IngameInfo::quater = 1;  // other tests may have left a match that ends
        IngameInfo::posetion = 0;
        IngameInfo::totalPosetion = 15;
    }

    // Returns the match's one stage, so the next call changes what an earlier result refers to.
    const StagePosetion& SetUp(const Posetion& play) {
        match.curPosetion = &play;
        match.stagePosetion.InitWithPosetion(play, true);
        return match.stagePosetion;
    }
    // A reference, so that tests can write a rating and later read what a play has made of it.
    int& Of(const Ref<Player>& player, Rating rating) { return player->stat().match[size_t(rating)]; }
};

}  // namespace

TEST_F(Stage, WhoThePlayIsForComesFirstAndTheOthersInTheOrderOfPlays) {
    VX::Data::Deck.option = {2, 0, 1, 3, 4};
    const auto& players = info.me.players;
    info.me.skillPlayer = players[1];
    const StagePosetion& stage = SetUp(Practice({}));
    // Man 1 has the skill and comes first. The rest follow the option order 2, 0, 1, 3, 4, in
    // which he is left out: 2, 0, 3, 4.
    EXPECT_EQ(stage.offense, (std::vector{players[1], players[2], players[0], players[3], players[4]}));
    EXPECT_EQ(stage.defense, info.other.players);
    EXPECT_EQ(stage.shotPlayer, players[1]);
}

TEST_F(Stage, EachMatchShowsTheOrderOfPlay) {
    VX::Data::Deck.option = {2, 0, 1, 3, 4};
    constexpr int matches = 2000, plays = 15;  // as many as nobody is called for
    int mostlyFirst = 0, seldomLast = 0;
    for (int n = 0; n < matches; n++) {
        // What is owed to the men carries over from play to play and evens out the shots, so each
        // match has to start without it.
        info.me.owed = {};
        std::vector<int> shots(5);  // in that order
        for (int played = 0; played < plays; played++) {
            const StagePosetion& stage = SetUp(Practice({}));
            // Whatever the order, all five take part and nobody appears twice.
            EXPECT_TRUE(std::ranges::is_permutation(stage.offense, info.me.players));
            const auto slot = std::ranges::find(info.me.players, stage.shotPlayer) - info.me.players.begin();
            // Turns the slot of the shooter into his place in the order of play. Slot 2 stands
            // first in the option, so his shots count in shots[0], and those of slot 0 in
            // shots[1].
            shots[size_t(std::ranges::find(VX::Data::Deck.option, int(slot)) - VX::Data::Deck.option.begin())]++;
        }
        // The first has to lead alone, while the last may share the lowest number with others.
        mostlyFirst += shots[0] > *std::max_element(shots.begin() + 1, shots.end());
        seldomLast += shots[4] <= *std::ranges::min_element(shots);
    }
    // The order is only a tendency: in up to a tenth of the matches chance may hide it.
    EXPECT_GT(mostlyFirst, matches * 90 / 100);
    EXPECT_GT(seldomLast, matches * 85 / 100);
}

TEST_F(Stage, OneSeesInAQuarterWhoLeads) {
    constexpr int quarters = 2000, plays = 5;  // as many as nobody is called for
    const Ref<Player>& leader = info.me.leader = info.me.players[3];
    info.me.led.man = leader;  // the first shot of a new one is his anyway
    int mostlyHis = 0;
    for (int n = 0; n < quarters; n++) {
        info.me.owed = {};
        int his = 0;
        for (int played = 0; played < plays; played++) his += SetUp(Practice({})).shotPlayer == leader;
        // More than half, which means at least 3 of the 5 shots.
        mostlyHis += 2 * his > plays;
    }
    EXPECT_GT(mostlyHis, quarters * 80 / 100);
}

TEST_F(Stage, PointsAreOwedToWhatHasDecidedThem) {
    Posetion play = Practice({});
    PlayInfo& me = info.me;
    // Scores one basket and returns the running totals, which are never reset. Each expectation
    // below therefore includes the baskets before it.
    const auto score = [&](bool tactics, bool first) {
        SetUp(play);
        // Setting up the play decides this flag itself, so the test has to write it afterwards.
        me.bSuccessTactics = tactics;
        match.stagePosetion.firstOption = first ? match.stagePosetion.shotPlayer : nullptr;
        match.stagePosetion.SimulateSuccessPoint(*match.stagePosetion.shotPlayer);
        return std::tuple(me.setPlayPoints, me.tacticsPoints, me.optionPoints);
    };
    EXPECT_EQ(score(false, false), std::tuple(0, 0, 0));
    // Only the first option has brought this basket; with tactics besides, as in the next line,
    // those take the 2 points and the option keeps its old total.
    EXPECT_EQ(score(false, true), std::tuple(0, 0, 2));
    EXPECT_EQ(score(true, true), std::tuple(0, 2, 2));
    play.isSetPlay = true;
    // A set play takes the points alone, even though tactics and the first option would both claim
    // them.
    EXPECT_EQ(score(true, true), std::tuple(2, 2, 2));

    play.isSetPlay = false;
    // Now the rivals attack, and their miss adds the 2 points of the shot to the 2 that the
    // tactics already had.
    match.dir = -match.playerDir;
    SetUp(play);
    me.bSuccessTactics = true;
    match.stagePosetion.SimulateFailPoint(*match.stagePosetion.shotPlayer);
    EXPECT_EQ(me.tacticsPoints, 4) << "a stop saves what the shot was worth";
}

/// The result page tells whether the man who has turned the match was the user's choice. What tactics have brought
/// doesn't count beside that.
TEST_F(Stage, KnowsWhomTheUserHasChosen) {
    const Posetion play = Practice({});
    PlayInfo& me = info.me;
    StagePosetion& stage = match.stagePosetion;
    // Tells whether the man who put his side ahead was picked by the user, and how much tactics
    // have gained in all.
    const auto score = [&](Player& man) {
        me.point = 0;  // so that this basket is the one that puts his side ahead
        stage.SimulateSuccessPoint(man);
        return std::pair(info.ahead.picked, me.tacticsPoints);
    };
    SetUp(play);
    // Stands for a tap on the shooter. Though the tactics have succeeded too, they get nothing
    // beside his choice.
    stage.asked = stage.shotPlayer;
    me.bSuccessTactics = true;
    EXPECT_EQ(score(*stage.shotPlayer), std::pair(true, 0)) << "he has tapped him";
    for (const bool automatic : {true, false}) {
        Condition& man = me.players[0]->condition;
        me.bSkillActivate = false;
        me.bAutoSkill = automatic;
        man.ChargeSkill();
        // With auto skill the next attack makes the call on its own; otherwise the test makes it,
        // as the user would.
        automatic ? man.OnNextPosetion() : man.UseSkill();
        // What counts is how the call was made, not how the switch stands when the basket falls.
        me.bAutoSkill = !automatic;  // he switches it while the call waits for its play
        ASSERT_TRUE(me.GetSkillPosetion());
        SetUp(play);
        // Takes the called man out at the same time, so that the next round doesn't start with
        // him.
        EXPECT_EQ(score(*std::exchange(me.skillPlayer, nullptr)), std::pair(!automatic, 0))
            << "auto skill calls without him";
    }
    for (const bool advised : {false, true}) {
        SetUp(play);
        me.leader = stage.shotPlayer;
        me.isAdvised = advised;
        EXPECT_EQ(score(*stage.shotPlayer), std::pair(!advised, 0))
            << "a leader whom the game has proposed isn't his choice";
    }
    match.dir = -match.playerDir;
    // The guarded stop comes first, while the total is still 0. The other one then adds the 2
    // points that the user's own guarding has kept from the tactics.
    for (const bool guarded : {true, false}) {
        SetUp(play);
        stage.guarded = guarded;
        me.bSuccessTactics = true;
        stage.SimulateFailPoint(*stage.shotPlayer);
        EXPECT_EQ(me.tacticsPoints, guarded ? 0 : 2);
    }
}

TEST_F(Stage, ATappedShotFallsAsOftenAsItsCardSaysAndCostsStrength) {
    constexpr int shots = 4000;
    const Ref<Player> man = info.me.players[1];
    // A shooter near the overall strength of the rivals has odds that can be measured. At 0 or 1
    // the test would prove little.
    man->stat().match.fill(info.other.Overall - 2);  // neither a sure shot nor a hopeless one
    StagePosetion& stage = match.stagePosetion;
    struct Case {
        bool first;  // his first match, which stays close
        int lead, points;
    };
    for (const auto& [first, lead, points] : {Case{false, 0, 2}, {false, 0, 3}, {true, -5, 2}, {true, 2, 3}}) {
        SCOPED_TRACE(lead);
        Tour::bFirstMatch = first;
        info.me.point = info.other.point + lead;
        Posetion play = Practice({});
        play.point = points;
        // Offers belong to one attack, so each case gets a new number and with it a new offer.
        IngameInfo::posetion++;
        SetUp(play);
        const float usual = stage.Chance(*man, points);
        // The leader is set only for this comparison and removed again, so that it has no part in
        // the promised odds.
        info.me.leader = man;
        EXPECT_GT(stage.Chance(*man, points), usual) << "his men play for a leader anyway";
        info.me.leader = nullptr;
        const Offers::Offer offer = match.offers.Get(*man);
        // His card offers a shot of one worth. If the play is for the same points, the odds of the
        // offer hold, otherwise his usual chance.
        const float promised = offer.points == points ? offer.odds : usual;
        int fallen = 0;
        for (int n = 0; n < shots; n++) {
            // Being awaited makes the next play his and takes its price in stamina.
            info.me.awaited = man;
            fallen += SetUp(play).bSuccessPoint;
            EXPECT_LT(man->condition.StaminaRatio(), 0.9f);
            EXPECT_EQ(stage.Promised(), promised) << "his card doesn't change its mind";
            // Gives the stamina back. Without it he would tire over the 4000 shots, and the odds
            // would no longer be those of the card.
            stage.TakeBack();
            info.me.awaited = nullptr;
            EXPECT_EQ(man->condition.StaminaRatio(), 1) << "he hasn't shot";
        }
        EXPECT_NEAR(float(fallen) / shots, promised, 0.03f);
    }
    // Twenty points ahead in the first match, which is kept close, is the hardest case for him.
    // Even then a three has to keep a chance of a tenth.
    info.me.point = info.other.point + 20;
    const Posetion play = Practice({});
    SetUp(play);
    EXPECT_GE(stage.Chance(*man, 3), 0.1f) << "no tap is for nothing";
    Tour::bFirstMatch = false;
}

TEST_F(Stage, IsMirroredTowardTheLeftBasket) {
    Posetion play = Practice({});
    play.judge = Posetion::Judge{{1, 0, 2}, 0};
    // The second round repeats the same play toward the other side and must not depend on the
    // first.
    for (int dir : {1, -1}) {
        Begin(play, dir);
        for (size_t n = 0; n < 5; n++) {
            const glm::vec3 written = play.teamRight[n].position;
            const glm::vec3 place = info.other.players[n]->object().WorldPosition();
            // Only x changes its sign. A man written at x 5 and z 2 stands at x -5 and z 2 for the
            // left basket, so the court is mirrored and not turned.
            EXPECT_FLOAT_EQ(place.x, written.x * float(dir));
            EXPECT_FLOAT_EQ(place.z, written.z);
        }
    }
}

TEST_F(Stage, ConditionsDecideByRatings) {
    using C1 = PosetionCondition1;
    using C2 = PosetionCondition2;
    // Both conditions have to hold for a basket. A fixed limit such as 80 looks only at the
    // shooter, whatever the defence is. In a duel a tie goes to the shooter: 70 against 70 scores,
    // 69 against 70 fails and is the one case that counts as a stop.
    struct {
        C1 first;
        C2 second;
        Rating rating;
        int shooter, defence;
        bool scores;
        int stops;
    } cases[] = {
        {C1::None, C2::None, Rating::Stat_BQ, 99, 0, false, 0},
        {C1::Success100, C2::None, Rating::Stat_BQ, 0, 99, true, 0},
        {C1::Athletic80, C2::None, Rating::Stat_Physical, 80, 99, true, 0},
        {C1::Athletic80, C2::None, Rating::Stat_Physical, 79, 0, false, 0},
        {C1::Athletic90, C2::None, Rating::Stat_Physical, 89, 0, false, 0},
        {C1::Dribble_VS_Defense, C2::None, Rating::Stat_Dribble, 70, 70, true, 0},
        {C1::Dribble_VS_Defense, C2::None, Rating::Stat_Dribble, 69, 70, false, 1},
        {C1::Success100, C2::Strength_VS_Defense, Rating::Stat_Power, 70, 70, true, 0},
        {C1::Success100, C2::BQ70, Rating::Stat_BQ, 70, 99, true, 0},
    };
    // A called man would score whatever the conditions say.
    info.me.skillPlayer = nullptr;
    for (const auto& [first, second, rating, shooter, defence, scores, stops] : cases) {
        Posetion play = Practice({});
        play.condition1 = first;
        play.condition2 = second;
        // Defenders are numbered from 1 in a play, so 3 is the man at index 2.
        play.defender1 = play.defender2 = 3;
        for (const Ref<Player>& player : info.me.players) Of(player, rating) = shooter;
        const Ref<Player>& defender = info.other.players[2];
        Of(defender, Rating::Stat_Defense) = defence;
        // The record would otherwise still hold the stop of an earlier case.
        defender->instantRecord().Clear();
        EXPECT_EQ(SetUp(play).bSuccessPoint, scores) << int(first) << ' ' << int(second) << ' ' << shooter;
        EXPECT_EQ(defender->instantRecord().DEF, stops);
        EXPECT_EQ(info.other.bSuccessDefense, stops > 0);
        // Setting up the next play doesn't have to clear this flag, so the test does.
        info.other.bSuccessDefense = false;
    }
}

TEST_F(Stage, WhoeverTakesTheBallHasMadeAStop) {
    const Posetion play = Practice({});
    SetUp(play);
    Player& thief = *info.other.players[1];
    const int before = thief.instantRecord().DEF;
    match.stagePosetion.OnStop(&thief);
    // Within one play the second call for the same man must not count again.
    match.stagePosetion.OnStop(&thief);  // now he also catches it
    EXPECT_EQ(thief.instantRecord().DEF, before + 1);
}

TEST_F(Stage, TacticsArePraisedOnlyForWhatTheyHaveDecided) {
    Posetion play = Practice({});
    play.condition1 = PosetionCondition1::Dribble_VS_Defense;
    play.defender1 = 1;
    // The shooter has 60. A defence of 61 wins without the bonus, so the tactics get no praise; 60
    // wins only through the 6 added; and 60 with no bonus is a tie, which the shooter wins.
    for (const auto& [defence, bonus, decided] : {std::tuple(61, 6, false), {60, 6, true}, {60, 0, false}}) {
        Of(info.other.players[0], Rating::Stat_Defense) = defence;
        info.other.defenseBonus = bonus;
        SetUp(play);
        EXPECT_EQ(info.other.bSuccessTactics, decided) << defence << " + " << bonus;
    }

    play.condition1 = PosetionCondition1::ThreePoint;
    play.pointType = PointType::ThreePoint;
    const auto helps = [](const auto& tactic) { return tactic->GetBuffValueIf(PointType::ThreePoint) > 0; };
    // Picks an offence that does nothing for threes, so it can't be what has decided a basket.
    info.me.tacticsOffenseId = (*std::ranges::find_if_not(TacticsOffense::list, helps))->KEY;
    // Makes the user's men clearly better, so that their baskets come from their own strength.
    for (const Ref<Player>& man : info.me.players) man->data->statIncrement.fill(40);
    for (int n = 0; n < 100; n++) {
        SetUp(play);
        EXPECT_FALSE(info.me.bSuccessTactics) << "the better man scores";
    }
}

TEST_F(Stage, ADefenderWhoWinsStopsEverySecondShot) {
    Posetion play = Practice({});
    play.condition2 = PosetionCondition2::BQ_VS_Defense;
    // Index 0 holds this defender, who wins every duel here with 99 against 60.
    play.defender2 = 1;
    Of(info.other.players[0], Rating::Stat_Defense) = 99;
    int scored = 0;
    for (int n = 0; n < 2000; n++) scored += SetUp(play).bSuccessPoint;
    // About half of the 2000 fall. Pure chance deviates by some 22, so a margin of 100 lets the
    // test fail only when the rate has changed.
    EXPECT_NEAR(scored, 1000, 100);
    // Each duel he wins is credited, also when the shot falls all the same.
    EXPECT_EQ(info.other.players[0]->instantRecord().DEF, 2000);
}

TEST_F(Stage, MismatchesCutADefenceOnceAndForTheMatch) {
    constexpr int centre = 1, forward = 2, guard = 3;
    struct {
        PosetionCondition4 big;
        PosetionCondition5 quick;
        // The rating starts at 80 and isn't reset between the steps, so their order matters. A new
        // cut counts from 80 and not from the last value: 77 is followed by 78. Where the
        // positions are no mismatch of the kind asked for, as with two forwards, the earlier value
        // stays.
        int shooter, defender, defence;
    } steps[] = {{{}, PosetionCondition5::MissMatchA_Def97, guard, centre, 77},
                 {{}, PosetionCondition5::MissMatchA_Def98, guard, centre, 78},
                 {{}, PosetionCondition5::MissMatchA_Def97, forward, forward, 78},
                 {{}, PosetionCondition5::Defense98, forward, forward, 78},
                 {PosetionCondition4::MissMatchB_Def98, {}, guard, centre, 78},
                 {{}, PosetionCondition5::MissMatchA_Def97, guard, centre, 77},
                 {PosetionCondition4::MissMatchB_Def98, {}, centre, guard, 78}};
    const Ref<Player>& defender = info.other.players[4];
    Of(defender, Rating::Stat_Defense) = 80;
    for (const auto& step : steps) {
        Posetion play = Practice({});
        play.condition4 = step.big;
        play.condition5 = step.quick;
        // Both point at the man at index 4, so whichever of the two conditions is set applies to
        // him.
        play.defender3 = play.defender4 = 5;
        for (const Ref<Player>& player : info.me.players) player->stat().POSTION = step.shooter;
        defender->stat().POSTION = step.defender;
        SetUp(play);
        EXPECT_EQ(Of(defender, Rating::Stat_Defense), step.defence);
    }
    // Undoes only the last step. The 77 left by the one before it returns, and not the 80 of the
    // beginning.
    match.stagePosetion.TakeBack();
    EXPECT_EQ(Of(defender, Rating::Stat_Defense), 77) << "the last play has been replaced";
}

TEST_F(Stage, ASetPlaysOwnRateDecides) {
    Posetion play = Practice({});
    play.isSetPlay = true;
    const auto known = VX::Data::SetPlay.list[5];
    // Whatever level the set play has, its shot is now sure, for two points as well as for three.
    for (const auto& row : VX::Data::SetPlay.lvTable) row->pos_2p = row->pos_3p = 100;
    info.me.curSetPlayIndex = info.other.curSetPlayIndex = known->id;
    // Without a set play this condition lets no shot fall, so the basket can only come from the
    // rate.
    play.condition1 = PosetionCondition1::None;
    EXPECT_TRUE(SetUp(play).bSuccessPoint);
    EXPECT_TRUE(known->bSuccess);

    known->bSuccess = false;
    // The rivals play a set play with the same id. It scores too, but the mark on the user's own
    // must stay untouched.
    match.dir = -match.playerDir;
    EXPECT_TRUE(SetUp(play).bSuccessPoint);
    EXPECT_FALSE(known->bSuccess);  // it was the opponent's

    // With this index the shot fails even under Success100, which would otherwise always score. A
    // set play doesn't fall back on the conditions.
    info.other.curSetPlayIndex = 99;
    play.condition1 = PosetionCondition1::Success100;
    EXPECT_FALSE(SetUp(play).bSuccessPoint);
}

/// Once the ball flies, his call is for the next attack, and he doesn't burn before the shot has missed. What the
/// result says of his set play is what one has seen.
TEST_F(Stage, WhoeverIsCalledBeforeTheBallLeavesHisHandsScores) {
    using enum PlayerActionTypes;
    // Stands in for the cards on the screen and remembers whether the last effect on one of the
    // user's men was switched on or off.
    struct Cards : MatchView {
        void SkillFx(Player& man, bool on) override {
            if (man.IsUser()) isNext = on;
        }
        bool isNext = false;
    } cards;
    cards.Use();
    // Otherwise a charged skill could be used without the call that the test makes.
    info.me.bAutoSkill = false;
    const auto known = VX::Data::SetPlay.list[5];
    // No set play scores by itself any more, so each basket below is the work of the call.
    for (const auto& row : VX::Data::SetPlay.lvTable) row->pos_2p = row->pos_3p = -100;
    info.me.curSetPlayIndex = known->id;
    const auto isInAir = [this] { return Man(1).object().Position().y > 0.5f; };
    const auto isReleased = [this] { return !Holder(); };
    constexpr int dunk = 1, three = 4;  // skills, of two points and of three
    // Each case names the shot, the moment of the call and whether the call still counts for this
    // shot. The last two differ in points: a skill of three with a basket of two, and the reverse.
    const struct {
        PlayerActionTypes shot;
        std::function<bool()> called;
        bool scores;
        int skill = dunk, point = 2;
    } cases[] = {{jumper, [] { return true; }, true},
                 {dunk_onehand, isInAir, true},
                 {jumper, isReleased, false},
                 {jumper, [] { return true; }, true, three},
                 {jumper, [] { return true; }, true, dunk, 3}};
    for (const auto& [shot, called, scores, skill, point] : cases) {
        SCOPED_TRACE(int(shot));
        const int before = info.me.point;
        Posetion play = Practice({{run_forward, 0.6f, ActionTarget{{18.5f, 0, 1.5f}, 0}}, {shot, 3, {}}});
        play.isSetPlay = true;
        play.point = point;
        Begin(play);
        Run(0.5f);
        ASSERT_GT(Until(called), 0);
        // Cleared just before the call, so that the value read below comes from this call alone.
        cards.isNext = false;
        Player& shooter = Man(1);
        shooter.stat().S_SKILL = skill;
        shooter.condition.ChargeSkill();
        shooter.condition.UseSkill();
        ASSERT_FALSE(match.IsPosetionEnded());
        // His card lights up at once while he still has the ball. After the release it stays dark
        // until the shot has missed.
        EXPECT_EQ(cards.isNext, scores);
        UntilEnd();
        EXPECT_EQ(info.me.point > before, scores);
        // The set play counts as a success together with the basket, although its own rate would
        // have failed.
        EXPECT_EQ(known->bSuccess, scores);
        Run(2);  // the next attack has begun
        // The call is still open if it came too late, or if the basket wasn't worth what the skill
        // promises. In the first two cases it is used up, and the card is dark.
        EXPECT_EQ(cards.isNext, !scores || skill == three || point == 3)
            << "a call brings the basket that his card promises";
        // An open call would give the next case a sure shot of its own.
        info.me.skillPlayers.clear();
        shooter.condition.skillPosetions.clear();
    }
}

/// His present shot doesn't become a sure one besides: a call is worth one basket.
TEST_F(Stage, WhenTheShooterIsCalledHisSkillTakesThePlaceOfHisShot) {
    const Posetion play = Practice({{PlayerActionTypes::stand, 3, {}}, {PlayerActionTypes::jumper, 2, {}}});
    IngameInfo::posetion = 1;
    Begin(play);
    Run(0.5f);
    Man(1).hands.DetachBall(false);  // as in a pass, which his play waits for
    // He is called while the ball is on its way, and the change must wait until he has it again.
    Man(1).condition.ChargeSkill();
    Man(1).condition.UseSkill();
    Man(1).hands.GetPass();
    Run(0.5f);
    // Another play has replaced the one shown, with the same man as its shooter.
    EXPECT_NE(match.curPosetion, &play);
    EXPECT_TRUE(match.stagePosetion.IsSkill());
    EXPECT_EQ(match.stagePosetion.shotPlayer, &Man(1));
    EXPECT_TRUE(info.me.skillPlayers.empty()) << "nothing is left of his call for the next attack";
}

TEST_F(Stage, WhoeverIsCalledWhenHeIsFouledThrowsWell) {
    const Ref<Player>& fouled = info.me.players[2];
    // With a rating of 1 nobody would hit twenty free throws in a row by himself.
    for (const Ref<Player>& player : info.me.players) player->stat().match.fill(1);
    fouled->condition.skillCoolTime = fouled->stat().S_SKILL_COOL;
    fouled->condition.UseSkill();
    for (int n = 0; n < 20; n++) {
        // Named again before each throw, since setting up the play reads him from the match.
        match.freeThrowPlayer = fouled;
        EXPECT_TRUE(SetUp(PosetionList::Get().posetionFreeThrow).bSuccessPoint);
    }
}

TEST_F(Stage, EachSidePlaysASetPlayAsWellAsItHasLearntIt) {
    Posetion play = Practice({});
    play.isSetPlay = true;
    // Level 2 always scores and any other level never does, so the result tells which level was
    // read.
    for (const auto& row : VX::Data::SetPlay.lvTable)
        row->pos_2p = row->pos_3p = row->lv == 2 ? 200 : -100;  // whatever luck adds
    // A copy with the same id but a level of its own. Reading the level from the wrong side would
    // go unnoticed if both shared one object.
    const auto known = VX::Data::SetPlay.list[0], theirs = std::make_shared<VX::Data::SetPlayInfo>(*known);
    VX::Data::League.oppInfo->setplay = {theirs};
    info.me.curSetPlayIndex = info.other.curSetPlayIndex = known->id;
    for (const bool mine : {true, false}) {
        match.dir = mine ? match.playerDir : -match.playerDir;
        for (const auto& [learnt, other] : {std::pair(known, theirs), {theirs, known}}) {
            learnt->level = 2, other->level = 1;
            // In each of the four rounds just one side has level 2. The shot falls only if that is
            // the side which attacks.
            EXPECT_EQ(SetUp(play).bSuccessPoint, mine == (learnt == known));
        }
    }
}

TEST_F(Stage, OffencesHelpTheirKindOfShot) {
    Posetion play = Practice({});
    play.condition1 = PosetionCondition1::ThreePoint;  // the play's own kind counts, whatever it is called
    play.pointType = PointType::TwoPoint;
    // So large that any help makes the shot sure, at every level of the tactics.
    for (const auto& level : VX::Data::TacticsOff.lvTable) level->pos = 1000;
    // The buff of a tactic is the kind of shot plus one. The first helps twos, as this play is,
    // and the second only shots from the paint.
    for (const auto& [buff, scores] :
         {std::pair(PointType::TwoPoint + 1, true), std::pair(PointType::PaintZone + 1, false)}) {
        const auto tactic = std::ranges::find(TacticsOffense::list, buff, &TacticsOffense::BUFF);
        ASSERT_NE(tactic, TacticsOffense::list.end());
        info.me.tacticsOffenseId = (*tactic)->KEY;
        int scored = 0;
        for (int n = 0; n < 100; n++) scored += SetUp(play).bSuccessPoint;
        // With help all 100 must fall. Without it a single miss is enough, since some may fall
        // anyway.
        EXPECT_EQ(scored == 100, scores);
    }
}

TEST_F(Stage, SomebodyGetsAMissedBallEvenWhenAllAreFarAway) {
    Posetion play = Practice({{PlayerActionTypes::jumper, 2, {}}});
    // Puts all defenders beyond the middle, in the half away from the basket that is attacked.
    for (Posetion::Man& man : play.teamRight) man.position.x = -2;
    Begin(play);
    match.stagePosetion.bSuccessPoint = false;
    UntilEnd();
    // The attack ends before anybody has the ball, so the clock runs on until somebody picks it
    // up.
    Until([this] { return Holder(); });
    ASSERT_TRUE(Holder());
    // It has to be one of the defending side, though they were the ones far away.
    EXPECT_FALSE(match.stagePosetion.Attacks(*Holder()));
}

TEST_F(Stage, ABlockedBallGoesToATeammateOfTheBlocker) {
    // These plays from the list end in a block. Both directions are tried, as the ball has to find
    // a man on either side.
    for (int play = 146; play <= 150; play++)
        for (int dir : {1, -1}) {
            Begin(*PosetionList::Get().Find(std::to_string(play)), dir);
            UntilEnd();
            ASSERT_TRUE(Holder()) << play;
            EXPECT_FALSE(match.stagePosetion.Attacks(*Holder())) << play;
        }
}

TEST_F(Stage, WhoeverDecidesTheMatchIsItsHero) {
    const auto& men = info.me.players;
    const Posetion play = Practice({});
    // By points alone he would be the winner, far ahead of the man who scores last.
    men[2]->playerPoint = 30;
    for (const bool decides : {false, true}) {
        Begin(play);
        // Set after Begin, as is the scorer, so that starting the play can't overwrite them.
        match.decides = decides;
        match.stagePosetion.scorer = men[4];
        match.stagePosetion.ShowWinners(true);
        EXPECT_EQ(match.stagePosetion.winner, men[decides ? 4 : 2]);
    }
}
