/*
 * Plays the arena from end to end with a simulated person who taps, waits and reads the screen
 * while a server answers. A test first founds a club in its folder, often with duels already
 * played there, then starts a Person on it and calls Enter to reach the list of rivals. Client and
 * server each keep tickets, refills, tier and results, and ExpectAgreement compares the two after
 * steps that change them. Other tests let time pass or disturb single requests, to see that
 * neither side loses count and that the player can always go on.
 */
#include "game/api/Account.h"
#include "game/api/Dual.h"
#include "game/api/League.h"
#include "game/competitions/ArenaPopups.h"
#include "game/competitions/PageArena.h"
#include "game/core/GameProperty.h"
#include "game/core/kuJsonTable.h"
#include "game/match/IngameInfo.h"
#include "game/match_screens/PlayPage.h"
#include "game/records/Account.h"
#include "tests/play/PlayTest.h"

namespace {

namespace Data = VX::Data;

class ArenaTest : public PlayTest {
protected:
    // The game's properties outlive a test, so a match that was cut short in one must not shape
    // the next.
    ~ArenaTest() override { GameInfo::Property()->useTestForceTotalPosetion = false; }

    /// From the lobby's home. The event menu asks for the arena before it leads there.
    static void Enter(Person& person) {
        person.GoOnUntil([&] { return person.Sees("btnRegularGame"); }, "home");
        person.Wait(0.6f);
        // At most 20 rounds, so that a popup which keeps coming back can't hold the test for ever.
        // Each gets a second to close before the next look.
        for (int popups = 0; PopUpController::IsAnyOpen() && popups < 20; popups++) {
            PopUpController::CloseAllPopup();
            person.Wait(1);
        }
        Person::Ask(VX::Http::Dual::GetInfo);
        Tab().MovePage(PlayPageFlow::ArenaPage);
        person.Find("arenaPanelList");
        person.Wait(1);
    }
    // Settles a duel by requests alone, without a match on the screen: it is begun, which costs a
    // ticket, and ended at 80 to 70. The callers ask for the arena's state first.
    static void Win(int rival) {
        Person::Ask(VX::Http::Dual::BeginGame, rival, VX::Http::Possessions{28, 28, 28, 28});
        Person::Ask(VX::Http::Dual::EndGame, 1, 80, 70, std::string());
    }
    static void PlayMatch(Person& person, bool won) {
        // A match can be ended only once it is running, so this waits for it first.
        person.WaitFor([] { return GameInfo::IsPlaying(); }, "match");
        EndMatch(person, won);
    }
    // Puts all that both sides must agree on into one text, so that a failed comparison shows at
    // once which value differs.
    static std::string Told() {
        const auto& arena = Data::Dual;
        std::ostringstream all;
        all << "tier " << arena.tier << ", flags " << arena.flag << ", tickets " << arena.ticket.Get() << ", refills "
            << arena.ticket.regenRemainCount << ", lists " << arena.refresh << ", gems " << Data::Account.cash;
        for (const auto& rival : arena.opponentList) all << ", " << rival->nick << " " << rival->result;
        return all.str();
    }
    static void ExpectAgreement() {
        // Written down before the requests, because their answers overwrite the very data it is
        // read from.
        const std::string here = Told();
        Person::Ask(VX::Http::Account::Login);
        Person::Ask(VX::Http::Account::GetInfo);
        Person::Ask(VX::Http::Dual::GetInfo);
        EXPECT_EQ(Told(), here);
    }
};

/// With the last ticket, and into the next tier. Every button is tapped twice.
TEST_F(ArenaTest, ADuelLeadsBackToTheRivalsAndOn) {
    Person::FoundClub(folder, [] {
        Person::Ask(VX::Http::Dual::GetInfo);
        // Four of five tickets go here, which leaves the 1/5 read below. With a ticket left the
        // refill button stays closed.
        for (const int rival : {1, 2, 3, 4}) Win(rival);
    });
    Person person({folder});
    Enter(person);
    person.impatient = true;
    person.Look("10-rivals");
    EXPECT_EQ(person.Read("ticketCountText"), "1/5");
    EXPECT_FALSE(person.Find("ticketRefillButton").Get<Button>()->Interactable());
    // A copy, to be compared later with the page and with the match, whatever becomes of the list.
    const std::string rival = Data::Dual.opponentList[5]->nick;

    // The second card is the sixth of the list: those that were played against have gone to the end.
    person.Tap("selectButton", 1);
    person.Find("pageArenaGameStart");
    person.Wait(1);
    person.Look("11-before");
    EXPECT_EQ(person.Read("otherNickText"), rival);
    EXPECT_EQ(Match().other.nick, rival);
    EXPECT_EQ(person.Read("otherOverallValueText"), std::to_string(Match().other.Overall))
        << "which the server has reckoned";
    // Going back and choosing the same card again must lead to the same page, with nothing spent
    // on the way.
    person.PressBack();
    EXPECT_TRUE(person.Sees("arenaPanelList"));
    person.Tap("selectButton", 1);
    person.Find("pageArenaGameStart");
    person.impatient = false;
    // The name of the old tactic is kept, since the new one must differ from it and not just agree
    // with what is selected.
    const std::string plan = person.Read("myTacticOffName");
    person.Tap("myTacticOffName");
    person.Tap("list", 2);
    person.Tap("btnUse");
    person.WaitFor([&] { return !person.Sees("popupTacticsDetailOff"); }, "end of the popup");
    person.Wait(0.5f);
    person.PressBack();
    EXPECT_EQ(person.Read("myTacticOffName"), TacticsOffense::GetSelected()->NAME());
    EXPECT_NE(person.Read("myTacticOffName"), plan) << "and he still stands before the duel";
    person.impatient = true;
    person.Tap("gameStartButton");
    PlayMatch(person, true);
    person.Wait(2);
    person.Look("12-result");
    // The double tap on start has taken one ticket, not two; there was just one to take.
    EXPECT_EQ(person.Read("txtTicket"), "0/5");
    person.GoOnUntil([&] { return person.Sees("pageArenaTier"); }, "new tier");
    for (const char* moment : {"13-tier-0", "13-tier-1", "13-tier-2"}) {
        person.Wait(0.5f);
        person.Look(moment);
    }
    EXPECT_EQ(person.Read("tierChangeText"), kuJsonTable::getLocalData("Main_Lang", "DUEL_TIER_UP"));
    EXPECT_EQ(Data::Dual.tier, 2);
    person.PressBack();
    person.Find("arenaPanelList");
    person.Wait(1);
    person.Look("14-without-tickets");
    // Counting starts at 0, so this asks for a sixth rival who could still be chosen.
    EXPECT_FALSE(person.Sees("selectButton", 5));
    ExpectAgreement();

    // Who has no ticket can look at his rival, but not begin. Without refills he has to wait.
    person.Tap("selectButton", 0);
    // Plays the case without refills by changing the client's data alone. The true number has to
    // be put back before the next ExpectAgreement, which would otherwise find a difference.
    const int refills = std::exchange(Data::Dual.ticket.regenRemainCount, 0);
    person.Tap("notEnoughTicketButton");
    person.Find("regenTimer");
    person.Wait(1);
    person.Look("15-tickets-come");
    person.PressBack();
    EXPECT_FALSE(PopUpController::IsAnyOpen());
    Data::Dual.ticket.regenRemainCount = refills;
    // The same button that showed a timer without refills now offers one, which is paid with an ad
    // ticket and fills all five.
    person.Tap("notEnoughTicketButton");
    person.Find("Main_Lang.DUEL_AD_OK");
    person.Wait(0.5f);
    person.Look("16-refill");
    person.Tap("Main_Lang.DUEL_AD_OK");
    person.Tap("Shop_Lang.AD_USE_TICKET");
    person.WaitFor([&] { return person.Read("ticketCountText") == "5/5"; }, "tickets");
    person.Wait(1);
    EXPECT_FALSE(PopUpController::IsAnyOpen());
    ExpectAgreement();
    person.Tap("gameStartButton");
    // This duel is lost, so the way back leads straight to the rivals without the page of a new
    // tier.
    PlayMatch(person, false);
    person.GoOnUntil([&] { return person.Sees("arenaPanelList"); }, "rivals");
    person.Wait(1);
    person.Look("17-all-played");
    EXPECT_EQ(person.Read("lockText"), kuJsonTable::getLocalData("Main_Lang", "SUBTEXT_WIN"));

    person.Tap("refreshButton");
    person.Tap("Shop_Lang.AD_USE_TICKET");
    // The old list stays until the answer has come, so the wait is for a first rival who hasn't
    // been played against.
    person.WaitFor([] { return Data::Dual.opponentList[0]->result == Data::DualResultType::NotPlayed; }, "new rivals");
    person.Wait(1);
    EXPECT_FALSE(person.Sees("lockText"));
    ExpectAgreement();
}

/// A week has passed since its duels.
TEST_F(ArenaTest, LastWeeksRewardIsClaimedOnce) {
    Person::FoundClub(folder, [] {
        Person::Ask(VX::Http::Dual::GetInfo);
        Win(1);
    });
    // The week passes before the person starts, so that the client finds the ended season when it
    // first asks.
    Pass(7 * aDay);
    Person person({folder});
    Enter(person);
    // Enter has closed the lobby's popups before it moved on, so this one belongs to the arena.
    person.Find("popupUserRankReward");
    person.Look("20-week");
    const auto& reward = Data::Dual.seasonRewardInfo;
    EXPECT_EQ(person.Read("rankingText"), kuJsonTable::getLocalRankFormat(reward.rank));
    EXPECT_EQ(reward.rewardInfo.type, Data::RewardType::Gold);
    const uint64_t gems = Data::Account.cash;
    // The account already holds the reward while the top bar still shows the old sum. With 160
    // gems in the account and a reward of 60 the bar would read 100.
    EXPECT_EQ(Hub().gem.shown + uint64_t(reward.rewardInfo.num), gems) << "they come with the claim";
    person.impatient = true;
    // Tapped twice, yet the reward must be counted once: the bar ends at the account's sum and the
    // server agrees.
    person.Tap("Main_Lang.DUEL_WEEKLY_CLAIM");
    person.impatient = false;
    person.Wait(0.5f);
    EXPECT_TRUE(person.Sees("popupUserRankReward")) << "until the first gem has arrived";
    person.Wait(2);
    EXPECT_FALSE(PopUpController::IsAnyOpen());
    EXPECT_EQ(Hub().gem.shown, gems);
    ExpectAgreement();
    // Leaving the tab and coming back must not offer the claimed reward again.
    person.Tap("bottomButtonTeam");
    person.Wait(0.5f);
    person.Tap("bottomButtonPlay");
    person.Find("arenaPanelList");
    person.Wait(1);
    EXPECT_FALSE(PopUpController::IsAnyOpen());
}

/// 120 clubs of the server and this one.
TEST_F(ArenaTest, TheRankingsGrowAsThePlayerScrolls) {
    Person::FoundClub(folder, [] {
        Person::Ask(VX::Http::Dual::GetInfo);
        Win(1);
    });
    Person person({folder});
    Enter(person);
    person.Tap("Main_Lang.DUEL_RANKING");
    // Counting starts at 0, so this waits for the fiftieth row, the end of the first page.
    person.Find("row", 49);
    EXPECT_FALSE(person.Sees("bottomButtonPlay")) << "over the own row";
    person.Wait(0.5f);
    person.Look("30-ranking");
    const auto rows = [&] {
        int count = 0;
        while (person.Sees("row", count)) count++;
        return count;
    };
    const auto scrollToEnd = [&] {
        // Position 0 is the lower end and 1 the upper. Reaching the lower end is what asks for the
        // next page.
        person.Find("scrollRect").Get<Scroll>()->SetPosition(0);
        person.Wait(2.5f);
    };
    // Pages hold 50 rows: 50, 100, then the 21 that are left of 121. The fourth round shows that a
    // scroll at the very end adds nothing.
    for (const int expected : {50, 100, 121, 121}) {
        EXPECT_EQ(rows(), expected);
        scrollToEnd();
    }
    // Looks at places 1, 41, 81 and 121, which lie on all three pages. A page that was added twice
    // or left out would shift the ranks.
    for (int place = 0; place < 121; place += 40)
        EXPECT_EQ(Data::DualRanking.ranking.list[size_t(place)]->rank, place + 1);

    // The second page of this week's list comes when last week's is already shown.
    person.Tap("lastSeasonButton");
    person.Wait(1);
    person.Tap("rankingButton");
    person.Find("row", 49);
    person.Wait(1.5f);
    // Holds back the answer for the second page, so that it arrives when the other list is already
    // on the screen. It must be dropped: still 50 rows, and the list stays at its top.
    Disturb("/getDualRanking", Late);
    person.Find("scrollRect").Get<Scroll>()->SetPosition(0);
    person.Wait(0.2f);
    person.Find("lastSeasonButton").Get<Toggle>()->Set(true);
    person.Wait(5);
    EXPECT_EQ(rows(), 50);
    EXPECT_EQ(person.Find("scrollRect").Get<Scroll>()->Position(), 1);
    person.Look("31-last-week");
    // The dropped answer must not block the list either; last week's second page can still be
    // fetched.
    scrollToEnd();
    EXPECT_EQ(rows(), 100);

    person.PressBack();
    person.Find("arenaPanelList");
    EXPECT_TRUE(person.Sees("bottomButtonPlay"));
    person.Tap("Main_Lang.DUEL_RANKING");
    person.Find("row", 49);
    person.Wait(0.5f);
    // The ranking hides the bottom bar. The shop is opened over it from the top bar here, and the
    // bottom bar has to come back although the ranking wasn't closed with the back key.
    Hub().OnReleasePlus(0);  // in the top bar
    EXPECT_TRUE(person.Sees("shopNew"));
    EXPECT_TRUE(person.Sees("bottomButtonPlay"));
    person.Tap("bottomButtonPlay");
    person.Find("arenaPanelList");
    EXPECT_TRUE(person.Sees("bottomButtonPlay"));
}

/// Tickets, refills and hours until they come; the list also tells when a new day brings them.
TEST_F(ArenaTest, TheTimeUntilTheNextTicketsIsTold) {
    Person::FoundClub(folder);
    Person person({folder});
    Enter(person);
    // An hour of -1 means that the time has passed: the count reads 5/5 whatever was stored, with
    // neither timer nor refill. With 2 tickets the list shows the timer only when no refills are
    // left, and the ranking doesn't show it at all.
    const struct {
        int count, refills, hours;
        bool told, refill, toldByRanking, refillByRanking;
    } cases[] = {{2, 3, 1, false, false, false, false},
                 {0, 3, 1, true, true, true, true},
                 {0, 3, -1, false, false, false, false},
                 {2, 0, 1, true, false, false, false},
                 {0, 0, 1, true, false, true, true}};
    for (const bool ranking : {false, true}) {
        if (ranking) person.Tap("Main_Lang.DUEL_RANKING");
        for (const auto& row : cases) {
            SCOPED_TRACE(
                Format("{0}: {1} tickets, {2} refills, {3} hours", ranking, row.count, row.refills, row.hours));
            auto& ticket = Data::Dual.ticket;
            ticket.count = row.count;
            ticket.regenRemainCount = row.refills;
            ticket.time = LocalTime::Now(row.hours * 3600);
            // Gives the page time to notice the new values, which are set behind its back.
            person.Wait(0.7f);
            EXPECT_EQ(person.Sees("ticketTimerGroupObj"), ranking ? row.toldByRanking : row.told);
            EXPECT_EQ(person.Find("ticketRefillButton").Get<Button>()->Interactable(),
                      ranking ? row.refillByRanking : row.refill);
            EXPECT_EQ(person.Read("ticketCountText"), row.hours < 0 ? "5/5" : Format("{0}/5", row.count));
        }
    }
}

TEST_F(ArenaTest, TicketsComeBackWhileThePlayerWaits) {
    Person::FoundClub(folder, [] {
        Person::Ask(VX::Http::Account::Login);
        Person::Ask(VX::Http::Dual::GetInfo);
        // Five duels use up all five tickets, so the person arrives with 0/5 and can't begin.
        for (const int rival : {1, 2, 3, 4, 5}) Win(rival);
    });
    Person person({folder});
    Enter(person);
    person.Tap("selectButton", 0);
    const auto canStart = [&] { return person.Find("gameStartButton").Get<Button>()->Interactable(); };
    person.Wait(0.5f);
    EXPECT_FALSE(canStart());
    EXPECT_EQ(person.Read("ticketCountText"), "0/5");
    // A minute more than three hours, so that the time of the new tickets has surely passed and
    // doesn't just fall on the limit.
    Pass(3 * anHour + 60);  // the server's clock has run on while his stood still
    person.Wait(1);
    EXPECT_EQ(person.Read("ticketCountText"), "5/5");
    EXPECT_FALSE(person.Sees("ticketTimerGroupObj"));
    ASSERT_TRUE(canStart());
    person.Tap("gameStartButton");
    person.WaitFor([] { return GameInfo::IsPlaying(); }, "match");
    // The start takes one of the five new tickets, so the client must have counted them as real
    // and not just shown them.
    EXPECT_EQ(Data::Dual.ticket.Get(), 4);
}

/// Whatever becomes of a request, the way on stays open, and client and server agree.
TEST_F(ArenaTest, TroubleWithTheServerLeavesAWayOn) {
    for (const Trouble trouble : {Refused, Lost, Late}) {
        SCOPED_TRACE(trouble);
        // Each kind of trouble gets a club of its own, for the duels and refreshes of one round
        // would spoil the counts of the next.
        const auto club = folder / std::to_string(trouble);
        Person::FoundClub(club);
        Person person({club});
        Enter(person);
        const auto press = [&](const char* button, const char* request) {
            // The trouble is set before the tap, since the request leaves with it. Confirm then
            // deals with what the player is told, and after it the next request goes through as
            // usual.
            Disturb(request, trouble);
            person.impatient = trouble != Refused;  // else his second tap would be the next try
            person.Tap(button);
            person.impatient = false;
            Confirm(person, trouble);
        };
        press("selectButton", "/getOpponentInfo");
        // A refusal leaves him with the rivals and he has to choose again. After a lost or late
        // answer the same request still leads on to the page.
        if (trouble == Refused) {
            EXPECT_TRUE(person.Sees("arenaPanelList"));
            person.Tap("selectButton", 0);
        }
        person.Find("pageArenaGameStart");
        if (trouble == Refused) {
            press("gameStartButton", "/beginGame");
            EXPECT_TRUE(person.Sees("arenaPanelList"));
            ExpectAgreement();
            person.Tap("selectButton", 0);
            person.Find("pageArenaGameStart");
        }
        person.Tap("bottomButtonTeam");  // whoever comes back begins with the rivals
        person.Wait(0.5f);
        person.Tap("bottomButtonPlay");
        // He leaves while the answer is on its way. When it comes it must not open the page of the
        // duel behind his back.
        Disturb("/getOpponentInfo", Late);
        person.Tap("selectButton", 0);
        Hub().bottomButtonTeam->Set(true);  // as the back key does
        person.Wait(3);
        Hub().bottomButtonPlay->Set(true);
        EXPECT_FALSE(person.Sees("pageArenaGameStart"));
        press("Main_Lang.DUEL_WEEKLY_REWARDS", "/getRankingRewardInfo");
        EXPECT_EQ(person.Sees("infoPanelList"), trouble != Refused);
        if (trouble != Refused) person.PressBack();
        person.Wait(0.5f);

        person.impatient = true;
        person.Tap("refreshButton");
        press("Shop_Lang.AD_USE_TICKET", "/refreshList");
        // A refused refresh costs nothing and leaves 3. Otherwise exactly one is taken, even after
        // a second tap or a lost answer.
        EXPECT_EQ(Data::Dual.refresh, trouble == Refused ? 3 : 2);
        ExpectAgreement();
        EXPECT_TRUE(person.Find("selectButton", 0).Get<Button>()->Interactable());
        PopUpController::CloseAllPopup();
        person.Wait(1);
        EXPECT_TRUE(person.Sees("bottomButtonPlay"));
    }
}

/// What covers the arrow until the answer is there also holds up the back key, which else would leave the arena.
TEST_F(ArenaTest, TheBackKeyWaitsForTheRanking) {
    Person::FoundClub(folder);
    Person person({folder});
    Enter(person);
    Disturb("/getDualRanking", Late);
    // Called directly and not tapped, so that the three back keys follow at once, while the answer
    // is still out. None of them may bring up the question whether to leave; once the answer is
    // there, a single one closes the ranking.
    Tab().Get<PageArena>().OnClickRankingButton();
    for (int presses = 0; presses < 3; presses++) person.PressBack();
    EXPECT_FALSE(person.Sees("panelTextExit"));
    Confirm(person, Late);
    person.PressBack();
    EXPECT_TRUE(person.Sees("arenaPanelList"));
}

TEST_F(ArenaTest, TheArenaCanBeLookedAt) {
    // Takes pictures for the eye and checks little itself, so it runs only when the variable is
    // set.
    if (!std::getenv("PLAY_PICTURES")) GTEST_SKIP();
    Person::FoundClub(folder, [] {
        Person::Ask(VX::Http::Dual::GetInfo);
        for (const int rival : {2, 3, 5}) Win(rival);
    });
    // Goes through three languages on one screen and then two other shapes, a longer and a broader
    // one. The first entry names the tuple type that the others take on.
    for (const auto& [language, width, height] :
         {std::tuple("EN", 540, 960), {"DE", 540, 960}, {"AR", 540, 960}, {"EN", 540, 1200}, {"EN", 768, 1024}}) {
        Person person({folder, language, width, height});
        Enter(person);
        person.Look("40-rivals");
        person.Tap("Main_Lang.DUEL_WEEKLY_REWARDS");
        person.Wait(1);
        person.Look("41-rewards");
        person.PressBack();
        person.Tap("Main_Lang.DUEL_RANKING");
        person.Find("row", 49);
        person.Wait(1);
        person.Look("42-ranking");
        person.PressBack();
        Hub().Open<PopupArenaInfo>();
        person.Wait(1);
        person.Look("43-rules");
        person.PressBack();
        Hub().Get<PopupUserArenaTier>().Init();
        person.Wait(1);
        person.Look("44-own-tier");
        person.PressBack();
        // No week has passed here, so rank and reward are set by hand before the popup reads them.
        Data::Dual.seasonRewardInfo = {12, {Data::RewardType::Gold, 60}};
        Hub().Get<PopupUserRankReward>().Init();
        person.Wait(1);
        person.Look("45-last-week");
        person.PressBack();
        person.Wait(1);  // its reward flies first
        person.Tap("selectButton", 0);
        person.Find("pageArenaGameStart");
        person.Wait(1);
        person.Look("46-before");
        Data::Dual.ticket.count = 0;
        // 5000 seconds are 1 hour, 23 minutes and 20 seconds, so the tickets stay away while the
        // pictures are taken.
        Data::Dual.ticket.time = LocalTime::Now(5000);
        // The number of refills decides which popup the same button opens: with 0 the one that
        // shows the time, with 3 the one that offers a refill.
        for (const auto& [refills, name] : {std::pair(0, "47-tickets-come"), {3, "48-refill"}}) {
            Data::Dual.ticket.regenRemainCount = refills;
            person.Tap("notEnoughTicketButton");
            person.Wait(1);
            person.Look(name);
            person.PressBack();
        }
        // The page compares the tier before with the new one, which is 5 both times: coming from 4
        // he goes up, coming from 6 he goes down.
        for (const auto& [before, name] : {std::pair(4, "49-up"), {6, "50-down"}}) {
            Tab().prevAreanTier = before;
            Data::DualResult.tier = 5;
            Tab().MovePage(PlayPageFlow::ArenaTierPage);
            person.Wait(0.9f);
            person.Look(std::string(name) + "-begins");
            person.Wait(1.5f);
            person.Look(name);
        }
    }
}

}  // namespace
