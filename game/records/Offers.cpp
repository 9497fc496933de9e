/*
 * Turns the rows of one reply into the packs that can be offered. ShopEventNewInfo::SetData pairs
 * each member name with its pack and hands the row to Offer::SetData, which lets the pack's own
 * Read pick its fields by position. Availability is decided anew with each reply, but the other
 * fields of a pack keep their old values when its row is absent, so isAvailable must be checked
 * before they are used.
 */
#include "game/records/Offers.h"

#include "engine/services/Preferences.h"
#include "game/records/Account.h"

namespace VX::Data {

Only<struct ShopEventNewInfo> ShopEventNewInfo;
namespace {

// Binds a place in the row to the member that receives it, so ReadAt writes straight into the
// pack. Places that aren't listed are skipped.
struct Position {
    size_t position;
    int& field;
};

void ReadAt(const Json& row, std::initializer_list<Position> fields) {
    for (const auto& [position, field] : fields) field = row[position].Int();
}

/// An offer must know when it ends.
bool ReadEnd(const Json& time, LocalTime& end) {
    end = LocalTime::FromServer(time.Text());
    return end.state != LocalTime::Unreadable;
}

}  // namespace

// Read runs only for a list; a missing row ends here with the offer unavailable.
void Offer::SetData(const Json& row) { isAvailable = row.IsList() && Read(row); }

bool StarterPackInfo::Read(const Json& row) {
    ReadAt(row, {{3, gold}, {6, dollar}, {8, hatId}, {11, chipId}, {12, chipNum}, {13, multiple}});
    return true;
}

bool UltraPackInfo::Read(const Json& row) {
    ReadAt(
        row,
        {{3, gold}, {6, dollar}, {8, hatId}, {9, hatCount}, {11, chipId}, {12, chipNum}, {15, ball}, {16, multiple}});
    return true;
}

bool BasketBallPackInfo::Read(const Json& row) {
    ReadAt(row, {{0, level}, {3, ball}, {6, gold}, {7, bonus}});
    return true;
}

bool TrainingPackInfo::Read(const Json& row) {
    ReadAt(row, {{0, level}, {3, tacticsCoin}, {6, setplayCoin}, {9, gold}, {10, bonus}});
    return true;
}

bool LeaguePackInfo::Read(const Json& row) {
    ReadAt(row, {{0, level}, {3, gold}, {6, dollar}, {9, cure}, {12, care}, {15, ball}, {16, bonus}});
    if (!ReadEnd(row[18], endTime)) return false;
    // Assigns and returns true at once, so every row with a readable end raises the popup flag
    // again.
    return isNeedShowPopup = true;
}

bool CurePackInfo::Read(const Json& row) {
    ReadAt(row, {{3, cure}, {6, care}, {9, gold}, {10, bonus}});
    return true;
}

bool AdTicketPackInfo::Read(const Json& row) {
    ReadAt(row, {{3, adTicket}, {6, gold}, {7, bonus}});
    return true;
}

bool WinningProductPackInfo::Read(const Json& row) {
    ReadAt(row, {{3, gold}, {6, dollar}, {9, cure}, {12, care}, {15, ball}, {16, bonus}});
    return ReadEnd(row[17], endTime);
}

bool UpgradePackInfo::Read(const Json& row) {
    ReadAt(row, {{3, gold}, {6, dollar}, {9, ball}, {12, cure}, {15, care}, {16, bonus}});
    return true;
}

bool ThankyouPurchasePackInfo::Read(const Json& row) {
    ReadAt(row, {{0, level}, {3, gold}, {6, dollar}, {8, hatId}, {10, maxLevel}, {11, purchaseCount}});
    // Is switched on by a single purchase, even if the gift itself isn't available, and a later
    // reply with none doesn't switch it off here.
    if (purchaseCount > 0) Account.IsSkipInterstitial = true;
    // With level 2 and one purchase the gift stays closed; the second purchase opens it.
    return purchaseCount >= level;
}

bool PiggyBankInfo::Read(const Json& row) {
    row.ReadRow(gemStack, ID, GOLD_START, GOLD, BONUS, STACK);
    return true;
}

// From 100 at the start and 500 when full, 30 gathered gems show 130, and 450 show 500 rather than
// 550. The outer max keeps the result from falling below the start if the full amount is smaller.
int PiggyBankInfo::GOLD_STACK() const { return std::max(GOLD_START, std::min(Sum(gemStack, GOLD_START), GOLD)); }

bool ShopEventNewInfo::IsWinBankNew() const {
    return piggyBankWin.IsPossiblePurchase() && Preferences::Int("OpenPopupGoldPiggy") != 1;
}
bool ShopEventNewInfo::IsLoseBankNew() const {
    return piggyBankLose.IsPossiblePurchase() && Preferences::Int("OpenPopupRedPiggy") != 1;
}

void ShopEventNewInfo::SetData(const Json& reply) {
    const std::pair<const char*, Offer*> offers[] = {
        {"start", &starterPack},     {"super", &superPack},
        {"ball", &basketBallPack},   {"training", &trainingPack},
        {"league", &leaguePack},     {"cure", &curePack},
        {"ad", &adTicketPack},       {"winner", &winningProductPack},
        {"runnerup", &runnerUpPack}, {"thankyou", &thankyouPurchasePack},
        {"pigWin", &piggyBankWin},   {"pigLose", &piggyBankLose},
        {"ultra", &ultraPack},       {"legend", &legendPack},
        {"upgrade", &upgradePack},
    };
    for (const auto& [name, offer] : offers) offer->SetData(reply[name]);
    // Looks at the member's presence alone, so a row that is there but not yet earned leaves
    // isAvailable false without counting as withdrawn.
    thankyouPurchasePack.isDiasble = !reply.Has("thankyou");
}

}  // namespace VX::Data
