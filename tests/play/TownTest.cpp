/*
 * Plays the town with a simulated Person who builds, raises, collects and trains through the
 * buttons on the screen, while the tests read the game's own records to see what came of it. A
 * club is founded in a folder before a test begins. A second Person on that folder stands for the
 * game being opened again, so a string or tuple taken before can be compared with one taken after.
 * The helpers that look for slots or the camera go through Built::Get(), so Enter has to come
 * before them.
 */
#include "engine/core/Touches.h"
#include "game/api/Built.h"
#include "game/core/GameInfo.h"
#include "game/core/kuJsonTable.h"
#include "game/match/IngameInfo.h"
#include "game/match_screens/AutoGameManager.h"
#include "game/records/Account.h"
#include "game/records/Minigame.h"
#include "game/team/PageTraining.h"
#include "game/team/PageTrainingPlayer.h"
#include "game/team/PopupBuilt.h"
#include "game/team/PopupTraining.h"
#include "game/team/Town.h"
#include "tests/play/PlayTest.h"

namespace Data = VX::Data;
using VX::Http::HttpRequest;

namespace {

class TownTest : public PlayTest {
protected:
    // GoogleTest makes a new fixture object for each test, so founding the club here keeps the
    // tests independent of their order.
    TownTest() { FoundClub(); }

    void FoundClub() {
        // The old folder goes first and the clock is set before the founding, so the club begins
        // on that day whatever was there before. The test that goes through several screens calls
        // this again, because LiveHere needs a club without buildings.
        std::filesystem::remove_all(folder);
        GoTo(thursday);
        Person::FoundClub(folder);
    }

    // Has to start where btnRegularGame can be found, and ends a second after btnGetAll is there,
    // with the town ready for touches.
    static void Enter(Person& person) {
        person.Find("btnRegularGame");
        person.Wait(1);
        person.Tap("bottomButtonBuilt");
        person.Find("btnGetAll");
        person.Wait(1);
    }
    static std::shared_ptr<Data::BuildingInfo> Building(int id) { return Data::Built.GetBuildingInfo(id); }

    // Gives the screen point halfway between a building's foot and its roof. The id must belong to
    // a slot, since the search result is dereferenced at once. The point holds only until the
    // camera moves, so ask again after a slide.
    static glm::vec2 PlaceOf(int id) {
        const auto& slots = Built::Get().slots;
        const BuiltSlot& slot = **std::ranges::find(slots, id, [](const auto& one) { return one->buildingId; });
        return Built::Get().builtCamera->ToScreen((slot.object().WorldPosition() + slot.Roof()) * 0.5f);
    }
    /// Puts a finger down there, moves it so far and lifts it.
    static void Slide(Person& person, glm::vec2 from, glm::vec2 by) {
        Touches::Down(0, from);
        // Moves in quarters of the way, so {135, 240} by {-60, 0} passes x = 120, 105, 90 and 75.
        // With an empty distance the finger stays where it is, which makes this a tap on a bare
        // point of the screen rather than on a named button.
        for (int step = 1; step <= 4; step++) {
            person.Wait(0.05f);
            Touches::Move(0, from + by * (float(step) / 4));
        }
        person.Wait(0.1f);
        Touches::Up(0);
        person.Wait(0.2f);
    }
    /// Goes on pressing and reading messages until it has worked, as people do.
    static void Insist(Person& person, const char* button, const std::function<bool()>& done) {
        // The condition is tested before the first press, so nothing is pressed when it already
        // holds. Closing a message uses up one of the twelve tries too.
        for (int tries = 0; !done(); tries++) {
            // A fatal assertion leaves just this helper; the caller goes on, so later failures may
            // only be the consequence of this one.
            ASSERT_LT(tries, 12) << button;
            person.Tap(person.Sees("messagePopup") ? "btnOk" : button);
            person.Wait(3);
        }
        person.Wait(2);
    }

