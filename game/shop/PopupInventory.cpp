/*
 * Gathers what the club holds into one list of type, kind and written count, drops what the user
 * needn't see, and shows the rest as rows, with money first.
 */
#include "game/shop/PopupInventory.h"

#include "game/core/Format.h"
#include "game/core/GameInfo.h"
#include "game/core/GameLook.h"
#include "game/core/Known.h"
#include "game/core/ScreenParts.h"
#include "game/records/Account.h"
#include "game/records/Inventory.h"

using VX::Data::RewardType;

void PopupInventory::Shown() {
    const auto& account = VX::Data::Account;
    struct Held {
        int type, param;
        std::string count;
    };
    std::vector<Held> all = {{RewardType::Gold, 0, Format("{0:n0}", account.cash)},
                             {RewardType::Dollar, 0, GameInfo::NumberToUnitString(account.money, 2)},
                             {RewardType::Ball, 0, Format("{0:n0}", account.ball)}};
    const auto addItem = [&](int type) {
        all.push_back({type, 0, Format("{0:n0}", VX::Data::Inventory.GetNum(type))});
    };
    addItem(RewardType::AdTicket);
    // The index is the kind of chip, and kinds start at 1, so entry 0 is passed over.
    for (int kind = 1; kind < int(account.chip.size()); kind++)
        all.push_back({RewardType::DraftTicket, kind, Format("{0:n0}", account.chip[size_t(kind)])});
    for (const int type : {RewardType::Cure, RewardType::Pill, RewardType::SetplayCoin, RewardType::TacticsCoin})
        addItem(type);
    // An item with none left keeps its row once the user knows it, and is dimmed below; an unknown
    // one is dropped. The test compares the written count, so it depends on the formats above
    // writing zero as "0".
    std::erase_if(all, [](const Held& held) { return held.count == "0" && !Known::Has(held.type, held.param); });
    ShowRows(list, all, [](RewardItem& row, const Held& held) {
        row.Show(GameLook::Reward(held.type, held.param), held.count, RewardItem::NameOf(held.type, held.param));
        // Relies on the numeric order of the reward types: those up to Ball get the look for
        // money.
        row.Get<Element>()->SetLook(held.type <= RewardType::Ball ? "goods-2" : "panel");  // money comes first
        Dim(*row.Get<Element>(), held.count == "0");
    });
}
