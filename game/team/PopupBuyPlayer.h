/// A player of the draft: what he can do, how far he can still get, and what he costs.
#pragma once

#include "game/records/Shop.h"
#include "game/team/PopupPlayer.h"

class PopupBuyPlayer : public PopupPlayer {
public:
    using PopupPlayer::Open;
    void Open(std::shared_ptr<VX::Data::Player> player, const VX::Data::DraftInfo& offer, std::function<void()> cbOk);
    /// The popup stays open until the player is signed.
    void OnBuy();

    // ---- For the tour
    Ref<Element> btnBuyPosition;
    bool isAffordable = false;  // when the popup was opened

private:
    std::function<void()> onOkCallback;
    Ref<Text> txtPrice;
    Ref<Image> imgChip;

    NAMES(PopupBuyPlayer, btnBuyPosition, txtPrice, imgChip, OnBuy)
};
