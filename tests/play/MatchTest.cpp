/*
 * Plays matches from home to the result and on to the next one, and checks what the user sees,
 * hears and earns on the way. The helpers of MatchTest found a club in a certain state, lead a
 * Person to home or into a match, and shorten or decide that match; the tests then tap, or write
 * into the records, and wait for what follows. Requests to the server pass through
 * HttpRequest::post, which a test can replace to count, delay, refuse or hold them, with the usual
 * handler still doing the work. GameInfo, IngameInfo and VX::Data are shared with the running
 * game, so a value written there takes effect at once. Where a Person ends with its scope and
 * another one starts on the same folder, the game has been closed and opened again.
 */
#include <chrono>

#include "engine/animation/Playback.h"
#include "engine/core/Loop.h"
#include "engine/core/Scenes.h"
#include "engine/core/Touches.h"
#include "engine/services/Calendar.h"
#include "engine/world/Camera.h"
#include "game/api/Account.h"
#include "game/api/AdReward.h"
#include "game/api/Dual.h"
#include "game/api/NetworkManager.h"
#include "game/api/PickupGame.h"
#include "game/competitions/PageArena.h"
#include "game/competitions/PanelOpponentInfo.h"
#include "game/core/GameProperty.h"
#include "game/core/Known.h"
#include "game/core/kuJsonTable.h"
#include "game/core/PageBase.h"
#include "game/core/PopUpController.h"
#include "game/core/Rewards.h"
#include "game/core/StageManager.h"
#include "game/court_player/Ball.h"
#include "game/court_player/BallHandling.h"
#include "game/court_player/Character_Base.h"
#include "game/court_player/Player.h"
#include "game/home/EntryPopups.h"
#include "game/lobby/GameSoundController.h"
#include "game/lobby/MainUIManager.h"
#include "game/match/IngameInfo.h"
#include "game/match/MissMatchPlayer.h"
#include "game/match/PosetionManager.h"
#include "game/match_screens/AutoGameManager.h"
#include "game/match_screens/CourtLabels.h"
#include "game/match_screens/GameResult.h"
#include "game/match_screens/GameStart.h"
#include "game/match_screens/OpenReward.h"
#include "game/match_screens/PageLevelUp.h"
#include "game/match_screens/PanelIngame.h"
#include "game/match_screens/PlayPage.h"
#include "game/onboarding/TutorialController.h"
#include "game/people/MatchTexts.h"
#include "game/records/Account.h"
#include "game/records/AdReward.h"
#include "game/records/BattlePass.h"
#include "game/records/Competitions.h"
#include "game/records/Dual.h"
#include "game/records/Inventory.h"
#include "game/records/League.h"
#include "game/records/Mail.h"
#include "game/records/Missions.h"
#include "game/records/Offers.h"
#include "game/records/PickupGame.h"
#include "game/records/Spin.h"
#include "game/shop/Packs.h"
#include "game/shop/Spin.h"
#include "game/team/TeamPage.h"
#include "tests/play/PlayTest.h"

namespace {

using VX::Http::HttpRequest;

// Gives the tests clubs of different ages, short ways to home and into a match, and control over
// length and score, so that a test can begin at the moment it is about.
class MatchTest : public PlayTest {
protected:
    // The switch that PlayShortQuaters turns on lives in the game's shared properties and not in
    // the fixture. Left on, it would shorten the matches of the tests that follow in the same
    // process.
    ~MatchTest() override { GameInfo::Property()->useTestForceTotalPosetion = false; }

    /// A club that has been playing for a while: nobody leads it by the hand any more. It has won all games, or so many
    /// a day, of the first days of next week. Then it is the day after, or that day.
    void FoundClub(int days = 0, int today = 0, int games = 6) {
        // The lambda plays the club's past as part of the founding, before a Person exists. With
        // FoundClub(6) it goes through days 0 to 5, wins six games on each and ends on day 6.
        Person::FoundClub(folder, [&] {
            for (int day = 0; day < days; day++) {
                GoTo(day);
                Person::Ask(VX::Http::Account::Login);
                for (int game = 0; game < games; game++) WinAtTheServer();
            }
            // Goes on to the later of both days. FoundClub(1, 7, 1) has played one day and wants
            // day 7, so it goes to max(1, 6) = 6. With no arguments the sum is 0 and the clock
            // isn't touched.
            if (days + today > 0) GoTo(std::max(days, today - 1));
        });
    }
    /// Its next match is the second one of its first day.
    void FoundClubInItsFirstDay() {
        // One victory without a call of GoTo, so the clock stays on the day of the founding and
        // the next match is still one of the same day.
        Person::FoundClub(folder, [] {
            Person::Ask(VX::Http::Account::Login);
            WinAtTheServer();
        });
    }
    // Plays a match by requests alone, without a court. The beginning has to be reported before
    // the end, as the server is asked in the same order in a real match; the first number of the
    // second request says that it was won, and 80 to 70 is the score.
    static void WinAtTheServer() {
        Person::Ask(VX::Http::League::BeginGame, VX::Http::Possessions{28, 28, 28, 28}, int(GameType::Regular));
        Person::Ask(VX::Http::League::EndGame, 1, 80, 70, std::string());
    }

    static void GoHome(Person& person) {
        // The condition also acts: when he stands on the page before a match, with no popup open
        // and no match running, it sends him to the main page. It may be asked many times, so the
        // move is tied to the state it finds and is not repeated once he is home.
        const auto home = [&] {
            const bool before = person.Sees("startMenu") && !GameInfo::IsPlaying();  // to where the playoffs lead him
            if (before && !PopUpController::IsAnyOpen()) Tab().MovePage(PlayPageFlow::MainPage);
            return person.Sees("btnRegularGame");
        };
        person.GoOnUntil(home, "home");
    }
    /// What the lobby tells and offers on the way.
    static void Dismiss(Person& person) {
        // The first wait gives a popup the time to open. After each round another second passes,
        // because the next one may come only when the last has closed. Twenty rounds are the
        // limit, so a popup that returns for ever doesn't hang the test.
        person.Wait(0.6f);
        for (int popups = 0; PopUpController::IsAnyOpen() && popups < 20; popups++) {
            PopUpController::CloseAllPopup();
            person.Wait(1);
        }
    }

    /// Nothing is in his way.
    struct AtHome : Person {
        // The order matters: the base class starts the game, then he is led home, and what has
        // opened there is closed last. Tests that use it can tap at once.
        explicit AtHome(const Device& device) : Person(device) {
            GoHome(*this);
            Dismiss(*this);
        }
    };

    /// As long as it takes to see that it goes on.
    static void PlayShortQuaters(int possessions = 2) {
        // Sets how many possessions a quarter has from now on. It may be called before a match or
        // during it; the destructor of the fixture takes the switch back.
        GameInfo::Property()->useTestForceTotalPosetion = true;
        GameInfo::Property()->testTotalPosetion = possessions;
    }
    /// The chance of a match is not what is tested.
    static void Lead(int points) {
        // Whoever is to lead gets the other side's score plus the distance. At 40 to 38, Lead(9)
        // makes 47 to 38 and Lead(-9) makes 40 to 49; Lead(0) draws level. It sets a distance and
        // adds nothing, so repeated calls do no harm.
        IngameInfo& match = Match();
        if (points >= 0)
            match.me.point = match.other.point + points;
        else
            match.other.point = match.me.point - points;
    }

    /// Up to its result, from wherever he is.
    static void WinMatch(Person& person) {
        person.GoOnUntil([] { return GameInfo::IsPlaying(); }, "match");
        PlayShortQuaters();
        // Sets the lead again each time the condition is asked, as both sides go on scoring in the
        // last quarter. A single call at its start could be overtaken and end in a defeat or in
        // overtime. The quarters before are left to chance.
        const auto over = [&] {
            if (IngameInfo::quater == 4) Lead(9);
            return person.Sees("btnConfirm");
        };
        person.WaitFor(over, "result", 300);
    }

    /// From home through a match with all that a player can do in it, to the next one.
    void PlayMatch(const Person::Device& device) {
        // Founds its own club, so it needs an empty folder; a caller that uses it several times
        // has to clear the folder in between.
        FoundClub();
        Person person(device);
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
        person.Wait(2.5f);
        person.Look("32-versus");
        person.WaitFor([&] { return !person.Sees("groupStadium"); }, "court");
        person.Look("33-quarter");

        person.Tap("btnSpeedUp");
        // The usual speed isn't 1 but a property of the game, so the faster ones are compared with
        // it. The wait looks for any scale above it, because the request for the boost has to be
        // answered first.
        const float usual = GameInfo::Property()->MatchTimeScale();
        person.WaitFor([&] { return Clock::scale > usual; }, "faster match");
        EXPECT_FALSE(person.Sees("popupAuto")) << "what is free begins without a question";
        person.Look("34-faster");
        // The first tap switches off, back to the usual speed, and the second one on again at one
        // and a half times that. The arrow follows the state, while the timer stays in both.
        for (const float faster : {1.f, 1.5f}) {  // it can be switched off and on
            person.Tap("btnSpeedUp");
            EXPECT_FLOAT_EQ(Clock::scale, faster * usual);
            EXPECT_EQ(person.Sees("speedUPArrow"), faster > 1);
            EXPECT_TRUE(person.Sees("txtTimerSpeedUp")) << "its time goes on";
        }
        person.Tap("bottomButtonTeam");
        // The time that was left of the boost is put aside while he is with his team. Back at the
        // match it has to count as running again.
        EXPECT_GT(VX::Data::AdReward.speedUpKept, 0) << "his match waits";
        person.Tap("bottomButtonPlay");
        EXPECT_TRUE(VX::Data::AdReward.IsSpedUp());

        EXPECT_FALSE(person.Sees("popTip_Clutch")) << "nobody skips his first match";
        person.Tap("btnClutch");
        person.Find("popupAuto");
        // The score before the jump, for the news will tell both this one and the one after it. It
        // has to be taken before the confirmation, since the possessions are played out behind the
        // clutch page.
        const std::pair before(Match().me.point, Match().other.point);
        person.Tap("btnUse");
        person.Find("clutchTimePage");
        person.Wait(0.7f);
        person.Look("37-clutch");
        Hub().bottomButtonTeam->Set(true);
        EXPECT_FALSE(person.Sees("clutchTimePage")) << "over his team";
        person.Tap("bottomButtonPlay");
        // Page and mask have both to be gone: the display is covered while the score jumps, and a
        // look in between would meet neither the old state nor the new one.
        person.WaitFor([&] { return !person.Sees("clutchTimePage") && !person.Sees("mask"); }, "end of the jump", 60);
        EXPECT_EQ(IngameInfo::quater, 4);
        person.Wait(0.5f);
        person.Look("34-clutch-news");
        // From 20:18 to 60:57 the news reads 20 – 18  »  60 – 57. In Arabic the order of all four
        // numbers and the arrow is turned round, 57 – 60  «  18 – 20, so the numbered places are
        // mirrored while the arguments stay as they are.
        const char* change = device.language == "AR" ? "{3} – {2}  «  {1} – {0}" : "{0} – {1}  »  {2} – {3}";
        EXPECT_EQ(person.Read("noticeMark"),
                  Format(change, before.first, before.second, Match().me.point, Match().other.point));

        // Fills the second man's skill at each asking until arrow and tip are both shown. Doing it
        // once wouldn't be enough: the match goes on meanwhile and may use the charge or show
        // something else in the tip's place.
        const auto isCharged = [&] {
            Player& man = *Match().me.players[1];  // chance may have left all of them half charged
            man.condition.skillCoolTime = man.stat().S_SKILL_COOL;
            return person.Sees("skillArrow") && person.Sees("popTip_Skill");
        };
        person.WaitFor(isCharged, "charged skill", 60);
        person.Look("35-charged");
        person.Tap("skillArrow");
        person.Find("SkillProductionActive");
        person.Wait(0.5f);
        person.Look("36-skill");

        const std::string over = kuJsonTable::getLocalData("Main_Lang", "INFOTEXT_FULL_TIME");
        // Sees comes first, so the text is read only while the label is there. The comparison goes
        // through the table of texts and thus holds for each language that PlayMatch is called
        // with.
        person.WaitFor([&] { return person.Sees("txtQuater") && person.Read("txtQuater") == over; }, "last whistle",
                       300);  // a close match may need overtime
        person.Wait(0.7f);
        person.Look("37-whistle");
        person.WaitFor([&] { return person.Sees("btnConfirm"); }, "result", 120);
        person.Wait(1);
        person.Look("38-result");
        // Compared with the record of the match itself, since the score is a matter of chance and
        // no fixed number could be expected.
        EXPECT_EQ(person.Read("txtPointMine"), std::to_string(Match().me.point));
        EXPECT_TRUE(person.Sees("playerName")) << "whose points the other figures are";
        EXPECT_EQ(VX::Data::League.playCountRegularToday, 1);
        EXPECT_FALSE(Preferences::Has("SAVE"));
        person.Tap("btnConfirm");
        // The comma lets a second pass before each look, also after a box was closed. So the loop
        // takes as many boxes as come, one after the other, and none if there are none.
        while (person.Wait(1), person.Sees("openReward")) {
            person.Find("panelNext");
            person.Look("39-reward");
            person.Tap("Common_Lang.CONFIRM");
        }

        person.Find("gameResultStat");
        person.Wait(0.5f);
        person.Look("40-team");
        // Begins with 1, for tab 0 is the one that the page opens with and has just been looked
        // at.
        for (int tab = 1; tab < 4; tab++) {
            person.Tap("toggleBtnArr", tab);
            person.Look("40-tab-" + std::to_string(tab));
        }
        person.Tap("Common_Lang.CONFIRM");
        person.Wait(2);
        // Whether a level is reached here isn't what is tested, so both ways are accepted: with
        // the page it has to be left by a tap, without it the page before the next match follows
        // directly.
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
        // The boost runs by time and not by match, so it has to carry over into the next one and
        // say so.
        person.Find("speedUpStillOn");
        person.Look("43-still-faster");
    }
};

}  // namespace

