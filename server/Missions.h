/// Missions and badges, and the pass that collects points.
#pragma once

#include "game/core/Deeds.h"
#include "server/Request.h"

void Count(Club& club, const Deed& deed, int times = 1);

/// Rewards that were earned but not taken come by post.
void NewDailyMissions(Club& club);
/// Is called when the club leaves its league.
void NewLeagueMissions(Club& club);
/// Does nothing before their days are over.
void EndSpecialMissions(Club& club);
JsonBuilder DailyMissionsOf(const Club& club);
/// The current guide mission; "done" after the last one.
JsonBuilder GuideMissionOf(const Club& club);

void AddPassPoints(Club& club, int points);
/// Begins another pass when the old one's days are over.
void RenewPass(Club& club);
JsonBuilder PassOf(const Club& club);
/// Tells only the "info" of the pass.
JsonBuilder PassInfoOf(const Club& club);
