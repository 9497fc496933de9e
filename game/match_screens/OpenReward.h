/// The box that some matches end with: a trunk springs open, then every reward turns up on its own card.
#pragma once

#include "engine/canvas/Controls.h"
#include "engine/core/Routine.h"
#include "game/lobby/RewardItem.h"

class OpenReward : public Component {
public:
    /// `boxId` 0: the cards alone, without a trunk.
    void Init(int boxId, std::vector<VX::Data::RewardInfo> rewards, std::function<void()> closed);
    void OnPlayAd();
    void OnClose();

private:
    void Shown() override;
    void Hidden() override;
    Routine Open(bool fromBox);
    void SpringOpen();
    void BtnAdvertise();

    std::vector<VX::Data::RewardInfo> list;
    std::function<void()> callback;
    Routine opening;
    float trunkSize = 1;

    Ref<Object> cheer, panelBox, panelReward, panelNext, btnAdvertise;
    Ref<Image> imgBoxTop, imgBoxBottom;
    Ref<Text> txtTitle, txtAdvertiseCount;
    std::vector<Ref<RewardItem>> listReward;

    NAMES(OpenReward, cheer, panelBox, panelReward, panelNext, btnAdvertise, imgBoxTop, imgBoxBottom, txtTitle,
          txtAdvertiseCount, listReward, OnPlayAd, OnClose)
};
