/// The shop and the offers of the lobby. What a reply grants waits in `Data::Reward` to be shown.
#pragma once

#include "game/api/Operation.h"

namespace VX::Http {

namespace ShopRes {
Parser GetShopInfo, GemAd, Gold, BuyDraftPlayer, GetChipShopRenewal, BuyChipShopRenewal, RefreshChipShopADRenewal,
    BuyTreasureChest, BuyDirectPurchaseItem, RefreshDirectPurchaseItem, GetPayUserGift;
}

namespace Shop {
inline constexpr Operation<> GetShopInfo{"/Shop/list", ShopRes::GetShopInfo};

inline constexpr Operation<> GemAd{"/Shop/gemAd", ShopRes::GemAd};
/// Buys the offer in that row, from 1.
inline constexpr Operation<int> Dollar{"/Shop/money", {"itemId"}, ShopRes::Gold};

// Players for chips. The screen subtracts the chips itself.
inline constexpr Operation<int, int> BuyDraftPlayer{
    "/Shop/buyDraftPlayer", {"slotId", "itemId"}, ShopRes::BuyDraftPlayer};
inline constexpr Operation<int, int> BuySuperDraftPlayer{
    "/Shop/buySuperDraftPlayer", {"slotId", "itemId"}, ShopRes::BuyDraftPlayer};
inline constexpr Operation<> RefreshDraftAD{"/Shop/refreshDraftAD", ShopRes::GetShopInfo};

/// A hat for gems. Free hats, and those for an advert, belong to AdReward.
inline constexpr Operation<int> BuyTreasureChest{"/Shop/buyTreasureChest", {"boxId"}, ShopRes::BuyTreasureChest};

// The chip shop, in its present form and in the earlier one
inline constexpr Operation<> GetChipShopRenewal{"/chipshop/getChipShop", ShopRes::GetChipShopRenewal};
inline constexpr Operation<int, int> BuyChipShopRenewal{
    "/chipshop/buyChipShop", {"slotId", "count"}, ShopRes::BuyChipShopRenewal};
inline constexpr Operation<int> RefreshChipShopARenewal{
    "/chipshop/refreshChipShopAD", {"slotId"}, ShopRes::RefreshChipShopADRenewal};
inline constexpr Operation<int, int, int, int> BuyChipShop{
    "/Shop/buyChipShop", {"slotId", "type", "num", "param"}, ShopRes::Gold};
inline constexpr Operation<> RefreshChipShopAD{"/Shop/refreshChipShopAD", ShopRes::GetShopInfo};

inline constexpr Operation<int, int, int> BuyDailySpecial{
    "/Shop/buyDirectPurchaseItem", {"index", "type", "value"}, ShopRes::BuyDirectPurchaseItem};
inline constexpr Operation<> RefreshDailySpecial{"/Shop/refreshDirectPurchaseItem", ShopRes::RefreshDirectPurchaseItem};
inline constexpr Operation<> GetPayUserGift{"/Shop/getPayingUserGift", ShopRes::GetPayUserGift};

/// Takes a price from the records after a purchase whose reply leaves out that balance. `type` is a reward type,
/// `param` the kind of chip.
void UseResource(int type, int64_t price, int param);
}  // namespace Shop

namespace ShopEventRes {
Parser GetInfo, BuyThankYouPurchaseGiftPack;
}
namespace ShopEvent {
inline constexpr Operation<> GetInfo{"/Shop/eventInfo", ShopEventRes::GetInfo};
inline constexpr Operation<int> BuyThankYouPurchaseGiftPack{
    "/Shop/buyThankYouPurchaseGiftPack", {"lv"}, ShopEventRes::BuyThankYouPurchaseGiftPack};
}  // namespace ShopEvent

}  // namespace VX::Http
