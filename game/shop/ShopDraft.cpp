/*
 * Fills the draft tab from the shop and account records and keeps it up to date. Init redraws all
 * parts; the timers and adverts ask the server for new goods, and their replies come back through
 * ShowRenewed to Init. Sign and AnimationGet let other screens buy a player or send chips here.
 * Delayed steps hold a Ref to the tab and check it first, since the tab may be gone when they run.
 */
#include "game/shop/ShopDraft.h"

#include "engine/canvas/Canvas.h"
#include "game/api/Account.h"
#include "game/api/Shop.h"
#include "game/core/GameLook.h"
#include "game/core/Known.h"
#include "game/core/kuJsonTable.h"
#include "game/core/kuUtil.h"
#include "game/core/Rewards.h"
#include "game/core/ScreenParts.h"
#include "game/core/Tour.h"
#include "game/lobby/Adverts.h"
#include "game/lobby/MainUIManager.h"
#include "game/records/Account.h"
#include "game/records/Reward.h"
#include "game/records/Shop.h"
#include "game/shop/RewardIcons.h"

namespace Data = VX::Data;

namespace {

std::string Words(const char* key) { return kuJsonTable::getLocalData("Shop_Lang", key); }

/// Offers an advert that renews goods of the shop.
void OfferAdvert(const char* question, std::function<void()> earned) {
    // A user who has advert tickets isn't asked first.
    if (PopupAdTicket::Tickets() > 0) return Hub().WatchAd(earned, false);
    Hub().OpenPopupMessageYesNo(Words(question), [earned] { Hub().WatchAd(earned, false); });
}

void Fill(const auto& panels, const auto& rows) {
    ShowRows(panels, rows, [](auto& panel, const auto& row) { panel.Init(row); });
}

}  // namespace

// ---------------------------------------------------------------- Showing

void ShopDraft::Shown() { Init(); }

void ShopDraft::Hidden() {
    // The next visit shows the chip shop only if the user knows it by then, or is led there again.
    isWanted = false;
    for (const Cancellation& countdown : {draft.countdown, chipShop.countdown, superDraft}) countdown.Cancel();
}

void ShopDraft::Init() {
    Fill(hatList, Data::Shop.hatTable);
    Fill(draftList, Data::Shop.draftTable);
    Fill(chipshopList, Data::Shop.chipshopTable);
    // Comes after the lists are filled, since it goes through the panels of the draft and the chip
    // shop and decides what they show.
    UpdateChips(false);
    UpdateDraft();
    UpdateChipShop();
    UpdateHat();
    InitSuperDraftTimer();
}

void ShopDraft::UpdateDraft() {
    const int from = Data::Shop.draftLeagueFrom, to = Data::Shop.draftLeagueTo;
    // A range of one league, such as 3 to 3, is written as a single league.
    txtDraftLeague->Set(from == to ? kuJsonTable::getLocalFormatData("Main_Lang", "INFOTEXT_LEAGUE_0001", from)
                                   : kuJsonTable::getLocalFormatData("Shop_Lang", "INFOTEXT_LEAGUE_NUM", from, to));
    SetShown(btnDraftRefresh, Known::Has(Known::Adverts));
    btnDraftRefresh->SetInteractable(!Data::Shop.draftRefresh);
    CountDown(draft, txtDraftTimer, Data::Shop.draftRegenTime, "INFOTEXT_LIST_TIME_001", &ShopDraft::ReloadShopInfo);
}

/// An advert brings back goods that are sold out, each of them once in its period.
void ShopDraft::UpdateChipShop() {
    // Its many currencies are too much for a newcomer.
    groupChipShop->SetActive(isWanted || Known::Has(Known::ChipShop));
    object().GetBelow<Deals>()->DealInBalls(groupChipShop->OwnActive());
    SetShown(btnChipShopRefresh, Known::Has(Known::Adverts));
    // The button works only if at least one of the goods has been bought and may still be renewed
    // by an advert.
    btnChipShopRefresh->SetInteractable(std::ranges::any_of(Data::Shop.chipshopTable, [](const auto& goods) {
        return goods->slotBuy > 0 && goods->IsAvailableAdRefresh();
    }));
    CountDown(chipShop, txtChipShopTimer, Data::Shop.chipshopRegenTime, "INFOTEXT_LIST_TIME_002",
              &ShopDraft::ReloadChipShop);
}

