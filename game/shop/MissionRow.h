/// What all lists of missions have in common: a row tells what to do, how far that is and what it pays, and its button
/// takes the reward.
#pragma once

#include "engine/canvas/Controls.h"
#include "game/api/HttpRequest.h"
#include "game/records/Missions.h"
#include "game/records/Reward.h"

class MissionRow : public Component {
public:
    void OnGetRewardRelease();

    /// The row or popup that has asked the server for a reward. Presses for another one are ignored until that reward
    /// has been shown.
    static inline Ref<Component> claiming;
    /// Shows the mission as the records have it now.
    virtual void Refill() = 0;

protected:
    void Show(const std::string& title, int counter, int target, const VX::Data::RewardInfo& pays, bool taken);
    virtual void Claim(VX::Http::HttpResponseCallback answered) = 0;
    /// The reward is on its way to its counter: calls `Finish` when the row may change.
    virtual void Granted();
    /// Lets the next reward be claimed.
    void Finish();

    Ref<Text> titleTxt, gaugeTxt, rewardTxt, getTxt;
    Ref<Image> gaugeImg, imgRewardIcon;
    Ref<Button> getButton;
    Ref<Object> progress, checkImg;  // the tick of a reward that was taken

private:
    VX::Data::RewardInfo reward;

    NAMES(MissionRow, titleTxt, gaugeTxt, rewardTxt, getTxt, gaugeImg, imgRewardIcon, getButton, progress, checkImg,
          OnGetRewardRelease)
};

/// A mission of the league, or of a club's first days.
class SeasonMissionRow : public MissionRow {
public:
    void SetInfo(std::shared_ptr<VX::Data::MissionInfo> mission);
    void Refill() override {
        if (info) SetInfo(info);  // else the list is still being asked for
    }

protected:
    using Request = std::function<void(int missionId, VX::Http::HttpResponseCallback callback)>;
    SeasonMissionRow(const char* title, Request request) : title(title), request(std::move(request)) {}

private:
    void Claim(VX::Http::HttpResponseCallback answered) override { request(info->id, std::move(answered)); }

    const char* title;  // its text, by the mission's type
    Request request;
    std::shared_ptr<VX::Data::MissionInfo> info;
};
