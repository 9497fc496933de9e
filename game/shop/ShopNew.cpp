#include "game/shop/ShopNew.h"

#include "game/core/GameSound.h"
#include "game/core/kuJsonTable.h"
#include "game/core/ScreenParts.h"
#include "game/lobby/MainUIManager.h"
#include "game/match_screens/PlayPage.h"
#include "game/onboarding/TutorialController.h"
#include "game/records/AdReward.h"
#include "game/records/BattlePass.h"
#include "game/records/Offers.h"
#include "game/records/Shop.h"
#include "game/shop/BattlePassPage.h"
#include "game/shop/PopupBank.h"
#include "game/shop/PopupGoldBox.h"
#include "game/team/TeamPage.h"

namespace Data = VX::Data;

// ---------------------------------------------------------------- Showing

/// The shop always opens with the draft's tab. Who leads the player to another one selects it afterwards.
void ShopNew::Shown() {
    if (!Find<MainUIManager>()) return;
    TeamPage::PopupDestory();
    bSoundOn = false;
    SetTabButton(0);
    OnReleaseTab(0);
    bSoundOn = true;
    VisitingDraft();
    GoldBoxEndup();
    SetShown(btnPercentage, kuJsonTable::getLocalCode() == "KR");  // the law there wants the odds to be told
    UpdateAlarm();
}

void ShopNew::OnReleaseTab0() { SetShown(scrollHint, false); }

void ShopNew::OnReleaseTab1() {
    static GameInfo::Flag known{"bBattlePassFirstVisiting"};
    if (Visit(known)) Hub().battlePassPage->OneDayOfPopup();
}

void ShopNew::OnReleaseTab2() {
    static GameInfo::Flag known{"bResourcesFirstVisiting"};
    Visit(known);
}

void ShopNew::GoldBoxEndup() { GoldBoxButton->SetInteractable(!Data::ShopEventNewInfo.thankyouPurchasePack.isDiasble); }

void ShopNew::ShowEnd() {
    AfterReal(0.1f, [self = Ref(this)] {
        if (self && self->scrollView) self->scrollView->SetPosition(0);
    });
}

void ShopNew::UpdateAlarm() {
    const auto& offers = Data::ShopEventNewInfo;
    const int winBank = offers.IsWinBankNew(), loseBank = offers.IsLoseBankNew(), gift = offers.IsGiftReady();
    MainUIManager::ShowDot(alarmGoldPiggy, winBank);
    MainUIManager::ShowDot(alarmRedPiggy, loseBank);
    MainUIManager::ShowDot(alarmGoldBox, gift);
    MainUIManager::ShowDot(alarmDraft, Data::AdReward.freeBoxAvailable());
    MainUIManager::ShowDot(alarmBattlePass, Data::BattlePass.IsAvailableReward());
    MainUIManager::ShowDot(alarmResource, Data::Shop.IsAvailableGoldAd() + winBank + loseBank + gift);
}

// ---------------------------------------------------------------- First visits

void ShopNew::VisitingDraft() {
    if (Hub().bTopMenuClick) return;
    if (!bFirstVisiting && bSecondVisiting)
        return draft->SetFocusOnChipShop([self = Ref(this)] {
            if (!self || !self->draft->IsShown() || PopUpController::IsAnyOpen())
                return;  // he has gone on: it stays due
            if (auto* tour = Find<TutorialController>()) tour->SecondVisitDraft();
            bSecondVisiting = false;
            bThirdVisiting = true;
        });
    if (!bFirstVisiting && bThirdVisiting) {
        ShowScrollHint();
        bThirdVisiting = false;
    }
    ResetScroll();
}

/// Shows the hint to scroll on a tab's first visit. False when the top bar has led here: then nothing is explained.
bool ShopNew::Visit(GameInfo::Flag& known) {
    if (Hub().bTopMenuClick) return false;
    SetShown(scrollHint, false);
    if (!known) ShowScrollHint();
    known = true;
    return true;
}

/// A hand pushes the tab's list up, once a second, if there is more of it than fits in.
void ShopNew::ShowScrollHint() {
    AfterReal(0.1f, [self = Ref(this), tab = curTab] {
        const bool free = self && self->object().Active() && self->curTab == tab && !PopUpController::IsAnyOpen();
        if (free && self->scrollView && self->scrollView->IsLong()) self->PushList();
    });
}

void ShopNew::PushList() {
    constexpr int times = 7;
    ShowFor(scrollHint, times);
    constexpr glm::vec3 up(0, 200, 0);
    Object* hand = scrollHint.Get();
    Tween::KillOf(hand);
    hand->SetPosition(hand->RestingPlace());
    Sequence().Then(MoveBy(hand, up, 0.7f)).Wait(0.3f).Then(MoveBy(hand, -up, 0)).Loops(times).Real().Owner(hand);
}

void ShopNew::DestroyExposeScroll() {
    if (!Hub().bottomButtonShop->IsOn()) SetShown(scrollHint, false);
}

// ---------------------------------------------------------------- Buttons

void ShopNew::OnThankBuyReward() {
    GameSound::Play(GameSound::click);
    Hub().popupGoldBox->OpenPopupGoldBox();
}

void ShopNew::OnGoldPiggyBank() {
    GameSound::Play(GameSound::click);
    Hub().popupBank->OpenVictoryBank(true);
}

void ShopNew::OnRedPiggyBank() {
    GameSound::Play(GameSound::click);
    Hub().popupBank->OpenDeafeatBank(true);
}

void ShopNew::OnShopPopupPercentage() {
    GameSound::Play(GameSound::click);
    Hub().Open(Hub().popupShopPercentage);
}
