#pragma once

#include <deque>

#include "game/core/Protocol.h"
#include "game/records/Record.h"

namespace VX::Data {

struct RewardInfo {
    int type = RewardType::None, num = 0, param = 0;
    int refund_piece = 0, refund_type = 0, refund_value = 0;
};

/// Reads what replies grant. Balances change at once; the grants wait in batches until a screen shows them.
struct Reward {
    struct Batch {
        std::vector<RewardInfo> list;
        int chestId = 0;  // the hat that it came out of
    };

    /// Comes before a reply whose grants are to be shown by themselves.
    void Clear();
    void SetData(const Json& reply);
    /// Only what this reply grants is to be shown.
    void Renew(const Json& reply);
    void SetBoxRewardData(const Json& reply);
    /// Balances alone, as they are after what was done.
    void SetDataAsset(const Json& reply);

    /// Takes the next batch to be shown; false when there is none, or when it is empty.
    bool SetNextRewardList() { return Next(lists); }
    bool SetNextBoxReward() { return Next(boxRewardList); }
    std::optional<RewardInfo> Pop();
    std::optional<RewardInfo> Get(int type, int param) const;

    /// A reply with a batch in each element, and one that goes before all that wait.
    void SetDataRewardList(const Json& reply);
    void InsertDataRewardList(const Json& reply);

    std::vector<RewardInfo> list;  // being shown
    int chestId = 1;
    std::deque<Batch> lists, boxRewardList;
    bool bReachMoneyLimit = false, bReachBallLimit = false;  // the message has been shown

private:
    void Queue(std::deque<Batch>& queue, const Json& reply);
    bool Next(std::deque<Batch>& queue);
};
extern Only<struct Reward> Reward;

}  // namespace VX::Data
