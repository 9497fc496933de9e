/*
 * Keeps the club's countable items and works out how far a count has grown back. The methods of
 * Inventory look up a row by its id in one list. A Ticket stores a count and a time, and Get
 * derives the present count from them through Regrown, which the minigame coins share.
 */
#include "game/records/Inventory.h"

namespace VX::Data {

Only<struct Inventory> Inventory;

void Inventory::SetData(const Json& reply) {
    list.clear();
    for (const Json& row : reply) {
        if (!row.IsList()) continue;  // service messages can stand among the rows
        list.push_back(std::make_shared<InventoryInfo>());
        list.back()->SetData(row);
    }
}

int Inventory::GetNum(int id) const {
    const auto item = GetById(id);
    return item ? item->num : 0;
}

void Inventory::SetNum(int id, int count) {
    if (const auto item = GetById(id)) item->num = count;
}

// Unlike SetNum, this adds a row when the club has none with this id.
void Inventory::AddNum(int id, int amount) {
    if (const auto item = GetById(id))
        item->num = Sum(item->num, amount);
    else
        list.push_back(std::make_shared<InventoryInfo>(InventoryInfo{id, amount}));
}

bool Inventory::UseNum(int id, int count) {
    const auto item = GetById(id);
    // Checked before anything is taken: using 5 of 3 fails and leaves 3.
    if (!item || item->num < count) return false;
    item->num = Sum(item->num, -count);
    return true;
}

void Ticket::Init(int newCount, int newMax, const LocalTime& newTime, int minutes, int amount, int remaining,
                  int type) {
    count = newCount;
    max = newMax;
    time = newTime;
    regenMin = minutes;
    regenAmount = amount;
    regenRemainCount = remaining;
    timerType = type;
}

void Ticket::UpdateTicket(const Json& reply) {
    const Json ticket = reply["ticket"];
    if (!ticket) return;
    count = ticket["ticket"].Int();
    time.ReadFrom(ticket["ticketTime"]);
}

int Ticket::Get() const {
    const bool whenEmpty = timerType == TicketTimerType::WhenTicketIsZero;
    if (regenRemainCount <= 0 || (whenEmpty && count > 0)) return count;
    // With a period of 0, `time` is the moment of the refill and not the start of growth. Regrown
    // would return the count unchanged.
    if (whenEmpty && regenMin == 0 && time.Passed()) return max;
    return Regrown(count, max, time.Elapsed(), regenMin, regenAmount);
}

int Regrown(int count, int max, double seconds, int minutes, int amount) {
    // A count above the limit is kept and not cut down. The second test also keeps the division
    // below from a zero period.
    if (count >= max || minutes <= 0) return count;
    // With 1 of 5 tickets, 30 minutes a ticket and 4500 seconds gone, 2.5 periods give 2 whole
    // tickets, so the result is 3.
    const int gained = Whole(seconds / (minutes * 60.0) * amount);
    // The upper bound is held at 0 or more, because std::clamp needs bounds in the right order.
    return std::clamp(Sum(count, gained), 0, std::max(max, 0));
}

}  // namespace VX::Data
