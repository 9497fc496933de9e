/// A message with one button, a question with two, or a long text without any.
///
///     popup->Open();
///     popup->SetInfo(text, MessagePopup::YesNo, [=] { ... });
#pragma once

#include "game/core/PopUpController.h"
#include "game/core/ScreenParts.h"

class MessagePopup : public PopUpController {
public:
    enum Buttons { Ok, YesNo, NoButtons };

    void Open(std::function<void()> ok = {}, std::function<void()> cancel = {});
    /// Puts the buttons' usual labels back. One of the answers is called when the popup has closed.
    void SetInfo(const std::string& text, int kindBtn, std::function<void()> ok = {},
                 std::function<void()> cancel = {});
    /// Shows a help text, with a row for each paragraph.
    void SetInfoNoBtns(const std::string& title, const std::string& text);
    void SetTitle(const std::string& title) { Put(titleTxt, title); }
    void SetBtnOkName(const std::string& name);
    void SetBtnYesNoName(const std::string& yes, const std::string& no);
    void ShowClose(bool on) { SetShown(btnX, on); }

    void OnOkRelease() { Answer(onOkCallback); }
    void OnCancelRelease() { Answer(onCancelCallback); }
    /// Back key and cross both mean "no".
    void OnClose() override { OnCancelRelease(); }

    /// The answer that counts when the popup is replaced before the player has answered: the only button, or "no" to a
    /// question. Otherwise a purchase could stay half done, and a lost request would never be sent again.
    const std::function<void()>& Unanswered() const;
    void Withdraw() override;
    bool Says(const std::string& text) const { return messageTxt && messageTxt->Get() == text; }

private:
    void Answer(std::function<void()>& callback);

    Maybe<Text> titleTxt, messageTxt, messageFullTxt, txtYesNo_Yes, txtYesNo_No;
    Maybe<Object> btnOk, btnOkCacel;
    std::vector<Ref<Object>> points;
    std::function<void()> onOkCallback, onCancelCallback;

    NAMES(MessagePopup, titleTxt, messageTxt, messageFullTxt, points, btnOk, btnOkCacel, txtYesNo_Yes, txtYesNo_No,
          OnOkRelease, OnCancelRelease)
};
