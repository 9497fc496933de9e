/// The server's own values (prices, rewards, odds: server/data, made by tools/economy) and the tables that it shares
/// with the client. Read once, when the server starts, and never changed.
#pragma once

#include <numeric>

#include "game/core/Protocol.h"
#include "server/Fields.h"

using VX::Data::BuildingType, VX::Data::PlayerCondition, VX::Data::RewardType;

/// What a gift can be, by this server's own names.
enum Goods {
    Dollar = RewardType::Dollar,
    Gem = RewardType::Gold,
    Ball = RewardType::Ball,
    PassPoint = RewardType::BP,
    Exp = RewardType::Exp,
    Chip = RewardType::DraftTicket,
    Hat = RewardType::Hat,
    AdTicket = RewardType::AdTicket,
    Cure = RewardType::Cure,
    Pill = RewardType::Pill,
    PlayCoin = RewardType::SetplayCoin,
    TacticCoin = RewardType::TacticsCoin
};

struct Gift {
    int type = 0, param = 0, num = 0;
    FIELDS(type, param, num)
};

struct Start {
    int money = 0, gem = 0, ball = 0, play = 0, tactic = 0, cure = 0, pill = 0, ticket = 0;
    std::array<int, 5> bench{};
    std::array<std::string, emblems> nicks;  // what a club is called by its emblem, before a number
    FIELDS(money, gem, ball, play, tactic, cure, pill, ticket, bench, nicks)
};

struct Rules {
    struct ClubRules {
        int roster = 0, playoffGames = 0, maxRank = 0, rankupPoints = 0;
        int retireGemsPerRank = 0, retireDollarsPerRank = 0, headStart = 0;
        std::array<int, 3> mostBehind{};
        int firstSignings = 0, behindLater = 0;
        double tiredPercent = 0, injuredPercent = 0;
        FIELDS(roster, playoffGames, maxRank, rankupPoints, retireGemsPerRank, retireDollarsPerRank, headStart,
               mostBehind, firstSignings, behindLater, tiredPercent, injuredPercent)
    } club;
    struct Shop {
        int hatMeter = 0, advertGems = 0;
        FIELDS(hatMeter, advertGems)
    } shop;
    struct Pass {
        int days = 0;
        FIELDS(days)
    } pass;
    struct Tickets {
        int pickup = 0, pickupMinutes = 0, arena = 0, arenaRefillHours = 0, arenaRefills = 0, arenaRefreshes = 0;
        FIELDS(pickup, pickupMinutes, arena, arenaRefillHours, arenaRefills, arenaRefreshes)
    } tickets;
    struct Boosts {
        int speedFree = 0, speedAdverts = 0, speedMinutes = 0, clutch = 0, clutchHours = 0;
        FIELDS(speedFree, speedAdverts, speedMinutes, clutch, clutchHours)
    } boosts;
    /// How many hours each of these stays closed after it was used.
    struct Hours {
        int hatFree = 0, hatAdvert = 0, freeReward = 0, advertLadder = 0, advertGem = 0, spinFree = 0, spinAdvert = 0;
        FIELDS(hatFree, hatAdvert, freeReward, advertLadder, advertGem, spinFree, spinAdvert)
    } hours;
    struct Away {
        int gameShare = 0, offlineAMinute = 0, offlineHours = 0;
        FIELDS(gameShare, offlineAMinute, offlineHours)
    } away;
    int minigamePasses = 0;
    FIELDS(club, shop, pass, tickets, boosts, hours, away, minigamePasses)
};

/// An account level: the experience that completes it, what it gives, and the dollars paid for reaching it.
struct Level {
    int level = 0, maxExp = 0, multi = 0, store = 0, dollars = 0;
    FIELDS(level, maxExp, multi, store, dollars)
};

