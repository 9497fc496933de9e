/// A popup, and the stack of all open ones. The front one has the dark backdrop behind it and answers to the back key.
#pragma once

#include "engine/core/Tween.h"

class PopUpController : public Component {
public:
    /// Springs in. `closed` is called once it has been closed again.
    void OpenPopup(std::function<void()> closed = {});
    void OpenPopupImmediately();
    /// An open one that has something new to say.
    void ComeForward();
    /// Shown, and not closing already.
    bool IsOpen() const { return object().OwnActive() && !closing; }
    /// Cross and back key. Popups that have something to clean up do so first and then call this one.
    virtual void OnClose() { ClosePopup(); }
    /// The game closes it, not the player.
    virtual void Withdraw() { ClosePopup(); }
    /// Hides it at once; it leaves the stack, calls back and lets the next due popup open a tenth of a second apart.
    void ClosePopup();
    /// Hides it without taking it off the stack, for one that is shown again.
    void ClosePopup2();
    /// Presses its cross and is gone when this returns.
    void ClosePopupImmediatly();

    // ---- All popups
    /// Popups that were destroyed with their scene don't count.
    static bool IsAnyOpen();
    /// The back key: false when there is no popup for it.
    static bool CloseFrontPopup();
    /// Closes them from the front to the back.
    static void CloseAllPopup();
    /// Forgets them, as a new scene does.
    static void Reset();

    static Ref<PopUpController> curOpenPopup;                  // the front one
    static std::vector<Ref<PopUpController>> openedPopupList;  // in the order in which they were opened

protected:
    std::function<void()> cb;  // when it has been closed
    Maybe<Object> btnX;        // the cross; the back key only closes what shows one
    bool closing = false;      // it still stands in the list for a moment

private:
    void Enter();
    void StandInFront();
    void SpringIn();
    static void UpdateOpenedPopup(PopUpController* closed);

    Tween opening;

    NAMES(PopUpController, btnX, OnClose, ClosePopup2, ClosePopupImmediatly)
};
