/// The town: building, collecting balls, training players, and the coins of its games.
#pragma once

#include "game/api/Operation.h"

namespace VX::Http {

namespace BuiltRes {
Parser Build, LevelUp, GetCoin, Train, GetMinigameInfo, BeginGame, EndGame;
}

namespace Built {
inline constexpr Operation<> List{"/built/list"};
inline constexpr Operation<int> Build{"/built/build", {"id"}, BuiltRes::Build};
inline constexpr Operation<int> LevelUp{"/built/levelUp", {"id"}, BuiltRes::LevelUp};

// Missions count the buildings that a reply lists. The reply to GetCoin lists none, so its button counts instead.
inline constexpr Operation<int> GetCoin{"/built/getCoin", {"id"}, BuiltRes::GetCoin};
/// Collects the balls of all buildings, three times as many after an advert.
inline constexpr Operation<bool> GetAllCoin{"/built/getAllCoin", {"bWatchAd"}, BuiltRes::GetCoin};

/// Trains a player in the rating that belongs to the building.
inline constexpr Operation<int, int> Train{"/built/train", {"building", "itemId"}, BuiltRes::Train};

inline constexpr Operation<> GetMinigameInfo{"/built/getMinigameInfo", BuiltRes::GetMinigameInfo};
/// Pays for an advert with coins for the first or the second of the buildings with games.
inline constexpr Operation<int> WatchAdCoin{"/built/watchAdCoin", {"gametype"}, BuiltRes::GetMinigameInfo};
inline constexpr Operation<int, int, int> BeginGame{
    "/built/beginGameNew", {"gametype", "stage", "needStage"}, BuiltRes::BeginGame};
inline constexpr Operation<int, int, int> EndGame{
    "/built/endGameNew", {"gametype", "stage", "reward"}, BuiltRes::EndGame, needRetry | needErrorPopup};
inline constexpr Operation<int, int, int> GetGameReward{
    "/built/getGameReward", {"gametype", "stage", "reward"}, BuiltRes::EndGame, needRetry | needErrorPopup};
}  // namespace Built
}  // namespace VX::Http
