/*
 * Opens the menus of a stage game and plays the splash and the fades between screens. Both menus
 * share the option handling of StageOptions: it keeps the open state, while each menu's Move
 * chooses the motion and passes it to MoveOption. Their Show methods call InitOptions, so that the
 * options start closed. Callbacks at the end of an animation hold a Ref to what they touch, since
 * the screen may be gone by then.
 */
#include "engine/canvas/Motions.h"
#include "engine/core/Scenes.h"
#include "game/core/Format.h"
#include "game/core/kuUtil.h"
#include "game/core/StageGame.h"
#include "game/core/UIGood.h"
#include "game/developer/StageScreens.h"
#include "game/match/GameController.h"

// ---------------------------------------------------------------- Options

void StageOptions::InitOptions() {
    bMenuOpened = false;
    for (const Ref<Object>& option : options) option->SetActive(false);
    // Both calls are virtual: with vibration on, UIMain also gives a light vibration each time it
    // is shown.
    kuUtil::IsVibrateOn() ? OnVibOn() : OnVibOff();
}

void StageOptions::OnVibOn() {
    btnVibOn->SetActive(true);
    btnVibOff->SetActive(false);
    kuUtil::VibrateOn();
}
void StageOptions::OnVibOff() {
    btnVibOn->SetActive(false);
    btnVibOff->SetActive(true);
    kuUtil::VibrateOff();
}

void StageOptions::OnOptions() {
    bMenuOpened = !bMenuOpened;
    for (size_t i = 0; i < options.size(); i++) {
        // Stops the motion of an earlier press, whose last step could otherwise hide an option
        // that has just been opened again.
        Tween::KillOf(options[i].Get());
        // Only opening activates here; when closing, the option has to stay visible until its
        // motion ends.
        if (bMenuOpened) options[i]->SetActive(true);
        Move(*options[i], i, bMenuOpened);
    }
}

namespace {
/// Hides the option at the end when the menu is closed.
void MoveOption(Object& option, Motion motion, bool open) {
    Sequence().Then(std::move(motion)).Owner(&option).Call([option = Ref(&option), open] {
        if (option) option->SetActive(open);
    });
}
}  // namespace

void UIMenu::Show() {
    StageScreen::Show();
    InitOptions();
}
void UIMenu::OnArrows() { UIGood::ShowComingSoon(); }

void UIMenu::Move(Object& option, size_t number, bool open) {
    // Distance and time grow together, so all options move equally fast: the first goes 120 in 0.2
    // s, the third 360 in 0.6 s.
    const float place = float(number + 1);
    const glm::vec3 aside(open ? 120 * place : 0, 0, 0);
    MoveOption(option, MoveTo(&option, option.RestingPlace() + aside, 0.2f * place), open);
}

void UIMain::Move(Object& option, size_t, bool open) {
    // Opening grows from nothing even if the option was still shrinking; closing starts from the
    // size it has.
    if (open) option.SetScale(0);
    MoveOption(option, ScaleTo(&option, glm::vec3(open ? 1 : 0), 0.2f), open);
}

// ---------------------------------------------------------------- The main menu

void UIMain::Show() {
    StageScreen::Show();
    textRound->Set(Format("STAGE {0}", int(StageGame::StageNumber)));
    UpdateScore(0);
    InitOptions();
    panelGem->UpdateGem(StageGame::Dollar(), false);
}

void UIMain::UpdateScore(int count) {
    txtScore->Set(std::to_string(count));
    kuUtil::DOBigToSmallFixed(&txtScore->object(), 1.3f, 1, 0.2f);
}
void UIMain::UpdateCount(int count, int max) { txtCount->Set(Format("{0}/{1}", count, max)); }

void UIMain::OnVibOn() {
    StageOptions::OnVibOn();
    kuUtil::Vibrate(kuUtil::VibrateLevel::Light);
}

void UIMain::OnRestart() { Scenes::Load("Main"); }
void UIMain::OnTouchToStart() {
    tapToStart->SetActive(false);
    GameController::OnGameStart();
}

void UIMain::ShowOfflineEarning(int earning) {
    msgBoxOffline->Show("Offline earning", 50, std::to_string(earning), "",
                        [gems = panelGem] {
                            if (gems) gems->IncreaseGem(StageGame::Dollar());
                        },
                        {});
}

// ---------------------------------------------------------------- From one screen to the next

void UISplash::In(float delay, float duration) {
    // The flag is static, so it also stops a second instance of the screen.
    if (std::exchange(bShowed, true)) return;
    panel->object().SetActive(true);
    panel->SetAlpha(1);
    loadingImage->SetAlpha(0);
    // Takes four times the delay plus the duration: In(0.5f, 1) is over after 3 seconds.
    Sequence()
        .Wait(delay)
        .Then(FadeTo(loadingImage.Get(), 1, delay))
        .Wait(duration)
        .Then(FadeTo(loadingImage.Get(), 0, delay))
        .Then(FadeTo(panel.Get(), 0, delay))
        .Call([panel = panel] { SetShown(panel, false); });
}

void UIFade::Show() {
    panel->object().SetActive(true);
    panel->SetAlpha(1);
    loadingText->SetAlpha(1);
}
void UIFade::Show(float duration) {
    panel->object().SetActive(true);
    panel->SetAlpha(0);
    Play(FadeTo(panel.Get(), 1, duration));
}
void UIFade::Hide() { panel->object().SetActive(false); }

void UIFade::Out(float duration) {
    Show(duration);
    loadingText->SetAlpha(0);
    Play(FadeTo(loadingText.Get(), 1, duration));
}

// Sets no alpha, so the fade starts from whatever the panel has; it has to be opaque already for a
// full fade.
void UIFade::In(float delay, float duration, std::function<void()> callback) {
    panel->object().SetActive(true);
    Sequence().Wait(delay).Then(FadeTo(panel.Get(), 0, duration)).Call([panel = panel, callback = std::move(callback)] {
        SetShown(panel, false);
        if (callback) callback();
    });
}

void UIFade::OutIn(float duration, float delay, std::function<void()> callback) {
    Show(duration);
    // The callback comes when the panel has become opaque, so what lies behind can change unseen.
    // With 0.5 for both times, it comes at 0.5 s, the panel starts to clear at 1 s and is gone at
    // 1.5 s.
    After(duration, [self = Ref(this), delay, duration, callback = std::move(callback)] {
        if (callback) callback();
        // Tested after the callback, which may itself have removed this screen.
        if (self) self->In(delay, duration, {});
    });
}
