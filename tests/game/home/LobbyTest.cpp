/*
 * Works the lobby through its calls, its buttons and the back key, and checks what is shown, said
 * and sent. Answers and animations take time, so a test acts, waits and only then looks; tests
 * that need a certain server put their own function in HttpRequest::post. Much of the state is
 * global: Known, GameInfo::state, Tour::running and the records. A test that starts a match or a
 * tour sets that state back itself.
 */
#include "engine/services/Calendar.h"
#include "engine/services/Preferences.h"
#include "game/api/HttpRequest.h"
#include "game/api/NetworkManager.h"
#include "game/core/GameInfo.h"
#include "game/core/Known.h"
#include "game/core/kuJsonTable.h"
#include "game/core/Tour.h"
#include "game/lobby/BackBtnManager.h"
#include "game/lobby/MainUIManager.h"
#include "game/lobby/RewardItem.h"
#include "game/match/IngameInfo.h"
#include "game/match_screens/MissionButtons.h"
#include "game/match_screens/PlayPage.h"
#include "game/records/Account.h"
#include "game/records/Badge.h"
#include "game/records/Inventory.h"
#include "game/records/Mail.h"
#include "game/records/Missions.h"
#include "game/records/Reward.h"
#include "game/records/Spin.h"
#include "game/shop/GiftBox.h"
#include "game/team/ChangeTeamLogo.h"
#include "tests/game/lobby/InLobby.h"

using VX::Data::Account;
using VX::Data::RewardType;

namespace {

class LobbyTest : public InLobby {};

}  // namespace

TEST(CounterTest, ReachesItsTargetInTenSteps) {
    // Upwards even a difference of 1 takes the full ten steps. The large rows guard the number
    // type: a float can't tell 20,000,001 from 20,000,000, and 3,000,000,000 doesn't fit a signed
    // 32-bit integer.
    const struct {
        uint64_t from, to;
        int steps;  // the last two downwards are one
    } cases[] = {{999, 1000, 10},
                 {1000, 999, 1},
                 {1000, 998, 1},
                 {1000, 500, 9},
                 {0, 100, 10},
                 {7, 7, 0},
                 {20'000'000, 20'000'001, 10},
                 {3'000'000'000, 3'000'000'005, 10}};
    for (const auto& [from, to, most] : cases) {
        SCOPED_TRACE(from);
        MainUIManager::Counter counter;
        counter.shown = from, counter.target = to;
        int steps = 0;
        // A counter that doesn't arrive stops at 20 steps, which no row expects.
        for (; counter.shown != to && steps < 20; steps++) counter.Step();
        EXPECT_EQ(steps, most);
    }
}

TEST_F(LobbyTest, NobodyIsHereWithoutALogin) {
    NetworkManager::_sessionKey.clear();
    // The lobby needs a scene to send him to, and an empty one will do.
    Scenes::Define("Title", [] { Object::Create("Title"); });
    Show("UI");
    EXPECT_EQ(Scenes::Active(), "Title");
}

TEST_F(LobbyTest, WhoCantPayIsToldWhy) {
    // Dollars and gold are tried at exactly what he has and at one more. The price of 1 << 40 has
    // only zeros in its lower 32 bits, so cut to that size it would look free. For tickets param
    // picks the kind, and the code is also the key of the message he hears.
    const struct {
        int type;
        uint64_t price;
        int param;
        int code;  // 0: he can
    } cases[] = {{RewardType::Dollar, 500, 0, 0},
                 {RewardType::Dollar, 501, 0, 1102},
                 {RewardType::Gold, 80, 0, 0},
                 {RewardType::Gold, 81, 0, 1101},
                 {RewardType::Ball, 8, 0, 1109},
                 {RewardType::DraftTicket, 4, 4, 0},
                 {RewardType::DraftTicket, 4, 3, 1103},
                 {RewardType::DraftTicket, 0, 5, 101},
                 {RewardType::Pill, 1, 0, 204},
                 {RewardType::Exp, 1'000'000, 0, 0},
                 {RewardType::Dollar, 1ull << 40, 0, 1102}};
    for (const auto& one : cases) {
        SCOPED_TRACE(one.type * 1000 + one.param);
        EXPECT_EQ(MainUIManager::CheckPrice(one.type, one.price, one.param), one.code == 0);
        EXPECT_EQ(Heard(), one.code ? kuJsonTable::getLocalData("OS_error_Lang", one.code) : "");
    }
}

