#pragma once

#include "game/records/Record.h"

namespace VX::Data {

struct AdRewardInfo {
    void SetData(const Json& row);

    int id = 0, adType = 0, type = 0, num = 0, param = 0;
    bool available = false;
};

/// What can be had for waiting or for an advert: rewards, chests, and the boosts of a match.
struct AdReward {
    void SetData(const Json& reply);
    bool freeBoxAvailable() const { return freeBoxRemainTime.Passed(); }
    bool adBox2Available() const { return adBox2RemainTime.Passed(); }
    int GetAvailableCount() const;

    /// After each reward of the ladder, the next one is available only after a pause, which goes on even if the game is
    /// restarted.
    static LocalTime PauseEnd();
    static void SetPauseEnd(const LocalTime& end);

    /// Whether the club still has a speed boost, be it switched on or off.
    bool HasSpeedUp() const { return IsSpedUp() || speedUpKept > 0; }
    /// Whether matches run faster now.
    bool IsSpedUp() const { return speedUpKept == 0 && speedUpEndTime.Remaining() > 0; }

    Rows<AdRewardInfo> list;  // the free reward, then the ladder of those for adverts
    LocalTime freeRewardRemainTime, adRewardRemainTime;
    LocalTime freeBoxRemainTime, adBox2RemainTime;
    bool adBoxAvailable = false;

    // Boosts for auto skill and speed: uses left, free ones first, then the end of the running boost, and when adverts
    // give more
    int autoSkillFree = 0, autoSkillFreeMax = 3, autoSkillCount = 3, autoSkillAdMax = 3;
    LocalTime autoSkillEndTime, autoSkillCoolTime;
    int speedUpFree = 0, speedUpFreeMax = 3, speedUpCount = 3, speedUpAdMax = 3;
    LocalTime speedUpEndTime, speedUpCoolTime;
    int speedUpKept = 0;                                    // seconds left, while the boost is switched off
    int clutchCount = 3, clutchMax = 3, clutchWatchAd = 0;  // clutchWatchAd is 1 after the advert for more
    LocalTime clutchCoolTime;

    int gainBallWatchAd = 0;  // how often adverts still triple the town's balls
    LocalTime gainBallAdCoolTime;
};
extern Only<struct AdReward> AdReward;

}  // namespace VX::Data
