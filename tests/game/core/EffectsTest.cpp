/*
 * Runs visual behaviours for a while and compares part, alpha, resolution, grey and colour at
 * chosen moments. Make builds a picture with one behaviour and sets its fields by name; the camera
 * filter and the flash get objects of their own. WorldPainter::resolution is shared by the cases
 * of its test and has to be put back at the end.
 */
#include "game/core/Effects.h"

#include "engine/world/Camera.h"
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
    // An effect may lack the field "image"; the names given in fields have to exist.
    if (const Name* place = FindName(*effect, "image")) place->Set(*effect, Ref<Object>(object));
    for (const auto& [name, value] : fields) FindName(*effect, name)->Set(*effect, value);
    image->SetPart(1);
    return effect;
}

}  // namespace

TEST_F(Played, ACountdownCanBeginTheNextOne) {
    auto* clock = Make<ActionRadial>({{"duration", 2.0}});
    std::string ends;
    // Begin is called here from inside the very function that it replaces. first is read after
    // that, so the running function has to be kept alive until it returns.
    clock->Begin([clock, &ends, first = std::string("the first of two countdowns")] {
        // The end of a countdown switches the object off, so the next one has to switch it on.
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
    // With a rise and fall of 0.4 the alpha is 0.2 / 0.4 = 0.5 at first, full in the middle, and
    // (1 - 0.8) / 0.4 = 0.5 again near the end. With a fall of 0 it stays full until the round is
    // over.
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
    // The order matters: the case with 20 frames a second leaves the resolution at 0.5, and the
    // last one shows that a fast device doesn't raise it again.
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

TEST_F(Played, AGreyFilterGoesWithItsObject) {
    Object* eye = Object::Create("eye");
    const auto* camera = eye->Add<Camera>();
    auto* filter = eye->Add<GrayScale>();
    // Amounts outside 0 to 1 are cut off: 7 gives 1 and -1 gives 0.
    for (const auto& [amount, grey] : {std::pair(0.4, 0.4f), std::pair(7.0, 1.f), std::pair(-1.0, 0.f)}) {
        FindName(*filter, "ScaleAmount")->Set(*filter, amount);
        Wait(0.1);
        EXPECT_EQ(camera->grey, grey);
    }
    FindName(*filter, "ScaleAmount")->Set(*filter, 1.0);
    Wait(0.1);
    // No frame passes before the check, so switching off has to clear the grey at once.
    filter->SetEnabled(false);
    EXPECT_EQ(camera->grey, 0);
}

TEST_F(Played, AFlashEndsInTheUsualColoursEvenWhenAnotherCutsIn) {
    auto* hoop = Object::Create("hoop")->Add<Model>();
    hoop->Show("arena/hoop", "");
    ASSERT_GT(hoop->SlotCount(), 1);
    std::vector<std::shared_ptr<Surface>> usual;
    for (int slot = 0; slot < hoop->SlotCount(); slot++) usual.push_back(hoop->GetSurface(slot));
    // Copies of the colours, because usual points to the shared surfaces and would change along
    // with them.
    const std::vector<Colour> before = {usual[0]->colour, usual[1]->colour};
    const Colour gold{1, 0.8f, 0.2f, 1};

    Shine(*hoop, {0, 0, 0, 1}, usual, 1);
    Wait(0.3);
    // The usual surfaces are handed over again, since the model wears flashing ones by now. Half a
    // second later gold is at its height, and after 1.1 seconds the old colours have to be back.
    Shine(*hoop, gold, usual, 1);
    Wait(0.5);
    for (int slot : {0, 1}) {
        EXPECT_NEAR(hoop->GetSurface(slot)->colour.b, gold.b, 0.05f);
        EXPECT_EQ(usual[slot]->colour, before[slot]) << "others wear it too";
    }
    Wait(0.6);
    for (int slot : {0, 1}) EXPECT_EQ(hoop->GetSurface(slot)->colour, before[slot]);
}
