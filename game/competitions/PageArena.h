/// The arena: six rivals to pick from, and the ways to the duel, the rankings and the weekly rewards.
#pragma once

#include "game/competitions/ArenaPanel.h"
#include "game/competitions/PageArenaGameStart.h"
#include "game/competitions/PageArenaRanking.h"
#include "game/lobby/LobbyTab.h"

class PageArena : public Component, public TabPage {
public:
    void Init() override { object().SetActive(true); }
    void UpdateStar() override;

    // ---- Buttons
    void OnClickBackButton();
    void OnClickRefreshOnWatchButton();
    void OnClickRankingButton();
    void OnClickWeeklyRewardButton();
    /// Leads from the pages within this one to the rivals.
    void ShowRivals();
    /// The user has chosen a rival and is about to start the duel.
    bool IsDuelAhead() const { return object().OwnActive() && pageArenaGameStart->object().OwnActive(); }

private:
    void Shown() override;
    void Hidden() override { nextDay.Cancel(); }

    void ShowList();
    void Choose(const std::shared_ptr<VX::Data::DualOpponentInfo>& rival);
    void OnClickRefreshButton();
    void arenaRefreshButtonUpdate();
    void OpenSeasonRewardPopup();

    Cancellation nextDay;  // the countdown to the next day

    Ref<Object> mainPageObj, refreshTimerGroupObj;
    Ref<PageArenaGameStart> pageArenaGameStart;
    Ref<PageArenaRanking> pageArenaRanking;
    Ref<Text> overallText, refreshTimerText;
    Ref<Button> refreshButton;
    std::vector<Ref<ArenaPanel>> arenaPanelList;

    NAMES(PageArena, mainPageObj, refreshTimerGroupObj, pageArenaGameStart, pageArenaRanking, overallText,
          refreshTimerText, refreshButton, arenaPanelList, OnClickBackButton, OnClickRefreshOnWatchButton,
          OnClickRankingButton, OnClickWeeklyRewardButton)
};
