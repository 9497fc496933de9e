/// The shop's last tab: pack offers, piggy banks, gems for an advert and dollars for gems.
#pragma once

#include "engine/canvas/Controls.h"
#include "engine/core/Routine.h"
#include "game/records/Shop.h"
#include "game/shop/Packs.h"

/// Gems for an advert, or dollars for gems.
class ShopList : public Component {
public:
    void SetGemInfo(std::shared_ptr<VX::Data::GoldInfo> gems);
    void SetCoinInfo(std::shared_ptr<VX::Data::DollarInfo> dollars);

    // ---- Buttons
    void OnWatchAdGem();
    void OnBuyRelease();

    // ---- What the question before a purchase repeats
    Ref<Image> thumImg;
    Maybe<Image> ImageType;
    Ref<Text> nameTxt, countTxt;
    Maybe<Text> priceTxt;

private:
    void Hidden() override { gemAdTimer.Cancel(); }
    void Init(const VX::Data::GoldInfo& goods);
    void OnGemAd(int errorCode);
    void Buy();
    void OnBuy(int errorCode);

    std::shared_ptr<VX::Data::GoldInfo> info;
    bool asked = false;  // waits for the server's answer
    Cancellation gemAdTimer;

    Ref<Text> bfTxt, rateTxt;
    Ref<Object> rateImg;
    Maybe<Object> iconBest, panelTimer, groupAdTicket;
    Maybe<Text> txtTimer;
    Maybe<Button> btnWatchAd;

    NAMES(ShopList, thumImg, ImageType, nameTxt, countTxt, priceTxt, bfTxt, rateTxt, rateImg, iconBest, panelTimer,
          groupAdTicket, txtTimer, btnWatchAd, OnWatchAdGem, OnBuyRelease)
};

class ShopResources : public Component {
    void Shown() override;

    Ref<PackManager> packManager;
    Ref<Object> winBank, loseBank;
    std::vector<Ref<ShopList>> goldList, dollarList;

    NAMES(ShopResources, packManager, winBank, loseBank, goldList, dollarList)
};