TEST_F(LobbyTest, ASecondMessageTakesThePlaceOfTheFirstAndIsAnsweredForBoth) {
    std::string told;
    lobby->OpenPopupMessage("first", [&] { told += "first"; });
    Wait(0.3);
    // The first message is still unanswered. One press has to run both answers, in the order in
    // which they were asked.
    lobby->OpenPopupMessage("second", [&] { told += "second"; });
    Wait(0.5);
    Press("OnOkRelease");
    Wait(0.5);
    EXPECT_EQ(told, "firstsecond");
    EXPECT_FALSE(PopUpController::IsAnyOpen());
}

/// Each kind once, and one at a time.
TEST_F(LobbyTest, WhatIsNewIsExplained) {
    // The names of the rewards come from these tables, so they have to be loaded before NameOf is
    // called.
    for (const std::string table : {"Main_Lang", "Shop_Lang"})
        kuJsonTable::loadFromFile("LanguageTable/" + table, table, "NAME");
    const std::string pill = RewardItem::NameOf(RewardType::Pill, 0), cure = RewardItem::NameOf(RewardType::Cure, 0);
    // Gives the text of the first card found in the world, or "" when there is none.
    const auto told = []() -> std::string {
        for (Object* root : World::roots)
            if (auto* card = root->GetBelow<RewardItem>(false)) return card->object().GetBelow<Text>()->Get();
        return "";
    };
    lobby->Introduce(RewardType::Pill);
    EXPECT_EQ(told(), "") << "older clubs know everything";
    // Makes the club a new one, which has had nothing explained yet.
    Known::Nothing();
    lobby->Introduce(RewardType::Ball);
    EXPECT_EQ(told(), "") << "Mira tells it in the town";
    GameInfo::state = GameState::Playing;
    lobby->Introduce(RewardType::Pill);
    EXPECT_EQ(told(), "") << "it would cover the score";
    GameInfo::state = GameState::Ready;
    lobby->Introduce(RewardType::Pill);
    lobby->Introduce(RewardType::Cure);
    EXPECT_EQ(told(), pill);
    EXPECT_TRUE(Known::Has(RewardType::Cure)) << "he has got it all the same";
    // Outlasts the card, so that the next one isn't turned away because of it.
    Wait(6);
    EXPECT_EQ(told(), "");
    lobby->Introduce(RewardType::Pill);
    EXPECT_EQ(told(), "");
    // To have a thing and to have it explained are kept apart. The cure was noted as his while the
    // pill's card was up, but its own card is still due.
    lobby->Introduce(RewardType::Cure);
    EXPECT_EQ(told(), cure);
}

/// Each part comes when he can use it, whatever the day.
TEST_F(LobbyTest, ANewLobbyGrowsWithItsMatches) {
    const auto tabs = [&] {
        // The buttons are shown or hidden here, so they are only up to date after this call.
        lobby->UpdateAlarm();
        return std::string(lobby->bottomButtonBuilt->object().OwnActive() ? "town " : "") +
               (lobby->bottomButtonRank->object().OwnActive() ? "standings " : "") +
               (Known::Has(Known::Rest) ? "rest" : "");
    };
    const std::string all = "town standings rest";
    EXPECT_EQ(tabs(), all) << "older clubs have everything";
    Known::Nothing();
    // The place in the list is the number of matches played: the town opens after 2, the standings
    // after 5 and the rest after 8.
    const std::string grows[] = {
        "", "", "town ", "town ", "town ", "town standings ", "town standings ", "town standings ", all};
    for (const std::string& there : grows) {
        EXPECT_EQ(tabs(), there) << Known::matches;
        Known::matches += 1;
        BeginDay();
    }
}

