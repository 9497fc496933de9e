#pragma once

#include "game/records/Competitions.h"
#include "game/records/Inventory.h"

namespace VX::Data {

struct DualResultType {
    enum : int { NotPlayed, Win, Lose };
};

/// A club that can be challenged.
struct DualOpponentInfo {
    int number = 0, emblem = 1, level = 1, overall = 0;
    std::string nick;
    int result = DualResultType::NotPlayed;
    int rewardType = RewardType::None, rewardNum = 0;

    void SetData(const Json& row) { row.ReadRow(number, emblem, level, nick, overall, result, rewardType, rewardNum); }
};

struct DualRewardInfo {
    RewardInfo rewardInfo;  // for a win
    int rewardMoney = 0, rewardExp = 0, rewardBP = 0;
};

/// What a band of places of the week's ranking gets.
struct DualSeasonRewardTable {
    int grade = 0, rankFrom = 0, rankTo = 0;
    RewardInfo rewardInfo;

    void SetData(const Json& row) { row.ReadRow(grade, rankFrom, rankTo, rewardInfo.type, rewardInfo.num); }
};

struct DualSeasonRewardInfo {
    int rank = 0;
    RewardInfo rewardInfo;
};

/// The arena.
struct Dual {
    void SetData(const Json& reply);
    void SetDataDualList(const Json& reply) { Refill(opponentList, reply["list"]); }
    void SetDataTicket(const Json& reply);
    void SetDataTicketRefill(const Json& reply);
    void SetDataOpponent(const Json& reply);
    void SetDataSeasonRewardTable(const Json& reply) { Refill(seasonRewardTable, reply["list"]); }
    void SetDataSeasonReward(const Json& reply);
    void UpdateOpponentResult(int number, bool win);
    bool IsPossibleRefresh() const { return refresh > 0; }
    /// When the next tickets come: by themselves or, once all refills are used up, with the new day.
    const LocalTime& NextTickets() const { return ticket.regenRemainCount > 0 ? ticket.time : League.timeEnd; }

    int tier = 0, flag = 0;     // flags are the arena's points
    int refresh = 0;            // how often the opponents can still be exchanged
    bool seasonReward = false;  // last week's reward waits to be claimed
    Ticket ticket;
    Rows<DualOpponentInfo> opponentList;
    std::shared_ptr<LeagueOpponentInfo> oppInfo = std::make_shared<LeagueOpponentInfo>();
    DualRewardInfo rewardInfo;
    Rows<DualSeasonRewardTable> seasonRewardTable;
    DualSeasonRewardInfo seasonRewardInfo;
};
extern Only<struct Dual> Dual;

/// The last game there.
struct DualResult : GameRewards {
    void SetData(const Json& reply);

    int tier = 0, flag = 0, obtain = 0;
    bool win = false;
    int rewardType = 0, rewardValue = 0;
};
extern Only<struct DualResult> DualResult;

}  // namespace VX::Data
