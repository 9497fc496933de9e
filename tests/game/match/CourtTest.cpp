/*
 * Runs plays of a match on the real stage, frame by frame, and checks what somebody in front of
 * the screen would see: where men, ball and ring are in the picture, how long things take, and
 * what crowd, boards and benches do. Usually a test sets the screen, calls Prepare, chooses the
 * side that attacks, shows a play by its name and steps the loop until it has ended. The clock,
 * the quarter, the count of possessions and the random numbers are shared state, so their values
 * have to be set before the play is shown. The commentary's phrases and sound files are checked at
 * the end without a stage.
 */
#include <set>

#include "engine/animation/Skeleton.h"
#include "engine/core/Scenes.h"
#include "engine/services/Files.h"
#include "engine/services/Random.h"
#include "engine/world/Camera.h"
#include "engine/world/Light.h"
#include "game/core/GameLook.h"
#include "game/core/GameProperty.h"
#include "game/match/Commentary.h"
#include "game/match/Court.h"
#include "game/match/Scoreboard.h"
#include "game/records/Account.h"
#include "game/records/AdReward.h"
#include "game/records/League.h"
#include "game/records/PickupGame.h"
#include "tests/game/court_player/Gym.h"

namespace {

/// The real scenery, with two clubs.
struct Scenery : PlayerFolder {
    // The fixed seed makes random choices repeat from run to run. The emblems differ, so that a
    // colour tells whose bench, floor or fans one sees. League and pickup game take the same
    // opponent.
    Scenery() {
        Random::Seed(5);
        VX::Data::Account.emblem = 3;
        VX::Data::League.oppInfoRegular->emblem = 5;
        VX::Data::PickupGame.oppInfo = VX::Data::League.oppInfoRegular;
        clubs.MakeClubs(75, 75);
    }
    // The clock's scale and running tweens don't belong to the stage and would go on into the next
    // test.
    ~Scenery() override {
        stage->DestroyNow();
        Clock::scale = 1;
        Tween::KillAll();
    }
    // Type and stage of the game are set before the Init calls, which choose the opponent and the
    // court by them. The screen has to be set before this too, as its shape decides which camera
    // is used.
    void Prepare(int gameType, int pickupStage = 1) {
        GameInfo::gameType = gameType;
        VX::Data::PickupGame.stage = pickupStage;
        Find<IngameInfo>()->InitInfo();  // the last test may have left a match behind
        IngameInfo::totalPosetion = 20;
        Find<IngameInfo>()->InitOpponent();
        Find<PosetionManager>()->Init();
    }
    /// It goes on by itself, on a phone's screen.
    void PlayLeagueGame() {
        Camera::SetScreen(1080, 1920);
        Prepare(GameType::Regular);
        match.MakePosetionCount();
        match.OnGameStart(0);
    }
    /// The next play that is shown can end the match.
    void PrepareLastShot() {
        // Leaves the score to the test, because the score decides whether the shot still matters.
        // A test that wants an earlier quarter changes it after this call.
        Prepare(GameType::Regular);
        IngameInfo::quater = IngameInfo::MaxQuater();
        IngameInfo::posetion = IngameInfo::totalPosetion;
        match.dir = match.playerDir;
    }
    /// Men in the part of the picture that neither the cards nor the news cover.
    int CountSeen() const {
        // A viewport runs from 0 to 1 both ways. A point is inside the free part if clamping to
        // that part leaves it as it is; many tests below use the same comparison.
        const auto [low, high] = MatchView::Get().FreeOfCourt();
        int seen = 0;
        for (const PlayInfo* team : match.stagePosetion.teams)
            for (const Ref<Player>& man : team->players) {
                const glm::vec2 at = Camera::Main()->ToViewport(man->character->object().WorldPosition());
                seen += at == glm::clamp(at, {0, low}, {1, high});
            }
        return seen;
    }
    // The colour of the first surface tells the club; it depends on the emblem and on whether the
    // club plays away.
    static bool IsOf(const CourtSubPlayer& man, const PlayInfo& club) {
        const Model& body = *man.object().GetBelow<Model>();
        return body.Slots()[0].surface->colour == GameLook::TracksuitColour(club.emblem, club.away);
    }

    // The order of these members matters: match is found on the stage, so the stage has to be
    // built before it.
    Object* stage = Scenes::Piece("stage", "Stage")->Build(nullptr);
    Simulation clubs;
    PosetionManager& match = *Find<PosetionManager>();
};

}  // namespace

TEST_F(Scenery, CameraSuitsTheScreen) {
    // Two screens for each camera. By height over width they are 1.33 and 1.78, then 2.16 and
    // 2.22, then 2.4 and 2.44, so the limits lie somewhere between these pairs.
    const struct {
        int width, height;
        Ref<Object> camera;
    } screens[] = {{1536, 2048, match.cameraType_6S},   {1080, 1920, match.cameraType_6S},
                   {1000, 2160, match.cameraType_X},    {1080, 2400, match.cameraType_X},
                   {1000, 2400, match.cameraType_Fold}, {1080, 2640, match.cameraType_Fold}};
    for (const auto& screen : screens) {
        Camera::SetScreen(screen.width, screen.height);
        Prepare(GameType::Regular);
        EXPECT_EQ(Camera::Main()->object().Parent(), screen.camera.Get()) << screen.width << " x " << screen.height;
        EXPECT_EQ(match.stagePosetion.posetionCamera, screen.camera);
    }
}

TEST_F(Scenery, AShooterIsSeenTogetherWithTheRing) {
    const glm::vec2 size{1080, 1920};
    Camera::SetScreen(int(size.x), int(size.y));
    Prepare(GameType::Regular);
    // In pixels from the bottom, since the height on the screen grows upwards: what is lower than
    // this is covered.
    const float cards = MatchView::FreePart().low * size.y;
    constexpr float halfBall = 15;  // so much of it may be cut off when it jumps away from the ring
    constexpr float large = 52;     // pixels a unit
    constexpr float arrives = 3;
    constexpr float together = 13;  // from farther away, the ring is seen when the ball is half way there
    for (const char* play : {"1", "5", "10", "13", "18", "26", "27", "77", "99", "190", "s8", "s10", "k4"}) {
        for (int dir : {1, -1}) {
            // Both are turned together, so it remains the player's own attack in either direction.
            match.dir = match.playerDir = dir;
            match.Show(*PosetionList::Get().Find(play));
            const auto on = [](const glm::vec3& place) { return glm::vec2(Camera::Main()->ToScreen(place)); };
            const auto isSeen = [&](const glm::vec2& at, const glm::vec2& edge) {
                return at == glm::clamp(at, edge, size - edge);
            };
            bool thrown = false;
            float far = 0;   // from where it was thrown to the ring
            int frames = 0;  // with the ball at the ring
            while (!match.IsPosetionEnded()) {
                Loop::Step(1 / 60.f);
                const Player& shooter = *match.stagePosetion.shotPlayer;
                // Skips frames before the throw and those in which a man holds the ball; what
                // follows looks only at a ball in flight.
                if (!IsShot(shooter.script.prevAction) || match.FindBallPlayer()) continue;
                // True just once for each play, in the first frame after the ball has left his
                // hand. His height is dropped from the position, so a shooter in the air is
                // measured at the floor below him.
                if (!std::exchange(thrown, true)) {
                    const glm::vec3 feet = shooter.object().WorldPosition() * glm::vec3(1, 0, 1);
                    EXPECT_GT(on(feet).y, cards) << play << ' ' << dir << ": he stands behind the cards";
                    EXPECT_TRUE(isSeen(on(feet), 0.1f * size)) << play << ' ' << dir << ' ' << on(feet).x;
                    EXPECT_GT(on(feet + glm::vec3(0, 1, 0)).y - on(feet).y, large) << play << ' ' << dir;
                }
                const glm::vec3 ball = match.stagePosetion.ball->object().WorldPosition(),
                                hoop = match.GetTargetHoop()->WorldPosition();
                // A negative edge widens the picture, here by 15 pixels on each side.
                EXPECT_TRUE(isSeen(on(ball), glm::vec2(-halfBall))) << play << ' ' << dir << ' ' << on(ball).x;
                const float way = std::abs(hoop.x - ball.x);
                far = std::max(far, way);
                // Measured along the court. A shot from 20 units has to show the ring once the
                // ball is less than 10 away from it; one from less than 13 has to show it all the
                // time.
                const bool comes = far < together || way < far / 2;
                EXPECT_TRUE(!comes || isSeen(on(hoop), glm::vec2(0))) << play << ' ' << dir << ' ' << on(hoop).x;
                if (glm::distance(ball, hoop) > arrives) continue;
                frames++;
                EXPECT_GT(on(hoop * glm::vec3(1, 0, 1)).y, cards) << play << ": who fights for the ball";
            }
            // Makes sure that the ball has come to the ring at all, or the check of the floor
            // below it would have passed without looking.
            EXPECT_GT(frames, 5) << play;
        }
    }
}

