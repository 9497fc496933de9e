/// The settings: what is heard, the languages, the account and gift codes.
#pragma once

#include "engine/canvas/Controls.h"
#include "game/core/PageBase.h"

class SignIn;

class Setting : public PageBase {
public:
    void Open(bool attachBG = true) override;
    // Gives the top panel back to the hub, which Open had switched to the small logo.
    void Close() override;

    // ---- Switches
    void OnMusic(bool on);
    void OnSound(bool on);
    // One switch stands for three mute flags, which can't be set apart here.
    void OnVoice(bool on);
    void OnVibration(bool on);

    // ---- Languages
    void OnLanguage();
    // The voices have a language of their own, apart from that of the texts.
    void OnVoiceChange();
    Ref<Text> textVoiceChangeLanguage;

    // ---- The account
    void OnLoginFacebook();
    void OnSignUpGoogle();
    void OnSignUpApple() {}  // its button is never shown
    // Asks first; after a yes it clears the preferences and the session key, then restarts the
    // client.
    void OnLogout();
    void OnConfirmInputCode();
    void OnCopyID();

    void OnPrivacyPolicy();
    void OnTermsAndConditions();

private:
    void Created() override;
    void Shown() override;
    void Hidden() override;
    void Refresh();
    void InitAccountConnect();

    // Added to this page's own object in Created, and therefore absent from NAMES.
    Ref<SignIn> signIn;
    Ref<Toggle> btnMusic, btnSound, btnVoice, btnVibration;
    // The first is shown when a provider exists or an account is tied, the second depends on the
    // account's code_state.
    Ref<Object> panelProviders, panelCouponCode;
    Ref<Button> btnFacebook, btnGoogle, btnApple, btnLogout;
    Ref<Text> textCurLanguage, textCurQuality, txtID, CSCodeContact;
    Ref<Input> inputCode;
    // Visible only while inputCode is empty.
    Ref<Text> inputCodeHint;

    NAMES(Setting, btnMusic, btnSound, btnVoice, btnVibration, panelProviders, panelCouponCode, btnFacebook, btnGoogle,
          btnApple, btnLogout, textCurLanguage, textVoiceChangeLanguage, textCurQuality, txtID, CSCodeContact,
          inputCode, inputCodeHint, OnMusic, OnSound, OnVoice, OnVibration, OnLanguage, OnVoiceChange, OnLoginFacebook,
          OnSignUpGoogle, OnSignUpApple, OnLogout, OnConfirmInputCode, OnCopyID, OnPrivacyPolicy, OnTermsAndConditions)
};
