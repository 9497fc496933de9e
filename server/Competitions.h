/// What all matches share, and the competitions beside the league: the daily tournament, pickup chapters, the arena.
#pragma once

#include "server/Clubs.h"
#include "server/Request.h"

void BeginMatch(Request& request, int type, int opponent);
/// Credits the club's result.
void PayResult(Club& club);
/// Makes some of the ten players tired after a match, and injures a few.
void TireLineup(Club& club);
/// Adds what all replies to the end of a match have in common.
void AddResult(JsonBuilder& reply, const Club& club, int levelBefore);

void NewPickupOpponent(Club& club);
void NewArenaDay(Club& club);
/// Ends the week's cup of nations. A user who has bet on it gets his prize by post.
void EndNationsCup(Database& database, Club& club);
const ArenaRows::Tier& ArenaTier(int points);
/// The prize for a place in the week's ranking. Only the first places have one.
Gift ArenaWeekPrize(int rank);
