/*
 * Writes small controller texts or baked clips into a temporary folder, puts an animator or clip
 * player on an object and steps the loop by hand. What comes back is read in three ways: the calls
 * that events make gather in a static string, the log's lines gather in the fixture, and places,
 * turns and states are asked of the objects. The folder must be made known before a controller is
 * loaded, and the static string is emptied between readings, so that an expectation covers just
 * the stretch of time before it.
 */
#include "engine/animation/Animator.h"

#include <gtest/gtest.h>

#include "engine/animation/ClipPlayer.h"
#include "engine/core/Log.h"
#include "engine/core/Loop.h"
#include "engine/services/Files.h"
#include "tests/TemporaryFolder.h"

namespace {

/// Hears what clips call, and has a number that they can change.
struct Listener : Component {
    void Step(float argument) { heard += "step" + std::to_string(int(argument)) + " "; }
    void Catch() { heard += "catch "; }
    void Throw() { heard += "throw "; }
    // Writes down its name first, because DestroyNow takes this listener away together with its
    // object. The string is static, so the test can still read it afterwards.
    void Leave() {
        heard += "leave ";
        object().DestroyNow();
    }
    void Turn() {
        heard += "turn ";
        Get<Animator>()->Play("stand");
    }
    float alpha = 1;
    static std::string heard;
    NAMES(Listener, alpha, Step, Catch, Throw, Leave, Turn)
};
std::string Listener::heard;

class AnimatorTest : public testing::Test {
protected:
    // The static string outlives a test, so it is emptied here. The log's listener holds this
    // fixture, which is why the destructor has to unhook it.
    AnimatorTest() {
        std::filesystem::create_directories(folder / "animators");
        Resources::AddFolder(folder);
        Listener::heard.clear();
        Log::Listen([this](std::string_view line) { complaints += std::string(line) + "\n"; });
    }
    ~AnimatorTest() override {
        // The world goes while the log still has its listener, so a line logged during destruction
        // lands in a string that still exists.
        World::DestroyAll();
        Log::Listen({});
    }

    /// Files are read once, so each has a name of its own.
    std::string Write(const std::string& content) {
        // Static, so the numbers run on from test to test: a new fixture gets a new folder, but a
        // name that was read before doesn't come back.
        static int count = 0;
        std::string name = "test" + std::to_string(count++);
        // The stream is a temporary that closes at the end of this statement, so the text is on
        // disk before its name is returned.
        std::ofstream(folder / "animators" / (name + ".txt")) << content;
        return name;
    }
    // The listener sits on the same object as the animator, where the events' calls reach it. A
    // second call replaces figure but leaves the earlier object in the world.
    Animator& Animated(const std::string& content) {
        figure = Object::Create("figure");
        figure->Add<Listener>();
        auto* animator = figure->Add<Animator>();
        animator->controller = Write(content);
        return *animator;
    }
    // Makes whole frames until the time is reached, so it may run over: 0.1 makes 4 frames of
    // 1/32, which is 0.125 seconds. 1/32 is exact as a float, so 0.25 gives exactly 8 frames.
    static void Run(float seconds, float frame = 1 / 32.f) {
        for (float time = 0; time < seconds; time += frame) Loop::Step(frame);
    }
    static std::string Heard() { return std::exchange(Listener::heard, ""); }

    const TemporaryFolder folder;
    Object* figure = nullptr;
    std::string complaints;
};

// stand goes round by itself, ready stays where it is once entered, and shot leads back to stand
// at its end. The blend of 0.125 seconds is four frames of the usual length.
constexpr const char* shooter = R"(
blend 0.125
clip stand 1 loop
event 0 Step 1
event 0.5 Step 2
clip ready 0.5
event 0 Catch
event 0.25 Step 3
clip shot 0.5
event 0.25 Throw
state shot then stand
start stand
)";

}  // namespace

TEST_F(AnimatorTest, FiresEachEventOnceARoundWhateverTheFrames) {
    // The frames are one far shorter than the gaps between events, one that lands exactly on them,
    // and one that steps over them. They run for about 2.61, 2.75 and 2.67 seconds, all between
    // the sixth event at 2.5 and the seventh at 3.
    for (float frame : {1 / 64.f, 0.25f, 1 / 3.f}) {
        Animated(shooter);
        // Drops what was called while the figure was built. That step1 is still expected shows
        // that the event at 0 comes with the first frame.
        Heard();
        Run(2.6f, frame);
        EXPECT_EQ(Heard(), "step1 step2 step1 step2 step1 step2 ") << frame;
        figure->DestroyNow();
    }
}

