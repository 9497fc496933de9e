/*
 * Shows either of the two piggy banks in one popup. The public methods choose the record, texts
 * and mark and hand them to `Open`, then note the visit if it came from the shop. Closing
 * refreshes the hub's dots, which may depend on that note.
 */
#include "game/shop/PopupBank.h"

#include "game/core/kuJsonTable.h"
#include "game/lobby/MainUIManager.h"
#include "game/records/Offers.h"

namespace Data = VX::Data;

namespace {

/// The shop's dots look at these, see ShopEventNewInfo.
void Remember(const char* key, const Data::PiggyBankInfo& bank) {
    // A look at a bank that cannot be bought yet leaves no note, so its dot can still appear
    // later.
    if (bank.IsPossiblePurchase()) Preferences::Set(key, 1);
}

}  // namespace

void PopupBank::OpenVictoryBank(bool isDraftTab) {
    const auto& bank = Data::ShopEventNewInfo.piggyBankWin;
    Open(bank, "INFOTEXT_BANKTITLE_01", "DES_ITEMS_008", "trophy");
    if (isDraftTab) Remember("OpenPopupGoldPiggy", bank);
}

void PopupBank::OpenDeafeatBank(bool isDraftTab) {
    const auto& bank = Data::ShopEventNewInfo.piggyBankLose;
    Open(bank, "INFOTEXT_BANKTITLE_02", "DES_ITEMS_009", "cure");
    if (isDraftTab) Remember("OpenPopupRedPiggy", bank);
}

void PopupBank::AppearPopupBank() {
    // Uses up today's turn. The `false` below keeps this showing from counting as a visit in the
    // shop.
    bPiggyBankWin = false;
    OpenVictoryBank(false);
}

void PopupBank::AppearDefeatPopupBank() {
    bPiggyBankLose = false;
    OpenDeafeatBank(false);
}

void PopupBank::Open(const Data::PiggyBankInfo& bank, const char* title, const char* text, const char* mark) {
    const int room = bank.GOLD - bank.GOLD_START, held = bank.GOLD_STACK();
    txtTitle->Set(kuJsonTable::getLocalData("Shop_Lang", title));
    txtDesc2->Set(kuJsonTable::getLocalData("Shop_Lang", text));
    imgMark->SetPicture(mark);
    txtMinGoldText->Set(std::to_string(bank.GOLD_START));
    txtMaxGoldText->Set(std::to_string(bank.GOLD));
    txtValueCount->Set(Format("{0}%", bank.BONUS));
    txtDialougeBox->Set(std::to_string(held));
    // Measures only what lies above the starting amount: with a start of 100, a limit of 500 and
    // 300 held, it is 200 / 400, or half. Without room it is 0, which avoids dividing by zero.
    PiggySlider->SetPart(room > 0 ? float(held - bank.GOLD_START) / float(room) : 0);
    OpenPopup();
}

void PopupBank::Hidden() {
    // The hub is looked up and may be missing, in which case there are no dots to refresh.
    if (auto* hub = Find<MainUIManager>()) hub->UpdateAlarm();
}
