/*
 * Fills the list of special missions whenever the popup is shown, and counts down to their common
 * end.
 */
#include "game/shop/PopupSpecialMission.h"

#include "game/api/Missions.h"
#include "game/core/kuJsonTable.h"
#include "game/core/kuUtil.h"
#include "game/core/ScreenParts.h"

namespace Data = VX::Data;

PopupSpecialMissionInfo::PopupSpecialMissionInfo()
    : SeasonMissionRow("SPECIAL_MISSION_{0:D3}", VX::Http::SpecialMission::GainMissionReward) {}

void PopupSpecialMission::Shown() {
    ShowRows(list, Data::SpecialMission.list, [](auto& row, const auto& mission) { row.SetInfo(mission); });
    // Hidden has cancelled the countdown of the last showing, so each showing needs a new one.
    countdown.Renew();
    kuUtil::Timer(txtTimer, Data::SpecialMission.timeEnd,
                  kuJsonTable::getLocalData("Common_Lang", "REMAIN_TIME") + " : {0}", {}, countdown, 3);
}
