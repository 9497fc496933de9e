/*
 * Carries a club's league season from the draw of its group to its final settlement, and builds
 * the replies that show it. A club's number in the group is its index in members plus one, and
 * number 1 is the user's. PlayRound and PlaySeriesGame enter a game whether the user played it or
 * PlayAway did, so both kinds count alike. FinishLeagueDay fills up a day, and BeginLeagueDay
 * resets the day's counter for the next. EndSeason leaves a stripped season behind, so BeginSeason
 * must follow before another round is played.
 */
#include "server/League.h"

#include "server/Missions.h"
#include "server/Wallet.h"

namespace {

// The lead is signed: a game of 98 to 90 adds 8 to the winner's sum and -8 to the loser's.
void Record(Member& member, bool won, int lead) {
    ++(won ? member.win : member.lose);
    member.lead += lead;
}

/// The user's club in its own group: as it is today, with the record of the season.
void RefreshOwnMember(Club& club) {
    // The old record is a reference into the very slot that is replaced below, so its three
    // figures must be copied before the assignment.
    Member now = Portrait(club);
    const Member& old = club.season.members[0];
    now.win = old.win, now.lose = old.lose, now.lead = old.lead;
    club.season.members[0] = now;
}

/// The number of the club that the user's meets next. They come round from the weakest on.
int NextNumber(const Season& season, bool playoff) {
    // Round 0 gives 2 % 15 opponents on from the start: number 2 first, round 14 gives number 16,
    // and round 15 begins again with number 2. The user's own number 1 can't come out of this
    // formula.
    return playoff ? PlayoffOpponent(season) : season.rounds % (clubsInGroup - 1) + 2;
}

/// A game that nobody watched pays a share of the usual dollars.
void PlayAway(Club& club, bool playoff) {
    // The number must be read before the game is entered, because entering it moves the season on
    // to the next opponent.
    const int number = NextNumber(club.season, playoff);
    const bool won = Wins(club.chance, Strength(club), Strength(club.season.members[number - 1]));
    // The winner's points come first here, while the call at the end wants the club's own first.
    // That is why a loss swaps the two.
    const auto [winner, loser] = Score(club.chance, club.season.league);
    const LeagueRow& league = data.League(club.season.league);
    const int dollars = CourtDollars(club) + TownDollars(club) + (won ? league.win : league.loss).money;
    // The share is a percentage in whole numbers, multiplied before it is divided: 1005 dollars at
    // a share of 30 give 30150 / 100 = 301. The dollars are only noted here; PayAwayGames hands
    // them out.
    club.away.games.push_back({number, won, dollars * data.rules.away.gameShare / 100});
    (playoff ? PlaySeriesGame : PlayRound)(club, won, won ? winner : loser, won ? loser : winner);
}

/// The best of the other clubs' leaders, each around the usual figure.
double BestOfOthers(Chance& chance, double usual) {
    double best = 0;
    // One draw for each of the 15 other clubs, of which the highest stays. A spread of 1 turns a
    // usual 20 into 22.4.
    for (int n = 1; n < clubsInGroup; ++n) best = std::max(best, usual * (1 + .12 * chance.Spread()));
    return best;
}

// Compares the club's best player in each of three totals with an invented rival. The usual
// figures are per game: if a team usually made 100 points, its top scorer would be put at 27.
void GiveAwards(Club& club, SeasonResult& result) {
    const double points = UsualPoints(club.season.league);
    // Pointers to members let one loop read three different totals, and honour is a reference, so
    // raising it changes the club's own honours.
    const struct {
        int Player::*total;
        double usual;
        std::array<int, 6>& honour;
        Deed deed;
    } awards[] = {{&Player::points, points * .27, club.honours.topScore, deeds::topScorer},
                  {&Player::threes, points * .035, club.honours.topThree, deeds::topShooter},
                  {&Player::rebounds, 8.5, club.honours.topDefence, deeds::topRebounder}};
    for (size_t n = 0; n < std::size(awards); ++n) {
        const auto& [total, usual, honour, deed] = awards[n];
        // The highest total wins, not the highest average, and the first of equals is taken. The
        // result is read at once, so the club needs at least one player.
        const auto best = std::ranges::max_element(club.players, {}, total);
        constexpr int fewestGames = 10;
        // The rival's average is multiplied by the games instead of dividing the total. With 300
        // points in 12 games, a rival at 24.9 is beaten (298.8), but one at 25.1 is not (301.2).
        if (best->games < fewestGames || (*best).*total < best->games * BestOfOthers(club.chance, usual)) continue;
        result.awards[n] = {best->id, (*best).*total, best->games};
        ++honour[club.season.league - 1];
        Count(club, deed);
        const SeasonRewards& rewards = data.seasonRewards.at(club.season.league - 1);
        Give(club, {rewards.type, 0, rewards.award});
    }
}

}  // namespace

