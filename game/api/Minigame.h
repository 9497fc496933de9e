/// The map of star stages.
#pragma once

#include "game/api/Operation.h"

namespace VX::Http {

namespace MinigameRenewalRes {
Parser GetTable, GetInfo, BeginGame, EndGame, FailGame, PassGame, GetStarReward;
}

namespace MinigameRenewal {
/// The map comes first: the stars belong to its stages by position.
inline constexpr Operation<> GetTable{"/minigamestar/getTable", MinigameRenewalRes::GetTable};
inline constexpr Operation<> GetInfo{"/minigamestar/getInfo", MinigameRenewalRes::GetInfo};

/// The reply holds the data of the stage.
void BeginGame(int stage, bool needStage, HttpResponseCallback callback = {});
/// Reports the stars that were won; 0 means that the stage wasn't cleared. A stage can be skipped for an advert.
inline constexpr Operation<int> EndGame{"/minigamestar/endGame", {"score"}, MinigameRenewalRes::EndGame};
inline constexpr Operation<> FailGame{"/minigamestar/failGame", MinigameRenewalRes::FailGame};
inline constexpr Operation<> PassGame{"/minigamestar/passGame", MinigameRenewalRes::PassGame};

/// Takes the reward with the id of its row.
inline constexpr Operation<int> GetStarReward{
    "/minigamestar/getStarReward", {"star"}, MinigameRenewalRes::GetStarReward};
}  // namespace MinigameRenewal
}  // namespace VX::Http
