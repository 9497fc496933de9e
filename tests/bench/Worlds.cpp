#include "engine/app/App.h"
#include "engine/core/Scenes.h"
#include "engine/services/Files.h"
#include "game/core/kuJsonTable.h"
#include "game/onboarding/Tables.h"
#include "tests/bench/Bench.h"

namespace {

/// A world by itself: the scene or the screen of that name, with samples in it, for its first ten seconds.
struct World : Budget {
    World(const std::string& what, const std::string& name)
        : Budget("a frame of the " + what + ", 720 x 1280, drawn by Mesa", 12, "ms", [=] { return Frame(name); }) {}

    static double Frame(const std::string& name) {
        const auto folder = std::filesystem::temp_directory_path() / "rimward-bench";
        PlayerFiles::SetFolder(folder);
        Resources::AddFolder(BUILT_ASSETS);
        LoadTables();
        double cost;
        {
            App app({"bench", 720, 1280, false, "EN", BUILT_ASSETS});
            Screens::Shared().words = TextForScreen;
            if (std::filesystem::exists("assets/scenes/" + name + ".xml"))
                Scenes::Load(name);
            else
                Screens::OpenPreview(name);
            cost = Milliseconds(600, DrawFrame);
        }
        std::filesystem::remove_all(folder);
        return cost;
    }
};

World town{"town", "SampleTown"};
World hats{"hat opening", "HatOpening"};
World ceremony{"ceremony", "VictoryScene"};

}  // namespace
