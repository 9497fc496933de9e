#include <gtest/gtest.h>

#include "engine/app/App.h"
#include "engine/core/Log.h"
#include "engine/core/Loop.h"
#include "engine/core/Scenes.h"
#include "engine/services/Files.h"
#include "engine/world/Camera.h"
#include "engine/world/Model.h"

namespace {

std::vector<std::string> Names(const std::string& folder) {
    std::vector<std::string> names;
    if (!std::filesystem::exists("assets/" + folder)) return names;
    for (auto& file : std::filesystem::recursive_directory_iterator("assets/" + folder))
        if (file.path().extension() == ".xml")
            names.push_back(file.path().lexically_relative("assets/" + folder).replace_extension());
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
        for (int frames = 0; frames < 2; frames++) app.Step(0);
        return App::Picture().pixels;
    };
    const auto first = look();
    EXPECT_GT(std::set(first.begin(), first.end()).size(), 20u) << "a ball";
    EXPECT_EQ(look(), first);
}
