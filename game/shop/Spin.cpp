/*
 * Runs a wheel whose prize is settled before it turns: SetInfo reads the index and the prize from
 * the data, and Roll merely lands on them. Timed steps lead from Roll to ShowChosen and OpenPopup,
 * and the user's choice there to Claim, which asks the server for the prize once or doubled. After
 * the free wheel the page may go on to the second one; otherwise it closes. The index and the
 * prize must not change between the turn and the claim, and SetBusy locks the buttons during both.
 */
#include "game/shop/Spin.h"

#include "engine/canvas/Motions.h"
#include "game/api/Gifts.h"
#include "game/core/GameLook.h"
#include "game/core/GameSound.h"
#include "game/core/kuJsonTable.h"
#include "game/core/kuUtil.h"
#include "game/core/ScreenParts.h"
#include "game/lobby/MainUIManager.h"
#include "game/lobby/RewardItem.h"
#include "game/shop/RewardIcons.h"

namespace Data = VX::Data;

namespace {

/// A lamp is on for so many seconds: at rest, while the wheel turns, and when it has just stopped.
constexpr float calm = 0.7f, quick = 0.15f, excited = 0.05f;

/// Returns a place within the slot, in degrees from the pointer.
int RandomDegree(int slot) {
    // Eight slots of 45 degrees, each range keeping clear of the edges so that the pointer does
    // not stop on a pin. The first slot lies across zero and is therefore written past 360: a draw
    // of 370 becomes 10.
    constexpr std::pair<int, int> ranges[] = {{342, 375}, {27, 59},   {70, 104},  {117, 149},
                                              {160, 194}, {205, 239}, {250, 285}, {297, 330}};
    const auto& [low, high] = ranges[slot];
    return kuUtil::Random(low, high) % 360;
}

/// How far the tongue above is bent by the pins between the slots, which pass it clockwise.
float TongueAt(float degrees) {
    constexpr float slot = 45, touched = 8, free = 10.5f, most = 28;
    // Gives the way since the last pin. At 0 degrees it is 24.5, and the tongue hangs straight. At
    // 24.5 degrees it is 49 - 45 = 4, half of the 8 degrees of contact, so the bend is 14. It
    // reaches 28 at the end of the contact and falls back over the next 2.5 degrees. The sign is
    // dropped, so the tongue bends the same way in both directions.
    const float way = std::fmod(std::abs(degrees) + slot / 2 + 2, slot);
    return way < touched ? most * way / touched : way < free ? most * (free - way) / (free - touched) : 0;
}

}  // namespace

void SpinItem::Show(const Data::SpinInfo& prize) {
    // The same items serve both wheels. ShowChosen leaves the winner enlarged and the others
    // faded, and a motion still running would undo the reset below.
    Tween::KillOf(&object());
    object().SetScale(1);
    Get<Element>()->SetAlpha(1);
    imgReward->SetPicture(GameLook::Reward(prize.type, prize.param));
    textNum->Set(Format("{0:n0}", prize.Num()));
}

// ---------------------------------------------------------------- The page

void Spin::Open(bool attachBG) {
    PageBase::Open(attachBG);
    Hub().TopPanelBackToSmallLogoSetting();  // home's large logo would cover the title
    SetInfo(Free);
}

void Spin::SetInfo(Wheel kindNum) {
    spinKindNum = kindNum;
    const bool free = kindNum == Free;
    const auto& prizes = free ? Data::Spin.freeSpinList : Data::Spin.gemSpinList;
    mySpinIdx = free ? Data::Spin.freeSpinIndex : Data::Spin.gemSpinIndex;
    // A negative index becomes huge as size_t and fails the comparison, just like one beyond the
    // prizes or the items. The prize is then null, which keeps both start buttons off, so the
    // steps after a turn can use the prize and the index without checking.
    prize = size_t(mySpinIdx) < std::min(prizes.size(), items.size()) ? prizes[size_t(mySpinIdx)] : nullptr;
    ShowRows(items, prizes, [](SpinItem& item, const auto& row) { item.Show(*row); });

    labelTxt->Set(kuJsonTable::getLocalData("Attend_Lang", free ? "INFOTEXT_SPIN_001" : "INFOTEXT_SPIN_003"));
    lightSpeed = calm;
    TurnTo(0);
    SetShown(bg2, !free);
    SetShown(popupPanel, false);
    SetShown(btn1, free);
    SetShown(btn2, !free);
    btnStart->SetInteractable(prize && Data::Spin.isAvailableFree());
    btnGemStart->SetInteractable(prize && Data::Spin.isAvailableGem());
    SlideIn(*spinAllObj, 1, 0);
    SpringIn(*labelBar, 0.4f);
    SpringIn(free ? *btn1 : *btn2, 0.4f);
}

