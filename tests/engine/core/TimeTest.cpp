/*
 * Drives moves, sequences, timers and routines by stepping the loop by hand in steps of known
 * length, so that the values after a step can be worked out beforehand. The fixture gives each
 * test a new object and a string to which callbacks add words, which tell what ran and in which
 * order. Tweens, clock scale, hold and world are static and outlast a test, so the fixture clears
 * them afterwards.
 */
#include <gtest/gtest.h>

#include "engine/core/Log.h"
#include "engine/core/Loop.h"
#include "engine/core/Routine.h"
#include "engine/core/Tween.h"

namespace {

class TimeTest : public testing::Test {
protected:
    void SetUp() override { object = Object::Create("card"); }
    void TearDown() override {
        // Goes before DestroyAll, so that no tween is left to act on objects while they are
        // destroyed.
        Tween::KillAll();
        Clock::scale = 1;
        Loop::Hold(false);
        World::DestroyAll();
    }
    void Steps(int count, float seconds = 0.1f) {
        for (int i = 0; i < count; i++) Loop::Step(seconds);
    }
    Object* object;
    std::string story;
};

// The count tells how far the routine came: 0 if it never began, 1 from its start to its first
// wait, then one more after each 0.2 seconds.
struct Blinker : Component {
    Routine Blink() {
        count = 1;
        for (;; count++) co_await Seconds(0.2f);
    }
    int count = 0;
};

// The string is held by reference across the wait and has to outlive the routine. The Ref is asked
// after the wait, and turns false if the object was destroyed meanwhile.
FreeRoutine Reveal(std::string& story, Ref<Object> object) {
    story += "begin ";
    co_await RealSeconds(0.25f);
    story += object ? "there " : "gone ";
    throw std::runtime_error("ends only itself");
}

}  // namespace

TEST_F(TimeTest, SequenceRunsItsStepsInOrderAndPassesOnLeftOverTime) {
    Sequence()
        .Call([&] { story += "first "; })
        .Then(MoveTo(object, {10, 0, 0}, 1).With(Ease::Linear))
        .Call([&] { story += object->Position().x == 10 ? "arrived " : "not there "; })
        .Wait(0.5f)
        .Call([&] { story += "end "; });
    EXPECT_EQ(story, "") << "nothing runs inside the call";
    Steps(1);
    EXPECT_EQ(story, "first ");
    // The call takes no time, so the same step also moves the object: 0.1 of a second is a tenth
    // of the way to 10.
    EXPECT_FLOAT_EQ(object->Position().x, 1);
    // Together with the first step this makes 1.9 seconds, past the 1.5 that the move and the wait
    // take.
    for (int i = 0; i < 6; i++) Loop::Step(0.3f);
    EXPECT_EQ(story, "first arrived end ");
    EXPECT_EQ(Tween::Count(), 0);
}

TEST_F(TimeTest, StartValuesAreReadAtTheFirstTickAndAdditiveMotionsAddUp) {
    Play(MoveBy(object, {10, 0, 0}, 1).With(Ease::Linear));
    Play(MoveBy(object, {0, 4, 0}, 0.5f));
    // Set after Play but before the first tick, so the moves start from here and end at x = 1 + 10
    // and y = 1 + 4.
    object->SetPosition({1, 1, 1});
    Steps(5);
    // A change from outside in the middle of both moves has to survive them, as they add to the
    // position instead of overwriting it: z ends at 2.
    object->SetPosition(object->Position() + glm::vec3(0, 0, 1));
    Steps(6);
    EXPECT_NEAR(object->Position().x, 11, 1e-4);
    EXPECT_NEAR(object->Position().y, 5, 1e-4);
    EXPECT_NEAR(object->Position().z, 2, 1e-4);
}

