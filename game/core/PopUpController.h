/// A popup, and the stack of all open ones. The front one has the dark backdrop behind it and answers to the back key.
#pragma once

#include "engine/core/Tween.h"

class PopUpController : public Component {
public:
    /// Lets the popup spring in. `closed` is called once it has been closed again.
    void OpenPopup(std::function<void()> closed = {});
    void OpenPopupImmediately();
    /// Brings a popup that is already open to the front, since it shows something new.
    void ComeForward();
    /// Shown, and not closing already.
    bool IsOpen() const { return object().OwnActive() && !closing; }
    /// Is called by the cross and the back key. Popups that have something to clean up do so first and then call this
    /// one.
    virtual void OnClose() { ClosePopup(); }
    /// Is called when the game closes the popup, not the player.
    virtual void Withdraw() { ClosePopup(); }
    /// Hides the popup at once. Then, a tenth of a second apart, it leaves the stack, calls back, and lets the next
    /// popup that is due open.
    void ClosePopup();
    /// Hides the popup but keeps it on the stack, since it will be shown again.
    void ClosePopup2();
    /// Presses the popup's cross. The popup is gone when this returns.
    void ClosePopupImmediatly();

    // ---- All popups
    /// Popups that were destroyed with their scene don't count.
    static bool IsAnyOpen();
    /// Is called for the back key. False when there is no popup that it could close.
    static bool CloseFrontPopup();
    /// Closes all popups from the front to the back.
    static void CloseAllPopup();
    /// Forgets all open popups; a new scene calls this.
    static void Reset();

    static Ref<PopUpController> curOpenPopup;                  // the front one
    static std::vector<Ref<PopUpController>> openedPopupList;  // in the order in which they were opened

protected:
    std::function<void()> cb;  // when it has been closed
    Maybe<Object> btnX;        // the cross; the back key only closes popups that show one
    bool closing = false;      // hidden, but still in the list for a moment

private:
    void Enter();
    void StandInFront();
    void SpringIn();
    static void UpdateOpenedPopup(PopUpController* closed);

    Tween opening;

    NAMES(PopUpController, btnX, OnClose, ClosePopup2, ClosePopupImmediatly)
};
