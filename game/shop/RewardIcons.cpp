/*
 * Sends granted rewards on their way across the screen. ShowReward opens a popup for chips, which
 * starts their flight itself, and passes other types to FlyReward, which in turn leaves chips to
 * FlyChips.
 */
#include "game/shop/RewardIcons.h"

#include "game/core/GameInfo.h"
#include "game/core/GameLook.h"
#include "game/core/GameSound.h"
#include "game/core/kuJsonTable.h"
#include "game/core/Rewards.h"
#include "game/lobby/MainUIManager.h"
#include "game/records/Reward.h"
#include "game/shop/PopupBuyChipResult.h"

using VX::Data::RewardType;

constexpr int icons = 5;

void ShowReward(const VX::Data::RewardInfo& reward, const Element& from) {
    if (reward.type != RewardType::DraftTicket) return FlyReward(reward.type, reward.param, from);
    VX::Data::Reward.Clear();
    Hub().Get<PopupBuyChipResult>().Open(kuJsonTable::getLocalData("Common_Lang", "REWARD"), reward.param, reward.num);
}

void FlyReward(int type, int param, const Element& from) {
    VX::Data::Reward.Clear();
    if (type == RewardType::DraftTicket) return FlyChips(param, from);
    Hub().AnimationGet(type, from.Middle(), icons);
}

void FlyChips(int kind, const Element& from) {
    const auto arrived = [kind](bool first) {
        // Called for the icons as they land; the sound and the introduction belong to the first
        // one, or they would be repeated for the others.
        if (!first) return;
        GameSound::Play("pickchip");
        if (auto* hub = Find<MainUIManager>()) hub->Introduce(RewardType::DraftTicket, kind);
    };
    Object& shop = Hub().bottomButtonShop->object();
    // While the shop's button is inactive, the chips fly to the bag instead.
    Rewards::Fly(GameLook::Reward(RewardType::DraftTicket, kind), from.Middle(), shop.Active() ? shop : Hub().Bag(),
                 icons, arrived, chipsApart);
}

void TellDuringMatch(int errorCode) {
    if (GameInfo::IsPlaying()) Hub().ShowErrorPopup(errorCode);
}
