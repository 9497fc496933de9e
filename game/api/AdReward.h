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
/// Switches the boost on or off. While it is off, its time stands still.
inline constexpr Operation<bool> SwitchSpeedUp{
    "/adreward/switchSpeedUp", {"on"}, AdRewardRes::SwitchSpeedUp, needRetry};
/// Pays a match's reward, or opens its box, once more. The key came with the result.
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
/// The first puts a badge into the first empty place, the second takes a badge out of its place.
inline constexpr Operation<int> UpdateBadge{"/badge/updateBadge", {"id"}, BadgeRes::UpdateBadge};
inline constexpr Operation<int> UncheckBadge{
    "/badge/uncheckBadge", {"id"}, BadgeRes::UncheckBadge, needRetry | showLoading};
inline constexpr Operation<std::vector<int>> UpdateBadges{"/badge/updateBadges", {"ids"}, BadgeRes::UpdateBadges};
}  // namespace Badge

}  // namespace VX::Http
