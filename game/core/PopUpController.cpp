/*
 * Keeps popups on a stack and moves the lobby's dark backdrop along with the front one. Opening
 * goes through Enter, which lists the popup and makes it the front one, then through SpringIn or
 * straight to full size. Closing runs in timed steps: the popup is marked `closing` and hidden,
 * and leaves the list only later in UpdateOpenedPopup, which chooses the next front one. Code that
 * reads the list must therefore allow for entries that are closing or whose popup has been
 * destroyed.
 */
#include "game/core/PopUpController.h"

#include "engine/canvas/Controls.h"
#include "engine/core/Log.h"
#include "engine/core/Routine.h"
#include "game/core/GameSound.h"
#include "game/core/Lobby.h"

Ref<PopUpController> PopUpController::curOpenPopup;
std::vector<Ref<PopUpController>> PopUpController::openedPopupList;

namespace {

/// Takes only one entry: a popup that was opened twice is listed twice.
void TakeOut(const PopUpController* popup) {
    auto& all = PopUpController::openedPopupList;
    if (auto at = std::find(all.begin(), all.end(), popup); at != all.end()) all.erase(at);
}

}  // namespace

/// It is drawn over the popup that was in front, whatever their order in the screen's file.
void PopUpController::StandInFront() {
    Object& own = object();
    // Indices can be compared only between children of the same parent. If the front popup is at 5
    // and this one at 2, it moves to 5; at 7 it stays.
    if (curOpenPopup && curOpenPopup->object().Parent() == own.Parent())
        own.SetSiblingIndex(std::max(own.SiblingIndex(), curOpenPopup->object().SiblingIndex()));
    curOpenPopup = this;
}

void PopUpController::Enter() {
    // The later step of ClosePopup does nothing once `closing` is false, so the old entry has to
    // go here. Otherwise the popup would be listed twice and need closing twice.
    if (closing) TakeOut(this);  // it opens again before it has quite gone
    if (auto* lobby = Find<Lobby>()) {
        lobby->HoldMatch();
        if (curOpenPopup != this) lobby->SetActiveBlackBg(true, false);
    }
    closing = false;
    object().SetActive(true);
    StandInFront();
    openedPopupList.push_back(this);
}

void PopUpController::OpenPopup(std::function<void()> closed) {
    Enter();
    cb = std::move(closed);
    SpringIn();
}

void PopUpController::ComeForward() {
    StandInFront();
    std::erase(openedPopupList, this);
    openedPopupList.push_back(this);
    SpringIn();
}

void PopUpController::SpringIn() {
    opening.Kill();
    object().SetScale(0);
    opening = Sequence()
                  .Then(ScaleTo(&object(), glm::vec3(1.1f), 0.2f))
                  .Then(ScaleTo(&object(), glm::vec3(1), 0.1f))
                  .Call([] {
                      // The front one is looked up after the 0.3 seconds of springing, since
                      // another popup may have taken over meanwhile.
                      if (auto* lobby = Find<Lobby>(); lobby && curOpenPopup)
                          lobby->PutBlackBgBehind(&curOpenPopup->object());
                  });
    GameSound::Play(GameSound::open);
}

void PopUpController::OpenPopupImmediately() {
    Enter();
    opening.Kill();
    object().SetScale(1);
    if (auto* lobby = Find<Lobby>()) lobby->PutBlackBgBehind(&object());
}

void PopUpController::ClosePopup() {
    if (std::exchange(closing, true)) return;  // a second tap must not give a second answer
    GameSound::Play(GameSound::close);
    constexpr float apart = 0.1f;
    Sequence()
        .Call([self = Ref(this)] {
            if (!self || !self->closing) return;
            self->object().SetActive(false);
            const bool last = std::ranges::none_of(openedPopupList, [](auto& one) { return one && !one->closing; });
            if (auto* lobby = Find<Lobby>(); lobby && last) lobby->FadeBlackBg(apart);
        })
        .Wait(apart)
        .Call([self = Ref(this)] {
            if (!self || self->closing) UpdateOpenedPopup(self.Get());
        })
        .Wait(apart)
        .Call([closed = cb] {
            // This copy was made when closing began: opening the popup again meanwhile with
            // another callback doesn't change it.
            if (closed) closed();
        })
        .Wait(apart)
        .Call([] {
            if (auto* lobby = Find<Lobby>()) lobby->CheckPopup();
        })
        .Real();
}

void PopUpController::ClosePopup2() {
    After(0, [self = Ref(this), closed = cb] {
        if (self) self->object().SetActive(false);
        if (closed) closed();
    });
}

void PopUpController::ClosePopupImmediatly() {
    if (!btnX) return;
    // Pressing the cross may destroy the popup, hence the Ref. If it starts ClosePopup instead,
    // those timed steps come later and find the entry already taken out.
    Ref<PopUpController> self = this;
    if (auto* cross = btnX->Get<Button>()) cross->Press();
    if (!self) return;
    object().SetActive(false);
    UpdateOpenedPopup(this);
}

void PopUpController::UpdateOpenedPopup(PopUpController* closed) {
    TakeOut(closed);
    auto& all = openedPopupList;
    std::erase_if(all, [](auto& popup) { return !popup; });
    if (closed && std::count(all.begin(), all.end(), closed)) {  // a popup that was opened twice has to be closed twice
        closed->closing = false;
        closed->object().SetActive(true);
    }
    curOpenPopup = nullptr;
    auto* lobby = Find<Lobby>();
    if (!lobby) return;
    if (!all.empty()) curOpenPopup = all.back();
    lobby->PutBlackBgBehind(curOpenPopup ? &curOpenPopup->object() : nullptr);
}

bool PopUpController::IsAnyOpen() {
    return std::ranges::any_of(openedPopupList, [](auto& popup) { return bool(popup); });
}

bool PopUpController::CloseFrontPopup() {
    if (!curOpenPopup || !curOpenPopup->btnX || !curOpenPopup->btnX->OwnActive()) return false;
    // While the front popup is closing, the key is used up without a second OnClose.
    if (!curOpenPopup->closing) curOpenPopup->OnClose();
    return true;
}

void PopUpController::CloseAllPopup() {
    [](auto popups) -> FreeRoutine {
        // The routine walks through a copy, because the real list changes during the pauses. The
        // copy is a parameter, which lives on in the routine; a capture would be gone with the
        // temporary lambda at the first pause.
        for (size_t i = popups.size(); i--;) {
            if (popups[i]) popups[i]->Withdraw();
            if (i) co_await RealSeconds(0.01f);
        }
        // Others may have been opened meanwhile.
        std::erase_if(openedPopupList, [](auto& popup) { return !popup || popup->closing; });
        curOpenPopup = openedPopupList.empty() ? nullptr : openedPopupList.back();
    }(openedPopupList);
}

void PopUpController::Reset() {
    curOpenPopup = nullptr;
    openedPopupList.clear();
}
