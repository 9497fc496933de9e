/*
 * Swaps the club's crest or its name inside one popup. Open chooses the path: a crest is first
 * picked and then confirmed, while a name needs a single panel. Both paths send a request whose
 * answer ends in OnChanged, which closes the popup and redraws the screens from Account. So
 * Account must already hold the new values when OnChanged runs.
 */
#include "game/team/ChangeTeamLogo.h"

#include "game/api/Account.h"
#include "game/core/GameInfo.h"
#include "game/lobby/MainUIManager.h"
#include "game/match/IngameInfo.h"
#include "game/match_screens/PanelIngame.h"
#include "game/match_screens/PlayPage.h"
#include "game/records/Account.h"
#include "game/team/ClubInfo.h"
#include "game/team/TeamPage.h"

using VX::Data::Account;

void ChangeTeamLogo::Created() {
    selectTeam->onSelect = [this](int emblem) {
        ShowCrests(false);
        confirmSelectTeam->Init(emblem);
    };
    confirmSelectTeam->onBack = [this] { ShowCrests(true); };
    confirmSelectTeam->onConfirm = [this](int emblem) {
        VX::Http::Account::ChangeThumOnUserInfo(emblem, Bind(this, [this](int code) {
                                                    // OnKept runs only when the request succeeded, and
                                                    // before OnChanged closes the popup.
                                                    if (code <= 0) confirmSelectTeam->OnKept();
                                                    OnChanged(code);
                                                }));
    };
    teamName->onError = [](int code, std::function<void()> ok) { Hub().ShowErrorPopup(code, std::move(ok)); };
    teamName->onConfirm = [this](const std::string& nick, bool changed) {
        // An unchanged name closes the popup without a request, so nothing is sent and no screen
        // is redrawn.
        if (!changed) return OnClose();
        VX::Http::Account::ChangeNickOnUserInfo(nick, Bind(this, &ChangeTeamLogo::OnChanged));
    };
}

void ChangeTeamLogo::Open(bool isLogo) {
    OpenPopup();
    ShowCrests(isLogo);
    // Hidden on each opening, since an earlier visit may have ended on the confirming panel.
    confirmSelectTeam->object().SetActive(false);
    teamName->object().SetActive(!isLogo);
    isLogo ? selectTeam->Init(Account.emblem) : teamName->Init(Account.emblem);
}

/// Shows or hides the crests, and with them the popup's cross: the other panels have their own way back.
void ChangeTeamLogo::ShowCrests(bool shown) {
    selectTeam->object().SetActive(shown);
    buttonClose->SetActive(shown);
}

/// Shows the change wherever the club can be seen, also in a match that is being played.
void ChangeTeamLogo::OnChanged(int code) {
    // A code above 0 is a failure: the popup stays open and the screens keep what they show.
    if (code > 0) return;
    OnClose();
    Hub().btnTeamInfo->Get<BtnTeamInfo>()->Update();
    Hub().Get<PopupTeamInfo>().panelTeamInfo->Init();
    Hub().Get<PopupTeamInfo>().UpdateChangeButton();
    Tab().UpdateStar();
    if (auto* teamPage = Hub().IfMade<TeamPage>()) teamPage->ChangeTeamEmblem();
    // The steps below touch the match screens, so they run only while a match is being played.
    if (!GameInfo::IsPlaying()) return;
    Match().InitPlayers();
    auto& court = Tab().Get<PanelIngame>();
    court.UpdateTop();
    for (const Ref<PlayerThum>& card : court.players) card->UpdateChangeTeam();
}
