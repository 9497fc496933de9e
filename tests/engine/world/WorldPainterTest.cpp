
/*
 * Draws small scenes of plain squares and checks the painter by the colours in the picture, the
 * number of draw calls and the memory it asks for. One model file is written before the first test
 * and found through Resources; the constructor then gives each test its camera. Square adds a
 * coloured square to the world, Draw makes the picture, and Seen reads it at a position in the
 * world. The colours expected are worked out from where the squares overlap and how they mix.
 */
#include "engine/services/Files.h"
#include "engine/world/Layer.h"
#include "engine/world/Particles.h"
#include "tests/engine/world/WorldTest.h"
#include "tests/TemporaryFolder.h"

size_t MemoryTaken();  // how often so far

namespace {

/// A folder of resources with one model: a square one unit wide that faces the viewer, in a slot named "square".
class WorldPainterTest : public PictureTest {
protected:
    static void SetUpTestSuite() {
        // Static, so that the folder is still there after this function returns, when the tests
        // load the model from it.
        static const TemporaryFolder folder;
        std::filesystem::create_directories(folder / "baked/test");
        ModelData model;
        ModelData::Mesh square;
        square.name = "square";
        for (const glm::vec2 at :
             {glm::vec2(-0.5f, -0.5f), glm::vec2(-0.5f, 0.5f), glm::vec2(0.5f, 0.5f), glm::vec2(0.5f, -0.5f)}) {
            ModelData::Vertex vertex{};
            vertex.place = {at, 0};
            vertex.normal = {0, 0, -127, 0};
            vertex.colour = {255, 255, 255, 255};
            square.vertices.push_back(vertex);
        }
        square.indices = {0, 1, 2, 0, 2, 3};
        square.parts = {{"square", 0, 6}};
        model.meshes.push_back(square);
        model.nodes.push_back({.name = "square", .mesh = 0});
        model.Save(folder / "baked/test/square.model");
        Resources::AddFolder(folder);
    }

    /// The camera stands at z -10 and sees 6 units of height.
    WorldPainterTest() {
        Camera::SetScreen(width, height);
        camera = Put<Camera>({0, 0, -10}, [](Camera& it) {
            it.orthographic = true;
            // The size is half the height seen, so the view reaches from y -3 to 3.
            it.size = 3;
        });
    }
    static Model* Square(const glm::vec3& at, const Colour& colour, bool blended = false) {
        auto* model = Put<Model>(at, [](Model& it) { it.file = "test/square"; });
        model->SetSurfaces(
            std::make_shared<Surface>(SurfaceLook{.kind = Surface::Baked, .colour = colour, .blended = blended}));
        return model;
    }
    // Depth 0 serves for squares at other depths too, because an orthographic camera shows them at
    // the same spot.
    Colour Seen(float x, float y) const { return At(glm::vec2(camera->ToScreen({x, y, 0}))); }

