#include "game/team/PageTrainingPlayer.h"

#include "engine/canvas/Motions.h"
#include "game/api/Account.h"
#include "game/api/Built.h"
#include "game/core/GameInfo.h"
#include "game/core/kuJsonTable.h"
#include "game/lobby/MainUIManager.h"
#include "game/people/PlayerFace.h"
#include "game/records/Account.h"
#include "game/records/Missions.h"
#include "game/team/PageTraining.h"
#include "game/team/PlanRow.h"

namespace Data = VX::Data;

// ---------------------------------------------------------------- Showing

void PageTrainingPlayer::Open(std::shared_ptr<Data::Player> who) {
    PageBase::Open();
    player = std::move(who);
    panelPlayerCharacter->Init(*player);
    ShowTraining();
}

/// Shows all that a training changes.
void PageTrainingPlayer::ShowTraining() {
    PlayerFace{.name = txtName,
               .rating = txtOverall,
               .position = txtPosition,
               .trained = txtRank,
               .height = txtHeight,
               .weight = txtWeight,
               .capitals = true}
        .Show(*player, Data::Account.emblem);
    ALLStatsMaxLevelChangeStars(stars, redStars, *player);

    const Data::BuildingInfo& gym = PageTraining::Gym();
    const int rating = gym.training, now = player->Stat(rating);
    txtTitle->Set(gym.Name());
    imgBuilding->SetPicture(PageTraining::GymPicture());
    txtTrainingStat->Set(kuJsonTable::getLocalData("Team_Lang", Format("STAT_{0:D3}", rating)));
    txtTrainingPoint->Set(std::to_string(now));
    txtTrainingPointAfter->Set(std::to_string(now + 1));
    txtTrainingPointMax->Set(std::to_string(player->StatMax(rating)));

    const int done = player->Training(rating), all = Data::Built.GetTrainMax();
    txtTrainingCount->Set(OutOf(done, all));
    const float filled = float(done) / float(std::max(all, 1)) * float(GaugeBar.size());
    for (size_t i = 0; i < GaugeBar.size(); i++)
        Play(FillTo(GaugeBar[i].Get(), std::clamp(filled - float(i), 0.f, 1.f), 0.1f));

    trainInfo = Data::Built.GetTrainInfo(done + 1);
    btnTraining->SetInteractable(bool(trainInfo));
    if (trainInfo) txtTrainingPrice->Set(GameInfo::NumberToUnitString(uint64_t(trainInfo->price), 2));
}

// ---------------------------------------------------------------- Training

/// When the reply comes, another player may be shown here, so it remembers who has trained.
void PageTrainingPlayer::OnTraining() {
    if (!trainInfo) return;
    if (!MainUIManager::CheckingPrice(trainInfo->price_type, uint64_t(trainInfo->price))) return;
    if (!PageTraining::CanTrain(*player)) return Hub().ShowErrorPopup(ErrorCode::AtTop);

    const int building = PageTraining::Gym().building, rating = PageTraining::Gym().training;
    VX::Http::Built::Train(building, player->itemId, Bind(this, [=, this, trained = player](int errorCode) {
                               if (errorCode > 0) return;
                               trained->IncreaseTraining(rating);
                               Data::Count(deeds::Training(building));
                               Hub().UpdateBall();
                               if (IsShown() && player == trained)
                                   Celebrate();
                               else
                                   Hub().Get<PageTraining>().InitList();
                               VX::Http::Account::EventLog(Format("BUILDING_{0:D2}_TRAIN_DONE", building),
                                                           VX::Http::Account::bSendUser);
                           }));
}

void PageTrainingPlayer::Celebrate() {
    ShowTraining();
    CelebrateLevel(*imgPlayerBg);
    panelPlayerCharacter->Play("Training");
    if (PageTraining::CanTrain(*player)) return;
    const char* why = trainInfo ? "TRAIN_MAX2" : "TRAIN_MAX1";
    const auto leave = [self = Ref(this)] {
        if (self && self->IsShown()) self->OnCancel();
    };
    Hub().DelayMessage(kuJsonTable::getLocalData("Built_Lang", why), leave, false, 0.3f);
}

// ---------------------------------------------------------------- The way back

void PageTrainingPlayer::OnCancel() { Close(); }

void PageTrainingPlayer::Close() {
    PageBase::Close();
    PageTraining& list = Hub().Get<PageTraining>();
    list.InitList();
    Hub().AttachBG(list.object());
}
