/*
 * Turns replies into lists of finished games and past seasons, and into the state of the bet on
 * nations. The lists are ordered here, so that readers can take them from front to back.
 */
#include "game/records/Games.h"

namespace VX::Data {

Only<struct OfflineMatch> OfflineMatch;
Only<struct PlayInfoList> PlayInfoList;
Only<struct SeasonRecord> SeasonRecord;
Only<struct EventInfo> EventInfo;

void PlayInfoList::Read(const Json& reply, Rows<PlayInfo>& games) {
    if (!Refill(games, reply["list"])) return;
    // Numbered before the reversal: three games come out as 3, 2, 1.
    for (size_t n = 0; n < games.size(); n++) games[n]->number = int(n) + 1;
    std::ranges::reverse(games);
}

void SeasonRecord::SetData(const Json& reply) {
    Refill(list, reply["info"]);
    std::ranges::stable_sort(list, std::greater(), [](const auto& info) { return info->season; });
}

void Olympic24Info::SetData(const Json& reply) {
    const Json event = reply["olympic24"];
    available = bool(event);
    // Dates and picks of an earlier reply stay, so `available` has to be asked first.
    if (!available) return;
    event.ReadMember("begin", timeBegin);
    event.ReadMember("end", timeEnd);
    man = event["man"].Int();
    woman = event["woman"].Int();
}

}  // namespace VX::Data
