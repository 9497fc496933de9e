/// The league's matches, from the first possession to the result, and what its screens show.
#pragma once

#include "game/api/Operation.h"

namespace VX::Http {

namespace LeagueRes {
Parser EndGame, Income, GetUserRanking, GetRanking, GetPrevRanking, GetUserInfo, GetPlayoffTable, GetPlayoffTablePrev,
    GetLeagueInfo, GetPlayInfo, GetPlayInfoPlayoff, GetSeasonReward, GetSeasonRecord, GetVRing, GetOfflineMatch,
    GainOfflineMatch;
}

namespace League {

// ---- A match

inline constexpr Operation<Possessions, int> BeginGame{"/league/beginGame", {"possession", "gameType"}};
/// Reports a possession, in all kinds of matches: who is on the court, the quarter, and 1 after a basket.
inline constexpr Operation<std::vector<int>, int, int> Income{
    "/league/income", {"deck", "pos", "goal"}, LeagueRes::Income, needRetry | report};
/// Reports the baskets of the part of a match that clutch time has skipped. The reply holds the "income".
inline constexpr Operation<int> GainClutchIncome{
    "/league/gainClutchIncome", {"goal"}, LeagueRes::Income, needRetry | needErrorPopup};
/// Players: card, points, threes and rebounds of all ten, with commas between.
inline constexpr Operation<int, int, int, std::string> EndGame{
    "/league/endGame", {"win", "score", "score_opp", "players"}, LeagueRes::EndGame};
inline constexpr Operation<int, int, int> EndGamePlayoff{
    "/league/endGamePlayoff", {"win", "score", "score_opp"}, LeagueRes::EndGame};

// ---- The season

inline constexpr Operation<> GetLeagueInfo{"/league/getLeagueInfo", LeagueRes::GetLeagueInfo};
/// Six rows, which the page reads from the reply: what each league pays.
inline constexpr Operation<> GetLeagueInfoPage{"/league/getLeagueInfoPage", nullptr, needRetry | needErrorPopup};

inline constexpr Operation<> GetRanking{"/league/getRanking", LeagueRes::GetRanking, needRetry | showLoading};
void GetPrevRanking(HttpResponseCallback callback = {});
inline constexpr Operation<> GetUserRanking{"/league/getUserRanking", LeagueRes::GetUserRanking,
                                            showLoading | needErrorPopup};
inline constexpr Operation<int, int, int, int> GetUserInfo{
    "/league/getUserInfo", {"season", "league", "group", "number"}, LeagueRes::GetUserInfo};

inline constexpr Operation<int> GetPlayoffTable{"/league/getPlayoffTable", {"season"}, LeagueRes::GetPlayoffTable};
inline constexpr Operation<>  //
    GetPlayoffTablePrev{"/league/getPlayoffTablePrev", LeagueRes::GetPlayoffTablePrev, needRetry | showLoading},
    // The last season's games come into the same lists as this one's.
    GetPlayInfo{"/league/getPlayInfo", LeagueRes::GetPlayInfo},
    // The same for a page that can do without the answer.
    GetLastGames{"/league/getPlayInfo", LeagueRes::GetPlayInfo, mayBeLost},
    GetPlayInfoPrev{"/league/getPlayInfoPrev", LeagueRes::GetPlayInfo, needRetry | showLoading},
    GetPlayInfoPlayoff{"/league/getPlayInfoPlayoff", LeagueRes::GetPlayInfoPlayoff},
    GetLastPlayoffGames{"/league/getPlayInfoPlayoff", LeagueRes::GetPlayInfoPlayoff, mayBeLost},
    GetPlayInfoPlayoffPrev{"/league/getPlayInfoPlayoffPrev", LeagueRes::GetPlayInfoPlayoff, needRetry | showLoading};

inline constexpr Operation<int> GetSeasonReward{
    "/league/getSeasonReward", {"league"}, LeagueRes::GetSeasonReward, needRetry | showLoading, Common::Basics};
/// The same for home, where nobody waits for it: without an answer, the next visit asks again.
inline constexpr Operation<int> GetLeaguePrizes{
    "/league/getSeasonReward", {"league"}, LeagueRes::GetSeasonReward, mayBeLost, Common::Basics};
inline constexpr Operation<> GetSeasonRecord{"/league/getSeasonRecord", LeagueRes::GetSeasonRecord,
                                             needRetry | needErrorPopup};
/// A player's championship rings.
inline constexpr Operation<int> GetVRing{
    "/league/getVRing", {"itemId"}, LeagueRes::GetVRing, needRetry | needErrorPopup};

// ---- Played while nobody looked on

inline constexpr Operation<> GetOfflineMatch{"/league/getOfflineMatch", LeagueRes::GetOfflineMatch, showLoading};
inline constexpr Operation<> GainOfflineMatch{"/league/gainOfflineMatch", LeagueRes::GainOfflineMatch,
                                              needRetry | showLoading};

}  // namespace League
}  // namespace VX::Http
