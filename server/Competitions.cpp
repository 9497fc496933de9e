/*
 * Runs pickup games and arena duels and holds the steps that matches share. A begin handler takes
 * a ticket and lets BeginMatch store the open match in the club; the end handler fills
 * club.result, pays it and clears the match. The reply is built from club.result, so an end
 * request without an open match of its kind still gets an answer but no second payment. Opponents,
 * tickets and results stay in the club between requests.
 */
#include "server/Competitions.h"

#include "server/League.h"
#include "server/Missions.h"
#include "server/Rankings.h"
#include "server/Wallet.h"

namespace {

// ---- pickup games

/// Tickets come back one by one.
void RefillPickup(Request& request) {
    Pickup& pickup = request.club.pickup;
    const int64_t period = data.rules.tickets.pickupMinutes * Moment::minute;
    // Counts full periods only, and the rest must not get lost. With a period of 10 minutes and 25
    // passed, two tickets come back and since moves on by 20, so 5 minutes already count toward
    // the next. A full stock sets since to now, so that time spent at the maximum earns nothing.
    const int64_t due = (request.now - pickup.since) / period;
    pickup.tickets = int(std::min(int64_t(data.rules.tickets.pickup), pickup.tickets + std::max(int64_t(0), due)));
    pickup.since = pickup.tickets == data.rules.tickets.pickup ? request.now : pickup.since + due * period;
}

const Chapter& ChapterOf(const Club& club) { return data.pickup.at(club.pickup.chapter - 1); }

void AddChapterRewards(JsonBuilder& reply, const Chapter& chapter, bool won) {
    reply["rewardMoney"] = won * chapter.rewardMoney;
    reply["rewardExp"] = won * chapter.rewardExp;
    reply["rewardBP"] = won * chapter.rewardBP;
    reply["rewardSetplay"] = won * chapter.rewardSetplay;
    reply["rewardTactics"] = won * chapter.rewardTactics;
}

void GetPickup(Request& request) {
    RefillPickup(request);
    const Club& club = request.club;
    JsonBuilder& info = request.reply["info"];
    info["chapter"] = club.pickup.chapter;
    info["stage"] = club.pickup.stage;
    info["ticket"] = club.pickup.tickets;
    info["ticketTime"] = club.pickup.since.Text();
    info["ticketMax"] = data.rules.tickets.pickup;
    info["ticketRegenMinute"] = data.rules.tickets.pickupMinutes;
    AddChapterRewards(request.reply["reward"], ChapterOf(club), true);
    request.reply["oppInfo"] = OpponentOf(club.pickup.opponent);
    request.reply["clearRewardList"] = Rows(data.pickup, [](const Chapter& chapter) { return chapter.clearGems; });
}

void BeginPickup(Request& request) {
    // The refill comes first, so that tickets grown back in the meantime count and, with a full
    // stock, the wait for the next ticket starts now.
    RefillPickup(request);
    Pickup& pickup = request.club.pickup;
    Require(pickup.tickets > 0, NotPossible);
    --pickup.tickets;
    BeginMatch(request, Match::Pickup, 0);
    request.reply["ticket"]["ticket"] = pickup.tickets;
    request.reply["ticket"]["ticketTime"] = pickup.since.Text();
}

void EndPickup(Request& request) {
    Club& club = request.club;
    // Must be read before PayResult, whose experience may raise the level; AddResult needs the old
    // one.
    const int level = club.level;
    // Taken before a win can move the club on, so that the reply shows the rewards of the chapter
    // just played.
    Chapter chapter = ChapterOf(club);
    int clearGems = 0;
    if (club.match.type == Match::Pickup) {
        const bool won = request.form.Int("win") == 1;
        club.result = {.win = won, .number = club.pickup.chapter};
        if (won) {
            club.result.money = chapter.rewardMoney;
            club.result.exp = chapter.rewardExp;
            club.result.bp = chapter.rewardBP;
            Give(club, {PlayCoin, 0, chapter.rewardSetplay});
            Give(club, {TacticCoin, 0, chapter.rewardTactics});
            constexpr int stages = 6;
            // A win in stage 6 makes the counter 7: the club gets the chapter's gems and starts
            // the next chapter at stage 1. The last chapter is played again.
            if (++club.pickup.stage > stages) {
                clearGems = club.result.cash = chapter.clearGems;
                club.pickup.stage = 1;
                club.pickup.chapter = std::min(club.pickup.chapter + 1, int(data.pickup.size()));
            }
            // Comes after the move, as the rating is read from the current chapter. After a loss
            // the old opponent stays.
            NewPickupOpponent(club);
        }
        Count(club, deeds::pickupGame);
        PayResult(club);
        TireLineup(club);
        club.match = {};
    } else {
        // The chapter comes from the stored result, since the club may have moved on. That number
        // may stem from another kind of match, and the clamp keeps it inside the table.
        chapter = data.pickup.at(std::clamp(club.result.number, 1, int(data.pickup.size())) - 1);
        clearGems = club.result.cash;
    }
    AddResult(request.reply, club, level);
    request.reply["win"] = club.result.win;
    AddChapterRewards(request.reply["reward"], chapter, club.result.win);
    request.reply["reward"]["chapRewardCash"] = clearGems;
}

// ---- arena

constexpr int arenaPlaces = 6;

// Acts only when the stock is empty, a refill is left and the time set by BeginDuel has come; then
// all tickets return at once, unlike in pickup.
void RefillArena(Request& request) {
    Arena& arena = request.club.arena;
    if (arena.tickets > 0 || arena.refills <= 0 || request.now < arena.refill) return;
    arena.tickets = data.rules.tickets.arena;
    --arena.refills;
}

/// Opponents from a little weaker to a little stronger than the club.
void DrawOpponents(Club& club) {
    club.arena.opponents.clear();
    for (int place = 0; place < arenaPlaces; ++place) {
        // The six places go from -2.5 to +2.5 in steps of one point: a club of 70 meets 67.5 up to
        // 72.5. Strength counts tired and injured players for less, so a worn lineup gets weaker
        // opponents.
        const double strength = Strength(club) + place - 2.5;
        club.arena.opponents.push_back({RatedClub(club.chance, strength, club.season.league), 0});
    }
}

JsonBuilder TicketOf(const Arena& arena) {
    JsonBuilder ticket;
    ticket["ticket"] = arena.tickets;
    ticket["ticketTimer"] = arena.refill.Text();
    ticket["ticketTimerCount"] = arena.refills;
    ticket["ticketMax"] = data.rules.tickets.arena;
    ticket["ticketRegenMinute"] = 1;  // from the moment of the refill on, the client lets them grow within a minute
    return ticket;
}

Gift PrizeOf(const Club& club, int place) {
    Gift prize = data.arena.opponents.at(place);
    prize.num = Worth(club, prize);
    return prize;
}

void AddOpponents(Request& request) {
    const Club& club = request.club;
    int place = 0;
    request.reply["list"] = Rows(club.arena.opponents, [&](const Arena::Opponent& opponent) {
        // PrizeOf counts places from 0 and the reply from 1: the first opponent gets the prize at
        // index 0, and place is 1 by the time Row reads it. AskedOpponent expects the number
        // counted from 1 as well.
        const Gift prize = PrizeOf(club, place++);
        const Member& other = opponent.club;
        return Row(place, other.emblem, other.level, other.nick, Overall(other), opponent.result, prize.type,
                   prize.num);
    });
}

void GetArena(Request& request) {
    RefillArena(request);
    const Arena& arena = request.club.arena;
    JsonBuilder& info = request.reply["info"];
    info["tier"] = ArenaTier(arena.points).tier;
    info["point"] = arena.points;
    info["refresh"] = arena.refreshes;
    info["seasonReward"] = int(arena.lastRank > 0);
    info["ticket"] = TicketOf(arena);
    AddOpponents(request);
}

void RefreshOpponents(Request& request) {
    Arena& arena = request.club.arena;
    Require(arena.refreshes > 0, NotPossible);
    --arena.refreshes;
    DrawOpponents(request.club);
    request.reply["refresh"] = arena.refreshes;
    AddOpponents(request);
}

// The reference points into the club's list, so it must not be kept across DrawOpponents, which
// empties that list.
Arena::Opponent& AskedOpponent(Request& request, std::string_view field) {
    const int number = request.form.Int(field);
    Require(number >= 1 && number <= int(request.club.arena.opponents.size()), NotFound);
    return request.club.arena.opponents[number - 1];
}

void GetOpponent(Request& request) {
    const Arena::Opponent& opponent = AskedOpponent(request, "number");
    const Gift prize = PrizeOf(request.club, request.form.Int("number") - 1);
    const ArenaRows::Tier& tier = ArenaTier(request.club.arena.points);
    request.reply["oppInfo"] = OpponentOf(opponent.club);
    JsonBuilder& reward = request.reply["reward"];
    reward["rewardWinType"] = prize.type;
    reward["rewardWinNum"] = prize.num;
    reward["rewardMoney"] = tier.rewardMoney;
    reward["rewardExp"] = tier.rewardExp;
    reward["rewardBP"] = tier.rewardBP;
}

void RefillByAdvert(Request& request) {
    RefillArena(request);
    Arena& arena = request.club.arena;
    Require(arena.refills > 0, NotPossible);
    --arena.refills;
    arena.tickets = data.rules.tickets.arena;
    request.reply["ticket"] = arena.tickets;
    request.reply["ticketTimerCount"] = arena.refills;
}

void BeginDuel(Request& request) {
    RefillArena(request);
    Arena& arena = request.club.arena;
    // A result of 0 means not played yet; after a win or a loss the opponent stays closed until a
    // new list is drawn.
    Require(AskedOpponent(request, "index").result == 0 && arena.tickets > 0, NotPossible);
    // Only the last ticket starts the clock; those spent before it leave the refill time as it is.
    if (--arena.tickets == 0) arena.refill = request.now + data.rules.tickets.arenaRefillHours * Moment::hour;
    BeginMatch(request, Match::Arena, request.form.Int("index"));
    request.reply["ticket"] = TicketOf(arena);
}

// Unlike EndPickup, it leaves the players' condition alone and pays experience and pass points in
// full after a loss too.
void EndDuel(Request& request) {
    Club& club = request.club;
    const int level = club.level;
    if (club.match.type == Match::Arena) {
        const bool won = request.form.Int("win") == 1;
        const int number = club.match.opponent;
        const ArenaRows::Tier& tier = ArenaTier(club.arena.points);
        // Points stop at 0, and obtain holds the real change: 5 points and a loss of 8 leave 0,
        // with -5 obtained. The rewards follow the tier from before the match.
        const int points = std::max(0, club.arena.points + (won ? tier.win : -tier.lose));
        constexpr double share = .3;  // of the dollars, for the one who loses
        club.result = {.win = won,
                       .number = number,
                       .obtain = points - club.arena.points,
                       .money = won ? tier.rewardMoney : int(tier.rewardMoney * share),
                       .exp = tier.rewardExp,
                       .bp = tier.rewardBP};
        club.arena.points = points;
        if (won) {
            club.result.prize = PrizeOf(club, number - 1);
            Give(club, club.result.prize);
        }
        // The list may have been renewed since.
        if (number <= int(club.arena.opponents.size())) club.arena.opponents[number - 1].result = won ? 1 : 2;
        Count(club, deeds::arenaGame);
        PayResult(club);
        club.match = {};
    }
    AddResult(request.reply, club, level);
    const Result& result = club.result;
    request.reply["win"] = result.win;
    request.reply["number"] = result.number;
    request.reply["dual"]["tier"] = ArenaTier(club.arena.points).tier;
    request.reply["dual"]["point"] = club.arena.points;
    request.reply["dual"]["obtain"] = result.obtain;
    request.reply["rewardWinType"] = result.prize.type;
    request.reply["rewardWinNum"] = result.prize.num;
}

void GetWeekRewards(Request& request) { request.reply["list"] = Rows(data.arena.week); }

void TakeWeekReward(Request& request) {
    // Reading the rank clears it, so a second request fails the check below. A rank beyond the
    // last band is used up too, and the reply then holds only the rank.
    const int rank = std::exchange(request.club.arena.lastRank, 0);
    Require(rank > 0, NotPossible);
    // Takes the first band that ends at or after the rank, so the bands must be sorted by their
    // ends. With ends of 1 and 10, rank 4 falls into the second.
    const auto band = std::ranges::find_if(data.arena.week, [&](const ArenaRows::Band& b) { return rank <= b.to; });
    request.reply["rank"] = rank;
    if (band == data.arena.week.end()) return;
    Give(request.club, {band->type, 0, band->num});
    request.reply["rewardInfo"]["TYPE"] = band->type;
    request.reply["rewardInfo"]["NUM"] = band->num;
}

// ---- event games: the minigames count their plays here

void GetEventGame(Request& request) { request.reply = Row(request.club.minigames.eventPlays, 0, 0, 0); }
void BeginEventGame(Request& request) { ++request.club.minigames.eventPlays; }

constexpr Operation pickupTable[] = {
    {"/pickup/getInfo", Asks::Queue, GetPickup},
    {"/pickup/getOpponentInfo", Asks::Queue, GetPickup},
    {"/pickup/beginGame", Asks::Queue, BeginPickup},
    {"/pickup/endGame", Asks::Queue, EndPickup},
    {"/league_eventgame/getInfo", Asks::Queue, GetEventGame},
    {"/league_eventgame/beginGame", Asks::Queue, BeginEventGame},
    {"/league_eventgame/oneMoreGame", Asks::Queue, BeginEventGame},
    {"/league_eventgame/endGame", Asks::Queue, Succeed},
    {"/event/event_info", Asks::Queue, Succeed},
    {"/event/olympic24_select", Asks::Queue, Succeed},
};

constexpr Operation arenaTable[] = {
    {"/dual/getInfo", Asks::Queue, GetArena},
    {"/dual/getList", Asks::Queue, AddOpponents},
    {"/dual/refreshList", Asks::Queue, RefreshOpponents},
    {"/dual/getOpponentInfo", Asks::Queue, GetOpponent},
    {"/dual/refillTicket", Asks::Queue, RefillByAdvert},
    {"/dual/beginGame", Asks::Queue, BeginDuel},
    {"/dual/endGame", Asks::Queue, EndDuel},
    {"/dual/getRankingRewardInfo", Asks::Anyone, GetWeekRewards},
    {"/dual/getRankingReward", Asks::Queue, TakeWeekReward},
};

}  // namespace

