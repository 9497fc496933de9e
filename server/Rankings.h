/// The long rankings: all clubs of this server and, so that nobody is alone, those that it makes up.
#pragma once

#include "server/Request.h"

/// Everything that a ranking shows of a club, except for its points and its place.
JsonBuilder RankingCard(const Club& club);
/// Enters what a club has reached.
void EnterScores(Database& database, int64_t account, const Club& club);
/// Ends the week's rankings for the club: badges for its dollars, a reward for its duels.
void CloseWeek(Database& database, Club& club);
