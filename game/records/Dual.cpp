/*
 * Copies replies into two shared objects: Dual, the arena's lasting state, and DualResult, the
 * last game there. Dual.SetData takes the club's standing, its tickets and the opponent list,
 * while the narrower setters each renew one part between such replies. DualResult.SetData also
 * writes the new tier and points back into Dual and marks the opponent there, so both objects
 * agree after a game.
 */
#include "game/records/Dual.h"

namespace VX::Data {

Only<struct Dual> Dual;
Only<struct DualResult> DualResult;

void Dual::SetData(const Json& reply) {
    if (const Json info = reply["info"]) {
        tier = info["tier"].Int();
        flag = info["point"].Int();
        refresh = info["refresh"].Int();
        seasonReward = info["seasonReward"].Int() == 1;
        SetDataTicket(info);
    }
    SetDataDualList(reply);
}

void Dual::SetDataTicket(const Json& reply) {
    const Json info = reply["ticket"];
    // Without a "ticket" part the old ticket stays whole, its timer included.
    if (!info) return;
    LocalTime time;
    time.ReadFrom(info["ticketTimer"]);
    const int max = info["ticketMax"].Int();  // an empty one fills up at once
    // `max` goes in twice, as the limit and as the amount gained in a period. With this timer type
    // a count above 0 doesn't grow at all.
    ticket.Init(info["ticket"].Int(), max, time, info["ticketRegenMinute"].Int(), max, info["ticketTimerCount"].Int(),
                TicketTimerType::WhenTicketIsZero);
}

void Dual::SetDataTicketRefill(const Json& reply) {
    if (!reply.Has("ticket")) return;
    // Here "ticket" is a plain number, not the object that SetDataTicket reads. The limit and the
    // timer stay as they were.
    ticket.count = reply["ticket"].Int();
    ticket.regenRemainCount = reply["ticketTimerCount"].Int();
}

void Dual::SetDataOpponent(const Json& reply) {
    oppInfo->SetData(reply);
    // The reward is read even if oppInfo has kept its old opponent.
    if (const Json reward = reply["reward"]) {
        rewardInfo.rewardInfo.type = reward["rewardWinType"].Int();
        rewardInfo.rewardInfo.num = reward["rewardWinNum"].Int();
        rewardInfo.rewardMoney = reward["rewardMoney"].Int();
        rewardInfo.rewardExp = reward["rewardExp"].Int();
        rewardInfo.rewardBP = reward["rewardBP"].Int();
    }
}

void Dual::SetDataSeasonReward(const Json& reply) {
    const Json reward = reply["rewardInfo"];
    seasonRewardInfo = {reply["rank"].Int(), {reward["TYPE"].Int(), reward["NUM"].Int()}};
    Reward.SetDataAsset(reply);
    seasonReward = false;
}

void Dual::UpdateOpponentResult(int number, bool win) {
    const auto opponent = Find(opponentList, &DualOpponentInfo::number, number);
    // A number that isn't in the list changes nothing.
    if (opponent) opponent->result = win ? DualResultType::Win : DualResultType::Lose;
}

void DualResult::SetData(const Json& reply) {
    if (const Json dual = reply["dual"]) {
        // Sets the result and the arena in one go; without "dual" both keep their values.
        tier = Dual.tier = dual["tier"].Int();
        flag = Dual.flag = dual["point"].Int();
        obtain = dual["obtain"].Int();
    }
    rewardType = reply["rewardWinType"].Int();
    rewardValue = reply["rewardWinNum"].Int();
    ReadRewards(reply);
    Reward.SetDataAsset(reply);
    lvupRewardDollar = ReadGameEnd(reply);
    win = reply["win"].Int() == 1;
    // Has to follow the reading of `win`, which it passes on.
    if (const Json number = reply["number"]) Dual.UpdateOpponentResult(number.Int(), win);
}

}  // namespace VX::Data
