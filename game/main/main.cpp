/*
 * Starts the program: reads the options, sets folders and language, then runs one of several
 * modes. Simulated and soak matches return before any window is made; the rest goes through Play,
 * which opens the app, the club server and the tables together and then measures a start, saves a
 * film or picture, or runs the game. The exit code tells whether that worked.
 */
#include <future>

#include "engine/app/App.h"
#include "engine/core/Log.h"
#include "engine/core/Scenes.h"
#include "engine/services/Files.h"
#include "game/api/ClubServer.h"
#include "game/api/NetworkManager.h"
#include "game/core/GameProperty.h"
#include "game/core/kuJsonTable.h"
#include "game/main/Film.h"
#include "game/main/Options.h"
#include "game/main/Soak.h"
#include "game/match/PlayView.h"
#include "game/match/Simulation.h"
#include "game/onboarding/Tables.h"

namespace {

/// A window as high as a phone looks on a desk; pictures have the size that screens are drawn for.
App::Options WindowFor(const Options& asked) {
    App::Options options;
    options.title = "Rimward";
    // Neither a picture nor a measured start needs a window.
    options.window = asked.shot.empty() && !asked.startOnly;
    // 0 means that no size was asked for. The window then gets half of 1080 by 1920 each way.
    options.width = asked.width ? asked.width : options.window ? 540 : 1080;
    options.height = asked.height ? asked.height : options.window ? 960 : 1920;
    options.fine = !asked.shot.empty();
    options.language = kuJsonTable::getLocalCode();
    options.built = BUILT_ASSETS;
    return options;
}

/// A new player's, for this run alone.
struct PassingFolder {
    // mkdtemp replaces the six X in place, so afterwards path holds the real name.
    std::string path = std::filesystem::temp_directory_path() / "rimward-XXXXXX";

    PassingFolder() {
        if (!mkdtemp(path.data())) throw std::runtime_error("No folder can be made for a new player: " + path);
        PlayerFiles::SetFolder(path);
    }
    ~PassingFolder() {
        // With an error code, remove_all reports a failure instead of throwing, which a destructor
        // must not do.
        std::error_code none;
        std::filesystem::remove_all(path, none);
    }
};

/// Beside the game, unless the address of another one is known.
std::unique_ptr<ClubServer> StartClubServer(const std::string& address) {
    const GameProperty* property = GameInfo::Property();
    // The address asked for goes before the one in the game's property, which may be absent. If
    // both are empty, a server is started here and its address used.
    NetworkManager::_addrGameServer = !address.empty() ? address : property ? property->gameServerAddress : "";
    // Null means that there is no server of our own to keep.
    if (!NetworkManager::_addrGameServer.empty()) return nullptr;
    auto server = std::make_unique<ClubServer>(std::vector<std::string>{"--data", PlayerFiles::Path("clubs")});
    NetworkManager::_addrGameServer = server->address;
    return server;
}

/// A scene, or one screen with samples in it.
bool Open(const Options& asked) {
    if (!asked.play.empty()) PlayView::Repeat(asked.play);
    // The path is relative, so main must have changed to the source folder before. A name without
    // such a file is taken as a screen to preview.
    if (!std::filesystem::exists("assets/scenes/" + asked.scene + ".xml"))
        return Screens::OpenPreview(asked.scene, asked.state);
    Scenes::Load(asked.scene);
    return true;
}

void SavePicture(App& app, const std::filesystem::path& file, float after) {
    // The time until the picture is only stepped through, without drawing: about 120 steps for 2
    // seconds.
    app.draws = false;
    for (float time = 0; time <= after; time += 1 / 60.f) app.Step(1 / 60.f);
    app.draws = true;
    for (int i = 0; i < 2; i++) app.Step(0);  // panels show what their cameras have drawn in the frame before
    app.Picture().SavePng(file);
}

bool Play(const Options& asked) {
    // Settled before the two tasks start.
    const App::Options window = WindowFor(asked);
    // Club server and tables get ready while the window opens.
    std::future server = std::async(std::launch::async, StartClubServer, asked.address);
    std::future tables = std::async(std::launch::async, LoadTables);
    App app(window);
    // Both results must be there before a scene opens. An error thrown in either task comes out
    // here, in get.
    tables.get();
    // Keeps the server alive until Play returns. Being declared after app, it is destroyed before
    // it.
    const auto running = server.get();
    Screens::Shared().words = TextForScreen;

    if (!Open(asked)) return false;
    // The first that fits wins: a measured start goes before a film, and a film before a single
    // picture. A film takes its file name from --shot and its length from --after.
    if (asked.startOnly) {
        app.Step(1 / 60.f);
        app.Picture();  // so that it really has been drawn
    } else if (asked.film) {
        SaveFilm(app, asked.shot, asked.after, asked.film);
    } else if (!asked.shot.empty()) {
        SavePicture(app, asked.shot, asked.after);
    } else {
        app.Run();
    }
    return true;
}

}  // namespace

int main(int count, char** words) {
    int result = 0;
    std::optional<Options> asked = Options::Read(count, words, result);
    if (!asked) return result;
    // Made absolute while the user's own folder is still the current one; it changes just below.
    if (!asked->shot.empty()) asked->shot = std::filesystem::absolute(asked->shot);

    try {
        std::filesystem::current_path(SOURCE_DIR);
        Resources::AddFolder(BUILT_ASSETS);
        // Declared out here so that the folder outlasts the whole run, and is removed when this
        // block is left, by an exception too.
        std::optional<PassingFolder> passing;
        if (asked->fresh || asked->simulate || asked->soak || asked->startOnly || !asked->shot.empty())
            passing.emplace();
        if (asked->language.empty())
            kuJsonTable::InitLocalCode();
        else
            kuJsonTable::setLocalCode(asked->language);
        // Goes before soak when both are asked for, and ends with 0 whatever the figures say.
        if (asked->simulate) return Simulate(asked->simulate, asked->seed), 0;
        if (asked->soak) return Soak(asked->soak, asked->seed) ? 0 : 1;
        return Play(*asked) ? 0 : 1;
    } catch (const Device::NoDisplay& error) {
        std::fprintf(stderr, "%s\n./play --shot FILE draws a picture without one.\n", error.what());
    } catch (const std::exception& error) {
        std::fprintf(stderr, "%s\n", error.what());
    }
    // Reached only after an exception was caught.
    return 1;
}
