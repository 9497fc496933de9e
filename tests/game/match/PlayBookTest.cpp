// Plays the whole book as the court shows it.
#include "engine/core/Log.h"
#include "engine/core/Scenes.h"
#include "engine/world/Camera.h"
#include "game/match/Commentary.h"
#include "tests/game/court_player/Gym.h"

namespace {

// Counts what the match tells its view, so that a test can ask afterwards how often an attack was
// reported as over. A Fouled notice is left out of the count, because it may come on top of the
// one notice an attack is expected to give.
struct Ends : MatchView {
    Ends() { Use(); }
    void OnPosetionEnd() override { possessions++; }
    void ShowNotice(Player&, Notice notice, int) override { notices += notice != Fouled; }
    void ShowLastSeconds(float seconds) override { lastSeconds = seconds; }
    int possessions = 0, notices = 0;
    float lastSeconds = 0;
};

// Gathers the engine's log lines and the complaints of Watch in the same string, so a play fails
// also when the engine itself logs something while it runs.
struct PlayBook : Gym {
    PlayBook() {
        Scenes::Piece("stage", "Ground")->Build(nullptr);
        Log::Listen([this](std::string_view line) { log += std::string(line) + '\n'; });
    }
    // The listener holds this and writes into log, so it must be gone before the members are.
    ~PlayBook() override { Log::Listen({}); }

    /// What goes wrong. Toward the right basket nothing may happen to the ball but what a hand or a throw does; toward
    /// the left one the play runs as on a slow phone, which also hangs now and then.
    std::string Watch(const Posetion& play, int dir, bool scores) {
        log.clear();
        Begin(play, dir);
        // Reset after Begin, so that nothing reported while the play is being set up counts toward
        // its end.
        ends.possessions = ends.notices = 0;
        // Forces the outcome, so that both a hit and a miss of the same play can be watched
        // whatever was drawn.
        match.stagePosetion.bSuccessPoint = scores;
        // The score runs on from play to play, so only the difference counts. A miss is worth 0
        // times the points, which is 0.
        const int points = info.me.point, worth = scores * match.stagePosetion.point;
        // The first place of the ball is taken a moment after the start, so that setting it down
        // for the play is not seen as a leap.
        Run(0.1f);
        glm::vec3 last = BallObject().WorldPosition();
        // A play that hangs leaves after 20 seconds; its end is then never counted, and the check
        // of ends.possessions below reports it.
        while (!match.IsPosetionEnded() && Clock::now < begun + 20) {
            // To the left a step takes 0.05 seconds, and 0.3 when frame % 27 is 12. frame is not
            // reset between plays, so the long step falls on another moment of each one.
            Loop::Step(dir > 0 ? step : frame++ % 27 == 12 ? 0.3f : 0.05f);
            const glm::vec3 ball = BallObject().WorldPosition();
            // Checked to the right only: reach fits the short even step there, while in 0.3
            // seconds a fairly thrown ball may fly farther.
            if (dir > 0 && glm::distance(last, ball) > reach)
                log += "the ball leaps to another place at " + std::to_string(Clock::now - begun) + '\n';
            last = ball;
            for (const auto* men : {&match.stagePosetion.offense, &match.stagePosetion.defense})
                for (const Ref<Player>& man : *men) {
                    const glm::vec3 at = man->object().Position();
                    const bool high = at.y < -1 || at.y > 2.5f;
                    if (high || std::abs(at.x) > 27 || std::abs(at.z) > 16) log += "a man is lost\n";
                }
        }
        // What comes after the end must not count, and one still sees who gets a ball that has missed.
        const bool missed = !scores && match.stagePosetion.shotPlayer && match.freeThrowCount == 0;
        int crowded = 0, inGlass = 0;  // frames
        bool held = false;
        // Puts the quarter's last attack beyond this one, so that another attack can follow and
        // end the loop below.
        IngameInfo::totalPosetion = IngameInfo::posetion + 2;
        while (match.IsPosetionEnded()) {
            // had is the state one frame ago and held that of now, so the place is checked just on
            // the frame the ball is taken. After the loop held tells whether somebody has it at
            // the end, which the check for a miss relies on.
            const bool had = std::exchange(held, bool(Holder()));
            if (missed && held && !had && IsOutside(*Holder())) log += "a rebound is taken outside the lines\n";
            crowded += SomeStandInOneAnother();
            inGlass += SomebodyIsInTheGlass();
            Loop::Step(step);
        }
        // Steps are 1/30 second here, so 3 frames are a tenth of a second, and the 12 allowed
        // below are 0.4 seconds.
        if (inGlass > 3) log += "a man jumps into the backboard\n";  // a hand may brush it
        if (crowded > 12) log += "men stand in one another after it\n";
        if (missed && !held) log += "nobody gets the ball\n";
        if (ends.possessions != 1) log += "it ends " + std::to_string(ends.possessions) + " times\n";
        // An opening pass is known by its name standing in posetionPass. It must bring no notice
        // and no crowd sound, any other play exactly one of each; !opens turns into that 0 or 1 in
        // the comparisons.
        const bool opens = std::ranges::count(PosetionList::Get().posetionPass, play.name, &Posetion::name) > 0;
        if (ends.notices != !opens) log += "it is told " + std::to_string(ends.notices) + " times\n";
        const auto answers = std::ranges::count_if(sounds, [](auto& key) { return key.starts_with("crowd_"); });
        if (answers != !opens) log += "the hall answers " + std::to_string(answers) + " times\n";
        if (info.me.point - points != worth) log += "the score is wrong\n";
        return log;
    }

