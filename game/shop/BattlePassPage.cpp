/*
 * Shows the season pass, hands out its rewards and sells the next step for gems. Data::BattlePass
 * is the state that everything here shares: SetInfo passes each step to a BattlePassList, which
 * passes it on to one BattlePassItem per track. Requests go to the server, and their answers read
 * the record again instead of changing the widgets by hand. After a reward is taken, the item
 * redraws itself and the page scrolls to another one that waits; after a purchase, the page
 * redraws as a whole and celebrates the new step.
 */
#include "game/shop/BattlePassPage.h"

#include "engine/canvas/Motions.h"
#include "engine/core/Loop.h"
#include "game/api/Gifts.h"
#include "game/core/GameInfo.h"
#include "game/core/GameLook.h"
#include "game/core/GameSound.h"
#include "game/core/kuJsonTable.h"
#include "game/core/kuUtil.h"
#include "game/core/ObjectManager.h"
#include "game/core/ScreenParts.h"
#include "game/lobby/MainUIManager.h"
#include "game/records/Dormant.h"
#include "game/records/Missions.h"
#include "game/records/Reward.h"
#include "game/shop/PassOffers.h"
#include "game/shop/RewardIcons.h"
#include "game/shop/ShopNew.h"

namespace Data = VX::Data;
using Data::RewardType;

namespace {

struct Gift {
    Data::RewardInfo reward;
    bool taken;
};

/// Reads the record each time, since replies fill that anew.
Gift GiftOf(int step, BattlePassItem::Track track) {
    // Steps count from 1 and the list from 0. Step 0 would wrap round to a huge index, at which
    // at() throws.
    const Data::BattlePassInfo& info = *Data::BattlePass.list.at(size_t(step) - 1);
    // The order must match the Track enum, which serves as the index.
    const Gift gifts[] = {{{info.giftType, info.giftNum, info.giftParam}, info.freeReward},
                          {{info.vipGiftType, info.vipGiftNum, info.vipGiftParam}, info.passReward},
                          {{info.vvipGiftType, info.vvipGiftNum, info.vvipGiftParam}, info.vvipReward}};
    return gifts[track];
}

}  // namespace

// ---------------------------------------------------------------- A reward

bool BattlePassItem::IsOwned() const {
    const auto& pass = Data::BattlePass;
    return track == Free || (track == Premium ? pass.IsPurchaseUser() : pass.IsDia());
}

void BattlePassItem::Init(int number, Track which) {
    step = number;
    track = which;
    const auto& [reward, taken] = GiftOf(step, track);
    const bool reached = step <= Data::BattlePass.step;
    // A reward that is reached but belongs to a pass the club lacks doesn't wait, yet its button
    // stays active below, so that a tap can lead to the offer.
    waits = reached && !taken && IsOwned();
    img->SetPicture(GameLook::Reward(reward.type, reward.param));
    // A negative number is raised to 0 first, as the conversion to unsigned would turn -1 into a
    // giant amount.
    txt->Set("x" + GameInfo::NumberToUnitString(uint64_t(std::max(reward.num, 0)), 2));
    check->SetActive(taken);
    whiteBox->object().SetActive(waits);
    SetShown(lock, !IsOwned());
    Get<Button>()->SetInteractable(reached && !taken);
    // Beat leaves an item alone once it no longer waits, so a reward taken in mid-pulse would stay
    // swollen without this.
    img->object().SetScale(1);
}

void BattlePassItem::Beat(float part) {
    if (!waits) return;
    whiteBox->SetAlpha(0.7f + 0.3f * part);
    img->object().SetScale(1 + 0.06f * part);
}

void BattlePassItem::OnRelease() {
    if (!IsOwned()) return Hub().Get<ShopNew>().battlePassPage->OpenBattlePassAll();
    // Blocks a second request while the first is under way. A failure turns the button on again;
    // after a success, Init decides from the record.
    Get<Button>()->SetInteractable(false);
    const auto answered = [this](int errorCode) {
        if (errorCode > 0) return Get<Button>()->SetInteractable(true);
        if (auto* pools = Find<ObjectManager>())
            pools->ActivateObject("FxTaken", {img->Middle(), 0}, 2, Hub().effectPanel.Get());
        ShowReward(GiftOf(step, track).reward, *img);
        CheckItem();
        Data::Count(deeds::passReward);
        Hub().UpdateAlarm();
    };
    // The server counts tracks from 1: Free is sent as 1, Diamond as 3.
    VX::Http::BattlePass::GetReward(step, track + 1, Bind(this, answered));
}

void BattlePassItem::CheckItem() {
    // Init has to come first, because BringNext asks the items whether they still wait.
    Init(step, track);
    PlayReal(PunchScale(check.Get(), glm::vec3(0.2f), 0.3f));
    Hub().Get<ShopNew>().battlePassPage->BringNext(step);
}

// ---------------------------------------------------------------- A step

