/*
 * Opens a screen from layouts kept here as text, then plays the part of the finger and the clock
 * and looks at the fields of the screen's class. The fixture fills the shared services first,
 * because opening needs the layouts, the type and the words, and runs one step so that the
 * controls have places. After that a test moves touches, steps and measures. Touches are matched
 * against the last arrangement, so a change to the layout needs a step before it can be tapped.
 */
#include "engine/canvas/Screens.h"

#include <gtest/gtest.h>

#include "engine/canvas/Canvas.h"
#include "engine/canvas/Controls.h"
#include "engine/core/Log.h"
#include "engine/core/Loop.h"
#include "engine/core/Touches.h"

namespace {

// Counts constructions, which shows when an inner screen is really made. SetUp sets it back for
// each test.
int drawers;
struct Drawer : Component {
    Drawer() { drawers++; }
    // Keeps what the label said at this moment, so a test can tell whether the field was bound and
    // filled before the callback.
    void Created() override { said = label->Get(); }
    Ref<Text> label;
    std::string said, lining;
    NAMES(Drawer, label, lining)
};

/// A screen's class as the game writes them.
struct Locker : Component, Places {
    Screen<Drawer> drawer, otherDrawer;
    // The class is just declared, never defined: a field for it must still compile, and its place
    // must stay empty without a complaint.
    Screen<class NobodyHasWrittenIt> safe;
    Ref<Text> txtInDrawer;
    // Adds up instead of counting, so the sum shows both the argument and a second call: 7 from
    // btnUse, 1 from btnHeld.
    void OnUse(int slot) { used += slot; }
    void OnTab(bool on) { tabs += on ? "+" : "-"; }
    Ref<Text> txtCount;
    Ref<Image> imgIcon;
    Ref<Button> btnUse, btnHeld;
    Ref<Object> pageA, pageB;
    std::vector<Ref<Text>> rows;
    Colour ink;
    int used = 0;
    std::string tabs;
    NAMES(Locker, drawer, otherDrawer, safe, txtInDrawer, txtCount, imgIcon, btnUse, btnHeld, pageA, pageB, rows, ink,
          OnUse, OnTab)
};
/// Draws itself.
struct Shelf : Element {
    Ref<Text> label;
    NAMES(Shelf, label)
};

// Names match the fields of Locker, and rows[] adds to its vector. Some tests reach children by
// number, such as the row of toggles as the column's third child or the template as the list's
// first, so an element put in between would shift them.
const char* const file = R"xml(<Column pad="100" gap="20" align="start top">
  <Row height="120"><Image name="imgIcon" picture="gem" size="64"/><Text name="txtCount" sample="3" width="300"/></Row>
  <Box name="btnUse" look="primary" size="400 120" press="OnUse(7)" set="ink=soft"/>
  <Row group="yes" height="100">
    <Box size="200 100" change="OnTab" on="yes" shows="pageA"><Box/><Box/></Box>
    <Box size="200 100" change="OnTab" shows="pageB"><Box/><Box/></Box>
  </Row>
  <Input width="300" height="60"/>
  <Box name="btnHeld" at="end top" size="200 100" hold="OnUse(1)"/><Box name="pageA" height="50"/><Box name="pageB" height="50" shown="no"/>
  <Scroll height="300">
    <Box class="Shelf" template="yes" height="100"><Text name="label"/></Box>
    <Text name="rows[]" text="Main_Lang.A"/><Text name="rows[]" text="Main_Lang.B"/>
  </Scroll>
  <Scroll sideways="yes" width="500" height="100" gap="10"><Box count="5" size="300 100"/></Scroll>
  <Drawer name="drawer" shown="no"/><Drawer name="otherDrawer" shown="no"/><Drawer place="top"/><Drawer place="bottom"/><Safe name="safe" shown="no"/>
</Column>)xml";
// Serves for Drawer and Safe alike. The second text is bound to a field of the outer Locker and
// not to the class of this layout.
const char* const inner =
    R"xml(<Box set="lining=felt"><Text name="label" text="Main_Lang.C"/><Text name="Locker.txtInDrawer"/></Box>)xml";

