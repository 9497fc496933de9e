/*
 * Lets a player claim the rewards of daily, guide, special and league missions and choose badges,
 * while requests are refused, lost or late. Clubs earn their progress by plain requests inside
 * FoundClub; then Enter opens a lobby free of popups and Claim taps a reward through the trouble.
 * ExpectTheServerToAgree compares the records here with freshly fetched ones, so a reward paid
 * twice or not at all shows up. Where a state is hard to earn, a test writes it into Data or
 * answers the request itself.
 */
#include "game/api/Account.h"
#include "game/api/AdReward.h"
#include "game/api/Built.h"
#include "game/api/League.h"
#include "game/api/Missions.h"
#include "game/api/PickupGame.h"
#include "game/api/Player.h"
#include "game/core/GameInfo.h"
#include "game/core/kuJsonTable.h"
#include "game/match/IngameInfo.h"
#include "game/match_screens/PlayPage.h"
#include "game/records/Account.h"
#include "game/records/AdReward.h"
#include "game/records/BattlePass.h"
#include "game/records/Competitions.h"
#include "game/records/League.h"
#include "game/records/Missions.h"
#include "game/records/PlayerList.h"
#include "game/shop/PopupAchieve.h"
#include "tests/play/PlayTest.h"

namespace {

namespace Data = VX::Data;
using Guide = Data::GuideMissionType;

class MissionsTest : public PlayTest {
protected:
    static void Enter(Person& person) {
        person.Find("btnRegularGame");
        person.Wait(1);
        // Closing one popup may bring up the next, so this repeats until a second has passed with
        // none open.
        while (PopUpController::IsAnyOpen()) {  // the server has an announcement on some days
            PopUpController::CloseAllPopup();
            person.Wait(1);
        }
    }
    // Begins and ends matches by request, without playing them. The two go in turns, one end for
    // each beginning; a count of 0 or less sends nothing.
    static void WinGames(int count) {
        for (; count > 0; count--) {
            Person::Ask(VX::Http::League::BeginGame, VX::Http::Possessions{28, 28, 28, 28}, int(GameType::Regular));
            Person::Ask(VX::Http::League::EndGame, 1, 80, 70, std::string());
        }
    }
    static void WatchAdverts(int count) {
        for (; count > 0; count--) Person::Ask(VX::Http::AdReward::WatchAd);
    }
    /// Impatiently, until the server has granted what it asks for.
    void Claim(Person& person, const char* button, int number, const char* request, Trouble trouble) {
        // The trouble is set up before the tap, since the tap sends the request. Lost and late
        // answers have to come right without a second tap here; just a refusal needs one.
        Disturb(request, trouble);
        person.impatient = true;
        person.Tap(button, number);
        person.impatient = false;
        Confirm(person, trouble);
        if (trouble == Refused) {
            // A button in a list stays disabled after a refusal until the list is opened again.
            // The guide's button at home has no popup around it, so there this part is skipped and
            // the tap is simply repeated.
            if (const auto list = PopUpController::curOpenPopup) {
                EXPECT_FALSE(person.Find(button, number).Get<Button>()->Interactable()) << "until it is shown anew";
                // The popup is held in list, so that the same one can be opened again after it has
                // been closed.
                list->ClosePopup();
                person.Wait(1);
                list->OpenPopup();
                person.Wait(1);
            }
            // No trouble is set up this time, so the reward must now be granted.
            person.Tap(button, number);
        }
        person.Wait(2);
        EXPECT_FALSE(person.Sees("messagePopup")) << "nothing else was refused";
    }
    static void ExpectPoints(Person& person, int points) {
        person.Wait(1);  // they fly to their gauge, which then counts
        EXPECT_EQ(person.Read("pointGaugeTxt"), Format("{0}/120", points));
    }
    static std::string Told() {
        std::ostringstream all;
        all << Data::Account.cash << " gems, " << Data::Account.money << " dollars, " << Data::DailyMission.point
            << " points, chips";
        for (const int chips : Data::Account.chip) all << " " << chips;
        // Level and done are part of the text because a claimed mission may make way for its next
        // level under the same button. Of the guide just the id is told, so tests may change its
        // counter here without upsetting the comparison.
        for (const auto& mission : Data::DailyMission.list)
            all << ", " << mission->id << " Lv" << mission->mission_lv << (mission->done ? " done" : "");
        all << ", guide " << Data::GuideMission.info.id;
        return all.str();
    }
    static void ExpectTheServerToAgree() {
        // Taken first, as the requests below overwrite the very records it reads. They renew the
        // account, the daily missions and the guide, which is all that Told draws on.
        const std::string here = Told();
        Person::Ask(VX::Http::Account::Login);
        Person::Ask(VX::Http::Account::GetInfo);
        Person::Ask(VX::Http::DailyMission::GetDailyMission);
        Person::Ask(VX::Http::GuideMission::GetGuideMission);
        EXPECT_EQ(Told(), here);
    }
};

/// He takes some one by one, the rest at once, and then the chest for their points.
TEST_F(MissionsTest, EachRewardOfTheDayIsReceivedOnce) {
    // Does enough of everything in one day that the claims below add up to the full 120 points.
    // Less work here would leave the gauge short and the chest closed.
    Person::FoundClub(folder, [] {
        Person::Ask(VX::Http::Account::Login);
        Person::Ask(VX::Http::Built::Build, 1);
        Pass(600);  // in which it makes balls
        Person::Ask(VX::Http::Built::GetAllCoin, false);
        WinGames(6);
        WatchAdverts(3);
        Person::Ask(VX::Http::PickupGame::GetInfo);
        for (int games = 0; games < 2; games++) {
            Person::Ask(VX::Http::PickupGame::BeginGame);
            Person::Ask(VX::Http::PickupGame::EndGame, 1);
        }
        // Five levels for each player, asked for one at a time.
        for (const auto& player : Data::PlayerList.list)
            for (int levels = 0; levels < 5; levels++) Person::Ask(VX::Http::Player::LevelUp, player->itemId);
    });
    Person person({folder});
    Enter(person);
    Tab().OnDailyMission();
    person.Tap("toggleLeague");
    person.Find("Main_Lang.NOT_READY_LEAGUE");
    person.Wait(0.5f);
    person.Look("85-no-league");
    person.Wait(1);
    int points = 0;
    for (const Trouble trouble : {Refused, Lost, Late}) {
        SCOPED_TRACE(trouble);
        // Added before the claim, because afterwards the front of the list may hold the next level
        // with points of its own.
        points += Data::DailyMission.list.front()->point;  // its next level takes its place
        Claim(person, "getButton", 0, "/gainDailyMissionReward", trouble);
        ExpectPoints(person, points);
        ExpectTheServerToAgree();
    }
    EXPECT_FALSE(person.Sees("pointToolTip"));
    // The stored progress of this guide mission is removed and its counter set to 0. The 1
    // expected below can then come only from the claim that follows.
    Preferences::Delete(Format("GUIDEMISSION{0}", int(Guide::GetDailyMissionReward)));
    Data::GuideMission.info.mission_type = Guide::GetDailyMissionReward;
    Data::GuideMission.info.counter = 0;
    // Claims all that is left with one tap while the answer gets lost. For the guide this counts
    // once, however many rewards it brings.
    Claim(person, "rewardButton", Person::front, "/gainAllDailyMissionReward", Lost);
    EXPECT_EQ(Data::GuideMission.info.Counter(), 1) << "the guide has asked for just that";
    ExpectPoints(person, 120);
    EXPECT_FALSE(person.Sees("redDotDaily"));
    ExpectTheServerToAgree();

    // The chest is tapped a single time although the answer is lost. It must still open, and then
    // be marked as taken and no longer react.
    Disturb("/getDailyMissionPointReward", Lost);
    person.Tap("pointChest");
    person.Tap("panelSkip");
    person.Tap("Common_Lang.CONFIRM");  // which chips there were
    person.Wait(1);
    EXPECT_EQ(person.Read("pointGaugeTxt"), kuJsonTable::getLocalData("Mission_Lang", "ACQUISITION_COMPLETED"));
    EXPECT_FALSE(person.Find("pointChest").Get<Button>()->Interactable());
    ExpectTheServerToAgree();
}

/// He claims one after the other, without reading each time what now lies under his finger.
TEST_F(MissionsTest, TheNextRewardStaysInItsPlace) {
    Person::FoundClub(folder);
    Person person({folder});
    Enter(person);
    // Makes all missions claimable here without the server knowing. It would refuse the claim, so
    // the test answers that request itself.
    for (const auto& mission : Data::DailyMission.list) mission->counter = mission->num;
    // The reply names the mission but no next level, so the mission is finished and not replaced.
    const std::string reply = R"({"missionId":)" + std::to_string(Data::DailyMission.list.front()->id) + "}";
    VX::Http::HttpRequest::post = [&](const std::string& uri, const Form& form, auto done) {
        // All other requests go the usual way, as the lobby still needs its server.
        if (!uri.ends_with("/gainDailyMissionReward")) return usual(uri, form, done);
        // Copies both done and the reply, because the answer is given after this function has
        // returned.
        AnswerLater([=] { done({Http::Outcome::Success, reply}); });  // its last level
    };
    Tab().OnDailyMission();
    person.Wait(1);
    const auto second = [&] { return person.Find("titleTxt", 1).Get<Text>()->Get(); };
    const std::string before = second();
    person.Tap("getButton", 0);
    person.WaitFor([] { return Data::DailyMission.list.front()->done; }, "reward");
    person.Wait(2);
    // The finished mission keeps its row. If it moved away, the second one would slide under the
    // finger that has just claimed the first.
    EXPECT_EQ(second(), before);
}

/// With the whole pass unlocked, the list completes the mission for pass rewards when it opens.
TEST_F(MissionsTest, WhatTheListHasCompletedShowsAtHomeToo) {
    Person::FoundClub(folder);
    Person person({folder});
    Enter(person);
    // Makes sure that the alarm seen at the end comes from opening the list and wasn't there
    // before.
    EXPECT_FALSE(person.Sees("alarmDailyMission"));
    // Set in the records here alone. Nothing at home is told of it, so the alarm depends on what
    // the list does when it opens.
    Data::BattlePass.step = int(Data::BattlePass.list.size());
    Tab().OnDailyMission();
    person.Tap("btnX");
    person.Wait(0.3f);
    EXPECT_TRUE(person.Sees("alarmDailyMission"));
}

TEST_F(MissionsTest, WhoClaimsOneInABreakSeesWhatItHasBrought) {
    Person::FoundClub(folder, [] {
        Person::Ask(VX::Http::Account::Login);
        WinGames(1);
    });
    Person person({folder});
    person.GoOnUntil([] { return GameInfo::IsPlaying(); }, "match");
    // The match has to be under way before its count is changed. Jumping to the last possession
    // then brings the break without playing all those before it.
    person.WaitFor([] { return IngameInfo::posetion > 1; }, "attack");
    IngameInfo::posetion = IngameInfo::totalPosetion;
    person.Find("men");
    person.Wait(1);
    person.Tap("men", 3);  // the break asks first
    // Remembered before the claim, which replaces the mission in the same record.
    const int mission = Data::GuideMission.info.id;
    ASSERT_EQ(person.Read("txtMissionCount"), kuJsonTable::getLocalData("Common_Lang", "CLAIM"));
    person.Tap("missionPill");
    // The reward has to show up within three seconds and may stand there for a moment only. After
    // another 2.5 the pill already shows the next mission.
    person.WaitFor([&] { return person.Read("txtMissionCount") == "+10"; }, "reward", 3);
    person.Look("60-claimed");
    person.Wait(2.5f);
    EXPECT_EQ(Data::GuideMission.info.id, mission + 1);
    EXPECT_EQ(person.Read("txtMissionCount"), "0/10") << "the next one";
}

TEST_F(MissionsTest, TheGuidePaysOnceAndLeadsOn) {
    Person::FoundClub(folder, [] {
        Person::Ask(VX::Http::Account::Login);
        WinGames(1);
    });
    Person person({folder});
    Enter(person);
    // Each round claims another mission, since a claim leads on to the next one. What has to be
    // done therefore depends on the type that is up at the moment.
    for (const Trouble trouble : {Refused, Lost, Late}) {
        SCOPED_TRACE(trouble);
        const int mission = Data::GuideMission.info.id;
        // Levels the players by request and leaves the counter alone, unlike the branch below,
        // which raises it by hand.
        if (Data::GuideMission.info.mission_type == Guide::UpgradePlayer) {
            for (const auto& player : Data::PlayerList.list)
                Person::Ask(VX::Http::Player::LevelUpCount, player->itemId, 1);
        } else {
            // For this mission the building is really built on the server as well, before the
            // counter here goes up.
            if (Data::GuideMission.info.mission_type == Guide::Build1) Person::Ask(VX::Http::Built::Build, 1);
            Data::GuideMission.IncreaseCounter(Data::GuideMission.info.mission_type, 1);  // he has done it
        }
        Claim(person, "btnReward", Person::front, "/gainGuideMissionReward", trouble);
        // Exactly one step further, whatever the trouble was. A claim carried out twice would have
        // skipped a mission.
        EXPECT_EQ(Data::GuideMission.info.id, mission + 1);
        EXPECT_TRUE(person.Sees("btnMove"));
        ExpectTheServerToAgree();
    }
    // Pairs a kind of mission with something that must be on the screen after "btnMove" was
    // tapped. The first is a plain int, which allows Build1 + 1 for a later building.
    const std::pair<int, const char*> ways[] = {
        {Guide::UpgradePlayer, "teamPage"},  {Guide::GotoTactics, "popupTactics"},
        {Guide::GotoSetplay, "pageSetPlay"}, {Guide::GotoOptions, "pageTeamOption"},
        {Guide::GetBall, "builtObject"},     {Guide::Build1 + 1, "builtObject"},
        {Guide::Train1, "popupBuilt"},       {Guide::GetDailyMissionReward, "popupDailyMission"},
        {Guide::UseAutoSkill, "popupAuto"},  {Guide::UseClutchMode, "popupAuto"},
        {Guide::PlayRegular, "startMenu"},   {Guide::PlayPickup, "frontPagePickupGame"},
        {Guide::UseSpeedUp, "popupAuto"},
    };
    Tab().EnableAutoSkill();  // he has used both before he is asked to
    Data::AdReward.speedUpFree = 0;
    Data::AdReward.speedUpKept = 600;
    for (const auto& [mission, place] : ways) {
        SCOPED_TRACE(place);
        // The mission is written straight into the record, so the ways can be tried one after the
        // other without earning them. UpdateGuideMission must follow, or the button would still
        // belong to the previous one.
        Data::GuideMission.info = {1, mission, 1000, 2, 10, 0};
        Tab().UpdateGuideMission();
        person.Tap("btnMove");
        person.Find(place);
        person.Wait(1);
        // Clears the way home for the next round. Popups go first, as they would lie over the
        // button at the bottom.
        PopUpController::CloseAllPopup();
        person.Tap("bottomButtonPlay");
        Tab().MovePage(PlayPageFlow::MainPage);
    }
}

/// They are gems, chips and a hat.
TEST_F(MissionsTest, AYoungClubTakesItsRewards) {
    // Set before the club is founded, so that the days counted below start with its first one.
    GoTo(0);
    Person::FoundClub(folder, [] {
        for (int day = 0; day < 4; day++) {
            GoTo(day);
            Person::Ask(VX::Http::Account::Login);
            Person::Ask(VX::Http::Account::GetInfo);
            // Days 0 and 1 are just logins. Days 2 and 3 fetch the missions before the matches and
            // bring six wins each, twelve in all.
            if (day < 2) continue;  // from the third one on wins count
            Person::Ask(VX::Http::SpecialMission::GetMission);
            WinGames(6);
        }
    });
    Person person({folder});
    Enter(person);
    person.Tap("bottomButtonBuilt");
    person.Tap("bottomButtonPlay");
    person.Wait(1);
    Tab().OnSpeicalButtonCall();
    // Rows are claimed out of order, each with another trouble. Row 3 brings the chips, which open
    // a popup of their own over the list.
    const std::pair<int, Trouble> claims[] = {{0, Refused}, {3, Late}, {1, Lost}};
    for (const auto& [row, trouble] : claims) {
        SCOPED_TRACE(row);
        Claim(person, "getButton", row, "/gainSpecialMissionReward", trouble);
        if (row == 3) {
            person.Tap("panelSkip");
            person.Find("popupBuyChipResult");
            person.Wait(1);
            person.PressBack();  // back to the town, which closes all popups
            person.Find("builtObject");
            Tab().OnSpeicalButtonCall();
            person.Wait(1);
        }
        // A claimed row stays where it is, disabled and marked as taken. That is why fixed row
        // numbers can be used throughout.
        EXPECT_FALSE(person.Find("getButton", row).Get<Button>()->Interactable());
        EXPECT_EQ(person.Find("getButton", row).GetBelow<Text>()->Get(),
                  kuJsonTable::getLocalData("Mission_Lang", "SPC_MISSION_TAKEN"));
        ExpectTheServerToAgree();
    }
}

TEST_F(MissionsTest, AHatIsMarkedAsClaimedOnceItsChipsAreTaken) {
    Person::FoundClub(folder);
    Person person({folder});
    Enter(person);
    // League and missions exist only in the records here, so the claim can't go to the server and
    // is answered below.
    Data::League.league = 5;
    Data::LeagueMission.SetData(Json::Parse(R"({"list":[[1,1,12,2,40,0,5,0],[2,5,3,7,1,2,3,0]]})"));
    VX::Http::HttpRequest::post = [this](const std::string& uri, const Form& form, auto done) {
        if (!uri.ends_with("/gainLeagueMissionReward")) return usual(uri, form, done);
        // Names mission 2, the one in the second row, which is tapped further down. Being a
        // literal, the text outlives this function and the pointer may be copied into the later
        // answer.
        const char* chips = R"({"missionId":2,"chestId":2,"ticket2":[{"reward":{"type":6,"value":3,"param":2}}]})";
        AnswerLater([=] { done({Http::Outcome::Success, chips}); });
    };
    Tab().OnLeagueMission();
    person.Find("popupLeagueMission");
    person.Tap("getButton", 1);  // each stays in its place, whatever can be claimed
    person.Tap("panelSkip");
    person.Tap("Common_Lang.CONFIRM");
    person.Wait(1);
    // Checked after the chips have been shown and confirmed, since the list must be brought up to
    // date beneath that popup.
    EXPECT_EQ(person.Find("getButton", 1).GetBelow<Text>()->Get(),
              kuJsonTable::getLocalData("Mission_Lang", "SPC_MISSION_TAKEN"));
}

/// The choice is sent when the popup closes, however that is done.
TEST_F(MissionsTest, ABadgeGoesOnShow) {
    Person::FoundClub(folder, [] {
        Person::Ask(VX::Http::Account::Login);
        WatchAdverts(20);
    });
    // Logs in again before reading, so the result is what the server has kept and not what the
    // popup has left in the records.
    const auto stored = [] {
        Person::Ask(VX::Http::Account::Login);
        return Data::Account.badge;
    };
    Person person({folder});
    Enter(person);
    Hub().Open<PopupAchieve>();
    // One badge is on show from the start. The second fills the last place, and a tap on the third
    // changes nothing.
    EXPECT_TRUE(person.Read("txtSelectingCount").find("1 / 2") != std::string::npos);
    person.Tap("list", 1);
    EXPECT_TRUE(person.Read("txtSelectingCount").find("2 / 2") != std::string::npos);
    person.Tap("list", 2);
    EXPECT_TRUE(person.Read("txtSelectingCount").find("2 / 2") != std::string::npos) << "that one isn't earned yet";
    person.PressBack();
    // The first badge was there already and the second has just been chosen; the third place stays
    // 0.
    EXPECT_EQ(stored(), (std::vector{1, 2, 0}));

    Hub().Open<PopupAchieve>();
    // Takes a chosen badge away again and closes with the other button. The server must keep both,
    // so a choice with a gap isn't stored.
    person.Tap("list", 0);
    person.Tap("btnX");
    person.Wait(1);
    EXPECT_EQ(stored(), (std::vector{1, 2, 0})) << "an empty place would help nobody";
}

/// For the eyes: PLAY_PICTURES=folder keeps these screens.
TEST_F(MissionsTest, MissionsCanBeLookedAt) {
    if (!std::getenv("PLAY_PICTURES")) GTEST_SKIP();
    GoTo(0);
    Person::FoundClub(folder, [] {
        WatchAdverts(20);
        for (int day = 0; day < 3; day++) {  // from the third one on there are missions for young clubs
            GoTo(day);
            Person::Ask(VX::Http::Account::Login);
            Person::Ask(VX::Http::Attendance::GetInfo);
        }
        WinGames(3);
    });
    // Once from left to right and once from right to left, with the same club and a new player
    // each time.
    for (const char* language : {"EN", "AR"}) {
        Person person({folder, language, 540, 960});
        Enter(person);
        person.Look("80-guide");
        Tab().OnDailyMission();
        person.Wait(1);
        person.Look("81-daily");
        // The league's list is filled here, with missions at different stages, so that one picture
        // shows them side by side. Nothing is claimed, so the server needn't know them.
        Data::League.league = 5;
        Data::LeagueMission.SetData(
            Json::Parse(R"({"list":[[1,1,12,2,40,0,12,0],[2,2,10,2,30,0,10,1],[3,3,3,2,30,0,1,0],
                                                           [4,4,3,2,30,0,0,0],[5,5,200,7,1,3,150,0]]})"));
        // The list was opened before these missions existed. It is closed and opened again so that
        // it takes them in.
        person.Tap("btnX");
        Tab().OnDailyMission();
        person.Tap("toggleLeague");
        person.Wait(1);
        person.Look("82-league");
        person.Tap("btnX");
        Tab().OnSpeicalButtonCall();
        person.Wait(1);
        person.Look("83-special");
        PopUpController::CloseAllPopup();
        Hub().Open<PopupAchieve>();
        person.Wait(1);
        person.Look("84-badges");
    }
}

}  // namespace
