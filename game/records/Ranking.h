#pragma once

#include "game/records/Record.h"

namespace VX::Data {

/// A club in a ranking.
struct RankingInfo {
    void SetData(const Json& row);

    int rank = 0, level = 0, emblem = 0, league = 0;
    std::string nick;
    int64_t point = 0;
    int win = 0, lose = 0, number = 0;  // of standings
    int tier = 0;                       // of the arena
    std::vector<int> badge, trophy;     // badges on show; cups by league
};

/// Standings come whole. World-wide rankings come in pages, which gather until somebody clears the list.
struct Ranking {
    void SetData(const Json& reply);
    void SetDataUserRanking(const Json& reply);
    void SetDataMyRank(const Json& reply);
    void ClearList() { list.clear(); }
    /// Returns 0 when the club isn't in the list.
    int GetRankWithNick(std::string_view nick) const;
    /// The own club's place, 0 before its first game.
    int PlaceReached() const { return myRankInfo && myRankInfo->win + myRankInfo->lose > 0 ? myRank : 0; }

    Rows<RankingInfo> list;
    std::shared_ptr<RankingInfo> myRankInfo = std::make_shared<RankingInfo>();  // may be missing

    // Of standings
    int myRank = 0, league = 0, group = 0;  // a league of -1: there was no such season
    int playoff = -1;                       // games that a club must have played for the playoffs; 0: none were held
    int promotionRanking = 0;               // how many go up
};

struct RankingHolder {
    Ranking ranking;
};
extern Only<RankingHolder> LeagueRanking, LeagueRankingPrev;  // the club's group, in this season and the last
extern Only<RankingHolder> UserRanking, WeekRanking;
extern Only<RankingHolder> DualRanking, DualRankingPrev;  // the arena's, this week's and last week's

/// The club that was last opened from a ranking.
struct RankingUserInfo {
    void SetData(const Json& row);
    /// Reads a club of the own group, of which the server sends less.
    void SetDataGroupMember(const Json& row);
    void Clear() { nick.clear(); }

    std::string nick, createdTime;
    int level = 0, emblem = 0, league = 0;
    double value = 0;  // dollars
    int playCount = 0, win = 0, lose = 0;
    int plus = 0;  // points on all ratings of its men
    std::vector<int> badge = std::vector<int>(3), main = std::vector<int>(5), sub = std::vector<int>(5);
    // How often in each league
    std::vector<int> league_1st = std::vector<int>(6), league_2nd = std::vector<int>(6);
    std::vector<int> league_top_score = std::vector<int>(6), league_top_3point = std::vector<int>(6);
    std::vector<int> league_top_defense = std::vector<int>(6);
};
extern Only<struct RankingUserInfo> RankingUserInfo;

}  // namespace VX::Data
