/// What missions and badges count. Client and server share this table, so that a deed serves the same missions in both.
#pragma once

namespace VX::Data {

struct DailyMissionType {
    enum : int { PlayRegularGame = 1, PlayPickupGame, UpgradePlayer, BattlePassReward, GetBall, WatchAd };
};

/// Build1 to Build23 and UpgradeBuild1 to UpgradeBuild10 follow from the town, the others are counted.
struct GuideMissionType {
    enum : int {
        PlayRegular = 1,
        GetFreeReward,
        PlayPickup,
        UpgradePlayer,
        WatchAD,
        GetBattlePassReward,
        GetBall,
        GetDailyMissionReward,
        UseAutoSkill,
        UseSpeedUp,
        UseClutchMode,
        BuyDraftPlayer,
        ChangePlayer,
        ClickTeamInfo,
        ClickAttendance,
        ClickSpin,
        GetFreeHat,
        GotoTactics,
        ClickGiftBox,
        GotoOptions,
        GotoSetplay,
        PlayDailyTounerment,
        Build1,
        Build23 = 45,
        PlayGameCenter,
        PlayBoardGame,
        UpgradeBuild1,
        UpgradeBuild10 = 57,
        Train1,
        Train10 = 67,
        DuelPlay,
        MiniGamePlay
    };
};

/// Clients remember for good that a one-time mission was done, even if that was long before its turn. Most other
/// missions count from their beginning on, and the server knows their progress, too.
constexpr bool IsOneTimeMission(int guideMissionType) {
    using Type = GuideMissionType;
    return guideMissionType == Type::GetFreeReward || guideMissionType == Type::WatchAD ||
           guideMissionType == Type::GetBattlePassReward ||
           (guideMissionType >= Type::GetDailyMissionReward && guideMissionType <= Type::UpgradeBuild10);
}

/// Deeds that improve the club count from the end of the last mission of their kind, so that nobody has to repeat what
/// he did while another mission was on.
constexpr bool IsImprovement(int guideMissionType) {
    using Type = GuideMissionType;
    return guideMissionType == Type::UpgradePlayer || guideMissionType == Type::GetBall ||
           (guideMissionType >= Type::Train1 && guideMissionType <= Type::Train10);
}

/// Nobody tells the server when a page is opened or auto skill switched on, nor whether an advert was really watched.
constexpr bool IsSeenByClientAlone(int guideMissionType) {
    using Type = GuideMissionType;
    constexpr int seen[] = {Type::WatchAD,     Type::UseAutoSkill,   Type::ClickTeamInfo,
                            Type::GotoTactics, Type::ClickGiftBox,   Type::GotoOptions,
                            Type::GotoSetplay, Type::PlayGameCenter, Type::PlayBoardGame};
    for (const int type : seen)
        if (type == guideMissionType) return true;
    return false;
}

/// The building that the mission wants to be built or raised; 0 for all other missions.
constexpr int BuildingOf(int guideMissionType) {
    using Type = GuideMissionType;
    // The town grows in another order than its buildings are numbered.
    constexpr int built[] = {1, 2, 3, 4, 5, 6, 7, 8, 9, 10, 11, 22, 23, 12, 17, 13, 19, 21, 20, 15, 16, 18, 14};
    static_assert(sizeof(built) / sizeof(int) == Type::Build23 - Type::Build1 + 1);
    if (guideMissionType >= Type::Build1 && guideMissionType <= Type::Build23)
        return built[guideMissionType - Type::Build1];
    const bool raised = guideMissionType >= Type::UpgradeBuild1 && guideMissionType <= Type::UpgradeBuild10;
    return raised ? guideMissionType - Type::UpgradeBuild1 + 2 : 0;
}
/// The progress of a building's mission, for a building of that level. A mission for which the building only has to
/// stand is complete.
constexpr int BuiltSoFar(int guideMissionType, int level) {
    constexpr int all = 1'000'000;
    return guideMissionType >= GuideMissionType::UpgradeBuild1 ? level - 1 : all;
}

struct LeagueMissionType {
    enum : int { PlayRegularGame = 1, PlayerTrain, TacticsLevelup, SetplayLevelup, PlayerLevelup };
};

struct SpecialMissionType {
    enum : int { PlayRegularGame = 1, WinRegularGame };
};

struct BadgeMissionType {
    enum : int {
        Default = 1,
        Win,
        BestScore,
        Best3Point,
        BestDefender,
        MaxOnEventgame3Point,
        SuccessDunkOnEventgame,
        RunnerUp,
        Winner,
        WinRegular,
        WatchAd,
        PlayPickup,
        PlayerMaxRank,
        WinnerLeague1,
        WeekRank3rd,
        WeekRank2nd,
        WeekRank1st
    };
};

}  // namespace VX::Data

/// The mission types that a deed serves, 0 where none does.
struct Deed {
    int daily = 0, guide = 0, league = 0, special = 0, badge = 0;
};

