/*
 * Plays whole matches by the game's own rules and checks scores, turns, skills, taps, clutch time
 * and saved matches. The Match fixture is also the view that the match reports to: its overrides
 * count and record what they are told, and tests compare that with the state in info and match.
 * Many tests call Start and then PlayUntil, which settles possessions early and steps the loop
 * until a condition holds. Where the moment inside a play matters, they step frame by frame
 * instead. Saved adds a stored match, whose SAVE text its tests reload or change. Much of the
 * state is static and outlives a match.
 */
#include <numeric>

#include "engine/core/Log.h"
#include "engine/services/Calendar.h"
#include "game/core/Tour.h"
#include "game/match/Commentary.h"
#include "game/match/Huddle.h"
#include "game/match/IngameSave.h"
#include "game/records/Competitions.h"
#include "game/records/League.h"
#include "game/records/PickupGame.h"
#include "game/records/PlayerList.h"
#include "tests/game/court_player/Gym.h"

namespace {

// Sums over GetPlayers, not just over the five in players, so points of men who have been replaced
// count as well. Tests compare the sum with the side's own point counter; they agree only if a
// basket was booked equally in both.
int PointsOf(const PlayInfo& side) {
    int points = 0;
    for (const Ref<Player>& player : side.GetPlayers()) points += player->instantRecord().PTS;
    return points;
}

/// Matches as the court shows them, but for the time that plays take: each ends as soon as it has begun.
struct Match : Gym, MatchView {
    // Use puts this fixture in place as the view before a match can call back. The state is set to
    // Playing here only once, so tests that play on after a finished match set it again
    // themselves.
    Match() {
        Use();
        GameInfo::state = GameState::Playing;
        GameInfo::gameType = GameType::Regular;
    }
    ~Match() override { GameInfo::state = GameState::Ready; }

    // The possession counts are made before the match starts, with the game type already in place.
    // Start doesn't itself touch GameInfo::state, ratings or stamina, so a test that starts
    // several matches has to set those again where they matter.
    void Start(int gameType = GameType::Regular) {
        GameInfo::gameType = gameType;
        match.MakePosetionCount();
        match.OnGameStart(0);
    }
    /// Nobody calls a skill unasked, and the user's side has neither set plays nor free throws.
    PlayInfo& StartPlain() {
        Start();
        PlayInfo& me = info.me;
        me.bAutoSkill = info.other.bAutoSkill = false;
        // Emptied after Start, so that nothing planned there is left to take over an attack which
        // the test wants for itself.
        me.posetionSetPlayQuater = me.posetionFreeThrowQuater = me.posetionFreeThreeThrowQuater = {};
        return me;
    }
    /// False when that never happens.
    bool PlayUntil(const std::function<bool()>& happens) {
        // 20000 steps of 0.3 seconds are 6000 seconds, so a condition that never comes true gives
        // false instead of a hang. It is asked after a step, not before the first one: even if it
        // holds already, one more step is played, and a possession may end in it.
        for (int frames = 0; frames < 20000; frames++) {
            // A possession that has ended is left alone, since ending it again would mean nothing;
            // the loop just steps until the next one is on.
            if (!match.IsPosetionEnded()) Settle();
            Loop::Step(0.3f);
            if (happens()) return true;
        }
        return false;
    }
    void Settle() {
        StagePosetion& stage = match.stagePosetion;
        // Without a shooter there is neither a basket nor a miss to report, so the possession
        // itself is ended, half a second from now.
        if (!stage.shotPlayer) return match.OnPosetionEnd(0.5f);
        if (info.me.skillPlayer) std::exchange(info.me.skillPlayer, nullptr)->condition.SkillFxDone();  // as shots do
        // Whether the shot falls has been decided before and stands in bSuccessPoint; here it is
        // only reported early. So a test can read the flag, or set it, before it settles the play.
        stage.bSuccessPoint ? stage.OnSuccessPoint(*stage.shotPlayer) : stage.OnFailPoint(*stage.shotPlayer);
    }
    bool PlayToTheEnd() {
        return PlayUntil([] { return GameInfo::IsGameOver(); });
    }

    // True holds the match in the break between quarters and false lets it go on, so away works as
    // a switch in the middle of a match.
    bool HoldBreak() override { return away; }
    // Keeps the highest skill points among the men who are ready. As offered stays 0 if nobody
    // asks, a test first gets somebody ready when it wants to tell a question from silence.
    bool AskWhoShoots() override {
        for (const Ref<Player>& man : info.me.players)
            if (man->condition.IsAvailableSkill()) offered = std::max(offered, man->condition.SkillPoint());
        return false;
    }
    void OnGameEnd() override { ends++; }
    void OnAttack(bool, const std::vector<Ref<Player>>& attackers) override {
        const bool begins = IngameInfo::posetion == 0;  // with a jump ball
        // Adds one if the man with the ball isn't among the attackers. If nobody has it, the count
        // is 0 as well, which is the case this is for. The opening attack is excused.
        ballless += !begins && std::ranges::count(attackers, match.FindBallPlayer()) == 0;
    }
    void Income(const std::vector<int>&, int, int) override { incomes++; }
    void ShowLastSeconds(float) override { clocks += IngameInfo::IsLast(); }
    // Keeps the latest news only. A missed throw is told with 0 points, so a test that waits for
    // news sets told to -1 first.
    void ShowNotice(Player&, Notice, int point) override { told = point; }
    void OnPosetionEnd() override {
        // A set, so several ends of one possession, as in a series of free throws, count once.
        // Possession 0, the jump ball, is left out because the possession counts don't include it.
        if (IngameInfo::posetion > 0) shown[IngameInfo::quater].insert(IngameInfo::posetion);
    }
    void ShowSkipped(int possessions, int, int) override { skipped.push_back(possessions); }
    void ShowStaminaUse(Player&, int) override { costs++; }
    void SkillFx(Player& player, bool on) override {
        on ? void(burning.insert(&player)) : void(burning.erase(&player));
    }
    // Keeps the reply instead of calling it, like a server that doesn't answer. A test sees the
    // request by unanswered being filled, and can call it later as an answer that comes too late.
    void GainClutchIncome(int goals, std::function<void(int)> reply) override {
        clutchGoals = goals;
        unanswered = std::move(reply);
    }
    // Goes on at once, so the match continues from within this call and no time passes for the
    // picture of the jump.
    void EndClutchTime(int, std::function<void()> goOn) override {
        jumped = true;
        goOn();
    }

    /// The user's baskets and free throws.
    int Made() const {
        int count = 0;
        for (const Ref<Player>& man : info.me.GetPlayers())
            count += man->instantRecord().FGM + man->instantRecord().FTM;
        return count;
    }

    Offers& offers = match.offers;
    int ends = 0, clocks = 0, incomes = 0, clutchGoals = 0, told = 0;  // the points in the last news
    int ballless = 0;  // attacks of which the screen was told before anybody had the ball
    int offered = 0;   // points of a skill that is ready for the last shot
    size_t costs = 0;
    std::map<int, std::set<int>> shown;  // possessions by quarter
    std::vector<int> skipped;
    std::set<const Player*> burning;  // for their skills
    std::function<void(int)> unanswered;
    bool jumped = false, away = false;
};

}  // namespace

TEST_F(Match, InFiguresOnlyEndsWithAWinnerAndBoxScoresThatAddUp) {
    for (int seed = 0; seed < 300; seed++) {
        Random::Seed(uint64_t(seed));
        clubs.PlayMatch();
        EXPECT_NE(info.me.point, info.other.point);
        for (const PlayInfo* side : {&info.me, &info.other}) {
            EXPECT_EQ(PointsOf(*side), side->point);
            const int regular = std::accumulate(side->pointPerQuater.begin(), side->pointPerQuater.end(), 0);
            // The quarters have to add up to the total only in regular time. After an overtime
            // their sum may differ from it.
            EXPECT_TRUE(regular == side->point || IngameInfo::quater > 4);
        }
    }
}

TEST_F(Match, LuckEvensOut) {
    constexpr int matches = 400;
    double squares = 0;
    for (int seed = 0; seed < matches; seed++) {
        Random::Seed(uint64_t(seed));
        clubs.MakeClubs(75, 75);
        clubs.PlayMatch();
        // Both clubs are rated 75, so leads should scatter around zero, and the root of the mean
        // square measures how widely. Leads of 3, -4 and 5 give 9 + 16 + 25 = 50, and the root of
        // 50 / 3 is about 4.1.
        squares += std::pow(info.Lead(), 2);
    }
    EXPECT_LT(std::sqrt(squares / matches), 7.5);  // nearly 9 with plain dice
}

// Compares several books of the same match: box scores with points, career records with box
// scores, and wins and losses with the result. What is booked twice, or in one place only, makes
// two of them differ.
TEST_F(Match, OnTheCourtIsCountedOnce) {
    Start();
    ASSERT_TRUE(PlayToTheEnd());
    EXPECT_EQ(PointsOf(info.me), info.me.point);
    EXPECT_EQ(PointsOf(info.other), info.other.point);
    EXPECT_EQ(ends, 1);
    EXPECT_EQ(ballless, 0);
    EXPECT_EQ(UserInfo::regularWin + UserInfo::regularLose, 1);
    EXPECT_EQ(UserInfo::regularWin == 1, info.me.point > info.other.point);
    // Sum is doubled because both sides attack: if it gives 12 for a quarter, 24 different
    // possessions must have been shown.
    for (int quater = 1; quater <= 4; quater++)
        EXPECT_EQ(int(shown[quater].size()), 2 * match.posetionCount[size_t(quater) - 1].Sum());
    for (const Ref<Player>& player : info.me.GetPlayers()) {
        EXPECT_EQ(player->data->record.Regular(), 1);
        EXPECT_EQ(player->data->record.Career().PTS, player->instantRecord().PTS);
    }
    // Whoever played in between, the match must leave no substitute among the five.
    for (const Ref<Player>& player : info.me.players) EXPECT_FALSE(player->bSubPlayer);
}

TEST_F(Match, BeginsNoQuarterBeforeItsPlayerIsBack) {
    away = true;
    Start();
    // This can't come true while away holds, so all 20000 steps are used up on purpose. Afterwards
    // quarter 1 must be complete, and not one possession longer than planned.
    EXPECT_FALSE(PlayUntil([] { return IngameInfo::quater > 1; }));
    EXPECT_EQ(int(shown[1].size()), 2 * match.posetionCount[0].Sum());
    away = false;
    EXPECT_TRUE(PlayToTheEnd());
}

TEST_F(Match, IsNotCountedForWhoIsSoldMeanwhile) {
    Start();
    // Taken before he leaves the list, because his record is read through it at the end.
    const auto sold = info.me.players[1]->data;
    VX::Data::PlayerList.Remove(sold);
    ASSERT_TRUE(PlayToTheEnd());
    EXPECT_EQ(sold->record.Game(), 0);
}

TEST_F(Match, HardlyAnyAttackLooksLikeTheOneBefore) {
    const std::vector<Posetion>& book = PosetionList::Get().list;  // skills and set plays are the clubs' own choice
    int posetion = 0, last = 0, attacks = 0, alike = 0;
    const auto inLastQuater = [&] {
        if (std::exchange(posetion, IngameInfo::posetion) != posetion && posetion > 0) {
            const Posetion* play = match.curPosetion;
            const bool drawn = play >= &book.front() && play <= &book.back();
            attacks += drawn;
            alike += drawn && play->idea == last;
            // Taken from every new play, also from one that wasn't drawn, so alike compares an
            // attack with the one directly before it and not with the last drawn one.
            last = play->idea;
        }
        return IngameInfo::quater == 4;
    };
    for (int matches = 0; matches < 5; matches++) {
        Start();
        ASSERT_TRUE(PlayUntil(inLastQuater));
    }
    EXPECT_GT(attacks, 100);
    // With 150 attacks 150 / 25 is 6, so at most five of them may repeat the idea of the attack
    // before.
    EXPECT_LT(alike, attacks / 25);
}

// Nothing is settled early here. The loop runs in steps of a thirtieth of a second and each shot
// takes its time, so a play that gets stuck shows up as a match without an end or as a line in the
// log, and both fail the test.
TEST_F(Match, IsPlayedOutOnTheCourt) {
    std::string log;
    Log::Listen([&](std::string_view line) { log += std::string(line) + '\n'; });
    for (uint64_t seed : {1, 2, 3}) {
        Random::Seed(seed);
        GameInfo::state = GameState::Playing;
        shown.clear();
        Start();
        // The 3000 seconds allowed for a match count from here, since the clock isn't set back
        // between the seeds.
        const double begin = Clock::now;
        while (!GameInfo::IsGameOver() && Clock::now < begin + 3000) Loop::Step(1 / 30.f);
        EXPECT_TRUE(GameInfo::IsGameOver());
        EXPECT_EQ(PointsOf(info.me), info.me.point);
        EXPECT_EQ(PointsOf(info.other), info.other.point);
        for (int quater = 1; quater <= 4; quater++)
            EXPECT_EQ(int(shown[quater].size()), 2 * match.posetionCount[size_t(quater) - 1].Sum());
    }
    // The listener writes into log, a local variable, so it has to be replaced before the test
    // ends.
    Log::Listen({});
    EXPECT_EQ(log, "");
}

