/*
 * Lists the daily and the league's missions and hands out their rewards, singly or all at once,
 * along with a chest for the points that daily missions bring. The rows and both buttons of the
 * popup follow the same path: send a request, let the answer update the record, play the
 * animation, then redraw from the record. MissionRow::claiming is shared between the popup's two
 * buttons, so that one claim ends before the next begins. myGaugeNum holds the points on display,
 * which can lag behind the record while stars fly.
 */
#include "game/shop/DaliyMission.h"

#include "game/api/Missions.h"
#include "game/core/GameLook.h"
#include "game/core/kuJsonTable.h"
#include "game/core/kuUtil.h"
#include "game/core/Rewards.h"
#include "game/core/ScreenParts.h"
#include "game/lobby/MainUIManager.h"
#include "game/records/League.h"
#include "game/shop/PopupBuyChipResult.h"
#include "game/shop/RewardIcons.h"

namespace Data = VX::Data;

namespace {

// For texts without a number in them, the default 0 is passed along.
std::string Words(const std::string& key, int number = 0) {
    return kuJsonTable::getLocalFormatData("Mission_Lang", key, number);
}

}  // namespace

// ---------------------------------------------------------------- One of the day's

void MissionList::SetInfo(const Data::DailyMissionInfo& mission) {
    myId = mission.id, myType = mission.mission_type;
    // Finished means that the goal is met, while done also removes the button. Between the two,
    // the icon is at full strength, the count is hidden and the reward can be fetched.
    const bool finished = mission.counter >= mission.num;
    Show(Words(Format("DAILY_{0:D3}", mission.mission_type)), mission.counter, mission.num,
         {mission.reward_type, mission.reward_num}, mission.done);
    // The mission type is padded to three digits: type 7 reads DAILY_007 for the title and
    // DAILY_M_007 for the explanation.
    explainTxt->Set(Words(Format("DAILY_M_{0:D3}", mission.mission_type), mission.num));
    levelTxt->Set(Format("Lv{0}", mission.mission_lv));
    pointTxt->Set(std::to_string(mission.point));
    imgRewardIcon->SetAlpha(finished ? 1 : 0.6f);
    SetShown(gaugeTxt, !finished);
    SetShown(getButton, !mission.done);
}

void MissionList::Claim(VX::Http::HttpResponseCallback answered) {
    VX::Http::DailyMission::GainDailyMissionReward(myId, std::move(answered));
}

/// The mission stays in this row, even when its next level has come, so that the user's next tap doesn't hit another
/// mission.
void MissionList::Refill() {
    // Looks up by type, as the id may differ at the next level; SetInfo then stores the new id for
    // the next Claim. Without a mission of that type the row stays as it is.
    if (const auto mission = Data::DailyMission.GetByType(myType)) SetInfo(*mission);
}

void MissionList::Granted() {
    // Finish waits for the points to arrive, or runs at once if the popup has been closed
    // meanwhile.
    Hub().Get<DaliyMission>().AnimationGetP(pObj->Middle(), [this] { Finish(); });
}

// ---------------------------------------------------------------- The league's

PopupLeagueMissionInfo::PopupLeagueMissionInfo()
    : SeasonMissionRow("LEAGUE_MISSION_{0:D3}", VX::Http::LeagueMission::GainMissionReward) {}

void PopupLeagueMission::Shown() {
    trophyImg->SetPicture(GameLook::Trophy(Data::League.league));
    missionDescText->Set(Words("LEAGUE_MISSION_DESC_001", Data::League.league));
    ShowRows(list, Data::LeagueMission.list, [](auto& row, const auto& mission) { row.SetInfo(mission); });
}

// ---------------------------------------------------------------- The popup

void DaliyMission::Created() {
    Object* tip = pointToolTip.Get();
    Sequence().Then(MoveBy(tip, {0, -20, 0}, 0.5f)).Loops(-1, true).Real().Owner(tip);
}

void DaliyMission::Shown() {
    constexpr int lowest = 6;  // has no missions of its own
    const bool closed = Data::League.league == lowest;
    // The daily tab is chosen before the league's toggle is disabled, so a user whose league tab
    // was open isn't stuck on it.
    if (closed) toggleDaily->Set(true);
    toggleLeague->SetInteractable(!closed);
    InvisibleButton->SetActive(closed);

    // Brings the record up to date before the points and the list are drawn from it.
    Data::DailyMission.UpdateMissionState();
    ShowPoints(Data::DailyMission.point);
    DrawMissionList();
    countdown.Renew();
    kuUtil::Timer(remainTimeTxt, Data::DailyMission.remainTime,
                  kuJsonTable::getLocalData("Common_Lang", "REMAIN_TIME") + " : {0}", {}, countdown, 3);
}

void DaliyMission::Hidden() {
    countdown.Cancel();
    if (auto* hub = Find<MainUIManager>()) hub->UpdateAlarm();
}

