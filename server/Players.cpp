/*
 * Handles the players of a club: picking the first team, levels and ranks, selling, retiring,
 * treatment, and keeping the line-up full. Handlers find a player by the id in the request, check
 * the rules, change him or the roster, and answer with the new values. The line-up holds ids, with
 * 0 for an empty place, while the players themselves lie in club.players. Signing adds to that
 * list and leaving erases from it, so references to players must not be used after either.
 */
#include "server/Players.h"

#include "game/core/ShirtNumber.h"
#include "server/Blocks.h"
#include "server/Calendar.h"
#include "server/Gifts.h"
#include "server/Shop.h"
#include "server/Wallet.h"

namespace {

// rankLv is a row of the table, counted from 1. Neighbouring rows may share a RANK_ID, and it is
// RANK_ID that is compared with the highest rank.
const PlayerRankRow& RankOf(const Player& player) { return data.playerRanks.at(player.rankLv - 1); }
bool IsRankFull(const Player& player) { return player.exp >= RankOf(player).RANK_LV_STACK; }
bool IsAtTop(const Player& player) { return RankOf(player).RANK_ID >= data.rules.club.maxRank; }

Player& Owned(Request& request, std::string_view field) {
    Player* player = request.club.Find(request.form.Int(field));
    Require(player != nullptr, NotFound);
    return *player;
}

// ---- team creation

/// The first card decides which cards come after it. Clients send card numbers, or the players on the cards.
int PickedPlayer(const std::vector<int>& list, size_t pick) {
    // Numbers up to 4 are cards, larger ones are players. A player who isn't among the first cards
    // gets the number after the last one, which the next check refuses.
    const int first =
        list[0] <= 4 ? list[0] : 1 + int(std::ranges::find(data.picks[0][0], list[0]) - data.picks[0][0].begin());
    Require(first >= 1 && first <= 4, NotPossible);
    // First cards 3 and 4 lead to the same later cards. With first card 4, the third pick (pick 2)
    // comes from data.picks[3][1].
    const auto& cards = pick ? data.picks[std::min(first, 3)][pick - 1] : data.picks[0][0];
    const int card = list[pick];
    if (card >= 1 && card <= 4) return cards[card - 1];
    // Without this check a client could ask for any player of the game.
    Require(std::ranges::count(cards, card) > 0, NotPossible);
    return card;
}

void MakeTeam(Club& club, const std::vector<int>& list) {
    // Has to be read before the roster is cleared below.
    const bool first = club.players.empty();
    for (size_t pick = 0; pick < list.size(); ++pick) club.lineup.main[pick] = PickedPlayer(list, pick);
    std::ranges::stable_sort(club.lineup.main, std::greater(),
                             [](int id) { return RowOf(id).POSTION; });  // guards first
    // These are places in lineup.main, not ids, so they can be sorted only after the starters have
    // their final order. Starting from the default each time keeps equal players in the same order
    // when the team is picked again.
    club.lineup.option = Lineup().option;
    std::ranges::stable_sort(club.lineup.option, std::greater(),
                             [&](int place) { return RowOf(club.lineup.main[place]).Mean(); });
    club.lineup.sub = data.start.bench;
    club.players.clear();
    for (const auto* ids : {&club.lineup.main, &club.lineup.sub}) {
        // Sign also hands out the shirt number, so starters get their choice before the bench.
        for (const int id : *ids) Sign(club, id);
    }
    // The first day was prepared before the club had players. Picking other players doesn't begin it anew, or the user
    // could repeat that again and again. Only the shop mustn't offer him players whom he has.
    if (first)
        BeginDay(club);
    else if (std::ranges::any_of(club.shop.draft, [&](const DraftSlot& slot) { return club.Find(slot.itemId); }))
        RenewDraft(club);
    // A team that is picked again finds the letter already there and gets no second one.
    if (club.letters.empty()) SendLetter(club, "welcome");
}

/// A client that was closed before the answer came asks again, perhaps for other players. Once the players have done
/// something, they can't be picked anew.
void AddNewPlayers(Request& request) {
    Club& club = request.club;
    const std::vector<int> list = request.form.Ints("list");
    Require(list.size() == club.lineup.main.size(), NotPossible);
    // Otherwise nothing is changed and no error is given: the client is told the team that the
    // club already has.
    if (IsAsFounded(club)) {
        MakeTeam(club, list);
        MeetAnEqual(club);
    }
    request.reply["playerlist"] = club.lineup.main;
    request.reply["benchlist"] = club.lineup.sub;
}

// ---- levels and ranks

/// Adds a level in the same way as the client. False when a rank-up is due, or at the top.
bool LevelUp(Player& player) {
    // A full rank blocks further levels until RankUp has taken its experience away.
    if (IsRankFull(player) || IsAtTop(player)) return false;
    player.exp += data.playerLevels.at(player.level - 1).LEVEL_EXP;
    ++player.level;
    const PlayerRankRow& rank = RankOf(player);
    if (player.exp < rank.RANK_LV_STACK) return true;
    // rankLv counts from 1, so used as an index it names the next row. If that row has the same
    // RANK_ID, the player moves on at once: with a stack of 100, 90 + 25 = 115 leaves 15 in the
    // new row. If the RANK_ID differs, he keeps the 115 and waits for RankUp.
    if (player.rankLv < int(data.playerRanks.size()) && data.playerRanks[player.rankLv].RANK_ID == rank.RANK_ID) {
        player.exp -= rank.RANK_LV_STACK;
        ++player.rankLv;
    }
    return true;
}

// The price of the step from the current level to the next. It has to be read before LevelUp,
// which raises the level.
int CostOf(const Player& player) { return data.playerLevels.at(player.level - 1).cost.at(RowOf(player.id).GRADE - 1); }

void AddLevels(JsonBuilder& reply, const Player& player) {
    JsonBuilder& info = reply["itemInfo"];
    info["itemId"] = player.id;
    info["rank_level"] = player.rankLv;
    info["exp"] = player.exp;
    info["level_hidden"] = player.level;
}

void AddLevelUps(Request& request, const Player& player, int count) {
    Count(request.club, deeds::levelUp, count);
    AddLevels(request.reply, player);
    request.reply["money"] = Held(request.club, Dollar);
    request.reply["count"] = count;
}

void LevelUpOnce(Request& request) {
    Player& player = Owned(request, "itemId");
    const int cost = CostOf(player);
    Require(LevelUp(player), NotPossible);
    Pay(request.club, Dollar, 0, cost);
    AddLevelUps(request, player, 1);
}

/// The client has already shown these levels, so levels that can't be bought are left out without an error.
void LevelUpOften(Request& request) {
    Player& player = Owned(request, "itemId");
    int count = 0;
    for (const int wanted = request.form.Int("count"); count < wanted; ++count) {
        const int cost = CostOf(player);
        // The money is checked first because LevelUp changes the player as soon as it succeeds.
        // The price is read anew in each round, as it depends on the level.
        if (Held(request.club, Dollar) < cost || !LevelUp(player)) break;
        Pay(request.club, Dollar, 0, cost);
    }
    // Tells the levels really bought, which may be fewer than wanted, or 0.
    AddLevelUps(request, player, count);
}

void RankUp(Request& request) {
    Player& player = Owned(request, "itemId");
    Require(IsRankFull(player) && !IsAtTop(player), NotPossible);
    // Uses the stack of the old row, so it must come before rankLv is raised; GrowToRank needs the
    // new one and comes after.
    player.exp -= RankOf(player).RANK_LV_STACK;
    ++player.rankLv;
    const std::set<int> ratings = GrowToRank(request.club, player);

    // Players at the top were refused above, so this counts the moment of arrival only.
    if (IsAtTop(player)) Count(request.club, deeds::topRank);
    AddLevels(request.reply, player);
    // The two lists run in parallel: the new value of each rating that rose, then its number,
    // counted from 1.
    request.reply["itemInfo"]["stat"] = Rows(ratings, [&](int rating) { return player.plus[rating]; });
    request.reply["itemInfo"]["statIndex"] = Rows(ratings, [](int rating) { return rating + 1; });
    request.reply["count"] = 1;
}

// ---- leaving

void Sell(Request& request) {
    // Copies the id, as the reference from Owned is no longer valid once the player is erased.
    const int id = Owned(request, "itemId").id;
    Require(!request.club.lineup.Has(id), NotPossible);
    std::erase_if(request.club.players, [&](const Player& player) { return player.id == id; });
    Give(request.club, {Dollar, 0, RowOf(id).PRICE});
    request.reply["itemId"] = id;
}

int SeasonsLeft(const Club& club, const Player& player) {
    // With SEASON 3 and a player signed in season 5, season 7 gives 1 and season 8 gives 0, when
    // he may leave.
    return RowOf(player.id).SEASON + player.since - club.season.number;
}

/// A player is worth more with each rank. Clients calculate with the same types, and round down.
int RetirementPay(const Player& player, int pay, int percent) {
    // At 25 percent per rank, rank 2 turns a pay of 125 into 1.25 * 125 = 156.25, so 156; rank 1
    // gets the bare pay. Keep the order of the factors: another one may round differently in the
    // last digit and end one below or above what the client shows.
    return int((percent * 0.01 * (RankOf(player).RANK_ID - 1) + 1) * pay);
}

/// The value of a player for a position: those who play there come before all others.
auto ValueAt(int position, const Player& player) {
    return std::pair(RowOf(player.id).POSTION == position, RatingOf(player));
}

/// Finds the best player outside the line-up with at most so many stars. Null when there is none.
const Player* FindReserve(const Club& club, int position, int stars, std::span<const int> leaving) {
    const Player* best = nullptr;
    for (const Player& player : club.players) {
        if (club.lineup.Has(player.id) || std::ranges::count(leaving, player.id) || RowOf(player.id).GRADE > stars)
            continue;
        // Of equal players the first on the roster wins.
        if (!best || ValueAt(position, player) > ValueAt(position, *best)) best = &player;
    }
    return best;
}

// Used twice: it is the grade of the players signed for empty places, and the number of stars
// FillLineup keeps back for each such place. The two must stay equal.
constexpr int youngGrade = 2;

int SignYoungPlayer(Club& club, int position) {
    const std::set<int> rivals = RivalsToCome(club);
    std::vector<int> free, others;
    for (const PlayerRow& row : data.players) {
        // Leaving players are still on the roster at this time, so club.Find rules them out as
        // well. Rivals to come are set apart and drawn from only when no one else is left.
        if (row.GRADE == youngGrade && row.POSTION == position && !club.Find(row.ID))
            (rivals.contains(row.ID) ? others : free).push_back(row.ID);
    }
    const int id = club.chance.Pick(free.empty() ? others : free);
    Sign(club, id);
    return id;
}

void KeepLegend(Request& request, const Player& player) {
    const std::string& text = request.form.Text("data");
    constexpr size_t longest = 4000;
    // A text that is too long becomes an empty value and is dropped like one that is no object.
    // The player leaves all the same, only without a record.
    const Json legend = text.size() <= longest ? Json::Parse(text) : Json();
    if (!legend.IsObject()) return;
    request.club.legends.push_back({player.id, player.since, RankOf(player).RANK_ID, legend["OVR"].Int(), text});
}

/// Finds the player who is to leave. Only players of grades 3 to 5 leave one by one, and only when their seasons are
/// over.
Player& Leaving(Request& request) {
    Player& player = Owned(request, "id");
    Require(RowOf(player.id).GRADE >= 3 && SeasonsLeft(request.club, player) <= 0, NotPossible);
    // Has to happen now, since the record needs his rank and first season, which are gone once he
    // is reset or erased.
    KeepLegend(request, player);
    request.reply["id"] = player.id;
    return player;
}

/// The leaving players stay on the roster until their places are filled, so that none of them is signed anew.
void Leave(Request& request, const std::vector<int>& leaving) {
    const std::vector<int> joined = FillLineup(request.club, leaving);
    request.reply["fill"] = joined;
    std::vector<int> numbers;
    // Each id was signed a moment ago, so Find can't return null here.
    for (const int id : joined) numbers.push_back(request.club.Find(id)->number);
    request.reply["numbers"] = numbers;
    request.reply["deck"] = LineupOf(request.club);
    std::erase_if(request.club.players,
                  [&](const Player& player) { return std::ranges::count(leaving, player.id) > 0; });
}

void Retire(Request& request) {
    const Player& player = Leaving(request);
    // Paid before Leave, which signs and erases players and so ends the life of the reference.
    // Leave gets a copy of the id.
    Give(request.club, {Gem, 0, RetirementPay(player, RowOf(player.id).GEM_RETIRE, data.rules.club.retireGemsPerRank)});
    Leave(request, {player.id});
}

void Reset(Request& request) {
    Player& player = Leaving(request);
    Give(request.club,
         {Dollar, 0, RetirementPay(player, RowOf(player.id).DOLLAR_RETIRE, data.rules.club.retireDollarsPerRank)});
    // He keeps his id and shirt number; level, rank, ratings and the rest start from their
    // defaults, and his seasons count from now. The pay above depends on the old rank and must
    // come first.
    player = {.id = player.id, .since = request.club.season.number, .number = player.number};
    request.reply["number"] = player.number;
}

void RetireMany(Request& request) {
    Club& club = request.club;
    std::vector<int> leaving;
    std::vector<JsonBuilder> list;
    for (const Player& player : club.players) {
        // Grades 1 and 2 leave together, without a record among the legends.
        if (RowOf(player.id).GRADE > 2 || SeasonsLeft(club, player) > 0) continue;
        const int dollars = RetirementPay(player, RowOf(player.id).DOLLAR_RETIRE, data.rules.club.retireDollarsPerRank);
        Give(club, {Dollar, 0, dollars});
        // Only collected here: erasing inside the loop would break the iteration, so Leave removes
        // them all at the end.
        leaving.push_back(player.id);
        list.push_back(Row(player.id, dollars));
    }
    request.reply["list"] = list;
    Leave(request, leaving);
}

void ListLegends(Request& request) {
    request.reply["list"] = Rows(request.club.legends, [](const Legend& legend) {
        return Row(legend.itemId, legend.season, legend.rank, legend.overall);
    });
}

void GetLegend(Request& request) {
    const int id = request.form.Int("itemId"), season = request.form.Int("season");
    const auto& legends = request.club.legends;
    const auto legend =
        std::ranges::find_if(legends, [&](const Legend& l) { return l.itemId == id && l.season == season; });
    Require(legend != legends.end(), NotFound);
    request.reply["id"] = id;
    request.reply["season"] = season;
    request.reply["data"] = Json::Parse(legend->text);
}

void Treat(Request& request, int remedy) {
    Player& player = Owned(request, "itemId");
    // Injured players need a Cure; a Pill works for the other conditions only. The remedy is also
    // the item that is paid.
    Require(remedy == Cure || player.condition != Player::Injured, NotPossible);
    Pay(request.club, remedy, 0, 1);
    player.condition = Player::Normal;
}
void UseCare(Request& request) { Treat(request, Pill); }
void UseCure(Request& request) { Treat(request, Cure); }

void GetRings(Request& request) {
    const Player* player = request.club.Find(request.form.Int("itemId"));
    request.reply["id"] = request.form.Int("itemId");
    // A player whom the club doesn't have gets six zeros rather than an error.
    request.reply["vring"] = player ? LowestFirst(player->rings) : std::array<int, 6>();
}

constexpr Operation operations[] = {
    {"/player/addNewPlayer", Asks::Queue, AddNewPlayers},
    {"/player/levelUp", Asks::Queue, LevelUpOnce},
    {"/player/levelUpCount", Asks::Queue, LevelUpOften},
    {"/player/rankUp", Asks::Queue, RankUp},
    {"/player/sell", Asks::Queue, Sell},
    {"/player/retirePlayer_35", Asks::Queue, Retire},
    {"/player/resetPlayer_35", Asks::Queue, Reset},
    {"/player/retirePlayers_12", Asks::Queue, RetireMany},
    {"/player/addLegend", Asks::Queue, Succeed},
    {"/player/legendList", Asks::Queue, ListLegends},
    {"/player/getLegend", Asks::Queue, GetLegend},
    {"/player/useCare", Asks::Queue, UseCare},
    {"/player/useCure", Asks::Queue, UseCure},
    {"/league/getVRing", Asks::Queue, GetRings},
};

}  // namespace

