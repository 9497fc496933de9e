/*
 * Files the replies about pickup games, event minigames and the cup bets into their records, where
 * the screens find them. Only the end of an event game needs more than a line of data, because its
 * form depends on the outcome.
 */
#include "game/api/PickupGame.h"

#include "game/records/Competitions.h"
#include "game/records/Games.h"
#include "game/records/PickupGame.h"

namespace VX::Http {

void PickupGameRes::GetInfo(const Json& reply) { Data::PickupGame.SetData(reply); }
void PickupGameRes::BeginGame(const Json& reply) { Data::PickupGame.ticket.UpdateTicket(reply); }
void PickupGameRes::EndGame(const Json& reply) { Data::PickupGameResult.SetData(reply); }

void LeagueEventGame::EndGame(int reward, HttpResponseCallback callback, bool bDunkSuccess) {
    constexpr const char* path = "/league_eventgame/endGame";
    constexpr Operation<int> end{path, {"reward"}, LeagueEventGameRes::EndGame, showLoading};
    constexpr Operation<int, int> dunked{path, {"reward", "dunk"}, LeagueEventGameRes::EndGame, showLoading};
    // "dunk" is sent as 1 after a successful dunk and otherwise left out altogether, not sent as
    // 0.
    bDunkSuccess ? dunked(reward, 1, std::move(callback)) : end(reward, std::move(callback));
}

void LeagueEventGameRes::GetInfo(const Json& reply) { Data::LeagueEventGame.SetData(reply); }
// Counts here without reading the reply. `OneMoreGame` has the same parser, so an extra game
// raises the count, too.
void LeagueEventGameRes::BeginGame(const Json&) { Data::LeagueEventGame.playCount++; }
void LeagueEventGameRes::EndGame(const Json& reply) { Data::Reward.Renew(reply); }

void EventInfoRes::EventInfo(const Json& reply) { Data::EventInfo.olympic24Info.SetData(reply); }

}  // namespace VX::Http
