#include "game/core/kuJsonTable.h"
#include "game/lobby/MainUIManager.h"
#include "game/records/Account.h"
#include "game/records/Inventory.h"
#include "game/records/Reward.h"

using VX::Data::Account;
using VX::Data::RewardType;

namespace {

std::string ErrorText(int code) { return kuJsonTable::getLocalData("OS_error_Lang", code); }

constexpr int unknown = 101;

/// What the player has of that, and what he is told when it is too little: nothing of what is no price.
struct Purse {
    int64_t held = 0;
    int shortage = 0;
};
Purse PurseOf(int type, int param = 0) {
    switch (type) {
        case RewardType::Dollar:
            return {int64_t(Account.money), 1102};
        case RewardType::Gold:
            return {int64_t(Account.cash), 1101};
        case RewardType::Ball:
            return {int64_t(Account.ball), 1109};
        case RewardType::DraftTicket:
            return param < 1 || param > 4 ? Purse{0, unknown} : Purse{Account.chip[size_t(param)], 1103};
        case RewardType::AdTicket:
        case RewardType::Cure:
        case RewardType::Pill:
        case RewardType::SetplayCoin:
        case RewardType::TacticsCoin:
            return {VX::Data::Inventory.GetNum(type), 204};
        default:
            return {};
    }
}

}  // namespace

void MainUIManager::OfferShop(int code) {
    OpenPopupMessageYesNo01(ErrorText(code), [self = Ref(this)] {
        if (self) self->MoveToShopClosePopUp(resources);
    });
}

bool MainUIManager::CheckPrice(int type, uint64_t price, int param) {
    const auto [held, shortage] = PurseOf(type, param);
    if (!shortage || (std::cmp_greater_equal(held, price) && shortage != unknown)) return true;
    if (auto* lobby = Find<MainUIManager>())
        type == RewardType::Dollar || type == RewardType::Gold ? lobby->OfferShop(shortage)
                                                               : lobby->OpenPopupMessage(ErrorText(shortage), {}, true);
    return false;
}

bool MainUIManager::CheckingPrice(int type, uint64_t price) {
    const int code = type == RewardType::Ball          ? 1114
                     : type == RewardType::TacticsCoin ? 1115
                     : type == RewardType::SetplayCoin ? 1116
                                                       : 0;
    if (!code || std::cmp_greater_equal(PurseOf(type).held, price)) return true;
    auto* lobby = Find<MainUIManager>();
    if (!lobby) return false;
    if (type != RewardType::Ball) {
        lobby->OfferShop(code);
        return false;
    }
    // The list of trainings and the training itself lie over the lobby, and leave it in their own way.
    lobby->OpenPopupMessageYesNo01(ErrorText(code), [self = Ref(lobby)] {
        if (!self) return;
        if (self->pageTraining.place) self->pageTraining.place->SetActive(false);
        self->MoveToShop(resources);
        if (self->pageTrainingPlayer.place) self->pageTrainingPlayer.place->Send("OnCancel2");
    });
    return false;
}
