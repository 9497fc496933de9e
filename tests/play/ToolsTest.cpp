/*
 * Works the developers' screens as a person would and fails when one of them logs an error. The
 * fixture listens to the log from its constructor to its destructor, so each test has that check
 * without asking for it. The tests cover the viewer for players and clips, the merging of models,
 * the gallery of stage screens and the menu that changes a running game. They share the global
 * properties with all other tests, so what they switch on they have to switch off again.
 */
#include "engine/canvas/Screens.h"
#include "engine/core/Log.h"
#include "engine/core/Scenes.h"
#include "engine/services/Calendar.h"
#include "engine/services/Files.h"
#include "game/core/GameInfo.h"
#include "game/core/GameProperty.h"
#include "game/core/PopUpController.h"
#include "game/core/StageGame.h"
#include "game/developer/PlayerMaker.h"
#include "game/developer/StageScreens.h"
#include "game/developer/TestCombine.h"
#include "game/match/IngameInfo.h"
#include "game/match_screens/PlayPage.h"
#include "game/records/Account.h"
#include "tests/play/PlayTest.h"

namespace {

/// What developers use has to hold, too: whatever it does, nothing complains.
class ToolsTest : public PlayTest {
protected:
    ToolsTest() {
        Log::Listen([this](std::string_view line) {
            if (line.starts_with("error")) errors += std::string(line) + "\n";
        });
    }
    ~ToolsTest() override {
        // The listener holds `this`, so it goes before the fixture does. What it has gathered is
        // compared after that.
        Log::Listen({});
        EXPECT_EQ(errors, "");
        // The properties outlive the test, so the type goes back whatever a tool has made of it.
        GameInfo::Property()->devType = DevType::RELEASE;
    }
    std::string errors;
};

TEST_F(ToolsTest, PlayerMakerShowsEveryManAndEveryClip) {
    Person person({folder, "EN", 540, 960});
    Screens::Open("PlayerMaker");
    person.Wait(0.3f);
    const std::vector<Knob*> knobs = Find<PlayerMaker>()->object().AllBelow<Knob>();
    ASSERT_GT(knobs.size(), 15u);
    for (Knob* knob : knobs) {  // once round, backwards
        const std::string first = knob->txtValue->Get();
        // Counts the turns that show another value than the first. A knob with three values ends
        // with 2, one that has a single value with 0, and one that never comes round with 1000;
        // the last two fail.
        int steps = 0;
        do {
            knob->turned(-1);
            // One frame, so that the text shows the new value before it is compared.
            person.Wait(1 / 60.f);
        } while (knob->txtValue->Get() != first && ++steps < 1000);
        EXPECT_GT(steps, 0) << knob->txtName->Get();
        EXPECT_LT(steps, 1000) << knob->txtName->Get();
    }
    person.Look("maker");

    const std::string clip = knobs[1]->txtValue->Get();
    // The round above has brought the first knob back to 1, so thirty turns forwards make 31. That
    // value has to survive the tool itself.
    knobs[0]->turned(30);
    // Destroyed at once, or Find could still come upon the old one. The new one can then know the
    // man and his clip only from what was stored.
    Find<PlayerMaker>()->object().DestroyNow();
    Screens::Open("PlayerMaker");
    person.Wait(0.3f);
    const std::vector<Knob*> again = Find<PlayerMaker>()->object().AllBelow<Knob>();
    EXPECT_EQ(again[0]->txtValue->Get(), "31") << "he is still there at the next start";
    EXPECT_EQ(again[1]->txtValue->Get(), clip);
}

TEST_F(ToolsTest, ModelsOfASceneBecomeOne) {
    ModelData::Mesh square;  // of two triangles that share no corner
    // The third and fourth corners are the same, and so are the second and fifth. The seventh
    // belongs to no triangle and has to go as well, which leaves four.
    for (const glm::vec3 place : {glm::vec3(0), {0, 1, 0}, {1, 0, 0}, {1, 0, 0}, {0, 1, 0}, {1, 1, 0}, {9, 9, 9}})
        square.vertices.push_back({.place = place, .uv = {}, .normal = {}, .bones = {}, .weights = {}});
    square.indices = {0, 1, 2, 3, 4, 5};
    square = TestCombine::RemoveDuplicateVertices(square);
    EXPECT_EQ(square.vertices.size(), 4u);
    // Corner 3 becomes 2, corner 4 becomes 1, and corner 5 moves up to 3.
    const std::vector<std::uint16_t> clean{0, 1, 2, 2, 1, 3};
    EXPECT_EQ(square.indices, clean);
    // {2, 1, 0} has the corners of the first triangle in reverse, and {1, 1, 3} names one corner
    // twice, so it has no area.
    square.indices.insert(square.indices.end(), {2, 1, 0, 1, 1, 3});  // there already, and none at all
    TestCombine::OptimizeTriangles(square);
    EXPECT_EQ(square.indices, clean);

    Person person({folder, "EN", 540, 960});
    Scenes::Load("TestCombine");
    person.Wait(0.1f);
    auto& target = *Find<TestCombine>()->Get<Model>();
    EXPECT_GT(target.SlotCount(), 1);
    // The file has to be there before CombineMesh is called. The call below is about the model in
    // the scene, which goes from several slots to one.
    EXPECT_TRUE(std::filesystem::exists(PlayerFiles::Path("models/baked/courses/combined.model")));
    Find<TestCombine>()->CombineMesh();
    EXPECT_EQ(target.SlotCount(), 1);
}

TEST_F(ToolsTest, StageScreensDoWhatTheyAreAskedFor) {
    Person person({folder, "EN", 540, 960});
    Scenes::Load("StageGallery");
    // The first of each pair is the button to tap, the second an object that has to come into view
    // after it.
    const std::pair<const char*, const char*> screens[] = {{"UIMain.Show", "tapToStart"},
                                                           {"UIMain.ShowOfflineEarning", "textYes"},
                                                           {"UIMenu.Show", "canvas"},
                                                           {"UISplash.In", "loadingImage"},
                                                           {"UIBackground.Show", "canvas"},
                                                           {"UIAlert.Show", "imgAlert"},
                                                           {"UIEffect.ShowPositive", "positive"},
                                                           {"UICameraSpace.GainBoss", "imgShuriken"},
                                                           {"UIIngame.Show", "uiListOnGameStart"},
                                                           {"UIIngame.ShowGainCoin", "imgGem"},
                                                           {"UIIngame.ShowTutoStep", "tutoPanel"},
                                                           {"UISuccess.ShowClear", "panelReward"},
                                                           {"UIFail.Show", "radial"},
                                                           {"UIResult.ShowWin", "panelContinue"}};
    for (const auto& [operation, shows] : screens) {
        person.Tap(operation);
        person.Find(shows);
        person.Wait(0.4f);
        person.Look(operation);
    }
    person.Tap("UISuccess.ShowClear");
    person.Wait(3);
    EXPECT_EQ(person.Read("panelReward"), "+90");
    // The panel shows whole dollars, so the fraction is cut off here, too.
    EXPECT_EQ(person.Read("panelGem"), std::to_string(int(StageGame::Dollar())));

    // The loop above has already shown the splash in this run, so a second call must leave the
    // screen as it is.
    person.Tap("UISplash.In");
    person.Wait(0.2f);
    EXPECT_FALSE(person.Sees("loadingImage")) << "once a run";

    person.Tap("UICountDown.ShowCountDown");
    // Looked at after 1.5 seconds, when 2 is showing, and after 3.5, when the count has to be
    // over.
    person.Wait(1.5f);
    EXPECT_EQ(person.Read("text"), "2");
    person.Wait(2);
    EXPECT_EQ(person.Read("txtAnswer"), "UICountDown is done");

    person.Tap("UITutorial.Show");
    person.Wait(1);
    // Two confirmations lead through all its pages; the answer and the closed canvas show that no
    // third is needed.
    for (int taps = 0; taps < 2; taps++) Find<UITutorial>()->OnOk();
    person.Wait(1);
    EXPECT_EQ(person.Read("txtAnswer"), "UITutorial is done");
    EXPECT_FALSE(person.Sees("canvas"));

    person.Tap("UIIngame.Show");
    person.Tap("btnPause");
    EXPECT_EQ(GameInfo::state, GameState::Pause);
    person.Tap("textNo");
    person.WaitFor([&] { return !person.Sees("textNo"); }, "end of the question");
    EXPECT_TRUE(GameInfo::IsPlaying());
    // A pause that ends has to give back the speed of the clock as well as the state.
    EXPECT_EQ(Clock::scale, 1);
}

TEST_F(ToolsTest, TestMenuChangesARunningGame) {
    Person::FoundClub(folder);
    Person person({folder, "EN", 540, 960});
    GameProperty& property = *GameInfo::Property();
    Scenes::Load("UITestMenu");
    person.GoOnUntil([&] { return person.Sees("btnRegularGame") && !PopUpController::IsAnyOpen(); }, "home");
    person.Wait(1);
    person.Tap("devMenu");
    for (const char* label : {"Frame times", "Restart"}) EXPECT_EQ(person.Read(label), label);
    person.Tap("Frame times");
    // The contests exclude each other: while the first is on, a tap on the second does nothing. A
    // second tap on the first turns it off.
    person.Tap("Three-point contest");
    person.Tap("Dunk shot");
    EXPECT_TRUE(property.testEventThreePointGame);
    EXPECT_FALSE(property.testEventDunkGame) << "another contest is on";
    person.Tap("Three-point contest");
    EXPECT_FALSE(property.testEventThreePointGame);
    const std::pair<const char*, const char*> games[] = {{"Dunk shot", "Main_Lang.MINI_EVENT_NAME_02"},
                                                         {"Dribble run", "Main_Lang.MINI_EVENT_NAME_04"},
                                                         {"Three-point contest", "Main_Lang.MINI_EVENT_NAME_01"}};
    // The contest is switched on in the menu, which is then closed so that the page below can be
    // used. At the end it is switched off again, or the next one in the list would be refused.
    for (const auto& [game, button] : games) {
        person.Tap(game);
        person.Tap("devMenu");
        Tab().MovePage(PlayPageFlow::EventGameMenu);
        person.Wait(0.5f);
        person.Tap(button);
        person.Find("Main_Lang.HOW_TO_PLAY");
        person.Wait(0.5f);
        EXPECT_EQ(Scenes::Count(), 2) << "the lobby and the game";
        person.PressBack();
        person.Tap("Main_Lang.MINIGAME_EXIT_BUTTON");
        person.Find("popupMiniGameSelect");
        person.Tap("btnX");
        Tab().MovePage(PlayPageFlow::MainPage);
        person.Wait(0.5f);
        person.Tap("devMenu");
        person.Tap(game);
    }
    // `value` is a reference, so it shows what the field holds after the entry. The rows build on
    // each other: 31 is refused, so the 12 of the row before stays, and letters leave the order at
    // 1.
    const struct {
        const char *field, *text;
        const int& value;
        int then;
    } numbers[] = {{"Our dress", "12", VX::Data::Account.emblem, 12},
                   {"Our dress", "31", VX::Data::Account.emblem, 12},
                   {"Their dress", "9", Match().other.emblem, 9},
                   {"Order begins with", "abc", property.testPosetionFrom, 1},
                   {"Order begins with", "7", property.testPosetionFrom, 7}};
    for (const auto& one : numbers) {
        person.Write(one.field, one.text);
        // The entry counts when the field loses the focus.
        Input::Focused()->Leave();
        EXPECT_EQ(one.value, one.then) << one.text;
    }
    EXPECT_EQ(Match().me.emblem, 12);
    person.Look("menu");
    EXPECT_NE(person.Read("infoGroup").find("fps"), std::string::npos);

    person.Tap("Day ends soon");
    person.Tap("devMenu");
    // Takes the calendar past the end of the day that the menu has just brought close, and the
    // lobby has to tell him so.
    Calendar::Advance(11);
    person.Find("messagePopup");

    person.Tap("devMenu");
    person.Tap("Reset");
    person.Tap("textYes");
    person.WaitFor([] { return !Preferences::Has("NICK"); }, "new beginning");
    person.Find("btnStart");
    // Both belong to the shared properties, which the reset of the club doesn't touch.
    property.showFPS = false;
    property.testPosetionFrom = 1;
}

}  // namespace
