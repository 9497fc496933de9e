/// What belongs to the season: playoffs, tournament, event games, and what each game and the whole season have brought.
#pragma once

#include "game/core/Protocol.h"
#include "game/records/League.h"
#include "game/records/Reward.h"

namespace VX::Data {

// ---- Playoffs

struct LeaguePlayoffTableInfo {
    int lv = 0, emblem = 0, number = 0;  // the bracket's slots name teams by number
    std::string nick;
    int matchScore = -1, semiScore = -1, finalScore = -1;  // wins in each round; -1 before it
    bool fail = false;                                     // out after the first round
};

/// Eight teams in the order of the bracket.
struct LeaguePlayoffTable {
    void SetData(const Json& reply);
    void Clear();

    int league = 1;
    int step = 0;  // 0 before, then the round, 4 when there is a champion
    int gameover = 0;
    // The club's places and its opponents'; a matchPos of 0 means that it isn't there.
    int matchPos = 0, matchPosOpp = 0, semiPos = 0, semiPosOpp = 0, finalPos = 0, finalPosOpp = 0;
    std::vector<int> winTable{std::begin(playoffWins), std::end(playoffWins)};  // wins that decide each round
    bool playoffNotice = false;
    Rows<LeaguePlayoffTableInfo> teamList;
    std::shared_ptr<LeaguePlayoffTableInfo> user;
};

struct LeaguePlayoff {
    LeaguePlayoffTable table, tablePrev;  // of this season and of the last one
    bool isPlayoffDay = false;
};
extern Only<struct LeaguePlayoff> LeaguePlayoff;

// ---- Every day

struct LeagueTournament {
    void SetData(const Json& reply);
    /// Returns RewardType and amount for the next stage.
    std::pair<int, int> GetReward() const;

    int stage = 0, gameover = 0;                  // stages count from 1
    std::vector<std::pair<int, int>> rewardList;  // RewardType and amount, by stage
    std::vector<int> stageList;                   // the opponents' emblems
    std::shared_ptr<LeagueOpponentInfo> oppInfo = std::make_shared<LeagueOpponentInfo>();
    bool bNeedReward = false;  // the reward just won is still to be shown
};
extern Only<struct LeagueTournament> LeagueTournament;

struct EventGameType {
    enum : int { None, ThreePoint, Dunk, Dribble };
};

struct LeagueEventGame {
    void SetData(const Json& reply);
    bool IsAvailableOnEventPage() const { return playCount == 0; }

    int gameType = EventGameType::None, playCount = 0, maxPlayCount = 0, maxGold = 0;
    int ballPoint1 = 0, ballPoint2 = 0, ballGold1 = 0, ballGold2 = 0, point = 0;
};
extern Only<struct LeagueEventGame> LeagueEventGame;

// ---- What it brought

/// Reads the members "con", "lvupReward", "multi", "store" and "bpInfo", which all end-of-game replies share. Returns
/// the dollars for a new level.
int ReadGameEnd(const Json& reply);

struct GameRewards {
    int rewardCash = 0, rewardMoney = 0, rewardExp = 0, rewardBP = 0, lvupRewardDollar = 0;

protected:
    void ReadRewards(const Json& reply);
};

/// The last game of the league, the playoffs or the tournament. Screens note the standings before the game, and the
/// reply tells what the game has brought.
struct LeagueGameResult : GameRewards {
    /// Notes the standings before a game of that type.
    void SetBefore(int type);
    void SetData(const Json& reply);
    void Clear() { *this = {}; }

    int gameType = 0, league = 6, round = 0, po_round = 0;
    bool win = false;
    int playCount = 0, playCountMax = 0, rewardType = 0, rewardValue = 0;
    int winCount = 0, loseCount = 0, prevWinCount = 0, prevLoseCount = 0;
    int rankFrom = 0;

    int rankTo = 0, gameover = 0;  // gameover: the club's playoffs have ended
    bool boxReward = false;
    std::string rewardTwiceKey, boxRewardTwiceKey;  // keys for doubling the reward and the box
};
extern Only<struct LeagueGameResult> LeagueGameResult;
/// The dollars for a new account level after the last match, whatever the competition.
int LevelUpDollars();

struct LeagueSeasonRewardInfo {
    void SetData(const Json& reply);

    int type = 0, value = 0, rank = 0;
    int point = 0, count = 0, itemId = 0;  // what the player was best in, his games, and who he is
};

struct LeagueSeasonReward {
    /// Reads the result of the season that has ended.
    void SetData(const Json& reply);
    /// Reads the prizes of a league.
    void SetDataSeasonReward(const Json& reply);

    bool isAvailable = false;
    int season = 0, league = 0, group = 0, nextLeague = 0;
    /// The playoffs' rank is 1 for the champion to 4 for the first round. Any of these may be missing.
    std::shared_ptr<LeagueSeasonRewardInfo> leagueResult, playoffResult, bestScoreResult, best3PointResult,
        bestReboundResult;
    int rewardLeague = 0;                   // the league that pays the following prizes
    std::vector<int> rankReward, poReward;  // for the places 1 to 8, and for the four results of the playoffs
};
extern Only<struct LeagueSeasonReward> LeagueSeasonReward;

}  // namespace VX::Data
