/// A page over the lobby, as large as the screen, and the stack of all open ones. Pages with work of their own at
/// opening and closing override both and call these.
#pragma once

#include "engine/core/Tween.h"

class PageBase : public Component {
public:
    /// Comes in from the side; with `attachBG` the lobby's background stands behind it.
    virtual void Open(bool attachBG = true);
    virtual void Close();
    /// When he goes elsewhere, such as to another tab. Pages on which he arranges something save it first.
    virtual void SaveAndClose() { Close(); }

    // ---- All pages
    static PageBase* Front();
    /// The back key: false when there is no page for it.
    static bool CloseFront();
    /// Saves and closes them from the front to the back; false when one stays open or fails.
    static bool CloseAll();
    /// Forgets them, as a new scene does.
    static void ResetPages();

private:
    static std::vector<Ref<PageBase>> opened;
    Tween coming;
    bool bAttachBG = false;

    NAMES(PageBase, Close)
};