void BeginSeason(Club& club, int league) {
    Season next;
    // A club without members has not had a season yet. EndSeason keeps one member for this test,
    // so that the numbers go on.
    next.number = club.season.members.empty() ? 1 : club.season.number + 1;
    next.league = league;
    next.group = 1 + club.chance.Below(90);
    // A season that begins on the seventh day has had no rounds to qualify by, so that day is
    // played as an ordinary one.
    next.noPlayoffs = Moment::Weekday(club.day) == 7;
    next.members.push_back(Portrait(club));
    // A copy is shuffled, which leaves the shared table as it is and gives each opponent a
    // different row. The table needs at least 15 rows.
    std::vector<ClubName> names = data.clubs;
    club.chance.Shuffle(names);
    for (int n = 0; n < clubsInGroup - 1; ++n) {
        // The last argument climbs from 0 for number 2 over 0.5 for number 9 to 1 for number 16;
        // NextNumber relies on this order. Without the cast to double, whole-number division would
        // give 0 to all but the last.
        Member& member = next.members.emplace_back(LeagueClub(club.chance, league, n / double(clubsInGroup - 2)));
        member.nick = names[n].nick;
        member.emblem = names[n].emblem;
    }
    club.season = std::move(next);
    // GiveAwards reads these totals, so the old season has to be settled before they are cleared.
    for (Player& player : club.players) player.games = player.points = player.threes = player.rebounds = 0;
}

bool IsPlayoffDay(const Club& club) { return Moment::Weekday(club.day) == 7 && !club.season.noPlayoffs; }
// A club that missed the playoffs has round 0, so on the last day it has neither a series nor
// league games to play.
bool InPlayoffs(const Club& club) { return IsPlayoffDay(club) && SeriesOf(club.season).round > 0; }

std::vector<int> Places(const Season& season) {
    std::vector<int> numbers(season.members.size());
    // With 16 members this fills in 2 to 17, and the 17 is then replaced by 1.
    std::iota(numbers.begin(), numbers.end(), 2);
    numbers.back() = 1;  // the player's club comes after its equals: its first win lifts it
    // Points decide, then the lead, both from high to low. The sort must be stable, or the
    // starting order of clubs with equal figures would be lost.
    std::ranges::stable_sort(numbers, std::greater(), [&](int number) {
        const Member& member = season.members[number - 1];
        return std::pair(member.Points(), member.lead);
    });
    return numbers;
}

// A number that isn't in the group gets the place after the last, 17 in a group of 16.
int PlaceOf(const Season& season, int number) {
    const std::vector<int> places = Places(season);
    return 1 + int(std::ranges::find(places, number) - places.begin());
}

const Member& NextOpponent(const Club& club) {
    return club.season.members[NextNumber(club.season, InPlayoffs(club)) - 1];
}

void PlayRound(Club& club, bool won, int score, int other) {
    Season& season = club.season;
    // Depends on season.rounds, which is therefore raised only at the end of the round.
    const int opponent = NextNumber(season, false);
    Record(season.members[0], won, score - other);
    Record(season.members[opponent - 1], !won, other - score);
    season.games.push_back({opponent, won, score, other});
    ++club.played;
    club.won += won;

    // Without the user's club and its opponent 14 clubs remain, which makes seven pairs. The loop
    // below reads two numbers at a time, so clubsInGroup has to stay even.
    std::vector<int> others;
    for (int number = 2; number <= clubsInGroup; ++number) {
        if (number != opponent) others.push_back(number);
    }
    club.chance.Shuffle(others);
    for (size_t n = 0; n < others.size(); n += 2) {
        Member &first = season.members[others[n] - 1], &second = season.members[others[n + 1] - 1];
        const bool firstWins = Wins(club.chance, Strength(first), Strength(second));
        const auto [winner, loser] = Score(club.chance, season.league);
        Record(first, firstWins, firstWins ? winner - loser : loser - winner);
        Record(second, !firstWins, firstWins ? loser - winner : winner - loser);
    }
    // rounds runs on through the season and picks the opponents; today starts again at 0 each
    // league day and limits the games.
    ++season.rounds;
    ++season.today;
}

void PlaySeriesGame(Club& club, bool won, int score, int other) {
    // The opponent is noted before AdvancePlayoffs, which may end this series and bring another
    // one. Nothing is recorded for the members here, so a series game leaves the points and lead
    // behind the standings alone.
    club.season.playoffGames.push_back({PlayoffOpponent(club.season), won, score, other});
    ++club.played;
    club.won += won;
    AdvancePlayoffs(club.season, club.chance, won);
}