void Spin::Close() {
    if (busy) return;
    // An open popup means that the prize has not been claimed yet. Leaving the page then takes it
    // once, without doubling.
    const bool won = popupPanel->OwnActive();
    SetShown(popupPanel, false);
    PageBase::Close();
    if (won)
        Ask(false, Bind(this, [this, left = prize](int errorCode) {
                if (errorCode <= 0) FlyReward(left->type, left->param, *itemImg);
            }));
}

void Spin::Hidden() {
    // Ends the turn first, so that its later steps do not open the popup on a page that has been
    // left.
    roll.Kill();
    SetBusy(false);
    // The hub may already be gone when the page is hidden, so it is looked up and checked.
    auto* hub = Find<MainUIManager>();
    if (!hub) return;
    hub->TopUIFirstSetting();
    hub->UpdateAlarm();
}

void Spin::SetBusy(bool on) {
    busy = on;
    MainUIManager::ShowTabs(!on);
    for (const Ref<Button>& button : {btnStart, btnGemStart, adBtn, noThanksBtn, backButton})
        button->SetInteractable(!on);
}

void Spin::BackButton() {
    GameSound::Play(GameSound::close);
    Close();
}

Routine Spin::Lights() {
    // Lights the even and the odd lamps by turns, without end. The speed is read anew at each
    // change, so a new value takes effect once the current wait is over.
    for (size_t first = 0;; first = 1 - first) {
        for (size_t i = 0; i < lightImgs.size(); i++) lightImgs[i]->SetAlpha(i % 2 == first ? 1 : 0.3f);
        co_await Seconds(lightSpeed);
    }
}

// ---------------------------------------------------------------- Turning

void Spin::OnStartRelease() { Roll(); }

void Spin::OnGemStartRelease() {
    Hub().WatchAd(
        [self = Ref(this)] {
            // The advert takes time: meanwhile the page may have been left, or a turn may have
            // begun.
            if (self && self->IsShown() && !self->busy) self->Roll();
        },
        false);
}

void Spin::TurnTo(float degrees) {
    const glm::quat turn = glm::angleAxis(glm::radians(degrees), glm::vec3(0, 0, 1));
    spinObj->SetRotation(turn);
    // Turned back by the same angle, so that the pictures stay upright while the wheel carries
    // them round.
    for (const Ref<SpinItem>& item : items) item->object().SetRotation(glm::inverse(turn));
    tongue->SetRotation(glm::angleAxis(glm::radians(TongueAt(degrees)), glm::vec3(0, 0, 1)));
}

void Spin::Roll() {
    constexpr float fullTurns = -5 * 360, seconds = 5, pause = 1.5f;
    constexpr float swing = 14, swingSeconds = 0.4f;  // degrees that the wheel first swings back
    SetBusy(true);
    lightSpeed = quick;
    const auto show = [this](float degrees) { TurnTo(degrees); };
    // The wheel swings to 14 degrees in 0.4 seconds, then runs the other way for the remaining
    // 4.6. For a place at 80 degrees it ends at -1800 + 80 = -1720, which is five full turns short
    // of 80 and so looks the same. The sequence is kept in roll, so that Hidden can stop it.
    roll = Sequence()
               .Then(Animate(
                         this, [] { return 0.f; }, show, swing, swingSeconds)
                         .With(Ease::InOut))
               .Then(Animate(
                         this, [] { return swing; }, show, fullTurns + float(RandomDegree(mySpinIdx)),
                         seconds - swingSeconds)
                         .With(Ease::OutCubic))
               .Call([self = Ref(this)] {
                   if (self) self->ShowChosen();
               })
               .Wait(pause)
               .Call([self = Ref(this)] {
                   if (self) self->OpenPopup();
               })
               .At(0.05f, [] {  // of game time: not before the advert has been closed
                   GameSound::Play("spin_start");
                   MainUIManager::ShowFxSpin();
               });
}

