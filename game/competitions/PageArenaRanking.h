/// The clubs with the most flags, this week and last. The row of the user's club takes the place of the lobby's tabs.
#pragma once

#include "game/competitions/PagedRanking.h"

class PageArenaRanking : public Component {
public:
    void OnClickRankingButton(bool on);
    void OnClickLastRankingButton(bool on);
    void OnClickBackButton();

private:
    void Created() override;
    void Shown() override;
    void Hidden() override;
    void Open(const PagedRanking::Source& week);

    PagedRanking ranking;

    Ref<Text> daysText, notText;
    Ref<Toggle> rankingButton, lastSeasonButton;
    Ref<Scroll> scrollRect;
    Ref<Object> row, nobody;
    Ref<class ArenaPanel> myArenaRankingPanel;

    NAMES(PageArenaRanking, daysText, rankingButton, lastSeasonButton, scrollRect, row, nobody, notText,
          myArenaRankingPanel, OnClickRankingButton, OnClickLastRankingButton, OnClickBackButton)
};
