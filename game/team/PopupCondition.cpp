/*
 * Shows what ails a player, which remedy heals him and how many of each are in stock. RemedyFor
 * makes the choice on which the display and the treatment both rest. Treat is static and works
 * without the popup: it checks the stock, asks the server and changes the local records only after
 * a good reply, then calls back.
 */
#include "game/team/PopupCondition.h"

#include "game/api/Player.h"
#include "game/core/GameLook.h"
#include "game/core/kuJsonTable.h"
#include "game/core/ScreenParts.h"
#include "game/lobby/MainUIManager.h"
#include "game/people/MatchTexts.h"
#include "game/records/Account.h"
#include "game/records/Inventory.h"
#include "game/records/Reward.h"
#include "game/shop/Packs.h"
#include "game/team/PopupPlayer.h"

namespace Data = VX::Data;
using Data::PlayerCondition;
using Data::RewardType;
using MatchTexts::Team;

int PopupCondition::RemedyFor(const Data::Player& player) {
    return player.condition == PlayerCondition::Injury    ? RewardType::Cure
           : player.condition == PlayerCondition::Fatigue ? RewardType::Pill
                                                          : 0;
}

std::string PopupCondition::StateOf(const Data::Player& player) {
    // Rounded to a whole percent before 100 is taken off: a rate of 0.9 gives 90 - 100 = -10.
    const int percent = int(std::lround(100 * player.ConditionRate())) - 100;
    const bool injured = player.condition == PlayerCondition::Injury;
    return Format("{0} {1}%", Team(injured ? "CONDITION_INJURED" : "CONDITION_TIRED"), Signed(percent));
}

void PopupCondition::Open(std::shared_ptr<Data::Player> who) {
    player = std::move(who);
    card->Init(player, Data::Account.emblem);
    const int remedy = RemedyFor(*player);
    if (remedy) {
        imgIconUse->SetPicture(GameLook::Reward(remedy));
        txtCondition->Set(StateOf(*player));
    }
    boxCure->SetLook(remedy == RewardType::Cure ? "home" : "well");
    boxCare->SetLook(remedy == RewardType::Pill ? "home" : "well");
    txtCure->Set(std::to_string(Data::Inventory.GetNum(RewardType::Cure)));
    txtCare->Set(std::to_string(Data::Inventory.GetNum(RewardType::Pill)));
    OpenPopup();
}

void PopupCondition::OnUse() {
    // The reply may come when this popup is gone, so the callback tests its Ref before using it.
    Treat(player, [self = Ref(this)] {
        if (self) self->OnTreated();
    });
}

void PopupCondition::Treat(const std::shared_ptr<Data::Player>& player, std::function<void()> treated) {
    const int remedy = RemedyFor(*player);
    // For a well player no request is sent, and `treated` isn't called either.
    if (!remedy) return;
    if (Data::Inventory.GetNum(remedy) <= 0) {
        Hub().OpenPopupMessageYesNo(kuJsonTable::getLocalData("OS_error_Lang", ErrorCode::RemediesShort),
                                    [] { GoToShopFor(Pack::Cure); });
        return;
    }
    const auto& treat = remedy == RewardType::Cure ? VX::Http::Player::UseCure : VX::Http::Player::UseCare;
    // The reply handler holds its own copies of the player pointer and the remedy. RemedyFor
    // couldn't be asked again after the condition is set to Normal, since it would then give 0.
    treat(player->itemId, [=](int errorCode, const Json&) {
        if (errorCode > 0) return;
        Data::Inventory.UseNum(remedy, 1);  // the reply only tells what is left
        player->condition = PlayerCondition::Normal;
        treated();
    });
}

void PopupCondition::OnTreated() {
    OnClose();
    Hub().OpenPopupNotice(Team("CONDITION_DONE"), Team("CONDITION_DONE_DESC"));
    // The player's popup still shows him as ill, so both of its halves are filled again.
    Hub().Get<PopupPlayer>().InitCharacterPanel();
    Hub().Get<PopupPlayer>().InitStatPanel();
}
