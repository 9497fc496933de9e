/// A page over the lobby, as large as the screen, and the stack of all open ones. Pages with work of their own at
/// opening and closing override both and call these.
#pragma once

#include "engine/core/Tween.h"

class PageBase : public Component {
public:
    /// The page comes in from the side; with `attachBG`, the lobby's background stands behind it.
    virtual void Open(bool attachBG = true);
    virtual void Close();
    /// The user presses the page's way back.
    void OnClose();
    /// Is called when the user goes elsewhere, such as to another tab. Pages on which he can arrange something save his
    /// changes first.
    virtual void SaveAndClose() { Close(); }

    // ---- All pages
    static PageBase* Front();
    /// Is called for the back key. False when no page is open.
    static bool CloseFront();
    /// Saves and closes all pages from the front to the back. False when one of them stays open or fails.
    static bool CloseAll();
    /// Forgets all open pages; a new scene calls this.
    static void ResetPages();

private:
    static std::vector<Ref<PageBase>> opened;
    Tween coming;
    bool bAttachBG = false;

    NAMES(PageBase, Close, OnClose)
};