TEST_F(Scenery, AfterACutTheBallIsInThePictureThoughTheMenWereStillOnTheirWay) {
    Camera::SetScreen(1080, 1920);
    Prepare(GameType::Regular);
    const Posetion& play = *PosetionList::Get().Find("4");
    match.dir = match.playerDir;
    match.Show(play);
    Loop::Step(1 / 60.f);
    match.dir = -match.dir;
    // This play follows on the run, and the men get one frame of it. The next Show comes without
    // RunOn, so it cuts while they have hardly set out.
    match.stagePosetion.RunOn();
    match.Show(play);
    Loop::Step(1 / 60.f);
    match.Show(play);
    Loop::Step(1 / 60.f);
    const float x = Camera::Main()->ToScreen(match.stagePosetion.ball->object().WorldPosition()).x;
    EXPECT_TRUE(x > 0 && x < 1080) << x;
}

TEST_F(Scenery, OnlyALastShotThatCanTurnTheMatchIsSlowAndOnlyForWhoSeesIt) {
    Camera::SetScreen(1080, 1920);
    PrepareLastShot();
    // Returns the slowest pace of the play. A step of 1/60 second times 60 gives 1 at the usual
    // speed and 0.5 at half speed. The argument behind is what the player's club lacks: at 0 a
    // basket wins, at -1 it leads already.
    const auto slowest = [this](int behind, bool watched) {
        Match().other.point = Match().me.point + behind;
        stage->Find("Scenery")->SetActive(watched);
        match.Show(*PosetionList::Get().Find("2"));
        match.stagePosetion.bSuccessPoint = false;
        Loop::Step(0);  // the last frame's pace has passed
        double least = 1;
        while (!match.IsPosetionEnded()) {
            const double before = Clock::now;
            Loop::Step(1 / 60.f);
            least = std::min(least, 60 * (Clock::now - before));
        }
        Loop::Step(1 / 60.f);
        // One frame after the miss the usual pace has to be back.
        EXPECT_NEAR(60 * Clock::delta, 1, 1e-3) << "it has missed";
        return least;
    };
    EXPECT_LT(slowest(0, true), 0.6);
    EXPECT_NEAR(slowest(0, false), 1, 1e-3) << "another page is open";
    EXPECT_NEAR(slowest(-1, true), 1, 1e-3) << "it is won already";
    IngameInfo::quater = 1;
    EXPECT_NEAR(slowest(0, true), 1, 1e-3) << "there is time left";
}

TEST_F(Scenery, WhoeverIsCalledIsSeenFromNearByAndHardlyHoldsUpTheMatch) {
    Camera::SetScreen(1080, 1920);
    Prepare(GameType::Regular);
    Object* scenery = stage->Find("Scenery");
    // Shows the play and returns how large the man got in the picture and how long the play took.
    // Success and a clean shot are fixed, so that runs with and without a call differ by the call
    // alone.
    const auto show = [this, scenery](const char* play, bool called, bool leaves = false) {
        Match().me.skillPlayer = called ? Match().me.players.front() : nullptr;
        match.dir = match.playerDir;
        match.Show(*PosetionList::Get().Find(play));
        StagePosetion& stage = match.stagePosetion;
        stage.bSuccessPoint = true;
        stage.shotSuccessFailTypes = nullptr;
        stage.shotTypes.shotSuccessTypes = {ShotSuccessType::CleanShot};  // one that dances on the ring takes longer
        const Object& man = stage.shotPlayer->object();
        // Real time, so that slow motion counts as the delay that it is for the viewer.
        const double began = Clock::realNow;
        float largest = 0;  // a unit beside him
        while (!match.IsPosetionEnded()) {
            // Whoever has been on another page comes back as the man shows what he can.
            const auto shot = stage.FirstShot();
            // With leaves, the scenery stays hidden until half a second before the shot. Hidden
            // frames aren't measured, so the size is that of the picture one comes back to.
            if (leaves) scenery->SetActive(!shot || Clock::now - stage.began > shot->begins - 0.5f);
            Loop::Step(1 / 60.f);
            if (!scenery->Active()) continue;
            const glm::vec3 feet = man.WorldPosition();
            const auto high = [](const glm::vec3& place) { return Camera::Main()->ToScreen(place).y; };
            // The height in pixels of one unit at his feet grows as the camera comes nearer; the
            // largest of the play is kept.
            largest = std::max(largest, high(feet + glm::vec3(0, 1, 0)) - high(feet));
        }
        return std::pair(largest, Clock::realNow - began);
    };
    for (const char* play : {"k1", "k5"}) {
        const auto [small, usual] = show(play, false);
        const auto [large, longer] = show(play, true);
        // Being called must make him more than 15 percent larger and may cost at most half a
        // second. After a return from another page he may be less than 10 percent larger still, or
        // the camera started too near.
        EXPECT_GT(large, 1.15f * small) << play;
        EXPECT_LT(longer, usual + 0.5) << play;
        EXPECT_LT(show(play, true, true).first, 1.1f * large) << play << ": the picture has begun inside him";
    }
}

TEST_F(Scenery, OneSeesTheBallAndWhoeverIsCalledWhenHeHasIt) {
    const glm::vec2 size{1080, 1920};
    Camera::SetScreen(int(size.x), int(size.y));
    Prepare(GameType::Regular);
    const float cards = (MatchView::FreePart().low - 0.01f) * size.y;  // his soles may touch them
    for (int number = 1; number <= 12; number++) {
        Match().me.skillPlayer = Match().me.players.front();
        match.dir = match.playerDir;
        match.Show(*PosetionList::Get().Find("k" + std::to_string(number)));
        const StagePosetion& stage = match.stagePosetion;
        // From 1.2 seconds before his shot on; what the picture shows earlier isn't checked here.
        const double shows = stage.began + stage.FirstShot()->begins - 1.2;
        int unseen = 0;
        while (!match.IsPosetionEnded()) {
            Loop::Step(1 / 60.f);
            if (Clock::now < shows) continue;
            // The ball may be behind the cards, so its lowest height is 0, but the feet of whoever
            // holds it have to be above them.
            const auto isSeen = [&](const glm::vec3& place, float lowest) {
                const glm::vec2 at = Camera::Main()->ToScreen(place);
                return at == glm::clamp(at, {0, lowest}, size);
            };
            const Player* holder = match.FindBallPlayer();
            unseen += !isSeen(stage.ball->object().WorldPosition(), 0) ||
                      (holder && !isSeen(holder->character->object().WorldPosition(), cards));
        }
        // Two frames in which one of them is outside are allowed for each play.
        EXPECT_LT(unseen, 3) << number;
    }
}

/// From his last dribble on: a step back on the wing, a fadeaway on the viewer's side, and a lob from half court.
TEST_F(Scenery, WhoeverIsCalledForTheLastShotIsSeenFromHeadToFoot) {
    Camera::SetScreen(1080, 1920);
    for (const char* play : {"k5b", "k11e", "k6e"}) {
        PrepareLastShot();
        Match().other.point = Match().me.point + 1;
        Match().me.skillPlayer = Match().me.players.front();
        match.Show(*PosetionList::Get().Find(play));
        const StagePosetion& stage = match.stagePosetion;
        const Player& man = *stage.shotPlayer;
        const double begins = stage.began + stage.FirstShot()->begins - 0.4;
        int cut = 0;  // pictures
        while (!match.IsPosetionEnded()) {
            Loop::Step(1 / 60.f);
            // After his shot he counts only as long as he is in the air; once he has landed
            // without the ball, the picture may leave him.
            if (Clock::now < begins || (match.FindBallPlayer() != &man && man.object().Position().y <= 0)) continue;
            const auto isOutside = [&](const char* bone) {
                const float x = Camera::Main()->ToViewport(man.character->Get<Skeleton>()->World(bone)[3]).x;
                return x < 0 || x > 1;
            };
            // However many of the five bones are outside at the left or right, the frame counts
            // once.
            cut += std::ranges::any_of(std::array{"head", "hand.L", "hand.R", "foot.L", "foot.R"}, isOutside);
        }
        EXPECT_EQ(cut, 0) << play;
    }
}

