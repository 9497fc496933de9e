#pragma once

#include "game/records/Record.h"

namespace VX::Data {

/// A player who can be drafted for chips.
struct DraftInfo {
    int slotId = 0, slotBuy = 0;  // slots count from 1; slotBuy is 1 once the player was bought
    int itemId = 0, chipType = 0, chipPrice = 0, isNew = 0;

    int Stars() const;
    /// Neither this offer nor another way has brought him to the club.
    bool IsOpen() const;
};

/// Goods that can be bought only a few times in each period.
struct ChipShopInfo {
    void SetData(const Json& row) {
        row.ReadRow(slotId, type, param, num, priceType, priceParam, price, buyType, buyMaxNum, slotBuy, adRefresh);
    }
    bool IsAvailableAdRefresh() const { return adRefresh == 0; }

    int slotId = 0, type = 0, param = 0, num = 0;
    int priceType = 0, priceParam = 0, price = 0;
    int buyType = 0;  // the period: 1 a day, 2 a week, 3 a month
    int buyMaxNum = 0, slotBuy = 0, adRefresh = 0;
};

/// A chest, which the game calls a hat, and the kinds of chips that can be in it.
struct ShopBoxInfo {
    void SetData(const Json& row) { row.ReadRow(boxId, type, price, chip1, chip2, chip3); }
    void ReadOdds(const Json& row) {
        auto& [first, second, third] = odds;
        row.ReadRow(first.percent, first.num, second.percent, second.num, third.percent, third.num);
    }
    std::string name() const;

    int boxId = 0, type = 0, price = 0, chip1 = 0, chip2 = 0, chip3 = 0;
    struct Odds {
        int percent = 0, num = 0;
    };
    std::array<Odds, 3> odds;  // of these three kinds of chips, if it is bought now
};

/// Gems for sale; the first row is the one for an advert.
struct GoldInfo {
    virtual ~GoldInfo() = default;
    void SetData(const Json& row);
    virtual std::string name() const;

    int itemId = 0;  // from 1
    int num = 0, num_before = 0, bonus_rate = 0;
    std::string priceStr;
    int price = 0;
};

/// Dollars for gems.
struct DollarInfo : GoldInfo {
    std::string name() const override;
};

struct DailySpecialInfo {
    static constexpr int maxCount = 5;

    int type = 0, num = 0, count = 0, price = 0, priceType = 0;
};

struct Shop {
    /// Reads the parts of the shop that the reply holds. A super draft that it lacks is over.
    void SetData(const Json& reply);
    /// Each hat that is bought may change what the next one can hold.
    void ReadHatOdds(const Json& reply);
    void SetDataChipShop(const Json& reply);
    void SetDataDailySpecial(const Json& reply);
    std::shared_ptr<ChipShopInfo> GetChipShopInfo(int slotId) const {
        return Find(chipshopTable, &ChipShopInfo::slotId, slotId);
    }
    /// After an advert, these goods can be bought again.
    void SetAsRefreshedChipShop(int slotId);
    bool IsAvailableGoldAd() const { return goldAdRemainTime.state == LocalTime::Empty || goldAdRemainTime.Passed(); }

    Rows<DraftInfo> draftTable;
    LocalTime draftRegenTime = "";
    int draftRefresh = 0;                        // 0: the players can be exchanged for an advert
    int draftLeagueFrom = 0, draftLeagueTo = 0;  // the leagues from which the players come
    Rows<DraftInfo> superDraftTable;
    LocalTime superDraftTimeBegin = "", superDraftTimeEnd = "";
    bool superDraftAvailable = false;

    Rows<ChipShopInfo> chipshopTable;
    LocalTime chipshopRegenTime = "";
    int chipshopRefresh = 0;

    Rows<ShopBoxInfo> hatTable;
    int hatStack = 0, hatStackMax = 0;  // a full meter gives a better hat
    int freeChestPrice = 0;

    Rows<GoldInfo> goldTable;
    LocalTime goldAdRemainTime = "";  // when an advert gives gems again; empty: now
    Rows<DollarInfo> dollarTable;

    Rows<DailySpecialInfo> dailySpecialTable;
    LocalTime dailySpecialEndTime = "";
    bool newDailySpecial = false;
    int dailyRefresh = 0;
};
extern Only<struct Shop> Shop;

}  // namespace VX::Data