    Camera* camera;
};

void ExpectColour(const Colour& seen, const Colour& wanted) {
    // Alpha is not compared. The tolerance allows for colours rounded to bytes.
    for (auto part : {&Colour::r, &Colour::g, &Colour::b}) EXPECT_NEAR(seen.*part, wanted.*part, 0.02f);
}

TEST_F(WorldPainterTest, WhatIsNearerHidesWhatIsFarther) {
    // Each square reaches half a unit to both sides: green covers x from -0.2 to 0.8, red from
    // -0.5 to 0.5 and blue from -0.8 to 0.2. At 0 all three overlap and red is nearest; at 0.65
    // there is only green and at -0.65 only blue.
    Square({0.3f, 0, 2}, {0, 1, 0, 1});
    Square({0, 0, 0}, {1, 0, 0, 1});
    Square({-0.3f, 0, 4}, {0, 0, 1, 1});
    Draw();
    ExpectColour(Seen(0, 0), {1, 0, 0, 1});
    ExpectColour(Seen(0.65f, 0), {0, 1, 0, 1});
    ExpectColour(Seen(-0.65f, 0), {0, 0, 1, 1});
    ExpectColour(Seen(0, 1), {0, 0, 0, 1});
}

TEST_F(WorldPainterTest, WhatTheCanvasCoversIsNotPainted) {
    Square({0, 0, 0}, {1, 0, 0, 1});
    // The covered rectangle is the left half of the screen, so the red square is cut at x 0 and
    // its left part stays black.
    const glm::vec4 left{0, 0, width / 2, height};
    Screen().Begin();
    painter->Draw(width, height, 0, std::span(&left, 1));
    picture = Screen().Picture();
    ExpectColour(Seen(-0.3f, 0), {0, 0, 0, 1});
    ExpectColour(Seen(0.3f, 0), {1, 0, 0, 1});
}

TEST_F(WorldPainterTest, SeeThroughThingsAreDrawnFromFarToNear) {
    Square({0, 0, 0}, {1, 0, 0, 0.5f}, true);  // the nearest is made first
    Square({0, 0, 2}, {0, 0, 1, 1}, true);
    Square({0, 0, 4}, {0, 1, 0, 1});
    Draw();
    // Half red over full blue gives (0.5, 0, 0.5). The blue one is opaque although it is blended,
    // so no green comes through.
    ExpectColour(Seen(0, 0), {0.5f, 0, 0.5f, 1});
}

TEST_F(WorldPainterTest, TheMainCameraCanLoseItsColours) {
    Square({0, 0, 0}, {1, 0, 0, 1});
    // Pure red has a grey of 0.3, and the setting mixes towards it: at 0.5, red is (1 + 0.3) / 2 =
    // 0.65 and the others are 0.3 / 2 = 0.15.
    for (const auto& [grey, seen] :
         {std::pair(0.5f, Colour{0.65f, 0.15f, 0.15f, 1}), {1.f, {0.3f, 0.3f, 0.3f, 1}}, {0.f, {1, 0, 0, 1}}}) {
        camera->grey = grey;
        Draw();
        ExpectColour(Seen(0, 0), seen);
    }
}

TEST_F(WorldPainterTest, CamerasSeeTheirLayersOneOverTheOther) {
    Model* other = Square({0, 0, 0}, {0, 1, 0, 1});
    Square({0, 0, 5}, {1, 0, 0, 1});
    other->object().Add<Layer>()->number = 3;
    // The layer came after the model was already in the world; switching the object off and on
    // lets the model take it up.
    other->object().SetActive(false);
    other->object().SetActive(true);
    // Each bit stands for one layer: 1 is layer 0, with the red square, and 1 << 3 is the layer of
    // the green one.
    camera->layers = 1;
    Draw();
    ExpectColour(Seen(0, 0), {1, 0, 0, 1});

    // This camera stands half a unit to the left, so its green square appears half a unit to the
    // right, from 0 to 1 as the first camera counts. At -0.2 the red of the first camera has to
    // remain, as this one doesn't clear.
    auto* over = Put<Camera>({-0.5f, 0, -10}, [](Camera& it) {
        it.orthographic = true;
        it.size = 3;
        it.layers = 1 << 3;
        it.order = 1;
        it.clears = false;
    });
    Draw();
    ExpectColour(Seen(0.7f, 0), {0, 1, 0, 1});
    ExpectColour(Seen(-0.2f, 0), {1, 0, 0, 1});
    EXPECT_EQ(painter->DrawCalls(), 2);
    over->clears = true;
    Draw();
    EXPECT_EQ(painter->DrawCalls(), 1) << "nobody would see what the first one draws";
}

TEST_F(WorldPainterTest, APanelGetsAPictureOfItsOwn) {
    Square({0, 0, 0}, {1, 0, 0, 1});
    camera->panel = true;
    painter->DrawPanels();
    EXPECT_EQ(camera->Panel().texture, nullptr);  // nobody has said how large it is
    camera->SetPanelSize(40, 40);
    painter->DrawPanels();
    Draw();
    ExpectColour(Seen(0, 0), {0, 0, 0, 1});
    ASSERT_TRUE(camera->Panel().texture);
    EXPECT_EQ(camera->Panel().texture->Width(), 40);
}

TEST_F(WorldPainterTest, ASettledFrameTakesNoMemory) {
    Square({0, 0, 0}, {1, 0, 0, 1});
    Square({0, 1, 0}, {1, 0, 0, 0.5f}, true);
    Put<Floor>({0, -2, 0}, [](Floor& it) { it.picture = "arena/floor-01"; });
    Put<Particles>({0, 0, 0}, [](Particles& it) { it.rate = 100, it.repeats = true, it.life = {0.2f, 0.2f}; });
    // Two seconds let everything grow to its lasting size first: with a rate of 100 and a life of
    // 0.2, about 20 particles fly at a time.
    for (int frame = 0; frame < 120; frame++) Loop::Step(1 / 60.f), Draw();
    Screen().Begin();
    const size_t before = MemoryTaken();
    // The painter is called directly and no picture is taken, so that only the loop and the
    // painting are measured.
    for (int frame = 0; frame < 10; frame++) Loop::Step(1 / 60.f), painter->Draw(width, height);
    EXPECT_EQ(MemoryTaken(), before);
}

TEST_F(WorldPainterTest, APictureStaysAsItIsWithoutItsEmptyEdges) {
    auto* board = Put<Billboard>({0.2f, 0, 0}, [](Billboard& it) { it.height = 4; });
    // The turn makes sure that cut edges are also placed rightly on a board that isn't upright.
    board->object().SetRotation(glm::angleAxis(0.5f, glm::vec3(0, 0, 1)));
    const auto show = [&](const char* name, bool whole) {
        board->picture = name;
        if (whole) board->Picture()->OnCard(true);  // one that repeats keeps its edges
        Draw();
        return picture;
    };
    const char* const names[] = {"effects/drop", "effects/glow"};
    // Both pictures are taken with their edges first, as the measure for the cut ones below.
    const Bitmap whole[] = {show(names[0], true), show(names[1], true)};
    for (size_t one : {0, 1}) {  // each is right at once, also after another one
        const Bitmap seen = show(names[one], false);
        int most = 0;
        for (size_t i = 0; i < seen.pixels.size(); i++)
            most = std::max(most, std::abs(whole[one].pixels[i] - seen.pixels[i]));
        EXPECT_LE(most, 2) << names[one];
        // The drop must really have lost some of its edge, or the comparison would prove nothing.
        // For the glow, a margin of 0 will do.
        EXPECT_GT(board->Picture()->Margin().x, one == 0 ? 0.1f : -1);
    }
}

}  // namespace
