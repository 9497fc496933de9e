#include "game/core/Effects.h"

#include "engine/world/WorldPainter.h"
#include "game/core/Quality.h"
#include "tests/game/core/Played.h"

namespace {

/// A picture alone on the screen, with one behaviour whose fields are set as a file would.
template <class Effect>
Effect* Make(std::initializer_list<std::pair<const char*, Value>> fields) {
    Object* object = Object::Create("picture");
    auto* image = object->Add<Image>();
    auto* effect = object->Add<Effect>();
    if (const Name* place = FindName(*effect, "image")) place->Set(*effect, Ref<Object>(object));
    for (const auto& [name, value] : fields) FindName(*effect, name)->Set(*effect, value);
    image->SetPart(1);
    return effect;
}

}  // namespace

TEST_F(Played, ACountdownCanBeginTheNextOne) {
    auto* clock = Make<ActionRadial>({{"duration", 2.0}});
    std::string ends;
    clock->Begin([clock, &ends, first = std::string("the first of two countdowns")] {
        clock->object().SetActive(true);
        clock->Begin([&ends] { ends += ", the second"; });
        ends += first;
    });
    Wait(1);
    EXPECT_NEAR(clock->Get<Image>()->Part(), 0.5f, 0.02f);
    Wait(1.1);
    EXPECT_EQ(ends, "the first of two countdowns");
    EXPECT_TRUE(clock->object().Active());
    Wait(2);
    EXPECT_EQ(ends, "the first of two countdowns, the second");
    EXPECT_FALSE(clock->object().Active());

    clock->object().SetActive(true);
    clock->Begin([&ends] { ends = "stopped in vain"; });
    clock->Stop();
    Wait(3);
    EXPECT_NE(ends, "stopped in vain");
}

TEST_F(Played, FadersComeAndGoInTheirOwnTime) {
    const struct {
        double rise, fall;
        std::array<float, 4> alphas;  // after 0.2, 0.5, 0.8 and 1.1 seconds of a round of one
    } cases[] = {{0.4, 0.4, {0.5f, 1, 0.5f, 0}}, {0.4, 0, {0.5f, 1, 1, 0}}, {0, 1, {0.8f, 0.5f, 0.2f, 0}}};
    for (const auto& one : cases) {
        auto* fader = Make<FadeInOut>({{"rise", one.rise}, {"fall", one.fall}, {"repeat", false}});
        double wait = 0.2;
        for (float alpha : one.alphas) {
            Wait(std::exchange(wait, 0.3));
            EXPECT_NEAR(fader->Get<Element>()->Alpha(), alpha, 0.05f) << one.rise << " " << one.fall;
        }
        fader->object().DestroyNow();
    }
}

TEST_F(Played, SlowDevicesDrawTheWorldSmaller) {
    const struct {
        float rate, resolution;
        bool goesOn;
    } cases[] = {{45, 1, true}, {61, 1, false}, {20, 0.5f, false}, {61, 0.5f, false}};
    for (const auto& one : cases) {
        auto* watch = Make<DynamicResolution>({});
        for (int frame = 0; frame < 302; frame++) Loop::Step(1 / one.rate);
        EXPECT_EQ(WorldPainter::resolution, one.resolution) << one.rate;
        EXPECT_EQ(watch->Enabled(), one.goesOn) << one.rate;
        watch->object().DestroyNow();
    }
    WorldPainter::resolution = 1;
    complaints.clear();  // it tells each rate
}