    static bool IsOutside(const Player& man) {
        constexpr float baseLine = 24.35f, sideLine = 12.95f;
        const glm::vec3 stands = man.character->object().WorldPosition();
        return std::abs(stands.x) > baseLine || std::abs(stands.z) > sideLine;
    }

    // Measures from hip to hip among the men of both sides. The inner loop stops below one, so
    // each pair is looked at once and nobody is compared with himself.
    bool SomeStandInOneAnother() const {
        constexpr float broad = 0.6f;
        std::vector<glm::vec3> hips;
        for (const PlayInfo* side : {&info.me, &info.other})
            for (const Ref<Player>& man : side->players) hips.push_back(man->character->hipPos->WorldPosition());
        for (size_t one = 0; one < hips.size(); one++)
            for (size_t other = 0; other < one; other++)
                if (glm::distance(hips[one], hips[other]) < broad) return true;
        return false;
    }

    // The glass is taken as a slab 0.06 thick that begins 0.65 behind the ring. The absolute
    // values of x and z let one slab stand for both baskets and both halves of its width. Only the
    // hands of the defenders are tried.
    bool SomebodyIsInTheGlass() const {
        constexpr float front = ringX + 0.65f, back = front + 0.06f, low = ringY - 0.46f, half = 1.55f;
        const auto isIn = [](const Ref<Object>& hand) {
            const glm::vec3 place = hand->WorldPosition();
            return std::abs(place.x) > front && std::abs(place.x) < back && std::abs(place.z) < half && place.y > low;
        };
        for (const Ref<Player>& man : match.stagePosetion.defense)
            if (isIn(man->character->leftHand) || isIn(man->character->rightHand)) return true;
        return false;
    }

