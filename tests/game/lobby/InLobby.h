/// Tests that begin in the lobby.
#pragma once

#include "engine/services/Files.h"
#include "engine/services/Preferences.h"
#include "game/api/HttpRequest.h"
#include "game/api/NetworkManager.h"
#include "game/core/kuJsonTable.h"
#include "game/core/PageBase.h"
#include "game/lobby/BackBtnManager.h"
#include "game/lobby/MainUIManager.h"
#include "game/match_screens/PlayPage.h"
#include "game/records/Account.h"
#include "game/team/ClubInfo.h"
#include "tests/Answers.h"
#include "tests/game/core/Played.h"

/// The lobby with a club that is logged in, and no server.
class InLobby : public Played {
protected:
    void SetUp() override {
        Played::SetUp();
        Preferences::DeleteAll();
        kuJsonTable::loadFromFile("LanguageTable/OS_error_Lang", "OS_error_Lang", "NAME");
        NetworkManager::_sessionKey = "session";
        // Answers each request with success and an empty object, but later and not from within
        // post, as a server would. The callback is copied into the answer, since post has returned
        // by then. The former function is kept for TearDown.
        post = std::exchange(VX::Http::HttpRequest::post, [](const std::string&, const Form&, auto done) {
            AnswerLater([=] { done({Http::Outcome::Success, "{}"}); });
        });
        VX::Data::ForgetAccount();
        auto& club = VX::Data::Account;
        club.money = 500, club.cash = 80, club.ball = 7, club.chip = {0, 1, 2, 3, 4};
        BackBtnManager(), BtnTeamInfo();  // or they aren't in the program of every test
        Scenes::Define("UI", [] {
            Object::Create("Network")->Add<NetworkManager>();
            Object::Create("Pools")->Add<ObjectManager>();
            Screens::Open("MainUIManager");
            Screens::Open("BackBtnManager");
        });
        Show("UI");
        lobby = Find<MainUIManager>();
        // A failed ASSERT here makes the test framework skip the test's body, so no test runs with
        // a null lobby.
        ASSERT_TRUE(lobby) << complaints;
        Hub().bHoldCheckPopup = true;  // no popup opens by itself
    }
    // Puts back the statics that SetUp or a test may have changed, before the base class clears
    // up. What is left here would be found by the next test in the same program.
    void TearDown() override {
        PopUpController::Reset();
        PageBase::ResetPages();
        VX::Http::HttpRequest::ClearList();
        VX::Http::HttpRequest::post = post;
        NetworkManager::_sessionKey.clear();
        NetworkManager::IsPurchaseProcessing = [] { return false; };
        Played::TearDown();
    }
    /// What the front popup says, then it is closed.
    static std::string Heard() {
        // Half a second gives a popup time to open. Without one the answer is "", which tests use
        // to check that nothing was said. If several texts bear the name, the last one counts.
        Wait(0.5);
        if (!PopUpController::curOpenPopup) return "";
        std::string said;
        for (Text* text : PopUpController::curOpenPopup->object().AllBelow<Text>(false))
            if (text->object().name == "messageTxt") said = text->Get();
        PopUpController::CloseAllPopup();
        // Lets the popup finish closing, so that a second call doesn't hear the same one again.
        Wait(0.5);
        return said;
    }

    Ref<MainUIManager> lobby;
    decltype(VX::Http::HttpRequest::post) post;
};
