/*
 * Moves the server's answers about the league into the records that its screens read. An operation
 * names one of these parsers, the parser hands the reply or parts of it to a record, and the
 * callback of the screen that asked is called afterwards. Last season's ranking and playoff table
 * have records of their own, while the games of both seasons and of the playoffs go through a
 * single one.
 */
#include "game/api/League.h"

#include "game/records/Account.h"
#include "game/records/Competitions.h"
#include "game/records/Games.h"
#include "game/records/Missions.h"
#include "game/records/PlayerList.h"
#include "game/records/Ranking.h"
#include "game/records/Reward.h"

namespace VX::Http {

void League::GetPrevRanking(HttpResponseCallback callback) {
    // Built in a function because the season is read at the moment of the call: in season 5 the
    // form asks for 4.
    constexpr Operation<int> ranking{"/league/getPrevRanking", {"season"}, LeagueRes::GetPrevRanking, needRetry};
    ranking(Data::League.season - 1, std::move(callback));
}

void LeagueRes::EndGame(const Json& reply) {
    Data::Reward.Clear();
    Data::LeagueGameResult.SetData(reply);
    Data::DailyMission.UpdateMissionState();
}

/// Reports may be answered in another order than they were sent, and the answer to an earlier report holds an older
/// balance.
void LeagueRes::Income(const Json& reply) {
    // Read before SetDataAsset can overwrite it. With 1200 known, a late answer of 1100 leaves
    // 1200, while one of 1300 is taken over.
    const uint64_t known = Data::Account.money;
    Data::Reward.SetDataAsset(reply);
    Data::Account.money = std::max(Data::Account.money, known);
}

void LeagueRes::GetLeagueInfo(const Json& reply) { Data::League.SetData(reply); }

void LeagueRes::GetRanking(const Json& reply) { Data::LeagueRanking.ranking.SetData(reply); }
void LeagueRes::GetPrevRanking(const Json& reply) { Data::LeagueRankingPrev.ranking.SetData(reply); }
void LeagueRes::GetUserRanking(const Json& reply) { Data::UserRanking.ranking.SetData(reply); }
void LeagueRes::GetUserInfo(const Json& reply) {
    Data::RankingUserInfo.SetDataGroupMember(reply["info"]);
    Data::RankingUserInfo.plus = reply["plus"].Int();
}

void LeagueRes::GetPlayoffTable(const Json& reply) { Data::LeaguePlayoff.table.SetData(reply); }
void LeagueRes::GetPlayoffTablePrev(const Json& reply) { Data::LeaguePlayoff.tablePrev.SetData(reply); }
void LeagueRes::GetPlayInfo(const Json& reply) { Data::PlayInfoList.SetData(reply); }
void LeagueRes::GetPlayInfoPlayoff(const Json& reply) { Data::PlayInfoList.SetDataPlayoff(reply); }

void LeagueRes::GetSeasonReward(const Json& reply) { Data::LeagueSeasonReward.SetDataSeasonReward(reply); }
void LeagueRes::GetSeasonRecord(const Json& reply) { Data::SeasonRecord.SetData(reply); }

void LeagueRes::GetVRing(const Json& reply) {
    // Rings of a player who isn't in the list are dropped.
    if (const auto player = Data::PlayerList.Get(reply["id"].Int())) player->vrings = reply["vring"].Ints();
}

void LeagueRes::GetOfflineMatch(const Json& reply) { Data::OfflineMatch.SetData(reply); }
void LeagueRes::GainOfflineMatch(const Json& reply) { Data::Reward.SetData(reply); }

}  // namespace VX::Http