TEST_F(Match, IsAnnouncedByItsKindAndHour) {
    // The hours sit on the borders: 18:59 is still day and 19:00 night, 05:59 still night and
    // 06:00 day. In the playoffs the round chooses the word, 2 for Semi and 3 for Final. An empty
    // greeting means that nothing may be said.
    const struct {
        int gameType, round;
        const char *hour, *greeting;
    } matches[] = {
        {GameType::Regular, 0, "18:59", "Regular_day"},       {GameType::Regular, 0, "19:00", "Regular_Night"},
        {GameType::Regular, 0, "05:59", "Regular_Night"},     {GameType::Playoff, 1, "06:00", "PlayOff_day"},
        {GameType::Playoff, 2, "12:00", "Semi_day"},          {GameType::Playoff, 3, "20:00", "Final_Night"},
        {GameType::Tournament, 0, "23:00", "Tournament_day"}, {GameType::Pickup, 0, "12:00", ""}};
    std::string said;
    GameSound::Say = [&](GameSound::Speech, const std::string& phrase) { said = phrase; };
    for (const auto& [gameType, round, hour, greeting] : matches) {
        said.clear();
        GameInfo::gameType = gameType;
        VX::Data::LeagueGameResult.round = round;
        // Read as local time and stopped there, so the greeting depends neither on the zone nor on
        // the hour in which the test runs.
        Calendar::Stop(*Calendar::Read("2027-01-13 " + std::string(hour) + ":00", Calendar::Zone::Local));
        match.InitGameVoiceActor();
        Run(2);
        EXPECT_EQ(said, greeting);
    }
    // The stopped calendar and the Say hook would outlive the test, and the hook writes into the
    // local said, so both are replaced here.
    Calendar::Resume();
    GameSound::Say = [](GameSound::Speech, const std::string&) {};
}

TEST_F(Match, SidesChangeAndTheOtherOneBegins) {
    // One entry for each quarter, found by quater - 1. The direction turns after the second
    // quarter, while the first attack changes hands every time: the user begins quarters 1 and 3.
    constexpr struct {
        int playerDir;
        bool mine;
    } begin[] = {{1, true}, {1, false}, {-1, true}, {-1, false}};
    Start();
    for (int quater = 1; quater <= 4; quater++) {
        ASSERT_TRUE(PlayUntil([=] { return IngameInfo::quater == quater && IngameInfo::posetion == 1; }));
        EXPECT_EQ(match.playerDir, begin[quater - 1].playerDir);
        EXPECT_EQ(match.IsPlayerTurn(), begin[quater - 1].mine) << quater;
    }
}

TEST_F(Match, TheFirstOneEndsWithAShotFromTheField) {
    Tour::bFirstMatch = true;
    info.me.bAutoSkill = false;
    Start();
    const auto isLeft = [](int possessions) {
        return IngameInfo::quater == 4 && IngameInfo::posetion == IngameInfo::totalPosetion - possessions;
    };
    ASSERT_TRUE(PlayUntil([=] { return isLeft(1); }));
    // A trip to the line becomes due just before the last attack, which is where it would spoil
    // the end.
    info.me.posetionFreeThrowQuater = {{1, 1}};
    ASSERT_TRUE(PlayUntil([=] { return isLeft(0); }));
    EXPECT_TRUE(match.IsPlayerTurn());
    // A count of 1 is allowed: that is a basket with a throw on top, so still a shot from the
    // field.
    EXPECT_LT(match.curPosetion->freeThrowCount, 2) << match.curPosetion->name;
    // The flag is static. If it stayed set, later tests would play a first match, too.
    Tour::bFirstMatch = false;
}

/// Whether he calls everybody who is ready or nobody, it is mostly tight at the end, and until then it is basketball.
TEST_F(Match, TheFirstOneIsCloseHoweverMuchHeCalls) {
    // Looks on at each possession and, if calls is set, calls the first man who is ready. The
    // counters add up over all matches of a pass, which is why the limits below are multiples of
    // matches.
    struct User : MatchView {
        void UpdatePosetion() override {
            const IngameInfo& match = *Find<IngameInfo>();
            const int lead = match.Lead(), left = IngameInfo::totalPosetion - IngameInfo::posetion;
            if (IngameInfo::quater == 4 && left == 4) close += std::abs(lead) <= 3;
            // What follows looks at the others' attacks only. The last attack of quarter 4 is the
            // user's, so with left == 1 the lead is the one that he faces before his final shot.
            if (Manager().IsPlayerTurn()) return;
            const auto isReady = [](const Ref<Player>& man) { return man->condition.IsSkillReady(); };
            const int ready = int(std::ranges::count_if(match.me.players, isReady));
            far += left <= 1 && std::abs(lead) > 6;
            if (IngameInfo::quater == 4 && left == 1) {
                // From 0 to -3 the last shot matters: three behind, a three still ties, and in a
                // tie any basket wins. With a lead of 1 he wouldn't need it.
                decides += lead <= 0 && lead >= -3;
                choices += ready > 1;
            }
            // Leaving when nobody is ready also keeps find_if below from returning the end, which
            // must not be dereferenced.
            if (!calls || ready == 0) return;
            (*std::ranges::find_if(match.me.players, isReady))->condition.CallSkill();
            calledEarly += IngameInfo::quater == 1;
        }
        bool calls = false;
        int far = 0, close = 0, decides = 0, choices = 0, calledEarly = 0;
    };
    Tour::bFirstMatch = true;
    info.me.bAutoSkill = false;
    constexpr int matches = 200, two = 1, three = 4;  // skills of so many points: the last shot offers one of each
    for (const Ref<Player>& man : info.me.GetPlayers()) man->stat().S_SKILL = man->index % 2 ? three : two;
    for (const bool calls : {false, true}) {
        SCOPED_TRACE(calls);
        User user;
        user.calls = calls;
        user.Use();
        PlayerInstantRecord mine, others;
        for (int n = 0; n < matches; n++) {
            clubs.MakeClubs(75, 75);  // other tactics, too
            clubs.PlayMatch();
            for (auto [side, sum] : {std::pair(&info.me, &mine), {&info.other, &others}}) {
                for (const Ref<Player>& man : side->GetPlayers()) {
                    const PlayerInstantRecord& record = man->instantRecord();
                    sum->FGA += record.FGA, sum->FGM += record.FGM;
                    sum->FTA += record.FTA, sum->FTM += record.FTM;
                    sum->TPA += record.TPA;
                }
            }
        }
        // The others have one of the last two possessions of a quarter, so far can rise about once
        // a quarter. For 200 matches that makes some 800 chances, of which at most 80 may be so
        // wide.
        EXPECT_LE(user.far, 4 * matches / 10) << "quarters end with more than two baskets between them";
        EXPECT_GE(user.close, matches * 7 / 10) << "the last minute begins within one basket";
        EXPECT_GE(user.decides, matches * 7 / 10) << "the last shot is his, and he needs it";
        EXPECT_GE(user.choices, matches * 6 / 10) << "men who are ready for it";
        EXPECT_GE(user.calledEarly, calls ? matches : 0) << "one sure shot is soon ready,";
        EXPECT_LE(user.calledEarly, 4 * matches) << "and mostly he has to choose among others";
        const auto part = [](int made, int tried) { return float(made) / float(tried); };
        EXPECT_NEAR(part(mine.FGM, mine.FGA), 0.61f, 0.17f) << "of his shots fall, although called ones never miss";
        EXPECT_NEAR(part(others.FGM, others.FGA), 0.61f, 0.17f) << "of the others' shots fall: no more than of his";
        EXPECT_NEAR(part(others.TPA, others.FGA), 0.5f, 0.12f) << "the others mix both kinds of shots";
    }
    Tour::bFirstMatch = false;
}

TEST_F(Match, TheShotThatHisMenWaitForComesInTheVeryNextAttackAndMisses) {
    // In his first attack of a quarter the user has his men wait for a shot, of 3 points in odd
    // quarters and of 2 in even ones. The next call must then find a play worth just that, and the
    // others' score unchanged.
    struct User : MatchView {
        void UpdatePosetion() override {
            const int awaited = std::exchange(waits, 0), quater = IngameInfo::quater;
            if (awaited > 0) {
                EXPECT_EQ(Manager().curPosetion->point, awaited);
                EXPECT_EQ(Find<IngameInfo>()->other.point, before);
            }
            // exchange stores the quarter and returns the one before, so this goes on just once a
            // quarter, in the first attack that is the user's.
            if (!Manager().IsPlayerTurn() || std::exchange(asked, quater) == quater) return;
            Find<IngameInfo>()->other.shots = {};  // as after a break
            Huddle::Guard(waits = 2 + quater % 2);
            before = Find<IngameInfo>()->other.point;
        }
        int waits = 0, asked = 0, before = 0;
    } user;
    user.Use();
    for (const bool first : {true, false}) {
        Tour::bFirstMatch = first;
        for (int n = 0; n < 50; n++) {
            // A wait left open at the end of one match must not be checked against the first play
            // of the next.
            user.waits = user.asked = 0;
            clubs.PlayMatch();
        }
    }
    Tour::bFirstMatch = false;
}

TEST_F(Match, WhatWaitsIsPlayedInThisOrder) {
    const PosetionList& book = PosetionList::Get();
    Start();
    ASSERT_TRUE(PlayUntil([] { return IngameInfo::posetion == 2; }));
    const Ref<Player>& star = info.me.players[3];
    star->condition.skillPosetions = {&book.skillPosetionList[0][0], &book.skillPosetionList[1][0]};
    info.me.skillPlayers = {star};
    info.me.bAutoSkill = false;
    info.me.posetionSetPlay = {3};
    // The same entry in all three lists makes everything due at the same time, so nothing but the
    // order of precedence decides what comes first.
    info.me.posetionSetPlayQuater = info.me.posetionFreeThrowQuater = info.me.posetionFreeThreeThrowQuater = {{1, 1}};
    // First both skills of the star in their own order, then set play 3, which is entry 2 as the
    // list counts from 0, and at last the two trips to the line.
    const Posetion* expected[] = {&book.skillPosetionList[0][0], &book.skillPosetionList[1][0],
                                  &book.posetionSetPlay[2], &book.list[127], &book.list[128]};
    int possession = 1;
    for (const Posetion* play : expected) {
        // The sides take turns, so the user's five attacks are 3, 5, 7, 9 and 11. The plans are
        // laid in possession 2, in time for the first of them.
        possession += 2;
        ASSERT_TRUE(PlayUntil([&] { return IngameInfo::posetion == possession && !match.IsFoul(); }));
        EXPECT_EQ(match.curPosetion, play) << match.curPosetion->name;
    }
}

TEST_F(Match, WhoeverIsCalledAsAnAttackBeginsPlaysAtOnceAndTheAttackStaysDue) {
    Start();
    PlayInfo& me = info.me;
    me.bAutoSkill = info.other.bAutoSkill = false;
    const std::vector<PlayInfo::DuePoint> due{{1, 1}};
    std::vector<std::string> calls;  // by the announcer
    GameSound::Say = [&](GameSound::Speech, const std::string& phrase) { calls.push_back(phrase); };
    const StagePosetion& stage = match.stagePosetion;
    const auto isDue = [&] { return stage.isSetPlay || match.IsFoul(); };
    int possession = 1;
    for (auto* points : {&me.posetionSetPlayQuater, &me.posetionFreeThrowQuater, &me.posetionFreeThreeThrowQuater}) {
        do {  // in some plays the shot comes at once, too early for a call
            possession += 2;
            ASSERT_TRUE(PlayUntil([&] { return IngameInfo::posetion == possession - 1; }));
            // Laid while the others attack, one possession ahead. All lists are emptied and then
            // just the one under test is filled, so what comes next can't be due for another
            // reason.
            me.posetionSetPlay = {3};
            me.posetionSetPlayQuater = me.posetionFreeThrowQuater = me.posetionFreeThreeThrowQuater = {};
            *points = due;
            ASSERT_TRUE(PlayUntil([&] { return IngameInfo::posetion == possession; }));
            ASSERT_TRUE(isDue());
        } while (!stage.CanChange());
        const auto called = std::ranges::find_if(me.players, [&](auto& man) { return man != stage.shotPlayer; });
        const auto rests = std::ranges::find_if(me.players, [&](auto& man) { return man != *called; });
        // Noted before the call. Changing the play within an attack must neither tire a man who
        // has no part in it nor bring income a second time.
        const int stamina = (*rests)->condition.stamina, paid = incomes;
        calls.clear();
        (*called)->condition.skillCoolTime = (*called)->stat().S_SKILL_COOL;
        (*called)->condition.UseSkill();
        Run(2.5f);  // the ball may just be flying
        EXPECT_TRUE(stage.IsSkill());
        EXPECT_EQ(stage.shotPlayer, *called);
        EXPECT_FALSE(isDue());
        // The skill takes the place of the attack but not its entry in the list, so two
        // possessions later the same kind of attack comes after all.
        EXPECT_EQ(*points, due);
        EXPECT_EQ(IngameInfo::posetion, possession);
        EXPECT_EQ((*rests)->condition.stamina, stamina);
        EXPECT_EQ(incomes, paid);
        EXPECT_EQ(std::ranges::count(calls, Commentary::Call(match.curPosetion->speech)), 1);

        possession += 2;
        ASSERT_TRUE(PlayUntil([&] { return IngameInfo::posetion == possession; }));
        EXPECT_TRUE(isDue());
    }
    GameSound::Say = [](GameSound::Speech, const std::string&) {};
}

