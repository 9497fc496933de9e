/// The shop's tab of the lobby: players and chips, the season's pass, and supplies. It says what is new in each of
/// them.
#pragma once

#include "game/core/GameInfo.h"
#include "game/core/TabAndScrollView.h"
#include "game/shop/Packs.h"
#include "game/shop/ShopDraft.h"

class ShopNew : public Component, public TabAndScrollView {
public:
    Ref<ShopDraft> draft;
    Ref<PackManager> packManager;
    bool bBattlePassPopup = false;  // the passes are about to be introduced anyway

    void UpdateAlarm();
    /// Of the open tab: what always helps stands last.
    void ShowEnd();
    /// The gift for faithful clubs has been taken, or there is a new one.
    void GoldBoxEndup();
    /// Another tab of the lobby is chosen: the hint to scroll goes.
    void DestroyExposeScroll();

    // ---- The first visits. The tour sets the first two flags, for its own visit and for the one after it: then the
    // chip shop is explained. On the third one the player is shown that the draft goes on below.
    static inline GameInfo::Flag bFirstVisiting{"bFirstVisiting"}, bSecondVisiting{"bSecondVisiting"},
        bThirdVisiting{"bThirdVisiting"};
    Ref<Element> TutoShopButtonPosition, TutoDraftButtonPosition, SecondVisitFocusPosition;

    // ---- Buttons
    void OnThankBuyReward();
    void OnGoldPiggyBank();
    void OnRedPiggyBank();
    void OnShopPopupPercentage();

private:
    void Shown() override;
    void OnReleaseTab1() override;
    void OnReleaseTab2() override;

    void VisitingDraft();
    bool Visit(GameInfo::Flag& known);
    void ShowScrollHint();

    Ref<Object> scrollHint;
    Ref<Object> alarmDraft, alarmBattlePass, alarmResource;
    Ref<Object> alarmGoldPiggy, alarmRedPiggy, alarmGoldBox;
    Ref<Button> GoldBoxButton;
    Ref<Object> btnPercentage;

    NAMES(ShopNew, draft, packManager, TutoShopButtonPosition, TutoDraftButtonPosition, SecondVisitFocusPosition,
          scrollHint, alarmDraft, alarmBattlePass, alarmResource, alarmGoldPiggy, alarmRedPiggy, alarmGoldBox,
          GoldBoxButton, btnPercentage, UpdateAlarm, DestroyExposeScroll, OnThankBuyReward, OnGoldPiggyBank,
          OnRedPiggyBank, OnShopPopupPercentage)
};
