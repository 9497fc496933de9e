/*
 * Fills the settings page from the stored state and carries out what the user changes there.
 * Opening the page and a finished sign-in both lead to Refresh, which passes the stored switches
 * through the same handlers that a change uses, then renews the texts and the account buttons. The
 * mute flags are statics of GameSoundController, so they hold even while no such controller
 * exists. Created must have added the SignIn component before an account button can be used.
 */
#include "game/home/Setting.h"

#include "engine/services/Desktop.h"
#include "game/api/Gifts.h"
#include "game/api/NetworkManager.h"
#include "game/core/kuJsonTable.h"
#include "game/core/kuUtil.h"
#include "game/core/ScreenParts.h"
#include "game/home/Languages.h"
#include "game/lobby/GameSoundController.h"
#include "game/lobby/MainUIManager.h"
#include "game/onboarding/SignIn.h"
#include "game/records/Account.h"
#include "game/records/Mail.h"
#include "game/shop/GiftBox.h"

using Controller = GameSoundController;
namespace Data = VX::Data;

namespace {

std::string Words(const TableKey& key) { return kuJsonTable::getLocalData("Setting_Lang", key); }

/// Terms and privacy policy come from the club server, in the user's language.
void OpenWebPage(const char* name) {
    // With the name "privacy" and a language code of "en", the address ends in
    // /privacy?language=en.
    Desktop::OpenAddress(NetworkManager::_addrGameServer + "/" + name + "?language=" + kuJsonTable::getLocalCode());
}

}  // namespace

void Setting::Created() {
    signIn = object().Add<SignIn>();
    // The sign-in reports back here, so that the account buttons change without reopening the
    // page.
    signIn->successCallback = [this] {
        Data::GiftBox.IncreaseCount(1);  // the club server thanks with a gift
        Refresh();
    };
    inputCode->OnChange([this](const std::string& code) { SetShown(inputCodeHint, code.empty()); });
}

void Setting::Open(bool attachBG) {
    PageBase::Open(attachBG);
    Hub().TopPanelBackToSmallLogoSetting();  // home's large logo would cover the title
    Refresh();
}

void Setting::Close() {
    PageBase::Close();
    Hub().TopUIFirstSetting();
}

void Setting::Shown() { MainUIManager::ShowTabs(false); }
void Setting::Hidden() { MainUIManager::ShowTabs(true); }

void Setting::Refresh() {
    OnMusic(!Controller::MuteMusic);
    OnSound(!Controller::MuteSound);
    // The voice flags mean muted when true, in spite of their names. One unmuted flag is enough to
    // turn the switch on, and OnVoice then writes that one state to all three.
    OnVoice(!Controller::VoiceSound || !Controller::VoiceShotSound || !Controller::VoiceShotSuccessSound);
    OnVibration(kuUtil::IsVibrateOn());
    InitAccountConnect();

    textCurLanguage->Set(LanguageName(kuJsonTable::getLocalCode()));
    textVoiceChangeLanguage->Set(LanguageName(kuJsonTable::getLocalVoiceCode()));
    // The device's memory decides on the quality, so there is nothing to choose.
    textCurQuality->Set(Words(Format("GRAPHICS_{0:D2}", Preferences::Int("QUALITY_LEVEL", 1) + 1)));
    // Support reads these digits, whatever the language.
    txtID->Set(Format(Words("ID_WHAT"), Data::Account.CSCode));
    CSCodeContact->Set(Format(Words("VERSION_WHAT"), gameVersion) + "\n" + Words("CS_EMAIL"));
    // Codes can be entered only while code_state is 1; with another value the whole panel is
    // hidden.
    panelCouponCode->SetActive(Data::Account.code_state == 1);
    inputCode->Set("");
}

// ---------------------------------------------------------------- Switches