TEST_F(Match, WhoeverIsTappedShootsInThisAttackOrElseInTheNext) {
    constexpr int shot = 1, foul = 111, block = 146;
    const StagePosetion& stage = match.stagePosetion;
    for (const int play : {shot, foul, block}) {
        SCOPED_TRACE(play);
        PlayInfo& me = StartPlain();
        ASSERT_TRUE(PlayUntil([this] { return IngameInfo::posetion > 2 && match.IsPlayerTurn(); }));
        // Show gets its play directly, so the number of throws that belongs to it is set by hand.
        match.freeThrowCount = play == foul ? 2 : 0;
        match.Show(PosetionList::Get().list.at(size_t(play) - 1));
        const int possession = IngameInfo::posetion;
        // man is neither the leader, players[0], nor the present shooter: if that is players[1],
        // players[2] is taken instead. Otherwise the tap would change nothing that could be seen.
        const Ref<Player> chosen = me.players[0], man = me.players[stage.shotPlayer == me.players[1] ? 2 : 1];
        // Makes the three his best shot. A fouled man then throws three times, not twice as set
        // above, which the check of the count relies on.
        man->stat().STAT[PlayerStat::Stat_3Point] = 200;
        Huddle::Lead(*chosen);
        ASSERT_TRUE(match.CanAsk());
        match.Ask(*man);
        Run(1);  // the ball may just be flying
        EXPECT_EQ(stage.shotPlayer, man);
        EXPECT_EQ(stage.asked, man);
        EXPECT_EQ(match.IsFoul(), play == foul);
        EXPECT_TRUE(play != foul || match.freeThrowCount == 3) << "he throws for what his card says";
        EXPECT_FALSE(match.CanAsk()) << "one tap counts in each attack";
        const Ref<Player> another = me.players[3];
        match.Ask(*another);
        EXPECT_EQ(stage.shotPlayer, man);

        // The second tap was too late for this attack. It isn't lost: the user's next attack, two
        // possessions on, belongs to that man.
        ASSERT_TRUE(PlayUntil([&] { return IngameInfo::posetion == possession + 2; }));
        EXPECT_EQ(stage.shotPlayer, another);
        ASSERT_TRUE(PlayUntil([&] { return IngameInfo::posetion == possession + 3; }));
        EXPECT_EQ(me.leader, chosen) << "taps don't take his quarter away from him";
    }
}

TEST_F(Match, WhoeverIsTappedTakesTheShotHeIsBestAtAndWhatWasDueStaysDue) {
    constexpr int three = 1, otherThree = 2, andOne = 111, lost = 146;
    const std::vector<Posetion>& book = PosetionList::Get().list;
    const auto near = std::ranges::find_if(book, [](const Posetion& play) {
        return play.pointType == PointType::PaintZone && play.condition1 == PosetionCondition1::PaintZoneShot;
    });
    // Plans number the plays from 1, so one is added to the index here and taken off again where
    // the book is read.
    const int two = int(near - book.begin()) + 1;
    // plan is queued before the tap, left has to be queued after it. In the first case a two is
    // on, but he is best at threes: the planned three is taken out and the two goes back, so {two,
    // three} becomes {two, two}. In the third case the right kind is on already and the plan
    // stays. In the fourth no three is planned, so one comes from elsewhere and the replaced two
    // is added.
    const struct {
        int best, play;
        std::vector<int> plan, left;
    } cases[] = {
        {3, two, {two, three}, {two, two}},     {2, three, {otherThree, two}, {otherThree, three}},
        {3, three, {otherThree}, {otherThree}}, {3, two, {two}, {two, two}},
        {3, lost, {two, three}, {two, lost}},   {2, lost, {three}, {three, lost}},
        {3, andOne, {three}, {andOne}},         {2, andOne, {two}, {andOne}},
    };
    const auto begin = [&](bool mine) {
        Start();
        info.me.Recharge();  // whoever has been tapped in the last match is tired
        info.me.bAutoSkill = info.other.bAutoSkill = false;
        info.me.posetionSetPlayQuater = info.me.posetionFreeThrowQuater = info.me.posetionFreeThreeThrowQuater = {};
        return PlayUntil([&] { return IngameInfo::posetion > 2 && match.IsPlayerTurn() == mine; });
    };
    // A reference to the plan of quarter 1, so that assigning to planned changes what the running
    // match draws from.
    std::vector<int>& planned = info.me.posetion[0];
    for (const auto& [best, play, plan, left] : cases) {
        SCOPED_TRACE(testing::Message() << best << ' ' << play);
        ASSERT_TRUE(begin(true));
        match.Show(book.at(size_t(play) - 1));
        const Ref<Player>& due = match.stagePosetion.shotPlayer;
        Player& man = *info.me.players[due == info.me.players[1] ? 2 : 1];
        man.stat().STAT[PlayerStat::Stat_3Point] = best == 3 ? 200 : 0;
        planned = plan;
        EXPECT_EQ(offers.ShotOf(man), best) << "that stands on his card";
        match.Ask(man);
        Run(1);  // the ball may just be flying
        EXPECT_EQ(match.stagePosetion.shotPlayer, &man);
        EXPECT_EQ(match.curPosetion->point, best);
        EXPECT_EQ(planned, left);
    }
    // Now the man is chosen while the others attack. He is best at threes, so his attack takes the
    // three out of the plan and leaves the twos, and the set play that is due as well has to wait
    // for the attack after it.
    ASSERT_TRUE(begin(false));
    Player& leader = *info.me.players[1];
    leader.stat().STAT[PlayerStat::Stat_3Point] = 200;
    planned = {two, two, two, three};
    info.me.posetionSetPlay = {1};
    info.me.posetionSetPlayQuater = {{1, 0}};
    Huddle::Lead(leader);
    ASSERT_TRUE(PlayUntil([this] { return match.IsPlayerTurn(); }));
    EXPECT_EQ(match.stagePosetion.shotPlayer, &leader);
    EXPECT_EQ(match.curPosetion->point, 3);
    EXPECT_EQ(planned, (std::vector{two, two, two}));

    EXPECT_FALSE(match.curPosetion->isSetPlay);
    ASSERT_TRUE(PlayUntil([this] { return !match.IsPlayerTurn(); }));
    ASSERT_TRUE(PlayUntil([this] { return match.IsPlayerTurn(); }));
    EXPECT_TRUE(match.curPosetion->isSetPlay) << "that can wait";

    for (const bool again : {false, true}) {
        planned = {two, two, two, three};
        Player& man = *info.me.players[match.stagePosetion.shotPlayer == info.me.players[2] ? 3 : 2];
        ASSERT_TRUE(match.CanAsk());
        match.Ask(man);
        Run(1);
        EXPECT_EQ(match.stagePosetion.shotPlayer, &man);
        EXPECT_FALSE(match.curPosetion->isSetPlay);
        // One play leaves the plan for the tapped man, four become three. The set play that he
        // replaces isn't added here, since it has a list of its own.
        EXPECT_EQ(planned.size(), 3);
        ASSERT_TRUE(PlayUntil([this] { return !match.IsPlayerTurn(); }));
        ASSERT_TRUE(PlayUntil([this] { return match.IsPlayerTurn(); }));
        EXPECT_EQ(match.curPosetion->isSetPlay, !again) << "it comes once more, and then not before the next is due";
    }
    EXPECT_EQ(info.me.posetionSetPlay, std::vector{1});
}

/// He doesn't only tip in what a teammate has missed.
TEST_F(Match, WhoeverIsTappedTakesTheFirstShot) {
    constexpr int tippedIn = 107;
    Start();
    info.me.bAutoSkill = info.other.bAutoSkill = false;
    ASSERT_TRUE(PlayUntil([this] { return IngameInfo::posetion > 2 && match.IsPlayerTurn(); }));
    match.freeThrowCount = 0;
    match.Show(PosetionList::Get().list.at(tippedIn - 1));
    const Ref<Player> man = match.stagePosetion.shotPlayer;
    // In this play somebody else shoots before the play's shooter does. Without that the check
    // after the tap would hold from the start and prove nothing.
    ASSERT_NE(match.stagePosetion.FirstShot()->shooter, man.Get());
    match.Ask(*man);
    Run(1);  // the ball may just be flying
    EXPECT_EQ(match.stagePosetion.asked, man);
    EXPECT_EQ(match.stagePosetion.FirstShot()->shooter, man.Get()) << match.curPosetion->name;
}

TEST_F(Match, OneTapBringsOneShotEvenWhenItComesLate) {
    Start();
    info.me.bAutoSkill = info.other.bAutoSkill = false;
    const StagePosetion& stage = match.stagePosetion;
    ASSERT_TRUE(PlayUntil([this] { return IngameInfo::posetion > 2 && match.IsPlayerTurn(); }));
    match.freeThrowCount = 0;
    match.Show(PosetionList::Get().list.front());
    while (match.MayChange()) Run(0.1f);
    // The shot is now too close for another play, yet the possession still goes on. A tap on the
    // shooter has to count for the shot that is coming, so awaited must stay empty.
    ASSERT_FALSE(match.IsPosetionEnded());
    match.Ask(*stage.shotPlayer);
    EXPECT_EQ(stage.asked, stage.shotPlayer);
    EXPECT_FALSE(info.me.awaited) << "he would take the next shot, too";
}

/// The rivals of a beginner shoot for three while they are behind. A foul would leave him nobody to stop.
TEST_F(Match, RivalsWhoAreBehindAreSeldomFouled) {
    constexpr int matches = 150, attacks = 3;
    VX::Data::League.league = 6;
    int fouls = 0, seen = 0;
    for (int n = 0; n < matches; n++) {
        Start();
        ASSERT_TRUE(PlayUntil([&] {
            // Set again in each step, so the others are behind in all their attacks, whatever the
            // baskets before have changed.
            info.me.point = info.other.point + 5;
            // True just in the step in which the number changes, so a foul isn't counted again
            // while its attack goes on.
            const bool begins = std::exchange(seen, IngameInfo::posetion) != IngameInfo::posetion;
            fouls += begins && !match.IsPlayerTurn() && match.HasFoul();
            return IngameInfo::posetion == 2 * attacks;
        }));
    }
    // 150 matches with three attacks of the others make 450, so at most 21 fouls pass.
    EXPECT_LT(fouls, matches * attacks / 20);
}

/// Else the user couldn't learn what his men are good for.
TEST_F(Match, AManAlwaysOffersTheSameKindOfShotAndNeverMoreOnceHeIsMoreTired) {
    Start();
    info.me.bAutoSkill = info.other.bAutoSkill = false;
    // One look at a man's card: how fresh he was, his form, and the odds that he offered. The
    // leader's form counts 1 more, so that a look before he was chosen isn't held against one
    // after it.
    struct Told {
        float stamina, form, odds;
    };
    std::map<const Player*, std::vector<Told>> before;
    int attacks = 0, asTold = 0;
    ASSERT_TRUE(PlayUntil([&] {
        // The only way out of the wait: during attacks the lambda returns false, so the test ends
        // once quarter 4 is reached and nobody can be asked.
        if (!match.IsPlayerTurn() || !match.CanAsk()) return IngameInfo::quater > 3;
        const Ref<Player>& due = match.stagePosetion.shotPlayer;
        asTold += !due || due->stat().BestShot() == match.curPosetion->point;
        for (const Ref<Player>& man : info.me.players) {
            const Offers::Offer& offer = offers.Get(*man);
            EXPECT_EQ(offer.points, man->stat().BestShot());
            const float form = Huddle::Form(*man) + float(info.me.leader == man);
            const Told now{man->condition.StaminaRatio(), form, offer.odds};
            // Compares with every earlier look at the same man. Better odds are fine if his
            // stamina or form has risen, but not if he is more tired and in no better form.
            for (const Told& told : before[man.Get()])
                EXPECT_FALSE(now.stamina < told.stamina && now.form <= told.form && now.odds > told.odds);
            if (offers.Made(*man)) before[man.Get()].push_back(now);
        }
        attacks++;
        return false;
    }));
    EXPECT_GT(attacks, 10);
    EXPECT_GT(asTold, attacks * 3 / 4) << "mostly also without a tap";
}

/// Whatever play is due, and though he is bad at such shots.
TEST_F(Match, WhomTheUserHasChosenIsOnOfferInEachAttackAndShootsWithoutATap) {
    const StagePosetion& stage = match.stagePosetion;
    for (const bool first : {true, false}) {
        Tour::bFirstMatch = first;
        GameInfo::state = GameState::Playing;
        Start();
        info.me.bAutoSkill = info.other.bAutoSkill = false;
        const Ref<Player> leader = info.me.players[2];
        leader->stat().match.fill(40);
        Huddle::Lead(*leader);
        int attacks = 0;
        ASSERT_TRUE(PlayUntil([&] {
            // Renewed in each step, so neither tiredness nor a charged skill can be the reason why
            // his card is on offer or missing.
            leader->condition.stamina = leader->condition.staminaMax;
            leader->condition.ChargeSkill(0);
            if (!match.IsPlayerTurn() || !match.CanAsk()) return IngameInfo::quater > 1;
            attacks++;
            EXPECT_TRUE(offers.IsFree(*leader)) << match.curPosetion->name;
            // Some plays have no shooter at all; those pass. If there is one, it has to be the
            // leader.
            EXPECT_TRUE(!stage.shotPlayer || stage.shotPlayer == leader) << match.curPosetion->name;
            return false;
        }));
        EXPECT_GT(attacks, 4);
    }
    Tour::bFirstMatch = false;
}

