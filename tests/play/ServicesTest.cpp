/*
 * Puts fakes in place of the platform's services, so that leaderboard scores, profile pictures and
 * sharing by mail can be tested without a phone. The fakes go into static service fields, write
 * down each request as text, and are taken out again before the expectations read that text. For
 * mail, a script placed ahead on the PATH writes down the arguments it gets.
 */
#include "game/lobby/Sharing.h"
#include "tests/play/PlayTest.h"

namespace {

using ServicesTest = PlayTest;

/// A phone's leaderboard, whose player signs in when he is asked for the second time.
struct Board : LeaderboardService {
    bool IsAuthenticated() const override { return signedIn; }
    // The first call compares 0 > 0 and refuses, the second 1 > 0 and signs him in.
    void Authenticate(std::function<void(bool)> done) override { done(signedIn = asked++ > 0); }
    void Report(const std::string& board, int score) override { told += board + std::to_string(score) + " "; }
    void Show() override { told += "shown "; }
    bool signedIn = false;
    int asked = 0;
    std::string told;
};

struct Friends : ProfileService {
    void Get(const std::string& path, std::function<void(const Bitmap*)> done) override {
        asked += path + " ";
        // Lives only until Get returns, so whoever needs the face later must copy it within done.
        const Bitmap face{2, 2, std::vector<uint8_t>(16, 255)};
        done(path.starts_with("nobody") ? nullptr : &face);
    }
    std::string asked;
};

TEST_F(ServicesTest, LeaderboardAndPicturesWorkWhereThePlatformHasThem) {
    const Person person({folder});
    GameCenter::ReportScore(5);  // no service, and nobody minds
    const auto board = std::make_shared<Board>();
    GameCenter::service = board;
    GameCenter::ReportScore(10);  // refused
    GameCenter::ReportScore(20);
    GameCenter::ShowLeaderboard();
    GameCenter::service = {};
    EXPECT_EQ(board->told, "SCORE20 shown ");
    EXPECT_EQ(board->asked, 2);

    const auto friends = std::make_shared<Friends>();
    ProfilePicManager::service = friends;
    int pictures = 0;
    // Anna's second picture comes without a new request, nobody's callback must not run because it
    // would read through null, and the last two ids are never asked for.
    for (const char* id : {"anna", "anna", "nobody", "", "../../me?x="})
        ProfilePicManager::GetPic(id, [&](const Picture* picture) { pictures += picture->width == 2; });
    ProfilePicManager::service = {};
    EXPECT_EQ(pictures, 2);
    EXPECT_EQ(friends->asked, "anna/picture?width=100&height=100 nobody/picture?width=100&height=100 ");
}

TEST_F(ServicesTest, TheScreenIsSharedByMail) {
    Person person({folder});
    const std::filesystem::path heard = folder / "heard";
    // Streaming a path puts it in quotes, so the shell takes it as one word.
    std::ofstream(folder / "xdg-email") << "#!/bin/sh\nprintf '%s\\n' \"$@\" >" << heard << "\n";
    std::filesystem::permissions(folder / "xdg-email", std::filesystem::perms::owner_all);
    const std::string path = getenv("PATH");
    setenv("PATH", (folder.string() + ":" + path).c_str(), 1);
    Object::Create("Share")->Add<ClickHandler>()->ShareSomething();
    // The shell creates the file before printf fills it, so its being there isn't enough.
    person.WaitFor([&] { return std::filesystem::exists(heard) && std::filesystem::file_size(heard) > 0; }, "mail",
                   600);
    setenv("PATH", path.c_str(), 1);

    std::ifstream file(heard);
    const std::string said(std::istreambuf_iterator<char>(file), {});
    EXPECT_NE(said.find("--subject\nChampions!\n"), said.npos) << said;
    EXPECT_EQ(Bitmap::Load(folder / "shared img.png").width, 270);
}

}  // namespace
