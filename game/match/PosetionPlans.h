/// What each side will play in a match, drawn before it begins: the plays of every quarter by the side's offence, and
/// when its set plays and free throws fall due.
#pragma once

#include "game/court_player/PlayInfo.h"
#include "game/records/Tactics.h"

/// A quarter's possessions of each side: those with a shot, and those that end without one.
struct PosetionCount {
    int shots = 0, turnovers = 0;
    int Sum() const { return shots + turnovers; }
};
/// Draws the lengths that are usual in the user's league.
PosetionCount DrawPosetionCount();

/// How many plays come from each of the offence's lists; they add up to `count`.
std::array<int, 4> Shares(const std::array<int, 4>& percent, int count);
/// The plays from which that offence draws: threes, jumpers, inside, at the rim, and lost balls.
std::array<std::vector<int>, 5> PlaysOf(int tacticsOffenseId);
std::vector<int> MakeQuaterList(int tacticsOffenseId, PosetionCount count);

/// In other plays, somebody tips in what a teammate has missed.
bool HasOneShot(const Posetion& play);
/// The only shot of the play is worth so much, isn't sure, isn't a set play and isn't followed by free throws.
bool IsShotFor(int points, const Posetion& play);

/// Plans all four quarters.
void MakePosetionList(PlayInfo& side, const std::array<PosetionCount, 4>& counts);
void MakeSetPlayList(PlayInfo& side, const VX::Data::Rows<VX::Data::SetPlayInfo>& plays);
/// Plans both sides at once, since no two trips to the free-throw line come at the same time in a quarter.
void MakeFreeThrowLists(PlayInfo& me, PlayInfo& other);