TEST_F(TimeTest, KillingDropsTheRestCompletingRunsIt) {
    auto make = [&] {
        return Sequence().Then(MoveTo(object, {5, 0, 0}, 1)).Call([&] { story += "done "; }).Owner(object);
    };
    Tween killed = make();
    Steps(2);
    killed.Kill();
    Steps(12);
    EXPECT_EQ(story, "");
    make();
    Steps(1);
    // With true the sequence is completed, not dropped: the object jumps to its end and the call
    // still runs. Owner(object) ties the whole sequence to the object.
    Tween::KillOf(object, true);
    EXPECT_EQ(story, "done ");
    EXPECT_EQ(object->Position().x, 5);
    killed.Complete();  // long gone: harmless, also when its place has been taken again
    // Kills everything from inside a running callback. The callback itself finishes and adds its
    // word, while the second timer, due in the same step, is dropped.
    After(0, [&] {
        Tween::KillAll();
        story += "last ";
    });
    After(0, [&] { story += "never "; });
    Steps(2);
    EXPECT_EQ(story, "done last ");
}

TEST_F(TimeTest, GameTimeAndRealTime) {
    Clock::scale = 2;
    After(1, [&] { story += "game "; });
    AfterReal(1, [&] { story += "real "; });
    // 0.6 real seconds are 1.2 of game time at double speed, so just the game timer is due. The
    // five steps at scale 0 bring real time to 1.1.
    Steps(6);
    EXPECT_EQ(story, "game ");
    Clock::scale = 0;
    Steps(5);
    EXPECT_EQ(story, "game real ");
}

TEST_F(TimeTest, WhatCoversAHeldGameMovesAndTheGameGoesOnWhereItStood) {
    Object* page = Object::Create("page");
    page->SetActive(false);
    Blinker* light = page->Add<Blinker>();
    Play(MoveTo(object, {10, 0, 0}, 1).With(Ease::Linear));
    Steps(3);
    const double stood = Clock::now;
    After(0.05f, [&] {  // in the middle of a frame
        Loop::Hold(true);
        page->SetActive(true);
        light->Blink();
        Play(MoveTo(page, {10, 0, 0}, 1).With(Ease::Linear));
    });
    // The hold comes during the first of these steps. The object still gets that step, from 3 to
    // 4, and then stands. The page and its light get the five after it: half the way to 10, and
    // counts 1, 2, 3.
    Steps(6);
    EXPECT_NEAR(object->Position().x, 4, 1e-4);
    EXPECT_NEAR(Clock::now, stood, 1e-6);
    EXPECT_NEAR(page->Position().x, 5, 1e-4);
    EXPECT_EQ(light->count, 3);
    Loop::Hold(false);
    Steps(6);
    EXPECT_EQ(object->Position().x, 10);
    EXPECT_EQ(page->Position().x, 10);
}

TEST_F(TimeTest, SequencesOutliveTheirObjects) {
    Sequence().Then(MoveTo(object, {1, 0, 0}, 0.3f)).Call([&] { story += "after "; });
    // Neither hiding nor destroying the object stops this sequence, so a call at its end can be
    // relied on. Endless ones differ, see EndlessOnesEndWithWhatTheyMove.
    object->SetActive(false);
    Steps(1);
    EXPECT_GT(object->Position().x, 0) << "hidden objects move on";
    object->DestroyNow();
    Steps(4);
    EXPECT_EQ(story, "after ");
}

TEST_F(TimeTest, LoopsGoRoundAndBack) {
    Sequence().Then(MoveTo(object, {1, 0, 0}, 0.4f).With(Ease::Linear)).Loops(-1, true);
    std::vector<int> seen;
    for (int i = 0; i < 8; i++) {
        Steps(1);
        seen.push_back(int(std::lround(object->Position().x * 100)));
    }
    EXPECT_EQ(seen, (std::vector<int>{25, 50, 75, 0 + 100, 75, 50, 25, 0}));
    int64_t last = 0, shown = 0;
    // Five ticks fall into the half second, but the callback is left out where the whole number is
    // the same as before.
    Play(Count(object, 3, 7, 0.5f, [&](int64_t n) { last = n, shown++; }));
    Steps(6);
    EXPECT_EQ(last, 7);
    EXPECT_EQ(shown, 3) << "4, 6 and 7, each once";
}

