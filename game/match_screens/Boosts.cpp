// The four boosts of a match, each a button of the display that PopupAuto explains first.

#include "engine/core/Loop.h"
#include "engine/services/Preferences.h"
#include "game/api/AdReward.h"
#include "game/core/GameProperty.h"
#include "game/core/Known.h"
#include "game/core/kuJsonTable.h"
#include "game/core/kuUtil.h"
#include "game/court_player/Player.h"
#include "game/lobby/GameSoundController.h"
#include "game/lobby/MainUIManager.h"
#include "game/match/IngameInfo.h"
#include "game/match/PosetionManager.h"
#include "game/match_screens/CourtLabels.h"
#include "game/match_screens/PanelIngame.h"
#include "game/match_screens/PlayPage.h"
#include "game/match_screens/PopupAuto.h"
#include "game/people/MatchTexts.h"
#include "game/records/AdReward.h"
#include "game/records/Missions.h"

namespace {
constexpr const char* autoSkillIsOn = "AUTO_SKILL";
constexpr double staminaRest = 1800;  // seconds from one use to the next
Stored<std::string> staminaReadyAt{"STAMINA_READY"};
Stored<bool> knowsClutchTime{"POPTIP_CLUTCH"};

PopupAuto& Popup() { return Find<MainUIManager>()->Get<PopupAuto>(); }
}  // namespace

/// Takes the place of a countdown that was begun before.
void PlayPage::CountDown(const Ref<Text>& text, const LocalTime& end, Cancellation& old,
                         std::function<void()> callback) {
    old.Renew();
    kuUtil::Timer(text, end, "{0}", std::move(callback), old);
}

// ---------------------------------------------------------------- Auto skill

void PlayPage::OnAutoSkill() {
    if (Find<IngameInfo>()->me.bAutoSkill) return DisableAutoSkill();
    Popup().InitAutoSkill();
}

void PlayPage::EnableAutoSkill() {
    Preferences::Set(autoSkillIsOn, 1);
    InitAutoSkill();
    ShowFor(Get<PanelIngame>().hiddenBtn002Text, 4);
    VX::Data::Count(deeds::autoSkill);
}

void PlayPage::DisableAutoSkill() {
    Preferences::Delete(autoSkillIsOn);
    InitAutoSkill();
    SetShown(Get<PanelIngame>().hiddenBtn002Text, false);
}

void PlayPage::InitAutoSkill() {
    PlayInfo& me = Find<IngameInfo>()->me;
    me.bAutoSkill = Preferences::Has(autoSkillIsOn);
    SetShown(activeAutoSkill, me.bAutoSkill);
    me.UpdateSkillArrow();
}

// ---------------------------------------------------------------- Speed-up

/// While time is left, the user switches it off and on again.
void PlayPage::OnSpeedUp() {
    const auto& boosts = VX::Data::AdReward;
    if (!boosts.HasSpeedUp()) return Popup().InitSpeedUp();
    SwitchSpeedUp(!boosts.IsSpedUp());
}

/// The user sees the change at once; the server keeps the time.
void PlayPage::SwitchSpeedUp(bool on) {
    auto& boosts = VX::Data::AdReward;
    if (!boosts.HasSpeedUp() || on == boosts.IsSpedUp()) return;
    const double left = on ? boosts.speedUpKept : boosts.speedUpEndTime.Remaining();
    boosts.speedUpKept = on ? 0 : int(left);
    boosts.speedUpEndTime = LocalTime::Now(on ? left : 0);
    InitSpeedUp();
    VX::Http::AdReward::SwitchSpeedUp(on, Bind(this, &PlayPage::InitSpeedUp));
}

void PlayPage::InitSpeedUp() {
    const auto& boosts = VX::Data::AdReward;
    const bool left = boosts.HasSpeedUp(), active = boosts.IsSpedUp();
    if (active)
        CountDown(txtTimerSpeedUp, boosts.speedUpEndTime, speedUp, [self = Ref(this)] {
            if (self) self->InitSpeedUp();
        });
    else
        speedUp.Cancel();
    if (left && !active) txtTimerSpeedUp->Set(kuJsonTable::getLocalTimeFormat(boosts.speedUpKept, false, 2));
    SetShown(txtTimerSpeedUp, left && Known::Has(Known::Adverts));  // until then nothing makes it longer
    SetShown(activeSpeedUp, active);
    SetShown(Get<PanelIngame>().speedUPArrow, active);
    if (!active) SetShown(Get<PanelIngame>().speedUpStillOn, false);
    SpeedUpTimeScale(active);
    if (GameInfo::IsPlaying()) Clock::scale *= GameInfo::Property()->matchPace;
}

