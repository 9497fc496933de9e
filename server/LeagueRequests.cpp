/*
 * Answers the client's requests about league, playoff and tournament games, and about the tables
 * of this season and the last. A match goes from BeginGame over Income and ClutchIncome to
 * EndGame, and club.match carries its type and remaining possessions between them. EndGame stores
 * the outcome in club.result and builds its answer from there, which lets it repeat the answer
 * without paying again. The views of past games and tables find their season through SeasonOf or
 * LastSeason.
 */
#include "server/Competitions.h"
#include "server/League.h"
#include "server/Missions.h"
#include "server/Storage.h"
#include "server/Wallet.h"

namespace {

// ---- a match

void BeginGame(Request& request) {
    Club& club = request.club;
    // A missing or zero type means a regular game.
    const int type = request.form.Int("gameType") ? request.form.Int("gameType") : int(Match::Regular);
    // Each type has its own condition, and an unknown one is refused. Regular games are closed on
    // playoff day, even to a club that has no series.
    const bool open = type == Match::Regular      ? !IsPlayoffDay(club) && club.season.today < gamesADay
                      : type == Match::Playoff    ? InPlayoffs(club) && !club.season.playoffs.over
                      : type == Match::Tournament ? !club.tournament.over
                                                  : false;
    Require(open, NotPossible);
    BeginMatch(request, type, 0);
}

/// Every possession pays, and each own basket brings the incomes of the whole line-up.
void Income(Request& request) {
    Club& club = request.club;
    // EndGame clears the match, so an income that arrives after it pays nothing and raises no
    // error.
    if (!club.match.type) return;
    club.match.possessions = std::max(0, club.match.possessions - 1);
    // The comparison gives 1 or 0: a request is worth one basket at most, and any value but 1 is a
    // miss.
    const int goals = request.form.Int("goal") == 1;
    Give(club, {Dollar, 0, data.League(club.season.league).possessionDollars + goals * LineupIncome(club)});
}

// Settles the rest of a match in one go. With 12 possessions left at 50 dollars, 5 goals and a
// line-up income of 30, it pays 12 * 50 + 5 * 30 = 750.
void ClutchIncome(Request& request) {
    Club& club = request.club;
    // Takes the possessions and leaves 0, so a repeated request earns 0.
    const int possessions = std::exchange(club.match.possessions, 0);
    // There can't be more goals than possessions left: 15 reported with 12 left count as 12.
    const int goals = std::clamp(request.form.Int("goal"), 0, possessions);
    const int income = possessions * data.League(club.season.league).possessionDollars + goals * LineupIncome(club);
    Give(club, {Dollar, 0, income});
    request.reply["income"] = income;
}

/// "players" names ten players with their points, threes and rebounds.
void AddStatistics(Request& request) {
    const std::vector<int> numbers = request.form.Ints("players");
    // Four numbers belong to a player, and an incomplete group at the end is dropped: ten numbers
    // make two players. Ids that the club doesn't have are skipped.
    for (size_t n = 0; n + 3 < numbers.size(); n += 4) {
        Player* player = request.club.Find(numbers[n]);
        if (!player) continue;
        // GiveAwards asks for a minimum of these games and measures the totals against them, so
        // both must grow together.
        ++player->games;
        player->points += std::max(0, numbers[n + 1]);
        player->threes += std::max(0, numbers[n + 2]);
        player->rebounds += std::max(0, numbers[n + 3]);
    }
}

void EndTournamentGame(Club& club, bool won) {
    // A tournament game brings the experience of a league loss, even when it is won.
    club.result.exp = data.League(club.season.league).loss.exp;
    if (won) {
        // The number of wins so far is also the index of the stage just played, so the stage is
        // read before the count goes up.
        const Stage& stage = data.tournament[club.tournament.won];
        GiveScheduled(club, {stage.type, stage.param, stage.num});
        ++club.tournament.won;
    }
    // One loss ends the tournament, and so does winning the last stage: with 8 stages, the eighth
    // win makes won equal to 8. Only an open tournament needs a next opponent.
    club.tournament.over = !won || club.tournament.won == int(data.tournament.size());
    if (!club.tournament.over) NextTournamentOpponent(club);
    Count(club, deeds::tournamentGame);
}

/// Some games of a day end with a box.
void OpenBox(Club& club) {
    // Looks for the number of games played today, which PlayRound has just raised: a box for game
    // 3 opens after the third game.
    const auto box = std::ranges::find(data.boxes, club.season.today, &Box::game);
    if (box == data.boxes.end()) return;
    // A copy, so that the amount reckoned for this club doesn't get into the shared table. The
    // same amount is given and kept for the answer.
    for (Gift gift : box->gifts) {
        gift.num = Worth(club, gift);
        Give(club, gift);
        club.result.box.push_back(gift);
    }
    club.result.chest = box->chest;
    club.result.boxKey = NewKey().substr(0, 16);
}

void EndLeagueGame(Request& request, bool won) {
    Club& club = request.club;
    const int score = request.form.Int("score"), other = request.form.Int("score_opp");
    const LeagueRow& league = data.League(club.season.league);
    const LeagueRow::Result& reward = won ? league.win : league.loss;
    // Only sets down the usual reward; EndGame pays it through PayResult.
    club.result = {.cash = reward.cash, .money = reward.money, .exp = reward.exp, .bp = reward.bp};
    if (club.match.type == Match::Playoff) {
        PlaySeriesGame(club, won, score, other);
        club.result.gameover = club.season.playoffs.over;
    } else {
        PlayRound(club, won, score, other);
        ++club.season.attended;
        club.result.twiceKey = NewKey().substr(0, 16);
        // today passes this value once a day, so the day's gift comes with the last game. If
        // FinishLeagueDay plays that game instead, the gift isn't given.
        if (club.season.today == gamesADay) Give(club, league.day);
        OpenBox(club);
    }
    // Called for league and playoff games only, so tournament games don't count towards the
    // season's awards.
    AddStatistics(request);
    Count(club, deeds::leagueGame);
    if (won) Count(club, deeds::leagueWin);
}

/// The result screen has no way on without an answer: a result that comes twice, or for no match, is told again.
void EndGame(Request& request) {
    Club& club = request.club;
    // Read before anything is paid, so that AddResult gets the old level beside the club as it is
    // afterwards.
    const int level = club.level;
    const int type = club.match.type;
    // The type comes from the open match, not from the request. A repeated result finds it
    // cleared, skips the block and is answered from the club.result of the game before.
    if (type == Match::Regular || type == Match::Playoff || type == Match::Tournament) {
        const bool won = request.form.Int("win") == 1;
        club.result = {};
        if (type == Match::Tournament)
            EndTournamentGame(club, won);
        else
            EndLeagueGame(request, won);
        if (won) Count(club, deeds::win);
        PayResult(club);
        TireLineup(club);
        // Closes the match; without this a repeated result would be entered and paid again.
        club.match = {};
    }
    AddLeague(request.reply, club);
    AddResult(request.reply, club, level);
    request.reply["myRank"] = PlaceOf(club.season, 1);
    request.reply["rewardTwiceKey"] = club.result.twiceKey;
    request.reply["gameover"] = int(club.season.playoffs.over);
    // Without a chest no box was opened. The gifts listed below were already given in OpenBox.
    if (!club.result.chest) return;
    for (const Gift& gift : club.result.box) AddGrant(request.reply["boxReward"], gift);
    request.reply["boxReward"]["chestId"] = club.result.chest;
    request.reply["boxRewardTwiceKey"] = club.result.boxKey;
}

// ---- tables and records

/// The running season or the one before; none for any other.
const Season* SeasonOf(const Club& club, int number) {
    // The pointer leads into the club itself, so it holds only until that season is replaced.
    if (number == club.season.number) return &club.season;
    return club.lastSeason && number == club.lastSeason->number ? &*club.lastSeason : nullptr;
}

const Season* LastSeason(const Club& club) { return club.lastSeason ? &*club.lastSeason : nullptr; }

void GetLeagueInfo(Request& request) { AddLeague(request.reply, request.club); }
void GetInfoPage(Request& request) { request.reply = Rows(data.leagueInfo); }
void GetStandings(Request& request) { request.reply = StandingsOf(request.club, request.club.season); }

void GetLastStandings(Request& request) {
    const Season* season = SeasonOf(request.club, request.form.Int("season"));
    // An unknown season isn't refused here: a league of -1 tells the client that there is no
    // table.
    if (season)
        request.reply = StandingsOf(request.club, *season);
    else
        request.reply["league"] = -1;
}

void GetMember(Request& request) {
    const Club& club = request.club;
    const Season* season = SeasonOf(club, request.form.Int("season"));
    const int number = request.form.Int("number");
    // The season is tested first, because the upper bound is read from it. Numbers count from 1.
    Require(season && number >= 1 && number <= int(season->members.size()), NotFound);
    const Member& member = season->members[number - 1];
    const bool own = number == 1;
    const std::array<int, 6> none{};
    // Titles, second places and badges are kept for the user's club alone; other members get zeros
    // in the same places.
    request.reply["info"] = Row(member.nick, member.level, member.emblem, member.team, own ? club.honours.titles : none,
                                own ? club.honours.seconds : none, own ? club.missions.shown : std::array<int, 3>());
}

void GetPlayoffs(Request& request) {
    if (const Season* season = SeasonOf(request.club, request.form.Int("season"))) request.reply = PlayoffsOf(*season);
}

void GetLastPlayoffs(Request& request) {
    if (const Season* season = LastSeason(request.club)) request.reply = PlayoffsOf(*season);
}

// The last parameter selects league or playoff games, so four requests share this code. Without a
// season the list is empty. Each row gives the user's side first, with the club's level and name
// of today, then the opponent's.
void AddGames(Request& request, const Season* season, std::vector<GameLog> Season::*games) {
    if (!season) {
        request.reply["list"] = std::vector<int>();
        return;
    }
    const Club& club = request.club;
    request.reply["list"] = Rows(season->*games, [&](const GameLog& game) {
        const Member& other = season->members[game.number - 1];
        return Row(club.level, club.nick, club.emblem, game.win, game.score, other.level, other.nick, other.emblem,
                   game.other);
    });
}
void GetGames(Request& request) { AddGames(request, &request.club.season, &Season::games); }
void GetLastGames(Request& request) { AddGames(request, LastSeason(request.club), &Season::games); }
void GetPlayoffGames(Request& request) { AddGames(request, &request.club.season, &Season::playoffGames); }
void GetLastPlayoffGames(Request& request) { AddGames(request, LastSeason(request.club), &Season::playoffGames); }

void GetSeasonReward(Request& request) {
    const int league = request.form.Int("league");
    Require(league >= 1 && league <= int(data.seasonRewards.size()), NotFound);
    const SeasonRewards& row = data.seasonRewards[league - 1];
    request.reply["list"] = Row(row.league, row.ranks, row.playoffs);
}

void GetRecords(Request& request) { request.reply["info"] = Rows(request.club.records); }

// ---- games that the club played alone

void GetAwayGames(Request& request) {
    Away& away = request.club.away;
    // The games carry the number of their season, so their opponents are still found in the right
    // group when a new season has begun.
    const Season* season = SeasonOf(request.club, away.season);
    Require(season && !away.games.empty() && !away.shown, NotFound);
    // The list is shown once. Showing it pays nothing; that is left to TakeAwayDollars or the end
    // of the next league day.
    away.shown = true;
    request.reply["list"] = Rows(away.games, [&](const AwayGame& game) {
        const Member& other = season->members[game.number - 1];
        return Row(other.nick, other.level, season->league, other.emblem, Overall(other), game.win, game.dollars);
    });
    request.reply["date"] = Moment::OfDay(away.day).Date();
}

void TakeAwayDollars(Request& request) { PayAwayGames(request.club); }

// Both endGame paths share a handler, since the open match knows its kind. The season rewards are
// open to anyone because they are read from the game's tables without touching a club.
constexpr Operation operations[] = {
    {"/league/beginGame", Asks::Queue, BeginGame},
    {"/league/income", Asks::Queue, Income},
    {"/league/gainClutchIncome", Asks::Queue, ClutchIncome},
    {"/league/endGame", Asks::Queue, EndGame},
    {"/league/endGamePlayoff", Asks::Queue, EndGame},
    {"/league/getLeagueInfo", Asks::Queue, GetLeagueInfo},
    {"/league/getLeagueInfoPage", Asks::Queue, GetInfoPage},
    {"/league/getRanking", Asks::Queue, GetStandings},
    {"/league/getUserRanking", Asks::Queue, GetStandings},
    {"/league/getPrevRanking", Asks::Queue, GetLastStandings},
    {"/league/getUserInfo", Asks::Queue, GetMember},
    {"/league/getPlayoffTable", Asks::Queue, GetPlayoffs},
    {"/league/getPlayoffTablePrev", Asks::Queue, GetLastPlayoffs},
    {"/league/getPlayInfo", Asks::Queue, GetGames},
    {"/league/getPlayInfoPrev", Asks::Queue, GetLastGames},
    {"/league/getPlayInfoPlayoff", Asks::Queue, GetPlayoffGames},
    {"/league/getPlayInfoPlayoffPrev", Asks::Queue, GetLastPlayoffGames},
    {"/league/getSeasonReward", Asks::Anyone, GetSeasonReward},
    {"/league/getSeasonRecord", Asks::Queue, GetRecords},
    {"/league/getOfflineMatch", Asks::Queue, GetAwayGames},
    {"/league/gainOfflineMatch", Asks::Queue, TakeAwayDollars},
};

}  // namespace

const Operations leagueOperations = operations;
