#include "game/shop/ShopNew.h"

#include "game/core/GameInfo.h"
#include "game/core/Known.h"
#include "game/core/kuJsonTable.h"
#include "game/core/ScreenParts.h"
#include "game/core/Tour.h"
#include "game/lobby/MainUIManager.h"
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

/// The shop always opens with the draft's tab. Whoever leads the user to another tab selects it afterwards.
void ShopNew::Shown() {
    TeamPage::PopupDestory();
    SetTabButton(0);
    OnReleaseTab(0);
    VisitingDraft();
    GoldBoxEndup();
    SetShown(btnPercentage, kuJsonTable::getLocalCode() == "KR");  // the law there wants the odds to be told
    UpdateAlarm();
}

void ShopNew::OnReleaseTab0() { SetShown(scrollHint, false); }

void ShopNew::OnReleaseTab1() {
    static Stored<bool> known{"bBattlePassFirstVisiting"};
    if (Visit(known)) battlePassPage->OneDayOfPopup();
}

void ShopNew::OnReleaseTab2() {
    static Stored<bool> known{"bResourcesFirstVisiting"};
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
    MainUIManager::ShowDot(alarmGoldPiggy, offers.IsWinBankNew());
    MainUIManager::ShowDot(alarmRedPiggy, offers.IsLoseBankNew());
    MainUIManager::ShowDot(alarmGoldBox, offers.IsGiftReady());
    const auto news = MainUIManager::ShopNews();
    MainUIManager::ShowDot(alarmDraft, news[MainUIManager::draft]);
    MainUIManager::ShowDot(alarmBattlePass, news[MainUIManager::pass]);
    MainUIManager::ShowDot(alarmResource, news[MainUIManager::resources]);
}

// ---------------------------------------------------------------- Who is short of anything

namespace {
Pack PackOf(int type) { return type == Data::RewardType::Ball ? Pack::Ball : Pack::Training; }
}  // namespace

bool ShopNew::HasPackOf(int type) const { return IsOffered(PackOf(type)); }

/// The user comes because he is short of something. It may cost a currency that he has never had, so he sees all goods
/// at once. Only chips whose price is new to him stay hidden, since he hasn't come for those.
void ShopNew::ShowChipShop() {
    for (const auto& goods : Data::Shop.chipshopTable)
        if (goods->type != Data::RewardType::DraftTicket)
            Known::Meet(goods->type), Known::Meet(goods->priceType, goods->priceParam);
    draft->UpdateChips(false);
    if (auto* bar = Find<PanelTop>()) bar->Reveal(*Hub().toBall);
    draft->SetFocusOnChipShop([] {});
}

void ShopNew::LeadTo(int type) { GoToShopFor(PackOf(type)); }

// ---------------------------------------------------------------- First visits

void ShopNew::VisitingDraft() {
    if (Hub().bTopMenuClick || Tour::IsFirstEvening()) return;
    const bool listens = !GameInfo::IsPlaying() && Known::Has(Known::ChipShop);
    if (!bFirstVisiting && bSecondVisiting && listens)
        return draft->SetFocusOnChipShop([self = Ref(this)] {
            if (!self || !self->draft->IsShown() || PopUpController::IsAnyOpen())
                return;  // the user has gone on: the explanation stays due
            Tour::Tell(Tour::ChipShopOpened);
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
bool ShopNew::Visit(Stored<bool>& known) {
    if (Hub().bTopMenuClick) return false;
    SetShown(scrollHint, false);
    if (!known) ShowScrollHint();
    known = true;
    return true;
}

/// A hand pushes the tab's list up, once a second, if there is more of it than fits in. On the season pass, it points
/// to a reward that waits to be taken.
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
    const auto place = [self = Ref(this), hand, up] {
        hand->SetPosition(hand->RestingPlace());
        const auto* gift = self && self->battlePassPage->IsShown() ? self->battlePassPage->ToTake() : nullptr;
        if (!gift) return;
        constexpr glm::vec3 below(0, 70, 0);  // so that the finger touches the middle of the reward
        hand->SetWorldPosition({gift->Get<Element>()->Middle(), 0});
        hand->SetPosition(hand->Position() - up - below);
    };
    Sequence().Call(place).Then(MoveBy(hand, up, 0.7f)).Wait(0.3f).Loops(times).Real().Owner(hand);
}

void ShopNew::DestroyExposeScroll() {
    if (!Hub().bottomButtonShop->IsOn()) SetShown(scrollHint, false);
}

// ---------------------------------------------------------------- Buttons

void ShopNew::OnThankBuyReward() { Hub().Get<PopupGoldBox>().OpenPopupGoldBox(); }

void ShopNew::OnGoldPiggyBank() { Hub().Get<PopupBank>().OpenVictoryBank(true); }

void ShopNew::OnRedPiggyBank() { Hub().Get<PopupBank>().OpenDeafeatBank(true); }

void ShopNew::OnShopPopupPercentage() { Hub().OnOpen("popupShopPercentage"); }