/// A second message may come while the first still waits for an answer.
TEST_F(LobbyTest, WhatIsSaidLastStandsInFront) {
    // Among the popups the last active child is the one in front.
    const auto front = [] {
        std::string last;
        for (const Object* one : PopUpController::curOpenPopup->object().Parent()->Children())
            if (one->Active()) last = one->name;
        return last;
    };
    lobby->OpenPopupMessage("all is well");
    lobby->OpenPopupMessageYesNo01("really?", {});
    Wait(0.5);
    EXPECT_EQ(front(), "messagePopup_01");
    // The same box is still open from the first call, behind the question. Opening it again has to
    // bring it forward and not only change its text.
    lobby->OpenPopupMessage("all is lost");
    Wait(0.5);
    EXPECT_EQ(front(), "messagePopup");
    Press("OnOkRelease");
    Wait(0.5);
    EXPECT_EQ(front(), "messagePopup_01") << "the question still stands";
    Press("OnCancelRelease");
    Wait(0.5);
    EXPECT_FALSE(PopUpController::IsAnyOpen());
}

TEST_F(LobbyTest, LoadingStaysAsLongAsItIsNeeded) {
    const auto tellsOfNetwork = [&] {
        for (Text* text : lobby->object().AllBelow<Text>(false))
            if (text->object().name.ends_with("BAD_NETWORK")) return true;
        return false;
    };
    // The notice of a bad network is due after about 3 seconds of real time, between the looks at
    // 2.8 and 3.2. With the game's clock stopped, a timer that runs on it would not get there.
    Clock::scale = 0;
    lobby->ShowLoading(true);
    Wait(2.8);
    EXPECT_FALSE(tellsOfNetwork());
    Wait(0.4);
    EXPECT_TRUE(tellsOfNetwork()) << "also when the game stands still";
    lobby->HideLoading();
    EXPECT_FALSE(lobby->IsLoading());

    // Tries fail as often as the notice would come.
    VX::Http::HttpRequest::post = [](const std::string&, const Form&, auto done) {
        // Each try fails after 3 seconds, just when the notice is due. If every new try began the
        // wait afresh, the notice would vanish as soon as it came.
        AfterReal(3, [=] { done({Http::Outcome::NoConnection, ""}); });
    };
    VX::Http::HttpRequest::sendHttpPostRequest("", {}, {}, VX::Http::Usual);
    int told = 0;
    // 90 looks cover 9 seconds. The first 3 pass before the notice is due, so about 60 can see it
    // at best.
    for (int looks = 0; looks < 90; looks++) {
        Wait(0.1);
        told += tellsOfNetwork();
    }
    EXPECT_GT(told, 50) << "it only flashes";
    // Drops the request that is still being tried, so that it can't bring the loading back.
    VX::Http::HttpRequest::ClearList();
    lobby->HideLoading();

    bool advert = true;
    NetworkManager::IsPurchaseProcessing = [&] { return advert; };
    lobby->ShowLoading();
    // The call to hide comes too early but isn't lost: it takes effect once the advert is over,
    // without a second call.
    lobby->HideLoading();
    Wait(0.1);
    EXPECT_TRUE(lobby->IsLoading()) << "until the advert has ended";
    advert = false;
    Wait(0.1);
    EXPECT_FALSE(lobby->IsLoading());
}