const Operations pickupOperations = pickupTable, arenaOperations = arenaTable;

void BeginMatch(Request& request, int type, int opponent) {
    int possessions = 0;
    for (const char* quarter : {"possession1", "possession2", "possession3", "possession4"}) {
        // Each quarter is cut to the range from 0 to 100 before it is added, so no input brings
        // the sum above 400.
        possessions += std::clamp(request.form.Int(quarter), 0, 100);
    }
    request.club.match = {type, opponent, possessions, request.now};
}

// Pays whatever club.result holds at each call, so it must be filled first and paid once per
// match. The town's dollars come on top even after a loss, and AddResult does not include them in
// its money.
void PayResult(Club& club) {
    const Result& result = club.result;
    Give(club, {Dollar, 0, result.money + TownDollars(club)});
    Give(club, {Gem, 0, result.cash});
    Give(club, {PassPoint, 0, result.bp});
    Give(club, {Exp, 0, result.exp});
}

void TireLineup(Club& club) {
    const Rules::ClubRules& rules = data.rules.club;
    for (const auto* ids : {&club.lineup.main, &club.lineup.sub}) {
        for (const int id : *ids) {
            Player* player = club.Find(id);
            if (!player || player->condition != Player::Normal) continue;
            // Tiredness is drawn only for those who escaped injury: with 10 and 50 percent, about
            // 10 of 100 players get injured and 45 tired. Players already tired or injured are
            // passed over above.
            if (club.chance.Happens(rules.injuredPercent / 100))
                player->condition = Player::Injured;
            else if (club.chance.Happens(rules.tiredPercent / 100))
                player->condition = Player::Tired;
        }
    }
}

