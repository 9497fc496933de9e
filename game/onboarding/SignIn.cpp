/*
 * Takes the user from a tap on a provider's button to a club tied to that sign-in. `Begin` has the
 * terms accepted first in the title, `Start` gets a token, and the check request tells `OnCheck`
 * whether a club is already known there. From there the way leads to `Link`, `Switch`, `BeginNew`
 * or `GiveUp`. They all use the stored `way`, and the requests also need `token`. Whether `title`
 * was found decides which questions come and whose popups show them.
 */
#include "game/onboarding/SignIn.h"

#include "game/api/Account.h"
#include "game/api/NetworkManager.h"
#include "game/api/RequestScreen.h"
#include "game/core/GameInfo.h"
#include "game/core/kuJsonTable.h"
#include "game/lobby/MainUIManager.h"
#include "game/onboarding/Title.h"
#include "game/records/Account.h"

using namespace VX::Http::Account;

namespace {

using Account = struct VX::Data::Account;

// The rows follow the order of `Way`, which is used as the index: `Apple` is 2 and so takes the
// third row.
struct {
    Stored<bool>& tied;
    VX::Http::Operation<std::string> check, get, create, link;
} constexpr requests[] = {{Account::bFacebook, CheckFacebookId, GetFacebookId, CreateWithFacebookId, SetFacebookId},
                          {Account::bGoogle, CheckGoogleId, GetGoogleId, CreateWithGoogleId, SetGoogleId},
                          {Account::bApple, CheckAppleId, GetAppleId, CreateWithAppleId, SetAppleId}};

void ShowWaiting(bool on) {
    if (RequestScreen* screen = RequestScreen::Current()) on ? screen->ShowLoading(true) : screen->HideLoading();
}

}  // namespace

bool SignIn::IsTied(Way way) { return requests[way].tied; }

void SignIn::Created() {
    title = object().GetAbove<Title>();
    const Ref<Object> buttons[] = {btnFacebook, btnGoogle, btnApple};
    for (size_t i = 0; i < providers.size(); i++)
        if (buttons[i]) buttons[i]->SetActive(providers[i] != nullptr);
    if (panelProviders)
        panelProviders->SetActive(std::ranges::any_of(providers, [](auto& one) { return one != nullptr; }));
}

// The title's buttons are hidden here. `GiveUp` and `Fail` bring them back, so a new way out of
// the sign-in must do so too, unless it leaves the title.
void SignIn::Begin(Way chosen) {
    way = chosen;
    if (!title) return Start();
    title->HideCreateCanvas();
    title->ShowServiceAgreement([self = Ref(this)] {
        if (self) self->Start();
    });
}

void SignIn::Start() {
    if (!providers[way]) return Fail();
    constexpr float patience = 60;  // seconds, in which the user types his password
    // Whichever comes first, answer or timeout, ends the attempt by raising the number. From 0,
    // this attempt is 1. An answer makes it 2, so the timer later finds 2 instead of 1 and does
    // nothing. `self` is tested first, since the component may be gone by then.
    const auto ended = [self = Ref(this), mine = ++attempt] { return !self || self->attempt != mine; };
    ShowWaiting(true);
    AfterReal(patience, [=, this] {
        if (!ended()) Fail();
    });
    providers[way]->SignIn([=, self = Ref(this)](const std::string& received) {
        if (ended()) return;
        self->attempt++;
        ShowWaiting(false);
        if (received.empty()) return self->Fail();
        self->token = received;
        requests[self->way].check(received, self->Then([=](const Json& data) { self->OnCheck(data.Has("nick")); }));
    });
}

// A club found in the title can be loaded or, after a second question, left for a new one. Outside
// the title, a device's club is at stake, so both answers are asked about once more before
// `Switch` or `Link` runs.
void SignIn::OnCheck(bool hasClub) {
    const auto giveUp = [this] { GiveUp(); };
    if (title) {
        if (!hasClub) return BeginNew(false);
        Ask(
            "ACCOUNT_CONNECT_4", [this] { Switch(); },
            [=, this] {
                Ask(
                    "ACCOUNT_CONNECT_7", [this] { BeginNew(true); }, giveUp);
            });
    } else {
        if (!hasClub) return Link();
        Ask(
            "ACCOUNT_CONNECT_4",
            [=, this] {
                Ask(
                    "ACCOUNT_CONNECT_5", [this] { Switch(); }, giveUp);
            },
            [=, this] {
                Ask(
                    "ACCOUNT_CONNECT_6", [this] { Link(); }, giveUp);
            });
    }
}

void SignIn::Link() {
    requests[way].link(token, Then([this](const Json&) {
                           Done({});
                           if (successCallback) successCallback();
                       }));
}

void SignIn::Switch() {
    requests[way].get(token, Then([this](const Json&) { Done(NetworkManager::RestartClient); }));
}

// Only a new club beside an existing one needs `create`. Otherwise the same `get` request as in
// `Switch` is sent.
void SignIn::BeginNew(bool besideOld) {
    const auto begin = [this](const Json&) {
        if (way != Facebook) GameInfo::LogEvent(way == Google ? "CONNECT_GOOGLE" : "CONNECT_APPLE");
        Done([self = Ref(this)] {
            if (self && self->title) self->title->OnCreate();
        });
    };
    (besideOld ? requests[way].create : requests[way].get)(token, Then(begin));
}

void SignIn::GiveUp() {
    providers[way]->SignOut();
    if (title) title->ShowCreateCanvas();
}

// A positive code ends in `Fail`. In the title, `CheckError` may still stop the others, for
// instance to show maintenance, and then `next` isn't called.
VX::Http::HttpResponseCallback SignIn::Then(std::function<void(const Json& data)> next) {
    return Bind(this, [this, next = std::move(next)](int code, const Json& data) {
        if (code > 0) return Fail();
        if (!title || !title->CheckError(code, data)) next(data);
    });
}

// The answers passed in hold a bare `this`, so each is wrapped to do nothing once the component is
// gone.
void SignIn::Ask(const char* question, std::function<void()> yes, std::function<void()> no) {
    const auto answer = [self = Ref(this)](std::function<void()> call) {
        return [=] {
            if (self) call();
        };
    };
    const std::string text = kuJsonTable::getLocalData("Account_Lang", question);
    if (title)
        title->OpenPopupMessageYesNo(text, answer(std::move(yes)), answer(std::move(no)));
    else
        Hub().OpenPopupMessageYesNo(text, answer(std::move(yes)), answer(std::move(no)));
}

void SignIn::Tell(const std::string& text, std::function<void()> next) {
    title ? title->OpenPopupMessage(text, std::move(next)) : Hub().OpenPopupMessage(text, std::move(next));
}

void SignIn::Done(std::function<void()> next) {
    requests[way].tied = true;
    Tell(kuJsonTable::getLocalData("Account_Lang", "ACCOUNT_CONNECT_3"), std::move(next));
}

void SignIn::Fail() {
    attempt++;  // an answer that still comes is ignored
    ShowWaiting(false);
    if (title) title->ShowCreateCanvas();
    Tell(kuJsonTable::getLocalData("OS_error_Lang", ErrorCode::SignInFailed));
}
