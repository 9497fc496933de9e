/*
 * Sorts what a reply grants into batches and writes new balances to Account and Inventory at once.
 * SetData and SetBoxRewardData put a batch at the end of one of two queues. SetNextRewardList or
 * SetNextBoxReward then moves the front batch into list, from which Pop takes one grant at a time.
 * Both queues share list and chestId, so only one batch can be on show.
 */
#include "game/records/Reward.h"

#include "game/records/Account.h"
#include "game/records/Inventory.h"

namespace VX::Data {

Only<struct Reward> Reward;
namespace {

// A batch lists its grants in this order, whatever their order in the reply.
constexpr std::array groups = {"money",   "cash",     "ball", "ticket1", "ticket2", "ticket3",
                               "ticket4", "adticket", "cure", "pill",    "setplay", "tactics"};
constexpr std::pair<const char*, int> items[] = {{"setplay", RewardType::SetplayCoin},
                                                 {"tactics", RewardType::TacticsCoin},
                                                 {"adticket", RewardType::AdTicket},
                                                 {"cure", RewardType::Cure},
                                                 {"pill", RewardType::Pill}};

/// Finds the place where a reply keeps its grants.
Json GrantsIn(const Json& reply) {
    for (const char* name : {"result", "reward"}) {
        if (const Json grants = reply[name]) return grants;
    }
    return reply;
}

void ReadBalances(const Json& balances) {
    for (const auto& [name, balance] :
         {std::pair("money", &Account.money), std::pair("cash", &Account.cash), std::pair("ball", &Account.ball)}) {
        // A balance that the reply lacks must not become 0, so only those present are written.
        if (const Json value = balances[name]) *balance = Balance(value);
    }
    for (int kind = 1; kind <= 4; kind++) balances.ReadMember("ticket" + std::to_string(kind), Account.chip[kind]);
}

RewardInfo ReadReward(const Json& reward) {
    return {reward["type"].Int(), reward["value"].Int(), reward["param"].Int()};
}

Reward::Batch ReadBatch(const Json& grants) {
    Reward::Batch batch{{}, grants["chestId"].Int()};
    for (const char* group : groups) {
        for (const Json& element : grants[group]) {
            if (const Json reward = element["reward"]) {
                const RewardInfo& info = batch.list.emplace_back(ReadReward(reward));
                // Relies on the order of RewardType: a grant is added to Inventory only if its
                // type lies in this range.
                if (info.type >= RewardType::AdTicket && info.type <= RewardType::TacticsCoin) {
                    Inventory.AddNum(info.type, info.num);
                }
            }
            ReadBalances(element["result"]);
        }
    }
    return batch;
}

}  // namespace

void Reward::Clear() {
    chestId = 0;
    list.clear();
    lists.clear();
}

void Reward::Renew(const Json& reply) {
    Clear();
    SetData(reply);
}

void Reward::SetData(const Json& reply) { Queue(lists, reply); }
void Reward::SetBoxRewardData(const Json& reply) { Queue(boxRewardList, reply); }

void Reward::Queue(std::deque<Batch>& queue, const Json& reply) {
    if (!reply) return;
    Batch batch = ReadBatch(GrantsIn(reply));
    chestId = batch.chestId;
    // An empty batch would make Next return false while others still wait behind it.
    if (!batch.list.empty()) queue.push_back(std::move(batch));
    // Has to come after ReadBatch, which adds to the counts, while this sets them. With 3 pills, a
    // grant of 2 and a new count of 5, the other order would end at 7.
    SetDataAsset(reply);
}

void Reward::SetDataAsset(const Json& reply) {
    const Json asset = reply["asset"];
    const int before = Account.level;
    ReadBalances(asset);
    asset.ReadMember("exp", Account.exp);
    asset.ReadMember("maxExp", Account.maxExp);
    asset.ReadMember("level", Account.level);
    // Only a rise counts, and a jump from 4 to 6 makes a single call.
    if (Account.level > before) Account.OnLevelUp();
    for (const auto& [name, item] : items) {
        if (const Json count = asset[name]) Inventory.SetNum(item, count.Int());
    }
}

bool Reward::Next(std::deque<Batch>& queue) {
    // Grants of the last batch that nobody popped are dropped here.
    list.clear();
    if (!queue.empty()) {
        list = std::move(queue.front().list);
        chestId = queue.front().chestId;
        queue.pop_front();
    }
    return !list.empty();
}

std::optional<RewardInfo> Reward::Pop() {
    if (list.empty()) return std::nullopt;
    const RewardInfo first = list.front();
    list.erase(list.begin());
    return first;
}

std::optional<RewardInfo> Reward::Get(int type, int param) const {
    for (const RewardInfo& info : list) {
        if (info.type == type && info.param == param) return info;
    }
    return std::nullopt;
}

void Reward::SetDataRewardList(const Json& reply) {
    lists.clear();
    // Batches go in even when they are empty, and asset isn't read.
    for (const Json& grants : GrantsIn(reply)) lists.push_back(ReadBatch(grants));
}

void Reward::InsertDataRewardList(const Json& reply) {
    if (!reply) return;
    const Json grants = GrantsIn(reply);
    // Unlike ReadBatch, this takes only money and cash, leaves param at 0 and doesn't touch
    // Inventory.
    Batch batch{{}, grants["chestId"].Int()};
    const auto read = [](const Json& balances) {
        if (const Json money = balances["money"]) Account.money = Balance(money);
        if (const Json cash = balances["cash"]) Account.cash = Balance(cash);
    };
    for (const char* group : {"money", "cash"}) {
        for (const Json& element : grants[group]) {
            if (const Json reward = element["reward"])
                batch.list.push_back({reward["type"].Int(), reward["value"].Int()});
            read(element["result"]);
        }
    }
    // Comes last, so the totals in asset win over those of the single grants.
    read(reply["asset"]);
    lists.push_front(std::move(batch));
}

}  // namespace VX::Data