/// It goes on where it stood, and what covers it moves as ever. The first page comes before the jump ball.
TEST_F(MatchTest, WaitsBehindWhateverLiesOverIt) {
    FoundClub();
    Person person({folder});
    person.GoOnUntil([] { return GameInfo::IsPlaying(); }, "match");
    // Pointers to the methods that open something over a running match. Each round opens one, sees
    // that the match stands, closes it with the back key and sees that the match moves, so the
    // next round starts from a running match.
    for (const auto open : {&PlayPage::OnAutoSkill, &PlayPage::OpenOpponentInfo, &PlayPage::ShowBtnMoreGroup,
                            &PlayPage::OnDailyMission, &PlayPage::OnOption}) {
        Rewards::PlayGetItemEffect(*Hub().toGem);  // it lies above them both, and doesn't stay enlarged
        person.Wait(0.05f);
        (Tab().*open)();
        // Taken after the page has opened. Four seconds pass for the player, but the clock of the
        // match may not move by more than a rounding error.
        const double stood = Clock::now;
        person.Wait(4);
        EXPECT_NEAR(Clock::now, stood, 1e-6);
        // The effect on the gem was started just before the match was halted. That it has come
        // back to its normal size shows that what lies above the match doesn't depend on the
        // halted clock.
        EXPECT_EQ(Hub().toGem->Scale().x, 1);
        // Some of the five aren't popups, so there may be no current one to look at. If there is
        // one, its opening animation has to have run to its end as well.
        if (const auto& popup = PopUpController::curOpenPopup) {
            EXPECT_EQ(popup->object().Scale().x, 1);
        }
        person.PressBack();
        // More than two seconds of match time have to pass, which a single frame after the closing
        // wouldn't bring.
        person.WaitFor([&] { return Clock::now > stood + 2; }, "match");
    }

    Tab().OnDailyMission();
    // Hides and shows the lobby while the missions lie open. Coming back must not set the court in
    // motion again below them, so each animated thing on the stage is asked for its step in time,
    // which has to be zero.
    Hub().ShowLobby(false);  // for a hat that he opens from there
    Hub().ShowLobby(true);
    person.Wait(1);
    for (const Animated* one : Find<StageManager>()->stageObject->AllBelow<Animated>(false))
        EXPECT_EQ(one->Delta(), 0) << one->object().name;
    person.PressBack();

    Tab().OpenOpponentInfo();
    person.Wait(1);
    Hub().bottomButtonTeam->Set(true);  // as a man's card does who has just been signed
    person.Tap("bottomButtonPlay");
    person.WaitFor([] { return IngameInfo::posetion > 1; }, "second possession");
    // The jump to the team and back skips the panel's own way of closing. The match goes on when
    // he returns, and so the panel must have gone, or it would cover a running match.
    EXPECT_FALSE(Tab().Place<PanelOpponentInfo>()->OwnActive()) << "the match runs on behind it";

    person.Tap("bottomButtonTeam");
    Hub().Get<TeamPage>().OnOffenseStrategy();
    const double stood = Clock::now;
    person.Wait(4);
    EXPECT_NEAR(Clock::now, stood, 1e-6) << "he is choosing his tactics";
    // Closes the tactics but leaves him on the team's tab. The value in stood is from before, so
    // both waits together must not have moved the clock; the tap on the play tab lets it run.
    person.PressBack();
    person.Wait(4);
    EXPECT_NEAR(Clock::now, stood, 1e-6) << "they score without him while he looks at his team";
    person.Tap("bottomButtonPlay");
    person.WaitFor([&] { return Clock::now > stood + 2; }, "match");
}

/// The boosts stand where the tabs would be, and one tap brings those back.
TEST_F(MatchTest, TheTabsComeWithTheDrawer) {
    static const Person::Device devices[] = {
        {folder, "EN", 540, 960}, {folder, "DE", 720, 1600}, {folder, "AR", 768, 1024}};
    for (const Person::Device& device : devices) {
        // Each device begins with an empty folder and a new club, so no match that was broken off
        // in the round before is taken up again.
        std::filesystem::remove_all(folder);
        FoundClub();
        Person person(device);
        person.GoOnUntil([] { return GameInfo::IsPlaying(); }, "match");
        PlayShortQuaters();
        // While both clubs are presented the tabs are hidden already, and they stay so on the
        // court and beside the rival's panel. They come with the drawer alone.
        person.WaitFor([&] { return person.Sees("groupStadium"); }, "way onto the court");
        person.Wait(1.5f);
        person.Look("44-versus");
        EXPECT_FALSE(person.Sees("bottomButtonTeam"));
        person.WaitFor([&] { return !person.Sees("groupStadium"); }, "court");
        person.Wait(4);
        person.Look("44-court");
        EXPECT_FALSE(person.Sees("bottomButtonTeam"));
        Tab().OpenOpponentInfo();
        person.Wait(0.5f);
        person.Look("44-rival");
        EXPECT_FALSE(person.Sees("bottomButtonTeam"));
        person.PressBack();
        Tab().ShowBtnMoreGroup();
        person.Wait(0.5f);
        person.Look("44-drawer");
        EXPECT_TRUE(person.Sees("bottomButtonTeam"));
        person.PressBack();
        EXPECT_FALSE(person.Sees("bottomButtonTeam") || person.Sees("btnMoreGroup"));
        // He is on this tab, so the tap has nowhere to lead; what it may do is put the drawer and
        // its tabs away again.
        person.Tap("bottomButtonPlay");  // where he is already
        person.Wait(0.5f);
        EXPECT_FALSE(person.Sees("bottomButtonTeam") || person.Sees("btnMoreGroup"));
        person.Tap("bottomButtonTeam");
        person.Wait(1);
        EXPECT_TRUE(person.Sees("teamPage"));
        person.Look("44-team");
        // From the team the back key leads into the match, and he finds it as he left it, without
        // drawer and tabs.
        person.PressBack();  // to his match
        EXPECT_FALSE(person.Sees("bottomButtonTeam") || person.Sees("btnMoreGroup"));
        person.WaitFor([&] { return person.Sees("huddle"); }, "break", 200);
        person.Wait(1);
        person.Look("44-break");
        EXPECT_FALSE(person.Sees("bottomButtonTeam"));
        person.WaitFor([&] { return person.Sees("btnConfirm"); }, "result", 1000);
        person.Look("44-result");
        // The bar was out of sight for the length of the match. At the result it has to be back in
        // full, not halfway through fading in.
        EXPECT_EQ(Hub().MainBottomButton->Get<Element>()->Alpha(), 1);
    }
}

/// The back key takes him to his team before the match is on, or a message opens.
TEST_F(MatchTest, WaitsForWhoeverIsAwayWhenItBegins) {
    for (const bool message : {false, true}) {
        SCOPED_TRACE(message);
        std::filesystem::remove_all(folder);
        FoundClub();
        Person person({folder});
        person.GoOnUntil([&] { return person.Sees("btnRegularGame") && !PopUpController::IsAnyOpen(); }, "home");
        // The detour over the team gives the back key somewhere to lead when it is pressed after
        // the start.
        person.Tap("bottomButtonTeam");
        person.Tap("bottomButtonPlay");
        person.GoOnUntil([&] { return person.Sees("btnGameStart") && !PopUpController::IsAnyOpen(); }, "start");
        person.Wait(1);
        person.Tap("btnGameStart");
        // The tap has only asked for a match. What happens next falls into the gap before it
        // stands on the court, and that gap is what the test is about.
        EXPECT_FALSE(GameInfo::IsPlaying());
        // Either a message opens over the page or he goes away by the back key. In both cases the
        // match does begin but has to stay before its first possession, for as long as twenty
        // seconds.
        message ? Hub().OpenPopupMessage("news") : person.PressBack();
        person.Wait(20);
        EXPECT_TRUE(GameInfo::IsPlaying());
        EXPECT_EQ(IngameInfo::posetion, 0) << "they play without him";
        // Once he has confirmed the message, or has come back to the tab, the possessions start to
        // count.
        person.Tap(message ? "Common_Lang.CONFIRM" : "bottomButtonPlay");
        person.WaitFor([] { return IngameInfo::posetion > 1; }, "match");
    }
}

// The whole way once, on the default device. The test with the pictures takes the same way for
// three languages and three shapes of screen.
TEST_F(MatchTest, FromHomeThroughAMatchToTheNextOne) { PlayMatch({folder}); }

/// For the eyes: PLAY_PICTURES=folder keeps every step in each language and shape of screen.
TEST_F(MatchTest, EveryStepCanBeLookedAt) {
    if (!std::getenv("PLAY_PICTURES")) GTEST_SKIP();
    for (const char* language : {"EN", "DE", "AR"})
        for (const auto& [width, height] : {std::pair(1080, 1920), {1536, 2048}, {1080, 2400}}) {
            PlayMatch({folder, language, width, height});
            // PlayMatch founds a club at its start, so the folder has to be emptied between two
            // runs.
            std::filesystem::remove_all(folder);
        }
}

// Starts without a founded club, so the Person is led through the first evening from the very
// beginning. Three matches are steered to a defeat, a victory and a draw after four quarters,
// which then has to be decided in a fifth.
TEST_F(MatchTest, ANewClubLosesWinsAndGoesIntoOvertime) {
    Person person({folder});
    // The lead that is forced in the fourth quarter, the quarter in which the match has to end,
    // and the word at its result. The third one is level after four, and the lead of 4 that is set
    // in the fifth makes it a victory.
    const struct {
        int lead, quaters;
        const char* word;
    } matches[] = {{-9, 4, "Defeat"}, {9, 4, "Victory"}, {0, 5, "Victory"}};
    int played = 0;
    for (const auto& match : matches) {
        SCOPED_TRACE(played);
        person.GoOnUntil([] { return GameInfo::IsPlaying(); }, "a match");
        if (played == 0) KeepNewsForTomorrow();
        PlayShortQuaters();
        bool told = false;
        const auto over = [&] {
            // Just the second match is given a clear lead in its first half; the others are kept
            // level. That makes the tip about jumping to the end due in one match of three, and
            // told remembers it, since the tip may have gone by the time of the result.
            if (IngameInfo::quater <= 2) Lead(played == 1 ? 12 : 0);
            told |= person.Sees("popTip_Clutch");
            if (IngameInfo::quater == 4) Lead(match.lead);
            if (IngameInfo::quater == 5) Lead(4);
            return person.Sees("btnConfirm");
        };
        person.WaitFor(over, "result", 300);
        EXPECT_EQ(told, played == 1) << "whoever leads safely can jump to the end";
        EXPECT_EQ(IngameInfo::quater, match.quaters);
        EXPECT_EQ(person.Read("txtResultDesc"), match.word);
        // Counts the match and compares in one step: after the first result the server has to know
        // one match. From here on, played is the index of the next round.
        EXPECT_EQ(VX::Data::League.playCountRegularToday, ++played);
        EXPECT_EQ(Preferences::Text("SAVE"), "");
    }
    // The button for the start alone isn't enough, for it can also be seen below a page or popup
    // that still wants an answer.
    const auto isNext = [&] {
        return person.Sees("btnGameStart") && !PageBase::Front() && !PopUpController::IsAnyOpen();
    };
    person.GoOnUntil(isNext, "the fourth match");
    EXPECT_EQ(person.Read("txtWinLoseCount"), "Won 2, lost 1");
    // The question for stars must not have come during the first evening. On the next day the same
    // call is allowed to ask, and the preference notes that it did.
    EXPECT_EQ(Preferences::Int("RATE_US"), 0) << "on his first evening he only plays";
    BeginDay();
    Tab().Get<GameStart>().AskForStars();
    EXPECT_EQ(Preferences::Int("RATE_US"), 1) << "asked what the game is worth";
}

/// At twelve moments the player closes the game, and starts it again.
TEST_F(MatchTest, GoesOnWhereItWasClosed) {
    FoundClub();
    // Counts the requests that begin a match while everything is passed on unchanged. This is how
    // the test tells a match that was taken up again from one that was begun anew.
    int begun = 0;
    HttpRequest::post = [&](const std::string& uri, const Form& form, auto done) {
        begun += uri.ends_with("/league/beginGame");
        usual(uri, form, done);
    };
    // Both helpers make a condition for the table below. The values are captured by copy, as the
    // call that made the lambda has ended long before the condition is asked.
    const auto sees = [](const char* name) { return [name](Person& person) { return person.Sees(name); }; };
    const auto plays = [](int quater) {
        return [quater](Person&) {
            // The second possession at least, so that the game is closed in the middle of a
            // quarter and not on its threshold.
            return GameInfo::IsPlaying() && IngameInfo::quater == quater && IngameInfo::posetion > 1;
        };
    };
    // In the order in which a player meets them. Each round has to come from where the one before
    // was closed to the next moment, so changing the order would ask for something that has
    // passed.
    const std::pair<const char*, std::function<bool(Person&)>> moments[] = {
        {"home", sees("btnRegularGame")},
        {"before the match", sees("btnGameStart")},
        {"on the way onto the court", sees("groupStadium")},
        {"first quarter", plays(1)},
        {"second quarter", plays(2)},
        {"third quarter", plays(3)},
        {"clutch time", sees("clutchTimePage")},
        {"last quarter", plays(4)},
        {"result", sees("gameResultMenu")},
        {"reward", sees("btnConfirm")},
        {"box score", sees("gameResultStat")},
        {"next match", [](Person&) { return GameInfo::IsPlaying(); }}};
    for (const auto& [what, comes] : moments) {
        SCOPED_TRACE(what);
        // A new Person for each moment: it finds the folder as the last one left it, and the end
        // of the round closes the game at the moment that has just been reached.
        Person person({folder});
        PlayShortQuaters(4);
        const auto event = [&] {
            // This page doesn't come by itself. Once the match stands on the court he asks for the
            // jump, and then the round ends while the jump is still going on.
            if (std::string_view(what) == "clutch time" && GameInfo::IsPlaying() && !person.Sees("groupStadium") &&
                !person.Sees("InvisibleClutchButton")) {
                person.Tap("btnClutch");
                person.Tap("btnUse");
                person.Find("clutchTimePage");
            }
            return comes(person);
        };
        person.GoOnUntil(event, what);
    }
    // Twelve closings, but three matches begun: a match that was taken up again is not reported as
    // a new one.
    EXPECT_EQ(begun, 3);  // after the last whistle the next one comes
}

/// Closed before the server's answer to a result came, and again before the next match stood on the court.
TEST_F(MatchTest, AResultCountsOnlyForItsOwnMatch) {
    FoundClub();
    bool counted = false, begun = false;
    HttpRequest::post = [&](const std::string& uri, const Form& form, auto done) {
        // The server does its work in any case; what is changed is what the game hears of it. For
        // the first result the callback isn't called at all, so it is counted there while the game
        // doesn't know.
        usual(uri, form, [&, uri, done](Http::Reply reply) {
            if (uri.ends_with("/league/endGame") && !counted) return void(counted = true);
            done(reply);
            // Set after the answer has been handed on, and only when a result has been dropped
            // before. So it marks the beginning of the match that follows that result.
            begun |= counted && uri.ends_with("/league/beginGame");
        });
    };
    // The loop takes the addresses, because the flags change while a round is running. The first
    // run ends when the result has been counted, the second when the next match has been agreed.
    for (const bool* closed : {&counted, &begun}) {
        Person person({folder});
        PlayShortQuaters();
        person.GoOnUntil([&] { return *closed; }, "end of this run");
    }
    Person person({folder});
    person.GoOnUntil([] { return GameInfo::IsPlaying() && IngameInfo::quater == 1 && IngameInfo::posetion > 1; },
                     "second match");
    // The first run has left a result without an answer. If one of the later runs reported it
    // again and it were taken for the second match's, there would be two here.
    EXPECT_EQ(VX::Data::League.playCountRegularToday, 1);
}

