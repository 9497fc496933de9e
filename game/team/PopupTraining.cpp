/*
 * Adds to the player popup how much of the current gym's training he has used, and leads on to the
 * training page.
 */
#include "game/team/PopupTraining.h"

#include "game/lobby/MainUIManager.h"
#include "game/team/PageTraining.h"
#include "game/team/PageTrainingPlayer.h"

namespace Data = VX::Data;

void PopupTraining::Open(std::shared_ptr<Data::Player> who) {
    PopupPlayer::Open(std::move(who));
    const int done = player->Training(PageTraining::Gym().training), all = Data::Built.GetTrainMax();
    txtTrainingCount->Set(OutOf(done, all));
    // With a maximum of 0, the divisor is 1.
    imgGaugeTrainingCount->SetPart(float(done) / float(std::max(all, 1)));
}

void PopupTraining::OnSelect() {
    ClosePopup();
    Hub().Get<PageTrainingPlayer>().Open(player);
}