namespace deeds {

using Daily = VX::Data::DailyMissionType;
using Guide = VX::Data::GuideMissionType;
using League = VX::Data::LeagueMissionType;
using Special = VX::Data::SpecialMissionType;
using Badge = VX::Data::BadgeMissionType;

// ---- Matches; playoffs are league games
inline constexpr Deed leagueGame{.daily = Daily::PlayRegularGame,
                                 .guide = Guide::PlayRegular,
                                 .league = League::PlayRegularGame,
                                 .special = Special::PlayRegularGame};
inline constexpr Deed leagueWin{.special = Special::WinRegularGame, .badge = Badge::WinRegular};
inline constexpr Deed tournamentGame{.guide = Guide::PlayDailyTounerment};
inline constexpr Deed win{.badge = Badge::Win};  // of a league or tournament game
inline constexpr Deed pickupGame{
    .daily = Daily::PlayPickupGame, .guide = Guide::PlayPickup, .badge = Badge::PlayPickup};
inline constexpr Deed arenaGame{.guide = Guide::DuelPlay};
inline constexpr Deed autoSkill{.guide = Guide::UseAutoSkill};
inline constexpr Deed speedUp{.guide = Guide::UseSpeedUp};
inline constexpr Deed clutch{.guide = Guide::UseClutchMode};

// ---- Honours
inline constexpr Deed runnerUp{.badge = Badge::RunnerUp};
inline constexpr Deed champion{.badge = Badge::Winner};
inline constexpr Deed topChampion{.badge = Badge::WinnerLeague1};  // counts in addition to `champion`
inline constexpr Deed topScorer{.badge = Badge::BestScore};
inline constexpr Deed topShooter{.badge = Badge::Best3Point};
inline constexpr Deed topRebounder{.badge = Badge::BestDefender};
inline constexpr Deed firstOfWeek{.badge = Badge::WeekRank1st};
inline constexpr Deed secondOfWeek{.badge = Badge::WeekRank2nd};
inline constexpr Deed thirdOfWeek{.badge = Badge::WeekRank3rd};

// ---- The team
inline constexpr Deed levelUp{
    .daily = Daily::UpgradePlayer, .guide = Guide::UpgradePlayer, .league = League::PlayerLevelup};
inline constexpr Deed topRank{.badge = Badge::PlayerMaxRank};
inline constexpr Deed tacticLevelUp{.league = League::TacticsLevelup};
inline constexpr Deed setPlayLevelUp{.league = League::SetplayLevelup};
inline constexpr Deed draft{.guide = Guide::BuyDraftPlayer};
inline constexpr Deed lineup{.guide = Guide::ChangePlayer};
inline constexpr Deed teamInfoOpened{.guide = Guide::ClickTeamInfo};
inline constexpr Deed tacticsOpened{.guide = Guide::GotoTactics};
inline constexpr Deed optionsOpened{.guide = Guide::GotoOptions};
inline constexpr Deed setPlaysOpened{.guide = Guide::GotoSetplay};

/// Each of the buildings 2 to 11 trains something else, and has a guide mission of its own.
constexpr Deed Training(int building) {
    constexpr int first = 2;
    return {.guide = Guide::Train1 + building - first, .league = League::PlayerTrain};
}

// ---- Rewards
inline constexpr Deed balls{.daily = Daily::GetBall, .guide = Guide::GetBall};  // once for each building
inline constexpr Deed passReward{.daily = Daily::BattlePassReward, .guide = Guide::GetBattlePassReward};
inline constexpr Deed advert{.daily = Daily::WatchAd, .guide = Guide::WatchAD, .badge = Badge::WatchAd};
inline constexpr Deed advertTicket{.daily = Daily::WatchAd, .guide = Guide::WatchAD};  // skipped with a ticket
inline constexpr Deed freeReward{.guide = Guide::GetFreeReward};
inline constexpr Deed dailyReward{.guide = Guide::GetDailyMissionReward};
inline constexpr Deed attendance{.guide = Guide::ClickAttendance};
inline constexpr Deed spin{.guide = Guide::ClickSpin};       // of the free wheel
inline constexpr Deed firstHat{.guide = Guide::GetFreeHat};  // however it was paid for
inline constexpr Deed giftBoxOpened{.guide = Guide::ClickGiftBox};

// ---- Minigames
inline constexpr Deed minigame{.guide = Guide::MiniGamePlay};
inline constexpr Deed minigameThrees{.badge = Badge::MaxOnEventgame3Point};  // a stage cleared for the first time
inline constexpr Deed minigameDunk{.badge = Badge::SuccessDunkOnEventgame};  // likewise
inline constexpr Deed numberGameOpened{.guide = Guide::PlayGameCenter};
inline constexpr Deed cardGameOpened{.guide = Guide::PlayBoardGame};

}  // namespace deeds
