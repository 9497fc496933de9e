#include "engine/core/Scenes.h"
#include "engine/core/Tween.h"
#include "engine/services/Preferences.h"
#include "engine/services/Secrets.h"
#include "game/api/Account.h"
#include "game/api/NetworkManager.h"
#include "game/core/Chance.h"
#include "game/core/kuJsonTable.h"
#include "game/onboarding/Title.h"
#include "game/people/EmblemPanels.h"
#include "game/records/Account.h"

namespace Account = VX::Http::Account;

namespace {

/// The old club's keys are damaged, so all that the device remembers of it has to go, too. Only the languages are kept.
void ForgetOldClub() {
    Preferences::Clear();
    kuJsonTable::setLocalCode(kuJsonTable::getLocalCode());
    kuJsonTable::setLocalVoiceCode(kuJsonTable::getLocalVoiceCode());
}

}  // namespace

/// The panel after the choice of a crest shows a player in its colours. At the very first start the driver takes half a
/// second to make the shaders for him, so he is drawn once before there is anything to tap.
void Title::PrepareFigure() {
    figure->object().SetActive(true);
    figure->Show(ConfirmSelectTeam::model, 1);
    AfterReal(0.1f, [place = Ref(&figure->object())] {
        if (place) place->Destroy();
    });
}

void Title::ShowCreateCanvas() {
    canvasCreate->SetActive(true);
    // The button grows and shrinks slowly, so that it is noticed.
    Sequence()
        .Then(ScaleTo(btnStart.Get(), glm::vec3(1.03f), 0.8f).With(Ease::InOut))
        .Loops(-1, true)
        .Real()
        .Owner(canvasCreate.Get());
}

void Title::HideCreateCanvas() {
    Tween::KillOf(canvasCreate.Get());
    btnStart->SetScale(1);
    canvasCreate->SetActive(false);
}

void Title::OnCreateGuest() {
    HideCreateCanvas();
    if (!Secrets::Damaged().empty()) ForgetOldClub();
    ShowServiceAgreement([self = Ref(this)] {
        if (self) self->CreateGuest();
    });
}

void Title::CreateGuest() {
    const std::string nick = MakeGuestNick();
    VX::Data::Account.lastNick = nick;
    Account::Create(nick, Bind(this, &Title::OnCreateGuestReply));
}

std::string Title::MakeGuestNick() {
    constexpr int length = 6, mostLetters = 4;
    const int letters = ::Random::Int(1, mostLetters + 1);
    std::string rest;
    for (int n = 0; n < length; n++)
        rest += n < letters ? char('a' + ::Random::Int(0, 26)) : char('0' + ::Random::Int(0, 10));
    for (int n = length; n > 1; n--) std::swap(rest[size_t(n) - 1], rest[size_t(::Random::Int(0, n))]);
    return "TEAM" + rest;
}

void Title::OnCreateGuestReply(int code, const Json& data) {
    constexpr int mostTries = 5;
    if ((code == ErrorCode::NickLength || code == ErrorCode::NickTaken || code == ErrorCode::NickLetters) &&
        ++refusedNicks < mostTries)
        return CreateGuest();
    if (CheckError(code, data)) return;
    bCreateAsGuest = true;
    OnCreate();
}

void Title::OnCreate() {
    // `bFounding` stays set until the players are chosen. If the game is closed before, it goes on with the story.
    NetworkManager::bFounding = true;
    Login();
}

void Title::Login() {
    Account::Login(Bind(this, [this](int code, const Json& data) {
        if (CheckError(code, data)) return;
        if (std::exchange(bCreateAsGuest, false)) Account::EventLog("LOGIN_NONE", Account::bUnique);
        Scenes::LoadInBackground("Story");
    }));
}
