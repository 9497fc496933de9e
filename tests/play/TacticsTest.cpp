/*
 * Plays a club's tactics and set plays by taps and compares three views of them: what the screen
 * shows, what the client's records hold, and what the server tells when asked again. The tests
 * found a club in the fixture's folder and start a Person on it; a second Person on the same
 * folder meets the same club after a restart. Trouble on the way to the server is arranged just
 * before the tap that sends the request. The account level is raised in the client's record alone,
 * so it must be written again once the account has been loaded anew.
 */
#include "game/api/Account.h"
#include "game/api/Gifts.h"
#include "game/api/Lineup.h"
#include "game/api/Shop.h"
#include "game/core/kuJsonTable.h"
#include "game/match/IngameInfo.h"
#include "game/records/Account.h"
#include "game/records/Inventory.h"
#include "game/records/Reward.h"
#include "game/team/PageSetPlay.h"
#include "game/team/PopupTactics.h"
#include "tests/play/PlayTest.h"

namespace {

namespace Data = VX::Data;

/// How a club plays: its tactics and set plays.
class TacticsTest : public PlayTest {
protected:
    static void Enter(Person& person) {
        person.Find("btnRegularGame");
        person.Wait(1);
        person.Tap("bottomButtonTeam");
        Data::Account.level = 30;  // where all tactics are open
    }
    // The half second after the popup is gone keeps the next tap or back key from coming while the
    // screen still changes.
    static void WaitForEnd(Person& person, const char* popup) {
        person.WaitFor([&] { return !person.Sees(popup); }, std::string("end of ") + popup);
        person.Wait(0.5f);
    }
    static void Close(Person& person, const char* popup) {
        person.Tap("btnX");
        WaitForEnd(person, popup);
    }
    /// Presses it until the server has granted what it asks for.
    void Press(Person& person, const char* button, const char* request, Trouble trouble) {
        // The trouble has to be arranged before the tap, since the tap is what sends the request.
        // Only a refusal needs a second tap: the first one has changed nothing then, while a lost
        // or late answer belongs to a request that still gets through.
        Disturb(request, trouble);
        person.Tap(button);
        Confirm(person, trouble);
        if (trouble == Refused) person.Tap(button);
        person.Wait(0.5f);
    }

