/*
 * Fills the page that lists the learnt set plays and the places for those in use, with the points
 * that the used ones bring together. Init rebuilds all of this from Data::SetPlay, so it can run
 * again while the page is open. Rows and slots keep a shared pointer to their play and hand it to
 * PopupSetPlay when tapped. The marks of new plays last until Close clears them, after the rows
 * have shown them.
 */
#include "game/team/PageSetPlay.h"

#include "game/api/Lineup.h"
#include "game/core/GameLook.h"
#include "game/core/kuJsonTable.h"
#include "game/core/Tour.h"
#include "game/lobby/MainUIManager.h"
#include "game/records/Inventory.h"
#include "game/records/Missions.h"
#include "game/records/Reward.h"
#include "game/team/PopupSetPlay.h"

namespace Data = VX::Data;

namespace {

/// The points that a play brings in a match, on average.
double GainOf(const Data::SetPlayInfo& play) {
    // The rate is a percentage, hence the factor 0.01: a play of 3 points with a rate of 40 gives
    // 0.01 * 3 * 40 = 1.2.
    return 0.01 * play.point * Data::SetPlay.GetRate(play, TacticsOffense::tacticsOffenseId);
}

}  // namespace

// ---------------------------------------------------------------- One play

void PageSetPlaySlot::Show(std::shared_ptr<Data::SetPlayInfo> play, bool vacant) {
    info = std::move(play);
    panelPlay->SetActive(bool(info));
    imgVacnt->SetActive(vacant);
    // Without a play the panel is hidden, so its old picture and texts may stay.
    if (!info) return;
    img->SetPicture(GameLook::SetPlay(info->id));
    txtName->Set(info->Name());
    txtLv->Set(Format("LV{0}", info->level));
}

void PageSetPlaySlot::OnOpenPopup() {
    if (!info) return;
    Hub().Get<PopupSetPlay>().Open(info);
}

void SetPlayRow::Init(std::shared_ptr<Data::SetPlayInfo> play) {
    info = std::move(play);
    PlanRow::Show(GameLook::SetPlay(info->id), info->Name(), info->lv_lock, info->used, info->bNew);
    txtLv->Set(Format("LV {0}", info->level));
    txtGain->Set(Format("{0:0.0}", GainOf(*info)));
    txtSuccessRate->Set(Format("{0} %", Data::SetPlay.GetRate(*info, TacticsOffense::tacticsOffenseId)));
    txtSuccessBonusRate->Set(Signed(info->link_tactics_bonus));
    SetShown(txtSuccessBonusRate, info->link_tactics_1 == TacticsOffense::tacticsOffenseId);
}

void SetPlayRow::OnOpenPopup() { Hub().Get<PopupSetPlay>().Open(info); }

// ---------------------------------------------------------------- The page

void PageSetPlay::Open(bool attachBG) {
    PageBase::Open(attachBG);
    if (Data::SetPlay.CountNew() > 0) VX::Http::SetPlay::List();  // tells the server that they have been seen
    Init();
    scrollView->SetPosition(1);
    Data::Count(deeds::setPlaysOpened);
    Tour::Tell(Tour::SetPlaysOpened);
}

void PageSetPlay::Init() {
    // The & belongs to `all` alone; `used` is a copy.
    const auto &all = Data::SetPlay.list, used = Data::SetPlay.GetUsedList();
    ShowRows(list, all, [](SetPlayRow& row, const auto& play) { row.Init(play); });
    // With 3 plays in use out of 4 learnt, slots 0 to 2 show them, slot 3 is vacant and slot 4
    // stays empty.
    for (size_t i = 0; i < slots.size(); i++)
        slots[i]->Show(i < used.size() ? used[i] : nullptr, i >= used.size() && i < all.size());
    txtSetPlayCount->Set(Counted(int(used.size()), Data::SetPlay::MaxCount));
    double gain = 0;  // of all plays in use together
    for (const auto& play : used) gain += GainOf(*play);
    txtSetPlayGain->Set(Format("{0:0.0}", gain));
    txtCoin->Set(std::to_string(Data::Inventory.GetNum(Data::RewardType::SetplayCoin)));
}

void PageSetPlay::OnInfo() {
    Hub().OpenPopupTip2(kuJsonTable::getLocalData("Team_Lang", "DES_TEAM_LAB_001"),
                        kuJsonTable::getLocalData("Tuto_Lang", "TIP_POP_010"));
}

void PageSetPlay::Close() {
    PageBase::Close();
    Data::SetPlay.ClearNew();
}