TEST_F(Match, InEachAttackThreeOfTheFiveOfferSomething) {
    Start();
    PlayInfo& me = info.me;
    me.bAutoSkill = info.other.bAutoSkill = false;
    const StagePosetion& stage = match.stagePosetion;
    std::map<bool, std::set<std::vector<int>>> seen;
    for (int attacks = 0; attacks < 40; attacks++) {
        const int last = IngameInfo::posetion;
        // Waits for another possession than the last one, past the jump ball, in which a tap has
        // an effect. What it does depends on who attacks.
        ASSERT_TRUE(PlayUntil([&] {
            return IngameInfo::posetion != last && match.TapNow().does != TapDoes::Nothing && IngameInfo::posetion > 0;
        }));
        std::vector<int> free;
        const auto look = [&] {
            free.clear();
            for (const Ref<Player>& man : me.players)
                if (offers.IsFree(*man)) free.push_back(man->index);
            return free;
        };
        ASSERT_EQ(look().size(), 3u);
        const bool mine = match.IsPlayerTurn();
        const auto isSure = [](const Ref<Player>& man) { return man->condition.SkillRatio() >= 1; };
        // A man whose skill is fully charged is left out of this rule and of the comparison below,
        // since his shot doesn't depend on the odds of a card.
        if (mine && stage.shotPlayer && !isSure(stage.shotPlayer)) {
            EXPECT_TRUE(offers.IsFree(*stage.shotPlayer)) << "the play is for him";
        }
        std::set<int> all, offered;
        for (const Ref<Player>& man : me.players)
            if (!isSure(man)) all.insert(offers.ShotOf(*man));
        for (const int index : free) offered.insert(offers.ShotOf(*me.players[size_t(index)]));
        // In the user's attack the free cards must cover every kind of shot that the uncharged men
        // have. If there are both twos and threes among the five, three cards for twos wouldn't
        // do. In defence there is no such rule.
        EXPECT_TRUE(!mine || offered == all) << "threes and twos";
        std::set<float> odds;
        for (const int index : free) {
            const Player& man = *me.players[size_t(index)];
            odds.insert(offers.Get(man).odds);
        }
        // The set is ordered, so its first element is the worst card on offer.
        EXPECT_GT(*odds.begin(), 0.2f) << "nobody would tap such a card";
        const std::vector<int> before = free;
        seen[mine].insert(before);
        Player& tapped = *me.players[size_t(before.back())];
        // Ask chooses a shooter in the user's own attack, Send a defender in the others'. After
        // either of them the same three men must stay on offer for the next second.
        mine ? match.Ask(tapped) : match.Send(tapped);
        Run(1);
        EXPECT_EQ(look(), before) << "he is just reading them";
    }
    for (const bool mine : {true, false}) EXPECT_GT(seen[mine].size(), 1u) << "else he would always tap the same man";
}

/// Though no foul may end the rivals' attacks in the last minute of a quarter.
TEST_F(Match, TheRivalsThrowFreeThrowsAsTheUsersMenDo) {
    const auto thrown = [](const PlayInfo& side) {
        int sum = 0;
        for (const Ref<Player>& man : side.GetPlayers()) sum += man->instantRecord().FTA;
        return sum;
    };
    int mine = 0, theirs = 0;
    for (int seed = 0; seed < 40; seed++) {
        Random::Seed(uint64_t(seed));
        match.SimulateMatch();
        mine += thrown(info.me), theirs += thrown(info.other);
    }
    // Taken over the sums of 40 matches, since a single match has too few throws for a steady
    // ratio. The others may throw between 0.75 and 1.25 times as often.
    EXPECT_NEAR(float(theirs) / float(mine), 1, 0.25f);
}

/// However tired they are, and whoever waits with a skill.
TEST_F(Match, InTheLastMinuteOfAQuarterTwoMenCanAlwaysBeSent) {
    const StagePosetion& stage = match.stagePosetion;
    int attacks = 0;
    for (int seed = 0; seed < 5; seed++) {
        SCOPED_TRACE(seed);
        Random::Seed(uint64_t(seed));
        GameInfo::state = GameState::Playing;
        Start();
        info.me.bAutoSkill = false;
        ASSERT_TRUE(PlayUntil([&] {
            for (const Ref<Player>& man : info.me.players) man->condition.stamina = 0;
            // Looks only at attacks of the others in a last minute, and only while the play can
            // still change. Other steps merely ask whether the match is over.
            if (match.IsPlayerTurn() || !IngameInfo::IsLastMinute() || !match.MayChange())
                return GameInfo::IsGameOver();
            attacks++;
            EXPECT_TRUE(stage.CanPress()) << match.curPosetion->name;
            // Begins with a 0, so max has something to look at even if nobody can be sent. A size
            // of 3 therefore means two men.
            std::vector<float> odds{0};
            for (const Ref<Player>& man : info.me.players)
                if (offers.CanSend(*man) && man->condition.SkillRatio() < 1) odds.push_back(offers.Get(*man).odds);
            EXPECT_GE(odds.size(), 3u);
            EXPECT_GE(std::ranges::max(odds), 0.25f);
            return GameInfo::IsGameOver();
        }));
    }
    EXPECT_GT(attacks, 30);
}

/// Also when the others have a skill for such a shot, or are due to be fouled.
TEST_F(Match, TheNextShotThatHisMenWaitForMisses) {
    int waited = 0;
    for (const int points : {2, 3, 2, 3, 2, 3}) {
        GameInfo::state = GameState::Playing;
        Start();
        Huddle::Guard(points);
        ASSERT_TRUE(PlayUntil([&] {
            const ShotCount& shots = info.other.shots;
            // Speaks only of the time when exactly one shot is booked, which must be a miss. With
            // none or with two tried it says nothing, since later shots may fall.
            EXPECT_TRUE(shots.tried != 1 || shots.made == 0);
            waited += shots.tried == 1;
            return GameInfo::IsGameOver();
        }));
    }
    // If that moment were never seen, the check above would pass without having looked at a shot.
    EXPECT_GT(waited, 0);
}

TEST_F(Match, ANewLeaderHasTheFirstShotUnlessAnotherManIsTapped) {
    const StagePosetion& stage = match.stagePosetion;
    PlayInfo& me = StartPlain();
    const Ref<Player> leader = me.players[2];
    Huddle::Lead(*leader);
    ASSERT_TRUE(PlayUntil([this] { return IngameInfo::posetion > 0 && match.CanAsk(); }));
    EXPECT_EQ(stage.shotPlayer, leader);
    // He shoots because he leads, not because of a tap, so there is no tapped man to name.
    EXPECT_FALSE(match.TapNow().man);
    EXPECT_EQ(stage.Promised(), offers.Get(*leader).odds) << "a tap on him would change his odds";
    const auto isOther = [&](const Ref<Player>& man) { return man != leader && offers.IsFree(*man); };
    // Together with the leader these make up the three cards on offer.
    EXPECT_EQ(std::ranges::count_if(me.players, isOther), 2);
    const Ref<Player> other = *std::ranges::find_if(me.players, isOther);
    match.Ask(*other);
    Run(1);  // the ball may just be flying
    EXPECT_EQ(stage.shotPlayer, other);
    EXPECT_EQ(match.TapNow().man, other);
}

TEST_F(Match, WhatACardOffersStandsFromTheBreakUntilItIsPlayed) {
    const StagePosetion& stage = match.stagePosetion;
    for (int seed = 0; seed < 20; seed++) {
        SCOPED_TRACE(seed);
        Random::Seed(uint64_t(seed));
        PlayInfo& me = StartPlain();
        // Stops at possession 0, where a tap already chooses the shooter of the first attack. The
        // cards that the user sees then are the ones to compare.
        ASSERT_TRUE(PlayUntil([this] { return match.TapNow().does == TapDoes::Shoot && IngameInfo::posetion == 0; }));
        std::vector<std::pair<int, float>> before;
        for (const Ref<Player>& man : me.players) {
            const Offers::Offer& offer = offers.Get(*man);
            before.emplace_back(offer.points, offer.odds);
        }
        ASSERT_TRUE(PlayUntil([] { return IngameInfo::posetion == 1; }));
        for (const Ref<Player>& man : me.players) {
            const Offers::Offer& offer = offers.Get(*man);
            // The odds are compared exactly, although they are floats: the offer has to be the
            // very same one, not one worked out anew. The list was filled in the order of players,
            // so index finds the man again.
            EXPECT_EQ(std::pair(offer.points, offer.odds), before[size_t(man->index)]);
        }
        // Over 20 seeds each of the five places is tapped four times.
        const int tapped = seed % 5;
        match.Ask(*me.players[size_t(tapped)]);
        Run(1);  // the ball may just be flying
        EXPECT_EQ(stage.asked, me.players[size_t(tapped)]);
        EXPECT_EQ(std::pair(match.curPosetion->point, stage.Promised()), before[size_t(tapped)]);
    }
}

TEST_F(Match, WhoIsTappedTooLateTakesTheShotThatHisCardOffered) {
    const StagePosetion& stage = match.stagePosetion;
    PlayInfo& me = StartPlain();
    ASSERT_TRUE(PlayUntil([this] { return match.IsPlayerTurn() && match.CanAsk(); }));
    const Ref<Player> man = *std::ranges::find_if(me.players, [&](const auto& one) { return offers.IsFree(*one); });
    // A copy, because it is compared with a shot that comes only after the others' next attack.
    const Offers::Offer offer = offers.Get(*man);
    while (match.MayChange()) Loop::Step(frameTime);
    // The loop above has stopped in the first frame in which the play can't change any more. It
    // steps by single frames and settles nothing, or the possession could be over by now. So this
    // tap counts for his next attack.
    match.Ask(*man);
    ASSERT_TRUE(PlayUntil([this] { return !match.IsPlayerTurn(); }));
    // Half the stamina would give worse odds if they were worked out again. What the card promised
    // has to hold all the same.
    man->condition.stamina /= 2;
    ASSERT_TRUE(PlayUntil([this] { return match.IsPlayerTurn(); }));
    ASSERT_EQ(stage.asked, man);
    EXPECT_EQ(std::pair(stage.Worth(), stage.Promised()), std::pair(offer.points, offer.odds));
}

TEST_F(Match, WhoIsTappedTooLateTakesAThreeWhenOnlyThatHelps) {
    const StagePosetion& stage = match.stagePosetion;
    PlayInfo& me = StartPlain();
    for (const Ref<Player>& man : me.players) man->stat().STAT[PlayerStat::Stat_3Point] = 0;
    // The user's last attack but one: if the quarter has 24 possessions, this is 22, the others
    // have 23 and he has 24. A tap that is too late here leads to the very last shot.
    ASSERT_TRUE(PlayUntil([this] {
        return IngameInfo::quater == 4 && IngameInfo::posetion == IngameInfo::totalPosetion - 2 && match.CanAsk();
    }));
    const auto isOther = [&](const auto& one) { return offers.IsFree(*one) && one != stage.shotPlayer; };
    const Ref<Player> man = *std::ranges::find_if(me.players, isOther);
    EXPECT_EQ(offers.Get(*man).points, 2);
    while (match.MayChange()) Loop::Step(frameTime);
    match.Ask(*man);
    ASSERT_TRUE(PlayUntil([this] { return IngameInfo::PlaysLeft() == 1 && match.IsPosetionEnded(); }));
    // Three points behind and one attack left: his two can't save the match any more, so he has to
    // take a three although the card offered two. The score is set between possessions, before the
    // last play is chosen.
    info.other.point = me.point + 3;
    ASSERT_TRUE(PlayUntil([this] { return IngameInfo::IsLast(); }));
    EXPECT_EQ(stage.asked, man);
    EXPECT_EQ(stage.Worth(), 3);
    EXPECT_EQ(stage.Promised(), offers.Get(*man).odds);
}

TEST_F(Match, WhoIsTappedTooLateWaitsForTheShotThatHisCardOffers) {
    const StagePosetion& stage = match.stagePosetion;
    PlayInfo& me = StartPlain();
    const Ref<Player> man = me.players.front();
    man->stat().STAT[PlayerStat::Stat_3Point] = 0;
    Huddle::Lead(*man);
    ASSERT_TRUE(PlayUntil([this] { return match.IsPlayerTurn() && match.CanAsk(); }));
    ASSERT_EQ(offers.Get(*man).points, 2);
    // Puts a three on the court while his card says two. The shot that he is about to take is
    // therefore not the one that was offered.
    match.Show(
        *std::ranges::find_if(PosetionList::Get().list, [](const Posetion& play) { return IsShotFor(3, play); }));
    while (match.MayChange()) Loop::Step(frameTime);
    ASSERT_EQ(stage.shotPlayer, man);
    match.Ask(*man);
    EXPECT_FALSE(stage.asked) << "this one is a three";
    EXPECT_EQ(me.awaited, man);
}

TEST_F(Match, ABasketWithAFoulFallsEvenIfTheShooterIsTappedTooLate) {
    const StagePosetion& stage = match.stagePosetion;
    const auto isFouled = [](const Posetion& play) { return play.freeThrowCount == 1; };
    const Posetion& play = *std::ranges::find_if(PosetionList::Get().list, isFouled);
    PlayInfo& me = StartPlain();
    ASSERT_TRUE(PlayUntil([this] { return match.IsPlayerTurn() && match.CanAsk(); }));
    // Twenty rounds, since by plain odds a single shot might fall anyway.
    for (int n = 0; n < 20; n++) {
        match.Show(play);
        while (match.MayChange()) Loop::Step(frameTime);
        match.Ask(*stage.shotPlayer);
        EXPECT_TRUE(stage.bSuccessPoint) << "else nobody would throw after the foul";
        // exchange reads the waiting man and clears him at once, so the next round doesn't begin
        // with a tap from this one.
        EXPECT_EQ(std::exchange(me.awaited, nullptr), stage.shotPlayer) << "the next shot is his";
    }
}

