/*
 * Brings the mission records up to date when lists arrive and when rewards are taken. What was won
 * goes to Data::Reward, and the missions are marked or replaced as the reply says; those of the
 * league and of the first days share TakeReward for this. League requests read the club's league
 * at the moment of the call.
 */
#include "game/api/Missions.h"

#include "game/records/League.h"
#include "game/records/Missions.h"
#include "game/records/Reward.h"

namespace VX::Http {
namespace {

void TakeReward(Data::MissionList& missions, const Json& reply) {
    Data::Reward.Renew(reply);
    // If the mission isn't in the list, nothing is marked, but the reward above has been entered
    // all the same.
    if (const auto mission = missions.Get(reply["missionId"].Int())) mission->acquired = true;
}

}  // namespace

// ---- Of the day

void DailyMissionRes::GetDailyMission(const Json& reply) { Data::DailyMission.SetData(reply); }

void DailyMissionRes::GainDailyMissionReward(const Json& reply) {
    auto& missions = Data::DailyMission;
    // With "lvup" the mission goes on with the new table from the reply; otherwise it is done.
    if (reply["lvup"].Bool()) {
        missions.UpdateInfoByType(reply["newTable"]);
    } else {
        missions.DoneMission(reply["missionId"].Int());
    }
    // Points stay between 0 and what the chest needs: with 100 needed, 120 becomes 100. The inner
    // max keeps the upper bound from falling below 0, which std::clamp doesn't allow.
    missions.point = std::clamp(reply["dailyMissionPoint"].Int(), 0, std::max(missions.pointRewardNeedValue, 0));
    Data::Reward.SetData(reply);
    Data::Count(deeds::dailyReward);
}

void DailyMissionRes::GainAllDailyMissionReward(const Json& reply) {
    if (const Json info = reply["info"]) Data::DailyMission.SetData(info);
    Data::Reward.SetData(reply);
    // One deed for the whole reply, however many missions it paid for.
    Data::Count(deeds::dailyReward);
}

void DailyMissionRes::GetDailyMissionPointReward(const Json& reply) {
    Data::Reward.Renew(reply);
    Data::DailyMission.pointRewardGained = true;
}

// ---- The guide's

void GuideMissionRes::GetGuideMission(const Json& reply) { Data::GuideMission.SetData(reply); }

void GuideMissionRes::GainGuideMissionReward(const Json& reply) {
    Data::Reward.SetData(reply);
    // Without a next table the guide has come to its end.
    if (const Json next = reply["table"]) {
        Data::GuideMission.SetData(next);
    } else {
        Data::GuideMission.isDone = true;
    }
}

// ---- Of the league

void LeagueMission::GetMission(HttpResponseCallback callback) {
    constexpr Operation<int> missions{"/mission/getLeagueMission", {"league"}, LeagueMissionRes::GetMission};
    missions(Data::League.league, std::move(callback));
}

void LeagueMission::GainMissionReward(int missionId, HttpResponseCallback callback) {
    constexpr Operation<int, int> gain{
        "/mission/gainLeagueMissionReward", {"league", "missionId"}, LeagueMissionRes::GainMissionReward};
    gain(Data::League.league, missionId, std::move(callback));
}

void LeagueMissionRes::GetMission(const Json& reply) { Data::LeagueMission.SetData(reply); }
void LeagueMissionRes::GainMissionReward(const Json& reply) { TakeReward(Data::LeagueMission, reply); }

// ---- Of the first days

void SpecialMissionRes::GetMission(const Json& reply) {
    Data::SpecialMission.SetData(reply);
    // A refusal arrives here as an empty reply, since the request carries emptyIfRefused.
    // Switching off comes after SetData, so that it has the last word.
    if (!reply) Data::SpecialMission.isActivate = false;
}
void SpecialMissionRes::GainMissionReward(const Json& reply) { TakeReward(Data::SpecialMission, reply); }

}  // namespace VX::Http
