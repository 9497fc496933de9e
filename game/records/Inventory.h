#pragma once

#include "game/records/Record.h"

namespace VX::Data {

struct InventoryInfo {
    int id = 0, num = 0, param = 0;  // id is a RewardType

    void SetData(const Json& row) { row.ReadRow(id, num, param); }
};

/// Advert tickets, cures, pills and the two kinds of coins.
struct Inventory {
    void SetData(const Json& reply);
    std::shared_ptr<InventoryInfo> GetById(int id) const { return Find(list, &InventoryInfo::id, id); }
    int GetNum(int id) const;
    /// Changes the count only if the club has such an item.
    void SetNum(int id, int count);
    void AddNum(int id, int amount);
    /// Returns false, and uses nothing, when there is too little.
    bool UseNum(int id, int count);

    Rows<InventoryInfo> list;
};
extern Only<struct Inventory> Inventory;

/// Anything that a club can own.
struct Item {
    virtual ~Item() = default;
    virtual int DeckId() const { return 1; }

    int itemId = 0, orderId = 0;
    bool owned = false, newItem = false, bUpdated = false;
};

struct TicketTimerType {
    enum : int { Default, WhenTicketIsZero };
};

/// A count that grows with time, by whole periods since `time`, until it is full. The present count is worked out at
/// each call and never stored.
struct Ticket {
    void Init(int count, int max, const LocalTime& time, int regenMin, int regenAmount = 1,
              int regenRemainCount = INT32_MAX, int timerType = TicketTimerType::Default);
    void UpdateTicket(const Json& reply);
    int Get() const;

    int count = 0, max = 0;
    LocalTime time;
    int regenMin = 0, regenAmount = 1;  // minutes of a period; 0: all are back at `time`
    int regenRemainCount = INT32_MAX;   // 0: the count grows no more
    int timerType = TicketTimerType::Default;
};

/// What `count` has grown to after so many seconds. If the count begins in the future, `seconds` is negative and the
/// count shrinks.
int Regrown(int count, int max, double seconds, int minutes, int amount = 1);

}  // namespace VX::Data
