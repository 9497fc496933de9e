/// Treats a tired player with a vitamin and an injured one with a bandage.
#pragma once

#include "engine/canvas/Controls.h"
#include "game/core/PopUpController.h"
#include "game/people/PlayerCard.h"
#include "game/records/PlayerList.h"

class PopupCondition : public PopUpController {
public:
    void Open(std::shared_ptr<VX::Data::Player> player);
    /// Uses up what heals him and then calls `treated`. Without any, the user is asked whether he wants to go to the
    /// shop.
    static void Treat(const std::shared_ptr<VX::Data::Player>& player, std::function<void()> treated);
    /// The RewardType that heals him; 0 when he is well.
    static int RemedyFor(const VX::Data::Player& player);
    /// Writes "Tired -10%": his state, and what it takes from all his ratings.
    static std::string StateOf(const VX::Data::Player& player);
    void OnUse();
    Ref<Button> ButtonUse;

private:
    void OnTreated();

    std::shared_ptr<VX::Data::Player> player;
    Ref<Text> txtCure, txtCare, txtCondition;
    Ref<Element> boxCure, boxCare;
    Ref<Image> imgIconUse;
    Ref<PlayerCard> card;

    NAMES(PopupCondition, ButtonUse, txtCure, txtCare, txtCondition, boxCure, boxCare, imgIconUse, card, OnUse)
};
