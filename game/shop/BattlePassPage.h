/// The season pass, a tab of the shop: a ladder of steps with three rewards each. Points from games lead up it, and
/// gems do so at once.
#pragma once

#include "engine/canvas/Controls.h"
#include "engine/core/Routine.h"
#include "game/core/PopUpController.h"
#include "game/records/BattlePass.h"

/// One of a step's three rewards.
class BattlePassItem : public Component {
public:
    enum Track { Free, Premium, Diamond };
    void Init(int step, Track track);
    void OnRelease();
    /// While it waits to be taken it swells and glows, by 0 to 1.
    void Beat(float part);

private:
    bool IsOwned() const;
    void GetItem();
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

/// A step. Below the last one that was reached stands the button to the next.
class BattlePassList : public Component {
public:
    void SetList(const VX::Data::BattlePassInfo& info);
    /// It has just been reached.
    void AnimationMoveBar();

    std::vector<Ref<BattlePassItem>> items;  // by track

private:
    Ref<Text> battleNumber, txtBtnGem;
    Ref<Image> UnlockButton;
    Ref<Element> unlockBg;
    Ref<Object> unlockPosition, Btns;
    std::vector<Ref<Object>> unlockBar;    // the lit ladder, up to its number and on from there
    std::vector<std::string> UnlockColor;  // looks of its number: reached, and ahead

    NAMES(BattlePassList, items, battleNumber, txtBtnGem, UnlockButton, unlockBg, unlockBar, unlockPosition, Btns,
          UnlockColor)
};

class BattlePassPage : public Component {
public:
    /// Everything, from the record.
    void SetInfo();
    /// The step that gems were paid for.
    void NextUnlock();
    /// Once a season the other passes introduce themselves.
    void OneDayOfPopup();
    void OpenBattlePassAll();

    // ---- Buttons
    void OnUnLockBtn();
    void OnPassBuyPopup();
    void OnDiaBuyPopup();

private:
    void Shown() override;
    void Hidden() override { countdown.Cancel(); }
    void Frame() override;
    Element* Row(int step) const;
    /// The steps around the one that he has reached.
    void DealRows();

    Cancellation countdown;
    Ref<Text> gaugeTxt, battleNumber, remainTxt;
    Ref<Image> ImgGaugeBar;
    Ref<Object> battleNumberCheck, premiumHeld, diamondHeld;
    Ref<Button> battlePassBuyBtn, battleDiaBuyBtn;
    Ref<Scroll> listView;
    std::vector<Ref<BattlePassList>> myList;

    NAMES(BattlePassPage, gaugeTxt, battleNumber, remainTxt, ImgGaugeBar, battleNumberCheck, premiumHeld, diamondHeld,
          battlePassBuyBtn, battleDiaBuyBtn, listView, myList, OneDayOfPopup, OnUnLockBtn, OnPassBuyPopup,
          OnDiaBuyPopup)
};

/// The next step at once, for gems?
class NoticeGemBuyBattlepass : public PopUpController {
public:
    void Open(int gems);
    void OnBuyRelease();

private:
    int unlockGem = 0;
    Ref<Text> gemTxt;
    Ref<Button> btnBuy;

    NAMES(NoticeGemBuyBattlepass, gemTxt, btnBuy, OnBuyRelease)
};
