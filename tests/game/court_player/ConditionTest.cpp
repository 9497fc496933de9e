/*
 * Lets possessions pass for one side and checks how stamina decides who rests and how skills are
 * charged, called and used up. Next stands for one possession: the direction of play turns,
 * OnNextPosetion does its accounting, and then the men on the court may be replaced, so
 * info.me.players can hold others afterwards. Many tests watch slot 2, where a starter and his
 * substitute take turns. A skill goes through three steps: UseSkill queues it in skillPlayers,
 * GetSkillPosetion hands out its play, and SkillFxDone lets others be called again.
 */
#include "game/core/GameProperty.h"
#include "game/records/Ranking.h"
#include "tests/game/court_player/Gym.h"

namespace {

struct ConditionOf : Gym {
    void Next() {
        match.dir = -match.dir;
        info.OnNextPosetion();
        // Goes through a copy, because CheckSubstitution can put another man into info.me.players
        // while the loop is running.
        for (const Ref<Player>& man : std::vector(info.me.players)) man->condition.CheckSubstitution();
    }
    /// The skill that is charged first is that of a teammate, and stays so.
    void ChargeTeammate() {
        Player& mate = *info.me.players[0];
        mate.stat().S_SKILL = 1;
        mate.stat().S_SKILL_COOL = 1000;
        // Still 100 short of the 1000 he needs, so he stays ahead of the others without getting
        // ready during a test.
        mate.condition.skillCoolTime = 900;
    }
    Player& man = *info.me.players[2];
};

}  // namespace

TEST_F(ConditionOf, AStarterPlaysUntilHeIsTiredAndComesBackFresh) {
    Player& sub = *info.me.subPlayers[2];
    const int attack = TacticsOffense::Get(info.me.tacticsOffenseId)->STEMINA_USE;
    const int defence = TacticsDefense::Get(info.me.tacticsDefenseId)->STEMINA_USE;
    // Enough for two attacks and two defences, that is four possessions that cost something.
    man.condition.stamina = man.condition.staminaMax = 2 * (attack + defence);
    man.object().SetActive(true);
    ChargeTeammate();

    // The first possession is free, then four; the substitute's own first one is free, too.
    std::vector<bool> expected(4, true);
    // The fifth Next takes the starter's last stamina and replaces him before it is recorded,
    // hence four times true. The substitute then has that entry, his free possession and all but
    // the last of those he pays for: 1 + 1 + (n - 1) = n + 1.
    expected.insert(expected.end(), size_t(GameInfo::Property()->staminaOfSubPlayer) + 1, false);
    expected.insert(expected.end(), 4, true);
    std::vector<bool> starts;
    while (starts.size() < expected.size()) {
        Next();
        starts.push_back(info.me.players[2] == &man);
        EXPECT_TRUE((starts.back() ? man : sub).object().OwnActive());
    }
    EXPECT_EQ(starts, expected);
    EXPECT_EQ(man.condition.staminaMax, 2 * (attack + defence));
}

TEST_F(ConditionOf, NeverMoreThanTwoStartersRestAndTheBestOneLast) {
    const auto starts = [](const Ref<Player>& man) { return !man->bSubPlayer; };
    const auto rating = [](const Ref<Player>& man) { return man->stat().Overall(); };
    // A copy of the five who begin, as the list itself changes with each substitution.
    const std::vector<Ref<Player>> starters = info.me.players;
    // Makes one of them clearly the best, so that it is certain who has to be the last to rest.
    starters[3]->stat().STAT.fill(99);
    int stamina = 0;
    for (const Ref<Player>& one : starters) stamina += one->stat().STAMINA;
    for (const Ref<Player>& one : starters) {
        one->stat().STAMINA = stamina / 5;  // else a good man may tire early by chance
        one->condition.Begin();
    }
    std::vector<Ref<Player>> rested;
    int resting = 0;
    for (int possession = 1; possession <= 80; possession++) {
        Next();
        const auto on = std::ranges::count_if(info.me.players, starts);
        EXPECT_GE(on, 3);
        resting += int(5 - on);
        // Notes the starters in the order in which they are first missing, so the back of the list
        // is the one who held out longest.
        for (const Ref<Player>& one : starters)
            if (!std::ranges::count(info.me.players, one) && !std::ranges::count(rested, one)) rested.push_back(one);
        EXPECT_TRUE(rested.empty() || possession > 16) << "in the first fifth of the match";
    }
    ASSERT_EQ(rested.size(), 5u);
    EXPECT_EQ(rested.back(), std::ranges::max(starters, {}, rating));
    // 80 possessions with 5 places each make 400. Substitutes have to fill between 7 and 23
    // percent of them, which is 28 to 92.
    EXPECT_NEAR(resting / 400., 0.15, 0.08);
}