void ShopDraft::UpdateHat() {
    const int stack = Data::Shop.hatStack, full = Data::Shop.hatStackMax;
    // With 3 of 10 the bar is filled to 0.3. A maximum of 0, as before any records have come,
    // gives an empty bar instead of a division by zero.
    imgHatStack->SetPart(full > 0 ? float(stack) / float(full) : 0);
    txtHatStack->Set(OutOf(stack, full));
    txtHatStackDesc->Set(kuJsonTable::getLocalFormatData("Shop_Lang", "INFOTEXT_HAT_STACK", full));
}

void ShopDraft::InitSuperDraftTimer() {
    const bool on = Data::Shop.superDraftAvailable && !Tour::IsFirstEvening();
    panelSuperDraft->SetActive(on);
    // Renewed before the early return, so that the countdown of an earlier Init is replaced even
    // when the offer is over.
    superDraft.Renew();
    if (!on) return;
    Fill(superDraftList, Data::Shop.superDraftTable);
    const auto end = [self = Ref(this)] {
        // Changes the record even if the tab is gone, so that a later Init doesn't bring the ended
        // offer back.
        Data::Shop.superDraftAvailable = false;
        if (self) self->panelSuperDraft->SetActive(false);
    };
    kuUtil::Timer(txtSuperDraftTimer, Data::Shop.superDraftTimeEnd,
                  kuJsonTable::getLocalData("Main_Lang", "INFOTEXT_TIMERS_004") + " {0}", end, superDraft, 3);
}

// ---------------------------------------------------------------- Chips

void ShopDraft::UpdateChips(bool animation) {
    bool any = false;
    // `kind` counts from 1, as the account's chips do, while the counters are stored from 0: kind
    // 1 is chips[0].
    for (size_t kind = 1; kind <= chips.size(); kind++) {
        PanelGem& counter = *chips[kind - 1];
        // Must come before the question below, so that a first chip shows its counter in this same
        // pass. A known kind keeps its counter at zero chips.
        if (Data::Account.chip[kind] > 0) Known::Meet(Data::RewardType::DraftTicket, int(kind));  // from anywhere
        const bool known = Known::Has(Data::RewardType::DraftTicket, int(kind));
        counter.object().SetActive(known);
        any |= known;
        counter.icon->SetPicture(GameLook::Reward(Data::RewardType::DraftTicket, int(kind)));
        if (animation)
            counter.IncreaseGem(Data::Account.chip[kind], 0.5f);
        else
            counter.UpdateGem(Data::Account.chip[kind], false);
    }
    groupChipBox->SetActive(any);
    for (const Ref<ShopPanelDraft>& offer : draftList) offer->ShowChoice();
    // In his first matches a user isn't offered what he has never needed.
    const auto knows = [](const auto& goods) {
        // Goods need both a known use and a known price. Chips pass the first test for everybody,
        // but stay hidden while their currency is new to the user.
        const bool needs =
            Known::Has(Known::Rest) || goods.type == Data::RewardType::DraftTicket || Known::Has(goods.type);
        return needs && Known::Has(goods.priceType, goods.priceParam);
    };
    // Each of the goods keeps its own panel, since the user may be about to buy there.
    for (const Ref<ShopPanelChipShop>& goods : chipshopList)
        if (goods->info) goods->object().SetActive(knows(*goods->info));
}

void ShopDraft::AnimationGet(int kind, glm::vec2 from, int count) {
    if (kind < 1 || kind > int(chips.size())) return;
    // The counter may still be hidden if this is the first chip of its kind, and would have no
    // place to fly to.
    for (const Ref<Object>& place : {groupChipBox, Ref(&chips[size_t(kind) - 1]->object())}) place->SetActive(true);
    object().GetAbove<Canvas>()->Arrange();  // first, since the chips fly to the counter's place
    Rewards::Fly(GameLook::Reward(Data::RewardType::DraftTicket, kind), from, chips[size_t(kind) - 1]->icon->object(),
                 count, {}, chipsApart);
    constexpr float firstArrival = 1.05f;
    // The number starts to run about when the first chip lands. The kind is introduced before
    // that.
    AfterReal(firstArrival, [self = Ref(this), kind] {
        if (!self) return;
        Hub().Introduce(Data::RewardType::DraftTicket, kind);
        self->UpdateChips(true);
    });
}

