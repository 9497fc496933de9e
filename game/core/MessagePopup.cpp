/*
 * Fills a popup with a message, a question or a help text and keeps one callback for each answer.
 * A button doesn't call its callback directly: `Answer` moves it to `cb` and closes the popup.
 * `Withdraw` does the same with a copy of what `Unanswered` chooses.
 */
#include "game/core/MessagePopup.h"

#include <sstream>

#include "game/core/ScreenTexts.h"

void MessagePopup::Open(std::function<void()> ok, std::function<void()> cancel) {
    onOkCallback = std::move(ok);
    onCancelCallback = std::move(cancel);
    OpenPopup();
    kuUtil::SetAllTextWithLang(object());
}

void MessagePopup::SetInfo(const std::string& text, int kindBtn, std::function<void()> ok,
                           std::function<void()> cancel) {
    // This resets the labels, so other names for the buttons have to be set after `SetInfo`.
    kuUtil::SetAllTextWithLang(object());
    onOkCallback = std::move(ok);
    onCancelCallback = std::move(cancel);
    // An unknown kind still replaces both callbacks, but leaves the message and the buttons as
    // they were.
    if (kindBtn < Ok || kindBtn > NoButtons) return;
    const bool full = kindBtn == NoButtons;
    Put(full ? messageFullTxt : messageTxt, text);
    SetShown(messageTxt, !full);
    SetShown(messageFullTxt, full);
    SetShown(btnOk, kindBtn == Ok);
    SetShown(btnOkCacel, kindBtn == YesNo);
}

void MessagePopup::SetInfoNoBtns(const std::string& title, const std::string& text) {
    SetShown(btnOk, false);
    SetShown(btnOkCacel, false);
    SetTitle(title);
    std::istringstream paragraphs(text);
    std::string paragraph;
    // With four points and two lines, the last two rows are hidden; lines beyond the last point
    // aren't shown.
    for (const Ref<Object>& point : points) {
        const bool more = bool(std::getline(paragraphs, paragraph));
        SetShown(point, more);
        if (more) Put(point->GetBelow<Text>(), paragraph);
    }
}

void MessagePopup::SetBtnOkName(const std::string& name) {
    if (btnOk) Put(btnOk->GetBelow<Text>(), name);
}

void MessagePopup::SetBtnYesNoName(const std::string& yes, const std::string& no) {
    Put(txtYesNo_Yes, yes);
    Put(txtYesNo_No, no);
}

const std::function<void()>& MessagePopup::Unanswered() const {
    // A message that also shows its cross can be declined, so it counts as "no".
    const bool onlyOk = btnOk && btnOk->OwnActive() && !(btnX && btnX->OwnActive());
    return onlyOk ? onOkCallback : onCancelCallback;
}

void MessagePopup::Withdraw() {
    if (IsOpen()) cb = Unanswered();
    ClosePopup();
}

void MessagePopup::Answer(std::function<void()>& callback) {
    cb = std::exchange(callback, nullptr);
    ClosePopup();
}
