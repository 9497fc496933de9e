/// What all matches share, and the competitions beside the league: the daily tournament, pickup chapters, the arena.
#pragma once

#include "server/Clubs.h"
#include "server/Request.h"

void BeginMatch(Request& request, int type, int opponent);
/// Credits the club's result.
void PayResult(Club& club);
/// Some of the ten are tired afterwards, few are hurt.
void TireLineup(Club& club);
/// What every reply to the end of a match tells.
void AddResult(JsonBuilder& reply, const Club& club, int levelBefore);

void NewPickupOpponent(Club& club);
void NewArenaDay(Club& club);
/// Each week has a cup of nations. Whoever has bet on it finds his prize in the post.
void EndNationsCup(Database& database, Club& club);
const ArenaRows::Tier& ArenaTier(int points);
/// Of a place in the week's ranking. Only the first ones have any.
Gift ArenaWeekPrize(int rank);