TEST_F(ConditionOf, TheBoostRefreshesAllAndBringsAStarterBack) {
    man.condition.stamina = 0;
    man.condition.CheckSubstitution();
    ASSERT_NE(info.me.players[2], &man);
    Next();
    ASSERT_NE(info.me.players[2], &man);
    info.me.bAutoSkill = false;
    for (size_t slot : {0, 1}) info.me.players[slot]->condition.skillCoolTime = 99;
    info.me.players[0]->condition.stamina = 1;
    info.me.players[0]->condition.UseSkill();
    info.me.bStaminaBoost = true;
    info.me.Recharge();
    info.me.players[1]->condition.UseSkill();  // who is called instead takes nothing of it from him
    for (const Ref<Player>& one : info.me.players) EXPECT_GE(one->condition.StaminaRatio(), 1);
    Next();
    EXPECT_EQ(info.me.players[2], &man);

    info.me.bAutoSkill = true;  // nobody stays for a tap
    man.condition.stamina = 0;
    man.condition.CheckSubstitution();
    info.me.Recharge();
    Next();
    // In the first half he had already sat out one possession before the boost, so a single Next
    // brought him back. Here the boost comes right after he has left, and it takes two.
    EXPECT_NE(info.me.players[2], &man) << "he has only just gone";
    Next();
    EXPECT_EQ(info.me.players[2], &man);
}

TEST_F(ConditionOf, NobodyIsReplacedByAMoreTiredMan) {
    info.me.bAutoSkill = true;  // nobody stays for a tap
    const auto isBack = [this] { return info.me.players[2] == &man; };
    for (const bool atOnce : {true, false}) {
        SCOPED_TRACE(atOnce);
        man.condition.stamina = 0;
        man.condition.CheckSubstitution();
        ASSERT_FALSE(isBack());
        Condition& sub = info.me.players[2]->condition;
        for (int n = 0; n < 2; n++) Next();
        const float left = sub.StaminaRatio();
        EXPECT_GT(left, 0.6f);
        // A third is less than the 0.6 or more that his substitute has left, so an ordinary check
        // must not exchange them.
        man.condition.stamina = man.condition.staminaMax / 3;  // a boost has helped him a little
        sub.CheckSubstitution(atOnce);
        EXPECT_EQ(isBack(), atOnce) << "else his substitute plays on";
        for (int n = 0; n < 8 && !isBack(); n++) Next();
        ASSERT_TRUE(isBack());
        // Called back at once, he has to be about as fresh as the man he replaces, although he had
        // a third a moment ago. Otherwise he returns later and has at least half by then.
        EXPECT_GE(man.condition.StaminaRatio(), atOnce ? left - 0.05f : 0.5f);
    }
}

TEST_F(ConditionOf, ShotsTireALeaderWhoIsASubstitute) {
    man.condition.Leave();
    Player& sub = *info.me.players[2];
    info.me.leader = &sub;
    const int before = sub.condition.stamina;
    sub.condition.Spend(sub.condition.ShotCost());
    EXPECT_LT(sub.condition.stamina, before);
}

TEST_F(ConditionOf, ToChooseFromTwoSkillsIsEnough) {
    info.me.bAutoSkill = false;
    const auto isReady = [](const Ref<Player>& man) { return man->condition.SkillRatio() >= 1; };
    for (int possession = 1; possession <= 60; possession++) {
        Next();
        EXPECT_LE(std::ranges::count_if(info.me.players, isReady), 2);
    }
    EXPECT_EQ(std::ranges::count_if(info.me.players, isReady), 2);
}

/// Else another one would stand there just as the user taps the glowing card.
TEST_F(ConditionOf, WhoeverCanBeCalledStaysForAWhile) {
    for (const auto& [automatic, atOnce, stays] : {std::tuple(false, false, 4), {true, false, 0}, {false, true, 0}}) {
        info.me.bAutoSkill = automatic;
        man.condition.Begin();
        man.condition.ChargeSkill();
        man.condition.stamina = 0;
        // Begins at -1 because the check that replaces him is counted, too: gone at the first
        // check gives 0, gone at the fifth gives 4. The limit of 10 ends the loop should he never
        // leave.
        int stayed = -1;
        for (; info.me.players[2] == &man && stayed < 10; stayed++) man.condition.CheckSubstitution(atOnce);
        EXPECT_EQ(stayed, stays);
        // Puts him back into slot 2, without which the loop of the next row would end before its
        // first check.
        IngameInfo::StartersBack(info.me);
    }
}

TEST_F(ConditionOf, BonusesAddUp) {
    Player& man = *info.me.subPlayers[0];  // a starter's stamina depends on the others, too
    const int table = man.stat().STAMINA = 30;
    GameInfo::gameType = GameType::Playoff;
    // In the playoffs rank 4 still earns one point of stamina on top of the 30, rank 5 none.
    for (auto [rank, stamina] : {std::pair(4, 31), std::pair(5, 30)}) {
        VX::Data::LeagueRanking.ranking.myRank = rank;
        man.condition.InitStamina();
        EXPECT_EQ(man.condition.stamina, stamina);
    }
    GameInfo::gameType = GameType::Regular;
    info.me.bStaminaBoost = true;
    info.me.Recharge();
    EXPECT_EQ(man.condition.staminaMax, table + 3);
}

