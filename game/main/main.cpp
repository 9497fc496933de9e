#include "engine/app/App.h"
#include "engine/core/Log.h"
#include "engine/core/Scenes.h"
#include "engine/services/Files.h"
#include "game/core/kuJsonTable.h"
#include "game/main/Options.h"

namespace {

/// A window as high as a phone looks on a desk; pictures have the size that screens are drawn for.
App::Options WindowFor(const Options& asked) {
    App::Options options;
    options.title = "Rimward";
    options.window = asked.shot.empty();
    options.width = asked.width ? asked.width : options.window ? 540 : 1080;
    options.height = asked.height ? asked.height : options.window ? 960 : 1920;
    options.language = kuJsonTable::getLocalCode();
    options.built = BUILT_ASSETS;
    return options;
}

void LoadTexts() {
    for (auto& file : std::filesystem::directory_iterator(std::filesystem::path(BUILT_ASSETS) / "texts")) {
        std::string name = file.path().stem();
        kuJsonTable::loadFromFile("LanguageTable/" + name, name == "Option_Lang" ? "Setting_Lang" : name, "NAME");
    }
    Screens::Shared().words = [](const std::string& key) {
        size_t dot = key.find('.');
        return kuJsonTable::getLocalData(key.substr(0, dot), key.substr(dot + 1));
    };
}

}  // namespace

int main(int count, char** words) {
    int result = 0;
    std::optional<Options> asked = Options::Read(count, words, result);
    if (!asked) return result;
    std::filesystem::current_path(SOURCE_DIR);
    Resources::AddFolder(BUILT_ASSETS);
    if (asked->fresh || !asked->shot.empty()) PlayerFiles::SetFolder(std::filesystem::temp_directory_path() / ("rimward-" + std::to_string(getpid())));
    if (!asked->language.empty()) kuJsonTable::setLocalCode(asked->language);

    try {
        App app(WindowFor(*asked));
        LoadTexts();
        if (std::filesystem::exists("assets/scenes/" + asked->scene + ".xml"))
            Scenes::Load(asked->scene);
        else if (!Screens::OpenPreview(asked->scene, asked->state))
            return 1;
        if (asked->shot.empty()) {
            app.Run();
            return 0;
        }
        for (float time = 0; time <= asked->after; time += 1 / 60.f) app.Step(1 / 60.f);
        app.Picture().SavePng(asked->shot);
    } catch (const std::exception& error) {
        std::fprintf(stderr, "%s\n", error.what());
        if (asked->shot.empty()) std::fprintf(stderr, "./play --shot FILE draws a picture without a display.\n");
        return 1;
    }
    return 0;
}
