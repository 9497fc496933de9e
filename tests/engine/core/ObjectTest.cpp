/*
 * Checks the life of objects: when their callbacks come, how names reach fields and methods, how
 * scenes come and go, and how places follow parents. Small components write each callback into one
 * shared string, so a whole order of events is compared as a sentence. Showing and hiding act at
 * once, while starting, ordinary destruction and scene changes wait for a step of the loop; the
 * tests therefore look both before and after it.
 */
#include "engine/core/Object.h"

#include <gtest/gtest.h>

#include "engine/core/Log.h"
#include "engine/core/Loop.h"
#include "engine/core/Scenes.h"

namespace {

std::string story;  // what the callbacks tell

struct Teller : Component {
    void Created() override { story += object().name + " created, "; }
    void Shown() override { story += object().name + " shown, "; }
    void Started() override { story += object().name + " started, "; }
    // Tells two causes apart: "off" if the object's own switch was turned, "hidden" if it went
    // along with a parent.
    void Hidden() override { story += object().name + (object().OwnActive() ? " hidden, " : " off, "); }
    void Destroyed() override { story += object().name + " destroyed, "; }
};
struct FirstTeller : Teller {
    // The lower number is created first, so this one comes before a plain Teller even on a child.
    int CreationPriority() const override { return -1; }
};

/// Does something as soon as it hears of its own life.
struct Actor : Teller {
    void Created() override {
        Teller::Created();
        if (created) created();
    }
    void Hidden() override {
        Teller::Hidden();
        // The action is taken out before it is called. If it hides the page again and this
        // callback comes back, nothing is left to run a second time.
        if (auto act = std::exchange(hidden, {})) act();
    }
    void Frame() override { frames++; }
    std::function<void()> created, hidden;
    int frames = 0;
};

struct Greeter : Component {
    void Greet(const std::string& who) { heard += "hello " + who; }
    void Fail() { throw std::runtime_error("no voice"); }
    std::string heard;
    int times = 1;
    glm::vec3 place{0};
    Ref<Object> friendly;
    std::vector<Ref<Greeter>> all;
    // What is listed here can be reached by Send, FindName and scene files.
    NAMES(Greeter, heard, times, place, friendly, all, Greet, Fail)
};
struct LoudGreeter : Greeter {
    void Shout() { heard += "!"; }
    // Lists just its own method; the names of Greeter are still found through the base, as Greet
    // is in the tests.
    NAMES(LoudGreeter, Shout)
};

class ObjectTest : public testing::Test {
protected:
    void SetUp() override {
        // The string lies outside the fixture and would otherwise keep the story of the test
        // before.
        story.clear();
        complaints.clear();
        Log::Listen([this](std::string_view line) { complaints += std::string(line) + "\n"; });
    }
    void TearDown() override {
        // Destruction still calls back and may log, so the listener, which holds this fixture, is
        // let go afterwards.
        World::DestroyAll();
        Log::Listen({});
    }
    std::string complaints;
};

}  // namespace

TEST_F(ObjectTest, ComesToLifeInOrder) {
    Object* box = nullptr;
    {
        // Holds back the callbacks until the block ends, so the whole tree is there when the first
        // one runs. The inner object then comes before its parent because of its priority.
        Assembly assembly;
        box = Object::Create("box");
        box->Add<Teller>();
        Object::Create("inner", box)->Add<FirstTeller>();
        Object* later = Object::Create("later", box);
        // Switched off before the block ends, so it isn't even created with the others; that
        // happens when it is first shown.
        later->SetActive(false);
        later->Add<Teller>();
        EXPECT_EQ(story, "");
    }
    EXPECT_EQ(story, "inner created, box created, inner shown, box shown, ");
    story.clear();
    Loop::Step(0.01f);
    EXPECT_EQ(story, "inner started, box started, ");
    story.clear();
    box->Find("later")->SetActive(true);  // at once, inside the call
    EXPECT_EQ(story, "later created, later shown, ");
    story.clear();
    box->SetActive(false);
    EXPECT_EQ(story, "box off, inner hidden, later hidden, ");
    EXPECT_TRUE(box->Find("later")->OwnActive());
    EXPECT_FALSE(box->Find("later")->Active());
    story.clear();
    Ref<Object> inner = box->Find("inner");
    box->Destroy();
    EXPECT_TRUE(inner) << "destruction waits for the end of the frame";
    Loop::Step(0.01f);
    EXPECT_FALSE(inner);
    EXPECT_EQ(story, "box destroyed, inner destroyed, later destroyed, ");
}

