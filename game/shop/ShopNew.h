/// The shop's tab of the lobby: players and chips, the season's pass, and supplies. Red dots tell what is new in each
/// of them.
#pragma once

#include "game/core/Stored.h"
#include "game/core/TabAndScrollView.h"
#include "game/lobby/LobbyTab.h"
#include "game/shop/BattlePassPage.h"
#include "game/shop/Packs.h"
#include "game/shop/ShopDraft.h"

class ShopNew : public Component, public ShopTab, public TabAndScrollView {
public:
    Ref<ShopDraft> draft;
    Ref<BattlePassPage> battlePassPage;
    Ref<PackManager> packManager;
    bool bBattlePassPopup = false;  // the offer of the better passes is about to be opened anyway

    void UpdateAlarm() override;
    bool HasPackOf(int type) const override;
    void ShowChipShop() override;
    void LeadTo(int type) override;
    /// Scrolls the open tab to its end, where gems and dollars are.
    void ShowEnd();
    /// The gift box can be opened as long as there are gifts to come.
    void GoldBoxEndup();
    /// Another tab of the lobby is chosen: the hint to scroll goes.
    void DestroyExposeScroll() override;

    // ---- What the next visit explains. The tour sets the first flag during its own visit and the second one when it
    // ends: then the chip shop is explained. On the visit after that a hint shows that the list goes on below.
    static inline Stored<bool> bFirstVisiting{"bFirstVisiting"}, bSecondVisiting{"bSecondVisiting"},
        bThirdVisiting{"bThirdVisiting"};
    Ref<Element> SecondVisitFocusPosition;

    // ---- Buttons
    void OnThankBuyReward();
    void OnGoldPiggyBank();
    void OnRedPiggyBank();
    void OnShopPopupPercentage();

private:
    void Shown() override;
    void OnReleaseTab0() override;
    void OnReleaseTab1() override;
    void OnReleaseTab2() override;

    void VisitingDraft();
    bool Visit(Stored<bool>& known);
    void ShowScrollHint();
    void PushList();

    Ref<Object> scrollHint;
    Ref<Object> alarmDraft, alarmBattlePass, alarmResource;
    Ref<Object> alarmGoldPiggy, alarmRedPiggy, alarmGoldBox;
    Ref<Button> GoldBoxButton;
    Ref<Object> btnPercentage;

    NAMES(ShopNew, draft, battlePassPage, packManager, SecondVisitFocusPosition, scrollHint, alarmDraft,
          alarmBattlePass, alarmResource, alarmGoldPiggy, alarmRedPiggy, alarmGoldBox, GoldBoxButton, btnPercentage,
          OnThankBuyReward, OnGoldPiggyBank, OnRedPiggyBank, OnShopPopupPercentage)
};
