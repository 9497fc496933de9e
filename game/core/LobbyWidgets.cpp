#include "game/core/LobbyWidgets.h"

#include "engine/canvas/Motions.h"
#include "game/core/GameSound.h"
#include "game/core/Lobby.h"
#include "game/core/ScreenTexts.h"

void MainBottomButton::Started() {
    AnimationSelect(Get<Toggle>()->IsOn());
    bStart = true;
}

void MainBottomButton::AnimationSelect(bool chosen) {
    if (chosen && bStart) GameSound::Play(GameSound::tab);
    if (chosen && !NormalTxt->Enabled()) return;  // a tab that is still closed
    Highlight(chosen);
    selectBgImg->SetAlpha(chosen);
    unSelecteBgImg->SetAlpha(!chosen);
    if (auto* lobby = chosen ? Find<Lobby>() : nullptr) lobby->DestroyExposeScroll();
}

void MainBottomButton::Highlight(bool chosen) {
    const Colour colour = chosen ? txtColorSel : txtColorNor;
    // Quick taps: what the last one has begun may still be running.
    for (Object* moving : {&iconImage->object(), &NormalTxt->object()}) Tween::KillOf(moving);
    PlayReal(ScaleTo(&iconImage->object(), glm::vec3(chosen && !isSlim ? 1.2f : 1), chosen ? 0.3f : 0.2f));
    PlayReal(ColourTo(iconImage.Get(), colour, 0.1f));
    PlayReal(ColourTo(NormalTxt.Get(), colour, 0.1f));
}

void MainBottomButton::SetSlim(bool slim) {
    isSlim = slim;
    NormalTxt->object().SetActive(!slim);
    selectBgImg->SetEnabled(!slim);  // not hidden: the toggle does that
    Highlight(Get<Toggle>()->IsOn());
}

void MainButton::SetButtonActive(bool active) {
    btn->SetInteractable(active);
    imgBlock->SetActive(!active);
    txtTimer->object().Parent()->SetActive(!active);  // with the plate that it stands on
}

void PanelGem::UpdateGem(int gem, bool animate) {
    value = gem;
    text->Set(head + std::to_string(gem) + tail);
    if (animate)
        Sequence()
            .Then(ScaleTo(&text->object(), glm::vec3(1.2f), 0.1f))
            .Then(ScaleTo(&text->object(), glm::vec3(1), 0.1f));
}

void PanelGem::IncreaseGem(int gem, float seconds) {
    AnimateCounter(*text, value, gem, seconds, false);
    value = gem;
}