int LineupIncome(const Club& club) {
    int income = 0;
    for (const Player& player : club.players) {
        if (!club.lineup.Has(player.id)) continue;
        // Levels and grades count from 1, the tables from 0: a player of level 3 and grade 2 gets
        // income[1] of the third row.
        income += data.playerLevels.at(player.level - 1).income.at(RowOf(player.id).GRADE - 1);
    }
    return income;
}

// Stands in for what the income requests pay during a watched game, with the league's fixed
// numbers of possessions and baskets. At 10 possessions of 50 dollars and 8 baskets of 30, that is
// 2 * 10 * 50 + 8 * 30 = 1240.
int CourtDollars(const Club& club) {
    const LeagueRow& league = data.League(club.season.league);
    return 2 * league.match.possessions * league.possessionDollars + league.match.baskets * LineupIncome(club);
}

int TownDollars(const Club& club) {
    int dollars = 0;
    for (const Plot& plot : club.town) {
        if (data.buildings.at(plot.id - 1).type == Building::Income)
            dollars += data.buildingLevels.at(plot.level - 1).dollars;
    }
    return dollars;
}

void PayAwayGames(Club& club) {
    // The flag is set in the same step that tests it, so a second call pays nothing.
    if (std::exchange(club.away.paid, true)) return;
    for (const AwayGame& game : club.away.games) Give(club, {Dollar, 0, game.dollars});
}

void FinishLeagueDay(Club& club) {
    // What the user hasn't fetched is paid now, because the next line replaces the list of games.
    // Only since is carried over; the fields not named there start afresh.
    PayAwayGames(club);
    club.away = {.day = club.day, .season = club.season.number, .since = club.away.since};
    // Each game played moves the loop's own condition: PlayRound raises today, and the series go
    // on until the playoffs are over. A club outside the playoffs plays nothing on that day.
    if (IsPlayoffDay(club)) {
        while (InPlayoffs(club) && !club.season.playoffs.over) PlayAway(club, true);
    } else {
        while (club.season.today < gamesADay) PlayAway(club, false);
    }
}

void BeginLeagueDay(Club& club) {
    club.season.today = 0;
    // Comes before the seeding, which so gets the season with the club as it is today.
    RefreshOwnMember(club);
    if (IsPlayoffDay(club)) {
        // attended grows only with league games that the user finished himself; rounds that
        // PlayAway entered don't help him to qualify.
        SeedPlayoffs(club.season, club.chance, club.season.attended >= data.rules.club.playoffGames);
    }
}

/// What stays of them for ever, and the pass that they open.
static void HonourPlayoffs(Club& club, int reached) {
    // Reaching round 1 or 2 brings no honour, only the first tier of the pass.
    const size_t league = club.season.league - 1;
    if (reached == 4) {
        ++club.honours.titles[league];
        Count(club, deeds::champion);
        if (league == 0) Count(club, deeds::topChampion);
        for (Player& player : club.players) {
            // Rings go to the players in the team of the club's own member, which EndSeason has
            // refreshed just before.
            if (std::ranges::count(club.season.members[0].team, player.id)) ++player.rings[league];
        }
    } else if (reached == 3) {
        ++club.honours.seconds[league];
        Count(club, deeds::runnerUp);
    }
    // The higher tier stays: a champion's 2 isn't lowered by a later 1.
    if (reached) club.pass.tier = std::max(club.pass.tier, reached == 4 ? 2 : 1);
}

void EndSeason(Club& club) {
    Season& season = club.season;
    // The team has to be up to date before rings are given and the season is put away. The record
    // is kept, so this doesn't change the place.
    RefreshOwnMember(club);
    const int league = season.league, place = PlaceOf(season, 1), reached = ReachedRound(season, 1);
    const LeagueRow& rules = data.League(league);
    const SeasonRewards& rewards = data.seasonRewards.at(league - 1);

    SeasonResult result{
        .season = season.number, .league = league, .group = season.group, .nextLeague = league, .rank = place};
    // League 1 is the top, so promotion lowers the number. With 3 clubs relegated, places 14 to 16
    // go down, being greater than 16 - 3.
    if (place <= rules.promotionRank) result.nextLeague = league - 1;
    if (place > clubsInGroup - rules.relegated) result.nextLeague = league + 1;
    if (place <= int(rewards.ranks.size())) result.rankReward = rewards.ranks[place - 1];
    if (reached) {
        // Turns the round around, as rewards are listed from the champion on: reached 4 gives
        // playoff 1 and the first reward, reached 1 gives playoff 4 and the fourth.
        result.playoff = 5 - reached;
        result.playoffReward = rewards.playoffs[result.playoff - 1];
    }
    Give(club, {rewards.type, 0, result.rankReward + result.playoffReward});
    // This and HonourPlayoffs read club.season, so both must run before it is moved away below.
    GiveAwards(club, result);

    HonourPlayoffs(club, reached);
    // League missions start over only when the league changes; a club that stays keeps its
    // progress and what it has taken.
    if (result.nextLeague != league) {
        club.missions.league = {};
        club.missions.leagueTaken.clear();
    }
    club.records.push_back({season.number, place, reached});
    club.seasonResult = result;
    // season refers to club.season, so its contents mustn't be used after this move. The number is
    // put back from the result, and one blank member tells BeginSeason that there was a season
    // before.
    club.lastSeason = std::move(season);
    club.season.number = result.season;
    club.season.members.resize(1);
}