/// He would wait behind it for ever.
TEST_F(LobbyTest, NoLoadingCoversTheQuestionAboutALostConnection) {
    lobby->ShowErrorPopup(ErrorCode::ConnectionLost, [this] { lobby->ShowLoading(true); });
    Wait(0.5);
    // While the question stands, other requests can't cover it. Only his answer, which closes it,
    // lets the loading appear.
    lobby->ShowLoading(true);  // another request's
    EXPECT_FALSE(lobby->IsLoading());
    Press("OnOkRelease");
    Wait(0.5);
    EXPECT_TRUE(lobby->IsLoading()) << "his answer sends it again";
    lobby->HideLoading();
}

TEST_F(LobbyTest, ThePenBesideTheClubsNameBeginsToWrite) {
    lobby->Get<ChangeTeamLogo>().Open(false);
    Wait(0.5);
    Press("OnPen");
    EXPECT_TRUE(Input::Focused());
}

TEST_F(LobbyTest, TheBackKeyClosesAndGoesBack) {
    const auto back = [] {
        Touches::PressBack();
        Wait(0.5);
    };
    const auto hint = [] { return Find<BackBtnManager>()->object().Children()[0]->Active(); };
    Clock::scale = 3;
    lobby->OpenPopupTip("title", "text");
    Wait(0.5);
    back();
    EXPECT_FALSE(PopUpController::IsAnyOpen());
    EXPECT_FALSE(hint());
    lobby->bottomButtonTeam->Set(true);
    Wait(0.1);
    back();
    EXPECT_TRUE(lobby->bottomButtonPlay->IsOn()) << "the tab before, at the first press";
    EXPECT_FALSE(hint());
    lobby->bottomButtonTeam->Set(true);
    Wait(0.1);
    // The team tab is now the one before, so a step back during the match would show.
    lobby->bottomButtonPlay->Set(true);
    GameInfo::state = GameState::Playing;
    back();
    GameInfo::state = GameState::Ready;
    EXPECT_TRUE(lobby->bottomButtonPlay->IsOn()) << "nobody is led away from a match";
    EXPECT_TRUE(hint());
    // With the half second in back, this makes 2.5 real seconds, which are 7.5 on the clock at
    // three times the speed. The hint goes by real time and disappears before 3.5.
    Wait(2);
    EXPECT_TRUE(hint()) << "however fast a match runs";
    Wait(1);
    EXPECT_FALSE(hint());

    Tour::running = true;
    back();
    EXPECT_FALSE(hint()) << "nobody leaves a guided tour";
    Tour::running = false;
}

/// No tab is noted during the tour.
TEST_F(LobbyTest, TheBackKeyLeadsHomeFromWhereATourHasEnded) {
    // The tour runs while the team tab is opened, so that tab leaves no trace to go back along.
    // The back key then has to fall back on the play tab and not show the hint for leaving.
    Tour::running = true;
    Show("UI");
    Hub().bottomButtonTeam->Set(true);
    Wait(0.1);
    Tour::running = false;
    Wait(0.1);
    Touches::PressBack();
    Wait(0.5);
    EXPECT_TRUE(Hub().bottomButtonPlay->IsOn());
    EXPECT_FALSE(Find<BackBtnManager>()->object().Children()[0]->Active());
}

/// Pages would move behind the question otherwise.
TEST_F(LobbyTest, TheBackKeyAnswersMessages) {
    const auto back = [] {
        Touches::PressBack();
        Wait(0.5);
    };
    std::string said;
    // Makes an answer that adds its word to said, so a press that answers twice or not at all can
    // be seen.
    const auto say = [&](const char* what) { return [&said, what] { said += what; }; };
    lobby->OpenPopupMessageYesNo("sure?", say("yes "), say("no "));
    Wait(0.5);
    back();
    EXPECT_EQ(said, "no ");
    lobby->OpenPopupMessage("done", say("ok "));
    Wait(0.5);
    back();
    EXPECT_EQ(said, "no ok ");
    // The last argument adds the cross. The back key then closes the message without giving its
    // answer, while a message without a cross takes it as OK.
    lobby->OpenPopupMessage("the shop?", say("ok "), true);
    Wait(0.5);
    back();
    EXPECT_EQ(said, "no ok ") << "with a cross it is the cross that is meant";
    EXPECT_FALSE(PopUpController::IsAnyOpen());
}

