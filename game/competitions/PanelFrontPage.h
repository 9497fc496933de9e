/// The page before and after a game of a competition. For the daily tournament, it shows the five rivals and, in the
/// end, how far the club came. For the season's games, it tells how the day or the series stands.
#pragma once

#include "engine/canvas/Element.h"
#include "engine/core/Tween.h"
#include "game/lobby/LobbyTab.h"

/// A stage of the daily tournament: who waits there, and what a win brings.
class PanelTournamentInfo : public Component {
public:
    /// Stages count from 1.
    void Init(int stage);

    Ref<Image> check;

private:
    Ref<Image> imgBox, imgEmblem, imgRewardType;
    Ref<Text> txtStage, txtRewardNum;

    NAMES(PanelTournamentInfo, imgRewardType, imgBox, imgEmblem, check, txtStage, txtRewardNum)
};

class PanelFrontPage : public Component, public TabPage {
public:
    /// When the page is shown next, it tells what the last game has changed.
    static inline bool bShowResult = false;

    void Init() override;
    void InitFrontPage();
    void OnNext();
    void OnBackToEventMenu();

private:
    void Shown() override;
    void PlayAni();
    void ShowNext(float wait);

    // ---- Before a game
    void ShowTournament();
    /// League and group, the games of the day or the series, and what they pay.
    void ShowLeague(int count);
    void Describe(const char* first, const char* second);

    // ---- After it (FrontPageResults.cpp)
    void InitResultPage();
    void InitResult();
    void InitPlayOffResult();
    void InitPlayoffFinalResult();
    void InitTournamentResult();
    void CountOn(int count);
    /// How the tournament ended.
    static std::string TournamentEnd(bool won);

    Tween next;  // shows the button
    Ref<Text> txtTitle, txtDays;
    Ref<Object> btnBack, tabToContinue, panelGameTip;
    Ref<Text> txtGameTip;

    Ref<Object> panelTournamentInfo, panelTournamentResult, victoryLight, defeatLight;
    std::vector<Ref<PanelTournamentInfo>> listDailyTournamentStage;
    Ref<Text> txtTournamentResult, txtTournamentWinLoseResult;
    Ref<Image> imgCup, imgPOCup;
    std::vector<Ref<Image>> marks;  // won and lost stages

    Ref<Object> panelInfo, panelPlayoffResult;
    Ref<Image> imgLeague, imgPlayCount, imgReward;
    Ref<Text> txtLeague, txtGroup, txtPlayCount, txtReward, txtDesc1, txtDesc2, txtPOStage, txtPOWinLose, txtPOResult;

    NAMES(PanelFrontPage, txtTitle, txtDays, btnBack, tabToContinue, panelGameTip, txtGameTip, panelTournamentInfo,
          panelTournamentResult, victoryLight, defeatLight, listDailyTournamentStage, txtTournamentResult,
          txtTournamentWinLoseResult, imgCup, imgPOCup, marks, panelInfo, panelPlayoffResult, imgLeague, imgPlayCount,
          imgReward, txtLeague, txtGroup, txtPlayCount, txtReward, txtDesc1, txtDesc2, txtPOStage, txtPOWinLose,
          txtPOResult, OnNext, OnBackToEventMenu)
};
