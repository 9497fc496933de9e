/// The day's missions, whose points fill a chest, and on a second tab the league's five.
#pragma once

#include "engine/core/Routine.h"
#include "game/core/PopUpController.h"
#include "game/shop/MissionRow.h"

/// The row of a daily mission.
class MissionList : public MissionRow {
public:
    void SetInfo(const VX::Data::DailyMissionInfo& mission);

private:
    void Claim(VX::Http::HttpResponseCallback answered) override;
    void Refill() override;
    void Granted() override;

    int myId = 0, myType = 0;
    Ref<Text> levelTxt, explainTxt, pointTxt;
    Ref<Element> pObj;  // from here the mission's points fly off

    NAMES(MissionList, levelTxt, explainTxt, pointTxt, pObj)
};

/// The row of a league mission.
class PopupLeagueMissionInfo : public SeasonMissionRow {
public:
    PopupLeagueMissionInfo();

private:
    NAMES(PopupLeagueMissionInfo)
};

/// The league's tab.
class PopupLeagueMission : public Component {
    void Shown() override;

    std::vector<Ref<PopupLeagueMissionInfo>> list;
    Ref<Image> trophyImg;
    Ref<Text> missionDescText;

    NAMES(PopupLeagueMission, list, trophyImg, missionDescText)
};

class DaliyMission : public PopUpController {
public:
    void DrawMissionList();
    void UpdateRedDot();
    /// Shows the league's missions instead of today's. Does nothing in the lowest league, which has none.
    void ShowLeague();
    /// Points that were just earned fly to their gauge. Calls back when the list may change.
    void AnimationGetP(glm::vec2 from, std::function<void()> done);

    // ---- Buttons
    void OnGetAllRewardRelease();
    /// Opens the chest.
    void OnGetPointReward();
    /// Explains the closed tab to a club whose league has no missions.
    void OnActivePopUp();

private:
    void Created() override;
    void Shown() override;
    void Hidden() override;
    void ShowPoints(int points);

    int myGaugeNum = 0;  // the points that the gauge shows
    Cancellation countdown;

    std::vector<Ref<MissionList>> list;
    Ref<Toggle> toggleDaily, toggleLeague;
    Ref<Object> redDotDaily, redDotLeague, InvisibleButton, dailyMissionObject, popupLeagueMission;
    Ref<Object> pToObj, pointToolTip;
    Ref<Image> pointGaugeImg;
    std::vector<Ref<Object>> pointParts;  // hidden once the chest is open: the bar, its unit and the lid
    Ref<Text> pointGaugeTxt, remainTimeTxt;
    Ref<Button> pointChest, rewardButton;

    NAMES(DaliyMission, list, toggleDaily, toggleLeague, redDotDaily, redDotLeague, InvisibleButton, dailyMissionObject,
          popupLeagueMission, pToObj, pointToolTip, pointGaugeImg, pointParts, pointGaugeTxt, remainTimeTxt, pointChest,
          rewardButton, DrawMissionList, OnGetAllRewardRelease, OnGetPointReward, OnActivePopUp)
};