    // reach is the farthest the ball may move in one step: 2 units in 1/30 second are 60 units a
    // second.
    static constexpr float step = 1 / 30.f, reach = 2;
    Ends ends;
    int frame = 0;
    std::string log;
};

/// Sees the whole court, and a quarter about to begin.
struct FromAbove : PlayBook {
    FromAbove() {
        Camera::SetScreen(1080, 1920);
        eye->Add<Camera>();
        eye->SetPosition({0, 60, 0});
        // A quarter turn about the x axis tips the camera from looking level to looking straight
        // down.
        eye->SetRotation(glm::angleAxis(glm::half_pi<float>(), glm::vec3(1, 0, 0)));
        // The count has to stand before the lists are made, since it is handed to both of them.
        match.MakePosetionCount();
        for (PlayInfo* side : {&info.me, &info.other}) MakePosetionList(*side, match.posetionCount);
        IngameInfo::quater = 1;
        IngameInfo::posetion = 0;
        IngameInfo::totalPosetion = 90;
    }
    // eye is a plain pointer, so the end of the fixture would not take the object away by itself.
    ~FromAbove() override { eye->DestroyNow(); }
    Object* eye = Object::Create("Eye");
};

/// Other men, other ways of the ball.
struct ByLuck : PlayBook, testing::WithParamInterface<uint64_t> {
    ByLuck() {
        // The seed comes before the clubs are made, so that one parameter brings the same men and
        // the same course each time.
        Random::Seed(GetParam());
        clubs.MakeClubs(75, 75);
        info.InitOpponent();
    }
};
INSTANTIATE_TEST_SUITE_P(Seeds, ByLuck, testing::Values(1, 2, 3));

}  // namespace

TEST_P(ByLuck, EveryPlayComesToItsEnd) {
    const PosetionList& book = PosetionList::Get();
    // The loops below would pass on an empty or half loaded book without a word; these sizes stop
    // that.
    ASSERT_EQ(book.list.size(), 200u);
    ASSERT_EQ(book.posetionSetPlay.size(), 16u);
    std::vector<const Posetion*> plays{&book.posetionFreeThrow};
    for (const auto* list : {&book.list, &book.posetionSetPlay, &book.posetionPass, &book.posetionFoulAtArc})
        for (const Posetion& play : *list) plays.push_back(&play);
    for (const auto& skill : book.skillPosetionList)
        for (const Posetion& play : skill) plays.push_back(&play);
    for (const Posetion* play : plays)
        for (int dir : {1, -1})
            for (bool scores : {false, true}) {
                // Without a shooter there is no basket to force, so such a play is watched only as
                // a miss.
                if (scores && play->shotPlayerNumber == PlayerNum::None) continue;
                if (const std::string wrong = Watch(*play, dir, scores); !wrong.empty())
                    ADD_FAILURE() << play->name << (dir > 0 ? ", right" : ", left") << (scores ? ", in:\n" : ":\n")
                                  << wrong;
            }
}

TEST_F(PlayBook, TheClockDoesNotRunOutBeforeTheLastShotHasLeftTheHand) {
    const PosetionList& book = PosetionList::Get();
    std::vector<const Posetion*> plays;
    for (const auto* list : {&book.list, &book.posetionSetPlay})
        for (const Posetion& play : *list) plays.push_back(&play);
    for (const auto& skill : book.skillPosetionList)
        for (const Posetion& play : skill) plays.push_back(&play);
    IngameInfo::quater = IngameInfo::MaxQuater();
    for (const Posetion* play : plays) {
        if (play->shotPlayerNumber == PlayerNum::None || play->pointType == PointType::FreeThrow) continue;
        // The last attack of the last quarter at a level score, set again for each play because
        // the one before may have moved the count or scored.
        IngameInfo::posetion = IngameInfo::totalPosetion = 20;
        info.me.point = info.other.point = 50;
        ends.lastSeconds = 0;
        Begin(*play);
        double released = 0;
        while (!match.IsPosetionEnded() && Clock::now < begun + 20) {
            const bool had = Holder();
            Loop::Step(step);
            // Each pass sets this too, and the last release is the one that stays. The ball left
            // somewhere within the step, so the step's beginning is taken.
            if (had && !Holder()) released = Clock::now - begun - step;
        }
        // lastSeconds was set to 0 beforehand, so a play for which the clock was never shown fails
        // here as well.
        EXPECT_GT(ends.lastSeconds, released) << play->name;
    }
}

