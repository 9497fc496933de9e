/// The way to a server that answers by a script, one word for each send, and a player who looks on. All that happens is
/// told in one line.
#pragma once

#include <deque>

#include "engine/core/Loop.h"
#include "engine/core/Scenes.h"
#include "engine/core/Tween.h"
#include "game/api/HttpRequest.h"
#include "game/api/RequestScreen.h"
#include "tests/engine/services/PlayerFolder.h"

// The constructor puts Post where the usual sending would be. Post notes the send in sent and
// answers later through AfterReal, while Player and the Title scene write into events. A test
// steers it by filling script before it sends.
class Scripted : public PlayerFolder {
protected:
    using Http = ::Http;

    Scripted() {
        // The list outlives a test and may still hold requests of an earlier one.
        VX::Http::HttpRequest::ClearList();
        VX::Http::HttpRequest::post = [this](const std::string& uri, const Form& data, auto done) {
            Post(uri, data, std::move(done));
        };
        Scenes::Define("Title", [this] { Tell("title"); });
    }
    ~Scripted() override {
        // The function put in by the constructor holds this object, so it must go before the
        // object does.
        VX::Http::HttpRequest::post = usual;
        Tween::KillAll();
        World::DestroyAll();
    }

    /// The screen that stands. His player answers each message after a second.
    struct Player : RequestScreen {
        explicit Player(Scripted& test) : test(test) {}
        void ShowLoading(bool) override { loading = true; }
        void HideLoading() override { loading = false; }
        // The loading screen has to be gone by the time the player answers, hence the check a
        // second later. onOk may be empty. The Player must live until then, as the delayed call
        // refers to it.
        void ShowErrorPopup(int code, std::function<void()> onOk) override {
            test.Tell("popup:" + std::to_string(code));
            AfterReal(1, [this, onOk] {
                EXPECT_FALSE(loading) << "the message can't be answered";
                test.Tell("OK");
                if (onOk) onOk();
            });
        }
        void StartCheckServerState() override { test.Tell("check"); }
        void ShowOfflineEarning() override { test.Tell("earning"); }

        Scripted& test;
        bool loading = false;
    };

    void Tell(const std::string& event) { events += (events.empty() ? "" : " ") + event; }
    // Steps of a twentieth of a second, rounded to the nearest number: Wait(0.05f) is one frame,
    // Wait(40) is 800.
    static void Wait(float seconds) {
        for (int frames = int(std::lround(seconds * 20)); frames > 0; frames--) Loop::Step(1 / 20.f);
    }

    std::string events;
    std::deque<std::string> script;  // every later send succeeds, and "next" always
    std::vector<std::pair<std::string, Form>> sent;

private:
    // Set before the constructor's body runs, so it still holds the function from before.
    const decltype(VX::Http::HttpRequest::post) usual = VX::Http::HttpRequest::post;

    void Post(const std::string& uri, const Form& data, std::function<void(Http::Reply)> done) {
        sent.emplace_back(uri, data);
        std::string word = "ok";
        if (uri != "next" && !script.empty()) {
            word = script.front();
            script.pop_front();
        }
        // Seconds until the answer, and the answer itself. "slow" comes just after the 3 seconds
        // at which "timeout" reports its loss, "late" half a second before them.
        static const std::map<std::string, std::pair<float, Http::Reply>> answers = {
            {"ok", {0.1f, {Http::Outcome::Success, "{\"done\":1}"}}},
            {"late", {2.5f, {Http::Outcome::Success, "{\"done\":1}"}}},
            {"slow", {3.05f, {Http::Outcome::Success, "{\"done\":1}"}}},
            {"timeout", {3, {Http::Outcome::NoConnection, ""}}},
            {"offline", {0.1f, {Http::Outcome::NoConnection, ""}}},
            {"empty", {0.1f, {Http::Outcome::Success, ""}}},
            {"proxy", {0.1f, {Http::Outcome::Refused, "<html>502</html>"}}},
            {"upkeep", {0.1f, {Http::Outcome::Success, "{\"maintenance\":{\"state\":3}}"}}},
            {"normal", {0.1f, {Http::Outcome::Success, "{\"maintenance\":{\"state\":1}}"}}},
            {"blocked", {0.1f, {Http::Outcome::Success, "{\"userBlock\":{\"CSCode\":\"X7\"}}"}}},
        };
        const auto known = answers.find(word);
        // A word that isn't in the table, such as "1102", is handed back as the text of a refusal.
        const auto& [delay, reply] = known != answers.end()
                                         ? known->second
                                         : std::pair<float, Http::Reply>{0.1f, {Http::Outcome::Refused, word}};
        // The local reply ends with this call, hence the copy for later.
        AfterReal(delay, [reply = reply, done = std::move(done)] { done(reply); });
    }
};
