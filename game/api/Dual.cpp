/*
 * Hands the arena's replies to Data::Dual, and the result of a duel to Data::DualResult.
 */
#include "game/api/Dual.h"

#include "game/records/Dual.h"

namespace VX::Http {

void DualRes::GetInfo(const Json& reply) { Data::Dual.SetData(reply); }
void DualRes::GetList(const Json& reply) { Data::Dual.SetDataDualList(reply); }

void DualRes::RefreshList(const Json& reply) {
    reply.ReadMember("refresh", Data::Dual.refresh);
    Data::Dual.SetDataDualList(reply);
}

void DualRes::GetOpponentInfo(const Json& reply) { Data::Dual.SetDataOpponent(reply); }
void DualRes::RefillTicket(const Json& reply) { Data::Dual.SetDataTicketRefill(reply); }
void DualRes::BeginGame(const Json& reply) { Data::Dual.SetDataTicket(reply); }

void DualRes::EndGame(const Json& reply) {
    // Must come before the result is stored, or rewards from earlier would still stand beside it.
    Data::Reward.Clear();
    Data::DualResult.SetData(reply);
}

void DualRes::GetRankingRewardInfo(const Json& reply) { Data::Dual.SetDataSeasonRewardTable(reply); }

void DualRes::GetRankingReward(const Json& reply) {
    // An empty reply means that nothing can be claimed, so the flag is cleared. Otherwise the
    // reward would still seem to be waiting.
    if (reply) {
        Data::Dual.SetDataSeasonReward(reply);
    } else {
        Data::Dual.seasonReward = false;
    }
}

}  // namespace VX::Http
