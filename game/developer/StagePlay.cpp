/*
 * Animates what lies over a running stage game: the alert, countdowns, collected things on their
 * way to a counter, and tutorial panels. Methods put their elements into a starting state at once
 * and leave the rest to a Sequence or After, whose callbacks test a Ref before they use it.
 * Animations that have to be stopped early are kept in Tween members, which the hiding methods
 * kill. World positions go through OnScreen, and without a camera the effect is left out. Pausing
 * and the tutorial steps also write to the shared Clock, GameInfo and StageGame.
 */
#include "engine/animation/ClipPlayer.h"
#include "engine/canvas/Motions.h"
#include "engine/core/Loop.h"
#include "engine/world/Camera.h"
#include "game/core/Chance.h"
#include "game/core/Format.h"
#include "game/core/GameInfo.h"
#include "game/core/GameProperty.h"
#include "game/core/StageGame.h"
#include "game/developer/StageScreens.h"
#include "game/match/GameController.h"

namespace {

/// Adds "3", "2", "1", a second each.
Sequence& CountDown(Sequence& sequence, const Ref<Text>& text) {
    // Whatever is chained behind this starts three seconds in. The lambda copies the Ref and tests
    // it, as the text may disappear while counting.
    for (const char* number : {"3", "2", "1"})
        sequence
            .Call([=] {
                if (!text) return;
                text->Set(number);
                Play(PunchScale(&text->object(), {1, 1, 0}, 0.5f));
            })
            .Wait(1);
    return sequence;
}

/// Tells where that place of the world lies on the screen; without a camera there is none.
std::optional<glm::vec3> OnScreen(glm::vec3 world) {
    const Camera* camera = Camera::Main();
    if (!camera) return {};
    // Drops the depth, so that whatever is placed there stays in the plane of the canvas.
    return glm::vec3(glm::vec2(camera->ToScreen(world)), 0);
}

}  // namespace

// ---------------------------------------------------------------- Alert and countdown

void UIAlert::Show() {
    imgAlert->object().SetActive(true);
    imgAlert->SetAlpha(0);
    // Without this, a second Show would leave two endless loops fading the same image.
    seqAlert.Kill();
    seqAlert = Sequence().Then(FadeTo(imgAlert.Get(), 0.5f, 0.5f)).Then(FadeTo(imgAlert.Get(), 0, 0.5f)).Loops(-1);
}
void UIAlert::Hide() {
    imgAlert->object().SetActive(false);
    seqAlert.Kill();
}

void UICountDown::ShowCountDown(std::function<void()> callback) {
    // Ends a countdown that is still running, so that two never write to the same text.
    Hide();
    text->object().SetActive(true);
    Sequence sequence;
    // "3" comes at 0 s, "2" at 1 s, "1" at 2 s, "START!" together with the callback at 3 s, and
    // everything is hidden at 4 s. The play can thus begin while the word still stands. At places
    // the guide at 0.3 s, beside the chain and not behind it.
    CountDown(sequence, text)
        .Call([self = Ref(this), callback = std::move(callback)] {
            if (self) self->text->Set("START!");
            if (callback) callback();
        })
        .Wait(1)
        .Call([self = Ref(this)] {
            if (self) self->Hide();
        })
        .At(0.3f, [self = Ref(this)] {
            if (self) self->ShowHandGuide();
        });
    count = sequence;
}

void UICountDown::ShowHandGuide() {
    guideSwipe->object().SetActive(true);
    guideSwipe->SetAlpha(0);
    // `hand` first holds the fade and then the endless swing that replaces it, so Hide can stop
    // either one through the same member.
    hand = Sequence().Then(FadeTo(guideSwipe.Get(), 0.7f, 0.3f)).Call([self = Ref(this)] {
        if (!self) return;
        Object* moved = self->imageHand.Get();
        const glm::vec3 middle = moved->RestingPlace(), way(115, 0, 0);
        // Swings from 115 left of the resting place to 115 right of it, half a second each way.
        self->hand =
            Sequence().Then(MoveTo(moved, middle - way, 0.5f)).Then(MoveTo(moved, middle + way, 0.5f)).Loops(-1);
    });
}

void UICountDown::Hide() {
    text->object().SetActive(false);
    guideSwipe->object().SetActive(false);
    count.Kill();
    hand.Kill();
}

// ---------------------------------------------------------------- What is gathered

