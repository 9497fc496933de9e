/*
 * Plays the guided first evening and the lessons that come later, and checks that nobody gets
 * stuck, skips a step by accident or loses one when the game is closed. The setup founds a club,
 * and each test works on a copy of its folder; a new Person on that folder is a new start of the
 * game. Follow waits until something is asked, does it and tells whether there may be more, and
 * FollowTo and FollowToItsEnd repeat it. The flags in Tour, ToCome and Known are static, so a test
 * sets them before its Person starts and saves where the start has to find them.
 */
#include "engine/canvas/Canvas.h"
#include "engine/core/Loop.h"
#include "engine/core/Scenes.h"
#include "engine/services/Files.h"
#include "engine/services/Preferences.h"
#include "game/api/Account.h"
#include "game/core/Known.h"
#include "game/core/kuJsonTable.h"
#include "game/core/PageBase.h"
#include "game/court_player/Ball.h"
#include "game/court_player/Player.h"
#include "game/home/PanelMainPage.h"
#include "game/match/PosetionManager.h"
#include "game/match_screens/GameStart.h"
#include "game/match_screens/PanelHuddle.h"
#include "game/match_screens/PanelIngame.h"
#include "game/match_screens/PlayPage.h"
#include "game/onboarding/TutorialController.h"
#include "game/people/Fives.h"
#include "game/records/Account.h"
#include "game/records/AdReward.h"
#include "game/records/Built.h"
#include "game/records/Competitions.h"
#include "game/records/League.h"
#include "game/records/Missions.h"
#include "game/records/PlayerList.h"
#include "game/records/Tactics.h"
#include "game/shop/ShopNew.h"
#include "game/team/PageTraining.h"
#include "game/team/PopupTactics.h"
#include "game/team/TeamPage.h"
#include "tests/play/SeasonTest.h"

namespace {

namespace Data = VX::Data;
using VX::Http::HttpRequest;

/// A new club, before its first moment in the lobby. It is founded once, and each test plays on with a copy.
class TourTest : public SeasonTest {
protected:
    static void SetUpTestSuite() {
        GoTo(thursday);
        Person person({founded});
        person.isNew = true;
        person.GoOnUntil([&] { return person.Sees("panelTeamCreateDone"); }, "lobby");
        // A copy, because the answer to the request below brings the rival anew. Equal numbers
        // show that the client and the server mean the same one.
        const auto rival = Data::League.oppInfo->stats;
        Person::Ask(VX::Http::League::GetLeagueInfo);
        EXPECT_EQ(rival, Data::League.oppInfo->stats) << "his first match is an even one";
        // Both are static and hold for the tests that follow. FirstEvening turns them off again,
        // since it wants to meet these questions.
        PanelHuddle::knowsToLead = PanelHuddle::knowsToDefend =
            true;  // else the match would wait for him in its breaks
        // The tests copy files, so what is known only in memory has to be written first.
        Preferences::Save();
    }
    // A test changes its own copy only, so the club is the same for all of them, in whatever order
    // they run. Static flags aren't part of the copy.
    TourTest() { std::filesystem::copy(founded, folder, std::filesystem::copy_options::recursive); }

    // To be called before a Person starts. The folder is set and loaded first, so that the flags
    // are changed in this test's club and not in the one that was loaded last.
    void SkipFirstEvening() {
        PlayerFiles::SetFolder(folder);
        Preferences::Load();
        ToCome::ownMatch = false;
        Known::matches = Known::all;
        TutorialController::Forget();
    }

    /// The game was closed when he had seen the result of his first match.
    void SkipFirstMatch() {
        PlayerFiles::SetFolder(folder);
        Preferences::Load();
        // The lesson goes back to the start while the first match counts as over. At the next
        // start the tour then begins by itself with what follows the match, and the tests wait for
        // `running` to see that.
        Tour::lesson = 0;
        Tour::bFirstMatch = false;
        Tour::running = false;  // as an earlier test may have left it
        Preferences::Save();
    }

    /// And is at home then.
    static void ReadTheNews(Person& person) {
        // Behind a closed page another one may open a moment later. The second at home gives it
        // time to come, and the next round goes past it; a quiet lobby passes through the rounds
        // with nothing to do.
        for (int pages = 0; pages < 3; pages++) {
            person.GoOnUntil([&] { return person.Sees("btnRegularGame") && !PopUpController::IsAnyOpen(); }, "home");
            person.Wait(1);
        }
    }

    static TutorialController& Steps() { return *Ref(Find<TutorialController>()); }
    // Quarters from the fifth on are overtimes, which have a last shot, too.
    static bool AsksForTheLastShot() { return Tour::holdsMatch && IngameInfo::quater >= 4; }
    /// The same, in a match that is close by then, whatever luck has done.
    static bool ComesToTheLastShot() {
        // The last possession but one is the final attack of the others. While it lasts, each call
        // puts them one point ahead, so his last shot decides. It therefore has to be called again
        // and again, as the condition of a wait or from `watch`, and not just once.
        if (GameInfo::IsPlaying() && IngameInfo::quater >= 4 && IngameInfo::posetion == IngameInfo::totalPosetion - 1)
            Match().other.point = Match().me.point + 1;
        return AsksForTheLastShot();
    }
    /// While she or a page goes on by itself, nothing is asked of him.
    static bool Asks(Person& person) {
        // The order matters. When the match is held for the last shot, cards are asked for
        // whatever else is shown. With `panelNext` a tap anywhere goes on, but while she speaks it
        // counts only once `popContinue` is there. Without it, the frame is what asks.
        if (AsksForTheLastShot()) return true;
        if (!person.Sees("panelNext")) return person.Sees("focus");
        return person.Sees("popContinue") || !person.Sees("popManager");
    }

    /// Something is asked of him, a man can be called, or a tap on one decides who shoots or who stops a shot.
    static bool CanDecide(Person& person) {
        // These take a tap by themselves. The cards below count only while `panelFree` is shown,
        // since a ready man behind something else can't be called.
        if (Asks(person) || person.Sees("huddle") || person.Sees("PanelBlockSkillBG")) return true;
        const auto& cards = Tab().Get<PanelIngame>().players;
        const bool taps = std::ranges::any_of(cards, &PlayerThum::IsReady) || person.Sees("tapShoot");
        return person.Sees("panelFree") && (taps || person.Sees("tapDefend"));
    }

    /// The frame lies on something that can be pressed, and Mira beside both.
    static void ExpectInPlace(Person& person) {
        const std::string said = person.Sees("popManager") ? person.Read("txtPopText") : "";
        SCOPED_TRACE(said);
        // Two opposite corners make the box. Taking the smaller and the larger of each coordinate
        // keeps it right for an element that is mirrored.
        const auto box = [](const Object& object) {
            const auto corners = object.Get<Element>()->Corners();
            return std::pair(glm::min(corners[0], corners[2]), glm::max(corners[0], corners[2]));
        };
        glm::vec2 from(0), to(0);
        if (!said.empty()) {
            // The text's parent is the bubble, which is larger than the words in it.
            std::tie(from, to) = box(*person.Find("txtPopText").Parent());
            EXPECT_TRUE(from.x >= 0 && from.y >= 0) << "her words are outside";
            EXPECT_TRUE(to.x <= float(Screens::Shared().width) && to.y <= float(Screens::Shared().height));
        }
        if (!person.Sees("focus")) return;
        const auto [low, high] = box(person.Find("focus"));
        constexpr float rounding = 1;
        // The bubble has to end below the frame or begin above it, give or take one unit. For a
        // frame from 400 to 460 it may end at 401 or begin at 459, but not lie between.
        EXPECT_TRUE(said.empty() || to.y <= low.y + rounding || from.y >= high.y - rounding)
            << "she hides what she speaks of";
        if (person.Sees("panelNext")) return;  // only to be looked at
        bool found = false;
        const bool popup = PopUpController::IsAnyOpen();  // which hides what lies below it
        // Walks through what lies under the middle of the frame. `found` is set anew for each
        // element, so the walk has to end at the first one that fits, which is what the returned
        // value says.
        Canvas::EachAt((low + high) * 0.5f, [&](Element& element) {
            const auto [from, to] = box(element.object());
            // The share of the frame that the element fills in each direction. Nine tenths of the
            // width and half the height make 0.45, which is enough; with four tenths of the height
            // it is 0.36, and the frame is too large for it.
            const glm::vec2 part = (to - from) / (high - low);  // a card may have its price below it
            // The element has to take presses or scroll, and must not belong to the tour itself,
            // whose own buttons would always be found. With a popup open, it has to be part of a
            // popup.
            found = (element.Get<Control>() || element.Get<Scroll>()) &&
                    !element.object().GetAbove<TutorialController>() &&
                    (!popup || element.object().GetAbove<PopUpController>()) && glm::all(glm::greaterThan(from, low)) &&
                    glm::all(glm::lessThan(to, high)) && part.x * part.y > 0.4f;
            return found;
        });
        EXPECT_TRUE(found) << "the frame lies on nothing";
    }

    /// Of two steps this is never the same.
    static std::string WhatHeSees(Person& person) {
        // Lets movements end first, or the same step could give two texts.
        person.Wait(1.5f);
        std::ostringstream all;
        if (Hub().draftScene && Hub().draftScene->Active()) all << "hat ";
        if (PopUpController::IsAnyOpen()) all << PopUpController::curOpenPopup->object().name << " ";
        if (person.Sees("popManager")) all << person.Read("txtPopText");
        if (person.Sees("focus"))
            all << int(person.Find("focus").WorldPosition().x / 4) << " "
                << int(person.Find("focus").WorldPosition().y / 4);
        // Positions were divided by four, so a small shift mostly doesn't count: 401 and 403 both
        // give 100. Tests compare these texts to tell whether a step has changed, and keep them in
        // a set to know which ones they have met.
        return all.str();
    }

    /// Whatever lies over it takes the tap.
    static void TapAt(Person& person, const Component& part) {
        // A raw touch at a place on the screen, not a press of a certain button. Between down and
        // up some time passes, so that the game sees both.
        Touches::Down(0, part.Get<Element>()->Middle());
        person.Wait(0.1f);
        Touches::Up(0);
        person.Wait(0.1f);
    }

