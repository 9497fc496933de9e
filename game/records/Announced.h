#pragma once

#include "game/records/Account.h"
#include "game/records/Reward.h"

namespace VX::Data {

/// So many of a kind, as screens announce them: dollars grow with the account.
inline int Announced(int type, int num) {
    return type == RewardType::Dollar ? Whole(std::floor(float(num) * Account.dollarRewardMultiply)) : num;
}

}  // namespace VX::Data