    // Puts the client's records into one line, so that two moments can be compared as strings and
    // a failure shows what differs. A star marks a set play in use: "2* 1" is one of level 2 in
    // use and one of level 1 that is not.
    static std::string Told() {
        std::ostringstream all;
        all << "attack " << TacticsOffense::tacticsOffenseId << ", defence " << TacticsDefense::tacticsDefenseId
            << ", levels";
        for (const auto& tactic : TacticsOffense::list) all << " " << tactic->level;
        all << ", set plays";
        for (const auto& play : Data::SetPlay.list) all << " " << play->level << (play->used ? "*" : "");
        all << ", coins " << Data::Inventory.GetNum(Data::RewardType::TacticsCoin) << " "
            << Data::Inventory.GetNum(Data::RewardType::SetplayCoin);
        return all.str();
    }
    // Loads the records anew, so that Told() afterwards repeats the server's view and no longer
    // what the client has worked out for itself.
    static void AskAll() {
        Person::Ask(VX::Http::Account::Login);
        Person::Ask(VX::Http::Account::GetInfo);
        Person::Ask(VX::Http::Inventory::List);
        Person::Ask(VX::Http::Tactics::List);
    }
};

/// He has seen what the rival plays, and is back at the same page when he has chosen.
TEST_F(TacticsTest, TheyCanBeChosenRightBeforeAMatch) {
    Person::FoundClub(folder);
    Person person({folder});
    person.GoOnUntil([&] { return person.Sees("btnGameStart"); }, "page before a match");
    person.Wait(1);
    Data::Account.level = 30;
    person.Tap("meTacticDefName");
    // The popup has a tab for each kind, and PopupTactics::defense is the index of its toggle. A
    // tap on the defence must not open the attack.
    EXPECT_TRUE(person.Find("toggleBtnArr", PopupTactics::defense).Get<Toggle>()->IsOn()) << "what he has tapped";
    person.PressBack();
    person.Tap("meTacticOffName");
    person.Find("popupTactics");
    // Rows count from 0 and tactics from 1, so row 2 is tactic 3, which both the page and the
    // match must show below.
    person.Tap("list", 2);
    person.Tap("btnUse");
    WaitForEnd(person, "popupTacticsDetailOff");
    person.PressBack();
    EXPECT_TRUE(person.Sees("btnGameStart"));
    EXPECT_EQ(person.Read("meTacticOffName"), TacticsOffense::Get(3)->NAME());
    EXPECT_EQ(Match().me.tacticsOffenseId, 3);
}

/// Whatever becomes of the first try, the next match is played as it was chosen, and so is one on another day.
TEST_F(TacticsTest, ClientAndServerAgreeAfterAnyTrouble) {
    // Three rounds of upgrades cost more than a new club can count on, so it buys in the chip shop
    // while it is being founded.
    Person::FoundClub(folder, [] {
        for (const int coins : {5, 6}) Person::Ask(VX::Http::Shop::BuyChipShopRenewal, coins, 1);
    });
    std::string left;
    {
        Person person({folder});
        Enter(person);
        for (const Trouble trouble : {Refused, Lost, Late}) {
            SCOPED_TRACE(trouble);
            // The sums here rest on Refused, Lost and Late counting 0, 1, 2 in this order. The
            // rounds choose rows 1, 2 and 3, which are tactics 2, 3 and 4, so each choice differs
            // from the one before and a lost one is noticed.
            const int other = 1 + trouble;  // row, from 0
            person.Tap("tacticsOffense");
            person.Tap("list", other);
            Press(person, "Main_Lang.BTN_USE", "/updateTacticsOff", trouble);
            WaitForEnd(person, "popupTacticsDetailOff");
            person.Tap("list", other);
            EXPECT_FALSE(person.Find("btnUse").Get<Button>()->Interactable()) << "it is in use";
            Close(person, "popupTacticsDetailOff");
            person.Tap("Team_Lang.TACTICS_TAB_DEF");
            person.Tap("list", other);
            Press(person, "Main_Lang.BTN_USE", "/updateTacticsDef", trouble);
            WaitForEnd(person, "popupTacticsDetail");
            // Row 0 is never the one chosen above, so its level tells of upgrades alone. It gains
            // one each round: 2, 3, then 4. A request that was repeated after a lost answer and
            // counted twice would show here.
            person.Tap("Team_Lang.TACTICS_TAB_OFF");
            person.Tap("list", 0);
            Press(person, "btnUpgrade", "/tacticslvup", trouble);
            Close(person, "popupTacticsDetailOff");
            person.PressBack();
            WaitForEnd(person, "popupTactics");
            EXPECT_EQ(TacticsOffense::list[0]->level, 2 + trouble);
            // The icons are named by kind and tactic: after the first round, with row 1 chosen,
            // they are "attack-2" and "defence-2".
            for (const auto& [icon, kind] : {std::pair("tacticsOffense", "attack"), {"tacticsDefense", "defence"}})
                EXPECT_EQ(person.Find(icon).Get<Image>()->PictureName(), Format("{0}-{1}", kind, other + 1));

            // Row 0 goes out of use and back again, from two plays to one and to two, so the next
            // round starts with the same count.
            person.Tap("btnSetPlay");
            person.Tap("list", 0);
            Press(person, "txtBtnUsed", "/setplayunused", trouble);
            WaitForEnd(person, "popupSetPlay");
            EXPECT_EQ(person.Read("txtSetPlayCount"), "1/5");
            person.Tap("list", 0);
            Press(person, "txtBtnUsed", "/setplayused", trouble);
            WaitForEnd(person, "popupSetPlay");
            EXPECT_EQ(person.Read("txtSetPlayCount"), "2/5");
            // The rounds raise rows 0, 1 and 0. Row 0 alone takes 3 + 5 = 8 of the ten coins a new
            // club has, before row 1 asks for its own.
            person.Tap("list", trouble % 2);
            Press(person, "btnUpgrade", "/setplaylvup", trouble);
            Close(person, "popupSetPlay");
            person.PressBack();
            WaitForEnd(person, "pageSetPlay");

            // Told() has to be read before AskAll(), which overwrites the records. Taken
            // afterwards, it would compare the server with itself.
            const std::string here = Told();
            AskAll();
            EXPECT_EQ(Told(), here);
            // AskAll() has loaded the account, and the next round needs the high level again.
            Data::Account.level = 30;
        }
        left = Told();
        // After the last round row 3 is in use, which is tactic 4. Row 0 has risen three times
        // from level 1, and row 1 not at all.
        EXPECT_TRUE(left.starts_with("attack 4, defence 4, levels 4 1")) << left;
        person.Tap("bottomButtonPlay");
        person.GoOnUntil([] { return GameInfo::IsPlaying(); }, "match");
        EXPECT_EQ(Match().me.tacticsOffenseId, 4);
        EXPECT_EQ(Match().me.tacticsDefenseId, 4);
    }
    // The first Person has ended with its block. Nothing is asked for by hand this time: the start
    // of the game itself must bring everything back.
    Person person({folder});
    person.WaitFor([] { return Find<MainUIManager>(); }, "lobby", 60);
    EXPECT_EQ(Told(), left);
}

/// Two of its three plays are in use.
TEST_F(TacticsTest, APlaceIsVacantWhenTheClubHasAPlayForIt) {
    Person::FoundClub(folder);
    Person person({folder});
    Enter(person);
    // Three plays less the two in use leave one for a vacant place, so a second vacant place must
    // not appear. The list is cut before the page opens and reads it.
    Data::SetPlay.list.resize(3);
    Hub().Get<PageSetPlay>().Open();
    person.Wait(1);
    EXPECT_TRUE(person.Sees("panelPlay", 1));
    EXPECT_TRUE(person.Sees("imgVacnt", 0));
    EXPECT_FALSE(person.Sees("imgVacnt", 1));
}

/// Ten coins are two levels, of three and five.
TEST_F(TacticsTest, AHeldButtonRaisesASetPlayAsFarAsTheCoinsGo) {
    Person::FoundClub(folder);
    Person person({folder});
    Enter(person);
    Hub().Get<PageSetPlay>().Open();
    person.Tap("list", 0);
    // The hold lasts longer than the coins do: from level 1 it pays 3 and 5, which leaves 10 - 8 =
    // 2 at level 3, and the next try meets the refusal.
    Hold(person, "btnUpgrade", 3);
    EXPECT_EQ(person.Read("txtLv"), "LV 3");
    EXPECT_EQ(person.Read("txtCoin"), "2");
    const std::string tooFew = kuJsonTable::getLocalData("OS_error_Lang", ErrorCode::PlayCoinsShort);
    EXPECT_EQ(person.Read("messageTxt"), tooFew) << "the third one was refused";
    person.Tap("Common_Lang.CONFIRM");
    // A single tap with too few coins gives the same message, but this time with a question whose
    // yes leads to the shop.
    person.Tap("btnUpgrade");
    EXPECT_EQ(person.Read("messageTxt"), tooFew);
    person.Tap("Common_Lang.YES");
    person.Wait(1.5f);
    // An open shop isn't enough: the button of entry 4, counted from 0, must be where he can touch
    // it.
    EXPECT_TRUE(person.Find("chipshopList", 4).GetBelow<Button>()->IsInReach()) << "the chip shop sells them";
}

/// By the back key, while the server is still at it.
TEST_F(TacticsTest, ClosingUnderTheFingerLosesNoLevel) {
    Person::FoundClub(folder);
    Person person({folder});
    Enter(person);
    Hub().Get<PageSetPlay>().Open();
    person.Tap("list", 0);
    person.Wait(0.5f);
    Disturb("/setplaylvup", Late);
    // The finger stays down across the back key and the closing of the popup, and is lifted only
    // after Confirm().
    Touches::Down(0, person.Find("btnUpgrade").Get<Element>()->Middle());
    person.Wait(1);
    Touches::PressBack();
    WaitForEnd(person, "popupSetPlay");
    Confirm(person, Late);
    Touches::Up(0);
    person.Wait(1);
    const std::string here = Told();
    // Exactly one level: the request that was under way counts, and the finger still resting there
    // has not bought another.
    EXPECT_EQ(Data::SetPlay.list[0]->level, 2);
    person.Tap("list", 0);
    EXPECT_EQ(person.Read("txtLv"), "LV 2");
    Hold(person, "btnUpgrade", 0.1f);
    EXPECT_EQ(person.Read("txtLv"), "LV 3") << "the button still works";
    // The level on the screen could be the client's own belief, so the server is asked before the
    // last check.
    AskAll();
    EXPECT_EQ(Data::SetPlay.list[0]->level, 3);
}

/// For the eyes: PLAY_PICTURES=folder keeps these screens in each language and size.
TEST_F(TacticsTest, TacticsCanBeLookedAt) {
    if (!std::getenv("PLAY_PICTURES")) GTEST_SKIP();
    Person::FoundClub(folder);
    OnEachScreen([&](const Person::Device& device) {
        Person person(device);
        Enter(person);
        // This replaces the 30 that Enter() has set, low enough for the picture of a locked
        // defence.
        Data::Account.level = 9;
        Hub().Get<PopupTactics>().Open(PopupTactics::offense);
        person.Wait(1);
        person.Look("70-tactics");
        person.Tap("list", 1);
        person.Wait(1);
        person.Look("71-attack");
        person.Tap("btnX");
        person.Tap("Team_Lang.TACTICS_TAB_DEF");
        person.Tap("list", 4);
        person.Wait(1);
        person.Look("72-locked-defence");
        person.Tap("btnX");
        Hub().Get<PopupTactics>().Close();
        Hub().Get<PageSetPlay>().Open();
        person.Wait(1);
        person.Look("73-set-plays");
        person.Tap("list", 0);
        person.Wait(1);
        // The picture is taken with the finger down, and the finger is lifted afterwards so that
        // the next screen doesn't begin with a touch.
        Touches::Down(0, person.Find("btnUpgrade").Get<Element>()->Middle());
        person.Wait(0.2f);
        person.Look("74-held");
        Touches::Up(0);
    });
}

}  // namespace
