/// A player at home, from whom the lobby and all behind it is measured.
#pragma once

#include "engine/core/Scenes.h"
#include "engine/core/Tween.h"
#include "game/core/GameInfo.h"
#include "game/core/PopUpController.h"
#include "tests/play/Person.h"
#include "tests/TemporaryFolder.h"

/// A player whose club has been there for a while, before the title.
struct Home {
    enum Club { OfAWeek, OfThreeYears };

    TemporaryFolder folder;
    std::optional<Person> person;

    explicit Home(Club club = OfAWeek) {
        Person::FoundClub(folder);
        if (club == OfThreeYears) LetThreeYearsPass();
        person.emplace(Person::Device{folder, "EN", 720, 1280});
    }
    ~Home() {
        Tween::KillAll();
        person.reset();
    }

    void EnterLobby() {
        person->WaitFor([] { return Scenes::Active() == "UI"; }, "lobby");
    }
    void Dismiss() {
        person->Wait(0.6f);
        for (int popups = 0; PopUpController::IsAnyOpen() && popups < 20; popups++) {
            PopUpController::CloseAllPopup();
            person->Wait(1);
        }
    }
    /// He has every player and badge, and has never cleared out anything.
    void LetThreeYearsPass() const;
    /// All pages and popups that the lobby's hub makes only when they are first opened.
    static std::vector<Ref<Object>> UnopenedScreens();
    /// Hands back the milliseconds of its longest frame: its own, or that in which the server's answer fills it.
    double OpenAndClose(const Ref<Object>& screen);
    void BeginMatch() {
        EnterLobby();
        Dismiss();
        person->Tap("btnRegularGame");
        person->Find("startMenu");
        Dismiss();
        person->Tap("btnGameStart");
        person->WaitFor([] { return GameInfo::IsPlaying(); }, "match");
        person->Wait(1.5f);
        person->WaitFor([&] { return !person->Sees("groupStadium"); }, "court");
        person->Wait(2);
    }
};
