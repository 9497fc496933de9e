// The play tab's share of a match: asks the server for it, leads onto the court when it agrees, and to the result.

#include "game/api/Account.h"
#include "game/api/Dual.h"
#include "game/api/PickupGame.h"
#include "game/competitions/PanelOpponentInfo.h"
#include "game/core/GameProperty.h"
#include "game/core/StageManager.h"
#include "game/core/Stored.h"
#include "game/core/Tour.h"
#include "game/core/Transition.h"
#include "game/court_player/Player.h"
#include "game/lobby/GameSoundController.h"
#include "game/lobby/MainUIManager.h"
#include "game/match/GameController.h"
#include "game/match/IngameInfo.h"
#include "game/match/IngameSave.h"
#include "game/match/PosetionManager.h"
#include "game/match_screens/AutoGameManager.h"
#include "game/match_screens/CourtLabels.h"
#include "game/match_screens/GameStart.h"
#include "game/match_screens/PanelIngame.h"
#include "game/match_screens/PlayPage.h"
#include "game/people/MatchTexts.h"
#include "game/records/Competitions.h"
#include "game/records/Dual.h"
#include "game/records/PickupGame.h"
#include "game/records/Ranking.h"

namespace {

Stored<bool> knowsOpponentInfo{"POPTIP_TEAMINFO"};

void ShowStage(bool on) {
    if (auto* stage = Find<StageManager>()) SetShown(stage->stageObject, on);
}

/// The players are there between matches too, but hidden.
void HidePlayers() {
    for (const PlayInfo* side : {&Find<IngameInfo>()->me, &Find<IngameInfo>()->other})
        for (const Ref<Player>& player : side->GetPlayers()) player->object().SetActive(false);
}

void MixSound(bool forMatch) {
    if (auto* sounds = Find<GameSoundController>()) sounds->Mix(forMatch);
}

/// The server pays by the length of a match: by the possessions that each side has in every quarter.
VX::Http::Possessions DrawnPossessions() {
    VX::Http::Possessions sums;
    for (const PosetionCount& count : Find<PosetionManager>()->posetionCount) sums.push_back(count.Sum());
    return sums;
}

/// Clubs of the street are called after their chapter.
void NameStreetTeam() {
    const GameProperty* property = GameInfo::Property();
    if (GameInfo::gameType != GameType::Pickup || !property || property->TeamNameList.empty()) return;
    const int last = int(property->TeamNameList.size());
    Find<IngameInfo>()->other.nick =
        property->TeamNameList[size_t(std::clamp(VX::Data::PickupGame.chapter, 1, last)) - 1];
}

}  // namespace

// ---------------------------------------------------------------- Beginning

bool PlayPage::IsMatchOn() const {
    return bStarting || flow == PlayPageFlow::Ingame || flow == PlayPageFlow::Result ||
           flow == PlayPageFlow::ResultStat;
}

void PlayPage::InitOpponent() {
    Find<IngameInfo>()->InitOpponent();
    NameStreetTeam();
}

void PlayPage::PrepareMatch() {
    bStarting = true;
    ShowStage(true);
    GameSound::Play(GameSound::tab);
    if (auto* sounds = Find<GameSoundController>()) sounds->PlayStartGame();
    MixSound(true);
    if (btnStart) btnStart->SetInteractable(false);
    Find<PosetionManager>()->MakePosetionCount();
    Find<PosetionManager>()->Init();
}

/// A refused match leaves everything as it was.
VX::Http::HttpResponseCallback PlayPage::WhenBegun() {
    return Bind(this, [this](int errorCode) {
        if (errorCode <= 0) {
            IngameSave::Remove();  // or a restart would report an earlier result for this match
            return TransitionStart();
        }
        bStarting = false;
        if (auto* automatic = Hub().IfMade<AutoGameManager>())
            automatic->EndAutoGamePanel();              // or automatic play would try for ever
        if (Get<PanelIngame>().object().OwnActive()) {  // the arena's clubs stand there already
            Get<PanelIngame>().object().SetActive(false);
            SetShown(curPage, true);
            SetTabs(false);
        }
        ShowStage(false);
        if (auto* sounds = Find<GameSoundController>()) sounds->LeaveMatch();
        if (btnStart) btnStart->SetInteractable(true);
        CheckTimeOver();  // the day may have ended meanwhile, and be the reason
    });
}

void PlayPage::OnGameStart() {
    const auto* page = IfMade<GameStart>();
    if (bStarting || GameInfo::IsPlaying() || (page && page->HasJustCome())) return;
    PrepareMatch();
    if (GameInfo::gameType == GameType::Pickup) return VX::Http::PickupGame::BeginGame(WhenBegun());
    const auto tell = [go = WhenBegun()](int errorCode, const Json& data) {
        go(errorCode, data);
        if (errorCode <= 0 && Tour::bFirstMatch)
            VX::Http::Account::EventLog("TUTO_GAME_BEGIN", VX::Http::Account::bUnique);
    };
    VX::Http::League::BeginGame(DrawnPossessions(), GameInfo::gameType, tell);
}

