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
        int chestId = 0;  // the hat from which the batch came
    };

    /// Forgets all waiting grants except boxes, before a reply whose grants are to be shown alone.
    void Clear();
    void SetData(const Json& reply);
    /// Reads the reply and lets screens show only its grants.
    void Renew(const Json& reply);
    void SetBoxRewardData(const Json& reply);
    /// Reads only the new balances.
    void SetDataAsset(const Json& reply);

    /// Takes the next batch to be shown; false when there is none, or when it is empty.
    bool SetNextRewardList() { return Next(lists); }
    bool SetNextBoxReward() { return Next(boxRewardList); }
    std::optional<RewardInfo> Pop();
    std::optional<RewardInfo> Get(int type, int param) const;

    /// The first reads a reply with a batch in each element, the second puts a batch before all that wait.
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