/// Each request of a match fails in every way before it succeeds.
TEST_F(MatchTest, WhateverGoesWrongThereIsAWayOn) {
    FoundClub();
    using enum Http::Outcome;
    // Counts per address, so each kind of request goes through its own failures, whatever else is
    // asked in between.
    std::map<std::string, int> asked;
    HttpRequest::post = [&](const std::string& uri, const Form& form, auto done) {
        // Outside the lobby's scene requests go through undisturbed, and they aren't counted
        // either.
        if (Scenes::Active() != "UI") return usual(uri, form, done);
        // The first time the server does what it is asked, but the game hears that there was no
        // connection. The second time it is refused without reaching the server. From the third on
        // it works, so a request has to be made three times to get its answer.
        switch (asked[uri]++) {
            case 0:  // done, but the answer doesn't arrive
                return usual(uri, form, [=](auto) { done({NoConnection, ""}); });
            case 1:
                // Answered later and not within the call, as a real answer would be; the caller
                // has returned by then.
                return AnswerLater([=] { done({Refused, "3001"}); });
        }
        usual(uri, form, done);
    };
    Person person({folder});
    PlayShortQuaters();
    const auto wasRefused = [&](std::string_view request) {
        // A count above 1 means that the second request of this kind has been made, and that is
        // the one which is refused.
        return std::ranges::any_of(asked,
                                   [=](const auto& one) { return one.first.ends_with(request) && one.second > 1; });
    };
    person.GoOnUntil([&] { return wasRefused("/league/endGame") && person.Sees("btnRegularGame"); }, "home");
    const auto& music = Find<GameSoundController>()->bgmList;
    // After the failed result he is back at home, where one of the tracks has to be playing again
    // and not silence from the match that was left.
    EXPECT_TRUE(std::ranges::any_of(music, &SoundSource::IsPlaying));
    person.GoOnUntil([] { return GameInfo::IsPlaying() && VX::Data::League.playCountRegularToday == 2; },
                     "third match");
    // Makes sure that these requests have been made in the lobby at all. Had one of them not been,
    // its failures would have been passed without being tried.
    for (const char* uri : {"/league/beginGame", "/league/income", "/league/endGame"})
        EXPECT_GE(std::ranges::count_if(asked, [&](const auto& one) { return one.first.ends_with(uri); }), 1) << uri;
}

/// News, tips, marks and hints take turns, and none lies over the men.
TEST_F(MatchTest, OnlyOneThingSpeaksAtATime) {
    FoundClub();
    Person person({folder});
    person.GoOnUntil([] { return GameInfo::IsPlaying() && IngameInfo::posetion > 0; }, "match");
    std::set<std::string> heard;
    // Runs while the game goes on and counts which of the named things are really visible. More
    // than one at the same moment is an error, and the text tells which they were.
    person.watch = [&] {
        std::string now;
        int speak = 0;
        for (const char* name : {"panelQuaterStart", "SkillProductionActive", "SetPlayProductionActive", "popTip_Skill",
                                 "saveOne", "plan", "txtNotice", "MissMatchImg", "txtDialogue"}) {
            if (!person.Sees(name)) continue;
            // A thing can be active and yet faded out, by itself or by a parent. So the opacity is
            // multiplied up to the root: 0.5 below a parent with 0 gives 0, and that one doesn't
            // speak.
            float alpha = 1;
            for (const Object* part = &person.Find(name); part; part = part->Parent())
                if (const auto* element = part->Get<Element>()) alpha *= element->Alpha();
            if (alpha == 0) continue;
            speak++;
            now += name + std::string(" ");
            heard.insert(name);
        }
        EXPECT_LE(speak, 1) << now;
    };
    person.Wait(20);
    // Charges a man and calls him by his card, so that a skill's production is sure to be among
    // what wants to speak.
    Match().me.players.front()->condition.ChargeSkill();
    person.Tap("players", 0);
    person.Wait(60);
    // Without this the test would also pass in a match where nothing was ever said. At least these
    // three kinds must have had their turn.
    for (const char* name : {"txtNotice", "popTip_Skill", "SkillProductionActive"})
        EXPECT_EQ(heard.count(name), 1u) << name;
}

/// Nobody's strength lasts a whole match.
TEST_F(MatchTest, ATiredPlayerGivesWayToOneFromTheBench) {
    FoundClub();
    Person person({folder});
    person.GoOnUntil([&] { return GameInfo::IsPlaying() && !person.Sees("groupStadium"); }, "match");
    // The man at place 2 and the reserve with the same number. Both are kept by reference to the
    // man and not by place, as the places change when one replaces the other.
    const Ref<Player> tired = Match().me.players[2], fresh = Match().me.subPlayers[2];
    person.WaitFor([] { return IngameInfo::posetion > 1; }, "first possession");
    IngameInfo::totalPosetion = 40;  // in the last minute of a quarter tired men run, too
    person.Tap("btnStaminaBoost");   // by mistake: it stays for the moment when it helps
    person.Find("nobodyIsTired");
    // No strength left makes the change due at the next occasion. The card at his place showing
    // the other man is the sign that it has happened.
    tired->condition.stamina = 0;
    const PanelIngame& display = Find<PlayPage>()->Get<PanelIngame>();
    person.WaitFor([&] { return display.players[2]->player == fresh; }, "change", 60);
    person.Look("53-changed");

    // Who is called while he shoots stays called.
    const auto defends = [now = IngameInfo::posetion] {
        return IngameInfo::posetion > now && !Manager().IsPlayerTurn();
    };
    person.WaitFor(defends, "attack of the others", 60);
    // A skill that needs one step and has it is charged. UpdateStamina has to follow, as the
    // values have been written past the methods that keep the display up to date. The tap then
    // spends the charge, which falls to 0.
    fresh->stat().S_SKILL = fresh->stat().S_SKILL_COOL = fresh->condition.skillCoolTime = 1;
    fresh->condition.UpdateStamina();
    person.Tap("players", fresh->index);
    EXPECT_EQ(fresh->condition.skillCoolTime, 0);

    // A second man is made ready in the same way while the first one's call still stands. His card
    // must not look ready, and a tap on it gives an answer but no second call.
    Player& next = *Match().me.players[1];
    next.stat().S_SKILL = next.stat().S_SKILL_COOL = next.condition.skillCoolTime = 1;
    next.condition.UpdateStamina();
    EXPECT_FALSE(display.players[1]->IsReady()) << "a card that beats would be tapped";
    person.Tap("players", next.index);
    // The whole list is compared and not just its first entry, so an additional call would be
    // noticed.
    EXPECT_EQ(Match().me.skillPlayers, std::vector<Ref<Player>>{fresh}) << "the first call counts";
    person.Look("54-one-at-a-time");
    const auto refusal = [](const char* key) { return kuJsonTable::getLocalData("Tuto_Lang", key); };
    EXPECT_EQ(person.Read("refusal"), refusal("ONE_AT_A_TIME")) << "he wonders why nothing happens";
    person.WaitFor([&] { return !person.Sees("refusal"); }, "end of the answer");

    // With so long a way to the next charge, neither of them gets ready again by himself during
    // the rest of the test.
    for (Player* man : {fresh.Get(), &next}) man->stat().S_SKILL_COOL = 99;  // the match goes on meanwhile
    const auto isHotManUp = [&] {
        // Written again at each asking, as strength goes down while the match runs and he would be
        // replaced.
        fresh->condition.stamina = 5;  // he stays as long as that takes
        // Makes whoever is shooting the one with 50 of 50 and all the others men without a try, so
        // the hot man is the present shooter in each attack. The tap to defend is offered against
        // him.
        for (const Ref<Player>& man : Match().other.players)
            man->instantRecord().FGA = man->instantRecord().FGM = man == Manager().stagePosetion.shotPlayer ? 50 : 0;
        Match().other.led = {};
        return person.Sees("tapDefend");
    };
    person.WaitFor(isHotManUp, "attack of the others", 200);
    // A fifth of his strength is too little for a call. The skill is used through the card
    // directly, and the reason for the refusal has to be the tiredness this time, not the other
    // call.
    next.condition.stamina = next.condition.staminaMax / 5;
    person.Wait(0.4f);
    display.players[size_t(next.index)]->UseSkill();
    EXPECT_EQ(person.Read("refusal"), refusal("TIRED_TAP_STAMINA"));
    person.Look("55-tired");

    // The boost gives each a third of his strength: his man comes back once he isn't the more tired one.
    ASSERT_EQ(Match().me.players[2], fresh);
    fresh->stat().S_SKILL_COOL = 99;  // or he would stay for a tap
    // Fully charged, so that the man on the bench has his skill ready when he comes back.
    tired->condition.skillCoolTime = tired->stat().S_SKILL_COOL;
    person.Tap("btnStaminaBoost");
    person.Tap("btnUse");
    person.Wait(1);
    person.Look("56-refreshed");
    // He had a fifth and the boost adds a third: 0.2 + 0.33 = 0.53. The tolerance leaves room for
    // what he spends in the second before the look.
    EXPECT_NEAR(display.players[size_t(next.index)]->guageStamina->Part(), 0.5f, 0.1f);
    person.WaitFor([&] { return display.players[2]->player == tired; }, "his man", 200);
    person.Look("57-back");
}

// The use of a boost and the time until the next one have to outlive a closed game. It is used in
// a first run, the stored time is falsified, and a second run takes up the same match.
TEST_F(MatchTest, ARestartDoesntBringTheStaminaBoostBack) {
    FoundClub();
    {
        Person person({folder});
        person.GoOnUntil([] { return GameInfo::IsPlaying() && IngameInfo::posetion > 1; }, "match");
        // Somebody has to be tired, or the boost would be kept for later instead of being used.
        Match().me.players[2]->condition.stamina = 1;
        person.Tap("btnStaminaBoost");
        person.Tap("btnUse");
        person.WaitFor([] { return !Find<PlayPage>()->HasStaminaBoost(); }, "boost");
        // A day ahead, stored while the game is still running, so that the next run reads it. Save
        // is called because the values have to be in the folder before this Person ends.
        Preferences::Set("STAMINA_READY", LocalTime::Now(86400).Text());  // as after the clock has been set back
        Preferences::Save();
    }
    Person person({folder});
    person.GoOnUntil([] { return GameInfo::IsPlaying(); }, "match that was broken off");
    EXPECT_TRUE(Match().me.bStaminaBoost);
    EXPECT_FALSE(Find<PlayPage>()->HasStaminaBoost());
    // Still waiting, but at most 1800 seconds: the stored day isn't taken over as it is, or a
    // clock that was wrong once would lock the boost for that long.
    EXPECT_GT(Find<PlayPage>()->staminaReady.Remaining(), 0);
    EXPECT_LE(Find<PlayPage>()->staminaReady.Remaining(), 1800);
}

/// Also when the popup has been open since there was still something to jump over.
TEST_F(MatchTest, NoClutchTimeIsSpentOnTheLastPossessions) {
    FoundClub();
    Person person({folder});
    person.GoOnUntil([] { return GameInfo::IsPlaying() && IngameInfo::posetion > 0; }, "match");
    PlayPage& tab = *Find<PlayPage>();
    // The popup is opened while the jump is still allowed; the numbers are changed below it.
    person.Tap("btnClutch");
    IngameInfo::quater = 4;
    for (const int left : {15, 14}) {
        // The end of the quarter is moved so that a certain number of possessions is left. With 15
        // the jump is still open, with 14 it isn't, so this is the boundary from both sides.
        IngameInfo::totalPosetion = IngameInfo::posetion + left;
        tab.CheckClutchTimeBtn();
        EXPECT_EQ(tab.IsClutchTimeOpen(), left == 15);
    }
    const int uses = VX::Data::AdReward.clutchCount;
    // The popup was opened in time, but by now there is too little left. The tap has to close it
    // with an explanation, and the number of uses stays as it was noted.
    person.Tap("btnUse");
    person.Find("hiddenBtn001Text");
    EXPECT_EQ(VX::Data::AdReward.clutchCount, uses);
    EXPECT_FALSE(person.Sees("popupAuto"));

    // The jump begins and the match ends right behind it. The result has to come out, and the page
    // of the jump must have closed itself.
    tab.ClutchTime();  // the server's answer was long on its way
    GameInfo::state = GameState::GameOver;
    tab.OnGameEnd();
    person.Find("gameResultMenu");
    EXPECT_FALSE(person.Sees("clutchTimePage")) << "it would lie over the result for ever";
}

// Sets the scores of the men by hand and reads which of them the news names. In a break a shared
// lead isn't praised; at the end the hero is named although he shares it, unless somebody has more
// than he has.
TEST_F(MatchTest, OnlyWhoLeadsAloneIsTheTopScorerOfABreak) {
    FoundClub();
    Person person({folder});
    person.GoOnUntil([] { return GameInfo::IsPlaying() && IngameInfo::posetion > 0; }, "match");
    PlayInfo& me = Match().me;
    me.calledPoints = 6;
    // All start with the same three points, reserves included, so at first nobody leads.
    for (const Ref<Player>& man : me.GetPlayers()) man->playerPoint = 3;
    auto& display = Tab().Get<PanelIngame>();
    const auto names = [&](const Player& man) {
        return person.Read("txtNotice").find(ShortName(man.stat().NAME())) != std::string::npos;
    };
    for (const bool alone : {false, true}) {
        // Adds 0 in the first round and 1 in the second: with 3 among many threes he isn't named,
        // with 4 he is.
        me.players[1]->playerPoint += alone;
        display.ShowBreakNews(*me.players[1]);
        EXPECT_EQ(names(*me.players[1]), alone);
    }
    // Draws level with the best scorer, who has 4, and is made the winner of the last possession.
    me.players[0]->playerPoint = me.GetBestScorer()->playerPoint;
    Manager().stagePosetion.winner = me.players[0];
    display.ShowEnd(true);
    EXPECT_TRUE(names(*me.players[0])) << "his teammates cheer him, though he shares the best score";
    Player& replaced = *me.subPlayers.at(0);
    // A reserve with 30 points leads by far. Both figures are set, the record and the man's own
    // count, so that they don't contradict each other, and now he is the one to be named.
    replaced.instantRecord().PTS = replaced.playerPoint = 30;
    display.ShowEnd(true);
    EXPECT_TRUE(names(replaced)) << "nobody who has scored less leads the way";
}

/// Both clubs of a duel stand there before the server has agreed. When it doesn't, the player is where he was.
TEST_F(MatchTest, ARefusedDuelLeadsBack) {
    FoundClub();
    Person person({folder});
    GoHome(person);
    // The order is needed: the list brings the rivals, and the first one's number is what the last
    // request asks about.
    Person::Ask(VX::Http::Dual::GetInfo);
    Person::Ask(VX::Http::Dual::GetList);
    const int rival = VX::Data::Dual.opponentList.front()->number;
    Person::Ask(VX::Http::Dual::GetOpponentInfo, rival);

    // Keeps the callback of this one request, so the test decides when the answer comes and which
    // it is. All other requests go their usual way.
    std::function<void(Http::Reply)> answer;
    HttpRequest::post = [&](const std::string& uri, const Form& form, auto done) {
        uri.ends_with("/dual/beginGame") ? void(answer = done) : usual(uri, form, done);
    };
    GameInfo::gameType = GameType::ArenaGame;
    Find<PlayPage>()->StartDuel(rival);
    // The condition is that a callback is there, which means that the game has asked. Before that
    // there would be nothing to call.
    person.WaitFor([&] { return bool(answer); }, "question");
    person.Wait(1.5f);
    // The picture of both clubs stands although the answer is still outstanding, so the player
    // doesn't look at an unchanged page while the line is slow.
    EXPECT_TRUE(person.Sees("groupStadium"));
    person.Look("54-duel");
    answer({Http::Outcome::Refused, "3001"});
    person.WaitFor([&] { return !person.Sees("groupStadium"); }, "way back");
    Dismiss(person);
    // Back at home and no longer starting. If the latter stayed set, the next tap on a start might
    // be taken for a second one.
    EXPECT_TRUE(person.Sees("btnRegularGame"));
    EXPECT_FALSE(Find<PlayPage>()->IsStarting());
}

