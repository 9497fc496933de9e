/// What comes to the player outside the shop: prize wheels, gifts, mail, items and the battle pass.
#pragma once

#include "game/api/Operation.h"

namespace VX::Http {

namespace SpinRes {
// The parsers of the two rewards appear in no operation below, since the functions that use them
// build their own.
Parser GetInfo, GetFreeReward, GetGemReward;
}
namespace Spin {
inline constexpr Operation<> GetInfo{"/spin/getInfo", SpinRes::GetInfo};
// Shares its parser with GetInfo, so both replies fill the same record.
inline constexpr Operation<> GetPVPSpin{"/spin/getPVPSpin", SpinRes::GetInfo};
/// `twiceReward` after an advert.
void GetFreeReward(bool twiceReward, HttpResponseCallback callback = {});
// Like the free one, a function instead of an Operation, because the bool must be sent as "True"
// or "False".
void GetGemReward(bool twiceReward, HttpResponseCallback callback = {});
}  // namespace Spin

namespace GiftBoxRes {
Parser GetGiftList, GetGiftCount, GetGift, GetCodeGift;
}
namespace GiftBox {
inline constexpr Operation<> GetGiftList{"/giftbox/getList", GiftBoxRes::GetGiftList};
// Its answer may cross with that of GetGiftList, whose parser therefore clears the count.
inline constexpr Operation<> GetGiftCount{"/giftbox/getGiftCount", GiftBoxRes::GetGiftCount, Silent};
inline constexpr Operation<int> GetGift{"/giftbox/getGift", {"seq"}, GiftBoxRes::GetGift};
// The answer both shows a reward and adds one to the gift count.
inline constexpr Operation<std::string> GetCodeGift{"/giftbox/getCodeGift", {"code"}, GiftBoxRes::GetCodeGift};
}  // namespace GiftBox

namespace MailBoxRes {
Parser GetMailBox, DeleteMailBox, GetFrontPopup;
}
namespace MailBox {
inline constexpr Operation<> GetMailBox{"/notice/getMailBox", MailBoxRes::GetMailBox};
inline constexpr Operation<int> DeleteMailBox{"/notice/deleteMailBox", {"seq"}, MailBoxRes::DeleteMailBox};
// Shares its path's beginning with the mailbox, but fills Data::NoticeInfo and leaves the list of
// mail alone.
inline constexpr Operation<> GetFrontPopup{"/notice/getFrontPopup", MailBoxRes::GetFrontPopup, Silent, Common::Basics};
}  // namespace MailBox

namespace InventoryRes {
Parser List, Use;
}
namespace Inventory {
inline constexpr Operation<> List{"/inventory/list", InventoryRes::List};
// The reply must repeat the item's id and count, since the parser takes both from there.
inline constexpr Operation<int, int> Use{"/inventory/use", {"itemId", "count"}, InventoryRes::Use};
}  // namespace Inventory

namespace BattlePassRes {
Parser GetInfo, GetReward, UnlockStepByGem;
}
namespace BattlePass {
// A function, so that callers needn't pass the fixed argument that the request carries.
void GetInfo(HttpResponseCallback callback = {});
/// Type: 1 free, 2 premium, 3 diamond.
inline constexpr Operation<int, int> GetReward{"/battlepass/getReward", {"step", "type"}, BattlePassRes::GetReward};
// The reply decides which step is reached; the points gathered so far are reset.
inline constexpr Operation<int> UnlockStepByGem{
    "/battlepass/unlockStepByGem", {"step"}, BattlePassRes::UnlockStepByGem};
}  // namespace BattlePass

}  // namespace VX::Http
