/*
 * Lets the user pick a crest and then confirm it: a tapped crest reports its number to the list's
 * onSelect, and the confirmation panel keeps the number it was given for onConfirm and the log.
 * The callbacks are called unchecked, so they must be set before a tap can come.
 */
#include "game/people/EmblemPanels.h"

#include "engine/core/Tween.h"
#include "game/api/Account.h"
#include "game/core/Format.h"
#include "game/core/GameLook.h"

namespace Account = VX::Http::Account;

// ---- All of them

void PanelEmblem::Init(int emblem, bool worn) {
    emblemId = emblem;
    imgEmblem->SetPicture(GameLook::Emblem(emblem));
    ground->SetColour(GameLook::ClubShade(emblem));
    button->SetInteractable(!worn);
}

void PanelEmblem::OnSelect() { object().GetAbove<SelectTeam>()->onSelect(emblemId); }

void SelectTeam::Init(int worn) {
    object().SetActive(true);
    for (size_t i = 0; i < list.size(); i++) {
        // Crests count from 1, so the default 0 for `worn` blocks none of them.
        const int emblem = int(i) + 1;
        list[i]->Init(emblem, emblem == worn);
        Object* crest = &list[i]->object();
        crest->SetScale(0);
        // Each crest starts a little after the one before: the eleventh waits 0.2 seconds.
        Sequence().Wait(0.02f * float(i)).Then(ScaleTo(crest, glm::vec3(1), 0.35f).With(Ease::Soft)).Owner(crest);
    }
}

// ---- The chosen one

void ConfirmSelectTeam::Init(int emblem) {
    emblemId = emblem;
    object().SetActive(true);
    imgEmblem->SetPicture(GameLook::Emblem(emblem));
    player->Show(model, emblem);
    imgEmblem->object().SetScale(0);
    Sequence()
        .Wait(0.25f)
        .Then(ScaleTo(&imgEmblem->object(), glm::vec3(1), 0.4f).With(Ease::Lively))
        .Owner(imgEmblem.Get());
}

void ConfirmSelectTeam::OnConfirm() { onConfirm(emblemId); }

void ConfirmSelectTeam::OnBack() {
    object().SetActive(false);
    onBack();
}

void ConfirmSelectTeam::OnKept() const {
    Account::EventLog(Format("TEAM_SELECT_{0:D3}", emblemId));
    Account::EventLog("TUTO_1_STEP_007", Account::bUnique);
}