/// From both corners, both wings and the middle, and a called man's shot from half court.
TEST_F(Scenery, TheShotThatMayDecideTheMatchIsSeenFromNearBy) {
    constexpr float large = 120;  // pixels a unit
    Camera::SetScreen(1080, 1920);
    const auto [low, high] = MatchView::FreePart();
    for (const char* play : {"1", "5", "9", "13", "26", "k4c", "k4f"}) {
        PrepareLastShot();
        // One point behind, so any basket turns the match.
        Match().other.point = Match().me.point + 1;
        match.Show(*PosetionList::Get().Find(play));
        const Player& man = *match.stagePosetion.shotPlayer;
        while (!IsShot(man.script.prevAction) || match.FindBallPlayer()) Loop::Step(1 / 60.f);
        const auto on = [&](float up) {
            return Camera::Main()->ToViewport(man.character->object().WorldPosition() + glm::vec3(0, up, 0)).y;
        };
        // The viewport's height times 1920 gives pixels, so a unit of his body has to fill more
        // than 120 of them. The next check takes a point 1.6 units up and measures it in the free
        // part, where 0 is the lower edge and 1 the upper: it must lie between 0.3 and 0.7.
        EXPECT_GT(1920 * (on(1) - on(0)), large) << play;
        EXPECT_NEAR((on(1.6f) - low) / (high - low), 0.5f, 0.2f) << play << ": in the middle of the free part";
    }
}

TEST_F(Scenery, OneSeesWhereAShotComesDownEvenWhenTheShooterHasLandedBefore) {
    constexpr float near = 4;  // the ball, to the ring
    Camera::SetScreen(1080, 1920);
    Prepare(GameType::Regular);
    for (const char* play : {"108", "131"}) {
        match.dir = match.playerDir;
        match.Show(*PosetionList::Get().Find(play));
        const StagePosetion& stage = match.stagePosetion;
        float edge = 1;  // of the picture: so far from it is the ring, in parts of its width
        while (!match.IsPosetionEnded()) {
            Loop::Step(1 / 60.f);
            const glm::vec3 hoop = match.GetTargetHoop()->WorldPosition();
            // From the shot on, with the ball in nobody's hands and less than 4 units from the
            // ring.
            const bool comes = Clock::now > stage.began + stage.FirstShot()->begins && !match.FindBallPlayer() &&
                               glm::distance(stage.ball->object().WorldPosition(), hoop) < near;
            const float x = Camera::Main()->ToViewport(hoop).x;
            // Keeps the least distance to the left or right edge: a ring at 0.85 is 0.15 away from
            // the right one.
            if (comes) edge = std::min({edge, x, 1 - x});
        }
        EXPECT_GT(edge, 0.1f) << play;
    }
}

TEST_F(Scenery, WhoeverLeadsInTheLastPossessionKeepsTheBallUntilTheHorn) {
    Camera::SetScreen(1080, 1920);
    for (const int lead : {1, 12}) {
        PrepareLastShot();
        PlayInfo& me = Match().me;
        me.point = Match().other.point + lead;
        match.Show(*PosetionList::Get().Find("2"));
        // Any shot would now score, so an unchanged score means that nobody has shot. That is
        // expected with a lead of 1, but not with one of 12.
        match.stagePosetion.bSuccessPoint = true;
        const int before = me.point;
        while (!match.IsPosetionEnded()) Loop::Step(1 / 60.f);
        EXPECT_EQ(me.point == before, lead == 1) << "with a clear lead he may as well shoot";
    }
}

TEST_F(Scenery, TheLastBasketOfAQuarterIsSeenBeforeTheBench) {
    constexpr float glad = 1.3f, frame = 1 / 60.f;  // seconds
    Camera::SetScreen(1080, 1920);
    for (const int gameType : {GameType::Regular, GameType::Pickup}) {
        PrepareLastShot();
        // PrepareLastShot sets up a league match, so the type is changed after it. In quarter 1
        // the last possession ends a quarter and not the match.
        GameInfo::gameType = gameType;
        IngameInfo::quater = 1;
        match.Show(*PosetionList::Get().Find("2"));
        match.stagePosetion.bSuccessPoint = true;
        while (!match.IsPosetionEnded()) Loop::Step(frame);
        const double cut = match.stagePosetion.cut;
        for (float seen = 0; seen < glad; seen += frame) Loop::Step(frame);
        // stage.cut changes with each new picture. For 1.3 seconds after the basket the league
        // must keep the old one, while the pickup game must have gone on.
        EXPECT_EQ(match.stagePosetion.cut == cut, gameType == GameType::Regular) << "the street plays on at once";
    }
}

TEST_F(Scenery, WhoeverWinsTheMatchWithTheLastShotIsMobbedWhereHeStands) {
    Camera::SetScreen(1080, 1920);
    for (const char* play : {"2", "26", "77"}) {  // a three-pointer, one from far away, a layup
        PrepareLastShot();
        Match().other.point = Match().me.point + 1;
        match.Show(*PosetionList::Get().Find(play));
        StagePosetion& stage = match.stagePosetion;
        stage.bSuccessPoint = true;
        const Player& hero = *stage.shotPlayer;
        while (!match.IsPosetionEnded()) Loop::Step(1 / 60.f);
        const double cut = stage.cut;
        for (int frame = 0; frame < 180; frame++) Loop::Step(1 / 60.f);
        // Asked for three seconds after the basket, when the celebration is already going on: it
        // must find the same hero and not cut to him again.
        stage.ShowWinners(true);
        EXPECT_EQ(stage.winner, &hero) << play;
        EXPECT_EQ(stage.cut, cut) << play << ": the picture needn't go anywhere else";
        for (const Ref<Player>& man : Match().me.players)
            EXPECT_LT(glm::distance(man->character->object().WorldPosition(), hero.object().Position()), 5) << play;
        for (const Ref<Player>& man : Match().other.players)
            EXPECT_GT(glm::distance(man->character->object().WorldPosition(), hero.object().Position()), 3)
                << play << ": the rivals leave them alone";
        // Divided by the size of the screen, this is the point 2 units above the hero's place in
        // parts of the picture: between 0.25 and 0.75 across, and between 0.3 and 0.8 upwards.
        const glm::vec2 at =
            Camera::Main()->ToScreen(hero.object().Position() + glm::vec3(0, 2, 0)) / glm::vec3(1080, 1920, 1);
        EXPECT_EQ(at, glm::clamp(at, glm::vec2(0.25f, 0.3f), glm::vec2(0.75f, 0.8f))) << play;
    }
}

TEST_F(Scenery, ALastShotThatSavesTheMatchIsCheeredLikeAVictoryBeforeTheBreak) {
    PrepareLastShot();
    match.Show(*PosetionList::Get().Find("2"));
    StagePosetion& stage = match.stagePosetion;
    stage.bSuccessPoint = true;
    // Read after Show, because stage.point depends on the play. The rivals lead by just what the
    // shot is worth, so the basket ties the match and doesn't win it.
    Match().other.point = Match().me.point + stage.point;
    const Player& hero = *stage.shotPlayer;
    while (!match.IsPosetionEnded()) Loop::Step(1 / 60.f);
    const double cut = stage.cut;
    for (int frame = 0; frame < 120; frame++) Loop::Step(1 / 60.f);
    EXPECT_EQ(stage.winner, &hero);
    EXPECT_EQ(stage.cut, cut);
    // Two seconds after the basket the picture is still the same; four seconds later it must have
    // changed.
    for (int frame = 0; frame < 240; frame++) Loop::Step(1 / 60.f);
    EXPECT_NE(stage.cut, cut) << "the break comes soon";
}

TEST_F(Scenery, ALastShotThatDancesOnTheRingDoesntDoSoForEver) {
    Camera::SetScreen(1080, 1920);
    PrepareLastShot();
    match.Show(*PosetionList::Get().Find("2"));
    StagePosetion& stage = match.stagePosetion;
    stage.bSuccessPoint = true;
    stage.shotSuccessFailTypes = nullptr;
    // The one way to score that keeps the ball on the ring longest is forced, so the test doesn't
    // depend on chance.
    stage.shotTypes.shotSuccessTypes = {ShotSuccessType::RimBounceManyTimes};
    Clock::scale = GameInfo::Property()->MatchTimeScale();
    float atRing = 0;
    while (!match.IsPosetionEnded()) {
        Loop::Step(1 / 60.f);
        const glm::vec3 ball = stage.ball->object().WorldPosition();
        // Sums up real time while the ball is within 1.5 units of the ring. The match runs at its
        // own scale here, so match time would give another number.
        if (glm::distance(ball, match.GetTargetHoop()->WorldPosition()) < 1.5f) atRing += Clock::realDelta;
    }
    EXPECT_GT(atRing, 1);
    EXPECT_LT(atRing, 2.3f) << "real seconds";
    Loop::Step(1 / 60.f);
    EXPECT_LT(Clock::delta, 0.6f * Clock::passing) << "the basket itself is seen slowly again";
}

