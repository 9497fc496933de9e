/*
 * Shows one player on offer in the draft and carries his signing through. A click may first bring
 * a notice, then opens his page, whose confirmation leads to Buy; Sign goes there directly. Buy
 * compares the slot and counts the chips before it asks the server, and a success marks the offer
 * as taken and redraws the card. The page's callback holds the offer that it was opened with,
 * while info may meanwhile point to a newer one.
 */
#include "game/shop/ShopPanelDraft.h"

#include "game/api/Shop.h"
#include "game/core/Deeds.h"
#include "game/core/GameLook.h"
#include "game/core/kuJsonTable.h"
#include "game/core/Tour.h"
#include "game/lobby/MainUIManager.h"
#include "game/match_screens/PlayPage.h"
#include "game/records/Account.h"
#include "game/records/Missions.h"
#include "game/records/Reward.h"
#include "game/shop/ShopDraft.h"
#include "game/team/PageRankUp.h"
#include "game/team/PopupBuyPlayer.h"

namespace Data = VX::Data;

namespace {

std::string Words(const char* key) { return kuJsonTable::getLocalData("Shop_Lang", key); }

// A kind outside 1 to 4 counts as no chips, which also keeps the index within the four kinds.
int ChipsOf(int kind) { return kind >= 1 && kind <= 4 ? Data::Account.chip[size_t(kind)] : 0; }

}  // namespace

void ShopPanelDraft::Init(std::shared_ptr<Data::DraftInfo> offer) {
    info = std::move(offer);
    const auto player = std::make_shared<Data::Player>();
    player->SetData(info->itemId);
    card->Init(player, Data::Account.emblem);
    txtPrice->Set(Format("x {0}", info->chipPrice));
    imgType->SetPicture(GameLook::Reward(Data::RewardType::DraftTicket, info->chipType));

    // Either reason closes the offer: a player who came to the club some other way, or a slot
    // already bought, even if he has left the club since.
    const bool owned = bool(Data::PlayerList.Get(info->itemId)), gone = owned || info->slotBuy;
    btn->SetInteractable(!gone);
    panelOwned->SetActive(owned);
    panelDeactive->SetActive(gone);
    objNew->SetActive(info->isNew == 1);
}

// Relies on Init, which sets the button's state from ownership and the slot. With 12 chips of the
// right kind, a price of 12 is still affordable.
bool ShopPanelDraft::IsAffordable() const { return btn->Interactable() && ChipsOf(info->chipType) >= info->chipPrice; }

// The test of info comes first, because IsAffordable reads it and the card may not be filled yet.
void ShopPanelDraft::ShowChoice() { SetShown(choice, info && Tour::IsFirstEvening() && IsAffordable()); }

void ShopPanelDraft::OnClick() {
    if (!btn->Interactable()) return;
    if (isNoticeDue && !Preferences::Int("DRAFT_AGREE")) return Explain();
    auto& page = Hub().Get<PopupBuyPlayer>();
    page.isAffordable = IsAffordable();
    page.Open(card->player, *info, [self = Ref(this), offer = info] {
        if (self) self->Buy(offer);
    });
}

void ShopPanelDraft::Sign() { Buy(info); }

void ShopPanelDraft::Explain() {
    auto& notice = Hub().Get<MessagePopup>("popupNoticeDraft");
    notice.Open();
    notice.SetInfo(Words("DRAFT_NOTICE_DESC"), MessagePopup::Ok, [self = Ref(this)] {
        if (!self || !self->IsShown()) return;  // the user has gone elsewhere meanwhile
        // Both flags change before OnClick runs again, or the notice would open once more instead
        // of the player's page.
        Preferences::Set("DRAFT_AGREE", 1);
        isNoticeDue = false;
        self->OnClick();
    });
}

/// The draft may have been renewed since the popup was opened: then the slot holds somebody else.
void ShopPanelDraft::Buy(const std::shared_ptr<Data::DraftInfo>& offer) {
    if (buying) return;
    if (offer->itemId != info->itemId) return Hub().Get<PopupBuyPlayer>().ClosePopup();
    // Checked here as well, since Sign comes without any check and the chips may have been spent
    // while the page was open.
    if (ChipsOf(offer->chipType) < offer->chipPrice)
        return Hub().OpenPopupMessage(Words("TEXT_DRAFT_NOTICE_6"), {}, true);
    buying = true;
    const auto& request = super ? VX::Http::Shop::BuySuperDraftPlayer : VX::Http::Shop::BuyDraftPlayer;
    request(offer->slotId, offer->itemId, Bind(this, [this, offer](int errorCode) {
                buying = false;
                if (errorCode <= 0) OnBuy(*offer);
            }));
}

void ShopPanelDraft::OnBuy(Data::DraftInfo& offer) {
    VX::Http::Shop::UseResource(Data::RewardType::DraftTicket, offer.chipPrice, offer.chipType);
    Data::Count(deeds::draft);
    // Marked before Init, which reads slotBuy to close the card. If the draft was renewed while
    // the server was answering, the mark stays on the old offer and Init redraws the new one.
    offer.slotBuy = 1;
    Init(info);
    object().GetAbove<ShopDraft>()->UpdateChips(false);
    Hub().Get<PopupBuyPlayer>().ClosePopup();
    Tab().UpdateStar();  // before a match, he may have been offered there
    if (const auto player = Data::PlayerList.Get(offer.itemId)) Hub().Get<PageRankUp>().OpenNewPlayer(player);
}
