#include "game/api/AdReward.h"
#include "game/lobby/MainUIManager.h"
#include "game/records/Account.h"
#include "game/records/Badge.h"

namespace {

/// The higher a badge's number, the more it is worth.
void PutOnShow(const VX::Data::BadgeInfo& badge) {
    const std::vector<int>& shown = VX::Data::Account.badge;
    const auto shows = [&](int id) { return std::ranges::find(shown, id) != shown.end(); };
    if (!badge.unlocked || shows(badge.id) || shown.empty()) return;
    if (shows(0)) return VX::Http::Badge::UpdateBadge(badge.id);
    const int least = std::ranges::min(shown);
    if (least > badge.id) return;
    VX::Http::Badge::UncheckBadge(least, [id = badge.id](int code, const Json&) {
        if (code <= 0) VX::Http::Badge::UpdateBadge(id);
    });
}

}  // namespace

void MainUIManager::UnLockUpdateBadge(int missionType) {
    const auto& badges = VX::Data::Badge;
    const auto badge = Find(badges.list, &VX::Data::BadgeInfo::mission_type, missionType);
    if (badge && std::ranges::count(badges.unlocked_list, badge->id)) PutOnShow(*badge);
}

void MainUIManager::UnLockUpdateBadgeSeasonReward(int missionType) {
    if (const auto badge = Find(VX::Data::Badge.list, &VX::Data::BadgeInfo::mission_type, missionType))
        PutOnShow(*badge);
}