void UICameraSpace::UpdateShurikenCounter(int count, bool animate) {
    // Stores the new count and compares the old one in one step. As `shown` starts at 0, a first
    // call with 0 leaves the text untouched.
    if (count == std::exchange(shown, count)) return;
    textShurikenCounter->Set(std::to_string(count));
    Object* text = &textShurikenCounter->object();
    if (animate) Sequence().Then(ScaleTo(text, glm::vec3(1.5f), 0.1f)).Then(ScaleTo(text, glm::vec3(1), 0.1f));
}

void UICameraSpace::ShowGainShurikenSingle(glm::vec3 worldPosition) { Fly(worldPosition, {200, 250, 0}, 0.1f); }

/// The collected things fan out in an arc and arrive one after the other.
void UICameraSpace::ShowGainShurikenBoss(glm::vec3 worldPosition, int count) {
    for (int i = 0; i < count; i++) {
        // With a count of 7, the first goes to (-175, 0), the fourth to (-25, 50) and the last to
        // (125, 0), with waits from 0.3 s to 0.6 s. A single one gets no arc, since count - 1
        // would be a division by zero.
        const float arc = count > 1 ? std::sin(glm::pi<float>() * float(i) / float(count - 1)) : 0;
        Fly(worldPosition, {float(50 * i - 25 * count), 50 * arc, 0}, 0.3f + 0.05f * float(i));
    }
}

void UICameraSpace::Fly(glm::vec3 from, glm::vec3 by, float wait) {
    const auto place = OnScreen(from);
    if (!place) return;
    // The picture in the scene serves as a template; each flight moves its own copy and destroys
    // it at the end.
    Object* icon = imgShuriken->Copy();
    icon->SetActive(true);
    icon->SetWorldPosition(*place);
    icon->SetScale(0.7f);
    Sequence()
        .Then(MoveBy(icon, by, 0.3f))
        .Wait(wait)
        .Then(MoveWorldTo(icon, textShurikenCounter->object().WorldPosition(), 0.1f))
        .Then(FadeTo(icon->Get<Element>(), 0, 0.2f))
        .Call([icon = Ref(icon)] {
            if (icon) icon->Destroy();
        });
}

// ---------------------------------------------------------------- Over the play

void UIIngame::Show() {
    StageScreen::Show();
    textLevel->Set(Format("STAGE {0}", int(StageGame::StageNumber)));
    panelGem->UpdateGem(StageGame::Dollar(), false);
}

void UIIngame::ShowButtons() {
    if (StageGame::IsTutorial) return;
    for (const Ref<Object>& part : uiListOnGameStart) part->SetActive(true);
    // Has to follow the loop, which would switch the button on again if the list holds it.
    if (GameInfo::Property()->inputType == InputType::MoveButton_Plus_TouchFire) btnFire->SetActive(false);
}

void UIIngame::ShowTutoStep(int step) {
    constexpr int last = 3;
    if (step < 1 || step > last) return;
    StageGame::tutoStep = step;
    // Step 1 shows panel 0, step 2 fades it and shows panel 1, and step 3 only fades panel 1 and
    // ends the tutorial. The list therefore needs two panels for three steps.
    if (step > 1) Play(FadeTo(tutoPanel[size_t(step - 2)].Get(), 0, 0.1f));
    if (step == last) {
        StageGame::IsTutorial = false;
        return;
    }
    const Ref<Element>& panel = tutoPanel[size_t(step - 1)];
    panel->object().SetActive(true);
    panel->SetAlpha(0);
    Play(FadeTo(panel.Get(), 1, 0.3f));
    After(5, [self = Ref(this), step] {
        // If another step has begun in the meantime, this timer is out of date and must not
        // advance the tutorial.
        if (self && StageGame::tutoStep == step) self->ShowTutoStep(step + 1);
    });
}

void UIIngame::OnPause() {
    Clock::scale = 0;
    GameInfo::state = GameState::Pause;
    msgBox->Show(
        "Do you want to go main now?", 35, "Go main", "Cancel", [this] { OnRestart(); }, [this] { OnPlay(); });
}
void UIIngame::OnPlay() {
    Clock::scale = 1;
    GameInfo::state = GameState::Playing;
}
void UIIngame::OnRestart() {
    // Pausing stopped the shared clock; it has to run again before the game restarts.
    Clock::scale = 1;
    GameController::OnRestart();
}
void UIIngame::OnFail() {
    objScore->SetActive(false);
    btnPause->SetActive(false);
}

void UIIngame::UpdateCoin() { panelGem->UpdateGem(StageGame::Dollar(), true); }

