/*
 * Changes who plays for a club, in which order and with which tactics, and raises the levels of
 * set plays and tactics for coins. Requests name plays and tactics by ids that count from 1, while
 * the lists behind them count from 0. The handlers work directly on the club and refuse through
 * Require what its players, level or the data tables don't allow. LineupOf and SetPlaysOf turn the
 * same state into replies.
 */
#include "server/Blocks.h"
#include "server/Players.h"
#include "server/Wallet.h"

namespace {

constexpr int mostSetPlays = 5;

void UpdateLineup(Request& request) {
    Lineup& lineup = request.club.lineup;
    const std::vector<int> main = request.form.Ints("main"), sub = request.form.Ints("sub");
    Require(main.size() == lineup.main.size() && sub.size() == lineup.sub.size(), NotPossible);
    // A set drops duplicates, so ten ids remain only if nobody is named twice: one player in both
    // main and sub leaves nine, and the request is refused.
    std::set<int> ids(main.begin(), main.end());
    ids.insert(sub.begin(), sub.end());
    Require(ids.size() == 10 && std::ranges::all_of(ids, [&](int id) { return request.club.Find(id) != nullptr; }),
            NotPossible);
    const int mostStars = MostStars(request.club);
    std::ranges::copy(main, lineup.main.begin());
    std::ranges::copy(sub, lineup.sub.begin());
    Require(StarsOf(lineup) <= mostStars, NotPossible);
    Count(request.club, deeds::lineup);
}

void UpdateOrder(Request& request) {
    auto& option = request.club.lineup.option;
    const std::vector<int> list = request.form.Ints("list");
    // Each of 0 to 4 must occur exactly once, so 0, 1, 2, 3, 3 is refused. The equal size also
    // keeps the copy below within bounds.
    Require(list.size() == option.size() && std::ranges::is_permutation(list, std::array{0, 1, 2, 3, 4}), NotPossible);
    std::ranges::copy(list, option.begin());
}

void UpdateOffence(Request& request) {
    const int id = request.form.Int("tactics");
    // The id is looked up among the rows, not compared with their number, so gaps in the ids do no
    // harm.
    Require(std::ranges::count(data.offences, id, &TacticRow::ID) > 0, NotFound);
    request.club.lineup.offence = id;
}

void UpdateDefence(Request& request) {
    const int id = request.form.Int("tactics");
    Require(std::ranges::count(data.defences, id, &TacticRow::KEY) > 0, NotFound);
    request.club.lineup.defence = id;
}

// Returns a reference into the club, so what the callers change is the club's own play. A play
// above the club's level can't be reached through it.
SetPlay& AskedPlay(Request& request) {
    const int id = AskedNumber(request, "id", data.setplays.plays);
    Require(data.setplays.plays[id - 1].unlockLv <= request.club.level, NotPossible);
    return request.club.setplays.at(id - 1);
}

void UsePlay(Request& request) {
    SetPlay& play = AskedPlay(request);
    play.used = true;
    // Counted with the new play already marked: a sixth is refused, while asking again for one of
    // five in use passes.
    Require(std::ranges::count(request.club.setplays, true, &SetPlay::used) <= mostSetPlays, NotPossible);
}

void DropPlay(Request& request) { AskedPlay(request).used = false; }

void LevelUpPlay(Request& request) {
    SetPlay& play = AskedPlay(request);
    // AskedPlay has checked this id already, so it can serve as an index.
    const SetPlays::Play& row = data.setplays.plays[request.form.Int("id") - 1];
    Require(play.level < row.levelMax, AtTop);
    // The row belongs to the level that the play leaves: going from 1 to 2 costs what the first
    // row says. Two-point plays have their own price.
    const SetPlays::Level& level = data.setplays.levels.at(play.level - 1);
    Pay(request.club, PlayCoin, 0, row.points == 2 ? level.coin2 : level.coin3);
    ++play.level;
    Count(request.club, deeds::setPlayLevelUp);
}

void ListTactics(Request& request) {
    // The club stores bare levels, so the id is counted along with the rows.
    int id = 0;
    request.reply["list"] = Rows(request.club.tactics, [&](int level) { return Row(++id, level); });
    request.reply["lvTable"] = Rows(data.tacticsLevels);
}

void LevelUpTactic(Request& request) {
    const int id = AskedNumber(request, "id", request.club.tactics);
    int& level = request.club.tactics[id - 1];
    // The lower limit holds: with MAX_LV 10 but 8 rows of prices, level 8 is the end. This also
    // keeps the index in the next line within the table.
    Require(level < std::min(data.offences[id - 1].MAX_LV, int(data.tacticsLevels.size())), AtTop);
    // Paid before the level rises, as the price is that of the present level.
    Pay(request.club, TacticCoin, 0, data.tacticsLevels[level - 1].coins);
    ++level;
    Count(request.club, deeds::tacticLevelUp);
}

constexpr Operation operations[] = {
    {"/deck/updateDeck", Asks::Queue, UpdateLineup},        {"/deck/updateOption", Asks::Queue, UpdateOrder},
    {"/deck/updateTacticsOff", Asks::Queue, UpdateOffence}, {"/deck/updateTacticsDef", Asks::Queue, UpdateDefence},
    {"/league/setplaylist", Asks::Queue, Succeed},          {"/league/setplayused", Asks::Queue, UsePlay},
    {"/league/setplayunused", Asks::Queue, DropPlay},       {"/league/setplaylvup", Asks::Queue, LevelUpPlay},
    {"/league/tacticslist", Asks::Queue, ListTactics},      {"/league/tacticslvup", Asks::Queue, LevelUpTactic},
};

}  // namespace

const Operations lineupOperations = operations;

JsonBuilder LineupOf(const Club& club) {
    JsonBuilder reply;
    reply["main"] = club.lineup.main;
    reply["sub"] = club.lineup.sub;
    reply["option"] = club.lineup.option;
    return reply;
}

JsonBuilder SetPlaysOf(const Club& club) {
    JsonBuilder reply;
    // Joins each play of the table with the club's own state for it, found by the play's id rather
    // than its position.
    reply["list"] =
        Rows(data.setplays.plays, [&](const SetPlays::Play& play) { return Row(play, club.setplays.at(play.id - 1)); });
    reply["lvTable"] = Rows(data.setplays.levels);
    return reply;
}
