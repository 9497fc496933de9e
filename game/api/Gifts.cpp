/*
 * Books the replies about prize wheels, gifts, mail, items and the battle pass into the shared
 * records, and sends the few requests whose arguments must first be converted or filled in.
 * Whatever pays a reward passes through ShowRewards, and each parser then updates its own record.
 * Some also bring missions and the lobby's alarms up to date.
 */
#include "game/api/Gifts.h"

#include "game/records/Account.h"
#include "game/records/Alarms.h"
#include "game/records/BattlePass.h"
#include "game/records/Inventory.h"
#include "game/records/Mail.h"
#include "game/records/Missions.h"
#include "game/records/Reward.h"
#include "game/records/Spin.h"

namespace VX::Http {
namespace {

void ShowRewards(const Json& reply) { Data::Reward.Renew(reply); }

/// The wheels want a word where other requests send 1 or 0.
std::string Word(bool on) { return on ? "True" : "False"; }

/// The pass' row of that step; none for a step that it doesn't have.
std::shared_ptr<Data::BattlePassInfo> StepRow(int step) {
    // Steps count from 1 and rows from 0, so step 1 gives rows[0], and with 30 rows step 31 gives
    // none. Without the lower test, step 0 would pass the upper one and index far outside the
    // list.
    const auto& rows = Data::BattlePass.list;
    return step >= 1 && size_t(step) <= rows.size() ? rows[size_t(step) - 1] : nullptr;
}

}  // namespace

// ---- Prize wheels

void Spin::GetFreeReward(bool twiceReward, HttpResponseCallback callback) {
    constexpr Operation<std::string> spin{"/spin/getFreeReward", {"twiceReward"}, SpinRes::GetFreeReward};
    spin(Word(twiceReward), std::move(callback));
}
void Spin::GetGemReward(bool twiceReward, HttpResponseCallback callback) {
    constexpr Operation<std::string> spin{"/spin/getGemReward", {"twiceReward"}, SpinRes::GetGemReward};
    spin(Word(twiceReward), std::move(callback));
}

void SpinRes::GetInfo(const Json& reply) { Data::Spin.SetData(reply); }

void SpinRes::GetFreeReward(const Json& reply) {
    ShowRewards(reply);
    Data::Spin.freeRemainTime.ReadFrom(reply["getFreeRewardTime"]);
    reply.ReadMember("freeIndex", Data::Spin.freeSpinIndex);
    Data::GuideMission.UpdateCounter(reply);
    // Only the free wheel counts as this deed; the gem wheel doesn't.
    Data::Count(deeds::spin);
    // Comes last, so that whatever it calls finds the wheel's new time.
    Data::alarms.lobby();
}

void SpinRes::GetGemReward(const Json& reply) {
    ShowRewards(reply);
    Data::Spin.gemRemainTime.ReadFrom(reply["getGemRewardTime"]);
    reply.ReadMember("gemIndex", Data::Spin.gemSpinIndex);
    Data::GuideMission.UpdateCounter(reply);
    Data::alarms.lobby();
}

// ---- Gifts and mail

/// The count is cleared only now. When the box was opened, an earlier answer with the old count may still have been on
/// its way.
void GiftBoxRes::GetGiftList(const Json& reply) {
    Data::GiftBox.SetData(reply);
    Data::GiftBox.ClearCount();
}
void GiftBoxRes::GetGiftCount(const Json& reply) { Data::GiftBox.UpdateGiftCount(reply); }

void GiftBoxRes::GetGift(const Json& reply) {
    // A parser sees only the reply, so the gift is found by the id in it, not by the one that was
    // asked for.
    Data::GiftBox.Remove(reply["giftId"].Int());
    ShowRewards(reply);
}
void GiftBoxRes::GetCodeGift(const Json& reply) {
    ShowRewards(reply);
    // Raises the count at once, without waiting for the next GetGiftCount.
    Data::GiftBox.IncreaseCount(1);
}

void MailBoxRes::GetMailBox(const Json& reply) { Data::MailBox.SetData(reply); }
void MailBoxRes::DeleteMailBox(const Json& reply) {
    // Does nothing if the mail is no longer in the list.
    std::erase_if(Data::MailBox.list, [seq = reply["seq"].Int()](const auto& mail) { return mail->seq == seq; });
}
void MailBoxRes::GetFrontPopup(const Json& reply) { Data::NoticeInfo.SetData(reply); }

// ---- Items

void InventoryRes::List(const Json& reply) { Data::Inventory.SetData(reply); }
// Takes off the number that the reply confirms, not the one requested.
void InventoryRes::Use(const Json& reply) { Data::Inventory.UseNum(reply["id"].Int(), reply["count"].Int()); }

// ---- The battle pass

void BattlePass::GetInfo(HttpResponseCallback callback) {
    constexpr Operation<int> info{"/battlepass/getInfo", {"serialized"}, BattlePassRes::GetInfo};
    info(1, std::move(callback));
}

void BattlePassRes::GetInfo(const Json& reply) { Data::BattlePass.SetData(reply); }

void BattlePassRes::GetReward(const Json& reply) {
    ShowRewards(reply);
    const Json info = reply["info"];
    // The row is shared with the pass' list, so a mark set here stays there. For an unknown step
    // the reward is still shown, but nothing is marked.
    if (const auto row = StepRow(info["step"].Int())) {
        const int type = info["type"].Int();
        if (type == 1) row->freeReward = true;
        if (type == 2) row->passReward = true;
        if (type == 3) row->vvipReward = true;
    }
    Data::GuideMission.UpdateCounter(reply);
}

void BattlePassRes::UnlockStepByGem(const Json& reply) {
    auto& pass = Data::BattlePass;
    // The step must be set before its row is looked up. Points start again at 0, and the new row
    // tells how many the step needs. If the pass has no such row, maxPoint keeps its value.
    pass.step = reply["step"].Int();
    pass.point = 0;
    if (const auto row = StepRow(pass.step)) pass.maxPoint = row->battlePoint;
    if (const Json cash = reply["cash"]) Data::Account.cash = Data::Balance(cash);
    Data::DailyMission.UpdateMissionState();
}

}  // namespace VX::Http
