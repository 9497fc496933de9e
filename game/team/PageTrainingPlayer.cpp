/*
 * Runs the training of one player in the selected gym. ShowTraining puts his figures on the page
 * and looks up the next session in `trainInfo`. OnTraining checks and sends the request; when the
 * server accepts, the player's record is raised, BeginDrill plays the drill, and Celebrate shows
 * the new figures at its end. `overall` remembers the rating on display, so that Celebrate can
 * tell whether it has risen.
 */
#include "game/team/PageTrainingPlayer.h"

#include "engine/canvas/Motions.h"
#include "game/api/Account.h"
#include "game/api/Built.h"
#include "game/core/GameInfo.h"
#include "game/core/GameSound.h"
#include "game/core/kuJsonTable.h"
#include "game/core/kuUtil.h"
#include "game/core/ScreenParts.h"
#include "game/lobby/MainUIManager.h"
#include "game/people/PlayerFace.h"
#include "game/records/Account.h"
#include "game/records/Missions.h"
#include "game/team/PageTraining.h"
#include "game/team/PlanRow.h"

namespace Data = VX::Data;

// ---------------------------------------------------------------- Showing

void PageTrainingPlayer::Open(std::shared_ptr<Data::Player> who) {
    if (IsShown()) OnSkipDrill();  // the drill of the player who was shown before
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
    overall = player->stat.Overall();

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
    // Spreads the sessions over the bars. With 7 of 20 done and 5 bars, `filled` is 1.75: the
    // first bar is full, the second at 0.75, the others empty. The max avoids a division by zero.
    const float filled = float(done) / float(std::max(all, 1)) * float(GaugeBar.size());
    for (size_t i = 0; i < GaugeBar.size(); i++)
        Play(FillTo(GaugeBar[i].Get(), std::clamp(filled - float(i), 0.f, 1.f), 0.1f));

    // Sessions count from 1, so the next one is done + 1. After the last there is none, and the
    // button goes off.
    trainInfo = Data::Built.GetTrainInfo(done + 1);
    btnTraining->SetInteractable(bool(trainInfo));
    if (trainInfo) txtTrainingPrice->Set(GameInfo::NumberToUnitString(uint64_t(trainInfo->price), 2));
    ShowWait();
}

void PageTrainingPlayer::ShowWait() {
    const uint64_t price = trainInfo ? uint64_t(trainInfo->price) : 0, held = Data::Account.ball;
    // INFINITY stands for no wait to show, either because the balls suffice or because no session
    // is left. With a price of 500 and 300 held, the time is that for 200 balls.
    const double wait = price > held ? Data::Built.TimeToMake(price - held) : INFINITY;
    panelWait->SetActive(std::isfinite(wait));
    const std::string left = kuJsonTable::getLocalTimeFormat(wait, false, 2);
    txtWait->Set(wait > 0 ? kuJsonTable::getLocalFormatData("Built_Lang", "TRAIN_READY_IN", left)
                          : kuJsonTable::getLocalData("Built_Lang", "TRAIN_READY"));
}

// ---------------------------------------------------------------- Training

/// When the reply comes, another player may be shown here, so the callback keeps the one who has trained.
void PageTrainingPlayer::OnTraining() {
    // Must come before the checks, because Celebrate can renew `trainInfo` and switch the button
    // off.
    OnSkipDrill();
    if (!btnTraining->Interactable()) return;  // that was his last session
    // The button is on only while `trainInfo` is set, so the check above also guards this access.
    if (!MainUIManager::CheckingPrice(trainInfo->price_type, uint64_t(trainInfo->price))) return;
    if (!PageTraining::CanTrain(*player)) return Hub().ShowErrorPopup(ErrorCode::AtTop);

    // Taken now, since the selected gym may be another one when the reply comes.
    const int building = PageTraining::Gym().building, rating = PageTraining::Gym().training;
    const auto done = [=, this, trained = player](int errorCode) {
        if (errorCode > 0) return;
        // The record is raised even if the user has moved on, because the server has already
        // accepted the session.
        trained->IncreaseTraining(rating);
        Data::Count(deeds::Training(building));
        Hub().UpdateBall();
        // A drill makes sense only while this player is on display; otherwise the list alone is
        // brought up to date.
        if (IsShown() && player == trained)
            BeginDrill();
        else
            Hub().Get<PageTraining>().InitList();
        VX::Http::Account::EventLog(Format("BUILDING_{0:D2}_TRAIN_DONE", building), VX::Http::Account::bSendUser);
    };
    VX::Http::Built::Train(building, player->itemId, Bind(this, done));
}

void PageTrainingPlayer::BeginDrill() {
    ShowAround(false);
    panelPlayerCharacter->Train(PageTraining::Gym().training, [self = Ref(this)] {
        if (self) self->Celebrate();
    });
}

void PageTrainingPlayer::OnSkipDrill() { panelPlayerCharacter->EndTraining(); }

void PageTrainingPlayer::ShowAround(bool on) {
    // The tab for skipping is there just while the other parts are hidden.
    tabToSkip->SetActive(!on);
    for (const Ref<Element>& part : around) PlayReal(FadeTo(part.Get(), on ? 1 : 0, 0.2f));
}

void PageTrainingPlayer::Celebrate() {
    // Both must be handled in this order: ShowTraining overwrites `overall`, so the old value is
    // kept first.
    const int before = overall, rating = player->Stat(PageTraining::Gym().training);
    ShowAround(true);
    ShowTraining();
    // After the page was closed the figures are still renewed, but nothing is celebrated.
    if (!IsShown()) return;

    const bool ended = !PageTraining::CanTrain(*player), risen = overall > before;
    // Besides a last session or a higher overall rating, a round figure counts as great: going
    // from 69 to 70 does, from 70 to 71 doesn't.
    const bool great = ended || risen || rating % 10 == 0;
    CelebrateLevel(*imgPlayerBg);
    panelPlayerCharacter->Play(great ? "Upgrade" : "Training");
    kuUtil::DOBigToSmallFixed(&txtTrainingPoint->object(), 1.8f, 1, 0.5f);
    ShowFor(&txtGain->object(), 1.4f);
    ::SpringIn(txtGain->object(), 0);
    if (great) {
        GameSound::Play("prize");
        MainUIManager::ShowFxConfetti();
    }
    if (risen) kuUtil::DOBigToSmallFixed(&txtOverall->object(), 1.5f, 1, 0.8f);
    if (!ended) return;
    // ShowTraining sets the button by `trainInfo` alone, which may still hold a session when the
    // rating is at its limit.
    btnTraining->SetInteractable(false);
    // If a next session exists, the rating's limit has ended the training; if not, the sessions
    // are used up.
    const char* why = trainInfo ? "TRAIN_MAX2" : "TRAIN_MAX1";
    const auto leave = [self = Ref(this)] {
        // The user may have left the page during the delay.
        if (self && self->IsShown()) self->OnCancel();
    };
    Hub().DelayMessage(kuJsonTable::getLocalData("Built_Lang", why), leave, false, 1);
}

// ---------------------------------------------------------------- The way back

void PageTrainingPlayer::OnCancel() { Close(); }

void PageTrainingPlayer::Close() {
    PageBase::Close();
    PageTraining& list = Hub().Get<PageTraining>();
    // The list shows ratings and dims players, both of which a training can change.
    list.InitList();
    Hub().AttachBG(list.object());
}
