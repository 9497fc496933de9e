/*
 * Plays a short dialogue and then offers to found a club. Each tap moves `step` on, and `Speak`
 * gives the line to one speaker while the other listens. After the last line, `End` fades the logo
 * and brings up `objTeamCreate`, from which `OnCreateTeam` loads the next scene.
 */
#include "game/onboarding/StoryScene.h"

#include "engine/canvas/Motions.h"
#include "engine/core/Scenes.h"
#include "game/api/Account.h"
#include "game/core/GameSound.h"
#include "game/core/kuJsonTable.h"

void Speaker::GiveWord(bool speaks) {
    if (speaks) object().SetActive(true);
    SetFlag("Speak 0", speaks);
    Shine(speaks);
}

void Speaker::Shine(bool bright) {
    constexpr Colour light, shade{0.6f, 0.64f, 0.78f};
    for (Image* part : object().AllBelow<Image>(false)) ::Play(ColourTo(part, bright ? light : shade, 0.25f));
}

void StoryScene::OnNextStep() {
    constexpr int lines = 6;
    GameSound::Play(GameSound::click);
    // `step` stops at 7, one past the last line, so further taps only call `End` again.
    if (step <= lines) step++;
    step <= lines ? Speak(step) : End();
}

/// They take turns, the reporter first.
void StoryScene::Speak(int line) {
    const bool reporter = line % 2 == 1;
    (reporter ? txtTutoReporter : txtTutoCha)->Set(kuJsonTable::getLocalData("Tuto_Lang", Format("TUTO_{0:D3}", line)));
    tutoReporter->GiveWord(reporter);
    tutoCha->GiveWord(!reporter);
    Pop(*objTutoReporterPop, reporter);
    Pop(*objTutoChaPop, !reporter);
}

/// The words spring from the speaker's mouth.
void StoryScene::Pop(Object& bubble, bool shown) {
    bubble.SetActive(shown);
    if (!shown) return;
    bubble.SetScale(0.6f);
    Play(ScaleTo(&bubble, glm::vec3(1), 0.35f).With(Ease::Soft));
}

void StoryScene::End() {
    for (const Ref<Speaker>& one : {tutoReporter, tutoCha}) {
        one->SetFlag("Speak 0", false);
        one->Shine(true);
        one->SetTrigger("Cheer");
    }
    Sequence().Then(FadeTo(titleLogoGroupCanvasGroup.Get(), 0, 0.5f)).Call([self = Ref(this)] {
        if (!self) return;
        self->objTutoChaPop->SetActive(false);
        self->objTutoReporterPop->SetActive(false);
        // Taps after the last line start this sequence again, and the panel must not spring up a
        // second time.
        if (self->objTeamCreate->OwnActive()) return;
        self->objTeamCreate->SetActive(true);
        self->objTeamCreate->SetScale(0.6f);
        Play(ScaleTo(self->objTeamCreate.Get(), glm::vec3(1), 0.35f).With(Ease::Soft));
    });
}

void StoryScene::OnCreateTeam() {
    GameSound::Play(GameSound::click);
    Scenes::LoadInBackground("CreateTeam");
    VX::Http::Account::EventLog("TUTO_1_STEP_006", VX::Http::Account::bUnique);
}