TEST_F(ObjectTest, NamesReachFieldsAndOperations) {
    auto* greeter = Object::Create("a")->Add<LoudGreeter>();
    greeter->object().Send("Greet", std::string("Mira"));
    greeter->object().Send("Shout");
    // A name that isn't listed is passed over and doesn't throw.
    greeter->object().Send("NobodyListsThis");
    EXPECT_EQ(greeter->heard, "hello Mira!");
    FindName(*greeter, "times")->Set(*greeter, std::string("12"));
    EXPECT_EQ(greeter->times, 12);
    EXPECT_THROW(FindName(*greeter, "times")->Set(*greeter, std::string("twelve")), WrongValue);
    // The exception must not come out of Send; its message goes to the log.
    greeter->object().Send("Fail");
    EXPECT_NE(complaints.find("no voice"), std::string::npos);
}

TEST_F(ObjectTest, SceneFilesFillFieldsAndTellTheirFaults) {
    Scenes::SetReader([](const std::string& path) -> std::optional<std::string> {
        if (path != "scenes/Court.xml") return {};
        return "<Scene>\n<Object name='a' position='1 2 3'>\n<Greeter times='3' place='1 0 1' friendly='b' all='a "
               "b'/>\n</Object>\n"
               "<Object name='b'><Greeter tims='3' friendly='c'/></Object>\n<Nothing/></Scene>";
    });
    Scenes::Load("Court");
    Loop::Step(0.01f);
    ASSERT_EQ(World::roots.size(), 2u);
    auto* greeter = World::roots[0]->Get<Greeter>();
    EXPECT_EQ(greeter->times, 3);
    EXPECT_EQ(greeter->friendly, World::roots[1]);
    EXPECT_EQ(greeter->all.size(), 2u);
    for (const char* fault : {"scenes/Court.xml:5: <Greeter> has no field \"tims\"",
                              "Court.xml:5: there is no object \"c\"", "Court.xml:6: there is no <Nothing>"})
        EXPECT_NE(complaints.find(fault), std::string::npos) << complaints;

    Ref<Object> old = World::roots[0];
    Object* kept = Object::Create("kept");
    kept->SurviveScenes();
    // The change waits for the step. Then the old scene's objects go and the new ones are added
    // behind, which leaves the surviving object as the first root.
    Scenes::Load("Court");
    EXPECT_TRUE(old);
    Loop::Step(0.01f);
    EXPECT_FALSE(old);
    EXPECT_EQ(World::roots[0], kept);
    EXPECT_EQ(Scenes::Count(), 1);
}

TEST_F(ObjectTest, FindsOnlyWhatIsActiveAndRemembersIt) {
    EXPECT_EQ(Find<Greeter>(), nullptr);
    Object* a = Object::Create("a");
    a->SetActive(false);
    auto* greeter = a->Add<Greeter>();
    EXPECT_EQ(Find<Greeter>(), nullptr);
    a->SetActive(true);
    EXPECT_EQ(Find<Greeter>(), greeter);
    a->SetActive(false);
    // Once found, the component is given again though it is inactive now. Finding nothing isn't
    // remembered, or the call after switching on would have failed.
    EXPECT_EQ(Find<Greeter>(), greeter);
    a->DestroyNow();
    EXPECT_EQ(Find<Greeter>(), nullptr);
}

