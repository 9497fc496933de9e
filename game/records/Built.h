#pragma once

#include "game/core/Protocol.h"
#include "game/records/Record.h"

namespace VX::Data {

/// What a level of any building costs and gives.
struct BuildingUpgradeInfo {
    int lv = 0, cost_type = 0;
    int64_t upgrade_cost = 0;
    int coin_gen = 0;  // balls in each full five minutes
    int coin_store = 0, stamina = 0, shape = 0, dollar = 0;

    void SetData(const Json& row) {
        row.ReadRow(lv, cost_type, upgrade_cost, coin_gen, coin_store, stamina, shape, dollar);
    }
};

struct BuildingInfo {
    void SetData(const Json& row);
    std::string Name() const;
    /// How many more balls the building stores than its level says.
    int GetMaxGenPlus() const;
    /// The most balls that it holds.
    int MaxBalls() const { return upgrade ? Sum(GetMaxGenPlus(), upgrade->coin_store) : 0; }
    /// How many balls wait to be collected now, or will wait in `later` seconds.
    int GetGenBall(double later = 0) const;
    bool IsMaxBall() const;

    int building = 0, type = 0;  // its id, and a BuildingType
    int price_type = 0, build_price = 0, lv_max = 0, unlock_lv = 0, build_order = 0;
    int training = 0;  // the rating that it trains, from 1
    int level = 1;
    LocalTime last_gen_time = "";  // of the last collection
    bool owned = false;
    std::shared_ptr<BuildingUpgradeInfo> upgrade;  // the row of the building's level; none beyond the end of the table
};

/// The price of the n-th training of one rating of one player.
struct TrainInfo {
    int train_num = 0, price_type = 0, price = 0;

    void SetData(const Json& row) { row.ReadRow(train_num, price_type, price); }
};

/// The club's town.
struct Built {
    void SetData(const Json& reply);
    std::shared_ptr<BuildingInfo> GetBuildingInfo(int id) const { return Find(building, &BuildingInfo::building, id); }
    std::shared_ptr<BuildingInfo> GetBuildingInfoByBuildOrder(int order) const {
        return Find(building, &BuildingInfo::build_order, order);
    }
    std::shared_ptr<BuildingUpgradeInfo> GetUpgradeInfo(int lv) const {
        return Find(upgrade, &BuildingUpgradeInfo::lv, lv);
    }
    std::shared_ptr<TrainInfo> GetTrainInfo(int number) const { return Find(train, &TrainInfo::train_num, number); }
    int GetTrainMax() const { return int(train.size()); }
    int CountOwnBuilding() const;
    int GetGenBall(double later = 0) const;
    /// Seconds until so many balls wait to be collected; infinite when the buildings can't hold that many.
    double TimeToMake(uint64_t balls) const;
    /// Is called after something was built or raised.
    void CalculateStaminaBuff();
    void CalculateDollar();

    Rows<BuildingInfo> building;
    Rows<BuildingUpgradeInfo> upgrade;
    Rows<TrainInfo> train;
    int staminaBuff = 0;  // for each of the club's players in a match
    int BuiltDollar = 0;  // with each match's reward

private:
    int SumOfOwned(int type, int BuildingUpgradeInfo::*gain) const;
};
extern Only<struct Built> Built;

}  // namespace VX::Data
