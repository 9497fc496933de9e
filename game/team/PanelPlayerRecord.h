/// What a player has done this season or in all his years, with his awards and rings.
#pragma once

#include "engine/canvas/Controls.h"
#include "game/team/ChampionRings.h"

class PanelPlayerRecord : public Component, public ChampionRings {
public:
    void InitRecordPanel(std::shared_ptr<VX::Data::Player> player, bool bStatSeason);
    /// Shows the record of a legend, without tabs: his rings aren't kept, so there are only awards.
    void InitRecordPanel(const VX::Data::Legend& legend);
    /// A line of the record: the mean of a game and the sum, or a percentage.
    static std::string MakeStatString(const BoxScoreLine& line, const PlayerInstantRecord& sums, int games);

    // ---- Buttons
    /// 0: awards, 1: rings.
    void SelectTab(int tab);
    void OpenPopupChampionRing();

private:
    void Shown() override;
    void ShowStats(const PlayerInstantRecord& sums, int games);
    void ShowAwards(const std::array<int, 7>& counts);

    std::shared_ptr<VX::Data::Player> player;
    Ref<Text> txtPTS, txtFGA, txtFGM, txtFGP, txt3PA, txt3PM, txt3PP, txtREB, txtAST, txtFTA, txtFTM, txtFTP;
    Ref<Text> txtSeason, txtGame, txtRegularSeason, txtPlayOff, txtBestScorer, txtBest3Point, txtBestDefender;
    std::vector<Ref<Toggle>> togglebtnArr;
    Ref<Object> tabs, AwardsPanel, ChampionsRingPanel;

    NAMES(PanelPlayerRecord, txtPTS, txtFGA, txtFGM, txtFGP, txt3PA, txt3PM, txt3PP, txtREB, txtAST, txtFTA, txtFTM,
          txtFTP, txtSeason, txtGame, txtRegularSeason, txtPlayOff, txtBestScorer, txtBest3Point, txtBestDefender,
          togglebtnArr, tabs, AwardsPanel, ChampionsRingPanel, SelectTab, OpenPopupChampionRing)
};
