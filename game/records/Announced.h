#pragma once

#include "game/records/Account.h"
#include "game/records/Reward.h"

namespace VX::Data {

/// The amount of a reward as screens show it: dollars are multiplied by the account's factor.
inline int Announced(int type, int num) {
    return type == RewardType::Dollar ? Whole(std::floor(float(num) * Account.dollarRewardMultiply)) : num;
}

}  // namespace VX::Data
