/*
 * Fills a mission's row and carries a press on its button through to the reward. The press takes
 * the shared `claiming` place and asks the server through the subclass's `Claim`. When that
 * succeeds, a hat is opened in its own popup while other rewards fly to their counter, and
 * `Finish` then frees the place and redraws the row.
 */
#include "game/shop/MissionRow.h"

#include "game/core/GameLook.h"
#include "game/core/kuJsonTable.h"
#include "game/lobby/MainUIManager.h"
#include "game/records/Announced.h"
#include "game/shop/DaliyMission.h"
#include "game/shop/PopupBuyChipResult.h"
#include "game/shop/RewardIcons.h"

namespace Data = VX::Data;

void MissionRow::Show(const std::string& title, int counter, int target, const Data::RewardInfo& pays, bool taken) {
    reward = pays;
    titleTxt->Set(title);
    // The gauge stops at the target, so 12 of 10 is drawn as 10 of 10, while the button below
    // compares the unclamped counter.
    MainUIManager::SetGauge(*gaugeTxt, *gaugeImg, std::clamp(counter, 0, target), target);
    progress->SetActive(!taken);
    checkImg->SetActive(taken);
    imgRewardIcon->SetPicture(GameLook::Reward(pays.type, pays.param));
    rewardTxt->Set(std::to_string(Data::Announced(pays.type, pays.num)));
    getButton->SetInteractable(!taken && counter >= target);
    getTxt->Set(taken ? kuJsonTable::getLocalData("Mission_Lang", "SPC_MISSION_TAKEN")
                      : kuJsonTable::getLocalData("Main_Lang", "BTN_GETIT_001"));
}

/// After a refusal the row stays as it is, with its button off, until the list is shown anew.
void MissionRow::OnGetRewardRelease() {
    if (claiming) return;
    claiming = this;
    getButton->SetInteractable(false);
    Claim(Bind(this, [this](int errorCode) {
        // A refusal frees the place for other rows but skips `Finish`, so nothing redraws this
        // one.
        if (errorCode > 0) return void(claiming = nullptr);
        Hub().UpdateAlarm();
        if (auto* popup = Hub().IfMade<DaliyMission>()) popup->UpdateRedDot();
        if (reward.type == Data::RewardType::Hat)
            return void(PopupBuyChipResult::OpenHat([self = Ref(this)] {
                // A hat bypasses `Granted`: the row waits for the popup's callback instead of a
                // fixed time.
                if (self) self->Finish();
            }));
        FlyReward(reward.type, reward.param, *getButton->Get<Element>());
        Granted();
    }));
}

void MissionRow::Granted() {
    // The list may close within this tenth of a second, hence the check of `self`.
    AfterReal(0.1f, [self = Ref(this)] {
        if (self) self->Finish();
    });
}

void MissionRow::Finish() {
    claiming = nullptr;
    Refill();
}

void SeasonMissionRow::SetInfo(std::shared_ptr<Data::MissionInfo> mission) {
    // `Refill` passes `info` itself. The parameter is a copy of that pointer, so moving it back
    // loses nothing.
    info = std::move(mission);
    Show(kuJsonTable::getLocalFormatData("Mission_Lang", Format(title, info->mission_type), info->mission_num),
         info->counter, info->mission_num, {info->reward_type, info->reward_num, info->reward_param}, info->acquired);
}
