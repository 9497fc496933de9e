/*
 * Offers a player of the draft for signing. ToSign::Open looks for an open offer with his itemId
 * and passes it on with a callback that signs him; without such an offer nothing opens. OnBuy runs
 * that callback only while the player list has room. Otherwise it shows a message, whose callback
 * keeps him in ToSign::awaited, closes all popups and switches to the team.
 */
#include "game/team/PopupBuyPlayer.h"

#include "game/core/GameLook.h"
#include "game/core/kuJsonTable.h"
#include "game/lobby/MainUIManager.h"
#include "game/people/ToSign.h"
#include "game/records/Reward.h"
#include "game/shop/ShopNew.h"

void PopupBuyPlayer::Open(std::shared_ptr<VX::Data::Player> who, const VX::Data::DraftInfo& offer,
                          std::function<void()> cbOk) {
    onOkCallback = std::move(cbOk);
    txtPrice->Set(Format("x {0}", offer.chipPrice));
    imgChip->SetPicture(GameLook::Reward(VX::Data::RewardType::DraftTicket, offer.chipType));
    // Changes the shared record itself, and has to come before the inherited Open, which draws the
    // number.
    who->stat.BACK_NUM = VX::Data::PlayerList.FreeNumber(who->stat.BACK_NUM);
    Open(std::move(who));
}

void ToSign::Open(const std::shared_ptr<VX::Data::Player>& player) {
    for (const auto& offer : VX::Data::Shop.draftTable)
        if (offer->IsOpen() && offer->itemId == player->itemId)
            return Hub().Get<PopupBuyPlayer>().Open(player, *offer,
                                                    [offer] { Hub().Get<ShopNew>().draft->Sign(offer); });
}

void PopupBuyPlayer::OnBuy() {
    if (VX::Data::PlayerList.IsMax())
        return Hub().OpenPopupMessage(
            kuJsonTable::getLocalData("Team_Lang", "DES_TEAM_0006"),
            [who = player] {
                ToSign::awaited = who;
                PopUpController::CloseAllPopup();
                Hub().bottomButtonTeam->Set(true);
            },
            true);
    onOkCallback();
}