TEST_F(Scenery, TheShotClockNeverShowsMoreThanTheMatchHasLeft) {
    Prepare(GameType::Regular);
    const auto clock = [] { return Surface::Of("clock", "arena")->picture; };
    match.court->StartClock();
    match.court->LimitClock(9);
    // Two equal pictures mean that the same number is shown, which is all that the test compares.
    const auto nine = clock();
    // The second row goes on where the first ends. After 13 seconds the clock must still show
    // nine, as the shot clock itself has more left; after 17 it must show something else.
    for (const auto& [seconds, same] : {std::pair(13, true), {4, false}}) {
        // The step is real time, so dividing by the scale lets a tenth of a second pass in the
        // match: at scale 2 it is 0.05.
        for (int steps = 0; steps < 10 * seconds; steps++) Loop::Step(0.1f / Clock::scale);
        EXPECT_EQ(clock() == nine, same);
    }
}

/// From the first throw to the next attack, in real seconds of a match at its usual speed. The shot clock waits.
TEST_F(Scenery, FreeThrowsAreSeenOneByOneButSoonOver) {
    Camera::SetScreen(1080, 1920);
    Prepare(GameType::Regular);
    Clock::scale = GameInfo::Property()->MatchTimeScale();
    // Throws and the longest time for them, 1.5 seconds a throw. Eight seeds for each number let
    // the attacks before and after turn out differently.
    for (const auto& [throws, longest] : {std::pair(2, 3.f), {3, 4.5f}})
        for (int seed = 0; seed < 8; seed++) {
            SCOPED_TRACE(throws);
            Random::Seed(uint64_t(seed));
            IngameInfo::posetion = 1;  // or these attacks would sooner or later end the match
            match.dir = match.playerDir;
            match.freeThrowCount = throws;
            // Emptied, so that the foul in this play chooses the thrower.
            match.freeThrowPlayer = nullptr;
            match.Show(*PosetionList::Get().Find("111"));
            std::set<double> seen;
            double begun = 0;
            const auto clock = [] { return Surface::Of("clock", "arena")->picture; };
            auto stood = clock();
            do {
                Loop::Step(1 / 60.f);
                if (!match.IsFreeThrow()) continue;
                // Time and clock are taken in the first frame of the first throw; the clock must
                // show the same picture until the last one is over.
                if (seen.empty()) begun = Clock::realNow, stood = clock();
                EXPECT_EQ(clock(), stood);
                // Each throw begins at a time of its own, so the size of the set is the number of
                // throws that were shown.
                seen.insert(match.stagePosetion.began);
            } while (seen.empty() || match.IsFreeThrow());
            EXPECT_EQ(seen.size(), size_t(throws));
            EXPECT_LT(Clock::realNow - begun, longest);
        }
}

TEST_F(Scenery, FromAFoulToTheLineEverybodyWalksAndNothingIsCut) {
    constexpr float farthest = 1, longest = 6;  // of a man in one frame; seconds from the foul to the throw
    Camera::SetScreen(1080, 1920);
    Prepare(GameType::Regular);
    const StagePosetion& stage = match.stagePosetion;
    for (const char* play : {"111", "119", "a2"}) {
        match.dir = match.playerDir;
        match.freeThrowCount = 2;
        match.freeThrowPlayer = nullptr;
        match.Show(*PosetionList::Get().Find(play));
        while (!match.freeThrowPlayer) Loop::Step(1 / 30.f);
        // freeThrowPlayer is set at the foul, so the loop above ends there and the measuring
        // starts from that moment.
        const double cut = stage.cut, fouled = Clock::now;
        std::map<const Player*, glm::vec3> were;
        while (!match.IsFreeThrow() && Clock::now < fouled + longest) {
            Loop::Step(1 / 30.f);
            for (const PlayInfo* team : stage.teams)
                for (const Ref<Player>& man : team->players) {
                    const glm::vec3 is = man->character->object().WorldPosition();
                    // try_emplace stores his place when he is seen for the first time and
                    // otherwise finds the one of the frame before; fresh tells which. Without it
                    // the first distance would have nothing to start from.
                    const auto [was, fresh] = were.try_emplace(man.Get(), is);
                    const float x = Camera::Main()->ToViewport(is).x;
                    // Outside the picture a man may jump to another place, since nobody sees it.
                    const bool watched = !fresh && x > 0 && x < 1;
                    EXPECT_LT(watched ? glm::distance(is, was->second) : 0, farthest) << play;
                    was->second = is;
                }
        }
        // The loop above also ends when the 6 seconds are over, so it has to be checked that the
        // free throw has really begun.
        EXPECT_TRUE(match.IsFreeThrow()) << play;
        EXPECT_EQ(stage.cut, cut) << play;
        EXPECT_EQ(BallHandling::HolderOf(*stage.ball), stage.shotPlayer.Get()) << play;
    }
}

TEST_F(Scenery, TheMenRunToTheOtherBasketAndTheCameraWithThem) {
    constexpr float farthest = 1.3f;  // of a man, in one frame
    constexpr float line = 22.5f;     // behind it the ball is thrown in
    constexpr float near = 4.5f;      // seconds before a shot: from then on the picture makes room for the shooter
    constexpr int rounds = 12;
    PlayLeagueGame();
    const StagePosetion& stage = match.stagePosetion;
    std::map<const Player*, glm::vec3> were;
    int turns = 0;
    int carried = 0, central = 0;  // frames in which no shot is near, and those with the ball near the middle
    for (int frames = 0; turns < rounds && frames < 6000; frames++) {
        const int side = stage.side;
        const double cut = stage.cut;
        Loop::Step(1 / 30.f);
        // A change of side counts only if the picture wasn't cut, as only then one sees the men
        // run across.
        turns += stage.side != side && stage.cut == cut;
        int seen = 0;
        for (const PlayInfo* team : stage.teams)
            for (const Ref<Player>& man : team->players) {
                const glm::vec3 is = man->character->object().WorldPosition();
                const auto [was, fresh] = were.try_emplace(man.Get(), is);
                const float x = Camera::Main()->ToViewport(is).x;
                seen += IsSeen(is);
                const bool watched = !fresh && stage.cut == cut && x > 0 && x < 1;
                EXPECT_LT(watched ? glm::distance(is, was->second) : 0, farthest) << match.curPosetion->name;
                was->second = is;
            }
        EXPECT_GT(seen, 0) << match.curPosetion->name;
        const glm::vec3 ball = stage.ball->object().WorldPosition();
        const Player* holder = BallHandling::HolderOf(*stage.ball);
        // Leaves the frames in which an attacker brings the ball up and the attack is still open.
        // Behind the line at 22.5 the ball is being thrown in, where the picture follows other
        // rules.
        if (!holder || !stage.Attacks(*holder) || !stage.CanChange() || std::abs(ball.x) > line) continue;
        if (stage.UntilShot() < near) continue;
        // Near the middle is from 0.3 to 0.7 of the picture's width; more than 80 percent of the
        // frames counted have to have the ball there.
        carried++, central += std::abs(Camera::Main()->ToViewport(ball).x - 0.5f) < 0.2f;
    }
    EXPECT_EQ(turns, rounds);
    EXPECT_GT(central, 0.8f * float(carried)) << "the picture runs ahead of the ball";
}