    /// The second one is a gym.
    static void BuildTwo(Person& person) {
        // Nothing here chooses a building. The popup has to offer number 1 first and number 2
        // next, or the wait for owned runs out of tries. The club must own neither of them yet,
        // otherwise Insist presses nothing and the popup stays open.
        for (int id : {1, 2}) {
            person.Tap("btnBuild");
            person.Find("popupBuilt");
            person.Look("61-to-build-" + std::to_string(id));
            Insist(person, "btnConstruct", [=] { return Building(id)->owned; });
            person.Find("btnBuild");
        }
    }
    // Needs an owned gym. The slide without distance taps it, and the button that appears leads to
    // its popup, from which the training page opens.
    static void EnterGym(Person& person) {
        Slide(person, PlaceOf(2), {});
        person.Tap("Common_Lang.GO");
        person.Tap("btnTraining");
        person.Find("pageTraining");
        person.Wait(1);
    }

    /// Builds twice, raises a building, and collects its balls, then all of them with an advert.
    void LiveHere(Person& person) {
        BuildTwo(person);
        Slide(person, PlaceOf(2), {});
        person.Look("62-tapped");
        person.Tap("Common_Lang.GO");
        person.Find("popupBuilt");
        person.Look("63-to-raise");
        // A press alone proves nothing, as it may end in a message. The level in the records
        // decides whether the building was raised.
        Insist(person, "btnUpgrade", [] { return Building(2)->level > 1; });
        person.Tap("btnX");
        person.Find("btnGetAll");

        Pass(3600);
        // Taken after the time has passed and before the button is pressed, so a higher number can
        // only come from the collecting that follows.
        const uint64_t balls = Data::Account.ball;
        person.Find("btnBallGenList");
        person.Look("64-balls");
        Insist(person, "btnBallGenList", [=] { return Data::Account.ball > balls; });
        Pass(3600);
        // A new mark for the second round, as the first collecting has already raised the number
        // above the old one.
        const uint64_t more = Data::Account.ball;
        person.Tap("btnGetAll");
        person.Find("popupGetAllBall");
        person.Wait(0.5f);
        person.Look("65-collect-all");
        person.Tap("btnGetTripleButton");
        // Stops at txtStay, a sign on the screen and not a change in the records, because the
        // balls come only after the reward has been shown and collected.
        Insist(person, "Shop_Lang.AD_WATCH", [&] { return person.Sees("txtStay"); });
        person.WaitFor([&] { return person.Sees("txtEarned"); }, "reward");
        person.Tap("btnClose");
        Insist(person, "Built_Lang.BUILT_COLLECT", [=] { return Data::Account.ball > more; });
        person.Look("66-collected");
    }

