/// A piggy bank: what is in it, and when it is full. There are two: gems fall into one after each win, into the other
/// after each defeat.
#pragma once

#include "engine/canvas/Controls.h"
#include "game/core/PopUpController.h"

namespace VX::Data {
struct PiggyBankInfo;
}

class PopupBank : public PopUpController {
public:
    /// `isDraftTab`: opened in the shop, whose red dot for a full bank then goes out.
    void OpenVictoryBank(bool isDraftTab);
    void OpenDeafeatBank(bool isDraftTab);
    /// By themselves, once a season, when they are full.
    void AppearPopupBank();
    void AppearDefeatPopupBank();

private:
    void Hidden() override;
    void Open(const VX::Data::PiggyBankInfo& bank, const char* title, const char* text, const char* mark);

    Ref<Text> txtTitle, txtDesc2, txtMinGoldText, txtMaxGoldText, txtValueCount, txtDialougeBox;
    Ref<Image> PiggySlider, imgMark;

    NAMES(PopupBank, txtTitle, txtDesc2, txtMinGoldText, txtMaxGoldText, txtValueCount, txtDialougeBox, PiggySlider,
          imgMark)
};
