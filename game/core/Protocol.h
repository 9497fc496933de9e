/// The numbers by which client and server call the same things, in requests, replies and saves. ErrorCode.h and Deeds.h
/// are shared as well.
#pragma once

/// Stands before the path of each request, except for the version check.
inline constexpr const char* protocolPrefix = "/wubnacopheglitsamr";

/// The server and saved matches know the game's version by this.
inline constexpr const char* gameVersion = "1.0.0";

struct GameType {
    enum : int { NA = -1, Regular = 1, Pickup, Playoff, Tournament, EventGame, ArenaGame };
};

/// Games of the league in each of its days.
inline constexpr int gamesADay = 6;
/// How many results or reward boxes can be doubled for an advert in each day.
inline constexpr int doublings = 4;

/// The number of emblems from which a club can choose. Each has a dress and a floor of its own.
inline constexpr int emblems = 30;

struct PlayoffRound {
    enum : int { First = 1, Semifinal, Final, Champion };
};
/// The places of the season, in the order of the playoffs' bracket: neighbours meet in the first round.
inline constexpr int playoffSeeds[] = {1, 8, 4, 5, 2, 7, 3, 6};
/// How many wins decide a series, by round.
inline constexpr int playoffWins[] = {2, 2, 4};

/// Points for the purple ball, the last one of a spot in the contests for threes. tools/contest reads it here.
inline constexpr int purpleBall = 2;

/// Gems for a bet on the cup of nations: both right, one right, one in the final, none.
inline constexpr int nationsPrizes[] = {300, 100, 50, 20};

namespace VX::Data {

/// What can be granted. `param` says which: the kind of chip from 1, gold, to 4, green, or the number of the hat.
/// AdTicket to TacticsCoin are the items of the inventory.
struct RewardType {
    enum : int {
        None,
        Dollar,
        Gold,
        Ball,
        BP,
        Exp,
        DraftTicket,
        Hat,
        Player,
        AdTicket,
        Cure,
        Pill,
        SetplayCoin,
        TacticsCoin,
        Box,
        Coin
    };
};

struct BuildingType {
    enum : int { Stamina = 1, Training, Income, Minigame };
};

/// The server knows the first three; the guided tour uses the others.
struct PlayerCondition {
    enum : int { Normal = 1, Fatigue, Injury, Tutorial_Strong, Tutorial_Weak };
};

}  // namespace VX::Data
