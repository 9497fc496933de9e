/// Swaps a player with one of the starters or of the bench. For a starter it offers those who could play in his place.
#pragma once

#include "game/core/PageBase.h"
#include "game/team/PanelPlayerStats.h"
#include "game/team/SquadInfo.h"

/// The player who is to be put in, with his ratings.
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
    /// `regular`: shows the starters, else the bench. `bClearList`: begins with the present line-up, else with the one
    /// that was last arranged here.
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
    /// The selected player is a starter, and the user is about to choose who plays in his place.
    bool IsStarterLeaving() const;

    std::shared_ptr<VX::Data::Player> seleted, replaced;  // the selected player, and the one he has been swapped with
    Fives fives;                                          // as the user has arranged them
    bool bRegular = true;                                 // shows the starters, else the bench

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