TEST_F(ConditionOf, ASkillFillsWaitsAndIsUsedUp) {
    info.me.bAutoSkill = false;
    man.stat().S_SKILL = 1;
    man.stat().S_SKILL_COOL = 3;
    man.condition.stamina = 100;
    ChargeTeammate();
    for (int i = 0; i < 3; i++) {
        EXPECT_FALSE(man.condition.IsAvailableSkill());
        // Not charged yet, so this call has to be without effect; had it queued him, skillPlayers
        // would hold more than one entry below.
        man.condition.UseSkill();
        Next();
    }
    EXPECT_TRUE(man.condition.IsAvailableSkill());
    man.condition.UseSkill();
    EXPECT_EQ(man.condition.skillCoolTime, 0);
    EXPECT_EQ(info.me.skillPlayers.size(), 1u);

    // Another one's skill fills meanwhile, but has to wait.
    Player& other = *info.me.players[0];
    other.stat().S_SKILL = other.stat().S_SKILL_COOL = 1;
    other.condition.stamina = 100;
    Next();
    EXPECT_EQ(man.condition.skillCoolTime, 0);
    EXPECT_GE(other.condition.skillCoolTime, 1);
    EXPECT_FALSE(other.condition.IsAvailableSkill());

    const Posetion* first = man.condition.skillPosetions.front();
    // Taking the play out doesn't free the others yet. The next skill can be called once
    // SkillFxDone has reported that this one is over.
    EXPECT_EQ(info.me.GetSkillPosetion(), first);
    EXPECT_FALSE(other.condition.IsAvailableSkill()) << "while the play of a skill is on";
    man.condition.SkillFxDone();
    EXPECT_TRUE(other.condition.IsAvailableSkill());
}

TEST_F(ConditionOf, TheFirstCallCountsAndWhoeverIsTappedNextStaysReady) {
    info.me.bAutoSkill = false;
    Player& other = *info.me.players[0];
    for (Player* one : {&man, &other}) one->condition.skillCoolTime = one->stat().S_SKILL_COOL;
    man.condition.UseSkill();
    other.condition.UseSkill();
    EXPECT_EQ(info.me.skillPlayers, std::vector<Ref<Player>>{&man});
    EXPECT_EQ(info.me.calledSkills, 1);
    EXPECT_EQ(other.condition.SkillRatio(), 1);
}

/// At the end of a quarter his side may defend twice before it attacks.
TEST_F(ConditionOf, WhoeverIsCalledStaysUntilHisPlayIsOver) {
    info.me.bAutoSkill = false;
    man.condition.skillCoolTime = man.stat().S_SKILL_COOL;
    // Without the free possession his single point of stamina is gone after the first Next, and
    // what keeps him on the court from then on is the waiting skill.
    man.condition.bSkippedFirstPosetionStamina = true;
    man.condition.stamina = 1;
    man.condition.UseSkill();
    for (int possession = 0; possession < 3; possession++) Next();
    EXPECT_EQ(info.me.players[2], &man);
    EXPECT_TRUE(info.me.GetSkillPosetion());
}

/// On the other side of the court a play has the same name.
TEST_F(ConditionOf, NobodyShowsHisSkillTwiceInTheSameWay) {
    std::string last;
    for (int call = 0; call < 30; call++) {
        man.condition.CallSkill();
        const std::string now = man.condition.skillPosetions.back()->name;
        EXPECT_NE(now, last);
        last = now;
    }
}

TEST_F(ConditionOf, AWaitingSkillLeavesAndComesWithItsPlayer) {
    struct Fires : MatchView {
        void SkillFx(Player& player, bool on) override { burns = on ? &player : nullptr; }
        const Player* burns = nullptr;
    } fires;
    fires.Use();
    Player &sub = *info.me.subPlayers[2], &first = *info.me.players[0];
    const Posetion* play = &PosetionList::Get().skillPosetionList[0][0];
    for (Player* one : {&first, &man, &sub}) one->condition.skillPosetions = {play};
    info.me.skillPlayers = {&first, &man};
    man.condition.stamina = 0;
    man.condition.CheckSubstitution();
    // The substitute takes over the very position in the queue, so whoever was called first still
    // comes first.
    EXPECT_EQ(info.me.skillPlayers, (std::vector<Ref<Player>>{&first, &sub}));
    for (const Player* next : {&first, &sub}) {
        // Called for its effect: it moves on to the next one in the queue, and the view is told
        // whose fire to light.
        info.me.GetSkillPosetion();
        EXPECT_EQ(fires.burns, next);
    }
}