TEST_F(Scenery, WhileTheMatchWaitsAllTenAreInThePicture) {
    // A view that makes the match wait for the user whenever the test sets waits.
    struct Asked : MatchView {
        bool IsAttackAwaited() const override { return waits; }
        bool waits = false;
    } view;
    view.Use();
    PlayLeagueGame();
    const StagePosetion& stage = match.stagePosetion;
    for (int wait = 1; wait <= 5; wait++) {
        while (IngameInfo::posetion < 3 * wait) Loop::Step(1 / 30.f);
        view.waits = true;
        while (!stage.gathered) Loop::Step(1 / 30.f);
        if (Player* holder = BallHandling::HolderOf(*stage.ball))  // he may have fetched it from far off
            holder->object().SetPosition(*stage.gathered * glm::vec3(1, 0, 1) + glm::vec3(9, 0, 0));
        for (int frame = 0; frame < 120; frame++) Loop::Step(1 / 30.f);
        EXPECT_EQ(CountSeen(), 10) << IngameInfo::posetion << ": " << match.curPosetion->name;
        std::vector<glm::vec2> places;  // the user may have to choose one of his men, so none hides another
        for (const Ref<Player>& man : Match().me.players) {
            const glm::vec2 at = Camera::Main()->ToViewport(man->character->object().WorldPosition());
            // The picture is 9 wide and 16 high, so the width is turned into parts of the height
            // before distances are taken. Two men who are 0.1 of the width apart are 0.056 apart
            // in this measure, which is more than 0.04.
            places.push_back({at.x * 9 / 16, at.y});
        }
        constexpr float broad = 0.04f;  // a man, in parts of the picture's height
        for (size_t n = 0; n < places.size(); n++)
            for (size_t m = 0; m < n; m++)
                EXPECT_GT(glm::distance(places[n], places[m]), broad) << match.curPosetion->name;
        view.waits = false;
    }
}

TEST_F(Scenery, WhileTheMatchWaitsThePictureIsStraightAlsoAfterALostBall) {
    struct Asked : MatchView {
        bool IsAttackAwaited() const override { return true; }
    } view;
    view.Use();
    Camera::SetScreen(1080, 1920);
    Prepare(GameType::Regular);
    match.MakePosetionCount();
    for (const Posetion& play : PosetionList::Get().list) {
        // Only plays that have no shooter, in which the ball is lost.
        if (play.shotPlayerNumber != PlayerNum::None) continue;
        IngameInfo::posetion = 3;
        match.dir = match.playerDir;
        match.Show(play);
        // Up to 20 seconds for the men to gather, then 5 more for the camera to come to rest.
        for (int frame = 0; frame < 600 && !match.stagePosetion.gathered; frame++) Loop::Step(1 / 30.f);
        for (int frame = 0; frame < 150; frame++) Loop::Step(1 / 30.f);
        EXPECT_TRUE(match.stagePosetion.gathered);
        // The camera's right hand then points along the court, so the picture isn't turned to
        // either side.
        EXPECT_NEAR(Camera::Main()->object().Right().z, 0, 0.02f) << play.name;
    }
}

TEST_F(Scenery, AllTenComeTogetherQuicklyWhenTheUserIsAskedWhoTakesTheLastShot) {
    struct Asked : MatchView {
        bool AskWhoShoots() override { return true; }
    } view;
    view.Use();
    Camera::SetScreen(1080, 1920);
    for (const char* play : {"2", "77"}) {  // a three-pointer, a layup
        PrepareLastShot();
        // The rivals have the last possession but one, and the question about the last shot comes
        // as soon as it is over.
        IngameInfo::posetion--;
        match.dir = -match.playerDir;
        match.Show(*PosetionList::Get().Find(play));
        match.stagePosetion.bSuccessPoint = true;
        Clock::scale = GameInfo::Property()->MatchTimeScale();
        while (!match.IsPosetionEnded()) Loop::Step(1 / 60.f);
        const double scored = Clock::realNow;
        while (CountSeen() < 10 && Clock::realNow < scored + 5) Loop::Step(1 / 60.f);
        EXPECT_LT(Clock::realNow - scored, 2.5) << play;
        Clock::scale = 1;
    }
}

TEST_F(Scenery, WhenAShotHasMissedOneSeesTheTeammateWhoPutsItBack) {
    Camera::SetScreen(1080, 1920);
    Prepare(GameType::Regular);
    for (const char* play : {"130", "131", "133"}) {
        match.dir = match.playerDir;
        match.Show(*PosetionList::Get().Find(play));
        const StagePosetion& stage = match.stagePosetion;
        const double shot = stage.began + stage.FirstShot()->begins;
        float hidden = 0;  // seconds in which the ball is beside the picture or behind the score
        while (!match.IsPosetionEnded()) {
            Loop::Step(1 / 30.f);
            const glm::vec2 at = Camera::Main()->ToViewport(stage.ball->object().WorldPosition());
            // The ball may reach 0.03 of the picture into the score at the top. Each frame beyond
            // that, or beside the picture, adds 1/30 second, and the limit is reached after about
            // three.
            if (Clock::now > shot && at != glm::clamp(at, {0, 0}, {1, MatchView::Get().FreeOfCourt().high + 0.03f}))
                hidden += 1 / 30.f;
        }
        EXPECT_LT(hidden, 0.1f) << play;
    }
}

TEST_F(Scenery, SeveralMenJumpForABallThatComesOffTheRing) {
    constexpr float below = 9, jumps = 0.3f, longest = 12;
    Random::Seed(1);
    Camera::SetScreen(1080, 1920);
    Prepare(GameType::Regular);
    StagePosetion& stage = match.stagePosetion;
    int fights = 0;
    for (int miss = 0; miss < 10; miss++) {
        match.dir = match.playerDir;
        match.Show(*PosetionList::Get().Find("2"));  // a three-pointer: whoever jumps at the shooter is far away
        stage.bSuccessPoint = false;
        const glm::vec3 ring = match.GetTargetHoop()->WorldPosition() * glm::vec3(1, 0, 1);
        // A set, so a man who jumps twice for the same ball counts once.
        std::set<const Player*> up;
        // The play has ended before the fight for the ball has, so this waits until somebody holds
        // it, though no longer than 12 seconds.
        while (Clock::now < stage.began + longest &&
               !(match.IsPosetionEnded() && BallHandling::HolderOf(*stage.ball))) {
            Loop::Step(1 / 30.f);
            for (const PlayInfo* team : stage.teams)
                for (const Ref<Player>& man : team->players) {
                    const glm::vec3 is = man->object().Position();
                    // Distance is taken on the floor, since the height of the jump and of the ring
                    // says nothing about how near he is.
                    if (is.y > jumps && glm::distance(is * glm::vec3(1, 0, 1), ring) < below) up.insert(man.Get());
                }
        }
        fights += up.size() >= 3;
    }
    EXPECT_GE(fights, 2) << "of ten, with most men far from the ring";
}

TEST_F(Scenery, TheBallDoesntGoBackWhenSomebodyIsCalledOnTheWay) {
    constexpr float back = 3, out = -5, seconds = 2;  // units: a step or two; it has left its own basket
    constexpr int calls = 8;
    PlayInfo& me = Match().me;
    const StagePosetion& stage = match.stagePosetion;
    // Turns x so that it grows towards the basket under attack: with side -1, a ball at x = -4 is
    // at 4, past the middle.
    const auto ahead = [&](const Object& thing) { return float(stage.side) * thing.WorldPosition().x; };
    // Waits for the moment to call somebody: the player's side brings the ball, nobody is called
    // yet, the attack may change, and the ball is between 5 units before the half-way line and the
    // line itself.
    const auto comes = [&] {
        const Player* has = stage.ball ? BallHandling::HolderOf(*stage.ball) : nullptr;
        if (!has) return false;
        const float at = ahead(stage.ball->object());
        return match.IsPlayerTurn() && !stage.IsSkill() && stage.Attacks(*has) && match.MayChange() && at > out &&
               at < 0;
    };
    for (int call = 0; call < 3 * calls; call++) {
        if (call % calls == 0) {  // another match
            Tween::KillAll();
            // A new match every 8 calls, with the seeds 21, 29 and 37.
            Random::Seed(uint64_t(call + 21));
            PlayLeagueGame();
            // Otherwise the match would call somebody by itself, and the test's own call might
            // come second.
            me.bAutoSkill = Match().other.bAutoSkill = false;
        }
        while (!comes()) Loop::Step(1 / 30.f);
        const auto place = [&](const Ref<Player>& man) { return ahead(man->character->object()); };
        const Player* has = BallHandling::HolderOf(*stage.ball);
        // Odd calls take the man farthest ahead, even ones the man with the ball. The first have
        // to get the ball from somebody behind them, which is where it might be carried back.
        const Ref<Player> called = call % 2 ? *std::ranges::max_element(me.players, {}, place)
                                            : *std::ranges::find(me.players, has, &Ref<Player>::Get);
        const float from = ahead(stage.ball->object());
        called->condition.ChargeSkill();
        called->condition.UseSkill();
        ASSERT_TRUE(stage.IsSkill());
        float least = from;
        for (float passed = 0; passed < seconds; passed += 1 / 30.f) {
            Loop::Step(1 / 30.f);
            least = std::min(least, ahead(stage.ball->object()));
        }
        // The lowest point within 2 seconds counts, so a step back is noticed even if the ball has
        // come forward again by then.
        EXPECT_GT(least, from - back) << match.curPosetion->name;
    }
}

