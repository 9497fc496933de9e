#include "game/core/LobbyWidgets.h"

#include "engine/canvas/Canvas.h"
#include "engine/canvas/Motions.h"
#include "engine/core/Loop.h"
#include "game/core/GameSound.h"
#include "game/core/Known.h"
#include "game/core/Lobby.h"
#include "game/core/PopUpController.h"
#include "game/core/ScreenParts.h"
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
    // After quick taps, the animations of the last one may still be running.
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
    txtTimer->object().Parent()->SetActive(!active);  // together with the plate behind it
}

void Deals::Shown() {
    if (auto* bar = Find<PanelTop>()) bar->Follow(*this, true);
}

void Deals::DealInBalls(bool deals) {
    auto* bar = Find<PanelTop>();
    if (std::exchange(ball, deals) != deals && bar) bar->ShowPurses();
}

void Deals::Hidden() {
    if (auto* bar = Find<PanelTop>()) bar->Follow(*this, false);
}

void PanelTop::Follow(Deals& page, bool shown) {
    std::erase_if(pages, [&](const Ref<Deals>& one) { return !one || one == &page; });
    if (shown) pages.emplace_back(&page);
    ShowPurses();
}

void PanelTop::ShowPurses() {
    const Deals* page = pages.empty() ? nullptr : pages.back().Get();
    using VX::Data::RewardType;
    const std::pair<int, bool> kinds[] = {{RewardType::Gold, !page || page->gem},
                                          {RewardType::Dollar, !page || page->dollar},
                                          {RewardType::Ball, page && page->ball}};
    for (size_t i = 0; i < std::min(purses.size(), std::size(kinds)); i++)
        SetShown(purses[i], kinds[i].second && Known::Has(kinds[i].first));
    paying = page ? page->object().GetAbove<PopUpController>() : nullptr;
}

void PanelTop::LateFrame() {
    const bool pays = paying && paying == PopUpController::curOpenPopup;  // and no question lies over it
    StandBefore(pays ? &paying->object() : nullptr);
}

/// Puts the bar in front of a popup in which the user pays or earns; other popups cover it. On the front page, the
/// club's name in the bar is hidden meanwhile, since it would cover the popup.
void PanelTop::StandBefore(const Object* popup) {
    Object& own = object();
    if (bool(popup) == bool(beneath)) return;
    MainPageTopPanel->SetScale(popup ? 0 : 1);
    if (popup) {
        beneath = own.Parent()->Children()[size_t(own.SiblingIndex()) - 1];
        own.SetSiblingIndex(popup->Parent()->SiblingIndex());
    } else {
        own.SetSiblingIndex(beneath->SiblingIndex() + 1);
        beneath = nullptr;
    }
}

void PanelTop::Reveal(const Object& counter) {
    if (!paying || !paying->IsOpen()) paying = PopUpController::curOpenPopup;
    for (const Ref<Object>& purse : purses) {
        if (counter.Parent() != purse || purse->OwnActive()) continue;
        purse->SetActive(true);
        object().GetAbove<Canvas>()->Arrange();  // rewards that fly there need its place
    }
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
