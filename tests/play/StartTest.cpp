/*
 * Plays the way from the title to the lobby: founding a club, coming back to it, and getting on
 * when the server, the network or the disk fails. Each Person is one run of the client on a
 * folder, so a second Person on the same folder is a restart. Trouble comes from two sides: tests
 * replace HttpRequest::post to invent or delay answers, with `usual` as the ordinary way, or they
 * damage files between two runs. Most then end in ExpectClub, if the old club must be back, or in
 * GoHome, which walks whatever way is left.
 */
#include <fcntl.h>
#include <sys/file.h>

#include "engine/canvas/Controls.h"
#include "engine/core/Log.h"
#include "engine/core/Loop.h"
#include "engine/core/Scenes.h"
#include "engine/core/Tween.h"
#include "engine/services/Calendar.h"
#include "engine/services/Files.h"
#include "engine/services/Preferences.h"
#include "engine/services/Secrets.h"
#include "game/api/Account.h"
#include "game/api/NetworkManager.h"
#include "game/core/GameInfo.h"
#include "game/core/kuJsonTable.h"
#include "game/core/PopUpController.h"
#include "game/lobby/MainUIManager.h"
#include "game/onboarding/Tables.h"
#include "game/records/Account.h"
#include "game/records/PlayerList.h"
#include "tests/play/PlayTest.h"

namespace {

using VX::Http::HttpRequest;

// The steps which the tests share. BecomeGuest stops where the story begins, FoundClub goes on
// from there to the tour, and GoHome can begin at any point on the road.
class StartTest : public PlayTest {
protected:
    // The wait comes first, since the records are filled while the lobby is loading. The emblem is
    // 7 because the seventh crest is chosen, index 6 in the list.
    static void ExpectClub(Person& person) {
        person.WaitFor([] { return Scenes::Active() == "UI"; }, "lobby");
        EXPECT_EQ(VX::Data::Account.nick, "Hoops23");
        EXPECT_EQ(VX::Data::Account.emblem, 7);
        EXPECT_EQ(VX::Data::PlayerList.GetMainTeam().size(), 5u);
        EXPECT_EQ(VX::Data::PlayerList.GetSubTeam().size(), 5u);
    }

    // The title from which he comes may have a btnStart too. The short wait lets it go, so Find
    // meets the new one.
    static void Restart(Person& person) {
        NetworkManager::RestartClient();
        person.Wait(0.2f);
        person.Find("btnStart");
    }

    static void BecomeGuest(Person& person) {
        person.Look("01-title");
        person.Find("btnStart");
        // Gives the loading sign time to appear. Without this its absence could be taken for the
        // answer before anything was asked.
        person.Wait(1);
        person.WaitFor([&] { return !person.Sees("loading"); }, "answer");
        person.Look("02-create");
        person.Tap("btnStart");
        person.Find("popupServiceAgreement");
        person.Wait(1);
        person.Look("03-agreement");
        person.Tap("Account_Lang.AGREE_TERMS");  // the words, not the small box beside them
        person.Tap("Account_Lang.AGREE_PRIVACY");
        // There is no button to confirm: the second consent by itself leads on to the story.
        person.Find("StoryScene");
    }

    /// The first one of a new club, unless the server couldn't give it.
    static void TakeGift(Person& person) {
        if (!person.Sees("btnGet")) return;
        person.Tap("btnGet");
        person.Find("popupAttendanceTomorrow");
        person.Tap("Common_Lang.CONFIRM");
        // The balance counts up to its new amount, and GoHome compares it right after this.
        person.Wait(3);
    }
    // Taps whatever leads on until the lobby stands, so it suits a new club as well as one that is
    // half founded. It doesn't check the name, which depends on the way taken; callers do that
    // where they know it.
    static void GoHome(Person& person) {
        person.GoOnUntil([&] { return person.Sees("btnRegularGame"); }, "way home");
        EXPECT_EQ(VX::Data::PlayerList.GetMainTeam().size(), 5u);
        EXPECT_EQ(VX::Data::PlayerList.GetSubTeam().size(), 5u);
        EXPECT_EQ(VX::Data::Account.emblem, 7);
        // The gift opens some time after the lobby, and TakeGift looks only once.
        person.Wait(3);
        TakeGift(person);
        EXPECT_EQ(Find<MainUIManager>()->gem.shown, VX::Data::Account.cash) << "the welcome counted from nothing";
    }

