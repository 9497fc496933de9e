/*
 * Keeps the state of a stage game: stored counters, values that BeginScene resets, and a stack of
 * open questions. BeginScene clears IsTutorial, so Init has to come after it.
 */
#include "game/core/StageGame.h"

#include "game/core/GameInfo.h"
#include "game/core/GameProperty.h"

namespace {
std::vector<Ref<Component>> openQuestions;
}

StageGame::Counter StageGame::Dollar() {
    const GameProperty* property = GameInfo::Property();
    return Counter("Dollar", property ? property->beginDollar : 0);
}
StageGame::Counter StageGame::Gold() {
    const GameProperty* property = GameInfo::Property();
    return Counter("Gold", property ? property->beginGold : 0);
}

void StageGame::BeginScene() {
    NewBest = IsTutorial = false;
    tutoStep = Reward = RewardBonus = 0;
    openQuestions.clear();
}

void StageGame::Init() { IsTutorial = StageNumber == 1 && Preferences::Int("TUTO_CLEAR") == 0; }

void StageGame::UpdateBestScore() {
    // A score that only equals the best one doesn't count as a new best.
    if (Score <= BestScore) return;
    BestScore = Score;
    NewBest = true;
}

void StageGame::AddPopup(Component* question) { openQuestions.push_back(question); }

bool StageGame::ClosePopup() {
    if (openQuestions.empty()) return false;
    const Ref<Component> front = openQuestions.back();
    // The question leaves the stack before it hears "OnNo", so its answer may add or close others.
    // One that was destroyed meanwhile is dropped and still counts as closed.
    openQuestions.pop_back();
    if (front) front->object().Send("OnNo");
    return true;
}
