#include "game/core/MessagePopup.h"

#include "game/core/GameSound.h"
#include "game/core/ScreenTexts.h"

void MessagePopup::Open(std::function<void()> ok, std::function<void()> cancel) {
    onOkCallback = std::move(ok);
    onCancelCallback = std::move(cancel);
    OpenPopup();
    kuUtil::SetAllTextWithLang(object());
}

void MessagePopup::SetInfo(const std::string& text, int kindBtn, std::function<void()> ok,
                           std::function<void()> cancel) {
    kuUtil::SetAllTextWithLang(object());
    onOkCallback = std::move(ok);
    onCancelCallback = std::move(cancel);
    if (kindBtn < Ok || kindBtn > NoButtons) return;
    const bool full = kindBtn == NoButtons;
    const Ref<Text>& message = full ? messageFullTxt : messageTxt;
    if (message) message->Set(text);
    if (messageTxt) messageTxt->object().SetActive(!full);
    if (messageFullTxt) messageFullTxt->object().SetActive(full);
    if (btnOk) btnOk->SetActive(kindBtn == Ok);
    if (btnOkCacel) btnOkCacel->SetActive(kindBtn == YesNo);
}

void MessagePopup::SetInfoNoBtns(const std::string& title, const std::string& text) {
    if (btnOk) btnOk->SetActive(false);
    if (btnOkCacel) btnOkCacel->SetActive(false);
    if (titleTxt) titleTxt->Set(title);
    if (messageFullTxt) messageFullTxt->Set(text);
}

void MessagePopup::SetBtnOkName(const std::string& name) {
    auto* label = btnOk ? btnOk->GetBelow<Text>() : nullptr;
    if (label) label->Set(name);
}

void MessagePopup::SetBtnYesNoName(const std::string& yes, const std::string& no) {
    if (txtYesNo_Yes) txtYesNo_Yes->Set(yes);
    if (txtYesNo_No) txtYesNo_No->Set(no);
}

void MessagePopup::Answer(std::function<void()>& callback) {
    GameSound::Play(GameSound::click);
    cb = std::exchange(callback, nullptr);
    ClosePopup();
}
