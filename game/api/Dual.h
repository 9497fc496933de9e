/// The arena: clubs to challenge, tickets, and the week's ranking reward.
#pragma once

#include "game/api/League.h"

namespace VX::Http {

namespace DualRes {
Parser GetInfo, GetList, RefreshList, GetOpponentInfo, RefillTicket, BeginGame, EndGame, GetRankingRewardInfo,
    GetRankingReward;
}

namespace Dual {
inline constexpr Operation<>  //
    GetInfo{"/dual/getInfo", DualRes::GetInfo}, GetList{"/dual/getList", DualRes::GetList},
    RefreshList{"/dual/refreshList", DualRes::RefreshList},
    /// Pays for an advert with tickets.
    RefillTicket{"/dual/refillTicket", DualRes::RefillTicket};
inline constexpr Operation<int> GetOpponentInfo{"/dual/getOpponentInfo", {"number"}, DualRes::GetOpponentInfo};
inline constexpr int present = 0;  // as a number: the opponent of the present duel

inline constexpr Operation<int, Possessions> BeginGame{"/dual/beginGame", {"index", "possession"}, DualRes::BeginGame};
inline constexpr auto& Income = League::Income;
inline constexpr Operation<int, int, int, std::string> EndGame{
    "/dual/endGame", {"win", "score", "score_opp", "players"}, DualRes::EndGame};

inline constexpr Operation<> GetRankingRewardInfo{"/dual/getRankingRewardInfo", DualRes::GetRankingRewardInfo, Usual,
                                                  Common::Basics};
/// Whether it is refused or not, there is no reward left to be claimed afterwards.
inline constexpr Operation<> GetRankingReward{"/dual/getRankingReward", DualRes::GetRankingReward,
                                              needRetry | showLoading | emptyIfRefused};
}  // namespace Dual
}  // namespace VX::Http
