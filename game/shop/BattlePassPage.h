/// The season pass, a tab of the shop: a ladder of steps with three rewards each. The club climbs it with points from
/// its games, or pays gems for the next step.
#pragma once

#include "engine/canvas/Controls.h"
#include "engine/core/Routine.h"
#include "game/core/PopUpController.h"
#include "game/core/Stored.h"
#include "game/records/BattlePass.h"

/// One of a step's three rewards.
class BattlePassItem : public Component {
public:
    enum Track { Free, Premium, Diamond };
    void Init(int step, Track track);
    void OnRelease();
    bool Waits() const { return waits; }
    /// Swells and glows while it waits to be taken: not at all at 0, most at 1.
    void Beat(float part);

private:
    bool IsOwned() const;
    void CheckItem();

    int step = 1;
    Track track = Free;
    bool waits = false;
    Ref<Image> img;
    Ref<Text> txt;
    Ref<Object> check;
    Ref<Element> whiteBox;
    Maybe<Object> lock;

    NAMES(BattlePassItem, img, txt, check, whiteBox, lock, OnRelease)
};

/// A step of the ladder. Below the last one that was reached stands the button that buys the next one.
class BattlePassList : public Component {
public:
    void SetList(const VX::Data::BattlePassInfo& info);
    /// One of its rewards waits to be taken.
    bool Waits() const {
        return std::ranges::any_of(items, [](const auto& item) { return item->Waits(); });
    }
    /// Shows that this step has just been reached.
    void AnimationMoveBar();

    std::vector<Ref<BattlePassItem>> items;  // by track

private:
    Ref<Text> battleNumber, txtBtnGem;
    Ref<Image> UnlockButton;
    Ref<Element> unlockBg;
    Ref<Object> unlockPosition, Btns;
    std::vector<Ref<Object>> unlockBar;    // the lit parts of the ladder before and after the step's number
    std::vector<std::string> UnlockColor;  // looks of the step's number: when it has been reached, and before

    NAMES(BattlePassList, items, battleNumber, txtBtnGem, UnlockButton, unlockBg, unlockBar, unlockPosition, Btns,
          UnlockColor)
};

class BattlePassPage : public Component {
public:
    /// Fills the page from the record.
    void SetInfo();
    /// Shows that the next step has been reached, after gems were paid for it.
    void NextUnlock();
    /// Opens the offer of the better passes, once a league day and only for clubs that have none.
    void OneDayOfPopup();
    static inline Daily<bool> OneDayBattlePassPopup{"OneDayBattlePassPopup", true};  // until it was opened
    void OpenBattlePassAll();
    /// The first reward in sight that waits to be taken, if there is one.
    BattlePassItem* ToTake() const;
    /// Once all rewards of a step are taken, the nearest step where others wait comes to its place, under the finger.
    void BringNext(int taken);

    // ---- Buttons
    void OnUnLockBtn();

private:
    void Shown() override;
    void Hidden() override { countdown.Cancel(); }
    void Frame() override;
    Element* Row(int step) const;
    /// Lets the rows around the step that was reached come in one after the other.
    void DealRows();

    Cancellation countdown;
    Ref<Text> gaugeTxt, battleNumber, remainTxt;
    Ref<Image> ImgGaugeBar;
    Ref<Object> battleNumberCheck, premiumHeld, diamondHeld;
    Ref<Button> battlePassBuyBtn, battleDiaBuyBtn;
    Ref<Scroll> listView;
    std::vector<Ref<BattlePassList>> myList;

    NAMES(BattlePassPage, gaugeTxt, battleNumber, remainTxt, ImgGaugeBar, battleNumberCheck, premiumHeld, diamondHeld,
          battlePassBuyBtn, battleDiaBuyBtn, listView, myList, OnUnLockBtn)
};

/// Asks whether the next step shall be bought with gems.
class NoticeGemBuyBattlepass : public PopUpController {
public:
    void Open(int gems);
    void OnBuyRelease();

private:
    int unlockGem = 0;
    Ref<Image> imgNext;  // what the next step brings
    Ref<Text> gemTxt;
    Ref<Button> btnBuy;

    NAMES(NoticeGemBuyBattlepass, imgNext, gemTxt, btnBuy, OnBuyRelease)
};
