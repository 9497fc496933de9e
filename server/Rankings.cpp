#include "server/Rankings.h"

#include "server/Calendar.h"
#include "server/Competitions.h"
#include "server/Database.h"
#include "server/League.h"
#include "server/Missions.h"
#include "server/Storage.h"

namespace {

enum Board { Value, Week, Duels };
constexpr int longest = 200;

struct Entry {
    int64_t points = 0;
    JsonBuilder card;
};

/// Value is counted over all time, in the week 0; duels as they stand at the end of a week.
int WeekFor(Board board, int week) { return board == Value ? 0 : week; }

/// A made-up club has the same figures whenever somebody looks: they follow from its number, and for weekly boards from
/// the week. Each goes from clubs that have just begun to such as the best ones reach in months.
std::vector<Entry> MadeUp(Board board, int week) {
    std::vector<Entry> entries;
    for (size_t n = 0; n < data.clubs.size(); ++n) {
        Chance always{n * 7919}, now{n * 104729 + size_t(week) * 31};
        const double rise = always.Share(), change = .1 * now.Spread();
        int64_t points = 0;
        switch (board) {
            case Value:
                points = int64_t(50'000 * std::pow(4000, rise));
                break;
            case Week:
                points = int64_t(60'000 * std::pow(200, std::clamp(rise + change, 0., 1.)));
                break;
            case Duels:
                points = int64_t(1500 * std::clamp(rise + change, 0., 1.));
                break;
        }
        const int league = 6 - int(rise * 5.99), level = 3 + int(rise * 40);
        const int tier = board == Duels ? ArenaTier(int(points)).tier : 1 + int(rise * 8);
        std::array<int, 6> trophies{};
        if (rise > .5) trophies[league - 1] = 1 + int(rise * 3);
        const ClubName& name = data.clubs[n];
        entries.push_back({points, Row(name.nick, level, name.emblem, league, std::array{0, 0, 0}, trophies, tier)});
    }
    std::ranges::sort(entries, std::greater(), &Entry::points);
    return entries;
}

JsonBuilder RankRow(int64_t points, int rank, const JsonBuilder& card) {
    JsonBuilder row = Row(points, rank);
    for (const Json& value : Json::Parse(card.Text())) row.Add(value);
    return row;
}

void AddPage(Request& request, Board board, int week) {
    const int from = std::clamp(request.form.Int("from"), 1, longest),
              to = std::clamp(request.form.Int("to"), from, longest);
    std::vector<Entry> entries = MadeUp(board, week);
    const auto clubs = request.database.Run(
        "SELECT points, card FROM scores JOIN accounts ON id = account WHERE board = ? AND week = ? ORDER BY points "
        "DESC LIMIT ?",
        int(board), WeekFor(board, week), to);
    for (const auto& row : clubs) entries.push_back({std::stoll(row[0]), Json::Parse(row[1])});
    std::ranges::stable_sort(entries, std::greater(), &Entry::points);

    std::vector<JsonBuilder> list;
    for (int rank = from; rank <= std::min(to, int(entries.size())); ++rank) {
        list.push_back(RankRow(entries[rank - 1].points, rank, entries[rank - 1].card));
    }
    request.reply["list"] = list;
}

int RankOf(Database& database, Board board, int week, int64_t points) {
    const auto better = database.Run("SELECT count(*) FROM scores WHERE board = ? AND week = ? AND points > ?",
                                     int(board), WeekFor(board, week), points);
    return 1 + std::stoi(better[0][0]) +
           int(std::ranges::count_if(MadeUp(board, week), [&](const Entry& entry) { return entry.points >= points; }));
}

void AddOwn(Request& request, Board board, int week) {
    const auto own = request.database.Run("SELECT points FROM scores WHERE board = ? AND week = ? AND account = ?",
                                          int(board), WeekFor(board, week), request.account);
    if (own.empty()) return;
    const int64_t points = std::stoll(own[0][0]);
    request.reply["myRank"] = RankRow(points, RankOf(request.database, board, week, points), RankingCard(request.club));
}

template <Board board, int weeksAgo = 0>
void GetPage(Request& request) {
    AddPage(request, board, WeekOf(request.now.Day()) - weeksAgo);
}
template <Board board, int weeksAgo = 0>
void GetOwn(Request& request) {
    AddOwn(request, board, WeekOf(request.club.day) - weeksAgo);
}

void GetUserInfo(Request& request) {
    const std::string& nick = request.form.Text("nick");
    Club other;
    if (const auto found = request.database.Run("SELECT id FROM accounts WHERE nick = ?", nick); !found.empty()) {
        other = nick == request.club.nick ? request.club : LoadClub(request.database, std::stoll(found[0][0]));
    } else {
        const auto name = std::ranges::find(data.clubs, nick, &ClubName::nick);
        Require(name != data.clubs.end(), NotFound);
        other = MadeUpClub(*name, request.now);
    }
    const Member portrait = Portrait(other);
    const Honours& honours = other.honours;
    request.reply["info"] =
        Row(other.nick, other.level, other.emblem, other.season.league, other.earned, other.created.Date(),
            other.played, other.won, other.played - other.won, portrait.team, honours.titles, honours.seconds,
            honours.topScore, honours.topThree, honours.topDefence, other.missions.shown);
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

const Operations rankingOperations = operations;

JsonBuilder RankingCard(const Club& club) {
    return Row(club.nick, club.level, club.emblem, club.season.league, club.missions.shown, club.honours.titles,
               ArenaTier(club.arena.points).tier);
}

void EnterScores(Database& database, int64_t account, const Club& club) {
    if (club.players.empty()) return;
    const int week = WeekOf(club.day);
    for (const auto& [board, points] :
         {std::pair<Board, int64_t>(Value, club.earned), {Week, club.earnedThisWeek}, {Duels, club.arena.points}}) {
        database.Run("INSERT OR REPLACE INTO scores(board, week, account, points) VALUES(?, ?, ?, ?)", int(board),
                     WeekFor(board, week), account, points);
    }
}

void CloseWeek(Database& database, Club& club) {
    const int week = WeekOf(club.day);
    if (club.arena.points > 0) club.arena.lastRank = RankOf(database, Duels, week, club.arena.points);
    const int rank = RankOf(database, Week, week, club.earnedThisWeek);
    if (rank <= 3) Count(club, rank == 1 ? deeds::firstOfWeek : rank == 2 ? deeds::secondOfWeek : deeds::thirdOfWeek);
}