// The amount is ignored: one icon flies per call. On arrival UpdateCoin reads StageGame::Dollar,
// so the coins must have been added by then.
void UIIngame::ShowGainCoin(int, glm::vec3 worldPosition) {
    const auto place = OnScreen(worldPosition);
    if (!place) return;
    const auto drift = [] { return float(kuUtil::Random(-50, 51)); };
    Object* icon = imgGem->Copy();
    icon->SetActive(true);
    icon->SetWorldPosition(*place);
    icon->SetScale(0);
    Play(MoveBy(icon, {drift(), drift(), 0}, 0.3f));
    // The scale goes from 0 to 1.2 and back to 1. These steps and the wait take 0.3 s, as long as
    // the drift above, so the flight to the panel starts just when the drift ends.
    Sequence()
        .Then(ScaleBy(icon, glm::vec3(1.2f), 0.1f))
        .Then(ScaleBy(icon, glm::vec3(-0.2f), 0.1f))
        .Wait(0.1f)
        .Then(MoveWorldTo(icon, panelGem->icon->object().WorldPosition(), 0.3f))
        .With(ScaleTo(icon, glm::vec3(1), 0.3f))
        .Call([self = Ref(this), icon = Ref(icon)] {
            if (self) self->UpdateCoin();
            if (icon) icon->Destroy();
        });
}

void UIIngame::ShowCloserCountdown() {
    // Repeated calls during a countdown leave it running instead of starting again at "3".
    if (closer.Running()) return;
    Object& words = textCloser->object();
    // The last run left the words 50 higher and transparent, so place and alpha are restored
    // first.
    words.SetPosition(words.RestingPlace());
    textCloser->SetAlpha(1);
    textCountdown->object().SetActive(true);
    Sequence sequence;
    CountDown(sequence, textCountdown)
        .Call([self = Ref(this)] {
            if (!self) return;
            self->textCountdown->object().SetActive(false);
            self->textCloser->object().SetActive(true);
        })
        .Then(MoveBy(&words, {0, 50, 0}, 0.5f))
        .Then(FadeTo(textCloser.Get(), 0, 0.25f));
    closer = sequence;
}

void UIIngame::HideCloserCountdown() {
    closer.Kill();
    for (const Ref<Text>& text : {textCountdown, textCloser}) text->object().SetActive(false);
}

// A value outside the range is limited, so 1.4 fills the gauge just as 1 does.
void UIIngame::UpdateFuel(float percent) { Play(FillTo(gaugeFuel.Get(), std::clamp(percent, 0.f, 1.f), 0.1f)); }
// Switches off the parent, so that everything around the gauge goes with it.
void UIIngame::HideFuelGauge() { gaugeFuel->object().Parent()->SetActive(false); }

void UIIngame::UpdateHand(glm::vec3 worldPosition) {
    if (const auto place = OnScreen(worldPosition)) hand->SetWorldPosition(*place);
}

// ---------------------------------------------------------------- The tutorial

namespace {
constexpr glm::vec3 above(0, 1136, 0);  // out of sight
}

void UITutorial::Show(std::function<void()> then) {
    StageScreen::Show();
    callback = std::move(then);
    bOK = false;
    const glm::vec3 rest = panel->RestingPlace();
    panel->SetPosition(rest + above);
    // Drops in from above to 10 below its place and springs back, and only then starts the clip,
    // if there is one.
    Sequence()
        .Then(MoveTo(panel.Get(), rest - glm::vec3(0, 10, 0), 0.5f))
        .Then(MoveTo(panel.Get(), rest, 0.1f))
        .Call([panel = panel] {
            auto* clips = panel ? panel->GetBelow<ClipPlayer>() : nullptr;
            if (clips) clips->Play(clips->clip);
        });
}

void UITutorial::OnOk() {
    // Further presses while the panel slides away do nothing; Show allows the next one.
    if (std::exchange(bOK, true)) return;
    Sequence().Then(MoveTo(panel.Get(), panel->RestingPlace() + above, 0.5f)).Call([self = Ref(this)] {
        if (!self) return;
        self->Hide();
        // Empties the member before the call, so the callback runs once and may set a new one by
        // showing the tutorial again.
        if (const auto then = std::exchange(self->callback, {})) then();
    });
}

void UITutorial::ShowTapGuide(std::function<void()> then) {
    panelTapGuide->SetActive(true);
    // Shares the member with Show, so whichever is called later replaces a callback still waiting.
    callback = std::move(then);
}
void UITutorial::OnOKTapGuide() {
    panelTapGuide->SetActive(false);
    if (const auto then = std::exchange(callback, {})) then();
}