TEST_F(AnimatorTest, GoesRoundInAPartOfItsClip) {
    // A round lasts 0.4 seconds and holds just the event at 0.5. That is reached after 0.1, 0.5
    // and 0.9 seconds; the fourth time would be at 1.3, after the run has ended. The clip has no
    // loop, yet its state goes round.
    Animated(
        "clip stand 1\nevent 0.3 Step 1\nevent 0.5 Step 2\nevent 0.9 Step 3\nstate stand between 0.4 0.8\nstart "
        "stand\n");
    Heard();
    Run(1.2f);
    EXPECT_EQ(Heard(), "step2 step2 step2 ");
}

TEST_F(AnimatorTest, TakesTriggersInTheirOrder) {
    Animator& animator = Animated(shooter);
    Run(0.1f);
    Heard();
    // No state here has this name. Such a trigger must neither hold up the ones behind it nor be
    // logged, which the last line of the test checks.
    animator.SetTrigger("____IDLE____");
    animator.SetTrigger("ready");
    animator.SetTrigger("shot");
    // Ten frames, 0.3125 seconds. Throw comes 0.25 into shot, so shot can't have waited for
    // ready's blend of 0.125 to finish. Step 3 of ready would fall due in the same stretch but
    // stays silent.
    Run(0.3f);
    EXPECT_EQ(Heard(), "catch throw ") << "what fades out is silent, what was set first begins first";
    EXPECT_EQ(animator.State(), "shot");
    Run(0.3f);
    EXPECT_EQ(animator.State(), "stand") << "at its end";
    animator.SetTrigger("ready");
    // Triggers wait for a frame to take them, so one that is dropped before the next step has no
    // effect.
    animator.ResetTriggers();
    Run(0.1f);
    EXPECT_EQ(animator.State(), "stand");
    EXPECT_EQ(complaints, "");
}

TEST_F(AnimatorTest, FlagsLeadThereAndBack) {
    Animator& animator = Animated(R"(
clip idle 1 loop
clip talk 1 loop
start idle
if "Speak 0" idle talk
unless "Speak 0" talk idle
)");
    // The order matters: the animator starts in idle, so the flag has to be set first to reach
    // talk, and then cleared to take the way back.
    for (bool speaks : {true, false}) {
        animator.SetFlag("Speak 0", speaks);
        Run(0.1f);
        EXPECT_EQ(animator.State(), speaks ? "talk" : "idle");
    }
}

TEST_F(AnimatorTest, StandsStillWhileDisabledAndBeginsAnewWhenShownAgain) {
    Animator& animator = Animated(shooter);
    Run(0.1f);
    // No frame runs between this and the disabling, so the event at 0 stays due. The 0.125 seconds
    // after enabling are enough for it but too short for Step 3 at 0.25.
    animator.Play("ready");
    animator.SetEnabled(false);
    Heard();
    Run(1);
    EXPECT_EQ(Heard(), "");
    animator.SetEnabled(true);
    Run(0.1f);
    EXPECT_EQ(Heard(), "catch ") << "the beginning comes when it goes on";
    // Keeping comes first, since the other case gives up ready. The state is asked without a step
    // in between, so hiding and showing alone must settle it.
    for (bool keeps : {true, false}) {
        animator.keepsState = keeps;
        figure->SetActive(false);
        figure->SetActive(true);
        EXPECT_EQ(animator.State(), keeps ? "ready" : "stand");
    }
}

TEST_F(AnimatorTest, AnEventMayEndItsAnimator) {
    for (std::string call : {"Turn", "Leave"}) {
        // Both events stand at 0.1 and a single frame of 0.2 passes them together. The first one
        // changes the state or destroys the figure, and Catch must then not be called.
        Ref<Animator> animator = &Animated("clip stand 1\nclip act 1\nevent 0.1 " + call + "\nevent 0.1 Catch\n");
        animator->SetTrigger("act");
        Run(0.2f, 0.2f);
        EXPECT_EQ(Heard(), call == "Turn" ? "turn " : "leave ");
        EXPECT_EQ(bool(animator), call == "Turn");
    }
    EXPECT_EQ(complaints, "");
}

