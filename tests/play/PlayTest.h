/// A device of its own for each test, whose way to the server may be disturbed. It begins at the same time of the same
/// day whenever it is run: what the game shows depends on the day of the week, on its hour and on the date. Matches run
/// the same way each time, too; `--gtest_random_seed=7` plays others.
#pragma once

#include <gtest/gtest.h>

#include "engine/canvas/Controls.h"
#include "engine/core/Touches.h"
#include "engine/core/Tween.h"
#include "engine/services/Calendar.h"
#include "engine/services/Random.h"
#include "game/api/HttpRequest.h"
#include "game/lobby/MainUIManager.h"
#include "tests/Answers.h"
#include "tests/play/Person.h"
#include "tests/TemporaryFolder.h"

class PlayTest : public testing::Test {
public:
    /// What the club has, as the client knows it.
    static std::string Purse();
    /// At the server, a player of the draft with so many stars, and tells who he is.
    static int Sign(int stars);

protected:
    static constexpr int anHour = 3600, aDay = 24 * anHour;
    static constexpr int thursday = -4, sunday = 6;

    PlayTest() {
        GoTo(thursday);
        Random::Seed(uint64_t(GTEST_FLAG_GET(random_seed)));
    }
    ~PlayTest() override {
        VX::Http::HttpRequest::post = usual;
        Person::ResumeTime();
    }
    /// Days count from a Monday, 0, on which a season begins; each test begins on the Thursday before it.
    static void GoTo(int day, double hour = 8) {
        constexpr double monday = 1799625600;  // 11 January 2027
        Person::SetTime(monday + day * aDay + hour * anHour);
    }
    static void Pass(double seconds) { Person::SetTime(Calendar::Now() + seconds); }

    /// The next request of that name is refused, done without an answer, or answered late.
    enum Trouble { Refused, Lost, Late };
    void Disturb(const std::string& request, Trouble trouble) {
        VX::Http::HttpRequest::post = [=, this, pending = true](const std::string& uri, const Form& form,
                                                                auto done) mutable {
            if (!uri.ends_with(request) || !std::exchange(pending, false)) return usual(uri, form, done);
            if (trouble == Refused) return AnswerLater([=] { done({Http::Outcome::Refused, "3001"}); });
            if (trouble == Lost) return usual(uri, form, [=](auto) { done({Http::Outcome::NoConnection, ""}); });
            AfterReal(2, [=, this] { usual(uri, form, done); });
        };
    }
    /// Confirms the refusal, if there was one, and waits until the game goes on.
    static void Confirm(Person& person, Trouble trouble) {
        if (trouble == Refused) person.Tap("Common_Lang.CONFIRM");
        person.WaitFor([] { return !Hub().IsLoading(); }, "answer");
        person.Wait(0.7f);
    }
    /// Presses twice quickly, and once more after a refusal.
    void Press(Person& person, const std::function<void()>& tap, const char* request, Trouble trouble);
    void Press(Person& person, const char* button, const char* request, Trouble trouble) {
        Press(
            person, [&] { person.Tap(button); }, request, trouble);
    }
    static void Hold(Person& person, const char* button, float seconds) {
        person.Find(button);
        person.Wait(0.5f);
        Touches::Down(0, person.Find(button).Get<Element>()->Middle());
        person.Wait(seconds);
        Touches::Up(0);
        person.Wait(0.2f);
    }

    /// Waits until the title has led into the lobby.
    static void EnterLobby(Person& person);
    /// Goes home and closes whatever lies before it.
    static void GoHome(Person& person);
    static void Close(Person& person, const char* popup);
    /// Plays the running match up to its result; the chance of a match is not what is tested.
    static void EndMatch(Person& person, bool won);
    /// Puts him into the line-up, in the place of the first starter.
    static void PutFirst(Person& person, int player);

    /// For tests that keep pictures: plays in three languages on three shapes of screen.
    void OnEachScreen(const std::function<void(const Person::Device& device)>& play) const;

    /// The server says the same, and the top bar shows it.
    static void ExpectAgreement(const std::function<std::string()>& told = Purse);

    const decltype(VX::Http::HttpRequest::post) usual = VX::Http::HttpRequest::post;
    const TemporaryFolder folder;
};
