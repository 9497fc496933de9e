/// Deeds that missions and badges count, and the pass that collects points.
#pragma once

#include "server/Request.h"

/// The mission types that a deed serves, 0 where none does. Clients count the same ones.
struct Deed {
    int daily = 0, guide = 0, league = 0, special = 0, badge = 0;
};

namespace deeds {
inline constexpr Deed leagueGame{.daily = 1, .guide = 1, .league = 1, .special = 1};
inline constexpr Deed leagueWin{.special = 2, .badge = 10};
inline constexpr Deed win{.badge = 2};
inline constexpr Deed tournamentGame{.guide = 22};
inline constexpr Deed pickupGame{.daily = 2, .guide = 3, .badge = 12};
inline constexpr Deed arenaGame{.guide = 68};
inline constexpr Deed minigame{.guide = 69};
inline constexpr Deed minigameThrees{.badge = 6};
inline constexpr Deed minigameDunk{.badge = 7};
inline constexpr Deed levelUp{.daily = 3, .guide = 4, .league = 5};
inline constexpr Deed topRank{.badge = 13};
inline constexpr Deed passReward{.daily = 4, .guide = 6};
inline constexpr Deed balls{.daily = 5, .guide = 7};
inline constexpr Deed advert{.daily = 6, .guide = 5, .badge = 11};
inline constexpr Deed advertTicket{.daily = 6, .guide = 5};  // the badge is for those who have watched
inline constexpr Deed freeReward{.guide = 2};
inline constexpr Deed dailyReward{.guide = 8};
inline constexpr Deed speedUp{.guide = 10};
inline constexpr Deed clutch{.guide = 11};
inline constexpr Deed draft{.guide = 12};
inline constexpr Deed lineup{.guide = 13};
inline constexpr Deed attendance{.guide = 15};
inline constexpr Deed spin{.guide = 16};
inline constexpr Deed training{.league = 2};
inline constexpr Deed tactic{.league = 3};
inline constexpr Deed setPlay{.league = 4};
inline constexpr Deed runnerUp{.badge = 8}, champion{.badge = 9}, topChampion{.badge = 14};
inline constexpr Deed topScorer{.badge = 3}, topShooter{.badge = 4}, topRebounder{.badge = 5};
inline constexpr Deed thirdOfWeek{.badge = 15}, secondOfWeek{.badge = 16}, firstOfWeek{.badge = 17};
}  // namespace deeds

void Count(Club& club, const Deed& deed, int times = 1);

void NewDailyMissions(Club& club);
JsonBuilder DailyMissionsOf(const Club& club);
/// The current guide mission; "done" after the last one.
JsonBuilder GuideMissionOf(const Club& club);

void AddPassPoints(Club& club, int points);
/// Begins another pass when the old one's days are over.
void RenewPass(Club& club);
JsonBuilder PassOf(const Club& club);
/// Its "info" alone.
JsonBuilder PassInfoOf(const Club& club);