/// Also in the first match, and when somebody else gets ready meanwhile.
TEST_F(Match, WhoIsTappedBeforeAnAttackStaysChosenInIt) {
    for (const bool first : {true, false}) {
        SCOPED_TRACE(first);
        Tour::bFirstMatch = first;
        Start();
        info.me.bAutoSkill = false;
        ASSERT_TRUE(PlayUntil([this] { return match.TapNow().does == TapDoes::Shoot && IngameInfo::posetion == 0; }));
        // Emptied after the wait, just before the tap, so that no set play or trip that is due can
        // push him out of the first attack.
        info.me.posetionSetPlayQuater = info.me.posetionFreeThrowQuater = info.me.posetionFreeThreeThrowQuater = {};
        const Ref<Player> man = info.me.players[2];
        match.Ask(*man);
        ASSERT_TRUE(PlayUntil([] { return IngameInfo::posetion == 1; }));
        info.me.players[1]->condition.ChargeSkill();
        EXPECT_EQ(match.TapNow().man, man);
    }
    Tour::bFirstMatch = false;
}

TEST_F(Match, WhoeverIsCalledJustBeforeHisShotScoresOnce) {
    constexpr int fromTheLogo = 4;  // worth three points
    const StagePosetion& stage = match.stagePosetion;
    for (const bool same : {true, false}) {
        SCOPED_TRACE(same);
        Start();
        PlayInfo& me = info.me;
        me.bAutoSkill = info.other.bAutoSkill = false;
        ASSERT_TRUE(PlayUntil([this] { return IngameInfo::posetion > 2 && match.IsPlayerTurn(); }));
        for (const Ref<Player>& man : me.players) man->stat().S_SKILL = fromTheLogo;
        // With same a three is on, the kind of shot that everybody's skill is worth here, so the
        // call can turn this very shot into the skill. Otherwise it is a shot from close by, which
        // doesn't suit the skill.
        const auto suits = [same](const Posetion& play) {
            using enum PosetionCondition1;
            return play.condition1 == (same ? ThreePoint : PaintZoneShot) && play.freeThrowCount == 0;
        };
        match.Show(*std::ranges::find_if(PosetionList::Get().list, suits));
        while (match.MayChange()) Loop::Step(frameTime);
        // Marks the shooter as tapped by hand. The call then comes when the play can't change any
        // more.
        const Ref<Player> man = match.stagePosetion.asked = stage.shotPlayer;
        man->condition.ChargeSkill();
        man->condition.UseSkill();
        EXPECT_EQ(stage.Promised(), 1) << "the news tell the odds of his tap";
        EXPECT_EQ(stage.IsSkill(), same);
        // If the skill suits the shot, it is used up in it and nobody waits. If not, he stays in
        // the queue for the next attack.
        EXPECT_EQ(me.skillPlayers.size(), same ? 0u : 1u) << "else his skill comes next";
        const int points = me.point;
        while (!match.IsPosetionEnded()) Loop::Step(frameTime);
        // Three points and not six: the call replaces the play's own basket and isn't added to it.
        EXPECT_TRUE(!same || me.point == points + 3);
        EXPECT_FALSE(me.bSkillActivate);
    }
}

TEST_F(Match, WhileTheBallFliesTheLastTapCounts) {
    const StagePosetion& stage = match.stagePosetion;
    // What follows the first tap: a tap on another man, a tap on the present shooter, a called
    // skill, or a call after a tap on the shooter himself. The order matters, since then >= Call
    // picks the last two.
    enum { Another, Shooter, Call, CallAfterShooter };
    for (const int then : {Another, Shooter, Call, CallAfterShooter}) {
        SCOPED_TRACE(then);
        Start();
        PlayInfo& me = info.me;
        me.bAutoSkill = info.other.bAutoSkill = false;
        ASSERT_TRUE(PlayUntil([this] { return IngameInfo::posetion > 2 && match.IsPlayerTurn(); }));
        // More than two seconds must be left before the first shot, because one second runs after
        // the taps before the result is read.
        const auto isEarly = [&] {
            const auto shot = stage.FirstShot();
            return match.CanAsk() && stage.shotPlayer && shot && stage.began + shot->begins > Clock::now + 2;
        };
        // Tries one play of the book after the other until one leaves enough time, then goes on by
        // frames until nobody holds the ball. Should the play get too late meanwhile, the next one
        // is put on.
        for (size_t play = 0; Holder() || !isEarly(); Run(frameTime))
            if (!isEarly()) match.Show(PosetionList::Get().list.at(play++));
        std::vector<Ref<Player>> men = me.players;
        // Taken out of a copy of the five, so men[0] and men[1] are two different men, neither of
        // them the present shooter.
        std::erase(men, stage.shotPlayer);
        const Ref<Player> first = then == CallAfterShooter ? stage.shotPlayer : men[0];
        first->stat().STAT[PlayerStat::Stat_3Point] = match.curPosetion->point == 3 ? 200 : 0;  // he'll take this shot
        match.Ask(*first);
        const Ref<Player> last = then == Shooter ? stage.shotPlayer : men[1];
        const bool calls = then >= Call;
        if (calls) {
            last->condition.skillCoolTime = last->stat().S_SKILL_COOL;
            last->condition.UseSkill();
        } else {
            match.Ask(*last);
        }
        Run(1);
        EXPECT_EQ(stage.shotPlayer, last);
        EXPECT_EQ(stage.IsSkill(), calls);
        EXPECT_FALSE(me.awaited) << "somebody shoots later whom he has tapped long ago";
    }
}

TEST_F(Match, NobodyIsCalledIntoAnAttackThatTheRefereeHasStopped) {
    constexpr int travelling = 154;
    Start();
    info.me.bAutoSkill = info.other.bAutoSkill = false;
    ASSERT_TRUE(PlayUntil([this] { return IngameInfo::posetion > 2 && match.IsPlayerTurn(); }));
    match.Show(PosetionList::Get().list.at(travelling - 1));
    // Any news ends the wait, also one with 0 points. This is the short time after the whistle in
    // which the possession hasn't ended yet, so a call is still possible but too late for this
    // attack.
    told = -1;
    while (told < 0 && !match.IsPosetionEnded()) Loop::Step(frameTime);
    ASSERT_FALSE(match.IsPosetionEnded());
    Condition& man = info.me.players[3]->condition;
    man.skillCoolTime = info.me.players[3]->stat().S_SKILL_COOL;
    man.UseSkill();
    Run(0.3f);
    EXPECT_FALSE(match.stagePosetion.IsSkill());
    EXPECT_FALSE(man.skillPosetions.empty()) << "he waits for the next attack";
}

/// Whoever calls skills has something to do again and again, also while his men are replaced. The others call one man a
/// quarter at most, since nobody can stop him, and only while the user can answer.
TEST_F(Match, SkillsAreReadyOneAfterTheOtherToTheEnd) {
    // Calls every man as soon as he is ready. waits grows with each possession and falls back to 0
    // at a call, and longest keeps its peak, that is, the longest time with nothing to do.
    struct Calls : MatchView {
        void UpdatePosetion() override {
            PlayInfo& me = Find<IngameInfo>()->me;
            longest = std::max(longest, ++waits);
            const bool theyCall = Find<IngameInfo>()->other.HasCalledSkill();
            EXPECT_TRUE(!theyCall || me.CanCall()) << "he can answer";
            // insert tells whether the quarter is new, so a second call in it fails. It runs only
            // when the others do call, because the condition stops earlier otherwise.
            EXPECT_TRUE(!theyCall || quaters.insert(IngameInfo::quater).second) << "once in a quarter";
            for (const Ref<Player>& man : me.players) {
                if (!calls || !man->condition.IsAvailableSkill()) continue;
                man->condition.UseSkill();
                waits = 0;
                if (me.calledSkills == 2) second = IngameInfo::posetion;
            }
        }
        bool calls = true;
        int waits = 0, longest = 0, second = 0;  // possessions; the one in which he calls the second skill
        std::set<int> quaters;                   // in which the others have called somebody
    } user;
    user.Use();
    info.me.bAutoSkill = false;
    const auto play = [&] {
        do {
            // Each match counts its quarters from 1 again. Without this, a match repeated because
            // of an overtime would seem to have two calls in a quarter.
            user.quaters.clear();
            match.SimulateMatch();
        } while (IngameInfo::quater > IngameInfo::MaxQuater());  // an overtime has more calls
    };
    play();
    EXPECT_LE(user.second, 14) << "there is something to do from the beginning on";
    EXPECT_LE(user.longest, 12);
    EXPECT_NEAR(info.me.calledSkills, 9, 2) << "a quarter of the attacks";
    EXPECT_GE(info.other.calledSkills, 1);
    user.calls = false;
    play();
    EXPECT_EQ(info.other.calledSkills, 1);
}

TEST_F(Match, ASkillIsReadyAsOftenAsItsManTells) {
    struct Calls : MatchView {
        void UpdatePosetion() override {
            for (const Ref<Player>& man : Find<IngameInfo>()->me.players) {
                // Counts one for each man and possession, while told adds the interval that a man
                // states at each of his calls. If he tells 8 and calls three times in 24
                // possessions, both are 24 and the ratio is 1.
                waited++;
                if (!man->condition.IsAvailableSkill()) continue;
                man->condition.UseSkill();
                told += man->stat().SkillEvery();
            }
        }
        int waited = 0, told = 0;  // possessions
    } user;
    user.Use();
    info.me.bAutoSkill = false;
    for (int n = 0; n < 50; n++) match.SimulateMatch();
    EXPECT_NEAR(double(user.told) / user.waited, 1, 0.1);
}

TEST_F(Match, AutoSkillCallsForTheLastPlayToo) {
    match.SimulateMatch();
    // The match is over and is set back to the moment before its last play is chosen. With the
    // queue emptied and one man made ready, a queue of one can come only from OnNextPosetion.
    IngameInfo::posetion = IngameInfo::totalPosetion;  // it is about to be chosen
    Player& man = *info.me.players[0];
    man.stat().S_SKILL = man.stat().S_SKILL_COOL = 1;
    man.condition.stamina = 100;
    info.me.skillPlayers.clear();
    info.me.bSkillActivate = false;
    info.me.bAutoSkill = true;
    info.OnNextPosetion();
    EXPECT_EQ(info.me.skillPlayers.size(), 1u);
}

/// Whether he leads or not, and also when the shot would have been the called man's anyway. Only where it can still
/// change who wins, there is a fuss about it.
TEST_F(Match, ASkillCanBeCalledUntilTheVeryLastShot) {
    const StagePosetion& stage = match.stagePosetion;
    for (const int lead : {-2, 0, 2}) {
        for (const bool shoots : {false, true}) {
            SCOPED_TRACE(testing::Message() << lead << " " << shoots);
            Start();
            info.me.bAutoSkill = info.other.bAutoSkill = false;
            // Waits until the last possession but one is over and no throws are left, so that no
            // basket can change the score which is set next.
            ASSERT_TRUE(PlayUntil([this] {
                return IngameInfo::quater == 4 && IngameInfo::posetion == IngameInfo::totalPosetion - 1 &&
                       match.IsPosetionEnded() && match.freeThrowCount == 0;
            }));
            info.other.point = info.me.point - lead;
            // Nobody gets ready by himself with so long a cool time, so the man charged below is
            // the one with a skill to call.
            for (const Ref<Player>& man : info.me.players) man->stat().S_SKILL_COOL = 99;
            while (!IngameInfo::IsLast() || match.IsPosetionEnded()) Loop::Step(frameTime);
            // With shoots this finds the man who would have shot anyway, without it the first one
            // who wouldn't.
            const auto is = [&](const Ref<Player>& man) { return (man == stage.shotPlayer) == shoots; };
            Player& man = **std::ranges::find_if(info.me.players, is);
            man.condition.ChargeSkill();
            ASSERT_TRUE(man.condition.IsAvailableSkill());
            man.condition.UseSkill();
            Run(1.5f);  // the ball may just be flying
            EXPECT_TRUE(stage.IsSkill());
            // Two points ahead, the last shot can't change the winner. In a tie or two behind it
            // can.
            EXPECT_EQ(match.decides, lead <= 0);
            EXPECT_EQ(stage.shotPlayer, &man);
            while (!stage.IsShooting()) Loop::Step(frameTime);
            EXPECT_FALSE(info.me.players[0]->condition.IsAvailableSkill());
            while (!match.IsPosetionEnded()) Loop::Step(frameTime);
            // A called skill doesn't miss, so the result is known: two behind with a skill worth 3
            // ends one ahead.
            EXPECT_EQ(info.Lead(), lead + man.condition.SkillPoint());
        }
    }
}

