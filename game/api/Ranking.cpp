/*
 * Sends each ranking reply to the record of its ranking. A page of rows and the club's own row end
 * up in the same record, but through different setters.
 */
#include "game/api/Ranking.h"

#include "game/records/Ranking.h"

namespace VX::Http {

void RankingRes::GetUserRanking(const Json& reply) { Data::UserRanking.ranking.SetDataUserRanking(reply); }
void RankingRes::GetWeekRanking(const Json& reply) { Data::WeekRanking.ranking.SetDataUserRanking(reply); }
void RankingRes::GetDualRanking(const Json& reply) { Data::DualRanking.ranking.SetDataUserRanking(reply); }
void RankingRes::GetPrevDualRanking(const Json& reply) { Data::DualRankingPrev.ranking.SetDataUserRanking(reply); }

// The requests for the own row carry `emptyIfRefused`, so after a refusal `SetDataMyRank` gets an
// empty reply here.
void RankingRes::GetMyUserRanking(const Json& reply) { Data::UserRanking.ranking.SetDataMyRank(reply); }
void RankingRes::GetMyWeekRanking(const Json& reply) { Data::WeekRanking.ranking.SetDataMyRank(reply); }
void RankingRes::GetMyDualRanking(const Json& reply) { Data::DualRanking.ranking.SetDataMyRank(reply); }
void RankingRes::GetMyDualPrevRanking(const Json& reply) { Data::DualRankingPrev.ranking.SetDataMyRank(reply); }

}  // namespace VX::Http
