/// What the server keeps of a club: everything that outlives a request, grouped by matter. It is saved whole.
#pragma once

#include "server/Chance.h"
#include "server/Data.h"

struct Player {
    enum Condition {
        Normal = PlayerCondition::Normal,
        Tired = PlayerCondition::Fatigue,
        Injured = PlayerCondition::Injury
    };

    int id = 0, rankLv = 1, exp = 0, level = 1, since = 0;
    int number = -1;  // on his shirt; -1 until GiveNumbers has found a free one
    std::array<int, 10> plus{}, trained{};
    int condition = Normal;
    std::array<int, 6> rings{};                           // championships, by league
    int games = 0, points = 0, threes = 0, rebounds = 0;  // of this season
    FIELDS(id, rankLv, exp, level, since, number, plus, trained, condition, rings, games, points, threes, rebounds)
};

struct Lineup {
    std::array<int, 5> main{}, sub{}, option{0, 1, 2, 3, 4};
    int offence = 1, defence = 1;
    FIELDS(main, sub, option, offence, defence)

    bool Has(int player) const { return std::ranges::count(main, player) + std::ranges::count(sub, player) > 0; }
};

/// Balances and goods. Use Held, which finds the right place for each kind.
struct Purse {
    std::array<int64_t, 14> goods{};  // by Goods
    std::array<int64_t, 5> chips{};   // by kind
    FIELDS(goods, chips)
};

struct Plot {
    int id = 0, level = 1;
    Moment collected;
    FIELDS(id, level, collected)
};

struct SetPlay {
    int level = 1;
    bool used = false;
    FIELDS(level, used)
};

/// A club of the group: the user's own, or one that the server has made up.
struct Member {
    std::string nick;
    int emblem = 1, level = 1;
    std::array<int, 10> team{};                        // starters, then bench
    int plus = 0;                                      // points gained on all ratings of the team
    int tactic = 1, defence = 1, skill = 1, town = 0;  // offence, defence, their level, level of the buildings
    std::array<int, 6> titles{};                       // by league
    int win = 0, lose = 0, lead = 0;                   // lead: points scored less points allowed
    FIELDS(nick, emblem, level, team, plus, tactic, defence, skill, town, titles, win, lose, lead)

    int Points() const { return 2 * win + lose; }
};

struct GameLog {
    int number = 0, win = 0, score = 0, other = 0;  // the opponent, the outcome
    FIELDS(number, win, score, other)
};

/// Eight clubs play series in three rounds. Slots 0 to 7 are the first round, to 11 the semi-finals, to 13 the final;
/// the winner of two neighbours moves on.
struct Playoffs {
    int step = 0;                         // 0 before, 1 first round, 2 semi-finals, 3 final, 4 decided
    std::array<int, 14> slots{}, wins{};  // numbers of clubs, 0 while open
    bool over = false;                    // for the user's club
    FIELDS(step, slots, wins, over)
};

struct Season {
    int number = 1, league = 6, group = 1;
    /// The user's club first, then the others from the weakest on; their numbers count from 1.
    std::vector<Member> members;
    int rounds = 0;           // games that every club has played
    int today = 0;            // games of the running day
    int attended = 0;         // games that the user played himself
    int opponent = 0;         // the number of the opponent in a game that the user has begun
    bool noPlayoffs = false;  // the season's last day is a usual one
    std::vector<GameLog> games, playoffGames;
    Playoffs playoffs;
    FIELDS(number, league, group, members, rounds, today, attended, opponent, noPlayoffs, games, playoffGames, playoffs)
};

struct Award {
    int itemId = 0, total = 0, games = 0;  // zeros without a player
    FIELDS(itemId, total, games)
};

/// How the last season ended. Each login reply holds it until the client has shown it in the lobby.
struct SeasonResult {
    int season = 0, league = 0, group = 0, nextLeague = 0;
    int rank = 0, rankReward = 0;
    int playoff = 0, playoffReward = 0;  // playoff: 1 champion .. 4 first round, 0 missed, -1 none were held
    std::array<Award, 3> awards{};       // points, threes, rebounds
    bool sent = false, told = false;
    FIELDS(season, league, group, nextLeague, rank, rankReward, playoff, playoffReward, awards, sent, told)
};

struct SeasonRecord {
    int season = 0, rank = 0, playoff = 0;  // playoff: 1 first round .. 4 champion, 0 missed, -1 none were held
    FIELDS(season, rank, playoff)
};

