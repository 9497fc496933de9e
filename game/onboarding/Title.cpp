#include "game/onboarding/Title.h"

#include "engine/canvas/Motions.h"
#include "engine/canvas/Screens.h"
#include "engine/core/Scenes.h"
#include "engine/core/Touches.h"
#include "engine/services/Secrets.h"
#include "game/api/Account.h"
#include "game/api/ClubServer.h"
#include "game/api/NetworkManager.h"
#include "game/core/GameInfo.h"
#include "game/core/kuJsonTable.h"
#include "game/core/PageBase.h"
#include "game/lobby/GameSoundController.h"
#include "game/records/Account.h"
#include "game/records/Competitions.h"
#include "game/records/Dual.h"
#include "game/records/Missions.h"
#include "game/records/Reward.h"

using VX::Http::HttpRequest;
namespace Account = VX::Http::Account;

namespace {

/// Whether the version check may send the client to that server, which receives the account's keys next.
bool MayMoveTo(const std::string& address) {
    const bool safe = address.starts_with("https://"),
               wasSafe = NetworkManager::_addrGameServer.starts_with("https://");
    return address != NetworkManager::_addrGameServer && (safe || (address.starts_with("http://") && !wasSafe));
}

/// Records outlive the scene. This clears those of a day that may be over by now, or the tournament's page would tell
/// of yesterday's end. It also clears the rewards of a match whose result the user has left early, or the next match
/// would show them as its own. After a change of account, all records are cleared.
void ForgetRecords() {
    using namespace VX::Data;
    static std::string account;
    if (account != NetworkManager::_userKey()) ForgetAccount();
    account = NetworkManager::_userKey();
    League.timeEnd = "";
    LeaguePlayoff.table.Clear();
    LeagueGameResult.Clear();
    Dual.ticket = {};
    VX::Data::Account.bLevelUp = false;
    Reward.Clear();
    Reward.boxRewardList.clear();
    SpecialMission.Clear();
    LeagueMission.Clear();
}

}  // namespace

void Title::Started() {
    kuJsonTable::InitLocalCode();  // after a logout, the device's own again
    Screens::SetLanguage(kuJsonTable::getLocalCode());
    Touches::SetMulti(false);
    Clock::scale = 1;
    // Nothing that the last scene has begun may go on.
    GameInfo::state = GameState::Ready;
    Tween::KillAll();
    PopUpController::Reset();
    PageBase::ResetPages();
    if (auto* sounds = Find<GameSoundController>()) sounds->LeaveMatch();
    HttpRequest::ClearList();
    HttpRequest::_serviceState = 1;
    ForgetRecords();

    txtVersion->Set(kuJsonTable::getLocalFormatData("Setting_Lang", "VERSION_WHAT", NetworkManager::_version));
    ShowLoaded(0);
    const bool opens = std::exchange(opensNewClub, false);
    canvasNewClub->SetActive(opens);
    // The first picture comes at once, since the hall isn't drawn before the logo starts to fade.
    constexpr float moment = 0.02f;
    Sequence().Wait(moment).Then(FadeTo(canvasLogo->Get<Element>(), 0, 0.9f)).Real();
    FetchLobby();
    AfterReal(opens ? 0.6f : 1, [self = Ref(this)] {
        if (self) self->CheckAccount();
    });
}

/// Loads the lobby's screens while the logo is shown.
void Title::FetchLobby() {
    float when = 0.1f;
    for (const char* screen : {"MainUIManager", "PlayPage", "PanelMainPage", "PanelIngame"})
        AfterReal(std::exchange(when, when + 0.1f), [screen] { Screens::Fetch(screen); });
    AfterReal(when, [self = Ref(this)] {
        if (self) self->playBook = Errand<const PosetionList*>([] { return &PosetionList::Get(); });
    });
}

void Title::CheckAccount() {
    canvasLogo->SetActive(false);
    ClubServer::News news = std::exchange(ClubServer::news, {});
    // When the keys are damaged, the club is lost, whatever the server has saved.
    if (const std::string file = Secrets::Damaged(); !file.empty()) news = {"CLUBS_DAMAGED", file};
    if (news.text.empty()) return Enter();
    OpenPopupMessage(kuJsonTable::getLocalFormatData("Account_Lang", news.text, news.file), [this] { Enter(); });
}

void Title::Enter() {
    if (NetworkManager::_userKey().empty() && NetworkManager::_secretKey().empty()) {
        PrepareFigure();
        ShowCreateCanvas();
        CheckVersion([] {});
    } else if (NetworkManager::bFounding) {
        CheckVersion([this] { Login(); });
    } else {
        canvasLogin->SetActive(true);
        CheckVersion([this] { OnLoading(); });
    }
}

void Title::CheckVersion(std::function<void()> next) {
    Account::CheckVersion(Bind(this, [this, next = std::move(next)](int code, const Json& data) {
        constexpr int mostMoves = 5;
        const std::string address = data["address"].Text();
        if (code <= 0 && MayMoveTo(address) && moves < mostMoves) {  // also while this server is being serviced
            moves++;
            NetworkManager::_addrGameServer = address;
            return CheckVersion(next);
        }
        if (CheckError(code, data)) return;
        // When the disk was full, the server only finds out now what has become of the clubs.
        ClubServer::news.text.empty() ? next() : CheckAccount();
    }));
}

bool Title::CheckError(int code, const Json& data) {
    if (code <= 0 || code == ErrorCode::NoReason) {
        if (HttpRequest::_serviceState == 1) return false;
        OpenPopupMaintenance(data["maintenance"]["timeTo"].Text());
    } else if (code == ErrorCode::Maintenance) {
        OpenPopupMaintenance("");
    } else if (code == ErrorCode::OldVersion) {
        updatePopup->OpenPopup();
    } else if (code == ErrorCode::UserBlocked) {
        userblockPopup->OpenPopup();
    } else if (code == ErrorCode::SignInFailed && !NetworkManager::_userKey().empty()) {
        OfferNewClub();
    } else {
        OpenPopupMessage(kuJsonTable::getLocalData("OS_error_Lang", code), NetworkManager::RestartClient);
    }
    return true;
}

/// Offers to found a new club when the server doesn't know the one that this device remembers. It would refuse that one
/// at every start.
void Title::OfferNewClub() {
    const auto begin = [] {
        Preferences::DeleteAll();
        NetworkManager::RestartClient();
    };
    OpenPopupMessageYesNo(kuJsonTable::getLocalData("Account_Lang", "CLUB_MISSING"), begin,
                          NetworkManager::RestartClient);
}

// The loading bar already shows that something is under way.
void Title::ShowLoading(bool) { loading->SetActive(!canvasLogin->Active()); }
void Title::HideLoading() { loading->SetActive(false); }

/// Refusals are shown by whoever has sent the request, see `CheckError`. A request that was lost is sent again, or the
/// game starts anew.
void Title::ShowErrorPopup(int code, std::function<void()> onOk) {
    if (!onOk && code != ErrorCode::ConnectionLost && !ErrorCode::IsAboutDisk(code)) return;
    OpenPopupMessage(kuJsonTable::getLocalData("OS_error_Lang", code), onOk ? onOk : NetworkManager::RestartClient);
    if (code == ErrorCode::ConnectionLost)
        msgPopup->SetBtnOkName(kuJsonTable::getLocalData("Main_Lang", "MINIGAME_RETRY_BUTTON"));
}
