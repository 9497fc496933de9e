/// The clubs that the server makes up, and what becomes of two clubs that meet.
#pragma once

#include "server/Club.h"

/// Two guards, two forwards, a centre: among the starters as on the bench.
constexpr std::array<int, 5> lineupPositions = {3, 3, 2, 2, 1};

/// A club of the league; place goes from 0, the weakest of a group, to 1.
Member LeagueClub(Chance& chance, int league, double place);
/// A club of that strength.
Member RatedClub(Chance& chance, double rating, int league);

/// A made-up club with everything that others may see of it.
Club MadeUpClub(const ClubName& name, Moment now);

/// In points of rating; three points more win 71 of 100 games, five points 82.
double Strength(const Member& member);
double Strength(const Club& club);
bool Wins(Chance& chance, double strength, double other);
/// Of one club in a match of that league.
double UsualPoints(int league);
/// Points of the winner and the loser, as matches of that league have them.
std::pair<int, int> Score(Chance& chance, int league);

/// The user's club as others see it.
Member Portrait(const Club& club);
double StartersMean(const Club& club);
int Overall(const Member& member);
const PlayerRow& RowOf(int player);

/// "oppInfo", from which clients set up a match.
JsonBuilder OpponentOf(const Member& member);
