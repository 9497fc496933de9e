/*
 * Fills the tables of the shop from replies. Shop::SetData goes through the sections one by one
 * and refills those that the reply has; the chip shop and the daily special have replies and
 * methods of their own. League has to be up to date before a draft is read, since the own league
 * decides which range of leagues is stored with it.
 */
#include "game/records/Shop.h"

#include "game/core/kuJsonTable.h"
#include "game/records/League.h"
#include "game/records/PlayerList.h"
#include "game/records/PlayerStat.h"

namespace VX::Data {

Only<struct Shop> Shop;
namespace {

std::string Text(const char* key, int number) { return kuJsonTable::getLocalData("Shop_Lang", Format(key, number)); }

void ReadDraft(const Json& rows, Rows<DraftInfo>& table) {
    table.clear();
    for (const Json& row : rows) {
        const auto info = std::make_shared<DraftInfo>();
        // Slots are numbered by their order in the reply, not by a column of the row.
        info->slotId = int(table.size()) + 1;
        row.ReadRow(info->itemId, info->slotBuy, info->chipType, info->chipPrice, info->isNew);
        table.push_back(info);
    }
}

template <class Row>
void NumberRows(const Rows<Row>& rows) {
    // SetData reads no id for these rows, so their place becomes one, and name() builds its key
    // from it.
    for (size_t n = 0; n < rows.size(); n++) rows[n]->itemId = int(n) + 1;
}

}  // namespace

int DraftInfo::Stars() const {
    PlayerStat player;
    player.Load(itemId);
    return player.GRADE;
}

bool DraftInfo::IsOpen() const { return !slotBuy && !PlayerList.Get(itemId); }

std::string ShopBoxInfo::name() const { return Text("CHEST_{0}", boxId); }
std::string GoldInfo::name() const { return Text("INFOTEXT_GOLD_{0:D2}", itemId); }
std::string DollarInfo::name() const { return Text("INFOTEXT_DALLAR_{0:D2}", itemId); }

void GoldInfo::SetData(const Json& row) {
    num = row["NUM"].Int();
    num_before = row["NUM_BEFORE"].Int();
    bonus_rate = row["BONUS_RATE"].Int();
    priceStr = row["PRICE"].Text();
    price = row["PRICE"].Int();
}

void Shop::SetData(const Json& reply) {
    const Json superDraft = reply["superdraft"];
    // A missing super draft only lowers the flag: its old table and times stay.
    superDraftAvailable = bool(superDraft);
    if (superDraft) {
        ReadDraft(superDraft["list"], superDraftTable);
        superDraftTimeBegin.ReadFrom(superDraft["timeBegin"]);
        superDraftTimeEnd.ReadFrom(superDraft["timeEnd"]);
    }
    if (const Json draft = reply["draft"]) {
        ReadDraft(draft["list"], draftTable);
        for (const auto& info : draftTable) info->isNew = 0;  // only the super draft marks its newest
        draftRegenTime.ReadFrom(draft["time"]);
        draftRefresh = draft["re"].Int();
        constexpr std::pair<int, int> leagues[] = {{1, 3}, {4, 5}, {6, 6}};  // leagues that share a pool of players
        // A club in league 5 gets 4 to 5. A league outside 1 to 6 matches nothing, and the former
        // range stays.
        for (const auto& [from, to] : leagues) {
            if (League.league < from || League.league > to) continue;
            draftLeagueFrom = from;
            draftLeagueTo = to;
        }
    }
    if (Refill(hatTable, reply["hat"])) {
        hatStackMax = reply["stackMax"].Int();
        hatStack = reply["stack"].Int();
        // Odds belong to hats by position, so the table has to be filled before this.
        ReadHatOdds(reply);
    }
    if (const Json chest = reply["freeChestInfo"]) freeChestPrice = chest["PRICE"].Int();
    if (Refill(goldTable, reply["tableGold"])) NumberRows(goldTable);
    // Comes after the refill, which would replace the first row and its num. The check for rows is
    // needed because front() must not be called on an empty table.
    if (const Json advert = reply["tableGoldAd"]; advert && !goldTable.empty()) {
        goldTable.front()->num = advert["NUM"].Int();
        goldAdRemainTime.ReadFrom(advert["time"]);
    }
    if (Refill(dollarTable, reply["tableDollar"])) NumberRows(dollarTable);
}

void Shop::ReadHatOdds(const Json& reply) {
    for (size_t hat = 0; hat < hatTable.size(); hat++) hatTable[hat]->ReadOdds(reply["hatOdds"][hat]);
}

void Shop::SetDataChipShop(const Json& reply) {
    Refill(chipshopTable, reply["list"]);
    reply.ReadMember("endTime", chipshopRegenTime);
}

void Shop::SetDataDailySpecial(const Json& reply) {
    if (!reply) return;
    dailySpecialTable.clear();
    // The numbers are strings, since two literals can't be joined with +. Three offers are made
    // even if the reply lacks some; those hold zeros.
    for (const std::string number : {"1", "2", "3"}) {
        dailySpecialTable.push_back(std::make_shared<DailySpecialInfo>(DailySpecialInfo{
            reply["TYPE_" + number].Int(), reply["NUM_" + number].Int(), reply["COUNT_" + number].Int(),
            reply["PRICE_" + number].Int(), reply["PRICETYPE_" + number].Int()}));
    }
    dailySpecialEndTime.ReadFrom(reply["timeEnd"]);
    newDailySpecial = reply["newList"].Bool();
    dailyRefresh = reply["refresh"].Int();
}

void Shop::SetAsRefreshedChipShop(int slotId) {
    if (const auto info = GetChipShopInfo(slotId)) {
        // Changes the shared row in place, so screens that hold it see this too. With adRefresh at
        // 1, IsAvailableAdRefresh turns false.
        info->adRefresh = 1;
        info->slotBuy = 0;
    }
}

}  // namespace VX::Data
