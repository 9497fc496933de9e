/// A hat in the shop, for gems, for an advert or free. It is opened at once, before the user's eyes.
#pragma once

#include "engine/canvas/Controls.h"
#include "engine/core/Routine.h"
#include "game/records/Shop.h"

class ShopPanelHat : public Component {
public:
    void Init(std::shared_ptr<VX::Data::ShopBoxInfo> info);
    void OnClick();

    // ---- What the question before a purchase repeats
    std::shared_ptr<VX::Data::ShopBoxInfo> info;
    Ref<Text> txtName, txtPrice;
    Ref<Image> imgHat, imgChip1, imgChip2, imgChip3, imgType;

private:
    enum Way { Gold, Free, Advert };  // how the user can get the hat now

    void Shown() override;
    void Hidden() override { countdown.Cancel(); }
    void Ask(Way way);
    void OnBuy(int errorCode, Way way);

    Way type = Gold;
    bool asked = false;  // waits for the server's answer
    Cancellation countdown;

    Ref<Text> txtTime, txtForFree;
    Ref<Image> bg;
    Ref<Object> panelNote, panelPrice, panelPriceAndTime, panelFree, panelAD;

    NAMES(ShopPanelHat, txtName, txtPrice, imgHat, imgChip1, imgChip2, imgChip3, imgType, txtTime, txtForFree, bg,
          panelNote, panelPrice, panelPriceAndTime, panelFree, panelAD, OnClick)
};
