/// Missions and their rewards: of the day, the guide's, of the league, and those of the first days.
#pragma once

#include "game/api/Operation.h"

namespace VX::Http {

namespace DailyMissionRes {
Parser GetDailyMission, GainDailyMissionReward, GainAllDailyMissionReward, GetDailyMissionPointReward;
}
namespace DailyMission {
inline constexpr Operation<> GetDailyMission{"/Mission/getDailyMission", DailyMissionRes::GetDailyMission};
inline constexpr Operation<int> GainDailyMissionReward{
    "/Mission/gainDailyMissionReward", {"missionId"}, DailyMissionRes::GainDailyMissionReward};
inline constexpr Operation<> GainAllDailyMissionReward{"/Mission/gainAllDailyMissionReward",
                                                       DailyMissionRes::GainAllDailyMissionReward};
/// The chest for the day's points.
inline constexpr Operation<> GetDailyMissionPointReward{"/Mission/getDailyMissionPointReward",
                                                        DailyMissionRes::GetDailyMissionPointReward};
}  // namespace DailyMission

namespace GuideMissionRes {
Parser GetGuideMission, GainGuideMissionReward;
}
namespace GuideMission {
inline constexpr Operation<> GetGuideMission{"/mission_guide/getGuideMission", GuideMissionRes::GetGuideMission};
inline constexpr Operation<int> GainGuideMissionReward{
    "/mission_guide/gainGuideMissionReward", {"missionId"}, GuideMissionRes::GainGuideMissionReward};
}  // namespace GuideMission

namespace LeagueMissionRes {
Parser GetMission, GainMissionReward;
}
/// These belong to the league in which the club plays.
namespace LeagueMission {
void GetMission(HttpResponseCallback callback = {});
void GainMissionReward(int missionId, HttpResponseCallback callback = {});
}  // namespace LeagueMission

namespace SpecialMissionRes {
Parser GetMission, GainMissionReward;
}
namespace SpecialMission {
inline constexpr Operation<> GetMission{"/mission/getSpecialMission", SpecialMissionRes::GetMission,
                                        Usual | emptyIfRefused};
inline constexpr Operation<int> GainMissionReward{
    "/mission/gainSpecialMissionReward", {"missionId"}, SpecialMissionRes::GainMissionReward};
}  // namespace SpecialMission

}  // namespace VX::Http
