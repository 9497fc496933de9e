/// The roster and the line-up of a club whose players come and go.
#pragma once

#include "server/Club.h"

/// The club may have played without its user, but only his own games bring experience.
bool HasNeverPlayed(const Club& club);
/// Whether its players, if it has any, have done nothing yet. Until then its user may found it anew.
bool IsAsFounded(const Club& club);

int StarsOf(const Lineup& lineup);
/// What the line-up may have: the league's limit, or what it has already.
int MostStars(const Club& club);
/// Signs him, with a shirt number that nobody in the club wears.
Player& Sign(Club& club, int id);
/// Gives one to whoever has none yet: his usual one, or the next that is free.
void GiveNumbers(Club& club);
/// Puts points on ratings by chance until he has all that his ranks bring, or no more room. Returns the ratings that
/// have risen, from 0. Clubs from times when ranks brought less catch up by it.
std::set<int> GrowToRank(Club& club, Player& player);
/// Clears the line-up of players who leave or have left, and of anybody who stands in it twice. The bench takes the
/// starters' places, and reserves those on the bench; where none has few enough stars, a young player joins the club.
/// Returns the numbers of the young ones.
std::vector<int> FillLineup(Club& club, std::span<const int> leaving = {});
