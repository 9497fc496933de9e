/*
 * Checks particles by stepping the main loop and looking at the sprites they would draw. Pass lets
 * time go by in steps of 0.05 seconds, and Flying counts the particles by their corners, four to a
 * sprite. Several tests give the sprites no size, so that a corner lies exactly where its particle
 * is.
 */
#include "engine/world/Particles.h"

#include "tests/engine/world/WorldTest.h"

namespace {

class ParticlesTest : public WorldTest {
protected:
    // The clock's scale is shared and would outlast a test that stops time.
    ~ParticlesTest() override { Clock::scale = 1; }

    static size_t Flying(const Particles& particles) {
        SpriteList list;
        particles.AddTo(list);
        return list.corners.size() / 4;
    }
    static void Pass(float seconds) {
        // The small allowance keeps rounding in the sum from adding a step: 0.5 seconds are ten
        // steps, not eleven.
        for (float time = 0; time < seconds - 1e-4f; time += 0.05f) Loop::Step(0.05f);
    }
};

TEST_F(ParticlesTest, ABurstFliesFallsAndEnds) {
    auto* confetti = Put<Particles>({0, 10, 0}, [](Particles& it) {
        it.burst = 30, it.life = {1, 1}, it.gravity = 10, it.speed = {0, 0};
    });
    Pass(0.5f);
    EXPECT_EQ(Flying(*confetti), 30u);
    SpriteList list;
    confetti->AddTo(list);
    // With no speed at the start, half a second of gravity 10 is a fall of 10 * 0.5 * 0.5 / 2 =
    // 1.25. The tolerance leaves room for the sprite's size and the coarse steps.
    EXPECT_NEAR(list.corners[0].at.y, 10 - 1.25f, 0.3f);
    Pass(0.6f);
    EXPECT_EQ(Flying(*confetti), 0u);
    EXPECT_FALSE(confetti->IsPlaying());

    // Switching the object off and on starts the burst anew, which then comes out at the new
    // position.
    confetti->object().SetActive(false);
    confetti->object().SetActive(true);
    confetti->object().SetPosition({3, 0, 0});
    Pass(0.05f);
    ASSERT_EQ(Flying(*confetti), 30u);
    // Without this, the first corner could still be one of the old burst.
    list.corners.clear();
    confetti->AddTo(list);
    EXPECT_NEAR(list.corners[0].at.x, 3, 0.1f);
}

TEST_F(ParticlesTest, FlamesGoAlongWithWhoRuns) {
    auto* flames = Put<Particles>({0, 0, 0}, [](Particles& it) {
        it.burst = 1, it.life = {2, 2}, it.speed = {0, 0}, it.size = {0, 0}, it.carried = 0.5f;
    });
    Pass(0.05f);
    flames->object().SetPosition({4, 0, 0});
    Pass(0.05f);
    SpriteList list;
    flames->AddTo(list);
    // Half of the move is handed on to the particle: 4 * 0.5 = 2.
    EXPECT_NEAR(list.corners[0].at.x, 2, 0.001f);
}

TEST_F(ParticlesTest, WhatMovesFastDrawsALineUnlessItIsPutElsewhere) {
    auto* trail = Put<Particles>({0, 0, 0}, [](Particles& it) {
        it.rate = 80, it.repeats = true, it.life = {2, 2}, it.speed = {0, 0}, it.size = {0, 0};
    });
    const auto move = [&](float to) {
        trail->object().SetPosition({to, 0, 0});
        Pass(0.05f);
        SpriteList list;
        trail->AddTo(list);
        return list.corners;
    };
    const size_t before = move(0).size();
    const auto line = move(2);
    // Nothing dies within these few steps, as life is 2 seconds, so the corners from index before
    // onwards belong to the new particles. A rate of 80 makes about 4 in a step, spread from the
    // old position to the new one.
    ASSERT_GT(line.size(), before);
    EXPECT_LT(line[before].at.x, 1);
    EXPECT_NEAR(line.back().at.x, 2, 0.01f);
    // A jump of 88 units in one step counts as being put elsewhere: the first new particle is
    // already at 90, not on a line towards it.
    EXPECT_NEAR(move(90)[line.size()].at.x, 90, 0.01f);
}

TEST_F(ParticlesTest, ARateHoldsAtAnyPace) {
    const auto sparks = [](bool real) {
        return Put<Particles>({0, 0, 0}, [=](Particles& it) {
            it.rate = 20, it.repeats = true, it.life = {0.5f, 0.5f}, it.real = real;
        });
    };
    Particles *scaled = sparks(false), *real = sparks(true);
    Pass(2);
    // 20 a second that live half a second make 10 at a time.
    EXPECT_NEAR(double(Flying(*scaled)), 10, 1.01);
    Clock::scale = 0;
    const size_t before = Flying(*scaled);
    Pass(1);
    EXPECT_EQ(Flying(*scaled), before);
    // Stop ends only the making of new particles. Those in the air live out their half second in
    // real time, although the clock stands still.
    real->Stop();
    Pass(1);
    EXPECT_EQ(Flying(*real), 0u);
}

}  // namespace
