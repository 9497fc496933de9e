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
inline constexpr int page = needRetry | showLoading, ownRow = page | emptyIfRefused;

inline constexpr Operation<int, int>  //
    GetUserRanking{"/ranking/getUserRanking", {"from", "to"}, RankingRes::GetUserRanking, page, Common::Basics},
    GetWeekRanking{"/ranking/getWeekRanking", {"from", "to"}, RankingRes::GetWeekRanking, page, Common::Basics},
    GetDualRanking{"/ranking/getDualRanking", {"from", "to"}, RankingRes::GetDualRanking, page, Common::Basics},
    GetPrevDualRanking{
        "/ranking/getPrevDualRanking", {"from", "to"}, RankingRes::GetPrevDualRanking, page, Common::Basics};

inline constexpr Operation<>  //
    GetMyUserRanking{"/ranking/getMyUserRanking", RankingRes::GetMyUserRanking, ownRow},
    GetMyWeekRanking{"/ranking/getMyWeekRanking", RankingRes::GetMyWeekRanking, ownRow},
    GetMyDualRanking{"/ranking/getMyDualRanking", RankingRes::GetMyDualRanking, ownRow},
    GetMyPrevDualRanking{"/ranking/getPrevMyDualRanking", RankingRes::GetMyDualPrevRanking, ownRow};
}  // namespace Ranking
}  // namespace VX::Http