void BattlePassList::SetList(const Data::BattlePassInfo& info) {
    const int reached = Data::BattlePass.step;
    // With step 5 reached, row 4 lights both parts of the ladder, row 5 only the first and shows
    // the gem button, and row 6 is veiled. Once all steps are unlocked, no row shows the button.
    const bool ahead = info.step > reached, current = info.step == reached && !Data::BattlePass.IsItAllUnlocked();
    battleNumber->Set(std::to_string(info.step));
    UnlockButton->SetPicture(UnlockColor.at(ahead));
    unlockBar.at(0)->SetActive(!ahead);
    unlockBar.at(1)->SetActive(info.step < reached);
    unlockBg->object().SetActive(ahead);
    unlockPosition->SetActive(current);
    txtBtnGem->Set(std::to_string(info.gemUnlock));
    for (size_t track = 0; track < items.size(); track++) items[track]->Init(info.step, BattlePassItem::Track(track));
}

void BattlePassList::AnimationMoveBar() {
    // SetInfo has already taken the veil off this row, so it is put back just to fade out. Its own
    // alpha is restored afterwards, or the veil would be invisible the next time SetList turns it
    // on.
    const float veil = unlockBg->Alpha();
    unlockBg->object().SetActive(true);
    Sequence()
        .Then(FadeTo(unlockBg.Get(), 0, 0.4f))
        .Call([veiled = unlockBg, veil] {
            if (!veiled) return;
            veiled->SetAlpha(veil);
            veiled->object().SetActive(false);
        })
        .Real();
    PlayReal(PunchScale(&UnlockButton->object(), glm::vec3(0.3f), 0.5f));
    SpringIn(*Btns, 0.5f);
}

// ---------------------------------------------------------------- The page

void BattlePassPage::Shown() {
    auto& pass = Data::BattlePass;
    if (pass.newSeason) pass.newSeason = pass.prevGift = false;
    // Emptied first, so that SetInfo lets the gauge fill from 0.
    ImgGaugeBar->SetPart(0);
    SetInfo();
    listView->SetAlpha(0);
    AfterReal(0.1f, [self = Ref(this)] {  // only then is the list laid out
        if (!self) return;
        if (Element* row = self->Row(Data::BattlePass.step)) self->listView->ScrollTo(*row);
        self->listView->SetAlpha(1);
        self->DealRows();
    });
    // Hidden cancels the countdown, so it is renewed before a new timer gets it.
    countdown.Renew();
    kuUtil::Timer(remainTxt, pass.seasonEndTime, "{0}", {}, countdown);
}

void BattlePassPage::SetInfo() {
    const auto& pass = Data::BattlePass;
    const bool complete = pass.IsItAllUnlocked();
    battleNumber->Set(complete ? "" : std::to_string(pass.step));
    battleNumberCheck->SetActive(complete);
    gaugeTxt->Set(complete ? kuJsonTable::getLocalData("Common_Lang", "COMPLETE")
                           : Format("{0}/{1}", pass.point, pass.maxPoint));
    // With 30 of 120 points the gauge fills to 0.25. A maximum of 0 gives an empty gauge instead
    // of a division by zero.
    const float part = complete ? 1 : pass.maxPoint > 0 ? float(pass.point) / float(pass.maxPoint) : 0;
    PlayReal(FillTo(ImgGaugeBar.Get(), part, 0.3f));
    premiumHeld->SetActive(pass.IsPurchaseUser());
    diamondHeld->SetActive(pass.IsDia());
    battlePassBuyBtn->SetInteractable(!pass.IsPurchaseUser());
    battleDiaBuyBtn->SetInteractable(!pass.IsDia());
    ShowRows(myList, pass.list, [](BattlePassList& row, const auto& step) { row.SetList(*step); });
}

/// All rewards that wait to be taken pulse in step.
void BattlePassPage::Frame() {
    constexpr double perSecond = 1.1;
    // A cosine wave between 0 and 1, with 1.1 beats a second in real time. Since one value goes to
    // every item, rewards that come to wait later fall in with the rest.
    const float part = 0.5f - 0.5f * float(std::cos(Clock::realNow * perSecond * 2 * std::numbers::pi));
    for (const Ref<BattlePassList>& row : myList)
        for (const Ref<BattlePassItem>& item : row->items) item->Beat(part);
}

Element* BattlePassPage::Row(int step) const {
    // As an unsigned number, step 0 or a negative step becomes huge and fails the check below,
    // just like a step beyond the end.
    const size_t row = size_t(step) - 1;  // step 0, before the first one is reached, has no row
    return row < myList.size() ? myList[row]->Get<Element>() : nullptr;
}

BattlePassItem* BattlePassPage::ToTake() const {
    for (const Ref<BattlePassList>& row : myList)
        for (const Ref<BattlePassItem>& item : row->items)
            if (item->Waits() && item->Get<Button>()->IsInReach()) return item.Get();
    return nullptr;
}

