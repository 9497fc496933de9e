/*
 * Plays through the lobby as a user would, by tapping, waiting and reading what the screen shows.
 * A club is founded in the fixture's folder first, then a Person starts the game on it and goes to
 * the lobby; the other order would leave nothing to load. Person reaches things by name, while
 * Touch and WayBack work on the controls themselves, so a test can leave whatever page has opened
 * without knowing which it is. The records under VX::Data belong to the running game too: a test
 * writes to them, has the page look again and checks what becomes of it. The waits between steps
 * let the game run on, so that pages and popups can come and go before the next tap. Two tests
 * make pictures or sound for people to judge and skip themselves unless their environment variable
 * is set.
 */
#include "engine/canvas/Controls.h"
#include "engine/core/Touches.h"
#include "game/core/GameInfo.h"
#include "game/core/kuJsonTable.h"
#include "game/home/PanelMainPage.h"
#include "game/lobby/MainUIManager.h"
#include "game/lobby/SmallPopups.h"
#include "game/match/IngameInfo.h"
#include "game/match_screens/PlayPage.h"
#include "game/people/PlayerCard.h"
#include "game/records/Account.h"
#include "game/records/Competitions.h"
#include "game/records/Mail.h"
#include "game/records/PlayerList.h"
#include "game/records/Reward.h"
#include "game/records/Spin.h"
#include "game/team/ChangeTeamLogo.h"
#include "game/team/PopupPlayer.h"
#include "game/team/SquadInfo.h"
#include "tests/play/PlayTest.h"

