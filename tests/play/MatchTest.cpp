#include <gtest/gtest.h>

#include <thread>

#include "engine/core/Loop.h"
#include "engine/core/Scenes.h"
#include "engine/services/Files.h"
#include "game/api/Account.h"
#include "game/api/NetworkManager.h"
#include "game/api/Player.h"
#include "game/core/PopUpController.h"
#include "game/court_player/Player.h"
#include "game/match/IngameInfo.h"
#include "game/match_screens/PlayPage.h"
#include "game/onboarding/Tables.h"
#include "game/records/League.h"
#include "tests/play/Person.h"

namespace {

class MatchTest : public testing::Test {
protected:
    ~MatchTest() override { std::filesystem::remove_all(folder); }
    const std::filesystem::path folder = testing::TempDir() + "rimward-match-" + std::to_string(getpid());

    template <class Request, class... Arguments>
    static void Ask(const Request& request, const Arguments&... arguments) {
        bool answered = false;
        request(arguments..., [&](int errorCode, const Json&) {
            EXPECT_LE(errorCode, 0);
            answered = true;
        });
        while (!answered) {
            Loop::Step(0.01f);
            for (; Http::Pending() > 0; Http::Poll()) std::this_thread::sleep_for(std::chrono::milliseconds(1));
        }
    }

    /// A club that has been playing for a while: nobody leads it by the hand any more.
    void FoundClub() {
        Resources::AddFolder(BUILT_ASSETS);
        PlayerFiles::SetFolder(folder);
        Preferences::Load();
        LoadTables();
        const ClubServer server({"--data", folder / "clubs"});
        NetworkManager::_addrGameServer = server.address;
        Ask(VX::Http::Account::Create, "Foxes");
        Ask(VX::Http::Account::Login);
        Ask(VX::Http::Player::AddNewPlayer, std::vector{1, 2, 3, 1, 4});
        Preferences::Set("NICK", std::string("Foxes"));
        Preferences::Save();
    }

    /// What the lobby tells and offers on the way.
    static void Dismiss(Person& person) {
        person.Wait(0.6f);
        for (int popups = 0; PopUpController::IsAnyOpen() && popups < 20; popups++) {
            PopUpController::CloseAllPopup();
            person.Wait(1);
        }
    }

    static IngameInfo& Match() { return *Find<IngameInfo>(); }
};

}  // namespace

TEST_F(MatchTest, FromHomeThroughAMatchToTheNextOne) {
    FoundClub();
    const char* language = std::getenv("PLAY_LANGUAGE");
    const bool looks = std::getenv("PLAY_PICTURES");
    Person person({folder, language ? language : "EN", looks ? 540 : 270, looks ? 960 : 480});
    person.WaitFor([] { return Scenes::Active() == "UI"; }, "lobby");
    Dismiss(person);
    person.Look("30-home");
    person.Tap("btnRegularGame");
    person.Find("startMenu");
    Dismiss(person);
    person.Wait(0.5f);
    person.Look("31-before");

    person.Tap("btnGameStart");
    Find<PlayPage>()->OnGameStart();  // a second call doesn't begin a second match
    person.WaitFor([] { return GameInfo::IsPlaying(); }, "match");
    person.Wait(1.5f);
    person.Look("32-versus");
    person.WaitFor([&] { return !person.Sees("groupStadium"); }, "court");
    person.Look("33-quarter");

    person.Tap("btnSpeedUp");
    person.Find("popupAuto");
    person.Wait(0.5f);
    person.Look("34-boost");
    person.Tap("btnUse");
    person.WaitFor([] { return Clock::scale == 3; }, "faster match");

    person.Tap("btnClutch");
    person.Find("popupAuto");
    person.Tap("btnUse");
    person.Find("clutchTimePage");
    person.Look("37-clutch");
    person.WaitFor([&] { return !person.Sees("clutchTimePage") && !person.Sees("mask"); }, "end of the jump", 60);
    EXPECT_EQ(IngameInfo::quater, 4);

    person.Find("skillArrow");  // somebody's skill is charged
    person.Look("35-charged");
    person.Tap("skillArrow");
    person.Find("SkillProductionActive");
    person.Wait(0.5f);
    person.Look("36-skill");

    person.WaitFor([&] { return person.Sees("btnConfirm"); }, "result", 120);
    person.Wait(1);
    person.Look("38-result");
    EXPECT_EQ(person.Read("txtPointMine"), std::to_string(Match().me.point));
    EXPECT_EQ(VX::Data::League.playCountRegularToday, 1);
    EXPECT_FALSE(Preferences::Has("SAVE"));
    person.Tap("btnConfirm");
    while (person.Wait(1), person.Sees("openReward")) {
        person.Find("panelNext");
        person.Look("39-reward");
        person.Tap("Common_Lang.CONFIRM");
    }

    person.Find("gameResultStat");
    person.Wait(0.5f);
    person.Look("40-team");
    for (int tab = 1; tab < 4; tab++) {
        person.Tap("toggleBtnArr", tab);
        person.Look("40-tab-" + std::to_string(tab));
    }
    person.Tap("Common_Lang.CONFIRM");
    person.Wait(2);
    if (person.Sees("pageLevelUp")) {
        person.Find("tapToContinue");
        person.Look("41-level");
        person.Tap("tapToContinue");
    }

    person.Find("btnGameStart");
    Dismiss(person);
    person.Look("42-next");
    EXPECT_EQ(person.Read("txtPlayCount"), "1/6");
    person.Tap("btnGameStart");
    person.WaitFor([] { return GameInfo::IsPlaying(); }, "next match");
}