const Operations playerOperations = operations;

bool HasNeverPlayed(const Club& club) { return club.level == 1 && club.exp == 0; }

// Guards the picking of a new team, which would wipe the roster. Signing more players than the
// line-up holds, or any experience, game or training, ends this state. A club without players
// passes too, as all_of is true for an empty list.
bool IsAsFounded(const Club& club) {
    return HasNeverPlayed(club) && club.players.size() <= club.lineup.main.size() + club.lineup.sub.size() &&
           std::ranges::all_of(club.players, [](const Player& player) {
               return player.exp == 0 && player.games == 0 && player.trained == Player().trained;
           });
}

int StarsOf(const Lineup& lineup) {
    int stars = 0;
    for (const auto* ids : {&lineup.main, &lineup.sub})
        for (const int id : *ids) stars += id ? RowOf(id).GRADE : 0;
    return stars;
}

// A line-up that already has more stars than the league allows may keep its total. The answer
// depends on the present line-up, so ask before taking anyone out.
int MostStars(const Club& club) { return std::max(StarsOf(club.lineup), data.League(club.season.league).starCab); }

void GiveNumbers(Club& club) {
    std::set<int> worn;
    for (const Player& player : club.players) worn.insert(player.number);
    for (Player& player : club.players) {
        // A negative number means none was given yet. Each new number is added to the worn ones at
        // once, so that the next player in the loop doesn't get it too.
        if (player.number >= 0) continue;
        player.number = FreeShirtNumber(RowOf(player.id).BACK_NUM, worn);
        worn.insert(player.number);
    }
}

