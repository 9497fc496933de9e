/*
 * Ranks the clubs in the scores table together with made-up ones, which are computed anew for each
 * request and never entered there. EnterScores writes the table, AddPage merges both kinds into a
 * list, and RankOf counts a single place by the same rule for ties. CloseWeek takes the week from
 * the club's own day, so it has to run while that day and the weekly points still belong to the
 * week that ends.
 */
#include "server/Rankings.h"

#include "server/Calendar.h"
#include "server/Competitions.h"
#include "server/Database.h"
#include "server/Gifts.h"
#include "server/League.h"
#include "server/Missions.h"
#include "server/Storage.h"

namespace {

// The numbers are stored in the scores table, so a new order would give the entered scores to
// other boards.
enum Board { Value, Week, Duels };
constexpr int longest = 200;

struct Entry {
    int64_t points = 0;
    JsonBuilder card;
};

/// The week under which a score is entered. A club's value counts over all time, in week 0.
int WeekFor(Board board, int week) { return board == Value ? 0 : week; }

// Made-up and entered clubs are both measured here, which keeps their points comparable.
int64_t PointsOf(const Club& club, Board board) {
    return board == Value ? club.earned : board == Week ? club.earnedThisWeek : club.arena.points;
}

/// The part of that week that is over; 1 for all but the present one.
double Passed(int week, Moment now) {
    const int day = now.Day();
    if (WeekOf(day) != week) return 1;
    // Whole days before today plus the part of today, over seven: at noon on a day with Weekday 3
    // this is (2 + 0.5) / 7, about 0.36.
    return (Moment::Weekday(day) - 1 + double(now - Moment::OfDay(day)) / Moment::day) / 7;
}

std::vector<Entry> MadeUp(Board board, int week, double passed) {
    std::vector<Entry> entries;
    for (const ClubRow& row : data.clubs) {
        const Club club = MadeUpClub(row, week, passed);
        entries.push_back({PointsOf(club, board), RankingCard(club)});
    }
    return entries;
}

JsonBuilder RankRow(int64_t points, int rank, const JsonBuilder& card) {
    JsonBuilder row = Row(points, rank);
    // The card is read back from its text and its values are added singly, so that the row stays
    // flat: points, rank, nick, level and so on.
    for (const Json& value : Json::Parse(card.Text())) row.Add(value);
    return row;
}

void AddPage(Request& request, Board board, int week) {
    // A missing "from" reads as 0 and becomes 1, and a missing "to" becomes "from", which asks for
    // one row. Limiting "from" first keeps the bounds of the second clamp in order.
    const int from = std::clamp(request.form.Int("from"), 1, longest),
              to = std::clamp(request.form.Int("to"), from, longest);
    std::vector<Entry> entries = MadeUp(board, week, Passed(week, request.now));
    // No more than "to" rows are needed, since the merged list can't have more entered clubs than
    // that among its first "to" places.
    const auto clubs = request.database.Run(
        "SELECT points, card FROM scores JOIN accounts ON id = account WHERE board = ? AND week = ? ORDER BY points "
        "DESC LIMIT ?",
        int(board), WeekFor(board, week), to);
    for (const auto& row : clubs) entries.push_back({std::stoll(row[0]), Json::Parse(row[1])});
    // Made-up clubs were added first and the sort is stable, so they stand before entered clubs
    // with equal points. RankOf relies on the same order.
    std::ranges::stable_sort(entries, std::greater(), &Entry::points);

    std::vector<JsonBuilder> list;
    // If "from" lies beyond the last entry, the list stays empty.
    for (int rank = from; rank <= std::min(to, int(entries.size())); ++rank) {
        list.push_back(RankRow(entries[rank - 1].points, rank, entries[rank - 1].card));
    }
    request.reply["list"] = list;
}

// Entered clubs count only with more points, made-up ones also with equal points. With two entered
// clubs ahead and one made-up club level, the rank is 1 + 2 + 1 = 4. The club's own row doesn't
// count, as long as it holds no more than the given points.
int RankOf(Database& database, Board board, int week, int64_t points, double passed = 1) {
    const auto better = database.Run("SELECT count(*) FROM scores WHERE board = ? AND week = ? AND points > ?",
                                     int(board), WeekFor(board, week), points);
    return 1 + std::stoi(better[0][0]) +
           int(std::ranges::count_if(MadeUp(board, week, passed),
                                     [&](const Entry& entry) { return entry.points >= points; }));
}

void AddOwn(Request& request, Board board, int week) {
    const auto own = request.database.Run("SELECT points FROM scores WHERE board = ? AND week = ? AND account = ?",
                                          int(board), WeekFor(board, week), request.account);
    // A club that has no score on this board and week gets a reply without "myRank".
    if (own.empty()) return;
    // The points come from the table and not from the club as it is now, so that they agree with
    // the list.
    const int64_t points = std::stoll(own[0][0]);
    const int rank = RankOf(request.database, board, week, points, Passed(week, request.now));
    request.reply["myRank"] = RankRow(points, rank, RankingCard(request.club));
}

// Board and week are template arguments because an operation holds a plain function pointer, which
// can carry no values of its own.
template <Board board, int weeksAgo = 0>
void GetPage(Request& request) {
    AddPage(request, board, WeekOf(request.now.Day()) - weeksAgo);
}
template <Board board, int weeksAgo = 0>
void GetOwn(Request& request) {
    // Own scores are entered under the week of the club's day, so they are looked up by it.
    // GetPage answers without a login and has only the clock to go by.
    AddOwn(request, board, WeekOf(request.club.day) - weeksAgo);
}

Club SavedClub(Database& database, const std::string& nick) {
    const auto found = database.Run("SELECT id FROM accounts WHERE nick = ?", nick);
    Require(!found.empty(), NotFound);
    std::optional<Club> club = LoadClub(database, std::stoll(found[0][0]));
    Require(club.has_value(), NotFound);
    return std::move(*club);
}

void GetUserInfo(Request& request) {
    const std::string& nick = request.form.Text("nick");
    const auto row = std::ranges::find_if(data.clubs, [&](const ClubRow& club) { return club.IsCalled(nick); });
    // The user's own nick always leads to his saved club, even if a made-up club is called the
    // same.
    const bool madeUp = row != data.clubs.end() && nick != request.club.nick;
    const int week = WeekOf(request.now.Day());
    const Club other = madeUp ? MadeUpClub(*row, week, Passed(week, request.now)) : SavedClub(request.database, nick);
    // A made-up club may be weaker or stronger in the user's own group than elsewhere, and wear another crest.
    const auto& group = request.club.season.members;
    const auto member = std::ranges::find(group, nick, &Member::nick);
    const bool rival = madeUp && member != group.end();
    // There are three cases: a made-up club in the user's group is drawn from its member there,
    // one from elsewhere from its row, and a saved club from itself.
    const Member portrait = madeUp ? AsRival(request.club, rival ? *member : LeagueClub(*row, .5)) : Portrait(other);
    const Honours& honours = other.honours;
    request.reply["info"] =
        Row(nick, other.level, rival ? portrait.emblem : other.emblem, other.season.league, other.earned,
            other.created.Date(), other.played, other.won, other.played - other.won, portrait.team, honours.titles,
            honours.seconds, honours.topScore, honours.topThree, honours.topDefence, other.missions.shown);
    request.reply["plus"] = portrait.plus;
}

constexpr Operation operations[] = {
    {"/ranking/getUserRanking", Asks::Anyone, GetPage<Value>},
    {"/ranking/getWeekRanking", Asks::Anyone, GetPage<Week>},
    {"/ranking/getDualRanking", Asks::Anyone, GetPage<Duels>},
    {"/ranking/getPrevDualRanking", Asks::Anyone, GetPage<Duels, 1>},
    {"/ranking/getMyUserRanking", Asks::Queue, GetOwn<Value>},
    {"/ranking/getMyWeekRanking", Asks::Queue, GetOwn<Week>},
    {"/ranking/getMyDualRanking", Asks::Queue, GetOwn<Duels>},
    {"/ranking/getPrevMyDualRanking", Asks::Queue, GetOwn<Duels, 1>},
    {"/account/getUserInfo", Asks::Queue, GetUserInfo},
};

}  // namespace