struct LeagueRow {
    struct Result {
        int cash = 0, money = 0, exp = 0, bp = 0;
        FIELDS(cash, money, exp, bp)
    };
    struct Opponents {
        std::array<int, 5> grades{};  // players of each grade
        std::array<int, 2> plus{};    // points on all ratings, of the weakest and the strongest club
        int tactic = 0, town = 0;
        FIELDS(grades, plus, tactic, town)
    };
    struct Match {
        int possessions = 0, baskets = 0;  // of one club
        FIELDS(possessions, baskets)
    };
    int league = 0, worth = 0, possessionDollars = 0, starCab = 0, promotionRank = 0, relegated = 0;
    Gift day;
    Result win, loss;
    Opponents opponents;
    Match match;
    FIELDS(league, worth, possessionDollars, starCab, promotionRank, relegated, day, win, loss, opponents, match)
};

struct SeasonRewards {
    int league = 0;
    std::array<int, 8> ranks{};
    std::array<int, 4> playoffs{};  // champion, final, semi-final, first round
    int award = 0, type = 0;
    FIELDS(league, ranks, playoffs, award, type)
};

struct Box {
    int game = 0, chest = 0;  // the game of the day after which it comes, and how it looks
    std::vector<Gift> gifts;
    FIELDS(game, chest, gifts)
};

struct Stage {
    int stage = 0, type = 0, param = 0, num = 0;
    FIELDS(stage, type, param, num)
};

struct SetPlays {
    struct Play {
        int id = 0, points = 0, levelMax = 0, tactic = 0, tactic2 = 0, bonus = 0, unlockLv = 0;
        FIELDS(id, points, levelMax, tactic, tactic2, bonus, unlockLv)
    };
    struct Level {
        int lv = 0, coin2 = 0, coin3 = 0, rate2 = 0, rate3 = 0;
        FIELDS(lv, coin2, coin3, rate2, rate3)
    };
    std::vector<Play> plays;
    std::vector<Level> levels;
    FIELDS(plays, levels)
};

struct TacticLevel {
    int lv = 0, coins = 0, buff = 0, extraBuff = 0;
    FIELDS(lv, coins, buff, extraBuff)
};

struct Building {
    int id = 0, type = 0, priceType = 0, price = 0, lvMax = 0, unlockLv = 0, order = 0, stat = 0;
    FIELDS(id, type, priceType, price, lvMax, unlockLv, order, stat)
};

struct BuildingLevel {
    int lv = 0, costType = 0, cost = 0, ballsPer5min = 0, store = 0, stamina = 0, shape = 0, dollars = 0;
    FIELDS(lv, costType, cost, ballsPer5min, store, stamina, shape, dollars)
};

struct Training {
    int n = 0, priceType = 0, price = 0;
    FIELDS(n, priceType, price)
};

struct HatRow {
    struct Draw {
        int weight = 0, type = 0, param = 0, num = 0;
        FIELDS(weight, type, param, num)
    };
    int boxId = 0, type = 0, gemPrice = 0;
    std::array<int, 3> chips{};
    std::vector<Draw> contents;
    std::optional<Gift> first, full;  // what the very first one holds, and the one for a full meter
    FIELDS(boxId, type, gemPrice, chips, contents, first, full)
};

struct Draft {
    struct Slot {
        int grade = 0, chipKind = 0, chipPrice = 0;
        FIELDS(grade, chipKind, chipPrice)
    };
    std::array<int, 2> leagues{}, quality{};  // percent of the grade's players, the weakest first
    std::vector<Slot> slots;
    FIELDS(leagues, quality, slots)
};

struct Offer {
    int slotId = 0, type = 0, param = 0, num = 0, priceType = 0, priceParam = 0, price = 0, period = 0, max = 0;
    FIELDS(slotId, type, param, num, priceType, priceParam, price, period, max)
};

struct ShopRows {
    struct Currency {
        int NUM = 0, NUM_BEFORE = 0, BONUS_RATE = 0, PRICE = 0;
        FIELDS(NUM, NUM_BEFORE, BONUS_RATE, PRICE)
    };
    std::vector<Currency> tableGold, tableDollar;
    FIELDS(tableGold, tableDollar)
};

struct PassStep {
    int step = 0, battlePoint = 0;
    Gift free, vip;
    int gemUnlock = 0;
    Gift dia;
    FIELDS(step, battlePoint, free, vip, gemUnlock, dia)
};