namespace {

// Adds what is needed for controls that are known by their effect and not by a name: WayBack picks
// the one that leads back, and Touch presses it.
class LobbyTest : public PlayTest {
protected:
    // The press goes to a point of the screen and not to the control, so it meets whatever lies
    // over the control's middle, as a finger would. The game runs between down and up and once
    // more afterwards; without these waits both events would fall into the same moment.
    static void Touch(Person& person, const Control& control) {
        Touches::Down(0, control.Get<Element>()->Middle());
        person.Wait(0.1f);
        Touches::Up(0);
        person.Wait(0.1f);
    }
    /// The arrow, the cross or the "no" in front.
    static Control* WayBack() {
        // Goes through all controls and keeps the last match instead of stopping at the first, so
        // with several open layers the one that comes latest in the trees wins. A prefix is
        // enough, so a handler called OnCloseSomething counts as well. The result is null when
        // nothing leads back, which a caller has to rule out before it dereferences it.
        Control* found = nullptr;
        for (Object* root : World::roots)
            for (Control* control : root->AllBelow<Control>(false))
                for (auto& call : control->press)
                    for (const char* back : {"OnBack", "OnClose", "OnCancel"})
                        if (call.operation->name.starts_with(back)) found = control;
        return found;
    }
};

/// Whatever is pressed at home, something happens, and the same way leads back.
TEST_F(LobbyTest, HomeAlwaysHasAWayOn) {
    Person::FoundClub(folder);
    Person person({folder});
    EnterLobby(person);
    person.Look("40-home");
    EXPECT_EQ(person.Read("txtTeamInfo"), "Hoops23");

    // Looked up anew at each call instead of being kept, so that the list of buttons describes the
    // page as it is now, after whatever the last round has opened and closed.
    const auto home = [&] { return person.Find("panelMainPage").Get<Component>(); };
    const auto buttons = [&] {
        std::vector<Button*> all;
        // Buttons that can't be pressed just now are left out; a touch on them would do nothing
        // and the round would prove nothing.
        for (Button* button : home()->object().AllBelow<Button>(false))
            if (button->Interactable()) all.push_back(button);
        return all;
    };
    // The number is taken once, before anything is pressed. The lower bound keeps the test from
    // passing on an empty page, where the loop would have no rounds at all.
    const size_t count = buttons().size();
    EXPECT_GE(count, 8u);
    for (size_t i = 0; i < count; i++) {
        // The index stands for the same button in each round only while home offers the same ones
        // in the same order. Should there be fewer now, the assertion stops the test before it
        // reads past the end.
        const auto now = buttons();
        ASSERT_LT(i, now.size());
        SCOPED_TRACE(now[i]->object().name + " " + std::to_string(i));
        Touch(person, *now[i]);
        person.Wait(0.7f);
        person.Look("41-button-" + std::to_string(i));
        // Goes back step by step until no popup is open and the button for the league game can be
        // seen. A popup over another page takes two steps, for instance. The limit of five keeps a
        // page that leads round in circles from holding the test for ever; the Find after the loop
        // then tells whether home was reached.
        for (int steps = 0; steps < 5 && (PopUpController::IsAnyOpen() || !person.Sees("btnRegularGame")); steps++) {
            // Without a way back there would be a null pointer to dereference in the next line, so
            // this ends the test and the trace names the button that led into the dead end.
            ASSERT_TRUE(WayBack());
            Touch(person, *WayBack());
            person.Wait(1);
        }
        person.Find("btnRegularGame");
        person.Wait(1.5f);
    }
    for (const char* tab : {"bottomButtonTeam", "bottomButtonShop", "bottomButtonRank", "bottomButtonBuilt"}) {
        SCOPED_TRACE(tab);
        person.Tap(tab);
        person.Wait(0.3f);
        person.Look(std::string("42-") + tab);
        if (PopUpController::IsAnyOpen()) Touch(person, *WayBack());  // what a season pays, at the first visits
        person.Tap("bottomButtonPlay");
        person.Find("btnRegularGame");
    }

    // The present sentence is noted, and then another one has to appear by itself within the
    // limit. Sees is asked before Read, so the text is read while the box is shown, and a box that
    // is hidden between two sentences doesn't count as new advice.
    const std::string advice = person.Read("DialogueBox");
    person.WaitFor([&] { return person.Sees("DialogueBox") && person.Read("DialogueBox") != advice; }, "new advice",
                   25);
}

/// A look at another tab doesn't cost him his place, but a tap on the one where he is leads home.
TEST_F(LobbyTest, ATapOnThePlayTabLeadsHome) {
    Person::FoundClub(folder);
    Person person({folder});
    EnterLobby(person);
    // Two pages below the play tab, with the name of the object that shows each. The first entry
    // spells out the pair and thereby gives the type for the bare braces of the second.
    for (const auto& [flow, page] :
         {std::pair(PlayPageFlow::EventGameMenu, "pageEvent"), {PlayPageFlow::ArenaPage, "pageArena"}}) {
        Tab().MovePage(flow);
        person.Find(page);
        person.Tap("bottomButtonTeam");
        person.Wait(1);
        // This tap comes from another tab, so it leads back to the page that was left. The next
        // tap on the same button finds him already on the play tab and leads home.
        person.Tap("bottomButtonPlay");
        person.Wait(1);
        EXPECT_TRUE(person.Sees(page));
        person.Tap("bottomButtonPlay");
        person.Find("btnRegularGame");
    }
    // The exception: this page stays under a tap on its own tab. It is opened directly, since a
    // club that has just been founded hasn't played the games that would bring it.
    Tab().MovePage(PlayPageFlow::RegularComplete);
    person.Wait(1);
    person.Tap("bottomButtonPlay");
    person.Wait(1);
    EXPECT_TRUE(person.Sees("panelRegularComplete")) << "he hasn't read it yet";
}

/// Above each page stand the balances that it deals in, and whatever is paid there.
TEST_F(LobbyTest, TheTopBarKeepsToThePage) {
    Person::FoundClub(folder);
    Person person({folder});
    EnterLobby(person);
    // Names the counters that are active in a fixed order, gems, dollars, balls, with a blank
    // after each one. Comparing the whole string therefore also finds a counter that shouldn't be
    // there, not just a missing one.
    const auto counters = [&] {
        person.Wait(0.5f);
        std::string seen;
        for (const auto& [icon, name] :
             {std::pair(&*Hub().toGem, "gems "), {&*Hub().toGold, "dollars "}, {&*Hub().toBall, "balls "}})
            if (icon->Active()) seen += name;
        return seen;
    };
    EXPECT_EQ(counters(), "gems dollars ");
    person.Tap("bottomButtonTeam");
    EXPECT_EQ(counters(), "dollars ");
    // The team page shows dollars alone, so the counter for balls has to come out for the prize's
    // flight. After the next two changes of tab it has gone again.
    Hub().AnimationGet(VX::Data::RewardType::Ball, {}, 1);
    EXPECT_EQ(counters(), "dollars balls ") << "they need somewhere to fly to";
    person.Tap("bottomButtonBuilt");
    EXPECT_EQ(counters(), "gems dollars balls ");
    person.Tap("bottomButtonTeam");
    EXPECT_EQ(counters(), "dollars ");

    // A popup in which he pays shows what he has left.
    const Object& bar = Hub().panelTopMenu->object();
    // The place among the siblings decides what covers what: a higher index lies in front. The
    // resting place is noted so that the test can tell whether the bar has been put back exactly
    // there.
    const int resting = bar.SiblingIndex();
    Hub().Get<PopupPlayer>().Open(VX::Data::PlayerList.GetMainTeam().front());
    person.Wait(0.5f);
    // Compared with the popup's parent, because an index says something only among children of the
    // same parent.
    EXPECT_GT(bar.SiblingIndex(), Hub().Get<PopupPlayer>().object().Parent()->SiblingIndex());
    Hub().OpenPopupMessageYesNo("Really?", {});
    person.Wait(0.5f);
    EXPECT_EQ(bar.SiblingIndex(), resting) << "he is to answer first";
    // The back key takes away the question, and the popup below it is in front again. The tap on
    // the dollars in the bar then has to close that popup and open the shop, with the bar back at
    // its resting place.
    person.PressBack();
    person.Wait(1);
    person.Tap("toGold");
    person.Wait(1);
    EXPECT_TRUE(Hub().bottomButtonShop->IsOn() && !PopUpController::IsAnyOpen());
    EXPECT_EQ(bar.SiblingIndex(), resting);
}

/// It does what the arrow, the cross or the "no" does, and nobody leaves over a popup that waits for an answer.
TEST_F(LobbyTest, TheBackKeyLeadsBack) {
    Person::FoundClub(folder);
    Person person({folder});
    EnterLobby(person);
    // Each way lists what to tap, with the number among things of the same name, and then what has
    // to vanish, front layer first. The second way opens three layers, so it takes three presses:
    // confirmation, choice of crest, club card.
    const struct {
        std::vector<std::pair<const char*, int>> taps;
        std::vector<const char*> gone;  // by one press each
    } ways[] = {{{{"btnRegularGame", 0}}, {"startMenu"}},
                {{{"btnTeamInfo", 0}, {"changeLogoButton", 0}, {"list", 2}},
                 {"confirmSelectTeam", "changeTeamLogoObject", "popupTeamInfo"}},
                {{{"btnTeamInfo", 0}, {"changeNameButton", 0}}, {"changeTeamLogoObject", "popupTeamInfo"}}};
    for (const auto& way : ways) {
        for (const auto& [thing, number] : way.taps) {
            person.Tap(thing, number);
            person.Wait(1.5f);
        }
        for (const char* gone : way.gone) {
            SCOPED_TRACE(gone);
            // Seen before the press and gone after it, which shows that one press closes one layer
            // and leaves those below for the next. The question whether to leave the game must not
            // come up while there is still something to close.
            EXPECT_TRUE(person.Sees(gone));
            person.PressBack();
            EXPECT_FALSE(person.Sees(gone));
            EXPECT_FALSE(person.Sees("panelTextExit"));
        }
    }
    // Opened directly, for a club that hasn't been away has nothing to collect. Three presses in a
    // row neither close it nor bring up the question about leaving.
    Find<MainUIManager>()->Get<MessagePopup>("popupOffline").Open();
    for (int presses = 0; presses < 3; presses++) person.PressBack();
    EXPECT_TRUE(person.Sees("popupOffline"));
    EXPECT_FALSE(person.Sees("panelTextExit"));
}

/// The settings have a button under home's gear, and home has one under every arrow.
TEST_F(LobbyTest, AQuickSecondTapIsntMeantForTheNextPage) {
    Person::FoundClub(folder);
    Person person({folder});
    GoHome(person);
    for (const char* page : {"btnOption", "settingPage"}) {
        // The place is taken before the first tap and kept for the second, which therefore lands
        // on whatever has come to lie there. In the first round that is the settings page, in the
        // second one it is home.
        const glm::vec2 place = person.Find(page).GetBelow<Button>()->Get<Element>()->Middle();
        for (int tap = 0; tap < 2; tap++) {
            Touches::Down(0, place);
            person.Wait(0.1f);
            Touches::Up(0);
            person.Wait(0.1f);
        }
        person.Wait(0.5f);
        // The first round leaves the settings open, for the second one starts from them. An
        // accepted second tap would have opened a popup or, at the end, left the settings on the
        // screen.
        EXPECT_FALSE(PopUpController::IsAnyOpen()) << page;
    }
    EXPECT_FALSE(person.Sees("settingPage"));
}

/// Where it can be fetched, and in the sum at the tab.
TEST_F(LobbyTest, RedDotsTellWhatWaits) {
    Person::FoundClub(folder);
    Person person({folder});
    EnterLobby(person);
    const auto number = [&](const char* dot) { return std::stoi(person.Read(dot)); };
    // Both numbers are noted and compared by difference, since something else may be waiting for
    // the club already. One more gift then has to raise the mail's own dot and the sum at the tab
    // by one each.
    const int mail = number("alarmMail"), all = number("alarmPlay");
    VX::Data::GiftBox.giftCount++;
    Find<PlayPage>()->UpdateAlarm();  // as the answer to its question does
    EXPECT_EQ(number("alarmMail"), mail + 1);
    EXPECT_EQ(number("alarmPlay"), all + 1);

    // What only takes time comes back while he looks on.
    auto* wheel = person.Find("btnSpinofWheel").Get<Button>();
    // An hour ahead means that the free turn is still to come, so the button is locked. Then the
    // time is put one second into the past without a call of UpdateAlarm: the page has to notice
    // by itself, within the limit of the wait.
    VX::Data::Spin.freeRemainTime = LocalTime::Now(3600);
    Find<PlayPage>()->UpdateAlarm();
    EXPECT_FALSE(wheel->Interactable());
    VX::Data::Spin.freeRemainTime = LocalTime::Now(-1);
    person.WaitFor([&] { return wheel->Interactable() && person.Sees("alarmSpin"); }, "wheel", 12);
}

/// The club goes on selling tickets, also while the game is closed.
TEST_F(LobbyTest, WhoWasAwayFindsDollars) {
    Person::FoundClub(folder);
    {
        // The braces end this Person's life and with it the first run of the game. The pause has
        // to come before that, and it is lifted afterwards because the loop outlives the Person
        // and would stand still for the second run.
        Person person({folder});
        EnterLobby(person);
        Loop::Pause(true);  // as when he closes it
        person.Wait(0.1f);
    }
    Loop::Pause(false);
    Pass(2 * anHour);
    Person person({folder});
    person.Find("popupOffline");
    person.Wait(1);
    person.Look("49-earned");
    const auto& counter = Find<MainUIManager>()->coin;
    // What the counter shows runs up to the account's money bit by bit. So the test waits until it
    // is above the old value and has arrived at the account; either condition alone could hold
    // before the claim has been paid.
    const uint64_t before = counter.shown;
    person.Tap("Common_Lang.CLAIM");
    person.WaitFor([&] { return counter.shown > before && counter.shown == VX::Data::Account.money; }, "more dollars");
}

/// Into what can be seen there, and that jumps.
TEST_F(LobbyTest, RewardsFlyToTheirPlaceAtHome) {
    Person::FoundClub(folder);
    Person person({folder});
    EnterLobby(person);
    MainUIManager& hub = *Find<MainUIManager>();
    for (const auto& [reward, place] :
         {std::pair(VX::Data::RewardType::Pill, "btnInventory"), {VX::Data::RewardType::Exp, "txtLevel"}}) {
        // The target is found before the reward is sent off, and a scale other than 1 is the sign
        // that it has arrived there. The starting point is an arbitrary place on the screen.
        const Object& target = person.Find(place);
        hub.AnimationGet(reward, {100, 200}, 1);
        person.WaitFor([&] { return target.Scale().x != 1; }, place, 3);
    }
}

// Reads a new club's card tab by tab. It has no legends and no last season, so the second and
// third tab have to show their sentences for an empty list. The help with the line-up follows, as
// it takes its men from the same club.
TEST_F(LobbyTest, TheClubShowsItsCard) {
    Person::FoundClub(folder);
    Person person({folder});
    EnterLobby(person);
    person.Tap("btnTeamInfo");
    person.Find("popupTeamInfo");
    person.Wait(0.5f);
    EXPECT_EQ(person.Read("txtNick"), "Hoops23");
    EXPECT_EQ(person.Read("teamStats"), "0%") << "of the games won, as the server says";
    person.Tap("toggleBtnArr", 1);
    person.Find("x.Team_Lang.CLUB_NO_LEGEND");
    person.Tap("toggleBtnArr", 2);
    person.Find("txtNone.Rank_Lang.RANK_NO_LAST_SEASON");
    Touch(person, *WayBack());

    Find<MainUIManager>()->Open<PopupTip3>();  // the help with the line-up shows its men
    // The three cards show the men at places 3, 4 and 0 of the main team in this order, so card 0
    // is the man at place 3. The counter in the head of the loop moves along with the slots.
    for (int place = 0; const int slot : {3, 4, 0})
        EXPECT_EQ(person.Find("cards", place++).Get<PlayerCard>()->player, VX::Data::PlayerList.GetMainTeamAt(slot));
    person.Wait(0.5f);
    person.Look("47-line-up");
    Touch(person, *WayBack());
    person.Wait(1);
    EXPECT_FALSE(PopUpController::IsAnyOpen());
}

/// Once each, and then it is seen everywhere.
TEST_F(LobbyTest, AClubChangesItsCrestAndItsName) {
    Person::FoundClub(folder);
    {
        Person person({folder});
        EnterLobby(person);
        person.Tap("btnTeamInfo");
        person.Tap("changeLogoButton");
        person.Find("selectTeam");
        person.Wait(1.5f);
        // Emblems are counted from one and the list from zero: entry 2 gives emblem 3, as is
        // checked further down. The entry of the present crest doesn't open the confirmation.
        person.Tap("list", 6);
        EXPECT_FALSE(person.Sees("confirmSelectTeam")) << "it wears this one";
        person.Tap("list", 3);
        person.Find("confirmSelectTeam");
        person.Wait(1);
        person.Tap("Common_Lang.BACK");
        person.Tap("list", 2);
        person.Tap("Common_Lang.CONFIRM");
        person.WaitFor([&] { return !person.Sees("changeTeamLogoObject"); }, "end of the choice");
        EXPECT_EQ(VX::Data::Account.emblem, 3);
        // The one change of the crest has been used up. Going back from the confirmation of entry
        // 3 before that didn't cost it, or the choice of entry 2 could not have been confirmed.
        EXPECT_FALSE(person.Find("changeLogoButton").Get<Button>()->Interactable());

        person.Tap("changeNameButton");
        person.Find("teamName");
        person.Wait(1);
        person.Tap("Common_Lang.CONFIRM");  // as it was
        person.WaitFor([&] { return !person.Sees("changeTeamLogoObject"); }, "end of the choice");
        // Confirming the old name closes the popup but isn't a change, so the button can still be
        // pressed.
        EXPECT_TRUE(person.Find("changeNameButton").Get<Button>()->Interactable());
        person.Tap("changeNameButton");
        person.Write("input", "12345");
        person.Tap("Common_Lang.CONFIRM");
        // The refused name leaves the popup open below the message, so that another name can be
        // written at once after it has been closed.
        EXPECT_EQ(person.Read("messageTxt"), kuJsonTable::getLocalData("OS_error_Lang", 1113));
        person.Tap("btnOk");
        person.Write("input", "Dunkers9");
        person.Tap("Common_Lang.CONFIRM");
        person.WaitFor([&] { return !person.Sees("changeTeamLogoObject"); }, "end of the choice");
        EXPECT_EQ(person.Read("txtNick"), "Dunkers9");
        EXPECT_FALSE(person.Find("changeNameButton").Get<Button>()->Interactable());
        person.Tap("toggleBtnArr", 1);
        EXPECT_EQ(person.Read("recordWinner"), "0") << "its honours went with the old name";
        person.Wait(1);
        Touch(person, *WayBack());
        person.Wait(1);
        EXPECT_FALSE(PopUpController::IsAnyOpen());
        EXPECT_EQ(person.Read("txtTeamInfo"), "Dunkers9");
    }
    // A second run on the same folder: crest and name now come from what was stored, not from the
    // memory of the first run.
    Person person({folder});
    EnterLobby(person);
    EXPECT_EQ(VX::Data::Account.emblem, 3);
    EXPECT_EQ(person.Read("txtTeamInfo"), "Dunkers9");
}

/// The team in the new dress is still the same one, as far into the match as before.
TEST_F(LobbyTest, AMatchGoesOnInTheNewColours) {
    Person::FoundClub(folder);
    Person person({folder});
    person.GoOnUntil([] { return GameInfo::IsPlaying(); }, "match");
    // Held as a reference over the change of clothes. Points are awaited first, because with a
    // score of zero a match that started over couldn't be told from one that went on.
    const PlayInfo& me = ::Find<IngameInfo>()->me;
    person.WaitFor([&] { return me.point > 0; }, "point", 120);
    person.Look("55-old-colours");
    const int points = me.point;
    ::Find<MainUIManager>()->Get<ChangeTeamLogo>().Open(true);
    person.Find("selectTeam");
    person.Wait(1);
    person.Tap("list", 2);
    person.Tap("Common_Lang.CONFIRM");
    person.WaitFor([&] { return !person.Sees("changeTeamLogoObject"); }, "end of the choice");
    EXPECT_EQ(me.emblem, 3);
    // At least as many and not exactly as many, since the match may go on scoring after the popup
    // has closed.
    EXPECT_GE(me.point, points);
    EXPECT_TRUE(GameInfo::IsPlaying());
    person.Wait(1);
    person.Look("56-new-colours");
}

/// For the eyes: PLAY_PICTURES=folder keeps home in each language and size.
TEST_F(LobbyTest, HomeCanBeLookedAt) {
    if (!std::getenv("PLAY_PICTURES")) GTEST_SKIP();
    Person::FoundClub(folder);
    for (const char* language : {"EN", "DE", "AR"})
        for (const auto& [width, height] : {std::pair(1080, 1920), {1080, 2400}, {1536, 2048}}) {
            // A new Person for each of the nine pairs of language and size, all with the same
            // club. That is why the way through the popups goes back or cancels and doesn't
            // confirm: a crest or name that had been changed couldn't be changed again in the next
            // round.
            Person person({folder, language, width, height});
            EnterLobby(person);
            person.Look("43-card");
            Find<PanelMainPage>()->OnSwitchCharacterButton();
            person.Wait(1.5f);
            person.Look("44-player");
            person.Tap("btnTeamInfo");
            person.Wait(1);
            person.Look("45-club");
            person.Tap("changeLogoButton");
            person.Wait(2);
            person.Look("45-club-crests");
            person.Tap("list", 3);
            person.Wait(1.5f);
            person.Look("45-club-colours");
            person.Tap("Common_Lang.BACK");
            person.Tap("buttonClose");
            person.Tap("changeNameButton");
            person.Wait(1);
            person.Look("45-club-name");
            person.Tap("Common_Lang.CANCEL");
            person.Wait(1);
            Touch(person, *WayBack());
            person.Wait(1);
            auto& hub = *Find<MainUIManager>();
            hub.ShowErrorPopup(1101);
            person.Wait(1);
            person.Look("46-question");
            Touch(person, *WayBack());
            person.Wait(1);
            hub.AnimationGet(VX::Data::RewardType::Gold, {width / 2, height / 2}, 5);
            hub.ShowBadwifi();
            person.Wait(0.5f);
            person.Look("47-waiting");
            hub.HideLoading();

            const auto error = [](int code) { return kuJsonTable::getLocalData("OS_error_Lang", code); };
            const auto main = [](const char* key) { return kuJsonTable::getLocalData("Main_Lang", key); };
            // The announcement shows these two texts, so they are filled in before the list of
            // things runs.
            VX::Data::NoticeInfo.title = main("DES_STARTPAGE_007");
            VX::Data::NoticeInfo.desc = main("LOCALNOTI_PLAYOFF1");
            // Writes the state of a series into the records and has home drawn again. With (1, 0)
            // the series is open; with (1, 2) the second defeat also sets gameover.
            const auto cup = [](int won, int lost) {
                auto& league = VX::Data::League;
                VX::Data::LeaguePlayoff.isPlayoffDay = true;
                VX::Data::LeaguePlayoff.table.gameover = lost == 2;
                league.po_round = 2, league.po_max = 2, league.po_win = won, league.po_lose = lost;
                Find<PanelMainPage>()->Init();
            };
            const std::pair<const char*, std::function<void()>> things[] = {
                {"error", [&] { hub.ShowErrorPopup(104); }},
                {"notice", [&] { hub.OpenPopupNotice(main("NOTICE"), error(107)); }},
                {"tip",
                 [&] { hub.OpenPopupTip(main("NOTICE"), kuJsonTable::getLocalData("Tuto_Lang", "TIP_POP_005")); }},
                {"question-over-tip", [&] { hub.OpenPopupTip(main("NOTICE"), error(105)), hub.ShowErrorPopup(1101); }},
                {"announcement", [&] { hub.Get<PopupEventTitle>().Open(); }},
                {"earned",
                 [&] {
                     hub.Get<MessagePopup>("popupOffline").Open(),
                         hub.Get<MessagePopup>("popupOffline").SetInfo("12.5K", MessagePopup::Ok);
                 }},
                {"closed", [] { MainUIManager::ShowNotReady(); }},
                {"semifinal", [&] { cup(1, 0); }},
                {"out", [&] { cup(1, 2); }},
                {"leave", [&] { Touches::PressBack(), person.Wait(0.3f), Touches::PressBack(); }}};
            for (const auto& [name, show] : things) {
                show();
                person.Wait(0.7f);
                person.Look(std::string("48-") + name);
                // Everything is closed before the next entry, or the popups would lie over one
                // another in the pictures that follow.
                PopUpController::CloseAllPopup();
                person.Wait(1);
            }
        }
}

/// For the ears: PLAY_SOUNDS=file keeps what is heard at home and in a whole match, for art/sound/listen.py.
TEST_F(LobbyTest, AMatchCanBeListenedTo) {
    if (!std::getenv("PLAY_SOUNDS")) GTEST_SKIP();
    Person::FoundClub(folder);
    Person person({folder});
    EnterLobby(person);
    // Time for what is heard at home, before the same recording goes on into the match. The wait
    // for the result has a long limit, because this match is played in full and not shortened.
    person.Wait(15);
    person.GoOnUntil([] { return GameInfo::IsPlaying(); }, "match");
    person.WaitFor([&] { return person.Sees("btnConfirm"); }, "result", 1200);
    person.Wait(8);
}

}  // namespace
