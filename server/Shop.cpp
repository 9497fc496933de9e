/*
 * Answers a club's shop requests: players for chips, hats, gems for dollars, gifts for finished
 * seasons and a chip shop with limits. What the club has used up stands in club.shop, while prices
 * and contents come from the shared tables in data. A purchase is checked first, then paid, then
 * handed over. RenewDraft draws the list of players, which a request may exchange once in between,
 * and the chip shop's limits are renewed when a request needs them.
 */
#include "server/Shop.h"

#include "server/Calendar.h"
#include "server/Gifts.h"
#include "server/League.h"
#include "server/Missions.h"
#include "server/Players.h"
#include "server/Wallet.h"

namespace {

// ---- players for chips

/// Draws the players that are offered for chips. Players of the next rivals are offered only where nobody else is left.
/// Each colour offers all positions, as far as it has places.
/// Players in `waiting` take the first place of their colour, unless the club's new league doesn't offer them.
void DrawDraft(Club& club, const std::set<int>& rivals = {}, std::map<int, int> waiting = {}) {
    const int league = club.season.league;
    const Draft& draft = *std::ranges::find_if(
        data.draft, [&](const Draft& d) { return d.leagues[0] <= league && league <= d.leagues[1]; });
    club.shop.draft.clear();
    std::set<int> kept;
    for (const Draft::Slot& slot : draft.slots) {
        std::vector<const PlayerRow*> grade;
        for (const PlayerRow& row : data.players) {
            if (row.GRADE == slot.grade) grade.push_back(&row);
        }
        std::ranges::sort(grade, {}, &PlayerRow::Mean);
        // The grade is sorted from weak to strong, and quality cuts a slice out of it in percent.
        // With 50 players and a quality of 40 to 60, places 20 to 29 are offered.
        const size_t from = grade.size() * draft.quality[0] / 100, to = grade.size() * draft.quality[1] / 100;
        const auto offered = std::span(grade).subspan(from, to - from);
        // Taking the man out of the map gives him to the first slot of his colour only. If he
        // isn't in the offered slice, he is dropped and the slot is drawn like the others.
        const auto man = waiting.extract(slot.chipKind);
        if (man && std::ranges::count(offered, man.mapped(), &PlayerRow::ID) > 0) {
            kept.insert(man.mapped());
            club.shop.draft.push_back({man.mapped(), 0, slot.chipKind, slot.chipPrice});
            continue;
        }
        std::set<int> positions;  // that this colour offers already
        for (const DraftSlot& other : club.shop.draft)
            if (other.chipKind == slot.chipKind) positions.insert(RowOf(other.itemId).POSTION);
        std::map<int, std::vector<int>> ids;  // the first ones are the best choice
        // The key ranks the players: 0 for a new position, 1 for one that this colour has already,
        // 2 and 3 for the same among the rivals' players. The map is sorted, so its first entry is
        // the best group that has anybody; the slice must have at least one player left.
        for (const PlayerRow* row : offered) {
            if (!club.Find(row->ID) && !std::ranges::count(club.shop.draft, row->ID, &DraftSlot::itemId))
                ids[2 * rivals.contains(row->ID) + positions.contains(row->POSTION)].push_back(row->ID);
        }
        club.shop.draft.push_back({club.chance.Pick(ids.begin()->second), 0, slot.chipKind, slot.chipPrice});
    }
    // Among players with the same price the best comes first, since the tour signs the third of the list.
    std::vector<DraftSlot>& list = club.shop.draft;
    const auto worth = [](const DraftSlot& slot) { return RowOf(slot.itemId).Mean(); };
    // Only the players are swapped, while colour and price stay with the place. A kept man is
    // already the first of his colour, so no swap can move him.
    for (size_t place = 0; place < list.size(); ++place)
        for (size_t later = place + 1; later < list.size(); ++later)
            if (list[later].chipKind == list[place].chipKind && !kept.contains(list[place].itemId) &&
                worth(list[later]) > worth(list[place]))
                std::swap(list[later].itemId, list[place].itemId);
}

void List(Request& request) { AddShop(request.reply, request.club); }

void BuyPlayer(Request& request) {
    Club& club = request.club;
    const int id = request.form.Int("itemId");
    DraftSlot& offer = club.shop.draft[AskedNumber(request, "slotId", club.shop.draft) - 1];
    // The player has to match the place, because the list may have been redrawn since the client
    // got it. All conditions stand before Pay, so that a refusal costs no chips.
    Require(offer.itemId == id && !offer.bought && !club.Find(id) && int(club.players.size()) < data.rules.club.roster,
            NotPossible);
    Pay(club, Chip, offer.chipKind, offer.chipPrice);
    offer.bought = 1;
    request.reply["number"] = Sign(club, id).number;
    Count(club, deeds::draft);
    request.reply["itemId"] = id;
}

/// The first player of each colour who can still be signed. The front page shows him as the aim of the next chips, so
/// he stays on offer.
std::map<int, int> Promised(Club& club) {
    std::map<int, int> waiting;
    for (const DraftSlot& offer : club.shop.draft)
        if (!offer.bought && !club.Find(offer.itemId)) waiting.emplace(offer.chipKind, offer.itemId);
    return waiting;
}

/// Exchanges the offered players, except for those whom the next two gifts of the calendar can sign: today's gift may
/// not have been taken yet.
void RefreshDraft(Request& request) {
    Club& club = request.club;
    Require(!club.shop.draftRenewed, NotPossible);
    club.shop.draftRenewed = true;
    std::set<int> kinds;
    for (const int gift : {club.attendance, club.attendance + 1}) {
        // The calendar starts over after its last row: with 7 rows and an attendance of 6, these
        // are rows 6 and 0.
        const Attendance& row = data.attendance[gift % data.attendance.size()];
        if (row.type == Chip) kinds.insert(row.param);
    }
    std::map<int, int> waiting = Promised(club);
    std::erase_if(waiting, [&](const auto& man) { return !kinds.contains(man.first); });
    DrawDraft(club, RivalsToCome(club), std::move(waiting));
    List(request);
}

// ---- hats and currencies

bool FillsMeter(const ShopState& shop) { return shop.hats && shop.meter + 1 >= data.rules.shop.hatMeter; }

/// What this hat may hold if the club buys it now. Of the best hats, the very first one and each one that fills the
/// meter are no matter of luck.
std::vector<HatRow::Draw> MayHold(const ShopState& shop, const HatRow& hat) {
    // Only hats with a full prize can be certain. While shop.hats is 0 they hold hat.first, and
    // later hat.full whenever the meter gets full, so such a hat needs both.
    if (!hat.full || (shop.hats && !FillsMeter(shop))) return hat.contents;
    const auto& [type, param, num] = shop.hats ? *hat.full : *hat.first;
    return {{100, type, param, num}};
}

/// For each hat, how likely each kind on its label is, in percent, and how many chips of it there are then.
JsonBuilder HatOdds(const ShopState& shop) {
    return Rows(data.hats, [&](const HatRow& hat) {
        const std::vector<HatRow::Draw> contents = MayHold(shop, hat);
        std::vector<int> odds;
        for (const int kind : hat.chips) {
            HatRow::Draw chips;
            for (const HatRow::Draw& one : contents)
                if (one.param == kind) chips = one;
            odds.insert(odds.end(), {chips.weight, chips.num});
        }
        return Row(odds);
    });
}

void BuyHat(Request& request) {
    ShopState& shop = request.club.shop;
    const int number = AskedNumber(request, "boxId", data.hats);
    const HatRow& hat = data.hats[number - 1];
    Pay(request.club, Gem, 0, hat.gemPrice);
    // MayHold must see the meter as it was before this hat, or the club wouldn't get the odds it
    // was shown.
    OpenHat(request, number, MayHold(shop, hat));
    if (hat.full) {
        // With a hatMeter of 10, the first nine hats bring the meter from 0 to 9. The tenth finds
        // 9 + 1 >= 10, holds the full prize and sets the meter back to 0.
        shop.meter = FillsMeter(shop) ? 0 : shop.meter + 1;
        ++shop.hats;
    }
    request.reply["stack"] = shop.meter;
    request.reply["hatOdds"] = HatOdds(shop);
}

void GetGem(Request& request) {
    Moment& next = request.club.adverts.gem;
    // The stored moment is the earliest one for the next gift. With 4 hours to wait, a gift at
    // 10:00 allows another from 14:00 on.
    Require(request.now >= next, NotYet);
    next = request.now + data.rules.hours.advertGem * Moment::hour;
    Give(request.club, {Gem, 0, data.rules.shop.advertGems});
    request.reply["time"] = next.Text();
}

void BuyDollars(Request& request) {
    const int row = AskedNumber(request, "itemId", data.shop.tableDollar);
    Pay(request.club, Gem, 0, data.shop.tableDollar[row - 1].PRICE);
    Give(request.club, {Dollar, 0, data.shop.tableDollar[row - 1].NUM}, Amount::Scheduled);
}

// ---- thanks for a season

JsonBuilder ThanksOf(const Club& club) {
    // The number of gifts taken is also the index of the next one. Callers check HasThanks first,
    // since there is no row after the last gift.
    const Offers::Thanks& row = data.offers.thankyou[club.shop.thanks];
    return Row(row.level, 0, 0, row.gems, 0, 0, Worth(club, {Dollar, 0, row.dollars}), 0, row.hat, 0,
               data.offers.thankyou.size(), Purchases(club));
}

bool HasThanks(const Club& club) { return club.shop.thanks < int(data.offers.thankyou.size()); }

bool IsFull(const Offers::Bank& bank, int added) { return bank.start + added >= bank.full; }

JsonBuilder BankOf(const Offers::Bank& bank, int added, int id) {
    return Row(added, id, bank.start, bank.full, bank.bonus, bank.step);
}

/// Packs would cost money, so there are none.
void GetOffers(Request& request) {
    const ShopState& shop = request.club.shop;
    if (HasThanks(request.club)) request.reply["thankyou"] = ThanksOf(request.club);
    request.reply["pigWin"] = BankOf(data.offers.winBank, shop.winBank, 1);
    request.reply["pigLose"] = BankOf(data.offers.loseBank, shop.loseBank, 2);
}

void TakeThanks(Request& request) {
    Club& club = request.club;
    // Gifts are taken in order, one for each purchase. After two of them only lv 3 passes, and it
    // needs three purchases. A repeated request fails, since the count has moved on.
    Require(HasThanks(club) && request.form.Int("lv") == club.shop.thanks + 1 && Purchases(club) > club.shop.thanks,
            PurchaseFailed);
    const Offers::Thanks& row = data.offers.thankyou[club.shop.thanks++];
    Give(club, {Gem, 0, row.gems});
    Give(club, {Dollar, 0, row.dollars}, Amount::Scheduled);
    OpenHat(request, row.hat);
    if (HasThanks(club)) request.reply["table"] = ThanksOf(club);
}

// ---- chip shop

/// Limits count anew each day, week or month.
void RenewChipShop(Request& request) {
    ShopState& shop = request.club.shop;
    const int day = request.club.day;
    const std::string month = Moment::OfDay(day).Text().substr(0, 7);
    // The month keeps its year, as in 202403 for March 2024, so that the same month a year later
    // is a new period.
    const std::array<int, 3> periods = {day, WeekOf(day), std::stoi(month.substr(0, 4) + month.substr(5))};
    shop.bought.resize(data.chipshop.size());
    shop.renewed.resize(data.chipshop.size());
    for (size_t slot = 0; slot < data.chipshop.size(); ++slot) {
        // Period 1 is the day, 2 the week and 3 the month. The club's old periods are needed for
        // this comparison, so they are replaced only after the loop.
        const size_t period = data.chipshop[slot].period - 1;
        if (shop.periods[period] != periods[period]) shop.bought[slot] = shop.renewed[slot] = 0;
    }
    shop.periods = periods;
}

void ListChipShop(Request& request) {
    RenewChipShop(request);
    const ShopState& shop = request.club.shop;
    // The offer is a copy, so that this club's amount doesn't get into the shared table. Its
    // slotId has to be its place in the table, counted from 1, since purchases are kept by place.
    request.reply["list"] = Rows(data.chipshop, [&](Offer offer) {
        offer.num = Announced(request.club, offer.type, offer.num);
        return Row(offer, shop.bought[offer.slotId - 1], shop.renewed[offer.slotId - 1]);
    });
    request.reply["endTime"] = Moment::OfDay(request.club.day + 1).Text();
}

// Renews before the slot is used: this fits the club's lists to the table, so that the index is
// valid in them, and clears limits of past periods.
size_t AskedSlot(Request& request) {
    const int slot = AskedNumber(request, "slotId", data.chipshop);
    RenewChipShop(request);
    return size_t(slot - 1);
}

void BuyInChipShop(Request& request) {
    const size_t slot = AskedSlot(request);
    const int count = request.form.Int("count");
    const Offer& offer = data.chipshop[slot];
    int& bought = request.club.shop.bought[slot];
    // The subtraction can't overflow with a huge count, as bought + count could. With a max of 5
    // and 3 bought, at most 2 more pass.
    Require(count > 0 && count <= offer.max - bought, NotPossible);
    Pay(request.club, offer.priceType, offer.priceParam, int64_t(offer.price) * count);
    Give(request.club, {offer.type, offer.param, Announced(request.club, offer.type, offer.num) * count});
    bought += count;
    request.unsent = BalanceName(offer.priceType, offer.priceParam);
    request.reply["id"] = slot + 1;
    request.reply["count"] = count;
}

/// Makes what was bought available again in full, once in each of its periods.
bool RenewSlot(ShopState& shop, size_t slot) {
    // A slot with nothing bought keeps its renewal for later in the period.
    if (!shop.bought[slot] || shop.renewed[slot]) return false;
    shop.renewed[slot] = 1;
    shop.bought[slot] = 0;
    return true;
}

void RefreshInChipShop(Request& request) {
    const size_t slot = AskedSlot(request);
    Require(RenewSlot(request.club.shop, slot), NotPossible);
    request.reply["id"] = slot + 1;
}

void RefreshChipShop(Request& request) {
    RenewChipShop(request);
    int renewed = 0;
    // Slots that can't be renewed are passed over, and the request fails only if there was none to
    // renew. The reply is that of /Shop/list.
    for (size_t slot = 0; slot < data.chipshop.size(); ++slot) renewed += RenewSlot(request.club.shop, slot);
    Require(renewed > 0, NotPossible);
    List(request);
}

void Refuse(Request&) { throw Refusal{NotPossible}; }

constexpr Operation operations[] = {
    {"/Shop/list", Asks::Queue, List},
    {"/Shop/gemAd", Asks::Queue, GetGem},
    {"/Shop/money", Asks::Queue, BuyDollars},
    {"/Shop/buyDraftPlayer", Asks::Queue, BuyPlayer},
    {"/Shop/buySuperDraftPlayer", Asks::Queue, Refuse},  // there is no super draft
    {"/Shop/refreshDraftAD", Asks::Queue, RefreshDraft},
    {"/Shop/buyTreasureChest", Asks::Queue, BuyHat},
    {"/Shop/refreshChipShopAD", Asks::Queue, RefreshChipShop},
    {"/Shop/eventInfo", Asks::Queue, GetOffers},
    {"/Shop/buyThankYouPurchaseGiftPack", Asks::Queue, TakeThanks},
    {"/Shop/buyChipShop", Asks::Queue, Refuse},
    {"/Shop/buyDirectPurchaseItem", Asks::Queue, Refuse},
    {"/Shop/refreshDirectPurchaseItem", Asks::Queue, Refuse},
    {"/Shop/getPayingUserGift", Asks::Queue, Refuse},
    {"/chipshop/getChipShop", Asks::Queue, ListChipShop},
    {"/chipshop/buyChipShop", Asks::Queue, BuyInChipShop},
    {"/chipshop/refreshChipShopAD", Asks::Queue, RefreshInChipShop},
};

}  // namespace

