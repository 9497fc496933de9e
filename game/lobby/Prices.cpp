/*
 * Checks whether a balance covers a price and, if it doesn't, tells the user or offers him the
 * shop. Both checks read the balance through PurseOf and leave it as it is: taking the price is up
 * to the caller. A shortage gives false even when there is no lobby to show the message.
 */
#include "game/core/kuJsonTable.h"
#include "game/lobby/MainUIManager.h"
#include "game/records/Account.h"
#include "game/records/Inventory.h"
#include "game/records/Reward.h"

using VX::Data::Account;
using VX::Data::RewardType;

namespace {

std::string ErrorText(int code) { return kuJsonTable::getLocalData("OS_error_Lang", code); }

/// How much the user has of a currency, and the code of the message when that is too little. Both are 0 for anything
/// that isn't a currency.
struct Purse {
    int64_t held = 0;
    int shortage = 0;
};
Purse PurseOf(int type, int param = 0) {
    switch (type) {
        case RewardType::Dollar:
            return {int64_t(Account.money), ErrorCode::DollarsShort};
        case RewardType::Gold:
            return {int64_t(Account.cash), ErrorCode::GemsShort};
        case RewardType::Ball:
            return {int64_t(Account.ball), ErrorCode::BallsShort};
        case RewardType::DraftTicket:
            // param is the index into chip, so only 1 to 4 may reach it. Anything else gets
            // NoReason, which CheckPrice refuses at any price.
            return param < 1 || param > 4 ? Purse{0, ErrorCode::NoReason}
                                          : Purse{Account.chip[size_t(param)], ErrorCode::ChipsShort};
        case RewardType::AdTicket:
        case RewardType::Cure:
        case RewardType::Pill:
        case RewardType::SetplayCoin:
        case RewardType::TacticsCoin:
            return {VX::Data::Inventory.GetNum(type), ErrorCode::ItemsShort};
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
    // A shortage of 0 means that the type is no currency, so there is nothing to check. held is
    // signed and price unsigned: with a plain >=, a balance of -1 would turn into a huge number
    // and cover any price. NoReason is tested apart, since 0 held would cover a price of 0.
    if (!shortage || (std::cmp_greater_equal(held, price) && shortage != ErrorCode::NoReason)) return true;
    if (auto* lobby = Find<MainUIManager>())
        type == RewardType::Dollar || type == RewardType::Gold ? lobby->OfferShop(shortage)
                                                               : lobby->OpenPopupMessage(ErrorText(shortage), {}, true);
    return false;
}

bool MainUIManager::CheckingPrice(int type, uint64_t price) {
    const int code = type == RewardType::Ball          ? ErrorCode::TrainingBallsShort
                     : type == RewardType::TacticsCoin ? ErrorCode::TacticCoinsShort
                     : type == RewardType::SetplayCoin ? ErrorCode::PlayCoinsShort
                                                       : 0;
    // Types other than the three above pass without a look at the balance. With 12 TacticsCoin and
    // a price of 20, the question opens and the result is false.
    if (!code || std::cmp_greater_equal(PurseOf(type).held, price)) return true;
    if (auto* lobby = Find<MainUIManager>())
        lobby->OpenPopupMessageYesNo01(ErrorText(code), [type, lobby = Ref(lobby)] {
            if (lobby) lobby->Shop().LeadTo(type);
        });
    return false;
}
