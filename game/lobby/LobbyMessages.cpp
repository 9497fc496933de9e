/*
 * Puts messages, questions and errors in front of the user, and keeps touches away while the game
 * is loading. Say fills a popup that may already be open, and most message methods differ only in
 * the popup and buttons they hand it; tips skip it, as they have no answers to keep. The loading
 * half works on one panel, whose active state is what IsLoading reads, and on two timers,
 * loadingFade and seqBadwifi. ShowBlockTouch kills both before ShowLoading starts them anew, and
 * HideLoading kills them for good.
 */
#include "engine/canvas/Motions.h"
#include "game/api/NetworkManager.h"
#include "game/core/kuJsonTable.h"
#include "game/lobby/MainUIManager.h"

namespace {

/// One popup serves all messages: a second message takes the place of the first, and the user closes the popup only
/// once.
MessagePopup& Bring(MessagePopup& popup) {
    popup.IsOpen() ? popup.ComeForward() : popup.Open();
    return popup;
}

MessagePopup* Say(MessagePopup& popup, const std::string& text, int buttons, std::function<void()> ok = {},
                  std::function<void()> cancel = {}) {
    // Either answer to the new message first runs the callback still owed to the one it replaces,
    // or whoever waits for that would never hear. The same text shown again isn't chained, so a
    // repeated message doesn't run its callback twice. This has to happen before SetInfo is given
    // the new callbacks.
    if (popup.IsOpen() && !popup.Says(text) && popup.Unanswered())
        for (auto* answer : {&ok, &cancel})
            *answer = [first = popup.Unanswered(), then = std::move(*answer)] {
                first();
                if (then) then();
            };
    Bring(popup).SetInfo(text, buttons, std::move(ok), std::move(cancel));
    // Hidden for every message that comes through here; OpenPopupMessage sets it again afterwards
    // from its own argument.
    popup.ShowClose(false);
    return &popup;
}

}  // namespace

// ---------------------------------------------------------------- Messages

void MainUIManager::OpenPopupMessage(const std::string& text, std::function<void()> ok, bool showClose) {
    Say(Get<MessagePopup>("messagePopup"), text, MessagePopup::Ok, std::move(ok))->ShowClose(showClose);
}

MessagePopup* MainUIManager::OpenPopupMessageYesNo(const std::string& text, std::function<void()> yes,
                                                   std::function<void()> no) {
    return Say(Get<MessagePopup>("messagePopup"), text, MessagePopup::YesNo, std::move(yes), std::move(no));
}

MessagePopup* MainUIManager::OpenPopupMessageYesNo01(const std::string& text, std::function<void()> yes,
                                                     std::function<void()> no) {
    return Say(Get<MessagePopup>("messagePopup_01"), text, MessagePopup::YesNo, std::move(yes), std::move(no));
}

void MainUIManager::OpenPopupTip(const std::string& title, const std::string& text) {
    Bring(Get<MessagePopup>("popupTip")).SetInfoNoBtns(title, text);
}

void MainUIManager::OpenPopupTip2(const std::string& title, const std::string& text) {
    Bring(Get<MessagePopup>("popupTip2")).SetInfoNoBtns(title, text);
}

void MainUIManager::OpenPopupNotice(const std::string& title, const std::string& text) {
    MessagePopup* popup = Say(Get<MessagePopup>("popupNotice"), text, MessagePopup::Ok);
    popup->SetTitle(title);
}

void MainUIManager::DelayMessage(const std::string& text, std::function<void()> ok, bool showClose, float seconds) {
    // Text and callback are captured as copies, since the caller's references may be gone when the
    // timer fires.
    AfterReal(seconds, [=, self = Ref(this)] {
        if (self) self->OpenPopupMessage(text, ok, showClose);
    });
}

// ---------------------------------------------------------------- Errors

void MainUIManager::ShowErrorPopup(int code, std::function<void()> onOk) {
    if (code == ErrorCode::GemsShort) {
        // The loading panel would catch the taps meant for the question. The caller's onOk isn't
        // used on this path.
        HideLoading();
        return OfferShop(code);
    }
    // These two codes end in a restart, whatever callback the caller passed. The restart doesn't
    // depend on the lobby, so it runs even when self is gone.
    if (code == ErrorCode::SessionEnded || code == ErrorCode::OldVersion)
        onOk = [self = Ref(this)] {
            if (self) self->ShowLoading(true);
            NetworkManager::RestartClient();
        };
    OpenPopupMessage(kuJsonTable::getLocalData("OS_error_Lang", code), std::move(onOk));
}

// ---------------------------------------------------------------- Loading

namespace {
constexpr float unseen = 0.001f;  // invisible, but it still catches touches
}

/// Does nothing while the user is being asked whether to try again. His answer brings the loading screen back.
void MainUIManager::ShowLoading(bool setBadWifi) {
    if (const Ref<Object> message = Place("messagePopup"); message && message->OwnActive()) {
        const auto& popup = Get<MessagePopup>("messagePopup");
        if (popup.IsOpen() && popup.Says(kuJsonTable::getLocalData("OS_error_Lang", ErrorCode::ConnectionLost))) return;
    }
    // Each failed try calls this again. The notice of a bad connection mustn't start anew then, or it would never
    // appear.
    const bool tells = seqBadwifi.Running() || panelLoadingBadWifi->OwnActive();
    // `tells` has to be read before ShowBlockTouch, which kills the timer and hides the notice.
    // With a first call at 0 s and a retry at 2 s, the notice still comes at 3 s, not at 5 s. If a
    // hide is pending, the old wait counts as over and everything starts afresh.
    if (setBadWifi && tells && IsLoading() && !hideWhenFree) return;
    ShowBlockTouch();
    constexpr float patience = 0.4f;
    // A panel that was hidden stays unseen for 0.4 s and is fully visible at 0.6 s, so a quick
    // answer passes without a flicker.
    loadingFade = Sequence().Wait(patience).Then(FadeTo(panelLoading.Get(), 1, 0.2f)).Real();
    if (setBadWifi)
        seqBadwifi = AfterReal(3, [self = Ref(this)] {
            if (self) self->ShowBadwifi();
        });
}

void MainUIManager::ShowBlockTouch() {
    hideWhenFree = false;
    seqBadwifi.Kill();
    loadingFade.Kill();
    // Has to come before SetActive, after which IsLoading is true. A panel that is already up
    // keeps its alpha, so a second call doesn't make it blink.
    if (!IsLoading()) panelLoading->SetAlpha(unseen);
    panelLoading->object().SetActive(true);
    panelLoadingBadWifi->SetActive(false);
}

void MainUIManager::SetLoadingAlpha(float alpha) {
    // A fade still running would overwrite this alpha.
    loadingFade.Kill();
    panelLoading->SetAlpha(alpha);
}

void MainUIManager::ShowBadwifi() {
    SetLoadingAlpha(1);
    panelLoading->object().SetActive(true);
    panelLoadingBadWifi->SetActive(true);
}

void MainUIManager::HideLoading() {
    hideWhenFree = NetworkManager::IsPurchaseProcessing();  // touches stay blocked until an advert has ended
    // The timers go on in this case, and only the wish to hide is kept; the next ShowBlockTouch
    // drops it.
    if (hideWhenFree) return;
    // Left running, this timer would call ShowBadwifi and bring the panel back after it was
    // hidden.
    seqBadwifi.Kill();
    loadingFade.Kill();
    panelLoading->object().SetActive(false);
    panelLoadingBadWifi->SetActive(false);
}