/// The announcer has to have called it by then.
TEST_F(PlayBook, OneKnowsWhenAnAttackWillLoseTheBall) {
    constexpr double flight = 1.3;  // of a pass to the wrong man
    for (const Posetion& play : PosetionList::Get().list) {
        if (play.shotPlayerNumber != PlayerNum::None) continue;
        Begin(play);
        if (match.stagePosetion.FirstShot()) continue;
        // UntilShot counts from the present moment, so it has to be turned into a point in time
        // before the clock moves on.
        const double lost = Clock::now + match.stagePosetion.UntilShot();
        while (!match.stagePosetion.stopped && Clock::now < begun + 20) Loop::Step(step);
        // If the loss is expected at 5.0, the play may stop from about 4.97, one frame early, up
        // to 6.3, when the stray pass has arrived.
        EXPECT_GT(Clock::now, lost - step) << play.name;
        EXPECT_LT(Clock::now, lost + flight) << play.name;
    }
}

TEST_F(PlayBook, WhoeverIsSentAtAnAttackThatLosesTheBallRunsThereAndItEnds) {
    for (const Posetion& play : PosetionList::Get().list) {
        if (play.shotPlayerNumber != PlayerNum::None || play.ballPlayer == PlayerNum::None) continue;
        for (const Ref<Player>& man : info.me.players) {
            SCOPED_TRACE(play.name);
            log.clear();
            // The attack goes against playerDir, so it belongs to the other side and the men of
            // info.me can be sent at it.
            match.dir = 1, match.playerDir = -1;
            IngameInfo::posetion = 2, IngameInfo::totalPosetion = 20;
            // The play is shown without Begin, so the start that the 20 second limit counts from
            // is set by hand.
            begun = Clock::now;
            match.Show(play);
            Run(0.2f);
            ASSERT_TRUE(match.stagePosetion.CanPress());
            match.stagePosetion.Press(*man);
            const Player& rival = match.stagePosetion.Rival();
            // More than any distance on the court, so the first frame already replaces it.
            float nearest = 100;
            while (!match.IsPosetionEnded() && !match.stagePosetion.stopped && Clock::now < begun + 20) {
                Loop::Step(step);
                nearest = std::min(nearest, glm::distance(man->object().Position(), rival.object().Position()));
            }
            const bool wins = Holder() == man.Get();  // he has another way
            // The distance is asked only of a man who did not end up with the ball, and only where
            // FirstShot finds nothing.
            EXPECT_TRUE(match.stagePosetion.FirstShot() || wins || nearest < 3.5f) << nearest;
            EXPECT_GE(UntilEnd(), 0);
            EXPECT_EQ(log, "");
        }
    }
}

TEST_F(PlayBook, TheCommentatorKnowsWhenAMoveIsSeen) {
    using enum PlayerActionTypes;
    const std::pair<const char*, std::set<PlayerActionTypes>> plays[] = {
        {"12", {cross_arm}}, {"23", {stepback}}, {"58", {spinmove_l, spinmove_r}}, {"61", {crossover_l, crossover_r}}};
    for (const auto& [number, moves] : plays) {
        const Posetion& play = *PosetionList::Get().Find(number);
        SCOPED_TRACE(play.name);
        Begin(play, 1);
        // Worked out before the first step, because the announcer too has to know it ahead of the
        // move.
        const double expected = Clock::now + Commentary::UntilSeen(Commentary::Call(play.speech), match.stagePosetion);
        double seen = 0;
        std::map<const Player*, bool> moved;
        while (!match.IsPosetionEnded() && Clock::now < begun + 20) {
            Loop::Step(step);
            for (const Ref<Player>& man : match.stagePosetion.offense) {
                const auto& now = man->script.curAction;
                // exchange hands back whether the man was in the move a frame ago and stores
                // whether he is now, and the right side then reads the new value. So seen is set
                // only on the frame a move begins, and swapping the two sides would break that. A
                // man not yet in the map starts as false.
                if (!std::exchange(moved[man.Get()], now && moves.contains(now->action)) && moved[man.Get()])
                    seen = Clock::now;
            }
        }
        EXPECT_NEAR(seen, expected, 0.2);
    }
}

