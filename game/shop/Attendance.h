/// The daily check-in: a gift for each day on which the user opens the game, in rounds of 21 days, and then a look at
/// tomorrow's gift.
#pragma once

#include "engine/canvas/Controls.h"
#include "game/core/PopUpController.h"
#include "game/people/ToSign.h"

class AttendanceSlot : public Component {
public:
    void Init(int day, bool taken, bool isToday);
    /// Dims the card of a day that lies far ahead.
    void SetFar(bool far);
    /// Ticks the gift off while the user watches.
    void ShowCurrentReward();

private:
    std::string baseSprite, draftSprite;
    float swell = 1.05f;  // today's card swells to this scale and back, over and over
    Ref<Image> slotImg, imgReward;
    Ref<Text> txtDay, txtValue;
    Ref<Element> panelCheck;
    Ref<Object> animator, today;

    NAMES(AttendanceSlot, baseSprite, draftSprite, swell, slotImg, imgReward, txtDay, txtValue, panelCheck, animator,
          today)
};

/// Opens when the server has granted the gift; the button only hands it over.
class AttendancePopup : public PopUpController {
public:
    void OnGetReward();

private:
    void Shown() override;
    void Hidden() override;
    void Celebrate();

    std::vector<Ref<AttendanceSlot>> slot;
    Ref<AttendanceSlot> currentSlot;
    Ref<Object> btnConfirm;
    Ref<Button> btnGet;

    NAMES(AttendancePopup, slot, btnConfirm, btnGet, OnGetReward)
};

class AttendanceTomorrow : public PopUpController {
public:
    void OpenPopTomorrowReward();
    /// The popup behind it closes as well.
    void OnClosing();
    void OnClose() override { OnClosing(); }

private:
    Ref<Image> ItemImg, ItemSmallImg, imgChip;
    Ref<Text> txtQuantity, txtName, txtPrice;
    Ref<ToSign> toSign;  // the player whom tomorrow's chips help to sign

    NAMES(AttendanceTomorrow, ItemImg, ItemSmallImg, imgChip, txtQuantity, txtName, txtPrice, toSign, OnClosing)
};