TEST_F(Scenery, TheBallStaysPastTheHalfWayLineWhenSomebodyIsCalledThere) {
    constexpr int fromTheLogo = 4;  // this skill begins farther back than all others
    PlayInfo& me = Match().me;
    const StagePosetion& stage = match.stagePosetion;
    const auto ahead = [&] { return float(stage.side) * stage.ball->object().WorldPosition().x; };
    const auto isThere = [&] {
        const Player* has = stage.ball ? BallHandling::HolderOf(*stage.ball) : nullptr;
        return has && stage.Attacks(*has) && match.IsPlayerTurn() && !stage.IsSkill() && match.MayChange() &&
               ahead() > 5;
    };
    PlayLeagueGame();
    me.bAutoSkill = Match().other.bAutoSkill = false;
    for (const Ref<Player>& man : me.players) {
        while (!isThere()) Loop::Step(1 / 30.f);
        // Gives each man in turn the skill that starts farthest back, as it tempts the play most
        // to carry the ball over the half-way line again.
        man->stat().S_SKILL = fromTheLogo;
        man->condition.ChargeSkill();
        man->condition.UseSkill();
        ASSERT_TRUE(stage.IsSkill());
        // From the call until the shot the ball must stay in the half under attack, which is more
        // than 0 in this measure.
        while (!stage.IsShooting()) {
            Loop::Step(1 / 30.f);
            ASSERT_GT(ahead(), 0) << match.curPosetion->name;
        }
    }
}

TEST_F(Scenery, AfterABasketTheBallIsThrownInFromBehindTheLine) {
    constexpr float line = 23.8f, thrown = 2;  // seconds of the next play
    constexpr float company = 6;               // men in the picture, on average
    constexpr float back = 3;                  // units that the picture may turn back on its way up the court
    PlayLeagueGame();
    const StagePosetion& stage = match.stagePosetion;
    int points = 0, baskets = 0, throws = 0, looks = 0, seen = 0;
    for (int frames = 0; baskets < 12 && frames < 20000; frames++) {
        const int side = stage.side;
        const double cut = stage.cut;
        Loop::Step(1 / 30.f);
        if (stage.side == side) continue;
        const int now = Match().me.point + Match().other.point;
        // exchange comes first in the condition so that points is brought up to date at every
        // change of side. An unchanged total means that no basket came before it, and such changes
        // are left out, like those with a cut or a skill.
        if (std::exchange(points, now) == now || stage.cut != cut || stage.IsSkill()) continue;
        baskets++;
        bool outside = false;
        float farthest = -100;
        while (Clock::now < stage.began + thrown) {
            Loop::Step(1 / 30.f);
            const Camera::Ray eye = Camera::Main()->RayAt(Camera::Screen() / 2.f);
            // Where the middle of the screen meets the floor: the eye's ray is followed down to
            // height 0. From x = 0 and height 10, along (0.6, -0.8), that is 0 + 0.6 * 10 / 0.8 =
            // 7.5. The side makes it grow in the direction of the attack.
            const float shows = float(stage.side) * (eye.from.x - eye.along.x * eye.from.y / eye.along.y);
            farthest = std::max(farthest, shows);
            // The picture may turn back by up to 3 units from the farthest point that it has shown
            // in this play.
            EXPECT_GT(shows, farthest - back) << match.curPosetion->name;
            if (std::abs(stage.ball->object().WorldPosition().x) < line || !BallHandling::HolderOf(*stage.ball))
                continue;
            outside = true;
            // Counts the men while the ball is held behind the line; the sum over the number of
            // looks has to be more than 6 on average.
            looks++, seen += CountSeen();
        }
        throws += outside;
    }
    EXPECT_EQ(baskets, 12);
    EXPECT_GE(throws, 9) << "some are in a hurry";
    EXPECT_GT(float(seen), company * float(looks)) << "the picture shows the thrower and an empty floor";
}

TEST_F(Scenery, WhoeverLeadsShootsAlsoWhenHeIsNearestToTheBallAfterABasket) {
    Camera::SetScreen(1080, 1920);
    Prepare(GameType::Regular);
    StagePosetion& stage = match.stagePosetion;
    // The rivals score first, so that the player's men have to fetch the ball from the ring.
    match.dir = -match.playerDir;
    match.Show(*PosetionList::Get().Find("2"));
    stage.bSuccessPoint = true;
    while (!match.IsPosetionEnded()) Loop::Step(1 / 60.f);
    const Ref<Player> leader = Match().me.players[3];
    Match().me.leader = leader;
    // Puts the leader on the floor right below the ball, which makes him the nearest and so the
    // natural one to bring it.
    leader->character->object().SetWorldPosition(stage.ball->object().WorldPosition() * glm::vec3(1, 0, 1));
    match.dir = match.playerDir;
    stage.RunOn();
    match.Show(*PosetionList::Get().Find("81"));  // whoever brings the ball shoots
    EXPECT_EQ(stage.shotPlayer, leader);
}

/// Else the defenders would have to run out of the way first.
TEST_F(Scenery, ATapBringsNoFastBreakOnceTheDefenceIsBack) {
    Prepare(GameType::Regular);
    match.dir = match.playerDir;
    match.Show(*PosetionList::Get().Find("2"));
    const Player& man = *Match().me.players.front();
    // Show has just placed both teams, so the defenders stand in front of their basket. The rest
    // of the test would mean nothing without that.
    ASSERT_TRUE(match.stagePosetion.IsDefenceBack(man));
    IngameInfo::posetion = IngameInfo::totalPosetion - 2;
    for (const int quater : {1, IngameInfo::MaxQuater()}) {
        IngameInfo::quater = quater;
        for (const Posetion& play : PosetionList::Get().list)
            if (play.IsBreak() && (IsShotFor(2, play) || IsShotFor(3, play))) {
                // For any fast break that is a shot for two or three points, the choice has to
                // come up with another play, early in the match as well as near its end.
                EXPECT_FALSE(match.choice.Fresh(play).IsBreak()) << play.name;
            }
    }
}

TEST_F(Scenery, NobodyShootsBeforeHeIsWhereThePlayHasHim) {
    constexpr int layUp = 137;  // on the run, after one pass
    Random::Seed(1);
    Camera::SetScreen(1080, 1920);
    Prepare(GameType::Regular);
    match.MakePosetionCount();
    // Done after the possessions have been dealt, or these would be replaced. Both sides then play
    // the same lay-up over and over.
    for (PlayInfo* side : {&Match().me, &Match().other}) std::ranges::fill(side->posetion[0], layUp);
    match.OnGameStart(0);
    int shots = 0;
    for (int frames = 0; shots < 10 && frames < 6000; frames++) {
        // Asked before the step: whoever had the ball then, has it no more and was shooting, threw
        // it in this very frame.
        const Player* man = match.stagePosetion.FindBallPlayer();
        Loop::Step(1 / 30.f);
        if (!man || man->ball || !IsShot(man->script.prevAction)) continue;
        shots++;
        // How far the man on the screen lags behind the place that the play gives him, in units.
        EXPECT_LT(glm::length(man->body.Behind()), 1) << match.curPosetion->name;
    }
    EXPECT_EQ(shots, 10);
}

TEST_F(Scenery, NobodySlidesOverTheFloor) {
    constexpr int breakAndDunk = 54;
    constexpr float stands = 3, fastest = 18;  // units a second
    Random::Seed(1);
    PlayLeagueGame();
    const StagePosetion& stage = match.stagePosetion;
    std::map<const Player*, glm::vec3> were;
    int slides = 0, looks = 0;
    float shooters = 0;
    for (int frames = 0; IngameInfo::quater == 1 && frames < 8000; frames++) {
        for (PlayInfo* side : {&Match().me, &Match().other})
            if (IngameInfo::posetion > 6) std::ranges::fill(side->posetion[0], breakAndDunk);
        const double cut = stage.cut;
        Loop::Step(1 / 30.f);
        for (const PlayInfo* team : stage.teams)
            for (const Ref<Player>& man : team->players) {
                const glm::vec3 now = man->character->object().WorldPosition();
                // The way since the last frame, without height; times 30, as a step is 1/30
                // second, it is in units a second.
                const glm::vec3 way = (now - std::exchange(were[man.Get()], now)) * glm::vec3(30, 0, 30);
                const Clip* clip = man->animator->Playing();
                if (!man->object().Active() || cut != stage.cut || !IsSeen(now) || !clip) continue;
                looks++;
                // Playing a standing clip while moving faster than 3 units a second. Up to one
                // look in a hundred may do so.
                slides += clip->name.starts_with("stand") && glm::length(way) > stands;
                if (man->ball && IsShot(man->script.prevAction)) shooters = std::max(shooters, glm::length(way));
            }
    }
    EXPECT_GT(looks, 10000);
    EXPECT_LT(slides, looks / 100) << "he stands, but gets on";
    EXPECT_LT(shooters, fastest) << "he was late, and is drawn to the ring";
}

