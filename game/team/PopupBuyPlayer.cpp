#include "game/team/PopupBuyPlayer.h"

#include "game/core/GameLook.h"
#include "game/core/kuJsonTable.h"
#include "game/core/ShirtNumber.h"
#include "game/lobby/MainUIManager.h"
#include "game/people/ToSign.h"
#include "game/records/Reward.h"
#include "game/shop/ShopNew.h"

void PopupBuyPlayer::Open(std::shared_ptr<VX::Data::Player> who, const VX::Data::DraftInfo& offer,
                          std::function<void()> cbOk) {
    onOkCallback = std::move(cbOk);
    txtPrice->Set(Format("x {0}", offer.chipPrice));
    imgChip->SetPicture(GameLook::Reward(VX::Data::RewardType::DraftTicket, offer.chipType));
    std::set<int> worn;
    for (const auto& own : VX::Data::PlayerList.list) worn.insert(own->stat.BACK_NUM);
    who->stat.BACK_NUM = FreeShirtNumber(who->stat.BACK_NUM, worn);
    Open(std::move(who));
}

void ToSign::OnToSign() {
    if (!card->object().OwnActive()) return;
    Hub().Get<PopupBuyPlayer>().Open(card->player, *offer,
                                     [offer = offer] { Hub().Get<ShopNew>().draft->Sign(offer); });
}

void PopupBuyPlayer::OnBuy() {
    if (VX::Data::PlayerList.IsMax())
        return Hub().OpenPopupMessage(
            kuJsonTable::getLocalData("Team_Lang", "DES_TEAM_0006"),
            [] {
                PopUpController::CloseAllPopup();
                Hub().bottomButtonTeam->Set(true);
            },
            true);
    onOkCallback();
}
