/*
 * Shows parcels and letters from the records, in a mailbox with two tabs and in a popup with
 * letters alone. Both draw what is already stored, ask the server, and draw again when it has
 * answered. Each drawing renews a cancellation, which stops an earlier one that is still adding
 * rows. Taking a parcel or deleting a letter ends in GiftBox::ResetList, which fills the rows
 * anew, so a row can hold another record afterwards.
 */
#include "game/shop/GiftBox.h"

#include "engine/services/Calendar.h"
#include "engine/services/Desktop.h"
#include "game/api/Gifts.h"
#include "game/competitions/PopupOlympic.h"
#include "game/core/GameLook.h"
#include "game/core/kuJsonTable.h"
#include "game/lobby/MainUIManager.h"
#include "game/people/MatchTexts.h"
#include "game/records/Missions.h"
#include "game/records/Reward.h"
#include "game/shop/PopupBuyChipResult.h"
#include "game/shop/RewardIcons.h"

namespace Data = VX::Data;
using Data::RewardType;

namespace {

constexpr int day = 24 * 60 * 60, hour = 60 * 60, minute = 60;

/// Says "3h ago".
std::string Age(const LocalTime& time) {
    // The lower bound turns a time that lies ahead of this clock into 0, and the upper one keeps
    // the value within an int.
    const int seconds = int(std::clamp(time.Elapsed(), 0., 1e9));
    // Units are cut off, not rounded: 90000 seconds give 1 day, 7199 seconds give 1 hour, and 59
    // seconds give 0 minutes.
    if (seconds >= day) return MatchTexts::Main("TIMER_D", seconds / day);
    if (seconds >= hour) return MatchTexts::Main("TIMER_H", seconds / hour);
    return MatchTexts::Main("TIMER_M", seconds / minute);
}

void Unfold(Object& row) {
    // Rows are reused, so an earlier tween may still be scaling this one and would work against
    // the new one.
    Tween::KillOf(&row);
    row.SetScale({1, 0, 1});
    Sequence().Then(ScaleTo(&row, glm::vec3(1), 0.2f).With(Ease::InOut)).Owner(&row);
}

/// Does what ShowRows does. After years hundreds of letters lie here: more of them than fit on the screen are made in
/// the frames after.
template <class Part, class Row>
FreeRoutine ShowPost(const std::vector<Ref<Part>>& parts, std::vector<Row> rows, Cancellation changed) {
    // The rows and the cancellation are taken by value, because the routine goes on after its
    // caller has returned and the records may change meanwhile. There must be at least one part to
    // copy as soon as there are rows.
    constexpr size_t atOnce = 12;
    // Surplus rows are hidden before the first wait, so that none of the old ones stay in sight
    // while new ones are made.
    for (size_t i = rows.size(); i < parts.size(); i++) parts[i]->object().SetActive(false);
    for (size_t i = 0, made = 0; i < rows.size(); i++) {
        if (i == parts.size()) {
            // With 5 parts and 30 rows, rows 5 to 15 are copied at once, rows 16 to 27 in the next
            // frame, and rows 28 and 29 in the one after.
            if (++made % atOnce == 0) {
                const Ref<Part> screen = parts.front();
                co_await NextFrame();
                // The list of parts is only a reference into the screen, so it mustn't be touched
                // once the screen is gone. If a newer filling has begun, the rows belong to that
                // one.
                if (!screen || changed.Cancelled()) co_return;
            }
            // The copy has to join the parts at once, since the lines below use it by its index.
            // It stays there, and later fillings reuse it.
            parts.front()->object().Copy();
        }
        parts[i]->object().SetActive(true);
        parts[i]->SetInfo(rows[i]);
    }
}

bool IsOfLastMonth(const LocalTime& time) {
    // Months count from 0 to 11, so the remainder leads from December to January: (11 + 1) % 12 is
    // 0.
    const auto month = [](double moment) { return Calendar::Parts(moment, Calendar::Zone::Local).tm_mon; };
    return month(Calendar::Now()) == (month(time.moment) + 1) % 12;
}

}  // namespace

