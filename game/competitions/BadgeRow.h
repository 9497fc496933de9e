/// The badges that a club has on show, beside its name: empty places first, and the whole group hidden when it has
/// none.
///
///     ShowBadges(achieveGroupObject, rankingBadgeSlotImg, club.badge);
#pragma once

#include "game/core/GameLook.h"
#include "game/core/ScreenParts.h"

/// For places that hold more than a picture: `fill(i, badge)` fills the place at i.
template <class Place>
void ShowBadges(const Ref<Object>& group, const std::vector<Ref<Place>>& places, std::vector<int> badges, auto fill) {
    badges.resize(places.size());
    std::ranges::sort(badges);
    SetShown(group, std::ranges::any_of(badges, [](int badge) { return badge > 0; }));
    for (size_t i = 0; i < places.size(); i++) {
        SetShown(places[i], badges[i] > 0);
        if (badges[i] > 0) fill(i, badges[i]);
    }
}

inline void ShowBadges(const Ref<Object>& group, const std::vector<Ref<Image>>& pictures, std::vector<int> badges) {
    ShowBadges(group, pictures, std::move(badges),
               [&](size_t i, int badge) { pictures[i]->SetPicture(GameLook::Badge(badge)); });
}