/// The match that runs. A new one replaces it.
struct Match {
    int type = 0;         // a GameType; 0 when there is no match
    int opponent = 0;     // by number, in the arena
    int possessions = 0;  // of both clubs, still to come; less than 0 in overtime
    bool clutch = false;  // clutch time was used, and not paid yet
    Moment begun;
    FIELDS(type, opponent, possessions, clutch, begun)
};

/// The result of the last match, kept for a client that reports it twice.
struct Result {
    int win = 0, number = 0, obtain = 0;
    int cash = 0, money = 0, exp = 0, bp = 0;
    Gift prize{};
    std::string twiceKey{}, boxKey{};  // empty once the reward, or the box, has been doubled
    std::vector<Gift> box{};
    int chest = 0;
    FIELDS(win, number, obtain, cash, money, exp, bp, prize, twiceKey, boxKey, box, chest)
};

/// A league game that the club played without its user.
struct AwayGame {
    int number = 0, win = 0, dollars = 0;
    FIELDS(number, win, dollars)
};

struct Away {
    std::vector<AwayGame> games{};  // the games of one day
    int day = 0, season = 0;
    bool shown = false, paid = false;
    int owed = 0;                 // dollars of earlier days that were never claimed
    std::optional<Moment> since;  // when the user left
    int64_t longest = 0;          // the longest time since then without a request, in seconds
    FIELDS(games, day, season, shown, paid, owed, since, longest)
};

struct Tournament {
    int won = 0;
    bool over = false;
    FIELDS(won, over)
};

struct Pickup {
    int chapter = 1, stage = 1, tickets = 0;
    Moment since;  // when the last ticket came
    Member opponent;
    FIELDS(chapter, stage, tickets, since, opponent)
};

struct Arena {
    struct Opponent {
        Member club;
        int result = 0;  // 0 open, 1 won, 2 lost
        FIELDS(club, result)
    };
    int points = 0, tickets = 0, refills = 0, refreshes = 0;
    Moment refill;  // when the tickets are back
    std::vector<Opponent> opponents;
    int lastRank = 0;  // the rank of the week before, while its reward waits
    FIELDS(points, tickets, refills, refreshes, refill, opponents, lastRank)
};

struct Boost {
    int free = 0, count = 0;
    Moment end, cool;
    int64_t kept = 0;  // seconds left, while the boost is switched off
    FIELDS(free, count, end, cool, kept)
};

struct Adverts {
    int ladder = 0;                               // rows taken
    Moment free, ladderFrom, freeBox, box2, gem;  // when the next reward of each kind is available
    bool boxTaken = false;                        // whether today's box was taken
    Boost speed, skill;
    int clutch = 0;
    bool clutchAdvert = false;
    Moment clutchCool;
    int balls = 0;    // how often balls can still be collected threefold
    int doubled = 0;  // how many results were doubled today
    FIELDS(ladder, free, ladderFrom, freeBox, box2, gem, boxTaken, speed, skill, clutch, clutchAdvert, clutchCool,
           balls, doubled)
};

struct Daily {
    struct State {
        int level = 1, counter = 0;
        bool done = false;
        FIELDS(level, counter, done)
    };
    std::array<State, 6> missions{};
    int points = 0;
    bool chest = false;
    FIELDS(missions, points, chest)
};

struct Missions {
    Daily daily;
    int guide = 0, guideCounter = 0;
    std::array<int, 6> league{}, special{};  // counters by type
    std::vector<int> leagueTaken, specialTaken;
    Moment specialEnd;
    std::array<int, 18> badges{};  // counters by type
    std::array<int, 3> shown{};
    std::optional<std::vector<int>> once;  // types of one-time guide missions that the club has done, see CounterOf
    std::array<int, 70> improved{};        // counters by type of the guide's missions; see IsImprovement
    FIELDS(daily, guide, guideCounter, league, special, leagueTaken, specialTaken, specialEnd, badges, shown, once,
           improved)
};

struct PassState {
    int season = 1, step = 1, points = 0, tier = 0;
    int firstDay = 0;
    std::array<std::vector<int>, 3> taken{};  // steps whose rewards were taken, by track
    bool left = false;                        // gifts of the last pass were sent by post
    FIELDS(season, step, points, tier, firstDay, taken, left)
};

