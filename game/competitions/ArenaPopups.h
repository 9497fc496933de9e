/// The arena's small popups: its rules, what the week's places are worth, last week's reward, and the club's tier.
#pragma once

#include "engine/canvas/Controls.h"
#include "game/core/PopUpController.h"
#include "game/records/Dual.h"

class PopupArenaInfo : public PopUpController {
    void Shown() override;

    std::vector<Ref<Text>> rules;

    NAMES(PopupArenaInfo, rules)
};

/// A band of places, and what it is worth.
class PopupArenaInfoPanel : public Component {
public:
    void Init(const VX::Data::DualSeasonRewardTable& band);
    /// Marks this band if the user's club stands in it now.
    void Mark(int rank);

private:
    int from = 0, to = 0;

    Ref<Image> rankImg, rewardImg;
    Ref<Text> rankText, rankInfoText, rewardCountText;

    NAMES(PopupArenaInfoPanel, rankImg, rewardImg, rankText, rankInfoText, rewardCountText)
};

class PopupArenaInfoReward : public PopUpController {
public:
    void Init();

private:
    void GetMyData();

    std::vector<Ref<PopupArenaInfoPanel>> infoPanelList;

    NAMES(PopupArenaInfoReward, infoPanelList)
};

/// Shows last week's reward. The server has granted it already, so the claim only shows where it goes.
class PopupUserRankReward : public PopUpController {
public:
    void Init();
    void OnClaimReward();
    /// The back key claims the reward as well.
    void OnClose() override { OnClaimReward(); }

private:
    Ref<Text> rankingText, rewardCountText;
    Ref<Image> rewardImg;

    NAMES(PopupUserRankReward, rankingText, rewardCountText, rewardImg, OnClaimReward)
};

class PopupUserArenaTier : public PopUpController {
public:
    void Init();

private:
    Ref<Image> tierImage;
    Ref<Text> flagCountText;

    NAMES(PopupUserArenaTier, tierImage, flagCountText)
};
