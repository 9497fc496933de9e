/// The settings: what is heard, the languages, the account and gift codes.
#pragma once

#include "engine/canvas/Controls.h"
#include "game/core/PageBase.h"

// The header names this class only inside a Ref, so the declaration is enough here; code that
// reaches into it needs the full definition.
class SignIn;

// A page with four switches, each drawn from the same five parts: two buttons that lie on each
// other, an on and an off image, and a background. One helper, SetButtonState, takes such a set
// and the state.
class Setting : public PageBase {
public:
    // A default argument goes by the type the call is made through, not by the override that runs,
    // so this one counts only for calls through a Setting.
    void Open(bool attachBG = true) override;
    void Close() override;

    // ---- Switches
    void OnMusicOff();
    // Each switch has one handler per direction instead of a toggle, to match its two buttons.
    void OnMusicOn();
    void OnSoundOff();
    void OnSoundOn();
    void OnVoiceOff();
    void OnVoiceOn();
    void OnVibrationOff();
    void OnVibrationOn();

    // ---- Languages
    void OnLanguage();
    void OnVoiceChange();
    // The only public field; the other widgets are private.
    Ref<Text> textVoiceChangeLanguage;

    // ---- The account
    void OnLoginFacebook();
    void OnSignUpGoogle();
    void OnSignUpApple();
    void OnLogout();
    void OnConfirmInputCode();
    void OnCopyID();

    void OnNotices();
    void OnPrivacyPolicy();
    void OnTermsAndConditions();
    void OnOpenQualitySetup();

private:
    // Private overrides: the base class reaches them by virtual call, while a caller that holds a
    // Setting can't call them.
    void Created() override;
    void Shown() override;
    void Hidden() override;
    void Refresh();
    void InitAccountConnect();
    /// The two buttons of a switch lie on each other, and the one that would change its state is seen.
    void SetButtonState(const Ref<Button>& activeButton, const Ref<Button>& inactiveButton, const Ref<Object>& onImg,
                        const Ref<Object>& offImg, const Ref<Image>& bgImg, bool isOn) const;

    Ref<SignIn> signIn;
    std::string selectBg, unSelectBg;
    // One background per switch; the images and buttons below complete the sets.
    Ref<Image> musicBg, soundBg, vibrationBg, voiceBG;
    Ref<Object> musicOnImg, musicOffImg, soundOnImg, soundOffImg, vibrationOnImg, vibrationOffImg, voiceOnImg,
        voiceOffImg;
    Ref<Button> btnMusicOn, btnMusicOff, btnSoundOn, btnSoundOff, btnVoiceOn, btnVoiceOff, btnVibrationOn,
        btnVibrationOff;
    Ref<Object> panelProviders, panelCouponCode;
    Ref<Button> btnFacebook, btnGoogle, btnApple, btnLogout;
    Ref<Text> textCurLanguage, textCurQuality, CSCodeContact;
    Ref<Input> inputCode;
    Ref<Text> inputCodeHint;

    // Holds the handlers and all the fields except signIn.
    NAMES(Setting, selectBg, unSelectBg, musicBg, soundBg, vibrationBg, voiceBG, musicOnImg, musicOffImg, soundOnImg,
          soundOffImg, vibrationOnImg, vibrationOffImg, voiceOnImg, voiceOffImg, btnMusicOn, btnMusicOff, btnSoundOn,
          btnSoundOff, btnVoiceOn, btnVoiceOff, btnVibrationOn, btnVibrationOff, panelProviders, panelCouponCode,
          btnFacebook, btnGoogle, btnApple, btnLogout, textCurLanguage, textVoiceChangeLanguage, textCurQuality,
          CSCodeContact, inputCode, inputCodeHint, OnMusicOff, OnMusicOn, OnSoundOff, OnSoundOn, OnVoiceOff, OnVoiceOn,
          OnVibrationOff, OnVibrationOn, OnLanguage, OnVoiceChange, OnLoginFacebook, OnSignUpGoogle, OnSignUpApple,
          OnLogout, OnConfirmInputCode, OnCopyID, OnNotices, OnPrivacyPolicy, OnTermsAndConditions, OnOpenQualitySetup)
};