struct SpinState {
    int index = 0;  // the slot at which the wheel stops next
    Moment next;
    FIELDS(index, next)
};

struct DraftSlot {
    int itemId = 0, bought = 0, chipKind = 0, chipPrice = 0;
    FIELDS(itemId, bought, chipKind, chipPrice)
};

struct ShopState {
    std::vector<DraftSlot> draft;
    bool draftRenewed = false;
    int hats = 0, meter = 0;
    std::array<int, 3> periods{};  // running day, week and month of the chip shop
    std::vector<int> bought, renewed;
    int thanks = 0;                 // gifts for finished seasons that were taken
    int winBank = 0, loseBank = 0;  // gems that games have added to the piggy banks
    FIELDS(draft, draftRenewed, hats, meter, periods, bought, renewed, thanks, winBank, loseBank)
};

struct Present {
    int seq = 0;
    std::string title;  // a subject that the server has texts for
    int type = 0, num = 0, param = 0;
    Moment time;
    std::array<int, 2> nations{};  // the men's and women's winners, for a prize from the cup of nations
    FIELDS(seq, title, type, num, param, time, nations)
};

struct Letter {
    int seq = 0;
    std::string subject;
    Moment time;
    FIELDS(seq, subject, time)
};

struct Minigames {
    std::string stars;  // a digit for each stage
    int rewards = 0, passes = 0, running = 0;
    int eventPlays = 0;  // today
    FIELDS(stars, rewards, passes, running, eventPlays)
};

struct Legend {
    int itemId = 0, season = 0, rank = 0, overall = 0;
    std::string text;
    FIELDS(itemId, season, rank, overall, text)
};

/// Each list counts by league.
struct Honours {
    std::array<int, 6> titles{}, seconds{}, topScore{}, topThree{}, topDefence{};
    FIELDS(titles, seconds, topScore, topThree, topDefence)
};

struct Club {
    std::string nick;
    int emblem = 1, nickChanges = 0, emblemChanges = 0;
    bool isGuest = false;  // the user hasn't named it yet
    Moment created;
    Moment seen;                       // its last request
    int day = 0;                       // the league day that runs for this club
    int loginDay = 0, lastLogin = 0;   // the number of days with a login, and the last of them
    int attendance = 0, attended = 0;  // the same for the gifts of the calendar
    std::vector<int> tutorials;
    int level = 1, exp = 0;
    int multi = 10;  // the level's factor for dollars, in tenths, as the client was told at its last login
    Purse purse;
    int64_t earned = 0, earnedThisWeek = 0;  // dollars
    int possessions = 0, baskets = 0;        // those for which the club was paid today
    int played = 0, won = 0;
    Chance chance;

    std::vector<Player> players;
    Lineup lineup;
    std::vector<int> tactics;
    std::vector<SetPlay> setplays;
    std::vector<Plot> town;
    std::vector<Legend> legends;

    Season season;
    std::optional<Season> lastSeason;
    std::optional<SeasonResult> seasonResult;
    std::vector<SeasonRecord> records;
    Honours honours;
    Match match;
    Result result;
    Away away;
    Tournament tournament;
    Pickup pickup;
    Arena arena;

    Adverts adverts;
    Missions missions;
    PassState pass;
    std::array<SpinState, 2> spins{};
    ShopState shop;
    Minigames minigames;
    std::vector<Present> presents;
    std::vector<Letter> letters;
    int lastSeq = 0;                 // the last number given to a present or a letter
    int lastRead = 0;                // the last letter that had come when the mail was opened
    std::vector<std::string> codes;  // gift codes that it has used
    std::array<int, 2> nations{};    // its bets on the cup of nations, men and women; 0 before
    FIELDS(nick, isGuest, emblem, nickChanges, emblemChanges, created, seen, day, loginDay, lastLogin, attendance,
           attended, tutorials, level, exp, multi, purse, earned, earnedThisWeek, played, won, possessions, baskets,
           chance, players, lineup, tactics, setplays, town, legends, season, lastSeason, seasonResult, records,
           honours, match, result, away, tournament, pickup, arena, adverts, missions, pass, spins, shop, minigames,
           presents, letters, lastSeq, lastRead, codes, nations)

    /// Null when the player isn't on the roster.
    Player* Find(int id) {
        const auto found = std::ranges::find(players, id, &Player::id);
        return found == players.end() ? nullptr : &*found;
    }
};
