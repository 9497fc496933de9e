#include "game/onboarding/EmblemPanels.h"

#include "game/core/Format.h"
#include "game/core/GameSound.h"

std::string EmblemPicture(int emblem) { return Format("emblems/emblem-{0:D2}", emblem); }

void PanelEmblem::Init(int emblem) {
    emblemId = emblem;
    imgEmblem->SetPicture(EmblemPicture(emblem));
}

void PanelEmblem::OnSelect() {
    GameSound::Play(GameSound::click);
    if (auto* all = object().GetAbove<SelectTeam>(); all && all->onSelect) all->onSelect(emblemId);
}

void SelectTeam::Started() {
    for (size_t i = 0; i < list.size(); i++) list[i]->Init(int(i) + 1);
}

void SelectTeam::Close(int emblem) {
    for (size_t i = 0; i < list.size(); i++) list[i]->Get<Button>()->SetInteractable(int(i) + 1 != emblem);
}

void ConfirmSelectTeam::Init(int emblem) {
    constexpr int model = 31;  // who wears all dresses here
    object().SetActive(true);
    imgEmblem->SetPicture(EmblemPicture(emblem));
    player->Show(model, emblem);
}

void ConfirmSelectTeam::OnConfirm() {
    GameSound::Play(GameSound::click);
    if (onConfirm) onConfirm();
}

void ConfirmSelectTeam::OnBack() {
    GameSound::Play(GameSound::click);
    object().SetActive(false);
    if (onBack) onBack();
}
