/// What a club tells of itself: who it is, both fives, its badges on show.
#pragma once

#include "engine/canvas/Screens.h"
#include "game/core/PopUpController.h"
#include "game/core/TabAndScrollView.h"
#include "game/people/PlayerThum.h"

/// The first page: crest, figures and players. The figures come from the server each time it is shown.
class PanelTeamInfo : public Component {
public:
    void Init();

private:
    void Shown() override;
    /// Shows only dashes until the server has answered.
    void TeamLegendPanel(bool known);

    Ref<Image> TeamColorBox, emblem;
    Ref<Text> txtLevel, txtNick;
    std::vector<Ref<Text>> teamStatNames, teamStats;
    std::vector<Ref<PlayerThum>> players, subPlayers;

    NAMES(PanelTeamInfo, TeamColorBox, emblem, txtLevel, txtNick, teamStatNames, teamStats, players, subPlayers)
};

/// The club's crest and name above home; a tap tells more of the club.
class BtnTeamInfo : public Component {
public:
    void OnOpenTeamInfo();
    void Update();

private:
    void Shown() override { Update(); }

    Ref<Image> imgEmblem;
    Ref<Text> txtTeamInfo;

    NAMES(BtnTeamInfo, imgEmblem, txtTeamInfo, OnOpenTeamInfo)
};

/// All about the user's own club, with its legends and seasons on further tabs.
class PopupTeamInfo : public PopUpController, public TabAndScrollView {
public:
    void Open();
    /// Name and crest can be changed once each.
    void UpdateChangeButton();
    Ref<PanelTeamInfo> panelTeamInfo;

    // ---- Buttons
    void ChangeTeamLogoAndNameButton(bool isLogo);
    void ActiveAchievePanel();

private:
    void Shown() override;

    Ref<Button> changeNameButton, changeLogoButton;
    std::vector<Ref<Image>> badgeSlot;
    std::vector<Ref<Text>> txtbadgeName;
    Screen<class PanelLegend> panelLegend;
    Screen<class PanelSeasonRecord> panelSeasonRecord;
    Ref<Text> txtOverallAverage;

    NAMES(PopupTeamInfo, changeNameButton, changeLogoButton, badgeSlot, txtbadgeName, panelTeamInfo, panelLegend,
          panelSeasonRecord, txtOverallAverage, ChangeTeamLogoAndNameButton, ActiveAchievePanel)
};
