/*
 * Plays street matches through the real screens with the auto mode on, and checks that it earns
 * what play by hand earns, can be stopped, keeps running behind other pages and ends cleanly when
 * requests are refused or the day is over. A test founds a club in the fixture's folder, starts a
 * Person on it, calls Enter and then BeginAutoPlay, which itself begins the match; that order is
 * needed because each step works on what the one before put on the screen. PlayOn then carries the
 * match on, and WaitFor catches the screen that has to follow without touching anything. Data,
 * Hub() and Tab() are shared by game and test: mostly they are read for expectations, sometimes
 * written to force a case.
 */
#include "engine/core/Scenes.h"
#include "game/core/kuJsonTable.h"
#include "game/match_screens/AutoGameManager.h"
#include "game/match_screens/PageLevelUp.h"
#include "game/records/Competitions.h"
#include "game/records/Reward.h"
#include "tests/play/StreetTest.h"

namespace {

namespace Data = VX::Data;

class AutoPlayTest : public StreetTest {
protected:
    // IsPlaying alone is too early, since groupStadium can still be in view then. The second wait
    // lasts until it has gone, so that the next tap meets the court.
    static void BeginMatch(Person& person) {
        person.GoOnUntil([] { return GameInfo::IsPlaying(); }, "match");
        person.WaitFor([&] { return !person.Sees("groupStadium"); }, "court");
    }
    // A failing ASSERT leaves only this helper; the calling test runs on after it.
    static void BeginAutoPlay(Person& person) {
        BeginMatch(person);
        person.Tap("btnAuto");
        person.Find("AutoPanel");
        ASSERT_TRUE(AutoGameManager::IsOn());
    }
    // Needs the auto panel in view. The tap on it only opens a question, which is compared with
    // the language table before it is answered, so the mode is off only after the Yes.
    static void StopAutoPlay(Person& person) {
        person.Tap("AutoPanel");
        EXPECT_EQ(person.Read("messageTxt"), kuJsonTable::getLocalData("Main_Lang", "PICKUP_GAME_AUTO_01"));
        person.Tap("txtYesNo_Yes");
        person.Wait(0.5f);
        EXPECT_FALSE(AutoGameManager::IsOn());
    }
};

/// The last two games of a town and the first two of the next one.
TEST_F(AutoPlayTest, ItEarnsWhatGamesByHandEarn) {
    // Indexed by the bool of the loop: books[false] holds the games by hand, books[true] the
    // automatic ones.
    std::string books[2];
    for (const bool automatic : {false, true}) {
        SCOPED_TRACE(automatic);
        // Both runs must start from the same club, so whatever the first one left is removed. With
        // 4 games won, games five and six finish the town, which is why chapter 2 is expected at
        // the end.
        std::filesystem::remove_all(folder);
        FoundClub(4);
        Person person({folder});
        Enter(person);
        BeginMatch(person);
        const int gems = Data::Account.cash;
        person.impatient = true;  // the second tap isn't meant to end it
        if (automatic) person.Tap("btnAuto");
        person.impatient = false;
        for (int games = 1; games <= 4; games++) {
            PlayOn(person);
            // Four games have only three passages between them. After the fourth the tickets are
            // used up, so waiting for another match would fail.
            if (games == 4) break;
            const auto next = [] { return GameInfo::IsPlaying(); };
            // GoOnUntil plays the part of the hand, while WaitFor just looks on: if the auto mode
            // doesn't lead to the next match, the wait runs out.
            automatic ? person.WaitFor(next, "next match", 60) : person.GoOnUntil(next, "next match");
        }
        if (automatic) {
            person.WaitFor([&] { return person.Sees("messagePopup"); }, "end of the tickets", 60);
            EXPECT_EQ(person.Read("messageTxt"), kuJsonTable::getLocalData("Main_Lang", "PICKUP_GAME_AUTO_00"));
            EXPECT_FALSE(AutoGameManager::IsOn());
            person.Tap("Common_Lang.CONFIRM");
            person.Wait(1);
            EXPECT_FALSE(person.Sees("AutoPanel"));
        } else {
            person.GoOnUntil([&] { return person.Sees("startMenu"); }, "next game");
        }
        EXPECT_EQ(Data::PickupGame.chapter, 2);
        // The targets are what the counters on the screen run towards. They must equal the
        // account, or the player would go on seeing a wrong sum.
        EXPECT_EQ(Hub().coin.target, Data::Account.money);
        EXPECT_EQ(Hub().gem.target, Data::Account.cash);
        EXPECT_GE(Data::Account.cash, gems + 10) << "the town's reward; by hand the prize wheel may add some";
        books[automatic] = Books();
    }
    EXPECT_EQ(books[true], books[false]);
}

/// Whoever stops it stays where he is, and goes on by hand.
TEST_F(AutoPlayTest, ItCanBeStoppedAtEachStep) {
    // Each step costs one game, because stopping there ends the mode and the next step begins a
    // new match. The second club has won 5, so its one game is the last of the town, and only that
    // leads to frontPagePickupGame.
    const struct {
        int won;
        std::vector<const char*> steps;
    } clubs[] = {{0, {"pageLevelUp", "startMenu", "btnConfirm", "gameResultStat"}}, {5, {"frontPagePickupGame"}}};
    for (const auto& [won, steps] : clubs) {
        std::filesystem::remove_all(folder);
        FoundClub(won);
        Person person({folder});
        Enter(person);
        BeginAutoPlay(person);
        StopAutoPlay(person);
        EXPECT_TRUE(person.Sees("btnAuto"));
        // On again, so the first step finds the mode running and skips BeginAutoPlay. Every later
        // step comes after a stop and has to start it anew.
        person.Tap("btnAuto");
        for (const char* step : steps) {
            SCOPED_TRACE(step);
            if (!AutoGameManager::IsOn()) BeginAutoPlay(person);
            PlayOn(person);
            person.WaitFor([&] { return person.Sees(step); }, step, 60);
            StopAutoPlay(person);
            // Nothing is touched meanwhile. A countdown that survived the stop would have left the
            // step or begun a match by the end of this wait.
            person.Wait(6);
            EXPECT_TRUE(person.Sees(step)) << "it went on by itself";
            EXPECT_FALSE(GameInfo::IsPlaying());
        }
        // Either end will do: the first club has played four games here, as many as use up the
        // tickets in the test above, while the second has played just one.
        person.GoOnUntil([&] { return GameInfo::IsPlaying() || person.Sees("noTickets"); }, "way on by hand");
    }
}

/// The last game of a town ends while he looks at his team. Nothing flies out of it, but his counters go on.
TEST_F(AutoPlayTest, ItGoesOnBehindAnotherTab) {
    FoundClub(5);
    Person person({folder});
    Enter(person);
    BeginAutoPlay(person);
    person.Tap("bottomButtonTeam");
    const uint64_t dollars = Hub().coin.shown;
    bool flew = false;
    // Gathers over the whole stretch whether an ImageGem was ever among the root objects during a
    // match; a single look at the end would miss one that has come and gone.
    person.watch = [&] {
        const auto flies = [](const Object* thing) { return thing->name == "ImageGem"; };
        flew |= GameInfo::IsPlaying() && std::ranges::any_of(World::roots, flies);
    };
    PlayOn(person);
    person.WaitFor([] { return GameInfo::IsPlaying(); }, "next match", 60);
    person.watch = {};
    EXPECT_FALSE(flew);
    // The shown number must have moved, not just its target, although the counter was behind the
    // team page all the time.
    EXPECT_GT(Hub().coin.shown, dollars);
    EXPECT_TRUE(person.Sees("teamPage"));
    EXPECT_FALSE(person.Sees("mask")) << "nobody can see what it would hide";
    EXPECT_EQ(Match().other.nick, GameInfo::Property()->TeamNameList.at(1));
    EXPECT_EQ(Hub().gem.target, Data::Account.cash);
    EXPECT_EQ(Hub().coin.target, Data::Account.money);
    person.Tap("bottomButtonPlay");
    person.Find("AutoPanel");
    person.Wait(0.5f);
    EXPECT_EQ(person.Read("txtNoticeGameInfo"), kuJsonTable::getLocalFormatData("Main_Lang", "PICKUP_GAME", 1));
    person.Look("98-back-at-the-match");
    PlayOn(person);
    person.WaitFor([&] { return person.Sees("txtAutoTimer"); }, "next step", 60);
    // Leaves the tab just while the countdown is visible, the moment at which the blocking panel
    // could be left lying over the other page.
    person.Tap("bottomButtonTeam");
    EXPECT_FALSE(person.Sees("AutoBlockPanel")) << "over his team";
}

/// A new level comes and goes over them, and the next match begins.
TEST_F(AutoPlayTest, ItLeavesTheSettingsAlone) {
    FoundClub(0);
    Person person({folder});
    Enter(person);
    BeginAutoPlay(person);
    Tab().OnOption();
    PlayOn(person);
    // The match is over but the settings still lie on top, so this tap must reach their switch. If
    // the auto panel took it, the question that StopAutoPlay answers would appear instead.
    person.Tap("btnSound");
    EXPECT_FALSE(person.Sees("messagePopup")) << "whether it shall end";
    EXPECT_FALSE(person.Find("btnSound").Get<Toggle>()->IsOn());
    person.Find("pageLevelUp");
    person.WaitFor([&] { return !person.Sees("pageLevelUp"); }, "end of the new level");
    person.Find("settingPage");
    EXPECT_FALSE(person.Sees("bottomButtonPlay")) << "over their last lines";
    person.WaitFor([] { return Tab().IsStarting() || GameInfo::IsPlaying(); }, "next match", 60);
    person.Wait(0.3f);
    EXPECT_FALSE(person.Sees("mask"));
    Hub().Open<PageLevelUp>();
    person.PressBack();
    EXPECT_FALSE(person.Sees("bottomButtonPlay")) << "over the new level";
    // Switching the page off is enough to bring the bottom menu back, without any button being
    // pressed.
    Hub().Place<PageLevelUp>()->SetActive(false);
    EXPECT_TRUE(Hub().MainBottomButton->Active());

    person.WaitFor([] { return GameInfo::IsPlaying(); }, "next match");
    PlayOn(person);
    Tab().OnSpin();
    person.WaitFor([] { return GameInfo::IsPlaying(); }, "third match", 60);
    EXPECT_TRUE(person.Sees("bgGroup"));
    person.PressBack();
    EXPECT_FALSE(person.Sees("bgGroup")) << "the hall stands before the court";
}

/// It waits for an answer that only the player can give, and ends where nothing leads on.
TEST_F(AutoPlayTest, TroubleNeverLeavesADeadEnd) {
    FoundClub(1);
    Person person({folder});
    Enter(person);
    BeginAutoPlay(person);
    PlayOn(person);
    // The flag and the contents are written straight into the records, so a box turns up after
    // this match whatever the server has answered.
    Data::LeagueGameResult.boxReward = true;
    Data::Reward.SetBoxRewardData(Json::Parse(R"({"ball":[{"reward":{"type":3,"value":80,"param":0}}]})"));
    person.WaitFor([&] { return person.Sees("openReward"); }, "reward box", 60);
    // Set only once the box is in view, so that the refusal meets the request for the next match.
    // Nobody taps the box: the auto mode has to get past it alone.
    Disturb("/pickup/beginGame", Refused);
    person.WaitFor([&] { return person.Sees("messagePopup"); }, "refused match", 60);
    EXPECT_FALSE(AutoGameManager::IsOn()) << "it would ask again for ever";
    person.Tap("Common_Lang.CONFIRM");
    person.Wait(0.5f);

    BeginAutoPlay(person);
    // Has to stand before PlayOn, because the result is sent when the match ends.
    Disturb("/pickup/endGame", Refused);
    PlayOn(person);
    person.WaitFor([&] { return person.Sees("messagePopup"); }, "refused result", 60);
    person.Wait(6);
    EXPECT_TRUE(person.Sees("messagePopup")) << "nobody has read it yet";
    person.Tap("Common_Lang.CONFIRM");
    person.Find("btnRegularGame");
    person.Wait(1);
    EXPECT_FALSE(AutoGameManager::IsOn());

    Dismiss(person);
    person.Tap("Main_Lang.PICKUP_GAME_02");
    person.Tap("Main_Lang.GAME_TYPE_0002");
    BeginAutoPlay(person);
    PlayOn(person);
    // Moves the end of the day into the past only after the match has been played, so the message
    // must come from the steps that follow it.
    Data::League.timeEnd = LocalTime::Now(-1);
    person.WaitFor([&] { return person.Sees("messagePopup"); }, "end of the day", 60);
    person.Wait(6);
    EXPECT_EQ(person.Read("messageTxt"), kuJsonTable::getLocalData("Main_Lang", "INFOTEXT_TIME_END"));
    person.Tap("Common_Lang.CONFIRM");
    person.WaitFor([] { return Scenes::Active() == "Title"; }, "new day");
}

/// For the eyes: PLAY_PICTURES=folder keeps these screens.
TEST_F(AutoPlayTest, AutoPlayCanBeLookedAt) {
    if (!std::getenv("PLAY_PICTURES")) GTEST_SKIP();
    for (const char* language : {"EN", "DE", "AR"}) {
        std::filesystem::remove_all(folder);
        FoundClub(1);
        Person person({folder, language, 540, 960});
        Enter(person);
        BeginMatch(person);
        person.Look("98-auto-off");
        person.Tap("btnAuto");
        person.Wait(1);
        person.Look("98-auto-match");
        PlayOn(person);
        // In the order in which the auto mode reaches them, since it doesn't go back to a step it
        // has left. The timer is waited for too, so that each picture shows the countdown.
        for (const char* step : {"btnConfirm", "gameResultStat", "startMenu"}) {
            person.WaitFor([&] { return person.Sees(step) && person.Sees("txtAutoTimer"); }, step, 60);
            person.Wait(0.5f);
            person.Look(std::string("99-auto-") + step);
        }
    }
}

}  // namespace
