/*
 * Books what the shop's replies grant and cost. Most purchases pass through `Gold`, which renews
 * `Data::Reward`, and then update their own part of the shop's records. `UseResource` is for
 * prices whose new balance the reply leaves out.
 */
#include "game/api/Shop.h"

#include "game/records/Account.h"
#include "game/records/Inventory.h"
#include "game/records/Mail.h"
#include "game/records/Missions.h"
#include "game/records/Offers.h"
#include "game/records/PlayerList.h"
#include "game/records/Reward.h"
#include "game/records/Shop.h"

namespace VX::Http {

// Takes the price from the balance that belongs to `type`; types not listed change nothing.
void Shop::UseResource(int type, int64_t price, int param) {
    using Data::Account, Data::RewardType;
    // Takes no more than is there: a price of 80 from a balance of 50 leaves 0, not -30.
    const auto spend = [price](auto& balance) { balance -= std::min<int64_t>(balance, price); };
    // A negative price would otherwise raise the balance.
    if (price <= 0) return;
    switch (type) {
        case RewardType::Dollar:
            return spend(Account.money);
        case RewardType::Gold:
            return spend(Account.cash);
        case RewardType::Ball:
            return spend(Account.ball);
        case RewardType::DraftTicket:
            // Only kinds 1 to 4 are charged, and the kind is itself the index into `chip`.
            if (param >= 1 && param <= 4) spend(Account.chip[size_t(param)]);
            return;
        case RewardType::AdTicket:
        case RewardType::Cure:
        case RewardType::Pill:
        case RewardType::SetplayCoin:
        case RewardType::TacticsCoin:
            // The price is capped before the cast, as a larger one would not fit into an int.
            Data::Inventory.UseNum(type, int(std::min<int64_t>(price, INT32_MAX)));
    }
}

void ShopRes::GetShopInfo(const Json& reply) { Data::Shop.SetData(reply); }

void ShopRes::Gold(const Json& reply) { Data::Reward.Renew(reply); }

void ShopRes::GemAd(const Json& reply) {
    Gold(reply);
    Data::Shop.goldAdRemainTime.ReadFrom(reply["time"]);
}

void ShopRes::BuyDraftPlayer(const Json& reply) {
    Data::PlayerList.AddNewPlayer(reply["itemId"].Int(), reply["number"]);
}

void ShopRes::GetChipShopRenewal(const Json& reply) { Data::Shop.SetDataChipShop(reply); }

void ShopRes::BuyChipShopRenewal(const Json& reply) {
    Gold(reply);
    const int count = reply["count"].Int();
    // Without a matching slot there is no price to go by, so neither the slot's count nor a
    // balance changes.
    if (const auto slot = Data::Shop.GetChipShopInfo(reply["id"].Int())) {
        slot->slotBuy = Data::Sum(slot->slotBuy, count);
        // Widened before multiplying: 100000 pieces at 30000 make 3000000000, which is more than
        // an int holds.
        Shop::UseResource(slot->priceType, int64_t(count) * slot->price, slot->priceParam);
    }
}

void ShopRes::RefreshChipShopADRenewal(const Json& reply) { Data::Shop.SetAsRefreshedChipShop(reply["id"].Int()); }

void ShopRes::BuyTreasureChest(const Json& reply) {
    Gold(reply);
    reply.ReadMember("stack", Data::Shop.hatStack);
    Data::Shop.ReadHatOdds(reply);
}

// `Clear` has to come after `Gold`, which would otherwise fill the rewards again.
void ShopRes::BuyDirectPurchaseItem(const Json& reply) {
    Gold(reply);
    Data::Shop.SetData(reply);
    Data::Reward.Clear();  // the screen shows these rewards itself
    Data::GuideMission.UpdateCounter(reply);
}

void ShopRes::RefreshDirectPurchaseItem(const Json& reply) { Data::Shop.SetDataDailySpecial(reply); }
void ShopRes::GetPayUserGift(const Json& reply) { Data::GiftBox.UpdateGiftCount(reply); }

void ShopEventRes::GetInfo(const Json& reply) { Data::ShopEventNewInfo.SetData(reply); }

void ShopEventRes::BuyThankYouPurchaseGiftPack(const Json& reply) {
    ShopRes::Gold(reply);
    auto& offer = Data::ShopEventNewInfo.thankyouPurchasePack;
    // "table" holds the offer that follows the one just bought. Without it the offer ends: it is
    // no longer available and `isDiasble` is set. With it the flag is taken back.
    const Json next = reply["table"];
    if (next) {
        offer.SetData(next);
    } else {
        offer.isAvailable = false;
    }
    offer.isDiasble = !next;
}

}  // namespace VX::Http
