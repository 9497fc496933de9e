/*
 * Reads the season's pass with its steps and tells whether a reward waits to be taken. A purchased
 * pass also frees the user from adverts, so a new state is passed on to the account.
 */
#include "game/records/BattlePass.h"

#include "game/records/Account.h"

namespace VX::Data {

Only<struct BattlePass> BattlePass;

void BattlePassInfo::SetData(const Json& row) {
    row.ReadRow(std::ignore, step, battlePoint, giftType, giftParam, giftNum, vipGiftType, vipGiftParam, vipGiftNum,
                gemUnlock, vvipGiftType, vvipGiftParam, vvipGiftNum);
    // The call above reads up to index 12; the marks of what was received stand at 14 to 16.
    freeReward = row[14].Int() == 1;
    passReward = row[15].Int() == 1;
    vvipReward = row[16].Int() == 1;
}

void BattlePass::SetData(const Json& reply) {
    // Added to the old value, so that a later reply without the news doesn't wipe it out.
    newSeason |= reply["new"].Int() == 1;
    prevGift |= reply["prevGift"].Int() == 1;
    if (const Json info = reply["info"]) {
        info.ReadRow(season, point, step, buyBattlepass, seasonEndTime, maxPoint);
        // Must follow the reading, since it looks at buyBattlepass.
        Account.UpdateSkipRewardAds();
    }
    Refill(list, reply["table"]);
}

bool BattlePass::IsAvailableReward() const {
    for (const auto& row : list) {
        // Relies on rows in rising order: at step 3, the row of step 4 ends the search.
        if (row->step > step) return false;
        // A diamond pass counts as purchased too, so its owner is due all three rewards of a step.
        if (!row->freeReward || (IsPurchaseUser() && !row->passReward) || (IsDia() && !row->vvipReward)) return true;
    }
    return false;
}

}  // namespace VX::Data
