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

int PopupCondition::Remedy() const {
    return player->condition == PlayerCondition::Injury    ? RewardType::Cure
           : player->condition == PlayerCondition::Fatigue ? RewardType::Pill
                                                           : 0;
}

void PopupCondition::Open(std::shared_ptr<Data::Player> who) {
    player = std::move(who);
    card->Init(player, Data::Account.emblem);
    if (const int remedy = Remedy()) {
        imgIconUse->SetPicture(GameLook::Reward(remedy));
        const int percent = int(std::lround(100 * player->ConditionRate())) - 100;  // of all his ratings
        const char* state = remedy == RewardType::Cure ? "CONDITION_INJURED" : "CONDITION_TIRED";
        txtCondition->Set(Format("{0} {1}%", Team(state), Signed(percent)));
    }
    boxCure->SetLook(Remedy() == RewardType::Cure ? "home" : "well");
    boxCare->SetLook(Remedy() == RewardType::Pill ? "home" : "well");
    txtCure->Set(std::to_string(Data::Inventory.GetNum(RewardType::Cure)));
    txtCare->Set(std::to_string(Data::Inventory.GetNum(RewardType::Pill)));
    OpenPopup();
}

void PopupCondition::OnUse() {
    const int remedy = Remedy();
    if (!remedy) return;
    if (Data::Inventory.GetNum(remedy) <= 0) {
        Hub().OpenPopupMessageYesNo(kuJsonTable::getLocalData("OS_error_Lang", ErrorCode::RemediesShort),
                                    [] { GoToShopFor(Pack::Cure); });
        return;
    }
    const auto& treat = remedy == RewardType::Cure ? VX::Http::Player::UseCure : VX::Http::Player::UseCare;
    treat(player->itemId, Bind(this, &PopupCondition::OnTreated));
}

/// The reply only tells what is left, so the player gets well here.
void PopupCondition::OnTreated(int errorCode) {
    if (errorCode > 0) return;
    Data::Inventory.UseNum(Remedy(), 1);
    player->condition = PlayerCondition::Normal;
    OnClose();
    Hub().OpenPopupNotice(Team("CONDITION_DONE"), Team("CONDITION_DONE_DESC"));
    Hub().Get<PopupPlayer>().InitCharacterPanel();
    Hub().Get<PopupPlayer>().InitStatPanel();
}