TEST_F(AnimatorTest, RunsInTheTimeThatItIsTold) {
    Clock::scale = 0;
    Animator& animator = Animated(shooter);
    Run(0.25f);
    EXPECT_EQ(animator.Progress(), 0);
    animator.real = true;
    animator.speed = 2;
    // Twice the speed for 0.25 seconds is half of a clip of one second. Eight frames of 1/32 add
    // up without rounding, so the comparison can be exact.
    Run(0.25f);
    EXPECT_EQ(animator.Progress(), 0.5f);
    // The scale is global and would stop the clock for later tests. A failed EXPECT doesn't leave
    // the test, so this line is still reached.
    Clock::scale = 1;
}

TEST_F(AnimatorTest, MovesObjectsAndTheirNumbers) {
    Animator& animator = Animated(R"(
clip slide 1
move title x Linear 0 1500 1 0
move title alpha Linear 0 0 0.5 1
move . turnz 0 0 1 90
)");
    Object* title = Object::Create("title", figure);
    auto* shown = title->Add<Listener>();
    // The clip's x is counted from this place: 100 + 1500 = 1600 at the start, and 100 + 1125 =
    // 1225 after a quarter of the way. y has no curve and keeps its 40.
    title->SetRestingPlace({100, 40, 0});
    animator.Play("slide");
    EXPECT_EQ(title->Position(), glm::vec3(1600, 40, 0)) << "at once";
    Run(0.25f);
    EXPECT_EQ(title->Position().x, 1225);
    EXPECT_EQ(shown->alpha, 0.5f);
    Run(2);
    EXPECT_EQ(title->Position().x, 100);
    EXPECT_GE(animator.Progress(), 1);
    EXPECT_NEAR(glm::degrees(glm::angle(figure->Rotation())), 90, 0.01f);
    title->SetPosition({7, 0, 0});
    Run(0.1f);
    EXPECT_EQ(title->Position().x, 7) << "a clip that has ended lets others move it";
}

TEST_F(AnimatorTest, TellsWhatAFileGetsWrong) {
    // A faulty line is reported with its number and passed over, while the clip on the first line
    // stays usable. c isn't listed as a state.
    Animator& animator = Animated("clip a 1\nstart b\nmove . x Linear 0\nfly\nstate c speed 2\n");
    EXPECT_EQ(animator.States(), std::vector<std::string>{"a"});
    for (const char* line : {":2: there is no state b", ":3: something is missing", ":4: there is no \"fly\"",
                             ":5: the state c has no clip"})
        EXPECT_NE(complaints.find(line), std::string::npos) << line << " in\n" << complaints;
}

TEST_F(AnimatorTest, CarriesWhatHangsOnAHand) {
    auto bones = std::make_shared<std::vector<Bone>>();
    // The quaternions are written w first, so {1, 0, 0, 0} is no turn. The hand is 0.5 beside the
    // hips, and with the figure at 10 and its scale of 2 that gives {11, 2, 0} in the world.
    bones->push_back({"hips", -1, {{0, 1, 0}, {1, 0, 0, 0}, glm::vec3(1)}});
    bones->push_back({"hand.R", 0, {{0.5f, 0, 0}, {1, 0, 0, 0}, glm::vec3(1)}});
    ClipData wave, stretch;
    wave.name = "wave", stretch.name = "stretch";
    wave.length = stretch.length = 1;
    // The clips last 1 second and the runs 1.5, so the last pose has to be held to be measured.
    wave.hold = stretch.hold = true;
    wave.turns = {{"hips", {0, 1}, {glm::quat(1, 0, 0, 0), glm::angleAxis(glm::half_pi<float>(), glm::vec3(0, 0, 1))}}};
    stretch.places = {{"hand.R", {0, 1}, {{0.5f, 0, 0}, {1, 0, 0}}}};
    std::filesystem::create_directories(folder / "baked");
    ClipData::Save(std::array{wave, stretch}, folder / "baked/man.clips");

    figure = Object::Create("figure");
    figure->SetPosition({10, 0, 0});
    figure->SetScale(2);
    figure->Add<Skeleton>()->SetBones(bones);
    auto* animator = figure->Add<Animator>();
    animator->controller = "man.clips";
    Object* hand = Object::Create("hand", figure);
    auto* anchor = new Anchor;
    // The bone is named before the anchor joins its object, so it is there whatever the anchor
    // does on joining.
    anchor->bone = "hand.R";
    hand->AddComponent(anchor);
    Object* ball = Object::Create("ball", hand);
    EXPECT_LT(glm::distance(ball->WorldPosition(), {11, 2, 0}), 1e-4f) << "at rest";
    animator->Play("wave");
    Run(1.5f);
    // A quarter turn of the hips puts the hand above them: 2 * (1 + 0.5) = 3. With the hand
    // stretched to 1, as below, it is 2 * (1 + 1) = 4.
    EXPECT_LT(glm::distance(ball->WorldPosition(), {10, 3, 0}), 1e-3f) << "the hips have turned by a quarter";
    EXPECT_LT(glm::distance(ball->WorldScale(), {2, 2, 2}), 1e-3f);
    animator->Rebind();
    EXPECT_LT(glm::distance(ball->WorldPosition(), {11, 2, 0}), 1e-4f);
    animator->Play("wave");
    auto* arm = figure->Add<ClipPlayer>();
    arm->clips = "man.clips";
    arm->Play("stretch");
    Run(1.5f);
    EXPECT_LT(glm::distance(ball->WorldPosition(), {10, 4, 0}), 1e-3f) << "both move their own bones";
}

