/*
 * Checks the ranking page, the season panel at home and the popups that open from them, mostly by
 * comparing the rows on the screen with the tables in Data. Most tests start from a club with a
 * fixed history, played through requests on eight successive days, and the numbers they expect can
 * be counted from it. Told reads the visible rows and Nicks the record, both in order, so one
 * comparison covers content, length and sequence. Troubled requests are announced with Disturb
 * before the tab, row or page that causes them is chosen.
 */
#include "game/api/Account.h"
#include "game/api/League.h"
#include "game/core/kuJsonTable.h"
#include "game/match_screens/PlayPage.h"
#include "game/records/Account.h"
#include "game/records/Competitions.h"
#include "game/records/Offers.h"
#include "game/records/Ranking.h"
#include "tests/play/PlayTest.h"

namespace {

namespace Data = VX::Data;

/// Tables of clubs, and what can be opened from them.
class RankingTest : public PlayTest {
protected:
    /// A club that came as far as the final last season: it won its games of the league, lost each third one of the
    /// playoffs' first rounds, and then the final. In the new season it has won two games and lost one.
    void FoundFinalist() {
        Person::FoundClub(folder, [&] {
            // Six days of six wins make 36 wins and no loss. The playoffs read as 1 0 1, then 1 0
            // 1, then 0 1 0 0 0: two rounds won 2 to 1 and a final lost 1 to 4, together 5 wins
            // and 6 losses. The last day leaves the new season at 2 wins and 1 loss.
            for (int day = 0; day < 8; day++) {
                GoTo(day);
                Person::Ask(VX::Http::Account::Login);
                if (day < 6) Play({1, 1, 1, 1, 1, 1});
                if (day == 6) PlayPlayoffs({1, 0, 1, 1, 0, 1, 0, 1, 0, 0, 0});
                if (day == 7) Play({1, 0, 1});
            }
        });
    }
    static void Play(std::initializer_list<int> games) {
        for (const int won : games) {
            // Each game is begun before it is ended. The opponent has 70 points in any case, and
            // the club 80 or 60, so the score agrees with the result that is told beside it.
            Person::Ask(VX::Http::League::BeginGame, VX::Http::Possessions{28, 28, 28, 28}, int(GameType::Regular));
            Person::Ask(VX::Http::League::EndGame, won, won ? 80 : 60, 70, std::string());
        }
    }
    static void PlayPlayoffs(std::initializer_list<int> games) {
        for (const int won : games) {
            Person::Ask(VX::Http::League::BeginGame, VX::Http::Possessions{28, 28, 28, 28}, int(GameType::Playoff));
            // Playoff games end through a request of their own, with 90 or 70 points against 80.
            Person::Ask(VX::Http::League::EndGamePlayoff, won, won ? 90 : 70, 80);
        }
    }
    static void Enter(Person& person) {
        person.GoOnUntil([&] { return person.Sees("btnRegularGame"); }, "home");
        // Popups can follow one another after the entry, so they are closed one round at a time.
        // After twenty rounds it goes on anyway, so a popup that keeps coming back can't hold the
        // test forever.
        for (int popups = 0; PopUpController::IsAnyOpen() && popups < 20; popups++) {
            PopUpController::CloseAllPopup();
            person.Wait(1);
        }
        person.Tap("bottomButtonRank");
        person.Wait(1);
    }
    static void Close(Person& person) {
        person.Tap("btnX");
        person.Wait(1);
    }
    /// From top to bottom, what a part of the rows below that element says.
    static std::vector<std::string> Told(Person& person, const char* list, const char* part) {
        std::vector<std::string> told;
        person.Find(list).Each([&](Object& object) {
            // Hidden objects are left out, so the length of the result is the number of rows that
            // are shown. The named part needs a text at or below it, since that is read without
            // asking.
            if (object.Active() && object.name == part) told.push_back(object.GetBelow<Text>()->Get());
        });
        return told;
    }
    static std::vector<std::string> Nicks(const Data::Ranking& table) {
        std::vector<std::string> nicks;
        for (const auto& club : table.list) nicks.push_back(club->nick);
        return nicks;
    }
    static std::string Main(const char* key) { return kuJsonTable::getLocalData("Main_Lang", key); }
};

TEST_F(RankingTest, TheGroupsTableShowsWhereTheClubStandsAndWhatItLeadsTo) {
    FoundFinalist();
    Person person({folder});
    Enter(person);
    const auto& table = Data::LeagueRanking.ranking;
    EXPECT_EQ(Told(person, "rankPage", "txtNick"), Nicks(table));
    EXPECT_EQ(table.list.size(), 16u);

    // Heights grow upwards and rows count from zero. The line for place 8 must therefore be lower
    // than row 7, the eighth club, and higher than row 8, the ninth.
    const auto height = [&](const char* thing, int number = 0) {
        return person.Find(thing, number).Get<Element>()->Middle().y;
    };
    for (const auto& [line, place] : {std::pair("splitPlayoff", 8), {"splitPromotion", table.promotionRanking}}) {
        SCOPED_TRACE(line);
        EXPECT_LT(height(line), height("list", place - 1));
        EXPECT_GT(height(line), height("list", place));
    }

    EXPECT_FALSE(person.Sees("Adbox")) << "nothing is on offer";
    // The offer is put straight into the record while the page is open, with an hour to run, and
    // the page has to show its timer without being opened again.
    auto& offer = Data::ShopEventNewInfo.leaguePack;
    offer.isAvailable = true;
    offer.endTime = LocalTime::Now(3600);
    person.Find("txtLeagueAdvanceTimer");
    EXPECT_FALSE(person.Sees("WinnerAdBox"));
    person.Look("96-offer");

    // Places count from 1 and rows from 0.
    const int own = table.myRank - 1;
    EXPECT_FALSE(person.Sees("DialogueBox")) << "in his second season he knows his row";
    person.Tap("list", own);
    EXPECT_EQ(person.Read("popupRankTeamInfo"), Data::Account.nick);
    EXPECT_EQ(Told(person, "popupRankTeamInfo", "playerName").size(), 10u);
    Close(person);
    // The comparison serves as the row number: 0 as a rule, but 1 if his own club leads. So the
    // row tapped is never his own.
    person.Tap("list", own == 0);
    EXPECT_EQ(person.Read("popupRankTeamInfo"), table.list[own == 0]->nick);
    Close(person);
    for (const Trouble trouble : {Refused, Lost, Late}) {
        SCOPED_TRACE(trouble);
        Disturb("/getUserInfo", trouble);
        // Switched on for the tap alone, and off again before Confirm.
        person.impatient = trouble == Late;
        person.Tap("list", 5);
        person.impatient = false;
        Confirm(person, trouble);
        // A lost or late answer must still lead to the popup. After a refusal there is none, and
        // nothing else may stay open either.
        EXPECT_EQ(person.Sees("popupRankTeamInfo"), trouble != Refused);
        if (trouble != Refused) Close(person);
        EXPECT_FALSE(PopUpController::IsAnyOpen());
    }
    person.Tap("bottomButtonTeam");
    person.Tap("bottomButtonRank");
    person.Wait(1);
    EXPECT_FALSE(person.Sees("DialogueBox")) << "he knows it now";
}

/// Beside his club stands the next place that pays more. The leader sees who follows him.
TEST_F(RankingTest, HomeShowsThePlaceThatIsWorthReaching) {
    FoundFinalist();
    Person person({folder});
    GoHome(person);
    auto& table = Data::LeagueRanking.ranking;
    const auto& pays = Data::LeagueSeasonReward.rankReward;
    const auto clubs = Nicks(table);
    const auto prizes = [&] { return Told(person, "season", "prizes"); };
    person.WaitFor([&] { return !prizes().empty(); }, "prizes");
    // Each case gives his own place and the two places that are shown. From place 9 or 12 the next
    // that pays more is 8, from 8 it is 7, and the leader sees himself above the second.
    for (const auto& [own, upper, lower] : {std::tuple(12, 8, 12), {9, 8, 9}, {8, 7, 8}, {2, 1, 2}, {1, 1, 2}}) {
        SCOPED_TRACE(own);
        table.myRank = own;
        Tab().MovePage(PlayPageFlow::MainPage);
        EXPECT_EQ(Told(person, "season", "nicks"), (std::vector{clubs[size_t(upper) - 1], clubs[size_t(lower) - 1]}));
        // Only the first eight places have a prize. For a club in place 12 the list therefore
        // holds one prize, that of place 8, and in place 8 it holds two, those of 7 and 8.
        std::vector<std::string> paid;
        for (const int place : {upper, lower})
            if (place <= 8) paid.push_back(std::to_string(pays[size_t(place) - 1]));
        EXPECT_EQ(prizes(), paid);
    }
    for (const Trouble trouble : {Refused, Lost}) {
        SCOPED_TRACE(trouble);
        // A smaller number is a higher league. The prizes known so far belong to the old one, so
        // they have to be asked for again, and the second round climbs once more for the same
        // reason.
        Data::League.league--;  // he has risen
        const auto known = prizes();
        Disturb("/getSeasonReward", trouble);
        // The first visit meets the trouble and must show no prizes rather than those of the old
        // league, without a popup or a waiting screen. The second visit asks again and gets them.
        for (const bool answered : {false, true}) {
            Tab().MovePage(PlayPageFlow::MainPage);
            person.Wait(4);
            EXPECT_FALSE(PopUpController::IsAnyOpen() || Hub().IsLoading()) << "nobody has asked for it";
            EXPECT_EQ(prizes().empty(), !answered);
        }
        EXPECT_NE(prizes(), known);
    }
    // With no game on any club's account the order of the table means nothing. The panel then
    // shows the title to be won and its prize instead of a place, and his own club below it.
    for (const auto& club : table.list) club->win = club->lose = 0;
    Tab().MovePage(PlayPageFlow::MainPage);
    EXPECT_EQ(Told(person, "season", "nicks"), (std::vector{kuJsonTable::getLocalData("Main_Lang", "INFOTEXT_FINALWIN"),
                                                            clubs[size_t(table.myRank) - 1]}))
        << "before a season's first game, all places are free";
    EXPECT_TRUE(Told(person, "season", "places").empty());
    EXPECT_EQ(prizes(), std::vector{std::to_string(Data::LeagueSeasonReward.poReward[0])});
    person.Tap("season");
    person.Find("popupRankSeasonReward");
}

TEST_F(RankingTest, LastSeasonIsToldToItsEndAndDoesNotStandInForThisOne) {
    FoundFinalist();
    Person person({folder});
    Enter(person);
    person.Tap("RANK_TAB_LAST");
    person.Wait(1);
    const auto& table = Data::LeagueRankingPrev.ranking;
    EXPECT_EQ(Told(person, "rankPage", "txtNick"), Nicks(table));
    // Last season's league has the larger number because he has risen by one since.
    EXPECT_EQ(person.Find("txtLeague", 0).Get<Text>()->Get(), "League " + std::to_string(Data::League.league + 1))
        << "he has gone up";
    for (const int place : {3, table.myRank - 1}) {
        person.Tap("list", place);
        EXPECT_EQ(person.Read("popupRankTeamInfo"), table.list[size_t(place)]->nick);
        Close(person);
    }
    person.Tap("RANK_TAB_SEASON");
    person.Wait(1);
    EXPECT_FALSE(person.Sees("DialogueBox")) << "he has found his club already";
    person.Tap("RANK_TAB_LAST");
    person.Wait(1);

    // Joins the wins and losses that are written with the number of games listed, so that both are
    // checked against each other: 5 and 6 need 11 rows.
    const auto games = [&](const char* tab) {
        person.Tap(tab);
        person.Wait(1);
        return person.Read("txtWinLose") + ", " + std::to_string(Told(person, "popupPlayInfo", "txtNickRight").size());
    };
    person.Tap("btnPlayInfo");
    EXPECT_EQ(games("PLAYOFF_LOG"), "5W 6L, 11");
    // The last row is the first game of the playoffs, which he won, while the final ended with a
    // loss. The list runs from the newest game to the oldest.
    EXPECT_EQ(Told(person, "popupPlayInfo", "resultText").back(), "VICTOR");
    EXPECT_EQ(games("RANK_RECORD"), "36W 0L, 36");
    person.Tap("INFOTEXT_BRAKET");
    EXPECT_EQ(person.Read("txtPlayoffState"), Main("INFOTEXT_FINAL_LOSE"));
    // Two scores for each pairing: four pairings in the first round, two in the second and one in
    // the final.
    EXPECT_EQ(Told(person, "popupPlayInfo", "txtScore").size(), 8u + 4 + 2);
    EXPECT_NE(person.Read("txtFinal"), Data::Account.nick);
    EXPECT_EQ(Data::LeaguePlayoff.table.step, 0) << "home would take this season's playoffs as over";
    Close(person);

    person.Tap("bottomButtonPlay");
    person.Tap("btnRegularGame");
    person.Find("startMenu").Send("OnShowMatchup");
    person.Wait(1);
    EXPECT_EQ(person.Read("txtPlayoffState"), Main("INFOTEXT_BEFORE_PO"));
    // The same popup, opened from the start menu, must count this season's games and not the 36
    // wins that were just looked at.
    EXPECT_EQ(games("RANK_RECORD"), "2W 1L, 3");
}

/// They begin with what a season pays, twice.
TEST_F(RankingTest, ANewClubHasNoLastSeason) {
    Person::FoundClub(folder);
    Person person({folder});
    Enter(person);
    // One entry for each visit to the page: the popup comes on the first two and stays away on the
    // third. Going to the team and back is what makes a new visit.
    for (const bool told : {true, true, false}) {
        EXPECT_EQ(person.Sees("popupRankSeasonReward"), told);
        if (told) Close(person);
        person.Tap("bottomButtonTeam");
        person.Tap("bottomButtonRank");
        person.Wait(1);
    }
    EXPECT_EQ(Told(person, "rankPage", "txtRank")[1], "?") << "nobody has played yet";
    person.Tap("RANK_TAB_LAST");
    person.Find("panelNothing");
    EXPECT_FALSE(person.Sees("list"));
    person.Tap("RANK_TAB_SEASON");
    // Position 1 is the top of a scroll and 0 its end.
    person.Find("list").GetAbove<Scroll>()->SetPosition(1);  // it has begun with his row, the last one
    EXPECT_FALSE(person.Sees("panelNothing"));
    person.Tap("btnPlayInfo");
    person.Find("notText");
}

TEST_F(RankingTest, AllClubsComeInPagesUntilTheLastOne) {
    FoundFinalist();
    Person person({folder});
    Enter(person);
    person.Tap("RANK_TAB_CLUBS");
    const auto rows = [&] { return Told(person, "userRankingContent", "txtNick").size(); };
    for (const char* list : {"BTN_ALLTIME_RANK", "BTN_STANDING_003"}) {
        SCOPED_TRACE(list);
        person.Tap(list);
        // Each round counts the rows and then scrolls to the end, which brings the next page: 50,
        // 50 more, and the remaining 21. The second 121 shows that reaching the end once more adds
        // nothing.
        for (const size_t expected : {50, 100, 121, 121}) {
            person.Wait(1.5f);
            EXPECT_EQ(rows(), expected);
            person.Find("userRankingContent").Get<Scroll>()->SetPosition(0);
        }
        person.Find("myRankPanel");
        const auto& record = std::string(list) == "BTN_STANDING_003" ? Data::WeekRanking : Data::UserRanking;
        EXPECT_EQ(Told(person, "userRankingContent", "txtNick"), Nicks(record.ranking));
    }
    Disturb("/getWeekRanking", Refused);
    // The other list is chosen first, so that the tap on the week's list is a change and sends the
    // request that is to be refused. Rows from before must not remain under the message.
    person.Tap("BTN_ALLTIME_RANK");
    person.Tap("BTN_STANDING_003");
    person.Wait(1);
    EXPECT_EQ(rows(), 0u);
    EXPECT_EQ(person.Read("nothingWeekText"), kuJsonTable::getLocalData("OS_error_Lang", 3001));
    for (const auto& [place, told] : {std::pair(200, "200"), {201, "200+"}}) {
        // Answers just this one request with a chosen place and passes all others on to the usual
        // way. The values are captured by copy because the answer is given later, when this call
        // has already returned.
        VX::Http::HttpRequest::post = [=, this](const std::string& uri, const Form& form, auto done) {
            if (!uri.ends_with("/getMyUserRanking")) return usual(uri, form, done);
            AnswerLater([=] {
                done({Http::Outcome::Success, R"({"myRank":[9,)" + std::to_string(place) + R"(,"Hoops23",4,7,6]})"});
            });
        };
        person.Tap("BTN_ALLTIME_RANK");
        person.Wait(1);
        // Place 200 is still written out, while 201 is already shown as "200+".
        EXPECT_EQ(Told(person, "myRankPanel", "txtRank"), std::vector<std::string>{told});
        person.Tap("BTN_STANDING_003");
        person.Wait(1);
    }
    person.Find("userRankingContent").Get<Scroll>()->SetPosition(1);
    // Read before the tap, so the popup is compared with the club that stood first when it was
    // chosen.
    const std::string first = Data::WeekRanking.ranking.list[0]->nick;
    person.Tap("row", 0);
    EXPECT_EQ(person.Read("popupRankTeamInfo"), first);
}

/// What comes late must not fill another tab, and what never comes must not close this one.
TEST_F(RankingTest, EachTabShowsItsOwnTableAfterAnyTrouble) {
    FoundFinalist();
    Person person({folder});
    Enter(person);
    const auto choose = [&](const char* tab) {  // also while the screen waits
        person.Find(tab).GetAbove<Toggle>()->Set(true);
        person.Wait(0.2f);
    };
    // Three kinds of trouble with three tables make nine cases. Each case names the request, the
    // tab that sends it and the tab he returns to.
    for (const Trouble trouble : {Refused, Lost, Late})
        for (const auto& [request, tab, other] : {std::tuple("/getRanking", "RANK_TAB_SEASON", "RANK_TAB_LAST"),
                                                  {"/getPrevRanking", "RANK_TAB_LAST", "RANK_TAB_CLUBS"},
                                                  {"/getWeekRanking", "RANK_TAB_CLUBS", "RANK_TAB_SEASON"}}) {
            SCOPED_TRACE(std::string(request) + " " + std::to_string(trouble));
            choose(other);
            person.Wait(1);
            const auto before = Told(person, "rankPage", "txtNick");
            Disturb(request, trouble);
            choose(tab);
            // He goes back after a fifth of a second, so that the answer, or its failure, arrives
            // while the other tab is open.
            choose(other);
            // Watches for about four seconds, 40 times a tenth, because a wrong table might be
            // visible only for a moment.
            for (int moments = 0; moments < 40; moments++) {
                const auto now = Told(person, "rankPage", "txtNick");
                // Holds if the rows shown are the beginning of those from before. A table that is
                // still being filled may thus be shorter, but a row that differs or is added ends
                // the test.
                ASSERT_EQ(std::ranges::mismatch(now, before).in1, now.end()) << "another table's rows";
                person.Wait(0.1f);
            }
            EXPECT_EQ(Told(person, "rankPage", "txtNick"), before);
            EXPECT_FALSE(Hub().IsLoading());
            if (trouble == Lost) Disturb(request, Lost);  // and he waits for it
            choose(tab);
            // Both league tables have 16 rows and the first page of all clubs has 50, so this
            // number does for each tab and can't be met by an empty one.
            person.WaitFor([&] { return Told(person, "rankPage", "txtNick").size() >= 16; }, "table");
            EXPECT_NE(Told(person, "rankPage", "txtNick"), before);
        }
}

/// For the eyes: PLAY_PICTURES=folder keeps the tables in each language and size.
TEST_F(RankingTest, TheTablesCanBeLookedAt) {
    if (!std::getenv("PLAY_PICTURES")) GTEST_SKIP();
    FoundFinalist();
    // Three languages in the same size come first, then two other shapes of the screen, one longer
    // and one wider.
    for (const auto& [language, width, height] :
         {std::tuple("EN", 540, 960), {"DE", 540, 960}, {"AR", 540, 960}, {"EN", 540, 1200}, {"EN", 768, 1024}}) {
        Person person({folder, language, width, height});
        // On the season's tab this comes before RANK_SEASON_REWARD and btnPlayInfo are tapped, as
        // both belong to the top of the list.
        const auto toHeader = [&] { person.Find("list").GetAbove<Scroll>()->SetPosition(1); };  // from his row
        Enter(person);
        person.Look("90-season");
        toHeader();
        person.Tap("RANK_SEASON_REWARD");
        person.Wait(1);
        person.Look("91-rewards");
        person.Tap("btnX");
        person.Wait(1);
        person.Tap("list", 0);
        person.Wait(1);
        person.Look("92-club");
        person.Tap("btnX");
        person.Wait(1);
        for (const char* tab : {"RANK_TAB_LAST", "RANK_TAB_CLUBS"}) {
            // The tab's name becomes part of the picture's name, so the pictures of one loop don't
            // replace each other.
            person.Tap(tab);
            person.Wait(1);
            person.Look(std::string("93-") + tab);
        }
        person.Tap("RANK_TAB_LAST");
        person.Wait(1);
        person.Tap("btnPlayInfo");
        for (const char* tab : {"RANK_RECORD", "PLAYOFF_LOG", "INFOTEXT_BRAKET"}) {
            person.Tap(tab);
            person.Wait(1);
            person.Look(std::string("94-") + tab);
        }
        person.Tap("btnX");
        person.Wait(1);
        person.Tap("RANK_TAB_SEASON");
        person.Wait(1);
        // Needed again, since coming back to the tab may have moved the list to his row.
        toHeader();
        person.Tap("btnPlayInfo");
        person.Tap("INFOTEXT_BRAKET");
        person.Wait(1);
        person.Look("95-before-the-playoffs");
    }
}

}  // namespace
