/// Clubs on their tour of the street, by hand and by themselves.
#pragma once

#include "game/api/Account.h"
#include "game/api/Missions.h"
#include "game/api/PickupGame.h"
#include "game/core/GameProperty.h"
#include "game/match/IngameInfo.h"
#include "game/match_screens/PlayPage.h"
#include "game/records/Account.h"
#include "game/records/BattlePass.h"
#include "game/records/Missions.h"
#include "game/records/PickupGame.h"
#include "tests/play/PlayTest.h"

class StreetTest : public PlayTest {
protected:
    ~StreetTest() override { GameInfo::Property()->useTestForceTotalPosetion = false; }

    /// A club that has won so many street games since its first day, and has so many tickets left.
    void FoundClub(int won, int tickets = 4) {
        int day = thursday - (won + 3) / 4 - 1;  // each day brings all tickets back
        const auto play = [](bool wins) {
            Person::Ask(VX::Http::PickupGame::BeginGame);
            Person::Ask(VX::Http::PickupGame::EndGame, int(wins));
            Person::Ask(VX::Http::PickupGame::GetInfo);
        };
        GoTo(day);
        Person::FoundClub(folder, [&] {
            for (; day <= thursday; day++) {
                GoTo(day);
                Person::Ask(VX::Http::Account::Login);
                Person::Ask(VX::Http::PickupGame::GetInfo);
                while (won > 0 && day < thursday && VX::Data::PickupGame.ticket.count > 0) play(won-- > 0);
            }
            while (VX::Data::PickupGame.ticket.count > tickets) play(false);
        });
    }

    static void Dismiss(Person& person) {
        person.Wait(0.6f);
        for (int popups = 0; PopUpController::IsAnyOpen() && popups < 20; popups++) {
            PopUpController::CloseAllPopup();
            person.Wait(1);
        }
    }
    /// Goes from the title to the chapters.
    static void Enter(Person& person) {
        person.GoOnUntil([&] { return person.Sees("btnRegularGame"); }, "home");
        Dismiss(person);
        person.Tap("Main_Lang.PICKUP_GAME_02");
        person.Tap("Main_Lang.GAME_TYPE_0002");
        person.Find("frontPagePickupGame");
        person.WaitFor([&] { return person.Find("BtnNext").Get<Button>()->Interactable(); }, "next game");
    }
    /// The chance of a match is not what is tested.
    static void Decide(bool wins) {
        IngameInfo& match = Match();
        if (IngameInfo::quater == 4) (wins ? match.me : match.other).point = (wins ? match.other : match.me).point + 9;
    }
    /// A match that goes on already, up to its result.
    static void PlayOn(Person& person, bool wins = true) {
        GameInfo::Property()->useTestForceTotalPosetion = true;  // short quarters
        GameInfo::Property()->testTotalPosetion = 2;
        const auto over = [&] {
            Decide(wins);
            return !GameInfo::IsPlaying();
        };
        person.WaitFor([] { return GameInfo::IsPlaying(); }, "match", 30);
        person.WaitFor(over, "end of the match", 300);
    }

    /// What the server has written down about the street.
    static std::string Books() {
        Person::Ask(VX::Http::Account::GetInfo);
        Person::Ask(VX::Http::PickupGame::GetInfo);
        Person::Ask(VX::Http::DailyMission::GetDailyMission);
        const auto& account = VX::Data::Account;
        const auto& street = VX::Data::PickupGame;
        std::ostringstream all;
        all << "town " << street.chapter << ", game " << street.stage << ", tickets " << street.ticket.count
            << ", level " << account.level << ", experience " << account.exp << ", pass "
            << VX::Data::BattlePass.point << ", missions";
        for (const auto& mission : VX::Data::DailyMission.list) all << " " << mission->counter;
        return all.str();
    }
};
