/// The box score: who did what. The button that leaves it decides what comes after a match.
#pragma once

#include "game/core/TabAndScrollView.h"
#include "game/lobby/LobbyTab.h"
#include "game/people/PlayerThum.h"

class PlayInfo;
struct PlayerInstantRecord;
namespace VX::Data {
struct SetPlayInfo;
}

/// The box scores of all its men together.
PlayerInstantRecord Sums(const PlayInfo& side);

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
    Ref<Image> thum, thumUniform, bg, frame;
    Ref<Text> txtTitle, txtPoint, txtName, txtPosition, txtOverall;

    NAMES(PanelGameResultBest, thum, thumUniform, bg, frame, txtTitle, txtPoint, txtName, txtPosition, txtOverall)
};

class GameResultStat : public Component, public TabAndScrollView, public TabPage {
public:
    void Init() override;

    // ---- Whose figures
    void OnSelectMyTeam();
    void OnSelectOtherTeam();

    // ---- Which figures. A tab calls its operation also when it is left, with false.
    void OnTeam(bool on);
    void OnMain(bool on);
    void OnSub(bool on);
    void OnEtc(bool on);

    /// Shows a new level and some advice, if there are any, and then leads on to the next page.
    void OnConfirm();

private:
    void Select(bool mine);
    void Turn(bool on, int tab);
    void ShowTab(int tab);
    void ShowPlayerStats(const PlayInfo& side, const std::vector<Ref<Player>>& team);
    void TopInit();
    void InitTeamStat();
    /// The best men of a club, and the set plays that the user's has run.
    void ShowEtc(const PlayInfo& side);
    void GoOn();
    void ConfirmPikcupGame();

    Ref<Image> ImgThrophy;
    Ref<Text> txtBarName, txtPlace, txtResult;
    Ref<Element> ResultBox;

    Ref<Element> sideMine, sideOppo;
    Ref<Text> txtNickMineTeamStat, txtNickOppoTeamStat, txtOverallMine, txtOverallOppo, txtPointMine, txtPointOppo;
    Ref<Image> imgMine, imgOppo;
    bool mine = true;  // whose players are shown
    double shownAt = 0;

    Ref<Object> panelPlayerStat, panelTeamStat, panelSetPlay_Best;
    Ref<Image> PanelPlayerBox, imgTacticsOff, imgTacticsDef;  // the shown club's colour and tactics
    Ref<Text> txtTacticsOff, txtTacticsDef;
    std::vector<Ref<PlayerThum>> players;
    std::vector<Ref<Text>> statNames, stats;  // thirteen lines, five players in each
    std::vector<Ref<Object>> best;            // gold behind a figure

    std::vector<Ref<Text>> teamStatMine, teamStatOppo;
    std::vector<Ref<Text>> overtime;  // its heading and what either side scored in it; hidden when there was none
    std::vector<Ref<Image>> bars;     // the own club's share of both clubs' sum
    Ref<Image> imgEmblemMineTeamStat, imgEmblemOppoTeamStat, imgTacticOffMineTeamStat, imgTacticDefMineTeamStat,
        imgTacticOffOppoTeamStat, imgTacticDefOppoTeamStat;
    Ref<Text> txtOffTactics, txtDefTactics, txtOppOffTactics, txtOppDeftactics, txtDFSMineTeamStat, txtDFSOppoTeamStat;

    std::vector<Ref<PanelGameResultSetPlay>> listSetPlay;
    Ref<Object> txtSetplay;
    std::vector<Ref<PanelGameResultBest>> listBest;

    NAMES(GameResultStat, ImgThrophy, txtBarName, txtPlace, txtResult, ResultBox, sideMine, sideOppo,
          txtNickMineTeamStat, txtNickOppoTeamStat, txtOverallMine, txtOverallOppo, txtPointMine, txtPointOppo, imgMine,
          imgOppo, panelPlayerStat, panelTeamStat, panelSetPlay_Best, PanelPlayerBox, imgTacticsOff, imgTacticsDef,
          txtTacticsOff, txtTacticsDef, players, statNames, stats, best, teamStatMine, teamStatOppo, overtime, bars,
          imgEmblemMineTeamStat, imgEmblemOppoTeamStat, imgTacticOffMineTeamStat, imgTacticDefMineTeamStat,
          imgTacticOffOppoTeamStat, imgTacticDefOppoTeamStat, txtOffTactics, txtDefTactics, txtOppOffTactics,
          txtOppDeftactics, txtDFSMineTeamStat, txtDFSOppoTeamStat, listSetPlay, txtSetplay, listBest, OnSelectMyTeam,
          OnSelectOtherTeam, OnTeam, OnMain, OnSub, OnEtc, OnConfirm)
};