/// The kinds of match beside the season's.
TEST_F(MatchTest, EveryCompetitionHasItsResultAndAWayOn) {
    FoundClub();
    Person person({folder});
    // The kind of match is chosen first, then the page before it is opened, so the page finds the
    // right kind when it comes up.
    const auto enter = [](int gameType) {
        GameInfo::gameType = gameType;
        Find<PlayPage>()->MovePage(PlayPageFlow::Match);
    };
    // What has to be asked and opened before each kind can start. The duel doesn't go over the
    // page before a match: it needs the rival from the server and is started with his number.
    const struct {
        const char* what;
        std::function<void()> begin;
    } matches[] = {{"street",
                    [&] {
                        Person::Ask(VX::Http::PickupGame::GetInfo);
                        enter(GameType::Pickup);
                    }},
                   {"tournament", [&] { enter(GameType::Tournament); }},
                   {"arena", [&] {
                        Person::Ask(VX::Http::Dual::GetInfo);
                        Person::Ask(VX::Http::Dual::GetList);
                        const int rival = VX::Data::Dual.opponentList.front()->number;
                        Person::Ask(VX::Http::Dual::GetOpponentInfo, rival);
                        GameInfo::gameType = GameType::ArenaGame;
                        Find<PlayPage>()->StartDuel(rival);
                    }}};
    for (const auto& match : matches) {
        SCOPED_TRACE(match.what);
        GoHome(person);
        match.begin();
        person.GoOnUntil([] { return GameInfo::IsPlaying(); }, "match");
        person.Wait(8);
        person.Look(std::string("49-") + match.what);
        WinMatch(person);
        person.Look(std::string("50-") + match.what);
        // The name of the stage is kept from the result and compared with the box score. By then
        // the next match may have been prepared, and the page must not already speak of that one.
        const std::string stage = person.Read("txtPlace");
        person.Tap("btnConfirm");
        person.Find("gameResultStat");
        EXPECT_EQ(person.Read("txtPlace"), stage) << "though the next one waits already";
        person.Look(std::string("50-box-score-") + match.what);
        // Goes on until neither the button of the result nor the box score is left. Where that
        // leads depends on the kind of match, so no certain page is expected here.
        person.GoOnUntil([&] { return !person.Sees("btnConfirm") && !person.Sees("gameResultStat"); }, "way on");
        person.Wait(1);
        person.Look(std::string("51-") + match.what);
        const auto& dollars = Find<MainUIManager>()->coin;
        // The counter runs up to the account after the prizes have flown. If it stopped below or
        // above it, the game would have shown another sum than the server has paid.
        person.WaitFor([&] { return dollars.shown == VX::Data::Account.money; }, "all dollars", 5);
        EXPECT_EQ(Find<MainUIManager>()->gem.shown, VX::Data::Account.cash);
        // Back to the usual kind and to the main page, so that the next round finds home as the
        // first one did.
        GameInfo::gameType = GameType::Regular;
        Find<PlayPage>()->MovePage(PlayPageFlow::MainPage);
    }
}

/// Neither possessions that nobody sees nor clutch time promise dollars that the server doesn't pay.
TEST_F(MatchTest, TheDollarCounterNeverRunsBack) {
    FoundClub();
    // Two ways to play possessions that nobody watches: a street game, and a league match with a
    // jump to its end.
    for (const bool street : {true, false}) {
        Person person({folder});
        GoHome(person);
        Person::Ask(VX::Http::PickupGame::GetInfo);
        GameInfo::gameType = street ? GameType::Pickup : GameType::Regular;
        Find<PlayPage>()->MovePage(PlayPageFlow::Match);
        person.GoOnUntil([] { return GameInfo::IsPlaying() && IngameInfo::posetion > 0; }, "match");
        if (!street) Find<PlayPage>()->ClutchTime();
        uint64_t counted = 0;
        const auto played = [&] {
            // The goal of the counter is taken and not what it shows, since the shown number is
            // still running behind. A goal that was lower than at the last look would be a promise
            // taken back.
            const uint64_t now = Find<MainUIManager>()->coin.target;
            EXPECT_GE(now, counted) << "in quarter " << IngameInfo::quater << ", possession " << IngameInfo::posetion;
            counted = now;
            // Stops with fewer than four possessions to go, in the second quarter of the street
            // game or the fourth of the league match. The result, which settles the sum, isn't
            // part of this.
            return IngameInfo::quater == (street ? 2 : 4) && IngameInfo::totalPosetion - IngameInfo::posetion < 4;
        };
        person.WaitFor(played, "last possessions", 120);
    }
}

// A ticket grows back with time. With none left the start is refused and explained; when its time
// has come the counter goes up without a new request, and the same button starts the match.
TEST_F(MatchTest, AStreetGameWaitsForATicket) {
    FoundClub();
    AtHome person({folder});
    Person::Ask(VX::Http::PickupGame::GetInfo);
    constexpr int minutes = 10, most = 5;
    // No ticket out of five, and the last one was counted nine and a half minutes ago with ten
    // minutes for each. So the next is half a minute away, which the short waits until the first
    // tap don't use up.
    VX::Data::PickupGame.ticket.Init(0, most, LocalTime::Now(-9.5 * 60), minutes);
    GameInfo::gameType = GameType::Pickup;
    Find<PlayPage>()->MovePage(PlayPageFlow::Match);
    person.Wait(2);
    Dismiss(person);
    EXPECT_EQ(person.Read("txtTicket"), "0/5");
    person.Tap("btnGameStart");
    person.Find("noTickets");
    person.Look("69-no-ticket");
    EXPECT_FALSE(Find<PlayPage>()->IsStarting());

    // Now the full ten minutes have passed and one ticket has come: 0/5 becomes 1/5.
    VX::Data::PickupGame.ticket.time = LocalTime::Now(-minutes * 60);
    person.Wait(1.5f);
    EXPECT_EQ(person.Read("txtTicket"), "1/5");
    person.Tap("btnGameStart");
    person.WaitFor([] { return GameInfo::IsPlaying(); }, "match");
}

/// The picture of both clubs has gone before the referee throws the ball up.
TEST_F(MatchTest, TheJumpBallIsSeenWhileTheGameIsSpedUp) {
    FoundClub();
    AtHome person({folder});
    // The boost runs from before the beginning, for it shortens the time in which the presentation
    // of the clubs has to be gone.
    VX::Data::AdReward.speedUpEndTime = LocalTime::Now(600);
    person.GoOnUntil([&] { return GameInfo::IsPlaying() && person.Sees("versus"); }, "match");
    person.WaitFor([&] { return !person.Sees("versus"); }, "court");
    // Keeps the greatest height of the ball from the moment the court is free until the first
    // possession begins. Had the throw been over before, the ball wouldn't have been above the
    // mark any more.
    float highest = 0;
    const auto begins = [&] {
        highest = std::max(highest, Find<PosetionManager>()->stagePosetion.ball->object().WorldPosition().y);
        return IngameInfo::posetion == 1;
    };
    person.WaitFor(begins, "first possession");
    EXPECT_GT(highest, 4);
    EXPECT_FLOAT_EQ(Clock::scale, 1.5f * GameInfo::Property()->MatchTimeScale());
}

/// On a slow line, the answer to the first tap comes after the second one.
TEST_F(MatchTest, SpeedUpIsAsHeHasSwitchedItLast) {
    FoundClub();
    Person person({folder});
    person.GoOnUntil([] { return GameInfo::IsPlaying(); }, "match");
    // The free boost is requested directly, with the same method as callback that sets up the
    // speed in the game, and it has to be running before the line is made slow.
    VX::Http::AdReward::UseFreeSpeedUp(Bind(&Tab(), &PlayPage::InitSpeedUp));
    const auto& boosts = VX::Data::AdReward;
    person.WaitFor([&] { return boosts.IsSpedUp(); }, "speed-up");
    // Each request leaves a second late, and the copies in the lambda keep its arguments until
    // then. Two quick taps are therefore both made before the first answer.
    HttpRequest::post = [=, this](const std::string& uri, const Form& form, auto done) {
        AfterReal(1, [=, this] { usual(uri, form, done); });
    };
    // Off and on again. The answer to the first tap arrives when he has long switched back on, and
    // it must not turn the boost off. The watch looks all the time and not just at the end, so a
    // short interruption is found as well.
    Tab().OnSpeedUp();
    Tab().OnSpeedUp();
    person.watch = [&] { EXPECT_TRUE(boosts.IsSpedUp()); };
    person.Wait(4);
}

/// Whoever has a ticket may skip the advert. During one the game stands still, and closing it early earns nothing.
TEST_F(MatchTest, AnAdvertOrATicketDoublesWhatAMatchHasEarned) {
    FoundClub();
    Person person({folder});
    WinMatch(person);
    // From here on he taps twice, as people do. What the second tap must not do is checked after
    // the steps that close something.
    person.impatient = true;
    // The three values from before the advert: the text of the prize, the points of the pass and
    // the tickets. What follows is measured against them.
    const std::string earned = person.Read("txtReward");
    const int passPoints = VX::Data::BattlePass.point;
    const int tickets = VX::Data::Inventory.GetNum(VX::Data::RewardType::AdTicket);
    // Starts an advert from the question and makes sure that the game stands still during it. It
    // is used twice, once for an advert that is closed early and once for one that is seen to its
    // end.
    const auto watch = [&] {
        person.Tap("Shop_Lang.AD_WATCH");
        person.Wait(2);
        EXPECT_EQ(Clock::scale, 0);
    };

    // A boost with one minute left: the speed is 3 now and 2 without it, as one and a half times
    // the usual 2.
    VX::Data::AdReward.speedUpEndTime = LocalTime::Now(60);
    Find<PlayPage>()->InitSpeedUp();
    EXPECT_EQ(Clock::scale, 3);
    person.Tap("btnAdvertise");
    EXPECT_EQ(person.Read("txtTicket"), Format("X {0}", tickets));
    person.Look("66-ticket");
    watch();
    // The boost ends while the advert covers the game. Setting the speed back to normal at that
    // moment would start the clock under the advert, so it has to stay at zero until the advert is
    // closed.
    Pass(61);
    person.Wait(1);
    EXPECT_EQ(Clock::scale, 0) << "a boost has ended under the advert";
    person.Look("67-advert");
    person.Tap("btnClose");
    person.Wait(2);
    EXPECT_FALSE(Find<MainUIManager>()->bottomButtonShop->IsOn()) << "the second tap has reached what lies behind";
    EXPECT_EQ(Clock::scale, 2);
    // He has closed the advert before its end, so the prize is what it was.
    EXPECT_EQ(person.Read("txtReward"), earned);

    person.Tap("btnAdvertise");
    // All requests are refused for one attempt and then go their usual way again. The ticket has
    // to be there still and the prize unchanged, so a second attempt is possible.
    HttpRequest::post = [](auto&, auto&, auto done) { AnswerLater([=] { done({Http::Outcome::Refused, "3001"}); }); };
    person.Tap("Shop_Lang.AD_USE_TICKET");
    person.Wait(1);
    HttpRequest::post = usual;
    EXPECT_EQ(VX::Data::Inventory.GetNum(VX::Data::RewardType::AdTicket), tickets);
    person.Tap("btnOk");
    person.Wait(1);
    EXPECT_EQ(person.Read("txtReward"), earned);
    // Without this entry the calendar of attendance would be due, as on the first visit of a day.
    // It has to wait while the result is open.
    Preferences::Delete("ATTENDACE_DATE");
    person.Tap("Shop_Lang.AD_USE_TICKET");
    person.WaitFor([&] { return !person.Sees("btnAdvertise"); }, "reward");
    person.Wait(2);
    EXPECT_FALSE(person.Sees("popupAttendance")) << "he is still looking at what has been doubled";
    EXPECT_NE(person.Read("txtReward"), earned);
    // The points were noted after the match, so they were its earnings alone; doubled, they are
    // twice that.
    EXPECT_EQ(VX::Data::BattlePass.point, 2 * passPoints);
    // The account holds the money for the new level already. The counter leaves it out, and the
    // sum of both is the account.
    EXPECT_EQ(Find<MainUIManager>()->coin.target + uint64_t(VX::Data::LeagueGameResult.lvupRewardDollar),
              VX::Data::Account.money)
        << "match and advert have each brought a new level, whose page comes later";
    EXPECT_EQ(VX::Data::Inventory.GetNum(VX::Data::RewardType::AdTicket), tickets - 1);

    // Counts how often the reward is given. It comes when the advert has been seen to its end, and
    // closing the window afterwards doesn't give it a second time.
    int rewards = 0;
    Find<MainUIManager>()->WatchAd([&] { rewards++; });
    watch();
    person.Find("txtEarned");
    person.Wait(0.5f);
    person.Look("68-earned");
    EXPECT_EQ(rewards, 1) << "whoever ends the game now has it";
    person.Tap("btnClose");
    person.impatient = false;
    person.Wait(1);
    EXPECT_EQ(rewards, 1);

    auto& account = VX::Data::Account;  // without a ticket he is asked, and who has paid for it sees none at all
    // With no ticket a question comes first, and a No neither pays anything nor leaves the clock
    // standing.
    VX::Data::Inventory.SetNum(VX::Data::RewardType::AdTicket, 0);
    Find<MainUIManager>()->WatchAd([&] { rewards++; });
    person.Tap("txtYesNo_No");
    person.Wait(1);
    EXPECT_GT(Clock::scale, 0);
    // With the skipping paid for, the reward follows at once, without question or advert: the
    // count goes from 1 to 2, the refused attempt having added nothing.
    account.skipRewardAds = account.skipRewardAdsNumber;
    Find<MainUIManager>()->WatchAd([&] { rewards++; });
    person.Wait(1);
    EXPECT_EQ(rewards, 2);
}

// The club has already won once today, so this victory is the second. It brings a box, then the
// box score, and then the page of a new level, each waiting until the one before has been closed.
TEST_F(MatchTest, TheSecondGameOfADayEndsWithABox) {
    FoundClubInItsFirstDay();
    Person person({folder});
    WinMatch(person);
    person.Tap("btnConfirm");
    person.Find("panelNext");
    person.Look("57-box");
    person.impatient = true;  // the second tap isn't meant for the box score
    person.Tap("Common_Lang.CONFIRM");
    person.Find("gameResultStat");
    person.Wait(1);
    person.Look("59-after");
    EXPECT_TRUE(VX::Data::Account.bLevelUp);
    EXPECT_EQ(Find<MainUIManager>()->coin.shown + uint64_t(VX::Data::LeagueGameResult.lvupRewardDollar),
              VX::Data::Account.money)
        << "the dollars of a new level come with its own page";
    person.impatient = false;
    // A long wait without a tap: the page of the new level is due but mustn't push itself in front
    // of what he is reading. His tap on the button brings it.
    person.Wait(15);
    EXPECT_FALSE(person.Sees("pageLevelUp")) << "he still reads";
    person.Tap("Common_Lang.CONFIRM");
    person.Find("pageLevelUp");
    person.Wait(10);
    person.Tap("tapToContinue");
    person.Find("btnGameStart");
}

/// Until he knows the standings, one page follows the result: his new level, with what the box holds.
TEST_F(MatchTest, ANewcomerReadsNoBoxScore) {
    FoundClubInItsFirstDay();
    Person person({folder});
    WinMatch(person);
    // Set after the match and before the tap, as the way on from the result is chosen then. With
    // one match known he goes straight to the level page, and the list there holds what the box
    // would have shown.
    Known::matches = 1;
    person.Tap("btnConfirm");
    person.Find("pageLevelUp");
    person.Find("listReward");
    for (const char* page : {"gameResultStat", "openReward"}) EXPECT_FALSE(person.Sees(page)) << page;
    person.Wait(10);
    person.Tap("tapToContinue");
    person.Find("btnGameStart");
}