TEST_F(AnimatorTest, GoesOnSmoothlyIntoTheNextClip) {
    auto bones = std::make_shared<std::vector<Bone>>();
    bones->push_back({"arm", -1, {{0, 1, 0}, {1, 0, 0, 0}, glm::vec3(1)}});
    const auto turned = [](float angle) { return glm::angleAxis(angle, glm::vec3(0, 0, 1)); };
    ClipData hurl, rest;
    hurl.name = "hurl", rest.name = "rest";
    hurl.length = rest.length = 1;
    hurl.hold = rest.hold = true;
    // Ten radians a second, so a frame of 1/64 turns the arm by about 0.16. That is why 0.2 is
    // allowed for the first frame after the switch.
    hurl.turns = {{"arm", {0, 0.1f, 0.2f}, {turned(0), turned(1), turned(2)}}};
    rest.turns = {{"arm", {0}, {turned(0)}}};
    std::filesystem::create_directories(folder / "baked");
    ClipData::Save(std::array{hurl, rest}, folder / "baked/arm.clips");
    const std::string name = Write("blend 0.3\nclips arm\n");

    for (float longest : {1 / 64.f, 0.15f}) {  // a frame that takes so long comes just before the switch
        figure = Object::Create("figure");
        auto* skeleton = figure->Add<Skeleton>();
        skeleton->SetBones(bones);
        auto* animator = figure->Add<Animator>();
        animator->controller = name;
        // The angle has no sign, so a swing past rest to the other side would also count towards
        // the farthest one.
        const auto angle = [&] { return glm::angle(skeleton->Places()[0].turn); };
        animator->Play("hurl");
        Run(longest, longest);
        while (angle() < 1) Loop::Step(1 / 64.f);
        const float was = angle();
        animator->SetTrigger("rest");
        Clock::scale = 0;
        Run(0.1f);
        EXPECT_NEAR(angle(), was, 0.001f) << "nothing moves while the clock stands still";
        Clock::scale = 1;
        Loop::Step(1 / 64.f);
        EXPECT_NEAR(angle(), was, 0.2f) << "no jump";
        float farthest = 0;
        // With the step before, this makes 33 frames or about 0.52 seconds, longer than the blend
        // of 0.3, so the arm must have arrived at rest.
        for (int i = 0; i < 32; i++) {
            Loop::Step(1 / 64.f);
            farthest = std::max(farthest, angle());
        }
        EXPECT_LT(farthest, was + 0.25f) << "no wild swing after a frame of " << longest;
        EXPECT_NEAR(angle(), 0, 0.001f);
        figure->DestroyNow();
    }
}

TEST_F(AnimatorTest, PlaysSingleClips) {
    auto* player = Object::Create("rim")->Add<ClipPlayer>();
    player->object().Add<Listener>();
    player->clips = Write("clip small 0.5\nevent 0 Step 1\nclip big 0.5\nevent 0 Step 2\n");
    player->Play("small");
    Run(0.3f);
    EXPECT_EQ(Heard(), "step1 ");
    // Comes before small has ended at 0.5. big then plays through once, and the silence at the end
    // shows that neither clip starts again by itself.
    player->Play("big");
    Run(0.6f);
    EXPECT_EQ(Heard(), "step2 ");
    Run(0.5f);
    EXPECT_EQ(Heard(), "");
}

TEST_F(AnimatorTest, TheGamesOwnFilesAreSound) {
    // The path is relative, so the test has to run where the assets folder lies. The stem is
    // passed on because controllers are loaded by name without the ending.
    for (auto& file : std::filesystem::directory_iterator("assets/animators"))
        EXPECT_FALSE(Controller::Load(file.path().stem()).states.empty()) << file.path();
    EXPECT_EQ(complaints, "");
}
