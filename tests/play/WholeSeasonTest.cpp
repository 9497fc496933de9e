/*
 * Takes a club through league weeks, partly by hand on the screen and partly by bare requests, and
 * checks that what the game holds agrees with the books after days, seasons and interruptions. The
 * clock is moved by the tests, and a Person that is dropped and made again on the same folder
 * stands for closing and opening the game. Movements begin and end at home, so they can be strung
 * together. Notes taken while he plays tell how often a page came since he last woke up.
 */
#include "game/api/Dual.h"
#include "game/api/Minigame.h"
#include "game/api/PickupGame.h"
#include "game/competitions/PopupOffLineMatch.h"
#include "game/competitions/PopupSeasonReward.h"
#include "game/records/BattlePass.h"
#include "game/records/Competitions.h"
#include "game/records/Dual.h"
#include "game/records/Missions.h"
#include "game/records/PickupGame.h"
#include "game/records/PlayerList.h"
#include "game/shop/Attendance.h"
#include "tests/play/SeasonTest.h"

namespace {

namespace Data = VX::Data;

class WholeSeasonTest : public SeasonTest {
protected:
    // Keys of the texts that are tapped to get in. A null door stands for the season's own games.
    static constexpr const char *street = "Main_Lang.GAME_TYPE_0002", *cup = "Main_Lang.PICKUP_GAME_04",
                                *arena = "Main_Lang.PICKUP_GAME_05";

    // ---- What the club has

    static std::string Books() {
        // One line of text for the club's figures, so that two states can be compared and a
        // difference is readable. A new figure that matches can change belongs in here, or its
        // loss goes unnoticed.
        std::ostringstream all;
        const auto& league = Data::League;
        const auto& account = Data::Account;
        all << Purse() << ", level " << account.level << " with " << account.exp << ", step " << Data::BattlePass.step
            << " with " << Data::BattlePass.point << ", season " << league.season << ", league " << league.league
            << ", day " << league.days << ", " << league.win << " won, " << league.lose << " lost, today "
            << league.playCountRegularToday << ", series " << league.po_round << " " << league.po_win << " "
            << league.po_lose << ", cup " << Data::LeagueTournament.stage << " " << Data::LeagueTournament.gameover
            << ", missions";
        for (const auto& mission : Data::DailyMission.list) all << " " << mission->counter;
        all << ", men";
        for (const auto& player : Data::PlayerList.list) all << " " << player->itemId << ":" << player->condition;
        return all.str();
    }
    /// Only their own pages ask for these.
    static std::string BooksOfStreetAndArena() {
        // Kept apart from Books, since these records are current only after AskStreetAndArena.
        std::ostringstream all;
        all << "town " << Data::PickupGame.chapter << ", game " << Data::PickupGame.stage << ", tickets "
            << Data::PickupGame.ticket.Get() << ", flags " << Data::Dual.flag << ", tickets "
            << Data::Dual.ticket.Get();
        for (const auto& rival : Data::Dual.opponentList) all << " " << rival->result;
        return all.str();
    }
    static void AskStreetAndArena() {
        Person::Ask(VX::Http::PickupGame::GetInfo);
        Person::Ask(VX::Http::Dual::GetInfo);
    }
    void ExpectSameBooks(Person& person) {
        // The top bar counts up to new amounts, so it gets time to finish before the books are
        // compared.
        person.WaitFor(IsCounted, "all that the club has in the top bar", 5);
        PlayTest::ExpectAgreement(Books);
    }

    // ---- Where he goes

    /// From home; without a door, to the season's games.
    static void Enter(Person& person, const char* door) {
        if (!door) return;
        person.Tap("Main_Lang.PICKUP_GAME_02");
        person.Tap(door);
    }
    static void PlayMatches(Person& person, const char* door, int won, int lost = 0) {
        Enter(person, door);
        // Wins come first: 3 and 1 gives three wins and then a defeat. In the cup and the playoffs
        // the order matters, as a defeat may end the run. The door is entered once, and each match
        // has to leave him where the next can begin.
        for (int match = 0; match < won + lost; match++) PlayMatch(person, match < won);
        GoHome(person);
    }

    // ---- Which pages came today, and how often

