/// The club's players: growing, leaving, being treated, and the legends.
#pragma once

#include "game/api/Operation.h"

namespace VX::Http {

namespace PlayerRes {
Parser LevelUp, RankUp, Sell, RetirePlayer_35, ResetPlayer_35, RetirePlayers_12, GetLegend, LegendList;
}

namespace Player {
/// The five cards that were picked for a new club, from 1 to 4. The reply holds the "playerlist" and the "benchlist".
inline constexpr Operation<std::vector<int>> AddNewPlayer{"/player/addNewPlayer", {"list"}};

// Missions count the levels in the reply's "count". Only if that is missing, the screen counts them itself.
inline constexpr Operation<int> LevelUp{"/player/levelUp", {"itemId"}, PlayerRes::LevelUp};
inline constexpr Operation<int, int> LevelUpCount{"/player/levelUpCount", {"itemId", "count"}, PlayerRes::LevelUp};
inline constexpr Operation<int> RankUp{"/player/rankUp", {"itemId"}, PlayerRes::RankUp};

inline constexpr Operation<int> UseCare{"/player/useCare", {"itemId"}};  // a pill for a tired player
inline constexpr Operation<int> UseCure{"/player/useCure", {"itemId"}};  // a cure for an injured player

inline constexpr Operation<int> Sell{"/player/sell", {"itemId"}, PlayerRes::Sell};
/// Lets a player retire. "data" is that of `Legend::PackLegendData` if he becomes a legend, else "".
inline constexpr Operation<int, std::string> RetirePlayer_35{
    "/player/retirePlayer_35", {"id", "data"}, PlayerRes::RetirePlayer_35};
/// Starts a player's career anew.
inline constexpr Operation<int, std::string> ResetPlayer_35{
    "/player/resetPlayer_35", {"id", "data"}, PlayerRes::ResetPlayer_35};
/// Lets all players of the two lowest grades retire whose time is over.
inline constexpr Operation<> RetirePlayers_12{"/player/retirePlayers_12", PlayerRes::RetirePlayers_12};

inline constexpr Operation<std::string> AddLegend{"/player/addLegend", {"data"}};
inline constexpr Operation<> LegendList{"/player/legendList", PlayerRes::LegendList};
inline constexpr Operation<int, int> GetLegend{"/player/getLegend", {"itemId", "season"}, PlayerRes::GetLegend};
}  // namespace Player
}  // namespace VX::Http
