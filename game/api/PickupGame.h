/// Games outside the league: pickup chapters and the minigames of an event.
#pragma once

#include "game/api/Operation.h"

namespace VX::Http {

namespace PickupGameRes {
Parser GetInfo, BeginGame, EndGame;
}
namespace PickupGame {
inline constexpr Operation<>  //
    GetInfo{"/pickup/getInfo", PickupGameRes::GetInfo},
    /// Asks after a game for the next opponent.
    GetOpponentInfo{"/pickup/getOpponentInfo", PickupGameRes::GetInfo},
    BeginGame{"/pickup/beginGame", PickupGameRes::BeginGame};
inline constexpr Operation<int> EndGame{"/pickup/endGame", {"win"}, PickupGameRes::EndGame};
}  // namespace PickupGame

namespace LeagueEventGameRes {
Parser GetInfo, BeginGame, EndGame;
}
namespace LeagueEventGame {
inline constexpr Operation<>  //
    GetInfo{"/league_eventgame/getInfo", LeagueEventGameRes::GetInfo, showLoading},
    BeginGame{"/league_eventgame/beginGame", LeagueEventGameRes::BeginGame, showLoading},
    OneMoreGame{"/league_eventgame/oneMoreGame", LeagueEventGameRes::BeginGame, showLoading};
void EndGame(int reward, HttpResponseCallback callback, bool bDunkSuccess);
}  // namespace LeagueEventGame

namespace EventInfoRes {
Parser EventInfo;
}
/// The bets on the week's cup of nations. They can't be changed afterwards.
namespace EventInfo {
inline constexpr Operation<> GetEventInfo{"/event/event_info", EventInfoRes::EventInfo};
inline constexpr Operation<int, int> Olympic24Select{"/event/olympic24_select", {"man", "woman"}};
}  // namespace EventInfo

}  // namespace VX::Http
