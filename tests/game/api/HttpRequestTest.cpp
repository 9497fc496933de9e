/*
 * Drives the request queue against scripted answers and compares what happened, in order, with
 * what was expected. The fixture puts its own function into HttpRequest::post, so a send takes the
 * next word of the script and is answered after that word's delay. Time passes only inside Wait: a
 * test fills the script, sends, waits and then looks. The queue, post and GameInfo::state outlive
 * a test, so they are cleared or put back.
 */
#include "game/api/HttpRequest.h"

#include "game/api/Operation.h"
#include "game/core/GameInfo.h"
#include "game/core/Lobby.h"
#include "tests/game/api/Scripted.h"

namespace {

using namespace VX::Http;

using RequestQueue = Scripted;

// Title has just a Player as its screen, InLobby adds a Hub with a Lobby, InMatch sets the state
// to Playing, and Nowhere has no Player, so that no popup can be told.
enum Place { Title, InLobby, InMatch, Nowhere };

struct Case {
    const char* what;
    int flags;
    const char* script;
    const char* events;  // "next" is another request behind this one
    Place place = Title;
};

// How to read a row: with "timeout timeout timeout ok" three sends are lost, "next" gets its turn,
// popup:100 comes up, OK follows a second later, and the fourth send takes "ok" and ends in
// reply:0. With needRetry | report, "next" stays behind until the reply is there.
const Case cases[] = {
    {"an answer", Usual, "ok", "send reply:0 next"},
    {"a connection that stalls twice", Usual, "timeout timeout ok", "send send send reply:0 next"},
    {"one that stays lost until the player has found another place", Usual, "timeout timeout timeout ok",
     "send send send next popup:100 OK send reply:0"},
    {"the flight mode", Usual, "offline offline offline offline offline offline ok",
     "send send send popup:100 OK next send send send popup:100 OK send reply:0"},
    {"a report of a match", needRetry | report, "offline timeout late", "send send send reply:0 next"},
    {"one that stays lost: nothing overtakes it", needRetry | report, "offline offline offline ok",
     "send send send popup:100 OK send reply:0 next"},
    {"what isn't sent again", showLoading, "timeout", "send next popup:100 OK"},
    {"an answer that comes at the last moment", Usual, "slow", "send reply:0 next"},
    {"answers from somebody else", Usual, "proxy empty ok", "send send send reply:0 next"},
    {"nothing but such answers", Usual, "proxy empty empty ok", "send send send popup:100 OK next send reply:0"},
    {"a refusal", Usual, "1102", "send next popup:1102 reply:1102 OK"},
    {"a refusal that only the screen knows", needRetry, "3002", "send reply:3002 next"},
    {"a refusal during a match", Usual, "1102", "send next reply:1102", InMatch},
    {"an ended session", Usual, "105", "send next popup:105 OK title"},
    {"a server that lost the request itself", Usual, "100 100 ok", "send send send reply:0 next"},
    {"one that can't work", Usual, "100 100 100 ok", "send send send popup:101 OK next send reply:0"},
    {"a server whose disk is full", Usual, "108 108 108 ok", "send send send popup:108 OK next send reply:0"},
    {"maintenance while the title waits for it", Usual, "upkeep", "send reply:0 next check"},
    {"maintenance in the lobby, which ends the game there", Usual, "upkeep", "send next check", InLobby},
    {"no more maintenance", Usual, "normal", "send reply:0 next", InLobby},
    {"a player who is locked out", Usual, "blocked", "send reply:10000 next check", InLobby},
    {"a farewell without connection", bImmediately | mayBeLost, "offline", "send next"},
    {"what only the makers would like to know", mayBeLost, "offline", "send next"},
    {"no screen to ask the player: it goes on trying", Usual, "offline offline offline ok",
     "send send send next send reply:0", Nowhere},
    {"no screen to tell that the session has ended", Usual, "105", "send next title", Nowhere},
};

TEST_F(RequestQueue, AlwaysLeavesAWayOn) {
    for (const Case& c : cases) {
        SCOPED_TRACE(c.what);
        HttpRequest::ClearList();
        events.clear();
        sent.clear();
        std::istringstream words(c.script);
        script.assign(std::istream_iterator<std::string>(words), {});
        std::optional<Player> player;
        if (c.place != Nowhere) player.emplace(*this);
        Object* hub = c.place == InLobby ? Object::Create("Hub") : nullptr;
        if (hub) hub->Add<Lobby>();
        GameInfo::state = c.place == InMatch ? GameState::Playing : GameState::Ready;

        const auto post = HttpRequest::post;
        // Tells the uri, then hands on to the fixture's function. The lambda refers to the local
        // post, so it has to be taken out again before this round of the loop ends.
        HttpRequest::post = [&](const std::string& uri, const Form& data, auto done) {
            Tell(uri);
            post(uri, data, std::move(done));
        };
        Form form;
        form.Set("id", "7");
        // Finished once, before the first send, so that a repeat can be compared with it field by
        // field.
        form = HttpRequest::MakePostData(std::move(form), true, true);
        // Data comes along with 0 and with 10000, the code that the word "blocked" leads to. A
        // refusal such as 1102 brings none.
        const auto reply = [this](int code, const Json& data) {
            Tell("reply:" + std::to_string(code));
            EXPECT_EQ(bool(data), code == 0 || code == 10000);
        };
        HttpRequest::sendHttpPostRequest("send", form, {nullptr, reply}, c.flags);
        HttpRequest::sendHttpPostRequest("next", {}, {}, Usual);
        Wait(40);
        HttpRequest::post = post;

        EXPECT_EQ(events, c.events);
        EXPECT_FALSE(player && player->loading) << "the screen stays blocked";
        for (const auto& [uri, data] : sent) {
            EXPECT_TRUE(uri == "next" || data.Fields() == form.Fields()) << "the server can't know the repeat";
        }
        if (hub) hub->DestroyNow();
        Tween::KillAll();
    }
    // Left there by the row with "blocked", whose answer carries this CSCode.
    EXPECT_EQ(Preferences::Text("CSCode"), "X7");
    GameInfo::state = GameState::Ready;
}

/// Such as the money for a possession, while the player has a match to steer.
TEST_F(RequestQueue, TakesTheScreenOnlyForWhatThePlayerWaitsFor) {
    Player player(*this);
    for (const auto& [answers, state, blocked] : {std::tuple("timeout ok", GameState::Ready, false),
                                                  {"timeout timeout ok", GameState::Ready, true},
                                                  {"timeout timeout ok", GameState::Playing, false}}) {
        HttpRequest::ClearList();
        GameInfo::state = state;
        std::istringstream words(answers);
        script.assign(std::istream_iterator<std::string>(words), {});
        HttpRequest::sendHttpPostRequest("", {}, {}, needRetry);
        bool seen = false;
        // 200 looks make 10 seconds, while two timeouts and the answer take at least 6.1. Looking
        // after each frame also catches a loading screen that stands only briefly.
        for (int looks = 0; looks < 200; looks++) {
            Wait(0.05f);
            seen |= player.loading;
        }
        EXPECT_EQ(seen, blocked) << answers;
        EXPECT_FALSE(player.loading) << answers;
    }
    GameInfo::state = GameState::Ready;
}

/// Else a second tap would buy a second time.
TEST_F(RequestQueue, KeepsTheScreenUntilTheAnswerThatThePlayerWaitsFor) {
    struct Patient : Player {
        using Player::Player;
        void ShowErrorPopup(int, std::function<void()>) override {}
    } player(*this);
    for (const auto& [first, flags] : {std::pair("ok", int(Silent)), {"1102", Silent}, {"1102", needErrorPopup}}) {
        // The first request is answered after 0.1 seconds, the second takes 3.05. If the first
        // answer freed the screen, it would lie open for about three seconds. The 70 looks cover
        // 3.5 seconds, enough for both.
        script = {first, "slow"};
        bool answered = false;
        HttpRequest::sendHttpPostRequest("", {}, {}, flags);
        HttpRequest::sendHttpPostRequest("", {}, {[&](int, const Json&) { answered = true; }}, Usual);
        for (int looks = 0; looks < 70; looks++) {
            Wait(0.05f);
            EXPECT_NE(player.loading, answered) << first;
        }
        EXPECT_TRUE(answered);
    }
}

/// The match's result and whatever is bought meanwhile wait for its reports.
TEST_F(RequestQueue, KeepsUpWithAMatchOnASlowLine) {
    // Ten answers of 3.05 seconds, one after the other, would take 30.5, but the check comes after
    // 22. So a report has to go out while earlier ones are still under way.
    constexpr int reports = 10;
    script.assign(reports, "slow");
    int answers = 0;
    for (int i = 0; i < reports; i++) {
        HttpRequest::sendHttpPostRequest("", {}, {[&](int, const Json&) { answers++; }}, needRetry | report);
        Wait(2);
    }
    bool bought = false;
    // "next" is asked for at 20 seconds, but the tenth report, sent at 18, is answered at about
    // 21.05. An answer before that would find fewer than ten and leave bought false.
    HttpRequest::sendHttpPostRequest("next", {}, {[&](int, const Json&) { bought = answers == reports; }}, Usual);
    Wait(2);
    EXPECT_TRUE(bought);
}

/// Another message has taken the place of the one that asked for the lost report.
TEST_F(RequestQueue, SendsALostReportBeforeWhatThePlayerAsksForNext) {
    struct Distracted : Player {
        using Player::Player;
        // Drops onOk, so nobody asks for the repeat; the next request has to bring it about.
        void ShowErrorPopup(int, std::function<void()>) override { HideLoading(); }
    } player(*this);
    script = {"offline", "offline", "offline"};
    HttpRequest::sendHttpPostRequest("report", {}, {}, needRetry | report);
    Wait(20);
    EXPECT_EQ(sent.size(), 3u);
    HttpRequest::sendHttpPostRequest("next", {}, {}, Usual);
    Wait(5);
    ASSERT_EQ(sent.size(), 5u);
    EXPECT_EQ(sent[3].first + ' ' + sent[4].first, "report next");
    EXPECT_FALSE(player.loading);
}

// Asks with handlers of two, one and no parameters, as Bind takes all three forms. With code 0 and
// the answer {"done":1} each of them adds one to told.
class Asker : public Component {
public:
    void Ask() {
        HttpRequest::sendHttpPostRequest("", {}, {Bind(this, &Asker::OnReply)}, Usual);
        HttpRequest::sendHttpPostRequest("", {}, {Bind(this, [](int code) { told += code == 0; })}, Usual);
        HttpRequest::sendHttpPostRequest("", {}, {Bind(this, [] { told++; })}, Usual);
    }
    void OnReply(int, const Json& data) { told += data["done"].Int(); }