void ShopDraft::Sign(const std::shared_ptr<Data::DraftInfo>& offer) {
    // Slots count from 1, so slot 1 is the first panel. A slot outside the list makes at() throw.
    ShopPanelDraft& panel = *draftList.at(size_t(offer->slotId) - 1);
    // The panel takes over the offer first, since the question of price and the signing both go
    // through it.
    panel.Init(offer);
    if (panel.IsAffordable()) return panel.Sign();
    Hub().MoveToShopClosePopUp(MainUIManager::draft);
    for (const Ref<ShopPanelHat>& hat : hatList) {
        const auto& holds = hat->info;
        Object* picture = &hat->imgHat->object();
        // Each hat that can hold the missing kind of chips bounces twice to draw the eye.
        if (holds && std::ranges::count(std::array{holds->chip1, holds->chip2, holds->chip3}, offer->chipType))
            Sequence().Wait(0.4f).Then(PunchScale(picture, glm::vec3(0.3f), 0.6f)).Loops(2).Real().Owner(picture);
    }
}

// ---------------------------------------------------------------- New goods

/// Shows the time until the goods are renewed, and then asks the server for the new ones. When it has none yet, or
/// can't be reached, it is asked again after pauses that grow.
void ShopDraft::CountDown(Renewal& goods, const Ref<Text>& text, const LocalTime& end, const char* words,
                          void (ShopDraft::*renew)()) {
    const bool due = end.Remaining() <= 0;
    // The pause starts at 0, so goods that are due are asked for at once. If the reply still has
    // an old end time, the next requests wait 30, 60, then 120 seconds. An end time that lies
    // ahead resets this.
    if (!due) goods.pause = 0;
    goods.countdown.Renew();
    text->Set("");
    kuUtil::Timer(
        due ? Ref<Text>() : text, due ? LocalTime::Now(goods.pause) : end, Words(words) + " {0}",
        [self = Ref(this), &goods, renew] {
            if (!self) return;
            constexpr float shortest = 30;
            goods.pause = std::max(2 * goods.pause, shortest);
            (self.Get()->*renew)();
        },
        goods.countdown, 3);
}

void ShopDraft::ReloadShopInfo() {
    VX::Http::Shop::GetShopInfo(Bind(this, [this] { ShowRenewed(); }));
}
void ShopDraft::ReloadChipShop() {
    VX::Http::Shop::GetChipShopRenewal(Bind(this, [this] { ShowRenewed(); }));
}

/// Waits for a moment, in which the user sees that something is being renewed.
void ShopDraft::ShowRenewed() {
    // A hidden tab needs no redraw now: Shown calls Init anyway.
    if (!IsShown()) return;
    Hub().ShowLoading();
    AfterReal(1, [self = Ref(this)] {
        if (!self) return;
        // Comes before the check below, so that the loading sign also goes away when the user has
        // left the tab within that second.
        Hub().HideLoading();
        if (self->IsShown()) self->Init();
    });
}

// ---------------------------------------------------------------- Buttons

void ShopDraft::OnInfo() {
    Hub().OpenPopupTip2(Words("SHOP_MENU_001"), kuJsonTable::getLocalData("Tuto_Lang", "TIP_POP_007"));
}

void ShopDraft::OnDraftADRefresh() {
    OfferAdvert("WATCH_ADS_POPUP_REFRESH_DRAFT", [self = Ref(this)] {
        if (!self) return;
        // Locked at once against a second advert. The Init that follows the reply sets the button
        // anew from the records.
        self->btnDraftRefresh->SetInteractable(false);
        VX::Http::Shop::RefreshDraftAD(Bind(self.Get(), [self] { self->ShowRenewed(); }));
    });
}

void ShopDraft::OnChipShopADRefresh() {
    OfferAdvert("WATCH_ADS_POPUP_REFRESH", [self = Ref(this)] {
        if (!self) return;
        self->btnChipShopRefresh->SetInteractable(false);
        // Takes two requests: this one renews the goods, and ReloadChipShop then fetches them and
        // leads to ShowRenewed.
        VX::Http::Shop::RefreshChipShopAD(Bind(self.Get(), [self] {
            VX::Http::Account::EventLog("PICKCHIP_EXCHANGE_ADS", VX::Http::Account::bUnique);
            self->ReloadChipShop();  // the reply doesn't hold the new goods
        }));
    });
}

/// A list that has just been filled needs a moment to be arranged.
void ShopDraft::Focus(const Object& part, std::function<void()> callback) {
    constexpr float wait = 0.1f, way = 0.3f;
    // Holds the part by a Ref, since it may be gone before the list scrolls.
    AfterReal(wait, [self = Ref(this), part = Ref<Element>(part.Get<Element>())] {
        if (self && part) self->scrollRect->ScrollTo(*part, way);
    });
    // Runs after 0.1 + 0.3 = 0.4 seconds, when the scrolling should be over. It is called even if
    // the tab or the part has gone, so callbacks have to check for themselves.
    AfterReal(wait + way, std::move(callback));
}
