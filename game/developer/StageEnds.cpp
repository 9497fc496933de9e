/*
 * Runs the screens that end a stage: the earnings counted up after a success or a fail, and the
 * panels for a win or a loss. Delayed steps check that their targets still exist, since a screen
 * may close before they run.
 */
#include "engine/core/Loop.h"
#include "engine/core/Scenes.h"
#include "game/core/Format.h"
#include "game/core/StageGame.h"
#include "game/developer/StageScreens.h"
#include "game/match/GameController.h"

void StageEarnings::ShowEarnings(int reward, int bonus) {
    StageScreen::Show();
    tapToStart->SetActive(false);
    // The reward and bonus are already in the total, so they are taken off for the start. With 500
    // in all, 100 and 50, it counts from 350 to 450 and then to 500.
    const int before = StageGame::Dollar() - reward - bonus;
    panelGem->UpdateGem(before, false);
    panelReward->UpdateGem(0, false);
    const auto earn = [self = Ref(this)](int all) {
        return [=] {
            if (self) self->panelReward->UpdateGem(all, true);
        };
    };
    const auto count = [self = Ref(this)](int to) {
        return [=] {
            if (self) self->panelGem->IncreaseGem(to);
        };
    };
    Sequence sequence;
    sequence.Wait(0.5f).Call(earn(reward)).Wait(0.3f).Call(count(before + reward));
    if (bonus > 0) sequence.Wait(0.5f).Call(earn(reward + bonus)).Wait(0.3f).Call(count(before + reward + bonus));
    // Doesn't wait for the counting: with a bonus, the last count begins only at 1.6.
    After(1.5f, [tap = tapToStart] { SetShown(tap, true); });
}

void UISuccess::ShowClear() {
    txtLevel->Set(Format("STAGE {0}", int(StageGame::StageNumber)));
    ShowEarnings(StageGame::Reward, StageGame::RewardBonus);
}
void UISuccess::OnHome() { GameController::OnRestart(); }

void UIFail::Show() { ShowEarnings(StageGame::Reward, 0); }
void UIFail::OnTapToRestart() { GameController::OnRestart(); }

void UIResult::ShowWin() {
    canvasWin->SetActive(true);
    After(1, [] {
        // Looked up when the second has passed, as the effect may be absent.
        if (auto* effect = Find<UIEffect>()) effect->ShowPositive();
    });
    ShowContinue(1.3f);
}
void UIResult::ShowLose() {
    canvasLose->SetActive(true);
    ShowContinue(0.5f);
}
void UIResult::ShowContinue(float wait) {
    After(wait, [panel = panelContinue] { SetShown(panel, true); });
}
void UIResult::OnContinue() { Scenes::Load(0); }