TEST_F(TimeTest, JumpsAndPunchesEndWhereTheyShould) {
    Play(JumpTo(object, {4, 1, 0}, 2, 1, 1));
    float highest = 0;
    for (int i = 0; i < 11; i++) Steps(1), highest = std::max(highest, object->Position().y);
    EXPECT_NEAR(highest, 2.8f, 0.1f);
    EXPECT_EQ(object->Position(), glm::vec3(4, 1, 0));
    Play(PunchScale(object, glm::vec3(0.3f), 0.25f));
    // A short step looks at the punch while it swings; the three after it pass its end at 0.25
    // seconds.
    Steps(1, 0.01f);
    EXPECT_GT(object->Scale().x, 1.05f);
    Steps(3);
    EXPECT_NEAR(object->Scale().x, 1, 1e-5);
}

TEST_F(TimeTest, SpringsComeToRestAtTheirEndAfterAnyWait) {
    // The waits from 0 to 0.95 seconds let the move begin at different points within a step, so
    // its increments are cut differently each time and still have to add up to 1000.
    for (int part = 0; part < 20; part++) {
        object->SetPosition({0, 0, 0});
        Sequence().Wait(0.05f * float(part)).Then(MoveBy(object, {1000, 0, 0}, 0.5f).With(Ease::Soft));
        while (Tween::Count() > 0) Steps(1);
        EXPECT_NEAR(object->Position().x, 1000, 0.01f) << part;
    }
}

TEST_F(TimeTest, BoundRoutinesEndWithTheirObjectFreeOnesGoOn) {
    auto* blinker = object->Add<Blinker>();
    Routine blinking = blinker->Blink();
    EXPECT_EQ(blinker->count, 1) << "up to the first wait inside the call";
    Steps(5);
    EXPECT_EQ(blinker->count, 3);
    object->SetActive(false);
    EXPECT_FALSE(blinking.Running());
    object->SetActive(true);
    Steps(5);
    EXPECT_EQ(blinker->count, 3) << "showing again doesn't resume it";

    Log::Listen([](std::string_view) {});
    // Runs up to its wait within this call. The object is destroyed before the 0.25 seconds are
    // over, and the exception thrown after them must not come out of Loop::Step.
    Reveal(story, object);
    EXPECT_EQ(story, "begin ");
    object->DestroyNow();
    Steps(4);
    EXPECT_EQ(story, "begin gone ");
    Log::Listen({});
}

TEST_F(TimeTest, CompletedInTheMiddle) {
    Sequence there;  // and back, twice
    there.Then(MoveBy(object, {4, 0, 0}, 1)).Call([&] { story += "there "; }).Loops(4, true);
    Steps(1);
    // Plays the rest of the four passes at once: there, back, there, back. The call runs on the
    // two forward passes, and the moves cancel out to 0.
    there.Complete();
    EXPECT_EQ(story, "there there ");
    EXPECT_NEAR(object->Position().x, 0, 1e-5);
    EXPECT_FALSE(there.Running());
}

TEST_F(TimeTest, EndlessOnesEndWithWhatTheyMove) {
    Sequence().Then(ScaleTo(object, glm::vec3(2), 0.2f)).Call([&] { story += "beat "; }).Loops(-1);
    Sequence().Wait(0.2f).Call([] {}).Loops(-1);  // moves nothing, and so goes on
    Steps(5);
    EXPECT_EQ(Tween::Count(), 2);
    object->DestroyNow();
    Steps(5);
    EXPECT_EQ(Tween::Count(), 1);
}

TEST_F(TimeTest, GameTimeStandsStillInTheBackground) {
    After(0.2f, [&] { story += "game "; });
    AfterReal(0.2f, [&] { story += "real "; });
    // Has to be undone within the test, as TearDown doesn't touch it.
    Loop::Pause(true);
    Steps(5);
    EXPECT_EQ(story, "real ");
    Loop::Pause(false);
    Steps(3);
    EXPECT_EQ(story, "real game ");
}

TEST_F(TimeTest, RoutinesBeginOnlyWhereTheirObjectIsActive) {
    object->SetActive(false);
    auto* blinker = object->Add<Blinker>();
    // On a hidden object not even the part before the first wait runs, so the count stays 0.
    Routine blinking = blinker->Blink();
    EXPECT_FALSE(blinking.Running());
    object->SetActive(true);
    Steps(3);
    EXPECT_EQ(blinker->count, 0) << "it doesn't wait for being shown";
}