class ScreensTest : public testing::Test {
protected:
    void SetUp() override {
        drawers = 0;
        Log::Listen([this](std::string_view line) { complaints += std::string(line) + "\n"; });
        auto& shared = Screens::Shared();
        shared.kit = std::make_unique<Kit>([](const std::string& path) -> std::optional<std::string> {
            if (path.ends_with("Locker.xml")) return file;
            // The two made-up layouts come first; other paths are read from the source tree, and
            // an empty result says that there is no such file.
            if (path.ends_with("Drawer.xml") || path.ends_with("Safe.xml")) return inner;
            std::ifstream real(SOURCE_DIR "/" + path);
            if (!real) return {};
            return std::string(std::istreambuf_iterator<char>(real), {});
        });
        shared.type = std::make_unique<Typesetter>("EN");
        // Answers with the key itself, so an expected text shows which key was looked up and no
        // real words are needed.
        shared.words = [](const std::string& key) { return "words of " + key; };
        // The expected places are worked out from this size, for instance 1920 - 240 for the top
        // of btnUse.
        shared.width = 1080, shared.height = 1920;
        screen = Screens::Open("Locker");
        ASSERT_TRUE(screen) << complaints;
        locker = screen->Get<Locker>();
        Step();
    }
    void TearDown() override {
        // Objects go before the shared services are emptied, while the kit and the type are still
        // there. The log is let go last because its listener holds this fixture.
        World::DestroyAll();
        Screens::Shared() = {};
        Log::Listen({});
    }
    // Touches are handled before the loop and the arrangement comes last, so a finger meets what
    // was laid out in the step before. A touch that is put down or moved before a call takes
    // effect in that call.
    static void Step(int count = 1) {
        while (count--) {
            Touches::Next();
            TouchControls();
            Loop::Step(1 / 60.f);
            Canvas::PlaceAll();
        }
    }
    // Down and up get a step of their own, so a tap takes two frames. The middle is where the
    // element was last laid out.
    void Tap(const Object& object) {
        Touches::Down(0, object.Get<Element>()->Middle());
        Step();
        Touches::Up(0);
        Step();
    }

    std::string complaints;
    Ref<Object> screen;
    Locker* locker = nullptr;
};

}  // namespace

TEST_F(ScreensTest, FillsItsClassAndBindsItsControls) {
    EXPECT_EQ(complaints, "");
    EXPECT_EQ(locker->txtCount->object().name, "txtCount");
    EXPECT_EQ(locker->imgIcon->PictureName(), "gem");
    EXPECT_EQ(locker->ink, *Screens::Shared().kit->FindColour("soft"));
    ASSERT_EQ(locker->rows.size(), 2u);
    EXPECT_EQ(locker->rows[1]->Get(), "words of Main_Lang.B");
    EXPECT_EQ(locker->rows[1]->object().name, "rows.Main_Lang.B") << "so that it is found by its text";

    // 100 from the left and the top, below a row of 120 and a gap of 20; y counts from below.
    EXPECT_EQ(locker->btnUse->Get<Element>()->Corners()[3], glm::vec2(100, 1920 - 240));

    Tap(locker->btnUse->object());
    EXPECT_EQ(locker->used, 7);
    locker->btnUse->SetInteractable(false);
    Tap(locker->btnUse->object());
    EXPECT_EQ(locker->used, 7);
}

TEST_F(ScreensTest, EachUseOfAButtonIsToldOnce) {
    int told = 0;
    // The hook is static and holds a local variable, so it has to be emptied before the test
    // returns.
    Control::onUse = [&told] { told++; };
    Step(30);  // or it would be the second tap of the test before
    Tap(locker->btnUse->object());
    EXPECT_EQ(told, 1);
    Touches::Down(0, locker->btnHeld->Get<Element>()->Middle());
    Step();
    EXPECT_EQ(told, 2) << "as soon as it begins to work";
    Touches::Up(0);
    Step();
    EXPECT_EQ(told, 2);
    Control::onUse = {};
}