TEST_F(LobbyTest, TheTabsTellWhatWaitsBehindThem) {
    const auto waits = [&] { return std::stoi(lobby->alarmPlay->GetBelow<Text>()->Get()); };
    const int before = waits();
    EXPECT_GT(before, 0) << "from the beginning";
    // The number has to be kept up to date even while the page it belongs to is hidden.
    lobby->bottomButtonPlay->Set(false);
    ASSERT_FALSE(lobby->Place<PlayPage>()->Active());
    VX::Data::GiftBox.giftCount += 2;
    lobby->UpdateAlarm();
    EXPECT_EQ(waits(), before + 2);
}

/// The lobby has asked how many there are before the mailbox is opened, and is told only then.
TEST_F(LobbyTest, AnEmptyMailboxHasNoDot) {
    VX::Http::HttpRequest::post = [](const std::string& uri, const Form&, auto done) {
        // The server counts two gifts, but the mailbox itself comes back empty. The contents are
        // the newer news, so the earlier count must not stand in the end.
        const bool counts = uri.ends_with("/getGiftCount");
        AnswerLater([=] { done({Http::Outcome::Success, counts ? R"({"count":2})" : "{}"}); });
    };
    lobby->Get<PlayPage>().CountGifts();
    lobby->Open<GiftBox>();
    Wait(1);
    EXPECT_EQ(VX::Data::GiftBox.GetGiftCount(), 0);
}

/// Its whole tile in the drawer of the play tab.
TEST_F(LobbyTest, TheWheelCanOnlyBePressedForAFreeSpin) {
    PlayPage& tab = lobby->Get<PlayPage>();
    for (const bool free : {false, true}) {
        // A time already past means that the spin is free, and one an hour ahead that it isn't.
        VX::Data::Spin.freeRemainTime = LocalTime::Now(free ? -1 : 3600);
        tab.ShowBtnMoreGroup();
        Wait(0.1);
        Press("OnSpin");
        EXPECT_EQ(tab.IsMoreOpen(), !free) << "pressed, it closes the drawer";
    }
}

TEST_F(LobbyTest, TheFirstWeeksMissionsTellWhatWaitsAndGoInTheEnd) {
    PlayPage& tab = lobby->Get<PlayPage>();
    auto& missions = VX::Data::SpecialMission;
    const auto mission = std::make_shared<VX::Data::MissionInfo>();
    mission->mission_num = 2;
    missions.list = {mission};
    missions.isActivate = true;
    missions.timeEnd = LocalTime::Now(60);
    tab.ShowBtnMoreGroup();
    // Looks for a part by its name among what is visible below the visible mission buttons.
    const auto sees = [&](const char* part) {
        for (auto* button : tab.object().AllBelow<BtnSpecialMission>(false))
            for (Element* element : button->object().AllBelow<Element>(false))
                if (element->object().name == part) return true;
        return false;
    };
    EXPECT_TRUE(sees("txtTimer"));
    EXPECT_FALSE(sees("alarm"));
    // Reaching the mission's number, 2, completes it, and that is what sets off the dot.
    mission->counter = 2;
    tab.UpdateAlarm();
    EXPECT_TRUE(sees("alarm"));

    // One second past the end of the missions, which was set to 60 seconds from now. The wait
    // after it lets the timer notice.
    Calendar::Stop(Calendar::Now() + 61);
    Wait(0.6);
    Calendar::Resume();
    EXPECT_FALSE(sees("txtTimer"));
    EXPECT_FALSE(missions.isActivate);
    // The missions outlive the test and would show up in the next one.
    missions.Clear();
}

