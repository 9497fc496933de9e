/*
 * Opens the real screens, properties and models in small App instances and checks that they load
 * without complaint and draw something sensible. The first two tests collect every log line that
 * begins with "error" while they go through the XML files below the assets folder, and expect to
 * have none at the end. The other two read the pixels of the drawn picture. An App is confined to
 * a block or a function, so its end is part of what is tested or cleaned up.
 */
#include <gtest/gtest.h>

#include "engine/app/App.h"
#include "engine/core/Log.h"
#include "engine/core/Loop.h"
#include "engine/core/Scenes.h"
#include "engine/services/Files.h"
#include "engine/world/Camera.h"
#include "engine/world/Model.h"
#include "game/onboarding/Tables.h"
#include "game/people/PlayerFigure.h"
#include "tests/TemporaryFolder.h"

namespace {

std::vector<std::string> Names(const std::string& folder) {
    std::vector<std::string> names;
    // The iterator would throw on a folder that does not exist. The path is relative, so the tests
    // depend on the directory they are started in.
    if (!std::filesystem::exists("assets/" + folder)) return names;
    for (auto& file : std::filesystem::recursive_directory_iterator("assets/" + folder))
        if (file.path().extension() == ".xml")
            names.push_back(file.path().lexically_relative("assets/" + folder).replace_extension());
    // Directory iteration promises no order; sorting makes each run open the files in the same
    // one.
    std::sort(names.begin(), names.end());
    return names;
}

}  // namespace

/// Screens, scenes and property files name fields, operations, components and pictures: each of them must be there.
TEST(FilesTest, EverythingThatFilesNameIsThere) {
    std::string complaints;
    Log::Listen([&](std::string_view line) {
        if (line.starts_with("error")) complaints += std::string(line) + "\n";
    });
    Resources::AddFolder(BUILT_ASSETS);
    {
        App app({"files", 270, 480, false, "EN", BUILT_ASSETS});
        Object* asleep = Object::Create("asleep");  // nothing that is built below it begins to work
        asleep->SetActive(false);
        for (const std::string& name : Names("screens")) {
            if (name == "kit" || name == "samples") continue;
            Object* screen = Screens::Open(name, asleep);
            ASSERT_TRUE(screen) << complaints;
            screen->DestroyNow();
        }
        for (const std::string& name : Names("properties")) EXPECT_TRUE(FindProperties(name)) << name;
    }
    // The App has ended with the block above, so errors logged while it was being taken down are
    // still collected.
    Log::Listen({});
    EXPECT_EQ(complaints, "");
}

/// As ./play --scene NAME shows it, without a lobby around it.
TEST(FilesTest, EachScreenOpensWithSampleData) {
    std::string complaints;
    Log::Listen([&](std::string_view line) {
        if (line.starts_with("error")) complaints += std::string(line) + "\n";
    });
    Resources::AddFolder(BUILT_ASSETS);
    // Declared before the App, so that the folder outlives it and whatever it may still write at
    // its end.
    const TemporaryFolder folder;
    PlayerFiles::SetFolder(folder);
    {
        App app({"previews", 270, 480, false, "EN", BUILT_ASSETS});
        app.draws = false;
        LoadTables();
        Screens::Shared().words = TextForScreen;
        for (const std::string& name : Names("screens")) {
            if (name == "kit" || name == "samples") continue;
            SCOPED_TRACE(name);
            Object* screen = Screens::OpenPreview(name);
            ASSERT_TRUE(screen) << complaints;
            // Here the screens are not below a sleeping object, so one step lets their components
            // do the work of a first frame, and errors from that are caught too.
            app.Step(1 / 60.f);
            screen->DestroyNow();
        }
    }
    Log::Listen({});
    EXPECT_EQ(complaints, "");
}

/// A window takes its pictures along, and the next one must not look for them.
TEST(FilesTest, TheNextWindowShowsTheSame) {
    Resources::AddFolder(BUILT_ASSETS);
    const auto look = [] {
        App app({"ball", 90, 160, false, "EN", BUILT_ASSETS});
        Object::Create("eye")->Add<Camera>()->background = {0.2f, 0.4f, 0.6f};
        Object* ball = Object::Create("ball");
        ball->SetPosition({0, 0, 1});
        ball->Add<Model>()->Show("arena/ball", "");
        // Steps of zero length draw without letting time pass, so both runs show the same moment
        // and can be compared byte for byte.
        for (int frames = 0; frames < 2; frames++) app.Step(0);
        return App::Picture().pixels;
    };
    const auto first = look();
    // A plain background has at most four different byte values, one for each channel. Without
    // this check two equally empty pictures would pass as the same.
    EXPECT_GT(std::set(first.begin(), first.end()).size(), 20u) << "a ball";
    EXPECT_EQ(look(), first);
}

/// A page shows its player whenever it opens again, and also while it grows or shrinks: never a black box in his place.
TEST(FilesTest, APlayerIsNeverABlackBox) {
    Resources::AddFolder(BUILT_ASSETS);
    const TemporaryFolder folder;
    PlayerFiles::SetFolder(folder);
    constexpr int width = 270, height = 480;
    App app({"figure", width, height, false, "EN", BUILT_ASSETS});
    LoadTables();
    Object* page = Screens::Open("PlayerMaker");
    ASSERT_TRUE(page);
    const auto* figure = page->AllBelow<PlayerFigure>().at(0);
    for (int frame = 0; frame < 16; frame++) {
        if (frame == 5) page->SetActive(false);
        if (frame == 6) page->SetActive(true);
        // Shrinks from frame 11 to 15, to 0.98^5 or about 0.9 of the size, so the figure has to be
        // drawn anew at changing sizes.
        if (frame > 10) page->SetScale(page->Scale() * 0.98f);
        app.Step(1 / 60.f);
        // A figure not shown yet is no failure; only one that claims to be shown must have colour.
        if (!figure->IsShown()) continue;
        const glm::ivec2 corner(figure->Get<Element>()->Corners()[0] + 6.f);
        const Bitmap picture = App::Picture();
        // The y of the screen counts upwards, but the rows of the picture run from the top, four
        // bytes to a pixel. A corner at (10, 20) is in row 480 - 1 - 20 = 459, at byte (459 * 270
        // + 10) * 4 = 495760.
        const uint8_t* pixel = &picture.pixels[size_t((height - 1 - corner.y) * width + corner.x) * 4];
        EXPECT_GT(pixel[0] + pixel[1] + pixel[2], 0) << "frame " << frame;
    }
}