    // Founds a club by hand, with a picture of each step. Within this class the plain name means
    // this method, while Person::FoundClub is the short way for tests that just need a club.
    void FoundClub(const Person::Device& device) {
        Person person(device);
        BecomeGuest(person);
        for (int line = 1; line <= 6; line++) {
            person.Find(line % 2 ? "objTutoReporterPop" : "objTutoChaPop");
            person.Wait(0.5f);
            person.Look("04-story-" + std::to_string(line));
            person.Tap("StoryScene");
        }
        person.Find("objTeamCreate");
        person.Wait(1);
        person.Look("05-story-end");
        person.Tap("objTeamCreate");

        person.Find("selectTeam");
        person.Wait(0.5f);
        person.Look("06-crests");
        person.Tap("list", 6);
        person.Find("confirmSelectTeam");
        person.Wait(1);
        person.Look("07-colours");
        // Going back from the colours must lead to the crests, where the same one can be chosen
        // again.
        person.PressBack();
        person.Tap("list", 6);
        person.Tap("Common_Lang.CONFIRM");

        EXPECT_TRUE(person.Read("input").starts_with("Wolves")) << "it is called after its emblem";
        // The space makes the name invalid. The same name without it is accepted below.
        person.Write("input", "Hoops 23");
        person.Find("messagePopup");
        person.Wait(0.5f);
        person.Look("08-wrong-name");
        person.Tap("btnOk");
        person.Wait(0.5f);
        person.Write("input", "Hoops23");
        // Writing replaces the old text, so the line is empty in between. A message about that
        // would have appeared within this second.
        person.Wait(1);
        EXPECT_FALSE(person.Sees("messagePopup")) << "the line was only empty for a moment";
        person.Look("08-name");
        person.Tap("Common_Lang.CONFIRM");

        // Five rounds with four cards each. The remainder takes the cards at 0, 1, 2, 3 and again
        // 0, so each position is tapped at least once.
        for (int round = 0; round < 5; round++) {
            // Kept from before the tap, because the card itself is followed on its flight and its
            // position is read again when it should have landed.
            const auto* card = person.Find("selectList", round % 4).Get<Element>();
            person.Wait(1);
            person.Look("09-pick-" + std::to_string(round + 1));
            person.Tap("selectList", round % 4);
            person.Wait(0.25f);
            const glm::vec2 landed = card->Middle();
            person.Wait(1);
            // Once on the way he takes his choice back. The place just filled must be empty again,
            // and the same card is then chosen anew so that the count stays right.
            if (round == 2) {
                person.PressBack();
                EXPECT_FALSE(person.Sees("playerList", round)) << "the last one is chosen again";
                person.Tap("selectList", round % 4);
                person.Wait(1.5f);
            }
            // Counts the places filled so far that lie within 10 of where the card landed. 0 means
            // that it flew somewhere else, 2 that two places coincide.
            int there = 0;
            for (int place = 0; place <= round; place++)
                there += glm::distance(person.Find("playerList", place).Get<Element>()->Middle(), landed) < 10;
            EXPECT_EQ(there, 1) << "a card flies to its own place";
        }
        person.Find("panelConfirm");
        person.Wait(0.5f);
        person.Look("10-five");
        person.Tap("Common_Lang.CONFIRM");

        person.Find("benchPlayer");
        person.Wait(2.5f);
        person.Look("11-bench");
        person.Tap("Common_Lang.CONFIRM");
        person.Find("canvasLogin");
        person.Wait(0.7f);
        person.Look("12-loading");
        ExpectClub(person);

        person.Find("panelTeamCreateDone");
        person.Wait(3);
        person.Look("13-welcome");
        person.Tap("panelTeamCreateDone");
        person.Find("popManager");
        person.Wait(1);
        person.Look("14-tour");
    }
};

TEST_F(StartTest, ANewPlayerFoundsAClubAndFindsItAgain) {
    FoundClub({folder});
    // The mark of an unfinished founding must be gone, or the next start would take him for
    // somebody who is still on the way.
    EXPECT_FALSE(NetworkManager::bFounding);
    Person person({folder});
    // Measured from the start of the second client until its lobby stands with the whole club
    // loaded.
    const double begin = Clock::now;
    ExpectClub(person);
    EXPECT_LT(Clock::now - begin, 2.5) << "a player who comes back wants to play";
    person.Find("panelMainPage");
    person.Look("15-second-start");
}

/// He wants to play, and looks at everything as long as people do.
TEST_F(StartTest, TheFirstBallComesWithinTwoMinutes) {
    // What must be visible, what is tapped and how long he looks at it first. The looks add up to
    // 58 seconds, which leaves 62 of the two minutes for loading, flights and changes of page.
    constexpr struct {
        const char *page, *tapped;
        float looks;  // seconds
    } way[] = {{"btnStart", "btnStart", 2},
               {"popupServiceAgreement", "Account_Lang.AGREE_BOTH", 3},
               {"objTeamCreate", "objTeamCreate", 1},
               {"selectTeam", "list", 6},
               {"confirmSelectTeam", "Common_Lang.CONFIRM", 3},
               {"teamName", "Common_Lang.CONFIRM", 3},
               {"panelSelect", "selectList", 6},
               {"panelSelect", "selectList", 5},
               {"panelSelect", "selectList", 5},
               {"panelSelect", "selectList", 5},
               {"panelSelect", "selectList", 5},
               {"panelConfirm", "Common_Lang.CONFIRM", 3},
               {"benchPlayer", "Common_Lang.CONFIRM", 3},
               {"panelTeamCreateDone", "panelTeamCreateDone", 3},
               {"focusArrowUp", "btnRegularGame", 2},
               {"focusArrowUp", "btnGameStart", 3}};
    Person person({folder});
    // Real time and not Clock::now, because the game's own clock can run at another scale and the
    // player waits by his watch.
    const double begin = Clock::realNow;
    for (const auto& [page, tapped, looks] : way) {
        // Both must be there: the page may come before its button, and some buttons, like the one
        // that confirms, occur on several pages.
        person.WaitFor([&] { return person.Sees(page) && person.Sees(tapped, 0); }, tapped, 60);
        person.Wait(looks);
        person.Tap(tapped, 0);
    }
    person.WaitFor([] { return GameInfo::IsPlaying(); }, "match", 60);
    EXPECT_LT(Clock::realNow - begin, 120);
}

TEST_F(StartTest, WhoseClubIsGoneIsAskedBeforeHeBeginsAnew) {
    Person::FoundClub(folder);
    // Only the clubs go. The keys stay, so the client still signs in with a club that the server
    // no longer knows, and he has to agree before a new one is founded.
    std::filesystem::remove_all(folder / "clubs");
    Person person({folder});
    person.Tap("txtYesNo_Yes");
    person.GoOnUntil([&] { return person.Sees("input"); }, "name");
    // Two quick taps mark the whole name that is already there. If they didn't, the letters would
    // be added to it and the check of the nick at the end would fail.
    person.impatient = true;  // as one marks a word elsewhere
    person.Tap("input");
    person.impatient = false;
    for (const char* letter : {"H", "o", "o", "p", "s", "2", "3"}) Input::Focused()->Type(letter);  // over the old one
    person.Wait(1);
    person.Tap("Common_Lang.CONFIRM");
    GoHome(person);
    EXPECT_EQ(VX::Data::Account.nick, "Hoops23");
}

/// The keys of earlier versions stand in one place for all servers: one of these knows the club, the other doesn't.
TEST_F(StartTest, AnotherServerCostsNobodyHisClub) {
    Person::FoundClub(folder);
    for (const bool known : {true, false}) {
        // Back to the common folder first, since the round before has entered the folder of its
        // own server.
        PlayerFiles::SetFolder(folder);
        PlayerFiles::EnterFolder(known ? "https://clubs.example.org" : "http://127.0.0.1:8000");
        const std::filesystem::path there = PlayerFiles::Path("");
        // A server that finds these files in its folder knows the club. In the other round they
        // are missing, and he is asked whether he wants a new one.
        if (known) std::filesystem::copy(folder / "clubs", there / "clubs", std::filesystem::copy_options::recursive);
        Person person({there});
        if (known) {
            ExpectClub(person);
        } else {
            person.Tap("txtYesNo_Yes");
            person.GoOnUntil([&] { return person.Sees("StoryScene"); }, "new club");
        }
    }
    // Neither visit may have taken or overwritten the keys of the first place.
    Person person({folder});
    ExpectClub(person);
}

/// The battery dies at ten moments on the road; each time only what the disk holds by then is left.
TEST_F(StartTest, GoesOnWhereItWasClosed) {
    // Beside the folder and not inside it, or the copy would contain itself.
    const std::filesystem::path left = folder.string() + "-left";
    for (int moment = 0; moment < 10; moment++) {
        SCOPED_TRACE(moment);
        {
            Person person({folder});
            // The rounds run 0, 4, 8 and so on up to 36 seconds, unless he is home earlier. Each
            // begins with what the one before left on the disk, so he gets further from round to
            // round.
            const double end = Clock::now + 4 * moment;
            person.GoOnUntil([&] { return Clock::now >= end || person.Sees("btnRegularGame"); }, "next moment");
            std::error_code changed;  // a file was just being exchanged
            // Copied while the client is still running, so whatever it has not yet written is
            // missing, as after a sudden end. If a file vanishes during the copy, everything is
            // copied afresh, so that no mixture of two attempts remains.
            do {
                std::filesystem::remove_all(left);
                std::filesystem::copy(folder, left, std::filesystem::copy_options::recursive, changed);
            } while (changed);
        }
        // Closing the client may have written more. That is thrown away here, and the next round
        // begins with the copy.
        std::filesystem::remove_all(folder);
        std::filesystem::rename(left, folder);
    }
    Person person({folder});
    GoHome(person);
}

/// On the way home each request fails in every way before it succeeds.
TEST_F(StartTest, WhateverGoesWrongThereIsAWayOn) {
    using enum Http::Outcome;
    // Given out in turn over all requests and not per request: the ninth refusal begins again with
    // the first code.
    constexpr const char* codes[] = {"3001", "105", "1107", "101", "106", "2001", "100", "901"};
    size_t refused = 0;
    std::map<std::string, int> asked;
    HttpRequest::post = [&](const std::string& uri, const Form& form, auto done) {
        // Counted for each address separately. The first five tries fail in five ways, and from
        // the sixth on the request goes through.
        switch (asked[uri]++) {
            case 0:  // done, but the answer doesn't arrive
                // The server has done its work here, and just the answer is lost. The next try
                // therefore asks for something that has already happened, and it must neither fail
                // nor happen twice.
                return usual(uri, form, [=](auto) { done({NoConnection, ""}); });
            case 1:
                return AnswerLater([=] { done({Success, "<html>Welcome to our café!</html>"}); });
            case 2:
                AfterReal(3, [=] { done({NoConnection, ""}); });
                return;
            case 3:
                // The code is fixed when the request is made, not when the answer is delivered, so
                // requests that overlap get different ones.
                return AnswerLater([=, code = codes[refused++ % std::size(codes)]] { done({Refused, code}); });
            case 4:
                // Maintenance whose end lies in the past: he must not be kept waiting for it.
                return AnswerLater([=] {
                    done({Success, R"({"maintenance":{"state":3,"timeTo":"2020-01-01 00:00:00"}})"});
                });
        }
        usual(uri, form, done);
    };
    Person person({folder});
    GoHome(person);
    // Shows that he was really led through many different requests, each with its failures, and
    // not past them.
    EXPECT_GE(asked.size(), 18u);
}

/// A request that isn't sent again by itself needs another way on.
TEST_F(StartTest, AFullOrLockedDiskIsToldWhileTheClubIsLoaded) {
    Person::FoundClub(folder);
    for (const int code : {ErrorCode::DiskFull, ErrorCode::NotWritable}) {
        bool refused = false;
        HttpRequest::post = [&](const std::string& uri, const Form& form, auto done) {
            // The order of the two conditions matters: the mark is set only when the chosen
            // request comes by. Its first call finds false and is refused, and later ones find
            // true and go through.
            if (!uri.ends_with("/league_eventgame/getInfo") || std::exchange(refused, true))
                return usual(uri, form, done);
            AnswerLater([=] { done({Http::Outcome::Refused, std::to_string(code)}); });
        };
        Person person({folder});
        EXPECT_EQ(person.Read("messageTxt"), kuJsonTable::getLocalData("OS_error_Lang", code));
        // This button has to load the club again, since the refused request isn't repeated by
        // itself.
        person.Tap("Common_Lang.CONFIRM");
        ExpectClub(person);
    }
}

/// Every button gets two taps, and each answer takes its time: nothing happens twice.
TEST_F(StartTest, NobodyIsPunishedForImpatience) {
    std::map<std::string, int> asked;
    HttpRequest::post = [&](const std::string& uri, const Form& form, auto done) {
        // Keeps the last part of the address, with its stroke, as the key, like "/create".
        asked[uri.substr(uri.rfind('/'))]++;
        // Slow enough for the second tap to fall before the answer, when the client can't yet know
        // that the first one worked.
        AfterReal(1.5f, [=, this] { usual(uri, form, done); });
    };
    Person person({folder});
    person.impatient = true;
    GoHome(person);
    // These three change the club, so a second request would leave a trace. Others may be
    // repeated.
    for (const char* once : {"/create", "/updateThum", "/addNewPlayer"}) EXPECT_EQ(asked[once], 1) << once;
}

/// What a server may say before anybody plays, and what the player then reads.
TEST_F(StartTest, TheServerDecidesWhoMayPlay) {
    // The popup shows hours and minutes, here 25 and 1. The 90 seconds on top keep the minute at 1
    // for the first half minute, so a slow start of the test doesn't change the text.
    const std::string in25Hours = Calendar::Text(Calendar::Now() + 25 * anHour + 90, Calendar::Zone::Utc);
    using enum Http::Outcome;
    const auto error = [](int code) { return kuJsonTable::getLocalData("OS_error_Lang", code); };
    Person person({folder});
    // Each row holds an answer of the server, the popup it must lead to, the widget in it that is
    // read and the words expected there.
    const struct {
        Http::Outcome outcome;
        std::string reply;
        const char *popup, *text;  // none: the way is free
        std::string says;
    } cases[] = {
        {Refused, "101", "", "", ""},
        {Refused, "112", "updatePopup", "Account_Lang.UPDATE_DESC", TextForScreen("Account_Lang.UPDATE_DESC")},
        {Refused, "3001", "msgPopup", "messageTxt", error(3001)},
        {Success, "", "msgPopup", "messageTxt", error(100)},
        {Success, R"({"userBlock":{"CSCode":"7K2M"}})", "userblockPopup", "txtCSCode", "CS CODE : 7K2M"},
        {Success, R"({"maintenance":{"state":1,"timeTo":""}})", "", "", ""},
        {Success, R"({"maintenance":{"state":3,"timeTo":")" + in25Hours + R"("}})", "maintenancePopup", "remainTimeTxt",
         kuJsonTable::getLocalFormatData("Main_Lang", "TIMER_H_M", 25, 1)},
        {Refused, "107", "maintenancePopup", "messageTxt", error(107)},
        {NoConnection, "", "msgPopup", "Common_Lang.CONFIRM", TextForScreen("Main_Lang.MINIGAME_RETRY_BUTTON")}};
    for (const auto& one : cases) {
        SCOPED_TRACE(one.reply);
        // Every request gets this answer, so it doesn't matter which one the start sends first.
        HttpRequest::post = [&](const std::string&, const Form&, auto done) {
            AnswerLater([=] { done({one.outcome, one.reply}); });
        };
        // The answer has to be in place before the restart, as the title asks at once.
        Restart(person);
        if (*one.popup) {
            person.Find(one.popup);
            EXPECT_EQ(person.Read(one.text), one.says);
            person.Wait(0.5f);
            person.Look(std::string("20-") + one.popup + one.text);
        } else {
            // A popup would have come up within this second.
            person.Wait(1);
            EXPECT_FALSE(PopUpController::IsAnyOpen());
        }
        if (one.popup != std::string("maintenancePopup")) continue;
        // More than the 25 hours of the longest maintenance, so its end has passed for the client
        // as well.
        Calendar::Advance(26 * anHour);  // and then the game starts by itself
        person.WaitFor([] { return !PopUpController::IsAnyOpen(); }, "new start");
    }

    // The network is back, and the request that was lost goes out again.
    HttpRequest::post = usual;
    // The last case has left its popup standing, and there is no restart here: its button alone
    // must repeat the request and open the way.
    person.Tap("Common_Lang.CONFIRM");
    BecomeGuest(person);
}

/// Nor does anybody touch what lies behind a popup.
TEST_F(StartTest, NobodyBeginsBeforeTheServerHasAgreed) {
    // The answer is late, so there is time to tap while the question is still open. When it comes,
    // it forbids playing.
    HttpRequest::post = [](const std::string&, const Form&, auto done) {
        AfterReal(2.5f, [=] { done({Http::Outcome::Refused, "107"}); });
    };
    Person person({folder});
    // This tap falls before the answer. It must not open the agreement now, nor be remembered and
    // open it later.
    person.Tap("btnStart");
    person.Look("21-asking");
    EXPECT_FALSE(person.Sees("popupServiceAgreement"));
    person.Find("maintenancePopup");
    // The button still lies behind the popup, and the tap must not reach it.
    person.Tap("btnStart");
    EXPECT_FALSE(person.Sees("popupServiceAgreement"));
}

/// His keys were damaged, and there is no other way to sign in.
TEST_F(StartTest, WhomTheServerDoesNotKnowMayBeginAnew) {
    Person::FoundClub(folder);
    Secrets::Set({{"SECRETKEY", ""}});
    Person person({folder});
    // After a No the same question has to return, or he would be stuck on a title without a club.
    // The Yes then leads on.
    for (const char* answer : {"txtYesNo_No", "txtYesNo_Yes"}) {
        person.Find("msgPopup");
        EXPECT_EQ(person.Read("messageTxt"), TextForScreen("Account_Lang.CLUB_MISSING"));
        person.Tap(answer);
        person.Wait(1);
    }
    GoHome(person);
}

TEST_F(StartTest, ADamagedFileComesBackOrIsTold) {
    Person::FoundClub(folder);
    const std::filesystem::path clubs = folder / "clubs";
    // First the copy is intact and the club comes back from it, though without the latest changes.
    // Then both files are damaged and nothing can be restored.
    for (const bool isCopyDamaged : {false, true}) {
        std::ofstream(clubs / "clubs.db") << std::string(10'000, '?');
        if (isCopyDamaged) std::ofstream(clubs / "clubs.db.copy") << "?";
        Person person({folder});
        person.Find("msgPopup");
        if (!isCopyDamaged) {
            EXPECT_EQ(person.Read("messageTxt"), TextForScreen("Account_Lang.CHANGES_LOST"));
            GoHome(person);
            EXPECT_EQ(VX::Data::Account.nick, "Hoops23");
            continue;
        }
        // Each damaged file is set aside under a number of its own. The first round has used
        // number 1, so this one must get 2 and leave the earlier file alone.
        EXPECT_NE(person.Read("messageTxt").find("clubs.db.damaged2"), std::string::npos);
        EXPECT_TRUE(std::filesystem::exists(clubs / "clubs.db.damaged2"));
        // Two messages in turn: first what has happened to the file, then the question about a new
        // club.
        person.Tap("Common_Lang.CONFIRM");
        person.Wait(1);
        EXPECT_EQ(person.Read("messageTxt"), TextForScreen("Account_Lang.CLUB_MISSING"));
        person.Tap("txtYesNo_Yes");
        GoHome(person);
    }
}

/// The machine has crashed, and a byte of the club's last changes is damaged. The server may notice that late.
TEST_F(StartTest, ChangesThatAreLostAreTold) {
    const std::filesystem::path clubs = folder / "clubs", left = folder / "left";
    // Copied while the club is still open. SQLite clears its write-ahead log away when the last
    // connection closes, so a copy made later would hold no log to damage.
    Person::FoundClub(folder, [&] { std::filesystem::copy(clubs, left); });
    // Writes into the middle of the log: at 20,000 if it has 40,000 bytes. SQLite checks each
    // frame of it and stops at the first wrong one, so the changes after that are lost while the
    // database itself stays readable. An fstream keeps the rest of the file, which an ofstream
    // would cut off.
    std::fstream(left / "clubs.db-wal").seekp(std::filesystem::file_size(left / "clubs.db-wal") / 2) << "?!?";
    for (const bool isLocked : {false, true}) {
        std::filesystem::remove_all(clubs);
        std::filesystem::copy(left, clubs);
        // O_CLOEXEC keeps the descriptor from programs started meanwhile. The lock belongs to the
        // open file, so one that had inherited it would hold the lock even after the close below.
        const int lock = open(clubs.c_str(), O_RDONLY | O_CLOEXEC);
        if (isLocked) flock(lock, LOCK_EX);
        Person person({folder});
        person.Find("msgPopup");
        // Releases the lock once the first message is there, so that the next try can open the
        // club.
        close(lock);
        if (isLocked) {
            EXPECT_EQ(person.Read("messageTxt"), kuJsonTable::getLocalData("OS_error_Lang", ErrorCode::NotWritable));
            person.Tap("Common_Lang.CONFIRM");
            person.Wait(1);
            // The failed first try must not swallow the news: the lost changes are still reported
            // when the club opens at last.
            person.Find("msgPopup");
        }
        EXPECT_EQ(person.Read("messageTxt"), TextForScreen("Account_Lang.CHANGES_LOST"));
        GoHome(person);
        EXPECT_EQ(VX::Data::Account.nick, "Hoops23");
    }
}

TEST_F(StartTest, DamagedKeysAreToldAndKept) {
    Person::FoundClub(folder);
    Preferences::Set("playoffPlayCount", 3);
    // Must reach the disk, because the next client reads it from there.
    Preferences::Save();
    // The keys and their copy both go, so they can't be restored and a new club is the only way
    // on.
    for (const char* file : {"secrets", "secrets.copy", "clubs/clubs.db"})
        std::ofstream(folder / file) << std::string(100, '?');
    Person person({folder});
    person.Find("msgPopup");
    EXPECT_NE(person.Read("messageTxt").find("secrets.damaged1"), std::string::npos);
    GoHome(person);
    // What was counted for the old club must not be carried over to the new one.
    EXPECT_FALSE(Preferences::Has("playoffPlayCount")) << "the new club has played none";
    EXPECT_TRUE(std::filesystem::exists(folder / "secrets.damaged1"));
}

/// The player notices nothing.
TEST_F(StartTest, TheServerOfThisMachineIsStartedAgain) {
    Person::FoundClub(folder);
    Person person({folder});
    person.Find("btnRegularGame");
    person.Wait(0.2f);  // the lobby has asked for what it shows
    person.KillServer();
    std::optional<int> code;
    VX::Http::Account::GetInfo([&](int errorCode, const Json&) { code = errorCode; });
    // An optional without a value isn't equal to 0, so this waits for the answer and takes only a
    // success. The request has to survive the end of the server by itself, without a popup.
    person.WaitFor([&] { return code == 0; }, "answer");
    EXPECT_FALSE(PopUpController::IsAnyOpen());
}

/// The credentials go to wherever the version check leads, also from a server that is being serviced.
TEST_F(StartTest, MovesToAnotherServerOnlyIfThatIsAsSafe) {
    // How many requests each move may cause. 2 is the old server and then the new one, which names
    // itself and so ends the matter. 1 means that he stays: from https to http, to something that
    // isn't a web address, or to where he is already.
    const struct {
        const char *from, *to;
        size_t asked;
    } cases[] = {{"http://old", "http://new", 2},  {"http://old", "https://new", 2},
                 {"https://old", "http://new", 1}, {"http://old", "file:///etc", 1},
                 {"http://old", "http://old", 1},  {"http://old", "http://old/again", 6}};
    Person person({folder});
    for (const auto& one : cases) {
        SCOPED_TRACE(one.to);
        size_t asked = 0;
        HttpRequest::post = [&](const std::string&, const Form&, auto done) {
            asked++;
            std::string next = one.to;
            // Here each answer names yet another address, so the moves would never end. After the
            // first request five more are allowed, which makes 6.
            if (next.ends_with("again")) next += std::to_string(asked);
            // Maintenance and a new address in one answer: the move must come first, or he would
            // be left waiting at the old server.
            const std::string reply = R"({"maintenance":{"state":3},"address":")" + next + R"("})";
            AnswerLater([=] { done({Http::Outcome::Success, reply}); });
        };
        // Set before the restart, which begins with the version check at this address.
        NetworkManager::_addrGameServer = one.from;
        Restart(person);
        // Long enough for a request too many to be counted.
        person.Wait(1);
        EXPECT_EQ(asked, one.asked);
    }
}

/// For the eyes: PLAY_PICTURES=folder keeps every step in each language and size.
class EveryStep : public StartTest, public testing::WithParamInterface<std::tuple<const char*, glm::ivec2>> {};

TEST_P(EveryStep, CanBeLookedAt) {
    if (!std::getenv("PLAY_PICTURES")) GTEST_SKIP();
    const auto& [language, size] = GetParam();
    // The method of this class and not the one of Person, since each page must really be opened to
    // be pictured.
    FoundClub({folder, language, size.x, size.y});
}

// Five languages times three sizes make 15 runs, each of which founds a club by hand.
INSTANTIATE_TEST_SUITE_P(StartTest, EveryStep,
                         testing::Combine(testing::Values("EN", "DE", "AR", "FR", "JP"),
                                          testing::Values(glm::ivec2(1080, 1920), glm::ivec2(1536, 2048),
                                                          glm::ivec2(1080, 2400))));

}  // namespace
