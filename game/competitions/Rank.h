/// The lobby's tab of tables: the club's group in this season and in the last one, and all clubs of the game.
#pragma once

#include "game/competitions/PagedRanking.h"
#include "game/competitions/RankPanel.h"
#include "game/core/TabAndScrollView.h"

class Rank : public Component, public TabAndScrollView {
public:
    /// The table of this season is shown, or was last. The games and the bracket that are opened from it are those of
    /// the same season.
    static inline bool IsCurSeason = true;
    /// Is called when a match has ended while the user looks at the table.
    void Refresh();

    // ---- Buttons
    /// What the leagues pay.
    void OnTrophy();
    /// What the places of the club's league pay.
    void OnSeasonReward();
    void OnOpenRecord();
    void OnMoveToShop();
    void OnClickWeekButton();
    void ShowUserRanking();

private:
    void Created() override;
    void Shown() override;
    void Hidden() override;

    // ---- The group's table (Rank.cpp)
    void OnReleaseTab0() override;
    void OnReleaseTab1() override;
    /// Shows no rows until an answer is there.
    void Clear(bool thisSeason);
    /// Returns a callback for a request: it calls `show`, unless another tab has been opened meanwhile.
    VX::Http::HttpResponseCallback IfStillOpen(void (Rank::*show)());
    /// Says in place of the table that there was no such season.
    void SetNothing(bool nothing);
    void ShowSeason();
    void ShowLastSeason();
    void ShowHeader(const VX::Data::Ranking& table);
    void ClearHeader();
    void ShowTable(const VX::Data::Ranking& table);
    /// `playoff` and `promotion`: the last places that lead on, 0 for none.
    void ShowSplits(int playoff, int promotion);
    void ShowOffers();
    Routine RunClocks();

    // ---- All clubs (ClubRanking.cpp)
    void OnReleaseTab2() override;
    void OpenClubs(const PagedRanking::Source& source);

    Cancellation opened;  // of the table that is shown or asked for
    Cancellation seasonEnd;
    Routine clocks;
    PagedRanking clubs;

    Ref<Text> txtLeague, txtGroup, txtPromotion, txtPlayoffCondition, txtRank, txtSeasonTime, txtServerTime;
    Ref<Image> imgLeagueIcon, imgServerTimeDay, imgServerTimeNight;
    Ref<Object> popTip, panelNothing, seasonEndBox;
    Ref<Button> btnPlayInfo;
    std::vector<Ref<RankPanel>> list;
    Ref<RankSplit> splitPlayoff, splitPromotion;
    Ref<Object> Adbox, WinnerAdBox, RunnerAdBox, LeagueAdvanceBox;
    Ref<Text> txtWinnerTimer, txtRunnerTimer, txtLeagueAdvanceTimer;

    Ref<Toggle> weekToggle, AllTimeToggle;
    Ref<Object> WeekDescText, AllTimeDescText, row, nobody;
    Ref<Text> nothingWeekText;
    Ref<Scroll> userRankingContent;
    Ref<RankPanel> myRankPanel;

    NAMES(Rank, txtLeague, txtGroup, txtPromotion, txtPlayoffCondition, txtRank, txtSeasonTime, txtServerTime,
          imgLeagueIcon, imgServerTimeDay, imgServerTimeNight, popTip, panelNothing, seasonEndBox, btnPlayInfo, list,
          splitPlayoff, splitPromotion, Adbox, WinnerAdBox, RunnerAdBox, LeagueAdvanceBox, txtWinnerTimer,
          txtRunnerTimer, txtLeagueAdvanceTimer, weekToggle, AllTimeToggle, WeekDescText, AllTimeDescText, nobody,
          nothingWeekText, row, userRankingContent, myRankPanel, OnTrophy, OnSeasonReward, OnOpenRecord, OnMoveToShop,
          OnClickWeekButton, ShowUserRanking)
};
