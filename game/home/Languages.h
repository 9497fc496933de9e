/// The language of all texts and that of the announcer, each chosen from a list.
#pragma once

#include "engine/canvas/Element.h"
#include "game/core/PopUpController.h"

/// The name of a language in that language.
std::string LanguageName(const std::string& code);

class LanguageList : public Component {
public:
    void Show(const std::string& code);
    /// The game begins anew from the title, where every text is loaded. A match that is on goes on afterwards.
    void OnClick();

private:
    std::string localCode;
    Ref<Text> text;
    Ref<Object> current;

    NAMES(LanguageList, text, current, OnClick)
};

class LanguagePopup : public PopUpController {
    void Shown() override;

    std::vector<Ref<LanguageList>> rows;

    NAMES(LanguagePopup, rows)
};

class VoiceList : public Component {
public:
    void Show(const std::string& code);
    /// The announcer speaks this language from his next line on.
    void OnClick();

private:
    std::string Localcode;
    Ref<Text> txt;
    Ref<Object> current;

    NAMES(VoiceList, txt, current, OnClick)
};

class PopupVoiceSelect : public PopUpController {
    void Shown() override;

    std::vector<Ref<VoiceList>> rows;

    NAMES(PopupVoiceSelect, rows)
};