TEST_F(Match, TheClockRunsOutOnlyInACloseEndAndStaysOnceItCounts) {
    const auto awaitPossessionsLeft = [this](int left) {
        return PlayUntil([=, this] {
            return IngameInfo::quater == 4 && IngameInfo::posetion == IngameInfo::totalPosetion - left &&
                   match.IsPosetionEnded() && match.freeThrowCount == 0;
        });
    };
    constexpr int far = 20;
    // Both numbers tell how far the user is behind, with four possessions left and with one left;
    // below zero he leads. Coming from 20, an end at 7 isn't close and no clock runs. Coming from
    // 0, the same 7 keeps it running, since it had begun to count.
    for (const auto& [before, behind, runs] :
         {std::tuple(far, -7, false), {far, -1, true}, {far, 0, true}, {far, 2, true}, {far, 7, false}, {0, 7, true}}) {
        Start();
        ASSERT_TRUE(awaitPossessionsLeft(4));
        info.other.point = info.me.point + before;
        ASSERT_TRUE(awaitPossessionsLeft(1));
        // Trips to the line are dropped so that the last attack isn't spent on one.
        for (auto* trips : {&info.me.posetionFreeThrowQuater, &info.me.posetionFreeThreeThrowQuater}) trips->clear();
        info.other.point = info.me.point + behind;
        clocks = 0;
        ASSERT_TRUE(PlayUntil([] { return IngameInfo::posetion == IngameInfo::totalPosetion; }));
        EXPECT_EQ(clocks, int(runs)) << behind;
    }
}

TEST_F(Match, ALongRunInTheMiddleOfAMatchGetsSomebodyReady) {
    info.me.bAutoSkill = false;
    for (const int quater : {1, 2}) {
        for (const bool mine : {true, false}) {
            Start();
            IngameInfo::quater = quater;
            for (const Ref<Player>& man : info.me.players) man->condition.skillCoolTime = 0;
            // The direction tells whose attack it is: the same as playerDir for the user, the
            // opposite for the others. A run of either side has to have the same effect.
            match.dir = mine ? match.playerDir : -match.playerDir;
            const Posetion play = Practice({});
            match.curPosetion = &play;
            const auto ready = [this] {
                return std::ranges::count_if(info.me.players,
                                             [](const auto& man) { return man->condition.SkillRatio() >= 1; });
            };
            for (int baskets = 1; baskets <= 5; baskets++) {
                match.stagePosetion.InitWithPosetion(play, true);
                match.stagePosetion.SimulateSuccessPoint(*match.stagePosetion.shotPlayer);
                // The comparison turns the bool into 0 or 1. So nobody may be ready after three
                // baskets, exactly one man after the fourth and the fifth, and in quarter 1 nobody
                // at all.
                EXPECT_EQ(ready(), quater == 2 && baskets > 3) << baskets << " baskets in a row";
            }
        }
    }
}

TEST_F(Match, InACloseEndHeIsAskedWhoTakesTheLastShotOnlyWhenHeHasSavedASkill) {
    info.me.bAutoSkill = info.other.bAutoSkill = false;
    // The question makes sense from a tie to three points behind. At -1 he leads anyway, and 4 is
    // more than one shot can bring. The cases without a saved skill show that he isn't asked for
    // nothing.
    for (const auto& [behind, saved] :
         {std::pair(-1, true), {0, true}, {2, true}, {2, false}, {3, true}, {3, false}, {4, true}}) {
        Start();
        ASSERT_TRUE(PlayUntil([this] {
            return IngameInfo::quater == 4 && IngameInfo::posetion == IngameInfo::totalPosetion - 1 &&
                   match.IsPosetionEnded() && match.freeThrowCount == 0;
        }));
        for (const Ref<Player>& man : info.me.players) man->condition.skillCoolTime = 0;
        Player& man = *info.me.players[1];
        if (saved) man.condition.skillCoolTime = man.stat().S_SKILL_COOL;
        // Nothing else is planned for quarter 4, so a shot at the end can come only from the match
        // replacing this play.
        info.me.posetion[3] = {146};  // loses the ball
        info.other.point = info.me.point + behind;
        offered = 0;
        ASSERT_TRUE(PlayUntil([] { return IngameInfo::posetion == IngameInfo::totalPosetion; }));
        EXPECT_EQ(offered > 0, saved && behind >= 0 && behind <= 3) << behind;
        // The last play has to be worth what he lacks, but no more than 3: two behind, a two is
        // enough, and four behind it is still a three.
        EXPECT_GE(match.curPosetion->point, std::min(behind, 3)) << match.curPosetion->name;
        EXPECT_NE(match.curPosetion->condition1, PosetionCondition1::None) << match.curPosetion->name;
    }
}

TEST_F(Match, ACloseEndBelongsToTheStarters) {
    const auto isLeft = [](int possessions) {
        return IngameInfo::quater == 4 && IngameInfo::posetion == IngameInfo::totalPosetion - possessions;
    };
    const auto each = [this](const auto& change) {
        for (const PlayInfo* side : {&info.me, &info.other})
            for (const Ref<Player>& man : side->players) change(*man);
    };
    for (const auto& [lead, isClose] : {std::pair(0, true), {15, false}}) {
        Start();
        // The line-up is steered by stamina, one possession at a time. With 14 left the starters
        // are worn out and the bench comes in. With 13 left all are fresh, so nobody changes. With
        // 12 left the score is set and the starters are down to 1, so only a close score can bring
        // them back.
        ASSERT_TRUE(PlayUntil([=] { return isLeft(14); }));
        each([](Player& man) {
            man.condition.stamina = man.bSubPlayer ? 100 : 0;
            man.condition.skillCoolTime = 0;  // else he stays until he has been called
        });
        ASSERT_TRUE(PlayUntil([=] { return isLeft(13); }));
        each([](Player& man) { man.condition.stamina = 100; });  // two of each side rest
        ASSERT_TRUE(PlayUntil([=] { return isLeft(12); }));
        info.me.point = info.other.point + lead;
        const Ref<Player> chosen =
            *std::ranges::find_if(info.me.players, [](const auto& man) { return man->bSubPlayer; });
        info.me.leader = chosen;
        each([](Player& man) { man.condition.stamina = man.bSubPlayer ? 100 : 1; });
        ASSERT_TRUE(PlayUntil([=] { return isLeft(11); }));
        if (isClose) each([](Player& man) { EXPECT_GT(man.condition.stamina, 0) << "he plays to the end"; });
        EXPECT_EQ(std::ranges::count(info.me.players, chosen), 1);
        for (const PlayInfo* side : {&info.me, &info.other}) {
            // Finds substitutes who are on the court for no other reason than the starters' rest.
            // Whoever has a skill waiting or in use, or leads the quarter, may stay also in a
            // close end.
            const auto rests = [](const Ref<Player>& man) {
                const bool called = !man->condition.skillPosetions.empty() || man->playInfo->skillPlayer == man;
                return man->bSubPlayer && !called && man->playInfo->leader != man;
            };
            EXPECT_EQ(std::ranges::any_of(side->players, rests), !isClose);
        }
    }
}

TEST_F(Match, ATieGoesOn) {
    Start();
    ASSERT_TRUE(PlayUntil([] { return IngameInfo::quater == 4 && IngameInfo::posetion == IngameInfo::totalPosetion; }));
    for (int overtime = 5; overtime <= 6; overtime++) {
        ASSERT_TRUE(PlayUntil([&] {
            // Levelled in each step, so no basket can decide an overtime and the next one has to
            // follow.
            info.me.point = info.other.point = 50;
            return IngameInfo::quater == overtime;
        }));
        EXPECT_EQ(IngameInfo::totalPosetion, 10);
    }
    EXPECT_TRUE(PlayToTheEnd());
}

/// One sees each of them.
TEST_F(Match, AFreeThrowSeriesIsOnePossessionOfOneShooter) {
    Start();
    ASSERT_TRUE(PlayUntil([this] { return match.IsFoul() && match.freeThrowCount > 1; }));
    const Ref<Player> shooter = match.stagePosetion.shotPlayer;
    const int throws = match.freeThrowCount, possession = IngameInfo::posetion, before = shooter->instantRecord().FTA;
    std::set<double> seen;
    ASSERT_TRUE(PlayUntil([&] {
        // Each throw begins at a time of its own, so the set counts the throws that were put on
        // the court. Further steps of the same throw add nothing.
        if (match.IsFreeThrow()) seen.insert(match.stagePosetion.began);
        return IngameInfo::posetion != possession;
    }));
    EXPECT_EQ(shooter->instantRecord().FTA - before, throws);
    EXPECT_EQ(seen.size(), size_t(throws));
}

/// A foul without free throws doesn't name their next shooter.
TEST_F(Match, WhoIsFouledThrowsAndHasMissedNothing) {
    info.me.bAutoSkill = false;
    Start();
    ASSERT_TRUE(PlayUntil([] { return IngameInfo::posetion == 2; }));
    // A wrong man from the other side is planted as the next to throw. If the foul didn't name the
    // fouled man, he would go to the line.
    match.freeThrowPlayer = info.other.players[4];
    info.me.posetionFreeThrowQuater = {{1, 1}};
    ASSERT_TRUE(PlayUntil([] { return IngameInfo::posetion == 3; }));
    ASSERT_TRUE(match.IsFoul());
    const Ref<Player> fouled = match.stagePosetion.shotPlayer;
    // Noted before the throws. Being fouled must not count as a missed shot, nor change points or
    // income.
    const int shots = fouled->instantRecord().FGA, points = info.me.point, paid = incomes;
    ASSERT_TRUE(PlayUntil([this] { return match.IsFreeThrow(); }));
    EXPECT_EQ(match.stagePosetion.shotPlayer, fouled);
    EXPECT_EQ(fouled->instantRecord().FGA, shots);
    EXPECT_EQ(info.me.point, points);
    EXPECT_EQ(incomes, paid) << "the throws are still the same possession";
}

TEST_F(Match, EachThrowOfATripCountsAsItIsSeen) {
    info.me.bAutoSkill = false;
    Start();
    info.me.posetionFreeThrowQuater.clear();
    info.me.posetionFreeThreeThrowQuater.assign(8, {1, 1});
    std::set<int> seen;
    for (int trip = 0; trip < 8; trip++) {
        ASSERT_TRUE(PlayUntil([this] { return match.IsFoul() && match.freeThrowCount == 3 && match.IsPlayerTurn(); }));
        const int points = info.me.point, paid = incomes;
        const Ref<Player> shooter = match.stagePosetion.shotPlayer;
        const PlayerInstantRecord before = shooter->instantRecord();
        for (int thrown = 1; thrown <= 3; thrown++) {
            // freeThrowCount holds what is still to come after the present throw: 2, 1 and 0 for
            // the first, second and third.
            ASSERT_TRUE(PlayUntil([&] { return match.IsFreeThrow() && match.freeThrowCount == 3 - thrown; }));
            ASSERT_EQ(match.stagePosetion.shotPlayer, shooter);
            // Read before the throw is settled, since afterwards the stage may already show the
            // next one. As a number it is what the throw brings, 0 or 1.
            const int now = info.me.point, scores = match.stagePosetion.bSuccessPoint;
            Settle();
            EXPECT_EQ(info.me.point - now, scores);
            EXPECT_EQ(told, scores);
        }
        const int scored = info.me.point - points;
        // Income comes once for each point, and once for a trip without any: two of three made
        // gives 2, none made gives 1.
        EXPECT_EQ(incomes - paid, std::max(scored, 1));
        EXPECT_EQ(shooter->instantRecord().PTS - before.PTS, scored);
        EXPECT_EQ(shooter->instantRecord().FTM - before.FTM, scored);
        EXPECT_EQ(shooter->instantRecord().FTA - before.FTA, 3);
        seen.insert(scored);
    }
    EXPECT_GT(seen.size(), 1u);
}

TEST_F(Match, ABasketWithAFoulEarnsTheShooterOneThrow) {
    const auto& list = PosetionList::Get().list;
    const auto andOne = std::ranges::find_if(list, [](auto& play) { return play.freeThrowCount == 1; });
    ASSERT_NE(andOne, list.end());
    Begin(*andOne);
    // Set by hand, so that the basket counts whatever the odds have decided.
    match.stagePosetion.bSuccessPoint = true;
    const Ref<Player> shooter = match.stagePosetion.shotPlayer;
    Settle();
    while (match.IsPosetionEnded()) Loop::Step(0.1f);
    EXPECT_EQ(match.curPosetion, &PosetionList::Get().posetionFreeThrow);
    EXPECT_EQ(match.stagePosetion.shotPlayer, shooter);
    EXPECT_EQ(match.freeThrowCount, 0);
}

TEST_F(Match, OnlyTheFirstEndOfAPossessionCounts) {
    Start();
    ASSERT_TRUE(PlayUntil([] { return IngameInfo::posetion == 3; }));
    match.OnPosetionEnd(0.1f);
    // A second end of the same possession, without delay. If it counted as well, the match would
    // get past possession 4.
    match.OnPosetionEnd(0);
    Loop::Step(0.2f);
    EXPECT_EQ(IngameInfo::posetion, 4);
}

TEST_F(Match, APossessionWithoutAnEndDoesntHoldUpTheMatch) {
    Posetion endless = Practice({});
    // Without a shooter no shot can bring this play to an end, so it is up to the match to give it
    // up.
    endless.shotPlayerNumber = PlayerNum::None;
    Begin(endless);
    // The match logs a line when a play comes to no end. It is expected here, so it goes nowhere.
    Log::Listen([](std::string_view) {});
    Run(20.5f);
    Log::Listen({});
    EXPECT_NE(match.curPosetion, &endless);
}

TEST_F(Match, ArenaAndStreetShowOnlyTheEndOfAQuarter) {
    for (int gameType : {GameType::ArenaGame, GameType::Pickup}) {
        skipped.clear();
        GameInfo::state = GameState::Playing;
        Start(gameType);
        shown.clear();
        costs = 0;
        ASSERT_TRUE(PlayToTheEnd());
        EXPECT_EQ(skipped.size(), shown.size());
        size_t seen = skipped.size();  // each skip begins with a possession that is set up
        for (const auto& [quater, possessions] : shown) {
            // Quarters 1 to 4 show their last five or six possessions, an overtime shows four.
            EXPECT_TRUE(quater > 4 ? possessions.size() == 4 : possessions.size() == 5 || possessions.size() == 6);
            seen += possessions.size();
        }
        // Five men may each be told of their stamina once in a possession that is seen. More calls
        // than that must come from the skipped part.
        EXPECT_LE(costs, 5 * seen) << "told of possessions that nobody saw";
    }
}

