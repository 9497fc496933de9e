/*
 * Leaves and resumes the game under a stopped clock and checks which events, requests and saved
 * marks follow, with scripted replies in place of a server. The fixture hangs its hooks into the
 * static members of NetworkManager and takes them out again. The tests of absences go through
 * Leave, then Loop::Pause(false), then a Wait in which the consequences run. The others call a
 * parser or EventLog directly and compare the records or the names sent.
 */
#include "engine/services/Calendar.h"
#include "engine/services/Secrets.h"
#include "game/api/Account.h"
#include "game/api/NetworkManager.h"
#include "game/records/Account.h"
#include "game/records/Reward.h"
#include "tests/game/api/Scripted.h"

namespace {

class Away : public Scripted {
protected:
    Away() {
        // With the clock stopped, an absence lasts exactly what Leave adds, so 59 and 60 seconds
        // can be told apart.
        Calendar::Stop(1'800'000'000);
        NetworkManager::_addrGameServer = "here";
        NetworkManager::_sessionKey = "key";
        // The hook reads advert at each call, so a test can switch the flag in the middle of its
        // run.
        NetworkManager::IsPurchaseProcessing = [this] { return advert; };
        NetworkManager::Remind = [this](bool away) { Tell(away ? "remind" : "forget"); };
        Object::Create("Connection")->Add<NetworkManager>();
    }
    // The hooks are static and hold this fixture's address, so they must be replaced before it is
    // gone.
    ~Away() override {
        NetworkManager::_sessionKey.clear();
        NetworkManager::IsPurchaseProcessing = [] { return false; };
        NetworkManager::Remind = [](bool) {};
        Calendar::Resume();
    }
    /// How often the server has been asked that.
    int Sent(const std::string& name) {
        return int(std::ranges::count_if(sent, [&](const auto& one) { return one.first.ends_with(name); }));
    }
    // The pause comes before the clock moves, so that the seconds fall into the absence. The game
    // stays paused until the test resumes it.
    void Leave(double seconds) {
        Loop::Pause(true);
        Calendar::Advance(seconds);
    }

    Player player{*this};
    bool advert = false;
};

TEST_F(Away, ItsLengthDecidesWhatFollows) {
    const struct {
        double seconds;
        const char* events;
        int open;  // the server still reckons the earnings
    } cases[] = {
        {59, "remind forget", 0},         {-7200, "remind forget", 0},  // the clock was set back
        {60, "remind earning forget", 1}, {3599, "remind earning forget", 1}, {3600, "remind forget title", 1},
    };
    // Each case deletes the mark first, since an open period would keep the next begin from being
    // sent. The requests add up over the cases, hence the comparison with before, and five of them
    // in the end.
    for (const auto& c : cases) {
        events.clear();
        Preferences::Delete("OfflineBegin");
        const int before = Sent("/account/offlineBegin");
        Leave(c.seconds);
        Loop::Pause(false);
        Wait(0.2f);
        EXPECT_EQ(events, c.events) << c.seconds;
        EXPECT_EQ(Preferences::Int("OfflineBegin"), c.open) << c.seconds;
        EXPECT_EQ(Sent("/account/offlineBegin"), before + 1) << c.seconds;
    }
    // The case of 3600 seconds has left its mark at 1, so this short absence neither opens another
    // period nor closes that one.
    Leave(10);
    EXPECT_EQ(Sent("/account/offlineBegin"), 5) << "the period before is still open";
    Loop::Pause(false);
    EXPECT_EQ(Preferences::Int("OfflineBegin"), 1) << "a moment elsewhere doesn't cost the hours before";
    Preferences::Delete("OfflineBegin");
    // The mark was deleted just before, so an open period can't be the reason why the count stays
    // at 5.
    Preferences::Set("CREATE_TEAM", 1);
    Leave(10);
    EXPECT_EQ(Sent("/account/offlineBegin"), 5) << "a club that isn't founded yet earns nothing";
}

/// The advert pauses the game itself, and can be over when the game resumes.
TEST_F(Away, AnAdvertIsNoAbsence) {
    Leave(10);
    Loop::Pause(false);
    events.clear();
    advert = true;
    Leave(7200);
    // The flag is off before the game resumes, so the advert must have been noticed at the pause.
    // Otherwise 7200 seconds would lead to the title.
    advert = false;
    Loop::Pause(false);
    Wait(0.2f);
    EXPECT_EQ(events, "forget");
}

TEST_F(Away, EarnsWhatItsOwnReplyTells) {
    const auto batch = [](int dollars) {
        return Json::Parse("{\"reward\":{\"money\":[{\"reward\":{\"type\":1,\"value\":" + std::to_string(dollars) +
                           "}}]}}");
    };
    VX::Data::Reward.Clear();
    VX::Data::Reward.SetData(batch(5));  // still to be shown
    // The 300 go to offlineEarning alone. The queue still holds just the 5 from before, so the
    // second SetNextRewardList finds nothing.
    VX::Http::AccountRes::OfflineEnd(batch(300));
    EXPECT_EQ(VX::Data::Account.offlineEarning, 300);
    EXPECT_TRUE(VX::Data::Reward.SetNextRewardList());
    EXPECT_EQ(VX::Data::Reward.list.front().num, 5);
    EXPECT_FALSE(VX::Data::Reward.SetNextRewardList());
}

using Events = Away;

TEST_F(Events, AreToldOnceADeviceOrADay) {
    using namespace VX::Http::Account;
    int answers = 0;
    const auto count = [&](int code, const Json&) { answers += code == 0; };
    const auto names = [&] {
        Wait(1);
        std::string list;
        // The first field of a form is the event's name. Clearing sent afterwards makes each call
        // list only what is new.
        for (const auto& [uri, form] : sent) list += form.Fields().front().second + " ";
        sent.clear();
        return list;
    };
    EventLog("A", bUnique, count);
    EventLog("A", bUnique, count);
    // No frame has passed yet, so the first request is still open and the one answer belongs to
    // the second call.
    EXPECT_EQ(answers, 1) << "the second one is answered at once";
    EXPECT_EQ(names(), "A ");
    EventLog("B", bSendUser);
    EventLog("B", bSendUser);
    EXPECT_EQ(names(), "B B_USER B ");
    Calendar::Advance(86400);
    EventLog("B", bSendUser);
    EXPECT_EQ(names(), "B B_USER ");
}

/// A reply without keys, such as a maintenance note, must not cost the player his club.
TEST_F(Events, NeverTakeAnAccountAway) {
    using namespace VX::Http;
    const Json nothing = Json::Parse("{\"maintenance\":{\"state\":3}}");
    AccountRes::Create(Json::Parse("{\"userKey\":\"me\",\"secretKey\":\"mine\"}"));
    Preferences::Set("NICK", std::string("Hoopers"));
    for (Parser* read : {AccountRes::Create, AccountRes::Login, AccountRes::SwitchAccount, AccountRes::ChangeNick}) {
        read(nothing);
    }
    EXPECT_EQ(Secrets::Text("USERKEY") + Secrets::Text("SECRETKEY"), "memine");
    EXPECT_EQ(NetworkManager::_nick(), "Hoopers");
    EXPECT_EQ(NetworkManager::_sessionKey, "key");

    // The counterpart to the replies without keys: when keys do come, all three values are
    // replaced.
    AccountRes::SwitchAccount(Json::Parse("{\"userKey\":\"you\",\"secretKey\":\"yours\",\"nick\":\"Others\"}"));
    EXPECT_EQ(NetworkManager::_userKey() + NetworkManager::_secretKey() + NetworkManager::_nick(), "youyoursOthers");
}

}  // namespace