/// The first tactic or set play that he hears of is explained on its own page.
TEST_F(MatchTest, ANewLevelTellsANewcomerOnlyOfMoreOfWhatHeKnows) {
    FoundClubInItsFirstDay();
    Person person({folder});
    EnterLobby(person);
    VX::Data::Account.level = 3;
    // Opens the page of the level and counts its cards by asking for one after the other until
    // there is none. Then it hides the page, so the next call starts afresh. The level stays 3 all
    // the time; just what he knows differs.
    const auto told = [&] {
        Hub().Get<PageLevelUp>().Open({});
        person.Wait(4);
        int cards = 0;
        while (person.Sees("UnlockImage", cards)) cards++;
        person.Look("level-" + std::to_string(cards));
        Hub().Place<PageLevelUp>()->SetActive(false);
        return cards;
    };
    // With tactics and set plays both still to come and the beginner's state of the club, four
    // cards are shown. In the next state it is a single one, and as soon as tactics aren't to come
    // any more two are added: 1 + 2 = 3.
    ToCome::tactics = true;
    ToCome::setPlays = true;
    EXPECT_EQ(told(), 4);
    Known::matches = 2;
    EXPECT_EQ(told(), 1) << "a building";
    ToCome::tactics = false;
    EXPECT_EQ(told(), 3) << "and one for each side of the court";
}

/// A match offers to double one thing: its box only once the day's results can't be doubled any more.
TEST_F(MatchTest, ABoxIsDoubledWhenTheResultIsNot) {
    // Up to four results a day can be doubled. The past of this club uses up all four, so the
    // match that is played here has to make its offer on the box.
    constexpr int doublings = 4;
    Person::FoundClub(folder, [] {
        Person::Ask(VX::Http::Account::Login);
        // Games 0 to 3 each bring a key, which is redeemed at once. Game 4 brings none, which
        // shows that the limit is reached. The box has no key in any of the five.
        for (int game = 0; game < 5; game++) {
            WinAtTheServer();
            const auto& result = VX::Data::LeagueGameResult;
            EXPECT_EQ(result.rewardTwiceKey.empty(), game >= doublings);
            EXPECT_TRUE(result.boxRewardTwiceKey.empty());
            if (game < doublings) Person::Ask(VX::Http::AdReward::GetTwiceReward, result.rewardTwiceKey);
        }
    });
    Person person({folder});
    WinMatch(person);
    EXPECT_FALSE(person.Sees("btnAdvertise"));
    person.Tap("btnConfirm");
    person.Find("panelNext");
    const auto won = VX::Data::Reward.Get(VX::Data::RewardType::Ball, 0);
    // The box has to hold balls, or there would be nothing to compare, and the pointer is
    // dereferenced further down.
    ASSERT_TRUE(won);
    const uint64_t balls = VX::Data::Account.ball;
    person.Tap("btnAdvertise");
    person.Tap("Shop_Lang.AD_USE_TICKET");
    person.WaitFor([&] { return VX::Data::Account.ball > balls; }, "reward");
    person.Wait(1.5f);
    person.Look("58-doubled");
    // The account had the balls of the box already when it was noted, so doubling adds the same
    // number once more.
    EXPECT_EQ(VX::Data::Account.ball, balls + uint64_t(won->num));
}

/// The dollars of a new level come with its own page.
TEST_F(MatchTest, AMatchThatEndsBehindAnotherTabPaysAsWell) {
    FoundClub();
    Person person({folder});
    person.GoOnUntil([] { return GameInfo::IsPlaying(); }, "match");
    PlayShortQuaters();
    MainUIManager& hub = *Find<MainUIManager>();
    const auto& account = VX::Data::Account;
    hub.Get<AutoGameManager>().bAutoChekcing = true;  // or it would wait for him
    // Hides the whole tab, as when he looks at another one, and the match has to play on and be
    // settled without its page.
    hub.Place<PlayPage>()->SetActive(false);
    // The end is read from the server's count of matches and not from a button, since nothing of
    // the match can be seen now.
    const auto over = [] {
        if (IngameInfo::quater == 4) Lead(9);
        return VX::Data::League.playCountRegularToday == 1;
    };
    person.WaitFor(over, "result", 300);
    person.Wait(3);
    ASSERT_TRUE(account.bLevelUp);
    const int pay = VX::Data::LeagueGameResult.lvupRewardDollar;
    // The account has the money for the new level, but the counter stays behind by just this sum
    // until the page of the level tells of it.
    EXPECT_EQ(hub.coin.shown + uint64_t(pay), account.money);
    EXPECT_EQ(person.Read("levelText"), std::to_string(account.level));
    // Sets up the bar again from the account. That mustn't give away the sum that is held back,
    // though the account contains it.
    hub.TopUIFirstSetting();  // as when he closes the settings
    EXPECT_EQ(hub.coin.shown + uint64_t(pay), account.money);

    // The result has waited behind the other tab and is gone through as usual. After the box score
    // the sum is still missing; with the page of the level the counter reaches the account.
    hub.Place<PlayPage>()->SetActive(true);
    person.Tap("btnConfirm");
    person.Find("gameResultStat");
    person.Wait(1);
    EXPECT_EQ(hub.coin.shown + uint64_t(pay), account.money);
    person.Tap("Common_Lang.CONFIRM");
    person.Find("tapToContinue");
    person.Wait(1);
    EXPECT_EQ(hub.coin.shown, account.money);
}

/// In some plays of this skill the ball comes to him from one side line to the other.
TEST_F(MatchTest, ACalledManIsSeenWithTheBallThatHeWaitsFor) {
    FoundClub();
    Person person({folder});
    person.GoOnUntil([] { return GameInfo::IsPlaying(); }, "match");
    // Skills are numbered from one, and the list of their plays from zero, so number 2 has its
    // plays at index 1.
    constexpr int stairsInTheAir = 2;
    PlayInfo& me = Match().me;
    Player& man = *me.players[1];
    man.stat().S_SKILL = stairsInTheAir;
    int seen = 0, outside = 0, burns = 0;  // frames
    // Looks at the running attacks of his side in which a skill is played, and skips everything
    // else. It counts how long the ball burns and how often it is out of the picture.
    person.watch = [&] {
        const StagePosetion& stage = Manager().stagePosetion;
        if (!stage.IsSkill() || !stage.IsPlayerTurn() || Manager().IsPosetionEnded()) return;
        burns += stage.ball->IsBurning();
        const glm::vec3 at = Camera::Main()->ToViewport(stage.ball->object().WorldPosition());
        seen++;
        // The view goes from 0 to 1 in both directions. At the upper end the limit isn't the
        // screen's edge but where the display begins, since a ball behind the score can't be seen
        // either.
        outside += at.x < 0 || at.x > 1 || at.y > MatchView::Get().FreeOfCourt().high;
    };
    // Each play of the skill has its turn. To get exactly this one, the skill is used first and
    // then the choice of plays is narrowed to it, before the court is told of the call; in another
    // order chance would pick one.
    for (const Posetion& play : PosetionList::Get().skillPosetionList[stairsInTheAir - 1]) {
        // Waits for an attack of his side that can still be changed and in which no other call is
        // open. The call would come to nothing otherwise, or belong to another possession.
        const auto attacks = [&] { return Manager().IsPlayerTurn() && Manager().MayChange() && !me.HasCalledSkill(); };
        person.WaitFor(attacks, "attack", 60);
        EXPECT_FALSE(Manager().stagePosetion.ball->IsBurning()) << "of the last skill";
        man.condition.UseSkillImmediately();
        man.condition.skillPosetions = {&play};
        CourtPlay::Get().OnCalled();
        person.WaitFor([] { return Manager().stagePosetion.IsSkill() && Manager().IsPosetionEnded(); }, "basket", 60);
    }
    // The watch refers to the counters here, so it is taken off before they are read.
    person.watch = {};
    // Enough frames have to have been seen for the share to mean something. Less than one in a
    // hundred may be outside: of 500 at most 4.
    EXPECT_GT(seen, 100);
    EXPECT_GT(burns, 50);
    EXPECT_LT(100 * outside, seen);
}

// Compares the part of the screen that the camera takes for free with where the cards and the
// score really are, and with the values it assumes when there is no display.
TEST_F(MatchTest, TheCameraKnowsWhatCardsAndNewsLeaveFree) {
    FoundClub();
    Person person({folder});
    person.GoOnUntil([] { return GameInfo::IsPlaying(); }, "match");
    person.WaitFor([] { return Tab().Get<PanelIngame>().IsCourtFree(); }, "court");
    // The second one is made with its defaults: these are the values that hold without a display.
    const MatchView::FreePart free = MatchView::Get().FreeOfCourt(), withoutDisplay;
    const auto part = [&](const char* name, size_t corner) {
        // The height of a corner as a share of the screen, so that it can be compared with the
        // free part, which is given in the same way.
        return person.Find(name).Get<Element>()->Corners()[corner].y / Camera::Screen().y;
    };
    EXPECT_GE(free.low, part("players", 2) - 0.01f);
    EXPECT_LE(free.high, part("txtMyPoint", 0));
    // The defaults have to be near the measured values; otherwise the picture would jump when the
    // display comes or goes.
    EXPECT_NEAR(free.low, withoutDisplay.low, 0.02f);
    EXPECT_NEAR(free.high, withoutDisplay.high, 0.02f);
}

// Sets up shooter and defender by hand and plays through a stop: the praise is asked for first,
// and it appears when the shot turns out to have missed and the defender stood near.
TEST_F(MatchTest, AStopIsPraisedWithItsNews) {
    FoundClub();
    Person person({folder});
    PanelIngame::knowsToShoot = true;  // or its tip might come just as he taps
    person.GoOnUntil([] { return GameInfo::IsPlaying(); }, "match");
    person.WaitFor([] { return Tab().Get<PanelIngame>().IsCourtFree(); }, "court");
    Player& guest = *Match().other.players[0];
    MatchView& view = MatchView::Get();
    StagePosetion& stage = Manager().stagePosetion;
    // Places a man on a line along the court, so the distance between two men is the difference of
    // their x.
    const auto stands = [](Player& man, float x) { man.character->object().SetWorldPosition({x, 0, 0}); };
    stage.shotPlayer = &guest;
    stage.stopper = Match().me.players[1];
    stands(guest, 0);
    stands(*stage.stopper, 2);
    // Asking for the praise shows nothing yet. The news of the miss brings it out, while a basket
    // drops it.
    view.ShowNoticeDefense();
    EXPECT_FALSE(person.Sees("noticeDefense")) << "his shot is still in the air";
    view.ShowNotice(guest, MatchView::Missed, 0);
    EXPECT_TRUE(person.Sees("noticeDefense"));
    view.ShowNoticeDefense();
    view.ShowNotice(guest, MatchView::Scored, 2);
    EXPECT_FALSE(person.Sees("noticeDefense")) << "he has missed first";
    // Plays one stop from the start, with shooter and position set anew, since the match may have
    // moved both. It tells whether the news names the defender.
    const auto praises = [&](const Ref<Player>& man, float away = 2) {
        stage.shotPlayer = &guest;
        stands(guest, 0);
        stands(*man, away);
        view.ShowNoticeDefense();
        view.ShowNotice(guest, MatchView::Missed, 0);
        return person.Read("txtNotice").find(ShortName(man->stat().NAME())) != std::string::npos;
    };
    // Six away is too far for a stop, two is near enough. The default of 2 makes the other calls
    // differ in the man alone.
    EXPECT_FALSE(praises(stage.stopper, 6)) << "everybody sees that he wasn't there";
    EXPECT_FALSE(person.Sees("noticeDefense"));
    EXPECT_TRUE(praises(stage.stopper));
    EXPECT_TRUE(person.Sees("noticeDefense"));
    EXPECT_FALSE(person.Sees("noticeMark")) << "the user hasn't sent him";
    person.Wait(0.5f);
    person.Look("55-stop");
    // The same stop, but by the man whom the user has sent. That brings the additional mark, which
    // was missing for the stopper before.
    stage.presser = Match().me.players[2];
    EXPECT_TRUE(praises(stage.presser));
    EXPECT_EQ(person.Read("noticeMark"), "Your pick");
    person.Wait(0.5f);
    person.Look("55-his-stop");
}

// Lets single men score and reads the mark beside the news. The cases build on one another, so
// they also show which mark wins when several would fit.
TEST_F(MatchTest, WhatTheUserHasDoneIsToldWithItsBasket) {
    FoundClub();
    Person person({folder});
    person.GoOnUntil([] { return GameInfo::IsPlaying(); }, "match");
    const std::vector<Ref<Player>>& men = Match().me.players;
    // Writes 1 game for each man and 0 for the second in the line-up. He alone is then the
    // newcomer, whose debut is told.
    for (const Ref<Player>& man : Match().me.GetPlayers()) man->data->record.Game() = man != men[1];
    person.WaitFor([&] { return person.Sees("noticeMark"); }, "news of the one who has just signed");
    EXPECT_EQ(person.Read("noticeMark"), "Debut!");
    person.Look("55-signed");

    MatchView& view = MatchView::Get();
    // Each call is one basket: it sets or clears first option and tactics, adds the points, shows
    // the news and returns the mark, or an empty text if none is seen. What a call doesn't set,
    // such as the asked man, stays from before.
    const auto scores = [&](Player& man, bool first = false, bool tactics = false) {
        Manager().stagePosetion.firstOption = first ? &man : nullptr;
        Match().me.bSuccessTactics = tactics;
        man.playerPoint += 2;
        view.ShowNotice(man, MatchView::Scored, 2);
        const std::string mark = person.Sees("noticeMark") ? person.Read("noticeMark") : "";
        person.Wait(0.3f);
        return mark;
    };
    person.WaitFor([] { return !Manager().IsPosetionEnded(); }, "possession");
    Manager().OnPosetionEnd(1000);  // the next one would bring news of its own
    view.CloseNoticeDefense();      // as when a possession begins
    EXPECT_EQ(scores(*men[0]), "");
    // The first basket of the newcomer is marked, his second one isn't.
    EXPECT_EQ(scores(*men[1]), "Debut!");
    person.Look("56-debut");
    EXPECT_EQ(scores(*men[1]), "");
    const Player& slow = *Match().other.players[0];
    // The mismatch would give the mark Quicker than his man. In the next call the first option
    // applies as well, and it goes before it.
    view.ShowMissMatch(slow, true);
    EXPECT_EQ(scores(*men[0]), "Quicker than " + ShortName(slow.stat().NAME()));
    EXPECT_EQ(scores(*men[0], true), "Gets the ball most") << "what he has prepared comes first";
    person.Look("59-option");
    // Now the man is the one the user has asked for, which goes before the first option. The text
    // holds a rate that depends on the match, so its beginning and end are compared.
    Manager().stagePosetion.asked = men[0];
    const std::string pick = scores(*men[0], true);
    EXPECT_TRUE(pick.starts_with("Your pick: ") && pick.ends_with("% shot")) << pick;
    // The user is still waiting for another man, so this basket isn't the one he picked. The mark
    // falls back to the first option; after that, being chosen to begin does the same.
    Match().me.awaited = men[1];
    EXPECT_EQ(scores(*men[0], true), "Gets the ball most") << "the tap came too late, and was for another man";
    Match().me.awaited = nullptr;
    Match().me.leadsOff = true;
    EXPECT_EQ(scores(*men[0], true), "Gets the ball most") << "chosen in the break: no card has told him any odds";
    Manager().stagePosetion.asked = nullptr;
    // A basket of the others, past the man whom the user has sent. His name is in the mark and not
    // the shooter's.
    Manager().stagePosetion.presser = men[1];
    EXPECT_EQ(scores(*Match().other.players[0]), "Past " + ShortName(men[1]->stat().NAME()) + "!");
    Manager().stagePosetion.presser = nullptr;
    // First option and tactics at once: the tactics win.
    EXPECT_EQ(scores(*men[0], true, true), "Good tactics!");
    // The production belongs to the possession in which it is shown. After CloseNoticeDefense, as
    // at the beginning of the next one, the same basket has no mark any more.
    view.PlayerSkillProduction(*men[0]);
    person.Wait(0.7f);
    person.Look("57-skill");
    view.PlayerSkillProduction(*men[0]);  // the next possession may have begun
    EXPECT_EQ(scores(*men[0]), "Skill!");
    view.CloseNoticeDefense();
    EXPECT_EQ(scores(*men[0]), "") << "that was the possession before";
}

