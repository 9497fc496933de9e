/*
 * Each Init method turns the present state of one boost into a Boost record, and Show fills the
 * one popup with it. The button runs whatever function that record brought along: it acts on the
 * play tab, asks the server, or plays an advert first. Where there is a time to wait for, a
 * countdown calls the same Init method again, which works out count and price afresh. All boosts
 * share that countdown and the stored function, so only the boost shown last has a say.
 */
#include "game/match_screens/PopupAuto.h"

#include "game/api/Account.h"
#include "game/api/AdReward.h"
#include "game/core/GameInfo.h"
#include "game/lobby/MainUIManager.h"
#include "game/match_screens/PanelIngame.h"
#include "game/match_screens/PlayPage.h"
#include "game/people/MatchTexts.h"
#include "game/records/AdReward.h"
#include "game/shop/PassOffers.h"

using VX::Data::AdReward;
namespace Api = VX::Http;

namespace {

void Log(const char* event) { Api::Account::EventLog(event, Api::Account::bSendUser); }
bool IsAhead(const LocalTime& time) { return time.Remaining() > 0; }
// A time that isn't Known hasn't come either; otherwise uses would be given back without any date
// for them.
bool HasCome(const LocalTime& time) { return time.state == LocalTime::Known && !IsAhead(time); }

}  // namespace

void PopupAuto::Show(const Boost& boost) {
    // Ends the wait of the boost shown before, which would otherwise open itself over this one.
    countdown.Renew();
    imgIcon->SetPicture(boost.icon);
    txtTitle->Set(MatchTexts::Main(boost.title));
    txtMsg->Set(MatchTexts::Main(boost.text));
    txtCount->Set(boost.count);
    SetShown(Ref<Object>(txtCount->object().Parent()), !boost.count.empty());
    panelUseClutchTime->SetActive(boost.price == Price::Nothing);
    panelUse->SetActive(boost.price == Price::Advert);
    panelTimer->SetActive(boost.price == Price::Wait);
    btnUse->SetInteractable(boost.price != Price::Wait);
    // Hidden for every boost; InitClutchTime shows it again after this call when it needs it.
    SetShown(Ref<Object>(txtTimerClutch->object().Parent()), false);
    SetShown(battlePassAd, BoxBattlepassAds::IsWanted());
    callback = boost.use;
    // A countdown or a watched advert may call this while the popup is open; then only its
    // contents change.
    if (!IsOpen()) OpenPopup();
}

void PopupAuto::WaitFor(const Ref<Text>& text, const LocalTime& end, void (PopupAuto::*open)()) {
    kuUtil::Timer(
        text, end, "{0}",
        [self = Ref(this), open] {
            if (self) (self.Get()->*open)();
        },
        countdown, 3);
}

void PopupAuto::OnUse() {
    // Runs a copy, since the use may lead back to Show, which replaces the callback while it is
    // still running.
    if (const auto use = callback) use();
}

void PopupAuto::WatchAd(std::function<void()> ask) { Find<MainUIManager>()->WatchAd(std::move(ask), false); }

// ---------------------------------------------------------------- Auto skill

void PopupAuto::InitAutoSkill() {
    Show({"robot", "MENU_SUB_014", "DES_POP_AUTOSKILL_001", "", Price::Nothing, [this] {
              Tab().EnableAutoSkill();
              ClosePopup();
          }});
}

// ---------------------------------------------------------------- Speed-up

