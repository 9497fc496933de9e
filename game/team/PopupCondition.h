/// Treats a tired player with a vitamin and an injured one with a bandage.
#pragma once

#include "engine/canvas/Controls.h"
#include "game/core/PopUpController.h"
#include "game/people/PlayerCard.h"
#include "game/records/PlayerList.h"

class PopupCondition : public PopUpController {
public:
    void Open(std::shared_ptr<VX::Data::Player> player);
    void OnUse();
    Ref<Button> ButtonUse;

private:
    void OnTreated(int errorCode);
    /// The RewardType that heals the player; 0 when he is well.
    int Remedy() const;

    std::shared_ptr<VX::Data::Player> player;
    Ref<Text> txtCure, txtCare, txtCondition;
    Ref<Element> boxCure, boxCare;
    Ref<Image> imgIconUse;
    Ref<PlayerCard> card;

    NAMES(PopupCondition, ButtonUse, txtCure, txtCare, txtCondition, boxCure, boxCare, imgIconUse, card, OnUse)
};