TEST_F(Match, AfterAPartThatNobodySawTheNextPlayIsOnAndOnlySkillsThatAreUsedBurn) {
    info.me.bAutoSkill = true;
    // With the shortest cool time men get ready all the time, so many skills are called and used
    // while nobody looks. Those are the ones whose effects must not be left burning.
    for (const Ref<Player>& player : info.me.GetPlayers()) player->stat().S_SKILL = player->stat().S_SKILL_COOL = 1;
    Start(GameType::Pickup);
    for (size_t quater = 1; quater <= 4; quater++) {
        ASSERT_TRUE(PlayUntil([&] { return skipped.size() == quater; }));
        EXPECT_FALSE(match.IsPosetionEnded()) << "a picture of the play that was stopped";
        std::set<const Player*> used;
        // Only men who still wait with a called skill, and the one who is using his, may burn when
        // the picture comes back.
        for (const Ref<Player>& player : info.me.skillPlayers) used.insert(player.Get());
        if (info.me.skillPlayer) used.insert(info.me.skillPlayer.Get());
        EXPECT_EQ(burning, used) << quater;
    }
}

TEST_F(Match, ASkillThatWasCalledScoresInThePartThatNobodySees) {
    const PosetionList& book = PosetionList::Get();
    info.me.bAutoSkill = false;
    Start(GameType::Pickup);
    // Cuts the quarter to a single possession, so the waiting skill has to be played at once and
    // the star's points are those of that one play.
    IngameInfo::totalPosetion = 1;
    const Ref<Player>& star = info.me.players[3];
    star->condition.skillPosetions = {&book.skillPosetionList[0][0]};
    info.me.skillPlayers = {star};
    ASSERT_TRUE(PlayUntil([this] { return skipped.size() == 1; }));
    EXPECT_EQ(star->playerPoint, book.skillPosetionList[0][0].point);
}

TEST_F(Match, ClutchTimeGoesOnWithoutTheServersAnswer) {
    info.me.bAutoSkill = false;
    Start();
    ASSERT_TRUE(PlayUntil([] { return IngameInfo::quater == 2 && IngameInfo::posetion == 5; }));
    match.bClutchTime = true;
    // The request is out, and the match already stands 12 possessions before the end of quarter 4.
    // It hasn't told the view of the jump yet, since it waits for the answer.
    ASSERT_TRUE(PlayUntil([this] { return bool(unanswered); }));
    EXPECT_EQ(IngameInfo::quater, 4);
    EXPECT_EQ(IngameInfo::totalPosetion - IngameInfo::posetion, 12);
    EXPECT_FALSE(jumped);
    // Nobody calls the reply, so this comes true only if the match stops waiting by itself.
    ASSERT_TRUE(PlayUntil([this] { return jumped; }));
    EXPECT_EQ(Json::Parse(Preferences::Text("SAVE"))["QUATER"].Int(), 4) << "a restart would undo it";
    unanswered(500);  // too late
    EXPECT_TRUE(PlayToTheEnd());
    EXPECT_EQ(PointsOf(info.me), info.me.point);
}

/// Skipped quarters bring as much as those in which he calls his men: points, and the lead of the better club.
TEST_F(Match, ClutchTimeIsLikeTheMatchThatItSkips) {
    constexpr int matches = 80;
    struct Late : MatchView {
        void UpdatePosetion() override {
            tooLong += IngameInfo::posetion > IngameInfo::totalPosetion;
            // Both ways are measured at the same point, with 12 plays left, which is where clutch
            // time begins. So points and leads can be compared directly.
            if (IngameInfo::PlaysLeft() != 12) return;
            const IngameInfo& info = *Find<IngameInfo>();
            points += info.me.point + info.other.point;
            lead += info.Lead();
        }
        void GainClutchIncome(int, std::function<void(int)> reply) override { reply(0); }
        // goOn isn't called, so the match rests where the jump has ended and the state of the men
        // can be read.
        void EndClutchTime(int, std::function<void()>) override { jumped = true; }
        int points = 0, lead = 0, tooLong = 0;
        bool jumped = false;
    } played, skipped;
    for (int seed = 0; seed < matches; seed++) {
        Random::Seed(uint64_t(seed));
        GameInfo::state = GameState::Ready;
        clubs.MakeClubs(80, 75);
        info.me.bAutoSkill = true;
        played.Use();
        clubs.PlayMatch();

        GameInfo::state = GameState::Playing;
        // Odd seeds skip with auto skill and even ones without. Whatever the jump uses on its way,
        // the user's setting must be the same afterwards.
        info.me.bAutoSkill = seed % 2;
        skipped.Use();
        skipped.jumped = false;
        Start();
        ASSERT_TRUE(PlayUntil([] { return IngameInfo::quater == 1 && IngameInfo::posetion == 9; }));
        match.bClutchTime = true;
        ASSERT_TRUE(PlayUntil([&] { return skipped.jumped; }));
        EXPECT_EQ(info.me.bAutoSkill, seed % 2);
        const auto isReady = [](const Ref<Player>& man) { return man->condition.SkillRatio() >= 1; };
        EXPECT_LE(std::ranges::count_if(info.me.players, isReady), 1);
        const auto isFresh = [](const Ref<Player>& man) { return man->condition.StaminaRatio() >= 1; };
        EXPECT_FALSE(std::ranges::all_of(info.me.players, isFresh));
    }
    // Sums of 80 matches are divided as whole numbers, so these are averages without fractions.
    // The points may differ by 6 and the lead by 3.
    EXPECT_NEAR(skipped.points / matches, played.points / matches, 6);
    EXPECT_NEAR(skipped.lead / matches, played.lead / matches, 3);
    EXPECT_EQ(skipped.tooLong, 0) << "possessions that their quarter doesn't have";
}

TEST_F(Match, ClutchTimeComesToItsEndInTheFirstOneToo) {
    Tour::bFirstMatch = true;
    Start();
    ASSERT_TRUE(PlayUntil([] { return IngameInfo::quater == 2; }));
    info.me.point += 40;  // the others would call all the time
    match.bClutchTime = true;
    EXPECT_TRUE(PlayUntil([this] { return bool(unanswered); }));
    Tour::bFirstMatch = false;
}

TEST_F(Match, ClutchTimePaysForTheThrowsOfATripThatWerentShown) {
    info.me.bAutoSkill = false;
    for (const Ref<Player>& man : info.me.GetPlayers()) man->stat().match.fill(99);
    Start();
    info.me.posetionFreeThreeThrowQuater = {{1, 1}};
    // Two throws to come while one is on: this is the first of three, and the other two fall into
    // the part that is skipped.
    ASSERT_TRUE(PlayUntil([this] { return match.IsFreeThrow() && match.freeThrowCount == 2 && match.IsPlayerTurn(); }));
    const int before = Made(), shown = match.stagePosetion.bSuccessPoint, paid = incomes;
    match.bClutchTime = true;
    ASSERT_TRUE(PlayUntil([this] { return bool(unanswered); }));
    // Pays for what was made since, less the throw that was on the court and is told of by itself.
    // If Made goes from 10 to 15 and that throw falls, 4 are left.
    EXPECT_EQ(clutchGoals, Made() - before - shown);
    EXPECT_EQ(incomes, paid + 1) << "the possession itself";
}

TEST_F(Match, AThrowThatComesToNoEndCounts) {
    for (const Ref<Player>& man : info.me.GetPlayers()) man->stat().match.fill(99);
    Start();
    info.me.posetionFreeThreeThrowQuater = {{1, 1}};
    ASSERT_TRUE(PlayUntil([this] { return match.IsFreeThrow() && match.stagePosetion.bSuccessPoint; }));
    const PlayInfo& side = match.IsPlayerTurn() ? info.me : info.other;
    const int before = side.point;
    std::string log;
    Log::Listen([&](std::string_view line) { log += line; });
    match.stagePosetion.shotPlayer->script.Stop();  // the ball never leaves his hands
    // Nothing is settled from outside: the match has to notice by itself that the throw doesn't
    // end. 100 steps of 0.3 seconds give it 30 seconds.
    for (int frames = 0; frames < 100 && !match.IsPosetionEnded(); frames++) Loop::Step(0.3f);
    Log::Listen({});
    EXPECT_NE(log.find("no end"), std::string::npos) << log;
    // The throw had been decided as good before it got stuck, so its point must not be lost.
    EXPECT_EQ(side.point, before + 1);
}

TEST_F(Match, ClutchTimeThatIsGrantedAfterTheLastPossessionEndsWithTheMatch) {
    Start();
    ASSERT_TRUE(PlayUntil([this] {
        return IngameInfo::quater == 4 && IngameInfo::posetion == IngameInfo::totalPosetion &&
               match.IsPosetionEnded() && match.freeThrowCount == 0;
    }));
    // One point ahead, so that no overtime follows and clutch time has nothing left to skip.
    info.me.point = info.other.point + 1;
    match.bClutchTime = true;
    EXPECT_TRUE(PlayToTheEnd());
    EXPECT_FALSE(match.bClutchTime) << "nothing is wound forward any more";
}

// ---- A match that was broken off

struct Saved : Match {
    Saved() {
        // A save is taken up only while the league knows of a match that was begun, and of the
        // same type. Without these two the tests below would be refused for that reason alone.
        VX::Data::League.prevPlay = true;
        VX::Data::League.prevPlayGameType = GameType::Regular;
    }
    static std::string Text() { return Preferences::Text("SAVE"); }
};

TEST_F(Saved, ComesBackWithEverybodyAndEverythingInItsPlace) {
    Start();
    ASSERT_TRUE(PlayUntil([] { return IngameInfo::quater == 2 && IngameInfo::posetion > 1; }));
    // Sends the third man of each side off if he is a starter, so the line-up to be restored isn't
    // simply the first five.
    for (const PlayInfo* side : {&info.me, &info.other})
        if (Condition& man = side->players[2]->condition; !side->players[2]->bSubPlayer) man.Leave();
    // The general tactic and the one of this match are different entries on purpose. If loading
    // fell back to the general one, the saved texts would differ.
    TacticsDefense::tacticsDefenseId = TacticsDefense::list.front()->KEY;
    info.me.tacticsDefenseId = TacticsDefense::list.back()->KEY;  // only for this match
    info.me.awaited = info.me.players[1];
    info.lastCall = 2;
    IngameSave::Save();
    const std::string saved = Text();
    const int possession = IngameInfo::posetion;
    const bool mine = match.IsPlayerTurn();
    std::vector<Ratings> opponents;
    for (const Ref<Player>& player : info.other.GetPlayers()) opponents.push_back(player->stat().match);
    const auto stamina = [this] {
        std::vector<int> all;
        for (const Ref<Player>& player : info.me.GetPlayers()) all.push_back(player->condition.staminaMax);
        return all;
    };
    const std::vector<int> lasts = stamina();

    ASSERT_TRUE(PlayUntil([] { return IngameInfo::quater == 3; }));
    // The match has gone on meanwhile; now the earlier text is put back. State, game type, a man's
    // training and the deck are changed as well, so that what comes back can be taken from the
    // text alone.
    Preferences::Set("SAVE", saved);
    GameInfo::state = GameState::Ready;
    GameInfo::gameType = GameType::NA;
    VX::Data::PlayerList.Get(VX::Data::Deck.sub[4])->statIncrement.fill(50);
    std::swap(VX::Data::Deck.main[4], VX::Data::Deck.sub[4]);  // for the next match
    ASSERT_TRUE(IngameSave::Load());
    EXPECT_EQ(info.me.awaited, info.me.players[1]);
    EXPECT_EQ(stamina(), lasts);
    for (size_t n = 0; n < opponents.size(); n++) {
        // Defence is left out of the comparison by copying the present value over it. All other
        // ratings have to be the same as before.
        opponents[n][PlayerStat::Stat_Defense] = info.other.GetPlayers()[n]->stat().match[PlayerStat::Stat_Defense];
        EXPECT_EQ(info.other.GetPlayers()[n]->stat().match, opponents[n]);
    }
    // Saving straight after loading must give the same text. That covers every saved value at
    // once, also those that have no check of their own here.
    IngameSave::Save();
    EXPECT_EQ(Text(), saved);

    ASSERT_TRUE(IngameSave::CheckSaveData());
    // The saved possession counts as played: saved in 5, the match goes on with 6, and so with the
    // other side's attack.
    EXPECT_EQ(IngameInfo::posetion, possession + 1);
    EXPECT_NE(match.IsPlayerTurn(), mine);
    GameInfo::state = GameState::Playing;
    EXPECT_TRUE(PlayToTheEnd());
    EXPECT_EQ(PointsOf(info.me), info.me.point);
    EXPECT_EQ(PointsOf(info.other), info.other.point);
}

TEST_F(Saved, ByAnOlderVersionHadNoBoxScoreOfTheRivalAndStillGoesOn) {
    Start();
    ASSERT_TRUE(PlayUntil([this] { return info.other.point > 10; }));
    IngameSave::Save();
    std::string old = Text();
    // Changes the first letter of each such key, so the text stays readable but the keys aren't
    // found. Every pass takes one occurrence away, so the loop ends.
    for (size_t key; (key = old.find("STAT_OPP")) != std::string::npos;) old[key] = '-';
    Preferences::Set("SAVE", old);
    GameInfo::state = GameState::Ready;
    ASSERT_TRUE(IngameSave::CheckSaveData());
    EXPECT_GT(info.other.point, 10);
    EXPECT_EQ(PointsOf(info.other), 0);
}

