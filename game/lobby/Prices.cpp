#include "game/core/kuJsonTable.h"
#include "game/lobby/MainUIManager.h"
#include "game/records/Account.h"
#include "game/records/Inventory.h"
#include "game/records/Reward.h"

using VX::Data::Account;
using VX::Data::RewardType;

namespace {

constexpr int hatsAndChips = 2;  // the shop's tab with resources is its last one

std::string ErrorText(int code) { return kuJsonTable::getLocalData("OS_error_Lang", code); }

/// What is held of that; none of what can't be held.
uint64_t Held(int type, int param) {
    switch (type) {
        case RewardType::Dollar:
            return Account.money;
        case RewardType::Gold:
            return Account.cash;
        case RewardType::Ball:
            return Account.ball;
        case RewardType::DraftTicket:
            return param >= 1 && param <= 4 ? uint64_t(std::max(Account.chip[size_t(param)], 0)) : 0;
        default:
            return uint64_t(std::max(VX::Data::Inventory.GetNum(type), 0));
    }
}

bool IsItem(int type) { return type >= RewardType::AdTicket && type <= RewardType::TacticsCoin; }

}  // namespace

bool MainUIManager::CheckPrice(int type, uint64_t price, int param) {
    const bool chip = type == RewardType::DraftTicket, knownChip = param >= 1 && param <= 4;
    const bool balance = type == RewardType::Dollar || type == RewardType::Gold || type == RewardType::Ball;
    if (!balance && !chip && !IsItem(type)) return true;
    if (Held(type, param) >= price && (!chip || knownChip)) return true;

    auto* lobby = Find<MainUIManager>();
    if (!lobby) return false;
    if (type == RewardType::Dollar || type == RewardType::Gold) {
        lobby->OpenPopupMessageYesNo01(ErrorText(type == RewardType::Dollar ? 1102 : 1101), [] {
            if (auto* hub = Find<MainUIManager>()) hub->MoveToShopClosePopUp(3);
        });
        return false;
    }
    const int code = type == RewardType::Ball ? 1109 : !chip ? 204 : knownChip ? 1103 : 101;
    lobby->OpenPopupMessage(ErrorText(code), {}, true);
    return false;
}

bool MainUIManager::CheckingPrice(int type, uint64_t price) {
    const int code = type == RewardType::Ball          ? 1114
                     : type == RewardType::TacticsCoin ? 1115
                     : type == RewardType::SetplayCoin ? 1116
                                                       : 0;
    if (!code || Held(type, 0) >= price) return true;
    auto* lobby = Find<MainUIManager>();
    if (!lobby) return false;
    lobby->OpenPopupMessageYesNo01(ErrorText(code), [type] {
        auto* hub = Find<MainUIManager>();
        if (!hub) return;
        if (type != RewardType::Ball) return hub->MoveToShopClosePopUp(hatsAndChips);
        if (hub->pageTraining.place) hub->pageTraining.place->SetActive(false);
        hub->MoveToShop(hatsAndChips);
        if (hub->pageTrainingPlayer.place) hub->pageTrainingPlayer.place->Send("OnCancel2");
    });
    return false;
}

void MainUIManager::UseResource(int type, uint64_t price, int param) {
    const auto take = [price](auto& balance) {
        using Number = std::remove_reference_t<decltype(balance)>;
        balance = Number(uint64_t(balance) > price ? uint64_t(balance) - price : 0);
    };
    if (type == RewardType::Dollar) take(Account.money);
    if (type == RewardType::Gold) take(Account.cash);
    if (type == RewardType::Ball) take(Account.ball);
    if (type == RewardType::DraftTicket && param >= 1 && param <= 4) take(Account.chip[size_t(param)]);
    if (IsItem(type)) VX::Data::Inventory.UseNum(type, int(std::min<uint64_t>(price, INT32_MAX)));
}
