/*
 * Fills the popup from one list of advert rewards: the entry at the front is the free one, and
 * those behind it are the ladder. SetInfo redraws everything from the records, and the buttons,
 * the server's answers and the expiring countdowns lead back to it. The countdowns share one
 * cancellation, which SetInfo renews before it starts new ones and Hidden cancels. A granted step
 * must set its pause before the redraw, because the redraw reads the pause to choose each step's
 * state.
 */
#include "game/shop/FreeReward.h"

#include "game/api/Account.h"
#include "game/api/AdReward.h"
#include "game/core/kuJsonTable.h"
#include "game/core/ScreenParts.h"
#include "game/records/Account.h"
#include "game/records/Announced.h"
#include "game/records/BattlePass.h"
#include "game/records/Missions.h"
#include "game/records/Reward.h"
#include "game/shop/RewardIcons.h"

namespace Data = VX::Data;

namespace {

/// Steps are taken in their order. After the last one all are closed until the ladder begins anew.
FreeRewardList::State StateOf(size_t row, bool pausing) {
    // A closed step counts as taken if a later one is still open, and otherwise as disabled. If
    // rows 1 to 3 are closed, open, closed, row 1 is Acquired, row 2 is Available, or Timer during
    // the pause, and row 3 is Disable.
    const auto& rewards = Data::AdReward.list;
    if (rewards[row]->available) return pausing ? FreeRewardList::Timer : FreeRewardList::Available;
    const bool taken = std::any_of(rewards.begin() + std::ptrdiff_t(row), rewards.end(),
                                   [](const auto& later) { return later->available; });
    return taken ? FreeRewardList::Acquired : FreeRewardList::Disable;
}

}  // namespace

// ---------------------------------------------------------------- A step

void FreeRewardList::SetInfo(const Data::AdRewardInfo& reward, State state) {
    // Kept for OnGranted, which runs only after the advert and the server's answer.
    myId = reward.id;
    myType = reward.type;
    myParam = reward.param;
    numTxt->Set(Format("x {0:n0}", reward.num));
    txtGetBtn->Set(kuJsonTable::getLocalData("Attend_Lang", "INFOTEXT_GET_001"));
    groupAdTicket->Init();
    // In the states Disable and Timer the button stays in sight but can't be pressed; only
    // Acquired replaces it.
    getItButton->SetInteractable(state == Available);
    SetShown(getItButton, state != Acquired);
    SetShown(acquiredButton, state == Acquired);
    SetShown(InvisibleButton, state != Available);
}

void FreeRewardList::OnRelease() {
    Hub().WatchAd(
        [self = Ref(this)] {
            // The advert takes a while, and the row may be gone when it ends.
            if (!self) return;
            self->getItButton->SetInteractable(false);
            VX::Http::AdReward::GetAdReward(Bind(self.Get(), [self](int errorCode) {
                // The grant comes first, so that SetInfo already finds the new pause. SetInfo runs
                // after a failure too, and gives back the button that was switched off above.
                if (errorCode <= 0) self->OnGranted();
                Hub().Get<FreeRewardPopup>().SetInfo();
            }));
        },
        false);
}

void FreeRewardList::OnGranted() {
    constexpr double seconds = 30;
    FlyReward(myType, myParam, *getItButton->Get<Element>());
    // The pause holds back the whole ladder, not just this step. Users who skip the adverts get
    // none.
    if (!Data::Account.IsSkipRewardAds()) Data::AdReward.SetPauseEnd(LocalTime::Now(seconds));
    Hub().UpdateAlarm();
    // The log counts one lower than the ids: id 3 is logged with the ending 2.
    VX::Http::Account::EventLogUser(Format("ADREWARD_WATCH_AD_GIFT_{0}", myId - 1));
}

void FreeRewardList::OnActivePopUp() { MainUIManager::ShowNotReady(); }

// ---------------------------------------------------------------- All of them

void FreeRewardPopup::Hidden() {
    // A countdown that went on would redraw a popup that nobody sees.
    ct.Cancel();
    if (auto* hub = Find<MainUIManager>()) hub->UpdateAlarm();
}

