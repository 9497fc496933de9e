/// The club has reached a new level: the number shouts, then what it pays and what it opens.
#pragma once

#include "engine/canvas/Element.h"
#include "engine/core/Routine.h"
#include "game/lobby/RewardItem.h"

/// Something that the level brings, on a line that ticks itself off.
class LvupRewardInfo : public Component {
public:
    /// Leaves its place empty.
    void Hide();
    void Appear();

private:
    Ref<Object> ani;

    NAMES(LvupRewardInfo, ani)
};

/// Something that can be used from now on.
class LevelupUnlockContents : public Component {
public:
    void Show(const std::string& picture, const std::string& name, const std::string& kind);

private:
    Ref<Image> UnlockImage;
    Ref<Text> txtUnlockName, txtUnlockText;

    NAMES(LevelupUnlockContents, UnlockImage, txtUnlockName, txtUnlockText)
};

class PageLevelUp : public Component {
public:
    /// Shows what a small box holds, too: then the box needs no page of its own.
    void Open(std::function<void()> closed, const std::vector<VX::Data::RewardInfo>& box = {});
    bool HasRoomFor(const std::vector<VX::Data::RewardInfo>& box) const { return box.size() <= listReward.size(); }
    void OnClose();

private:
    void Shown() override;
    void Hidden() override;
    Routine Celebrate();
    void ShowUnlocked(int level);
    /// Only `count` of the cards are used.
    void ShowCards(size_t count);

    std::function<void()> callback;
    std::vector<VX::Data::RewardInfo> rewards;

    Ref<Text> lvUpText, txtLevel, txtDesc, txtLvupRewardDollar;
    Ref<Image> imgLvupRewardDollar;
    Ref<Object> cheer, panelUnlock, panelBox, panelGifts, tapToContinue;
    std::vector<Ref<RewardItem>> listReward;
    std::vector<Ref<LvupRewardInfo>> lvupRewardList;
    std::vector<Ref<LevelupUnlockContents>> lvupUnlockContents;

    NAMES(PageLevelUp, lvUpText, txtLevel, txtDesc, txtLvupRewardDollar, imgLvupRewardDollar, cheer, panelUnlock,
          panelBox, panelGifts, tapToContinue, listReward, lvupRewardList, lvupUnlockContents, OnClose)
};
