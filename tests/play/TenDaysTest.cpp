/*
 * Plays a new club through ten game days in a row and compares its books at the end of each. A
 * fresh Person on the same folder starts each day, so what was stored the evening before is what
 * the next morning finds. The helpers then run in a set order: gift, signing or mail, free things,
 * match, training, pass rewards, missions. They hand over to each other in the lobby, so a new
 * helper has to close what it opens. Apart from the folder, the fixture carries just the signed
 * player's id from day to day.
 */
#include "game/api/Gifts.h"
#include "game/core/GameProperty.h"
#include "game/court_player/Player.h"
#include "game/match/IngameInfo.h"
#include "game/match_screens/PlayPage.h"
#include "game/records/Account.h"
#include "game/records/BattlePass.h"
#include "game/records/League.h"
#include "game/records/Mail.h"
#include "game/records/Missions.h"
#include "game/records/PlayerList.h"
#include "game/records/Shop.h"
#include "game/team/PopupPlayer.h"
#include "game/team/TeamPage.h"
#include "tests/play/PlayTest.h"

namespace {

namespace Data = VX::Data;

/// A club's first days, lived like a player does. Whatever he gets and spends, he and the server agree every evening.
class TenDaysTest : public PlayTest {
protected:
    /// The first one is a Monday: on Sundays most clubs don't play.
    TenDaysTest() {
        // The day is set before the club is founded, so that the founding already falls on day 0.
        GoTo(0);
        Person::FoundClub(folder);
    }
    // Play switches this on and leaves it on for the days that follow. The properties are reached
    // through a static call and outlive the fixture, so tests that run later would get the short
    // matches, too.
    ~TenDaysTest() override { GameInfo::Property()->useTestForceTotalPosetion = false; }

