#include "game/minigames/StageRun.h"

#include "engine/canvas/Canvas.h"
#include "game/api/Minigame.h"
#include "game/lobby/MainUIManager.h"
#include "game/match_screens/PlayPage.h"
#include "game/minigames/PageMiniGameAdSO.h"
#include "game/minigames/PageMiniGameMain.h"
#include "game/records/Minigame.h"
#include "game/records/Missions.h"

namespace Data = VX::Data;
namespace Server = VX::Http::MinigameRenewal;

StageRun::~StageRun() {
    if (standing == this) standing = nullptr;
}

// ---------------------------------------------------------------- Playing

void StageRun::Begin(const Screen<PopupMiniGameEnd>& end, const StarAims& given, std::function<void()> whenClosed) {
    standing = this;
    popup = end;
    aims = given;
    close = std::move(whenClosed);
    state = Playing;
    SetShown(popup.place, false);
    if (auto* tab = Find<PlayPage>()) tab->SpeedUpTimeScale(false);
    // Adverts, errors and the loading bar belong to the lobby's canvas and lie over a game that has its own.
    const auto* lobby = Find<MainUIManager>();
    auto* canvas = popup.place ? popup.place->GetAbove<Canvas>() : nullptr;
    if (!canvas || !lobby || canvas == lobby->object().Get<Canvas>()) return;
    canvas->order = -1;
    HideLobby(true);
}

Sequence StageRun::Moves() const {
    Sequence moves;
    moves.Owner(&game);
    return moves;
}

void StageRun::End(int stars, int score) {
    if (state != Playing) return;
    state = Over;
    const bool canPass = Data::MinigameRenewal.ad_pass < Data::MinigameRenewal.ad_pass_max;
    stars == 0 && canPass ? Offer(score) : Report(stars, score);
}

// ---------------------------------------------------------------- What comes of it

PopupMiniGameEnd::Buttons StageRun::WaysOut() {
    return {.exit = [this] { Leave(); }, .retry = [this] { Retry(); }, .pass = {}};
}

/// Only points tell how far the user was from the first star. The games on pages are rated by seconds and hearts, which
/// don't.
PopupMiniGameEnd::Result StageRun::Outcome(int stars, int score) const {
    const int type = pageMiniGameAdSO.MiniGameType;
    const bool points = type != Data::MinigameRenewalGameType::Card && type != Data::MinigameRenewalGameType::Number;
    return {.starCount = stars,
            .point = score,
            .maxPoint = aims.three,
            .isClose = !points || 4 * score >= 3 * aims.one,
            .losesStars = points && stars < aims.Reached(score)};
}

void StageRun::Report(int stars, int score) {
    const auto show = Bind(&game, [=, this](int errorCode) {
        if (errorCode > 0) return Leave();
        popup->Init(Outcome(stars, score), WaysOut());
    });
    stars > 0 ? Server::EndGame(stars, show) : Server::FailGame(show);
}

void StageRun::Offer(int score) {
    state = Offered;
    const auto retry = [this] {
        if (state != Offered) return;
        state = Over;
        Server::FailGame(Bind(&game, [this] { Retry(); }));  // a later report would end the new try
    };
    popup->Init(Outcome(0, score), {.exit = [this] { GiveUp(); }, .retry = retry, .pass = [this] { Pass(); }});
}

/// The offer stays until the server has agreed, since the advert may be broken off.
void StageRun::Pass() {
    if (state != Offered) return;
    Hub().WatchAd(
        [self = Ref(&game), this] {
            if (!self || state != Offered) return;
            state = Passing;
            Server::PassGame(Bind(&game, [this](int errorCode) {
                if (state != Passing) return;
                state = errorCode > 0 ? Offered : Over;
                if (errorCode > 0) return;
                Moves().Wait(0.1f).Call([this] {  // of game time: not before the advert has been closed
                    popup->Init({.starCount = 1, .point = aims.one, .maxPoint = aims.three, .isAd = true}, WaysOut());
                });
            }));
        },
        false);
}

// ---------------------------------------------------------------- Leaving

void StageRun::AskToLeave() {
    if (state != Playing) return;
    if (popup.IfMade() && popup->IsAsking()) return popup->OnStay();  // the back key a second time
    popup->CloseInit([this] { GiveUp(); });
}

void StageRun::GiveUp() {
    if (state != Playing && state != Offered) return;
    state = Over;
    Server::FailGame(Bind(&game, [this] { Leave(); }));
}

/// The game stays open until the server has begun the stage anew, so that the user doesn't look at an empty lobby.
void StageRun::Retry() {
    if (state == None || !pageMiniGameAdSO.OnRetryMiniGame) return;
    state = None;
    pageMiniGameAdSO.OnRetryMiniGame();
}

void StageRun::Close() {
    if (standing != this) return;
    standing = nullptr;
    state = None;
    Data::Count(deeds::minigame);
    Tween::KillOf(&game);
    if (auto* end = popup.IfMade()) end->ResetUI();
    if (auto* tab = Find<PlayPage>()) tab->InitSpeedUp();
    close();
}

void StageRun::Leave() {
    if (standing != this) return;
    Close();
    ShowLobby(PlayPageFlow::MiniGamePage);
}

void StageRun::HideLobby(bool world) {
    cameAt = Clock::realNow;
    if (auto* map = Find<PageMiniGameMain>()) map->object().SetActive(false);
    Hub().bHoldCheckPopup = true;
    Hub().panelTopMenu->object().SetActive(false);
    MainUIManager::ShowTabs(false);
    if (world) Hub().bgGroup->SetActive(false);
}

void StageRun::ShowLobby(PlayPageFlow page) {
    Hub().bgGroup->SetActive(true);
    Hub().bHoldCheckPopup = false;
    Tab().MovePage(page);
    Tab().CheckTimeOver();
}
