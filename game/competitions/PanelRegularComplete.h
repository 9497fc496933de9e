/// Is shown when all games of the league day are played: the day's bonus flies to the gems, and a tap leads home.
#pragma once

#include "engine/canvas/Element.h"
#include "game/lobby/LobbyTab.h"
#include "game/people/SeasonGoal.h"

class PanelRegularComplete : public Component, public TabPage {
public:
    void Init() override;
    void OnNext();

private:
    void InitSetting();
    void ShowScores();
    void ShowTomorrow();
    void ShowStake(const std::string& stake);
    void Celebrate();

    Ref<Image> imgTrophy, GoldImg;
    Ref<Text> txtTodaysGame, txtWinLose, txtBarName, txtTap, txtGoldCount;
    std::vector<Ref<Text>> RegularTitle;   // league, group and day
    std::vector<Ref<Object>> ProgressBar;  // a mark for each game
    std::vector<Ref<Text>> txtScore;       // below the mark: the game's score
    Ref<Object> tomorrow;                  // the next rival, and what a win against him changes
    Ref<Image> imgNext;
    Ref<Text> txtNext, txtStake;
    Ref<SeasonGoal> goal;

    NAMES(PanelRegularComplete, imgTrophy, GoldImg, txtTodaysGame, txtWinLose, txtBarName, txtTap, txtGoldCount,
          RegularTitle, ProgressBar, txtScore, tomorrow, imgNext, txtNext, txtStake, goal, OnNext)
};