    static void Sleep() { Pass(aDay); }
    // Meant for the second day onwards. It leaves him wherever the gift's popups have closed,
    // which is why the test calls GoHome next.
    static void CheckIn(Person& person) {
        person.GoOnUntil([&] { return person.Sees("btnGet"); }, "day's gift");
        person.Tap("btnGet");
        person.Find("popupAttendanceTomorrow");
        person.Tap("Common_Lang.CONFIRM");
        person.Wait(1);
    }
    // The draw has to be on the screen already. It waits until the result is gone, because the
    // callers tap something on the page below right afterwards.
    static void OpenHat(Person& person) {
        person.Tap("panelSkip");
        person.Tap("Common_Lang.CONFIRM");  // which chips there were
        person.WaitFor([&] { return !person.Sees("popupBuyChipResult"); }, "end of the hat");
        person.Wait(1);
    }
    // Begins at home and ends on the play tab. It takes the free reward, one turn of both wheels
    // and the free hat.
    static void TakeWhatIsFree(Person& person) {
        person.Tap("Main_Lang.MAIN_PAGE_04");
        person.Tap("freeButton");
        Close(person, "popupFreeReward");

        person.Tap("btnSpinofWheel");
        person.Tap("btnStart");
        person.Tap("noThanksBtn");
        person.Tap("btnGemStart");  // the second wheel turns for an advert
        person.Wait(1);
        if (!Data::Account.IsSkipRewardAds()) {  // as clubs with a better pass do
            person.Tap("Shop_Lang.AD_WATCH");
            person.Find("txtEarned");
            person.Tap("btnClose");
        }
        // The same button as before, now after the second wheel. The page has to be gone before
        // the tabs at the bottom can be tapped.
        person.Tap("noThanksBtn");
        person.WaitFor([&] { return !person.Sees("spinPage"); }, "end of the wheel");

        person.Tap("bottomButtonShop");
        person.Tap("panelFree");
        OpenHat(person);
        person.Tap("bottomButtonPlay");
    }
    /// A code from a friend comes as a parcel.
    static void ReadMail(Person& person, const char* code) {
        // The code goes straight to the server as a request. He then opens the parcel in the mail
        // as usual.
        Person::Ask(VX::Http::GiftBox::GetCodeGift, code);
        person.Tap("Main_Lang.MENU_SUB_008");
        person.Tap("btn", 0);
        person.WaitFor([] { return Data::GiftBox.list.empty(); }, "end of the parcel");
        Close(person, "giftBoxPopup");
    }
    /// The first chips of the best hat suffice for the third player in the draft. He begins the next match.
    static int SignAPlayer(Person& person) {
        person.Tap("bottomButtonShop");
        person.Tap("panelPrice");
        person.Tap("ButtonPosition");
        OpenHat(person);
        // Index 2 is the same place that is tapped in the list below, counted from zero. The id is
        // read before the purchase, while the offer is sure to be there.
        const int id = Data::Shop.draftTable[2]->itemId;
        person.Tap("draftList", 2);
        person.Tap("btnBuyPosition");
        person.Tap("tabToContinue");
        person.WaitFor([&] { return !person.Sees("pageRankUp"); }, "end of the page");
        PutFirst(person, id);
        person.Tap("bottomButtonPlay");
        return id;
    }
    /// Plays one match, or all six of the day, one after the other.
    void Play(Person& person, bool all) {
        // The starter is checked as soon as the match runs, which shows that PutFirst has reached
        // it. The possessions are cut to two only after that, and so few of them keep the wait for
        // the result within its limit.
        person.GoOnUntil([] { return GameInfo::IsPlaying(); }, "match");
        EXPECT_EQ(Match().me.players[0]->data->itemId, signedPlayer);
        GameInfo::Property()->useTestForceTotalPosetion = true;
        GameInfo::Property()->testTotalPosetion = 2;
        person.WaitFor([&] { return person.Sees("btnConfirm"); }, "result", 1000);  // overtimes aren't short
        if (!all) {
            person.GoOnUntil([&] { return person.Sees("btnGameStart"); }, "next match");
            Tab().MovePage(PlayPageFlow::MainPage);
        }
        GoHome(person);
    }
    /// Until the day's dollars are spent.
    static void TrainStarters(Person& person) {
        person.Tap("bottomButtonTeam");
        person.Wait(1);
        Hub().Get<TeamPage>().OnUpgradeAll();
        person.Tap("txtYesNo_Yes");
        person.WaitFor([&] { return person.Sees("btnOk"); }, "end of the training", 600);
        person.Tap("btnOk");
        person.Wait(1);
        person.Tap("bottomButtonPlay");
    }
    static void TakePassRewards(Person& person) {
        person.Tap("bottomButtonShop");
        // The second toggle belongs to the pass.
        person.Tap("toggleBtnArr", 1);
        person.Wait(1);
        if (PopUpController::IsAnyOpen()) Close(person, "popupallBattlePass");
        // Steps count from one and the list from zero, so the step has to be at least 1 here.
        const size_t step = size_t(Data::BattlePass.step) - 1;
        constexpr size_t tracks = 3;
        // The items run through three tracks for each step, with the free one first. At step 4 the
        // index is 3 and the item is 3 * 3 = 9. A reward that he already has is left alone, and
        // the wait below then ends at once.
        if (!Data::BattlePass.list[step]->freeReward) person.Tap("items", int(step * tracks));
        person.WaitFor([&] { return Data::BattlePass.list[step]->freeReward; }, "reward");
        person.Wait(1);
        if (person.Sees("popupBuyChipResult")) person.Tap("Common_Lang.CONFIRM");
        person.Tap("bottomButtonPlay");
    }
    static void ClaimMissions(Person& person) {
        Tab().OnDailyMission();
        person.Find("rewardButton");
        person.Wait(1);
        // The button is there even when there is nothing to claim, so its state decides. The three
        // seconds give the new points time to arrive before the chest is looked at.
        if (person.Find("rewardButton").Get<Button>()->Interactable()) {
            person.Tap("rewardButton");
            person.Wait(3);
        }
        if (person.Find("pointChest").Get<Button>()->Interactable()) {
            person.Tap("pointChest");
            OpenHat(person);
        }
        Close(person, "popupDailyMission");
    }

    // Puts everything that has to agree into one line, so that a single differing number shows up
    // in the comparison. The men come in the order of the list, so another order counts as a
    // difference.
    static std::string Books() {
        std::ostringstream all;
        all << Purse() << ", step " << Data::BattlePass.step << " with " << Data::BattlePass.point
            << ", mission points " << Data::DailyMission.point << ", games " << Data::League.playCountRegularToday
            << ", level " << Data::Account.level << ", men";
        for (const auto& player : Data::PlayerList.list) all << " " << player->itemId << ":" << player->exp;
        return all.str();
    }

    // Set on the first day before the first match; Play expects this man in the first place from
    // then on.
    int signedPlayer = 0;
};

TEST_F(TenDaysTest, TheBooksAgreeEveryEvening) {
    for (int today = 1; today <= 10; today++) {
        SCOPED_TRACE(today);
        Person person({folder});
        if (today > 1) CheckIn(person);
        GoHome(person);
        if (today == 1) signedPlayer = SignAPlayer(person);
        if (today == 2) ReadMail(person, "BUZZER");
        TakeWhatIsFree(person);
        // The button is dead when the club has no game, as can happen on day 7, the Sunday.
        if (person.Find("btnRegularGame").Get<Button>()->Interactable()) Play(person, today == 1);
        TrainStarters(person);
        TakePassRewards(person);
        ClaimMissions(person);
        // Only the first day, with all its matches, has to bring enough points for the chest.
        EXPECT_TRUE(today > 1 || Data::DailyMission.pointRewardGained) << "he has done all he could";
        ExpectAgreement(Books);
        Sleep();
    }
}

}  // namespace