void PlayPage::StartDuel(int opponent) {
    if (bStarting || GameInfo::IsPlaying() || GameInfo::gameType != GameType::ArenaGame) return;
    PrepareMatch();
    SetShown(curPage, false);
    Get<PanelIngame>().object().SetActive(true);
    Get<PanelIngame>().ShowStadiumVS(0);
    SetTabs(true);
    VX::Http::Dual::BeginGame(opponent, DrawnPossessions(), WhenBegun());
}

void PlayPage::TransitionStart() {
    Find<Transition>()->Show([self = Ref(this)] {
        if (!self) return;
        self->bStarting = false;
        Find<IngameInfo>()->InitPlayers();  // before the match is on: then nobody would change any more
        NameStreetTeam();
        GameController::OnGameStart();
        self->InitSpeedUp();
        self->ShowMatch();
        if (GameInfo::gameType != GameType::ArenaGame) self->Get<PanelIngame>().ShowStadiumVS(1);
        Find<PosetionManager>()->InitGameVoiceActor();
        Find<PosetionManager>()->OnGameStart(2.35f);  // then the clubs have been seen
        self->Get<PanelIngame>().UpdatePosetion();
        // The user may have left the tab, or a message may have opened, while there was no match to hold yet. By then
        // the message has sprung in.
        AfterReal(2, [self] {
            if (self && self->MatchWaits()) Hub().HoldMatch();
        });
    });
}

void PlayPage::ShowMatch() {
    auto& result = VX::Data::LeagueGameResult;
    result.rankFrom = VX::Data::LeagueRanking.ranking.myRank;
    result.SetBefore(GameInfo::gameType);  // a match that goes on after a restart has shown no page before
    prevAreanTier = VX::Data::Dual.tier;
    Get<PanelIngame>().InitTop();
    Get<PanelIngame>().InitPlayers();
    InitAutoSkill();
    ClutchTimeBtn(false);
    SetShown(popTip_TeamInfo, false);
    MovePage(PlayPageFlow::Ingame);
    Get<PanelIngame>().ShowNoticeGameInfo();
    ShowBtnGroup();
}

void PlayPage::TransitionStartOnLoadPrev(std::function<void()> goOn) {
    NameStreetTeam();
    GameController::OnGameStart();
    MixSound(true);
    ShowStage(true);
    Find<IngameInfo>()->CalculateDefenseBonus();
    InitSpeedUp();
    ShowMatch();
    Get<PanelIngame>().ShowStadiumVS(0);
    Get<PanelIngame>().LeaveStadium(1.9f);
    AfterReal(2, [self = Ref(this), goOn] {
        if (!self) return;
        self->Get<PanelIngame>().ShowOffers(true);
        self->ClutchTimeBtn(true);
        self->CheckClutchTimeBtn();
        goOn();
    });
    AfterReal(3.2f, [] {
        auto* sounds = Find<GameSoundController>();
        if (!sounds || !GameInfo::IsPlaying()) return;
        sounds->PlayAmbienceSound();
        sounds->PlayBGM();
    });
}

/// The tip covers the news for a while, but not the number of the quarter.
void PlayPage::TellOfOpponentInfo() {
    if (knowsOpponentInfo || UserInfo::PlayCount != 2) return;
    AfterReal(3, [tip = popTip_TeamInfo] {
        if (tip && GameInfo::IsPlaying()) ShowFor(tip, 9);
    });
}

void PlayPage::OpenOpponentInfo() {
    if (popTip_TeamInfo && popTip_TeamInfo->OwnActive()) {
        knowsOpponentInfo = true;
        popTip_TeamInfo->SetActive(false);
    }
    Hub().Open(Place<PanelOpponentInfo>());
}

void PlayPage::OnTacticsTip() {
    Hub().OpenPopupTip2(MatchTexts::Team("INFOTEXT_TACTICS_001"),
                        kuJsonTable::getLocalData("Tuto_Lang", "TIP_POP_015"));
}

// ---------------------------------------------------------------- The end

void PlayPage::OnGameEnd() {
    InitSpeedUp();  // only matches run slower
    // Clutch time that the server granted during the last possession doesn't begin any more.
    SetShown(Place<PanelClutchTime>(), false);
    if (auto* sounds = Find<GameSoundController>()) sounds->SetClutchTime(false);
    MixSound(false);
    HideBtnGroup();
    MovePage(PlayPageFlow::Result);
    ShowStage(false);
    HidePlayers();
}
