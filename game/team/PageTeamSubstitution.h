/// Swaps a player with one of the starters or of the bench. For a starter it offers who could play in his place.
#pragma once

#include "game/core/PageBase.h"
#include "game/team/PanelPlayerStats.h"
#include "game/team/SquadInfo.h"

/// Who is to be put in, with his ratings.
class TeamPlayerInfo : public Component {
public:
    void Open(const VX::Data::Player& player);

private:
    Ref<Text> txtName, txtBackNum, txtPosition, txtTopRank, txtStamina, txtHeight, txtWeight, txtOverallAverage;
    Ref<PanelPlayerStats> panelPlayerStats;

    NAMES(TeamPlayerInfo, txtName, txtBackNum, txtPosition, txtTopRank, txtStamina, txtHeight, txtWeight,
          txtOverallAverage, panelPlayerStats)
};

class PageTeamSubstitution : public PageBase {
public:
    using PageBase::Open;
    /// Begins with the present line-up when `bClearList` says so, else with the one that was last arranged here.
    void Open(std::shared_ptr<VX::Data::Player> selected, bool regular, bool bClearList);
    void Close() override;
    void SaveAndClose() override;
    bool bDone = false;  // a swap was made; callers clear it before they open the page
    /// A card was tapped.
    void OnSubstitution(const Ref<PlayerCard>& card);

    // ---- Buttons
    void SwitchMembers();
    void OnCancel();
    void OnSave();
    void OnLeave();

private:
    void ShowMembers();
    /// He starts, and somebody else is to.
    bool IsStarterLeaving() const;

    std::shared_ptr<VX::Data::Player> seleted, replaced;  // who is to be put in, and whose place he has taken
    Fives fives;                                          // as it shall become
    bool bRegular = true;                                 // the starters are shown, else the bench

    std::vector<Ref<PlayerCard>> list;
    Ref<PlayerCard> playerCard, preSelectedCard;
    Ref<TeamPlayerInfo> teamplayerinfo;
    Ref<PanelTeamSquadInfo> panelTeamSquadInfo;
    Ref<Image> GradePaintedBox;
    Ref<Text> txtOverall, txtReplaced, txtGetLeagueStar, txtQuestion;
    Ref<Object> txtDesc, btnMainTeam, btnSubTeam, panelCancelSave;

    NAMES(PageTeamSubstitution, OnSubstitution, list, playerCard, preSelectedCard, teamplayerinfo, panelTeamSquadInfo,
          GradePaintedBox, txtOverall, txtQuestion, txtDesc, txtReplaced, txtGetLeagueStar, btnMainTeam, btnSubTeam,
          panelCancelSave, SwitchMembers, OnCancel, OnSave, OnLeave)
};
