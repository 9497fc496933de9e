/*
 * Builds a page of buttons that set off the kit's effects, popups and transitions by hand. Started
 * fills the stage's choices by copying one template button for each effect, and the On methods
 * answer the scene's own controls. Rewards add to earned, which MiniUpdateGem passes on to the gem
 * panel. Much of the work happens later, in callbacks, which is why several of them hold a Ref and
 * test it.
 */
#include "game/core/Gallery.h"

#include "engine/canvas/Screens.h"
#include "engine/core/Touches.h"
#include "game/core/kuJsonTable.h"
#include "game/core/ObjectManager.h"
#include "game/core/Rewards.h"
#include "game/core/UIGood.h"

void Gallery::Started() {
    Clock::scale = 2;  // as in the lobby
    gems->UpdateGem(earned, false);
    toGem = &gems->icon->object();
    Screens::OpenPreview("Controls")->SetParent(controls.Get(), false);

    // Effects appear in the upper half: the buttons stand in the lower one.
    const auto place = [this] { return glm::vec3(stage->Get<Element>()->Middle(), 0); };
    // Each pair is a button's label and what a press does. The lambdas take their own copy of
    // place, which is gone when Started returns, and call it at the press, so the middle is that
    // of the stage at that moment.
    const std::pair<const char*, std::function<void()>> all[] = {
        {"Show", UIGood::Show},
        {"ShowFever", UIGood::ShowFever},
        {"ShowFeverPass", UIGood::ShowFeverPass},
        {"ShowMultiplePoint", UIGood::ShowMultiplePoint},
        {"ShowTurnAround", UIGood::ShowTurnAround},
        {"ShowScore", [=, this] { UIGood::ShowScore(3, place(), {}, stage.Get()); }},
        {"ShowStaminaUse", [=, this] { UIGood::ShowStaminaUse(2, place(), {}, stage.Get()); }},
        {"ShowText",
         [=, this] {
             UIGood::ShowText("+1.25K", place(), {0, -60, 0}, stage.Get());
         }},
        {"ShowPoint", [=] { UIGood::ShowPoint(-3, place()); }},
        {"ShowGetCoin", [=] { UIGood::ShowGetCoin(5, place()); }},
        {"ShowGainStripe", [=] { UIGood::ShowGainStripe(20, place()); }},
        {"ShowTooSmall", [=] { UIGood::ShowTooSmall(place()); }},
        {"ShowImage",
         [] {
             UIGood::ShowImage("trophy", {}, {0, 200, 0}, {240, 240});
         }},
        {"ShowImageBlink",
         [=] {
             UIGood::ShowImageBlink("fire", place(), {200, 200}, 2);
         }},
        {"ShowGetCoinMove", [=, this] { UIGood::ShowGetCoinMove(12, place(), toGem->WorldPosition()); }},
    };
    // The template needs a Text below it, as the label is set without a test.
    const auto add = [this](const std::string& name, std::function<void()> show) {
        Object* button = feedback->Copy();
        button->GetBelow<Text>()->Set(name);
        button->Add<Button>()->SetAction(std::move(show));
    };
    for (auto& [name, show] : all) add(name, show);
    // These point to static members, so the pointers kept in the buttons outlast this method.
    const std::pair<const char*, const AniDownToUp::Way*> ways[] = {{"PassingText", &AniDownToUp::PassingText},
                                                                    {"PictureWithText", &AniDownToUp::PictureWithText}};
    for (auto& [name, way] : ways)
        add(name, [=] {
            auto* pools = Find<ObjectManager>();
            auto* widget = pools->GetObject<AniDownToUp>("AniDownToUp");
            const bool screen = way->place == AniDownToUp::Way::Screen;
            // The widget goes back under the same pool name it was taken from, once its callback
            // runs. Ways placed on the screen start at the stage's middle, the others at a fixed
            // place.
            widget->Show(*way, {.text = name, .picture = "gem"}, screen ? place() : glm::vec3(0, 300, 0),
                         [pools, item = Ref(&widget->object())] { pools->PushObject("AniDownToUp", item.Get()); });
        });
    for (const char* pool :
         {"FX_FireOn_GUI", "FxRingSingleFast", "PanelFXLevelUp", "UIFXConfetti", "NotProgressPopUp", "NotReadyLeague"})
        add(pool, [=, this] { Find<ObjectManager>()->ActivateObject(pool, place(), 2, stage.Get()); });
}

void Gallery::Frame() {
    // The page is closed only if no popup was, so one press of the back key closes one thing.
    if (Touches::Back() && !PopUpController::CloseFrontPopup()) PageBase::CloseFront();
}

void Gallery::OnMessage(int buttons) {
    const char* texts[] = {"OS_error_Lang.1101", "Main_Lang.PICKUP_GAME_AUTO_01", "Tuto_Lang.TIP_POP_013"};
    // The number of buttons also chooses the text, so it must be 0 to 2. The key is split at its
    // first dot: Main_Lang is the table and PICKUP_GAME_AUTO_01 the entry.
    const std::string key = texts[buttons];
    const size_t dot = key.find('.');
    message->Open();
    message->SetInfo(
        kuJsonTable::getLocalData(key.substr(0, dot), key.substr(dot + 1)), buttons, [] { UIGood::Show(); },
        [] { UIGood::ShowComingSoon(); });
    // Only the message without buttons is given its close control.
    message->ShowClose(buttons == MessagePopup::NoButtons);
}

void Gallery::OnPopup() { popups[0]->OpenPopup(); }

/// Opens the popups one over the other. The cross and the back key close the front one.
void Gallery::OnStack() {
    for (size_t i = 0; i < popups.size(); i++)
        After(0.5f * float(i), [popup = popups[i]] {
            if (popup) popup->OpenPopup();
        });
}

void Gallery::OnReward() {
    earned += 25;
    // The animation takes its start from the popup's middle, so this comes before the closing.
    Rewards::AnimationGetGold(glm::vec2(popups[0]->Get<Element>()->Middle()));
    popups[0]->ClosePopup();
}

// Passes the whole sum, not the last reward: 50 after two of them.
void Gallery::MiniUpdateGem() { gems->IncreaseGem(earned); }

void Gallery::OnClock() {
    clock->object().SetActive(true);
    clock->Begin(UIGood::ShowFever);
}

void Gallery::OnTransition() {
    // The tab changes in the transition's callback, not at the press, and the scene may be gone by
    // then.
    transition->Show([self = Ref(this)] {
        if (self) self->SetTabButton(0);
    });
}