void BattlePassPage::BringNext(int taken) {
    const auto waits = [this](int step) { return myList.at(size_t(step) - 1)->Waits(); };
    const int reached = Data::BattlePass.step;
    // Later steps take precedence: with 8 reached and 5 just taken, a reward at 7 is chosen before
    // one at 3, and earlier steps are searched only if none from 5 to 8 waits. The bounds are
    // tested before waits(), which would throw for step 0.
    int next = taken;
    while (next <= reached && !waits(next)) next++;
    if (next > reached)
        for (next = taken; next > 0 && !waits(next);) next--;
    // Either this step still has a reward to take, so the list stays put, or nothing waits
    // anywhere.
    if (next == taken || next < 1) return;
    const auto gift = [this](int step) -> Element& { return *myList[size_t(step) - 1]->items[0]->Get<Element>(); };
    listView->ScrollOn(gift(taken), gift(next), 0.2f);
}

void BattlePassPage::DealRows() {
    constexpr int before = 4, after = 6;
    constexpr glm::vec3 up(0, 90, 0);
    float wait = 0;
    // Steps without a row are skipped and add no delay. At step 2 the first card is that of step
    // 1, and it starts after 0.03 seconds.
    for (int step = Data::BattlePass.step - before; step <= Data::BattlePass.step + after; step++) {
        Element* row = Row(step);
        if (!row) continue;
        Object* card = &row->object();
        Tween::KillOf(card);
        // Starts from the resting place and not from the current one, so a deal that was cut short
        // can't leave the cards displaced.
        card->SetPosition(card->RestingPlace() - up);
        row->SetAlpha(0);
        Sequence()
            .Wait(wait += 0.03f)
            .Then(MoveBy(card, up, 0.3f).With(Ease::Soft))
            .With(FadeTo(row, 1, 0.2f))
            .Real()
            .Owner(card);
    }
}

void BattlePassPage::NextUnlock() {
    // Expects the record to hold the new step already: the number, the row and the scrolling all
    // follow from it.
    SetInfo();
    Element* row = Row(Data::BattlePass.step);
    if (!row) return;
    GameSound::Play("Pmg_e_unlockstage");
    MainUIManager::ShowFxConfetti();
    PlayReal(PunchScale(&battleNumber->object(), glm::vec3(0.5f), 0.5f));
    row->Get<BattlePassList>()->AnimationMoveBar();
    AfterReal(0.1f, [self = Ref(this), row = Ref(row)] {
        if (self && row) self->listView->ScrollTo(*row, 0.5f);
    });
}

void BattlePassPage::OneDayOfPopup() {
    if (Data::BattlePass.IsPurchaseUser() || Hub().Get<ShopNew>().bBattlePassPopup) return;
    AfterReal(0.2f, [self = Ref(this)] {
        if (!self || !self->IsShown() || !OneDayBattlePassPopup) return;
        // Used up only at the moment of opening, so a user who leaves the page within the delay
        // still gets the offer later that day.
        OneDayBattlePassPopup = false;
        self->OpenBattlePassAll();
    });
}

void BattlePassPage::OpenBattlePassAll() { Hub().Open<PopupAllBattlePass>(); }

// ---------------------------------------------------------------- The next step for gems

void BattlePassPage::OnUnLockBtn() {
    const auto& pass = Data::BattlePass;
    // Before step 1 no row holds a price, and after the last step there is nothing left to buy.
    if (pass.step < 1 || pass.IsItAllUnlocked()) return;
    Hub().Get<NoticeGemBuyBattlepass>().Open(pass.list.at(size_t(pass.step) - 1)->gemUnlock);
}

void NoticeGemBuyBattlepass::Open(int gems) {
    unlockGem = gems;
    // Since the list counts from 0, the index of the step reached is that of the next one: at step
    // 5, entry 5 is step 6. There must be a next step, as the index isn't checked; OnUnLockBtn
    // turns away the case where all are unlocked.
    const auto& next = *Data::BattlePass.list[size_t(Data::BattlePass.step)];
    imgNext->SetPicture(GameLook::Reward(next.giftType, next.giftParam));
    gemTxt->Set(std::to_string(gems));
    btnBuy->SetInteractable(true);
    OpenPopup();
}

void NoticeGemBuyBattlepass::OnBuyRelease() {
    if (!MainUIManager::CheckPrice(RewardType::Gold, uint64_t(unlockGem))) return ClosePopup();
    btnBuy->SetInteractable(false);
    const auto answered = [this](int errorCode) {
        btnBuy->SetInteractable(true);
        // The popup stays open after a failure, with its button active for another try.
        if (errorCode > 0) return;
        Data::NewbieMission.IncreaseCounter(Data::NewbieMissionType::UseGem, unlockGem);
        Hub().UpdateGem();
        Hub().UpdateAlarm();
        // Closes before the page celebrates, so that the popup doesn't cover the new step.
        ClosePopup();
        Hub().Get<ShopNew>().battlePassPage->NextUnlock();
    };
    VX::Http::BattlePass::UnlockStepByGem(Data::BattlePass.step + 1, Bind(this, answered));
}
