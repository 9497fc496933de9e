/// A scene for developers, to try out the kit after a change: its controls side by side, and everything that opens,
/// floats and moves. `./play --scene Gallery`
#pragma once

#include "game/core/Effects.h"
#include "game/core/Lobby.h"
#include "game/core/LobbyWidgets.h"
#include "game/core/MessagePopup.h"
#include "game/core/PageBase.h"
#include "game/core/TabAndScrollView.h"
#include "game/core/Transition.h"

class Gallery : public Lobby, public TabAndScrollView {
public:
    void OnMessage(int buttons);
    void OnPopup();
    void OnStack();
    void OnPage() { page->Open(); }
    void OnReward();
    void OnClock();
    void OnFlash() { flash->Show(0.6f); }
    void OnTransition();
    void MiniUpdateGem() override;

private:
    void Started() override;
    void Frame() override;

    Ref<MessagePopup> message;
    std::vector<Ref<PopUpController>> popups;
    Ref<PageBase> page;
    Ref<PanelGem> gems;
    Ref<Object> controls, stage;
    Ref<Object> feedback;  // a button for each kind
    Ref<ActionRadial> clock;
    Ref<EffectFlash> flash;
    Ref<Transition> transition;
    int earned = 0;

    NAMES(Gallery, message, popups, page, gems, controls, feedback, stage, clock, flash, transition, OnMessage, OnPopup,
          OnStack, OnPage, OnReward, OnClock, OnFlash, OnTransition)
};
