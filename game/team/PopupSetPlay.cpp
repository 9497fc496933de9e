/*
 * Shows one set play in a popup and carries out what its buttons ask. Open stores the record and
 * Init writes the whole view from it, so a change goes into that record first and is then drawn.
 * Both requests go to the server with a callback, and here the record changes only on a reply
 * whose error code is zero or less. UpdateAround then refreshes the page behind the popup and the
 * alarm.
 */
#include "game/team/PopupSetPlay.h"

#include "game/api/Lineup.h"
#include "game/core/GameLook.h"
#include "game/core/kuJsonTable.h"
#include "game/lobby/MainUIManager.h"
#include "game/people/MatchTexts.h"
#include "game/records/Inventory.h"
#include "game/records/Missions.h"
#include "game/records/Reward.h"
#include "game/team/PageSetPlay.h"
#include "game/team/PlanRow.h"

namespace Data = VX::Data;

namespace {
int Coins() { return Data::Inventory.GetNum(Data::RewardType::SetplayCoin); }
}  // namespace

// ---------------------------------------------------------------- Showing it

void PopupSetPlay::Open(std::shared_ptr<Data::SetPlayInfo> play) {
    info = std::move(play);
    Init();
    OpenPopup();
}

void PopupSetPlay::Init() {
    // A rate of zero or less appears as a dash instead of a percentage. Init asks for two levels:
    // at level 3 it shows the rates of 3 and 4.
    const auto rate = [this](int level) {
        const int percent = Data::SetPlay.GetRate(level, info->point);
        return percent > 0 ? Format("{0} %", percent) : "–";
    };
    imgScreenshot->SetPicture(GameLook::SetPlay(info->id));
    txtName->Set(info->Name());
    txtLv->Set(Format("LV {0}", info->level));
    txtDesc->Set(kuJsonTable::getLocalData("Team_Lang", Format("SETPLAY_DES_{0}", info->id)));
    txtSuccessRate->Set(rate(info->level));
    txtSuccessRateAfter->Set(rate(info->level + 1));
    imgTactic1->SetPicture(GameLook::OffenseTactics(info->link_tactics_1));
    txtTactic1->Set(kuJsonTable::getLocalFormatData(
        "Team_Lang", "SETPLAY_LINK_DES", TacticsOffense::Get(info->link_tactics_1)->NAME(), info->link_tactics_bonus));
    txtBtnUsed->Set(MatchTexts::Main(info->used ? "BTN_UNUSE" : "BTN_USE"));
    const auto price = Price();
    txtPriceLv->Set(price ? std::to_string(*price) : "–");
    txtCoin->Set(std::to_string(Coins()));
    PlanButtons{panelLocked, panelUnlocked, txtUnlockLv}.Show(info->lv_lock);
    btnUpgrade->SetInteractable(price.has_value());
    btnUpgrade->Get<Element>()->SetLook(IsAffordable() ? "primary" : "closed");
    SetShown(btnUpgrade, !info->bMaxLv());  // last: hiding a button that is held releases it
}

std::optional<int> PopupSetPlay::Price() const {
    const auto row = Data::Find(Data::SetPlay.lvTable, &Data::SetPlayLvInfo::lv, info->level);
    // The price for leaving level 3 stands in the row of level 3, and within the row info->point
    // decides the coins.
    return row ? std::optional(row->coin(info->point)) : std::nullopt;
}

// Exactly enough will do: 30 coins pay a price of 30. A missing price counts as not affordable.
bool PopupSetPlay::IsAffordable() const {
    const auto price = Price();
    return price && Coins() >= *price;
}

void PopupSetPlay::UpdateAround() {
    Hub().Get<PageSetPlay>().Init();
    Hub().UpdateAlarm();
}

// ---------------------------------------------------------------- Using it

void PopupSetPlay::OnUse() {
    // The limit holds back only a play that is to be added; one in use can be dropped even when
    // the limit is reached.
    if (!info->used && Data::SetPlay.GetUsedCount() >= Data::SetPlay::MaxCount)
        return Hub().OpenPopupMessage(kuJsonTable::getLocalData("Team_Lang", "SETPLAY_DES_USE_DENY"), {}, true);
    const auto& request = info->used ? VX::Http::SetPlay::SetUnused : VX::Http::SetPlay::SetUsed;
    request(info->id, Bind(this, &PopupSetPlay::OnUsed));
}

void PopupSetPlay::OnUsed(int errorCode) {
    if (errorCode > 0) return;
    info->used = !info->used;
    if (info->used) info->bNew = false;
    UpdateAround();
    ClosePopup();
}

// ---------------------------------------------------------------- Its level

void PopupSetPlay::OnUpgrade() {
    if (info->bMaxLv()) return Hub().ShowErrorPopup(ErrorCode::AtTop);
    // Stays set until the reply, so that the repeat timer sends no second request while this one
    // is open.
    asked = true;
    VX::Http::SetPlay::LevelUp(info->id, Bind(this, &PopupSetPlay::OnLevelUp));
}

/// The first level comes at once and the others after a moment, so that a tap is worth just one. They go on until the
/// server refuses one, which tells the user that his coins are used up.
void PopupSetPlay::OnUpgradeHold() {
    if (asked || upgrade.Running()) return;
    if (!MainUIManager::CheckingPrice(Data::RewardType::SetplayCoin, uint64_t(*Price()))) return;
    OnUpgrade();
    upgrade.Begin(
        0.5f, 0.2f,
        [this] {
            // While a reply is pending, the timer goes on without buying. At the top level nothing
            // is asked and the result is false.
            if (!asked && !info->bMaxLv()) OnUpgrade();
            return asked;
        },
        [] {});
}

void PopupSetPlay::OnLevelUp(int errorCode) {
    // Cleared for a refusal, too; otherwise no later hold could begin.
    asked = false;
    if (errorCode > 0) return upgrade.End();
    info->level++;
    Data::Count(deeds::setPlayLevelUp);
    Init();
    UpdateAround();
    if (info->bMaxLv()) return Hub().ShowErrorPopup(ErrorCode::AtTop);
    CelebrateLevel(*imgScreenshot);
}
