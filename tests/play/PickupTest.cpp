/*
 * Plays the street games through the screens, from town to town, and checks what the pages show
 * against the client's records. FoundClub sets how many games are already won and how many tickets
 * are left, Enter leads to the page of the towns, and PlayOn and LeaveResult carry a match through
 * to the next page. A town takes six games, so the number given to FoundClub decides how close a
 * test starts to a change of town. Other tests disturb a single request to see that no page
 * becomes a dead end. The bet on nations, reached from the same event menu, is tested here too.
 */
#include "game/competitions/PanelFrontPagePickupGame.h"
#include "game/competitions/PopupOlympic.h"
#include "game/core/Known.h"
#include "game/core/kuJsonTable.h"
#include "game/lobby/MainUIManager.h"
#include "game/match_screens/GameResultStat.h"
#include "game/records/Games.h"
#include "tests/play/StreetTest.h"

namespace {

namespace Data = VX::Data;

class PickupTest : public StreetTest {
protected:
    // Compares the whole name, unlike Person::Sees, which also accepts a part before or after a
    // dot.
    static int Count(const Person&, const char* name) {
        int seen = 0;
        for (Object* root : World::roots)
            root->Each([&](const Object& object) { seen += object.Active() && object.name == name; });
        return seen;
    }
    // Find throws if the button doesn't come, so false means that it is there but can't be
    // pressed.
    static bool CanGoOn(Person& person) { return person.Find("BtnNext").Get<Button>()->Interactable(); }
    static void Swipe(Person& person, float width) {
        const glm::vec2 from = person.Find("snap").Get<Element>()->Middle();
        Touches::Down(0, from);
        // Five moves of a fifth each, so -150 goes left by 30 at a time. The wait after each lasts
        // at least one step, which lets the game see a drag instead of a jump.
        for (int step = 1; step <= 5; step++) {
            Touches::Move(0, from + glm::vec2(width * float(step) / 5, 0));
            person.Wait(0.06f);
        }
        Touches::Up(0);
        person.Wait(1.5f);
    }
    static void LeaveResult(Person& person) {
        person.Tap("btnConfirm");
        person.Find("gameResultStat");
        // The box score is demanded first; after it, either the next game of the town or the page
        // of towns is a valid end, depending on whether the town was finished.
        person.GoOnUntil([&] { return person.Sees("startMenu") || person.Sees("frontPagePickupGame"); }, "way on");
    }
};

/// The last two games of the first town, as everybody plays them.
TEST_F(PickupTest, TheTourLeadsFromTownToTown) {
    // Four of six games are won, so the two wins below finish the town: the count of active stages
    // goes from 4 to 6.
    FoundClub(4);
    Person person({folder});
    Enter(person);
    EXPECT_EQ(Count(person, "StageActive"), 4);
    EXPECT_EQ(person.Read("txtTicket"), "4/4");
    EXPECT_FALSE(person.Sees("TimerBox"));
    person.Look("90-first-town");

    Swipe(person, -150);
    // The neighbouring town has no stage won, and its button is dead. btnMyChapter brings back the
    // town where he can play.
    EXPECT_EQ(Count(person, "StageActive"), 0);
    EXPECT_FALSE(CanGoOn(person)) << "that town is still locked";
    person.Look("91-locked-town");
    person.Tap("btnMyChapter");
    person.Wait(1);
    EXPECT_TRUE(CanGoOn(person));

    person.Tap("BtnNext");
    person.Find("startMenu");
    Tab().OpenOpponentInfo();
    person.Wait(0.5f);
    // One step back closes the opponent's panel alone and must leave the start menu beneath it
    // open.
    person.PressBack();
    EXPECT_FALSE(person.Sees("panelOpponentInfo"));
    EXPECT_TRUE(person.Sees("startMenu"));
    const int stage = Data::PickupGame.stage;
    person.Tap("btnGameStart");
    PlayOn(person);
    LeaveResult(person);
    EXPECT_TRUE(person.Sees("startMenu")) << "the next game of the same town";
    EXPECT_EQ(Data::PickupGame.stage, stage + 1);

    person.GoOnUntil([] { return GameInfo::IsPlaying(); }, "match");
    PlayOn(person);
    // Taken after the match but before its result is left, so it serves as a floor for the gems
    // once the town has been paid for.
    const uint64_t gems = Data::Account.cash;
    LeaveResult(person);
    person.Find("frontPagePickupGame");
    person.WaitFor([&] { return person.Sees("txtStageClear"); }, "celebration");
    person.Wait(1.5f);
    person.Look("92-town-won");
    EXPECT_EQ(person.Read("txtGoldCount"), std::to_string(Data::PickupGame.ChapterClearReward(1))) << "which he gets";
    EXPECT_EQ(Count(person, "StageActive"), 6);
    EXPECT_FALSE(CanGoOn(person)) << "the journey comes first";
    // The button stays blocked during the journey. Only once it can be pressed are the chapter and
    // the emptied stages of the second town checked.
    person.WaitFor([&] { return CanGoOn(person); }, "next town");
    EXPECT_EQ(Data::PickupGame.chapter, 2);
    EXPECT_EQ(Count(person, "StageActive"), 0);
    EXPECT_EQ(Hub().gem.shown, Data::Account.cash);
    EXPECT_GE(Data::Account.cash, gems);
    person.Wait(1);
    person.Look("93-next-town");

    // Going to another tab and back shows the page again, which must not repeat the celebration.
    person.Tap("bottomButtonTeam");
    person.Tap("bottomButtonPlay");
    person.Wait(2);
    EXPECT_FALSE(person.Sees("txtStageClear")) << "it is celebrated once";
    EXPECT_TRUE(CanGoOn(person));
}

/// No other town follows, so there is no journey; its reward counts all the same.
TEST_F(PickupTest, TheLastTownPaysAsWell) {
    // Thirty towns of six games make 180, so 179 leaves just the last game of the last town.
    FoundClub(6 * 30 - 1);
    Person person({folder});
    Enter(person);
    const uint64_t gems = Data::Account.cash;
    const int reward = Data::PickupGame.ChapterClearReward(30);
    person.Tap("BtnNext");
    person.Tap("btnGameStart");
    PlayOn(person);
    LeaveResult(person);
    person.Find("frontPagePickupGame");
    person.Wait(3);
    // At least the reward, because the match may have paid something of its own as well.
    EXPECT_GE(Data::Account.cash, gems + uint64_t(reward));
    EXPECT_EQ(Hub().gem.shown, Data::Account.cash);
    EXPECT_TRUE(person.Sees("txtStageClear"));
    EXPECT_TRUE(CanGoOn(person)) << "he may play there again";
    EXPECT_FALSE(person.Sees("GoldBox")) << "it is conquered once";
    person.Look("93-last-town-won");
    person.Tap("BtnNext");
    person.Find("startMenu");
    // Playing on after the end brings back the last team of the list, with the crest numbered 30.
    EXPECT_EQ(Match().other.nick, GameInfo::Property()->TeamNameList.back());
    EXPECT_EQ(Match().other.emblem, 30);
}

TEST_F(PickupTest, TheLastTicketLeavesAWayBack) {
    FoundClub(0, 1);
    Person person({folder});
    Enter(person);
    EXPECT_EQ(person.Read("txtTicket"), "1/4");
    EXPECT_TRUE(person.Sees("TimerBox"));
    person.Tap("BtnNext");
    person.Tap("btnGameStart");
    // A lost match uses up the ticket too, so the count falls from 1/4 to 0/4.
    PlayOn(person, false);
    LeaveResult(person);
    person.Find("startMenu");
    // Popups that follow the result are cleared first, so that the tap on btnGameStart reaches the
    // page.
    person.GoOnUntil([&] { return !PopUpController::IsAnyOpen(); }, "free page");
    EXPECT_EQ(person.Read("txtTicket"), "0/4");
    person.Tap("btnGameStart");
    person.Find("noTickets");
    // From here each step back has one expected page: the towns, the events, then home.
    person.PressBack();
    person.Find("frontPagePickupGame");
    person.PressBack();
    person.Find("pageEvent");
    person.PressBack();
    person.Find("btnRegularGame");
}

/// On his first day no box score follows the result, so the result itself has to lead on.
TEST_F(PickupTest, EachResultLeadsANewcomerOn) {
    FoundClub(0);
    Person person({folder});
    Enter(person);
    // Makes him a newcomer again. The assertion in the loop makes sure that standings are still
    // unknown to him after each match, as the missing box score depends on it.
    Known::matches = 0;
    person.Tap("BtnNext");
    const struct {
        bool wins;
        int trouble;
        // -1 stands for no trouble, since Refused is 0. A late answer still leads to the next
        // game, while a refused one sends him home, so that case has to come last.
        const char* next;
    } games[] = {{true, -1, "startMenu"},
                 {false, -1, "startMenu"},
                 {true, Late, "startMenu"},
                 {true, Refused, "btnRegularGame"}};
    for (const auto& [wins, trouble, next] : games) {
        SCOPED_TRACE(testing::Message() << "wins " << wins << ", trouble " << trouble);
        person.GoOnUntil([] { return GameInfo::IsPlaying(); }, "match");
        PlayOn(person, wins);
        ASSERT_FALSE(Known::Has(Known::Standings));
        // Set after the match, so that it hits the request for the next rival and not an earlier
        // one.
        if (trouble >= 0) Disturb("/pickup/getOpponentInfo", Trouble(trouble));
        // Taps twice on the way out, so a result must also bear a hurried player.
        person.impatient = true;
        person.GoOnUntil([&] { return !person.Sees("gameResultMenu"); }, "way past the result");
        person.impatient = false;
        EXPECT_FALSE(person.Sees("gameResultStat"));
        person.Find(next);
    }
}

TEST_F(PickupTest, TheBoxScoreAsksOnceMoreForTheNextRival) {
    FoundClub(0);
    Person person({folder});
    Enter(person);
    person.Tap("BtnNext");
    person.Tap("btnGameStart");
    PlayOn(person);
    person.Tap("btnConfirm");
    person.Find("gameResultStat");
    person.Wait(0.5f);
    Data::Account.bLevelUp = false;  // whose page would come first
    Disturb("/pickup/getOpponentInfo", Refused);
    // Called directly instead of tapped, so that exactly one confirmation goes out each time. The
    // first meets the refusal and stays on the box score; the disturbance is then used up, and the
    // second gets through.
    const auto confirm = [] { Tab().Get<GameResultStat>().OnConfirm(); };
    confirm();
    Confirm(person, Refused);
    EXPECT_TRUE(person.Sees("gameResultStat"));
    confirm();
    person.WaitFor([&] { return person.Sees("startMenu"); }, "next match");
}

TEST_F(PickupTest, NoAnswerKeepsAnybodyFromPlayingOrLeaving) {
    FoundClub(1);
    Person person({folder});
    Enter(person);
    for (const Trouble trouble : {Refused, Lost, Late}) {
        SCOPED_TRACE(trouble);
        // Each round begins on the page where the one before it ended, so he leaves it first to
        // make the game ask again.
        person.PressBack();
        Disturb("/pickup/getInfo", trouble);
        person.Tap("Main_Lang.GAME_TYPE_0002");
        Confirm(person, trouble);
        EXPECT_TRUE(CanGoOn(person));
        // The one game won at the start must still show after each kind of trouble, even if no
        // answer has come.
        EXPECT_EQ(Count(person, "StageActive"), 1);
    }
    person.PressBack();
    Disturb("/pickup/getInfo", Late);
    person.Tap("Main_Lang.GAME_TYPE_0002");
    // He goes home while the answer is still on its way. When it arrives, it must not pull him
    // back to the towns.
    Tab().MovePage(PlayPageFlow::MainPage);
    person.Wait(3);
    EXPECT_TRUE(person.Sees("btnRegularGame"));
    EXPECT_FALSE(person.Sees("frontPagePickupGame")) << "the answer brings him back";
}

/// An event of some summers: one pick in each tab, and then no other.
TEST_F(PickupTest, ABetOnNationsIsMadeOnce) {
    FoundClub(0);
    Person person({folder});
    person.GoOnUntil([&] { return person.Sees("btnRegularGame"); }, "home");
    Dismiss(person);
    const auto canConfirm = [&] { return person.Find("BtnOk").Get<Button>()->Interactable(); };
    Tab().MovePage(PlayPageFlow::EventGameMenu);
    person.Tap("Main_Lang.OLYMPIC_POPUP_006");
    person.Tap("nationList", 5);
    // One pick isn't enough: the button opens only when both tabs have theirs.
    EXPECT_FALSE(canConfirm());
    EXPECT_TRUE(person.Sees("TabFocus")) << "the other cup waits for its pick";
    person.Look("88-one-pick");
    person.Tap("toggleBtnArr", 1);
    person.Tap("nationList", 1);
    EXPECT_FALSE(person.Sees("TabFocus"));
    person.Tap("BtnOk");
    const std::string question = person.Read("txtDesc");
    // The question has to name both picks, so a mix-up is seen before the bet is locked in.
    for (const char* nation : {"NATION_007", "NATION_013"})
        EXPECT_NE(question.find(kuJsonTable::getLocalData("Main_Lang", nation)), std::string::npos) << question;
    person.Look("88-sure");
    person.Tap("Common_Lang.YES");
    person.Find("popupOlympicOk");
    person.Look("88-locked");
    person.Tap("Main_Lang.BTN_CONFIRM");
    person.Wait(1);
    EXPECT_FALSE(PopUpController::IsAnyOpen());

    // With the local record emptied, the pick can only come from the server. A tap on another
    // nation must then change neither the name shown nor the locked button.
    VX::Data::EventInfo.olympic24Info = {};  // as after a new start
    Hub().Open<PopupOlympic>();
    person.Tap("nationList", 0);
    EXPECT_FALSE(canConfirm());
    EXPECT_EQ(person.Find("txtSelectedNation", 0).GetBelow<Text>()->Get(),
              kuJsonTable::getLocalData("Main_Lang", "NATION_007"));
}

/// For the eyes: PLAY_PICTURES=folder keeps these screens.
TEST_F(PickupTest, TheStreetCanBeLookedAt) {
    if (!std::getenv("PLAY_PICTURES")) GTEST_SKIP();
    // Fifteen wins are two full towns and three games of the third, with two tickets left.
    FoundClub(15, 2);
    for (const Person::Device& device : {Person::Device{folder, "EN", 540, 960},
                                         {folder, "DE", 540, 960},
                                         {folder, "AR", 540, 960},
                                         {folder, "EN", 540, 1200},
                                         {folder, "EN", 768, 1024}}) {
        // Built and destroyed within the round, so each device starts the game anew on the same
        // club.
        Person person(device);
        person.GoOnUntil([&] { return person.Sees("btnRegularGame"); }, "home");
        Dismiss(person);
        person.Tap("Main_Lang.PICKUP_GAME_02");
        person.Wait(1);
        person.Look("94-special-games");
        person.Tap("Main_Lang.GAME_TYPE_0002");
        person.Wait(1.5f);
        person.Look("95-street");
        person.Tap("BtnNext");
        person.Wait(1.5f);
        Dismiss(person);
        person.Look("96-before");
        Tab().OpenOpponentInfo();
        person.Wait(1);
        person.Look("97-opponent");
    }
}

}  // namespace