// A basket and a substitution of the same man fall together. The news of the basket has to stay
// readable for a second, and the other one then follows within two more.
TEST_F(MatchTest, WhoScoresAndThenRestsIsToldOfTwiceButNotInOneBreath) {
    FoundClub();
    Person person({folder});
    person.GoOnUntil([] { return GameInfo::IsPlaying(); }, "match");
    person.WaitFor([] { return !Manager().IsPosetionEnded() && Tab().Get<PanelIngame>().IsCourtFree(); }, "possession");
    // The match is held between two possessions, so no other news can replace the sentence that is
    // compared here.
    Manager().OnPosetionEnd(1000);  // the next one would bring news of its own
    Player& man = *Match().me.players[2];
    MatchView::Get().ShowNotice(man, MatchView::Scored, 2);
    const std::string basket = person.Read("txtNotice");
    man.condition.stamina = 0;
    man.condition.CheckSubstitution(true);
    person.Wait(1);
    EXPECT_EQ(person.Read("txtNotice"), basket);
    person.WaitFor([&] { return person.Read("txtNotice") != basket; }, "news of the substitution", 2);
    EXPECT_TRUE(person.Sees("txtNotice"));
}

/// On the way up the court the mark would seem to be the last attack's.
TEST_F(MatchTest, TellsOfAMismatchNearTheBasket) {
    FoundClub();
    Person person({folder});
    person.GoOnUntil([] { return GameInfo::IsPlaying(); }, "match");
    PanelIngame::knowsToPress = true;  // or its sentence would speak instead
    // A reference to the field of the stage, so it follows whoever is to shoot at the moment, also
    // after the possession has changed.
    const Ref<Player>& shooter = Manager().stagePosetion.shotPlayer;
    // The distance counts along the length of the court, towards the basket that is attacked now.
    // Below 20 is near.
    const auto isNear = [&] {
        const float way = Manager().GetTargetHoop()->WorldPosition().x - shooter->character->object().WorldPosition().x;
        return std::abs(way) < 20;
    };
    // The shooter has to exist before his distance is asked for, so that comes last. The condition
    // wants an attack that has begun but is still far from the basket.
    const auto runs = [&] { return IngameInfo::posetion > 1 && !Manager().IsPosetionEnded() && shooter && !isNear(); };
    person.WaitFor(runs, "way up the court", 200);
    // Announced too early on purpose. It has to stay hidden on the way up, then come by itself,
    // and at that moment the shooter is near.
    MatchView::Get().ShowMissMatch(*Manager().stagePosetion.GetDefender(1), true);
    person.Wait(0.1f);
    EXPECT_FALSE(person.Sees("MissMatchImg"));
    person.Find("MissMatchImg");
    EXPECT_TRUE(isNear());

    auto& mark = *Tab().Get<PanelIngame>().object().GetBelow<MissMatchPlayer>();
    constexpr float cards = 1e4f;
    // Such high limits mean that the man is covered wherever he stands, so the mark has to hide.
    mark.Follow(cards, 2 * cards);
    EXPECT_FALSE(mark.IsSeen()) << "he is behind them";
    // Hiding what is hidden already may not count as a change of the tree; the version is compared
    // before and after a second call with the same values.
    const auto tree = mark.object().TreeVersion();
    mark.Follow(cards, 2 * cards);
    EXPECT_EQ(mark.object().TreeVersion(), tree) << "the whole screen would be arranged in each frame";
}

/// The picture follows the ball, so whoever will shoot may still be beside it.
TEST_F(MatchTest, MarksAShooterOnlyWhereHeIsSeen) {
    FoundClub();
    Person person({folder});
    person.GoOnUntil([] { return GameInfo::IsPlaying(); }, "match");
    PanelIngame::knowsToPress = true;
    int seen = 0, outside = 0;  // frames
    // Counts the frames in which the mark is shown, and among them those in which the shooter is
    // beside the picture. The place where his speech would appear is what has to be inside.
    person.watch = [&] {
        const Ref<Player>& shooter = Manager().stagePosetion.shotPlayer;
        if (!shooter || !person.Sees("MissMatchImg")) return;
        const float x = Camera::Main()->ToViewport(shooter->character->DialoguePosition->WorldPosition()).x;
        seen++;
        outside += x < 0 || x > 1;
    };
    person.WaitFor([] { return IngameInfo::posetion > 12 || IngameInfo::quater > 1; }, "some attacks", 300);
    person.watch = {};
    // No frame outside says something only if there were enough with the mark at all.
    EXPECT_GT(seen, 20);
    EXPECT_EQ(outside, 0) << "of " << seen;
}

// Goes through the last attack of a close match: when the question is put, which sign goes with
// it, what a card offers, and that the chosen man gets exactly what was offered.
TEST_F(MatchTest, IsAskedWhoTakesTheLastShotWhileSomebodyCanSaveTheMatch) {
    FoundClub();
    Person person({folder});
    person.GoOnUntil([] { return GameInfo::IsPlaying(); }, "match");
    person.WaitFor([] { return Tab().Get<PanelIngame>().IsCourtFree(); }, "court");
    PlayInfo& me = Match().me;
    // Charges the men whose skill brings two points and empties the others. Three points behind,
    // none of them could save the match, so there is nothing to ask.
    for (const Ref<Player>& man : me.players) man->condition.ChargeSkill(man->condition.SkillPoint() == 2);
    Match().other.point = me.point + 3;
    EXPECT_FALSE(MatchView::Get().AskWhoShoots()) << "nobody is ready for three points";

    person.WaitFor([] { return IngameInfo::posetion > 0 && !Manager().IsPlayerTurn(); }, "their attack", 60);
    // It is the attack of the others and one possession is left after it, the last one of the
    // match for his side.
    IngameInfo::quater = IngameInfo::MaxQuater();
    IngameInfo::posetion = IngameInfo::totalPosetion - 1;
    int behind = 2;
    // Both sides may score meanwhile, so the distance is set again all the time. The variable is
    // read at each call, which lets the test change it later.
    person.watch = [&] { Match().other.point = me.point + behind; };
    person.WaitFor([&] { return person.Sees("lastShot"); }, "question", 60);
    person.Wait(0.6f);
    EXPECT_TRUE(person.Sees("ScoreTrinkleMeImg") && !person.Sees("ScoreTrinkleOppImg")) << "the ball is his side's";
    // Two points behind, a basket for two draws level, so the sign speaks of overtime. With one
    // behind the same basket wins, and the sign has to go while the question is still open.
    EXPECT_EQ(person.Find("unsureSign").GetBelow<Text>()->Get(), "Overtime");
    person.Look("59-last-shot");
    behind = 1;
    person.Wait(0.6f);
    EXPECT_FALSE(person.Sees("unsureSign")) << "it would win the match";
    const auto& cards = Tab().Get<PanelIngame>().players;
    // Looks for a card that makes an offer. The assertion comes before the iterator is
    // dereferenced, since there may be none.
    const auto risky = std::ranges::find_if(cards, &PlayerThum::Offers);
    ASSERT_NE(risky, cards.end()) << "he may also take the risk";
    const Ref<Player> man = (*risky)->player;
    // Copied, because the offers may change once one of them is accepted; the values are needed
    // for the comparison at the end.
    const Offers::Offer offer = *Manager().offers.Made(*man);
    EXPECT_EQ(offer.points, 3) << "beside a sure two";
    (*risky)->UseSkill();
    EXPECT_EQ(me.awaited, man);
    const StagePosetion& stage = Manager().stagePosetion;
    person.WaitFor([&] { return stage.asked == man && !person.Sees("lastShot"); }, "last attack", 3);
    // Points and odds of the running attack have to be those of the card, so the player gets the
    // chance that he was shown.
    EXPECT_EQ(std::pair(stage.Worth(), stage.Promised()), std::pair(offer.points, offer.odds));
}

// The clock appears in a close final phase. Then the score is made one-sided, and it has to stay
// to the end nevertheless, without a leap of more than a second.
TEST_F(MatchTest, TheClockStaysOnceItCountsAndNeverJumps) {
    Person::FoundClub(folder);
    Person person({folder});
    person.GoOnUntil([] { return GameInfo::IsPlaying(); }, "match");
    person.WaitFor([] { return IngameInfo::posetion > 1; }, "attack");
    IngameInfo::quater = 4;
    // Four possessions before the end and level: this is what makes the clock come. The nine
    // points are added only when it is there.
    IngameInfo::posetion = IngameInfo::totalPosetion - 4;
    Match().other.point = Match().me.point;
    person.WaitFor([&] { return person.Sees("panelClock"); }, "clock", 60);
    Match().me.point += 9;
    const Text& clock = *person.Find("txtClock").GetBelow<Text>();
    // Reads both forms of the clock. 1:05 gives 60 * 1 + 5 = 65, since the conversion of the whole
    // text stops at the colon; without a colon the text is taken as seconds with decimals.
    const auto seconds = [&] {
        const std::string& text = clock.Get();
        const size_t colon = text.find(':');
        return colon == text.npos ? std::stod(text) : 60 * std::stoi(text) + std::stoi(text.substr(colon + 1));
    };
    double last = seconds(), leap = 0;
    EXPECT_GT(last, 10);
    person.watch = [&] {
        const double now = seconds();
        // The exchange stores the new value and returns the old one, so their difference is the
        // step since the last look. The greatest step is kept.
        leap = std::max(leap, std::abs(std::exchange(last, now) - now));
    };
    // The wait also ends when the clock vanishes. So the last check tells whether the match was
    // really over, or the clock had gone too early.
    const auto isOver = [] { return IngameInfo::IsLast() && Manager().IsPosetionEnded(); };
    person.WaitFor([&] { return isOver() || !person.Sees("panelClock"); }, "end", 100);
    EXPECT_LE(leap, 1);
    EXPECT_TRUE(isOver()) << "it has gone when " << IngameInfo::posetion << " were played";
}

// One man is charged for the last attack and the others aren't. He is called at the question, and
// his basket has to be praised as saved and as the winning one.
TEST_F(MatchTest, PraisesWhoeverHasSavedASkillForTheLastShot) {
    FoundClub();
    Person person({folder});
    person.GoOnUntil([] { return GameInfo::IsPlaying(); }, "match");
    const auto othersPlay = [] {
        return IngameInfo::posetion > 0 && !Manager().IsPlayerTurn() && !Manager().IsPosetionEnded();
    };
    person.WaitFor(othersPlay, "attack of the others");
    IngameInfo::quater = IngameInfo::MaxQuater();
    IngameInfo::posetion = IngameInfo::totalPosetion - 1;
    PlayInfo& me = Match().me;
    for (const Ref<Player>& man : me.players) man->condition.ChargeSkill(man == me.players[1]);
    // Keeps his side one point behind until the question has come; a basket for two then wins the
    // match.
    const auto isAsked = [&] {
        Match().other.point = me.point + 1;
        return person.Sees("lastShot");
    };
    person.WaitFor(isAsked, "question who takes it");
    // Not known before and noted after the praise, so the tip about saving skills isn't needed any
    // more.
    EXPECT_FALSE(PanelIngame::savesSkills);
    me.players[1]->condition.UseSkill();
    const auto isPraised = [&] {
        return person.Sees("noticeMark") && person.Read("noticeMark") == "Your saved skill!";
    };
    person.WaitFor(isPraised, "praise", 40);
    EXPECT_TRUE(PanelIngame::savesSkills) << "he needs no tip any more";
    person.Look("59-saved-skill");
    person.Find("txtBestPoints");
    person.Wait(1);
    EXPECT_EQ(person.Read("txtBestPoints"), "Winning shot");
    person.Look("59-winning-shot");
}

/// His card says so until the horn, and the news doesn't say anything else.
TEST_F(MatchTest, WhoKeepsTheBallCanStillCallSomebody) {
    FoundClub();
    Person person({folder});
    person.GoOnUntil([] { return GameInfo::IsPlaying(); }, "match");
    person.WaitFor([] { return IngameInfo::posetion > 0 && !Manager().IsPlayerTurn(); }, "attack of the others");
    IngameInfo::quater = IngameInfo::MaxQuater();
    IngameInfo::posetion = IngameInfo::totalPosetion - 1;
    PlayInfo& me = Match().me;
    for (const Ref<Player>& man : me.players) man->condition.ChargeSkill(man == me.players[1]);
    // Four points ahead until the last possession has begun, and from then on the score is left
    // alone. His side has the lead and the ball, so it can simply keep it.
    const auto holdsBall = [&] {
        if (!IngameInfo::IsLast()) Match().other.point = me.point - 4;
        return IngameInfo::IsLast() && Manager().HoldsBall();
    };
    person.WaitFor(holdsBall, "last attack", 60);
    person.Wait(0.5f);
    person.Look("59-one-more");
    EXPECT_EQ(person.Read("txtNotice"), kuJsonTable::getLocalData("Main_Lang", "NOTICE_ONE_MORE"));
    const int before = me.point;
    person.Tap("players", 1);
    person.WaitFor([] { return !GameInfo::IsPlaying(); }, "end", 60);
    // Nothing but the points of the called skill has been added. An extra basket, or none after
    // the call, would show here.
    EXPECT_EQ(me.point, before + me.players[1]->condition.SkillPoint());
}

/// Of the men whom the cards show: another one has scored more, but rests.
TEST_F(MatchTest, AQuarterEndsWithItsBestScorer) {
    FoundClub();
    Person person({folder});
    person.GoOnUntil([] { return GameInfo::IsPlaying(); }, "match");
    person.WaitFor([] { return IngameInfo::posetion > 1; }, "attack");
    // As if all possessions of the quarter had been played, so the break comes next. The reserve's
    // 50 points make him the best of the whole team, and he must not be chosen.
    IngameInfo::posetion = IngameInfo::totalPosetion;
    Match().me.subPlayers.front()->instantRecord().PTS = 50;
    // A reference to the field, which is empty until the break has found its man; the wait ends
    // when it is filled.
    const Ref<Player>& best = Find<PosetionManager>()->stagePosetion.winner;
    person.WaitFor([&] { return bool(best); }, "break");
    person.Wait(1);
    person.Look("39-break");
    const ShotPlayerName& name = Hub().Get<ShotPlayerName>();
    ASSERT_TRUE(best && name.object().Active());
    EXPECT_EQ(name.who, best);
    // He is one of those on the court, so he isn't the reserve with the 50 points.
    EXPECT_EQ(std::ranges::count(Match().me.players, best), 1);
    EXPECT_GT(name.Get<Element>()->Alpha(), 0.1f);
    person.WaitFor([] { return IngameInfo::quater == 2 && IngameInfo::posetion == 1; }, "next quarter");
}