void Spin::ShowChosen() {
    lightSpeed = excited;
    GameSound::Play("prize");
    for (const Ref<SpinItem>& item : items) {
        // Each motion is owned by the item's object, by which SpinItem::Show ends it when the
        // wheel is filled again.
        Object* thing = &item->object();
        if (item == items[size_t(mySpinIdx)])
            Sequence().Then(ScaleTo(thing, glm::vec3(1.35f), 0.35f).With(Ease::Lively)).Real().Owner(thing);
        else
            Sequence().Then(FadeTo(item->Get<Element>(), 0.3f, 0.2f)).Real().Owner(thing);
    }
}

// ---------------------------------------------------------------- The prize

void Spin::OpenPopup() {
    // Unlocks the popup's two buttons, which are among those that SetBusy switches off.
    SetBusy(false);
    lightSpeed = calm;
    itemImg->SetPicture(GameLook::Reward(prize->type, prize->param));
    itemNumTxt->Set(Format("{0:n0}", prize->Num()));
    itemTxt->Set(RewardItem::NameOf(prize->type, prize->param));
    // Both start buttons go, so the wheel cannot be turned again while a prize is waiting.
    SetShown(btn1, false);
    SetShown(btn2, false);
    SetShown(adBtn, true);
    SetShown(noThanksBtn, true);
    SetShown(popupPanel, true);
    SpringIn(*itemObj, 0);
    GameSound::Play("crowd_cheer");
    MainUIManager::ShowFxSpinSelect();
}

void Spin::OnItemGet() { Claim(false); }

void Spin::OnPlayAd() {
    Hub().WatchAd(
        [self = Ref(this)] {
            if (self && self->IsShown() && !self->busy) self->Claim(true);
        },
        false);
}

void Spin::Claim(bool twice) {
    SetBusy(true);
    Ask(twice, Bind(this, [this, twice](int errorCode) {
            // After a failure the popup stays open and its buttons work again, so the user can
            // repeat the claim. After a success the page remains locked until OnClose.
            if (errorCode > 0) return SetBusy(false);
            twice ? ShowTwice() : OnClose();
        }));
}

// The kind of wheel chooses the request, so it must still be the wheel that was turned.
void Spin::Ask(bool twice, VX::Http::HttpResponseCallback answered) const {
    (spinKindNum == Free ? VX::Http::Spin::GetFreeReward : VX::Http::Spin::GetGemReward)(twice, std::move(answered));
}

void Spin::ShowTwice() {
    SetShown(adBtn, false);
    SetShown(noThanksBtn, false);
    Object* item = itemObj.Get();
    Sequence()
        .Wait(0.5f)
        .Then(ScaleTo(item, glm::vec3(1.2f), 0.4f))
        .Call([self = Ref(this)] {
            // Widened before it is doubled: 1,500,000,000 gives 3,000,000,000, which a signed
            // 32-bit number cannot hold.
            if (self) self->itemNumTxt->Set(Format("{0:n0}", 2 * int64_t(self->prize->Num())));
        })
        .Wait(0.8f)
        .Then(ScaleTo(item, glm::vec3(0.9f), 0.1f))
        .Wait(0.3f)
        .Call([self = Ref(this)] {
            if (self) self->OnClose();
        });
}

void Spin::OnClose() {
    // The order matters. The flight needs the prize before SetInfo replaces it. Close refuses
    // while the page is busy, and it would claim the prize a second time if the popup were still
    // open.
    FlyReward(prize->type, prize->param, *itemImg);
    SetBusy(false);
    SetShown(popupPanel, false);
    if (spinKindNum == Free && Data::Spin.isAvailableGem())
        SetInfo(Advert);
    else
        Close();
}