/// Missions that can still be earned stand first.
void DaliyMission::DrawMissionList() {
    // Sorts a copy, so the record keeps its own order. False sorts before true: order ids 1 and 3
    // that are open come before id 2 that is done.
    auto missions = Data::DailyMission.list;
    std::ranges::stable_sort(missions, {}, [](const auto& one) { return std::pair(one->done, one->orderId); });
    ShowRows(list, missions, [](auto& row, const auto& mission) { row.SetInfo(*mission); });
    UpdateRedDot();
}

void DaliyMission::UpdateRedDot() {
    rewardButton->SetInteractable(Data::DailyMission.GetCompleteCount() > 0);
    MainUIManager::ShowDot(redDotDaily, Data::DailyMission.GetCompleteCount());
    MainUIManager::ShowDot(redDotLeague, Data::LeagueMission.GetAvailableRewardCount());
}

void DaliyMission::ShowLeague() {
    // Does nothing in the lowest league, where Shown has disabled the toggle.
    if (toggleLeague->Interactable()) toggleLeague->Set(true);
}

void DaliyMission::OnActivePopUp() {
    constexpr float seconds = 1.5f;  // the length of its animation
    MainUIManager::ShowOver("NotReadyLeague", seconds * Clock::scale);
}

// ---------------------------------------------------------------- Points

void DaliyMission::ShowPoints(int points) {
    myGaugeNum = points;
    const auto& missions = Data::DailyMission;
    // If 100 points are needed, the chest opens at 100 and not at 99, and once its reward is taken
    // it stays shut however many points follow.
    const bool full = !missions.pointRewardGained && myGaugeNum >= missions.pointRewardNeedValue;
    MainUIManager::SetGauge(*pointGaugeTxt, *pointGaugeImg, missions.pointRewardGained ? 0 : myGaugeNum,
                            missions.pointRewardNeedValue);
    for (const auto& part : pointParts) SetShown(part, !missions.pointRewardGained);
    // Must come after SetGauge, which is given the same text to fill.
    if (missions.pointRewardGained) pointGaugeTxt->Set(Words("ACQUISITION_COMPLETED"));
    pointToolTip->SetActive(full);
    pointChest->SetInteractable(full);
}

void DaliyMission::AnimationGetP(glm::vec2 from, std::function<void()> done) {
    // No animation could be seen, but the caller still relies on done to finish its claim.
    if (!object().Active()) return done();  // closed before the answer came
    Rewards::Fly("star", from, *pToObj, 1, [self = Ref(this)](bool) {
        if (!self) return;
        const auto show = [=](int64_t points) { self->ShowPoints(int(points)); };
        // Counts up from the points on display to those in the record, which the answer has
        // already raised. Each step goes through ShowPoints, so the chest becomes active as soon
        // as the goal is passed.
        PlayReal(Count(self.Get(), self->myGaugeNum, Data::DailyMission.point, 0.3f, show));
    });
    AfterReal(0.6f, [self = Ref(this), done = std::move(done)] {
        if (self) done();
    });
}

void DaliyMission::OnGetAllRewardRelease() {
    if (MissionRow::claiming) return;
    MissionRow::claiming = this;
    rewardButton->SetInteractable(false);
    VX::Http::DailyMission::GainAllDailyMissionReward(Bind(this, [this](int errorCode, const Json& reply) {
        // Ends the claim on both paths: at once after a failure, and after the points have flown
        // in on success. Drawing the list also decides whether the button becomes active again.
        const auto finish = [this] {
            MissionRow::claiming = nullptr;
            DrawMissionList();
        };
        if (errorCode > 0) return finish();
        const glm::vec2 from = rewardButton->Get<Element>()->Middle();
        // Only a currency that the reply holds in an amount above 0 flies to the top.
        for (const auto& [name, kind] : {std::pair("gem", Data::RewardType::Dollar), {"gold", Data::RewardType::Gold}})
            if (reply[name].Int() > 0) Hub().AnimationGet(kind, from, 5);
        Hub().UpdateAlarm();
        Data::Reward.Clear();
        AnimationGetP(from, finish);
    }));
}

void DaliyMission::OnGetPointReward() {
    if (MissionRow::claiming) return;
    MissionRow::claiming = this;
    pointChest->SetInteractable(false);
    VX::Http::DailyMission::GetDailyMissionPointReward(Bind(this, [this](int errorCode) {
        MissionRow::claiming = nullptr;
        // Sets the chest anew from the record: after a failure it can be tapped again, and once
        // the record says that the reward was gained, the gauge gives way to the text.
        ShowPoints(myGaugeNum);
        if (errorCode > 0) return TellDuringMatch(errorCode);
        Hub().TopUIFirstSetting();
        PopupBuyChipResult::OpenHat();
    }));
}
