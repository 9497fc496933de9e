#include "game/shop/RewardIcons.h"

#include "game/core/GameLook.h"
#include "game/core/GameSound.h"
#include "game/core/Rewards.h"
#include "game/lobby/MainUIManager.h"
#include "game/records/Reward.h"

using VX::Data::RewardType;

void FlyReward(int type, int param, const Element& from) {
    constexpr int icons = 5;
    VX::Data::Reward.Clear();  // no other page shows it once more
    if (type != RewardType::DraftTicket) return Hub().AnimationGet(type, from.Middle(), icons);
    Rewards::Fly(GameLook::Reward(type, param), from.Middle(), Hub().bottomButtonShop->object(), icons, [](bool first) {
        if (first) GameSound::Play("pickchip");
    });
}
