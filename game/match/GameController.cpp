/*
 * Moves the shared game state from Ready through Playing to one of two endings, and does the
 * bookkeeping that belongs to each step. Started prepares the match data before the manager and
 * the view that are set up after it. The three endings all pass through End, which lets only the
 * first of them count until the state is set anew.
 */
#include "game/match/GameController.h"

#include "engine/core/Scenes.h"
#include "engine/core/Touches.h"
#include "engine/core/Tween.h"
#include "engine/world/Camera.h"
#include "game/core/Known.h"
#include "game/core/kuUtil.h"
#include "game/core/StageGame.h"
#include "game/core/StageManager.h"
#include "game/court_player/MatchView.h"
#include "game/match/IngameInfo.h"
#include "game/match/PosetionManager.h"
#include "game/records/Ranking.h"

namespace {

/// Returns false when the match has ended already.
bool End(GameState as) {
    // GameOver and GameClear are both final, so a win can't be followed by a loss, nor a match be
    // counted twice.
    if (GameInfo::state == GameState::GameOver || GameInfo::state == GameState::GameClear) return false;
    GameInfo::state = as;
    return true;
}

}  // namespace

void GameController::InitDefaultSetting() {
    Touches::SetMulti(false);
    Tween::KillAll();
}

void GameController::Created() { InitDefaultSetting(); }

void GameController::Started() {
    GameInfo::state = GameState::Ready;
    IngameInfo& match = Match();
    match.InitData();
    match.InitPlayers();
    match.InitTactics();
    Manager().Init();
    MatchView::Get().Init();
    if (GameInfo::IsPlaying()) return;

    // A scene may have no StageManager, or one without an object; both are passed over.
    if (auto* stage = Find<StageManager>(); stage && stage->stageObject) stage->stageObject->SetActive(false);
}

void GameController::OnGameStart() {
    GameInfo::state = GameState::Playing;
    kuUtil::Vibrate(kuUtil::VibrateLevel::Heavy);
}

void GameController::OnGameEnd() {
    // Must stay first: everything below adds to counters and may run only once for a match.
    if (!End(GameState::GameOver)) return;
    MatchView::Get().OnGameEnd();
    UserInfo::PlayCount += 1;
    Known::matches += 1;
    VX::Data::RankingUserInfo.Clear();
}

void GameController::OnRestart() {
    Tween::KillAll();
    Scenes::Load(0);
}

void GameController::OnSuccess() {
    if (!End(GameState::GameClear)) return;
    StageGame::WinCount += 1;
    StageGame::StageNumber += 1;
}

void GameController::OnDead() {
    if (!End(GameState::GameOver)) return;
    kuUtil::Vibrate(kuUtil::VibrateLevel::One_sec);
    StageGame::PrevGameResult = GameResult::Lose;
    if (Camera* camera = Camera::Main()) Play(PunchPosition(&camera->object(), camera->object().Forward(), 0.3f, 50));
    StageGame::Dollar() += StageGame::Reward;
    // The best score has to be updated before the score goes back to zero, or there would be
    // nothing left to compare.
    After(1, [] {
        StageGame::UpdateBestScore();
        StageGame::Score = 0;
    });
}