TEST_F(ScreensTest, InnerScreensAreMadeWhenTheyAreAskedForOrShown) {
    EXPECT_EQ(drawers, 0);
    // IfMade looks without making anything, whereas the arrow in the next line makes the screen.
    // It is still hidden then, so Created runs just when the place is shown and finds the text set
    // meanwhile.
    EXPECT_FALSE(locker->drawer.IfMade());
    locker->drawer->label->Set("asked");
    locker->drawer.place->SetActive(true);
    EXPECT_EQ(locker->drawer->said, "asked");
    // Compares addresses, so it has to be the very same object: what the inner layout holds hangs
    // directly on the place.
    EXPECT_EQ(&locker->txtInDrawer->object().Parent()->name, &locker->drawer.place->name);
    locker->otherDrawer.place->SetActive(true);
    EXPECT_EQ(locker->otherDrawer->said, "words of Main_Lang.C") << "its fields are there before it comes to life";
    EXPECT_EQ(drawers, 2);

    EXPECT_FALSE(Screens::Make(*locker->safe.place));
    locker->safe.place->SetActive(true);
    EXPECT_TRUE(locker->safe.place->Children().empty());
    EXPECT_EQ(complaints, "");
}

TEST_F(ScreensTest, ScreensThatHaveOnlyAPlaceAreFoundByTheirClass) {
    EXPECT_FALSE(locker->IfMade<Drawer>());
    // Places is named outright because Component has a Get of its own. The place has no field and
    // is found by its class and the word given in the layout.
    EXPECT_EQ(locker->Places::Get<Drawer>("bottom").object().name, "bottom");
    // These places aren't marked as hidden in the layout, yet opening the screen made none of
    // them: the count is 1 just because of the Get above.
    EXPECT_EQ(drawers, 1);
    EXPECT_FALSE(locker->IfMade<Drawer>()) << "the first one is still empty";
    locker->Place<Drawer>()->SetActive(true);
    EXPECT_EQ(locker->IfMade<Drawer>()->said, "words of Main_Lang.C");
    EXPECT_EQ(locker->IfMade<Drawer>()->lining, "felt");
    EXPECT_EQ(locker->AllMade<Drawer>().size(), 2u);
    EXPECT_THROW(locker->Places::Get<Shelf>(), EmptyReference);
    EXPECT_EQ(complaints, "");
}

TEST_F(ScreensTest, OneToggleOfAGroupIsOnAndTellsOnlyRealChanges) {
    Object *a = locker->pageA->Parent()->Children()[2]->Children()[0], *b = a->Parent()->Children()[1];
    Tap(*b);
    // The one that goes off is told before the one that comes on. A second tap or a Set to the
    // same value changes nothing and adds nothing.
    EXPECT_EQ(locker->tabs, "-+");
    EXPECT_TRUE(locker->pageB->Active());
    EXPECT_FALSE(locker->pageA->Active());
    Tap(*b);
    b->Get<Toggle>()->Set(true);
    EXPECT_EQ(locker->tabs, "-+");
    // This does change which toggle is on, but without the call.
    a->Get<Toggle>()->SetSilently(true);
    EXPECT_EQ(locker->tabs, "-+");
}

TEST_F(ScreensTest, CopiesOfATemplateMakeAListThatScrolls) {
    auto* list = screen->GetBelow<Scroll>();
    Object* shelf = list->object().Children()[0];
    ASSERT_FALSE(shelf->Active());
    for (int i = 0; i < 20; i++) shelf->Copy()->Get<Shelf>()->label->Set("shelf " + std::to_string(i));
    Step();
    EXPECT_EQ(list->Position(), 1);
    // The template and the two texts come first, so the first copy has the number 3.
    Object* first = list->object().Children()[3];
    // Shelf is itself an Element, so the box must use it and not get a second one beside it.
    EXPECT_EQ(first->Get<Element>(), first->Get<Shelf>());
    EXPECT_EQ(first->Get<Shelf>()->Size().y, 100);
    glm::vec2 before = first->Get<Element>()->Middle();

    // A finger that starts on the list moves it, and throws it on when it lets go.
    glm::vec2 finger = list->Middle();
    Touches::Down(0, finger);
    // Six moves of 30 make 180. Each move follows a step, so the last one needs the extra step
    // below to take effect.
    for (int i = 0; i < 6; i++) Step(), Touches::Move(0, finger += glm::vec2(0, 30));
    Step();
    EXPECT_NEAR(first->Get<Element>()->Middle().y - before.y, 180, 1);
    Touches::Up(0);
    Step(10);
    EXPECT_GT(first->Get<Element>()->Middle().y - before.y, 200);
    // Given while the list still runs on from the throw. It must end that movement, or the next
    // step would carry the list away from 0 again.
    list->SetPosition(0);
    EXPECT_EQ(list->Position(), 0);
    Step();
    EXPECT_EQ(list->Position(), 0);
}