/// A free one simply begins. The uses may have come back while this was closed, as the server will say with its next
/// answer.
void PopupAuto::InitSpeedUp() {
    const auto done = [](bool advert) {
        return Bind(&Tab(), [advert](int errorCode) {
            if (errorCode > 0) return;
            Tab().InitSpeedUp();
            Log("SPEEDUP_USE");
            if (advert) Log("SPEEDUP_ADS");
        });
    };
    if (AdReward.speedUpFree > 0) return Api::AdReward::UseFreeSpeedUp(done(false));
    if (AdReward.speedUpCount == 0 && HasCome(AdReward.speedUpCoolTime)) AdReward.speedUpCount = AdReward.speedUpAdMax;
    // Waits only when no use is left and the time is still ahead. With none left and no known
    // time, the advert is offered.
    const bool wait = AdReward.speedUpCount == 0 && IsAhead(AdReward.speedUpCoolTime);
    Show({"bolt", "MENU_SUB_015", "DES_POP_AUTOSKILL_002",
          Format("{0} / {1}", AdReward.speedUpCount, AdReward.speedUpAdMax), wait ? Price::Wait : Price::Advert,
          [=, this] {
              // The request goes out even if the popup has gone during the advert; only closing
              // needs it.
              WatchAd([=, self = Ref(this)] {
                  Api::AdReward::WatchAdSpeedUp(done(true));
                  if (self) self->ClosePopup();
              });
          }});
    // Has to follow Show, which renews the countdown and would end this wait at once.
    if (wait) WaitFor(txtTimer, AdReward.speedUpCoolTime, &PopupAuto::InitSpeedUp);
}

// ---------------------------------------------------------------- Stamina

void PopupAuto::InitStaminaBoost() {
    const LocalTime& ready = Tab().staminaReady;
    const bool wait = IsAhead(ready);
    Show({"battery", "MENU_SUB_003", "DES_POP_AUTOSKILL_003", "", wait ? Price::Wait : Price::Nothing, [this] {
              ClosePopup();
              Tab().StaminaBoost();
          }});
    if (wait) WaitFor(txtTimer, ready, &PopupAuto::InitStaminaBoost);
}

// ---------------------------------------------------------------- Clutch time

/// Here, too, uses may have come back while the popup was closed.
void PopupAuto::InitClutchTime() {
    if (HasCome(AdReward.clutchCoolTime)) {
        AdReward.clutchCount = AdReward.clutchMax;
        AdReward.clutchWatchAd = 0;
    }
    const int count = AdReward.clutchCount;
    const bool watched = AdReward.clutchWatchAd != 0, ahead = IsAhead(AdReward.clutchCoolTime);
    // Uses left cost nothing, whatever the time. With none left, the first advert can be watched
    // although the time is still ahead; once one has been watched, the user waits.
    const Price price = count > 0 ? Price::Nothing : watched && ahead ? Price::Wait : Price::Advert;
    Show({"clock", "INFOTEXT_CLUTCH_004", "INFOTEXT_CLUTCH_002", Format("{0} / {1}", count, AdReward.clutchMax), price,
          [=, this] {
              // With no use left the button only plays the advert. When the server has granted it,
              // the popup is filled anew, and the user taps again to jump.
              if (count <= 0)
                  return WatchAd([self = Ref(this)] {
                      Api::AdReward::WatchAdClutchTime(Bind(self.Get(), [self](int errorCode) {
                          if (errorCode > 0) return;
                          self->InitClutchTime();
                          Log("CLUTCH_ADS");
                      }));
                  });
              // Both tests come before the request, so that no use is asked for when the match
              // can't jump.
              if (!GameInfo::IsPlaying())
                  return Find<MainUIManager>()->OpenPopupMessage(MatchTexts::Main("CLUTCH_FAIL_01"), {}, true);
              if (!Tab().IsClutchTimeOpen()) {  // the match has gone on while the user was reading
                  ClosePopup();
                  return Tab().OnActivePopUp();
              }
              Api::AdReward::UseClutchTime(Bind(this, [this](int errorCode) {
                  if (errorCode > 0) return;
                  Tab().ClutchTime();
                  Tab().Get<PanelIngame>().HideBanners();
                  ClosePopup();
                  Log("CLUTCH_USE");
              }));
          }});
    // No countdown without a time ahead, nor while uses are left and no advert has been watched.
    // With a count of 0 and no advert watched, the time runs in the clutch text beside the offer;
    // after an advert it runs in the waiting panel.
    if (!ahead || (count > 0 && !watched)) return;
    SetShown(Ref<Object>(txtTimerClutch->object().Parent()), price != Price::Wait);
    WaitFor(price == Price::Wait ? txtTimer : txtTimerClutch, AdReward.clutchCoolTime, &PopupAuto::InitClutchTime);
}
