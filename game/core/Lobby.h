/// What popups, pages and rewards need of the screen around them. The lobby's hub derives from it. Title and minigames
/// have none: `Find<Lobby>()` is empty there, and callers have to do without it.
#pragma once

#include "engine/canvas/Element.h"
#include "engine/core/Loop.h"

class Lobby : public Component {
public:
    // ---- The dark backdrop of popups, shown as long as anything needs it
    /// `force` shows or hides it regardless of what else needs it.
    void SetActiveBlackBg(bool active, bool force);
    /// Puts it right behind that popup; without one it waits behind them all, hidden.
    void PutBlackBgBehind(Object* popup);
    /// The same without fading in, for a popup that follows a dark scene.
    void DarkenAtOnce(Object& popup);
    /// Is called when the last popup has gone. The backdrop fades out within that time.
    void FadeBlackBg(float seconds);

    // ---- The background, which the front page takes along
    void AttachBG(Object& page);
    void RestoreBG();
    /// Shows or hides the background. A page that has taken it along keeps it until the page closes.
    void ShowBG(bool on);

    // ---- What goes on
    /// Is called when a screen is about to cover the tabs: a match behind it stands still, see Loop::Hold, until the
    /// hub lets it go on. Things above both, such as the balances, move in real time.
    void HoldMatch() const;
    /// The last popup may have closed: the next one that is due opens.
    virtual void CheckPopup() {}
    /// Another tab is chosen.
    virtual void DestroyExposeScroll() {}
    /// Whether another tab, or a page such as the settings, covers the match or game that is being played.
    virtual bool PlaysUnseen() const { return false; }
    /// The gem counter runs to what the account has.
    virtual void MiniUpdateGem() {}

    Maybe<Object> toGem;     // where gems fly to
    Ref<Object> draftScene;  // active while hats are being opened

protected:
    Ref<Object> canvasRoot, bgGroup, popupGroup;
    Ref<Element> bgBlack;

private:
    void Darken();

    int refCountBlackBg = 0;
    bool bBGGroupActiveState = true, attached = false, fades = false;

    NAMES(Lobby, toGem, canvasRoot, bgGroup, popupGroup, bgBlack)
};