    // Puts the club's state into one string, so a failed comparison shows both states in full.
    // Balls still lying in the buildings are part of it, and buildings not owned are left out.
    static std::string Told() {
        std::ostringstream told;
        told << "dollars " << Data::Account.money << " gems " << Data::Account.cash << " balls " << Data::Account.ball
             << " stamina " << Data::Built.staminaBuff;
        for (const auto& info : Data::Built.building)
            if (info->owned)
                told << " | " << info->building << " level " << info->level << " has " << info->GetGenBall();
        return told.str();
    }
};

TEST_F(TownTest, WhatIsBuiltStaysAndWhatIsCollectedIsGone) {
    // Declared outside the block, since the first Person must be gone before the second opens the
    // same folder, while the string has to outlast him.
    std::string before;
    {
        Person person({folder});
        Enter(person);
        const glm::vec3 place = Built::Get().builtCamera->object().WorldPosition();
        // The finger goes left, so the camera has to go right, to a greater x.
        Slide(person, {135, 240}, {-60, 0});
        EXPECT_GT(Built::Get().builtCamera->object().WorldPosition().x, place.x) << "the town goes with the finger";
        LiveHere(person);
        // Lets the buildings work again after the collecting, so the comparison also covers what
        // they hold when the game is closed.
        Pass(1600);
        before = Told();
    }
    Person person({folder});
    Enter(person);
    EXPECT_EQ(Told(), before);
    person.Find("btnBallGenList");
}

/// The cross of a building's popup lies over the gym.
TEST_F(TownTest, AQuickSecondTapOnACrossIsntMeantForTheTown) {
    Person person({folder});
    Enter(person);
    // Sets the record directly instead of building; InitBuilding then has the slot take notice of
    // it.
    Building(2)->owned = true;
    const auto& slots = Built::Get().slots;
    BuiltSlot& gym = **std::ranges::find(slots, 2, [](const auto& one) { return one->buildingId; });
    gym.InitBuilding(false);
    // Opens the popup, closes it by its cross and returns the place of that touch, which is how
    // the test learns where the cross lies.
    const auto look = [&] {
        Hub().Get<PopupBuilt>().Open(2, &gym);
        person.Tap("btnX");
        person.Wait(1);
        return Touches::Place();
    };
    const glm::vec2 cross = look();
    Built::Get().MoveToSlot(gym);
    person.Wait(1);
    // Drags the town by the distance between gym and cross, so that the gym ends up right under
    // the place where the cross will be tapped.
    Slide(person, PlaceOf(2), cross - PlaceOf(2));
    person.Wait(1);
    person.impatient = true;
    look();
    EXPECT_FALSE(person.Sees("btnBuildAndBall"));
    // The counter-check: a tap of its own at the same place does open the gym's buttons. Without
    // it the expectation above would also hold if the gym lay elsewhere.
    Slide(person, cross, {});
    EXPECT_TRUE(person.Sees("btnBuildAndBall"));
}

/// It would ask for the next coin again and again within one call.
TEST_F(TownTest, CoinsOfUnknownAgeAreNotWaitedFor) {
    Person person({folder});
    Enter(person);
    // One coin of five leaves four to wait for, so a missing timer can't be put down to a full
    // stock.
    Data::Minigame.SetDataInfo(Json::Parse(R"({"coin":1, "max":5, "interval":30, "timeRegen":""})"));
    constexpr int gameCentre = 22;
    // The game centre hasn't been built here, so the popup gets its number together with whichever
    // slot is found below the town.
    Hub().Get<PopupBuilt>().Open(gameCentre, Built::Get().object().GetBelow<BuiltSlot>());
    person.Find("txtCoin_Game");
    EXPECT_FALSE(person.Sees("txtTimer_Game"));
    person.Tap("btnX");
}

TEST_F(TownTest, TheGameCentreLeadsToItsGamesFromAnyPage) {
    Person person({folder});
    Enter(person);
    constexpr int gameCentre = 22;
    Building(gameCentre)->owned = true;
    // Fills the stars of the first seven stages directly, so that the next stage in order belongs
    // to another game than the one the game centre is expected to open.
    for (size_t stage = 0; stage < 7; stage++) Data::MinigameRenewal.stageList[stage]->star = 1;
    // The detour leaves the event page as the last one seen under the play tab. The game centre's
    // button has to lead to its own game from there as well.
    person.Tap("bottomButtonPlay");
    person.Tap("Main_Lang.PICKUP_GAME_02");
    person.Find("pageEvent");
    person.Tap("bottomButtonBuilt");
    person.Find("btnGetAll");
    Built::Get().OpenSlotPopup(gameCentre);
    person.Tap("btnPlayGame");
    person.Find("pageMiniGameMain");
    person.Wait(1);
    EXPECT_EQ(person.Read("miniGameNameText"), "Number hop") << "not the dribble run, which comes next";
    EXPECT_EQ(person.Read("levelText"), "Stage 5");
}

/// Each request is refused once, then done while its answer is lost until the player wants to try again, then answered
/// late.
TEST_F(TownTest, WhateverGoesWrongThereIsAWayOn) {
    using enum Http::Outcome;
    std::map<std::string, int> asked;
    HttpRequest::post = [&](const std::string& uri, const Form& form, auto done) {
        // The count before this request decides its fate, separately for each address: 0 is
        // refused, 1 to 3 are carried out but answered with no connection, 4 is answered after 2.5
        // real seconds, and from 5 on things go as usual. Requests outside the town get 9 and so
        // pass untouched.
        const int time = uri.find("/built/") == uri.npos ? 9 : asked[uri]++;
        if (time == 0) return AnswerLater([=] { done({Refused, "3001"}); });
        // The real request still goes through and just its answer is swapped, so the next try
        // meets a server that has already done the work.
        if (time <= 3) return usual(uri, form, [=](auto) { done({NoConnection, ""}); });
        if (time == 4) return void(AfterReal(2.5f, [=, this] { usual(uri, form, done); }));
        usual(uri, form, done);
    };
    std::string before;
    {
        Person person({folder});
        Enter(person);
        LiveHere(person);
        Pass(1600);
        before = Told();
    }
    // Building, raising and the two ways of collecting make four addresses. More than four
    // requests to each means that the late answer was reached too, not just the refusal and the
    // lost ones.
    EXPECT_EQ(asked.size(), 4u);
    for (const auto& [uri, times] : asked) EXPECT_GT(times, 4) << uri;
    Person person({folder});
    Enter(person);
    EXPECT_EQ(Told(), before);
}

TEST_F(TownTest, WhoTrainsGetsBetterUpToHisLimit) {
    constexpr int rating = 1;  // of the first gym
    // Kept as ids and outside the block, because the cards belong to a page of the first Person
    // and the same men are looked up again after the restart.
    std::vector<int> ids;
    const auto told = [&](size_t who) {
        const auto player = Data::PlayerList.Get(ids[who]);
        return std::tuple(player->Stat(rating), player->Training(rating), Data::Account.ball);
    };
    decltype(told(0)) left[2];
    {
        Person person({folder});
        Enter(person);
        BuildTwo(person);
        EnterGym(person);
        for (const auto& card : Hub().Get<PageTraining>().cardlist) ids.push_back(card->player->itemId);
        // Reads the figures, sets up the trouble before the button is pressed, and works out what
        // must come of it.
        const auto train = [&](int who, Trouble trouble) {
            SCOPED_TRACE(trouble);
            auto [stat, sessions, balls] = told(size_t(who));
            Disturb("/train", trouble);
            person.Tap("btnTraining");
            if (trouble == Late) person.PressBack();  // he doesn't wait for it
            Confirm(person, trouble);
            // A lost or late answer still means that the training took place, so only a refusal
            // leaves the figures alone. The price is that of the session just done: with none
            // before, sessions becomes 1 and GetTrainInfo(1) is paid.
            if (trouble != Refused) {
                stat++;
                sessions++;
                balls -= uint64_t(Data::Built.GetTrainInfo(sessions)->price);
            }
            EXPECT_EQ(told(size_t(who)), std::tuple(stat, sessions, balls));
        };

        const auto nearLimit = Data::PlayerList.Get(ids[0]);
        // Puts the limit one point above what he has gained, which leaves room for exactly one
        // training. The refused try doesn't use it up, the lost one does.
        nearLimit->stat.STAT_MAX[rating] = nearLimit->statIncrement[rating] + 1;
        person.Tap("cardlist", 0);
        train(0, Refused);
        train(0, Lost);
        person.Tap("btnTraining");  // during his drill, so he doesn't know yet that this was the last one
        EXPECT_EQ(person.Read("messageTxt"), kuJsonTable::getLocalData("Built_Lang", "TRAIN_MAX2"));
        person.Tap("btnOk");
        person.WaitFor([&] { return !person.Sees("pageTrainingPlayer"); }, "end of his training");
        EXPECT_FALSE(person.Find("cardlist", 0).Get<Button>()->Interactable()) << "there is nothing left to train";

        person.Tap("cardlist", 1);
        train(1, Late);
        Hub().Get<PopupTraining>().Open(Data::PlayerList.Get(ids[1]));
        EXPECT_EQ(person.Read("txtTrainingCount"), "1 / 16");
        person.Tap("btnSelected");
        person.Find("pageTrainingPlayer");
        EXPECT_EQ(person.Read("txtTrainingPoint"), std::to_string(std::get<0>(told(1))));
        EXPECT_FALSE(person.Sees("txtWait")) << "he can pay for it";

        // Empties the purse so that the page has to show the wait, and keeps the number to put it
        // back below. Otherwise the figures noted at the end would differ from those loaded later.
        const uint64_t balls = std::exchange(Data::Account.ball, 0);
        Hub().Get<PageTrainingPlayer>().Open(Data::PlayerList.Get(ids[1]));
        EXPECT_TRUE(person.Sees("txtWait")) << "his two buildings make them in a night";
        person.Tap("btnTraining");
        EXPECT_EQ(person.Read("messageTxt"), kuJsonTable::getLocalData("OS_error_Lang", ErrorCode::TrainingBallsShort));
        Data::Account.ball = balls;
        person.Tap("Common_Lang.YES");
        person.Wait(1);
        EXPECT_FALSE(person.Sees("pageTrainingPlayer") || person.Sees("pageTraining")) << "they hide the shop";
        EXPECT_TRUE(person.Sees("bgGroup")) << "the hall belongs behind every tab but the town";

        person.Tap("bottomButtonBuilt");
        person.Find("btnGetAll");
        person.Wait(1);
        EnterGym(person);
        person.PressBack();
        person.Find("btnGetAll");
        EXPECT_FALSE(person.Sees("bgGroup")) << "the hall stands before the town";

        person.Tap("bottomButtonTeam");
        Hub().Get<PopupPlayer>().Open(Data::PlayerList.Get(ids[1]));
        person.Tap("btnTrain");
        person.Find("pageTrainingPlayer");
        // Noted as the last thing before this Person goes, after the purse has been restored.
        left[0] = told(0);
        left[1] = told(1);
    }
    Person person({folder});
    Enter(person);
    EXPECT_EQ(told(0), left[0]);
    EXPECT_EQ(told(1), left[1]);
}

/// He sees a drill and gets the point at its end. Whoever is in a hurry taps it away, or trains on meanwhile.
TEST_F(TownTest, ADrillKeepsNobodyWaiting) {
    Person person({folder, "EN", 540, 960});
    Enter(person);
    BuildTwo(person);
    EnterGym(person);
    person.Tap("cardlist", 1);
    person.Wait(1);
    const auto player = Hub().Get<PageTraining>().cardlist[1]->player;
    const int before = player->Stat(1);
    // What the page shows above the value at the start. The record itself rises with the answer,
    // so comparing the two tells whether the drill is still running.
    const auto written = [&] { return std::stoi(person.Read("txtTrainingPoint")) - before; };
    // Returns as soon as the answer is in, not when the drill is over, which lets the next
    // training begin in the middle of it.
    const auto train = [&] {
        const int sessions = player->Training(1);
        person.Tap("btnTraining");
        person.WaitFor([&] { return player->Training(1) > sessions; }, "answer");
    };
    train();
    person.Wait(0.6f);
    person.Look("84-drill");
    EXPECT_EQ(written(), 0) << "he is still at it";
    train();
    // The second training settles the first drill, so one point is written while the second is
    // still to come. The tap below then brings that one as well.
    EXPECT_EQ(written(), 1);
    person.Tap("tabToSkip");
    EXPECT_EQ(written(), 2);
    person.Wait(0.5f);
    person.Look("85-better");
    EXPECT_FALSE(person.Sees("tabToSkip"));
}

/// The player looks after his town during a match. One that goes on by itself moves its own camera and nobody else's.
TEST_F(TownTest, AMatchWaitsMeanwhile) {
    Person person({folder});
    person.GoOnUntil([] { return GameInfo::IsPlaying(); }, "match");
    person.WaitFor([&] { return !person.Sees("groupStadium"); }, "court");
    person.Tap("bottomButtonBuilt");
    person.Wait(1);
    // The match clock and the town's camera are noted together: the first must stand still for the
    // next 20 seconds, the second must stay even when the match goes on by itself.
    const double stood = Clock::now;
    const glm::vec3 place = Built::Get().builtCamera->object().WorldPosition();
    person.Wait(20);
    EXPECT_NEAR(Clock::now, stood, 1e-6);
    Hub().Get<AutoGameManager>().bAutoChekcing = true;
    person.WaitFor([] { return IngameInfo::posetion > 2; }, "possession", 60);
    EXPECT_EQ(Built::Get().builtCamera->object().WorldPosition(), place);
    EXPECT_FALSE(person.Sees("bgGroup")) << "the hall stands before the town";
    person.Tap("bottomButtonPlay");
    person.Wait(1);
    EXPECT_FALSE(person.Sees("bgGroup")) << "the hall stands before the court";
}

/// This one is for the eyes, like the town below.
TEST_F(TownTest, TheGymCanBeLookedAt) {
    if (!std::getenv("PLAY_PICTURES")) GTEST_SKIP();
    for (const char* language : {"EN", "DE", "AR"}) {
        Person person({folder, language, 540, 960});
        Enter(person);
        // The club is founded once for the three languages, so from the second on the two
        // buildings are already there.
        if (!Building(2)->owned) BuildTwo(person);
        EnterGym(person);
        person.Look("80-gym");
        person.Tap("cardlist", 1);
        person.Wait(1);
        person.Look("81-player");
        person.Tap("btnTraining");
        person.Wait(0.5f);
        person.Look("82-trained");
        Hub().Get<PopupTraining>().Open(Data::PlayerList.list[0]);
        person.Wait(1);
        person.Look("83-what-he-can-do");
    }
}

/// For the eyes: PLAY_PICTURES=folder keeps the town in each language and size.
TEST_F(TownTest, TheTownCanBeLookedAt) {
    if (!std::getenv("PLAY_PICTURES")) GTEST_SKIP();
    OnEachScreen([&](const Person::Device& device) {
        // LiveHere builds from nothing, so each screen needs a new club.
        FoundClub();
        Person person(device);
        Enter(person);
        LiveHere(person);
        for (const auto& info : Data::Built.building) {
            // Sets the records by hand to get a varied town. Levels run from 1 to 24: building 12
            // gives 60 % 24 = 12 and so level 13. Upgrade is looked up afterwards because it
            // depends on the level.
            info->owned = info->build_order < 17;
            info->level = 1 + info->building * 5 % 24;
            info->upgrade = Data::Built.GetUpgradeInfo(info->level);
            // Spreads the times since the last balls: building 12 goes back 1200, multiples of 5
            // not at all, and building 9 goes back 48000, far more than the 2400 at most of the
            // others.
            info->last_gen_time = LocalTime::Now(-600 * (info->building % 5) * (info->building == 9 ? 20 : 1));
        }
        for (const Ref<BuiltSlot>& slot : Built::Get().slots) slot->InitBuilding(false);
        // Leaves the town and comes back, so the pictures show a page entered with the changed
        // records.
        person.Tap("bottomButtonPlay");
        Enter(person);
        person.Look("70-town");
        // A smaller size brings the camera nearer, a larger one shows more of the town.
        Built::Get().builtCamera->size = 10;
        person.Look("70-near");
        Built::Get().builtCamera->size = 45;
        person.Look("70-far");
        Built::Get().OpenSlotPopup(1);
        person.Wait(1);
        person.Look("71-stamina");
        person.Tap("btnX");
        person.Wait(1);
        Built::Get().OpenSlotPopup(12);
        person.Wait(1);
        person.Look("71-income");
        person.Tap("btnX");
        person.Wait(1);
        Built::Get().OpenSlotPopup(22);
        person.Wait(1);
        person.Look("71-games");
        person.Tap("btnX");
        person.Wait(1);
        // Buildings from build order 17 on were left without an owner above, so there is still
        // something to offer here.
        person.Tap("btnBuild");
        person.Wait(1);
        person.Look("71-locked");
    });
}

}  // namespace
