#include "game/shop/ShopNew.h"

#include "game/core/GameSound.h"
#include "game/core/kuJsonTable.h"
#include "game/core/ScreenParts.h"
#include "game/lobby/MainUIManager.h"
#include "game/match_screens/PlayPage.h"
#include "game/records/AdReward.h"
#include "game/records/BattlePass.h"
#include "game/records/Offers.h"
#include "game/records/Shop.h"
#include "game/team/TeamPage.h"

namespace Data = VX::Data;

namespace {

void Open(const Ref<Object>& popup) {
    GameSound::Play(GameSound::click);
    MainUIManager::Open(popup);
}

}  // namespace

// ---------------------------------------------------------------- Showing

/// Always with the draft; whoever leads the player to another tab chooses it afterwards.
void ShopNew::Shown() {
    if (!Find<MainUIManager>()) return;
    TeamPage::PopupDestory();
    if (Tab().IsMoreOpen()) Tab().HideBtnMoreGroup();
    bSoundOn = false;
    SetTabButton(0);
    OnReleaseTab(0);
    bSoundOn = true;
    VisitingDraft();
    GoldBoxEndup();
    SetShown(btnPercentage, kuJsonTable::getLocalCode() == "KR");  // the law there wants the odds to be told
    UpdateAlarm();
}

void ShopNew::OnReleaseTab1() {
    static GameInfo::Flag known{"bBattlePassFirstVisiting"};
    if (Visit(1, known)) scrollViewArr[1]->Send("OneDayOfPopup");
}

void ShopNew::OnReleaseTab2() {
    static GameInfo::Flag known{"bResourcesFirstVisiting"};
    Visit(2, known);
}

void ShopNew::GoldBoxEndup() { GoldBoxButton->SetInteractable(!Data::ShopEventNewInfo.thankyouPurchasePack.isDiasble); }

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
    SetShown(scrollHint, false);
    if (!bFirstVisiting && bSecondVisiting)
        return draft->SetFocusOnChipShop([self = Ref(this)] {
            if (!self || !self->draft->IsShown()) return;  // he has gone on: it stays due
            if (const Ref<Object> tour = Hub().tutoController) tour->Send("SecondVisitDraft");
            bSecondVisiting = false;
            bThirdVisiting = true;
        });
    if (!bFirstVisiting && bThirdVisiting) {
        ShowScrollHint();
        bThirdVisiting = false;
    }
    ResetScroll();
}

/// False when the player is only passing through, or when nobody has built that tab's page yet.
bool ShopNew::Visit(int tab, GameInfo::Flag& known) {
    if (!scrollViewArr[size_t(tab)]->Get<Element>()->self) {
        MainUIManager::ShowNotReady();
        SetTabButton(0);
        return false;
    }
    if (Hub().bTopMenuClick) return false;
    SetShown(scrollHint, false);
    if (!known) ShowScrollHint();
    known = true;
    return true;
}

/// A hand pushes the list up, once a second.
void ShopNew::ShowScrollHint() {
    constexpr int times = 7;
    ShowFor(scrollHint, times);
    Tween::KillOf(scrollHint.Get());
    scrollHint->SetPosition(scrollHint->RestingPlace());
    Sequence().Then(MoveBy(scrollHint.Get(), {0, 200, 0}, 0.7f)).Wait(0.3f).Loops(times).Real().Owner(scrollHint.Get());
}

void ShopNew::DestroyExposeScroll() {
    if (!Hub().bottomButtonShop->IsOn()) SetShown(scrollHint, false);
}

// ---------------------------------------------------------------- Buttons

void ShopNew::OnThankBuyReward() { Open(Hub().popupGoldBox); }
void ShopNew::OnGoldPiggyBank() { Open(Hub().popupBank); }
void ShopNew::OnRedPiggyBank() { Open(Hub().popupBank); }
void ShopNew::OnShopPopupPercentage() { Open(Hub().popupShopPercentage); }