    void TakeNotes(Person& person) {
        // Counts appearances, not looks: a page is counted when it is there now and wasn't at the
        // look before. One that stays open counts once, one that closes and returns counts twice.
        person.watch = [this] {
            // While the main page is missing, as during loading, the last look is forgotten, so
            // what shows up afterwards counts as new.
            if (!::Find<MainUIManager>() || !::Find<PlayPage>()) return pages.clear();
            std::set<std::string> now;
            for (const Ref<Object>& popup :
                 {Hub().Place<PopupSeasonReward>(), Hub().Place<PopupOffLineMatch>(), Hub().Place<AttendancePopup>()})
                if (popup && popup->Active()) now.insert(popup->name);
            if (Tab().flow == PlayPageFlow::RegularComplete) now.insert("full day");
            if (Tab().flow == PlayPageFlow::PlayoffAdvance) now.insert("playoffs");
            for (const std::string& page : now)
                if (!pages.contains(page)) came[page]++;
            pages = now;
        };
    }
    // What the last look saw. It lives in the fixture with the counts, because the watch refers to
    // them and they must outlast a Person.
    std::set<std::string> pages;
    std::map<std::string, int> came;
};

/// The first one by hand, from Monday's first game to the cup. The game stays open in some nights and is closed in
/// others.
TEST_F(WholeSeasonTest, SeasonsLeadUpAndDown) {
    FoundClub(0);
    std::optional<Person> person;
    // Moves the clock first and closes the game on even days only, so on odd days an open game
    // lives through the change of day. The watch is set again each time, as a new Person has none.
    const auto wakeUp = [&](int day) {
        GoTo(day);
        if (day % 2 == 0) person.reset();
        if (!person) person.emplace(Person::Device{folder});
        came.clear();
        TakeNotes(*person);
    };
    for (int day = 0; day < sunday; day++) {
        SCOPED_TRACE(day);
        wakeUp(day);
        GoHome(*person);
        // The single defeat comes last and still completes the day, so the page for a full day
        // must come exactly once.
        PlayMatches(*person, nullptr, games - 1, 1);
        EXPECT_EQ(came["full day"], 1);
        AskStreetAndArena();
        if (day == 0) PlayMatches(*person, street, 3, 1);  // with all tickets
        if (day == 1) PlayMatches(*person, arena, 4, 1);
        if (day == 2) PlayMatches(*person, cup, 5);
        if (day == 5) PlayMatches(*person, cup, 1, 1);
        for (const auto& [page, times] : came) EXPECT_EQ(times, 1) << page;
        ExpectSameBooks(*person);
        // Compares the figures kept after playing with those of a fresh answer; they must be the
        // same.
        const std::string books = BooksOfStreetAndArena();
        AskStreetAndArena();
        EXPECT_EQ(BooksOfStreetAndArena(), books);
    }

    // The league is counted from the first one, and a smaller number is higher: above 1, 2, 1
    // means up, up again and down. Advances is how often the playoff page comes: three times even
    // for the loser of the semifinal, and not at all after a week of defeats.
    const struct {
        int won, lost, advances, above;
        const char* end;
    } seasons[] = {{2 + 2 + 4, 0, 3, 1, "INFOTEXT_FINALWIN"}, {2, 2, 3, 2, "INFOTEXT_SEMI_LOSE"}, {0, 0, 0, 1, ""}};
    const int first = Data::League.league;
    int week = 0;
    for (const auto& [won, lost, advances, above, end] : seasons) {
        SCOPED_TRACE(week);
        if (week > 0) {
            // Starts at 1 because Monday's first game was already played by hand at the end of the
            // round before.
            for (int game = 1; game < games; game++) Play(GameType::Regular, won > 0);  // of Monday
            PlayDays(7 * week + 1, 7 * week + sunday, won > 0);
            // These games went past the screen, so he has to open the game anew to see them.
            person.reset();
        }
        wakeUp(7 * week + sunday);
        GoHome(*person);
        if (won) {
            PlayMatches(*person, nullptr, won, lost);
            EXPECT_EQ(person->Read("txtProcessingPlayoff"), Words(end));
        }
        EXPECT_EQ(came["playoffs"], advances);
        ExpectSameBooks(*person);
        // Noted before the week turns, so the difference afterwards is the season's reward alone.
        const uint64_t gems = Data::Account.cash;

        wakeUp(7 * ++week);
        person->GoOnUntil([&] { return person->Sees("popupSeasonReward"); }, "last season");
        const auto& season = Data::LeagueSeasonReward;
        uint64_t reward = 0;
        for (const auto& part : {season.leagueResult, season.playoffResult, season.bestScoreResult,
                                 season.best3PointResult, season.bestReboundResult})
            if (part) reward += uint64_t(part->value);
        EXPECT_EQ(Data::Account.cash, gems + reward);
        GoHome(*person);
        EXPECT_EQ(Data::League.league, first - above);
        PlayMatches(*person, nullptr, 1);
        // One game played and a count of 1 shows that the new season began from zero.
        EXPECT_EQ(Data::League.playCount, 1);
        EXPECT_EQ(came["popupSeasonReward"], 1);
        ExpectSameBooks(*person);
    }
}

/// Wherever the day, the week or the season ends, or the game is closed: the way home stays open, and the books agree.
TEST_F(WholeSeasonTest, NoNightEndsInADeadEnd) {
    // Midnight comes before the match, during it, or, for the last two, the game is closed in the
    // middle of a match and opened again on the same day or the next morning.
    enum Event { StaysUp, PlaysOn, Closes, ClosesForTheNight };
    constexpr int wednesday = 2, saturday = 5;
    const struct {
        const char* door;
        int day;
        std::vector<Event> events;
    } cases[] = {{nullptr, wednesday, {StaysUp, PlaysOn, Closes, ClosesForTheNight}},
                 {nullptr, saturday, {StaysUp, PlaysOn, ClosesForTheNight}},
                 {nullptr, sunday, {StaysUp, PlaysOn, Closes, ClosesForTheNight}},
                 {street, wednesday, {StaysUp, Closes}},
                 {street, sunday, {PlaysOn}},
                 {cup, saturday, {StaysUp, Closes}},
                 {cup, sunday, {PlaysOn}},
                 {arena, wednesday, {StaysUp, Closes}},
                 {arena, sunday, {PlaysOn}}};
    for (const auto& [door, day, events] : cases)
        for (const Event event : events) {
            SCOPED_TRACE(Format("{0}, day {1}, event {2}", door ? door : "season", day, int(event)));
            // The cases share one fixture, so the club of the case before has to go.
            std::filesystem::remove_all(folder);
            // The day's last game is left, or the last one of the final.
            FoundClub(day, day < sunday ? games - 1 : 0, [&, day = day] {
                if (day == sunday) Person::Ask(VX::Http::Account::Login);
                // Seven wins take him through two series of two and to three in the final, which
                // leaves the deciding one. On other days the loop does nothing.
                for (int game = 0; day == sunday && game < 2 + 2 + 3; game++) Play(GameType::Playoff, 1);
            });
            // Six minutes before midnight; 0.1 on the next day is six minutes after it.
            GoTo(day, 23.9);
            std::optional<Person> person(std::in_place, Person::Device{folder});
            GoHome(*person);
            Enter(*person, door);
            const auto canStart = [&] { return person->Sees("startMenu") || person->Sees("pageArenaGameStart"); };
            person->GoOnUntil([&] { return canStart() && !PopUpController::IsAnyOpen(); }, "start");
            const uint64_t gems = Data::Account.cash;
            if (event == StaysUp) {
                GoTo(day + 1, 0.1);
                EXPECT_EQ(person->Read("messageTxt"), Words(day == sunday ? "SEASON_END_DESC" : "INFOTEXT_TIME_END"));
                person->PressBack();
            }
            // Who stays may be refused, and is then told again that the day is over.
            person->GoOnUntil([&] { return GameInfo::IsPlaying() || person->Sees("messagePopup"); }, "match");
            if (event == PlaysOn) GoTo(day + 1, 0.1);
            if (event == Closes || event == ClosesForTheNight) {
                person->Wait(15);  // until something has been saved
                person.reset();
                if (event == ClosesForTheNight) GoTo(day + 1, 8);
                person.emplace(Person::Device{folder});
            }
            // After a night or a refusal there may be no match to finish.
            if (GameInfo::IsPlaying()) PlayMatch(*person, true);
            GoHome(*person);
            // Only Closes stays on the same day: Wednesday is 2 and gives 3, the others give 4.
            // After Sunday, 7 % 7 + 1 starts the week again at 1.
            EXPECT_EQ(Data::League.days, (day + (event != Closes)) % 7 + 1);
            if (event == PlaysOn && !door && day < sunday) {
                // A match begun before midnight still fills its own day. At least this much,
                // because the match may bring other gems.
                EXPECT_GE(Data::Account.cash, gems + uint64_t(Data::League.fullGameRewardValue));
            }
            if (event == PlaysOn && !door && day == sunday) {
                // Checked first, as the next line reads through it.
                ASSERT_TRUE(Data::LeagueSeasonReward.playoffResult);
                EXPECT_EQ(Data::LeagueSeasonReward.playoffResult->rank, 1) << "champions";
            }
            ExpectSameBooks(*person);
            if (person->Find("btnRegularGame").Get<Button>()->Interactable())
                person->GoOnUntil([] { return GameInfo::IsPlaying(); }, "next match");
        }
}

TEST_F(WholeSeasonTest, MidnightWaitsForTheEndOfAMinigame) {
    constexpr int cardFlip = 4;
    FoundClub(0, 0, [] {
        // Plays the stages before the card game by request, so that it is the next one to start.
        for (int stage = 1; stage < cardFlip; stage++) {
            Person::Ask(VX::Http::MinigameRenewal::BeginGame, stage, true);
            Person::Ask(VX::Http::MinigameRenewal::EndGame, 1);
        }
    });
    Person person({folder});
    GoHome(person);
    Enter(person, "Main_Lang.PICKUP_GAME_06");
    person.Tap("Main_Lang.BTN_START");
    person.Find("cards");
    // The day changes while the cards are on the table. The message must hold back until he has
    // left the game, and then come at once.
    GoTo(1);
    person.Wait(2);
    EXPECT_FALSE(person.Sees("messagePopup"));
    person.PressBack();
    person.Tap("Main_Lang.MINIGAME_EXIT_BUTTON");
    EXPECT_EQ(person.Read("messageTxt"), Words("INFOTEXT_TIME_END"));
    GoHome(person);
    ExpectSameBooks(person);
}

}  // namespace
