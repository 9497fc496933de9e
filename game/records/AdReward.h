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

    /// After each step of the ladder the next one has to wait for a moment, also when the game is started anew
    /// meanwhile.
    static LocalTime PauseEnd();
    static void SetPauseEnd(const LocalTime& end);

    /// The server grants it for a while yet.
    bool HasSpeedUp() const { return IsSpedUp() || speedUpKept > 0; }
    /// Matches run faster now: the server has granted it, and it isn't switched off.
    bool IsSpedUp() const { return speedUpKept == 0 && speedUpEndTime.Remaining() > 0; }

    Rows<AdRewardInfo> list;  // the free reward, then the ladder of those for adverts
    LocalTime freeRewardRemainTime, adRewardRemainTime;
    LocalTime freeBoxRemainTime, adBox2RemainTime;
    bool adBoxAvailable = false;

    // Uses left, free ones first; the end of the running one, and when adverts give more
    int autoSkillFree = 0, autoSkillFreeMax = 3, autoSkillCount = 3, autoSkillAdMax = 3;
    LocalTime autoSkillEndTime, autoSkillCoolTime;
    int speedUpFree = 0, speedUpFreeMax = 3, speedUpCount = 3, speedUpAdMax = 3;
    LocalTime speedUpEndTime, speedUpCoolTime;
    int speedUpKept = 0;                                    // seconds, while it is switched off
    int clutchCount = 3, clutchMax = 3, clutchWatchAd = 0;  // clutchWatchAd is 1 after the advert for more
    LocalTime clutchCoolTime;

    int gainBallWatchAd = 0;  // how often adverts still triple the town's balls
    LocalTime gainBallAdCoolTime;
};
extern Only<struct AdReward> AdReward;

}  // namespace VX::Data
