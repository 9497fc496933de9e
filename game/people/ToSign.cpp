/*
 * Turns chips into the player whom they will sign. A day leads to its gift, the gift to a kind and
 * a number of chips, and ShowFor looks these up among the open offers and fills the card, the
 * figure, the count of chips and the lead over the club's best man. Affordable goes through the
 * same offers on its own and changes nothing on the screen.
 */
#include "game/people/ToSign.h"

#include "game/core/Format.h"
#include "game/core/kuJsonTable.h"
#include "game/records/Account.h"
#include "game/records/Badge.h"
#include "game/records/Shop.h"

namespace Data = VX::Data;

Data::Rows<Data::Player> ToSign::Affordable() {
    Data::Rows<Data::Player> players;
    if (Data::PlayerList.IsMax()) return players;  // somebody would have to leave first
    for (const auto& offer : Data::Shop.draftTable)
        if (offer->IsOpen() && Data::Account.chip[size_t(offer->chipType)] >= offer->chipPrice)
            players.emplace_back(std::make_shared<Data::Player>())->SetData(offer->itemId);
    return players;
}

void ToSign::ShowTomorrow() {
    const auto& days = Data::Attendance;
    if (!days.table.empty()) Show(days.isAttendance ? days.day : days.day + 1);
}

void ToSign::Show(int day, bool taken) {
    const auto gift = Data::Attendance.Get(day);
    const bool isChips = gift && gift->type == Data::RewardType::DraftTicket;
    // Chips that were taken are in the balance already, and adding the gift again would count it
    // twice: 4 held and a gift of 3 make 7 before, and the balance alone says 7 afterwards.
    isChips ? ShowFor(gift->param, Data::Account.chip[size_t(gift->param)] + (taken ? 0 : gift->num)) : ShowFor(0, 0);
}

void ToSign::ShowFor(int kind, int held) {
    const auto& draft = Data::Shop.draftTable;
    const auto found =
        std::ranges::find_if(draft, [&](const auto& offer) { return offer->chipType == kind && offer->IsOpen(); });
    SetShown(card, found != draft.end());
    SetShown(figure, found != draft.end());
    // Reset before the early return, or the chips of the last player would stay when no offer is
    // found.
    chips.clear(), suffices = false;
    if (found == draft.end()) return;
    const auto& offer = *found;  // the server keeps it until he is signed
    // The count stops at the price: for a price of 10, 12 chips read 10/10 and 7 read 7/10.
    chips = Format("{0}/{1}", std::min(held, offer->chipPrice), offer->chipPrice);
    suffices = held >= offer->chipPrice;
    const auto player = std::make_shared<Data::Player>();
    player->SetData(offer->itemId);
    card->Init(player, Data::Account.emblem);
    if (figure) figure->Show(offer->itemId, Data::Account.emblem);
    int best = 0;
    for (const auto& own : Data::PlayerList.list) best = std::max(best, own->stat.Overall());
    // With 84 against a best of 80 this is 4; at 0 or less the text's parent is hidden.
    const int better = player->stat.Overall() - best;
    if (!txtBetter) return;
    SetShown(Ref<Object>(txtBetter->object().Parent()), better > 0);
    txtBetter->Set(kuJsonTable::getLocalFormatData("Attend_Lang", "BETTER", better));
}