TEST_F(ScreensTest, AStripFollowsTheFingerSidewaysAndRestsAtItsCards) {
    Scroll* strip = screen->AllBelow<Scroll>().at(1);
    // A card of 300 and the gap of 10. Dragging by 180 passes half of that, so the strip goes on
    // to the next card at 310 and not back.
    strip->snap = 310;
    const auto first = [=] { return strip->object().Children()[0]->Get<Element>()->Middle(); };
    const glm::vec2 before = first();
    glm::vec2 finger = strip->Middle();
    Touches::Down(0, finger);
    // The finger also drifts upwards by 24 in all, which a sideways strip must ignore.
    for (int i = 0; i < 6; i++) Step(), Touches::Move(0, finger += glm::vec2(-30, 4));
    Step();
    EXPECT_NEAR(first().x - before.x, -180, 1);
    EXPECT_EQ(first().y, before.y);
    for (int i = 0; i < 60; i++) Step();  // it rests, so that letting go throws nothing
    Touches::Up(0);
    Step(120);
    EXPECT_NEAR(first().x - before.x, -310, 1);
    // Without a time the strip is there at once, so no step is needed. The last card leads to the
    // end, which is 0.
    strip->ScrollTo(*strip->object().Children()[4]->Get<Element>());
    EXPECT_EQ(strip->Position(), 0);
}

TEST_F(ScreensTest, WhatABoxCoversCantBePressed) {
    Object* veil = Object::Create("veil", screen.Get());
    auto* box = new Element;
    box->node.placing = LayoutNode::Laid;
    box->node.spot[0].kind = box->node.spot[1].kind = Spot::Fill;
    veil->AddComponent(box);
    box->SetLook("night");
    // Lays out the veil, which was made after the last arrangement, before the finger comes down.
    Step();
    Tap(locker->btnUse->object());
    EXPECT_EQ(locker->used, 0);
    veil->SetActive(false);
    Step();
    Tap(locker->btnUse->object());
    EXPECT_EQ(locker->used, 7);
}

TEST_F(ScreensTest, NobodyTouchesWhatWasDestroyedAfterTheLastPicture) {
    const glm::vec2 place = locker->btnUse->Get<Element>()->Middle();
    locker->btnUse->object().Destroy();
    // Steps just the loop. The fixture's Step would also arrange the canvas anew and so hide the
    // case in question, an old arrangement with an object that is gone.
    Loop::Step(0.01f);
    bool found = false;
    Canvas::EachAt(place, [&](const Element& element) { return found = element.object().name == "btnUse"; });
    EXPECT_FALSE(found);
}

TEST_F(ScreensTest, ASecondTapIsntMeantForWhatTheFirstHasUncovered) {
    Object* popup = Object::Create("popup", screen.Get());
    Object* page = Object::Create("page", popup);
    for (Object* object : {popup, page}) {
        auto* box = new Element;
        box->node.placing = LayoutNode::Laid;
        box->node.spot[0].kind = box->node.spot[1].kind = Spot::Fill;
        object->AddComponent(box);
    }
    page->Add<Button>()->SetAction([popup] { popup->SetActive(false); });
    Step();
    // The first tap hits the page and closes the popup. The second, 22 frames later, falls on the
    // uncovered button and must not count, which the check in the third round shows. After 30 more
    // frames a tap works and gives 7.
    for (const int waited : {30, 22, 30}) {
        SCOPED_TRACE(waited);
        EXPECT_EQ(locker->used, 0);
        Step(waited);
        Tap(locker->btnUse->object());
        EXPECT_FALSE(page->Active());
    }
    EXPECT_EQ(locker->used, 7);
}