    /// The result is still to be seen.
    static bool HasPlayed() { return !GameInfo::IsPlaying() && Tab().IsMatchOn() && !Tab().IsStarting(); }

    /// Does what Mira asks for, as soon as she does. False when she has no more to say.
    static bool Follow(Person& person) {
        // A message from the game can come between two steps of the tour. It belongs to neither of
        // them and has to be confirmed before anything else can be tapped.
        const auto message = [&] { return person.Sees("messagePopup") || person.Sees("popupNotice"); };
        const auto isOver = [&] { return !Tour::IsOn() || person.Sees("popupTutoDone"); };
        // A break with a choice counts only while he doesn't know that kind yet. Afterwards the
        // match goes on without him, and waiting for an answer would be wrong.
        const auto huddle = [&] {
            return person.Sees("huddle") &&
                   !(person.Sees("zones") ? PanelHuddle::knowsToDefend : PanelHuddle::knowsToLead);
        };
        // Anything that needs an answer ends the wait, and so does the end of the tour. The
        // branches below then sort out which it was.
        person.WaitFor([&] { return Asks(person) || isOver() || message() || HasPlayed() || huddle(); }, "next step",
                       700);
        if (huddle() && !Asks(person)) {
            // He leaves the question alone for twenty seconds, and it has to be there still. Then
            // he takes the second choice.
            person.Wait(20);
            EXPECT_TRUE(huddle()) << "he hasn't answered yet";
            person.Tap(person.Sees("zones") ? "zones" : "men", 1);
            return true;
        }
        if (HasPlayed()) {
            // The tour goes on behind the result, so it is passed and counts as a step. What comes
            // next is for the following call to find.
            person.GoOnUntil([] { return !Tab().IsMatchOn(); }, "way past the result");
            return true;
        }
        if (message()) {
            person.Tap("Common_Lang.CONFIRM");
            person.Wait(1);
            return true;
        }
        // Nothing else is left but the end, so this is the one place that returns false.
        if (!Asks(person)) return false;
        // She needs a moment before a tap counts. If the question has gone in that time, nothing
        // is tapped, and the caller comes round again.
        person.Wait(0.7f);
        if (!Asks(person)) return true;
        ExpectInPlace(person);
        // Static, so the pictures are numbered on through all tests of a run and none replaces
        // another.
        static int steps = 100;
        person.Look("tour-" + std::to_string(steps++));
        // The page has a button of that name, too. Only when it lies below the tour is it the step
        // in which he has to hold it.
        if (person.Sees("btnUpgrade") && person.Find("btnUpgrade").GetAbove<TutorialController>()) {
            // A short tap comes first. If the button is gone after it, the request was refused and
            // the step is done for now; otherwise she must still be explaining, and he holds it
            // for three seconds.
            TapAt(person, *person.Find("btnUpgrade").Get<Element>());
            if (!person.Sees("btnUpgrade")) return true;  // the server has refused it, and says so
            EXPECT_TRUE(person.Sees("popManager")) << "a tap isn't enough, so she still tells him to hold it";
            Hold(person, "btnUpgrade", 3);
        } else if (AsksForTheLastShot()) {
            // At the last shot there may be several cards to choose from, so he takes one that is
            // ready and doesn't look for the frame.
            TapWhoIsReady(person);
        } else {
            // `panelNext` goes first: while it is there, the frame is only to be looked at, and a
            // tap on what lies in it would be swallowed.
            TapAt(person, *person.Find(person.Sees("panelNext") ? "panelNext" : "focus").Get<Element>());
        }
        return true;
    }
    /// It is the next one, and begins on the team's page.
    void AwaitTacticsLesson() {
        SkipFirstEvening();
        // With the tour of the town still open, she would begin with that one.
        ToCome::town = 0;
        ToCome::tactics = true;
        Preferences::Save();
    }
    /// He doesn't stop the first attack, so she advises it, or a better one.
    static void MeetHarmlessRival() {
        // Takes the first attack of the list and looks for a defence that gains nothing against
        // it. There has to be one, as the result is used unchecked. The rival comes from the
        // server, so this is for a running game, before the page of tactics is opened.
        const int attack = TacticsOffense::list.front()->KEY;
        const auto harmless = [=](const auto& defence) { return defence->Bonus(attack) <= 0; };
        Data::League.oppInfo->tactic_def = (*std::ranges::find_if(TacticsDefense::list, harmless))->KEY;
    }
    /// He may be playing already.
    static Ref<Player> Called() {
        // Those who were called wait in a list, the next one in front. Once his attack has begun
        // he may have left it, and then `skillPlayer` tells who it is.
        const PlayInfo& me = Match().me;
        return me.skillPlayers.empty() ? me.skillPlayer : me.skillPlayers.front();
    }
    static void TapWhoIsReady(Person& person) {
        const auto& cards = Tab().Get<PanelIngame>().players;
        const auto ready = std::ranges::find_if(cards, &PlayerThum::IsReady);
        // With nobody ready a little time passes, so that a loop around this gets on and doesn't
        // stand still.
        ready == cards.end() ? person.Wait(0.1f) : TapAt(person, **ready);
    }
    static void FollowToItsEnd(Person& person, int most = 100) {
        // The limit catches a tour that asks for the same thing for ever. A failed ASSERT leaves
        // only this helper and not the test, which is why the tests check the result themselves.
        for (int steps = 0; Follow(person); steps++) ASSERT_LT(steps, most);
    }

    // It looks before it acts, so it stops while the words are still on the screen and unanswered.
    // The caller's next Follow is the answer to them. The words are compared in the language of
    // the running game.
    static void FollowTo(Person& person, const char* words) {
        const std::string text = kuJsonTable::getLocalData("Tuto_Lang", words);
        for (bool more = true; more; more = Follow(person)) {
            person.WaitFor([&] { return Asks(person) || HasPlayed(); }, "next step of the tour", 700);
            if (WhatHeSees(person).find(text) != std::string::npos) return;
        }
        // Reached when the tour has ended first. An exception ends the whole test, where an ASSERT
        // would let it go on at the wrong place.
        throw std::runtime_error(std::string("she never says ") + words);
    }

    /// Something hides it from him.
    static void ExpectMatchWaits(Person& person, float seconds) {
        // `now` is the time of the match, which stands still while it is held, whereas the
        // person's seconds pass. A tenth is allowed for the frame in which it stops.
        const double before = Clock::now;
        person.Wait(seconds);
        EXPECT_LT(Clock::now - before, 0.1) << "he misses a part of the match";
    }

    /// While one of the match's reports is late, the screen takes no taps, so he taps again.
    static void LeaveTour(Person& person) {
        // Each round taps once and looks again. Five in vain mean that the popup can't be closed
        // at all.
        for (int taps = 0; person.Sees("popupTutoDone"); taps++) {
            ASSERT_LT(taps, 5);
            person.Tap("btnX");
        }
    }