void AddLeague(JsonBuilder& reply, const Club& club) {
    const Season& season = club.season;
    const LeagueRow& rules = data.League(season.league);
    const Member& own = season.members[0];
    const bool playoffDay = IsPlayoffDay(club), inPlayoffs = InPlayoffs(club);
    // Outside the playoffs an empty series supplies zeros for the round fields.
    const Series series = inPlayoffs ? SeriesOf(season) : Series{};

    reply["season"] = season.number;
    JsonBuilder& info = reply["info"];
    info["league"] = season.league;
    info["league_group"] = season.group;
    info["win"] = own.win;
    info["lose"] = own.lose;
    info["point"] = own.Points();
    info["playCount"] = season.rounds;
    // A full day closes the start button for those who have nothing left to play.
    info["playCountRegularToday"] = playoffDay ? (inPlayoffs ? 0 : gamesADay) : season.today;
    info["playCountPickupToday"] = 0;
    info["round"] = series.round;
    info["roundWin"] = series.win;
    info["roundLose"] = series.lose;
    info["roundMax"] = series.needed;
    info["days"] = Moment::Weekday(club.day);
    reply["oppInfo"] = OpponentOf(NextOpponent(club));
    reply["endTime"] = Moment::OfDay(club.day + 1).Text();
    reply["gameType"] = int(inPlayoffs ? Match::Playoff : Match::Regular);
    reply["forceRegular"] = int(season.noPlayoffs);
    reply["reward"] = rules.day.num;
    reply["rewardType"] = rules.day.type;
    reply["STARCAB"] = rules.starCab;
    reply["POSSESION_EARN"] = rules.possessionDollars;
    reply["maxRegular"] = gamesADay;
    reply["maxPickup"] = data.rules.tickets.pickup;
    if (playoffDay) reply["playoff"] = PlayoffsOf(season);

    JsonBuilder& tournament = reply["tournament"];
    tournament["step"] = club.tournament.won;
    tournament["gameover"] = int(club.tournament.over);
    // Shows each reward as Worth reckons it for this club, not the bare number of the table.
    tournament["reward"] = Rows(data.tournament, [&](const Stage& stage) {
        return Row(stage.type, Worth(club, {stage.type, stage.param, stage.num}));
    });
    tournament["match"] = Rows(data.tournament, [](const Stage& stage) { return stage.emblem; });
    tournament["oppInfo"] = OpponentOf(club.tournament.opponent);
}

JsonBuilder StandingsOf(const Club& club, const Season& season) {
    JsonBuilder reply;
    // Counted up while the rows are built, so the ranks are right only if Rows visits the places
    // in order.
    int place = 0;
    reply["list"] = Rows(Places(season), [&](int number) {
        const Member& member = season.members[number - 1];
        const bool own = number == 1;
        JsonBuilder row;
        row["rank"] = ++place;
        row["point"] = member.Points();
        row["win"] = member.win;
        row["lose"] = member.lose;
        // The user's name, level and emblem come from the club itself, so even the table of a past
        // season shows them as they are today. The record beside them is that season's.
        row["nick"] = own ? club.nick : member.nick;
        row["lv"] = own ? club.level : member.level;
        row["emblem"] = own ? club.emblem : member.emblem;
        row["league"] = season.league;
        row["number"] = number;
        row["badge"] = Joined(own ? club.missions.shown : std::array<int, 3>());
        row["trophy"] = Joined(own ? club.honours.titles : std::array<int, 6>());
        return row;
    });
    reply["myRank"] = PlaceOf(season, 1);
    reply["league"] = season.league;
    reply["group"] = season.group;
    reply["promotionRank"] = data.League(season.league).promotionRank;
    reply["po_need"] = data.rules.club.playoffGames;
    return reply;
}