TEST_F(LobbyTest, RewardsFlyToTheirCounter) {
    // The target rises at once from 80 to 100, but the number shown has to wait until the rewards
    // arrive.
    lobby->IncreaseTargetGem(20);
    int told = 0;
    lobby->AnimationGet(
        RewardType::Gold, {500, 500}, 3, [&] { told++; }, true);
    Wait(0.4);
    EXPECT_EQ(lobby->gem.shown, 80u) << "not before they arrive";
    Wait(2);
    EXPECT_EQ(lobby->gem.shown, 100u);
    EXPECT_EQ(told, 1);
}

TEST_F(LobbyTest, NewBadgesGoOnShow) {
    // A new badge takes an empty place, written as 0. Without one it replaces the lowest badge,
    // provided that is lower than itself: 7 pushes out 5, while 3 finds nothing below it. 8 is on
    // show already, so nothing is asked.
    const struct {
        std::vector<int> shown;
        int badge;
        std::string asked;
    } cases[] = {{{0, 12, 15}, 4, "updateBadge 4 "},
                 {{5, 8, 9}, 7, "uncheckBadge 5 updateBadge 7 "},
                 {{5, 8, 9}, 3, ""},
                 {{5, 8, 9}, 8, ""}};
    for (const auto& one : cases) {
        std::string asked;
        VX::Http::HttpRequest::post = [&](const std::string& uri, const Form& form, auto done) {
            if (uri.find("/badge/") != uri.npos)
                for (const auto& [name, value] : form.Fields())
                    if (name == "id") asked += uri.substr(uri.rfind('/') + 1) + " " + value + " ";
            // Answered later, as by a real server, so the second request of an exchange is sent
            // only after the wait has begun.
            AnswerLater([=] { done({Http::Outcome::Success, "{}"}); });
        };
        Account.badge = one.shown;
        VX::Data::Badge.SetData(Json::Parse("{\"list\":[[" + std::to_string(one.badge) + ",2,1,0]]}"));
        VX::Data::Badge.IncreaseCounter(VX::Data::BadgeMissionType::Win);
        Wait(0.5);
        EXPECT_EQ(asked, one.asked) << one.badge;
    }
}

/// As the first title does in the highest league.
TEST_F(LobbyTest, TwoBadgesOfOneMatchBothGoOnShow) {
    std::vector<int> server = {5, 8, 9};
    VX::Http::HttpRequest::post = [&](const std::string& uri, const Form& form, auto done) {
        const bool shows = uri.ends_with("/updateBadge");
        if (!shows && !uri.ends_with("/uncheckBadge"))
            return AnswerLater([=] { done({Http::Outcome::Success, "{}"}); });
        int id = 0;
        for (const auto& [name, value] : form.Fields())
            if (name == "id") id = std::stoi(value);
        // This server is strict: a badge can only go into an empty place, and only one that is on
        // show can be taken off. Anything else is refused, so requests sent in the wrong order
        // leave a different row.
        const auto place = std::ranges::find(server, shows ? 0 : id);
        if (place == server.end()) return AnswerLater([=] { done({Http::Outcome::Refused, "3001"}); });
        *place = shows ? id : 0;
        AnswerLater([=] { done({Http::Outcome::Success, "{\"badgeId\":" + std::to_string(id) + "}"}); });
    };
    Account.badge = server;
    VX::Data::Badge.SetData(Json::Parse("{\"list\":[[13,9,1,0],[17,14,1,0]]}"));
    VX::Data::Badge.IncreaseCounter(VX::Data::BadgeMissionType::Winner);
    // Earned before the first badge has had any answer. It must not count on the place of 5, which
    // goes to 13, but has to replace 8: the row goes from 5, 8, 9 over 13, 8, 9 to 13, 17, 9.
    VX::Data::Badge.IncreaseCounter(VX::Data::BadgeMissionType::WinnerLeague1);
    Wait(1);
    EXPECT_EQ(server, (std::vector{13, 17, 9}));
    // What the account remembers has to follow the answers and end up the same as on the server.
    EXPECT_EQ(Account.badge, server);
}