    // Static, so that the setup, which has no fixture yet, can fill it and each fixture can copy
    // from it.
    static inline const TemporaryFolder founded;
};

class FirstEvening : public TourTest, public testing::WithParamInterface<Person::Device> {};

TEST_P(FirstEvening, LeadsFromTheWelcomeToTheEndOfTheTour) {
    // The parameters exist before any test has a folder, so it is put in here.
    Person::Device device = GetParam();
    device.folder = folder;
    Person person(device);
    // The setup has marked both as known. Here he is new to them, and Follow has to meet the
    // questions in the breaks.
    PanelHuddle::knowsToLead = PanelHuddle::knowsToDefend = false;
    person.Tap("panelTeamCreateDone");
    double won = 0;  // when he last saw the result
    // Runs while the person waits, so it sees the moments between two steps, which the checks
    // after a step would miss.
    person.watch = [&] {
        // Set again as long as the result is there, so in the end it holds the last moment of it.
        if (HasPlayed()) won = Clock::realNow;
        EXPECT_FALSE(person.Sees("btnAdvertise")) << "he has only begun to play";
        if (person.Sees("txtDescImg")) {
            // The upper edge of his cards. The picture with the explanation has to begin higher
            // than that.
            const float cards = Tab().Get<PanelIngame>().players.front()->Get<Element>()->Corners()[2].y;
            EXPECT_GT(person.Find("txtDescImg").Get<Element>()->Corners()[0].y, cards) << "it hides his five";
            EXPECT_FALSE(person.Sees("tapDefend")) << "nothing tells him yet what that is";
        }
        if (!person.Sees("popManager")) return;
        if (!GameInfo::IsPlaying()) {
            // A free hat has a `panelFree`, too.
            const bool dark = person.Sees("panelBlock") || person.Sees("focus") || person.Sees("aboveFive");
            EXPECT_TRUE(dark) << "the light goes on for a moment, at " << person.Read("txtPopText");
            return;
        }
        // Between two possessions nothing is missed, so she may speak there.
        if (Manager().IsPosetionEnded()) return;
        const StagePosetion& attack = Manager().stagePosetion;  // while both sides still run there, she may speak
        const auto shot = attack.FirstShot();
        // The shot's time counts from the beginning of the attack. If that was at 100 and the shot
        // begins at 6, she has to be gone by 106. An attack without a shot sets no limit.
        EXPECT_TRUE(!shot || Clock::now < attack.began + shot->begins) << "she hides a shot";
    };
    FollowToItsEnd(person);
    // These rules hold during the tour only; afterwards he may well see what was kept from him.
    person.watch = {};
    // From the end of the result to the end of the tour, in real seconds.
    EXPECT_LT(Clock::realNow - won, 40) << "who follows at once is kept from his next match";
    person.Wait(1);
    person.Look("tour-done");
    EXPECT_TRUE(person.Sees("popupTutoDone"));
    EXPECT_TRUE(person.Sees("txtBetter")) << "nobody comes back for a player who is worse than his own";
    LeaveTour(person);
    person.Wait(3);
    person.Look("tour-end");
    // What the lobby shows can lag behind the account while she hands something out, so both have
    // to be equal once she has gone.
    EXPECT_EQ(Hub().gem.shown, Data::Account.cash);
    EXPECT_FALSE(Tour::IsFirstEvening());
    EXPECT_FALSE(PopUpController::IsAnyOpen()) << "his next match comes first";
    EXPECT_TRUE(person.Sees("toSign")) << "he forgets who comes tomorrow";
    EXPECT_TRUE(person.Sees("btnReward")) << "he has played a league game";
    EXPECT_TRUE(person.Sees("bottomButtonShop"));
    for (const char* later : {"bottomButtonBuilt", "bottomButtonRank", "alarmTeam", "alarmPlay", "alarmShop"})
        EXPECT_FALSE(person.Sees(later)) << later << " is of no use yet";
    // The hint is shown when somebody on the bench should play. Without such advice there is
    // nothing to show.
    EXPECT_TRUE(person.Sees("better") || !Fives::Present().Advice().in) << "he decides who else plays";
    person.PressBack();
    person.Find("popupAttendance");  // at home
    person.Look("tour-gift");
    person.Tap("btnGet");
    person.Wait(2);
    EXPECT_FALSE(PopUpController::IsAnyOpen()) << "Mira has just told him what comes tomorrow";
    person.Look("tour-home");
    // The card of tomorrow's man can be tapped already and opens his page.
    TapAt(person, *person.Find("toSign").GetBelow<PlayerCard>());
    person.Find("btnBuyPosition");
    person.Wait(1);
    person.Look("tour-his-page");
    person.Tap("btnX");
}

// Three shapes of screen: 960 to 540 is about 1.8, 600 to 270 about 2.2 and 512 to 384 about 1.3.
// The languages give the bubbles texts of different length, and ExpectInPlace checks them at each
// step that is followed.
INSTANTIATE_TEST_SUITE_P(TourTest, FirstEvening,
                         testing::Values(Person::Device{"", "EN", 540, 960}, Person::Device{"", "DE", 270, 600},
                                         Person::Device{"", "AR", 384, 512}));

/// The game is closed once at each step, and started again.
TEST_F(TourTest, GoesOnWhereItWasClosed) {
    // The texts of all steps at which the game has been closed so far.
    std::set<std::string> known;
    for (bool done = false; !done;) {
        Person person({folder});
        person.WaitFor([] { return Scenes::Active() == "UI"; }, "lobby");
        person.Wait(1);
        if (person.Sees("panelTeamCreateDone")) person.Tap("panelTeamCreateDone");
        int taps = 0;
        // Follows until it sees a step that isn't in the set, and the end of the outer round
        // closes the game there. The next round passes the known steps and gets at least one
        // further. If the tour began anew each time, the known steps would pile up and reach the
        // limit of 20.
        do {
            done = !Follow(person);
            ASSERT_LT(++taps, 20) << "each time he begins anew";
        } while (!done && !known.insert(WhatHeSees(person)).second);
        if (done) LeaveTour(person);
    }
    // He begins with 1080 gems and a hat costs 250. That leaves 830, or 831 after a win.
    EXPECT_EQ(Data::Account.cash, 1080u - 250 + Data::League.win) << "one hat, and perhaps a win";
    EXPECT_EQ(Data::PlayerList.list.size(), 11u) << "one player";
}

/// It is closed in the second quarter, in the third and before the last shot.
TEST_F(TourTest, GoesOnWithTheMatchThatWasClosed) {
    // A text, so that a failure shows the points and the quarter together.
    const auto score = [](int quater, int me, int other) {
        return Format("{0}:{1} in quarter {2}", me, other, quater);
    };
    std::string left;
    // Starts the match again and compares it with what was saved when the game was last closed.
    const auto goOn = [&](Person& person) {
        person.WaitFor([] { return GameInfo::IsPlaying(); }, "match");
        EXPECT_EQ(score(IngameInfo::quater, Match().me.point, Match().other.point), left);
        // From the third quarter on, the last shot may be near. The watch keeps the score close,
        // and it stays in place after the return, as the rest of the match needs it.
        if (IngameInfo::quater > 2) {
            person.watch = [] { ComesToTheLastShot(); };  // which may come next
            return person.Wait(5);
        }
        // Any popup has to stop the match, and one that was just resumed is no exception.
        Hub().OpenPopupMessage("The network is slow.");
        person.Wait(3);
        ExpectMatchWaits(person, 5);
        person.Tap("Common_Lang.CONFIRM");
        person.Wait(2);
        EXPECT_FALSE(Match().me.bAutoSkill) << "he has only been shown it";
    };
    // The first round begins the match and the others resume it, and each of them plays up to the
    // quarter in which it is closed. The second round therefore comes back in quarter 2 and the
    // third in quarter 3. The Person after the loop comes back in quarter 4.
    for (const int quater : {2, 3, 4}) {
        SCOPED_TRACE(quater);
        Person person({folder});
        if (quater == 2) {
            person.Tap("panelTeamCreateDone");
            FollowTo(person, "TUTO_058");
            Follow(person);
        } else {
            goOn(person);
            for (const auto& boost : Tab().tutobtnlist)
                EXPECT_FALSE(boost->object().Active()) << "the first match is his";
        }
        // In the fourth quarter it is closed when the match is held for his last shot, in the
        // others as soon as they have begun.
        const auto here = [=] { return quater == 4 ? ComesToTheLastShot() : IngameInfo::quater == quater; };
        person.WaitFor(here, "moment to close it", 4000);
        if (quater < 4) person.WaitFor([] { return IngameInfo::posetion > 2; }, "a part of that quarter", 200);
        person.Look("tour-closed-" + std::to_string(quater));
        // Read from the stored text and not from the running match, since the stored one is what
        // the next start goes by.
        const Json save = Json::Parse(Preferences::Text("SAVE"));
        left = score(save["QUATER"].Int(), save["POINT"].Int(), save["POINT_OPP"].Int());
        // It was on when the game was closed, and `goOn` expects it to be off after the start.
        if (quater == 2) Tab().EnableAutoSkill();  // as Mira did at half-time in earlier versions
    }
    Person person({folder});
    goOn(person);
    person.Look("tour-resumed");
    person.WaitFor(ComesToTheLastShot, "last shot", 2000);
    FollowToItsEnd(person);
    EXPECT_TRUE(person.Sees("popupTutoDone"));
    EXPECT_TRUE(Match().isWin);
    EXPECT_EQ(Data::League.win, 1);
}

/// As the tour was before: he had met his team and the shop in a break, and signed nobody yet.
TEST_F(TourTest, WhoWasLedAwayInTheBreakFinishesBoth) {
    {
        Person person({folder});
        person.Tap("panelTeamCreateDone");
        FollowTo(person, "TUTO_058");
        Follow(person);
        person.WaitFor([] { return IngameInfo::quater == 2; }, "break", 400);
        // Marks the team's part as done while the match still stands in its break. The end of the
        // block then closes the game in that state.
        ToCome::levelUp = false;
        Preferences::Save();
    }
    Person person({folder});
    person.WaitFor([] { return GameInfo::IsPlaying(); }, "match");
    FollowTo(person, "TUTO_031");
    // He is led on after the match and not out of it, so one result has to be in the books by
    // then.
    EXPECT_EQ(Data::League.win + Data::League.lose, 1);
    FollowToItsEnd(person);
    EXPECT_EQ(Data::PlayerList.list.size(), 11u);
    person.Tap("btnOk");
    person.WaitFor([] { return GameInfo::IsPlaying(); }, "next match");
}

/// Each request is refused at first, then its answer gets lost. The player taps beside what he is shown, and
/// presses the back key.
TEST_F(TourTest, WhateverGoesWrongItLeadsOn) {
    // Counts the requests by address, so each kind goes through all three stages by itself.
    std::map<std::string, int> asked;
    HttpRequest::post = [&](const std::string& uri, const Form& form, auto done) {
        const int times = asked[uri]++;
        // Refused without reaching the server, so nothing has happened there.
        if (times == 0) return AnswerLater([=] { done({Http::Outcome::Refused, "3001"}); });
        // This one does reach the server, which carries it out, but the client hears of no
        // connection. When it asks again, he must not pay or receive twice; the gems and players
        // at the end show that.
        if (times == 1) return usual(uri, form, [=](auto) { done({Http::Outcome::NoConnection, ""}); });
        usual(uri, form, done);
    };
    Person person({folder});
    person.GoOnUntil([&] { return person.Sees("panelTeamCreateDone"); }, "lobby");
    // On the way to the lobby some requests have used up their failures. Counting anew lets them
    // fail once more during the tour.
    asked.clear();
    person.GoOnUntil([&] { return person.Sees("popManager"); }, "first word");
    for (bool more = true; more;) {
        const std::string before = WhatHeSees(person);
        person.Wait(4);  // then she has opened what she opens herself
        // Only a step that wants a certain button is tried: without `panelNext`, where a tap
        // anywhere would rightly go on, and settled, so that four seconds have changed nothing.
        const bool waits = person.Sees("focus") && !person.Sees("panelNext") && WhatHeSees(person) == before;
        if (waits) {
            for (const glm::vec2 beside : {glm::vec2(3, 477), glm::vec2(267, 477)}) {
                Touches::Down(0, beside);
                person.Wait(0.1f);
                Touches::Up(0);
            }
            person.PressBack();
            // Neither the taps beside it nor the back key may close or skip what she shows.
            EXPECT_EQ(WhatHeSees(person), before);
        }
        more = Follow(person);
    }
    EXPECT_EQ(Data::Account.cash, 1080u - 250) << "one hat";
    EXPECT_EQ(Data::PlayerList.list.size(), 11u) << "one player";
}

/// No player gets better, and no hat is sold.
TEST_F(TourTest, EndsAlthoughTheServerRefusesForEver) {
    // These two fail each time, and all others work as usual. The tour needs both, so it has to
    // find a way on without them.
    HttpRequest::post = [&](const std::string& uri, const Form& form, auto done) {
        const bool refused = uri.ends_with("/levelUpCount") || uri.ends_with("/buyTreasureChest");
        refused ? AnswerLater([=] { done({Http::Outcome::Refused, "3001"}); }) : usual(uri, form, done);
    };
    Person person({folder});
    person.Tap("panelTeamCreateDone");
    // Twice the usual number of steps, because each refusal brings a message and perhaps another
    // try.
    FollowToItsEnd(person, 200);
    EXPECT_FALSE(Tour::IsOn());
    person.Tap("bottomButtonTeam");
}

/// A tap brings the rest of what she says, and one on the button that it leads to presses that.
TEST_F(TourTest, NobodyHasToHearHerOut) {
    Person person({folder});
    person.Tap("panelTeamCreateDone");
    person.WaitFor([&] { return person.Sees("popManager"); }, "first word");
    // Short enough that she hasn't finished, so there is no frame yet.
    person.Wait(0.6f);
    EXPECT_FALSE(person.Sees("focus")) << "she still speaks";
    // One tap on the button while she still speaks has to open the page, within a second.
    TapAt(person, *Tab().Get<PanelMainPage>().btnRegularGame);
    person.WaitFor([&] { return person.Sees("startMenu"); }, "match ahead", 1);
    person.WaitFor([&] { return person.Sees("popManager"); }, "next word");
    person.Wait(0.6f);
    // Here the tap lands on something that isn't the way on. It brings the rest of her words and
    // must not start the match.
    TapAt(person, *Tab().Get<GameStart>().rectTUTOTopPanel);
    EXPECT_NE(person.Read("txtPopText").find(kuJsonTable::getLocalData("Tuto_Lang", "TUTO_014")), std::string::npos);
    EXPECT_FALSE(GameInfo::IsPlaying());
}

/// The first attack scores before she speaks.
TEST_F(TourTest, BeginsTheMatchWithABasket) {
    Person person({folder});
    person.Tap("panelTeamCreateDone");
    FollowTo(person, "TUTO_014");
    EXPECT_TRUE(person.Sees("toGem") && !person.Sees("toGold")) << "he hasn't earned any dollars yet";
    // This may be left on from before. The new match has to begin without it, which is checked
    // after the first basket.
    Tab().EnableAutoSkill();  // in the match of an earlier club
    Follow(person);
    // A reference into the running match, so each later look sees the present score.
    const int& points = Find<IngameInfo>()->me.point;
    person.WaitFor([&] { return points > 0; }, "basket", 30);
    EXPECT_EQ(IngameInfo::posetion, 1);
    EXPECT_FALSE(Match().me.bAutoSkill) << "he is to call the shots";
    for (const char* cover : {"popManager", "panelBlock", "focus"}) EXPECT_FALSE(person.Sees(cover)) << cover;
    const double scored = Clock::realNow;
    // Zero stands for not yet, so the watch keeps the first moment only.
    double attacked = 0;
    person.watch = [&] {
        if (attacked == 0 && !Manager().IsPlayerTurn()) attacked = Clock::realNow;
    };
    person.WaitFor([&] { return attacked > 0; }, "next attack", 4);
    person.watch = {};
    EXPECT_LT(attacked - scored, 2) << "all have run away, and the floor is empty";

    // What he taps then is to be seen at once.
    person.WaitFor([&] { return person.Sees("focus") && !person.Sees("panelNext"); }, "card to tap", 15);
    EXPECT_GT(person.Find("skillArrow").Get<Element>()->Alpha(), 0) << "it says that his shot is sure";
    // The match waits for his tap during these ten seconds, so the score read next still holds
    // when he calls.
    person.Wait(10);
    const int before = points;
    TapWhoIsReady(person);
    // Taken right after the tap. The stage is held by reference and tells when it turns to his
    // attack, which has to be within a second.
    const Ref<Player> called = Called();
    const StagePosetion& stage = Manager().stagePosetion;
    person.WaitFor([&] { return stage.IsSkill() && stage.shotPlayer == called; }, "his attack", 1);
    person.WaitFor([&] { return Manager().IsPosetionEnded(); }, "his shot", 10);
    EXPECT_GT(points, before);
    person.WaitFor([&] { return person.Sees("PanelBlockSkillBG"); }, "what the bars mean", 5);
}

/// Who founded his club yesterday gets that player today.
TEST_F(TourTest, PromisesNobodyOnTheSecondDay) {
    SkipFirstMatch();
    // The day passes after the save and before the start, so the club is a day old when the tour
    // goes on.
    Pass(aDay);
    Person person({folder});
    person.WaitFor([] { return Tour::running; }, "tour");
    FollowToItsEnd(person);
    person.Wait(1);
    person.Look("tour-done-later");
    EXPECT_TRUE(person.Sees("popupTutoDone"));
    EXPECT_FALSE(person.Sees("tomorrow"));
    // Without a player to come tomorrow the page says goodbye in other words.
    EXPECT_EQ(person.Read("txtGoodbye"), kuJsonTable::getLocalData("Tuto_Lang", "TUTO_DONE_DESC"));
    LeaveTour(person);
}

/// He looks at two others than the one she points to, signs one of them, and decides himself who gets the ball.
TEST_F(TourTest, LetsHimDecide) {
    SkipFirstMatch();
    {
        Person person({folder});
        person.WaitFor([] { return Tour::running; }, "tour");
        while (ToCome::levelUp || PopUpController::IsAnyOpen()) Follow(person);
        person.WaitFor([&] { return Asks(person); }, "way to the shop");
        EXPECT_FALSE(person.Sees("btnUpgradeAll")) << "it glows, but she leads elsewhere";
        FollowTo(person, "TUTO_036");
        EXPECT_TRUE(person.Sees("chips") && !person.Sees("chips", 1)) << "he has had one kind";
        const auto& offers = Hub().Get<ShopNew>().draft->draftList;
        // Places from 3 on that he has the chips for, so they are others than the one she points
        // to. Two are needed: one to look at only and one to sign.
        std::vector<size_t> others;
        for (size_t place = 3; place < offers.size(); place++)
            if (offers[place]->IsAffordable()) others.push_back(place);
        ASSERT_GE(others.size(), 2u);
        // Each offer has a mark, and it is lit exactly where his chips suffice.
        for (const auto& offer : offers)
            EXPECT_EQ(PartOf(Ref(&offer->object()), "choice")->Active(), offer->IsAffordable())
                << "whom can he choose?";
        // Opens an offer by its card and waits until she has something to say on that page, too.
        // The last wait lets a tap count.
        const auto look = [&](size_t place) {
            TapAt(person, *PartOf(Ref(&offers[place]->object()), "card")->Get<Element>());
            person.WaitFor([&] { return person.Sees("btnBuyPosition") && Asks(person); }, "his page");
            person.Wait(0.7f);
        };
        look(others[0]);
        person.Tap("btnX");
        person.WaitFor([&] { return person.Sees("popManager"); }, "list");
        person.Wait(0.7f);
        // The way back from a man he can't pay is hers to show, so Follow takes it where the first
        // look used the page's own button.
        look(0);         // for whom he has no chips
        Follow(person);  // back
        person.WaitFor([&] { return person.Sees("popManager"); }, "list");
        person.Wait(0.7f);
        look(others[1]);
        Follow(person);
        person.Find("tabToContinue");
        EXPECT_TRUE(offers[others[1]]->panelOwned->OwnActive());
        EXPECT_EQ(Data::PlayerList.list.size(), 11u);
        FollowToItsEnd(person);
        EXPECT_TRUE(person.Sees("popupTutoDone"));
        LeaveTour(person);
        person.Wait(1);
        // Otherwise the next start would begin with the tour of the town and not with the page he
        // opens.
        ToCome::town = 0;
        Preferences::Save();
    }
    Person person({folder});
    ReadTheNews(person);
    Hub().bottomButtonTeam->Set(true);
    Hub().Get<TeamPage>().OnEditOption();
    FollowTo(person, "TUTO_061");
    person.Wait(0.7f);
    person.Tap("Common_Lang.EDIT");
    // The order of these taps is the order in which the men get the ball, and it has to arrive in
    // the deck unchanged.
    for (const int slot : {4, 2, 0, 1, 3}) person.Tap("list", slot);
    Follow(person);
    person.Wait(1);
    EXPECT_EQ(Data::Deck.option, (std::vector{4, 2, 0, 1, 3}));
    EXPECT_FALSE(Tour::IsOn() || ToCome::playOrder);
}

TEST_F(TourTest, LetsHimUseTheShopAfterHisFirstSigning) {
    SkipFirstMatch();
    Person person({folder});
    person.WaitFor([] { return Tour::running; }, "tour");
    FollowTo(person, "TUTO_035");
    person.Wait(0.7f);
    person.Look("78-signed");
    const auto& offers = Hub().Get<ShopNew>().draft->draftList;
    // The place is known from the list, but the tap goes through the screen, so anything of hers
    // that lay over the card would take it.
    TapAt(person, *PartOf(Ref(&offers.at(7)->object()), "card")->Get<Element>());
    person.Find("btnBuyPosition");
    person.Wait(1);
    EXPECT_FALSE(person.Sees("focus") || person.Sees("popManager")) << "she would cover his page";
    person.Look("78-next");
    person.Tap("btnX");
    person.Find("focus");
    EXPECT_FALSE(person.Sees("popManager")) << "she has said it";
    person.Wait(0.7f);
    person.Look("78-shop");

    // As if he had signed several: two of his best men sit on the bench.
    Fives fives = Fives::Present();
    // Puts the first two of the five on the bench and their substitutes in. The tour's end then
    // has a line-up to improve.
    for (const size_t slot : {0, 1}) std::swap(fives.main[slot], fives.sub[slot]);
    bool saved = false;
    // The answer comes later, through the callback, so the flag is awaited before she goes on.
    fives.Save([&] { saved = true; });
    person.WaitFor([&] { return saved; }, "line-up");
    FollowToItsEnd(person);
    EXPECT_TRUE(person.Sees("popupTutoDone"));
    const Fives now = Fives::Present();
    // With nothing left to advise, `out` is none of the five and the count is 0. A 1 would mean
    // that somebody better still sits on the bench.
    EXPECT_EQ(std::ranges::count(now.main, now.Advice().out), 0) << "his next match begins without his best men";
}

/// He looks at his team instead of going on to his next match.
TEST_F(TourTest, TheTeamPageOffersWhomHeHasSigned) {
    SkipFirstMatch();
    Person person({folder});
    person.WaitFor([] { return Tour::running; }, "tour");
    FollowTo(person, "TUTO_035");
    person.Wait(0.7f);
    // The tab is open to him after the signing, and going there ends the tour properly, with its
    // last page.
    TapAt(person, *Hub().bottomButtonTeam);
    person.Find("popupTutoDone");
    LeaveTour(person);
    person.Wait(1);
    person.Look("signed-team");
    EXPECT_TRUE(person.Sees("btnPutIn"));
    person.Tap("bottomButtonShop");
    person.Wait(1);
    // During the tour she takes the place of this notice. Now that it is over, a first deal has to
    // bring it.
    Hub().Get<ShopNew>().draft->draftList[7]->OnClick();
    person.Find("popupNoticeDraft");  // Mira no longer stands beside him
}

/// He looks round while his match waits for him.
TEST_F(TourTest, ExplainsPagesBetweenMatchesOnly) {
    SkipFirstEvening();
    ToCome::town = 0;
    Preferences::Save();
    Person person({folder});
    // The court has to be free, or something else in the match could be what keeps her quiet.
    person.GoOnUntil([] { return GameInfo::IsPlaying() && Tab().Get<PanelIngame>().IsCourtFree(); }, "match");
    Hub().bottomButtonTeam->Set(true);
    // Opens each page by the method behind its button. The pages are closed in between, so that
    // each one is opened for itself.
    for (const auto open : {&TeamPage::OnTacticsLab, &TeamPage::OnEditOption, &TeamPage::OnOffenseStrategy}) {
        (Hub().Get<TeamPage>().*open)();
        person.Wait(1);
        EXPECT_FALSE(Tour::IsOn());
        PageBase::CloseAll();
    }
    // A visit during a match must not use up the lesson, or he would never hear it.
    EXPECT_TRUE(ToCome::setPlays && ToCome::playOrder && ToCome::tactics) << "they are still to come";
}

TEST_F(TourTest, DoesNotFollowHimToTheShop) {
    SkipFirstEvening();
    ToCome::town = 0;
    Preferences::Save();
    Person person({folder});
    ReadTheNews(person);
    // Changed on the client only, which is enough for the page to offer him another attack.
    Data::Account.level = 3;  // or the rival may stop all that the club knows
    Hub().bottomButtonTeam->Set(true);
    Hub().Get<TeamPage>().OnOffenseStrategy();
    FollowTo(person, "TUTO_043");
    Follow(person);
    person.Wait(1);
    // From this page the coins lead to the shop. The lesson ends there but stays to come, since he
    // hasn't finished it.
    person.Tap("txtCoin");
    person.Wait(1);
    EXPECT_TRUE(Hub().bottomButtonShop->IsOn());
    EXPECT_FALSE(Tour::IsOn());
    EXPECT_TRUE(ToCome::tactics);
}

/// He calls whoever is ready, a second after he has seen it. Of what would do it for him he hears when all is decided.
TEST_F(TourTest, LeavesTheFirstMatchToHim) {
    Person person({folder});
    person.Tap("panelTeamCreateDone");
    const IngameInfo& match = *Find<IngameInfo>();
    // The first card that can be tapped, or null. The match is never asked for more than that, as
    // he plays by what he sees.
    const auto ready = [] {
        const auto& cards = Tab().Get<PanelIngame>().players;
        const auto card = std::ranges::find_if(cards, [](const Ref<PlayerThum>& one) { return one->IsReady(); });
        return card == cards.end() ? nullptr : card->Get();
    };
    const std::string whoTakesIt = kuJsonTable::getLocalData("Tuto_Lang", "TUTO_070");
    int lastLead = 0;
    bool asked = false, told = false;
    double decided = 0, firstWait = 0, longestWait = 0;
    // Measures how long he can do nothing but watch, and notes what he is told on the way.
    person.watch = [&] {
        const bool last = IngameInfo::posetion == IngameInfo::totalPosetion;  // of the quarter
        // Times that he enjoys or expects don't count as waiting: the last attack of all, a break,
        // his own called shot, a popup or another tab.
        const bool watches = GameInfo::IsPlaying() && IngameInfo::posetion > 0 && !PopUpController::IsAnyOpen() &&
                             Hub().bottomButtonPlay->IsOn() && !IngameInfo::IsLast() &&         // he sees how it ends
                             !(last && Manager().IsPosetionEnded()) &&                          // rests in a break
                             !(Manager().IsPlayerTurn() && Manager().stagePosetion.IsSkill());  // enjoys his call
        // Restarts the measurement whenever he isn't just watching or could decide something. If
        // the last such moment was at 50 and the next comes at 58, he has waited 8 seconds.
        if (!watches || CanDecide(person)) decided = Clock::realNow;
        // Until he has made more than two calls the wait counts as his first one, which may be
        // longer.
        double& longest = Match().me.calledSkills > 2 ? longestWait : firstWait;
        longest = std::max(longest, Clock::realNow - decided);
        ComesToTheLastShot();
        // Overwritten until the last possession of the fourth quarter ends, so it keeps the lead
        // from before the shot counts. At most 0 means that this shot decides.
        if (GameInfo::IsPlaying() && IngameInfo::quater == 4 && last && !Manager().IsPosetionEnded())
            lastLead = match.me.point - match.other.point;
        asked |= person.Sees("popManager") && person.Read("txtPopText") == whoTakesIt;
        told |= !GameInfo::IsPlaying() && person.Sees("panelUnlock");
    };
    while (!person.Sees("popupTutoDone")) {
        EXPECT_TRUE(!GameInfo::IsPlaying() || Hub().bottomButtonPlay->IsOn()) << "she leads him away from his match";
        person.Wait(1);
        EXPECT_FALSE(person.Sees("txtPlan")) << "nobody has told him of a plan";
        const bool free = GameInfo::IsPlaying() && person.Sees("panelFree") && !PopUpController::IsAnyOpen();
        // He saves them while the others have their last attack, or there would be nothing to ask him.
        const bool saves = IngameInfo::quater == 4 && IngameInfo::posetion == IngameInfo::totalPosetion - 1;
        // Nobody is tapped while he saves his men, unless the match is already held and waits for
        // his choice.
        PlayerThum* card = free && (!saves || AsksForTheLastShot()) ? ready() : nullptr;
        if (!card) {
            // With no card to tap he follows her only where she asks, or outside the match.
            // Otherwise another second passes.
            if (Asks(person) || !GameInfo::IsPlaying()) Follow(person);
            continue;
        }
        TapAt(person, *card);
    }
    person.watch = {};
    EXPECT_TRUE(told) << "two boosts for his next one";
    EXPECT_GE(match.me.calledSkills, 8) << "besides the ordinary shots that he could choose";
    EXPECT_LE(lastLead, 0) << "the last shot decides";
    EXPECT_TRUE(asked) << "who takes it";
    EXPECT_LT(firstWait, 13) << "seconds until his first call has scored, and he has enjoyed it";
    EXPECT_LT(longestWait, 10) << "seconds in which he can only watch";
    EXPECT_TRUE(match.isWin);
    EXPECT_FALSE(match.me.bAutoSkill);
    // She may slow the match while she explains, but it has to end at its ordinary speed.
    EXPECT_EQ(Clock::scale, GameInfo::Property()->baseTimeScale);
}

/// He is so quick that she needn't ask him any more, unless that man's basket would be worth too little.
TEST_F(TourTest, WhomHeCallsDuringTheirLastAttackTakesTheLastShot) {
    Person person({folder});
    person.Tap("panelTeamCreateDone");
    FollowTo(person, "TUTO_058");
    Follow(person);
    // Calls a man during the last attack of the others in the given quarter and then sets the
    // score so that his side is behind by that much. It returns the man as soon as the match is
    // held.
    const auto callBefore = [&](int quater, int behind) -> Player& {
        const auto isTheirLast = [=] {
            const bool last = IngameInfo::quater == quater && IngameInfo::posetion == IngameInfo::totalPosetion - 1;
            return last && !Manager().IsPosetionEnded();
        };
        person.WaitFor(isTheirLast, "last attack of the others", 2000);
        // One whose called shot is worth exactly two, since the scores below are chosen for that.
        const auto forTwo = [](const Ref<Player>& man) { return man->condition.SkillPoint() == 2; };
        Player& man = **std::ranges::find_if(Match().me.players, forTwo);
        man.condition.ChargeSkill();
        man.condition.UseSkill();
        const auto isLast = [=] {
            // Set on each look, because the others may score until their attack ends.
            Match().other.point = Match().me.point + behind;
            return AsksForTheLastShot();
        };
        person.WaitFor(isLast, "last shot", 60);
        person.Wait(0.5f);
        return man;
    };
    // Two behind, and his shot is worth two: it would level the score and bring overtime. So the
    // call stands, and she only tells him of it.
    Player& man = callBefore(4, 2);
    EXPECT_EQ(person.Read("txtPopText"), kuJsonTable::getLocalData("Tuto_Lang", "TUTO_071"));
    EXPECT_TRUE(person.Sees("ScoreTrinkleMeImg")) << "the ball is his side's";
    EXPECT_EQ(person.Find("unsureSign").GetBelow<Text>()->Get(), "Overtime");
    EXPECT_FALSE(person.Sees("unsureSign", 1)) << "it isn't about the others";
    person.Look("68-called-for-the-last-shot");
    EXPECT_EQ(Match().me.skillPlayers, std::vector<Ref<Player>>{&man});
    person.WaitFor([] { return IngameInfo::IsLast() && !Manager().IsPosetionEnded(); }, "his attack", 5);
    // The match that was held has to go on with the man he called, and with his sure shot.
    EXPECT_EQ(Manager().stagePosetion.shotPlayer, Ref(&man));
    EXPECT_TRUE(Manager().stagePosetion.IsSkill());

    // Three behind in the overtime, two points can't save the match. She asks again, and the man
    // has his call back, as if he hadn't used it.
    const Player& tooFew = callBefore(5, 3);
    EXPECT_EQ(person.Read("txtPopText"), kuJsonTable::getLocalData("Tuto_Lang", "TUTO_070"));
    EXPECT_TRUE(tooFew.condition.IsSkillReady());
    EXPECT_TRUE(person.Sees("unsureSign")) << "what sure shots would come to";
    person.Look("68-called-in-vain");
}

/// On the day of the playoffs, in which a club that has never played has no part.
TEST_F(TourTest, LeadsToAMatchOnAnyDay) {
    // The club was founded on the Thursday before, and the start now falls on the Sunday.
    GoTo(sunday);
    Person person({folder});
    person.Tap("panelTeamCreateDone");
    for (int steps = 0; !GameInfo::IsPlaying(); steps++) {
        ASSERT_LT(steps, 20);
        // Follow must not run out before the match begins, as that would leave him in the lobby
        // with nothing to do.
        ASSERT_TRUE(Follow(person));
    }
}

/// He calls another man than the one she points to, and was about to tap a card again as her next words came.
TEST_F(TourTest, AHastyTapSkipsNothing) {
    Person person({folder});
    person.Tap("panelTeamCreateDone");
    FollowTo(person, "TUTO_057");
    const auto& cards = Tab().Get<PanelIngame>().players;
    // Somebody whose card isn't ready, so surely not the one she points to.
    const PlayerThum& other =
        **std::ranges::find_if(cards, [](const Ref<PlayerThum>& card) { return !card->IsReady(); });
    const Ref<Player> man = other.player;
    // Fills his bar to the value at which it is full, so that his card takes the tap as well.
    man->condition.skillCoolTime = man->stat().S_SKILL_COOL;
    TapAt(person, other);
    EXPECT_EQ(Called(), man);
    person.WaitFor([&] { return person.Sees("PanelBlockSkillBG"); }, "what the bars mean", 200);
    person.Wait(0.7f);
    // Only 0.7 seconds after the words have come. The tap is meant for the card and must not count
    // as having read them; the Follow below does.
    TapAt(person, *Tab().Get<PanelIngame>().players.front());
    EXPECT_TRUE(person.Sees("PanelBlockSkillBG")) << "he hasn't read it";
    Follow(person);
    person.WaitFor([&] { return person.Sees("panelFree"); }, "his own shots");
}

/// Two cards glow, and he taps the other one first.
TEST_F(TourTest, SpeaksOfTheBarsWhoeverHasScored) {
    Person person({folder});
    person.Tap("panelTeamCreateDone");
    FollowTo(person, "TUTO_057");
    // He waits for the others' attack, so both taps come before his side has the ball again.
    person.WaitFor([] { return !Manager().IsPlayerTurn(); }, "attack of the others", 60);
    const auto& cards = Tab().Get<PanelIngame>().players;
    const auto pointed = std::ranges::find_if(cards, [](const Ref<PlayerThum>& card) { return card->IsReady(); });
    const auto other = std::ranges::find_if(cards, [](const Ref<PlayerThum>& card) { return !card->IsReady(); });
    (*other)->player->condition.skillCoolTime = (*other)->player->stat().S_SKILL_COOL;
    // The second tap must not push the first man out of his place, so the one called first stays
    // the next to shoot in both rounds.
    for (const auto& card : {other, pointed}) {
        TapAt(person, **card);
        EXPECT_EQ(Called(), (*other)->player);
    }
    person.WaitFor([&] { return person.Sees("PanelBlockSkillBG"); }, "what the bars mean", 200);
    EXPECT_LT(IngameInfo::posetion, 7) << "she waits for the one whom he hasn't called";
}

/// He looks at his five starters for ten minutes, for one at a page that hides the match, long at those who could take
/// the last shot, and again at his better men.
TEST_F(TourTest, WaitsForHimAsLongAsItCan) {
    Person person({folder});
    person.Tap("panelTeamCreateDone");
    while (!GameInfo::IsPlaying()) ASSERT_TRUE(Follow(person));
    person.Wait(600);
    // Ten minutes are longer than a quarter, so the match has to stand still for him.
    EXPECT_EQ(IngameInfo::quater, 1);
    FollowTo(person, "TUTO_058");
    Follow(person);
    person.WaitFor(ComesToTheLastShot, "last shot", 2000);
    person.Wait(60);
    // Held before the last possession begins, it must not start by itself even after a minute.
    EXPECT_EQ(IngameInfo::posetion, IngameInfo::totalPosetion - 1) << "it isn't his";
    while (Tour::holdsMatch) ASSERT_TRUE(Follow(person));
    person.WaitFor([] { return IngameInfo::IsLast() && !Manager().IsPosetionEnded(); }, "last shot on its way");
    // The others are put ahead by exactly what this shot is worth. When it goes in, the score is
    // level and the match goes to a fifth quarter.
    Match().other.point = Match().me.point + Manager().curPosetion->point;
    person.WaitFor([] { return IngameInfo::quater == 5 && ComesToTheLastShot(); }, "last shot of the overtime", 300);
    for (bool more = true; more; more = Follow(person)) {
        // The page after a rise in rank. It takes a tap to leave it, and it must not close by
        // itself while he reads.
        if (!person.Sees("tabToContinue")) continue;
        const std::string page = WhatHeSees(person);
        person.Wait(60);
        EXPECT_EQ(WhatHeSees(person), page) << "he is still reading";
    }
    LeaveTour(person);
    person.GoOnUntil([] { return GameInfo::IsPlaying(); }, "match of his own");
    person.WaitFor([&] { return IngameInfo::posetion > 1 && !person.Sees("panelQuaterStart"); }, "attack", 60);
    const auto& boosts = Data::AdReward;
    EXPECT_GT(boosts.speedUpFree, 0) << "the first is free";
    person.Tap("btnSpeedUp");
    person.Wait(1);
    EXPECT_TRUE(boosts.IsSpedUp());
    const uint64_t gems = Data::Account.cash;
    EXPECT_EQ(Hub().gem.shown, gems) << "what she would have given him is his";
    // Skips to the last possession of the quarter, so that the break with its choice comes soon.
    IngameInfo::posetion = IngameInfo::totalPosetion;
    person.Find("men");
    person.Wait(1);
    person.Tap("men");
    person.Find("missionPill");
    person.Tap("missionPill");
    person.Wait(2);
    // Ten gems for the mission, on top of what was read before it.
    EXPECT_EQ(Data::Account.cash, gems + 10) << "he has played a league game";
    // Brings the match to its end. The tour of the town has to follow once he is past the result.
    Tab().ClutchTime();
    person.GoOnUntil([&] { return person.Sees("popManager"); }, "tour of the town after it");
}

/// In a higher league, which this club only believes to play in.
TEST_F(TourTest, ShowsTheMissionsOfTheLeagueOnce) {
    // A club from elsewhere, since the copy in this test's folder is still before its first match.
    // It gets a folder below, so the two don't mix.
    Person::FoundClub(folder / "other");
    Person person({folder / "other"});
    // Without this entry the club counts as one that hasn't been told yet.
    Preferences::Delete("TutoLeague");
    person.GoOnUntil([] { return GameInfo::IsPlaying() && Tab().Get<PanelIngame>().IsCourtFree(); }, "match");
    // Only the client is told so. The missions are marked as loaded, too, or the panel would have
    // nothing to offer.
    Data::League.league = 5;
    Data::LeagueMission.isLoaded = true;
    Tab().Get<PanelIngame>().ShowOffers(true);
    person.Find("focus");
    EXPECT_EQ(person.Read("txtPopText"), kuJsonTable::getLocalData("Tuto_Lang", "TUTO_LEAGUE"));
    Follow(person);
    EXPECT_TRUE(person.Sees("popupDailyMission"));
    EXPECT_FALSE(Tour::IsOn());
    // The same call once more must not bring her back, since she has told him.
    Tab().Get<PanelIngame>().ShowOffers(true);
    person.Wait(1);
    EXPECT_FALSE(Tour::IsOn());
}

/// His card changes when he has understood why.
TEST_F(TourTest, ExplainsTheFirstSubstitution) {
    Person::FoundClub(folder / "other");
    Person person({folder / "other"});
    person.GoOnUntil([] { return GameInfo::IsPlaying() && Tab().Get<PanelIngame>().IsCourtFree(); }, "match");
    ToCome::substitution = true;
    // Past the first matches, in which she has other things to say.
    UserInfo::PlayCount = 3;
    const Ref<Player> tired = Find<IngameInfo>()->me.players.front();
    const Ref<PlayerThum> card = Tab().Get<PanelIngame>().players.front();
    // Looks up by card who is shown, since the card changes hands when the man is replaced.
    const auto isShown = [&] { return Tab().Get<PanelIngame>().CardOf(*tired) == card; };
    // Two tire at once: the first in the row and the last. She has to explain one of them and not
    // start over for the other.
    for (const Ref<Player>& man : {tired, Find<IngameInfo>()->me.players.back()}) {
        man->condition.stamina = 0;
        man->condition.CheckSubstitution(true);
    }
    person.Find("popContinue");
    EXPECT_TRUE(tired->object().Active()) << "nobody vanishes while she speaks";
    person.Wait(0.4f);
    // The tap comes too early to count as having read her words. It lies on the very card that is
    // about to change.
    TapAt(person, *card);
    person.Wait(2);
    EXPECT_TRUE(Tour::IsOn()) << "he was about to tap the card, and hasn't read it";
    Player& ready = *Match().me.players[2];
    ready.condition.ChargeSkill();
    person.Wait(0.4f);
    // Another man's card, and he is ready. His call has to get through although she speaks, and
    // she has to stay.
    TapAt(person, *Tab().Get<PanelIngame>().CardOf(ready));
    EXPECT_TRUE(Match().me.HasCalledSkill()) << "her words take no tap that means a man";
    EXPECT_TRUE(Tour::IsOn());
    // The frame still lies on the tired man's card after both taps, to within two units.
    EXPECT_LT(glm::distance(person.Find("focus").Get<Element>()->Middle(), card->Get<Element>()->Middle()), 2);
    EXPECT_EQ(person.Read("txtPopText"), kuJsonTable::getLocalData("Tuto_Lang", "TUTO_064"));
    EXPECT_TRUE(isShown());
    Follow(person);
    // Only the answer to her words lets the change be seen.
    person.WaitFor([&] { return !isShown(); }, "the fresh man's card");
    EXPECT_FALSE(Tour::IsOn() || ToCome::substitution);
}

/// A message is open when he comes there for the first time.
TEST_F(TourTest, TellsOfTheSpecialGamesAsSoonAsItCan) {
    SkipFirstEvening();
    Person person({folder});
    ReadTheNews(person);
    Hub().OpenPopupMessage("news");
    Tab().MovePage(PlayPageFlow::EventGameMenu);
    person.Tap("Common_Lang.CONFIRM");
    person.Wait(1);
    // The message was in her way on this visit. It must not use up the guide, which the next visit
    // brings.
    EXPECT_FALSE(Tour::IsOn());
    Tab().MovePage(PlayPageFlow::MainPage);
    Tab().MovePage(PlayPageFlow::EventGameMenu);
    person.WaitFor([] { return Tour::IsOn(); }, "guide of the special games");
    FollowToItsEnd(person);
}

TEST_F(TourTest, WhoWouldRatherLookRoundMayAfterHisFirstMatch) {
    SkipFirstMatch();
    Person person({folder});
    person.Find("btnQuit");
    person.Look("79-quit");
    person.Tap("btnQuit");
    // After he has quit, the lobby has three seconds to settle, and what she still held back is
    // paid out in that time.
    person.Wait(3);
    person.Look("79-free");
    EXPECT_FALSE(Tour::IsOn() || person.Sees("btnQuit"));
    EXPECT_EQ(Hub().gem.shown, Data::Account.cash) << "what Mira would have given him is his";
    person.Tap("bottomButtonShop");
    EXPECT_FALSE(person.Sees("panelAD") || person.Sees("btnDraftRefresh")) << "an advert before his third match";
    person.Look("79-shop");
    person.Tap("bottomButtonPlay");
    person.GoOnUntil([] { return GameInfo::IsPlaying(); }, "next match");
}

TEST_F(TourTest, LeavesTheLobbyToWhoeverQuitsIt) {
    Person person({folder});
    person.Tap("panelTeamCreateDone");
    person.Find("popManager");
    // Quits by the controller while she speaks her first words, before the match was played.
    Steps().QuitTutorial();
    person.Tap("bottomButtonPlay");
    person.GoOnUntil([&] { return person.Sees("btnRegularGame") && !PopUpController::IsAnyOpen(); }, "home");
    // Each press may close one more page, so he presses until he is asked whether he wants to
    // leave, five times at most.
    for (int presses = 0; presses < 5 && !person.Sees("panelTextExit"); presses++) person.PressBack();
    EXPECT_TRUE(person.Sees("panelTextExit"));
    EXPECT_EQ(Hub().gem.shown, Data::Account.cash);
}

TEST_F(TourTest, GoesOnInTheTownWhereItWasClosed) {
    SkipFirstEvening();
    // As on the first evening, each step is met once and the game closed there. This time the flag
    // for the town tells when it is over.
    std::set<std::string> known;
    uint64_t balls = 0;
    while (ToCome::town) {
        Person person({folder});
        person.GoOnUntil([&] { return person.Sees("popManager"); }, "tour of the town");
        int taps = 0;
        do {
            ASSERT_LT(++taps, 20);
        } while (Follow(person) && !known.insert(WhatHeSees(person)).second);
        // Kept before the game closes, because the check comes after the last one has gone.
        balls = Data::Account.ball;
    }
    EXPECT_EQ(Data::Built.CountOwnBuilding(), 2);
    // He begins with 400 balls, and both buildings cost none. A training repeated after a restart
    // would show up here as a second price.
    EXPECT_EQ(balls, 400u - unsigned(Data::Built.GetTrainInfo(1)->price)) << "one training";
}

/// The advice after a defeat leads him to the town, or to his team, from where he finds the town himself.
TEST_F(TourTest, ShowsTheTownWhereverADefeatLeadsHim) {
    for (const int advice : {2, 0}) {
        SCOPED_TRACE(advice);
        // The second round needs the club as it was before the first, so the folder is made anew
        // from the founded one.
        std::filesystem::remove_all(folder);
        std::filesystem::copy(founded, folder, std::filesystem::copy_options::recursive);
        SkipFirstEvening();
        Person person({folder});
        GoHome(person);
        Tab().InitOpponent();
        // Makes up a defeat without a match: a rival, the kind of game, the page of the result and
        // a score of 70 to 80. The advice he gets depends on that.
        Data::LeagueGameResult.gameType = GameInfo::gameType = GameType::Regular;
        Tab().MovePage(PlayPageFlow::ResultStat);
        Match().me.point = 70, Match().other.point = 80;
        person.Tap("Common_Lang.CONFIRM");
        person.Tap("rows", advice);
        // The first row leads to the team. He finds the town by himself and goes back to play, and
        // she has to show it to him all the same.
        if (advice == 0) {
            person.Tap("bottomButtonBuilt");
            person.Wait(1);
            person.Tap("bottomButtonPlay");
        }
        FollowToItsEnd(person);
        EXPECT_EQ(Data::Built.CountOwnBuilding(), 2);
        // Goes back through whatever pages are open, with a limit for one that wouldn't close.
        for (int pages = 0; PageBase::Front(); pages++) {
            ASSERT_LT(pages, 5);
            person.PressBack();
            person.Wait(1);
        }
        person.Tap("bottomButtonPlay");
        person.Find("btnRegularGame");  // at home he sees what he plays for, and may go on from there
    }
}

/// Both buildings are free, but a training costs balls.
TEST_F(TourTest, LetsHimGoWhoCantPay) {
    SkipFirstEvening();
    Person person({folder});
    person.GoOnUntil([&] { return person.Sees("popManager"); }, "tour of the town");
    const uint64_t gems = Data::Account.cash;
    while (!person.Sees("pageTraining")) ASSERT_TRUE(Follow(person));
    // Up to the page of training nothing has cost him a gem.
    EXPECT_EQ(Data::Account.cash, gems);
    // Takes his balls away at the moment he has to pay. The tour has to let him go and not insist
    // on a training.
    Data::Account.ball = 0;
    for (int steps = 0; Tour::IsOn(); steps++) {
        ASSERT_LT(steps, 10);
        Follow(person);
    }
    for (int pages = 0; PageBase::Front() && pages < 5; pages++) {
        person.PressBack();
        person.Wait(1);
    }
    EXPECT_TRUE(person.Sees("BasketBannerBox")) << "he has run out of balls";
    // The banner goes by the balls he has now, so it disappears without a new visit.
    Data::Account.ball = 400;
    person.Wait(1);
    EXPECT_FALSE(person.Sees("BasketBannerBox"));
    person.Tap("bottomButtonPlay");
    person.GoOnUntil([] { return GameInfo::IsPlaying(); }, "match");
}

/// Even where a popup hides the tabs.
TEST_F(TourTest, WhoWouldRatherBuildByHimselfSkipsTheRest) {
    SkipFirstEvening();
    Person person({folder});
    person.GoOnUntil([&] { return person.Sees("popManager"); }, "tour of the town");
    Follow(person);
    person.Find("btnQuit");
    person.Wait(1);
    person.Look("town-skip");
    while (!person.Sees("btnConstruct")) ASSERT_TRUE(Follow(person));
    person.Wait(1);
    person.Look("town-popup-skip");
    // The button has to be reachable above the popup as well. The popup stays open, and the
    // building can be put up without her.
    person.Tap("btnQuit");
    EXPECT_FALSE(Tour::IsOn());
    person.Tap("btnConstruct");
    person.WaitFor([] { return Data::Built.CountOwnBuilding() == 1; }, "building");
}

TEST_F(TourTest, LetsAnybodyTrain) {
    SkipFirstEvening();
    Person person({folder});
    person.GoOnUntil([&] { return person.Sees("popManager"); }, "tour of the town");
    while (!person.Sees("pageTraining")) ASSERT_TRUE(Follow(person));
    person.WaitFor([&] { return person.Sees("focus"); }, "list of players");
    person.Wait(0.7f);
    person.Look("who-trains");
    EXPECT_TRUE(person.Sees("toBall")) << "that is what he pays with";
    // The third card, not the one she would suggest. His player is kept apart from the card, as
    // the card is only a place in the list.
    const PlayerCard& third = *Hub().Get<PageTraining>().cardlist.at(2);
    const auto player = third.player;
    // Makes the day's gift due again. Its popup must not come while he is still in the town, but
    // when he goes back to play.
    PlayPage::attendanceDate = "";  // the day's gift is still to come
    TapAt(person, third);
    FollowToItsEnd(person);
    // One training exactly, and for the man he chose.
    EXPECT_EQ(player->Training(PageTraining::Gym().training), 1);
    person.Wait(3);
    EXPECT_TRUE(Hub().bottomButtonBuilt->IsOn() && !PopUpController::IsAnyOpen()) << "he wants to train on";
    person.Look("training-done");
    Hub().bottomButtonPlay->Set(true);
    person.Find("popupAttendance");
}

/// The notice before a first deal, and a look at a player before he trains: the usual way passes both by.
TEST_F(TourTest, KnowsTwoStepsThatNothingLeadsTo) {
    SkipFirstMatch();
    {
        Person person({folder});
        person.WaitFor([] { return Tour::running; }, "tour");
        FollowTo(person, "TUTO_036");
        // Stored beforehand for the step that is then called by hand, as no button leads to it.
        Preferences::Set("bTUTO_DRAFT_AGREE", 1);
        Steps().Draft8();
        person.Find("popupNoticeDraft");
        person.Tap("Common_Lang.CONFIRM");
        FollowToItsEnd(person);
        EXPECT_EQ(Data::PlayerList.list.size(), 11u);
        LeaveTour(person);
        person.Wait(1);
        ToCome::ownMatch = false;
        // Two matches and the end of the first evening bring the tour of the town at the next
        // start.
        Known::matches = 2;
        Preferences::Save();
    }
    Person person({folder});
    person.GoOnUntil([&] { return person.Sees("popManager"); }, "tour of the town");
    FollowTo(person, "TUTO_054");
    for (const char* page : {"popupBuilt", "pageTraining"}) {
        Follow(person);
        person.Find(page);
    }
    // This step, too, is called directly, with the page of training already open below it.
    Steps().Built10();
    person.Find("popupTraining");
    FollowToItsEnd(person);
    EXPECT_FALSE(person.Sees("popupTraining"));
    EXPECT_EQ(Data::Account.ball, 400u - unsigned(Data::Built.GetTrainInfo(1)->price)) << "one training";
}

/// He taps on her or her bubble all the time, even when she has just gone. Behind her are tactics to choose from.
TEST_F(TourTest, NoTapOnHerReachesWhatLiesBehind) {
    for (const bool face : {true, false}) {
        SCOPED_TRACE(face ? "her" : "her bubble");
        AwaitTacticsLesson();
        Person person({folder, "EN", 540, 960});
        ReadTheNews(person);
        person.Tap("bottomButtonTeam");
        person.Wait(1);
        // Without a rival that his attack doesn't suit, there would be nothing for her to advise
        // and no list behind her.
        MeetHarmlessRival();
        person.Tap("tacticsOffense");
        person.Find("popManager");
        glm::vec2 place(0);
        // Taps for fifteen seconds of real time, five times a second, so some of the taps fall
        // just when she changes her words or moves.
        for (const double began = Clock::realNow; Clock::realNow < began + 15; person.Wait(0.1f)) {
            ASSERT_TRUE(person.Sees("popManager")) << "nothing tells him what the frame means";
            const Object& words = *person.Find("txtPopText").Parent();
            // Looked up anew each time, since she and her bubble move between steps.
            place = (face ? Steps().popManagerAni->Get<Element>() : words.Get<Element>())->Middle();
            Touches::Down(0, place);
            person.Wait(0.1f);
            Touches::Up(0);
            ASSERT_FALSE(PopUpController::IsAnyOpen()) << "he has opened one of them";
        }
        person.Look(face ? "tapped-her" : "tapped-bubble");
        EXPECT_TRUE(Tour::IsOn());
    }
}

/// His attack suits the next rival already, so she shows him what coins do for it.
TEST_F(TourTest, TheTacticsLessonBringsASecondLevel) {
    AwaitTacticsLesson();
    Person person({folder, "EN", 540, 960});
    ReadTheNews(person);
    person.Tap("bottomButtonTeam");
    person.Wait(1);
    // With this no attack has to be changed, and the lesson takes the other way, on to the level.
    Data::League.oppInfo->tactic_def = 0;  // he stops no attack
    person.Tap("tacticsOffense");
    person.WaitFor(
        [&] {
            // The condition itself plays on: each look does one step and then checks whether the
            // level has come.
            Follow(person);
            person.Wait(0.5f);
            return TacticsOffense::Get(TacticsOffense::tacticsOffenseId)->level == 2;
        },
        "the second level");
    // Follow is called for what it does, and its answer is dropped. The flag decides, since the
    // lesson is over only when it is stored as heard.
    person.WaitFor([&] { return Follow(person), !ToCome::tactics; }, "the end of the lesson");
}

/// It is over for good, and its gift is his all the same.
TEST_F(TourTest, WhoKnowsTacticsSkipsTheirLesson) {
    AwaitTacticsLesson();
    Person person({folder});
    ReadTheNews(person);
    const uint64_t gems = Data::Account.cash;
    person.Tap("bottomButtonTeam");
    person.Wait(1);
    for (int visits = 0; visits < 2; visits++) {
        person.Tap("tacticsOffense");
        person.Wait(1);
        // On the first visit she is there and he quits. On the second she must stay away.
        EXPECT_EQ(Tour::IsOn(), visits == 0);
        if (Tour::IsOn()) person.Tap("btnQuit");
        person.Wait(1);
        EXPECT_TRUE(person.Sees("toggleBtnArr")) << "the page stays";
        // Ten gems on the first visit and no more on the second, so the sum is the same both
        // times.
        EXPECT_EQ(Data::Account.cash, gems + 10);
        person.PressBack();
        person.Wait(1);
    }
}

/// He taps on one that is locked, in the dark while she speaks and afterwards. Of the others he may open any.
TEST_F(TourTest, NoLockedTacticOpensInItsLesson) {
    // At different levels a different number of tactics is open, so the first locked row isn't the
    // same.
    for (const int level : {1, 3}) {
        SCOPED_TRACE(level);
        AwaitTacticsLesson();
        Person person({folder, "EN", 540, 960});
        ReadTheNews(person);
        person.Tap("bottomButtonTeam");
        person.Wait(1);
        Data::Account.level = level;
        MeetHarmlessRival();
        person.Tap("tacticsOffense");
        person.Find("popManager");
        const auto& rows = Hub().Get<PopupTactics>().list;
        // The number of open tactics is also the index of the first locked one, because the open
        // ones stand in front. With two open, rows 0 and 1 work and row 2 is locked.
        const size_t locked =
            size_t(std::ranges::count_if(TacticsOffense::list, [](const auto& one) { return !one->IsLocked(); }));
        // Twenty taps last about four seconds, so some come while she speaks and some after the
        // frame is shown.
        for (int taps = 0; taps < 20; taps++) {
            TapAt(person, *rows.at(locked));
            ASSERT_FALSE(PopUpController::IsAnyOpen());
        }
        person.Look("lesson-" + std::to_string(level));
        // The last open row, right beside the locked one.
        TapAt(person, *rows.at(locked - 1));
        EXPECT_TRUE(PopUpController::IsAnyOpen());
        Steps().QuitTutorial();
        person.Wait(4);
        // Compares with the server, because quitting pays out the gift, and the second round must
        // not pay it again on one side only.
        PlayTest::ExpectAgreement();  // he gets gems for it, but only the first time
    }
}

/// Mira offers him the town, but his next match is always one tap away.
TEST_F(TourTest, LetsHimPlayInsteadOfBuilding) {
    // The first round goes straight to the match. The second looks at the town first and then
    // turns back.
    for (const bool hasLooked : {false, true}) {
        SCOPED_TRACE(hasLooked);
        SkipFirstEvening();
        ToCome::town = 1;
        Preferences::Save();
        Person person({folder});
        person.GoOnUntil([&] { return person.Sees("popManager"); }, "tour of the town");
        person.Wait(1);
        if (hasLooked) {
            Follow(person);
            person.WaitFor([&] { return person.Sees("focus"); }, "way to build");
            person.Wait(1);
            TapAt(person, *Hub().bottomButtonPlay);
            person.Wait(1);
            EXPECT_FALSE(Tour::IsOn()) << "she follows him";
        }
        TapAt(person, *Tab().Get<GameStart>().rectTUTOBtnStart);
        // One tap has to be enough, so nothing may lie over the start button, not even her offer.
        person.WaitFor([] { return GameInfo::IsPlaying(); }, "match", 20);
        person.Wait(1);
        EXPECT_FALSE(Tour::IsOn());
        // In the first round the tour is still to come. In the second he has seen the way to
        // build, and it counts as told.
        EXPECT_EQ(ToCome::town, hasLooked ? 0 : 1)
            << "who hasn't seen it hears of it again, unless he builds by himself";
    }
}

/// While she offers him the town, nothing else is locked. Whoever goes elsewhere hears of it again before his match.
TEST_F(TourTest, LetsHimGoAnywhereInsteadOfTheTown) {
    SkipFirstEvening();
    Person person({folder});
    person.GoOnUntil([&] { return person.Sees("popManager"); }, "tour of the town");
    person.Wait(1);
    TapAt(person, *Hub().bottomButtonTeam);
    person.Wait(1);
    EXPECT_TRUE(person.Sees("tacticsOffense"));
    // Going to another tab ends her offer for the moment, but it isn't used up and waits for him
    // on the play tab.
    EXPECT_FALSE(Tour::IsOn()) << "she follows him";
    TapAt(person, *Hub().bottomButtonPlay);
    person.WaitFor([&] { return person.Sees("popManager"); }, "her offer");
}

/// Later visits: the town before the second match, and each page of the team.
TEST_F(TourTest, TellsOnceWhatElseThereIs) {
    SkipFirstEvening();
    Person person({folder, "EN", 540, 960});
    person.GoOnUntil([&] { return person.Sees("popManager"); }, "tour of the town");
    // The building is refused at first, and the tour still has to bring him to two of them.
    Disturb("/build", Refused);
    FollowToItsEnd(person);
    EXPECT_EQ(Data::Built.CountOwnBuilding(), 2);

    // Goes to the team's page anew each time, as a player would, and to one of its pages from
    // there.
    const auto visit = [&](const char* button) {
        person.Tap("bottomButtonTeam");
        person.Wait(1);
        if (*button) person.Tap(button);
        person.Wait(1);
    };
    uint64_t gems = Data::Account.cash;
    // The first visit to each page brings a lesson and ten gems, so three pages make thirty. The
    // second visit brings neither.
    for (const char* button : {"btnSetPlay", "btnOption", "tacticsOffense"}) {
        SCOPED_TRACE(button);
        visit(button);
        EXPECT_TRUE(Tour::IsOn());
        FollowToItsEnd(person);
        gems += 10;
        visit(button);
        EXPECT_FALSE(Tour::IsOn()) << "he has heard it";
    }
    // Gives her a reason to speak on the team's page. It is set while he is there, so he goes away
    // and comes back for her to notice.
    Data::PlayerList.GetMainTeamAt(2)->condition = Data::PlayerCondition::Fatigue;
    person.Tap("bottomButtonShop");
    person.Tap("bottomButtonTeam");
    // He opens another page at once. She must not speak over it, and her words about the tired man
    // have to wait until he returns.
    Hub().Get<TeamPage>().OnTacticsLab();
    person.Wait(1);
    EXPECT_FALSE(Tour::IsOn()) << "he has gone on already";
    person.Tap("bottomButtonShop");
    visit("");
    FollowToItsEnd(person);
    EXPECT_EQ(Data::PlayerList.GetMainTeamAt(2)->condition, Data::PlayerCondition::Normal);
    // Loads the account from the server, so the sum compared is the server's own and not what the
    // client has added up.
    Person::Ask(VX::Http::Account::GetInfo);
    EXPECT_EQ(Data::Account.cash, gems) << "the server has paid each once";
}

}  // namespace