TEST_F(Scenery, NobodyRunsUpTheCourtInAHeapOrAlone) {
    constexpr float near = 3, middle = 7, company = 4.5f;
    constexpr int looks = 1200;  // some attacks alone have many
    Random::Seed(1);
    PlayLeagueGame();
    const StagePosetion& stage = match.stagePosetion;
    int onTheWay = 0, heaps = 0, comes = 0, seen = 0;
    for (int frames = 0; onTheWay < looks && frames < 80000; frames++) {
        Loop::Step(1 / 30.f);
        const Player* brings = stage.FindBallPlayer();
        // Only while whoever brings the ball is still behind the place that the play has for him,
        // which is when the teams change ends.
        if (!brings || !brings->body.IsLate()) continue;
        // In the half that the attack comes from, on average more than 4.5 men have to be in the
        // picture.
        if (float(stage.side) * stage.ball->object().WorldPosition().x < 0) comes++, seen += CountSeen();
        if (std::abs(brings->character->object().WorldPosition().x) > middle) continue;
        std::vector<glm::vec3> men;
        for (const PlayInfo* team : stage.teams)
            for (const Ref<Player>& man : team->players) men.push_back(man->character->object().WorldPosition());
        onTheWay++;
        heaps += std::ranges::any_of(men, [&](const glm::vec3& one) {
            // Each man also counts himself, as his own distance is 0, so 3 means that two others
            // are within 3 units of him.
            return std::ranges::count_if(men, [&](auto& other) { return glm::distance(one, other) < near; }) >= 3;
        });
    }
    EXPECT_EQ(onTheWay, looks);
    EXPECT_LT(heaps, looks / 4);
    EXPECT_GT(float(seen), company * float(comes)) << "the floor is empty round the ball";
}

TEST_F(Scenery, WhoWalksOffStaysInThePictureWhenSomebodyIsCalled) {
    Random::Seed(1);
    PlayLeagueGame();
    PlayInfo& me = Match().me;
    const auto playTo = [](int possession) {
        for (int frames = 0; IngameInfo::posetion < possession && frames < 6000; frames++) Loop::Step(1 / 30.f);
    };
    playTo(1);
    // From here on only the test itself calls somebody.
    me.bAutoSkill = false;
    std::vector<Ref<Player>> walking;
    // Often nobody is replaced in the picture, or the attack can't be changed.
    for (int own = 3; (walking.empty() || !match.MayChange()) && own < 15; own += 2) {
        walking.clear();
        playTo(own - 1);
        // Without stamina the men get replaced when the next possession begins. Own attacks have
        // odd numbers here, so the men are tired out in the possession before.
        for (const Ref<Player>& man : me.players) man->condition.stamina = 0;
        playTo(own);
        // Substitutes whose object is still active are those who are just walking off.
        std::ranges::copy_if(me.subPlayers, std::back_inserter(walking),
                             [](auto& man) { return man->object().Active(); });
    }
    ASSERT_TRUE(match.IsPlayerTurn());
    ASSERT_FALSE(walking.empty());
    for (int frames = 0; frames < 5; frames++) Loop::Step(1 / 30.f);
    // A clip with a stride moves the man over the floor by steps; one without would let him glide.
    for (const Ref<Player>& man : walking) EXPECT_NE(man->animator->Playing()->stride, 0) << "he slides";
    const StagePosetion& stage = match.stagePosetion;
    // Calls a man who wasn't going to shoot, so that the play has to change while the others are
    // still walking.
    Player& called = **std::ranges::find_if(me.players, [&](auto& man) { return man != stage.shotPlayer; });
    called.condition.skillCoolTime = called.stat().S_SKILL_COOL;
    called.condition.UseSkill();
    for (int frames = 0; !stage.IsSkill() && frames < 90; frames++) Loop::Step(1 / 30.f);
    ASSERT_TRUE(stage.IsSkill());
    // They may vanish, but only where the picture doesn't show it.
    for (const Ref<Player>& man : walking) EXPECT_TRUE(man->object().Active() || !IsSeen(man->object().Position()));
}

TEST_F(Scenery, TheCameraKeepsUpWithTheBallInSpeedUpOnASlowPhone) {
    const glm::vec2 size{1080, 1920};
    Camera::SetScreen(int(size.x), int(size.y));
    Prepare(GameType::Regular);
    match.MakePosetionCount();
    match.OnGameStart(0);
    // With steps of 0.1 second a frame moves the match on by 0.3 seconds, which leaves the camera
    // few chances to follow.
    Clock::scale = 3;
    VX::Data::AdReward.speedUpEndTime = LocalTime::Now(600);
    const StagePosetion& stage = match.stagePosetion;
    int seen = 0, lost = 0, turns = 0;
    for (int frames = 0; frames < 1200; frames++) {
        const auto [side, cut] = std::pair(stage.side, stage.cut);
        Loop::Step(0.1f);
        turns += stage.side != side && stage.cut == cut;
        if (!match.FindBallPlayer()) continue;
        const glm::vec2 at = Camera::Main()->ToScreen(stage.ball->object().WorldPosition());
        (at == glm::clamp(at, glm::vec2(0), size) ? seen : lost)++;
    }
    EXPECT_LT(lost, seen / 20) << "only while it is thrown to the other side";
    EXPECT_GT(turns, 12) << "one sees how they run to the other basket";
    // The account's records are shared by the tests, so the end of the speed-up is cleared again.
    VX::Data::AdReward.speedUpEndTime = {};
}

TEST_F(Scenery, TheCameraKeepsTheBallWhenSpeedUpBeginsDuringTheJumpBall) {
    const glm::vec2 size{1080, 1920};
    Camera::SetScreen(int(size.x), int(size.y));
    Prepare(GameType::Regular);
    match.MakePosetionCount();
    Clock::scale = 2;
    match.OnGameStart(0);
    Loop::Step(0);
    int lost = 0;
    for (int frames = 0; frames < 180; frames++) {
        // The pace changes after one second of six, while the ball is still on its way from the
        // start.
        if (frames == 30) Clock::scale = 3;
        Loop::Step(1 / 30.f);
        const glm::vec2 at = Camera::Main()->ToScreen(match.stagePosetion.ball->object().WorldPosition());
        lost += at != glm::clamp(at, glm::vec2(0), size);
    }
    EXPECT_LT(lost, 30) << "frames, a second in all";
}

TEST_F(Scenery, TheCameraLooksAheadThoughTheCardsHideEverybody) {
    Camera::SetScreen(1080, 1920);
    Prepare(GameType::Regular);
    match.dir = match.playerDir = -1;
    match.Show(*PosetionList::Get().Find("4"));
    const StagePosetion& stage = match.stagePosetion;
    for (int frame = 0; frame < 60; frame++) {
        // Repeated before each frame: the men are stopped and set to the same hidden place, so
        // that the camera can't follow anybody and has just the play's direction to go by.
        for (const PlayInfo* team : stage.teams)
            for (const Ref<Player>& man : team->players) {
                man->script.Stop();
                man->object().SetWorldPosition({-8, 0, -11});
            }
        Loop::Step(1 / 60.f);
    }
    // The attack goes to the left, so the ball has to be near the middle or right of it to leave
    // room for the way ahead.
    EXPECT_GT(Camera::Main()->ToViewport(stage.ball->object().WorldPosition()).x, 0.45f)
        << "the way ahead is to the left";
}

