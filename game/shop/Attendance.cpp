/*
 * Shows the check-in calendar, hands over today's gift and previews the next one. AttendancePopup
 * fills the day cards from Data::Attendance whenever it is shown and remembers today's card, which
 * the button's handler then needs. After a press, a delay lets the tick or the celebration be seen
 * before AttendanceTomorrow opens. The record is marked as taken only when the popup hides.
 */
#include "game/shop/Attendance.h"

#include "engine/canvas/Motions.h"
#include "game/core/GameLook.h"
#include "game/core/GameSound.h"
#include "game/core/Known.h"
#include "game/core/kuJsonTable.h"
#include "game/core/ScreenParts.h"
#include "game/lobby/MainUIManager.h"
#include "game/lobby/RewardItem.h"
#include "game/records/Badge.h"
#include "game/records/Missions.h"
#include "game/records/Reward.h"
#include "game/records/Shop.h"
#include "game/shop/RewardIcons.h"

namespace Data = VX::Data;

namespace {

/// The record already counts tomorrow once today's gift has been handed over.
int Today() { return Data::Attendance.day - Data::Attendance.isAttendance; }

}  // namespace

// ---------------------------------------------------------------- A day

void AttendanceSlot::Init(int day, bool taken, bool isToday) {
    txtDay->Set(kuJsonTable::getLocalFormatData("Attend_Lang", "DAY_NUM", day));
    if (const auto reward = Data::Attendance.Get(day)) {
        slotImg->SetPicture(reward->type == Data::RewardType::DraftTicket ? draftSprite : baseSprite);
        imgReward->SetPicture(GameLook::Reward(reward->type, reward->param));
        txtValue->Set(Format("X {0}", reward->num));
    }
    SetShown(panelCheck, taken);
    SetShown(today, isToday);
    Object* card = animator.Get();
    // The cards are filled again at each showing, so an old swell is stopped and the scale put
    // back. Otherwise yesterday's card would go on swelling.
    Tween::KillOf(card);
    card->SetScale(1);
    if (!isToday) return;
    Sequence().Then(ScaleTo(card, glm::vec3(swell), 0.6f).With(Ease::InOut)).Loops(-1, true).Real().Owner(card);
}

void AttendanceSlot::SetFar(bool far) { Dim(*animator->Get<Element>(), far); }

void AttendanceSlot::ShowCurrentReward() {
    panelCheck->object().SetActive(true);
    panelCheck->SetAlpha(0);
    Object* tick = &panelCheck->object();
    Sequence()
        .Then(FadeTo(panelCheck.Get(), 1, 0.3f))
        .Then(ScaleTo(tick, glm::vec3(1.4f), 0.2f))
        .Then(ScaleTo(tick, glm::vec3(1), 0.2f));
}

// ---------------------------------------------------------------- All days

void AttendancePopup::Shown() {
    const bool done = Data::Attendance.isAttendance;
    // Rounds repeat: with 21 cards, day 21 gives index 20 and day 22 gives 0 again. A day below 1
    // counts as day 1, which keeps the index from going negative.
    const int current = (std::max(Today(), 1) - 1) % int(slot.size());  // from 0
    constexpr int row = 5;
    const int last = int(slot.size()) - 1;  // the greatest gift, which is never dimmed
    for (int i = 0; i <= last; i++) {
        // Adding done ticks today's card as well once its gift is taken: on day 7 current is 6, so
        // days 1 to 6 are ticked before and 1 to 7 after. The rows below today's are dimmed, here
        // from index 10 on.
        slot[size_t(i)]->Init(i + 1, i < current + done, i == current);
        slot[size_t(i)]->SetFar(i / row > current / row && i < last);
    }
    currentSlot = slot.at(size_t(current));
    SetShown(btnConfirm, done);
    SetShown(btnGet, !done);
    btnGet->SetInteractable(true);
    Data::Count(deeds::attendance);
}

/// A user who closes the popup without pressing the button has the gift all the same.
void AttendancePopup::Hidden() {
    // Setting the flag and raising day together leaves Today() unchanged: day 7 without the flag
    // and day 8 with it both give 7. If the flag was set already, day stays as it is.
    if (!std::exchange(Data::Attendance.isAttendance, true)) Data::Attendance.day++;
    auto* hub = Find<MainUIManager>();
    if (!hub) return;
    hub->UpdateGem(), hub->UpdateCoin(), hub->UpdateBall();
    hub->UpdateAlarm();
}

void AttendancePopup::OnGetReward() {
    btnGet->SetInteractable(false);
    if (const auto reward = Data::Attendance.GetCurrent())
        FlyReward(reward->type, reward->param, *currentSlot->Get<Element>());
    const bool great = currentSlot == slot.back();
    great ? Celebrate() : currentSlot->ShowCurrentReward();
    // On the first evening Mira has just told the user what tomorrow brings, and his next match waits.
    const bool knows = currentSlot == slot.front() && !Known::Has(Known::Town);
    // The great gift's card swells and rests for 1.55 seconds before its tick even starts, hence
    // the longest wait.
    const float seen = great ? 2.6f : knows ? 1 : 0.5f;
    AfterReal(seen, [self = Ref(this), knows] {
        // The user may have closed the popup during the wait; then nothing more may open.
        if (!self || !self->IsOpen()) return;
        knows ? self->ClosePopup() : Hub().Get<AttendanceTomorrow>().OpenPopTomorrowReward();
    });
}

/// The user has come on 21 days for this gift.
void AttendancePopup::Celebrate() {
    GameSound::Play("prize_rare");
    GameSound::Play("crowd_roar");
    MainUIManager::ShowFxConfetti();
    Object* card = &currentSlot->object();
    Sequence()
        .Then(ScaleTo(card, glm::vec3(1.06f), 0.35f).With(Ease::Lively))
        .Wait(1.2f)
        .Call([slot = currentSlot] { slot->ShowCurrentReward(); })
        .Then(ScaleTo(card, glm::vec3(1), 0.3f))
        .Real()
        .Owner(card);
}

// ---------------------------------------------------------------- Tomorrow

void AttendanceTomorrow::OpenPopTomorrowReward() {
    OpenPopup();
    // Holds both before and after AttendancePopup has hidden, since Today() gives the same day
    // either way.
    const auto reward = Data::Attendance.Get(Today() + 1);
    if (!reward) return;
    const std::string picture = GameLook::Reward(reward->type, reward->param);
    ItemImg->SetPicture(picture);
    ItemSmallImg->SetPicture(picture);
    txtQuantity->Set(Format("X{0}", reward->num));
    txtName->Set(RewardItem::NameOf(reward->type, reward->param));
    imgChip->SetPicture(picture);
    toSign->Show(Today() + 1);
    txtPrice->Set(toSign->chips);
    SetShown(toSign, !toSign->chips.empty());
}

void AttendanceTomorrow::OnClosing() {
    ClosePopup();
    Hub().Get<AttendancePopup>().ClosePopup();
}