const Operations shopOperations = operations;

void FillBank(Club& club, bool won) {
    const Offers::Bank& bank = won ? data.offers.winBank : data.offers.loseBank;
    int& added = won ? club.shop.winBank : club.shop.loseBank;
    // A full bank takes nothing more, so the present is sent just once, by the game that fills the
    // bank.
    if (IsFull(bank, added)) return;
    added += bank.step;
    // The present depends on full, not on the sum, so a last step beyond it adds nothing. With a
    // full of 200 and a bonus of 50 it is 200 * 150 / 100 = 300 gems.
    if (IsFull(bank, added))
        SendPresent(club, won ? "winBank" : "loseBank", {Gem, 0, bank.full * (100 + bank.bonus) / 100});
}

// A bank that isn't full keeps what it has. A full one has to be emptied here before FillBank adds
// to it again.
void RenewBanks(Club& club) {
    if (IsFull(data.offers.winBank, club.shop.winBank)) club.shop.winBank = 0;
    if (IsFull(data.offers.loseBank, club.shop.loseBank)) club.shop.loseBank = 0;
}

void RenewDraft(Club& club) {
    club.shop.draftRenewed = false;
    // The first unsold player of each colour stays, whereas RefreshDraft keeps only those whom the
    // next gifts can sign. A club that has never played gets an entirely new list. Without rivals,
    // their players rank like all others.
    DrawDraft(club, {}, HasNeverPlayed(club) ? std::map<int, int>() : Promised(club));
}

