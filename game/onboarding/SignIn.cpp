#include "game/onboarding/SignIn.h"

#include "engine/services/Preferences.h"
#include "game/api/Account.h"
#include "game/api/NetworkManager.h"
#include "game/core/GameSound.h"
#include "game/core/kuJsonTable.h"
#include "game/onboarding/Title.h"

using namespace VX::Http::Account;

namespace {

struct {
    const char* mark;  // this device's club is tied
    VX::Http::Operation<std::string> check, get, create, link;
} constexpr requests[] = {{"FacebookLogin", CheckFacebookId, GetFacebookId, CreateWithFacebookId, SetFacebookId},
                          {"GoogleLogin", CheckGoogleId, GetGoogleId, CreateWithGoogleId, SetGoogleId},
                          {"AppleLogin", CheckAppleId, GetAppleId, CreateWithAppleId, SetAppleId}};

}  // namespace

void SignIn::Created() {
    title = object().GetAbove<Title>();
    if (title) messagePopup = title->msgPopup;
    const Ref<Object> buttons[] = {btnFacebook, btnGoogle, btnApple};
    for (size_t i = 0; i < providers.size(); i++)
        if (buttons[i]) buttons[i]->SetActive(providers[i] != nullptr);
    if (panelProviders)
        panelProviders->SetActive(std::ranges::any_of(providers, [](auto& one) { return one != nullptr; }));
}

void SignIn::Begin(Way chosen) {
    GameSound::Play(GameSound::click);
    way = chosen;
    if (!title) return Start();
    title->HideCreateCanvas();
    title->ShowServiceAgreement([self = Ref(this)] {
        if (self) self->Start();
    });
}

void SignIn::Start() {
    if (!providers[way]) return Fail();
    providers[way]->SignIn([self = Ref(this)](const std::string& received) {
        if (!self) return;
        if (received.empty()) return self->Fail();
        self->token = received;
        requests[self->way].check(received, self->Then([=](const Json& data) { self->OnCheck(data.Has("nick")); }));
    });
}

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

void SignIn::BeginNew(bool besideOld) {
    (besideOld ? requests[way].create : requests[way].get)(token, Then([this](const Json&) {
                                                               Done([self = Ref(this)] {
                                                                   if (self && self->title) self->title->OnCreate();
                                                               });
                                                           }));
}

void SignIn::GiveUp() {
    providers[way]->SignOut();
    if (title) title->ShowCreateCanvas();
}

VX::Http::HttpResponseCallback SignIn::Then(std::function<void(const Json& data)> next) {
    return Bind(this, [this, next = std::move(next)](int code, const Json& data) {
        if (code > 0) return Fail();
        if (!title || !title->CheckError(code, data)) next(data);
    });
}

void SignIn::Ask(const char* question, std::function<void()> yes, std::function<void()> no) {
    const auto answer = [self = Ref(this)](std::function<void()> call) {
        return [=] {
            if (self) call();
        };
    };
    messagePopup->Open();
    messagePopup->SetInfo(kuJsonTable::getLocalData("Account_Lang", question), MessagePopup::YesNo,
                          answer(std::move(yes)), answer(std::move(no)));
}

void SignIn::Done(std::function<void()> next) {
    Preferences::Set(requests[way].mark, 1);
    messagePopup->Open();
    messagePopup->SetInfo(kuJsonTable::getLocalData("Account_Lang", "ACCOUNT_CONNECT_3"), MessagePopup::Ok,
                          std::move(next));
}

void SignIn::Fail() {
    if (title) title->ShowCreateCanvas();
    messagePopup->Open();
    messagePopup->SetInfo(kuJsonTable::getLocalData("OS_error_Lang", ErrorCode::SignInFailed), MessagePopup::Ok);
}
