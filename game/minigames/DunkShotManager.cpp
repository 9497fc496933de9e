/*
 * Lays out the course, scrolls it towards the ball and decides how the run ends. Started opens the
 * run and builds the pieces and the basket under this object, so moving the object moves them all;
 * StartRun then switches to Play, without which Frame does nothing. The actors call GetCoin,
 * NearMiss and GameOver, and GameOver hands the stars and coins to the StageRun.
 */
#include "game/minigames/DunkShotManager.h"

#include "engine/core/Loop.h"
#include "game/core/GameSound.h"
#include "game/records/Minigame.h"

using State = DunkShotManager::EDunkShotGameState;

namespace {

const auto& Stage() { return VX::Data::MinigameRenewal.stageInfoDunkShot; }

}  // namespace

void DunkShotManager::Started() {
    run.Begin(Find<DunkShotUI>()->popupMiniGameEnd, Stage(), [] { Scenes::Unload("DunkShot"); });
    GameSound::Say(GameSound::Speech::Greeting, "mini_dunk");
    SettingStage();
}

/// Each piece begins where the last thing of the one before it stands.
void DunkShotManager::SettingStage() {
    const Assembly assembly;
    float end = ball->object().Position().x + offsetAdd;
    for (const auto& piece : SelectPieces("dunk-pieces", Stage())) {
        Object* laid = piece->Build(&object());
        laid->SetPosition({end, 0, 0});
        float length = 0;
        // A piece is as long as its furthest child's x; one without children adds nothing.
        for (const Object* thing : laid->Children()) length = std::max(length, thing->Position().x);
        end += length;
    }
    Object* basket = Scenes::Build("dunk", "Basket", &object());
    basket->SetPosition({end + goalbasketPos.x, goalbasketPos.y, 0});
    BasketObject = basket->Get<DunkshotRim>();
}

void DunkShotManager::StartRun() {
    CurrentState = State::Play;
    ball->Rise();  // the first throw is free
}

void DunkShotManager::Frame() {
    if (!IsRunning()) return;
    object().SetPosition(object().Position() - glm::vec3(objectMoveSpeed * StageRun::Passed(), 0, 0));
    // With two stretches of 50, the first jumps 100 ahead when 50 units have passed, the second
    // when 100 have. The list mustn't be empty, since its size divides.
    if (-object().Position().x < float(stretchesPassed + 1) * stretchLength) return;
    Object& passed = *stretches[stretchesPassed++ % stretches.size()];
    passed.SetPosition(passed.Position() + glm::vec3(float(stretches.size()) * stretchLength, 0, 0));
}

void DunkShotManager::GetCoin(int amount) {
    Coin += amount;
    Find<DunkShotUI>()->UpdatePointText();
}

void DunkShotManager::NearMiss() {
    GameSound::Play("sport-golf-swing-whoosh");
    run.Moves().Real().Then(PunchPosition(eye.Get(), {0, 0.12f, 0}, 0.25f, 4));
}

void DunkShotManager::GameOver(bool IsWin) {
    if (!IsRunning()) return;
    CurrentState = State::GameOver;
    // A win with no aim reached still gives 1 star; a loss gives 0 whatever Coin is.
    const int stars = IsWin ? std::max(run.aims.Reached(Coin), 1) : 0;
    Find<DunkShotUI>()->ShowStars(stars);  // without the basket, the stars earned so far disappear
    ball->Burst();
    GameSound::Play(IsWin ? "crowd_roar" : "crowd_groan");
    run.Moves().Real().Then(PunchPosition(eye.Get(), {0.25f, 0.25f, 0}, 0.4f, 12));
    constexpr float untilSeen = 0.8f;
    run.Moves().Real().Wait(untilSeen).Call([=, this] { run.End(stars, Coin); });
}
