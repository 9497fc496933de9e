/*
 * Keeps the red dots of the two mission buttons in step with the rewards waiting, and takes the
 * special one away when its time is up.
 */
#include "game/match_screens/MissionButtons.h"

#include "game/core/kuUtil.h"
#include "game/lobby/MainUIManager.h"
#include "game/match_screens/PlayPage.h"
#include "game/records/Missions.h"

namespace Data = VX::Data;

void BtnLeagueMission::UpdateAlarm() { MainUIManager::ShowDot(redDot, Data::LeagueMission.GetAvailableRewardCount()); }

void BtnSpecialMission::UpdateAlarm() { MainUIManager::ShowDot(alarm, Data::SpecialMission.GetAvailableRewardCount()); }

void BtnSpecialMission::Shown() {
    UpdateAlarm();
    const LocalTime& end = Data::SpecialMission.timeEnd;
    txtTimer->object().Parent()->SetActive(end.Remaining() > 0);  // with the plate that it stands on
    // Hidden cancels the countdown, so each showing needs a fresh one.
    countdown.Renew();
    kuUtil::Timer(
        txtTimer, end, "{0}",
        [self = Ref(this)] {
            if (self) self->OnTimeEnd();
        },
        countdown);
}

void BtnSpecialMission::OnTimeEnd() {
    object().SetActive(false);
    // Cleared before the tab is asked to update its alarm.
    Data::SpecialMission.isActivate = false;
    if (auto* tab = Find<PlayPage>()) tab->UpdateAlarm();
}
