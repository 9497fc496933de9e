/*
 * Signs the user in before a leaderboard is used, fetches and keeps pictures of players, and
 * shares a picture of the screen. Leaderboard calls go through GameCenterLogin and act only when
 * it reports success, so they do nothing without a service. Sharing first fills the texts in
 * SHARE_INFO, then waits for a drawn frame, saves it and hands over the file.
 */
#include "game/lobby/Sharing.h"

#include "engine/app/App.h"
#include "engine/core/Log.h"
#include "engine/services/Desktop.h"
#include "engine/services/Files.h"
#include "game/core/kuJsonTable.h"

// ---------------------------------------------------------------- Leaderboard

void GameCenter::GameCenterLogin(const std::function<void(bool success)>& callback) {
    // An empty callback is allowed. The same function also serves as the service's answer to
    // Authenticate.
    const auto tell = [callback](bool success) {
        if (callback) callback(success);
    };
    // Without a service, or when the user is signed in already, the callback runs before this
    // returns; otherwise it waits for the service.
    if (!service) return tell(false);
    service->IsAuthenticated() ? tell(true) : service->Authenticate(tell);
}

void GameCenter::ReportScore(int score) {
    GameCenterLogin([score](bool success) {
        if (success) service->Report("SCORE", score);
    });
}

void GameCenter::ShowLeaderboard() {
    GameCenterLogin([](bool success) {
        if (success) service->Show();
    });
}

// ---------------------------------------------------------------- Pictures of players

void ProfilePicManager::GetPic(const std::string& profileId, std::function<void(const Picture* picture)> cb) {
    // The picture is made from the texture beside it, so texture must stay declared first: members
    // are built in that order. The map never moves its entries, so pointers to a picture stay
    // good.
    struct Kept {
        explicit Kept(const Bitmap& bitmap) : texture(bitmap, {}), picture(Picture::Of(texture)) {}
        Texture texture;
        Picture picture;
    };
    static auto& list = *new std::map<std::string, Kept>;  // never destroyed: its textures end with the window

    if (const auto known = list.find(profileId); known != list.end()) return cb(&known->second.picture);
    // The id becomes part of an address, so it must be a plain word.
    const bool sound = std::ranges::all_of(profileId, [](unsigned char c) { return std::isalnum(c) || c == '_'; });
    // In these cases cb isn't called at all: "ab_12" may go on, "a/b" or an empty id ends here.
    if (!service || profileId.empty() || !sound) return;
    service->Get(profileId + "/picture?width=100&height=100", [=](const Bitmap* bitmap) {
        // Without a bitmap nothing is kept and cb isn't called, so a later request asks again. A
        // second answer for the same id leaves the first entry in place.
        if (bitmap) cb(&list.try_emplace(profileId, *bitmap).first->second.picture);
    });
}

void ProfilePicManager::GetPic(const std::string& profileId, const Ref<Image>& img) {
    GetPic(profileId, [img](const Picture* picture) {
        if (img) img->SetPicture(picture);
    });
}

// ---------------------------------------------------------------- The screen

void ClickHandler::ShareSomething() {
    // The texts come first, since the routine reads them when it shares.
    AndoridLocalCode();
    TakeScreenshotAndShare();
}

void ClickHandler::AndoridLocalCode() {
    SHARE_INFO::SUBJECT = kuJsonTable::getLocalData("Main_Lang", "INFOTEXT_FINALWIN");
    SHARE_INFO::TEXT = kuJsonTable::getLocalData("Main_Lang", "MESSAGE_TEXT_001");
}

Routine ClickHandler::TakeScreenshotAndShare() {
    co_await FrameDrawn{};
    // The line break belongs to the link, so a text without one doesn't end in an empty line.
    const std::string link = SHARE_INFO::TARGETURL.empty() ? "" : "\n" + SHARE_INFO::TARGETURL;
    const bool shared = Desktop::Share(MakeSampleScreenShotImage(), SHARE_INFO::SUBJECT, SHARE_INFO::TEXT + link);
    Log::Info("Share result: ", shared ? "handed over" : "nobody here to take it", ", selected app: mail");
}

std::filesystem::path ClickHandler::MakeSampleScreenShotImage() {
    const std::filesystem::path file = PlayerFiles::Path("shared img.png");
    App::Picture().SavePng(file);
    return file;
}
