/// Sells a player. Before a good one goes, the user has to type a word.
#pragma once

#include "engine/canvas/Controls.h"
#include "game/core/PopUpController.h"
#include "game/people/PlayerCard.h"

class PopupSellPlayer : public PopUpController {
public:
    void Init(std::shared_ptr<VX::Data::Player> player);
    void OnUpdateInput();
    void OnSell();

private:
    void OnSold(int errorCode);
    void SetButtons(bool on);

    std::shared_ptr<VX::Data::Player> player;
    Ref<PlayerCard> card;
    Ref<Text> txtRemainSeason, txtPrice;
    Ref<Object> panelInput;
    Ref<Input> inputField;
    Ref<Image> imgPen, imgCheck;
    Ref<Button> btnOK, btnCancel;

    NAMES(PopupSellPlayer, card, txtRemainSeason, txtPrice, panelInput, inputField, imgPen, imgCheck, btnOK, btnCancel,
          OnUpdateInput, OnSell)
};
