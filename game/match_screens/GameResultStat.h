/// The box score: who did what. Its way out decides what comes after a match.
#pragma once

#include "game/core/TabAndScrollView.h"
#include "game/match_screens/PlayerThum.h"
#include "game/match_screens/PlayPage.h"

/// A set play that was used, and whether it worked.
class PanelGameResultSetPlay : public Component {
public:
    void Show(const VX::Data::SetPlayInfo& play);

private:
    Ref<Image> icon;
    Ref<Text> txtName, txtResult;

    NAMES(PanelGameResultSetPlay, icon, txtName, txtResult)
};

/// The best man in something.
class PanelGameResultBest : public Component {
public:
    void RenewalInit(const Player* player, const std::string& title, int value);

private:
    Ref<Image> thum, thumUniform, bg;
    Ref<Text> txtTitle, txtPoint, txtName;

    NAMES(PanelGameResultBest, thum, thumUniform, bg, txtTitle, txtPoint, txtName)
};

class GameResultStat : public Component, public TabAndScrollView, public TabPage {
public:
    void Init() override;

    // ---- Whose figures
    void OnSelectMyTeam();
    void OnSelectOtherTeam();

    // ---- Which ones; tabs tell of being left, too
    void OnTeam(bool on);
    void OnMain(bool on);
    void OnSub(bool on);
    void OnEtc(bool on);

    /// A new level and some advice first, then the next match or wherever this one came from.
    void OnConfirm();

private:
    void Select(bool mine);
    void Turn(bool on, int tab);
    void ShowTab(int tab);
    void ShowPlayerStats(const std::vector<Ref<Player>>& team);
    void TopInit();
    void InitTeamStat();
    void InitEtc();
    void GoOn();
    void ConfirmPikcupGame();

    Ref<Image> ImgThrophy;
    Ref<Text> txtBarName, txtPlace, txtResult;
    Ref<Element> ResultBox;

    Ref<Element> sideMine, sideOppo;
    Ref<Text> txtNickMineTeamStat, txtNickOppoTeamStat, txtPointMine, txtPointOppo;
    Ref<Image> imgMine, imgOppo;
    bool mine = true;  // whose players are shown

    Ref<Object> panelPlayerStat, panelTeamStat, panelSetPlay_Best;
    std::vector<Ref<PlayerThum>> players;
    std::vector<Ref<Text>> statNames, stats;  // thirteen lines, five players in each
    std::vector<Ref<Object>> lit, best;       // behind every second line, and gold behind a figure

    std::vector<Ref<Text>> teamStatMine, teamStatOppo;
    std::vector<Ref<Text>> overtime;  // its heading and what either side scored in it; hidden when there was none
    std::vector<Ref<Image>> bars;     // what the own club has of both clubs' sum, in all lines after the points
    Ref<Image> imgEmblemMineTeamStat, imgEmblemOppoTeamStat, imgTacticOffMineTeamStat, imgTacticDefMineTeamStat,
        imgTacticOffOppoTeamStat, imgTacticDefOppoTeamStat;
    Ref<Text> txtOffTactics, txtDefTactics, txtOppOffTactics, txtOppDeftactics, txtDFSMineTeamStat, txtDFSOppoTeamStat;

    std::vector<Ref<PanelGameResultSetPlay>> listSetPlay;
    Ref<Object> txtSetplay;
    std::vector<Ref<PanelGameResultBest>> listBest;

    NAMES(GameResultStat, ImgThrophy, txtBarName, txtPlace, txtResult, ResultBox, sideMine, sideOppo,
          txtNickMineTeamStat, txtNickOppoTeamStat, txtPointMine, txtPointOppo, imgMine, imgOppo, panelPlayerStat,
          panelTeamStat, panelSetPlay_Best, players, statNames, stats, lit, best, teamStatMine, teamStatOppo, overtime,
          bars, imgEmblemMineTeamStat, imgEmblemOppoTeamStat, imgTacticOffMineTeamStat, imgTacticDefMineTeamStat,
          imgTacticOffOppoTeamStat, imgTacticDefOppoTeamStat, txtOffTactics, txtDefTactics, txtOppOffTactics,
          txtOppDeftactics, txtDFSMineTeamStat, txtDFSOppoTeamStat, listSetPlay, txtSetplay, listBest, OnSelectMyTeam,
          OnSelectOtherTeam, OnTeam, OnMain, OnSub, OnEtc, OnConfirm)
};