/// Whoever has stopped the others' last attack is its hero, too, but has scored nothing.
TEST_F(MatchTest, TheLastNewsTellsOfABasketOnlyWhenThereWasOne) {
    FoundClub();
    Person person({folder});
    person.GoOnUntil([] { return GameInfo::IsPlaying(); }, "match");
    person.WaitFor([] { return Tab().Get<PanelIngame>().IsCourtFree(); }, "court");
    StagePosetion& stage = Manager().stagePosetion;
    // Declares the running possession decisive and names the hero. Whether he has scored follows
    // from who was attacking, which the loop changes.
    Manager().decides = true;
    stage.scorer = Match().me.players[1];
    for (const bool attacks : {true, false}) {
        // With his own men as the attackers the news tells of a winning shot. With the others
        // attacking, the same man has stopped them, and the word scores must not appear.
        stage.offense = attacks ? Match().me.players : Match().other.players;
        Tab().Get<PanelIngame>().ShowEnd(true);
        EXPECT_EQ(person.Read("txtNotice").find("scores") != std::string::npos, attacks);
        EXPECT_EQ(person.Read("noticeMark"), attacks ? "Winning shot" : "Great stop!");
    }
}

/// Everybody looks at the ball then, and at the basket.
TEST_F(MatchTest, NobodyIsNamedWhileAShotIsInTheAir) {
    FoundClub();
    Person person({folder});
    person.GoOnUntil([] { return GameInfo::IsPlaying(); }, "match");
    const Ref<ShotPlayerName> name = &Hub().Get<ShotPlayerName>();
    const PosetionManager& match = *Find<PosetionManager>();
    // The time that the ball has been in the air without a break. It goes back to zero as soon as
    // somebody holds the ball or it comes below the height of the ring.
    float flies = 0;
    int looks = 0, named = 0;
    person.watch = [&] {
        const Ref<Ball>& ball = match.stagePosetion.ball;
        constexpr float ring = 5.2f;
        const bool high = ball && !BallHandling::HolderOf(*ball) && ball->object().WorldPosition().y > ring;
        flies = high ? flies + person.frame : 0;
        // The first 0.3 seconds aren't judged, so a name that was shown at the shot has the time
        // to fade out. After that it counts as named when it is active and not nearly transparent.
        if (flies < 0.3f) return;
        looks++;
        named += name->object().Active() && name->Get<Element>()->Alpha() > 0.05f;
    };
    // Ends when enough has been looked at, not after a certain number of shots.
    person.WaitFor([&] { return looks > 30; }, "shots", 90);
    EXPECT_EQ(named, 0);
}

/// And not behind it, where the match's dollars fly.
TEST_F(MatchTest, APrizeFliesOverThePageThatBringsIt) {
    FoundClub();
    Person person({folder});
    person.GoOnUntil([] { return GameInfo::IsPlaying(); }, "match");
    const Object& court = Tab().Get<PanelIngame>().object();
    // First over the match alone, then with the wheel open. The icon has to be made below the page
    // in front: in the first round it is found once among the court's images, in the second not at
    // all.
    for (const bool spins : {false, true}) {
        if (spins) Tab().OnSpin();
        const Ref<Object> icon = Rewards::TakeIcon("gem", {100, 200, 0});
        const auto all = court.AllBelow<Image>();
        EXPECT_EQ(std::ranges::count(all, icon->Get<Image>()), !spins);
        // The icon has been taken from Rewards and is given back there, so the second round
        // doesn't meet the first one's.
        Rewards::GiveIcon(icon.Get());
    }
}

TEST_F(MatchTest, NothingFliesOutOfAMatchThatAPageHides) {
    FoundClub();
    Person person({folder});
    person.GoOnUntil([] { return GameInfo::IsPlaying(); }, "match");
    person.WaitFor([] { return Tab().Get<PanelIngame>().IsCourtFree(); }, "court");
    Tab().Get<PanelIngame>().ShowPossessionEarning(100);  // its dollars start a moment later
    // Opened in the short time between the announcement of the dollars and their start. The match
    // stands still then, and nothing of it may fly over the settings.
    Tab().OnOption();
    bool flew = false;
    // Looks for a flying icon among the roots the whole time and remembers it, as it would have
    // gone again by the end of the wait.
    person.watch = [&] {
        flew |= std::ranges::any_of(World::roots, [](const Object* thing) { return thing->name == "ImageGem"; });
    };
    person.Wait(3);
    EXPECT_FALSE(flew);
}

/// The server may end a session at any time.
TEST_F(MatchTest, TheHallFallsSilentWhenAMatchIsLeft) {
    FoundClub();
    Person person({folder});
    person.GoOnUntil([] { return GameInfo::IsPlaying(); }, "match");
    const SoundSource& hall = Find<GameSoundController>()->ambience;
    person.WaitFor([&] { return hall.IsPlaying(); }, "noise of the hall");
    // With this open the match is held, and the session ends in just that state. The hold has to
    // be lifted with it, for the title's scene runs on the same loop.
    Tab().OnDailyMission();
    NetworkManager::RestartClient();
    person.WaitFor([] { return Scenes::Active() == "Title"; }, "title");
    person.Wait(0.5f);
    EXPECT_FALSE(hall.IsPlaying());
    EXPECT_FALSE(Loop::IsHeld()) << "or nothing would ever move again";
    EXPECT_FALSE(GameInfo::IsPlaying()) << "in a match no refusal is told, not even that a club's name is taken";
}

/// The tour promises it, and without it matches are lost that would be won.
TEST_F(MatchTest, AutoSkillStaysAsItWasLeft) {
    FoundClub();
    Person person({folder});
    person.GoOnUntil([] { return GameInfo::IsPlaying(); }, "match");
    // On first and off afterwards, so at least one of the two rounds differs from what a new match
    // would begin with.
    for (const bool on : {true, false}) {
        on ? Tab().EnableAutoSkill() : Tab().DisableAutoSkill();
        // Back to the title and into the match again. The setting has to return in the record of
        // the match and in the sign on the screen.
        NetworkManager::RestartClient();
        person.WaitFor([] { return Scenes::Active() == "Title"; }, "title");
        person.GoOnUntil([] { return GameInfo::IsPlaying(); }, "match");
        person.Wait(1);
        EXPECT_EQ(Find<IngameInfo>()->me.bAutoSkill, on);
        EXPECT_EQ(person.Sees("activeAutoSkill"), on);
    }
}

// The server ends the session while an advert is running. The cover that the advert has put over
// the game must not be left over the next match.
TEST_F(MatchTest, ASessionThatEndsUnderAnAdvertLeavesNothingBlocked) {
    FoundClub();
    AtHome person({folder});
    // Without tickets, so that there is an advert and no shorter way around it.
    VX::Data::Inventory.SetNum(VX::Data::RewardType::AdTicket, 0);
    Find<MainUIManager>()->WatchAd({}, false);
    person.Find("txtSponsor");
    NetworkManager::RestartClient();
    person.WaitFor([] { return Scenes::Active() == "Title"; }, "title");
    person.GoOnUntil([] { return GameInfo::IsPlaying(); }, "match");
    person.Wait(1);
    EXPECT_FALSE(person.Sees("panelLoading"));
}

/// Nobody has seen its box and its new level; they don't come with the next match either.
TEST_F(MatchTest, AResultThatWasLeftIsOver) {
    FoundClubInItsFirstDay();
    Person person({folder});
    WinMatch(person);
    // Makes sure that there was something to be lost: the new level has been noted but not shown.
    EXPECT_TRUE(VX::Data::Account.bLevelUp);
    NetworkManager::RestartClient();
    person.WaitFor([] { return Scenes::Active() == "Title"; }, "title");
    GoHome(person);
    EXPECT_FALSE(VX::Data::Account.bLevelUp);
    // No box is left waiting, which the call would have found and returned.
    EXPECT_FALSE(VX::Data::Reward.SetNextBoxReward());
}

/// He may have played all its games, and then nothing else would lead him on.
TEST_F(MatchTest, WhoeverStaysOverMidnightIsLedIntoTheNewDay) {
    FoundClub();
    AtHome person({folder});
    const int today = VX::Data::League.days;
    // A day passes while he stands at home. The message that the day is over has to come by
    // itself, and its button leads over the title into the next day.
    Pass(aDay);
    person.Find("messagePopup");
    EXPECT_EQ(person.Read("messageTxt"), kuJsonTable::getLocalData("Main_Lang", "INFOTEXT_TIME_END"));
    person.Tap("btnOk");
    person.WaitFor([] { return Scenes::Active() == "Title"; }, "title");
    GoHome(person);
    EXPECT_EQ(VX::Data::League.days, today + 1);
}

/// Who is being shown round hears of the new day later. Until then nobody asks the server for it again and again.
TEST_F(MatchTest, ATourGoesOnOverMidnight) {
    FoundClub();
    AtHome person({folder});
    Find<PlayPage>()->MovePage(PlayPageFlow::Match);
    person.Wait(1);
    Dismiss(person);
    // Counts the requests for the state of the league, the one that would be repeated if the game
    // asked again and again for the new day.
    int asked = 0;
    HttpRequest::post = [&](const std::string& uri, const Form& form, auto done) {
        asked += uri.ends_with("/league/getLeagueInfo");
        usual(uri, form, done);
    };
    // The tour has to be on before the clock is moved, otherwise the message of the new day would
    // come first. It is switched off again because the flag is shared and would reach the
    // following tests.
    Tour::bTutorial = true;
    Calendar::Advance(aDay);
    person.Wait(5);
    Tour::bTutorial = false;
    EXPECT_EQ(asked, 0);
}

/// The last game of the final.
TEST_F(MatchTest, WinsThePlayoffs) {
    // Six days with six victories each, and then the day after, which is the day of the playoffs.
    FoundClub(6);
    Person person({folder});
    GoHome(person);
    // Seven victories at the server take the club to the last game of the final, so that just this
    // one has to be played on the court.
    for (int game = 0; game < 7; game++) {
        Person::Ask(VX::Http::League::BeginGame, VX::Http::Possessions{28, 28, 28, 28}, int(GameType::Playoff));
        Person::Ask(VX::Http::League::EndGamePlayoff, 1, 80, 70);
    }
    person.GoOnUntil([&] { return person.Sees("btnGameStart"); }, "the page before it");
    EXPECT_EQ(person.Read("txtLeague"), "Playoffs");
    person.GoOnUntil([] { return GameInfo::IsPlaying(); }, "match");
    EXPECT_EQ(GameInfo::gameType, GameType::Playoff);
    WinMatch(person);
    person.Look("60-final");
    GoHome(person);
    person.Wait(1);
    person.Look("61-champion");
    // The table is closed, and home tells of the cup. The text comes from the table of texts, so
    // the test doesn't depend on its wording.
    EXPECT_EQ(VX::Data::LeaguePlayoff.table.gameover, 1);
    EXPECT_EQ(VX::Data::LeagueGameResult.po_round, 4);
    EXPECT_EQ(person.Read("txtProcessingPlayoff"), kuJsonTable::getLocalData("Main_Lang", "INFOTEXT_FINALWIN"));
}

// Meets the conditions under which the match would explain its missions and then goes to another
// tab. The tour must not begin there, and it must not be marked as done either, so it can still
// come later.
TEST_F(MatchTest, NobodyIsLedToAButtonBehindAnotherTab) {
    FoundClub();
    Person person({folder});
    GoHome(person);
    // The league, the loaded missions and the missing preference together make the tour due.
    VX::Data::League.league = 5;
    VX::Data::LeagueMission.isLoaded = true;
    Preferences::Delete("TutoLeague");
    person.GoOnUntil([] { return GameInfo::IsPlaying(); }, "match");
    person.WaitFor([] { return Tab().Get<PanelIngame>().LeagueBtnFocus->Active(); }, "missions");
    Find<MainUIManager>()->bottomButtonTeam->Set(true);
    person.Wait(2);
    EXPECT_FALSE(Tour::IsOn());
    EXPECT_FALSE(Preferences::Has("TutoLeague"));
}

/// The others play on, and there is a champion in the end, but it is another one.
TEST_F(MatchTest, HomeTellsHowFarTheClubCame) {
    FoundClub(6);
    Person person({folder});
    GoHome(person);
    // Two victories, then two defeats, after which the club is out. The same calls as in the match
    // are used, each with its beginning before its end.
    for (const int won : {1, 1, 0, 0}) {
        Person::Ask(VX::Http::League::BeginGame, VX::Http::Possessions{28, 28, 28, 28}, int(GameType::Playoff));
        Person::Ask(VX::Http::League::EndGamePlayoff, won, 80, 70);
    }
    Find<PlayPage>()->MovePage(PlayPageFlow::MainPage);
    EXPECT_EQ(person.Read("txtProcessingPlayoff"), kuJsonTable::getLocalData("Main_Lang", "INFOTEXT_SEMI_LOSE"));
    // The button stays locked, as there is no match left for this club.
    EXPECT_FALSE(person.Find("btnRegularGame").Get<Button>()->Interactable());
}

/// The way on from its result depends on how the series stands.
TEST_F(MatchTest, APlayoffMatchThatWasClosedStillBelongsToItsSeries) {
    FoundClub(6);
    // The first run begins the match and is closed in it, the second takes it up again. The name
    // goes into the error message, so it tells which of the two failed.
    for (const char* run : {"begun", "goes on"}) {
        Person person({folder});
        person.GoOnUntil([] { return GameInfo::IsPlaying() && IngameInfo::posetion > 1; }, run);
        EXPECT_EQ(GameInfo::gameType, GameType::Playoff);
        EXPECT_GT(VX::Data::LeagueGameResult.playCountMax, 0);
        EXPECT_EQ(VX::Data::LeagueGameResult.playCountMax, VX::Data::League.po_max);
        // Clears the records in memory, which outlive the Person. Without this the second run
        // would find the values of the first and prove nothing about what it loads.
        VX::Data::ForgetAccount();
    }
}

// One day with a single victory and then the day of the playoffs: the club hasn't qualified. Home
// must not offer it a match, neither of the cup nor of the league.
TEST_F(MatchTest, NoMatchIsOfferedWhileOthersPlayForTheCup) {
    FoundClub(1, 7, 1);
    Person person({folder});
    GoHome(person);
    person.Wait(1);
    EXPECT_FALSE(person.Find("btnRegularGame").Get<Button>()->Interactable());
    person.Look("62-no-playoffs");
}

