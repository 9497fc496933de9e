/*
 * Leads the user through choosing an emblem, a team name and a player, one panel after the other.
 * The panels report through callbacks set in Started, and a choice sent to the server opens the
 * next panel only when Kept accepts the answer. Loading display and error popups for these steps
 * are handled here, too.
 */
#include "game/onboarding/CreateTeamManager.h"

#include "engine/core/Touches.h"
#include "game/api/Account.h"
#include "game/api/NetworkManager.h"
#include "game/core/kuJsonTable.h"
#include "game/core/WayBack.h"

namespace Account = VX::Http::Account;

void CreateTeamManager::Started() {
    selectTeam->onSelect = [this](int emblem) {
        emblemId = emblem;
        selectTeam->object().SetActive(false);
        confirmSelectTeam->Init(emblem);
    };
    // The selection was only hidden, so going back shows it again without another Init.
    confirmSelectTeam->onBack = [this] { selectTeam->object().SetActive(true); };
    confirmSelectTeam->onConfirm = [this](int emblem) {
        Account::UpdateThum(emblem, Bind(this, [this](int code) {
                                if (Kept(code)) OnEmblem();
                            }));
    };
    teamName->onError = [this](int code, std::function<void()> ok) { OpenPopupError(code, std::move(ok)); };
    teamName->onConfirm = [this](const std::string& name, bool changed) {
        if (!changed) return OnName(name);  // the server has given it this name
        Account::ChangeNick(name, Bind(this, [this, name](int code) {
                                if (Kept(code)) OnName(name);
                            }));
    };
    bDebug ? benchPlayer->Init(BenchPlayer::anybody, BenchPlayer::anybody) : selectTeam->Init();
}

void CreateTeamManager::Frame() {
    if (Touches::Back()) WayBack::Press();
}

void CreateTeamManager::OnEmblem() {
    confirmSelectTeam->object().SetActive(false);
    confirmSelectTeam->OnKept();
    teamName->Init(emblemId);
}

void CreateTeamManager::OnName(const std::string& name) {
    nick = name;
    teamName->object().SetActive(false);
    selectPlayer->Init();
    Account::EventLog("TUTO_1_STEP_008", Account::bUnique);
}

// Tells whether the next step may follow. A service state other than 1 restarts the client and
// holds the step back, even with code 0; in state 1, codes above 0 are errors and the panel stays
// for another try.
bool CreateTeamManager::Kept(int code) {
    const bool open = VX::Http::HttpRequest::_serviceState == 1;
    if (!open) NetworkManager::RestartClient();
    return open && code <= 0;
}

// The flag is ignored: the panel appears whichever value is passed.
void CreateTeamManager::ShowLoading(bool) { panelLoading->SetActive(true); }
void CreateTeamManager::HideLoading() { panelLoading->SetActive(false); }

void CreateTeamManager::ShowErrorPopup(int code, std::function<void()> onOk) {
    if (code == ErrorCode::SessionEnded || code == ErrorCode::OldVersion) {
        // Replaces the caller's callback, since neither error can be mended by trying again. The
        // restart happens even if this screen is gone by then; only the loading panel needs it.
        onOk = [self = Ref(this)] {
            if (self) self->ShowLoading();
            NetworkManager::RestartClient();
        };
    } else if (code == ErrorCode::NickLength || code == ErrorCode::NickTaken) {
        Account::EventLog("TUTO_1_STEP_009", Account::bUnique);
    }
    OpenPopupError(code, std::move(onOk));
}

/// While a wrong name is typed, this is called for each letter. A popup that is opened twice has to be closed twice.
void CreateTeamManager::OpenPopupError(int code, std::function<void()> onOk) {
    // SetInfo also runs on a popup that is already open, so a second error hands over its own text
    // and callback.
    if (!messagePopup->IsOpen()) messagePopup->Open();
    messagePopup->SetInfo(kuJsonTable::getLocalData("OS_error_Lang", code), MessagePopup::Ok, std::move(onOk));
}
