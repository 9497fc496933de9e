/// The long rankings. They come in pages of ranks, both ends included, and gather in their records; the club's own row
/// comes by itself.
#pragma once

#include "game/api/Operation.h"

namespace VX::Http {

namespace RankingRes {
Parser GetUserRanking, GetWeekRanking, GetDualRanking, GetPrevDualRanking;
Parser GetMyUserRanking, GetMyWeekRanking, GetMyDualRanking, GetMyDualPrevRanking;
}  // namespace RankingRes

namespace Ranking {
inline constexpr Operation<int, int>  //
    GetUserRanking{"/ranking/getUserRanking", {"from", "to"}, RankingRes::GetUserRanking, showLoading, Common::Basics},
    GetWeekRanking{"/ranking/getWeekRanking", {"from", "to"}, RankingRes::GetWeekRanking, showLoading, Common::Basics},
    GetDualRanking{"/ranking/getDualRanking", {"from", "to"}, RankingRes::GetDualRanking, showLoading, Common::Basics},
    GetPrevDualRanking{
        "/ranking/getPrevDualRanking", {"from", "to"}, RankingRes::GetPrevDualRanking, showLoading, Common::Basics};

inline constexpr int ownRow = showLoading | emptyIfRefused;
inline constexpr Operation<>  //
    GetMyUserRanking{"/ranking/getMyUserRanking", RankingRes::GetMyUserRanking, ownRow},
    GetMyWeekRanking{"/ranking/getMyWeekRanking", RankingRes::GetMyWeekRanking, ownRow},
    GetMyDualRanking{"/ranking/getMyDualRanking", RankingRes::GetMyDualRanking, ownRow},
    GetMyPrevDualRanking{"/ranking/getPrevMyDualRanking", RankingRes::GetMyDualPrevRanking, ownRow};
}  // namespace Ranking
}  // namespace VX::Http