// Request.h declares this extern; without that a const at namespace scope would be visible in this
// file only.
const Operations rankingOperations = operations;

JsonBuilder RankingCard(const Club& club) {
    return Row(club.nick, club.level, club.emblem, club.season.league, club.missions.shown,
               LowestFirst(club.honours.titles), ArenaTier(club.arena.points).tier);
}

void EnterScores(Database& database, int64_t account, const Club& club) {
    // A club without players stays out of the rankings.
    if (club.players.empty()) return;
    for (const Board board : {Value, Week, Duels}) {
        database.Run("INSERT OR REPLACE INTO scores(board, week, account, points) VALUES(?, ?, ?, ?)", int(board),
                     WeekFor(board, WeekOf(club.day)), account, PointsOf(club, board));
    }
}

void CloseWeek(Database& database, Club& club) {
    const int week = WeekOf(club.day);
    // Without duel points the club keeps its last rank, and with it a reward that may still be
    // unclaimed.
    if (club.arena.points > 0) {
        // If the last reward was never claimed in the arena, it comes by post, to make room for the next one.
        if (const Gift prize = ArenaWeekPrize(club.arena.lastRank); prize.num) SendPresent(club, "arenaWeek", prize);
        // This overwrites the rank that the prize above depends on, so it must come after the post
        // is sent.
        club.arena.lastRank = RankOf(database, Duels, week, club.arena.points);
    }
    // Entered clubs with equal points share a rank, so several may earn the same badge.
    const int rank = RankOf(database, Week, week, club.earnedThisWeek);
    if (rank <= 3) Count(club, rank == 1 ? deeds::firstOfWeek : rank == 2 ? deeds::secondOfWeek : deeds::thirdOfWeek);
}