// ---------------------------------------------------------------- A parcel

void GiftList::SetInfo(std::shared_ptr<Data::GiftInfo> what) {
    gift = std::move(what);
    img->SetPicture(GameLook::Reward(gift->type, gift->param));
    messageTxt->Set(gift->title);
    countTxt->Set(Format("x {0:n0}", gift->num));
    timeTxt->Set(IsOfLastMonth(gift->time) ? "" : Age(gift->time));
    // Nations are numbered from 1 here, and 0 means none; the flags count from 0. A gift whose
    // first nation is 0 shows no cup.
    SetShown(cup, gift->nations[0] > 0);
    for (size_t tab = 0; tab < winners.size() && gift->nations[tab] > 0; tab++)
        winners[tab]->SetPicture(PopupOlympic::NationFlag(gift->nations[tab] - 1, int(tab)));
    // The row may have been switched off by OnGetRelease when it held an earlier parcel.
    btn->SetInteractable(true);
    Unfold(object());
}

void GiftList::OnGetRelease() {
    // Shared by all rows, so a tap on any of them does nothing until the answer has come.
    if (receiving) return;
    receiving = this;
    btn->SetInteractable(false);
    // The parcel is held by the callback itself, because a redraw before the answer can put
    // another one into this row.
    VX::Http::GiftBox::GetGift(gift->giftId, Bind(this, [this, parcel = gift](int errorCode) {
                                   // Released on failure as well, or no parcel could be taken any
                                   // more. The refill below then switches the button on again.
                                   receiving = nullptr;
                                   if (errorCode <= 0) Unpack(*parcel);
                                   Hub().Get<GiftBox>().ResetList();
                                   Hub().UpdateAlarm();
                               }));
}

void GiftList::Unpack(const Data::GiftInfo& parcel) {
    if (parcel.type == RewardType::Hat)
        PopupBuyChipResult::OpenHat();
    else
        ShowReward({parcel.type, parcel.num, parcel.param}, *btn->Get<Element>());
}

// ---------------------------------------------------------------- A letter

void MailList::SetInfo(std::shared_ptr<Data::MailInfo> mail) {
    constexpr int shownDays = 30;
    mailInfo = std::move(mail);
    messageTxt->Set(mailInfo->title);
    const double age = mailInfo->time.Elapsed();
    // A letter of 3 days and 5 hours shows 3 days, one under a day shows the finer format, and
    // from 30 days on the age is left out.
    timeTxt->Set(age >= shownDays * day ? ""
                 : age >= day           ? Age(mailInfo->time)
                                        : kuJsonTable::getLocalTimeFormat(age, false, 2));  // "3h 20m"
    Unfold(object());
}

void MailList::OnRelease() { Hub().Get<MainNoticeDetailPopup>().Open(mailInfo); }

void MailList::OnDeleteRelease() {
    VX::Http::MailBox::DeleteMailBox(mailInfo->seq, Bind(this, [this](int errorCode) {
                                         if (errorCode > 0) return;
                                         Hub().UpdateAlarm();
                                         // The row folds up first, and only then is the list
                                         // refilled. Until SetInfo unfolds it for another letter,
                                         // it keeps a height of 0. The mailbox is looked up again
                                         // because the hub may be gone after the half second.
                                         Sequence().Then(ScaleTo(&object(), {1, 0, 1}, 0.5f)).Call([] {
                                             if (auto* hub = Find<MainUIManager>()) hub->Get<GiftBox>().ResetList();
                                         });
                                     }));
}

void MainNoticeDetailPopup::Open(std::shared_ptr<Data::MailInfo> mail) {
    // Kept for OnLink, which reads the address from it when the button is tapped.
    mailInfo = std::move(mail);
    title->Set(mailInfo->title);
    msg->Set(mailInfo->msg);
    date->Set(mailInfo->time.Date());
    SetShown(btnLink, !mailInfo->link.empty());
    OpenPopup();
}

