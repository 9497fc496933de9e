#include "engine/app/App.h"
#include "engine/core/Scenes.h"
#include "engine/core/Touches.h"
#include "engine/services/Files.h"
#include "game/onboarding/Tables.h"
#include "tests/bench/Bench.h"
#include "tests/TemporaryFolder.h"

namespace {

/// A world by itself: the scene or the screen of that name, with samples in it, for its first ten seconds.
struct World : Budget {
    World(const std::string& what, const std::string& name)
        : Budget("a frame of the " + what + ", 720 x 1280, drawn by Mesa", 12, "ms", [=] { return Frame(name); }) {}

    /// Where minigames have their start button; it also keeps the ball of one in the air.
    static void Tap() {
        Touches::Down(0, {360, 140});
        Touches::Up(0);
    }

    static double Frame(const std::string& name) {
        const TemporaryFolder folder;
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
            cost = Milliseconds(600, [frame = 0]() mutable {
                if (frame++ % 36 == 30) Tap();
                DrawFrame();
            });
        }
        return cost;
    }
};

World town{"town", "SampleTown"};
World hats{"hat opening", "HatOpening"};
World ceremony{"ceremony", "VictoryScene"};
World run{"dribble run", "SampleRun"};
World dunk{"dunk shot", "SampleDunk"};
World contest{"three-point contest", "SampleContest"};
World challenge{"shooting challenge", "SampleChallenge"};

}  // namespace