void Setting::OnMusic(bool on) {
    btnMusic->SetSilently(on);
    // There may be no sound controller. The flag is still set then, and only the direct stop or
    // start is left out.
    auto* sounds = Find<Controller>();
    if (sounds && !on) sounds->OnMusicOff();  // first, since a call has no effect once the music is muted
    Controller::MuteMusic = !on;
    if (sounds && on) sounds->OnMusicOn();
}

void Setting::OnSound(bool on) {
    btnSound->SetSilently(on);
    Controller::MuteSound = !on;
}

void Setting::OnVoice(bool on) {
    btnVoice->SetSilently(on);
    Controller::VoiceSound = Controller::VoiceShotSound = Controller::VoiceShotSuccessSound = !on;
}

void Setting::OnVibration(bool on) {
    btnVibration->SetSilently(on);
    on ? kuUtil::VibrateOn() : kuUtil::VibrateOff();
}

// ---------------------------------------------------------------- Languages and pages

void Setting::OnLanguage() { Hub().Open<LanguagePopup>(); }
void Setting::OnVoiceChange() { Hub().Open<PopupVoiceSelect>(); }

void Setting::OnPrivacyPolicy() { OpenWebPage("privacy"); }
void Setting::OnTermsAndConditions() { OpenWebPage("terms"); }

// ---------------------------------------------------------------- The account

void Setting::InitAccountConnect() {
    const struct {
        const Ref<Button>& button;
        SignIn::Way way;
        const char* label;
    } ways[] = {{btnFacebook, SignIn::Facebook, "LOGIN_FB"},
                {btnApple, SignIn::Apple, "SIGNIN_APPLE"},
                {btnGoogle, SignIn::Google, "LOGIN_GOOGLE"}};
    bool tied = false, offered = false;
    for (const auto& [button, way, label] : ways) {
        const bool done = SignIn::IsTied(way), exists = SignIn::providers[way] != nullptr;
        // Apple counts here too, although its button stays hidden, so a user tied that way can
        // still log out.
        tied |= done;
        offered |= exists;
        // A tied way keeps its button, but it can't be pressed and takes the LOGINED text.
        button->SetInteractable(!done);
        SetShown(button, exists && way != SignIn::Apple);
        for (Text* text : button->object().AllBelow<Text>()) text->Set(Words(done ? "LOGINED" : label));
    }
    btnLogout->SetInteractable(tied);
    // A tied account keeps the panel visible even where no provider exists.
    panelProviders->SetActive(offered || tied);
}

void Setting::OnLoginFacebook() { signIn->OnClickFacebookLogin(); }
void Setting::OnSignUpGoogle() { signIn->OnClickGoogleLogin(); }

/// Forgets the account on this device. Signing in with the same provider brings the club back.
void Setting::OnLogout() {
    // Nothing happens until the user agrees. DeleteAll also removes what other code keeps in
    // Preferences, such as QUALITY_LEVEL and RATE_US, so a value that must survive a logout can't
    // live there.
    Hub().OpenPopupMessageYesNo(Words("LOGOUT_DESC"), [] {
        if (const auto& provider = SignIn::providers[SignIn::Facebook]) provider->SignOut();
        Tween::KillAll();
        Preferences::DeleteAll();
        NetworkManager::_sessionKey.clear();  // or the user would still be reminded of his games
        NetworkManager::RestartClient();
    });
}

void Setting::OnConfirmInputCode() {
    VX::Http::GiftBox::GetCodeGift(inputCode->Get(), Bind(this, [this](int errorCode) {
                                       // A positive number is a failure: the code stays in the
                                       // field, so that the user can correct it.
                                       if (errorCode > 0) return;
                                       inputCode->Set("");
                                       Hub().DelayMessage(Words("POP_GET_CODE_GIFT_1"), {}, true, 0.1f);
                                   }));
}

void Setting::OnCopyID() {
    // Copies the bare code, without the words that txtID shows around it.
    Desktop::CopyText(Data::Account.CSCode);
    Hub().OpenPopupMessage(Words("COPY_POP_DES_1"));
}
