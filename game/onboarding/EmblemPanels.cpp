/*
 * Crests grow into view one after another, and a tap on one climbs to the list above it, which
 * passes the emblem's number to its listener.
 */
#include "game/onboarding/EmblemPanels.h"

#include "engine/core/Tween.h"
#include "game/core/GameLook.h"
#include "game/core/GameSound.h"

void PanelEmblem::Init(int emblem) {
    emblemId = emblem;
    imgEmblem->SetPicture(GameLook::Emblem(emblem));
}

// Without a SelectTeam above it, or a listener there, a tap only makes its sound.
void PanelEmblem::OnSelect() {
    GameSound::Play(GameSound::click);
    if (auto* all = object().GetAbove<SelectTeam>(); all && all->onSelect) all->onSelect(emblemId);
}

void SelectTeam::Started() {
    for (size_t i = 0; i < list.size(); i++) {
        list[i]->Init(int(i) + 1);
        Object* crest = &list[i]->object();
        crest->SetScale(0);
        // Each starts 0.02 seconds after the one before, so the sixth (i = 5) waits 0.1.
        Sequence().Wait(0.02f * float(i)).Then(ScaleTo(crest, glm::vec3(1), 0.35f).With(Ease::Soft)).Owner(crest);
    }
}

// Frees all other crests again, so one at most is closed: 3 closes list[2], 0 none.
void SelectTeam::Close(int emblem) {
    for (size_t i = 0; i < list.size(); i++) list[i]->Get<Button>()->SetInteractable(int(i) + 1 != emblem);
}

void ConfirmSelectTeam::Init(int emblem) {
    constexpr int model = 31;  // who wears all dresses here
    object().SetActive(true);
    imgEmblem->SetPicture(GameLook::Emblem(emblem));
    player->Show(model, emblem);
    imgEmblem->object().SetScale(0);
    Sequence()
        .Wait(0.25f)
        .Then(ScaleTo(&imgEmblem->object(), glm::vec3(1), 0.4f).With(Ease::Lively))
        .Owner(imgEmblem.Get());
}

// Unlike OnBack, this leaves the panel open.
void ConfirmSelectTeam::OnConfirm() {
    GameSound::Play(GameSound::click);
    if (onConfirm) onConfirm();
}

void ConfirmSelectTeam::OnBack() {
    GameSound::Play(GameSound::click);
    object().SetActive(false);
    if (onBack) onBack();
}
