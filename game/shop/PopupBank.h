/// A piggy bank: what is in it, and when it is full. There are two: gems fall into one after each win, into the other
/// after each defeat.
#pragma once

#include "engine/canvas/Controls.h"
#include "game/core/PopUpController.h"
#include "game/core/Stored.h"

namespace VX::Data {
struct PiggyBankInfo;
}

class PopupBank : public PopUpController {
public:
    /// `isDraftTab`: opened in the shop, whose red dot for a full bank then goes out.
    void OpenVictoryBank(bool isDraftTab);
    void OpenDeafeatBank(bool isDraftTab);
    /// These open by themselves, once a day, when a bank is full.
    void AppearPopupBank();
    void AppearDefeatPopupBank();
    static inline Daily<bool> bPiggyBankWin{"bPiggyBankWin", true},
        bPiggyBankLose{"bPiggyBankLose", true};  // whether they may still open today

private:
    void Hidden() override;
    void Open(const VX::Data::PiggyBankInfo& bank, const char* title, const char* text, const char* mark);

    Ref<Text> txtTitle, txtDesc2, txtMinGoldText, txtMaxGoldText, txtValueCount, txtDialougeBox;
    Ref<Image> PiggySlider, imgMark;

    NAMES(PopupBank, txtTitle, txtDesc2, txtMinGoldText, txtMaxGoldText, txtValueCount, txtDialougeBox, PiggySlider,
          imgMark)
};
