#include "game/core/PageBase.h"

#include "engine/canvas/Screens.h"
#include "engine/core/Log.h"
#include "game/core/Lobby.h"

std::vector<Ref<PageBase>> PageBase::opened;

void PageBase::Open(bool attachBG) {
    object().SetActive(true);
    std::erase(opened, this);  // one that opens again comes to the front
    opened.push_back(this);
    auto* lobby = Find<Lobby>();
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
    // The front entry goes, since pages close in the reverse order of their opening. But a late reply may close one
    // that the back key has closed before.
    if (Front() && std::count(opened.begin(), opened.end(), this)) opened.pop_back();
}

PageBase* PageBase::Front() {
    std::erase_if(opened, [](auto& page) { return !page; });
    return opened.empty() ? nullptr : opened.back().Get();
}

bool PageBase::CloseFront() {
    PageBase* front = Front();
    if (front) front->Close();
    return front;
}

bool PageBase::CloseAll() {
    bool all = true;
    const std::vector<Ref<PageBase>> pages = opened;
    for (size_t i = pages.size(); i--;) {
        const auto listed = [&] { return std::count(opened.begin(), opened.end(), pages[i]); };
        const auto before = listed();
        if (!pages[i] || before == 0) continue;
        // In front of those that stay, so that it is its own entry that goes.
        const auto entry = std::find(opened.begin(), opened.end(), pages[i]);
        std::rotate(entry, entry + 1, opened.end());
        if (!Guarded([&] { pages[i]->Close(); }, "closing a page")) {
            std::erase(opened, pages[i]);
            all = false;
        } else if (listed() == before) {
            all = false;  // it asks first, or goes in its own time
        }
    }
    return all;
}

void PageBase::ResetPages() { opened.clear(); }