Player& Sign(Club& club, int id) {
    club.players.push_back({.id = id, .since = club.season.number});
    GiveNumbers(club);
    // Valid only until the roster changes again.
    return club.players.back();
}

std::set<int> GrowToRank(Club& club, Player& player) {
    // Works out what the ranks reached so far should have given, less what was given already;
    // points from training are part of plus and don't count. With RISE 6 and 8 before row 3, and 6
    // points given, 14 - 6 = 8 are owed. A second call at the same rank finds 0, so nothing is
    // given twice.
    int owed = 0;
    for (int row = 0; row < player.rankLv - 1; ++row) owed += data.playerRanks[row].RISE;
    for (int rating = 0; rating < 10; ++rating) owed -= player.plus[rating] - player.trained[rating];

    std::set<int> risen;
    const std::array<int, 10>& room = RowOf(player.id).room;
    while (owed > 0) {
        std::vector<int> open;
        for (int rating = 0; rating < 10; ++rating) {
            if (player.plus[rating] < room[rating]) open.push_back(rating);
        }
        // All ratings are at their limit. What is still owed stays ungiven.
        if (open.empty()) break;
        club.chance.Shuffle(open);
        for (const int rating : open) {
            // With 8 owed and rankupPoints 3, three open ratings with enough room get 3, 3 and 2
            // in random order. rankupPoints must be above 0, or the outer loop would never end.
            const int points = std::min({owed, data.rules.club.rankupPoints, room[rating] - player.plus[rating]});
            if (points <= 0) break;
            player.plus[rating] += points;
            owed -= points;
            risen.insert(rating);
        }
    }
    return risen;
}

