#include "game/core/PageBase.h"

#include "engine/canvas/Screens.h"
#include "engine/core/Log.h"
#include "game/core/GameSound.h"
#include "game/core/Lobby.h"

std::vector<Ref<PageBase>> PageBase::opened;

void PageBase::Open(bool attachBG) {
    auto* lobby = Find<Lobby>();
    if (lobby) lobby->HoldMatch();
    object().SetActive(true);
    std::erase(opened, this);  // a page that opens again comes to the front
    opened.push_back(this);
    bAttachBG = attachBG && lobby;
    if (bAttachBG) lobby->AttachBG(object());

    const glm::vec3 aside(Screens::RightToLeft() ? -120 : 120, 0, 0);
    coming.Kill();
    object().SetPosition(object().RestingPlace() + aside);
    coming = PlayReal(MoveBy(&object(), -aside, 0.22f));
}

void PageBase::Close() {
    if (auto* lobby = Find<Lobby>(); lobby && std::exchange(bAttachBG, false)) lobby->RestoreBG();
    object().SetActive(false);
    std::erase(opened, this);  // it may lie below another page, or be closed already, when a late reply closes it
}

void PageBase::OnClose() {
    GameSound::Play(GameSound::close);
    Close();
}

PageBase* PageBase::Front() {
    std::erase_if(opened, [](auto& page) { return !page || !page->object().OwnActive(); });
    return opened.empty() ? nullptr : opened.back().Get();
}

bool PageBase::CloseFront() {
    PageBase* front = Front();
    if (front) front->Close();
    return front;
}

bool PageBase::CloseAll() {
    bool all = true;
    for (const Ref<PageBase>& page : std::vector(opened.rbegin(), opened.rend())) {
        const auto isOpen = [&] { return page && std::ranges::find(opened, page) != opened.end(); };
        if (!isOpen()) continue;  // it closed together with another page
        if (!Guarded([&] { page->SaveAndClose(); }, "closing a page")) {
            std::erase(opened, page);
            all = false;
        }
        if (isOpen()) all = false;  // the page asks the player first, or closes later
    }
    return all;
}

void PageBase::ResetPages() { opened.clear(); }
