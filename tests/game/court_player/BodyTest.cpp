/*
 * Dresses single men and checks which pictures, colours and slots their bodies show for a kind of
 * game, then times shots and a push in a running play. Dress sets the game's global state,
 * destroys the last man and builds a new one through the Init calls; On and Seen look up the
 * surface behind a slot of his model. The tests of shots and pushes dress nobody: they begin a
 * play and call the methods of its characters directly.
 */
#include "game/records/PickupGame.h"
#include "tests/game/court_player/Gym.h"

namespace {

struct Dressed : Gym {
    ~Dressed() override {
        if (man) man->object().DestroyNow();
    }
    /// Makes a new man, dressed for that kind of game, with a sleeve on the left arm.
    Model& Dress(int gameType, int stage, bool isUser, int slot) {
        // The kind of game is passed on to InitUniform as well, but the stage is given through
        // this global alone, so both are set before the man is made.
        GameInfo::gameType = gameType;
        VX::Data::PickupGame.stage = stage;
        if (man) man->object().DestroyNow();
        man = Character_Base::InitHeight(2);
        man->InitFace(1, 2, 3, 4, 5, 1);
        man->InitSkin(2, 1, 0, 0, 0);
        man->InitEmblem(7);
        man->InitShoes(2);
        man->InitUniform(isUser, true, 7, gameType, slot, 3);
        man->InitNumber(23);
        // The reference is good until the next Dress, which destroys the man it belongs to.
        return *man->object().GetBelow<Model>();
    }
    static const Surface& On(Model& body, const char* slot) { return *body.GetSurface(body.FindSlot(slot)); }
    static bool Seen(Model& body, const char* slot) { return body.FindSlot(slot) >= 0 && On(body, slot).colour.a > 0; }

    Ref<Character_Base> man;
};

}  // namespace

TEST_F(Dressed, WearsWhatTheGameAsksFor) {
    const struct {
        int gameType, stage;
        bool isUser;
        int slot;
        const char* shirt;
        bool bare, numbered;
    } rows[] = {{GameType::Regular, 1, true, 0, "kit-07-home", false, true},
                {GameType::Pickup, 3, true, 0, "kit-07-home", false, true},
                {GameType::Pickup, 1, true, 0, "street-hoops", true, false},
                {GameType::Pickup, 1, true, 1, "street-hoops", true, false},
                {GameType::Pickup, 1, true, 2, "street-hoops", false, false},
                {GameType::Pickup, 1, false, 0, "street-claws", false, false}};
    for (const auto& row : rows) {
        Model& body = Dress(row.gameType, row.stage, row.isUser, row.slot);
        const std::string what = std::string(row.shirt) + " for slot " + std::to_string(row.slot);
        EXPECT_EQ(On(body, "shirt").picture, WorldPicture::Load(std::string("players/") + row.shirt, 256)) << what;
        EXPECT_EQ(On(body, "shirt").colour == Colour(), row.numbered) << "the side's colour on " << what;
        EXPECT_EQ(&On(body, "arm.L") == &On(body, "skin"), row.bare) << "a sleeve under " << what;
        EXPECT_EQ(&On(body, "arm.R"), &On(body, "skin"));
        EXPECT_EQ(Seen(body, "number"), row.numbered) << what;
        EXPECT_EQ(Seen(body, "emblem"), row.numbered) << what;
    }
}

TEST_F(Dressed, KeepsHisClothesWhenTheCameraComesNearer) {
    Model& body = Dress(GameType::Pickup, 1, true, 0);
    const Surface *shirt = &On(body, "shirt"), *sleeve = &On(body, "arm.L");
    for (const auto seen : {Character_Base::Near, Character_Base::Court}) {
        // A copy, since ShowBody changes body.mesh itself.
        const std::string before = body.mesh;
        man->ShowBody(seen);
        EXPECT_NE(body.mesh, before);
        EXPECT_EQ(&On(body, "shirt"), shirt);
        EXPECT_EQ(&On(body, "arm.L"), sleeve);
    }
    EXPECT_EQ(body.mesh, "bare.court");
}

/// The farther the shot, the longer the ball flies; nobody shoots quicker or slower than that.
TEST_F(Dressed, ShotsFlyAsLongAsTheirWayAsks) {
    const struct {
        void (Character_Base::*shoot)();
        float away, seconds;
    } rows[] = {{&Character_Base::ShootJumper, 6, 0.9f},      {&Character_Base::ShootJumper, 15, 1.28f},
                {&Character_Base::ShootJumper, 25, 1.5f},     {&Character_Base::ShootFreeThrow, 7, 1},
                {&Character_Base::ShootLayup, 3, 0.4f},       {&Character_Base::ShootLayupReverse, 2, 0.4f},
                {&Character_Base::ShootContactShoot, 4, 1.0f}};  // of which 0.7 until it leaves the hand
    for (const auto& row : rows) {
        Posetion play = Practice({});
        // `away` is the straight way up to the ring, so the way along the floor is the other side
        // of a right triangle with the height ringY. A shot from less than ringY away would give a
        // negative root, and max puts him right below the ring.
        play.teamLeft[0].position.x = ringX - std::sqrt(std::max(row.away * row.away - ringY * ringY, 0.f));
        Begin(play);
        Run(0.2f);
        // Until counts from `begun`, so the clock is set anew to measure from the shot and not
        // from the start of the play.
        begun = Clock::now;
        (Man(1).character.Get()->*row.shoot)();
        EXPECT_NEAR(Until([this] { return Man(1).playerPoint > 0; }), row.seconds, 0.08f) << row.away;
        Man(1).playerPoint = 0;
    }
}

TEST_F(Dressed, PushesOnlyTheFirstOpponentNearby) {
    Posetion play = Practice({});
    play.teamRight[1].position = play.teamLeft[0].position + glm::vec3(2, 0, 0);
    // Nearer than the man at index 1 and yet not the one who is pushed: the order in the list
    // decides, not the distance.
    play.teamRight[3].position = play.teamLeft[0].position + glm::vec3(1, 0, 0);
    Begin(play);
    Run(0.2f);
    const auto& defence = match.stagePosetion.defense;
    std::vector<glm::vec3> before;
    for (const Ref<Player>& man : defence) before.push_back(man->object().Position());
    Man(1).character->PushBack();
    Run(1);
    for (size_t i = 0; i < defence.size(); i++)
        EXPECT_EQ(glm::distance(defence[i]->object().Position(), before[i]) > 0.1f, i == 1) << i;
}