struct Wheels {
    struct Slot {
        int ID = 0, TYPE = 0, NUM = 0, PARAM = 0;
        FIELDS(ID, TYPE, NUM, PARAM)
    };
    std::vector<Slot> freeTable, gemTable;
    FIELDS(freeTable, gemTable)
};

struct Advert {
    int ID = 0, FREEADS = 0, TYPE = 0, NUM = 0, PARM = 0;
    FIELDS(ID, FREEADS, TYPE, NUM, PARM)
};

struct Attendance {
    int day = 0, type = 0, param = 0, num = 0;
    FIELDS(day, type, param, num)
};

struct DailyMissions {
    struct Mission {
        int ID = 0, MISSION_TYPE = 0, MISSION_LV = 0, NUM = 0, REWARD_TYPE = 0, REWARD_NUM = 0, POINT = 0, ORDERID = 0;
        FIELDS(ID, MISSION_TYPE, MISSION_LV, NUM, REWARD_TYPE, REWARD_NUM, POINT, ORDERID)
    };
    std::vector<Mission> missions;
    int chest = 0, needed = 0;
    FIELDS(missions, chest, needed)
};

struct GuideMission {
    int ID = 0, MISSION_TYPE = 0, NUM = 0, REWARD_TYPE = 0, REWARD_NUM = 0;
    FIELDS(ID, MISSION_TYPE, NUM, REWARD_TYPE, REWARD_NUM)
};

struct Mission {
    int id = 0, type = 0, target = 0, rewardType = 0, rewardNum = 0, rewardParam = 0;
    FIELDS(id, type, target, rewardType, rewardNum, rewardParam)
};

struct LeagueMissions {
    int league = 0;
    std::vector<Mission> missions;
    FIELDS(league, missions)
};

struct Badge {
    int id = 0, missionType = 0, target = 0;
    FIELDS(id, missionType, target)
};

struct Chapter {
    int chapter = 0;
    double rating = 0;  // the opponent's overall strength
    int rewardMoney = 0, rewardExp = 0, rewardBP = 0, rewardSetplay = 0, rewardTactics = 0, clearGems = 0;
    FIELDS(chapter, rating, rewardMoney, rewardExp, rewardBP, rewardSetplay, rewardTactics, clearGems)
};

struct ArenaRows {
    struct Tier {
        int tier = 0, from = 0, win = 0, lose = 0, rewardMoney = 0, rewardExp = 0, rewardBP = 0;
        FIELDS(tier, from, win, lose, rewardMoney, rewardExp, rewardBP)
    };
    struct Band {
        int grade = 0, from = 0, to = 0, type = 0, num = 0;
        FIELDS(grade, from, to, type, num)
    };
    std::vector<Tier> tiers;
    std::vector<Gift> opponents;
    std::vector<Band> week;
    FIELDS(tiers, opponents, week)
};

struct Minigame {
    int number = 0, type = 0, level = 0;
    JsonBuilder begin;  // what the reply that starts the stage holds
    FIELDS(number, type, level, begin)
};

struct StarReward {
    int id = 0, stars = 0, type = 0, param = 0, num = 0, type2 = 0, param2 = 0, num2 = 0;
    FIELDS(id, stars, type, param, num, type2, param2, num2)
};

/// A made-up club stands in its league for good, so that standings, rankings and cards agree on it.
struct ClubRow {
    std::string nick, former;                           // running seasons may still hold the former one
    int emblem = 0, league = 0, level = 0, titles = 0;  // in that league
    bool IsCalled(std::string_view name) const { return name == nick || (!former.empty() && name == former); }
    FIELDS(nick, former, emblem, league, level, titles)
};

struct Writing {
    std::string language, title, text;
    FIELDS(language, title, text)
};

struct LetterRow {
    std::string subject;
    std::vector<Writing> texts;
    FIELDS(subject, texts)
};

/// An announcement that is due on the same days of every year, both included.
struct Notice {
    int popupid = 0;       // the number of its picture
    std::string from, to;  // "MM-dd"
    std::vector<Writing> texts;
    FIELDS(popupid, from, to, texts)
};

struct GiftCode {
    std::string code;
    Gift gift;
    FIELDS(code, gift)
};