void AddResult(JsonBuilder& reply, const Club& club, int levelBefore) {
    JsonBuilder& rewards = reply["rewardInfo"];
    rewards["cash"] = club.result.cash;
    rewards["money"] = club.result.money;
    rewards["exp"] = club.result.exp;
    rewards["bp"] = club.result.bp;
    for (const auto& [name, condition] :
         {std::pair("n", Player::Normal), {"f", Player::Tired}, {"i", Player::Injured}}) {
        std::vector<int> ids;
        for (const Player& player : club.players) {
            if (player.condition == condition) ids.push_back(player.id);
        }
        reply["con"][name] = ids;
    }
    AddLevelUp(reply, club, levelBefore);
    reply["bpInfo"]["info"] = PassInfoOf(club);
}

void NextTournamentOpponent(Club& club) {
    Tournament& tournament = club.tournament;
    // The place rises with the wins: 2/14 for the first opponent, 5/14 after one win, and 1 after
    // four.
    tournament.opponent = LeagueClub(club.chance, club.season.league, (3 * tournament.won + 2) / 14.0);
    tournament.opponent.emblem = data.tournament.at(tournament.won).emblem;
}

void NewTournament(Club& club) {
    club.tournament = {};
    NextTournamentOpponent(club);
}

void NewPickupOpponent(Club& club) {
    // The chapter's rating sets the strength; the league decides only on level, tactics and town.
    club.pickup.opponent = RatedClub(club.chance, ChapterOf(club).rating, club.season.league);
}

void NewArenaDay(Club& club) {
    const Rules::Tickets& rules = data.rules.tickets;
    club.arena.tickets = rules.arena;
    club.arena.refills = rules.arenaRefills;
    club.arena.refreshes = rules.arenaRefreshes;
    DrawOpponents(club);
}

const ArenaRows::Tier& ArenaTier(int points) {
    const auto& tiers = data.arena.tiers;
    // upper_bound finds the first tier that starts above the points, and the one before it
    // applies. With tiers from 0, 100 and 300, exactly 100 points give the second. The tiers must
    // be sorted and the first must start at 0 or below, or prev would step before the beginning.
    return *std::prev(std::ranges::upper_bound(tiers, points, {}, &ArenaRows::Tier::from));
}
