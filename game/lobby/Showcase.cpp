#include "game/api/AdReward.h"
#include "game/lobby/MainUIManager.h"
#include "game/records/Account.h"
#include "game/records/Badge.h"

namespace {

/// The higher a badge's number, the more it is worth. The record changes at once, so that another badge, unlocked by
/// the same match, looks for a place of its own.
void PutOnShow(const VX::Data::BadgeInfo& badge) {
    std::vector<int>& shown = VX::Data::Account.badge;
    const int id = badge.id;
    if (!badge.unlocked || shown.empty() || std::ranges::count(shown, id)) return;
    const auto place = std::ranges::min_element(shown);  // a free one holds 0
    if (*place > id) return;
    const int least = std::exchange(*place, id);
    const auto giveBack = [id](int before) { std::ranges::replace(VX::Data::Account.badge, id, before); };
    const auto show = [=] {
        VX::Http::Badge::UpdateBadge(id, [=](int code, const Json&) {
            if (code > 0) giveBack(0);
        });
    };
    if (least == 0) return show();
    VX::Http::Badge::UncheckBadge(least, [=](int code, const Json&) { code > 0 ? giveBack(least) : show(); });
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
