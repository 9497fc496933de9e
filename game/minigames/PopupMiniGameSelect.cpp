/*
 * Shows a chosen stage with its rules and stars, asks the server to begin it, then opens its scene
 * or lobby page. A first try starts from the popup's button; a retry comes through
 * pageMiniGameAdSO while the old game still stands. Both send the same request for the stage of
 * the last Open.
 */
#include "game/minigames/PopupMiniGameSelect.h"

#include "engine/core/Scenes.h"
#include "game/api/Minigame.h"
#include "game/core/kuJsonTable.h"
#include "game/lobby/MainUIManager.h"
#include "game/minigames/PageMinigame1.h"
#include "game/minigames/PageMinigame2.h"
#include "game/minigames/PageMiniGameAdSO.h"
#include "game/minigames/StageRun.h"
#include "game/people/MatchTexts.h"

namespace Data = VX::Data;
using MiniGameType = Data::MinigameRenewalGameType;

namespace {

// A null scene marks a game that runs on a page of the lobby; SettingPopup and Launch both branch
// on it.
struct Game {
    int type;
    const char *picture, *scene;
} constexpr games[] = {{MiniGameType::ThreePoint, "game-three", "Mini"},
                       {MiniGameType::DunkShot, "game-dunk", "DunkShot"},
                       {MiniGameType::Dribble, "game-run", "DribbleChallenge"},
                       {MiniGameType::Card, "game-cards", nullptr},
                       {MiniGameType::Number, "game-numbers", nullptr}};

/// Returns none for a stage that this version doesn't know.
const Game* GameOf(const Data::MinigameRenewalStage& stage) {
    const auto game = std::ranges::find(games, stage.gameType, &Game::type);
    return game == std::end(games) ? nullptr : game;
}

}  // namespace

void PopupMiniGameSelect::Created() {
    pageMiniGameAdSO.OnRetryMiniGame = [self = Ref(this)] {
        if (self) self->OnClickButton();
    };
}

// StageRun::Retry checks this callback and does nothing once it is empty.
void PopupMiniGameSelect::Destroyed() { pageMiniGameAdSO.OnRetryMiniGame = {}; }

void PopupMiniGameSelect::Open(const std::shared_ptr<Data::MinigameRenewalStage>& chosen) {
    if (IsOpen() || !chosen) return;
    stage = chosen;
    opened++;
    beginning = false;
    pageMiniGameAdSO.CurrentStage = stage->stage;
    pageMiniGameAdSO.MiniGameType = stage->gameType;
    SettingPopup();
    OpenPopup();
}

void PopupMiniGameSelect::SettingPopup() {
    levelText->Set(MatchTexts::Main("MINIGAME_STAGE_NAME") + " " + std::to_string(stage->stage));
    if (const Game* game = GameOf(*stage)) {
        miniGameImg->SetPicture(game->picture);
        miniGameNameText->Set(stage->Name());
        minigameDesc->Set(stage->Rule());
        SetShown(Ref<Object>(minigameDesc->object().Parent()), !game->scene);  // a scene shows its rules itself
    }
    PopupMiniGameEnd::HideStars(starImgs);
    AfterReal(0.3f, [self = Ref(this), shown = stage] {
        // Another stage may have been opened within the 0.3 seconds, and its stars must not mix
        // with these.
        if (self && self->IsOpen() && self->stage == shown) PopupMiniGameEnd::ShowStarImg(shown->star, self->starImgs);
    });
}

void PopupMiniGameSelect::Hidden() { PopupMiniGameEnd::HideStars(starImgs); }

// ---------------------------------------------------------------- Play

void PopupMiniGameSelect::OnClickButton() {
    if (!GameOf(*stage) || std::exchange(beginning, true)) return;
    const auto answered = [this, then = opened](int errorCode) {
        // A late answer leaves `beginning` alone, since Open has cleared it and a new request may
        // hold it. Sent when opened was 3, it is dropped once another stage has made that 4.
        if (opened != then) return;  // the user has chosen anew meanwhile
        beginning = false;
        auto* standing = StageRun::Standing();
        // On a retry the popup is closed as well, so this counts as giving up only when no game
        // stands.
        if (!standing && !IsOpen()) return;  // the user has closed the popup meanwhile
        if (errorCode <= 0) return Launch();
        if (standing) standing->Leave();
    };
    VX::Http::MinigameRenewal::BeginGame(stage->stage, true, Bind(this, answered));
}

void PopupMiniGameSelect::Launch() {
    // The old run has to go first: StageRun::Begin overwrites `standing`, and Close does nothing
    // for a run that isn't the standing one.
    if (auto* standing = StageRun::Standing()) standing->Close();
    if (IsOpen()) ClosePopup();
    pageMiniGameAdSO.IsClear = stage->star > 0;
    const Game& game = *GameOf(*stage);
    StageRun::HideLobby(game.scene);
    if (game.scene)
        Scenes::Add(game.scene);
    else if (game.type == MiniGameType::Card)
        Hub().Get<PageMinigame2>().Open();
    else
        Hub().Get<PageMinigame1>().Open();
}
