/// Rewards for looking in: adverts, chests, a match's boosts, attendance; and the badges.
#pragma once

#include "game/api/Operation.h"

namespace VX::Http {

namespace AdRewardRes {
Parser GetInfo, GetFreeReward, GetAdReward, UseFreeAutoSkill, UseFreeSpeedUp, SwitchSpeedUp, WatchAdAutoSkill,
    WatchAdSpeedUp, WatchAdClutchTime, GetTwiceReward;
}
namespace AdReward {
inline constexpr Operation<>  //
    GetInfo{"/adreward/getInfo", AdRewardRes::GetInfo},
    GetFreeReward{"/adreward/getFreeReward", AdRewardRes::GetFreeReward},
    GetAdReward{"/adreward/getAdReward", AdRewardRes::GetAdReward},
    GetFreeBox{"/adreward/getFreeBox", AdRewardRes::GetFreeReward},
    GetAdBox{"/adreward/getAdBox", AdRewardRes::GetFreeReward},
    GetAdBox2{"/adreward/getAdBox2", AdRewardRes::GetFreeReward},
    /// Is told of each advert that was seen to its end.
    WatchAd{"/adreward/watchAd"},

    UseFreeAutoSkill{"/adreward/useFreeAutoSkill", AdRewardRes::UseFreeAutoSkill},
    UseFreeSpeedUp{"/adreward/useFreeSpeedUp", AdRewardRes::UseFreeSpeedUp},
    WatchAdAutoSkill{"/adreward/watchAdAutoSkill", AdRewardRes::WatchAdAutoSkill},
    WatchAdSpeedUp{"/adreward/watchAdSpeedUp", AdRewardRes::WatchAdSpeedUp},
    WatchAdClutchTime{"/adreward/watchAdClutchTime", AdRewardRes::WatchAdClutchTime},
    UseClutchTime{"/adreward/useClutchTime", AdRewardRes::WatchAdClutchTime};
/// Its time stands still while it is off.
inline constexpr Operation<bool> SwitchSpeedUp{
    "/adreward/switchSpeedUp", {"on"}, AdRewardRes::SwitchSpeedUp, needRetry};
/// A match's reward or its box once more, by the key that came with the result.
inline constexpr Operation<std::string> GetTwiceReward{
    "/adreward/getTwiceReward", {"key"}, AdRewardRes::GetTwiceReward};
}  // namespace AdReward

namespace AttendanceRes {
Parser GetInfo;
}
namespace Attendance {
inline constexpr Operation<> GetInfo{"/attendance/attendDaily", AttendanceRes::GetInfo};
}

namespace BadgeRes {
Parser GetInfo, UpdateBadge, UncheckBadge, UpdateBadges;
}
namespace Badge {
void GetInfo(HttpResponseCallback callback = {});
/// Puts a badge into the first empty place, and takes it out of its place.
inline constexpr Operation<int> UpdateBadge{"/badge/updateBadge", {"id"}, BadgeRes::UpdateBadge};
inline constexpr Operation<int> UncheckBadge{
    "/badge/uncheckBadge", {"id"}, BadgeRes::UncheckBadge, needRetry | showLoading};
inline constexpr Operation<std::vector<int>> UpdateBadges{"/badge/updateBadges", {"ids"}, BadgeRes::UpdateBadges};
}  // namespace Badge

}  // namespace VX::Http
