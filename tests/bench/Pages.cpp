#include "engine/canvas/Element.h"
#include "engine/core/Log.h"
#include "game/api/Minigame.h"
#include "game/core/PageBase.h"
#include "game/lobby/MainUIManager.h"
#include "game/team/Town.h"
#include "tests/bench/Bench.h"
#include "tests/bench/Home.h"

std::vector<Ref<Object>> Home::UnopenedScreens() {
    std::vector<Ref<Object>> screens;
    Hub().object().Each([&](Object& object) {
        const auto* element = object.Get<Element>();
        const Binding* binding = element ? element->node.binding : nullptr;
        const bool exists = binding && !binding->type.empty() && Class::Find(binding->type);
        if (exists && !element->self) screens.push_back(&object);
    });
    return screens;
}

/// The town's pages are about the building that was touched last.
static void TouchABuilding() {
    auto* town = Hub().IfMade<Built>();
    if (!town || town->selectedSlot) return;
    for (const Object* root : World::roots)
        if (auto* slot = root->GetBelow<BuiltSlot>()) town->selectedSlot = slot;
}

double Home::OpenAndClose(const Ref<Object>& screen) {
    TouchABuilding();
    const double cost = Milliseconds(1, [&] {
        Guarded([&] { MainUIManager::Open(screen); }, screen->name);
        DrawFrame();
    });
    for (int frames = 0; frames < 12; frames++) DrawFrame();  // he looks at it
    Dismiss();
    PageBase::CloseAll();
    if (screen) screen->SetActive(false);
    return cost;
}

namespace {

/// The fourth stage deals the cards of one page, the fifth one the numbers of another. Each opens the one after it.
void BeginStages() {
    for (int stage = 1; stage <= 5; stage++) {
        Person::Ask(VX::Http::MinigameRenewal::BeginGame, stage, true);
        Person::Ask(VX::Http::MinigameRenewal::EndGame, 1);
    }
}

/// Some complain, since they want to know whom or what they are for. They cost the same.
Budget pages{"the longest frame in which a page or popup of the lobby first opens", 100, "ms", [] {
                 Home home;
                 home.EnterLobby();
                 home.Dismiss();
                 BeginStages();
                 DrawFrame();
                 std::pair<double, std::string> slowest;
                 for (const Ref<Object>& screen : Home::UnopenedScreens())
                     slowest = std::max(slowest, {home.OpenAndClose(screen), screen->name});
                 std::fprintf(stderr, "%s opens most slowly\n", slowest.second.c_str());
                 return slowest.first;
             }};

}  // namespace
