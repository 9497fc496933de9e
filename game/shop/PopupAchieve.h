/// All badges with what is still missing. Up to three of the earned ones go on show.
#pragma once

#include "engine/canvas/Controls.h"
#include "game/core/PopUpController.h"
#include "game/records/Badge.h"

class AchieveBox : public Component {
public:
    void Init(const VX::Data::BadgeInfo& badge, bool chosen);
    void OnSelect();

private:
    int id = 0;
    Ref<Image> achieveImg, selectedImg, gaugeImg;
    Ref<Text> achieveNameText, achieveDescText, selectedText, gaugeText;
    Ref<Object> gaugeObject, checkObject;

    NAMES(AchieveBox, achieveImg, selectedImg, gaugeImg, achieveNameText, achieveDescText, selectedText, gaugeText,
          gaugeObject, checkObject, OnSelect)
};

class PopupAchieve : public PopUpController {
public:
    /// Puts a badge among the chosen ones or takes it away. Where there are three, the least of them makes room.
    void SelectingBadge(int id);
    /// Sends the choice, unless there is still room for an earned badge.
    void OnClose() override;

private:
    void Shown() override;
    void Draw();
    int MaxCount() const;

    std::vector<int> selectingList;  // the higher a badge's number, the more it is worth
    std::vector<Ref<AchieveBox>> list;
    Ref<Text> txtSelectingCount;

    NAMES(PopupAchieve, list, txtSelectingCount)
};
