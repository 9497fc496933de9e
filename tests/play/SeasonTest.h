/// Clubs in the middle of their season, and the days that pass for them.
#pragma once

#include "game/api/Account.h"
#include "game/api/League.h"
#include "game/core/GameProperty.h"
#include "game/core/kuJsonTable.h"
#include "game/match/IngameInfo.h"
#include "game/match_screens/PlayPage.h"
#include "game/records/Account.h"
#include "tests/play/PlayTest.h"

inline std::string Words(const char* key, int number = 0) {
    return kuJsonTable::getLocalFormatData("Main_Lang", key, number);
}

/// A club's season of seven days, from Monday to the playoffs on Sunday.
class SeasonTest : public PlayTest {
protected:
    static constexpr int games = 6;

    ~SeasonTest() override { GameInfo::Property()->useTestForceTotalPosetion = false; }

    /// Settles a game at the server, without a match.
    static void Play(int type, int won) {
        Person::Ask(VX::Http::League::BeginGame, VX::Http::Possessions{28, 28, 28, 28}, type);
        if (type == GameType::Playoff) return Person::Ask(VX::Http::League::EndGamePlayoff, won, 80, 70);
        Person::Ask(VX::Http::League::EndGame, won, 80, 70, std::string());
    }
    /// Whole days of the season that are won or lost, and so many games of the day after them.
    void PlayDays(int from, int to, int won, int more = 0) {
        for (int day = from; day <= to; day++) {
            GoTo(day);
            Person::Ask(VX::Http::Account::Login);
            for (int game = 0; game < (day < to ? games : more); game++) Play(GameType::Regular, won);
        }
    }
    void FoundClub(int days, int more = 0, const std::function<void()>& since = {}) {
        GoTo(thursday);
        Person::FoundClub(folder, [&] {
            PlayDays(0, days, 1, more);
            if (since) since();
        });
    }

    /// Without playing on where a match could begin.
    static void GoHome(Person& person) {
        const auto home = [&] {
            const bool elsewhere =
                person.Sees("startMenu") || person.Sees("pageEvent") || person.Sees("arenaPanelList");
            if (elsewhere && !GameInfo::IsPlaying() && !PopUpController::IsAnyOpen())
                Tab().MovePage(PlayPageFlow::MainPage);
            return person.Sees("btnRegularGame") && !PopUpController::IsAnyOpen() && !person.Sees("VictoryScene");
        };
        for (int popups = 0; popups < 4; popups++) {  // one may follow the other after a request
            person.GoOnUntil(home, "home");
            person.Wait(0.7f);
        }
    }
    static void PlayMatch(Person& person, bool won) {
        person.GoOnUntil([] { return GameInfo::IsPlaying(); }, "match");
        EndMatch(person, won);
    }
    static void ReadBoxScore(Person& person) {
        person.GoOnUntil([&] { return person.Sees("gameResultStat"); }, "box score");
        person.Wait(1);
        person.impatient = true;  // the second tap isn't meant for the page after it
        person.Tap("Common_Lang.CONFIRM");
        person.impatient = false;
        person.Wait(1);
        if (person.Sees("pageLevelUp")) {
            person.Tap("tapToContinue");
            person.Wait(1);
        }
        if (person.Sees("pageStrength")) person.Tap("Common_Lang.CONFIRM");
        person.Wait(0.5f);
    }

    static bool IsCounted() {
        const MainUIManager& hub = Hub();
        return hub.gem.shown == VX::Data::Account.cash && hub.coin.shown == VX::Data::Account.money;
    }
    static void ExpectAgreement(Person& person) {
        person.WaitFor(IsCounted, "all that the club has in the top bar", 5);
        const auto books = [] {
            const auto& a = VX::Data::Account;
            return Format("{0} gems, {1} dollars, {2} balls", a.cash, a.money, a.ball);
        };
        const std::string here = books();
        Person::Ask(VX::Http::Account::Login);
        Person::Ask(VX::Http::Account::GetInfo);
        EXPECT_EQ(books(), here);
    }
};
