/*
 * Holds the rewards for waiting or for adverts, and the state of the boosts, as the last reply
 * gave them. SetData fills the rows and then the times and counters; GetAvailableCount combines
 * both with the clock, so its answer can change without a new reply. The end of the pause between
 * two rewards of the ladder isn't part of the reply: it is kept in the device's preferences.
 */
#include "game/records/AdReward.h"

#include "engine/services/Preferences.h"

namespace VX::Data {

Only<struct AdReward> AdReward;

namespace {
constexpr const char* pauseEnd = "FreeRewardTime";
}

void AdRewardInfo::SetData(const Json& row) {
    id = row["ID"].Int();
    adType = row["FREEADS"].Int();
    type = row["TYPE"].Int();
    num = row["NUM"].Int();
    param = row["PARM"].Int();
    available = row["available"].Bool();
}

void AdReward::SetData(const Json& reply) {
    Refill(list, reply["table"]);
    const Json info = reply["info"];
    // A reply without this part renews the rows alone; times and counters stay as they are.
    if (!info) return;

    for (const auto& [name, time] :
         {std::pair("freeRewardRemainTime", &freeRewardRemainTime),
          std::pair("adRewardRemainTime", &adRewardRemainTime), std::pair("autoSkillEndTime", &autoSkillEndTime),
          std::pair("autoSkillCoolTime", &autoSkillCoolTime), std::pair("speedUpEndTime", &speedUpEndTime),
          std::pair("speedUpCoolTime", &speedUpCoolTime), std::pair("clutchCoolTime", &clutchCoolTime)}) {
        time->ReadFrom(info[name]);
    }
    info.ReadMember("freeBoxRemainTime", freeBoxRemainTime);
    info.ReadMember("adBox2RemainTime", adBox2RemainTime);
    info.ReadMember("gainBallAdCoolTime", gainBallAdCoolTime);
    // The number works the other way round: 0 means that the chest can be had.
    adBoxAvailable = info["adBox"].Int() == 0;

    // The limits are shared: freeMax and adMax each fill two fields, one for auto skill and one
    // for speed.
    for (const auto& [name, count] :
         {std::pair("autoSkillFree", &autoSkillFree), std::pair("speedUpFree", &speedUpFree),
          std::pair("autoSkillCount", &autoSkillCount), std::pair("speedUpCount", &speedUpCount),
          std::pair("speedUpKept", &speedUpKept), std::pair("clutchCount", &clutchCount),
          std::pair("clutchWatchAd", &clutchWatchAd), std::pair("clutchMax", &clutchMax),
          std::pair("gainBallWatchAd", &gainBallWatchAd), std::pair("freeMax", &autoSkillFreeMax),
          std::pair("freeMax", &speedUpFreeMax), std::pair("adMax", &autoSkillAdMax),
          std::pair("adMax", &speedUpAdMax)}) {
        info.ReadMember(name, *count);
    }
}

LocalTime AdReward::PauseEnd() { return Preferences::Text(pauseEnd); }
void AdReward::SetPauseEnd(const LocalTime& end) { Preferences::Set(pauseEnd, end.Text()); }

/// The rows hold the state of the last reply. Since then, the free reward may have come back, and the ladder may have
/// begun anew.
int AdReward::GetAvailableCount() const {
    if (list.empty()) return 0;
    const int free = list.front()->available || freeRewardRemainTime.Passed();
    // The pause holds back the ladder but not the free reward, so the count is 0 or 1 until it
    // ends.
    if (PauseEnd().Remaining() > 0) return free;
    const int steps = int(std::count_if(list.begin() + 1, list.end(), [](const auto& row) { return row->available; }));
    // Once the ladder's time has passed, its first reward is due even if the rows still say that
    // all are taken. With the free reward due too, that makes 1 + max(0, 1) = 2; with three rows
    // available it is 1 + 3 = 4.
    return free + std::max(steps, int(list.size() > 1 && adRewardRemainTime.Passed()));
}

}  // namespace VX::Data