void FreeRewardPopup::SetInfo() {
    // Ends the countdowns of the previous call, or two of them would write into the same text. It
    // stands before the return, so a closed popup or an empty list is left without any.
    ct.Renew();
    if (!object().Active() || Data::AdReward.list.empty()) return;
    ShowLadder();
    SetShown(btnMoveToBattlepass, !Data::BattlePass.IsPurchaseUser());
    ShowFree();  // last: it calls SetInfo again when the free dollars are back
}

void FreeRewardPopup::ShowFree() {
    const auto reward = Data::AdReward.list.front();
    freeButton->SetInteractable(reward->available);
    SetShown(FRInvisibleButton, !reward->available);
    SetShown(panelTime, !reward->available);
    SetShown(numTxt, reward->available);
    SetShown(numBottomText, !reward->available);
    const std::string amount = Format("+ {0:n0}", Data::Announced(reward->type, reward->num));
    for (const Ref<Text>& text : {numTxt, numBottomText}) text->Set(amount);
    if (reward->available) return;
    const auto comesBack = [self = Ref(this), reward] {
        // The record must change before SetInfo reads it, or the redraw would find the reward
        // still closed and start counting again.
        reward->available = true;
        if (self) self->SetInfo();
    };
    kuUtil::Timer(timeTxt, Data::AdReward.freeRewardRemainTime, "{0}", comesBack, ct, 3);
}

void FreeRewardPopup::ShowLadder() {
    const auto& rewards = Data::AdReward.list;
    const LocalTime end = Data::AdReward.PauseEnd();
    const auto goOn = [self = Ref(this)] {
        if (self) self->SetInfo();
    };
    for (size_t i = 0; i < rewardList.size(); i++) {
        FreeRewardList& step = *rewardList[i];
        // With 6 rewards and 8 rows, rows 0 to 4 show rewards 1 to 5, and rows 5 to 7 are hidden.
        const size_t row = i + 1;  // the first one is the free reward
        step.object().SetActive(row < rewards.size());
        if (row >= rewards.size()) continue;
        const FreeRewardList::State state = StateOf(row, end.Remaining() > 0);
        step.SetInfo(*rewards[row], state);
        // The countdown has to start after the step's SetInfo, which writes the button's usual
        // label into the same text.
        if (state == FreeRewardList::Timer) kuUtil::Timer(step.txtGetBtn, end, "{0}", goOn, ct, 3);
    }

    // The ladder has begun once its first step is closed. A list with nothing but the free reward
    // never counts as begun.
    const bool begun = rewards.size() > 1 && !rewards[1]->available;
    SetShown(panelAdRemain, begun);
    if (!begun) return;
    const LocalTime& again = Data::AdReward.adRewardRemainTime;
    const auto ask = [self = Ref(this)] {
        if (self) self->AskAgain();
    };
    // Once the ladder's own time has run out, the countdown runs to the next question instead. If
    // this clock is 5 seconds ahead, the first answer still shows a closed ladder, and the server
    // is asked again 10 seconds after the first question.
    kuUtil::Timer(adRemainTimeTxt, again.Remaining() > 0 ? again : nextQuestion, "{0}", ask, ct, 3);
}

void FreeRewardPopup::AskAgain() {
    constexpr double apart = 10;  // this clock may be ahead of the server's
    // Set before the request, so that a redraw at any moment from here on counts down to the new
    // time.
    nextQuestion = LocalTime::Now(apart);
    VX::Http::AdReward::GetInfo(Bind(this, [this](int errorCode) {
        if (errorCode > 0) return PopUpController::CloseAllPopup();
        Data::AdReward.SetPauseEnd("");
        SetInfo();
    }));
}

// ---------------------------------------------------------------- Buttons

void FreeRewardPopup::OnFreeRelease() {
    freeButton->SetInteractable(false);
    VX::Http::AdReward::GetFreeReward(Bind(this, [this](int errorCode) {
        // Stands before the check for errors, so that after a failure the button is set by the
        // record again and doesn't stay switched off.
        SetInfo();
        if (errorCode > 0) return;
        FlyReward(Data::RewardType::Dollar, 0, *freeButton->Get<Element>());
        Data::Count(deeds::freeReward);
        Hub().UpdateAlarm();
        VX::Http::Account::EventLogUser("ADREWARD_GIFT_FREE");
    }));
}

void FreeRewardPopup::OnActivePopUp() { MainUIManager::ShowNotReady(); }

void FreeRewardPopup::MoveToShop(int tab) { Hub().MoveToShopClosePopUp(tab); }
