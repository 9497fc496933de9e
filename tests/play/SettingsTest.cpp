#include "engine/services/Desktop.h"
#include "engine/services/Preferences.h"
#include "game/api/NetworkManager.h"
#include "game/core/GameInfo.h"
#include "game/core/kuJsonTable.h"
#include "game/home/Setting.h"
#include "game/lobby/GameSoundController.h"
#include "game/onboarding/SignIn.h"
#include "game/records/Account.h"
#include "tests/play/PlayTest.h"

namespace {

/// Somebody who knows the player, as a phone's platform would bring him.
struct StandIn : SignInProvider {
    // Keeps the callback instead of calling it, so a test can answer late, with an empty token, or
    // not at all.
    void SignIn(std::function<void(const std::string& token)> done) override { answer = std::move(done); }
    void SignOut() override { signedOut = true; }
    std::function<void(const std::string& token)> answer;
    bool signedOut = false;
};

class SettingsTest : public PlayTest {
protected:
    // The providers are static and would otherwise still be there for the next test.
    ~SettingsTest() override { SignIn::providers = {}; }

    static void OpenSettings(Person& person) {
        GoHome(person);
        person.Tap("btnOption");
        person.Find("CSCodeContact");
        person.Wait(0.5f);
    }
};

TEST_F(SettingsTest, KeepWhatThePlayerChooses) {
    Person::FoundClub(folder);
    {
        Person person({folder});
        OpenSettings(person);
        person.Look("settings");
        person.Tap("btnMusic");
        person.Tap("btnVoice");
        person.Tap("btnVibration");
        person.Tap("btnVibration");
        EXPECT_FALSE(person.Sees("btnGoogle")) << "nobody here could sign him in";

        person.Tap("Setting_Lang.SETTING_COPY");
        EXPECT_EQ(Desktop::CopiedText(), VX::Data::Account.CSCode);
        person.Tap("Common_Lang.CONFIRM");
        person.Wait(0.5f);

        // The field tells the two outcomes apart: it is emptied when the code is taken, and still
        // reads "buzzer" when it is refused. Both times a message has to be confirmed.
        for (const bool first : {true, false}) {  // a code is good once
            person.Write("inputCode", "buzzer");
            person.Tap("Common_Lang.CLAIM");
            person.Find("messagePopup");
            EXPECT_EQ(person.Read("inputCode"), first ? "" : "buzzer");
            person.Tap("Common_Lang.CONFIRM");
            person.Wait(0.7f);
        }
        person.PressBack();
        person.Wait(0.5f);
        EXPECT_TRUE(person.Sees("btnRegularGame"));
        EXPECT_EQ(person.Read("alarmMail"), "2") << "a new club's letter, and the gift for the code";
    }
    // The first Person is gone by now, so these values come from what was saved. Music and voice
    // were tapped once and are off; sound was left alone and is on.
    Person person({folder});
    OpenSettings(person);
    EXPECT_FALSE(person.Find("btnMusic").Get<Toggle>()->IsOn());
    EXPECT_TRUE(person.Find("btnSound").Get<Toggle>()->IsOn());
    EXPECT_FALSE(person.Find("btnVoice").Get<Toggle>()->IsOn());
    EXPECT_TRUE(GameSoundController::MuteMusic);
    EXPECT_FALSE(GameSoundController::MuteSound);
}

TEST_F(SettingsTest, AnotherLanguageComesAtOnceAndAMatchGoesOn) {
    Person::FoundClub(folder);
    Person person({folder});
    GoHome(person);
    person.Tap("btnRegularGame");
    person.GoOnUntil([] { return GameInfo::IsPlaying(); }, "match");
    person.Wait(30);
    const int played = GameInfo::gameType;
    Hub().Open<Setting>();
    person.Tap("Setting_Lang.SETTING_LANGUAGE");
    // Rows are picked by their place in the list, so a new order would break this: 8 is Arabic
    // here, and 2 is French in the list of voices.
    person.Tap("rows", 8);
    // The match was already on before the tap, so IsPlaying alone could be true too early; the
    // direction of the text shows that the new language has come.
    person.GoOnUntil([] { return Screens::RightToLeft() && GameInfo::IsPlaying(); }, "the same match, in Arabic");
    EXPECT_EQ(GameInfo::gameType, played);
    Hub().Open<Setting>();
    person.Wait(0.5f);
    EXPECT_EQ(person.Read("textCurLanguage"), "العربية");
    person.Tap("Setting_Lang.SETTING_VOICE_LANGUAGE");
    person.Tap("rows", 2);
    person.Wait(0.5f);
    EXPECT_EQ(person.Read("textVoiceChangeLanguage"), "Français");
}

TEST_F(SettingsTest, TiesTheClubToWhoeverKnowsThePlayer) {
    const auto google = std::make_shared<StandIn>();
    SignIn::providers[SignIn::Google] = google;
    bool hasClub = true;
    std::vector<std::string> asked;
    // Only the last part of the address is written down, such as "checkGoogleId". A nick in the
    // reply means that the Google account has a club already, and "{}" that it has none.
    VX::Http::HttpRequest::post = [&](const std::string& uri, const Form& form, auto done) {
        if (uri.find("GoogleId") == uri.npos) return usual(uri, form, done);
        asked.push_back(uri.substr(uri.rfind('/') + 1));
        const bool check = asked.back() == "checkGoogleId";
        // The inner lambda copies hasClub when the request comes in, so changing it later affects
        // only later requests.
        AnswerLater([=] { done({Http::Outcome::Success, check && hasClub ? R"({"nick":"Other"})" : "{}"}); });
    };
    Person::FoundClub(folder);
    // The device's language must not depend on the machine that runs the test: with these settings
    // it comes out as EN, which the last check tells from the DE given below.
    setenv("LANG", "C", 1);
    unsetenv("LANGUAGE");
    Person person({folder, "DE"});
    OpenSettings(person);

    person.Tap("btnGoogle");
    // An empty token means that he gave up, and no request follows.
    google->answer("");  // he changed his mind
    person.Tap("Common_Lang.CONFIRM");

    person.Wait(1);
    person.Tap("btnGoogle");  // nobody answers
    // After this long the game has stopped waiting by itself. The token that comes afterwards must
    // be ignored: it sends no request and doesn't bring the loading screen back.
    person.Wait(61);
    person.Tap("Common_Lang.CONFIRM");
    google->answer("too late");
    person.Wait(1);
    EXPECT_TRUE(asked.empty());
    EXPECT_FALSE(Hub().IsLoading());

    person.Tap("btnGoogle");  // he has another club already, and keeps this one
    google->answer("token");
    person.Tap("Common_Lang.NO");
    person.Wait(1);
    person.Tap("Common_Lang.NO");
    person.Wait(1);
    // Keeping this club signs him out at the provider again and leaves the club untied.
    EXPECT_TRUE(google->signedOut);
    EXPECT_FALSE(SignIn::IsTied(SignIn::Google));

    // Without another club there is nothing to ask him, so the check is followed by setGoogleId.
    hasClub = false;
    person.Tap("btnGoogle");
    google->answer("token");
    person.Tap("Common_Lang.CONFIRM");
    // The first check is from the time he refused, the other two requests are from this one.
    EXPECT_EQ(asked, (std::vector<std::string>{"checkGoogleId", "checkGoogleId", "setGoogleId"}));
    EXPECT_TRUE(SignIn::IsTied(SignIn::Google));
    EXPECT_FALSE(person.Find("btnGoogle").Get<Button>()->Interactable());

    person.Wait(1);
    person.Tap("btnLogout");
    person.Tap("Common_Lang.YES");
    person.Find("btnStart");
    EXPECT_FALSE(Preferences::Has("USERKEY"));
    EXPECT_EQ(kuJsonTable::getLocalCode(), "EN") << "the device's";
}

TEST_F(SettingsTest, ANewDeviceFindsTheClubOfItsPlayer) {
    const auto google = std::make_shared<StandIn>();
    SignIn::providers[SignIn::Google] = google;
    Person::FoundClub(folder);
    // The keys are taken down before the preferences are wiped, since the reply below has to lead
    // the emptied device back to this club.
    const std::string keys =
        R"({"userKey":")" + NetworkManager::_userKey() + R"(","secretKey":")" + NetworkManager::_secretKey() + R"("})";
    Preferences::DeleteAll();
    VX::Http::HttpRequest::post = [&](const std::string& uri, const Form& form, auto done) {
        if (!uri.ends_with("GoogleId")) return usual(uri, form, done);
        const std::string reply = uri.ends_with("/checkGoogleId") ? R"({"nick":"Hoops23"})" : keys;
        AnswerLater([=] { done({Http::Outcome::Success, reply}); });
    };
    Person person({folder});
    person.Tap("btnGoogle");
    person.Tap("Account_Lang.AGREE_TERMS");
    person.Tap("Account_Lang.AGREE_PRIVACY");
    // The provider has been asked once it holds a callback.
    person.WaitFor([&] { return google->answer != nullptr; }, "way to sign in");
    EXPECT_TRUE(person.Sees("loading")) << "else nothing is shown until he has signed in";
    person.Wait(1);
    // The callback is taken out before it is called, so that the next wait ends only when a new
    // one arrives, not at once with the old.
    std::exchange(google->answer, {})("");  // he has thought better of it, but then he tries again
    person.Tap("Common_Lang.CONFIRM");
    person.Tap("btnGoogle");
    person.WaitFor([&] { return google->answer != nullptr; }, "way to sign in");
    google->answer("token");
    person.Tap("Common_Lang.YES");
    person.Tap("Common_Lang.CONFIRM");
    person.Find("btnRegularGame");
    EXPECT_EQ(VX::Data::Account.nick, "Hoops23");
    EXPECT_TRUE(SignIn::IsTied(SignIn::Google));
}

}  // namespace
