/*
 * Plays through whole days and seasons on the device and checks that screens, records and server
 * agree. FoundClub and Play build the past at the server, GoTo moves the clock, and a Person on
 * the shared folder plays from there with GoHome, PlayMatch and ReadBoxScore. Ending one Person
 * and starting another stands for closing the game, which shows what is told or paid once. So the
 * past must be made before the first Person starts, and trouble must be set before the request
 * that it is meant for. TournamentTest adds the way into the daily tournament.
 */
#include "tests/play/SeasonTest.h"

#include "engine/core/Loop.h"
#include "engine/core/Scenes.h"
#include "game/api/AdReward.h"
#include "game/competitions/PageLeagueInfo.h"
#include "game/competitions/PanelFrontPage.h"
#include "game/competitions/PopupOffLineMatch.h"
#include "game/competitions/PopupSeasonReward.h"
#include "game/competitions/Rank.h"
#include "game/match_screens/AutoGameManager.h"
#include "game/records/Badge.h"
#include "game/records/Built.h"
#include "game/records/Competitions.h"
#include "game/records/Games.h"
#include "game/shop/DaliyMission.h"

namespace {

namespace Data = VX::Data;

// Five games are played beforehand, so the match here is the sixth and fills the day.
TEST_F(SeasonTest, AFullDayPaysItsBonusOnce) {
    FoundClub(2, games - 1, [] { Person::Ask(VX::Http::Attendance::GetInfo); });
    {
        Person person({folder});
        PlayMatch(person, true);
        person.GoOnUntil([&] { return person.Sees("gameResultStat"); }, "box score");
        person.Wait(1);
        // The account has the bonus already, but the counter on the screen still lacks it: it is
        // added later, before his eyes.
        EXPECT_EQ(Hub().gem.shown + uint64_t(Data::League.fullGameRewardValue), Data::Account.cash);
        ReadBoxScore(person);
        person.Find("panelRegularComplete");
        EXPECT_EQ(person.Read("txtTodaysGame"), Words("GAME_TYPE_0001") + "(6/6)");
        EXPECT_TRUE(person.Sees("ProgressBar", games - 1));
        EXPECT_EQ(person.Find("txtScore", 0).Get<Text>()->Get(), "<color=gain>80:70</color>");
        EXPECT_EQ(person.Read("txtGoldCount"), std::to_string(Data::League.fullGameRewardValue));
        // The picture and what follows wait until the bonus has been counted up.
        person.WaitFor(IsCounted, "bonus");
        person.Look("90-full-day");
        EXPECT_TRUE(person.Sees("goal"));
        // Pretends for a moment that it is another day and keeps the real one, which is put back
        // below. Without that the later pages and the agreement with the server would be wrong.
        const int today = std::exchange(Data::League.days, 6);
        Tab().MovePage(PlayPageFlow::RegularComplete);
        EXPECT_FALSE(person.Sees("goal")) << "after the season's last game nobody can be caught";
        Data::League.days = today;

        // Leaves for another tab and returns: the page of the full day is still there, and goes
        // when he taps it.
        person.Tap("bottomButtonTeam");
        person.Tap("bottomButtonPlay");
        person.Tap("panelRegularComplete");
        person.Find("btnRegularGame");
        EXPECT_FALSE(person.Find("btnRegularGame").Get<Button>()->Interactable());
        EXPECT_TRUE(person.Sees("tomorrow") && person.Sees("txtNext")) << "the next day's gift and rival";
        ExpectAgreement(person);
    }
    // The game is started anew on the same day, and the full day isn't told again.
    Person person({folder});
    GoHome(person);
    EXPECT_FALSE(person.Sees("panelRegularComplete"));
}

/// The table and the day's missions, while the match goes on without being watched.
TEST_F(SeasonTest, WhatIsOpenWhileAMatchEndsTellsOfItAtOnce) {
    // Both screens are open before the match ends and stay open. They have to change by
    // themselves, without being opened again.
    FoundClub(0);
    Person person({folder});
    person.GoOnUntil([] { return GameInfo::IsPlaying(); }, "match");
    person.Wait(6);  // both clubs are shown first, and cover everything
    person.Tap("bottomButtonRank");
    person.Wait(1);
    Tab().OnDailyMission();
    Hub().Get<AutoGameManager>().bAutoChekcing = true;  // else the match would wait behind it
    person.Wait(2);
    // Joins the texts of all parts whose names begin alike, so a change in any row changes the
    // whole.
    const auto told = [](const Ref<Object>& screen, const char* part) {
        std::string all;
        for (const Text* text : screen->AllBelow<Text>(false))
            if (text->object().name.starts_with(part)) all += text->Get() + ", ";
        return all;
    };
    const auto games = [&] { return told(Hub().Place<Rank>(), "txtWinLose"); };
    const auto missions = [&] { return told(Hub().Place<DaliyMission>(), "gaugeTxt"); };
    // Neither may be empty; a screen that is merely filled late would otherwise look like news of
    // the match.
    const std::string gamesBefore = games(), missionsBefore = missions();
    EXPECT_NE(gamesBefore, "");
    EXPECT_NE(missionsBefore, "");
    // Shortened only now, when the old texts have been noted. Done earlier, the match could be
    // over before them.
    GameInfo::Property()->useTestForceTotalPosetion = true;
    GameInfo::Property()->testTotalPosetion = 2;
    person.WaitFor([&] { return games() != gamesBefore && missions() != missionsBefore; }, "news of the match", 300);
}

// Follows one club through two rounds: two wins on the device, then one defeat at the server and
// one on the device. Each page must name the round and the result so far.
TEST_F(SeasonTest, ThePlayoffsTellHowTheyGoOn) {
    FoundClub(sunday);
    Person person({folder});
    // Waits for the page and its call to tap before it compares, then takes a picture. The tap is
    // left to the caller.
    const auto reads = [&](const std::string& title, const std::string& result) {
        person.Find("panelPlayoffAdvance");
        person.Find("panelTapToContinue");
        EXPECT_EQ(person.Read("txtTitle"), title);
        EXPECT_EQ(person.Read("txtResult"), result);
        person.Look("91-" + title);
    };
    person.GoOnUntil([&] { return person.Sees("panelPlayoffAdvance") && !PopUpController::IsAnyOpen(); }, "playoffs");
    reads(Words("PLAYOFF_ADVANCE"), "#1");
    person.Tap("panelTapToContinue");
    person.Find("startMenu");

    // Two wins decide the first round, and the box score must be read after each before the next
    // match can begin.
    PlayMatch(person, true);
    ReadBoxScore(person);
    person.Find("startMenu");
    PlayMatch(person, true);
    ReadBoxScore(person);
    reads(Words("PLAYOFF_ADVANCE_SEMI"), "2W 0L");
    person.Tap("panelTapToContinue");
    person.Find("btnRegularGame");
    const auto goal = [&](const char* part) { return person.Find(part, 0).GetBelow<Text>()->Get(); };
    EXPECT_EQ(goal("prizes"), std::to_string(Data::LeagueSeasonReward.poReward[1]));
    EXPECT_EQ(goal("nicks"), Words("INFOTEXT_FINAL")) << "what he can reach next";
    const auto until = [&] { return person.Find("untilNext").GetBelow<Text>()->Get(); };
    EXPECT_TRUE(until().starts_with(Words("PLAYOFF_WITHOUT_YOU"))) << until();
    person.Look("91-home");

    // The first defeat is entered at the server, so the match that follows is the second and ends
    // the series at 0:2.
    Play(GameType::Playoff, 0);
    PlayMatch(person, false);
    ReadBoxScore(person);
    reads(Words("INFOTEXT_SEMI_LOSE"), "0W 2L");
    person.Tap("panelTapToContinue");
    person.Find("btnRegularGame");
    EXPECT_FALSE(person.Find("btnRegularGame").Get<Button>()->Interactable());
    EXPECT_EQ(person.Read("txtProcessingPlayoff"), Words("INFOTEXT_SEMI_LOSE"));
    EXPECT_FALSE(person.Sees("nicks", 1)) << "nothing more can be reached";
    EXPECT_TRUE(until().starts_with(Words("INFOTEXT_TIMERS_007"))) << until();
    person.Look("91-home-out");
}

TEST_F(SeasonTest, HomeShowsASeriesInItsOrder) {
    // The lost game comes first and the won one after it. Home must show them in that order, with
    // the third still open.
    FoundClub(sunday, 0, [] {
        Person::Ask(VX::Http::Account::Login);
        for (const int won : {0, 1}) Play(GameType::Playoff, won);
    });
    Person person({folder});
    GoHome(person);
    for (const auto& [game, mark] : {std::pair(0, "game-lost-dark"), {1, "game-won-dark"}, {2, "game-open-dark"}})
        EXPECT_EQ(person.Find("games", game).Get<Image>()->PictureName(), mark) << game;
}

/// It could be sent back to the start menu of a series that is lost.
TEST_F(SeasonTest, WhoIsOutInTheFirstRoundIsOut) {
    // One defeat is on the books already, so the stake must say that this is the last chance, and
    // the next defeat ends the playoffs in round 1.
    FoundClub(sunday, 0, [] { Person::Ask(VX::Http::Account::Login), Play(GameType::Playoff, 0); });
    Person person({folder});
    person.GoOnUntil([&] { return person.Sees("startMenu") && !PopUpController::IsAnyOpen(); }, "page before a match");
    while (!person.Sees("txtStake")) person.Tap("Common_Lang.NO");  // advice comes first
    EXPECT_TRUE(person.Read("txtStake").starts_with(Words("PLAYOFF_LAST_CHANCE"))) << person.Read("txtStake");
    PlayMatch(person, false);
    ReadBoxScore(person);
    EXPECT_EQ(person.Read("txtTitle"), Words("INFOTEXT_ROUND_LOSE", 1));
    person.Tap("panelTapToContinue");
    person.Find("btnRegularGame");
    EXPECT_FALSE(person.Find("btnRegularGame").Get<Button>()->Interactable());
}

/// On the way to the season's result.
bool SeesTheCeremony(Person& person) {
    // Goes on to the season's result and tells whether the ceremony came on the way. The sight is
    // kept with |=, since the scene is over by the time the result is seen.
    bool lifts = false;
    person.GoOnUntil(
        [&] {
            lifts |= person.Sees("VictoryScene");
            return person.Sees("popupSeasonReward");
        },
        "last season");
    return lifts;
}

/// Nothing behind it hears the back key, which skips it as soon as that is possible.
TEST_F(SeasonTest, ChampionsLiftTheirCup) {
    // Two rounds of two wins and three wins in the final are seven games, so the match on the
    // device brings the fourth and the cup.
    FoundClub(sunday, 0, [] {
        Person::Ask(VX::Http::Account::Login);
        for (int game = 0; game < 2 + 2 + 3; game++) Play(GameType::Playoff, 1);
    });
    Person person({folder});
    PlayMatch(person, true);
    person.Tap("btnConfirm");
    person.Find("VictoryScene");
    // Comes before the scene can be skipped: it must neither end it nor reach a screen behind it.
    // Once panelSkip is there, the same key closes it.
    Touches::PressBack();
    person.Wait(0.2f);
    EXPECT_TRUE(person.Sees("VictoryScene"));
    person.Find("panelSkip");
    person.Wait(4);
    person.Look("92-cup");
    person.PressBack();
    EXPECT_FALSE(person.Sees("VictoryScene"));
    ReadBoxScore(person);
    person.Find("btnRegularGame");
    EXPECT_EQ(person.Read("txtProcessingPlayoff"), Words("INFOTEXT_FINALWIN"));
    ExpectAgreement(person);
    // He has seen the cup lifted already, so the new season goes straight to the result.
    GoTo(sunday + 1);
    EXPECT_FALSE(SeesTheCeremony(person));
}

TEST_F(SeasonTest, ATitleWonWithoutHimHasItsCeremony) {
    // All 2 + 2 + 4 = 8 wins are entered at the server, so he hears of the title when he starts
    // the game on the next day.
    FoundClub(sunday, 0, [] {
        Person::Ask(VX::Http::Account::Login);
        for (int game = 0; game < 2 + 2 + 4; game++) Play(GameType::Playoff, 1);
    });
    GoTo(sunday + 1);
    {
        // Ends as soon as the ceremony is seen. That counts as shown, and the start after it must
        // not repeat it.
        Person person({folder});
        person.GoOnUntil([&] { return person.Sees("VictoryScene"); }, "ceremony");
    }
    Person person({folder});  // he has closed the game in the middle of it
    EXPECT_FALSE(SeesTheCeremony(person));
}

/// From Sunday evening into the next season: up after a good one, down after a bad one.
TEST_F(SeasonTest, ANewSeasonTellsHowTheLastOneEnded) {
    FoundClub(sunday);
    const int first = Data::League.league;
    // Week, won or lost, and the league expected afterwards. Lower numbers are higher leagues: the
    // good season leads from first to first - 1, the bad one back to first.
    for (const auto& [week, won, league] : {std::tuple(0, 1, first - 1), {1, 0, first}}) {
        SCOPED_TRACE(week);
        Person person({folder});
        GoHome(person);
        EXPECT_EQ(Data::League.days, 7);
        // Day 7 and day 14 begin a new season while the game is still open, so it has to tell him
        // and go back to the title.
        GoTo(7 * (week + 1));
        person.Find("messagePopup");
        EXPECT_EQ(person.Read("messageTxt"), Words("SEASON_END_DESC"));
        person.Tap("btnOk");
        person.WaitFor([] { return Scenes::Active() == "Title"; }, "title");

        // In the second week the list of the night's games gets lost. That is why playedAlone is
        // expected with the won season alone, while the result must come both times.
        if (week == 1) Disturb("/getOfflineMatch", Lost);  // the season's result comes nevertheless
        bool playedAlone = false;
        person.GoOnUntil(
            [&] {
                playedAlone |= person.Sees("popupOffLineMatch");
                return person.Sees("popupSeasonReward");
            },
            "last season");
        EXPECT_EQ(playedAlone, bool(won)) << "the games come before what they have led to";
        person.Wait(1);
        EXPECT_EQ(person.Read("txtPromotionDesc"), Words("DES_LEAGUECHANGE", league));
        EXPECT_EQ(person.Read("txtRegularRank"), won ? "#1" : "#16");
        person.Look(std::string("93-season-") + (won ? "won" : "lost"));
        person.Tap("Common_Lang.CONFIRM");
        person.Wait(1);
        GoHome(person);
        EXPECT_EQ(Data::League.league, league);
        ExpectAgreement(person);
        // Fills the second season with defeats up to its Sunday, which is where the next pass
        // begins.
        if (week == 0) PlayDays(7, 7 + sunday, 0);
    }
    Person person({folder});
    GoHome(person);
    EXPECT_FALSE(Data::LeagueSeasonReward.isAvailable) << "it is told once";
}

/// The badges go on show one after the other, a second each.
TEST_F(SeasonTest, TheSeasonsBadgesGoOnShowOnce) {
    FoundClub(0);
    Person person({folder});
    GoHome(person);
    // Unlocks the badges of two types on the device and locks all others, so exactly two are left
    // to be shown.
    for (const auto& badge : Data::Badge.list)
        badge->unlocked = badge->mission_type == Data::BadgeMissionType::Best3Point ||
                          badge->mission_type == Data::BadgeMissionType::BestScore;
    int shown = 0;
    // Answers /updateBadge itself and counts it; all other requests go on to the usual handler.
    // The answer comes later, as from a real server, and not within the call.
    VX::Http::HttpRequest::post = [&](const std::string& uri, const Form& form, auto done) {
        if (!uri.ends_with("/updateBadge")) return usual(uri, form, done);
        shown++;  // the server knows that they weren't earned
        AnswerLater([=] { done({Http::Outcome::Success, "{}"}); });
    };
    // How many have been shown after half a second and after two more. At the first opening the
    // second badge follows the first; at the next one the count stays at 2, since both have had
    // their turn.
    for (const auto& [first, all] : {std::pair(1, 2), {2, 2}}) {
        Hub().Open<PopupSeasonReward>();
        person.Wait(0.5f);
        EXPECT_EQ(shown, first);
        person.Wait(2);
        EXPECT_EQ(shown, all);
        PopUpController::CloseAllPopup();
        person.Wait(1);
    }
}

TEST_F(SeasonTest, TheLeaguesAreAskedForUntilTheyAreKnown) {
    FoundClub(0);
    Person person({folder});
    person.GoOnUntil([&] { return person.Sees("btnGameStart") && !PopUpController::IsAnyOpen(); }, "next match");
    Disturb("/getLeagueInfoPage", Refused);
    // The first request is refused and leaves a dash. Opening the page again must ask again and
    // bring the value, instead of keeping the failure.
    for (const char* value : {"-", "650"}) {
        Hub().Open<PageLeagueInfo>();
        person.Find("pageLeagueInfo");
        person.Wait(1);
        // The refusal is told in a popup above the page. It has to go first, or the back key below
        // would close it and not the page.
        if (person.Sees("messagePopup")) person.Tap("Common_Lang.CONFIRM");
        EXPECT_EQ(person.Find("txtWinnerValue", 0).Get<Text>()->Get(), value);
        person.Look("94-leagues");
        person.PressBack();
        person.Wait(1);
        EXPECT_FALSE(PopUpController::IsAnyOpen());
    }
}

TEST_F(SeasonTest, GamesPlayedByThemselvesPayOnceAfterAnyTrouble) {
    // Two of the first day's six games are played, so four are left for the first night. On the
    // days after it he plays none, and all six are on the list.
    FoundClub(0, 2);
    int day = 0;
    for (const Trouble trouble : {Refused, Lost, Late}) {
        SCOPED_TRACE(trouble);
        GoTo(++day);
        {
            Person person({folder});
            person.GoOnUntil([&] { return person.Sees("popupOffLineMatch"); }, "games of the night");
            person.Wait(1);
            int64_t dollars = 0;
            for (const auto& match : Data::OfflineMatch.list) dollars += match->dollar;
            EXPECT_EQ(Data::OfflineMatch.list.size(), day == 1 ? 4u : 6u);
            EXPECT_GT(dollars, 0);
            person.Look("95-offline");
            // Taken before the claim, to be compared with the sum of the list.
            const uint64_t before = Data::Account.money;
            Disturb("/gainOfflineMatch", trouble);
            // The tap comes twice in a row, and that too must not pay twice.
            person.impatient = true;
            person.Tap("Common_Lang.CLAIM");
            person.impatient = false;
            person.WaitFor([] { return !Hub().IsLoading(); }, "answer");
            person.Wait(1);
            // If the list is still there after the trouble, he claims once more. When just the
            // answer was lost, the server may have paid already, so the comparison below shows
            // whether the second claim pays again.
            if (person.Sees("popupOffLineMatch")) person.Tap("Common_Lang.CLAIM");
            person.WaitFor([&] { return !person.Sees("popupOffLineMatch"); }, "end of the list");
            EXPECT_EQ(Data::Account.money, before + uint64_t(dollars));
            GoHome(person);
            ExpectAgreement(person);
        }
        // Another start on the same day, after the claim, must not bring the list back.
        Person person({folder});
        GoHome(person);
        person.Wait(2);
        EXPECT_FALSE(person.Sees("popupOffLineMatch")) << "once a day";
    }
    // Now he leaves the list without claiming it. Once he sees the tickets first, and once their
    // answer is still on its way when he goes.
    for (const bool waits : {true, false}) {  // or leaves before he is told what the tickets have earned
        SCOPED_TRACE(waits);
        {
            Person person({folder});
            GoHome(person);
            // The pause comes before the Person ends, so the game has the chance to note that he
            // leaves. It is lifted again before the next start, which would otherwise stand still.
            Loop::Pause(true);  // as when he closes it
            person.Wait(0.1f);
        }
        Loop::Pause(false);
        GoTo(++day);
        if (!waits) Disturb("/offlineEnd", Late);
        Person person({folder});
        person.GoOnUntil([&] { return person.Sees("popupOffLineMatch"); }, "games of the night");
        if (waits) person.Find("tickets");  // no popup of their own
        // Reads the counter on the screen and not the account. He doesn't claim the games, so what
        // it gains afterwards comes from the tickets.
        const uint64_t before = Hub().coin.shown;
        person.PressBack();  // they will still be on the next day's list
        person.WaitFor([&] { return !person.Sees("popupOffLineMatch"); }, "way out without an answer");
        person.WaitFor([&] { return Hub().coin.shown > before; }, "dollars of the tickets");
        GoHome(person);
        EXPECT_EQ(Hub().coin.shown, Data::Account.money);
    }
}

/// On a slow device yesterday's lobby still stands for a moment after it has told that the day is over.
TEST_F(SeasonTest, TheNewDaysCheckInWaitsForTheNewLobby) {
    FoundClub(0);
    // Hours are parts of a day of 24: 23.9 is six minutes before midnight, and 0.1 on the next day
    // six minutes after it.
    GoTo(0, 23.9);
    Person person({folder});
    GoHome(person);
    GoTo(1, 0.1);
    person.Find("messagePopup");
    person.Wait(1);
    // Makes each frame 0.12 seconds long, about eight in a second, so the old lobby stands long
    // enough to be in the way of the check-in.
    person.frame = 0.12f;
    person.Tap("Common_Lang.CONFIRM");
    person.WaitFor([&] { return person.Sees("popupAttendance"); }, "check-in");
}

// ---------------------------------------------------------------- The daily tournament

class TournamentTest : public SeasonTest {
protected:
    /// As its entry in the menu of events does.
    static void Enter(Person& person) {
        // Both types are set before the page opens, since it is the same page for league and
        // tournament. Ends when the page can be tapped, and leaves that tap to the test.
        GoHome(person);
        Data::League.gameType = GameInfo::gameType = GameType::Tournament;
        Tab().MovePage(PlayPageFlow::Front);
        person.Find("tabToContinue");
    }
};

// Goes through a whole tournament day: the first stage is won and paid, the second lost, and after
// that no match can be started.
TEST_F(TournamentTest, AWonStagePaysOnceAndADefeatEndsIt) {
    FoundClub(0);
    Person person({folder});
    Enter(person);
    person.Look("96-tournament");
    person.impatient = true;  // the second tap isn't meant for the match's button, which takes this one's place
    person.Tap("tabToContinue");
    person.impatient = false;
    person.Find("startMenu");
    person.Wait(1);
    // Had the second tap gone through to the page that follows, a match would be starting here.
    EXPECT_FALSE(Tab().IsStarting() || GameInfo::IsPlaying());
    PlayMatch(person, true);
    // The prize must be in dollars, because the text below is compared with a sum of dollars.
    const auto [type, prize] = Data::LeagueTournament.rewardList.at(0);
    EXPECT_EQ(type, Data::RewardType::Dollar);
    person.Look("96-won");
    const auto* dollars = person.Find("txtReward", 0).GetBelow<Text>();
    // The text counts up, so it is waited for. It ends at the prize and the buildings' share
    // together.
    person.WaitFor([&] { return dollars->Get() == Format("{0:n0}", prize + Data::Built.BuiltDollar); }, "prize");
    EXPECT_FALSE(person.Sees("panelChange")) << "the league's table stays as it is";
    ReadBoxScore(person);
    person.Find("panelTournamentInfo");
    EXPECT_TRUE(person.Sees("check"));
    person.WaitFor(IsCounted, "reward");
    person.Find("tabToContinue");
    person.Wait(1);
    person.Look("97-stage-won");
    ExpectAgreement(person);

    // The second stage is the one he loses, and the 2 in the texts below names it.
    person.Tap("tabToContinue");
    PlayMatch(person, false);
    ReadBoxScore(person);
    EXPECT_EQ(person.Read("txtTournamentWinLoseResult"), Words("INFOTEXT_LOSER"));
    EXPECT_EQ(person.Read("txtTournamentResult"), Words("DAILY_TOUR_007", 2));
    person.Wait(1);
    person.Look("98-out");
    person.Tap("tabToContinue");
    person.Wait(1);
    EXPECT_FALSE(person.Sees("frontPageTournament"));

    Enter(person);  // there is nothing more to play today
    EXPECT_EQ(person.Read("txtGameTip"), Words("DAILY_TOUR_007", 2));
    person.Tap("tabToContinue");
    person.Wait(1);
    EXPECT_FALSE(person.Sees("startMenu"));
}

/// The day ends before he has read the box score.
TEST_F(TournamentTest, ANewDayKnowsNothingOfYesterdaysDefeat) {
    FoundClub(0);
    Person person({folder});
    Enter(person);
    person.Tap("tabToContinue");
    PlayMatch(person, false);
    // The clock moves after the match but before its box score is read, so the result belongs to a
    // day that is over. He is told so, and the tournament then opens as new.
    GoTo(1);
    ReadBoxScore(person);
    EXPECT_EQ(person.Read("messageTxt"), Words("INFOTEXT_TIME_END"));
    Enter(person);
    EXPECT_TRUE(person.Sees("panelTournamentInfo"));
}

/// The same page tells what games of the season change, whoever leads there.
TEST_F(TournamentTest, TheFrontPageTellsTheSeasonsResultsAsWell) {
    FoundClub(0);
    Person person({folder});
    Enter(person);
    // League rows give the games before the match, so 3 is shown as 3/6 and becomes 4/6. Playoff
    // rows give the state after it: one win is shown first as 0W 0L and then as 1W 0L. The last
    // row is out already and must read the same at both times.
    const struct {
        int type, count, won, lost, over;
        const char *field, *begins, *ends;
    } cases[] = {{GameType::Regular, 3, 0, 0, 0, "txtPlayCount", "3/6", "4/6"},
                 {GameType::Regular, 5, 0, 0, 0, "txtPlayCount", "5/6", "6/6"},
                 {GameType::Playoff, 0, 1, 0, 0, "txtPOWinLose", "0W 0L", "1W 0L"},
                 {GameType::Playoff, 0, 0, 2, 1, "txtPOResult", "Out in the semifinal", "Out in the semifinal"}};
    for (const auto& [type, count, won, lost, over, field, begins, ends] : cases) {
        auto& result = Data::LeagueGameResult;
        result.SetBefore(GameType::Regular);
        result.gameType = GameInfo::gameType = type;
        result.playCount = count, result.playCountMax = 6;
        result.winCount = won, result.loseCount = lost, result.round = 2, result.gameover = over;
        // Set anew for each case before Init, which builds the page from the values above. The
        // first text is read at once, the second after two seconds, when the change has been
        // shown.
        PanelFrontPage::bShowResult = true;
        ::Find<PanelFrontPage>()->Init();
        EXPECT_EQ(person.Read(field), begins);
        person.Find("tabToContinue");
        person.Wait(2);
        EXPECT_EQ(person.Read(field), ends);
        person.Look(std::string("100-") + std::to_string(type) + "-" + std::to_string(count + lost));
    }
}

/// For the eyes: PLAY_PICTURES=folder keeps the season's pages in each language and size.
TEST_F(TournamentTest, TheSeasonCanBeLookedAt) {
    if (!std::getenv("PLAY_PICTURES")) GTEST_SKIP();
    FoundClub(1, 0, [&] { GoTo(2); });
    OnEachScreen([&](const Person::Device& device) {
        Person person(device);
        Enter(person);
        person.Wait(1);
        // Closing one popup may let the next one come, so it waits a second and looks again until
        // none is open.
        for (; PopUpController::IsAnyOpen(); person.Wait(1)) PopUpController::CloseAllPopup();
        person.Look("90-tournament");
        // From here on the records are filled by hand on the device, so that pages from late in a
        // season can be seen without playing up to them. Nothing is compared with the server
        // afterwards.
        GameInfo::gameType = GameType::Regular;
        Data::League.playCountRegularToday = games;
        Tab().MovePage(PlayPageFlow::RegularComplete);
        person.Wait(1);
        person.Look("91-full-day");
        GameInfo::gameType = GameType::Playoff;
        Data::League.po_round = 3;
        Data::LeagueGameResult.winCount = 2, Data::LeagueGameResult.loseCount = 1;
        Tab().MovePage(PlayPageFlow::PlayoffAdvance);
        person.Wait(3);
        person.Look("92-final");
        // One award stands for all five results, so they show the same figures.
        const auto award = std::make_shared<Data::LeagueSeasonRewardInfo>();
        award->point = 312, award->count = 24, award->itemId = 24, award->value = 15, award->rank = 1;
        auto& season = Data::LeagueSeasonReward;
        season.league = 6, season.group = 50, season.nextLeague = 5;
        season.leagueResult = season.playoffResult = season.bestScoreResult = season.best3PointResult =
            season.bestReboundResult = award;
        const auto match = std::make_shared<Data::OfflineMatchInfo>();
        match->nick = "Hoopsters", match->emblem = 4, match->level = 12, match->league = 6, match->ovr = 71;
        match->dollar = 1780, match->win = 1;
        // The list holds the same match six times, as many as a full day has.
        Data::OfflineMatch.list.assign(games, match);
        Data::OfflineMatch.date = "261224";
        for (const Ref<Object>& popup :
             {Hub().Place<PopupSeasonReward>(), Hub().Place<PopupOffLineMatch>(), Hub().Place<PageLeagueInfo>()}) {
            // The popups are opened one at a time and closed again, so that none covers the next
            // one's picture.
            MainUIManager::Open(popup);
            person.Wait(4);
            person.Look("93-" + popup->name);
            PopUpController::CloseAllPopup();
            person.Wait(1);
        }
    });
}

TEST_F(TournamentTest, TheFifthWinBringsTheCup) {
    FoundClub(0, 0, [] {
        Person::Ask(VX::Http::Account::Login);
        // Stages 1 to 4 are won at the server, which leaves the fifth and last for the device.
        for (int stage = 1; stage < 5; stage++) Play(GameType::Tournament, 1);
    });
    Person person({folder});
    Enter(person);
    person.Tap("tabToContinue");
    PlayMatch(person, true);
    ReadBoxScore(person);
    EXPECT_EQ(person.Read("txtTournamentResult"), Words("DAILY_TOUR_006"));
    person.WaitFor(IsCounted, "reward");
    person.Look("99-cup-won");
    ExpectAgreement(person);
    // Marks the last result as one of the league before he enters again, so the page has to show
    // the tournament itself and not the match just won.
    Data::LeagueGameResult.gameType = GameType::Regular;
    Enter(person);
    EXPECT_TRUE(person.Sees("panelTournamentInfo"));
    EXPECT_TRUE(person.Sees("btnBack"));
}

}  // namespace
