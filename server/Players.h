/// The roster and the line-up of a club whose players come and go.
#pragma once

#include "server/Club.h"

/// Whether the user has never played. The club may have played without him, but only his own games bring experience.
bool HasNeverPlayed(const Club& club);
/// Whether the club's players, if it has any, have done nothing yet. As long as that is so, the user may found the club
/// anew.
bool IsAsFounded(const Club& club);

int StarsOf(const Lineup& lineup);
/// How many stars the line-up may have: the league's limit, or what it has already if that is more.
int MostStars(const Club& club);
/// Signs the player, with a shirt number that nobody in the club wears.
Player& Sign(Club& club, int id);
/// Gives a shirt number to each player without one: his usual number, or the next that is free.
void GiveNumbers(Club& club);
/// Adds points to random ratings until the player has all points that his ranks bring, or all ratings are full. Returns
/// the ratings that have risen, counted from 0. Players from versions in which ranks brought less catch up by this.
std::set<int> GrowToRank(Club& club, Player& player);
/// Clears the line-up of players who leave or have left, and of anybody who stands in it twice. Players from the bench
/// fill the starters' places, and reserves those on the bench. Where no reserve has few enough stars, a young player
/// joins the club. Returns the ids of these young players.
std::vector<int> FillLineup(Club& club, std::span<const int> leaving = {});