std::vector<int> FillLineup(Club& club, std::span<const int> leaving) {
    Lineup& lineup = club.lineup;
    // Taken before any place is emptied, since the stars of the old line-up set the limit.
    const int mostStars = MostStars(club);
    std::set<int> staying;
    int open = 0;
    for (auto* ids : {&lineup.main, &lineup.sub}) {
        for (int& id : *ids) {
            // The insert comes last, so only ids that pass the other tests are noted; it fails for
            // an id seen before, which empties the second place of a player listed twice.
            const bool stays = club.Find(id) && !std::ranges::count(leaving, id) && staying.insert(id).second;
            if (!stays) id = 0;
            open += !stays;
        }
    }
    // The best man of the bench steps in for a starter.
    for (size_t place = 0; place < lineup.main.size(); ++place) {
        if (lineup.main[place]) continue;
        const auto value = [&](int id) {
            return id ? ValueAt(lineupPositions[place], *club.Find(id)) : std::pair(false, 0.);
        };
        // The swap moves the gap to the bench, so the number of open places stays the same. If the
        // whole bench is empty, a 0 is swapped with a 0.
        std::swap(lineup.main[place], *std::ranges::max_element(lineup.sub, {}, value));
    }
    std::vector<int> joined;
    size_t place = 0;
    for (auto* ids : {&lineup.main, &lineup.sub}) {
        for (int& id : *ids) {
            // The place advances for filled places too, and so stays in step with the line-up. The
            // bench runs through the positions from the start again: with five of them, the sixth
            // place has the first position.
            const int position = lineupPositions[place++ % lineupPositions.size()];
            if (id) continue;
            // With a limit of 30, 22 stars in the line-up and three open places, this one is taken
            // off and two remain: 30 - 22 - 2 * 2 = 4 stars at most. If no reserve fits, a young
            // player is signed.
            const int stars = mostStars - StarsOf(lineup) - youngGrade * --open;  // the other places need some, too
            if (const Player* reserve = FindReserve(club, position, stars, leaving)) {
                id = reserve->id;
            } else {
                id = SignYoungPlayer(club, position);
                joined.push_back(id);
            }
        }
    }
    // Holds the newly signed players only, not the reserves who moved up.
    return joined;
}

JsonBuilder PlayersOf(const Club& club) {
    const Rules::ClubRules& rules = data.rules.club;
    JsonBuilder reply;
    reply["list"] = Rows(club.players, [](const Player& player) {
        return Row(player.id, player.rankLv, player.exp, player.level, player.since, player.plus, player.trained,
                   player.condition, player.number);
    });
    reply["max"] = rules.roster;
    reply["maxRank"] = rules.maxRank;
    // The same percentages that RetirementPay uses, so that clients can work out the pay
    // themselves.
    reply["retireRankP"] = rules.retireGemsPerRank;
    reply["retireRankP_D"] = rules.retireDollarsPerRank;
    return reply;
}
