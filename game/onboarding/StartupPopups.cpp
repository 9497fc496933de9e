/*
 * Drives the popups and signs that the title puts before the user. The title's methods open them
 * and hand over what should happen next, with plain messages and yes-no questions sharing
 * `msgPopup`. The maintenance popup checks its own countdown in each step, and the shade follows
 * the front popup in each frame.
 */
#include "game/onboarding/StartupPopups.h"

#include "engine/core/Loop.h"
#include "engine/services/Desktop.h"
#include "engine/services/Preferences.h"
#include "game/api/Account.h"
#include "game/api/NetworkManager.h"
#include "game/core/kuJsonTable.h"
#include "game/onboarding/Title.h"
#include "game/records/Account.h"

// ---- Terms

void PopupServiceAgreement::Open(std::function<void()> accepted) {
    // Both marks must start cleared, because `OnToggle` closes the popup as soon as it finds both
    // set.
    toggleServiceAgreement->SetSilently(false);
    togglePrivacyPolicyAgreement->SetSilently(false);
    OpenPopup(std::move(accepted));
}

void PopupServiceAgreement::OnAcceptBoth() {
    for (const Ref<Toggle>& toggle : {toggleServiceAgreement, togglePrivacyPolicyAgreement})
        if (!toggle->IsOn()) toggle->Set(true);
}

void PopupServiceAgreement::OnToggle(bool on, const char* event) {
    if (on) VX::Http::Account::EventLog(event, VX::Http::Account::bUnique);
    if (!toggleServiceAgreement->IsOn() || !togglePrivacyPolicyAgreement->IsOn()) return;
    AfterReal(0.1f, [self = Ref(this)] {  // so that the second mark is seen
        if (self) self->OnClose();
    });
}

// The acceptance is saved only in the callback, so a user who quits before that is asked again.
void Title::ShowServiceAgreement(std::function<void()> next) {
    if (Preferences::Int("ServiceAgreement") != 0) return next();
    popupServiceAgreement->Open([next = std::move(next)] {
        Preferences::Set("ServiceAgreement", 1);
        next();
    });
}

// ---- Maintenance

void MaintenancePopup::SetInfo(const std::string& serverTime) {
    const bool blocked = VX::Http::HttpRequest::_serviceState == 2;
    timeTo = LocalTime::FromServer(serverTime);
    const bool known = timeTo.state == LocalTime::Known;
    messageTxt->Set(known ? kuJsonTable::getLocalData("Account_Lang", blocked ? "MAINTENANCE_2" : "MAINTENANCE_1")
                          : kuJsonTable::getLocalData("OS_error_Lang", ErrorCode::Maintenance));
    panelTime->SetActive(known);
    // `FixedStep` needs an end to count to even when no time is shown.
    if (!known) timeTo = LocalTime::Now(60);
}

void MaintenancePopup::FixedStep() {
    if (timeTo.Passed()) {
        // Stops the steps first, so that the restart is asked for only once.
        SetEnabled(false);
        return NetworkManager::RestartClient();
    }
    // With 3725 seconds left this gives 1, 2 and 5, and the text shows 1 hour and 2 minutes. With
    // 125 it shows 2 minutes and 5 seconds.
    const int left = int(timeTo.Remaining()), hours = left / 3600, minutes = left / 60 % 60, seconds = left % 60;
    const auto text = [](const char* key, auto... values) {
        return kuJsonTable::getLocalFormatData("Main_Lang", key, values...);
    };
    remainTimeTxt->Set(hours > 0     ? text("TIMER_H_M", hours, minutes)
                       : minutes > 0 ? text("TIMER_M_S", minutes, seconds)
                                     : text("TIMER_S", seconds));
}

void Title::OpenPopupMaintenance(const std::string& timeTo) {
    maintenancePopup->OpenPopup();
    maintenancePopup->SetInfo(timeTo);
}

// ---- The others

void PopupUserBlock::Shown() { txtCSCode->Set("CS CODE : " + std::string(VX::Data::Account.lastCSCode)); }

void Title::OnVersionUpdate() {
    Desktop::OpenStore();
    ShowLoading();
    AfterReal(1, NetworkManager::RestartClient);
}

void Title::OpenPopupMessage(const std::string& text, std::function<void()> ok) {
    msgPopup->Open();
    msgPopup->SetInfo(text, MessagePopup::Ok, std::move(ok));
}

void Title::OpenPopupMessageYesNo(const std::string& text, std::function<void()> yes, std::function<void()> no) {
    msgPopup->Open();
    msgPopup->SetInfo(text, MessagePopup::YesNo, std::move(yes), std::move(no));
}

Routine TitleLoadingText::Dots() {
    // Runs through 1, 2, 3 and back to 1, as 3 % 3 + 1 is 1.
    for (int dots = 1;; dots = dots % 3 + 1) {
        text->Set(kuJsonTable::getLocalData("Main_Lang", "LOADING") + std::string(size_t(dots), '.'));
        co_await Seconds(0.4f);
    }
}

void PopupShade::Frame() {
    const bool wanted = PopUpController::IsAnyOpen();
    if (const Ref<PopUpController>& front = PopUpController::curOpenPopup) {
        const int place = front->object().SiblingIndex(), own = object().SiblingIndex();
        // The shade belongs right behind the popup. Taking it out from below moves the popup down
        // by one: from 2, with the popup at 5, it goes to 4. From above, at 7, it takes 5 and
        // pushes the popup to 6.
        if (own != place - 1) object().SetSiblingIndex(own < place ? place - 1 : place);
    }
    const float alpha = shade->Alpha(), goal = wanted ? 1 : 0;
    // A full fade takes a sixth of a second in real time, whatever the game's clock does.
    if (alpha != goal) shade->SetAlpha(std::clamp(alpha + (wanted ? 6 : -6) * Clock::realDelta, 0.f, 1.f));
    // The shade stays active while it fades out. `alpha` is the value before this frame's change,
    // so it is switched off one frame after reaching 0.
    if (shade->object().OwnActive() != (alpha > 0 || wanted)) shade->object().SetActive(alpha > 0 || wanted);
}