TEST_F(ObjectTest, PlacesFollowTheirParents) {
    Object* parent = Object::Create("parent");
    Object* child = Object::Create("child", parent);
    parent->SetPosition({10, 0, 0});
    parent->SetScale(2);
    child->SetPosition({1, 0, 0});
    // 10 + 2 * 1 = 12. With x mirrored below it is 10 - 1 = 9, and losing the parent keeps the
    // place in the world.
    EXPECT_EQ(child->WorldPosition(), glm::vec3(12, 0, 0));
    parent->SetScale({-1, 1, 1});  // mirrored plays: places turn over, directions don't
    EXPECT_EQ(child->WorldPosition(), glm::vec3(9, 0, 0));
    EXPECT_EQ(child->Forward(), glm::vec3(0, 0, 1));
    child->SetParent(nullptr);
    EXPECT_EQ(child->WorldPosition(), glm::vec3(9, 0, 0));
    child->SetRestingPlace({100, 0, 0});
    child->SetPosition({130, 0, 0});  // a movement on its way
    child->SetRestingPlace({200, 0, 0});
    // The 30 that the object was away from its old resting place are carried over to the new one.
    EXPECT_EQ(child->Position(), glm::vec3(230, 0, 0));
}

/// A callback may turn round what is just being done.
TEST_F(ObjectTest, ShowingAndHidingInsideCallbacks) {
    Object* page = Object::Create("page");
    auto* actor = Object::Create("actor", page)->Add<Actor>();
    auto* neighbour = Object::Create("neighbour", page)->Add<Actor>();
    // Runs while the page is still being hidden. The page is on again before the neighbour's turn,
    // so the neighbour must hear nothing.
    actor->hidden = [&] { page->SetActive(true); };
    story.clear();
    page->SetActive(false);
    EXPECT_EQ(story, "actor hidden, actor shown, ") << "the neighbour never went";
    EXPECT_TRUE(neighbour->IsShown());

    // What is on its way out can't come back, or it would be stepped after its end.
    actor->hidden = [&] {
        page->SetActive(false);
        page->SetActive(true);
    };
    actor->object().DestroyNow();
    Loop::Step(0.01f);
    // Shows that the neighbour came through the hiding and showing in good order: one step gives
    // it one frame.
    EXPECT_EQ(neighbour->frames, 1);
    EXPECT_EQ(page->Children().size(), 1u);
}

TEST_F(ObjectTest, FindsInTheFirstCallbackWhatIsCreatedWithIt) {
    EXPECT_EQ(Find<LoudGreeter>(), nullptr);
    Greeter* found = nullptr;
    {
        Assembly assembly;
        // Runs in the Created of the first object, before the second has had its own. The search
        // must find it nevertheless, and the earlier empty result must not stand in the way.
        Object::Create("first")->Add<Actor>()->created = [&] { found = Find<LoudGreeter>(); };
        Object::Create("second")->Add<LoudGreeter>();
    }
    EXPECT_NE(found, nullptr);
}

TEST_F(ObjectTest, ScenesComeAndGoInOneFrame) {
    Scenes::Define("Lobby", [] { Object::Create("lobby"); });
    Scenes::Define("Mini", [] {
        auto* actor = Object::Create("mini")->Add<Actor>();
        // Creates an object while its scene is being unloaded. It counts as part of that scene, so
        // just lobby and the new mini are left as roots.
        actor->hidden = [] { Object::Create("confetti")->Add<Teller>(); };
    });
    Scenes::Load("Mini");
    Scenes::Add("Lobby");
    Loop::Step(0.01f);
    EXPECT_EQ(Scenes::Count(), 2);
    EXPECT_EQ(Scenes::Active(), "Mini");
    Scenes::Unload("Mini");
    Scenes::Add("Mini");  // played once more
    Loop::Step(0.01f);
    EXPECT_EQ(Scenes::Count(), 2);
    EXPECT_EQ(World::roots.size(), 2u) << "what a scene leaves behind at its end goes with it";
    EXPECT_EQ(Scenes::Active(), "Lobby");

    // With false the scene is prepared but not let in: progress stops at 0.9 and Lobby stays
    // active however many steps follow. Once allowed is set, one step finishes it.
    auto loading = Scenes::LoadInBackground("Mini", false);
    for (int i = 0; i < 3; i++) Loop::Step(0.01f);
    EXPECT_FLOAT_EQ(loading->progress, 0.9f);
    EXPECT_EQ(Scenes::Active(), "Lobby");
    loading->allowed = true;
    Loop::Step(0.01f);
    EXPECT_TRUE(loading->done);
    EXPECT_EQ(Scenes::Active(), "Mini");
}
