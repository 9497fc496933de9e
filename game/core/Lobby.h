/// What popups, pages and rewards need of the screen around them. The lobby's hub derives from it. Title and minigames
/// have none: `Find<Lobby>()` is empty there, and whoever asks does without.
#pragma once

#include "engine/canvas/Element.h"
#include "engine/core/Loop.h"

class Lobby : public Component {
public:
    // ---- The dark backdrop of popups, seen as long as anybody wants it
    /// `force` shows or hides it whatever others want.
    void SetActiveBlackBg(bool active, bool force);
    /// Puts it right behind that popup; without one it waits behind them all, hidden.
    void PutBlackBgBehind(Object* popup);
    /// The same without fading in, for a popup that follows a dark scene.
    void DarkenAtOnce(Object& popup);
    /// The last popup has gone; the backdrop follows within that time.
    void FadeBlackBg(float seconds);

    // ---- The background, which the front page takes along
    void AttachBG(Object& page);
    void RestoreBG();
    /// A page that has taken it along keeps it until it closes.
    void ShowBG(bool on);

    // ---- What goes on
    /// A screen is about to lie over the tabs: a match behind it stands still, see Loop::Hold. The hub lets it go on
    /// again. What lies above them both, such as the balances, moves in real time.
    void HoldMatch() const;
    /// The last popup may have closed: the next one that is due opens.
    virtual void CheckPopup() {}
    /// Another tab is chosen.
    virtual void DestroyExposeScroll() {}
    /// Another tab, or a page such as the settings, lies over whatever is played.
    virtual bool PlaysUnseen() const { return false; }
    /// The gem counter runs to what the account has.
    virtual void MiniUpdateGem() {}

    Maybe<Object> toGem;     // where gems fly to
    Ref<Object> draftScene;  // hats are being opened while it is active

protected:
    Ref<Object> canvasRoot, bgGroup, popupGroup;
    Ref<Element> bgBlack;

private:
    void Darken();

    int refCountBlackBg = 0;
    bool bBGGroupActiveState = true, attached = false, fades = false;

    NAMES(Lobby, toGem, canvasRoot, bgGroup, popupGroup, bgBlack)
};
