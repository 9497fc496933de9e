/// The first scene. Every start and restart of the client comes through it: it asks whether the server is ready, and
/// then makes an account, goes on with a club that is being founded, or loads the club and opens the lobby.
#pragma once

#include <deque>

#include "engine/canvas/Controls.h"
#include "engine/core/Routine.h"
#include "engine/core/Workers.h"
#include "game/api/HttpRequest.h"
#include "game/api/RequestScreen.h"
#include "game/core/MessagePopup.h"
#include "game/court_player/Posetion.h"
#include "game/onboarding/StartupPopups.h"
#include "game/people/PlayerFigure.h"

class Title : public Component, public RequestScreen {
public:
    void Started() override;

    // ---- The server's consent (Title.cpp)
    /// First tells of damaged files, so that their user knows why he has to begin anew.
    void CheckAccount();
    void Enter();
    void CheckVersion(std::function<void()> next);
    /// Returns true when a reply is no success: a popup then decides how to go on.
    bool CheckError(int code, const Json& data);

    // ---- A new player (GuestAccount.cpp)
    void OnCreateGuest();
    /// Makes a name for the account. The club gets a better one with its emblem.
    static std::string MakeGuestNick();
    /// Logs in for an account that has no club yet, and goes on with the story.
    void OnCreate();
    void ShowCreateCanvas();
    void HideCreateCanvas();
    void PrepareFigure();

    // ---- A club that exists (LoadingQueue.cpp)
    void OnLoading();

    // ---- Popups (StartupPopups.cpp)
    void OpenPopupMessage(const std::string& text, std::function<void()> ok);
    void OpenPopupMessageYesNo(const std::string& text, std::function<void()> yes, std::function<void()> no);
    void OpenPopupMaintenance(const std::string& timeTo);
    /// Goes on when both texts have been accepted, once on each device.
    void ShowServiceAgreement(std::function<void()> next);
    void OnVersionUpdate();
    Ref<MessagePopup> msgPopup;

    /// A club has just been founded and opens now, without showing the title again.
    static inline bool opensNewClub = false;

    // ---- For the requests
    void ShowLoading(bool setBadWifi = false) override;
    void HideLoading() override;
    void ShowErrorPopup(int code, std::function<void()> onOk) override;

private:
    void FetchLobby();
    void OfferNewClub();
    void Login();
    void CreateGuest();
    void OnCreateGuestReply(int code, const Json& data);
    void SendReq();
    void OnRes(int code, const Json& data);
    void ShowLoaded(float part);
    Routine delayLoading();

    Ref<Object> canvasLogo, canvasCreate, canvasLogin, canvasNewClub, loading, btnStart;
    Ref<Image> imgSlider;
    Ref<Text> txtPercent, txtVersion;
    Ref<PopUpController> updatePopup, userblockPopup;
    Ref<MaintenancePopup> maintenancePopup;
    Ref<PlayerFigure> figure;
    Ref<PopupServiceAgreement> popupServiceAgreement;

    int moves = 0;                                                            // to another server, so far
    int refusedNicks = 0;                                                     // in a row
    bool bCreateAsGuest = false;                                              // a guest account has just been made
    std::deque<std::function<void(VX::Http::HttpResponseCallback)>> reqList;  // the first one is under way
    int totalLoadingCount = 0;
    Errand<const PosetionList*> playBook;  // the lobby's first frame needs it

    NAMES(Title, canvasLogo, canvasCreate, canvasLogin, canvasNewClub, loading, btnStart, imgSlider, txtPercent,
          txtVersion, msgPopup, updatePopup, userblockPopup, maintenancePopup, popupServiceAgreement, figure,
          OnCreateGuest, OnVersionUpdate)
};