/// Also of one without a basket, and in skills, which have no number of their own.
TEST_F(PlayBook, TheCommentatorCallsAPlayAndTellsItsEnd) {
    std::vector<std::string> said;
    // said and later lines are locals caught by reference, so Say gets an empty function further
    // down, before they are gone.
    GameSound::Say = [&](GameSound::Speech, const std::string& phrase) { said.push_back(phrase); };
    GameInfo::gameType = GameType::Regular;
    IngameInfo::quater = 1;
    IngameInfo::totalPosetion = 90;
    info.me.bAutoSkill = false;
    const auto hear = [&](int number) {
        said.clear();
        info.me.posetion[0] = {number};
        // The next attack runs the other way, so starting from the opposite direction gives it to
        // info.me, whose list was just set.
        match.dir = -match.playerDir;
        match.ToNextPosetion();
        // One round for the attack and one for each free throw after it: with freeThrowCount 2
        // there are three. The outcome and the start of the time limit are set anew for each.
        for (int throws = match.curPosetion->freeThrowCount; throws >= 0; throws--) {
            match.stagePosetion.bSuccessPoint = match.curPosetion->shotPlayerNumber != PlayerNum::None;
            begun = Clock::now;
            UntilEnd();
            // Waits until the next throw is under way; otherwise UntilEnd would find the end that
            // has just been seen.
            if (throws > 0) Until([this] { return !match.IsPosetionEnded(); });
        }
        return said;
    };
    using Words = std::vector<std::string>;
    EXPECT_EQ(hear(111), (Words{"Fast_break", "And_One", "GotIt"})) << "the throw is no basket with a foul";
    EXPECT_EQ(hear(147), (Words{"Midrange_Shot", "Block"}));
    EXPECT_EQ(hear(152), (Words{"Beautiful_Spin", "Turn_Over"}));
    EXPECT_EQ(hear(161), (Words{"Kickout_and", "Nobody"}));
    EXPECT_EQ(hear(156), (Words{"Cross_Over", "Treveling"}));
    int lines = 0;
    GameSound::Say = [&](GameSound::Speech, const std::string& phrase) {
        if (phrase != "Free_ThrowShot") return;
        lines++;
        EXPECT_FALSE(match.IsFreeThrow()) << "he has thrown already";
    };
    hear(128);
    EXPECT_EQ(lines, 1);
    GameSound::Say = [](GameSound::Speech, const std::string&) {};
    for (const auto& skill : PosetionList::Get().skillPosetionList)
        for (const Posetion& play : skill) {
            EXPECT_NE(Commentary::Shout(play.speech), "") << play.name;
            // A skill may hold several plays, and each must be worth as much as the first.
            EXPECT_EQ(play.point, skill.front().point) << play.name << ": his card tells it beforehand";
        }
    for (const Posetion& play : PosetionList::Get().posetionSetPlay)
        EXPECT_NE(Commentary::Shout(play.speech), "") << play.name;
}

TEST_F(FromAbove, TheBallGoesOnToTheOtherSideByHandsAndPasses) {
    constexpr float fastest = 50, passed = 1;  // units a second; seconds
    match.ToNextPosetion();
    glm::vec3 last = BallObject().WorldPosition();
    while (IngameInfo::posetion < 30) {
        Loop::Step(frameTime);
        const glm::vec3 ball = BallObject().WorldPosition();
        // Looks only at the first second of an attack, when the ball is on its way from the other
        // side. A start that still lies ahead gives a value of 0 or less and is left out.
        if (const double since = Clock::now - match.stagePosetion.began; since > 0 && since < passed) {
            EXPECT_LT(glm::distance(last, ball) / frameTime, fastest) << match.curPosetion->name << ' ' << since;
            EXPECT_GT(ball.y, 0) << match.curPosetion->name << ' ' << since;
        }
        last = ball;
    }
}