TEST_F(ScreensTest, MovementsSurviveANewArrangement) {
    Object& button = locker->btnUse->object();
    glm::vec3 rest = button.Position();
    button.SetPosition(rest + glm::vec3(0, 50, 0));
    // The first row grows from 120 to 220, so what lies below moves down by 100. The 50 by which
    // the button was moved stay on top of that.
    screen->Children()[0]->Get<Element>()->SetHeight(220);
    Step();
    EXPECT_EQ(button.Position(), rest + glm::vec3(0, 50 - 100, 0));

    // Anchors: from the lower left to the upper right quarter, 10 larger to each side.
    Element* free = button.Get<Element>();
    free->SetAnchors({{0, 0}, {0.5f, 0.5f}, {0.5f, 0.5f}, {0, 0}, {20, 20}});
    Step();
    EXPECT_EQ(free->Size(), glm::vec2(1080 / 2 + 20, 1920 / 2 + 20));
}

TEST_F(ScreensTest, AListFollowsWhoeverMovesItLast) {
    // The test counts a row as 1/18 of the position, with 1 at the top and 0 at the bottom. Going
    // one row further down therefore takes 1/18 away.
    auto* list = screen->GetBelow<Scroll>();
    Object* shelf = list->object().Children()[0];
    std::vector<Object*> rows;
    for (int i = 0; i < 20; i++) rows.push_back(shelf->Copy());
    list->snap = 100;
    float told = -1;
    list->OnMove([&](float now) { told = now; });
    Step(30);
    list->ScrollTo(*rows[10]->Get<Element>(), 0.2f);
    Step(60);
    const float there = list->Position();
    EXPECT_NEAR(there, 1 - 9.f / 18, 0.06f) << "it stays where it was sent, at a whole row";
    EXPECT_EQ(told, there);
    for (int next = 11; next <= 12; next++) {  // the second one before the list has come to rest
        // The second call comes after 5 frames, while the first movement of 0.2 seconds (12
        // frames) is under way. It must count from where that one was going, or the two wouldn't
        // add up to 2/18.
        list->ScrollOn(*rows[size_t(next) - 1]->Get<Element>(), *rows[size_t(next)]->Get<Element>(), 0.2f);
        Step(5);
    }
    Step(60);
    EXPECT_NEAR(list->Position(), there - 2.f / 18, 0.01f);
    list->ScrollTo(*rows[19]->Get<Element>(), 1);
    Step(5);
    list->SetPosition(1);
    Step(60);
    EXPECT_EQ(list->Position(), 1) << "the movement is over";

    // What it shows gets shorter than where it stands.
    list->SetPosition(0);
    // Leaves the template and the two texts, less than the list can show. The list has to come
    // back to the top, and its first text must begin there.
    for (Object* row : rows) row->DestroyNow();
    Step(90);
    EXPECT_EQ(list->Position(), 1);
    EXPECT_GE(list->object().Children()[1]->Get<Element>()->Corners()[3].y, list->Corners()[3].y - 1);
}

TEST_F(ScreensTest, ALineTellsOfEveryChangeAndOfItsEndOnce) {
    auto* line = screen->GetBelow<Input>();
    ASSERT_TRUE(line);
    std::string story;
    line->OnChange([&](const std::string& text) { story += text + " "; });
    line->OnDone([&](const std::string& text) { story += "[" + text + "] "; });
    line->most = 5;
    line->Set("م");
    line->Set("م");
    Tap(line->object());
    line->Type("نى");     // over what stood there
    Tap(line->object());  // still the same line
    line->Erase();
    line->Type("12345678");  // more than it takes
    Tap(locker->btnUse->object());
    // The repeated Set tells nothing. Erase takes a whole letter, though it has two bytes in
    // UTF-8. The text of eight is refused as a whole since it goes past 5, and the end is told
    // once, by the tap elsewhere.
    EXPECT_EQ(story, "م نى ن [ن] ");
}
