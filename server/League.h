/// The league season of a club: its group, the games of a day, the playoffs, promotion.
#pragma once

#include "server/Clubs.h"

constexpr int clubsInGroup = 16;

/// Begins a season in a new group, in which the user's club meets the others from the weakest on, round after round.
void BeginSeason(Club& club, int league);
/// The season's first opponent never has the user's colours: he swaps emblems with another one, or else a new user
/// would take the opponent's hall for his own.
void TellFirstRivalApart(Club& club);
/// Makes the first rival of a new club as strong as the club itself, so that its first match is close and both sides
/// show similar ratings.
void MeetAnEqual(Club& club);
/// Seven league days, Monday to Sunday; the playoffs are on the last.
bool IsPlayoffDay(const Club& club);
bool InPlayoffs(const Club& club);
/// The club's place is good enough for the playoffs, and its user has played enough games himself.
bool IsQualified(const Club& club);

/// Lists the clubs' numbers from the first place on.
std::vector<int> Places(const Season& season);
int PlaceOf(const Season& season, int number);
/// A club of the group as the user sees it today, with its record of that season.
Member MemberOf(const Club& club, const Season& season, int number);
/// The club that the user's is playing against in the league, or else meets next.
int OpponentNumber(const Club& club);
const Member& NextOpponent(const Club& club);
/// Players of the next opponents in the league and the tournament, as the client has been told. Whoever joins the club
/// or its draft before those games mustn't be one of them.
std::set<int> RivalsToCome(const Club& club);

/// Enters the result of the user's game, and plays one game for every other club of the group.
void PlayRound(Club& club, int opponent, bool won, int score, int other);
void PlaySeriesGame(Club& club, bool won, int score, int other);

/// Plays what the user has left undone: the day's games and open series. Their dollars wait for him.
void FinishLeagueDay(Club& club);
/// Pays the dollars of these games, but only once.
void PayAwayGames(Club& club);
void BeginLeagueDay(Club& club);
/// Settles places, titles, awards, rewards and the next league.
void EndSeason(Club& club);

/// Dollars that the town adds to every game, and dollars that the ten players of the line-up bring with each basket.
int TownDollars(const Club& club);
int LineupIncome(const Club& club);

/// The members that clients read as the state of the league.
void AddLeague(JsonBuilder& reply, const Club& club);
JsonBuilder StandingsOf(const Club& club, const Season& season);
JsonBuilder PlayoffsOf(const Club& club, const Season& season);

// Playoffs.cpp
void SeedPlayoffs(Season& season, Chance& chance, bool qualified);
/// Enters one game of the user's series. When that decides the series, the other series of the round are played, too.
void AdvancePlayoffs(Season& season, Chance& chance, bool won);
int PlayoffOpponent(const Season& season);
struct Series {
    int round = 0, win = 0, lose = 0, needed = 0;  // round: 1 to 3, 0 outside the playoffs
};
/// The user's running series, or his last one.
Series SeriesOf(const Season& season);
/// 1 is the first round, 4 the champion; 0 missed the playoffs.
int ReachedRound(const Season& season, int number);
