#pragma once

#include "game/records/Record.h"

namespace VX::Data {

struct BattlePassType {
    enum : int { FREE, PREMIUM, DIA };
};

/// A step with its three rewards: for everybody, for a pass, and for a diamond pass.
struct BattlePassInfo {
    void SetData(const Json& row);

    int step = 0, battlePoint = 0;  // steps count from 1; the points that a step takes
    int giftType = 0, giftParam = 0, giftNum = 0;
    int vipGiftType = 0, vipGiftParam = 0, vipGiftNum = 0;
    int vvipGiftType = 0, vvipGiftParam = 0, vvipGiftNum = 0;
    int gemUnlock = 0;                                                // gems for the next step
    bool freeReward = false, passReward = false, vvipReward = false;  // received
};

struct BattlePass {
    void SetData(const Json& reply);
    bool IsPurchaseUser() const { return IsPremium() || IsDia(); }
    bool IsPremium() const { return buyBattlepass == BattlePassType::PREMIUM; }
    bool IsDia() const { return buyBattlepass == BattlePassType::DIA; }
    bool IsItAllUnlocked() const { return step > 0 && !list.empty() && size_t(step) >= list.size(); }
    bool IsAvailableReward() const;
    /// Whether the user has ever taken a reward of a pass. Until then the points of the pass would mean nothing to him.
    bool IsKnown() const {
        return season > 1 || std::ranges::any_of(list, [](const auto& row) { return row->freeReward; });
    }

    int season = 0, step = 0, point = 0, maxPoint = 0;
    int buyBattlepass = BattlePassType::FREE;
    LocalTime seasonEndTime;
    Rows<BattlePassInfo> list;
    bool newSeason = false, prevGift = false;  // until the page is opened
};
extern Only<struct BattlePass> BattlePass;

}  // namespace VX::Data
