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
    options.window = asked.shot.empty() && !asked.startOnly;
    options.width = asked.width ? asked.width : options.window ? 540 : 1080;
    options.height = asked.height ? asked.height : options.window ? 960 : 1920;
    options.fine = !asked.shot.empty();
    options.language = kuJsonTable::getLocalCode();
    options.built = BUILT_ASSETS;
    return options;
}

/// A new player's, for this run alone.
struct PassingFolder {
    std::string path = std::filesystem::temp_directory_path() / "rimward-XXXXXX";

    PassingFolder() {
        if (!mkdtemp(path.data())) throw std::runtime_error("No folder can be made for a new player: " + path);
        PlayerFiles::SetFolder(path);
    }
    ~PassingFolder() {
        std::error_code none;
        std::filesystem::remove_all(path, none);
    }
};

/// Beside the game, unless the address of another one is known.
std::unique_ptr<ClubServer> StartClubServer(const std::string& address) {
    const GameProperty* property = GameInfo::Property();
    NetworkManager::_addrGameServer = !address.empty() ? address : property ? property->gameServerAddress : "";
    if (!NetworkManager::_addrGameServer.empty()) return nullptr;
    auto server = std::make_unique<ClubServer>(std::vector<std::string>{"--data", PlayerFiles::Path("clubs")});
    NetworkManager::_addrGameServer = server->address;
    return server;
}

}  // namespace

int main(int count, char** words) {
    int result = 0;
    std::optional<Options> asked = Options::Read(count, words, result);
    if (!asked) return result;
    if (!asked->shot.empty()) asked->shot = std::filesystem::absolute(asked->shot);

    try {
        std::filesystem::current_path(SOURCE_DIR);
        Resources::AddFolder(BUILT_ASSETS);
        std::optional<PassingFolder> passing;
        if (asked->fresh || asked->simulate || asked->soak || asked->startOnly || !asked->shot.empty())
            passing.emplace();
        if (!asked->language.empty()) kuJsonTable::setLocalCode(asked->language);
        if (asked->simulate) return Simulate(asked->simulate, asked->seed), 0;
        if (asked->soak) return Soak(asked->soak, asked->seed) ? 0 : 1;
        const App::Options window = WindowFor(*asked);
        // Club server and tables get ready while the window opens.
        std::future server = std::async(std::launch::async, StartClubServer, asked->address);
        std::future tables = std::async(std::launch::async, LoadTables);
        App app(window);
        tables.get();
        const auto running = server.get();
        Screens::Shared().words = [](const std::string& key) {
            const size_t dot = key.find('.');
            return kuJsonTable::getLocalData(key.substr(0, dot), key.substr(dot + 1));
        };

        if (!asked->play.empty()) PlayView::Repeat(asked->play);
        if (std::filesystem::exists("assets/scenes/" + asked->scene + ".xml"))
            Scenes::Load(asked->scene);
        else if (!Screens::OpenPreview(asked->scene, asked->state))
            return 1;
        if (asked->startOnly) {
            app.Step(1 / 60.f);
            app.Picture();  // so that it really has been drawn
            return 0;
        }
        if (asked->shot.empty()) {
            app.Run();
            return 0;
        }
        if (asked->film) return SaveFilm(app, asked->shot, asked->after, asked->film), 0;
        app.draws = false;
        for (float time = 0; time <= asked->after; time += 1 / 60.f) app.Step(1 / 60.f);
        app.draws = true;
        for (int i = 0; i < 2; i++) app.Step(0);  // panels show what their cameras have drawn in the frame before
        app.Picture().SavePng(asked->shot);
    } catch (const Device::NoDisplay& error) {
        std::fprintf(stderr, "%s\n./play --shot FILE draws a picture without one.\n", error.what());
        return 1;
    } catch (const std::exception& error) {
        std::fprintf(stderr, "%s\n", error.what());
        return 1;
    }
    return 0;
}
