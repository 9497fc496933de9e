/// How the club plays: the line-up, tactics and set plays. Screens change the records themselves; only levels cost
/// something and are answered with balances.
#pragma once

#include "game/api/Operation.h"

namespace VX::Http {

namespace Deck {
/// Starters, and the players who come on for them, by slot.
inline constexpr Operation<std::vector<int>, std::vector<int>> updateDeck{"/deck/updateDeck", {"main", "sub"}};
/// The starters' slots in the order in which plays are made for them.
inline constexpr Operation<std::vector<int>> updateOption{"/deck/updateOption", {"list"}};
inline constexpr Operation<int> updateTacticsOff{"/deck/updateTacticsOff", {"tactics"}};
inline constexpr Operation<int> updateTacticsDef{"/deck/updateTacticsDef", {"tactics"}};
}  // namespace Deck

namespace SetPlayRes {
Parser LevelUp;
}
namespace SetPlay {
inline constexpr Operation<> List{"/league/setplaylist"};
inline constexpr Operation<int> SetUsed{"/league/setplayused", {"id"}};
inline constexpr Operation<int> SetUnused{"/league/setplayunused", {"id"}};
inline constexpr Operation<int> LevelUp{"/league/setplaylvup", {"id"}, SetPlayRes::LevelUp};
}  // namespace SetPlay

namespace TacticsRes {
Parser List, LevelUp;
}
namespace Tactics {
inline constexpr Operation<> List{"/league/tacticslist", TacticsRes::List};
inline constexpr Operation<int> LevelUp{"/league/tacticslvup", {"id"}, TacticsRes::LevelUp};
}  // namespace Tactics

}  // namespace VX::Http