int Purchases(const Club& club) { return int(club.records.size()); }

void AddShop(JsonBuilder& reply, const Club& club) {
    const ShopState& shop = club.shop;
    reply["draft"]["list"] = Rows(shop.draft);
    reply["draft"]["time"] = Moment::OfDay(club.day + 1).Text();
    reply["draft"]["re"] = int(shop.draftRenewed);
    reply["hat"] = Rows(data.hats, [](const HatRow& hat) { return Row(hat.boxId, hat.type, hat.gemPrice, hat.chips); });
    reply["hatOdds"] = HatOdds(shop);
    reply["stack"] = shop.meter;
    reply["stackMax"] = data.rules.shop.hatMeter;
    reply["freeChestInfo"]["PRICE"] = data.hats[0].gemPrice;
    reply["tableGold"] = WriteJson(data.shop.tableGold);
    reply["tableGoldAd"]["NUM"] = data.rules.shop.advertGems;
    reply["tableGoldAd"]["time"] = club.adverts.gem.Text();
    reply["tableDollar"] = Rows(data.shop.tableDollar, [&](ShopRows::Currency row) {
        row.NUM = Worth(club, {Dollar, 0, row.NUM});
        row.NUM_BEFORE = Worth(club, {Dollar, 0, row.NUM_BEFORE});
        return WriteJson(row);
    });
}