struct Offers {
    struct Thanks {
        int level = 0, gems = 0, dollars = 0, hat = 0;
        FIELDS(level, gems, dollars, hat)
    };
    /// A piggy bank of gems: gems in a new bank and in a full one, percent added to a full one, gems for each game.
    struct Bank {
        int start = 0, full = 0, bonus = 0, step = 0;
        FIELDS(start, full, bonus, step)
    };
    std::vector<Thanks> thankyou;
    Bank winBank, loseBank;
    FIELDS(thankyou, winBank, loseBank)
};

/// The client's tables, as far as the server needs them.
struct PlayerRow {
    int ID = 0, SEASON = 0, GRADE = 0, POSTION = 0, GEM_RETIRE = 0, DOLLAR_RETIRE = 0, PRICE = 0, BACK_NUM = 0;
    std::array<int, 10> stat{}, room{};  // ratings, and how far each can grow
    FIELDS(ID, SEASON, GRADE, POSTION, GEM_RETIRE, DOLLAR_RETIRE, PRICE, BACK_NUM)

    double Mean() const { return std::accumulate(stat.begin(), stat.end(), 0) / 10.0; }
};

struct PlayerLevelRow {
    int LEVEL_EXP = 0;
    std::array<int, 5> cost{}, income{};  // by grade
    FIELDS(LEVEL_EXP)
};

struct PlayerRankRow {
    int RANK_ID = 0, RANK_LV_STACK = 0;
    int RISE = 0;  // points on the ratings of a player who has completed the rank level
    FIELDS(RANK_ID, RANK_LV_STACK, RISE)
};

struct TacticRow {
    int ID = 0, KEY = 0, UNLOCK_LV = 0, MAX_LV = 0;
    FIELDS(ID, KEY, UNLOCK_LV, MAX_LV)
};

struct Data {
    Start start;
    Rules rules;
    std::vector<Level> levels;
    std::vector<LeagueRow> leagues;
    std::vector<SeasonRewards> seasonRewards;
    std::vector<std::array<int, 4>> leagueInfo;
    std::vector<Stage> tournament;
    std::vector<Box> boxes;
    SetPlays setplays;
    std::vector<TacticLevel> tacticsLevels;
    std::vector<Building> buildings;
    std::vector<BuildingLevel> buildingLevels;
    std::vector<Training> training;
    std::vector<HatRow> hats;
    std::vector<Draft> draft;
    std::vector<Offer> chipshop;
    ShopRows shop;
    std::vector<PassStep> pass;
    Wheels spins;
    std::vector<Advert> adverts;
    std::vector<Attendance> attendance;
    DailyMissions missionsDaily;
    std::vector<GuideMission> missionsGuide;
    std::vector<LeagueMissions> missionsLeague;
    std::vector<Mission> missionsSpecial;
    std::vector<Badge> badges;
    std::vector<Chapter> pickup;
    ArenaRows arena;
    std::vector<Minigame> minigames;
    std::vector<StarReward> starRewards;
    std::vector<ClubRow> clubs;
    std::vector<LetterRow> letters;
    std::vector<Notice> notices;
    std::vector<GiftCode> codes;
    Offers offers;
    FIELDS(start, rules, levels, leagues, seasonRewards, leagueInfo, tournament, boxes, setplays, tacticsLevels,
           buildings, buildingLevels, training, hats, draft, chipshop, shop, pass, spins, adverts, attendance,
           missionsDaily, missionsGuide, missionsLeague, missionsSpecial, badges, pickup, arena, minigames, starRewards,
           clubs, letters, notices, codes, offers)

    std::vector<PlayerRow> players;
    std::vector<PlayerLevelRow> playerLevels;
    std::vector<PlayerRankRow> playerRanks;
    std::vector<TacticRow> offences, defences;
    std::vector<int> hues;                                 // by emblem; clubs with the same one look alike
    std::vector<std::array<std::array<int, 4>, 4>> picks;  // cards of the first four picks, by PlayerSelect table

    const LeagueRow& League(int league) const { return leagues.at(league - 1); }
};

/// Reads both folders; throws when a file is missing or no JSON.
void LoadData(const std::filesystem::path& own, const std::filesystem::path& tables);

extern const Data& data;
