/*
 * Sells a player after the user has confirmed it. For higher grades the OK button stays disabled
 * until a word has been typed in. After the sale the reward flies, the team page is refreshed, and
 * a second later this popup and the player's own close. If a draft player was waiting for a free
 * place, his offer opens again then.
 */
#include "game/team/PopupSellPlayer.h"

#include "engine/text/Letters.h"
#include "game/api/Player.h"
#include "game/core/Format.h"
#include "game/lobby/MainUIManager.h"
#include "game/people/PlayerFace.h"
#include "game/people/ToSign.h"
#include "game/records/Account.h"
#include "game/records/Reward.h"
#include "game/team/PopupPlayer.h"
#include "game/team/TeamPage.h"

namespace Data = VX::Data;

void PopupSellPlayer::Init(std::shared_ptr<Data::Player> who) {
    player = std::move(who);
    card->Init(player, Data::Account.emblem);
    txtRemainSeason->Set(SeasonsLeft(*player));
    txtPrice->Set(Format("{0:n0}", player->stat.PRICE));
    SetButtons(true);
    constexpr int good = 4;
    SetShown(panelInput, player->stat.GRADE >= good);
    if (player->stat.GRADE >= good) {
        inputField->Set("");
        // Has to follow SetButtons(true), since it disables OK again while the field is empty.
        OnUpdateInput();
    }
    OpenPopup();
}

void PopupSellPlayer::SetButtons(bool on) {
    btnOK->SetInteractable(on);
    btnCancel->SetInteractable(on);
}

void PopupSellPlayer::OnUpdateInput() {
    // Capitals don't matter: "out" and "Out" count as well.
    const bool confirmed = UpperCase(inputField->Get()) == "OUT";
    SetShown(imgPen, inputField->Get().empty());
    imgCheck->SetAlpha(confirmed ? 1 : 0.1f);
    btnOK->SetInteractable(confirmed);
}

void PopupSellPlayer::OnSell() {
    SetButtons(false);
    VX::Http::Player::Sell(player->itemId, Bind(this, &PopupSellPlayer::OnSold));
}

void PopupSellPlayer::OnSold(int errorCode) {
    if (errorCode > 0) return SetButtons(true);
    Data::Reward.Clear();  // the flight shows it; otherwise a later reward would show it again
    Hub().AnimationGet(Data::RewardType::Dollar, btnOK->Get<Element>()->Middle(), 5);
    if (TeamPage* page = Hub().IfMade<TeamPage>()) page->UpdateTeam();
    AfterReal(1, [self = Ref(this)] {
        if (!self) return;
        self->ClosePopup();
        Hub().Get<PopupPlayer>().ClosePopup();  // it shows the player who has just left
        // The exchange empties `awaited` before the offer opens, so that a later sale doesn't
        // bring up the same player again.
        if (const auto awaited = std::exchange(ToSign::awaited, nullptr)) ToSign::Open(awaited);
    });
}