    static inline int told = 0;
};

TEST_F(RequestQueue, TellsNobodyWhoHasGone) {
    auto* asker = Object::Create("Screen")->Add<Asker>();
    asker->Ask();
    Wait(1);
    EXPECT_EQ(Asker::told, 3);
    asker->Ask();
    // The answers are still to come. The requests go out all the same, as the count of 6 shows,
    // but their handlers are no longer called.
    asker->object().DestroyNow();
    Wait(1);
    EXPECT_EQ(sent.size(), 6u);
    EXPECT_EQ(Asker::told, 3);
}

/// The player has put the phone down. When he looks again, only the last message stands there.
TEST_F(RequestQueue, SendsAllAgainThatWasLostMeanwhile) {
    struct Absent : Player {
        using Player::Player;
        // A later message overwrites the answer to an earlier one, so just the last can be
        // confirmed.
        void ShowErrorPopup(int, std::function<void()> onOk) override { answer = std::move(onOk); }
        std::function<void()> answer;
    } player(*this);
    int answers = 0;
    // Six losses are the three tries of two requests, and the third request meets the refusal.
    // Confirming that last message sends the two lost ones again; the script is empty by then, so
    // both succeed and answers becomes 2.
    script = {"offline", "offline", "offline", "offline", "offline", "offline", "1102"};
    for (int i = 0; i < 3; i++)
        HttpRequest::sendHttpPostRequest("", {}, {[&](int code, const Json&) { answers += code == 0; }}, Usual);
    Wait(40);
    EXPECT_EQ(answers, 0);
    ASSERT_TRUE(player.answer);
    player.answer();
    Wait(10);
    EXPECT_EQ(answers, 2);
}

/// The title has begun anew: what failed before it must not trouble the player there.
TEST_F(RequestQueue, ForgetsFailuresOfTheTimeBefore) {
    Player player(*this);
    for (const char* word : {"timeout", "105"}) {
        script = {word};
        HttpRequest::sendHttpPostRequest("", {}, {}, Silent);
        // One frame, so that the list is cleared while the answer is on its way: "timeout" needs 3
        // seconds, "105" 0.1. The 10 seconds afterwards let it arrive, and it must cause neither a
        // message nor a repeat.
        Wait(0.05f);
        HttpRequest::ClearList();
        Wait(10);
    }
    EXPECT_EQ(events, "");
    EXPECT_EQ(sent.size(), 2u);
}

}  // namespace
