
/*
 * Checks shaders, render targets, bitmaps, pictures found by name and textures that leave memory
 * and come back. Most tests draw to the shared screen of DrawingTest and compare pixels read back
 * from it. Those about memory call PassingTexture::BeginPainting in a loop, which lets many frames
 * pass without drawing anything.
 */
#include <thread>

#include "engine/core/Log.h"
#include "tests/engine/graphics/DrawingTest.h"
#include "tests/TemporaryFolder.h"

namespace {
// Gives the message of what the call throws, or "none", so that a test can compare the text
// itself. What isn't a std::exception passes through.
template <class Call>
std::string ErrorOf(Call&& call) {
    try {
        call();
    } catch (const std::exception& error) {
        return error.what();
    }
    return "none";
}
}  // namespace

TEST_F(DrawingTest, ShaderErrorsNameFileAndLine) {
    const std::string good = "#ifdef VERTEX\nvoid main() { gl_Position = vec4(0.0); }\n#else\nout vec4 o;\n";
    const std::string wrong = ErrorOf([&] { Shader(good + "void main() {\no = speed; }\n#endif\n", "court.glsl"); });
    EXPECT_EQ(wrong.find("court.glsl:6: "), 0u) << wrong;
    EXPECT_NE(wrong.find("speed"), std::string::npos) << wrong;
    EXPECT_EQ(ErrorOf([&] { Shader(good + "void main() { o = vec4(1.0); }\n#endif\n", "court.glsl"); }), "none");
}

TEST_F(DrawingTest, WhatWasDrawnForLaterStandsUpright) {
    for (int samples : {1, 4}) {
        RenderTarget target(size, size, samples);
        target.Begin();
        painter.Begin(size, size);
        // Fills the upper half of the target. Drawn at half size into the lower left quarter of
        // the screen, it must show red from y = 50 to 100 and let the blue through below; upside
        // down, the two would change places.
        painter.DrawFill(Rgb(0xff0000), {0, 100, 100, 100});
        painter.End();
        target.End();
        Check(Draw([&] {
                  painter.DrawFill(Rgb(0x0000ff), {0, 0, 200, 200});
                  painter.DrawPicture(Picture::Of(target), {0, 0, 100, 100});
              }),
              {{10, 90, 0xff0000}, {10, 10, 0x0000ff}, {90, 90, 0x0000ff}});
    }
}

TEST(Bitmap, KeepsPicturesAndRefusesOthers) {
    const TemporaryFolder folder;
    // The second pixel is half transparent, and its colours have to come back as they were, not
    // multiplied by its alpha.
    const Bitmap bitmap{2, 1, {1, 2, 3, 255, 40, 50, 60, 128}};
    bitmap.SavePng(folder / "two.png");
    const Bitmap read = Bitmap::Load(folder / "two.png");
    EXPECT_EQ(read.width, 2);
    EXPECT_EQ(read.pixels, bitmap.pixels);
    // The stream is a temporary and closes at the end of this line, so the file is written before
    // Load reads it. It holds the first four letters of a WebP file and nothing more.
    std::ofstream(folder / "torn.webp") << "RIFF";
    EXPECT_EQ(ErrorOf([&] { Bitmap::Load(folder / "torn.webp"); }),
              (folder / "torn.webp").string() + ": is no picture, or a damaged one");
}

TEST_F(DrawingTest, PicturesAreFoundByName) {
    Pictures pictures(BAKED_PICTURES);
    std::vector<std::string> log;
    Log::Listen([&](std::string_view line) { log.emplace_back(line); });
    for (const char* name : {"gem", "emblems/emblem-01", "cross", "rays-gold", "hall"}) {
        const Picture* picture = pictures.Find(name);
        ASSERT_TRUE(picture) << name;
        // Asking again gives the same Picture, not a second one.
        EXPECT_EQ(picture, pictures.Find(name));
        EXPECT_TRUE(picture->texture && picture->width > 0 && picture->height > 0) << name;
    }
    EXPECT_FALSE(pictures.Find("gem of the sea"));
    EXPECT_FALSE(pictures.Load("nowhere.webp"));
    EXPECT_FALSE(Pictures("nowhere").Find("gem"));
    Log::Listen({});
    // The three lookups that fail log four lines between them. As the first line is about the
    // first of these, the five names found before logged nothing.
    ASSERT_EQ(log.size(), 4u);
    EXPECT_EQ(log[0], "error: no picture \"gem of the sea\"");
}

// Icons are small in the atlas; where they are drawn large, they come from a file of their own and stay crisp.
TEST_F(DrawingTest, LargeIconsAreAsCrispAsSmallOnes) {
    Pictures pictures(BAKED_PICTURES);
    Painter painter(&pictures);
    Screen().Begin();
    painter.Begin(size, size);
    painter.DrawPicture(*pictures.Find("gem"), {0, 0, 200, 200});
    painter.End();
    const Bitmap picture = Screen().Picture();
    int steepest = 0;  // the gem's left edge, half way up
    // Finds the largest step between neighbouring pixels in one row. A small icon drawn large
    // would spread its edge: over four pixels, even 255 makes steps of no more than 64, too few
    // for the 90 asked for.
    for (int x = 1; x < 100; x++)
        steepest = std::max(steepest, Difference(At(picture, x, 100), At(picture, x - 1, 100)));
    EXPECT_GT(steepest, 90);
}

