/*
 * Lets the user put the starters into an order by tapping their cards, and sends that order to the
 * server. `options` holds the order as slots in `starters`: its index is the place, its value the
 * slot. Editing begins with an empty or a recommended order, each tap appends a slot, and
 * ShowOrder redraws the page from `options` and `bEditingMode` after each change.
 * Data::Deck.option stays as it was until a save succeeds.
 */
#include "game/team/PageTeamOption.h"

#include "game/api/Lineup.h"
#include "game/core/kuJsonTable.h"
#include "game/core/Tour.h"
#include "game/lobby/MainUIManager.h"
#include "game/match_screens/PlayPage.h"
#include "game/records/Account.h"
#include "game/records/Missions.h"
#include "game/records/Tactics.h"
#include "game/team/TeamPage.h"

namespace Data = VX::Data;

// ---------------------------------------------------------------- Showing

void PageTeamOption::Init() {
    Open();
    const Fives fives = Fives::Present();
    starters = fives.main;
    Show(starters, list, *txtOverall);
    panelSquadeinfo->UpdateInfo(fives.main, fives.sub);
    InitOptions();
    Data::Count(deeds::optionsOpened);
    Tour::Tell(Tour::PlayOrderOpened);
}

void PageTeamOption::InitOptions() {
    options = Data::Deck.option;
    // A club without an order of its own gets the starters as they stand in the line-up.
    if (options.empty()) options = {0, 1, 2, 3, 4};
    bEditingMode = false;
    ShowOrder();
}

void PageTeamOption::ShowOrder() {
    const size_t chosen = options.size();
    const bool complete = chosen >= slots.size();
    for (size_t place = 0; place < slots.size(); place++) {
        // While editing with options {2, 0}, place 0 shows starter 2, place 1 shows starter 0, and
        // place 2 gets the check mark. Cards 1, 3 and 4 get arrows, as they can still be chosen.
        const auto player = place < chosen ? starters.at(size_t(options[place])) : nullptr;
        slots[place]->card->object().SetActive(bool(player));
        if (player) slots[place]->card->Init(player, Data::Account.emblem);
        slots[place]->Check->SetActive(bEditingMode && place == chosen);
        slots[place]->txtOption->Set(
            kuJsonTable::getLocalFormatData("Team_Lang", "INFOTEXT_OPTIONCHANGE_01", int(place) + 1));
        // The loop counts places from 0, but PlaysFor and the label get them from 1.
        slots[place]->txtPlays->Set(
            Format("{0}%", TacticsPlayer::PlaysFor(TacticsOffense::tacticsOffenseId, int(place) + 1)));
    }
    for (size_t slot = 0; slot < list.size(); slot++)
        list[slot]->Arrow(bEditingMode && !std::ranges::count(options, int(slot)));
    txtDesc->Set(kuJsonTable::getLocalData("Team_Lang", bEditingMode ? "OPTION_DESC" : "OPTION_TIP"));
    panelCancelEdit->SetActive(!bEditingMode);
    panelCancelSave->SetActive(bEditingMode);
    btnSave->SetActive(complete);
    btnLongCancel->SetActive(!complete);
}

// ---------------------------------------------------------------- Choosing

void PageTeamOption::Edit(std::vector<int> order) {
    // A full order, such as the recommended one, is complete at once, so ShowOrder offers to save
    // it without a tap.
    options = std::move(order);
    bEditingMode = true;
    ShowOrder();
}

void PageTeamOption::OnEdit() { Edit({}); }
void PageTeamOption::RecommandButton() { Edit(RecommendedOrder(starters)); }

void PageTeamOption::OnClickCard(const Ref<PlayerCard>& card) {
    const int slot = int(std::ranges::find(list, card) - list.begin());
    // A starter can hold one place only, so a second tap on his card does nothing. This also ends
    // the choice once all are placed.
    if (!bEditingMode || std::ranges::count(options, slot)) return;
    options.push_back(slot);
    ShowOrder();
}

/// When all five are chosen, the choice begins again. Before that it is given up, and the old order stays.
void PageTeamOption::OnCancel() {
    if (options.size() >= slots.size()) return OnEdit();
    InitOptions();
}

// ---------------------------------------------------------------- The way back

/// The club's order changes only after the server has accepted it. If it refuses, the page stays open for another try.
void PageTeamOption::OnSave() {
    // `saved` keeps the order that was sent, since `options` may change before the reply comes.
    VX::Http::Deck::updateOption(options, Bind(this, [this, saved = options](int errorCode) {
                                     if (errorCode > 0) return;
                                     Data::Deck.option = saved;
                                     Close();
                                     // The user may have gone home already, where the first of the order stands.
                                     Tab().UpdateStar();
                                 }));
}

void PageTeamOption::Close() {
    PageBase::Close();
    Hub().Get<TeamPage>().TeamPageUpdate();
}

void PageTeamOption::SaveAndClose() {
    // An order that is still incomplete is dropped here. Closing doesn't wait for the server's
    // reply.
    if (bEditingMode && options.size() == slots.size()) OnSave();
    Close();
}

void PageTeamOption::OnLeave() { Close(); }
