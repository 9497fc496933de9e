/// The shop's first tab: players for chips, hats with chips in them, and the chip shop.
#pragma once

#include "engine/canvas/Controls.h"
#include "engine/core/Routine.h"
#include "game/core/LobbyWidgets.h"
#include "game/core/LocalTime.h"
#include "game/shop/ShopPanelChipShop.h"
#include "game/shop/ShopPanelDraft.h"
#include "game/shop/ShopPanelHat.h"

class ShopDraft : public Component {
public:
    /// The whole tab, from the records.
    void Init();
    /// The counters of the four kinds of chips; with `animation` they run to what the club has.
    void UpdateChips(bool animation);
    void UpdateDraft();
    void UpdateHat();
    void UpdateChipShop();
    /// Signs that player. When the chips don't suffice yet, shows the hats in which they can be found.
    void Sign(const std::shared_ptr<VX::Data::DraftInfo>& offer);
    /// Chips of that kind fly out of a place on the screen to their counter.
    void AnimationGet(int kind, glm::vec2 from, int count);

    // ---- For the tour
    void SetFocusOnDraft(std::function<void()> callback) { Focus(draftList.front()->object(), std::move(callback)); }
    void SetFocusOnChipShop(std::function<void()> callback) {
        isWanted = true;
        UpdateChipShop();
        Focus(*groupChipShop, std::move(callback));
    }
    Ref<Object> groupChipBox;
    std::vector<Ref<ShopPanelHat>> hatList;
    std::vector<Ref<ShopPanelDraft>> draftList;

    // ---- Buttons
    void OnInfo();
    void OnDraftADRefresh();
    void OnChipShopADRefresh();

private:
    /// Some goods are replaced by the server after a while.
    struct Renewal {
        Cancellation countdown;
        float pause = 0;  // seconds before a server that had nothing new yet is asked again
    };

    void Shown() override;
    void Hidden() override;

    void InitSuperDraftTimer();
    void CountDown(Renewal& goods, const Ref<Text>& text, const LocalTime& end, const char* words,
                   void (ShopDraft::*renew)());
    void ReloadShopInfo();
    void ReloadChipShop();
    void ShowRenewed();
    void Focus(const Object& part, std::function<void()> callback);

    Renewal draft, chipShop;
    bool isWanted = false;  // a newcomer was led to the chip shop, and sees it until he leaves
    Cancellation superDraft;

    Ref<Scroll> scrollRect;
    std::vector<Ref<PanelGem>> chips;  // by kind, from 1
    Ref<Text> txtDraftTimer, txtDraftLeague, txtSuperDraftTimer, txtHatStack, txtHatStackDesc, txtChipShopTimer;
    Ref<Button> btnDraftRefresh, btnChipShopRefresh;
    Ref<Object> panelSuperDraft, groupChipShop;
    Ref<Image> imgHatStack;
    std::vector<Ref<ShopPanelDraft>> superDraftList;
    std::vector<Ref<ShopPanelChipShop>> chipshopList;

    NAMES(ShopDraft, groupChipBox, hatList, draftList, scrollRect, chips, txtDraftTimer, txtDraftLeague,
          txtSuperDraftTimer, txtHatStack, txtHatStackDesc, txtChipShopTimer, btnDraftRefresh, btnChipShopRefresh,
          panelSuperDraft, groupChipShop, imgHatStack, superDraftList, chipshopList, OnInfo, OnDraftADRefresh,
          OnChipShopADRefresh)
};
