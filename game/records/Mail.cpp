/*
 * Fills gifts, mails and the popup notice from replies. The gift box has both a list and a
 * separate counter, which can run ahead of the list; GetGiftCount takes the larger of the two.
 */
#include "game/records/Mail.h"

#include "game/records/Alarms.h"

namespace VX::Data {

Only<struct GiftBox> GiftBox;
Only<struct MailBox> MailBox;
Only<struct NoticeInfo> NoticeInfo;

void GiftInfo::SetData(const Json& row) {
    giftId = row["seq"].Int();
    title = row["title"].Text();
    type = row["type"].Int();
    num = row["num"].Int();
    param = row["param"].Int();
    time.ReadFrom(row["time"]);
    for (size_t cup = 0; cup < nations.size(); cup++) nations[cup] = row["nations"][cup].Int();
}

void GiftBox::Remove(int giftId) {
    // Touches the list only; `giftCount` stays. An unknown id removes nothing.
    std::erase_if(list, [giftId](const auto& gift) { return gift->giftId == giftId; });
}

void GiftBox::IncreaseCount(int more) {
    giftCount = Sum(giftCount, more);
    // Called after the sum, so that whatever it updates can read the new count.
    alarms.lobby();
}

void MailInfo::SetData(const Json& row) {
    seq = row["seq"].Int();
    title = row["title"].Text();
    msg = row["msg"].Text();
    link = row["link"].Text();
    time.ReadFrom(row["time"]);
}

void NoticeInfo::SetData(const Json& reply) {
    bannerId = reply["popupid"].Int();
    title = reply["title"].Text();
    desc = reply["msg"].Text();
}

}  // namespace VX::Data