void MainNoticeDetailPopup::OnLink() { Desktop::OpenAddress(mailInfo->link); }

// ---------------------------------------------------------------- Letters alone

void MainNoticeList::SetInfo(std::shared_ptr<Data::MailInfo> mail) {
    mailInfo = std::move(mail);
    title->Set(mailInfo->title);
    date->Set(mailInfo->time.Date());
}

void MainNoticeList::OnRelease() { Hub().Get<MainNoticeDetailPopup>().Open(mailInfo); }

void MainNoticePopup::Shown() {
    DrawList();
    VX::Http::MailBox::GetMailBox(Bind(this, [this](int errorCode) {
        if (errorCode > 0) return;
        // Cleared only after a successful answer, so the notice stays marked as new if the letters
        // couldn't be loaded.
        Data::MailBox.newNotice = false;
        DrawList();
    }));
}

void MainNoticePopup::Hidden() {
    if (auto* hub = Find<MainUIManager>()) hub->UpdateAlarm();
}

void MainNoticePopup::DrawList() {
    const auto& letters = Data::MailBox.list;
    // Must come before ShowPost, which would otherwise be handed the cancellation of the drawing
    // before.
    changed.Renew();
    ShowPost(list, letters, changed);
    SetShown(listView, !letters.empty());
    SetShown(empty, letters.empty());
}

// ---------------------------------------------------------------- The mailbox

void GiftBox::Shown() {
    // Each opening asks the server afresh for every tab that is shown.
    std::ranges::fill(asked, false);
    const bool onlyLetters = Data::MailBox.newNotice && Data::GiftBox.GetGiftCount() == 0;
    const int first = onlyLetters ? Mails : Gifts;  // the tab that the red dot was about
    Data::Count(deeds::giftBoxOpened);
    // The toggle has to be on before ShowTab, since ResetList reads the open tab from it. If the
    // switch itself already leads to ShowTab, the second call only redraws, because the tab is
    // marked as asked.
    toggleButtonArr.at(size_t(first))->Set(true);
    ShowTab(first);
}

void GiftBox::Hidden() {
    if (auto* hub = Find<MainUIManager>()) hub->UpdateAlarm();
}

void GiftBox::OnTabRelease(int tab) {
    // The tab that is switched off reports here too; only the one that is now on gets drawn.
    if (!object().Active() || !toggleButtonArr.at(size_t(tab))->IsOn()) return;
    ShowTab(tab);
}

void GiftBox::ShowTab(int tab) {
    ResetList();
    // Marks the tab and tells whether it was marked before, so that going back and forth sends no
    // second request.
    if (std::exchange(asked[tab], true)) return;
    const auto& ask = tab == Gifts ? VX::Http::GiftBox::GetGiftList : VX::Http::MailBox::GetMailBox;
    ask(Bind(this, [this, tab](int errorCode) {
        // Removes the mark, so that the next visit to the tab tries again.
        if (errorCode > 0) return void(asked[tab] = false);
        if (tab == Mails) Data::MailBox.newNotice = false;
        Hub().UpdateAlarm();  // the user may have closed the mailbox before the answer
        // Draws the tab that is open now, which needn't be the one that was asked for.
        ResetList();
    }));
}

void GiftBox::ResetList() {
    const bool gifts = toggleButtonArr.at(Gifts)->IsOn();
    changed.Renew();
    // Both lists are always filled, the one of the closed tab with no rows, which hides all of its
    // parts.
    ShowPost(giftList, gifts ? Data::GiftBox.list : Data::Rows<Data::GiftInfo>(), changed);
    ShowPost(mailList, gifts ? Data::Rows<Data::MailInfo>() : Data::MailBox.list, changed);
    const bool none = gifts ? Data::GiftBox.list.empty() : Data::MailBox.list.empty();
    SetShown(listView, !none);
    SetShown(empty, none);
}
