#include "game/onboarding/StoryScene.h"

#include "engine/core/Scenes.h"
#include "engine/core/Tween.h"
#include "game/api/Account.h"
#include "game/core/GameSound.h"
#include "game/core/kuJsonTable.h"

namespace {

constexpr Colour light, shade{0.6f, 0.64f, 0.78f};

void Shine(Animator& figure, Colour colour) {
    Element* picture = figure.Get<Element>();
    Play(Animate(
        picture, [=] { return picture->GetColour(); }, [=](Colour now) { picture->SetColour(now); }, colour, 0.25f));
}

}  // namespace

void StoryScene::OnNextStep() {
    constexpr int lines = 6;
    GameSound::Play(GameSound::click);
    if (step <= lines) step++;
    step <= lines ? Speak(step) : End();
}

/// They take turns, the reporter first.
void StoryScene::Speak(int line) {
    const bool reporter = line % 2 == 1;
    (reporter ? txtTutoReporter : txtTutoCha)->Set(kuJsonTable::getLocalData("Tuto_Lang", Format("TUTO_{0:D3}", line)));
    GiveWord(*tutoReporter, *objTutoReporterPop, reporter);
    GiveWord(*tutoCha, *objTutoChaPop, !reporter);
}

/// Whoever speaks stands in the light, and his words spring from his mouth.
void StoryScene::GiveWord(Animator& who, Object& bubble, bool speaks) {
    who.SetFlag("Speak 0", speaks);
    Shine(who, speaks ? light : shade);
    bubble.SetActive(speaks);
    if (!speaks) return;
    bubble.SetScale(0.6f);
    Play(ScaleTo(&bubble, glm::vec3(1), 0.35f).With(Ease::Soft));
}

void StoryScene::End() {
    tutoCha->SetFlag("Speak 0", false);
    Shine(*tutoReporter, light);
    Element* logo = titleLogoGroupCanvasGroup.Get();
    Sequence()
        .Then(Animate(
            logo, [=] { return logo->Alpha(); }, [=](float alpha) { logo->SetAlpha(alpha); }, 0.f, 0.5f))
        .Call([self = Ref(this)] {
            if (!self) return;
            self->objTeamCreate->SetActive(true);
            self->objTutoChaPop->SetActive(false);
            self->objTutoReporterPop->SetActive(false);
        });
}

void StoryScene::OnCreateTeam() {
    GameSound::Play(GameSound::click);
    Scenes::LoadInBackground("CreateTeam");
    VX::Http::Account::EventLog("TUTO_1_STEP_006", VX::Http::Account::bUnique);
}