/// Under an advert the game stands still, whatever begins or ends meanwhile; this is called again when the advert
/// closes.
void PlayPage::SpeedUpTimeScale(bool active) {
    if (Clock::scale == 0) return;
    const GameProperty* property = GameInfo::Property();
    const float usual = !property ? 2 : property->useTest ? property->testTimeScale : property->baseTimeScale;
    constexpr float faster = 1.5f;
    Clock::scale = active ? usual * faster : usual;
}

// ---------------------------------------------------------------- Stamina

void PlayPage::OnStaminaBoost() {
    if (GameInfo::IsPlaying() && Find<IngameInfo>()->me.IsFresh()) return ShowFor(nobodyIsTired, 2);  // a waste
    Popup().InitStaminaBoost();
}

bool PlayPage::HasStaminaBoost() const {
    return btnStaminaBoost->object().Active() && !activeStaminaBoost->OwnActive();
}

void PlayPage::StaminaBoost() {
    constexpr float boost = 1 / 3.f;  // so that it matters when the user uses it
    PlayInfo& me = Find<IngameInfo>()->me;
    staminaReady = LocalTime::Now(staminaRest);
    staminaReadyAt = staminaReady.Text();
    RunStaminaBoost();
    if (GameInfo::IsPlaying()) me.Recharge(boost);
}

void PlayPage::RunStaminaBoost() {
    const auto show = [self = Ref(this)](bool active) {
        if (auto* match = Find<IngameInfo>()) match->me.bStaminaBoost = active;
        if (!self) return;
        SetShown(self->txtTimerStaminaBoost, active);
        SetShown(self->activeStaminaBoost, active);
    };
    show(true);
    CountDown(txtTimerStaminaBoost, staminaReady, staminaBoost, [show] { show(false); });
}

void PlayPage::ResumeStaminaBoost() {
    const double left = LocalTime(std::string(staminaReadyAt)).Remaining();
    staminaReady = LocalTime::Now(std::min(left, staminaRest));  // the device's clock may have been set back
    if (staminaReady.Remaining() > 0) RunStaminaBoost();
}

// ---------------------------------------------------------------- Clutch time

void PlayPage::OnClutchTime() {
    if (IsClutchTimeOpen()) {  // the user needs no tip any more
        knowsClutchTime = true;
        popTip_Clutch->SetActive(false);
    }
    Popup().InitClutchTime();
}

void PlayPage::OnActivePopUp() { ShowFor(hiddenBtn001Text, 2); }

void PlayPage::ClutchTimeBtn(bool active) {
    btnClutch->SetInteractable(active);
    SetShown(InvisibleClutchButton, !active);
    SetShown(alarmClutch, active);
    if (!active) SetShown(popTip_Clutch, false);
    toldOfClutchTime = false;
}

void PlayPage::TellOfClutchTime() {
    constexpr int secondHalf = 3, safe = 10;
    const bool decided = IngameInfo::quater >= secondHalf && std::abs(Match().Lead()) >= safe;
    const bool first = UserInfo::PlayCount == 0;  // the user should see the day's first match
    const bool mayTell = !first && Known::Has(Known::ClutchTime) && !knowsClutchTime && IsClutchTimeOpen();
    if (decided && mayTell && !std::exchange(toldOfClutchTime, true)) ShowFor(popTip_Clutch, 5);
}

void PlayPage::CheckClutchTimeBtn() {
    constexpr int fewest = 15;  // possessions that are still worth it
    const int left = IngameInfo::totalPosetion - IngameInfo::posetion;
    if (IsClutchTimeOpen() && IngameInfo::quater >= GameProperty::maxQuater && left < fewest) ClutchTimeBtn(false);
    TellOfClutchTime();
}

void PlayPage::ClutchTime() {
    if (!GameInfo::IsPlaying()) return;  // the answer may come after the last whistle
    ClutchTimeBtn(false);
    Find<PosetionManager>()->bClutchTime = true;
    Get<PanelIngame>().BeginClutchTime();
    PanelClutchTime& page = Get<PanelClutchTime>();
    page.object().SetActive(true);
    page.WaitForPosetionsEnd();

    if (auto* sounds = Find<GameSoundController>()) sounds->SetClutchTime(true);
    VX::Data::Count(deeds::clutch);
}
