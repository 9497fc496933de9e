/*
 * Fills two lists of languages, one for texts and one for the announcer, and applies the row that
 * the user picks. Each popup hands its codes to its rows, which show the name and mark the current
 * choice. A new text language restarts the client, while a new voice is just stored.
 */
#include "game/home/Languages.h"

#include "game/api/NetworkManager.h"
#include "game/core/kuJsonTable.h"
#include "game/core/ScreenParts.h"
#include "game/home/Setting.h"
#include "game/lobby/BackBtnManager.h"
#include "game/lobby/MainUIManager.h"

namespace {

// A code is both the stored choice and the end of a text key: "DE" is shown with the text
// LANGUAGE_DE.
const std::vector<std::string> written = {"EN", "DE", "FR", "ES", "PT", "IT",    "TR",
                                          "RU", "AR", "KR", "JP", "CN", "CN_OLD"};
const std::vector<std::string> spoken = {"EN", "DE", "FR", "KR", "JP", "CN"};

}  // namespace

std::string LanguageName(const std::string& code) {
    return kuJsonTable::getLocalData("Setting_Lang", "LANGUAGE_" + code);
}

// ---------------------------------------------------------------- Texts

void LanguagePopup::Shown() {
    ShowRows(rows, written, [](LanguageList& row, const auto& code) { row.Show(code); });
}

void LanguageList::Show(const std::string& code) {
    localCode = code;
    text->Set(LanguageName(code));
    current->SetActive(code == kuJsonTable::getLocalCode());
}

void LanguageList::OnClick() {
    Hub().ShowLoading(true);
    PopUpController::CloseFrontPopup();
    if (auto* keys = Find<BackBtnManager>()) keys->object().Destroy();  // the back key mustn't work any more
    // The language changes only after this delay, just before the restart. The code is copied, so
    // the delayed call doesn't need the row.
    After(0.1f, [code = localCode] {
        kuJsonTable::setLocalCode(code);
        Tween::KillAll();
        NetworkManager::RestartClient();
    });
}

// ---------------------------------------------------------------- The announcer

void PopupVoiceSelect::Shown() {
    ShowRows(rows, spoken, [](VoiceList& row, const auto& code) { row.Show(code); });
}

void VoiceList::Show(const std::string& code) {
    Localcode = code;
    txt->Set(LanguageName(code));
    current->SetActive(code == kuJsonTable::getLocalVoiceCode());
}

void VoiceList::OnClick() {
    PopUpController::CloseFrontPopup();
    kuJsonTable::setLocalVoiceCode(Localcode);
    // The settings page shows the voice's name too, but needs the new one only if it has been made
    // already.
    if (Setting* page = Hub().IfMade<Setting>()) page->textVoiceChangeLanguage->Set(LanguageName(Localcode));
}