/// In the arena his own panel stands where elsewhere the page before a match does.
TEST_F(MatchTest, PacksAreOfferedBeforeAMatch) {
    FoundClub();
    AtHome person({folder});
    MainUIManager& hub = *Find<MainUIManager>();
    PlayPage& tab = *Find<PlayPage>();
    auto& offers = VX::Data::ShopEventNewInfo;
    // Lets the lobby look for something to show, notes whether it has, and closes it all again, so
    // the calls don't influence one another. The wheel isn't a popup and has to be asked for
    // separately.
    const auto isOffered = [&] {
        Hub().CheckPopup();
        const bool opened = PopUpController::IsAnyOpen() || hub.Place<Spin>()->OwnActive();
        PageBase::CloseAll();
        Dismiss(person);
        return opened;
    };

    offers.starterPack.isAvailable = true;
    UserInfo::PlayCount = 2;
    Object& arena = tab.Get<PageArena>().object();
    Object& duel = *arena.Find("pageArenaGameStart");
    // All four combinations of the arena's page and its panel before a duel. The offer may come
    // only when both are there.
    for (const auto& [page, panel] : {std::pair(false, false), {false, true}, {true, false}, {true, true}}) {
        // Set again in each round, so that the answer depends on the two pages and not on whether
        // an earlier round has already shown the offer.
        PopupPackOffer::bStarterPack = true;
        arena.SetActive(page);
        duel.SetActive(panel);
        EXPECT_EQ(isOffered(), page && panel) << page << panel;
    }

    // An empty time, so the free turn is due. The first look opens the wheel and the second
    // doesn't, though the turn is still there.
    VX::Data::Spin.freeRemainTime = LocalTime();
    UserInfo::PlayCount = 3;
    EXPECT_TRUE(isOffered());
    EXPECT_FALSE(isOffered()) << "the wheel, though its free turn hasn't been taken";

    // Once after a promotion, wherever he is.
    VX::Data::LeagueSeasonReward.league = 6, VX::Data::LeagueSeasonReward.nextLeague = 5;
    offers.leaguePack.isAvailable = offers.leaguePack.isNeedShowPopup = true;
    // With no match played yet today the offer after the promotion waits. With three it comes, and
    // once.
    UserInfo::PlayCount = 0;
    EXPECT_FALSE(isOffered()) << "the morning has told him enough";
    UserInfo::PlayCount = 3;
    EXPECT_TRUE(isOffered());
    EXPECT_FALSE(isOffered());
}

// Fills in a few figures by hand and reads the box score, first the sums of the team and then the
// table of the men. No match is played; InitOpponent is enough to have both teams.
TEST_F(MatchTest, TheBoxScoreCountsWholeReboundsAndBothKindsOfRates) {
    FoundClub();
    AtHome person({folder});
    Find<PlayPage>()->InitOpponent();
    PlayInfo& me = Match().me;
    PlayerInstantRecord &first = me.players[0]->instantRecord(), &reserve = me.subPlayers[0]->instantRecord();
    // Two of three shots are in. The team's rate is told with a decimal, 66.7%, and the single
    // man's without, 66%.
    first.PTS = 5, first.FGA = 3, first.FGM = 2, first.REB = 2.5f;
    // Rebounds may be halves. The sum of both men would be 4, but each is cut to whole ones first:
    // 2 + 1 = 3, so the team's number matches the rows of the men.
    reserve.REB = 1.5f;
    Find<PlayPage>()->MovePage(PlayPageFlow::ResultStat);
    const auto read = [&](const char* list, int cell) { return person.Find(list, cell).GetBelow<Text>()->Get(); };
    EXPECT_EQ(read("teamStatMine", 7), "66.7%");
    // No tries at all: the rate is 0% and not the result of a division by zero.
    EXPECT_EQ(read("teamStatMine", 10), "0%") << "of no tries";
    EXPECT_EQ(read("teamStatMine", 11), "3") << "rebounds";
    person.Tap("toggleBtnArr", 1);
    constexpr int men = 5;
    // The cells run through all five men for one figure before the next figure begins, so the
    // first man's cell of figure 3 is 3 * 5 = 15, and of figure 7 it is 35. The colour is part of
    // the text.
    EXPECT_EQ(read("stats", 3 * men), "<color=ink>66%</color>") << "on gold, being the best";
    EXPECT_EQ(read("stats", 7 * men), "<color=ink>2</color>");
}

// The best man of each club is given his own number of points, so the page's figure tells at once
// whose it is.
TEST_F(MatchTest, TheBoxScoreTellsTheBestOfEitherClub) {
    FoundClub();
    AtHome person({folder});
    Find<PlayPage>()->InitOpponent();
    Player &mine = *Match().me.players[0], &theirs = *Match().other.players[0];
    mine.instantRecord().PTS = 12, theirs.instantRecord().PTS = 30;
    Find<PlayPage>()->MovePage(PlayPageFlow::ResultStat);
    person.Tap("toggleBtnArr", 3);
    // Back to the own club at the end: switching has to work in both directions, and what was
    // hidden for the others has to return.
    for (const auto& [club, best] : {std::pair("sideMine", &mine), {"sideOppo", &theirs}, {"sideMine", &mine}}) {
        person.Tap(club);
        EXPECT_EQ(person.Read("txtPoint"), std::to_string(best->instantRecord().PTS)) << club;
        EXPECT_EQ(person.Sees("txtSetplay"), best == &mine) << "only the own club's results are known";
    }
}

// Runs through five results with the same club. Advice comes after the first three that weren't
// won and stays away after that.
TEST_F(MatchTest, EachOfTheFirstThreeDefeatsBringsAdvice) {
    FoundClub();
    AtHome person({folder});
    Find<PlayPage>()->InitOpponent();
    VX::Data::LeagueGameResult.gameType = GameInfo::gameType = GameType::Regular;
    Preferences::Set("bPAGESTRENGTH", 1);
    // A victory between doesn't use up any of the advice: -9, 0 and -1 bring it, and the last -9
    // is the fourth. A draw at 0 is treated like a defeat here.
    for (const auto& [lead, advised] : {std::pair(-9, true), {9, false}, {0, true}, {-1, true}, {-9, false}}) {
        SCOPED_TRACE(lead);
        Find<PlayPage>()->MovePage(PlayPageFlow::ResultStat);
        Lead(lead);
        person.Tap("Common_Lang.CONFIRM");
        person.Wait(0.5f);
        EXPECT_EQ(person.Sees("pageStrength"), advised);
        // The back key closes the advice and has to lead on to the next match, just as the button
        // would.
        if (advised) Touches::PressBack();  // is a way on as well
        person.Find("startMenu");
        Dismiss(person);
    }
    // After the third the entry itself is removed, and that is why the last round brought nothing.
    EXPECT_FALSE(Preferences::Has("bPAGESTRENGTH"));
}

/// What fits the match is framed, with the figure that speaks for it. Each row leads to where it can be followed.
TEST_F(MatchTest, AdviceFitsTheDefeatAndLeadsOn) {
    FoundClub();
    AtHome person({folder});
    Find<PlayPage>()->InitOpponent();
    VX::Data::LeagueGameResult.gameType = GameInfo::gameType = GameType::Regular;
    // Level, difference in rating, the reason that is expected, the row that gets tapped and where
    // it leads. The points are nine behind unless a row says otherwise; with an empty reason no
    // frame is expected.
    const struct {
        int level, lead;  // in the mean rating
        const char* reason;
        int row;
        const char* leadsTo;
        int points = -9;
    } defeats[] = {{1, 0, "Free throw % 45 : 60", 2, "builtObject"},
                   {1, -5, "Overall 60 : 65", 0, "teamPage"},
                   {1, -5, "", 0, "teamPage", -1},  // a skill more would have won it
                   {3, -5, "Zone Sweet Zone +12", 3, "popupTactics"}};
    for (const auto& defeat : defeats) {
        SCOPED_TRACE(defeat.reason);
        // Both entries are written anew for each round, so that advice is still due and the rounds
        // don't count down together.
        Preferences::Set("bPAGESTRENGTH", 1);
        Preferences::Set("bFirstDefeat", 1);
        person.Tap("bottomButtonPlay");
        Find<PlayPage>()->MovePage(PlayPageFlow::ResultStat);
        Lead(defeat.points);
        IngameInfo& match = Match();
        VX::Data::Account.level = defeat.level;
        // The own rating stays 60 and the other one follows from the lead: with -5 it is 60 + 5 =
        // 65, as in the expected reason.
        match.me.Overall = 60, match.other.Overall = 60 - defeat.lead;
        VX::Data::League.oppInfo->tactic_off = 1;
        // 9 of 20 free throws are 45% and 12 of 20 are 60%. The figures are the same in all
        // rounds, yet they are named only where nothing else explains the defeat better.
        match.me.players[0]->instantRecord() = {.FTA = 20, .FTM = 9};
        match.other.players[0]->instantRecord() = {.FTA = 20, .FTM = 12};
        // Whoever has played one match doesn't know the town yet, and its row has to be missing.
        // For the other rounds he knows everything.
        Known::matches = defeat.row == 0 ? 1 : Known::all;
        person.Tap("Common_Lang.CONFIRM");
        person.Wait(0.5f);
        person.Look(std::to_string(defeat.row));
        // Read only if there is a reason, so a missing one compares as an empty text.
        EXPECT_EQ(person.Sees("reasons") ? person.Read("reasons") : "", defeat.reason);
        EXPECT_EQ(person.Sees("rows", 3), defeat.level >= 3) << "he has another defence to choose";
        EXPECT_EQ(person.Sees("rows", 2), defeat.row != 0) << "he has no town yet";
        person.Tap("rows", defeat.row);
        person.Wait(1);
        person.Look(std::to_string(defeat.row) + "-then");
        // The row has led to its page, and the advice has closed behind him and doesn't lie over
        // it.
        EXPECT_TRUE(person.Sees(defeat.leadsTo));
        EXPECT_FALSE(person.Sees("pageStrength"));
        Dismiss(person);
    }
}

/// Never between a tap on "League game" and the game.
TEST_F(MatchTest, StarsAreAskedForOnlyWhenAVictoryHasBeenClosed) {
    FoundClub();
    AtHome person({folder});
    Find<PlayPage>()->InitOpponent();
    VX::Data::LeagueGameResult.gameType = GameInfo::gameType = GameType::Regular;
    // Two matches today on both counts, so that the day's beginning isn't what holds the question
    // back.
    VX::Data::League.playCountRegularToday = TQ::GameResult::PlayCount = 2;
    Preferences::Set("bPAGESTRENGTH", 1);
    for (const auto& [lead, asked] : {std::pair(-9, false), {9, true}}) {
        SCOPED_TRACE(lead);
        // Left over from an earlier match. Neither the way home nor the tap on the league game may
        // take it for a reason to ask.
        Match().isWin = true;  // of the match before
        Find<PlayPage>()->MovePage(PlayPageFlow::MainPage);
        person.Tap("btnRegularGame");
        person.Wait(1);
        EXPECT_FALSE(person.Sees("reviewPrompt"));
        Find<PlayPage>()->MovePage(PlayPageFlow::ResultStat);
        Lead(lead);
        Match().isWin = lead > 0;
        person.Tap("Common_Lang.CONFIRM");
        person.Wait(1);
        // After a defeat the advice lies in between and has a button of the same name; only then
        // is he past the result.
        if (lead < 0) person.Tap("Common_Lang.CONFIRM");
        person.Wait(1);
        // The question has come after the victory and not after the defeat, though both rounds
        // took the same way.
        EXPECT_EQ(person.Sees("reviewPrompt"), asked);
    }
}

// Makes several messages due at the same time and reads them one after the other. The news from
// the server are first on time, then late, then refused, and in no case may two of them lie over
// each other.
TEST_F(MatchTest, WhatWaitsIsToldOneAfterTheOther) {
    constexpr int inMarch = 68;  // there is news for all clubs
    GoTo(inMarch);
    FoundClub();
    AtHome person({folder});
    Preferences::Delete("bCommonPopupBox");  // today's news haven't been asked for yet
    Find<Lobby>()->CheckPopup();
    person.Find("BoxImg");
    EXPECT_EQ(person.Read("txtDesc"), VX::Data::NoticeInfo.desc);
    EXPECT_FALSE(VX::Data::NoticeInfo.desc.empty());
    person.Tap("btnX");
    person.Wait(1);

    // The news are asked for, and their answer takes its time. Meanwhile another message becomes
    // due and opens.
    Disturb("/getFrontPopup", Late);
    Preferences::Delete("bCommonPopupBox");
    Find<Lobby>()->CheckPopup();
    Preferences::Set("INFOTEXT_TITLE_PREREG", 1);
    Find<Lobby>()->CheckPopup();  // as another page does when it is shown
    person.Find("messagePopup");
    // Long enough for the late answer. It has to wait behind the open message and come when that
    // has been closed.
    person.Wait(3);
    EXPECT_FALSE(person.Sees("popupCommonEvent")) << "over the message";
    person.Tap("btnOk");
    person.Find("popupCommonEvent");
    person.Tap("btnX");
    person.Wait(1);

    Disturb("/getFrontPopup", Refused);
    auto& account = VX::Data::Account;
    // The limits are set to what he has, so both are reached: one message for the dollars and one
    // for the balls.
    account.moneyLimit = account.money, account.ballLimit = account.ball;
    VX::Data::LeaguePlayoff.table.playoffNotice = true;
    Preferences::Delete("bCommonPopupBox");
    Preferences::Set("INFOTEXT_TITLE_PREREG", 1);
    Find<Lobby>()->CheckPopup();
    // The order in which they have to come. Each one is closed before the next is looked for, and
    // its text tells it from the others, since three share the same popup.
    for (const auto& [popup, table, key] : {std::tuple("popupNotice", "Tuto_Lang", "TIP_POP_004"),
                                            {"messagePopup", "Main_Lang", "REACH_DOLLAR_LIMIT"},
                                            {"messagePopup", "Main_Lang", "REACH_BALL_LIMIT"},
                                            {"messagePopup", "Shop_Lang", "INFOTEXT_TITLE_PREREG"}}) {
        SCOPED_TRACE(key);
        person.Find(popup);
        EXPECT_EQ(person.Read("messageTxt"), kuJsonTable::getLocalData(table, key));
        person.Look(std::string("70-") + key);
        person.Tap("btnOk");
        person.Wait(1);
    }
    // The four were all. The refused news neither bring a popup nor an error of their own.
    EXPECT_FALSE(PopUpController::IsAnyOpen());
}

// The same page is used for one box after the other. A box that is closed while it opens must
// leave neither its cards nor its callback behind for the next one.
TEST_F(MatchTest, ARewardBoxThatIsClosedEarlyLeavesTheNextOneAlone) {
    FoundClub();
    Person person({folder});
    GoHome(person);
    using VX::Data::RewardType;
    OpenReward* box = &Find<MainUIManager>()->Get<OpenReward>();
    int closed = 0;
    // Nine rewards and a callback that counts. Closing twice, as a double tap would, has to count
    // once.
    box->Init(13, std::vector<VX::Data::RewardInfo>(9, {RewardType::Dollar, 500}), [&] { closed++; });
    person.Wait(1);
    person.Look("63-trunk");
    person.Find("panelReward");
    box->OnClose();
    box->OnClose();
    EXPECT_EQ(closed, 1);

    // Two rewards after the nine. The callback is empty this time, which the closing has to cope
    // with.
    box->Init(0, {{RewardType::Pill, 2}, {RewardType::Cure, 1}}, {});
    person.Find("panelNext");
    // The game is interrupted while the box opens. After it the opening has to go on to its end,
    // with the cards in place.
    Loop::Pause(true);  // somebody calls him
    person.Wait(0.1f);
    Loop::Pause(false);
    person.Wait(1);
    person.Look("64-rewards");
    Find<MainUIManager>()->OnReleasePlus(0);  // in the top bar
    EXPECT_FALSE(person.Sees("bottomButtonPlay")) << "the lobby's tabs would lie over the button";
    // Exactly two cards, so none of the nine from the first box has stayed.
    EXPECT_EQ(box->object().AllBelow<RewardItem>(false).size(), 2u);
    EXPECT_EQ(person.Read("txtCount"), "X 1") << "the last card";
    box->OnClose();

    // With more rewards than cards the page has to make further ones; all eleven are counted.
    const size_t many = 11;  // more than there are cards
    box->Init(0, std::vector<VX::Data::RewardInfo>(many, {RewardType::Dollar, 500}), {});
    person.Find("panelNext");
    person.Wait(1);
    person.Look("65-many-rewards");
    EXPECT_EQ(box->object().AllBelow<RewardItem>(false).size(), many);
}