TEST_F(Scenery, TheBallIsInThePictureWhenOneComesBackFromAnotherPage) {
    const glm::vec2 size{1080, 1920};
    Camera::SetScreen(int(size.x), int(size.y));
    Prepare(GameType::Regular);
    match.MakePosetionCount();
    match.OnGameStart(0);
    const auto playUntil = [](auto happens) {
        for (int frames = 0; !happens() && frames < 3000; frames++) Loop::Step(1 / 30.f);
    };
    for (int visits = 0; visits < 6; visits++) {
        playUntil([this] { return IngameInfo::posetion > 0 && match.IsPosetionEnded(); });
        stage->Find("Scenery")->SetActive(false);
        // Two and three possessions in turn, so that on some visits the other side has the ball
        // when the picture comes back.
        const int possession = IngameInfo::posetion + 2 + visits % 2;
        playUntil([&] { return IngameInfo::posetion >= possession && match.FindBallPlayer(); });
        stage->Find("Scenery")->SetActive(true);
        Loop::Step(1 / 30.f);
        const glm::vec2 at = Camera::Main()->ToScreen(match.stagePosetion.ball->object().WorldPosition());
        // A twentieth of the screen, 54 pixels across and 96 upwards, by which the ball may be
        // outside.
        const glm::vec2 edge = size / 20.f;  // a pass may just be leaving
        EXPECT_TRUE(at == glm::clamp(at, -edge, size + edge)) << at.x;
    }
}

TEST_F(Scenery, TheStandsStayOnTheirFeetWhileAMatchHangsInTheBalance) {
    Prepare(GameType::Regular);
    IngameInfo& info = *Find<IngameInfo>();
    // Quarter, possessions left and the lead of the player's club. A lead of -6 still makes them
    // stand and one of 7 doesn't, 3 possessions left count and 9 don't, and the quarter after the
    // fourth counts like the fourth.
    const struct {
        int quater, left, lead;
        bool stand;
    } moments[] = {{4, 3, 0, true},  {4, 3, -6, true}, {4, 3, 7, false},
                   {4, 9, 0, false}, {1, 3, 0, false}, {5, 3, 2, true}};
    for (const auto& moment : moments) {
        IngameInfo::quater = moment.quater;
        IngameInfo::posetion = IngameInfo::totalPosetion - moment.left;
        info.other.point = 60, info.me.point = 60 + moment.lead;
        match.PlaySubPlayerAni(SubPlayerActionTypes::Sit, 1);
        // Three seconds, because the crowd needs time to get up or sit down.
        for (int i = 0; i < 30; i++) Loop::Step(0.1f);
        EXPECT_EQ(Surface::Of("crowd-strip", "arena")->joy > 0.5f, moment.stand)
            << moment.quater << ' ' << moment.left << ' ' << moment.lead;
    }
}

TEST_F(Scenery, ABasketBringsItsOwnFansToTheirFeet) {
    Prepare(GameType::Regular);
    const Surface& crowd = *Surface::Of("crowd-strip", "arena");
    EXPECT_EQ(crowd.colour, GameLook::ClubColour(5));
    // The rivals are at home in this match, so the hall is in their colour and the player's fans
    // are the guests.
    EXPECT_EQ(crowd.guests, GameLook::ClubColour(3)) << "they have come with the player's club";
    for (const bool own : {true, false}) {
        match.dir = own ? match.playerDir : -match.playerDir;
        match.PlaySubPlayerAni(SubPlayerActionTypes::Goal, match.dir);
        for (int i = 0; i < 10; i++) Loop::Step(0.1f);
        EXPECT_GT(own ? crowd.guestsJoy : crowd.joy, 0.9f);
        // The second round follows at once, so this also checks that the joy about the first
        // basket has died down within a second.
        EXPECT_LT(own ? crowd.joy : crowd.guestsJoy, 0.1f);
    }
}

TEST_F(Scenery, EachGameHasItsCourt) {
    const struct {
        int gameType, pickupStage;
        bool street;
    } games[] = {{GameType::Regular, 1, false}, {GameType::EventGame, 1, true}, {GameType::Playoff, 1, false},
                 {GameType::Pickup, 2, true},   {GameType::Pickup, 3, false},   {GameType::ArenaGame, 2, false}};
    // Goes from one kind to the next on the same stage, so each Prepare also has to hide the court
    // of the game before.
    for (const auto& game : games) {
        Prepare(game.gameType, game.pickupStage);
        EXPECT_EQ(match.courtPickup->Active(), game.street) << game.gameType << ' ' << game.pickupStage;
        EXPECT_NE(match.courtOfficial->Active(), game.street);
        EXPECT_TRUE(match.court->object().Active());
    }
}

TEST_F(Scenery, TheHostPaintsTheFloorAndBothBenchesWearTheirClubs) {
    Prepare(GameType::Regular);
    EXPECT_TRUE(Light::For(1));
    // The floor's picture bears the number of the rivals' emblem, 5, since they are the hosts.
    EXPECT_EQ(Floor::For(1)->picture, "arena/floor-05");
    EXPECT_TRUE(IsOf(*match.court->courtSubPlayerLeft[0], Match().other));
    EXPECT_TRUE(IsOf(*match.court->courtSubPlayerRight[4], Match().me));
}

TEST_F(Scenery, TheHallsBoardsAreDrawnAnewOnlyWhenTheyHaveNews) {
    Prepare(GameType::Regular);
    IngameInfo& info = *Find<IngameInfo>();
    const auto board = [] {
        Loop::Step(1 / 60.f);
        return Surface::Of("cube", "arena")->picture;
    };
    // Pictures are compared by their address. Holding the old one here keeps it alive, so a new
    // picture can't get the same address by chance.
    std::shared_ptr<WorldPicture> last = board();
    // One value after the other is changed by 2. Before each change a frame without news must keep
    // the picture, after it the picture has to be another one.
    for (int* news : {&info.me.point, &info.other.point, &IngameInfo::quater, &Scoreboard::left}) {
        EXPECT_EQ(board(), last);
        *news += 2;
        EXPECT_NE(board(), last);
        last = board();
    }
}

TEST_F(Scenery, ClubsChangeBenchesWithTheBasketsAndCheerForTheirOwn) {
    Prepare(GameType::Regular);
    Court& court = *match.court;
    const struct {
        const std::vector<Ref<CourtSubPlayer>>& bench;
        const Ref<CourtSubPlayer>&coach, &otherCoach;
    } halves[] = {{court.courtSubPlayerRight, court.ani_director_right, court.ani_director_left},
                  {court.courtSubPlayerLeft, court.ani_director_left, court.ani_director_right}};
    for (const auto& half : halves) {
        EXPECT_TRUE(IsOf(*half.bench[0], Match().me));
        // The rivals' coach is set to idle first, so that a cheer on his side could come only from
        // the goal of the player's club.
        match.PlayDirectorAni(SubPlayerActionTypes::Idle, -match.playerDir);
        match.PlayDirectorAni(SubPlayerActionTypes::Goal, match.playerDir);
        Loop::Step(0.02f);
        Loop::Step(0.02f);
        // Only the start of the name is compared, as a cheer may come in several forms.
        EXPECT_EQ(half.coach->ani->State().substr(0, 5), "Cheer");
        EXPECT_EQ(half.otherCoach->ani->State(), "Idle");

        // The end of the second quarter makes the clubs change baskets, so the next round finds
        // bench and coach on the other side.
        IngameInfo::quater = 2;
        IngameInfo::posetion = IngameInfo::totalPosetion;
        match.ToNextPosetion();
    }
}

TEST(Commentary, KnowsEveryPlay) {
    EXPECT_EQ(Commentary::Call(128), "Free_ThrowShot");
    EXPECT_EQ(Commentary::Shout(128), "GotIt");
    EXPECT_EQ(Commentary::Call(59), "Drive_in");
    EXPECT_EQ(Commentary::Shout(62), "PunchIn");
    EXPECT_EQ(Commentary::CallSetPlay(5), "Setup_for_Chance");
    // Numbers without a phrase have to give an empty text and not somebody else's words; 201 and
    // set play 17 lie just beyond the ranges that the next test goes through.
    for (const std::string& silence : {Commentary::Call(0), Commentary::Call(197), Commentary::Call(201),
                                       Commentary::Shout(0), Commentary::CallSetPlay(17)})
        EXPECT_EQ(silence, "");
}

TEST(Commentary, IsSpokenInEveryLanguage) {
    // A set, because many plays share a phrase; its files then have to be looked for only once.
    std::set<std::string> phrases;
    for (int play = 1; play <= 200; play++) phrases.insert({Commentary::Call(play), Commentary::Shout(play)});
    for (int id = 1; id <= 16; id++) phrases.insert(Commentary::CallSetPlay(id));
    // Plays without words give an empty phrase, for which there is no file.
    phrases.erase("");
    for (const std::string& phrase : phrases)
        for (const char* language : {"EN", "KR", "FR", "JP", "CN", "DE"})
            EXPECT_TRUE(
                std::filesystem::exists(Resources::Path("sounds/commentary/" + phrase + "_" + language + ".ogg")))
                << phrase << ' ' << language;
}
