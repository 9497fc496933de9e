/// What the player sees of the requests. Whichever screen stands derives from it: the lobby's hub, the title, the
/// making of a club.
///
///     class MainUIManager : public Lobby, public RequestScreen
///
/// While there is none, the client does by itself what the player would have chosen.
#pragma once

#include "engine/Common.h"
#include "game/core/ErrorCode.h"

class RequestScreen {
public:
    /// The newest of these screens; none during the story.
    static RequestScreen* Current();

    /// Touches are blocked until an answer is there. After three seconds `setBadWifi` tells of the bad connection.
    virtual void ShowLoading(bool setBadWifi) = 0;
    virtual void HideLoading() = 0;
    /// Shows the code's text from OS_error_Lang. `onOk` sends a lost request again or leads back to the title. For a
    /// refused request it is empty, and the screen that asked hears of the refusal, too.
    virtual void ShowErrorPopup(int code, std::function<void()> onOk) = 0;

    // ---- The lobby alone

    /// `HttpRequest::_serviceState` is no longer normal.
    virtual void StartCheckServerState() {}
    /// The player was away for more than a minute.
    virtual void ShowOfflineEarning() {}

protected:
    RequestScreen();
    RequestScreen(const RequestScreen&) = delete;
    RequestScreen& operator=(const RequestScreen&) = delete;
    ~RequestScreen();
};