TEST_F(Saved, ASkillThatWaitedForItsPlayIsReadyAgain) {
    Start();
    Player& man = *info.me.players[0];
    man.stat().S_SKILL = 1;
    man.stat().S_SKILL_COOL = 7;
    man.condition.UseSkillImmediately();
    IngameSave::Save();
    // The full cool time of 7 is saved although he has just used the skill, so he can call it
    // again after loading.
    EXPECT_EQ(Json::Parse(Text())["ME_P1_SK"].Int(), 7);
    EXPECT_EQ(Json::Parse(Text())["ME_SKILLS"].Int(), info.me.calledSkills - 1)
        << "the call will count when he repeats it";
}

TEST_F(Saved, WhoHasSaidWhoTakesTheLastShotIsntAskedAgain) {
    StartPlain();
    ASSERT_TRUE(
        PlayUntil([] { return IngameInfo::quater == 4 && IngameInfo::posetion == IngameInfo::totalPosetion - 1; }));
    info.other.point = info.me.point + 1;
    info.me.players[1]->condition.ChargeSkill();
    info.me.awaited = info.me.players[0];
    IngameSave::Save();
    match.curPosetion = nullptr;  // as in a new scene, whose court is still empty
    // players[1] is ready, so a question would raise offered above 0. It must not come, because
    // awaited already names players[0].
    offered = 0;
    GameInfo::state = GameState::Ready;
    ASSERT_TRUE(IngameSave::CheckSaveData());
    EXPECT_EQ(offered, 0);
    EXPECT_EQ(match.stagePosetion.asked, info.me.players[0]);
}

TEST_F(Saved, DiesInEveryQuarterAndIsStillOneMatch) {
    Start();
    for (int quater = 1; quater <= 4; quater++) {
        ASSERT_TRUE(PlayUntil([=] { return IngameInfo::quater == quater && IngameInfo::posetion == 11; }));
        // This test never saves by itself, so the text is what the match has written on its way.
        const Json last = Json::Parse(Text());
        GameInfo::state = GameState::Ready;
        GameInfo::gameType = GameType::NA;
        ASSERT_TRUE(IngameSave::CheckSaveData());
        GameInfo::state = GameState::Playing;
        EXPECT_EQ(IngameInfo::posetion, last["CUR_POSETION"].Int() + 1);
        EXPECT_EQ(info.me.point, last["POINT"].Int());
        EXPECT_EQ(info.other.point, last["POINT_OPP"].Int());
    }
    ASSERT_TRUE(PlayToTheEnd());
    EXPECT_EQ(PointsOf(info.me), info.me.point);
    // Four restarts lie behind this match, and still it may count once as a result, once as played
    // and once in each man's record.
    EXPECT_EQ(UserInfo::regularWin + UserInfo::regularLose, 1);
    EXPECT_EQ(UserInfo::PlayCount, 1);
    for (const Ref<Player>& player : info.me.GetPlayers()) {
        EXPECT_EQ(player->data->record.Regular(), 1);
        EXPECT_EQ(player->data->record.Career().PTS, player->instantRecord().PTS);
    }
}

TEST_F(Saved, GoesOnWithWhoWasSoldMeanwhileAndWhoReplacesARivalThatWasSigned) {
    Start();
    ASSERT_TRUE(PlayUntil([] { return IngameInfo::posetion == 7; }));
    const int sold = info.me.players[1]->data->itemId;
    VX::Data::PlayerList.Remove(info.me.players[1]->data);
    VX::Data::LeagueOpponentInfo& rival = *VX::Data::League.oppInfoRegular;
    // The substitute takes the place of the man who has gone, so the saved match names somebody
    // whom the club no longer has there.
    rival.main[1] = rival.sub[2];
    GameInfo::state = GameState::Ready;
    ASSERT_TRUE(IngameSave::CheckSaveData());
    // The two clubs are treated differently: the user's sold man plays on to the end of this
    // match, while the rival's place goes to the new man with his own training.
    EXPECT_EQ(info.me.players[1]->data->itemId, sold);
    EXPECT_EQ(info.other.players[1]->data->itemId, rival.main[1]);
    EXPECT_EQ(info.other.players[1]->data->statIncrement[1], rival.stats[1][0]) << "he has trained as well";
    GameInfo::state = GameState::Playing;
    EXPECT_TRUE(PlayToTheEnd());
    EXPECT_EQ(PointsOf(info.me), info.me.point);
}

TEST_F(Saved, AFinishedMatchIsReportedAgainButCountedOnce) {
    Start();
    ASSERT_TRUE(PlayToTheEnd());
    const int points = info.me.point, record = info.me.players[0]->data->record.Career().PTS;
    GameInfo::state = GameState::Ready;
    EXPECT_TRUE(IngameSave::CheckSaveData());
    // The end is told to the view a second time, so that the result can be sent again. Points,
    // wins, the play count and the records must not grow with it.
    EXPECT_EQ(ends, 2);
    EXPECT_EQ(info.me.point, points);
    EXPECT_EQ(PointsOf(info.me), points);
    EXPECT_EQ(UserInfo::regularWin + UserInfo::regularLose, 1);
    EXPECT_EQ(UserInfo::PlayCount, 1);
    EXPECT_EQ(info.me.players[0]->data->record.Career().PTS, record);

    // The server has taken it, but its answer was lost. The next match was broken off as it began.
    VX::Data::League.prevPlay = false;
    EXPECT_FALSE(IngameSave::CheckSaveData());
    EXPECT_FALSE(IngameSave::IsTooLate());
    // The same save was accepted further up. After a check while no match was open it must be
    // refused, even though the league knows of a match again.
    VX::Data::League.prevPlay = true;
    EXPECT_FALSE(IngameSave::CheckSaveData()) << "the old result would count for the new match";
}

TEST_F(Saved, WhoHasJustLostCantPlayTheEndAgain) {
    Start();
    ASSERT_TRUE(PlayUntil([this] {
        return IngameInfo::IsLast() && match.IsPosetionEnded() && match.freeThrowCount == 0 &&
               info.me.point != info.other.point;
    }));
    ASSERT_EQ(ends, 0) << "its result isn't there yet";
    const int me = info.me.point, other = info.other.point;
    GameInfo::state = GameState::Ready;
    // The last possession was over and the score not level, so loading has to go straight to the
    // end. No further attack may be played, which the unchanged points show.
    ASSERT_TRUE(IngameSave::CheckSaveData());
    EXPECT_EQ(ends, 1);
    EXPECT_EQ(info.me.point, me);
    EXPECT_EQ(info.other.point, other);
    EXPECT_EQ(PointsOf(info.me), me);
    EXPECT_EQ(UserInfo::regularWin + UserInfo::regularLose, 1);
    EXPECT_EQ(info.me.players[0]->data->record.Career().PTS, info.me.players[0]->instantRecord().PTS);
}

TEST_F(Saved, WhatDoesntFitChangesNothing) {
    Start();
    ASSERT_TRUE(PlayUntil([] { return IngameInfo::posetion == 5; }));
    IngameSave::Save();
    const std::string good = Text();
    const auto without = [&](const std::string& part, const std::string& by) {
        std::string text = good;
        return text.replace(text.find(part), part.size(), by);
    };
    const std::string player = "\"ME_P2_ID\":\"" + std::to_string(info.me.players[1]->data->itemId);
    GameInfo::state = GameState::Ready;
    GameInfo::gameType = GameType::NA;
    // Five ways not to fit: no text, half a text, a plan with a play that the book doesn't have,
    // another game type than the league expects, and a man whom nobody knows.
    for (const std::string& text :
         {std::string(), good.substr(0, good.size() / 2), without("\"ME_POSETION4\":\"", "\"ME_POSETION4\":\"999,"),
          without("\"GAMETYPE\":\"1", "\"GAMETYPE\":\"3"), without(player, "\"ME_P2_ID\":\"9999")}) {
        Preferences::Set("SAVE", text);
        EXPECT_FALSE(IngameSave::CheckSaveData()) << text;
        // Still NA, so a save has to be checked completely before anything of it is taken over.
        EXPECT_EQ(GameInfo::gameType, GameType::NA);
    }
}

TEST_F(Saved, TheSkippedPartOfAStreetGameIsNotDrawnAgain) {
    VX::Data::League.prevPlayGameType = GameType::Pickup;
    VX::Data::PickupGame.oppInfo = VX::Data::League.oppInfoRegular;
    Start(GameType::Pickup);
    ASSERT_TRUE(PlayUntil([this] { return skipped.size() == 2; }));
    const int possession = IngameInfo::posetion, points = info.me.point;
    GameInfo::state = GameState::Ready;
    GameInfo::gameType = GameType::NA;
    ASSERT_TRUE(IngameSave::CheckSaveData());
    EXPECT_EQ(IngameInfo::quater, 2);
    // Here the number stays the same instead of rising by one: the play on the court had only been
    // set up, while the skipped part with its points was already saved.
    EXPECT_EQ(IngameInfo::posetion, possession);
    EXPECT_EQ(info.me.point, points);
}

TEST_F(Saved, WhoClosesTheGameAfterAPossessionCantPlayItAgain) {
    Start();
    EXPECT_NE(Text(), "") << "a crash would bring back an earlier match";
    for (int possession = 1; possession <= IngameInfo::totalPosetion; possession++) {
        ASSERT_TRUE(PlayUntil([&] {
            return IngameInfo::posetion == possession && match.IsPosetionEnded() && match.freeThrowCount == 0;
        }));
        // Read between two possessions. The text must already hold the one that has just ended, or
        // closing the game now would give it back.
        const Json save = Json::Parse(Text());
        EXPECT_EQ(save["CUR_POSETION"].Int(), possession);
        EXPECT_EQ(save["POINT"].Int(), info.me.point);
        EXPECT_EQ(save["POINT_OPP"].Int(), info.other.point);
    }
    const int points = info.me.point + info.other.point;
    Condition& man = info.me.players[0]->condition;
    // Worn out after the last possession of the quarter. The match that goes on from the save
    // still has to give him the rest of the break.
    man.stamina = 1;
    IngameSave::Save();
    ASSERT_TRUE(IngameSave::CheckSaveData());
    ASSERT_TRUE(PlayUntil([] { return IngameInfo::quater == 2; }));
    EXPECT_EQ(info.me.point + info.other.point, points);
    EXPECT_GT(man.stamina, man.staminaMax / 2) << "he has rested in the break";
}

TEST_F(Saved, WhoClosesTheGameBeforeTheLastShotIsStillAsked) {
    StartPlain();
    ASSERT_TRUE(PlayUntil([this] {
        const int behind = info.other.point - info.me.point;
        // Raises whichever score is too low until the user is exactly one behind. At 50 to 50
        // behind is 0 and the others get 1; at 50 to 54 it is 4 and the user gets 3.
        info.other.point += std::clamp(1 - behind, 0, 99), info.me.point += std::clamp(behind - 1, 0, 99);
        return IngameInfo::quater == 4 && IngameInfo::posetion == IngameInfo::totalPosetion - 1 &&
               match.IsPosetionEnded() && match.freeThrowCount == 0;
    }));
    const int points = info.other.point;
    info.me.players[1]->condition.ChargeSkill();
    match.curPosetion = nullptr;  // as in a new scene, whose court is still empty
    info.me.awaited = nullptr;
    offered = 0;
    ASSERT_TRUE(IngameSave::CheckSaveData());
    EXPECT_GT(offered, 0);
    EXPECT_EQ(info.other.point, points);
    EXPECT_EQ(IngameInfo::posetion, IngameInfo::totalPosetion);
}

TEST_F(Saved, WhoClosesTheGameAtTheFreeThrowLineThrowsWhatIsLeft) {
    for (const bool mine : {true, false}) {
        Start();
        ASSERT_TRUE(PlayUntil([&] {
            // Stops between two throws of a trip: one has just ended and one is left.
            return match.IsPosetionEnded() && match.freeThrowCount == 1 && match.IsFreeThrow() &&
                   match.IsPlayerTurn() == mine;
        }));
        const int thrower = match.freeThrowPlayer->data->itemId, possession = IngameInfo::posetion;
        const int points = info.me.point + info.other.point;
        // Both are cleared, so who throws next, and that it is a throw at all, can come only from
        // the save.
        match.curPosetion = nullptr;
        match.freeThrowPlayer = nullptr;
        ASSERT_TRUE(IngameSave::CheckSaveData());
        EXPECT_TRUE(match.IsFreeThrow());
        EXPECT_EQ(match.freeThrowCount, 0);
        EXPECT_EQ(IngameInfo::posetion, possession);
        EXPECT_EQ(match.stagePosetion.shotPlayer->data->itemId, thrower);
        EXPECT_EQ(match.IsPlayerTurn(), mine);
        // If the trip was in the last possession of a quarter, the count begins again instead of
        // rising by one, so a number up to 1 ends the wait as well.
        ASSERT_TRUE(PlayUntil([&] { return IngameInfo::posetion == possession + 1 || IngameInfo::posetion <= 1; }));
        // One throw brings one point at most. More would mean that the trip had begun anew.
        EXPECT_LE(info.me.point + info.other.point, points + 1);
    }
}
