/*
 * Works out what the town's buildings yield: the balls made since they were last collected, and
 * the stamina and dollars that the owned ones add. SetData joins three tables with the list of
 * owned buildings, giving each building the upgrade of its level, and then calculates the two
 * sums. Balls aren't stored but derived from the elapsed time at each call.
 */
#include "game/records/Built.h"

#include "game/core/kuJsonTable.h"
#include "game/records/Account.h"

namespace VX::Data {

Only<struct Built> Built;

void BuildingInfo::SetData(const Json& row) {
    row.ReadRow(building, type, price_type, build_price, lv_max, unlock_lv, build_order, training);
}

std::string BuildingInfo::Name() const {
    return kuJsonTable::getLocalData("Built_Lang", Format("BUILDING_NAME_{0:D3}", building));
}

int BuildingInfo::GetMaxGenPlus() const {
    // The account's factor is a percentage: 50 on a store of 200 gives room for 100 more.
    return upgrade ? Whole(std::nearbyint(Account.lvCoinStoreMul * float(upgrade->coin_store) * 0.01f)) : 0;
}

int BuildingInfo::GetGenBall(double later) const {
    if (last_gen_time.state != LocalTime::Known || type == BuildingType::Minigame || !upgrade) return 0;
    // Only full periods of 300 seconds count: after 750 seconds there are 2, which make 20 balls
    // at 10 a period. `later` asks the same for a moment that many seconds ahead.
    const float periods = std::floor(float((last_gen_time.Elapsed() + later) / 300));
    // The inner max keeps the upper bound from falling below 0, since clamp is undefined when its
    // bounds are the wrong way round.
    return std::clamp(Whole(periods * float(upgrade->coin_gen)), 0, std::max(0, MaxBalls()));
}

bool BuildingInfo::IsMaxBall() const { return upgrade && GetGenBall() >= MaxBalls(); }

void Built::SetData(const Json& reply) {
    // Each list is new after a login, even an empty one.
    upgrade.clear();
    building.clear();
    train.clear();
    Refill(upgrade, reply["upgrade"]);
    Refill(building, reply["building"]);
    Refill(train, reply["train"]);
    // Needs the upgrades read above. Buildings that aren't owned keep level 1's values; the loop
    // below replaces them for the others.
    for (const auto& info : building) info->upgrade = GetUpgradeInfo(1);
    for (const Json& row : reply["list"]) {
        const auto info = GetBuildingInfo(row[0].Int());
        // An owned building that the table doesn't know is passed over.
        if (!info) continue;
        row.ReadRow(std::ignore, info->level, info->last_gen_time);
        info->owned = true;
        info->upgrade = GetUpgradeInfo(info->level);
    }
    CalculateStaminaBuff();
    CalculateDollar();
}

int Built::CountOwnBuilding() const {
    return int(std::ranges::count_if(building, [](const auto& info) { return info->owned; }));
}

int Built::GetGenBall(double later) const {
    int sum = 0;
    for (const auto& info : building) {
        if (info->owned) sum = Sum(sum, info->GetGenBall(later));
    }
    return sum;
}

double Built::TimeToMake(uint64_t balls) const {
    constexpr double minute = 60, day = 24 * 60 * minute;  // after which every building is full
    // Tries minute by minute and returns the first that is enough. If one empty building makes 10
    // balls a period, 15 balls take two periods, so 600 seconds. What even a day can't bring gives
    // INFINITY.
    for (double later = 0; later <= day; later += minute)
        if (std::cmp_greater_equal(GetGenBall(later), balls)) return later;
    return INFINITY;
}

// `gain` picks the field of the upgrade to add up, so one loop serves both stamina and dollars.
int Built::SumOfOwned(int type, int BuildingUpgradeInfo::*gain) const {
    int sum = 0;
    for (const auto& info : building) {
        if (info->owned && info->type == type && info->upgrade) sum = Sum(sum, (*info->upgrade).*gain);
    }
    return sum;
}

// These two store their sums, so they have to run again after a building is bought or upgraded.
void Built::CalculateStaminaBuff() { staminaBuff = SumOfOwned(BuildingType::Stamina, &BuildingUpgradeInfo::stamina); }
void Built::CalculateDollar() { BuiltDollar = SumOfOwned(BuildingType::Income, &BuildingUpgradeInfo::dollar); }

}  // namespace VX::Data
