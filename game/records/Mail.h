/// What waits for the player outside the shop: gifts, mail, and the popup in front of the lobby.
#pragma once

#include "game/records/Record.h"

namespace VX::Data {

struct GiftInfo {
    void SetData(const Json& row);

    int giftId = 0, type = 0, num = 0, param = 0;
    std::string title;
    LocalTime time;
    std::array<int, 2> nations{};  // the men's and the women's winner, if it tells of a cup of nations
};

struct GiftBox {
    void SetData(const Json& reply) { Refill(list, reply["list"]); }
    void UpdateGiftCount(const Json& reply) { reply.ReadMember("count", giftCount); }
    void Remove(int giftId);
    void IncreaseCount(int more);
    void ClearCount() { giftCount = 0; }
    int GetGiftCount() const { return std::max(giftCount, int(list.size())); }

    Rows<GiftInfo> list;
    int giftCount = 0;  // not yet looked at
};
extern Only<struct GiftBox> GiftBox;

struct MailInfo {
    void SetData(const Json& row);

    int seq = 0;
    std::string title, msg, link;
    LocalTime time;
};

struct MailBox {
    void SetData(const Json& reply) { Refill(list, reply["list"]); }

    Rows<MailInfo> list;
    bool newNotice = false;
};
extern Only<struct MailBox> MailBox;

struct NoticeInfo {
    void SetData(const Json& reply);

    int bannerId = 0;
    std::string title, desc;
};
extern Only<struct NoticeInfo> NoticeInfo;

}  // namespace VX::Data