TEST_F(FromAbove, WhoComesFromTheOtherBasketIsAtTheRingWhenHeDunks) {
    constexpr int layUp = 53, dunk = 54, rounds = 6;
    // The sides take turns, so each dunk follows a lay-up at the other basket and the man has the
    // whole court to cross. Six rounds for each side make the 12 attacks the loop runs through.
    info.me.posetion[0].assign(rounds, layUp);
    info.other.posetion[0].assign(rounds, dunk);
    match.ToNextPosetion();
    int dunks = 0;
    // had is renewed in the loop's head, which continue passes through as well, so it is the
    // holder of one frame ago on every round.
    for (const Player* had = nullptr; IngameInfo::posetion <= 2 * rounds; had = Holder()) {
        Loop::Step(frameTime);
        // Goes on only in the frame in which the ball leaves the hand of a man who was dunking.
        if (!had || Holder() || had->script.prevAction != PlayerActionTypes::dunk_twohands) continue;
        const float away =
            std::abs(match.GetTargetHoop()->WorldPosition().x - had->character->object().WorldPosition().x);
        EXPECT_LT(away, 2) << IngameInfo::posetion;
        dunks++;
    }
    // Without this the test would pass if no dunk had ever been looked at.
    EXPECT_GT(dunks, 0);
}

TEST_F(PlayBook, WhoeverIsRunOverFallsAtTheWhistleIsSoonUpAgainAndHisSideGetsTheBall) {
    constexpr float near = 2.6f, soon = 1.8f;  // units; seconds of game time, which are hardly more than one of life
    for (const char* play : {"157", "158", "159"}) {
        Begin(*PosetionList::Get().Find(play));
        ASSERT_GT(Until([this] { return Heard("sport-whistle1") > 0; }), 0) << play;
        const auto falls = [](const Ref<Player>& man) {
            return man->script.prevAction == PlayerActionTypes::down_back;
        };
        const auto& defense = match.stagePosetion.defense;
        // Exactly one must be down; with none, find_if below would give the end of the list, which
        // must not be dereferenced.
        ASSERT_EQ(std::ranges::count_if(defense, falls), 1) << play;
        const Player& hit = **std::ranges::find_if(defense, falls);
        ASSERT_TRUE(Holder()) << play;
        EXPECT_LT(glm::distance(Holder()->character->object().WorldPosition(), hit.character->object().WorldPosition()),
                  near)
            << play;
        Run(soon);
        EXPECT_EQ(hit.script.prevAction, PlayerActionTypes::stand) << play;
        // The holder must not belong to the attacking side any more, which shows that the ball has
        // changed hands after the foul.
        EXPECT_TRUE(Holder() && !match.stagePosetion.Attacks(*Holder())) << play;
    }
}

TEST_F(PlayBook, AQuarterBeginsWithoutALostBall) {
    match.MakePosetionCount();
    for (PlayInfo* side : {&info.me, &info.other}) MakePosetionList(*side, match.posetionCount);
    for (int quater = 1; quater <= 4; quater++) {
        IngameInfo::quater = quater;
        // Makes the free throw the quarter's last attack, so that its miss leads straight into the
        // next quarter with a ball still loose.
        IngameInfo::posetion = IngameInfo::totalPosetion = 30;
        info.me.point = info.other.point;  // so that the last one is followed by an overtime
        Begin(PosetionList::Get().posetionFreeThrow);
        match.stagePosetion.bSuccessPoint = false;
        UntilEnd();
        Until([=] { return IngameInfo::quater > quater; });
        // Cleared only once the new quarter has begun, so that the notice and the crowd of the
        // missed throw are not held against it.
        ends.notices = 0;
        sounds.clear();
        begun = Clock::now;
        EXPECT_GT(Until([] { return IngameInfo::posetion == 1; }), 3) << "the ball is brought in first";
        EXPECT_EQ(ends.notices, 0) << quater;
        for (const std::string& sound : sounds) EXPECT_FALSE(sound.starts_with("crowd_")) << quater << ' ' << sound;
    }
}

TEST_F(PlayBook, AJumpBallHasNoEnd) {
    for (const Posetion& play : PosetionList::Get().posetionStart) {
        Begin(play);
        // Eight seconds pass after this, and the view must not hear of an end in that time.
        ends.possessions = 0;
        Run(8);
        EXPECT_EQ(ends.possessions, 0) << play.name;
    }
}
