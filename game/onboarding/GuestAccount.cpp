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
    const std::string nick = MakeGuestNick(refusedNicks > 0);
    VX::Data::Account.lastNick = nick;
    Account::Create(nick, Bind(this, &Title::OnCreateGuestReply));
}

std::string Title::MakeGuestNick(bool rare) {
    constexpr std::string_view words[] = {
        "arch", "bolt", "boom", "buzz", "dash", "dawn", "dunk", "dusk", "echo", "fast", "fire", "five", "fizz", "glow",
        "gold", "hoop", "iron", "jade", "jump", "leap", "loud", "mint", "moon", "neon", "nova", "onyx", "rise", "ruby",
        "rush", "snap", "soar", "spin", "tide", "volt", "wave", "wild", "wind", "wink", "zest", "zoom"};
    constexpr std::string_view vowels = "aeiou", consonants = "dfklmnrstvz", digits = "0123456789";
    std::string nick = "TEAM";
    if (rare)
        for (const std::string_view letters : {vowels, consonants, vowels, digits}) nick += RandomPick(letters);
    else
        nick += words[size_t(::Random::Int(0, int(std::size(words))))];
    for (const std::string_view number : {digits.substr(0, 6), digits}) nick += RandomPick(number);  // as on a shirt
    return nick;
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
