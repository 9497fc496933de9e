#include "game/onboarding/StoryScene.h"

#include "engine/core/Scenes.h"
#include "engine/core/Tween.h"
#include "game/api/Account.h"
#include "game/core/GameSound.h"
#include "game/core/kuJsonTable.h"

void StoryScene::OnNextStep() {
    constexpr int lines = 6;
    GameSound::Play(GameSound::click);
    if (step <= lines) step++;
    step <= lines ? Speak(step) : End();
}

/// They take turns, the reporter first.
void StoryScene::Speak(int line) {
    const bool reporter = line % 2 == 1;
    tutoReporter->SetFlag("Speak 0", reporter);
    tutoCha->SetFlag("Speak 0", !reporter);
    objTutoReporterPop->SetActive(reporter);
    objTutoChaPop->SetActive(!reporter);
    (reporter ? txtTutoReporter : txtTutoCha)->Set(kuJsonTable::getLocalData("Tuto_Lang", Format("TUTO_{0:D3}", line)));
}

void StoryScene::End() {
    tutoCha->SetFlag("Speak 0", false);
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
