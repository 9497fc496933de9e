/// A club of the arena: as a rival to pick, or as a row of the ranking. It has the parts of both
/// and shows one half of them.
#pragma once

#include "engine/canvas/Controls.h"
#include "game/records/Dual.h"
#include "game/records/Ranking.h"

class ArenaPanel : public Component {
public:
    // ---- A rival, who can be chosen until he has been played against
    void InitPanel(const VX::Data::DualOpponentInfo& rival, std::function<void()> listener);
    void ButtonImgSetting(bool isSelect);
    void OnClick();
    int number = -1;

    // ---- A row of the ranking
    void InitRankingPanel(const VX::Data::RankingInfo& info);
    /// The user's own club, which may have no place yet.
    void InitMyRankingPanel(const std::shared_ptr<VX::Data::RankingInfo>& info);

private:
    void IsWinUpdate(int result);
    void RankImgUpdate(int rank);

    std::function<void()> listener;
    bool isLock = false;

    Ref<Object> arenaPanel, lockImgObj;
    Ref<Image> panelRank_Img, emblemImg, rewardImg;
    Ref<Text> levelText, nickText, rewardNameText, rewardCountText, ovrValueText, lockText;
    Ref<Button> selectButton;
    Ref<Element> stamp;

    Ref<Object> arenaRankingPanel, achieveGroupObject;
    Ref<Image> rankingPanelImg, rankImg, rankImg_4_200, rankingemblemImg, rankingTierIcon;
    Ref<Text> rankText, rankText_4_200, rankingLevelText, leagueText, rankingNickText, flagCountText;
    std::vector<Ref<Image>> rankingBadgeSlotImg;

    NAMES(ArenaPanel, arenaPanel, lockImgObj, panelRank_Img, emblemImg, rewardImg, levelText, nickText, rewardNameText,
          rewardCountText, ovrValueText, lockText, selectButton, stamp, arenaRankingPanel, achieveGroupObject,
          rankingPanelImg, rankImg, rankImg_4_200, rankingemblemImg, rankingTierIcon, rankText, rankText_4_200,
          rankingLevelText, leagueText, rankingNickText, flagCountText, rankingBadgeSlotImg, OnClick)
};