// An evening shows hundreds of them, which together would need more memory than a phone gives a game.
TEST_F(DrawingTest, PicturesLeaveForOthersAndComeBack) {
    Pictures pictures(BAKED_PICTURES);
    Painter painter(&pictures);
    const auto draw = [&](const char* name) {
        Screen().Begin();
        painter.Begin(size, size);
        const Picture* picture = pictures.Find(name);
        painter.DrawPicture(*picture, {0, 0, 200, 200});
        painter.End();
        // The Texture object stays valid when its picture leaves memory; just its Id turns to 0.
        // That is why the pointer can be asked again after the others were drawn.
        return picture->texture;
    };
    const Texture* rays = draw("rays-gold");
    const Bitmap first = Screen().Picture();
    for (const char* other : {"tier-up", "tier-down", "town-view", "court-above"}) draw(other);
    EXPECT_EQ(rays->Id(), 0u);
    draw("rays-gold");
    EXPECT_EQ(Screen().Picture().pixels, first.pixels);
}

// A world that needs more than its share is seen whole, and makes room when it has been left.
TEST_F(DrawingTest, LargeWorldsStayWhileTheyAreSeen) {
    constexpr int side = 1024;
    // Each one has 1024 x 1024 pixels of 4 bytes, 4 MB, so the ten of them need 40.
    const std::vector<Bitmap> bitmap{{side, side, std::vector<uint8_t>(side * side * 4)}};
    std::array<PassingTexture, 10> world;
    for (PassingTexture& part : world) part.Come(bitmap);
    const auto there = [&] { return std::ranges::count_if(world, [](auto& part) { return part.Get().Id() != 0; }); };
    for (int frame = 0; frame < 1000; frame++) {
        PassingTexture::BeginPainting();
        // Stay marks a texture as needed in the frame that BeginPainting has begun. As long as
        // each frame does this, none may be dropped, however much they need together.
        for (PassingTexture& part : world) EXPECT_TRUE(part.Stay());
    }
    EXPECT_EQ(there(), 10);
    // The same number of frames without Stay: now more than half of them must go.
    for (int frame = 0; frame < 1000; frame++) PassingTexture::BeginPainting();
    EXPECT_LT(there(), 5);
}

// What was read for a page that never showed it takes no memory for the rest of the evening.
TEST_F(DrawingTest, WhatNobodyPaintsIsForgotten) {
    // Serves as a witness. The function given to Fetch holds a copy, so the count stays above 1
    // until that function has been let go.
    const auto pixels = std::make_shared<int>();
    PassingTexture unseen;
    unseen.Fetch([pixels] { return std::vector<Bitmap>(1); });
    // A hundred frames are too few to give up on it; the thousand after them are enough.
    for (int frame = 0; frame < 100; frame++) PassingTexture::BeginPainting();
    EXPECT_GT(pixels.use_count(), 1);
    for (int frame = 0; frame < 1000; frame++) PassingTexture::BeginPainting();
    for (int tries = 0; pixels.use_count() > 1 && tries < 5000; tries++)  // a thread may be in the middle of it
        std::this_thread::sleep_for(std::chrono::milliseconds(1));
    EXPECT_EQ(pixels.use_count(), 1);
}

// Files are read beside the loop, but nobody sees a picture come late.
TEST_F(DrawingTest, PicturesAreThereInTheFrameThatAsksForThem) {
    const TemporaryFolder folder;
    const int side = 1001;  // with and without smaller copies of it
    for (const int height : {10, side}) {
        Bitmap green{side, height, std::vector<uint8_t>(size_t(side) * height * 4, 255)};
        // Clears red and blue in pixels that were 255 throughout, which leaves opaque green.
        for (size_t i = 0; i < green.pixels.size(); i += 4) green.pixels[i] = green.pixels[i + 2] = 0;
        green.SavePng(folder / "green.png");
        // New in each round, as the file has the same name but another content.
        Pictures pictures(BAKED_PICTURES);
        Painter painter(&pictures);
        Screen().Begin();
        painter.Begin(size, size);
        const Picture* picture = pictures.Load((folder / "green.png").string());
        ASSERT_TRUE(picture);
        EXPECT_EQ(picture->height, height);
        // Drawn in the frame that loads it, without any wait between. Stretched, because at its
        // own proportions the picture of height 10 would be just 2 pixels high here and miss both
        // probes.
        painter.DrawPicture(*picture, {0, 0, 200, 200}, {.fit = PictureLook::Stretch});
        painter.End();
        Check(Screen().Picture(), {{10, 10, 0x00ff00}, {190, 190, 0x00ff00}});
    }
}
