/*
 * Lists the club's players for the gym that is selected in the town, and opens the training page
 * for the one who is tapped. Gym reads the selected slot anew at each call, so a slot must be
 * selected before the page or the default rating of CanTrain is used. InitList fills the cards and
 * may run many times: from Open, from Frame while cards are lacking, and from PageTrainingPlayer
 * after a training.
 */
#include "game/team/PageTraining.h"

#include "game/core/GameLook.h"
#include "game/core/kuJsonTable.h"
#include "game/lobby/MainUIManager.h"
#include "game/records/Account.h"
#include "game/team/PageTrainingPlayer.h"
#include "game/team/Town.h"

namespace Data = VX::Data;

const Data::BuildingInfo& PageTraining::Gym() { return *Built::Get().selectedSlot->info; }

std::string PageTraining::GymPicture() {
    return GameLook::Building(Gym().building, Gym().upgrade ? Gym().upgrade->shape : 1);
}

bool PageTraining::CanTrain(const Data::Player& player, int rating) {
    return player.Training(rating) < Data::Built.GetTrainMax() && !player.IsStatMax(rating);
}

std::shared_ptr<Data::BuildingInfo> PageTraining::GymFor(const Data::Player& player) {
    std::shared_ptr<Data::BuildingInfo> best;
    const auto worth = [&](const auto& gym) {
        // Pairs compare their first parts first. The count is negated so that fewer sessions win:
        // -2 beats -5. With equal counts the higher rating wins.
        return std::pair(-player.Training(gym->training), player.Stat(gym->training));
    };
    for (const auto& gym : Data::Built.building) {
        const bool open = gym->owned && gym->type == Data::BuildingType::Training && CanTrain(player, gym->training);
        // The strict comparison keeps the earlier gym when both parts are equal.
        if (open && (!best || worth(gym) > worth(best))) best = gym;
    }
    return best;
}

void PageTraining::Open(bool attachBG) {
    PageBase::Open(attachBG);
    txtTitle->Set(Gym().Name());
    imgBuilding->SetPicture(GymPicture());
    txtTrainingStat->Set(kuJsonTable::getLocalData("Team_Lang", Format("STAT_{0:D3}", Gym().training)));
    InitList();
    scrollView->SetPosition(1);
}

void PageTraining::InitList() {
    // Sorts a copy, so the order of the club's own list stays as it is.
    auto all = Data::PlayerList.list;
    std::ranges::stable_sort(all, std::greater(),
                             [](const auto& player) { return std::pair(player->stat.GRADE, player->stat.Overall()); });
    // Makes one card per call at most; Frame calls again until there are enough.
    if (cardlist.size() < all.size()) cardlist.front()->object().Copy();
    for (size_t i = 0; i < cardlist.size(); i++) {
        PlayerCard& shown = *cardlist[i];
        shown.object().SetActive(i < all.size());
        // Cards left over, for instance after a player has gone, are hidden and kept for later.
        if (i >= all.size()) continue;
        shown.Init(all[i], Data::Account.emblem);
        shown.txtRating->Set(std::to_string(all[i]->Stat(Gym().training)));
        const bool open = CanTrain(*all[i]);
        shown.ShowDisable(!open);
        shown.Get<Button>()->SetInteractable(open);
    }
}

/// When the list is shown for the first time, it grows by a card each frame, since new faces take a while to load.
void PageTraining::Frame() {
    if (cardlist.size() < Data::PlayerList.list.size()) InitList();
}

void PageTraining::OnSelectTrainingPlayer(const Ref<PlayerCard>& card) {
    if (card->player) Hub().Get<PageTrainingPlayer>().Open(card->player);
}

void PageTraining::Close() {
    PageBase::Close();
    Hub().UpdateHall();  // the user may have gone to another tab meanwhile
    Built::Get().Return();
}
